"""Draws what lies on the floor of the board or marks a cell: belts, turning plates, portals, switches, frames."""
import math
from jewels import *
from panels import box, rect


def polar(cx, cy, r, degrees):
    a = math.radians(degrees)
    return cx + math.cos(a) * r, cy + math.sin(a) * r


# ---- belts: full cells without a margin, so that neighbours join -------------------------------------------
BED, RAIL, CHEVRON = '#1a3d6b', '#7fa6d8', '#4fc3e0'


def belts():
    chevrons = ''.join(f'M{x},22 L{x + 26},64 L{x},106 H{x + 18} L{x + 44},64 L{x + 18},22Z ' for x in (-54, 10, 74))
    rails = ''.join(f'<path d="M0,{y} H128" stroke="{IRON}" stroke-width="13"/><path d="M0,{y} H128" stroke="{RAIL}" stroke-width="6"/>' for y in (8, 120))
    write('belt-straight', 'belt from the left to the right; repeats every 64 units, so it can scroll', [rect(0, 2, 128, 124, 0, BED), f'<clipPath id="cell"><rect width="128" height="128"/></clipPath><path d="{chevrons}" fill="{CHEVRON}" opacity=".8" clip-path="url(#cell)"/>', rails])
    arc = lambda r: f'M0,{128 - r} A{r},{r} 0 0 1 {r},128'
    signs = [facet([polar(0, 128, r, a + d) for r, d in ((30, 0), (66, 19), (106, 0), (106, 12), (66, 33), (30, 16))], CHEVRON, ' opacity=".8"') for a in (-84, -39)]
    corner = [f'<path d="M0,2 A126,126 0 0 1 126,128 H2 A2,2 0 0 0 0,126Z" fill="{BED}"/>', signs,
              [f'<path d="{arc(r)}" fill="none" stroke="{IRON}" stroke-width="13"/><path d="{arc(r)}" fill="none" stroke="{RAIL}" stroke-width="6"/>' for r in (8, 120)]]
    write('belt-corner', 'belt from the left to the bottom; upside down it goes from the left to the top', corner)
    lights = ''.join(f'<circle cx="{x}" cy="{y}" r="10" fill="url(#glow)"/><circle cx="{x}" cy="{y}" r="4" fill="#fffbe0"/>' for x in (16, 64, 112) for y in (8, 120))
    write('belt-light', 'lights of a moving straight belt, drawn over it', [lights], ['<radialGradient id="glow"><stop offset=".2" stop-color="#ffd75a"/><stop offset="1" stop-color="#ffb020" stop-opacity="0"/></radialGradient>'])
    write('belt-gate', 'mouth at the left edge, where a belt comes out of the ground or goes into it', [outlined('M0,4 H12 Q26,4 26,20 V108 Q26,124 12,124 H0Z', 'url(#brass)', BRASS, 7), '<path d="M0,16 H8 Q15,16 15,24 V104 Q15,112 8,112 H0Z" fill="#1d1145"/>', lines('M20,22 V64', '#fff', 3, .85)])


def plates():
    """One quarter of a disc: the cell at the upper left, entered from below and left to the right."""
    c = (128, 128)
    pie = lambda r: f'M128,128 V{128 - r} A{r},{r} 0 0 0 {128 - r},128Z'
    arc = [polar(*c, 76, a) for a in range(190, 252, 6)]
    inner = [polar(*c, 56, a) for a in range(190, 252, 6)]
    head = [polar(*c, 92, 246), polar(*c, 66, 268), polar(*c, 40, 246)]
    arrow = facet(arc + head + inner[::-1], CHEVRON, f' stroke="{IRON}" stroke-width="6" stroke-linejoin="round"')
    quarter = [f'<path d="{pie(125)}" fill="{IRON}"/>', f'<path d="{pie(118)}" fill="url(#steel)"/>', f'<path d="{pie(103)}" fill="{BED}" stroke="{IRON}" stroke-width="4"/>', arrow, facet(arc + head + inner[::-1], CHEVRON),
               f'<path d="M128,128 H3 M128,128 V3" stroke="{IRON}" stroke-width="5"/>', f'<path d="{pie(26)}" fill="{BRASS}"/><path d="{pie(20)}" fill="#ffc23a"/>',
               lines('M%s,%s A111,111 0 0 1 %s,%s' % (*map(number, polar(*c, 111, 205)), *map(number, polar(*c, 111, 235))), '#fff', 4, .85)]
    steel = [gradient('steel', '#dfe9fa', '#7f97c4')]
    write('turnplate-quarter', 'upper left quarter of a turning plate, clockwise; turned by quarters for the other cells, mirrored for the other way', quarter, steel)
    whole = [['<g%s>' % (f' transform="rotate({a} 128 128)"' if a else ''), quarter, '</g>'] for a in (0, 90, 180, 270)]
    write('turnplate', 'turning plate of 2x2 cells, clockwise; mirrored it turns the other way', whole, steel, view=(256, 256), size=136)


def portals():
    looks = {'': ('#3a0b5c', '#c24df0', '#ffb8ff'), '02': ('#053f52', '#25c4c0', '#c9fff5'), '03': ('#6b2c08', '#ff9a1f', '#ffe9a0')}
    for n, (line, middle, pale) in looks.items():
        glow = [f'<radialGradient id="hole"><stop offset=".1" stop-color="{pale}"/><stop offset=".55" stop-color="{middle}"/><stop offset="1" stop-color="{line}"/></radialGradient>']
        mouth = lambda y: f'<ellipse cx="64" cy="{y}" rx="58" ry="15" fill="{line}"/><ellipse cx="64" cy="{y}" rx="54" ry="11.5" fill="{pale}"/><ellipse cx="64" cy="{y}" rx="47" ry="7.5" fill="url(#hole)"/>'
        tip = lambda x, y: outlined(f'M{x - 10},{y} H{x + 10} L{x},{y + 11}Z', pale, line, 6)
        write('portal-in' + n, 'entry at the lower edge of a cell: pieces fall into it', [mouth(31), tip(20, 4), tip(108, 4)], glow, view=(128, 48))
        write('portal-out' + n, 'exit at the upper edge of a cell: pieces fall out of it', [mouth(17), tip(20, 32), tip(108, 32)], glow, view=(128, 48))
        arm = 'M32,32 Q34,12 52,14 Q40,18 42,32Z'
        write('portal-swirl' + n, 'turns in the middle of a portal', [f'<circle cx="32" cy="32" r="29" fill="{line}"/><circle cx="32" cy="32" r="24" fill="{middle}"/>', [f'<path d="{arm}" fill="{pale}" transform="rotate({a} 32 32)"/>' for a in range(0, 360, 72)], f'<circle cx="32" cy="32" r="6" fill="#fff"/>'], view=(64, 64), size=22)


def switches():
    groups = [('teal', 'M0,-7 A7,7 0 1 1 0,7 A7,7 0 1 1 0,-7Z'), ('heather', 'M0,-9 L9,0 L0,9 L-9,0Z'), ('y', 'M0,-8 L9,7 H-9Z'), ('crystal', 'M-3,-8 H3 V-3 H8 V3 H3 V8 H-3 V3 H-8 V-3 H-3Z')]
    for i, (k, mark) in enumerate(groups, 1):
        line = tone(k, 0)
        plate = [box(6, 6, 116, 116, 26, 'url(#plate)', line, 8), rect(15, 15, 98, 98, 18, tone(k, .13), f' stroke="{line}" stroke-width="3"'), lines('M10,54 V32 Q10,10 32,10 H60', '#fff', 3.5, .85),
                 [f'<path d="{mark}" fill="{tone(k, .97)}" stroke="{line}" stroke-width="4.5" stroke-linejoin="round" transform="translate({x} {y})"/>' for x in (27, 101) for y in (27, 101)]]
        defs = [gradient('plate', tone(k, .8), tone(k, .5), tone(k, .3))]
        pit = ''.join(f'<circle cx="64" cy="{64 + d}" r="{r}" fill="{tone(k, t)}"/>' for d, r, t in ((0, 48, 0), (0, 43, .42), (2, 36, .28), (4, 28, .14), (6, 19, 0)))
        write(f'switch0{i}', f'funnel of group {i}, open: its piece moves on to the next funnel of the group', [plate, pit], defs)
        blades = [facet([polar(64, 64, 43, a), polar(64, 64, 44, a + 30), polar(64, 64, 43, a + 60), polar(64, 64, 9, a + 110)], mix(tone(k, .2), tone(k, .72), shade([polar(64, 64, 43, a + 30)], 64)), f' stroke="{line}" stroke-width="3.5" stroke-linejoin="round"') for a in range(0, 360, 60)]
        write(f'switch0{i}-closed', f'funnel of group {i}, closed', [plate, f'<circle cx="64" cy="64" r="48" fill="{line}"/>', blades], defs)


def color_changer():
    wedge = lambda i, r: [(64, 64), polar(64, 64, r, i * 60 - 120), polar(64, 64, r, i * 60 - 90), polar(64, 64, r, i * 60 - 60)]
    tile = '<clipPath id="tile"><rect x="8" y="8" width="112" height="112" rx="20"/></clipPath>'
    arrow = 'M34,60 A30,30 0 0 1 84,42 L91,34 L95,61 L69,56 L76,50 A19,19 0 0 0 45,61Z'
    write('colorchanger', 'shimmering tile: its jewel changes colour after every move', [rect(4, 4, 120, 120, 24, '#2b1560'), tile, ['<g clip-path="url(#tile)">', [facet(wedge(i, 96), tone(k, .56)) for i, k in enumerate('royg' + 'bp')], [facet(wedge(i, 96)[:3], tone(k, .72)) for i, k in enumerate('roygbp')], '</g>'],
        rect(22, 22, 84, 84, 15, '#2b1560'), rect(26, 26, 76, 76, 12, '#5f4bc0'), outlined(arrow, '#fffbe0', '#2b1560', 7), f'<g transform="rotate(180 64 64)">', outlined(arrow, '#fffbe0', '#2b1560', 7), '</g>', glint(19, 19, 11, '#fff'), glint(109, 109, 11, '#fff')])


def outlines():
    """Tiles of 68 centred on the corners where four cells meet: together they frame a board of any shape."""
    night, gold, floor = '#1d1145', '#f6c050', '#251a5e'
    def tile(name, note, area, edge):
        write(name, note, [f'<clipPath id="t"><rect width="68" height="68"/></clipPath><g clip-path="url(#t)"><path d="{area}" fill="{floor}"/><path d="{edge}" fill="none" stroke="{night}" stroke-width="8"/><path d="{edge}" fill="none" stroke="{gold}" stroke-width="3"/></g>'], view=(68, 68))
    tile('outline-fill', 'four cells', 'M0,0 H68 V68 H0Z', 'M0,0')
    tile('outline-edge', 'the two lower cells', 'M0,27 H68 V68 H0Z', 'M-5,27 H73')
    tile('outline-corner', 'only the lower right cell', 'M27,68 V47 Q27,27 47,27 H68 V68Z', 'M27,73 V47 Q27,27 47,27 H73')
    tile('outline-inner', 'all cells but the upper left one', 'M0,27 H15 Q27,27 27,15 V0 H68 V68 H0Z', 'M-5,27 H15 Q27,27 27,15 V-5')
    tile('outline-diagonal', 'the upper left and the lower right cell', 'M0,0 H41 V15 Q41,27 53,27 H68 V68 H27 V53 Q27,41 15,41 H0Z', 'M41,-5 V15 Q41,27 53,27 H73 M-5,41 H15 Q27,41 27,53 V73')


def marks():
    write('sinker-goal', 'below a goal cell: the key leaves here', [outlined('M8,6 H120 V17 H94 L64,43 L34,17 H8Z', 'url(#brass)', BRASS, 8), lines('M13,10 H52', '#fff', 3, .9), '<path d="M64,11 a5.5,5.5 0 0 1 3,10 L69,29 H59 L61,22 a5.5,5.5 0 0 1 3,-10Z" fill="#5a2a0c"/>'], view=(128, 48))
    corner = 'M10,40 V24 Q10,10 24,10 H40'
    frame = [lines(corner, color, w) for color, w in (('#5a2a0c', 15), ('#ffe27a', 8))]
    write('select', 'frame of the chosen cell', [f'<g transform="rotate({a} 64 64)">' + ''.join(frame) + '</g>' for a in (0, 90, 180, 270)])
    write('hint', 'glow behind a piece that can be moved; breathes', ['<rect x="7" y="7" width="114" height="114" rx="22" fill="none" stroke="#ffd75a" stroke-width="9" opacity=".8" filter="url(#soft)"/>', '<rect x="9" y="9" width="110" height="110" rx="20" fill="#ffe27a" fill-opacity=".28" stroke="#fff3c4" stroke-width="5"/>'])
    write('hint-pair', 'the same around two neighbours that can be joined', ['<rect x="7" y="7" width="242" height="114" rx="26" fill="none" stroke="#ffd75a" stroke-width="9" opacity=".8" filter="url(#soft)"/>', '<rect x="9" y="9" width="238" height="110" rx="24" fill="#ffe27a" fill-opacity=".28" stroke="#fff3c4" stroke-width="5"/>'], view=(256, 128), size=136)
    write('spawn-arrow', 'above a cell into which new pieces fall', [outlined('M14,6 L64,22 L114,6 V24 L64,43 L14,24Z', '#b7a4ff', NIGHT, 8)], view=(128, 48), size=34)


if __name__ == '__main__':
    for draw in (belts, plates, portals, switches, color_changer, outlines, marks):
        draw()
