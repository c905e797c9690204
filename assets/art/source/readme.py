"""Writes ui/README.md: what each sprite of the screens is, from the notes in the files."""
import glob, re
from pen import ART, os
ICON = 'sign for buttons and lists'
rows = {}
for folder in ('ui', 'items', 'items/events', 'items/teams', 'scenery'):
    for f in sorted(glob.glob(os.path.join(ART, folder, '*.svg'))):
        if 'teamBadge' in f: continue
        t = open(f).read(); name = os.path.basename(f)[:-4]; g = lambda a: (re.search(fr'^<svg[^>]* {a}="([^"]+)"', t) or ['', ''])[1]
        note = (re.search(r'<!-- (.*?) -->', t) or ['', ''])[1]
        if name.startswith('icon-') and not note: rows.setdefault('icons', []).append(f'`{name}`'); continue
        rows.setdefault(folder, []).append(f'| `{name}` | {note} | {g("width")} x {g("height")} | {g("data-border")} |')
head = '| Name | What | Size | Border |\n|---|---|---|---|\n'
open(os.path.join(ART, 'ui', 'README.md'), 'w').write(f'''# Art of the screens

Sizes are those of the stage (640 x 1136). Borders are left, top, right, bottom in units of the picture; where a piece is drawn smaller than its borders together, they shrink with it.
Points in the notes are units of the picture. `python3 readme.py` in `../source` writes this page from the notes in the files.

Generators in `../source`: `icons.py`, `kit.py` (pieces), `items.py` (boosters, coins, chests), `glint.py` (Glint and the logo), `scenery.py`; for the events of the year `dress.py`, `seasons.py`, `puzzle.py` and `season_goods.py`, in this order. Change the script, not the SVG it writes.

- **Glint**: `glint-halo`, `glint-body` and one `glint-face...` lie on one another in the same square. Halo breathes, body sways, `glint-face-blink` shows for 0.12 s every 3 to 5 s.
- **Backgrounds** run on 816 to both sides of the stage: draw them at x -816.
- **Chests**: the open lid, then the chest on top, in the same square.
- **Bubble**: the tail's top edge lies 17 above the bubble's lower edge.
- **Toggle**: `toggle-knob` (60) at x 32 when off, 80 when on.
- **Unlimited boosters**: `reward_timer` over the booster, same square.

## Pieces
{head}''' + '\n'.join(rows['ui']) + '\n\n## Icons\nAll 128 x 128, drawn at 24 to 64; white ones stand on colour.\n\n' + ', '.join(rows['icons']) + f'\n\n## Items\n{head}' + '\n'.join(rows['items']) + f'\n\n## Events and offers\nIn `items/events`; written by `events.py`.\n\n{head}' + '\n'.join(rows['items/events']) + '\n\n## Teams\n`items/teams/img_teamBadge_01` to `_95`, 80 x 80, written by `teams.py`.' + f'\n\n{head}' + '\n'.join(rows['items/teams']) + '\n' + '''

## Events of the year
`seasons/frost`, `blossom`, `harvest` and `lantern` hold the same names (`yule` has only a puzzle and borrows the rest from Frost), each its own pictures: background, game's name, icons, cards, treasures, and

- `glint-dress` lies over Glint's body and face, in the same square; `drift` is what moves through the air, its note says how.
- `puzzle` is the picture that players lay, `puzzle-dusk` what isn't laid yet, `puzzle-offer` what lies under the piece on offer. `items/puzzle` cuts all four: a piece is the picture under its mask (`puzzle-cut-..`, from 0 to 14 row by row in 3 columns; 7 is the heart), its middle is that of its cell of 184 x 136. `puzzle-lines` lies on top, `puzzle-rim-..` shines around a piece.''' + f'\n\n## Scenery\n{head}' + '\n'.join(rows['scenery']) + '\n')
