"""Draws what lies on the floor of the board or marks a cell: belts, turning plates, portals, switches, frames."""
import math
from jewels import *
from panels import box, rect


def polar(cx, cy, r, degrees):
    a = math.radians(degrees)
    return cx + math.cos(a) * r, cy + math.sin(a) * r


# ---- stones: a step for each layer, so that their number can be counted in the corners -------------------------
def stones():
    line = '#27265a'
    faces = [('#8fd070', '#3f8f5b', '#d8f7a8'), ('#98a2d6', '#6b74ae', '#cdd6fb'), ('#d6dcf7', '#a3acd9', '#ffffff')]  # the lowest of three is mossy
    moss = lambda places, r, fill: ''.join(f'<circle cx="{x}" cy="{y}" r="{number(s * r)}" fill="{fill}"/>' for x, y, s in places)
    tufts = [(99, 10, 6), (108, 13, 8), (116, 20, 8), (118, 30, 6), (29, 118, 6), (20, 115, 8), (12, 108, 8), (10, 98, 6)]
    for count, note in ((1, 'the last layer, cracked'), (2, 'two layers'), (3, 'three layers, the lowest mossy')):
        body, defs = [], []
        for step in range(count):
            light, dark, rim = faces[3 - count + step]
            inset, corner = 2 + 10 * step, 24 - 5 * step
            width = 128 - 2 * inset
            defs.append(gradient(f's{step}', light, dark))
            body += [rect(inset, inset, width, width, corner, line), rect(inset + 3.5, inset + 3.5, width - 7, width - 7, corner - 3.5, f'url(#s{step})'),
                     lines(f'M{inset + 5.5},{128 - inset - corner} V{inset + corner} Q{inset + 5.5},{inset + 5.5} {inset + corner},{inset + 5.5} H{128 - inset - corner}', rim, 3)]
        body += [glint(66, 68, 27, '#fff'), glint(64, 65, 27, '#7f89bf')]
        if count == 1:
            cracks = 'M77,7 L71,26 L84,38 M121,71 L104,67 L94,80 L99,121 M7,83 L26,75 L36,87 L33,121 M7,36 L22,40 L34,22 L30,7'
            body += [f'<path d="{cracks}" transform="translate(-2.5 -2.5)" fill="none" stroke="#fff" stroke-width="3" opacity=".9"/>', lines(cracks, line, 6.5)]
        if count == 3:
            body += [moss(tufts, 1.35, '#0f4a45'), moss(tufts, 1, '#5fb862'), moss([(x - 1.5, y - 2, s) for x, y, s in tufts], .55, '#b5ea7c')]
        # Where the piece leaves room, studs count the layers.
        body += [f'<circle cx="{64 + 22 * (i - (count - 1) / 2)}" cy="117" r="{r}" fill="{fill}"/>' for i in range(count) for r, fill in ((8.5, line), (6, '#ffe27a'))]
        write(f'tile0{count}', f'moor stone: {note}', body, defs)


# ---- belts and plates: full cells without a margin, so that neighbours join. Their arrows are on the edges, -----
# ---- where the pieces don't cover them ---------------------------------------------------------------------------
BED, RAIL = ('#2d6aa8', '#1b3f78'), '#a9c6ee'


def chevron(x, y, turn=0):
    """An arrow that points to the right. (x, y) is on the edge between two cells."""
    d = 'M-17,-31 H-3 L15,0 L-3,31 H-17 L1,0Z'
    return f'<g transform="translate({x} {y}) rotate({turn})">' + ''.join(outlined(d, 'url(#way)', '#14295c', 8)) + '</g>'


def belts():
    defs = ['<clipPath id="cell"><rect width="128" height="128"/></clipPath>', '<linearGradient id="way" x1="0" x2="0" y2="1"><stop stop-color="#fff3c4"/><stop offset="1" stop-color="#ffb92e"/></linearGradient>']
    rails = ''.join(f'<path d="M0,{y} H128" stroke="{IRON}" stroke-width="13"/><path d="M0,{y} H128" stroke="{RAIL}" stroke-width="6"/>' for y in (23, 105))
    write('belt-straight', 'belt from the left to the right; repeats with the cells, so it can scroll', ['<g clip-path="url(#cell)">', rect(0, 18, 128, 92, 0, 'url(#bed)'), chevron(0, 64), chevron(128, 64), '</g>', rails], [*defs, gradient('bed', *BED, x2='.2')])
    arc = lambda r: f'M0,{128 - r} A{r},{r} 0 0 1 {r},128'
    corner = ['<g clip-path="url(#cell)">', '<path d="M0,18 A110,110 0 0 1 110,128 H18 A18,18 0 0 0 0,110Z" fill="url(#bed)"/>', chevron(0, 64), chevron(64, 128, 90), '</g>',
              [f'<path d="{arc(r)}" fill="none" stroke="{IRON}" stroke-width="13"/><path d="{arc(r)}" fill="none" stroke="{RAIL}" stroke-width="6"/>' for r in (23, 105)]]
    write('belt-corner', 'belt from the left to the bottom; upside down it goes from the left to the top', corner, [*defs, gradient('bed', *BED, x2='.2')])
    lights = ''.join(f'<circle cx="{x}" cy="{y}" r="10" fill="url(#glow)"/><circle cx="{x}" cy="{y}" r="4" fill="#fffbe0"/>' for x in (16, 64, 112) for y in (23, 105))
    write('belt-light', 'lights of a moving straight belt, drawn over it', [lights], ['<radialGradient id="glow"><stop offset=".2" stop-color="#ffd75a"/><stop offset="1" stop-color="#ffb020" stop-opacity="0"/></radialGradient>'])
    # The game turns the gate to all four sides, so its light is in the middle of the brass, not at the top.
    ring = lambda color, width, fill='none': f'<rect x="7" y="17" width="21" height="94" rx="6" fill="{fill}" stroke="{color}" stroke-width="{width}"/>'
    write('belt-gate', 'mouth at the left edge, where a belt comes out of the ground or goes into it', [ring(BRASS, 13, '#1d1145'), ring('#ffb92e', 7), ring('#fff0a8', 2)])


def plates():
    """One quarter of a disc: the cell at the upper left, entered from below and left to the right."""
    c = (128, 128)
    pie = lambda r: f'M128,128 V{128 - r} A{r},{r} 0 0 0 {128 - r},128Z'
    point = lambda r, a: ','.join(map(number, polar(*c, r, a)))
    arrow = f'M{point(21, 186)} A21,21 0 0 1 {point(21, 222)} L{point(15, 222)} L{point(26, 262)} L{point(38, 222)} L{point(31, 222)} A31,31 0 0 0 {point(31, 186)}Z'
    quarter = ['<g clip-path="url(#cell)">', f'<path d="{pie(126)}" fill="{IRON}"/>', f'<path d="{pie(119)}" fill="{RAIL}"/>', f'<path d="{pie(108)}" fill="url(#bed)" stroke="{IRON}" stroke-width="6"/>',
               chevron(128, 64), chevron(64, 128, -90), f'<path d="{pie(43)}" fill="{BRASS}"/><path d="{pie(38.5)}" fill="url(#hub)"/>', f'<path d="{arrow}" fill="#5a2a0c"/>', '</g>',
               lines(f'M{point(113.5, 203)} A113.5,113.5 0 0 1 {point(113.5, 236)}', '#fff', 4, .85)]
    defs = ['<clipPath id="cell"><rect width="128" height="128"/></clipPath>', '<linearGradient id="way" x1="0" x2="0" y2="1"><stop stop-color="#fff3c4"/><stop offset="1" stop-color="#ffb92e"/></linearGradient>', gradient('bed', *BED), '<radialGradient id="hub" gradientUnits="userSpaceOnUse" cx="128" cy="128" r="38"><stop stop-color="#ffb92e"/><stop offset="1" stop-color="#ffe27a"/></radialGradient>']
    write('turnplate-quarter', 'upper left quarter of a turning plate, clockwise; turned by quarters for the other cells, mirrored for the other way', quarter, defs)
    whole = [['<g%s>' % (f' transform="rotate({a} 128 128)"' if a else ''), quarter, '</g>'] for a in (0, 90, 180, 270)]
    write('turnplate', 'turning plate of 2x2 cells, clockwise; mirrored it turns the other way', whole, defs, view=(256, 256), size=136)


def portals():
    """A whirl around the piece, in the colour of its pair; pieces leave through the lower edge and arrive through the upper one."""
    looks = {'': ('#3a0b5c', '#b23cf0', '#ffc4ff'), '02': ('#053f52', '#17b3b4', '#c9fff5'), '03': ('#6b2408', '#ff8a1f', '#ffe9a0'),
             '04': ('#07402f', '#3fb545', '#e0ffb0'), '05': ('#5a0630', '#f2345c', '#ffd0d0'), '06': ('#14236e', '#4f86ff', '#ffffff')}
    for n, (line, middle, pale) in looks.items():
        ring = f'<circle cx="64" cy="64" r="57" fill="none" stroke="{line}" stroke-width="14"/><circle cx="64" cy="64" r="57" fill="none" stroke="{pale}" stroke-width="6"/>'
        arrow = lambda y: outlined(f'M52,{y - 14} H76 V{y - 2} H92 L64,{y + 19} L36,{y - 2} H52Z', '#fff', line, 9)
        write('portal-in' + n, 'way in: pieces leave the cell through its lower edge', [ring, arrow(105)])
        write('portal-out' + n, 'way out: pieces come through the upper edge', [ring, arrow(21)])
        arm = 'M64,64 Q64,26 98,12 Q112,20 119,36 Q86,34 64,64Z'
        write('portal-swirl' + n, 'turns behind the piece', [f'<circle cx="64" cy="64" r="58" fill="url(#deep)"/>', [f'<path d="{arm}" fill="{pale}" opacity=".9" transform="rotate({a} 64 64)"/>' for a in range(0, 360, 60)]],
              [f'<radialGradient id="deep"><stop offset=".4" stop-color="{line}"/><stop offset="1" stop-color="{middle}"/></radialGradient>'])


def switches():
    """A whirl that carries its piece to the next one of its colour. The arrows stand before the piece."""
    arm = 'M64,64 Q64,26 98,12 Q112,20 119,36 Q86,34 64,64Z'
    arrow = 'M-46,-7 H18 V-20 L46,0 L18,20 V7 H-46Z'
    for i, k in enumerate(('teal', 'heather', 'y', 'crystal'), 1):
        line = tone(k, 0)
        write(f'switch0{i}', f'whirl of group {i}: its piece jumps on to the next whirl of the group', [
            f'<circle cx="64" cy="62" r="61" fill="{line}"/><circle cx="64" cy="62" r="56" fill="url(#deep)"/>',
            [f'<path d="{arm}" fill="{tone(k, .85)}" opacity=".95" transform="translate(0 -2) rotate({a} 64 64)"/>' for a in range(0, 360, 60)]],
            [f'<radialGradient id="deep"><stop offset=".4" stop-color="{tone(k, .1)}"/><stop offset="1" stop-color="{tone(k, .5)}"/></radialGradient>'])
        write(f'switch0{i}-cup', 'to the other and back, before the piece',
            [outlined(arrow, '#fff', line, 11, f' transform="translate({x} {y}) scale({z} .66)"') for x, y, z in ((67, 90, .86), (61, 113, -.86))])


def color_changer():
    """Arrows chase each other around the piece, each in the colour that comes next."""
    ground = '#1d1145'
    point = lambda r, a: ','.join(map(number, polar(64, 64, r, a)))
    arrow = f'M{point(46, 187)} A46,46 0 0 1 {point(46, 238)} L{point(38, 238)} L{point(53, 272)} L{point(69, 238)} L{point(61, 238)} A61,61 0 0 0 {point(61, 187)}Z'
    write('colorchanger', 'its jewel changes colour after every move', [rect(1, 1, 126, 126, 26, ground),
        [outlined(arrow, tone(k, .6), ground, 6, f' transform="rotate({a} 64 64)"') for k, a in zip('rygb', (0, 90, 180, 270))]])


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
    for draw in (stones, belts, plates, portals, switches, color_changer, outlines, marks):
        draw()
