"""The league past the last level: pennants over the moor, its sign, and medals that stand in a line of text."""
import math, re
from pen import *
FOLDER = 'items/events'

# A rope between two masts, with a pennant and a light in turn.
W, H, SAG, COUNT = 460, 150, 62, 8
def rope(t): return W*t, 16 + 4*SAG*t*(1-t)
def turn(t): return math.degrees(math.atan2(4*SAG*(1-2*t), W))
colours = ['heather', 'gold', 'teal', 'moss']
defs = [lin(c, (0, RAMP[c][0]), (.45, RAMP[c][1]), (1, RAMP[c][2])) for c in colours]
defs += [rad('glow', (0, '#fff6c4', .9), (.35, '#ffd56a', .45), (1, '#ffc23a', 0))]
defs += ['<path id="cloth" d="M-18,0 H18 L0,52Z"/>', '<path id="trim" d="M-18,0 H18 L15.2,8 H-15.2Z"/>', f'<path id="star" d="{spark(0, 21, 9)}"/>']
line = 'M' + ' L'.join(f'{n(x)},{n(y)}' for x, y in (rope(i/12) for i in range(13)))
body = [f'<path d="{line}" fill="none" stroke="#3b1f4e" stroke-width="8" stroke-linecap="round"/><path d="{line}" fill="none" stroke="#f0c98a" stroke-width="3.4" stroke-linecap="round"/>']
for i in range(COUNT):
    t, c = (i+.5)/COUNT, colours[i % 4]; x, y = rope(t)
    body.append(f'<g transform="translate({n(x)},{n(y)}) rotate({n(turn(t))})"><use href="#cloth" fill="{RAMP[c][4]}" stroke="{RAMP[c][4]}" stroke-width="8" stroke-linejoin="round"/><use href="#cloth" fill="url(#{c})"/><use href="#trim" fill="#fff" opacity=".45"/><use href="#star" fill="#fff"/></g>')
for i in range(1, COUNT):
    x, y = rope(i/COUNT)
    body.append(f'<circle cx="{n(x)}" cy="{n(y+9)}" r="20" fill="url(#glow)"/><path d="M{n(x-4)},{n(y-1)} h8 v5 h-8Z" fill="#5a2a0c"/><circle cx="{n(x)}" cy="{n(y+10)}" r="7.5" fill="#5a2a0c"/><circle cx="{n(x)}" cy="{n(y+10)}" r="5" fill="#fff0b0"/>')
write(FOLDER, 'league-garland', f'0 0 {W} {H}', (W, H), body, defs, note='pennants and lights of the league, from mast to mast; hang them by their upper edge')

# The mast: a lantern on top, ribbons around it.
w, h = 64, 568
body = [f'<path d="M26,70 H38 L42,{h-6} H22Z" fill="#45200c" stroke="#45200c" stroke-width="9" stroke-linejoin="round"/><path d="M26,70 H38 L42,{h-6} H22Z" fill="url(#wood)"/><path d="M28,74 L25.5,{h-10}" stroke="#fff" stroke-width="3" opacity=".45" stroke-linecap="round"/>']
for y in range(110, h-40, 74): body.append(f'<path d="M{n(24.6-y*.004)},{y} L{n(39.4+y*.004)},{y+22} V{y+40} L{n(24.6-y*.004)},{y+18}Z" fill="#e8438f"/>')
body += ['<circle cx="32" cy="40" r="32" fill="url(#glow)"/>', '<path d="M32,8 L54,40 L32,72 L10,40Z" fill="#5a2a0c" stroke="#5a2a0c" stroke-width="8" stroke-linejoin="round"/><path d="M32,8 L54,40 L32,72 L10,40Z" fill="url(#gold)"/>', f'<path d="{spark(32, 40, 22)}" fill="#fff"/>']
write(FOLDER, 'league-mast', f'0 0 {w} {h}', (w, h), body, [lin('wood', (0, RAMP['wood'][0]), (.5, RAMP['wood'][1]), (1, RAMP['wood'][2]), x2=1, y2=0), lin('gold', (0, '#fff6c4'), (.5, '#ffc93f'), (1, '#e08a18')), rad('glow', (0, '#fff6c4', .8), (1, '#ffc23a', 0))], note='mast of the league, with its lantern; ropes hang at 40 from above')

# The mast's foot: the pole ends in a heap of stones, which suits grass and snow.
w, h = 112, 130
stone = lambda x, y, rx, ry, c: f'<ellipse cx="{x}" cy="{y}" rx="{rx}" ry="{ry}" fill="{c}" stroke="#2a2262" stroke-width="5"/><ellipse cx="{x-rx*.2:.0f}" cy="{y-ry*.35:.0f}" rx="{rx*.55:.0f}" ry="{ry*.35:.0f}" fill="#fff" opacity=".45"/>'
body = ['<ellipse cx="56" cy="116" rx="54" ry="12" fill="#2a2262" opacity=".3"/>', '<path d="M46,-14 H66 L68,104 H44Z" fill="#45200c" stroke="#45200c" stroke-width="9" stroke-linejoin="round"/><path d="M46,-4 H66 L68,104 H44Z" fill="url(#wood)"/><path d="M49,-4 L48,90" stroke="#fff" stroke-width="3" opacity=".45"/><path d="M46,20 L66.500,42 V60 L45.500,38Z" fill="#e8438f"/>'.replace('500', '5'),
        stone(28, 98, 22, 16, '#9aa6dc'), stone(84, 100, 22, 15, '#b9c3ee'), stone(56, 108, 25, 16, '#d3daf8')]
write(FOLDER, 'league-mast-foot', f'0 0 {w} {h}', (w, h), body, [lin('wood', (0, RAMP['wood'][0]), (.5, RAMP['wood'][1]), (1, RAMP['wood'][2]), x2=1, y2=0)], note='foot of the mast, where it is seen')

# A banner with the moor's glint, on a golden rod.
flag = 'M26,26 H102 V100 L64,82 L26,100Z'
body = ['<path d="M14,24 H114" stroke="#5a2a0c" stroke-width="21" stroke-linecap="round"/>', f'<path d="{flag}" fill="#4d0a3c" stroke="#4d0a3c" stroke-width="12" stroke-linejoin="round"/>', f'<path d="{flag}" fill="url(#cloth)"/>',
        '<path d="M26,88 L64,70 L102,88 V100 L64,82 L26,100Z" fill="#ffc23a"/><path d="M34,36 V80" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".6"/>',
        '<path d="M14,24 H114" stroke="url(#rod)" stroke-width="11" stroke-linecap="round"/><circle cx="14" cy="24" r="10" fill="#ffc93f" stroke="#5a2a0c" stroke-width="5"/><circle cx="114" cy="24" r="10" fill="#ffc93f" stroke="#5a2a0c" stroke-width="5"/>',
        f'<path d="{spark(64, 54, 25)}" fill="#fff" stroke="#8a1658" stroke-width="5" stroke-linejoin="round" paint-order="stroke"/>']
write(FOLDER, 'icon-league', '0 0 128 112', (128, 112), body, [lin('cloth', (0, '#ff8fc0'), (.5, '#e8438f'), (1, '#b3226f')), lin('rod', (0, '#fff6c4'), (.5, '#ffc93f'), (1, '#d2700f'), unit=' gradientUnits="userSpaceOnUse"', y1=18, y2=30)], note='the league')

# Texts refer to these pictures by number.
for place in (1, 2, 3):
    medal = open(os.path.join(ART, FOLDER, f'rank{place}_medal.svg')).read()
    open(os.path.join(ART, FOLDER, f'{place+6}.svg'), 'w').write(re.sub('<!-- .*? -->', f'<!-- medal {place} in a line of text -->', medal))
