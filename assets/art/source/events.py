"""Writes the art of offers, daily missions, races and chests of the events. Run pieces.py and items.py before."""
import colorsys
from items import *
from icons import dot, box as plate, HEART
EV = 'items/events'
def pic(name, body, defs=(), note='', size=128, vb='0 0 128 128', h=None): write(EV, name, vb, (size, h or size), body, list(dict.fromkeys(defs)), None, note)
def put(name, pre, x, y, s): d, b = board(name, pre, x, y, s); return d, b
RAYS = ''.join(f'<path d="M64,64 L{n(64+math.cos(math.radians(a-7))*64)},{n(64+math.sin(math.radians(a-7))*64)} L{n(64+math.cos(math.radians(a+7))*64)},{n(64+math.sin(math.radians(a+7))*64)}Z"/>' for a in range(0, 360, 30))

# daily missions: one sign for each weekday, plain, on a medal, and in a shine
TARGET = glyph([(dot(60, 70, 44), 'coral')], '<circle cx="60" cy="65" r="32" fill="#fff6df"/><circle cx="60" cy="65" r="20" fill="#f8506a"/><circle cx="60" cy="65" r="9" fill="#fff6df"/><path d="M60,65 L104,21" stroke="#5a2a0c" stroke-width="13"/><path d="M60,65 L104,21" stroke="#ffc93f" stroke-width="6"/><path d="M96,29 L100,12 L112,4 L114,14 L124,16 L116,28Z" fill="#3fb0f7" stroke="#0d2366" stroke-width="4"/>')
SWAP = glyph([(dot(64, 69, 48), 'violet')], ''.join(f'<path d="{d}" fill="{c}" stroke="#241457" stroke-width="{w}"/>' for d, c, w in (('M26,56 H74 V42 L102,62 L74,82 V69 H26Z', '#fff', 5),)).replace('M26,56 H74 V42 L102,62 L74,82 V69 H26Z', 'M30,44 H74 V32 L100,51 L74,70 V58 H30Z M98,72 H54 V62 L28,80 L54,98 V87 H98Z'))
STARS = (lambda a: (a[0], a[1]))(board('star-on', 'a', 64, 60, .98))
DAY = {'sun': STARS, 'mon': board('block_b', 'a', s=.96), 'tue': board('lineh_r', 'a', s=.96), 'wed': SWAP, 'thu': board('bomb_g', 'a', s=.94), 'fri': TARGET, 'sat': board('rainbow-orb', 'a', s=.96)}
MEDAL = ['<circle cx="64" cy="70" r="56" fill="#150b38" opacity=".45" filter="url(#soft)"/>', '<circle cx="64" cy="64" r="59" fill="#5a2a0c"/><circle cx="64" cy="64" r="55" fill="url(#mr)"/><circle cx="64" cy="64" r="46" fill="#5a2a0c"/><circle cx="64" cy="64" r="43" fill="url(#mf)"/><path d="M16,52 A50,50 0 0 1 46,17" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/>']
MEDAL_DEF = [SOFT, lin('mr', (0, '#fff6c4'), (.5, '#ffc93f'), (1, '#d2700f')), lin('mf', (0, '#3b2f88'), (1, '#7a65d8'))]
WHAT = {'sun': 'three stars', 'mon': 'blue jewels', 'tue': 'line pieces', 'wed': 'moves left over', 'thu': 'bomb pieces', 'fri': 'won at once', 'sat': 'rainbows'}
def days():
    for day, (d, b) in DAY.items():
        inner = ['<g transform="translate(64 64) scale(.6) translate(-64 -64)">'] + b + ['</g>']
        for k in ('mission', 'gauge'): pic(f'img_{k}_{day}', b, d, f'daily mission: {WHAT[day]}', 72)
        for k in ('bdg', 'event'): pic(f'img_{k}_{day}', MEDAL + inner, MEDAL_DEF + d, f'daily mission: {WHAT[day]}', 88)
        pic(f'img_popup_{day}', [f'<g fill="url(#ray)">{RAYS}</g>', '<circle cx="64" cy="64" r="60" fill="url(#glow)"/>', '<g transform="translate(64 64) scale(.74) translate(-64 -64)">'] + b + ['</g>', sparkles((18, 30, 12), (17, 100, 11), (114, 58, 8) if day == 'fri' else (104, 18, 8))], [rad('ray', (0, '#ffe9a8', .9), (1, '#ffc95c', 0), at=' gradientUnits="userSpaceOnUse" cx="64" cy="64" r="64"'), GLOW] + d, f'daily mission: {WHAT[day]}', 190)

# offers
def recolour(lines, f):
    def one(m):
        r, g, b = (int(m[1][i:i+2], 16)/255 for i in (0, 2, 4)); h, l, s = colorsys.rgb_to_hls(r, g, b); r, g, b = colorsys.hls_to_rgb(*f(h, l, s)); return '#' + ''.join(f'{round(max(0, min(1, v))*255):02x}' for v in (r, g, b))
    return [re.sub(r'#([0-9a-f]{6})', one, x) for x in lines]
ICE = lambda h, l, s: (.54+.08*(1-l), min(1, .42+l*.68) if l > .3 else l*1.05, min(1, s*.8))
ROSE = lambda h, l, s: (.49+.06*(1-l), min(1, .16+l*.9) if l > .25 else l, s*.75)
GEMS = {'ruby': ('block_r', None), 'sapphire': ('block_b', None), 'emerald': ('block_g', None), 'amethyst': ('block_p', None), 'diamond': ('block_b', ICE), 'crystal': ('block_o', ROSE)}
def offers():
    heap = stack(33, 104, 2)+stack(95, 104, 3)+stand(66, 98, .72, 10)
    for k, (g, f) in GEMS.items():
        d, b = board(g, 'a', 64, 50, .78)
        if f: d, b = recolour(d, f), recolour(b, f)
        pic('img_' + k, ['<circle cx="64" cy="56" r="60" fill="url(#glow)"/><ellipse cx="64" cy="112" rx="56" ry="11" fill="#150b38" opacity=".45" filter="url(#soft)"/>'] + b + [heap, sparkles((18, 30, 12), (110, 26, 10))], COIN + [GLOW] + d, f'{k} bundle', 200)
    def loaded(name, chest, extra, note):
        c, m, e = CHEST[chest]; inner = lin('in', (0, c[3]), (.5, '#b5520f'), (1, '#ffe07a')); d, b = extra
        pic(name, ['<circle cx="64" cy="63" r="63" fill="url(#glow)"/>'] + lid(c, m) + ['<g transform="translate(0 4)">'] + b + [stand(40, 48, .62, -12), stand(90, 50, .58, 14), '</g>'] + bottom(c, m, e) + [sparkles((14, 18, 11), (114, 14, 9))], tints(c, m) + [inner, GLOW] + COIN + d, note, 200)
    loaded('img_starter', 'Red', board('hammer', 'a', 62, 34, .5), 'starter and mega bundle'); loaded('img_weekend', 'Blue', board('rainbow-orb', 'a', 64, 34, .5), 'weekend bundle')
    loaded('img_bundle_store', 'Star', board('cross_hammer', 'a', 64, 34, .52), 'bundle of the season')
    for name in ('img_christmas_gift', 'img_popup_bundle'): loaded(name, 'Green', board('rainbow-orb', 'a', 64, 34, .5), 'bundle of the season')
    d, b = glyph([(dot(64, 69, 48), 'violet')], '<path d="M50,42 L84,64 L50,86Z" fill="#fff" stroke="#fff" stroke-width="7"/><circle cx="64" cy="64" r="50" fill="none" stroke="#5a0630" stroke-width="18"/><path d="M30,98 L98,30" stroke="#5a0630" stroke-width="18"/><circle cx="64" cy="64" r="50" fill="none" stroke="#f8506a" stroke-width="10"/><path d="M30,98 L98,30" stroke="#f8506a" stroke-width="10"/>')
    pic('img_adsfree', b, d, 'no more advertisements', 128)
    for i, (g, extra) in enumerate([('hammer', 1), ('cross_hammer', 2), ('rainbow-orb', 3)], 1):
        d, b = board(g, 'a', 64, 44, .66); pic(f'img_serial_{i}', ['<circle cx="64" cy="60" r="60" fill="url(#glow)"/>'] + b + [stack(32, 108, extra)+stack(96, 108, extra)+stand(64, 98, .7, 8), sparkles((16, 24, 10), (112, 30, 9))], COIN + [GLOW] + d, f'{i}. of three linked bundles', 160)
    # prices
    burst = poly([q for i in range(16) for q in (ring(16, 57, 64, 62)[i], ring(16, 49, 64, 62, -90+11.25)[i])])
    seal = [f'<path d="{burst}" fill="#150b38" opacity=".45" filter="url(#soft)" transform="translate(0 6)"/>', f'<path d="{burst}" fill="#5a0630" stroke="#5a0630" stroke-width="7" stroke-linejoin="round"/><path d="{burst}" fill="url(#rim)"/>', '<circle cx="64" cy="62" r="43" fill="#a30f44"/><circle cx="64" cy="62" r="40" fill="url(#face)"/>']
    sd = [SOFT, lin('rim', (0, '#fff6c4'), (.5, '#ffc93f'), (1, '#f09a1e')), lin('face', (0, '#ffb09a'), (.5, '#f8506a'), (1, '#dc2853'))]
    pic('bdg_blankvalue', seal, sd, 'seal; the game writes the gain on it', 96)
    for name, words, c in (('bdg_mostpopular', ('Most', 'popular'), 'heather'), ('bdg_bestvalue', ('Best', 'value'), 'teal')):
        r = RAMP[c]; d = lettering(words[0], 27, 64, 58) + lettering(words[1], 23 if len(words[1]) > 5 else 27, 64, 83)
        pic(name, [x.replace('#5a0630', r[4]).replace('#a30f44', r[3]) for x in seal] + [f'<use href="#t" fill="{r[4]}" stroke="{r[4]}" stroke-width="7" stroke-linejoin="round"/><use href="#t" fill="#fff"/>'], [f'<path id="t" d="{d}"/>'] + [x.replace('#ffb09a', r[0]).replace('#f8506a', r[1]).replace('#dc2853', r[2]) for x in sd], f'seal: {" ".join(words).lower()}', 104)
    d = lettering('Daily reward', 64, 210, 72, 1)
    write(EV, 'txt_dailyreward', '0 0 420 104', (420, 104), ['<use href="#t" y="6" fill="#150b38" stroke="#150b38" stroke-width="15" stroke-linejoin="round" opacity=".5"/><use href="#t" fill="#4d0a3c" stroke="#4d0a3c" stroke-width="15" stroke-linejoin="round"/><use href="#t" fill="url(#g)"/>'], [f'<path id="t" d="{d}"/>', lin('g', (.2, '#fffbe0'), (.6, '#ffd04a'), (1, '#ffa52e'))], None, 'heading of the daily reward')

# cards: frame with a brass line, and the sunken field in it
def card(name, r, note): write(EV, name, '0 0 128 128', (128, 128), ['<rect x="8" y="14" width="112" height="110" rx="26" fill="#150b38" opacity=".45" filter="url(#soft)"/>', f'<rect x="4" y="3" width="120" height="118" rx="30" fill="{r[4]}"/><rect x="7" y="6" width="114" height="112" rx="27" fill="#ffd76b"/><rect x="10.5" y="9.5" width="107" height="105" rx="23.5" fill="{r[3]}"/><rect x="10.5" y="9.5" width="107" height="99" rx="23.5" fill="url(#f)"/>', '<path d="M20,36 Q20,18 38,18 H90 Q108,18 108,36" fill="none" stroke="#fff" stroke-width="3.500" stroke-linecap="round" opacity=".6"/>'.replace('500', '5')], [SOFT, lin('f', (0, r[0]), (.55, r[1]), (1, r[2]))], '40 40 40 40', note)
def field(name, top, bottom, edge, light, note): write(EV, name, '0 0 96 96', (96, 96), [f'<rect x="1" y="3" width="94" height="92" rx="22" fill="{light}" opacity=".7"/><rect x="1" y="1" width="94" height="91" rx="22" fill="{edge}"/><rect x="3" y="5" width="90" height="85" rx="19" fill="url(#f)"/>'], [lin('f', (0, top), (1, bottom))], '28 28 28 28', note)
def cards():
    V = ('#9d87f2', '#6f57d0', '#4a37a4', '#372785', '#1d1145')
    for name, r, note in (('bg_defaultbundle', V, 'card of a jewel bundle'), ('bg_starterbundle', RAMP['heather'], 'card of the starter bundle'), ('bg_megasalebundle', RAMP['coral'], 'card of the mega bundle'), ('bg_weekendbundle', RAMP['sky'], 'card of the weekend bundle'), ('bg_beginner_popup', RAMP['heather'], 'page of the starter bundle'), ('bg_weekendbundle_popup', RAMP['sky'], 'page of the weekend bundle'), ('bg_weekendspecial_popup', ('#8ff0e8', '#2aa7c9', '#1d62b8', '#15408f', '#0d2366'), 'page of the larger weekend bundle'), ('season_store_bg', RAMP['teal'], 'card of the season bundle'), ('bg_bundle_store', RAMP['teal'], 'store card of the season'),
      ('bg_popup_bundle', RAMP['teal'], 'frame of the season bundle popup'), ('bg_item_serial', V, 'card of a linked bundle'), ('bg_popup_notenough', V, 'not enough: popup'), ('bg_popup_splash', RAMP['teal'], 'opening of a season'), ('bg_banner_red', RAMP['coral'], 'banner'), ('bg_banner_blue', RAMP['sky'], 'banner'), ('bg_banner_purple', V, 'banner'), ('bg_dontgiveup_01', V, 'offer after a lost level'), ('bg_dontgiveup_02', ('#ffe98a', '#ffb52e', '#e8820f', '#b8610f', '#5a2a0c'), 'larger offer after a lost level')): card(name, r, note)
    for name, a in (('bg_bundle_item', ('#33277c', '#4d3da4', '#1d1145', '#b9a8ff')), ('bg_weekendbundle_item', ('#123c8f', '#2560bd', '#0d2366', '#b5efff')), ('season_store_bg_item', ('#0d5a70', '#128091', '#133a5e', '#b5fff0')), ('bg_item_store', ('#0d5a70', '#128091', '#133a5e', '#b5fff0'))): field(name, *a, 'sunken field of such a card')
    write(EV, 'bg_title_serial', '0 0 128 64', (128, 64), ['<rect x="3" y="3" width="122" height="58" rx="20" fill="#4d0a3c"/><rect x="7" y="7" width="114" height="50" rx="16" fill="#8a1658"/><rect x="7" y="7" width="114" height="45" rx="16" fill="url(#f)"/><path d="M24,13 H104" stroke="#fff" stroke-width="3" stroke-linecap="round" opacity=".6"/>'], [lin('f', (0, '#ff8fc0'), (.5, '#e8438f'), (1, '#b3226f'))], '26 26 26 30', 'title plate of a linked bundle')
    row = lambda name, a, b, edge, rim, note: write(EV, name, '0 0 96 88', (96, 88), [f'<rect x="2" y="5" width="92" height="82" rx="22" fill="{edge}"/><rect x="2" y="2" width="92" height="79" rx="22" fill="{rim}"/><rect x="4.5" y="4.5" width="87" height="74" rx="19.5" fill="url(#f)"/>'], [lin('f', (0, a), (1, b))], '28 28 28 32', note)
    plain = ('#fffefa', '#fff1d6', '#c9975a', '#e3bd86'); mine = ('#f6ffe0', '#d3f59a', '#1f8a2a', '#43b225')
    for name in ('list_bg_01', 'team_member_list_bg', 'team_member_list_bg_scale', 'team_member_list_bg_scale_new'): row(name, *plain, 'row of another player')
    for name in ('list_bg_02', 'team_member_list_bg_me', 'team_member_you_list_bg_scale', 'team_member_you_list_bg_scale_new'): row(name, *mine, 'one\'s own row')
    tab = lambda name, r, note: write(EV, name, '0 0 96 72', (96, 72), [f'<path d="M3,72 V27 Q3,3 27,3 H69 Q93,3 93,27 V72Z" fill="{r[2]}"/><path d="M7,72 V28 Q7,7 28,7 H68 Q89,7 89,28 V72Z" fill="url(#f)"/><path d="M16,28 Q16,14 30,14 H66 Q80,14 80,28" fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round" opacity=".6"/>'], [lin('f', (0, r[0]), (1, r[1]))], '30 30 30 8', note)
    tab('team_top_title_bg', ('#b7a4ff', '#6a55cf', '#1d1145'), 'open tab of a page'); tab('team_top_title_bg_dimd', ('#5a48b8', '#3b2b8c', '#1d1145'), 'other tabs of a page')

# the jar of saved coins
def jar(name, k, note):
    body = 'M34,34 H94 V40 Q114,50 114,74 V98 Q114,118 94,118 H34 Q14,118 14,98 V74 Q14,50 34,40Z'
    fill = {0: '', 1: stack(40, 104, 2)+stack(88, 104, 3)+stand(64, 94, .6, 8), 3: stack(42, 106, 1)+stack(84, 106, 1), 2: stack(64, 84, 3)+stack(38, 104, 5)+stack(92, 104, 5)+stack(64, 108, 1)+stand(64, 88, .72, 10)}[k]
    pic(name, ['<rect x="16" y="60" width="96" height="64" rx="20" fill="#150b38" opacity=".45" filter="url(#soft)"/>', f'<path d="{body}" fill="#0d2366" stroke="#0d2366" stroke-width="9" stroke-linejoin="round"/><path d="{body}" fill="url(#glass)"/>', f'<g transform="translate(10 14) scale(.84)">{fill}</g>' if fill else '<path d="M30,108 Q64,116 98,108" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".5"/>',
      f'<path d="{body}" fill="#8fe3ff" opacity=".07"/><path d="M24,92 V74 Q25,58 38,50" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round" opacity=".9"/><path d="M104,78 V94" stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".7"/>', '<rect x="27" y="14" width="74" height="24" rx="9" fill="#5a2a0c" stroke="#5a2a0c" stroke-width="8"/><rect x="27" y="14" width="74" height="24" rx="9" fill="url(#rim)"/><rect x="48" y="18" width="32" height="7" rx="3.5" fill="#5a2a0c"/>'], COIN + [lin('glass', (0, '#d9f6ff'), (1, '#4f8fd8'))], note, 88)
def bank(): jar('icon_coinbank_empty', 0, 'savings: none'); jar('icon_coinbank_low', 3, 'savings: a few'); jar('icon_coinbank_mid', 1, 'savings: some'); jar('icon_coinbank_full', 2, 'savings: full')

# chests in parts: body, closed head, open head; whole ones for lists
def head(c, m, e):
    o = c[3]; return [f'<path d="M10,66 V60 Q10,16 44,16 H84 Q118,16 118,60 V66Z" fill="{o}" stroke="{o}" stroke-width="10" stroke-linejoin="round"/><path d="M10,60 Q10,16 44,16 H84 Q118,16 118,60Z" fill="url(#lid)"/>', '<path d="M28,19 Q22,30 22,60 H36 Q36,28 42,16Z M86,16 Q92,28 92,60 H106 Q106,30 100,19Z" fill="url(#band)"/>', f'<path d="M10,56 H118 V70 H10Z" fill="url(#band)" stroke="{o}" stroke-width="4"/>', shield(o, e, 9), '<path d="M46,22 H82" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".7"/>']
GOLD = ('#fff6b8', '#ffc233', '#d9790f', '#5a2a0c'); STEEL = ('#ffffff', '#c3cdec', '#7f8bc0', '#1f2450'); BRONZE = ('#ffd0a0', '#d98245', '#92441c', '#45200c')
def parts():
    inner = lambda c: lin('in', (0, c[3]), (.5, '#b5520f'), (1, '#ffe07a'))
    for i, k in enumerate(('Pink', 'Green', 'Blue')):
        c, m, e = CHEST[k]; t = tints(c, m)
        pic(f'chest_body_{i}', bottom(c, m, e), [SOFT] + t[1:] + [inner(c)], 'team chest: body, in front of its head', 160); pic(f'chest_head_close_{i}', head(c, m, e), [t[0], t[2]], 'team chest: closed head, in front of the body', 160); pic(f'chest_head_open_{i}', lid(c, m), [t[0], t[2], inner(c)], 'team chest: open head, behind the body', 160)
        pic(f'img_chest_{k.lower()}_close', closed(c, m, e), [SOFT] + t, 'chest of a list', 88); pic(f'img_chest_{k.lower()}_open', lid(c, m) + bottom(c, m, e), [SOFT] + t + [inner(c)], 'chest of a list, emptied', 88)
    for i, (c, m, e) in enumerate(((GOLD, ('#ffc4e2', '#e8438f', '#a01c68'), 'star'), (STEEL, BRASS, 'drop'), (BRONZE, BRASS, 'glint')), 1):
        t = tints(c, m); pic(f'icon_rank{i}_box_close', closed(c, m, e), [SOFT] + t, f'chest of place {i}', 110); pic(f'icon_rank{i}_box_open', lid(c, m) + bottom(c, m, e), [SOFT] + t + [inner(c)], f'chest of place {i}, open', 110)
    for i, k in enumerate(('Brown', 'Blue', 'Star'), 1):
        c, m, e = CHEST[k]; pic(f'img_reward_0{i}', ['<circle cx="64" cy="60" r="62" fill="url(#glow)"/>', '<g transform="translate(10 2) scale(.84)">'] + closed(c, m, e) + ['</g>', stack(33, 107, i)+stack(95, 107, i)+(stand(64, 102, .55, 8) if i > 1 else '')], [GLOW] + COIN + tints(c, m), f'treasure of phase {i}', 200)

# places, cups, boats
METAL = [GOLD, STEEL, BRONZE, ('#c3b3ff', '#8f7be8', '#5f4bc0', '#241457'), ('#b5fff0', '#2fd6c4', '#0d9aa8', '#133a5e')]
def places():
    for i, c in enumerate(METAL, 1):
        num = lettering(str(i), 62, 64, 96)
        b = ['<path d="M30,6 H58 L74,50 H46Z" fill="#e8438f" stroke="#4d0a3c" stroke-width="7" stroke-linejoin="round"/><path d="M98,6 H70 L54,50 H82Z" fill="#ff8fc0" stroke="#4d0a3c" stroke-width="7" stroke-linejoin="round"/>', f'<circle cx="64" cy="76" r="47" fill="{c[3]}"/><circle cx="64" cy="76" r="42" fill="url(#m)"/><circle cx="64" cy="76" r="31" fill="{c[2]}"/><circle cx="64" cy="77.5" r="29.5" fill="{c[1]}"/>', f'<path d="{num}" fill="{c[3]}" stroke="{c[3]}" stroke-width="10" stroke-linejoin="round"/><path d="{num}" fill="#fff"/>', '<path d="M27,68 A38,38 0 0 1 46,43" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/>']
        d = [lin('m', (0, c[0]), (.5, c[1]), (1, c[2]))]; pic(f'icon_medal_{i}_s', b, d, f'place {i}', 56)
        if i < 4: pic(f'rank{i}_medal', b, d, f'place {i} of a ranking', 64)
CUPS = [('#ffd79a', '#c0763a', '#7a3d18', '#3d1a0c'), BRONZE, STEEL, GOLD, ('#d3f97f', '#5cc83a', '#1f8a2a', '#0b4630'), METAL[4], ('#b5efff', '#3fa4f5', '#1a55b5', '#0d2366'), METAL[3], ('#ffb0d4', '#e8438f', '#8a1658', '#4d0a3c'), ('#ffb8a0', '#f03a50', '#a00d3c', '#4a0526')]
def cups():
    for i, c in enumerate(CUPS, 1):
        gems = ''.join(f'<path d="M{x-5},101 L{x},95 L{x+5},101 L{x},107Z" fill="{"#fff6c4" if i != 4 else "#e8438f"}"/>' for x in {1: (64,), 2: (56, 72)}.get(1+(i > 4), (64,)))
        wings = '' if i < 7 else f'<path d="M30,70 Q4,66 6,92 Q20,84 30,90 Q26,82 36,80Z M98,70 Q124,66 122,92 Q108,84 98,90 Q102,82 92,80Z" fill="#fff6df" stroke="{c[3]}" stroke-width="5" stroke-linejoin="round"/>'
        crown = '' if i < 4 else f'<path d="M46,15 L44,2 L56,8 L64,-2 L72,8 L84,2 L82,15Z" fill="#ffc93f" stroke="#5a2a0c" stroke-width="4" stroke-linejoin="round" transform="translate(0 5)"/>'
        cup = 'M32,20 H96 Q96,68 72,79 V90 H88 V112 H40 V90 H56 V79 Q32,68 32,20Z'; ears = 'M36,32 H18 Q16,62 44,66 M92,32 H110 Q112,62 84,66'
        b = [wings + f'<path d="{ears}" fill="none" stroke="{c[3]}" stroke-width="17" stroke-linejoin="round"/><path d="{cup}" fill="{c[3]}" stroke="{c[3]}" stroke-width="10" stroke-linejoin="round"/><path d="{ears}" fill="none" stroke="{c[1]}" stroke-width="8" stroke-linejoin="round"/>' + f'<path d="{cup}" fill="url(#m)"/>' + f'<path d="M40,90 H88 V95 H40Z" fill="{c[3]}" opacity=".35"/>' + gems + crown, f'<path d="{spark(64, 46, 18)}" fill="#fff"/><path d="M40,27 Q41,52 50,62" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".9"/>']
        d = [lin('m', (0, c[0]), (.45, c[1]), (1, c[2]), x1='.1', x2='.9')]; pic(f'img_trophy_{i}', b, d, f'cup of team chest level {i}', 64)
        pic(f'img_trophy_big_{i}', ['<circle cx="64" cy="64" r="63" fill="url(#glow)"/>', '<g transform="translate(8 9) scale(.875)">'] + b + ['</g>', sparkles((14, 18, 10), (114, 108, 9))], d + [GLOW], f'cup of team chest level {i}, large', 180)
def boat(r, x=64, y=64, s=1, sail=None):
    hull = 'M4,84Q40,92 122,80Q118,112 92,116H40Q14,112 4,84Z'; main = 'M58,6Q118,30 116,80H58Z'
    return f'<g transform="translate({n(x-64*s)} {n(y-64*s)}) scale({s})"><path d="M52,8V90" stroke="#45200c" stroke-width="14" stroke-linecap="round"/><path d="{main}M46,20Q18,46 14,80H46Z" fill="{r[4]}" stroke="{r[4]}" stroke-width="9" stroke-linejoin="round"/><path d="M52,8V90" stroke="#e39a4a" stroke-width="6" stroke-linecap="round"/><path d="M46,20Q18,46 14,80H46Z" fill="#fff6df"/><path d="M46,20Q36,50 37,80H46Z" fill="#f0cfa8"/><path d="{main}" fill="{sail or r[1]}"/><path d="M58,6Q74,40 70,80H58Z" fill="{r[2]}" opacity=".55"/><path d="M76,20Q102,36 108,60" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".85"/><path d="{hull}" fill="#45200c" stroke="#45200c" stroke-width="9" stroke-linejoin="round"/><path d="{hull}" fill="#c0763a"/><path d="M4,84Q40,92 122,80L120,91Q60,103 8,95Z" fill="#ffdfa6"/><path d="M24,108Q64,112 106,105" fill="none" stroke="#7a3a1c" stroke-width="4" stroke-linecap="round"/></g>'
def foam(x, y, s): return f'<path transform="translate({n(x-64*s)} {n(y)}) scale({n(s)})" d="M2,16Q12,4 24,13Q36,2 50,12Q64,3 78,12Q92,2 104,12Q116,4 126,16Q112,27 64,27Q14,27 2,16Z" fill="#7fc0ff"/><path transform="translate({n(x-64*s)} {n(y)}) scale({n(s)})" d="M2,16Q12,4 24,13Q36,2 50,12Q64,3 78,12Q92,2 104,12Q116,4 126,16Q116,11 104,18Q92,9 78,18Q64,10 50,18Q36,9 24,19Q12,11 2,16Z" fill="#f2faff"/>'
def race():
    for i, k in enumerate(('coral', 'sky', 'moss', 'gold', 'violet'), 1): pic(f'boat-{i}', [boat(RAMP[k], 64.6, 64, .96, 'url(#s)')], [lin('s', (0, RAMP[k][0]), (.45, RAMP[k][1]), (1, RAMP[k][1]), x2=1)], f'boat of lane {i}; the score stands on the sail, its middle at (84, 58)', 96)
    pic('img_contents', ['<circle cx="64" cy="62" r="62" fill="url(#glow)"/>', boat(RAMP['violet'], 32, 66, .46) + foam(32, 82, .5) + boat(RAMP['moss'], 98, 62, .46) + foam(98, 78, .5) + boat(RAMP['coral'], 64, 68, .82) + foam(64, 100, .86)], [GLOW], 'the boat race', 240)
    flag = '<path d="M100,20 V110" stroke="#5a2a0c" stroke-width="11" stroke-linecap="round"/><path d="M100,20 V110" stroke="#ffc93f" stroke-width="4.500" stroke-linecap="round"/><path d="M96,20 H52 V52 H96Z" fill="#fff" stroke="#241457" stroke-width="6" stroke-linejoin="round"/><path d="M52,20 h11 v11 h-11Z M74,20 h11 v11 h-11Z M63,31 h11 v11 h-11Z M85,31 h11 v11 h-11Z M52,42 h11 v10 h-11Z M74,42 h11 v10 h-11Z" fill="#241457"/>'.replace('500', '5')
    pic('img_contents_finish', ['<circle cx="64" cy="62" r="62" fill="url(#glow)"/>', flag + boat(RAMP['coral'], 46, 72, .68) + foam(46, 98, .72) + foam(101, 104, .3)], [GLOW], 'the boat race is over', 240)

# accounts and saving: clouds
CLOUDY = 'M34,98 Q10,98 10,76 Q10,56 30,54 Q34,28 62,28 Q86,28 92,48 Q118,48 118,74 Q118,98 94,98Z'
def accounts():
    link = lambda ramp, extra: glyph([(CLOUDY, ramp)], extra)
    person = '<circle cx="64" cy="52" r="12" fill="#fff"/><path d="M42,88 C42,62 86,62 86,88Z" fill="#fff"/>'; tick = '<path d="M80,94 L92,106 L114,82" fill="none" stroke="#0b4630" stroke-width="20"/><path d="M80,94 L92,106 L114,82" fill="none" stroke="#8fe83c" stroke-width="10"/>'; cross = '<path d="M86,84 L110,108 M110,84 L86,108" fill="none" stroke="#5a0630" stroke-width="20"/><path d="M86,84 L110,108 M110,84 L86,108" fill="none" stroke="#f8506a" stroke-width="10"/>'
    up = '<path d="M64,42 L86,64 H73 V86 H55 V64 H42Z" fill="#fff" stroke="#fff" stroke-width="4"/>'
    for name, ramp, extra, note in (('img_fb', 'sky', person + tick, 'account: signed in'), ('img_ios', 'violet', person + tick, 'account: signed in'), ('img_fb_disconnect', 'mist', person + cross, 'account: signed out'), ('img_ios_disconnect', 'mist', person + cross, 'account: signed out'), ('img_disconnect', 'mist', '<path d="M62,32 L52,56 L70,62 L58,90" fill="none" stroke="#2a2160" stroke-width="8"/>' + cross, 'no connection'), ('icon_fb', 'sky', person, 'account'), ('icon_save', 'sky', up, 'progress is kept')):
        d, b = link(ramp, extra); pic(name, b, d, note, 96)

# areas of a themed map and the season's signs
def area(name, r, sign, note, size=128): pic(name, ['<circle cx="64" cy="72" r="54" fill="#150b38" opacity=".45" filter="url(#soft)"/>', f'<circle cx="64" cy="64" r="59" fill="{r[4]}"/><circle cx="64" cy="64" r="55" fill="#ffd76b"/><circle cx="64" cy="64" r="49" fill="{r[3]}"/><circle cx="64" cy="61" r="47" fill="url(#f)"/>', sign, '<path d="M24,50 Q32,26 56,19" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".7"/>'], [SOFT, lin('f', (0, r[0]), (.55, r[1]), (1, r[2]))], note, size)
ARCHSIGN = '<path d="M34,44 L94,44 L97,58 H88 V92 H72 V58 H56 V92 H40 V58 H31Z" fill="#dfe3ff" stroke="#2a2262" stroke-width="6" stroke-linejoin="round"/><path d="M40,62 H47 V88 H40Z M72,62 H79 V88 H72Z M38,47 H90" fill="#fff" stroke="#fff" stroke-width="2"/>'
TOWERSIGN = '<path d="M46,92 V54 L64,30 L82,54 V92Z" fill="#fff3d6" stroke="#4d0a3c" stroke-width="6" stroke-linejoin="round"/><path d="M40,56 L64,24 L88,56Z" fill="#e8438f" stroke="#4d0a3c" stroke-width="6" stroke-linejoin="round"/><rect x="57" y="64" width="14" height="20" rx="7" fill="#ffc23a" stroke="#5a2a0c" stroke-width="4"/>'
TREESIGN = '<path d="M59,94 V70 H69 V94Z" fill="#b8692f" stroke="#3d1a0c" stroke-width="5"/><path d="M36,70 Q24,52 42,46 Q44,26 64,28 Q84,26 86,46 Q104,52 92,70 Q78,80 64,74 Q50,80 36,70Z" fill="#8fe83c" stroke="#0b4630" stroke-width="6" stroke-linejoin="round"/><path d="M44,56 Q48,38 62,36" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".8"/>'
LOCKSIGN = '<path d="M50,62 V50 a14,14 0 0 1 28,0 V62" fill="none" stroke="#2a2160" stroke-width="17"/><path d="M50,62 V50 a14,14 0 0 1 28,0 V62" fill="none" stroke="#d9d3f2" stroke-width="8"/><rect x="38" y="58" width="52" height="38" rx="10" fill="#ffc93f" stroke="#5a2a0c" stroke-width="6"/><circle cx="64" cy="74" r="6" fill="#5a2a0c"/><path d="M61,74 H67 V86 H61Z" fill="#5a2a0c"/>'
def season():
    area('btn_episode_open1', RAMP['violet'], ARCHSIGN, 'first area of a themed map'); area('btn_episode_open2', RAMP['sky'], TOWERSIGN, 'second area'); area('btn_episode_open3', RAMP['teal'], TREESIGN, 'third area'); area('btn_episode_locked', RAMP['mist'], LOCKSIGN, 'area that is still closed')
    piece = 'M22,36 H48 C42,20 50,10 62,10 C74,10 82,20 76,36 H102 V62 C118,56 126,64 126,74 C126,86 116,92 102,86 V114 H22 V86 C36,92 46,84 46,74 C46,64 36,58 22,62Z'
    d, b = glyph([(piece, 'teal')], f'<path d="{spark(66, 70, 22)}" fill="#fff"/><path d="M32,40 H48" stroke="#fff" stroke-width="5" opacity=".8"/>'); w = ['<g transform="translate(2 6) scale(.94)">'] + b + ['</g>']
    pic('icon_jigsaw', w, d, 'puzzle of the season', 88)
    flower = ''.join(f'<ellipse cx="64" cy="36" rx="17" ry="25" transform="rotate({a} 64 64)" fill="{{}}"/>' for a in range(0, 360, 72))
    token = ['<g stroke="#4d0a3c" stroke-width="12">' + flower.replace('{}', '#4d0a3c') + '</g>', flower.replace('{}', 'url(#p)') + f'<circle cx="64" cy="64" r="17" fill="#ffc93f" stroke="#5a2a0c" stroke-width="5"/><path d="{spark(64, 64, 10)}" fill="#fff"/><path d="M54,22 Q58,16 66,16" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/>']
    p = lin('p', (0, '#ffc4e2'), (.6, '#f0609f'), (1, '#d13480')); pic('icon', token, [p], 'currency of the season: a heather bloom', 56)
    pic('icon_event', MEDAL + ['<g transform="translate(26 26) scale(.6)">'] + token + ['</g>'], MEDAL_DEF + [p], 'badge of the season', 88)
    pic('icon_bundle', MEDAL + ['<g transform="translate(26 27) scale(.6)">'] + closed(*CHEST['Star']) + ['</g>'], MEDAL_DEF + tints(*CHEST['Star'][:2]), 'badge of the season bundle', 88)
    pic('img_popup_notenough', ['<circle cx="64" cy="64" r="63" fill="url(#glow)"/>', ''.join(f'<g transform="translate({x} {y}) scale({s})">' + ''.join(token) + '</g>' for x, y, s in ((6, 38, .48), (62, 42, .46), (28, 8, .58))), sparkles((16, 26, 10), (112, 30, 9))], [GLOW, p], 'not enough blooms', 200)
    pic('img_info_2', ['<circle cx="64" cy="64" r="63" fill="url(#glow)"/>', '<g transform="translate(2 28) scale(.56)">'] + token + ['</g>', '<path d="M54,28 H80 V16 L104,36 L80,56 V44 H54Z" fill="#ffc93f" stroke="#5a2a0c" stroke-width="5" stroke-linejoin="round"/>', '<g transform="translate(56 56) scale(.54)">'] + w + ['</g>'], [GLOW, p] + d, 'how to play: blooms become puzzle pieces', 200)
    c = CHEST['Star']; pic('img_info_4', ['<circle cx="64" cy="64" r="63" fill="url(#glow)"/>', '<g transform="translate(1 1) scale(.5)">'] + w + ['</g>', '<g transform="translate(36 36) scale(.7)">'] + closed(*c) + ['</g>'], [GLOW, SOFT] + tints(*c[:2]) + d, 'how to play: the puzzle opens a chest', 200)
    write(EV, 'deco_title', '0 0 320 72', (320, 72), [f'<path d="M20,44 Q90,14 160,36 Q230,14 300,44" fill="none" stroke="#0b4630" stroke-width="10" stroke-linecap="round"/><path d="M20,44 Q90,14 160,36 Q230,14 300,44" fill="none" stroke="#43b225" stroke-width="4" stroke-linecap="round"/>', ''.join(f'<g transform="translate({x-64*s:.1f} {y-64*s:.1f}) scale({s})">' + ''.join(token) + '</g>' for x, y, s in ((70, 30, .3), (250, 30, .3), (160, 36, .52)))], [p], None, 'garland over a title')

if __name__ == '__main__':
    for f in (days, offers, cards, bank, parts, places, cups, race, accounts, season): f()
