"""Draws the stars of the score bar and the results: cut like the jewels."""
import math
from jewels import *

RAMP['gold'] = ('#7d3600', '#e58a00', '#ffc40f', '#ffe552', '#fffcd6')
RAMP['socket'] = ('#241a5c', '#3b3182', '#5a4eab', '#7c70cc', '#a79ee8')


def star(name, k, deep, note, shining):
    outline = [(64 + math.cos(math.radians(i * 36 - 90)) * r, 67 + math.sin(math.radians(i * 36 - 90)) * r) for i in range(10) for r in [29 if i % 2 else 53]]
    lower = [(x, y + 6) for x, y in outline]
    body = [facet(lower, '#150b38', ' stroke="#150b38" stroke-width="10" stroke-linejoin="round" opacity=".4" filter="url(#soft)"'),
            facet(outline, deep, f' stroke="{deep}" stroke-width="17" stroke-linejoin="round"'), facet(outline, tone(k, .5), ' stroke="url(#rim)" stroke-width="8" stroke-linejoin="round"')]
    for i, a in enumerate(outline):
        q = [a, outline[(i + 1) % 10], (64, 67)]
        body.append(facet(q, tone(k, shade(q, 67, .1 if i % 2 else -.06))))
    if shining:
        body += ['<ellipse cx="50" cy="42" rx="10" ry="4" transform="rotate(-62 50 42)" fill="#fff"/>', '<circle cx="85" cy="88" r="2.6" fill="#fff"/>']
    write(name, note, body, [gradient('rim', tone(k, .93), tone(k, .34))], size=76, folder='ui')


if __name__ == '__main__':
    star('star-on', 'gold', '#6b2c08', 'reached star', True)
    star('star-off', 'socket', '#241a5c', 'open star: a socket, darker than its surroundings', False)
