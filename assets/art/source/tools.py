"""Draws what only the level editor shows: pieces whose colour the game chooses, and cells without a jewel."""
import jewels, panels, pieces
from jewels import *

FOLDER = 'board/editor'
os.makedirs(os.path.join(ART, FOLDER), exist_ok=True)
# Pieces of any colour look moonlit, those of the one colour that a whole level shares look lit by a lantern.
LOOKS = {'any': ('#3d2f86', '#6f62bd', '#a79be4', '#d3ccf8', '#f6f3ff'), 'one': ('#6b3a14', '#b8824c', '#e9c58d', '#fae6bd', '#fffaf0')}
NOTES = {'any': 'any colour', 'one': 'one colour that the whole level shares'}


def redraw(look, draw, *names):
    """Runs `draw` with the colours of `look` in place of blue, and keeps the pictures in `names`."""
    def keep(name, note, *rest, **more):
        if name in names:
            write(name[:-1].rstrip('_') + '-' + look, f'{NOTES[look]}; {note}', *rest, **{**more, 'folder': FOLDER})
    before, colors = jewels.RAMP['b'], jewels.COLORS
    jewels.RAMP['b'] = LOOKS[look]
    for module in (panels, pieces):
        module.write, module.COLORS = keep, 'b'
    draw(keep)
    jewels.RAMP['b'] = before
    for module in (panels, pieces):
        module.write, module.COLORS = write, colors


for look in LOOKS:
    redraw(look, lambda keep: keep('block_b', 'jewel', *reversed(jewel('b'))), 'block_b')
    redraw(look, lambda keep: pieces.specials('b'), 'lineh_b', 'linev_b', 'x_b', 'bomb_b')
    redraw(look, lambda keep: pieces.time_bomb('b'), 'timebomb_b')
    redraw(look, lambda keep: pieces.potion('potion_b', 'b', 'b', 'potion'), 'potion_b')
    redraw(look, lambda keep: panels.jewel_cases(), 'jewelcase_b')
    redraw(look, lambda keep: panels.moulds(), 'mould_b')
    redraw(look, lambda keep: panels.books(), 'book_b')


def butterfly(name, k, shape, note):
    write(name, note, ['<g id="w">', pieces.butterfly_wing(k, shape), '</g>', '<use href="#w" transform="translate(128 0) scale(-1 1)"/>', pieces.butterfly_body()], folder=FOLDER)


for k in COLORS:
    butterfly('butterfly-whole_' + k, k, k, 'butterfly with its wings')
for look, ramp in LOOKS.items():
    jewels.RAMP[look] = ramp
    butterfly('butterfly-whole-' + look, look, 'b', f'{NOTES[look]}; butterfly with its wings')

SQUARE = 'M24,8 H104 Q120,8 120,24 V104 Q120,120 104,120 H24 Q8,120 8,104 V24 Q8,8 24,8Z'
write('cell-hole', 'no cell: pieces fall past', [f'<path d="{SQUARE}" fill="none" stroke="#8f7be8" stroke-width="5" stroke-dasharray="14 10" stroke-linecap="round"/>'], folder=FOLDER)
write('cell-wall', 'no cell, and nothing falls past', [
    f'<path d="{SQUARE}" fill="#241b4f" stroke="#150b38" stroke-width="6"/>',
    lines('M10,46 H118 M10,83 H118 M46,10 V44 M84,10 V44 M28,48 V81 M66,48 V81 M102,48 V81 M46,85 V118 M84,85 V118', '#6f62bd', 5)], folder=FOLDER)
write('cell-vacant', 'begins without a jewel', ['<circle cx="64" cy="62" r="34" fill="none" stroke="#b7a4ff" stroke-width="6" stroke-dasharray="12 12.6" stroke-linecap="round"/>'], folder=FOLDER)
write('cell-fault', 'something is wrong with this cell', [f'<path d="{SQUARE}" fill="#f8506a" fill-opacity=".28" stroke="#5a0630" stroke-width="13"/>', f'<path d="{SQUARE}" fill="none" stroke="#ff6a7c" stroke-width="7"/>'], size=76, folder=FOLDER)
write('cell-aim', 'where the brush will paint', ['<rect x="8" y="8" width="80" height="80" rx="17" fill="none" stroke="#1d1145" stroke-opacity=".55" stroke-width="8"/>', '<rect x="8" y="8" width="80" height="80" rx="17" fill="none" stroke="#fff3c4" stroke-width="4"/>'], view=(96, 96), size=96, border='28 28 28 28', folder=FOLDER)
write('climber-spawn', 'butterflies come back from here: a flower at the foot of the cell', [
    *[f'<ellipse cx="64" cy="88" rx="10" ry="17" transform="rotate({t} 64 104)" fill="#ff8fc0" stroke="#5c0f4c" stroke-width="5"/>' for t in (-80, -40, 0, 40, 80)],
    '<circle cx="64" cy="106" r="11" fill="#ffc23a" stroke="#5a2a0c" stroke-width="5"/>'], folder=FOLDER)
write('cell-fold', 'the brush has variants', ['<path d="M104,24 V104 H24Z" fill="#1d1145" stroke="#1d1145" stroke-width="26" stroke-linejoin="round"/>', '<path d="M104,24 V104 H24Z" fill="#ffc23a" stroke="#ffc23a" stroke-width="6" stroke-linejoin="round"/>'], size=16, folder=FOLDER)
write('brush-on', 'field of the chosen brush', ['<rect x="5" y="5" width="86" height="86" rx="24" fill="#1d1145"/>', '<rect x="8" y="8" width="80" height="80" rx="21" fill="url(#brass)"/>', '<rect x="13" y="13" width="70" height="70" rx="16" fill="#6f5bd8"/>'],
      [gradient('brass', '#fff0b0', '#ffc23a', '#d2700f')], view=(96, 96), size=96, border='28 28 28 28', folder=FOLDER)
