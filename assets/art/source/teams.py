"""Writes the 95 badges of the teams: five frames, nineteen signs, changing colours."""
from pen import *
from icons import dot
FRAMES = ['M64,9 Q87,22 112,20 Q116,86 64,118 Q12,86 16,20 Q41,22 64,9Z', dot(64, 64, 54), poly(ring(6, 57, 64, 64)), 'M18,12 H110 V112 L64,92 L18,112Z', poly([(40, 12), (88, 12), (116, 40), (116, 88), (88, 116), (40, 116), (12, 88), (12, 40)])]
FIELD = ['violet', 'sky', 'heather', 'moss', 'coral', 'teal', 'gold']
RIM = [('#fffdf4', '#e9c98f'), ('#fff6c4', '#f0a032'), ('#ffffff', '#b7cae8')]
def turn(p, a): c, s = math.cos(math.radians(a)), math.sin(math.radians(a)); return [(64+(x-64)*c-(y-62)*s, 62+(x-64)*s+(y-62)*c) for x, y in p]
ST = lambda r, k, q, t=-90: poly([p for i in range(k) for p in (ring(k, r, 64, 62, t)[i], ring(k, r*q, 64, 62, t+180/k)[i])])
SIGNS = [spark(64, 62, 31), ST(30, 5, .48), 'M64,88 C38,73 34,58 37,49 C41,37 57,37 64,48 C71,37 87,37 91,49 C94,58 90,73 64,88Z', 'M64,32 Q88,60 85,71 A21.500,21.500 0 0 1 43,71 Q40,60 64,32Z'.replace('500', '5'), 'M46,78 Q30,38 90,34 Q92,90 50,84 L40,96 L33,90Z', 'M74,36 a28,28 0 1 0 15,40 a23,23 0 0 1 -15,-40Z', ST(31, 12, .72),
 'M36,44 L51,60 L64,36 L77,60 L92,44 L86,84 H42Z', 'M69,30 Q67,45 79,53 Q91,64 87,77 Q81,92 64,92 Q46,92 41,75 Q40,61 52,52 Q54,60 58,58 Q56,41 69,30Z', dot(64, 46, 16) + 'M59,58 H69 V92 H59Z M69,72 H80 V79 H69Z M69,84 H78 V91 H69Z', 'M71,30 L41,67 H60 L53,94 L88,56 H68Z',
 'M64,62 C76,62 88,76 82,86 C77,93 70,88 64,88 C58,88 51,93 46,86 C40,76 52,62 64,62Z' + dot(42, 58, 7) + dot(55, 44, 8) + dot(73, 44, 8) + dot(86, 58, 7), 'M59,92 V78 H40 L53,62 H45 L64,32 L83,62 H75 L88,78 H69 V92Z', 'M32,86 L56,42 L67,60 L75,49 L96,86Z', 'M36,38 H92 V52 H86 V88 H72 V54 H56 V88 H42 V52 H36Z', poly(turn([(38, 34), (90, 34), (90, 58), (71, 58), (71, 98), (57, 98), (57, 58), (38, 58)], 40)),
 'M48,38 H80 L94,56 L64,92 L34,56Z', 'M64,56 C52,32 32,36 36,53 C39,64 52,64 60,62 C46,66 42,86 53,87 C60,87 64,76 64,68 C64,76 68,87 75,87 C86,86 82,66 68,62 C76,64 89,64 92,53 C96,36 76,32 64,56Z', 'M64,32 C81,32 84,48 84,61 C84,73 89,77 93,83 H35 C39,77 44,73 44,61 C44,48 47,32 64,32Z' + dot(64, 88, 7)]
if __name__ == '__main__':
    for i in range(95):
        f, g = divmod(i, 19); c = RAMP[FIELD[(g+f*3) % 7]]; rim = RIM[(i//7) % 3]; light = FIELD[(g+f*3) % 7] != 'gold'; y = 'translate(0 -6)' if f == 3 else ''
        sign = f'<g transform="translate(64 62) scale({.92 if f != 3 else .8}) translate(-64 {-62 if f != 3 else -71})" stroke-linejoin="round"><use href="#s" y="3" fill="{c[4]}" stroke="{c[4]}" stroke-width="9"/><use href="#s" fill="{c[4]}" stroke="{c[4]}" stroke-width="9"/><use href="#s" fill="{"#fffaf0" if light else "#fff"}"/></g>'
        write('items', f'img_teamBadge_{i+1:02}', '0 0 128 128', (80, 80), [f'<use href="#f" fill="{c[4]}" stroke="{c[4]}" stroke-width="10" stroke-linejoin="round"/><use href="#f" fill="url(#r)"/>', f'<use href="#f" transform="translate(64 63) scale(.81) translate(-64 -63)" fill="url(#c)" stroke="{c[3]}" stroke-width="4" stroke-linejoin="round"/>', sign], [f'<path id="f" d="{FRAMES[f]}"/><path id="s" d="{SIGNS[g]}"/>', lin('r', (0, rim[0]), (1, rim[1])), lin('c', (0, c[0]), (.5, c[1]), (1, c[2]))])
