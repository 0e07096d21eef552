#!/usr/bin/env python3
"""Writes the icons of menus, money and battle items, 128 x 128."""
from parts import *

Y = lambda *stops: ''.join(f'<stop offset="{o}" stop-color="{c}"/>' for o, c in stops)
BRASS_X = '<linearGradient id="brass-x">' + Y((0, '#c86c10'), (.1, '#ffdf70'), (.22, '#fffbe0'), (.34, '#ffd02e'), (.6, '#f0a01e'), (.74, '#b8600f'), (.9, '#8a3c18'), (1, '#e8a850')) + '</linearGradient>'


# where the tutorial cuts these pictures out
REGION = {'battle_hud_modern/item_wind': (10, 9, 237, 236), 'battle_hud_modern/item_dual': (10, 9, 235, 237), 'battle_hud_modern/item_bungee': (22, 9, 210, 237), 'battle_hud_modern/btn_fire_cannon': (12, 12, 232, 232)}


def icon(name, body, defs='', light=''):
    fitted(name, body, defs, light, region=REGION.get(name, (9, 9, 238, 238)))


def shine(d, w=4.4, opacity=1):
    return f'<path d="{d}" fill="none" stroke="#fff" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round" opacity="{opacity}"/>'


# ---- money

icon('currency_store/icon_coin_gold', f'''<g class="flat"><path d="M60 60L68 67" stroke="#b8600c" stroke-width="96" stroke-linecap="round"/><circle cx="68" cy="67" r="48" fill="#b8600c"/><circle cx="60" cy="60" r="48" fill="url(#coin)"/></g>
{"".join(f'<path d="M{60+49*math.cos(a):.1f} {60+49*math.sin(a):.1f}l6 5.2" stroke="#ffd24a" stroke-width="3.4"/>' for a in (math.radians(d) for d in range(-12, 104, 14)))}
<circle cx="60" cy="60" r="45.5" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="2"/>
<circle cx="60" cy="60" r="36" fill="#9a4a0a"/><circle cx="61" cy="61.5" r="34.5" fill="url(#coin-in)"/>{star(60, 62, 28, '#fffbd0', '#ffb21e')}
{shine('M20 52Q24 32 42 22', 5.5)}''', COIN)

icon('currency_store/icon_gem_blue', brilliant(64, 57, 1.42, 'sapphire') + shine('M34 30L42 24', 5) + glint(40, 40, 13) + glint(88, 70, 7), '')
icon('tmx_clean/currency_ruby_gem_3d', brilliant(64, 57, 1.42, 'ruby') + shine('M34 30L42 24', 5) + glint(40, 40, 13) + glint(88, 70, 7), '')

# ---- menu

icon('menu_korva/icon_top_ranking', f'''<g class="small"><path d="M34 26C12 22 12 58 42 62M94 26C116 22 116 58 86 62" fill="none" stroke="#ffb41e" stroke-width="10" stroke-linecap="round"/></g>
<g class="flat"><path d="M55 72H73L78 96H50z" fill="url(#brass-x)"/></g>
<g class="big"><path d="M38 92H90L96 116H32z" fill="#6a3cc8"/></g><g class="flat"><rect x="48" y="99" width="32" height="10" rx="3" fill="#ffe27a"/></g>
<g class="flat"><path d="M30 18H98C98 52 88 76 64 79 40 76 30 52 30 18z" fill="url(#brass-x)"/></g>
<g class="flat"><ellipse cx="64" cy="18" rx="36" ry="8.5" fill="#ffe47a"/></g><ellipse cx="64" cy="19" rx="29" ry="5.4" fill="#9a4a0a"/>
{star(65, 46, 19, '#ffffff', '#ffe9b0')}{shine('M40 34Q41 50 48 60', 5)}''', BRASS_X)


def sword(t):
    return f'''<g class="flat"><g transform="translate(64 62) {t} rotate(-45)"><path d="M-26-10H46L64 0 46 10H-26z" fill="#f4f8ff"/><path d="M-26 0H64L46 10H-26z" fill="#8d9cd0"/><path d="M-24 0H44" stroke="#5a68a8" stroke-width="3"/></g></g>
<g class="small"><g transform="translate(64 62) {t} rotate(-45)"><path d="M-52-6H-30V6H-52z" fill="#e8283c"/></g></g><g class="small"><g transform="translate(64 62) {t} rotate(-45)"><circle cx="-56" r="8" fill="#ffc21a"/></g></g>
<g class="small"><g transform="translate(64 62) {t} rotate(-45)"><path d="M-34-21Q-26-24-25-17L-22 0-25 17Q-26 24-34 21L-31 0z" fill="#ffc21a"/></g></g>'''


icon('menu_korva/icon_cta_swords', sword('scale(-1 1)') + sword('') + glint(101, 26, 11))

LAND = 'M58 20C70 16 80 20 82 28 88 30 98 34 100 44 98 52 90 54 88 62 84 72 76 78 72 90 66 98 60 92 62 82 62 72 54 68 52 58 46 54 44 46 50 40 56 38 52 26 58 20z'
icon('menu_korva/icon_cta_globe', f'''<g class="big"><circle cx="64" cy="60" r="49" fill="#1f8cf8"/></g>
<g fill="none" stroke="#8fdcff" stroke-opacity=".5" stroke-width="3"><ellipse cx="64" cy="60" rx="22" ry="47"/><path d="M18 46Q64 60 110 46M20 78Q64 92 108 78"/></g>
<g class="small"><path d="{LAND}" fill="#74d82c"/></g><g class="small"><path d="M18 50C26 44 34 50 32 58 38 64 34 74 26 78 18 72 14 60 18 50z" fill="#5cc024"/></g><g class="small"><path d="M96 72C104 70 108 76 102 86 94 94 88 92 90 84z" fill="#5cc024"/></g>
<g class="small"><path d="M8 84C30 106 98 100 120 56 124 44 118 40 110 38 118 50 112 62 96 74 66 94 28 92 14 74 6 72 4 80 8 84z" fill="#ffc21a"/></g>{shine('M26 40Q32 24 48 18', 5.5)}
<g class="small"><path d="M102 30L122 38 112 56z" fill="#ffc21a"/></g>''')

icon('options_hd/icon_btn_house', f'''<g class="small"><path d="M84 18H100V48H84z" fill="#b04a3a"/></g>
<g class="big"><path d="M24 54H104V112H24z" fill="#fff0d2"/></g><path d="M24 56H104V68L64 40 24 68z" fill="#7a4a8c" opacity=".45"/>
<g class="small"><path d="M52 112V82Q52 70 64 70 76 70 76 82V112z" fill="#2f7cf4"/></g><circle cx="70" cy="94" r="3.4" fill="#ffe27a"/>
<g class="small"><rect x="31" y="76" width="14" height="14" rx="3" fill="#7fe0ff"/></g><g class="small"><rect x="83" y="76" width="14" height="14" rx="3" fill="#7fe0ff"/></g>
<g class="big"><path d="M64 10L118 56Q122 66 110 66L64 30 18 66Q6 66 10 56z" fill="#f5462f"/></g>{shine('M24 52L58 23', 4.6)}''')

icon('menu_korva/icon_top_options', f'''<g class="flat"><path d="{gear(64, 67, 50, 8, 22.5, .24)}" fill="#33346a" stroke="#33346a" stroke-width="6" stroke-linejoin="round"/><path d="{gear(64, 59, 50, 8, 22.5, .24)}" fill="url(#silver)" stroke="url(#silver)" stroke-width="6" stroke-linejoin="round"/></g>
<circle cx="64" cy="60" r="33" fill="#5a68a8"/><circle cx="64" cy="61.5" r="31.5" fill="url(#silver-in)"/>
<g class="flat"><circle cx="64" cy="60" r="20" fill="url(#gold)"/></g><circle cx="64" cy="60" r="12" fill="#7c300e"/><circle cx="64.5" cy="61.5" r="10.5" fill="#1d1033"/>{shine('M34 50Q38 36 50 31', 4.6)}''', gradients('silver gold'))

icon('menu_korva/icon_top_missions', f'''<g class="big"><path d="M24 16H104Q112 16 112 24V112Q112 120 104 120H24Q16 120 16 112V24Q16 16 24 16z" fill="#c6743a"/></g>
<g class="flat"><path d="M27 28H101V109H27z" fill="#fff6e0"/></g><path d="M27 28H101V40H27z" fill="#e8c8a8"/>
{"".join(f'<path d="M62 {y}H90" stroke="#a88a9c" stroke-width="6.5" stroke-linecap="round"/><path d="M35 {y-1}L42 {y+6} 52 {y-9}" fill="none" stroke="#1f8f2c" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>' for y in (56, 76))}<path d="M62 96H90" stroke="#a88a9c" stroke-width="6.5" stroke-linecap="round"/><rect x="36" y="89" width="13" height="13" rx="3" fill="none" stroke="#8a6a8c" stroke-width="4.5"/>
<g class="small"><path d="M42 14H52Q54 5 64 5 74 5 76 14H86Q90 14 90 20V32H38V20Q38 14 42 14z" fill="#ffc21a"/></g><circle cx="64" cy="16" r="4.5" fill="#7c300e"/>''')

icon('menu_korva/icon_cta_skins', f'''<g class="flat"><path d="M64 34V25Q73 21 70 13 66 6 58 11" fill="none" stroke="#dde8fb" stroke-width="6" stroke-linecap="round"/></g>
<g class="big"><path d="M44 30Q64 44 84 30L104 38 122 66 104 80 96 72V114Q64 122 32 114V72L24 80 6 66 24 38z" fill="#f03c94"/></g>
<path d="M46 31Q64 44 82 31L86 33Q64 54 42 33z" fill="#ffe27a" stroke="#1d1033" stroke-width="2.5"/><path d="M8 64L25 77M120 64L103 77" stroke="#ffe27a" stroke-width="6"/><path d="M32 106Q64 114 96 106" fill="none" stroke="#ffe27a" stroke-width="6"/>{star(64, 78, 22)}{shine('M24 47L15 61', 4.4, .9)}''')

SH = 'M64 8C80 18 96 21 112 18C117 62 102 98 64 119C26 98 11 62 16 18C32 21 48 18 64 8z'
icon('options_hd/emblem_shield_anticheat', f'''<g class="flat"><path d="{SH}" fill="url(#gold)"/></g>
<path transform="translate(64 62) scale(.85) translate(-64 -62)" d="{SH}" fill="#7c300e"/><path transform="translate(64 62) scale(.81) translate(-64 -62)" d="{SH}" fill="url(#blue)"/>
<path d="M64 23C76 31 88 33 101 32 103 62 92 88 64 105z" fill="#0c2a8c" opacity=".4"/>
<g class="small"><path d="M38 60L52 56 61 68 84 38 97 46 65 90H57z" fill="#8ae82c"/></g>{shine('M84 43L62 73', 3.4, .9)}{shine('M31 44Q31 60 36 72', 4.4, .9)}''', gradients('gold', 'blue'))

# ---- battle: the picture fills x 10 to 118, y 5 to 122


def shot(x, y, tone, tail):
    """A shell flying to the upper right, drawn along the x axis."""
    t = f'transform="translate({x} {y}) rotate(-45)"'
    return f'''<g class="small"><g {t}><path d="M-24-13C-38-14-46-7-54-1-45 3-47 9-36 10-34 14-28 14-24 13z" fill="#ff7a1a"/></g></g><g {t}><path d="M-24-7C-32-8-38-2-43 1-37 4-30 7-24 7z" fill="#ffec6a"/></g>
<g class="small"><g {t}><path d="M-22-9L-34-22H-18L-6-12zM-22 9L-34 22H-18L-6 12z" fill="{tail}"/></g></g>
<g class="big"><g {t}><path d="M-26-13H6C22-13 32-6 38 0 32 6 22 13 6 13H-26z" fill="{tone}"/></g></g>
<g {t}><path d="M10-13C22-12 32-6 38 0 32 6 22 12 10 13Q14 0 10-13z" fill="#ffd02e" stroke="#1d1033" stroke-width="2.6"/><path d="M-14-13V13" stroke="#ffd02e" stroke-width="5"/><path d="M-20-6H4" stroke="#fff" stroke-width="4" stroke-linecap="round"/></g>'''


icon('battle_hud_modern/item_dual', '<g transform="translate(-6 -12) scale(1.13)">' + shot(52, 52, '#2f7cf4', '#1a3aa8') + shot(80, 80, '#f5352f', '#a01440') + '</g>')

icon('battle_hud_modern/item_cura', f'''<g class="small"><rect x="51" y="6" width="26" height="18" rx="5" fill="#c67a40"/></g>
<g class="flat"><path d="M50 22H78V44C100 50 112 66 112 84 112 108 92 120 64 120 36 120 16 108 16 84 16 66 28 50 50 44z" fill="#d6f2ff"/></g>
<path d="M22 78Q43 70 64 78 85 86 106 78C110 102 92 114 64 114 36 114 18 102 22 78z" fill="#f03c94"/><path d="M22 78Q43 70 64 78 85 86 106 78 105 84 104 86 85 94 64 86 43 78 23 86z" fill="#ff9ad0"/>
<path d="M30 98Q40 112 64 113 92 113 103 96 96 108 64 106 42 106 30 98z" fill="#8a1060" opacity=".6"/>
<g class="small"><rect x="44" y="20" width="40" height="10" rx="5" fill="#ffc21a"/></g>
<g class="small"><path d="M54 62H74V76H88V95H74V109H54V95H40V76H54z" fill="#ffffff"/></g>
<path d="M27 76Q30 60 44 54" fill="none" stroke="#fff" stroke-width="6.5" stroke-linecap="round"/><circle cx="94" cy="68" r="4" fill="#fff"/><circle cx="86" cy="58" r="2.6" fill="#fff"/>''')


def spiral(cx, cy, r, turns, start, w0, w1, squash=1, steps=40):
    """A tapering arm that winds inwards, as a filled shape."""
    a, b = [], []
    for i in range(steps + 1):
        t = i / steps
        ang, rad = math.radians(start + turns * 360 * t), r * (1 - t) ** .8
        w = (w0 + (w1 - w0) * t) * math.sin(math.pi * min(1, t * 3 + .06) / 2) * (1 - t * .5)
        for out, k in ((a, 1), (b, -1)):
            out.append((cx + (rad + k * w / 2) * math.cos(ang), cy + (rad + k * w / 2) * math.sin(ang) * squash))
    return pts(a + b[::-1])


arms = ''.join(f'<path d="{spiral(64, 62, 43, .9, a, 15, 6)}" fill="{c}"/>' for a, c in ((0, '#7ff4ff'), (90, '#b07cff'), (180, '#7ff4ff'), (270, '#b07cff')))
icon('battle_hud_modern/item_teleport', f'''<g class="flat"><circle cx="64" cy="62" r="55" fill="url(#gold)"/></g><circle cx="64" cy="62" r="52.5" fill="none" stroke="#fff" stroke-opacity=".6" stroke-width="2"/>
<circle cx="64" cy="62" r="45.5" fill="#1d1033"/><circle cx="64" cy="62" r="43.5" fill="#2c0c7c"/>{arms}
<circle cx="64" cy="62" r="15" fill="#ffffff"/><circle cx="64" cy="62" r="19" fill="none" stroke="#c8fbff" stroke-width="4" opacity=".7"/>
{"".join(f'<g class="small"><circle cx="{64+50*math.cos(a):.1f}" cy="{62+50*math.sin(a):.1f}" r="7.5" fill="#2fe6e0"/></g>' for a in (math.radians(d) for d in (-135, -45, 45, 135)))}{glint(44, 38, 9)}{glint(88, 84, 7)}''', gradients('gold'))

def gust(d, w, shade='#6cc4f8'):
    """Light over shade: no violet on white air."""
    line = lambda c, k, t='': f'<path {t} d="{d}" fill="none" stroke="{c}" stroke-width="{k}" stroke-linecap="round"/>'
    return f'<g class="flat">{line(shade, w)}</g>' + line('#ffffff', w * .55, 'transform="translate(-.8 -1.8)"')


icon('battle_hud_modern/item_wind', gust('M14 82C40 90 70 88 92 84 112 80 116 104 98 108 88 110 84 102 90 98', 13) + gust('M13 60C44 66 76 60 94 48 112 34 104 12 86 16 74 20 76 36 88 34', 16)
     + gust('M20 36C36 42 52 38 58 28 62 16 48 10 42 18M32 104C44 110 58 110 66 105', 12))

icon('battle_hud_modern/item_energy', f'''<g class="small"><path d="M46 8H82V24H46z" fill="#a2a9d6"/></g>
<g class="big"><rect x="24" y="18" width="80" height="102" rx="16" fill="#3d3a8c"/></g><rect x="33" y="30" width="62" height="81" rx="9" fill="#160c44"/>
<rect x="37" y="48" width="54" height="59" rx="6" fill="#7cd826"/><path d="M37 54Q50 46 64 52 78 58 91 50V62Q78 68 64 62 50 56 37 64z" fill="#d8ff8a"/>
<g class="flat"><path d="M74 26L38 72H58L50 108 92 58H70z" fill="#ffe02e"/></g><path d="M70 36L49 64" stroke="#fff" stroke-width="4.5" stroke-linecap="round"/>
{shine('M31 98V38', 4, .7)}''')

cord = 'M41 42C74 26 100 46 72 62 42 78 56 104 87 86'
hook = lambda t: f'<g class="flat"><path transform="{t}" d="M44 43C24 49 9 37 12 20 16 5 35 3 42 13" fill="none" stroke="url(#steel-hook)" stroke-width="9.5" stroke-linecap="round"/></g>'
icon('battle_hud_modern/item_bungee', f'''{hook('')}{hook('rotate(180 64 64)')}
<g class="small"><path d="{cord}" fill="none" stroke="#ff7a1a" stroke-width="23"/></g><path d="{cord}" fill="none" stroke="#ffe27a" stroke-width="20" stroke-dasharray="7 11" opacity=".95"/>
<path d="{cord}" fill="none" stroke="#fff" stroke-width="4" transform="translate(-2 -5)" opacity=".55"/>
<g class="small"><path d="M34 32L50 27 56 46 41 54z" fill="#2f7cf4"/></g><g class="small"><path d="M94 96L78 101 72 82 87 74z" fill="#2f7cf4"/></g>''',
     '<linearGradient id="steel-hook" gradientUnits="userSpaceOnUse" x1="12" y1="8" x2="48" y2="50">' + Y((0, '#ffffff'), (.4, '#c8d4f4'), (.6, '#7480b4'), (1, '#dde8fb')) + '</linearGradient>')

# ---- fire

spokes = ''.join(f'<path d="M44 88L{44+19*math.cos(math.radians(a)):.1f} {88+19*math.sin(math.radians(a)):.1f}" stroke="#ffd9a0" stroke-width="5.4"/>' for a in range(10, 370, 60))
icon('battle_hud_modern/btn_fire_cannon', f'''<g transform="translate(0 5) scale(.95)"><g class="flat"><path d="{pts(star_points(98, 30, 27, 14, 9, 8))}" fill="#ff7a1a" stroke="#ff7a1a" stroke-width="3" stroke-linejoin="round"/></g><path d="{pts(star_points(98, 30, 18, 10, 9, 8))}" fill="#fff27a"/>
<g class="small"><path d="M18 84L74 66 96 106H30z" fill="#d98c48"/></g><path d="M70 78L84 101" stroke="#8a4526" stroke-width="4" stroke-linecap="round"/>
<g class="flat"><g transform="translate(55 62) rotate(-36) scale(1.06)">{barrel('titanium', 'gold', 1.2)}</g></g>
<g class="small"><circle cx="44" cy="90" r="26" fill="#ffb41e"/></g><circle cx="44" cy="90" r="18" fill="#3a1240"/><g transform="translate(0 2)">{spokes}</g><g class="small"><circle cx="44" cy="90" r="8" fill="#ffc21a"/></g></g>''', gradients('titanium gold'))
