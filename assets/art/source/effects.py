"""Draws particles and flashes; beams and rings of light are drawn by the engine. Their brightest parts stay small and tinted, so that layers never burn out to white."""
import math
from jewels import *
from panels import rect

FOLDER = 'effects'
SHARDS = [[(32, 5), (53, 26), (40, 58), (13, 39)], [(18, 8), (56, 30), (22, 56)], [(30, 4), (46, 14), (42, 52), (27, 60), (18, 30)]]


def splinter(k, polygon, line=6.):
    """Three planes meeting off the centre."""
    cx = sum(p[0] for p in polygon) / len(polygon) - 3
    cy = sum(p[1] for p in polygon) / len(polygon) - 4
    planes = [facet([a, polygon[(i + 1) % len(polygon)], (cx, cy)], tone(k, shade([a, polygon[(i + 1) % len(polygon)]], cy, .08, cx))) for i, a in enumerate(polygon)]
    return [facet(polygon, tone(k, 0), f' stroke="{tone(k, 0)}" stroke-width="{number(line)}" stroke-linejoin="round"'), planes]


def bits():
    one = dict(folder=FOLDER, view=(64, 64))
    for k in COLORS:
        for name, polygon in zip(('shard', 'shard02', 'shard03'), SHARDS):
            write(f'{name}_{k}', 'splinter of a jewel', splinter(k, polygon), size=20, **one)
    RAMP['metal'] = (IRON, '#4b5f90', '#8ea6cc', '#cfdcf2', '#ffffff')
    RAMP['timber'] = (WOOD, '#8a4630', '#c57942', '#f0b077', '#ffe3c0')
    RAMP['slate'] = ('#27265a', '#53589a', '#8b92c6', '#bcc3ea', '#eef1ff')
    RAMP['curtain'] = ('#4d0a3c', '#a31c66', '#e8438f', '#ff9cc8', '#ffe0ee')
    write('shard-metal', 'bit of a metal brick, a cage or a chain', [splinter('metal', [(8, 22), (36, 8), (56, 30), (44, 44), (30, 38), (18, 52)]), '<circle cx="33" cy="26" r="4" fill="#1f2450"/>'], size=22, **one)
    write('shard-wood', 'splinter of wood', [splinter('timber', [(6, 40), (40, 10), (58, 16), (46, 34), (22, 54)]), lines('M20,42 L46,20', '#8a4630', 3)], size=22, **one)
    write('shard-stone', 'bit of a stone tile', splinter('slate', [(12, 18), (38, 7), (57, 26), (50, 50), (22, 56), (7, 38)]), size=22, **one)
    write('shard-curtain', 'scrap of a curtain', splinter('curtain', [(8, 16), (30, 10), (56, 22), (50, 50), (34, 42), (16, 54)]), size=24, **one)
    ice = [(30, 4), (54, 24), (44, 58), (12, 42)]
    write('shard-ice', 'splinter of ice', [facet(ice, '#d4f6ff', ' fill-opacity=".85" stroke="#1c5f9e" stroke-width="5" stroke-linejoin="round"'), facet([ice[1], ice[2], (30, 30)], '#7fcdf2'), lines('M28,12 L20,34', '#fff', 4)], size=22, **one)
    write('shard-glass', 'splinter of a flask or a lantern', [facet([(14, 8), (52, 20), (34, 58)], '#e9ddff', ' fill-opacity=".8" stroke="#4b3a94" stroke-width="5" stroke-linejoin="round"'), lines('M20,14 L42,21', '#fff', 4)], size=20, **one)
    write('page', 'page that flies out of a book', [outlined('M12,10 Q30,2 52,12 L56,50 Q36,42 16,54Z', '#fff3d6', '#5a2a0c', 6), '<path d="M19,20 Q32,14 47,20 M20,30 Q34,24 48,30 M21,40 Q34,34 42,36" fill="none" stroke="#c98f58" stroke-width="3.5" stroke-linecap="round"/>'], size=28, **one)
    write('leaf', 'leaf of the sweet tree', [outlined('M8,50 Q6,14 54,8 Q56,48 8,50Z', 'url(#leaf)', '#0a4238', 6), lines('M14,46 Q30,34 42,20', '#0a6a48', 3.5)], size=20, **one)
    write('air-bubble', 'bubble of a potion or the tap', ['<circle cx="32" cy="32" r="25" fill="url(#film)" stroke="#b5ecff" stroke-width="4"/>', lines('M17,30 Q19,18 30,15', '#fff', 5), '<circle cx="44" cy="43" r="3" fill="#fff"/>'],
          ['<radialGradient id="film"><stop offset=".5" stop-color="#8fdcff" stop-opacity=".1"/><stop offset="1" stop-color="#8fdcff" stop-opacity=".6"/></radialGradient>'], size=20, **one)


def clouds():
    puff = 'M18,50 Q4,48 8,36 Q6,24 18,24 Q20,8 34,12 Q50,8 50,24 Q62,28 56,40 Q56,52 44,50Z'
    write('smoke-puff', 'puff of smoke', [f'<path d="{puff}" fill="url(#puff)" stroke="#6e4fa6" stroke-width="4" stroke-linejoin="round"/>', lines('M18,32 Q20,24 27,22', '#fff', 4, .9)],
          ['<radialGradient id="puff" cx=".35" cy=".3" r=".8"><stop offset="0" stop-color="#f6edff"/><stop offset="1" stop-color="#a385d8"/></radialGradient>'], folder=FOLDER, view=(64, 64), size=44)
    write('dust', 'dust of stone and shelves, soft; white, the game tints it', ['<circle cx="32" cy="32" r="30" fill="url(#soft-edge)"/>'], ['<radialGradient id="soft-edge"><stop offset="0" stop-color="#fff" stop-opacity=".7"/><stop offset=".6" stop-color="#fff" stop-opacity=".32"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>'], folder=FOLDER, view=(64, 64), size=48)
    write('stardust', 'pinch of star dust', [glint(24, 26, 20, '#fff0b0'), glint(48, 46, 12, '#ffd0f0'), glint(50, 14, 8, '#c9f4ff')], folder=FOLDER, view=(64, 64), size=30)


def comets():
    """Sparks that fly out of a full jewel case to all jewels of its colour. The head is at the top of the picture."""
    for k in COLORS:
        tail = f'<linearGradient id="tail" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{tone(k, .6)}" stop-opacity=".9"/><stop offset="1" stop-color="{tone(k, .5)}" stop-opacity="0"/></linearGradient>'
        write('comet_' + k, 'flies head up out of a full jewel case', ['<path d="M12,30 Q14,80 32,126 Q50,80 52,30Z" fill="url(#tail)"/>', splinter(k, [(32, 6), (54, 28), (44, 50), (32, 58), (20, 50), (10, 28)], 7), lines('M20,28 L30,16', '#fff', 4)], [tail], view=(64, 128), size=24, folder=FOLDER)


def flashes():
    def star(n, big, small):
        return [(64 + math.cos(math.tau * i / (2 * n) - math.pi / 2) * r, 64 + math.sin(math.tau * i / (2 * n) - math.pi / 2) * r) for i in range(2 * n) for r in [small if i % 2 else big]]
    write('bomb-flash', 'flash of an explosion', ['<circle cx="64" cy="64" r="64" fill="url(#heat)"/>', facet(star(10, 58, 34), '#ff8a1f', ' stroke="#c23a0c" stroke-width="4" stroke-linejoin="round"'), facet(star(10, 43, 26), '#ffc23a'), facet(star(10, 28, 17), '#fff0b0')],
          ['<radialGradient id="heat"><stop offset=".4" stop-color="#ff7d14" stop-opacity=".7"/><stop offset="1" stop-color="#f8506a" stop-opacity="0"/></radialGradient>'], size=204, folder=FOLDER)
    write('swirl', 'turns behind a jewel that changes', [f'<path d="M64,64 Q70,14 112,22 Q86,32 84,64Z" fill="{tone(k, .66)}" opacity=".85" transform="rotate({i * 60} 64 64)"/>' for i, k in enumerate('roygbp')], size=100, folder=FOLDER)
    write('hit', 'star of a hammer blow', [facet(star(8, 58, 30), '#fff0b0', ' stroke="#d2700f" stroke-width="7" stroke-linejoin="round"'), facet(star(8, 34, 18), '#fffbe0')], size=90, folder=FOLDER)


if __name__ == '__main__':
    for draw in (bits, clouds, comets, flashes):
        draw()
