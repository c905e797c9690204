"""Draws what stands in the cells: obstacles, mechanisms and the two-by-two objects."""
import math
from jewels import *

COVERS = {'pink': ('#ff9ac8', '#e0478f', '#a82370'), 'teal': ('#7cecdf', '#23b3b0', '#0c7486'), 'gold': ('#ffe07a', '#f9a825', '#cf6a10'),
          'sky': ('#9ceaff', '#3fa4f7', '#1f5fc8'), 'moss': ('#d0f57c', '#62c23a', '#23854a')}


def rect(x, y, w, h, r, fill, extra=''):
    return f'<rect x="{number(x)}" y="{number(y)}" width="{number(w)}" height="{number(h)}" rx="{number(r)}" fill="{fill}"{extra}/>'


def box(x, y, w, h, r, fill, line, width=9):
    return [rect(x, y, w, h, r, line, f' stroke="{line}" stroke-width="{number(width)}" stroke-linejoin="round"'), rect(x, y, w, h, r, fill)]


# ---- books -------------------------------------------------------------------------------------------------
def stacks():
    line = '#2a1247'
    places = {2: (42, [(9, 68), (13, 20)]), 3: (32, [(10, 84), (16, 48), (9, 12)]), 4: (25, [(10, 92), (15, 64), (8, 36), (14, 8)]),
              5: (20.5, [(10, 97), (15, 74), (8, 51), (14, 28), (9, 5)])}
    for n, (h, spots) in places.items():
        under, over, defs = [], [], []
        for i, (x, y) in enumerate(spots):
            name = list(COVERS)[i]
            defs.append(gradient(name, *COVERS[name], x1='0', x2='0'))
            w = 105
            under.append(rect(x, y, w, h, 8, line, f' stroke="{line}" stroke-width="9" stroke-linejoin="round"'))
            left = i % 2
            pages = f'M{x + 86},{y + 5} H{x + w} V{y + h - 5} H{x + 86} Q{x + 80},{y + h / 2} {x + 86},{y + 5}Z' if not left else f'M{x + 20},{y + 5} H{x} V{y + h - 5} H{x + 20} Q{x + 26},{y + h / 2} {x + 20},{y + 5}Z'
            leaf = ' '.join(f'M{x + (88 if not left else 1)},{number(y + h * t)} H{x + (w if not left else 20)}' for t in ((.38, .62) if h > 24 else (.5,)))
            over += [rect(x, y, w, h, 8, f'url(#{name})'), f'<path d="{pages}" fill="#fff3d6"/>', f'<path d="{leaf}" stroke="#d9b98c" stroke-width="2.2"/>',
                     lines(f'M{x + (9 if not left else 32)},{y + 5} H{x + (70 if not left else 94)}', '#fff', 3, .7)]
            if i == len(spots) - 1:
                over.append(glint(x + (42 if not left else 62), y + h / 2 + 1, h * .36, '#fffbe0'))
        top, low = spots[-2][1] + 3, min(spots[-2][1] + h + 10, 108)
        over.append(f'<path d="M76,{number(top)} V{number(low)} L69,{number(low - 6)} L62,{number(low)} V{number(top)}Z" fill="#f2345c" stroke="#5a0630" stroke-width="3" stroke-linejoin="round"/>')
        y = spots[-1][1]
        write(f'magicbook0{n}', f'stack of spell books, {n} left', [rect(8, y + 8, 112, spots[0][1] + h - y + 2, 14, '#150b38', ' opacity=".5" filter="url(#soft)"'), under, over], defs)


def last_book():
    """An open book, which doesn't look like a slab."""
    line, ink = '#2a1247', '#b98a6a'
    cover = 'M64,36 Q36,18 8,26 V104 Q38,98 64,114 Q90,98 120,104 V26 Q92,18 64,36Z'
    page = 'M64,36 Q42,16 16,20 V92 Q42,88 64,104Z'
    text = 'M26,36 Q40,35 53,44 M26,51 Q40,50 53,59 M26,66 Q36,65 44,70'
    right = ' transform="matrix(-1 0 0 1 128 0)"'
    write('magicbook01', 'the last book of a stack, and the goal', [shadow(cover), outlined(cover, 'url(#cover)', line, 9),
        f'<path d="{page}" fill="#fffaf0" stroke="{line}" stroke-width="4" stroke-linejoin="round"/>', f'<path d="{page}" fill="#fde6bd" stroke="{line}" stroke-width="4" stroke-linejoin="round"{right}/>',
        lines(text, ink, 5), glint(91, 58, 23, '#f59a2e'), '<path d="M58,98 V122 L64,117 L70,122 V98 L64,103Z" fill="#f2345c" stroke="#5a0630" stroke-width="4" stroke-linejoin="round"/>'],
        [SOFT, gradient('cover', *COVERS['pink'], x1='0', x2='0')])


def book(name, k, emblem, note):
    """A closed book, its cover in a jewel's colour and with its shape."""
    line = tone(k, 0)
    write(name, note, [rect(16, 12, 100, 112, 12, '#150b38', ' opacity=".5" filter="url(#soft)"'),
        box(14, 6, 98, 112, 11, tone(k, .2), line), f'<path d="M28,98 H112 V112 H28 Q20,105 28,98Z" fill="#fff3d6"/><path d="M30,105 H112" stroke="#d9b98c" stroke-width="2.5"/>',
        f'<path d="M25,6 H102 Q112,6 112,16 V97 H25Z" fill="url(#cover)"/><path d="M14,17 Q14,6 25,6 H31 V98 Q20,98 14,106Z" fill="{tone(k, .28)}"/><path d="M31,6 V98" stroke="{line}" stroke-width="3.5"/>',
        '<path d="M94,6 H102 Q112,6 112,16 V24Z M94,97 H112 V79Z" fill="url(#brass)"/>', emblem, lines('M40,13 H84 M21,16 V62', '#fff', 4, .85)],
        [gradient('cover', tone(k, .74), tone(k, .5), tone(k, .3))])


def books():
    for k in COLORS:
        outline, _, cy = silhouette(k)
        plate = 'M' + ' L'.join(points([(70 + (x - CX) * .47, 53 + (y - cy) * .47) for x, y in outline]).split(' ')) + 'Z'
        book('book_' + k, k, [f'<path d="{plate}" fill="#fff3c4" stroke="#fff3c4" stroke-width="9" stroke-linejoin="round"/>', small_jewel(k, 70, 53, .44, 0, 10)], 'coloured book: opened by a match of its colour beside it')
    book('magicbook_m', 'heather', [f'<circle cx="70" cy="53" r="29" fill="{tone("heather", 0)}"/><circle cx="70" cy="53" r="25" fill="#fff3c4"/>', glint(70, 53, 22, '#f59a2e')], 'goal: coloured books')


# ---- smoke, chains, cages, metal, curtains, lamps ----------------------------------------------------------
def smoke():
    cloud = 'M30,112 Q4,112 6,88 Q-2,66 20,58 Q16,28 44,28 Q54,4 80,16 Q106,16 104,44 Q126,54 118,78 Q126,108 98,112Z'
    puff = lambda *c: [f'<radialGradient id="puff" gradientUnits="userSpaceOnUse" cx="46" cy="34" r="88"><stop offset="0" stop-color="{c[0]}"/><stop offset=".45" stop-color="{c[1]}"/><stop offset="1" stop-color="{c[2]}"/></radialGradient>']
    twirl = 'M28,40 Q8,40 6,24 Q6,8 20,8 Q32,10 28,22 M98,34 Q120,36 122,20 Q122,6 109,7 Q98,9 102,20'
    write('growthSmoke02', 'smoke, 2 layers: awake', [shadow(cloud), lines(twirl, '#38205f', 17), f'<path d="{cloud}" fill="url(#puff)" stroke="#38205f" stroke-width="6" stroke-linejoin="round"/>', lines(twirl, '#c4a5f2', 7),
        lines('M32,50 Q34,40 44,38 M62,26 Q68,20 76,24', '#fff', 5), '<circle cx="46" cy="74" r="10" fill="#fff"/><circle cx="81" cy="74" r="10" fill="#fff"/><circle cx="48" cy="76" r="5.5" fill="#38205f"/><circle cx="79" cy="76" r="5.5" fill="#38205f"/>',
        lines('M35,62 L54,66 M92,62 L73,66', '#38205f', 5), lines('M54,96 Q63,90 73,96', '#38205f', 5)], puff('#ece0ff', '#a27fe0', '#5b3da3'))
    storm = 'M26,112 Q2,110 8,86 L2,70 L18,62 Q10,42 26,36 L20,12 L44,26 L62,2 L78,24 L106,8 L102,36 Q120,44 110,62 L126,72 L119,86 Q126,110 100,112Z'
    bolt = 'M66,88 L50,108 H62 L56,124 L80,101 H68 L76,88Z'
    write('growthSmoke03', 'smoke, 3 layers: a thunder cloud', [shadow(storm), f'<path d="{storm}" fill="url(#puff)" stroke="#4a1050" stroke-width="7" stroke-linejoin="round"/>', lines('M30,52 Q34,42 44,40 M56,24 L63,15', '#fff', 5),
        '<path d="M32,62 L56,72 Q54,84 44,84 Q34,82 32,62Z M95,62 L71,72 Q73,84 83,84 Q93,82 95,62Z" fill="#fff6c4" stroke="#4a1050" stroke-width="4" stroke-linejoin="round"/><circle cx="47" cy="76" r="4" fill="#4a1050"/><circle cx="80" cy="76" r="4" fill="#4a1050"/>',
        outlined(bolt, '#ffd75a', '#5a2a0c', 7)], puff('#ffd0f0', '#cf5fc4', '#7a2a96'))


def chain(x1, y1, x2, y2, n):
    """Links, in turn seen from the front and from the side."""
    a = math.degrees(math.atan2(y2 - y1, x2 - x1))
    step = math.hypot(x2 - x1, y2 - y1) / (n - 1)
    side, front = [], []
    for i in range(n):
        x, y = x1 + (x2 - x1) * i / (n - 1), y1 + (y2 - y1) * i / (n - 1)
        at = f' transform="translate({number(x)} {number(y)}) rotate({number(a)})"'
        if i % 2:
            side.append(f'<path d="M{number(-step * .62)},0 H{number(step * .62)}"{at} stroke="{IRON}" stroke-width="13" stroke-linecap="round"/><path d="M{number(-step * .62)},0 H{number(step * .62)}"{at} stroke="#c3d2ea" stroke-width="6" stroke-linecap="round"/>')
        else:
            w = step * .66
            front.append(f'<rect x="{number(-w)}" y="-9" width="{number(2 * w)}" height="18" rx="9"{at} fill="none" stroke="{IRON}" stroke-width="13"/><rect x="{number(-w)}" y="-9" width="{number(2 * w)}" height="18" rx="9"{at} fill="none" stroke="url(#steel)" stroke-width="6.5"/>')
    return front + side


def chains():
    steel = [gradient('steel', '#f2f8ff', '#8ea6cc', x1='0', x2='0')]
    falling, rising, level = chain(21, 21, 107, 107, 7), chain(21, 107, 107, 21, 7), chain(19, 64, 109, 64, 7)
    write('chain01', 'chain, 1 layer: in front of the piece', [falling], steel)
    write('chain02', 'chain, 2 layers', [falling, rising], steel)
    write('chain03', 'chain, 3 layers', [level, falling, rising], steel)


def cages():
    def cage(name, note, bars, rails, metal, more=()):
        pale, middle, dark, line = metal
        upright, across = gradient('bar', (0, pale), (.45, middle), (1, dark), x1='0', x2='1', y2='0'), gradient('rail', (0, pale), (.45, middle), (1, dark), x1='0', x2='0')
        d = ' '.join([f'M8,{y} H120' for y in rails] + [f'M{x},14 V114' for x in bars])
        write(name, note, [f'<path d="{d}" stroke="{line}" stroke-width="17" stroke-linecap="round"/>', [rect(x - 4.5, 10, 9, 108, 4, 'url(#bar)') for x in bars], [rect(6, y - 5, 116, 10, 5, 'url(#rail)') for y in rails],
            outlined('M48,84 H80 V104 Q80,118 64,121 Q48,118 48,104Z', 'url(#lock)', BRASS), '<path d="M64,91 a6,6 0 0 1 3.5,11 L70,112 H58 L60.5,102 a6,6 0 0 1 3.5,-11Z" fill="#5a2a0c"/>', more],
            [upright, across, gradient('lock', '#fff0b0', '#ef9b25', x1='0', x2='0')])
    steel, gold = ('#f2f8ff', '#a9bedb', '#5a6f9c', IRON), ('#fff6c4', '#ffc23a', '#c8640c', BRASS)
    cage('cage02', 'cage, 2 layers', (14, 64, 114), (11, 54, 117), steel)
    # More layers have better metal, not more bars, so that the colour of the piece stays visible.
    studs = [f'<circle cx="{x}" cy="{y}" r="9" fill="url(#brass)" stroke="{BRASS}" stroke-width="4.5"/><circle cx="{x - 2}" cy="{y - 2.5}" r="2.5" fill="#fff"/>' for x, y in ((14, 11), (114, 11), (14, 117), (114, 117), (64, 54))]
    cage('cage03', 'cage, 3 layers', (14, 64, 114), (11, 54, 117), gold, studs)


def metal():
    plate = [box(7, 7, 114, 114, 17, 'url(#iron2)', IRON, 8), lines('M15,84 V26 Q15,13 28,13 H90', '#fff', 3.5, .8),
             '<path d="M38,24 H90 L104,38 V84 L90,98 H38 L24,84 V38Z" fill="url(#iron)" stroke="#1f2450" stroke-width="4" stroke-linejoin="round"/>']
    band = [rect(4, 48, 120, 30, 6, IRON, ' stroke="#1f2450" stroke-width="5"'), rect(4, 48, 120, 30, 6, 'url(#brass)'), lines('M10,54 H70', '#fff', 3.5, .85)]
    upright = [rect(49, 4, 30, 118, 6, IRON, ' stroke="#1f2450" stroke-width="5"'), rect(49, 4, 30, 118, 6, 'url(#brass)'), lines('M55,10 V40', '#fff', 3.5, .85)]
    bolt = lambda x, y, r: f'<circle cx="{x}" cy="{y}" r="{r}" fill="url(#brass)" stroke="{IRON}" stroke-width="4"/>'
    nut = [outlined('M64,42 L82,52.5 V73.5 L64,84 L46,73.5 V52.5Z', 'url(#iron)', IRON, 8), '<circle cx="64" cy="63" r="8" fill="#3c4f7d"/>']
    corners = [bolt(x, y, 6.5) for x in (22, 106) for y in (22, 104)]
    write('metalbrick02', 'metal brick, 2 layers: a brass band', [plate, corners, band, bolt(18, 63, 6), bolt(110, 63, 6), nut])
    write('metalbrick03', 'metal brick, 3 layers: crossed brass bands', [plate, corners, upright, band, bolt(18, 63, 6), bolt(110, 63, 6), bolt(64, 18, 6), bolt(64, 108, 6), nut])


def curtains():
    line = '#4d0a3c'
    rod = [lines('M10,12 H118', BRASS, 15), lines('M10,12 H118', '#ffc23a', 7), '<circle cx="10" cy="12" r="8.5" fill="url(#brass)" stroke="#5a2a0c" stroke-width="4"/><circle cx="118" cy="12" r="8.5" fill="url(#brass)" stroke="#5a2a0c" stroke-width="4"/>', lines('M24,10 H80', '#fff', 2.5, .9)]
    cloth = [gradient('cloth', '#ff9cc8', '#e8438f', '#a31c66', x1='0', x2='0')]
    dark = '<path d="M14,16 H114 V118 H14Z" fill="#1d1145" stroke="#1d1145" stroke-width="7" stroke-linejoin="round"/>'
    side = 'M14,16 H58 Q54,50 30,72 Q40,96 42,118 H14Z'
    folds = 'M26,20 Q26,52 20,68 M42,20 Q38,46 27,64 M22,84 V112 M32,88 L34,112'
    drape = [outlined(side, 'url(#cloth)', line, 8), lines(folds, '#8a1457', 4.5), lines('M18,22 V56', '#ffd3e7', 4, .9), outlined('M12,66 H36 V78 H12Z', 'url(#brass)', BRASS, 7)]
    mirrored = ['<g transform="translate(128 0) scale(-1 1)">', drape, '</g>']
    write('curtain01', 'curtain, 1 layer: drawn aside', [dark, glint(64, 84, 17, '#ffd75a'), drape, mirrored, rod], cloth)
    closed = 'M12,16 H116 V114 Q107,122 98,114 Q89,122 81,114 Q72,122 64,114 Q55,122 47,114 Q38,122 30,114 Q21,122 12,114Z'
    pleats = [outlined(closed, 'url(#cloth)', line, 8)] + [facet([(x, 20), (x + 8, 20), (x + 8, 113), (x, 113)], '#8a1457', ' opacity=".55"') for x in (24, 41, 58, 75, 92, 106)] + [lines('M17,24 V104 M35,24 V104 M52,24 V104 M69,24 V104 M86,24 V104', '#ffc4de', 3.5, .75)]
    write('curtain02', 'curtain, 2 layers: closed', [pleats, rod], cloth)
    swag = 'M8,16 H120 V42 Q111,58 101,42 Q92,58 82.5,42 Q73,58 64,42 Q55,58 45.5,42 Q36,58 27,42 Q17,58 8,42Z'
    tie = [outlined('M8,78 H120 V92 H8Z', 'url(#brass)', BRASS, 8), lines('M14,82 H70', '#fff', 3, .85), outlined('M57,90 H71 L75,112 H53Z', 'url(#brass)', BRASS, 7), '<circle cx="64" cy="85" r="10" fill="url(#brass)" stroke="#5a2a0c" stroke-width="4.5"/>']
    write('curtain03', 'curtain, 3 layers: closed, tied and with a valance', [pleats, tie, outlined(swag, 'url(#violet)', NIGHT, 8), lines('M12,42 Q17,53 26,43 Q36,53 45,43 Q55,53 64,43 Q73,53 82,43 Q92,53 101,43 Q111,53 116,42', '#ffc23a', 4.5), rod], cloth)


def lamp():
    flame = 'M64,30 Q90,56 86,80 Q82,98 64,98 Q46,98 42,80 Q38,56 64,30Z'
    star = [(64 + math.cos(math.radians(i * 22.5 - 90)) * r, 68 + math.sin(math.radians(i * 22.5 - 90)) * r) for i in range(16) for r in [60 if i % 2 == 0 else 37]]
    write('lamp-breaking', 'lantern that bursts and frees its glint', ['<circle cx="64" cy="68" r="64" fill="url(#halo)"/>', facet(star, '#ffb52e', ' stroke="#8a3d08" stroke-width="5" stroke-linejoin="round"'), facet(scaled(star, .76, 64, 68), '#ffe27a'),
        outlined(flame, '#fffbe0', '#8a3d08', 8), '<circle cx="55" cy="74" r="4.5" fill="#5a2a0c"/><circle cx="73" cy="74" r="4.5" fill="#5a2a0c"/><path d="M57,82 Q64,94 71,82Z" fill="#5a2a0c"/>',
        ['<g transform="rotate(-22 60 20) translate(-8 -6)">', outlined('M44,10 H84 L104,32 V36 H24 V32Z', 'url(#brass)', BRASS, 8), lines('M48,16 H68', '#fff', 3.5, .9), '</g>'],
        ['<g transform="rotate(9 64 112)">', outlined('M22,106 H106 V120 H22Z', 'url(#brass)', BRASS, 8), '</g>'],
        outlined('M8,62 L22,70 L12,84Z M106,54 L121,62 L108,74Z M100,92 L116,92 L108,102Z', '#fff3c4', BRASS, 6)],
        ['<radialGradient id="halo"><stop offset=".35" stop-color="#ffd65c" stop-opacity=".85"/><stop offset="1" stop-color="#ffb020" stop-opacity="0"/></radialGradient>'])


# ---- mechanisms --------------------------------------------------------------------------------------------
def creators():
    funnel = 'M10,32 H118 L112,52 L88,78 V106 H40 V78 L16,52Z'
    def creator(name, note, load, body, dark, line):
        write(name, note, [shadow(funnel), load, outlined(funnel, f'url(#{body})', line), facet([(88, 78), (88, 106), (74, 106), (74, 78), (92, 40), (114, 40), (112, 52)], dark, ' opacity=".35"'),
            outlined('M6,26 H122 V40 H6Z', 'url(#brass)', BRASS, 8), lines('M12,30 H76', '#fff', 3.5, .9), outlined('M34,104 H94 V118 H34Z', 'url(#brass)', BRASS, 8),
            f'<path d="M46,111 H82 L64,124Z" fill="{BRASS}" stroke="{BRASS}" stroke-width="4" stroke-linejoin="round"/>', lines('M20,48 L44,74 V96', '#fff', 4, .8)])
    creator('creator', 'funnel that feeds jewels into the column below; creator-handle turns on it', [small_jewel('r', 34, 19, .3), small_jewel('b', 94, 19, .3), small_jewel('y', 64, 16, .32)], 'violet', '#1d1145', NIGHT)
    gold = [facet([(x + math.cos(math.radians(i * 22.5)) * r, 19 + math.sin(math.radians(i * 22.5)) * r) for i in range(16) for r in [19 if i % 2 == 0 else 13]], 'url(#burst)', f' stroke="{BRASS}" stroke-width="4" stroke-linejoin="round"') for x in (34, 94)]
    creator('creator-piece', 'funnel that feeds chosen kinds of pieces; creator-handle turns on it', [gold, outlined('M46,20 L58,8 V14 H70 V8 L82,20 L70,32 V26 H58 V32Z', 'url(#mark)', BRASS, 7)], 'pink', '#4d0a3c', '#4d0a3c')
    spokes = 'M64,42 V86 M42,64 H86'
    knobs = ''.join(f'<circle cx="{x}" cy="{y}" r="8" fill="url(#brass)" stroke="{BRASS}" stroke-width="4.5"/>' for x, y in ((64, 38), (64, 90), (38, 64), (90, 64)))
    write('creator-handle', 'handle of both funnels; turns about its centre, which is the centre of the cell', [lines(spokes, BRASS, 13), lines(spokes, '#ffc23a', 6), knobs, f'<circle cx="64" cy="64" r="11" fill="#f8506a" stroke="{BRASS}" stroke-width="5"/><circle cx="61" cy="60" r="3" fill="#fff"/>'])


def jewel_cases():
    slots = ((64, 40), (38, 82), (90, 82))
    for k in COLORS:
        outline, _, cy = silhouette(k)
        line = tone(k, 0)
        holes = [[facet([(x + (px - CX) * .36, y + (py - CY) * .36) for px, py in outline], tone(k, .02), f' stroke="{tone(k, .9)}" stroke-width="4.5" stroke-linejoin="round"')] for x, y in slots]
        write('jewelcase_' + k, 'open jewel case; the three sockets are at ' + ', '.join(f'{x},{y}' for x, y in slots), [box(6, 6, 116, 116, 20, 'url(#frame)', line, 8), rect(17, 16, 94, 94, 13, line), rect(20, 21, 88, 86, 10, tone(k, .2)),
            holes, lines('M15,58 V26 Q15,13 28,13 H60', '#fff', 4, .9), outlined('M50,108 H78 V121 H50Z', 'url(#brass)', BRASS, 7), '<circle cx="64" cy="114" r="3.5" fill="#5a2a0c"/>'],
            [gradient('frame', tone(k, .78), tone(k, .5), tone(k, .28))])
        body = small_jewel(k, 64, 64 + (cy - CY) * .94, .94, 0, 13)
        write(f'jewelcase_{k}01', 'one collected jewel, for a socket of its case', body, size=23)


def moulds():
    for k in COLORS:
        outline, _, cy = silhouette(k)
        pit = [(64 + (x - CX) * .69, 65 + (y - cy) * .69) for x, y in outline]
        d = 'M' + ' L'.join(points(pit).split(' ')) + 'Z'
        write('mould_' + k, 'mould: takes a jewel of its colour from above', [box(6, 6, 116, 116, 14, 'url(#brass)', BRASS, 8), rect(15, 15, 98, 98, 9, 'url(#cream)', f' stroke="{BRASS}" stroke-width="4"'), lines('M12,60 V20 Q12,12 20,12 H66', '#fff', 3.5, .9),
            f'<path d="{d}" fill="{tone(k, 0)}" stroke="{tone(k, 0)}" stroke-width="16" stroke-linejoin="round"/><path d="{d}" fill="{tone(k, .5)}" stroke="{tone(k, .6)}" stroke-width="7" stroke-linejoin="round"/>',
            f'<clipPath id="pit"><path d="{d}"/></clipPath><g clip-path="url(#pit)"><path d="{d}" fill="{tone(k, .04)}"/><path d="{d}" fill="{tone(k, .19)}" transform="translate(5 10)"/></g>',
            [f'<circle cx="{x}" cy="{y}" r="5.5" fill="url(#brass)" stroke="{BRASS}" stroke-width="3.5"/>' for x in (20, 108) for y in (20, 108)]])


def scrolls():
    paper = [gradient('paper', (0, '#fffdf4'), (.7, '#fdebcb'), (1, '#e3b981'), x1='0', x2='0')]
    def sheet(x1, x2, marks):
        return [f'<path d="M{x1},22 H{x2} V106 H{x1}Z" fill="{BRASS}"/>', f'<path d="M{x1},27 H{x2} V101 H{x1}Z" fill="url(#paper)"/>', f'<path d="M{x1},36 H{x2} M{x1},92 H{x2}" stroke="#e8438f" stroke-width="4"/>', marks]
    def rod(x, w, fill):
        return [outlined(f'M{x - 5},4 H{x + 5} V124 H{x - 5}Z', 'url(#wood)', WOOD, 8), rect(x - w, 14, 2 * w, 100, 9, BRASS, f' stroke="{BRASS}" stroke-width="8"'), rect(x - w, 14, 2 * w, 100, 9, fill)]
    rune = lambda x: [glint(x, 64, 17, '#a15fd0')]
    roll = gradient('roll', (0, '#ffe9bd'), (.3, '#fffdf4'), (.65, '#f4d09a'), (1, '#b97d48'), x1='0', x2='1', y2='0')
    write('magicscroll01', 'scroll, END: the roll; the paper comes from the right', [sheet(40, 128, rune(94)), rod(36, 22, 'url(#roll)'), lines('M24,24 V82', '#fff', 4, .9), lines('M46,22 V106', '#c98f58', 3), '<path d="M14,54 H58 V74 H14Z" fill="#e8438f" stroke="#5c0f4c" stroke-width="3.5"/>'], paper + [roll])
    write('magicscroll02', 'scroll, MIDDLE: paper from edge to edge', [sheet(0, 128, [rune(64), lines('M14,64 H34 M94,64 H114', '#c9a0dd', 5)])], paper)
    write('magicscroll03', 'scroll, BEGIN: the rod that the paper hangs on, at the right', [sheet(0, 96, rune(40)), rod(98, 10, 'url(#violet)'), lines('M92,22 V76', '#fff', 3.5, .8)], paper)
    write('magicscroll04', 'scroll, the last cell: the roll beside the rod', [sheet(40, 96, ''), rod(98, 10, 'url(#violet)'), rod(36, 22, 'url(#roll)'), lines('M24,24 V82', '#fff', 4, .9), lines('M46,22 V106', '#c98f58', 3), '<path d="M14,54 H58 V74 H14Z" fill="#e8438f" stroke="#5c0f4c" stroke-width="3.5"/>'], paper + [roll])
    write('magicscroll_m', 'goal: scrolls', ['<g transform="rotate(-24 64 64)">', rect(8, 44, 112, 50, 14, '#150b38', ' opacity=".5" filter="url(#soft)"'), outlined('M2,58 H126 V70 H2Z', 'url(#wood)', WOOD, 8), box(14, 38, 100, 52, 13, 'url(#roll)', BRASS), lines('M24,47 H86', '#fff', 5, .95), lines('M18,74 H110', '#c98f58', 3.5),
        outlined('M50,38 H78 V90 H50Z', 'url(#pink)', '#5c0f4c', 7), '</g>', '<circle cx="64" cy="64" r="17" fill="#5a2a0c"/><circle cx="64" cy="64" r="13" fill="url(#brass)"/>', glint(64, 64, 10, '#fff')],
        [gradient('roll', '#fffdf4', '#fdebcb', '#c98f58', x1='0', x2='0')])


# ---- the gem of the cushion --------------------------------------------------------------------------------
def magic_gem(x, y, s):
    """The classic diamond seen from the side: no jewel of the board has this outline."""
    at = lambda *p: [(x + (px - 64) * s, y + (py - 64) * s) for px, py in p]
    whole = at((34, 20), (94, 20), (120, 50), (64, 116), (8, 50))
    k = 'teal'
    planes = [(at((34, 20), (8, 50), (40, 50)), .9), (at((34, 20), (64, 20), (40, 50)), .74), (at((64, 20), (40, 50), (88, 50)), .95), (at((64, 20), (94, 20), (88, 50)), .58), (at((94, 20), (120, 50), (88, 50)), .46),
              (at((8, 50), (40, 50), (64, 116)), .6), (at((40, 50), (88, 50), (64, 116)), .5), (at((88, 50), (120, 50), (64, 116)), .28)]
    return [facet(whole, tone(k, 0), f' stroke="{tone(k, 0)}" stroke-width="{number(max(8, 10 * s))}" stroke-linejoin="round"'), [facet(p, tone(k, t)) for p, t in planes], facet(at((44, 54), (62, 54), (62, 96)), '#eafffb', ' opacity=".6"')]


def cushion():
    write('MagicGem', 'goal: the gem that the cushion gives', [magic_gem(64, 62, .94), glint(40, 32, 15, '#fff'), glint(104, 100, 12, '#fff6c4')])
    pillow = 'M14,62 Q64,74 114,62 Q106,88 116,112 Q64,124 12,112 Q22,88 14,62Z'
    tassel = ''.join(f'<circle cx="{x}" cy="{y}" r="7.5" fill="url(#brass)" stroke="{BRASS}" stroke-width="4.5"/>' for x, y in ((13, 62), (115, 62), (11, 112), (117, 112)))
    write('magicgem-cushion', 'cushion that gives a magic gem at each hit', [shadow(pillow), outlined(pillow, 'url(#pink)', '#5c0f4c'), lines('M16,112 Q64,122 112,112', '#ffc23a', 4), lines('M24,72 Q22,88 22,98', '#fff', 4.5, .85), '<path d="M36,74 Q64,96 92,74 Q64,80 36,74Z" fill="#7a1250"/>', tassel, magic_gem(64, 47, .72), glint(96, 18, 13, '#fff6c4')])


# ---- two by two --------------------------------------------------------------------------------------------
def basin():
    def at(r, i):
        a = math.radians(i * 45 - 90)
        return 128 + math.cos(a) * r, 128 + math.sin(a) * r
    outer = ring(16, 118, math.pi / 16, 128, 126)
    blocks = []
    for i in range(8):
        a, b = math.radians(i * 45 - 112.5), math.radians(i * 45 - 67.5)
        arc = lambda r: [(128 + math.cos(a + (b - a) * t / 2) * r, 126 + math.sin(a + (b - a) * t / 2) * r) for t in range(3)]
        q = arc(117) + arc(66)[::-1]
        blocks.append(facet(q, mix('#565c99', '#c9cff2', shade(q, 126, 0, 128)), ' stroke="#27265a" stroke-width="4" stroke-linejoin="round"'))
    sockets = [f'<circle cx="{number(at(93, i)[0])}" cy="{number(at(93, i)[1] - 2)}" r="17" fill="#27265a"/>' for i in range(8)]
    tap = [outlined('M112,70 H144 V80 H136 V94 H150 Q172,94 172,116 V128 H150 V118 H136 V166 H120 V94 H120 V80 H112Z', 'url(#brass)', BRASS, 10),
           outlined('M94,58 Q94,50 102,50 H154 Q162,50 162,58 Q162,66 154,66 H102 Q94,66 94,58Z', 'url(#pink)', '#5c0f4c', 9), outlined('M108,160 H148 V174 H108Z', 'url(#brass)', BRASS, 9), lines('M126,98 V156 M102,55 H132', '#fff', 4.5, .9),
           outlined('M161,136 Q172,151 169,158 Q161,168 153,158 Q150,151 161,136Z', '#d9fffb', '#053f52', 7)]
    write('magicstone', 'tap in its basin, 2x2 cells; eight stones go around it, centres 93 from 128,126, the first one at the top, then clockwise', ['<circle cx="128" cy="136" r="116" fill="#150b38" opacity=".5" filter="url(#soft)"/>',
        facet(outer, '#27265a', ' stroke="#27265a" stroke-width="14" stroke-linejoin="round"'), blocks, sockets, '<circle cx="128" cy="126" r="64" fill="#27265a"/><circle cx="128" cy="128" r="58" fill="url(#water)"/>',
        lines('M84,140 Q94,148 104,140 M146,176 Q156,182 168,172 M88,104 Q96,96 106,98', '#d9fffb', 4, .7), tap], view=(256, 256), size=136)
    gem = ring(8, 25, math.pi / 8, 32, 32)
    write('magicstone-unlit', 'stone of the tap, dark', [facet(gem, '#27265a', ' stroke="#27265a" stroke-width="7" stroke-linejoin="round"'), facet(gem, '#565c99'), facet(scaled(gem, .62, 32, 32), '#40427c'), glint(32, 32, 12, '#8b92c6')], view=(64, 64), size=22)
    write('magicstone-lit', 'stone of the tap, lit', ['<circle cx="32" cy="32" r="32" fill="url(#glow)"/>', stone('y', scaled(gem, .86, 32, 32), .62, 7, 32, 32, False), glint(32, 32, 15, '#fff')],
          ['<radialGradient id="glow"><stop offset=".5" stop-color="#ffd65c" stop-opacity=".9"/><stop offset="1" stop-color="#ffb020" stop-opacity="0"/></radialGradient>'], view=(64, 64), size=28)


FRUITS = ((84, 78), (168, 70), (66, 128), (184, 126))


def tree():
    crown = 'M60,170 Q14,172 12,128 Q6,92 42,84 Q44,36 92,36 Q120,4 160,28 Q206,26 212,72 Q250,86 244,126 Q244,168 198,170 Q166,186 128,174 Q92,186 60,170Z'
    trunk = 'M104,150 H152 Q150,196 160,216 L190,238 H66 L96,216 Q106,196 104,150Z'
    nests = [f'<circle cx="{x}" cy="{y}" r="21" fill="#0f6a4c"/>' for x, y in FRUITS]
    light = 'M40,120 Q34,98 56,94 Q58,52 98,50 Q124,22 156,42 Q132,42 118,62 Q84,62 78,98 Q48,104 40,120Z'
    write('candytree', 'sweet tree, 2x2 cells; its four fruits go to ' + ', '.join(f'{x},{y}' for x, y in FRUITS), [rect(40, 224, 176, 20, 10, '#150b38', ' opacity=".5" filter="url(#soft)"'),
        outlined(trunk, 'url(#wood)', WOOD, 11), '<path d="M134,170 Q136,206 150,232 H180 L158,214 Q148,196 150,170Z" fill="#6a3230" opacity=".55"/>', lines('M114,180 Q114,200 106,216', '#ffd9ae', 5, .9),
        outlined(crown, 'url(#leaf)', '#0a4238', 12), f'<path d="{light}" fill="#e3ff9a" opacity=".55"/>', '<path d="M60,168 Q100,160 128,170 Q170,160 198,168 Q236,164 240,132 Q226,152 196,148 Q160,164 128,152 Q92,162 62,150 Q30,150 16,134 Q22,166 60,168Z" fill="#0d6b52" opacity=".5"/>',
        nests, lines('M30,112 Q30,100 42,96 M56,78 Q60,56 84,50', '#fff', 6, .95),
        '<circle cx="118" cy="196" r="5" fill="#43182a"/><circle cx="138" cy="196" r="5" fill="#43182a"/>', lines('M122,206 Q128,212 134,206', '#43182a', 4), glint(126, 108, 20, '#fffbe0')], view=(256, 256), size=136)
    write('candytree-fruit', 'fruit of the sweet tree', [lines('M32,20 Q32,8 40,5', '#43182a', 6), stone('heather', ring(8, 23, math.pi / 8, 32, 37), .56, 7, 32, 37), outlined('M33,15 Q42,4 56,10 Q50,22 33,15Z', 'url(#leaf)', '#0a4238', 5)], view=(64, 64), size=30)


def shelf():
    colors = ['pink', 'teal', 'gold', 'sky', 'moss']
    defs = [gradient(c, *COVERS[c]) for c in colors]
    rows, seed = [], 3
    for row, floor in enumerate((94, 160, 226)):
        x, i = 34, 0
        while x < 212:
            seed = (seed * 37 + 11) % 101
            w, h = 17 + seed % 3 * 5, 40 + seed % 4 * 4
            if x + w > 224:
                break
            c = colors[(i + row * 2) % 5]
            lean = ' transform="rotate(-9 %d %d)"' % (x + w, floor) if i == 5 - row else ''
            x += 4 if lean else 0
            rows.append(f'<rect x="{x}" y="{floor - h}" width="{w}" height="{h}" rx="3" fill="url(#{c})" stroke="#2a1247" stroke-width="5"{lean}/><path d="M{x},{floor - h + 10} H{x + w} M{x},{floor - 9} H{x + w}" stroke="#fff3c4" stroke-width="3"{lean}/>')
            x += w + 2
            i += 1
    boards = [[rect(20, y, 216, 12, 3, WOOD, f' stroke="{WOOD}" stroke-width="6"'), rect(20, y, 216, 12, 3, 'url(#wood)'), lines(f'M28,{y + 3} H150', '#ffd9ae', 3, .8)] for y in (94, 160, 226)]
    top = 'M14,34 Q60,30 84,16 Q128,-4 172,16 Q196,30 242,34 V46 H14Z'
    write('bookshelf', 'bookshelf, 2x2 cells: gives a book at each hit', [rect(12, 30, 232, 220, 10, '#150b38', ' opacity=".5" filter="url(#soft)"'), box(14, 38, 228, 206, 8, 'url(#wood)', WOOD, 11), rect(28, 46, 200, 190, 4, '#43182a'), rect(31, 52, 194, 184, 3, '#5a2436'), rows, boards,
        outlined(top, 'url(#wood)', WOOD, 11), lines('M26,39 Q66,34 90,21 Q108,12 128,11', '#ffd9ae', 4.5, .9), glint(128, 26, 15, '#ffd75a'), lines('M20,58 V180', '#ffd9ae', 4, .8)], defs, view=(256, 256), size=136)


if __name__ == '__main__':
    for draw in (stacks, last_book, books, smoke, chains, cages, metal, curtains, lamp, creators, jewel_cases, moulds, scrolls, cushion, basin, tree, shelf):
        draw()
