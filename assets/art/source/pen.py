"""Shared strokes of the screen art: colour ramps, lipped glyphs, file writing."""
import math, os
ART = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..')
SOFT = '<filter id="soft" x="-20%" y="-20%" width="140%" height="150%"><feGaussianBlur stdDeviation="3"/></filter>'
RAMP = {  # light, middle, dark, lip, outline
 'white': ('#ffffff', '#ffffff', '#eef1ff', '#aab8f0', '#16205f'),
 'mist': ('#d9d3f2', '#c3bbe6', '#a79dd2', '#7d72b4', '#2a2160'),
 'gold': ('#fff6c4', '#ffc93f', '#f09a1e', '#c7620c', '#5a2a0c'),
 'coral': ('#ffb09a', '#f8506a', '#dc2853', '#a30f44', '#5a0630'),
 'heather': ('#ffa9d2', '#e8438f', '#b3226f', '#8a1658', '#4d0a3c'),
 'moss': ('#d3f97f', '#74d62f', '#43b225', '#1f8a2a', '#0b4630'),
 'sky': ('#b5efff', '#3fb0f7', '#2380e0', '#1a55b5', '#0d2366'),
 'teal': ('#b5fff0', '#2fd6c4', '#0d9aa8', '#0a7383', '#133a5e'),
 'violet': ('#c3b3ff', '#8f7be8', '#5f4bc0', '#44309c', '#241457'),
 'cream': ('#fffdf4', '#fff3d6', '#f4dcb2', '#d9a868', '#5a2a0c'),
 'wood': ('#ffd79a', '#d98136', '#a8551f', '#7a3a1c', '#45200c'),
 'steel': ('#eef3ff', '#b7cae8', '#8399c9', '#5d6fa8', '#1f2450'),
 'brown': ('#f3b878', '#c0763a', '#8a4a22', '#6a3416', '#3d1a0c'),
 'black': ('#8b7cc0', '#4f4288', '#2f2560', '#211848', '#120a30'),
}
def n(v): s = f'{v:.1f}'; return s[:-2] if s.endswith('.0') else s
def poly(p): return 'M' + ' L'.join(f'{n(x)},{n(y)}' for x, y in p) + 'Z'
def ring(k, r, cx, cy, turn=-90): return [(cx+math.cos(math.radians(turn+i*360/k))*r, cy+math.sin(math.radians(turn+i*360/k))*r) for i in range(k)]
def spark(cx, cy, r, w=None):
    """the four-pointed glint"""
    w = w or r*.82; a, b = r*.14, w*.14
    return f'M{n(cx)},{n(cy-r)} Q{n(cx+b)},{n(cy-a)} {n(cx+w)},{n(cy)} Q{n(cx+b)},{n(cy+a)} {n(cx)},{n(cy+r)} Q{n(cx-b)},{n(cy+a)} {n(cx-w)},{n(cy)} Q{n(cx-b)},{n(cy-a)} {n(cx)},{n(cy-r)}Z'
def lin(i, *stops, x1=0, y1=0, x2=0, y2=1, unit=''):
    return f'<linearGradient id="{i}" x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}"{unit}>' + ''.join(f'<stop offset="{o}" stop-color="{c}"' + (f' stop-opacity="{a[0]}"' if a else '') + '/>' for o, c, *a in stops) + '</linearGradient>'
def rad(i, *stops, at=''):
    return f'<radialGradient id="{i}"{at}>' + ''.join(f'<stop offset="{o}" stop-color="{c}"' + (f' stop-opacity="{a[0]}"' if a else '') + '/>' for o, c, *a in stops) + '</radialGradient>'
def write(folder, name, box, size, body, defs=(), border=None, note=''):
    b = f' data-border="{border}"' if border else ''
    s = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{box}" width="{size[0]}" height="{size[1]}"{b}>\n'
    if note: s += f'  <!-- {note} -->\n'
    if defs: s += '  <defs>\n' + ''.join(f'    {d}\n' for d in defs) + '  </defs>\n'
    open(os.path.join(ART, folder, name + '.svg'), 'w').write(s + ''.join(f'  {l}\n' for l in body) + '</svg>\n')

def glyph(parts, extra='', ow=8, lift=5):
    """A sign with outline, lip and face. parts: (path, ramp) filled or (path, ramp, width) drawn as a line; returns defs, body.
    The outline is that of the whole sign; extra is drawn on top."""
    defs, under, lips, faces, ramps = [], {}, [], [], []
    for i, p in enumerate(parts):
        d, r, w = p if len(p) == 3 else (*p, 0); c = RAMP[r]; a = f'p{i}'
        defs.append(f'<path id="{a}" d="{d}"/>')
        if r not in ramps:
            ramps.append(r); defs.append(lin(r, (0, c[0]), (.5, c[1]), (1, c[2]), y1=18, y2=108, x1=40, x2=70, unit=' gradientUnits="userSpaceOnUse"'))
        line = lambda col, width: f'fill="none" stroke="{col}" stroke-width="{n(width)}"'
        solid = lambda col, width: f'fill="{col}" stroke="{col}" stroke-width="{n(width)}"'
        out = line(c[4], w+2*ow) if w else solid(c[4], 2*ow)
        under.setdefault(0, []).append(f'<use href="#{a}" {out}/>'); under.setdefault(1, []).append(f'<use href="#{a}" y="{-lift}" {out}/>')
        lips.append(f'<use href="#{a}" ' + (line(c[3], w) if w else f'fill="{c[3]}"') + '/>')
        faces.append(f'<use href="#{a}" y="{-lift}" ' + (line(f'url(#{r})', w) if w else f'fill="url(#{r})"') + '/>')
    g = '<g stroke-linecap="round" stroke-linejoin="round">'
    body = [g + ''.join(under[0] + under[1]) + '</g>', g + ''.join(x for p in zip(lips, faces) for x in p) + '</g>']
    if extra: body.append(f'<g stroke-linecap="round" stroke-linejoin="round">{extra}</g>')
    return defs, body

def lettering(text, size, x, y, spread=0):
    """a line of the game's heading letters as one path, centred on x with its base line at y (needs fontTools, Debian python3-fonttools)"""
    from fontTools.ttLib import TTFont; from fontTools.pens.svgPathPen import SVGPathPen; from fontTools.pens.transformPen import TransformPen
    font = TTFont(os.path.join(ART, '..', 'fonts', 'Fredoka_600SemiBold.ttf')); glyphs = font.getGlyphSet(); cmap = font.getBestCmap(); k = size/font['head'].unitsPerEm
    names = [cmap[ord(c)] for c in text]; x -= (sum(glyphs[g].width*k for g in names)+spread*(len(names)-1))/2; pen = SVGPathPen(glyphs, n)
    for g in names: glyphs[g].draw(TransformPen(pen, (k, 0, 0, -k, x, y))); x += glyphs[g].width*k+spread
    return pen.getCommands()
