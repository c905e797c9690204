"""Writes the pieces of the screens: buttons, switches, fields, bubbles, ribbons, marks. Borders are left, top, right, bottom."""
import math
from pen import *
from icons import dot

def face(c, i='face'): return lin(i, (0, c[0]), (.5, c[1]), (1, c[2]))
def shadow(x, y, w, h, r, o=.5): return f'<rect x="{x}" y="{y}" width="{w}" height="{h}" rx="{r}" fill="#150b38" opacity="{o}" filter="url(#soft)"/>'
def rect(x, y, w, h, r, fill, more=''): return f'<rect x="{n(x)}" y="{n(y)}" width="{n(w)}" height="{n(h)}" rx="{n(r)}" fill="{fill}"{more}/>'

# pills: large for 72 and more, small for 44 to 64
GREY = ('#d4cfe6', '#aaa3c6', '#8a83ab', '#6a6490', '#3f3a55')
def button(name, c, note='', size=(128, 96)):
    write('ui', name, '0 0 128 96', size, [shadow(8, 14, 112, 78, 34), rect(5, 4, 118, 82, 35, c[4]), rect(9, 8, 110, 74, 31, c[3]), rect(9, 8, 110, 66, 31, 'url(#face)'), '<path d="M24,30 Q28,15 44,15 H84 Q100,15 104,30 Q90,24 64,24 Q38,24 24,30Z" fill="#fff" opacity=".6"/>'], [SOFT, face(c)], '46 40 46 53', note)
def small(name, c):
    write('ui', name, '0 0 80 52', (80, 52), ['<rect x="5" y="9" width="70" height="40" rx="20" fill="#150b38" opacity=".4" filter="url(#soft)"/>', rect(2, 2, 76, 45, 20, c[4]), rect(5, 5, 70, 39, 17, c[3]), rect(5, 5, 70, 34, 15, 'url(#face)'),
      '<path d="M13,17 Q15,9 24,9 H56 Q65,9 67,17 Q58,13 40,13 Q22,13 13,17Z" fill="#fff" opacity=".6"/>'], [SOFT.replace('3"', '1.6"'), face(c)], '26 22 26 28', 'pill of 44 to 64 height')
KINDS = {'primary': RAMP['moss'], 'secondary': RAMP['sky'], 'danger': RAMP['coral'], 'grey': GREY, 'gold': ('#fff0a8', '#ffc23a', '#f39a1c', '#c7620c', '#5a2a0c')}
WHAT = {'primary': 'the next step', 'secondary': 'other choices', 'danger': 'leaves or deletes', 'grey': 'cannot be used now', 'gold': 'buys or collects'}
for k, c in KINDS.items(): button(f'button-{k}', c, f'{WHAT[k]}; pressed: 4 lower, scale .96'); small(f'button-small-{k}', c)
button('button-large-primary', KINDS['primary'], 'the next step: 120 to 140 high', (176, 132))

def round_button(name, c, extra='', note=''):
    write('ui', name, '0 0 96 96', (72, 72), ['<circle cx="48" cy="54" r="37" fill="#150b38" opacity=".5" filter="url(#soft)"/>', f'<circle cx="48" cy="46" r="41" fill="{c[4]}"/><circle cx="48" cy="46" r="37" fill="{c[3]}"/><ellipse cx="48" cy="43" rx="37" ry="34" fill="url(#face)"/>',
      '<path d="M22,32 Q30,15 48,15 Q66,15 74,32 Q62,25 48,25 Q34,25 22,32Z" fill="#fff" opacity=".55"/>'] + ([extra] if extra else []), [SOFT, face(c)], None, note)
round_button('button-round', RAMP['sky'], note='base of round icon buttons; the icon sits at (48, 43), 48 large')
round_button('button-round-grey', GREY, note='the same, switched off')
round_button('button-close', RAMP['coral'], '<path d="M36,32 L60,56 M60,32 L36,56" stroke="#5a0630" stroke-width="17" stroke-linecap="round"/><path d="M36,33 L60,57 M60,33 L36,57" stroke="#ffc4cc" stroke-width="9" stroke-linecap="round"/><path d="M36,31 L60,55 M60,31 L36,55" stroke="#fff" stroke-width="9" stroke-linecap="round"/>', 'closes a popup')

# switches
def track(name, c, o, mark):
    write('ui', name, '0 0 112 64', (112, 64), [rect(3, 4, 106, 56, 28, o), rect(7, 8, 98, 48, 24, c[2]), rect(7, 14, 98, 42, 21, 'url(#face)'), mark], [lin('face', (0, c[1]), (1, c[0]))], None, 'knob at x 32 (off) or 80 (on), y 31')
track('toggle-on', ('#a6ee4e', '#58c22a', '#2f9426'), '#0b4630', '<path d="M24,33 L32,41 L46,25" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round" opacity=".9"/>')
track('toggle-off', ('#a9a0cc', '#8a80b4', '#655a96'), '#2a2160', '<path d="M70,25 L84,39 M84,25 L70,39" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".55"/>')
def knob(name, size, inner='', note=''):
    write('ui', name, '0 0 64 64', (size, size), ['<circle cx="32" cy="37" r="25" fill="#150b38" opacity=".45" filter="url(#soft)"/>', '<circle cx="32" cy="32" r="28" fill="#5a2a0c"/><circle cx="32" cy="32" r="24.5" fill="#d9a868"/><ellipse cx="32" cy="30.5" rx="24.5" ry="23" fill="url(#face)"/>', inner or '<path d="M15,25 Q20,13 32,13 Q44,13 49,25 Q42,19 32,19 Q22,19 15,25Z" fill="#fff"/>'], [SOFT.replace('3"', '2"'), lin('face', (0, '#fffdf4'), (1, '#fbe3b6'))], None, note)
knob('toggle-knob', 60, note='knob of toggle-on and toggle-off')
knob('slider-knob', 52, f'<circle cx="32" cy="31" r="15" fill="#ffb52e" stroke="#c7620c" stroke-width="2.5"/><path d="{spark(32, 31, 11)}" fill="#fffbe0"/>', 'knob of bar-track or gauge-track')
write('ui', 'checkbox', '0 0 64 64', (52, 52), [rect(5, 5, 54, 54, 15, '#5a2a0c'), rect(9, 9, 46, 46, 11, '#d9b27a'), rect(9, 13, 46, 42, 11, '#fffaf0')], (), None, 'icon-check stands on it, 1.1 times its size')
write('ui', 'radio-off', '0 0 64 64', (52, 52), ['<circle cx="32" cy="32" r="27" fill="#5a2a0c"/><circle cx="32" cy="32" r="23" fill="#d9b27a"/><circle cx="32" cy="34" r="21" fill="#fffaf0"/>'], (), None, 'one of several')
write('ui', 'radio-on', '0 0 64 64', (52, 52), ['<circle cx="32" cy="32" r="27" fill="#0b4630"/><circle cx="32" cy="32" r="23" fill="#fffaf0"/><circle cx="32" cy="32" r="15" fill="#1f8a2a"/><circle cx="32" cy="31" r="14.5" fill="#74d62f"/><ellipse cx="28" cy="25" rx="6" ry="3.5" transform="rotate(-30 28 25)" fill="#fff" opacity=".8"/>'], (), None, 'chosen one of several')

# fields and lists
write('ui', 'input-field', '0 0 96 72', (96, 72), [rect(1, 3, 94, 68, 20, '#fffdf6'), rect(1, 1, 94, 67, 20, '#8a5a86'), rect(4, 4, 88, 61, 17, '#e6cfae'), rect(4, 8, 88, 57, 17, '#fffaf0')], (), '24 24 24 24', 'typing field on cream')
write('ui', 'input-field-active', '0 0 96 72', (96, 72), [rect(1, 3, 94, 68, 20, '#fffdf6'), rect(0, 0, 96, 69, 21, '#2380e0'), rect(4, 4, 88, 61, 17, '#bfe0f5'), rect(4, 8, 88, 57, 17, '#fff')], (), '24 24 24 24', 'typing field with the caret')
write('ui', 'scroll-track', '0 0 16 48', (16, 48), [rect(3, 0, 10, 48, 5, '#d9b27a', ' opacity=".45"')], (), '0 8 0 8', 'groove of a scroll bar')
write('ui', 'scroll-thumb', '0 0 16 48', (16, 48), [rect(1, 0, 14, 48, 7, '#8a5a2c'), rect(3, 2, 10, 44, 5, 'url(#f)'), rect(5, 6, 3, 36, 1.5, '#fff', ' opacity=".7"')], [lin('f', (0, '#ffe08a'), (1, '#f0a032'))], '0 12 0 12', 'thumb of a scroll bar')
def row(name, edge, rim, top, bottom, note):
    write('ui', name, '0 0 96 88', (96, 88), [rect(2, 5, 92, 82, 22, edge), rect(2, 2, 92, 79, 22, rim), rect(4.5, 4.5, 87, 74, 19.5, 'url(#f)'), '<path d="M24,7.5 H72" stroke="#fff" stroke-width="3" stroke-linecap="round"/>'], [lin('f', (0, top), (1, bottom))], '28 28 28 32', note)
row('row-card', '#c9975a', '#e3bd86', '#fffefa', '#fff1d6', 'row of a list')
row('row-card-open', '#c7620c', '#ffb52e', '#fffefa', '#ffeec4', 'the unfolded row, or one\'s own')
row('row-card-quiet', '#dcc197', '#e9d3ac', '#fbf0dc', '#f6e6c8', 'row that cannot be opened yet')
write('ui', 'gauge-track', '0 0 56 24', (56, 24), [rect(0, 0, 56, 24, 12, '#ffd76b'), rect(2, 2, 52, 20, 10, '#1d1145'), rect(3.5, 5, 49, 15.5, 7.7, '#382b7d')], (), '12 11 12 11', 'small progress bar')
write('ui', 'gauge-fill', '0 0 56 24', (56, 24), [rect(4, 4, 48, 16, 8, 'url(#f)'), rect(9, 6, 38, 4, 2, '#fff', ' opacity=".7"')], [lin('f', (0, '#b5fff0'), (.45, '#2fd6c4'), (1, '#0d9aa8'))], '12 11 12 11', 'filling of gauge-track: same height, never shorter than 24')
write('ui', 'pager-dot-on', '0 0 24 24', (24, 24), ['<circle cx="12" cy="12" r="11" fill="#5a2a0c"/><circle cx="12" cy="12" r="8.5" fill="#ffc23a"/><ellipse cx="10" cy="8.5" rx="3.5" ry="2" fill="#fff"/>'], (), None, 'page shown')
write('ui', 'pager-dot-off', '0 0 24 24', (24, 24), ['<circle cx="12" cy="12" r="7.5" fill="#8a6fa0" opacity=".55"/>'], (), None, 'other pages')

# marks
write('ui', 'badge-number', '0 0 56 44', (56, 44), [rect(1, 1, 54, 42, 21, '#5a0630'), rect(4, 4, 48, 36, 18, '#fff'), rect(7, 7, 42, 30, 15, 'url(#f)')], [lin('f', (0, '#ff8a7a'), (1, '#e02450'))], '22 21 22 21', 'count beside a sprite; widens with the number')
write('ui', 'badge-new', '0 0 64 40', (64, 40), [rect(1, 1, 62, 38, 19, '#0b4630'), rect(4, 4, 56, 32, 16, '#fff'), rect(6.5, 6.5, 51, 27, 13.5, 'url(#f)')], [lin('f', (0, '#b6f05c'), (1, '#3aa825'))], '21 19 21 19', 'green plate for a short word')
burst = [q for i in range(16) for q in (ring(16, 57, 64, 62)[i], ring(16, 49, 64, 62, -90+11.25)[i])]
write('ui', 'tag-sale', '0 0 128 128', (96, 96), [f'<path id="b" d="{poly(burst)}" fill="#150b38" opacity=".45" filter="url(#soft)" transform="translate(0 6)"/>', f'<path d="{poly(burst)}" fill="#5a0630" stroke="#5a0630" stroke-width="7" stroke-linejoin="round"/><path d="{poly(burst)}" fill="url(#rim)"/>', '<circle cx="64" cy="62" r="43" fill="#a30f44"/><circle cx="64" cy="62" r="40" fill="url(#face)"/><path d="M32,46 Q42,27 64,27 Q86,27 96,46 Q82,36 64,36 Q46,36 32,46Z" fill="#fff" opacity=".4"/>'], [SOFT, lin('rim', (0, '#fff6c4'), (.5, '#ffc93f'), (1, '#f09a1e')), face(RAMP['coral'])], None, 'seal for a price cut; text of two short lines at the middle (64, 62)')

# speech: bubble and its tail, which points down and overlaps the bubble by 10
write('ui', 'bubble', '0 0 112 104', (112, 104), [shadow(8, 14, 96, 84, 28, .4), rect(4, 3, 104, 92, 32, '#4a1f5e'), rect(8, 7, 96, 84, 28, '#e3bd86'), rect(8, 7, 96, 80, 28, 'url(#f)')], [SOFT, lin('f', (0, '#fffefa'), (1, '#fff1d6'))], '38 38 38 42', 'speech bubble')
write('ui', 'bubble-tail', '0 0 48 44', (48, 44), ['<path d="M2,5 H46 Q40,28 13,42 Q18,24 2,5Z" fill="#4a1f5e"/><path d="M7,0 H41 Q36,23 20,34 Q22,18 7,0Z" fill="#e3bd86"/><path d="M7,0 H41 Q36,18 21,29 Q22,15 7,0Z" fill="#fff1d6"/>'], (), None, 'its top edge lies 17 above the lower edge of the bubble; mirror it for the other side')

# tools of tutorials and waiting
HAND = 'M30,14 C37,9 45,13 47,21 L56,50 C60,45 69,46 71,53 C76,48 85,50 87,57 C92,54 101,57 102,65 L106,84 C109,102 98,114 82,117 L66,119 C56,120 49,115 43,108 L22,85 C15,77 24,67 33,73 L40,79 L25,25 C23,20 26,16 30,14Z'
write('ui', 'tutorial-hand', '0 0 128 128', (104, 104), ['<g transform="scale(.95)">', f'<path d="{HAND}" fill="#150b38" opacity=".45" filter="url(#soft)" transform="translate(5 7)"/>', f'<path d="{HAND}" fill="#5a2a0c" stroke="#5a2a0c" stroke-width="10" stroke-linejoin="round"/><path d="{HAND}" fill="#f0b98a"/>',
  '<path d="M31,16 C36,13 42,16 44,22 L54,56 C58,49 66,50 68,57 C73,52 82,54 84,61 C89,58 97,61 98,68 L101,84 C103,98 94,108 80,111 L66,113 C57,114 51,110 46,104 L25,82 C21,77 26,72 32,76 L45,87 L28,25 C27,20 28,18 31,16Z" fill="#fff0dc"/>', '<path d="M56,54 L60,72 M71,58 L75,76 M87,62 L90,78" fill="none" stroke="#c98a58" stroke-width="4" stroke-linecap="round"/><path d="M33,22 Q36,19 39,23" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round"/>',
  '<path d="M53,113 L110,97 L115,114 L60,128 Z" fill="#4d0a3c" stroke="#4d0a3c" stroke-width="8" stroke-linejoin="round"/><path d="M53,113 L110,97 L115,114 L60,128 Z" fill="#e8438f"/><path d="M56,115 L109,100" stroke="#ffa9d2" stroke-width="4" stroke-linecap="round"/>', '</g>'], [SOFT], None, 'the fingertip is at (31, 13)')
write('ui', 'spinner', '0 0 128 128', (96, 96), [f'<path id="s" d="{spark(64, 22, 17-i*.9)}" transform="rotate({-45*i} 64 64)" fill="{c}" stroke="#5a2a0c" stroke-width="3" stroke-linejoin="round" opacity="{n(1-i*.115) if i else 1}"/>'.replace(' id="s"', '') for i, c in enumerate(['#fffbe0', '#ffefa8', '#ffe07a', '#ffd05a', '#ffc23a', '#ffb52e', '#f8a528', '#f09a1e'])], (), None, 'busy: turn it clockwise in steps of 45 degrees')
write('ui', 'spotlight-soft', '0 0 256 256', (256, 256), ['<circle cx="128" cy="128" r="128" fill="url(#g)"/>'], [rad('g', (0, '#fff', 1), (.72, '#fff', 1), (.84, '#fff', .55), (1, '#fff', 0))], None, 'mask of a lit spot: full to 72 % of the radius')
write('ui', 'shadow-soft', '0 0 96 96', (96, 96), ['<rect x="20" y="20" width="56" height="56" rx="16" fill="#150b38" opacity=".55" filter="url(#soft)"/>'], ['<filter id="soft" x="-40%" y="-40%" width="180%" height="180%"><feGaussianBlur stdDeviation="7"/></filter>'], '44 44 44 44', 'lies 20 outside the thing that casts it')
write('ui', 'dim', '0 0 1 1', (1, 1), ['<rect width="1" height="1" fill="#fff"/>'], (), None, 'plain white, tinted by the game')

# ribbons: all have the same measures, so one can replace another
def blossoms(x, y, flip, c):
    """heather in bloom over the end of a band: three ears, the foremost last"""
    ears = ''
    for turn, tall in ((-48, 5), (38, 4), (-8, 6)):
        spots = [(side*(7.5-i*1.1), -4-i*6.5, 6.3-i*.6) for i in range(tall) for side in (-1, 1)] + [(0, -4-tall*6.5, 3.5)]
        dots = lambda grow, fill, up=0, k=1: ''.join(f'<circle cx="{n(x)}" cy="{n(y-up)}" r="{n(r*k+grow)}" fill="{fill}"/>' for x, y, r in spots)
        ears += f'<g transform="rotate({turn})">{dots(3, c[3])}{dots(0, c[1])}{dots(0, c[0], 1.6, .5)}</g>'
    return f'<g transform="translate({x} {y}) scale({flip} 1)"><path d="M-22,8 Q-12,-6 0,2 Q12,-6 22,6 Q10,14 0,10 Q-10,16 -22,8Z" fill="#2f9a5a" stroke="{c[3]}" stroke-width="5" stroke-linejoin="round"/>{ears}</g>'
def ribbon(name, c, tail, o, note, bloom=None, notch=True):
    t = 'M8,30 H80 V102 H8 L24,66Z M440,30 H368 V102 H440 L424,66Z' if notch else 'M24,30 H80 V102 H24 L4,66Z M424,30 H368 V102 H424 L444,66Z'
    # As high as the game shows it: another height would stretch only the middle of the picture, and break the slanted tails.
    write('ui', name, '0 0 448 100', (448, 100), ['<g transform="scale(1 .893)">', f'<path d="{t}" fill="url(#tail)" stroke="{o}" stroke-width="6" stroke-linejoin="round"/><path d="M50,84 H80 V102Z M398,84 H368 V102Z" fill="{o}"/>', '<rect x="50" y="14" width="348" height="80" rx="14" fill="#150b38" opacity=".35" filter="url(#soft)"/>', f'<rect x="50" y="6" width="348" height="80" rx="14" fill="url(#band)" stroke="{o}" stroke-width="6"/>',
      '<path d="M60,18 H388 M60,74 H388" stroke="#ffd76b" stroke-width="3" stroke-linecap="round"/><path d="M62,11.5 H386" stroke="#fff" stroke-width="2.5" stroke-linecap="round" opacity=".6"/>'] + ([blossoms(54, 84, 1, bloom), blossoms(394, 84, -1, bloom)] if bloom else []) + ['</g>'], ['<filter id="soft" x="-10%" y="-30%" width="120%" height="170%"><feGaussianBlur stdDeviation="4"/></filter>', lin('band', (0, c[0]), (.45, c[1]), (1, c[2])), lin('tail', (0, tail[0]), (1, tail[1]))], '96 48 96 52', note)
ribbon('popup-ribbon', ('#ff8fc0', '#e8438f', '#b3226f'), ('#c42f7c', '#9a1d69'), '#4d0a3c', 'header ribbon; the title sits at y 46')
ribbon('ribbon-clear', ('#ffe98a', '#ffb52e', '#e8820f'), ('#d8770f', '#a8520c'), '#5a2a0c', 'header of a won level; the title sits at y 46')
ribbon('ribbon-hard', ('#f56db0', '#c92f80', '#8e1763'), ('#a3206f', '#741052'), '#3d0733', 'header of a hard level, heather in bloom on it; the title sits at y 46', ('#ffd3e8', '#ff8fc0', '', '#7d1258'), notch=False)
ribbon('ribbon-superhard', ('#ff9a70', '#ee3350', '#b00d3c'), ('#c2173f', '#8a0a34'), '#4a0526', 'header of a super hard level; the title sits at y 46', ('#fff0b0', '#ffb04a', '', '#8a0a34'), notch=False)
write('ui', 'ribbon-tag', '0 0 64 40', (64, 40), [rect(1, 1, 62, 38, 19, '#3d0733'), rect(4, 4, 56, 32, 16, '#ffd76b'), rect(7, 7, 50, 26, 13, 'url(#f)')], [lin('f', (0, '#7d1b5e'), (1, '#4d0a3c'))], '21 19 21 19', 'plate on the upper edge of a ribbon')
write('ui', 'name-plate', '0 0 64 44', (64, 44), [rect(0, 0, 64, 44, 14, '#1d1145'), rect(3, 3, 58, 38, 11, '#ffd76b'), rect(5, 5, 54, 34, 9, '#1d1145')], (), '18 18 18 18', 'carries the name of a place')
write('ui', 'ribbon-goal', '0 -10 640 186', (640, 186), ['<rect y="18" width="640" height="146" fill="#150b38" opacity=".45" filter="url(#soft)"/>', '<rect y="8" width="640" height="148" fill="#1d1145"/><rect y="12" width="640" height="140" fill="#ffd76b"/><rect y="16" width="640" height="132" fill="#1d1145"/><rect y="19" width="640" height="126" fill="url(#f)"/><path d="M0,23 H640" stroke="#d3c8ff" stroke-width="3" opacity=".6"/><path d="M0,138 H640" stroke="#2a1c6b" stroke-width="3" opacity=".6"/>',
  ''.join(f'<path d="{spark(x, y, 22)}" fill="#ffe07a" stroke="#5a2a0c" stroke-width="4" stroke-linejoin="round"/><path d="{spark(x, y, 11)}" fill="#fff"/>' for x, y in ((320, 14), (320, 150)))], ['<filter id="soft" x="0" y="-20%" width="100%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>', lin('f', (0, '#7a65d8'), (1, '#3b2b8c'))], None, 'goal banner across the stage; set ribbon-goal-side beside it on wide windows')
write('ui', 'ribbon-goal-side', '0 -10 64 186', (64, 186), ['<rect y="18" width="64" height="146" fill="#150b38" opacity=".45" filter="url(#soft)"/>', '<rect y="8" width="64" height="148" fill="#1d1145"/><rect y="12" width="64" height="140" fill="#ffd76b"/><rect y="16" width="64" height="132" fill="#1d1145"/><rect y="19" width="64" height="126" fill="url(#f)"/><path d="M0,23 H64" stroke="#d3c8ff" stroke-width="3" opacity=".6"/><path d="M0,138 H64" stroke="#2a1c6b" stroke-width="3" opacity=".6"/>'], ['<filter id="soft" x="0" y="-20%" width="100%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>', lin('f', (0, '#7a65d8'), (1, '#3b2b8c'))], '8 70 8 70', 'plain band without the glints; stretches sideways')
write('ui', 'tab-bar-side', '0 0 64 128', (64, 128), ['<rect y="12" width="64" height="116" fill="#1d1145"/><rect y="16" width="64" height="112" fill="url(#face)"/><path d="M0,19 H64" stroke="#ffd76b" stroke-width="4"/><path d="M0,24 H64" stroke="#1d1145" stroke-width="2" opacity=".6"/>'], [lin('face', (0, '#5a48b8'), (1, '#2f2277'))], '8 40 8 40', 'carries tab-bar on to both sides of wide windows')
