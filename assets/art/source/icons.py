"""Writes the icon set: white signs for buttons, coloured ones for things."""
import math
from pen import *

def arc(cx, cy, r, a, b):
    p = lambda t: (cx+math.cos(math.radians(t))*r, cy+math.sin(math.radians(t))*r)
    (x, y), (u, v) = p(a), p(b)
    return f'M{n(x)},{n(y)} A{r},{r} 0 {int(abs(b-a) > 180)} {int(b > a)} {n(u)},{n(v)}'
def dot(x, y, r): return f'M{n(x-r)},{n(y)} a{n(r)},{n(r)} 0 1 1 {n(2*r)},0 a{n(r)},{n(r)} 0 1 1 {n(-2*r)},0Z'
def box(x, y, w, h, r): return f'M{x+r},{y} H{x+w-r} a{r},{r} 0 0 1 {r},{r} V{y+h-r} a{r},{r} 0 0 1 {-r},{r} H{x+r} a{r},{r} 0 0 1 {-r},{-r} V{y+r} a{r},{r} 0 0 1 {r},{-r}Z'
def gear(cx, cy, r, R, k):
    p = []
    for i in range(k):
        t = i*360/k-90; s = 360/k
        for q, o in ((r, -.30), (R, -.19), (R, .19), (r, .30)): p.append((cx+math.cos(math.radians(t+o*s))*q, cy+math.sin(math.radians(t+o*s))*q))
    return poly(p)
STAR = poly([q for i in range(5) for q in ((64+math.cos(math.radians(-90+72*i))*46, 68+math.sin(math.radians(-90+72*i))*46), (64+math.cos(math.radians(-54+72*i))*23, 68+math.sin(math.radians(-54+72*i))*23))])
INK = '#16205f'
SLASH = ('M34,98 L98,34', 'coral', 13)
SPEAKER = 'M22,54 H38 L62,32 V104 L38,82 H22Z'
NOTE = 'M50,90 V38 L92,28 V80'
BELL = 'M64,26 C86,26 92,42 92,60 C92,78 98,82 104,90 H24 C30,82 36,78 36,60 C36,42 42,26 64,26Z'
HEART = 'M64,108 C24,84 18,62 20,48 C24,26 52,24 64,44 C76,24 104,26 108,48 C110,62 104,84 64,108Z'
LOCK = box(26, 62, 76, 50, 14)
KEYHOLE = '<path d="M64,72 a8,8 0 0 1 4.5,14.5 L71,98 H57 L59.5,86.5 a8,8 0 0 1 4.5,-14.5Z" fill="#5a2a0c"/>'
def bust(x, y, s, ramp, skin='cream'):
    return [(f'M{n(x-34*s)},{n(y+46*s)} C{n(x-34*s)},{n(y+6*s)} {n(x+34*s)},{n(y+6*s)} {n(x+34*s)},{n(y+46*s)}Z', ramp), (dot(x, y-10*s, 22*s), skin)]
SHINE = lambda d, w=5: f'<path d="{d}" fill="none" stroke="#fff" stroke-width="{w}" opacity=".9"/>'
R = 'white'
ICONS = {
 'pause': ([('M46,44 V90 M82,44 V90', R, 19)],),
 'settings': ([(gear(64, 67, 32, 46, 8), R)], f'<circle cx="64" cy="64" r="14" fill="#3fb0f7" stroke="{INK}" stroke-width="7"/>'),
 'check': ([('M30,68 L54,92 L98,44', 'moss', 20)], SHINE('M30,60 L54,84 L96,38')),
 'close': ([('M42,46 L86,90 M86,46 L42,90', R, 19)],),
 'back': ([('M78,36 L46,67 L78,98', R, 19)],),
 'next': ([('M50,36 L82,67 L50,98', R, 19)],),
 'arrow-up': ([('M64,26 L102,66 H80 V106 H48 V66 H26Z', R)],),
 'arrow-down': ([('M64,108 L102,68 H80 V28 H48 V68 H26Z', R)],),
 'retry': ([(arc(64, 72, 31, 5, 262), R, 15), ('M60,20 L92,41 L60,62Z', R)],),
 'home': ([('M64,24 L110,64 L100,72 V106 H28 V72 L18,64Z', R)], f'<path d="M52,102 V80 a12,12 0 0 1 24,0 V102Z" fill="#3fb0f7" stroke="{INK}" stroke-width="6"/>'),
 'play': ([('M44,34 L98,67 L44,100Z', R, 0)], ''),
 'sound': ([(SPEAKER, R), (arc(64, 68, 20, -42, 42), R, 10), (arc(64, 68, 39, -44, 44), R, 10)],),
 'sound-off': ([(SPEAKER, 'mist'), ('M78,54 L104,82 M104,54 L78,82', 'coral', 12)],),
 'alarm': ([(dot(64, 100, 12), R), (BELL, R), ('M64,24 V28', R, 12)],),
 'music': ([(NOTE, R, 12), ('M50,34 L92,24 V44 L50,54Z', R), (dot(39, 92, 14), R), (dot(81, 82, 14), R)],),
 'music-off': ([(NOTE, 'mist', 12), ('M50,34 L92,24 V44 L50,54Z', 'mist'), (dot(39, 92, 14), 'mist'), (dot(81, 82, 14), 'mist'), ('M26,40 L102,104', 'coral', 12)],),
 'vibrate': ([(box(44, 26, 40, 84, 10), R), ('M26,50 L18,62 L28,74 L20,86 M102,50 L110,62 L100,74 L108,86', R, 8)], f'<rect x="53" y="36" width="22" height="46" rx="3" fill="#3fb0f7" stroke="{INK}" stroke-width="5"/><circle cx="64" cy="94" r="4" fill="{INK}"/>'),
 'bell': ([(dot(64, 100, 12), 'gold'), (BELL, 'gold'), ('M64,24 V28', 'gold', 12)], SHINE('M46,62 C46,44 50,36 58,33')),
 'bell-off': ([(dot(64, 100, 12), 'mist'), (BELL, 'mist'), ('M64,24 V28', 'mist', 12), ('M26,34 L104,104', 'coral', 12)],),
 'info': ([('M64,70 V98', R, 20), (dot(64, 35, 12), R)],),
 'help': ([('M43,46 C43,18 87,20 87,46 C87,62 64,58 64,74', R, 16), (dot(64, 106, 10), R)],),
 'mail': ([(box(16, 34, 96, 70, 12), 'cream')], '<path d="M22,40 L64,72 L106,40" fill="none" stroke="#b5713a" stroke-width="7"/><path d="M24,94 L48,70 M104,94 L80,70" fill="none" stroke="#e3bd86" stroke-width="5"/>' + f'<circle cx="64" cy="74" r="13" fill="#e8438f" stroke="#4d0a3c" stroke-width="5"/><path d="{spark(64, 74, 9)}" fill="#fff"/>'),
 'chat': ([('M36,30 H92 a20,20 0 0 1 20,20 V66 a20,20 0 0 1 -20,20 H62 L38,108 V86 H36 a20,20 0 0 1 -20,-20 V50 a20,20 0 0 1 20,-20Z', 'sky')], ''.join(f'<circle cx="{x}" cy="55" r="7.5" fill="#fff"/>' for x in (42, 64, 86))),
 'search': ([('M80,82 L104,106', 'gold', 17), (dot(54, 56, 34), 'gold')], '<circle cx="54" cy="51" r="23" fill="#8fe3ff" stroke="#5a2a0c" stroke-width="5"/><path d="M40,50 Q42,38 53,36" fill="none" stroke="#fff" stroke-width="6"/>'),
 'edit': ([('M84,26 L106,48 L48,106 L18,112 L26,84Z', 'gold')], '<path d="M26,79 L48,101 L18,107Z" fill="#fff3d6" stroke="#5a2a0c" stroke-width="4"/><path d="M84,21 L106,43 L95,54 L73,32Z" fill="#f8506a" stroke="#5a2a0c" stroke-width="4"/><path d="M36,80 L73,43" fill="none" stroke="#fff" stroke-width="5" opacity=".9"/>'),
 'trash': ([('M32,48 H96 L90,110 H38Z', R), ('M26,40 H102', R, 14), ('M52,32 H76', R, 12)], f'<path d="M51,60 L53,94 M64,60 V94 M77,60 L75,94" stroke="{INK}" stroke-width="7" fill="none"/>'),
 'exit': ([(box(24, 26, 52, 84, 10), R), ('M58,58 H84 V40 L114,68 L84,96 V78 H58Z', 'coral')],),
 'share': ([('M92,38 L36,68 L92,98', R, 11), (dot(92, 38, 17), R), (dot(36, 68, 17), R), (dot(92, 98, 17), R)],),
 'clock': ([(dot(64, 68, 45), 'gold')], '<circle cx="64" cy="63" r="33" fill="#fffaf0" stroke="#5a2a0c" stroke-width="5"/><path d="M64,42 V64 L79,73" fill="none" stroke="#4a1f5e" stroke-width="9"/><path d="M26,52 Q32,32 50,25" fill="none" stroke="#fff" stroke-width="5"/>'),
 'gift': ([(box(24, 58, 80, 52, 8), 'heather'), (box(16, 42, 96, 24, 8), 'heather'), ('M64,42 C44,42 34,34 38,24 C44,14 60,22 64,42 C68,22 84,14 90,24 C94,34 84,42 64,42Z', 'gold')], '<path d="M55,37 H73 V105 H55Z" fill="#ffc93f" stroke="#5a2a0c" stroke-width="4"/><path d="M24,44 H46" stroke="#fff" stroke-width="5" opacity=".8"/>'),
 'lock': ([('M42,64 V46 a22,22 0 0 1 44,0 V64', 'steel', 13), (LOCK, 'gold')], KEYHOLE),
 'unlock': ([('M42,64 V43 a22,22 0 0 1 43,-6', 'steel', 13), (LOCK, 'gold')], KEYHOLE),
 'star': ([(STAR, 'gold')], '<path d="M64,17 L75,43 L64,63 L53,43Z M64,63 L75,43 L107,49Z" fill="#fff3a8" opacity=".75"/><path d="M64,63 L91,100 L64,86Z M64,63 L108,49 L86,70Z" fill="#d2700f" opacity=".45"/>'),
 'map': ([('M16,40 L48,28 L80,40 L112,28 V96 L80,108 L48,96 L16,108Z', 'cream')], '<path d="M48,23 L80,35 V103 L48,91Z" fill="#e3bd86" opacity=".75"/><path d="M28,84 Q44,62 58,70 T84,58" fill="none" stroke="#e8438f" stroke-width="7" stroke-dasharray="1 13"/><path d="M92,32 L104,44 M104,32 L92,44" stroke="#d2203f" stroke-width="7" fill="none"/>'),
 'video': ([(box(14, 32, 100, 74, 16), 'violet')], '<path d="M52,46 L84,64 L52,82Z" fill="#fff" stroke="#fff" stroke-width="8"/><path d="M26,38 H66" stroke="#fff" stroke-width="5" opacity=".7" fill="none"/>'),
 'heart': ([(HEART, 'coral')], '<ellipse cx="40" cy="48" rx="12" ry="7" transform="rotate(-40 40 48)" fill="#fff" opacity=".95"/><circle cx="92" cy="66" r="4" fill="#fff" opacity=".8"/>'),
 'trophy': ([('M38,38 H20 Q20,66 44,70 M90,38 H108 Q108,66 84,70', 'gold', 9), ('M34,26 H94 Q94,74 72,84 V96 H88 V110 H40 V96 H56 V84 Q34,74 34,26Z', 'gold')], f'<path d="{spark(64, 48, 19)}" fill="#fff"/>' + SHINE('M43,30 Q44,52 52,63')),
 'crown': ([('M18,44 L42,62 L64,28 L86,62 L110,44 L100,104 H28Z', 'gold'), (dot(18, 42, 8), 'gold'), (dot(64, 26, 8), 'gold'), (dot(110, 42, 8), 'gold')], '<path d="M31,84 H97" stroke="#5a2a0c" stroke-width="4" fill="none" opacity=".5"/><circle cx="64" cy="72" r="9" fill="#e8438f" stroke="#4d0a3c" stroke-width="4"/><circle cx="42" cy="76" r="5.5" fill="#2fd6c4"/><circle cx="86" cy="76" r="5.5" fill="#2fd6c4"/>'),
 'flag': ([('M34,28 V112', 'wood', 11), ('M38,28 C58,16 72,42 104,28 L96,54 L106,80 C74,92 58,66 38,78Z', 'heather')], SHINE('M48,29 C58,27 66,31 76,32')),
 'globe': ([(dot(64, 68, 45), 'sky')], '<path d="M38,34 Q54,28 60,40 Q52,54 42,56 Q30,52 28,46Z M70,62 Q88,52 100,66 Q96,88 80,98 Q72,84 66,78Z M30,74 Q42,70 48,84 Q46,94 40,92 Q30,84 30,74Z" fill="#8fe83c" stroke="#1f8a2a" stroke-width="3"/><path d="M28,48 Q34,32 48,25" fill="none" stroke="#fff" stroke-width="5"/>'),
 'user': (bust(64, 62, 1.06, 'heather'), SHINE('M50,48 Q52,40 60,37')),
 'users': (bust(90, 56, .82, 'teal') + bust(46, 66, .98, 'heather'), SHINE('M32,54 Q34,46 41,43')),
}
if __name__ == '__main__':
    for name, (parts, *extra) in ICONS.items():
        defs, body = glyph(parts, ''.join(extra))
        write('ui', f'icon-{name}', '0 0 128 128', (48, 48), body, defs)
    c = RAMP['moss']; defs, body = glyph([('M64,40 V90 M39,65 H89', 'white', 17)], ow=7, lift=4)
    write('ui', 'icon-plus', '0 0 128 128', (48, 48), [f'<circle cx="64" cy="65" r="58" fill="{c[4]}"/><circle cx="64" cy="66" r="50" fill="{c[3]}"/><ellipse cx="64" cy="62" rx="50" ry="47" fill="url(#face)"/><path d="M28,44 Q40,22 64,22 Q88,22 100,44 Q84,34 64,34 Q44,34 28,44Z" fill="#fff" opacity=".5"/>'] + [b.replace('#16205f', c[4]) for b in body], defs + [lin('face', (0, c[0]), (.5, c[1]), (1, c[2]))], note='small green add button')
