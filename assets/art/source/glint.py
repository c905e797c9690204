"""Writes Glint, the light of the moor, whole and in parts that lie on one another, and the logo.
The logo needs fontTools (Debian python3-fonttools); it is skipped without it."""
from pen import *
HALO = '<circle cx="64" cy="70" r="60" fill="url(#halo)"/>'
FLAME = 'M70,8 Q66,28 82,40 Q104,56 102,82 Q98,114 64,115 Q30,114 26,82 Q25,60 42,46 Q46,56 52,54 Q48,26 70,8Z'
BODY = [f'<path d="{FLAME}" fill="url(#body)" stroke="#8a3c08" stroke-width="5.5" stroke-linejoin="round"/>',
  '<path d="M96,70 Q102,108 64,111 Q44,110 35,99 Q52,108 70,104 Q94,98 96,70Z" fill="#ff8a2b" opacity=".45"/><path d="M66,24 Q62,38 74,47 Q66,48 60,42 Q57,32 66,24Z" fill="#fff" opacity=".65"/>',
  '<path d="M37,72 Q39,60 46,58" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round"/>']
HALO_DEF = rad('halo', (.3, '#ffe07a', .8), (1, '#ffb52e', 0))
BODY_DEF = rad('body', (0, '#fffef0'), (.55, '#ffe27a'), (1, '#ff9a2b'), at=' cx=".42" cy=".62" r=".62"')
CHEEKS = '<ellipse cx="40" cy="93" rx="6.5" ry="4" fill="#ff7a5c" opacity=".65"/><ellipse cx="88" cy="93" rx="6.5" ry="4" fill="#ff7a5c" opacity=".65"/>'
EYES = '<ellipse cx="50" cy="80" rx="6" ry="8" fill="#4a1f3f"/><ellipse cx="78" cy="80" rx="6" ry="8" fill="#4a1f3f"/><circle cx="48" cy="77" r="2.5" fill="#fff"/><circle cx="76" cy="77" r="2.5" fill="#fff"/><circle cx="52" cy="84" r="1.3" fill="#fff"/><circle cx="80" cy="84" r="1.3" fill="#fff"/>'
MOUTH = '<path d="M57,90 Q64,101 71,90Z" fill="#b8234f" stroke="#4a1f3f" stroke-width="3" stroke-linejoin="round"/>'
line = lambda d, w=4.5: f'<path d="{d}" fill="none" stroke="#4a1f3f" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round"/>'
FACES = {
 'face': [EYES, MOUTH, CHEEKS],
 'face-happy': [line('M43,83 Q50,71 57,83 M71,83 Q78,71 85,83', 5), '<path d="M52,88 H76 Q75,105 64,105 Q53,105 52,88Z" fill="#b8234f" stroke="#4a1f3f" stroke-width="3" stroke-linejoin="round"/><path d="M57,100 Q64,94 71,100 Q68,104 64,104 Q60,104 57,100Z" fill="#ff8a9a"/>', CHEEKS],
 'face-sad': [EYES, line('M41,69 Q46,64 53,65 M87,69 Q82,64 75,65', 3.5), line('M56,98 Q64,90 72,98', 4), '<path d="M88,86 Q95,95 91,100 Q87,104 83,100 Q81,95 88,86Z" fill="#8fe3ff" stroke="#2380e0" stroke-width="2"/>', '<ellipse cx="40" cy="93" rx="6.5" ry="4" fill="#ff7a5c" opacity=".5"/>'],
 'face-worried': [EYES.replace('ry="8"', 'ry="9.5"').replace('cy="80"', 'cy="79"'), line('M40,66 Q46,60 54,62 M88,66 Q82,60 74,62', 3.5), '<ellipse cx="64" cy="97" rx="5.5" ry="6.5" fill="#b8234f" stroke="#4a1f3f" stroke-width="3"/>', '<path d="M99,56 Q106,65 102,70 Q98,74 94,70 Q92,65 99,56Z" fill="#8fe3ff" stroke="#2380e0" stroke-width="2"/>', CHEEKS],
 'face-blink': [line('M43,80 Q50,86 57,80 M71,80 Q78,86 85,80', 4.5), MOUTH, CHEEKS],
}
NOTES = {'face': 'his face at rest', 'face-happy': 'won, or praised', 'face-sad': 'lost; never for long', 'face-worried': 'few moves left', 'face-blink': 'eyes shut'}
def part(name, body, defs=(), note=''): write('scenery', name, '0 0 128 128', (190, 190), body, defs, None, note)

def logo():
    try:
        from fontTools.ttLib import TTFont; from fontTools.pens.recordingPen import DecomposingRecordingPen
    except ImportError: return print('no fontTools: logo kept')
    font = TTFont(os.path.join(ART, '..', 'fonts', 'Fredoka_600SemiBold.ttf')); glyphs = font.getGlyphSet(); cmap = font.getBestCmap(); k = 150/font['head'].unitsPerEm
    def outline(c):
        p = DecomposingRecordingPen(glyphs); glyphs[cmap[ord(c)]].draw(p); subs, cur = [], []
        for op, a in p.value:
            cur.append((op, a))
            if op in ('closePath', 'endPath'): subs.append(cur); cur = []
        return subs
    x, letters, dot = 30, [], None; word = 'Glintmoor'; total = sum(glyphs[cmap[ord(c)]].width for c in word)*k
    for c in word:
        w = glyphs[cmap[ord(c)]].width*k; t = (x+w/2-30)/total*2-1; dy = 14*t*t; turn = 5*t; s = 1.12 if c == 'G' else 1
        subs = outline(c)
        if c == 'i': subs = sorted(subs, key=lambda q: max(p[1] for _, a in q for p in a if p))[:-1]; dot = (x+w/2, 44+dy)
        r = math.radians(turn); m = x+w/2
        def at(q):
            u, v = (q[0]*k-w/2)*s, -q[1]*k*s; return f'{n(m+u*math.cos(r)-v*math.sin(r))},{n(150+dy+u*math.sin(r)+v*math.cos(r))}'
        d = ''
        for q in subs:
            for op, a in q:
                if op == 'moveTo': d += 'M' + at(a[0])
                elif op == 'lineTo': d += 'L' + at(a[0])
                elif op == 'curveTo': d += 'C' + ' '.join(at(p) for p in a)
                elif op == 'qCurveTo':
                    pts = list(a)
                    for i, p in enumerate(pts[:-1]):
                        e = pts[i+1] if i == len(pts)-2 else ((p[0]+pts[i+1][0])/2, (p[1]+pts[i+1][1])/2); d += 'Q' + at(p) + ' ' + at(e)
                else: d += 'Z'
        letters.append(d); x += w
    W = round(x+30); u = lambda a: f'<use href="#w" {a}/>'
    J = 'stroke-linejoin="round" '
    write('ui', 'logo', f'0 0 {W} 214', (round(W*.62), round(214*.62)), [
      u('y="12" fill="#150b38" stroke="#150b38" stroke-width="34" ' + J + 'opacity=".5" filter="url(#soft)"'), u('y="5" fill="#1d1145" stroke="#1d1145" stroke-width="34" ' + J), u('fill="#1d1145" stroke="#1d1145" stroke-width="34" ' + J),
      u('fill="none" stroke="url(#rim)" stroke-width="25" ' + J), u('y="3" fill="#4d0a3c" stroke="#4d0a3c" stroke-width="13" ' + J), u('fill="#4d0a3c" stroke="#4d0a3c" stroke-width="13" ' + J), u('y="2.5" fill="#b8540c"'), u('fill="url(#gold)"'),
      f'<g clip-path="url(#c)"><path d="M0,0 H{W} V98 Q{W/2:.0f},76 0,98Z" fill="#fff" opacity=".5"/></g>',
      f'<circle cx="{n(dot[0])}" cy="{n(dot[1])}" r="34" fill="url(#glow)"/><path d="{spark(dot[0], dot[1], 37)}" fill="#4d0a3c" stroke="#4d0a3c" stroke-width="10" stroke-linejoin="round"/><path d="{spark(dot[0], dot[1], 37)}" fill="#fffbe0"/>'],
      [f'<path id="w" d="{"".join(letters)}"/>', '<clipPath id="c"><use href="#w"/></clipPath>', '<filter id="soft" x="-10%" y="-20%" width="120%" height="150%"><feGaussianBlur stdDeviation="4"/></filter>',
       lin('gold', (.2, '#fffbe0'), (.55, '#ffd04a'), (1, '#ff9a1e')), lin('rim', (0, '#ffa9d2'), (.5, '#e8438f'), (1, '#9a1d69')), rad('glow', (.2, '#fff', .8), (1, '#ffe9a8', 0))], None, 'the name of the game')

if __name__ == '__main__':
    part('glint-halo', [HALO], [HALO_DEF], 'his shine; breathes'); part('glint-body', BODY, [BODY_DEF], 'the flame; sways about (64, 112)')
    for name, face in FACES.items(): part('glint-' + name, face, (), NOTES[name])
    part('glint', [HALO] + BODY + FACES['face'], [HALO_DEF, BODY_DEF], 'Glint, the light of the moor: the game\'s face in tutorials, the lobby and the result')
    logo()
