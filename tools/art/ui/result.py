#!/usr/bin/env python3
"""Writes the pictures of the result screen."""
from parts import *
from ranks import shield


def shine(d, w=4.4, colour='#fff'):
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round"/>'


def ribbon(a, b, y=6, to=50):
    """Two crossing bands that a medal hangs from."""
    return f'<g class="small"><path d="M30 {y}H52L76 {to}H54z" fill="{b}"/></g><g class="small"><path d="M98 {y}H76L52 {to}H74z" fill="{a}"/></g><path d="M87 {y+2}L63 {to-2}" stroke="#fff" stroke-width="5"/>'


# a medal that is a star: not to be taken for a coin
fitted('tmx_clean/slot_medal_star', ribbon('#2f7cf4', '#14409c', to=44) + '<g class="flat"><circle cx="64" cy="44" r="8" fill="url(#gold)"/></g>'
       + f'<g class="flat"><path d="{pts([(x, y + 4) for x, y in star_points(64, 82, 47, 24)])}" fill="#7c300e" stroke="#7c300e" stroke-width="7" stroke-linejoin="round"/><path d="{pts(star_points(64, 80, 47, 24))}" fill="url(#gold)" stroke="#ffc21a" stroke-width="7" stroke-linejoin="round"/></g>'
       + star(64, 80, 36, '#fffbd0', '#f59a12') + glint(46, 68, 10), gradients('gold'))

# a golden shield under a crown
fitted('tmx_clean/slot_medal_gold_crest', f'<g transform="translate(0 14)">{shield("gold", "crimson")}<g class="flat"><path d="M64 34L92 60V78L64 52 36 78V60z" fill="url(#gold-y)"/></g>{star(64, 84, 14)}{shine("M30 36Q31 58 38 74", 4.6)}</g>' + crown(64, 30, 66, jewel='#2f7cf4'), gradients('gold', 'crimson'))

# nobody won: half blue, half red
fitted('tmx_clean/slot_rank_winged_crest', wings(76, 86, 5, 22, -58, 44, 74, 19) + f'''<g transform="translate(64 64) scale(.8) translate(-64 -58)">{shield("gold", "blue")}
<path transform="translate(64 60) scale(.775) translate(-64 -60)" d="M64 9C77 17 93 20 108 18C112 58 100 94 64 113z" fill="#e8283c"/><path d="M64 22V100" stroke="#1d1033" stroke-width="9"/><path d="M64 22V100" stroke="#ffd83a" stroke-width="4.5"/></g>''' + star(64, 62, 25, '#ffffff', '#ffc81e'), gradients('gold', 'blue') + plume('white'))

# a cannon that fires a star, in a wreath
fitted('missions/emblem_cannon_win', laurel(47, 10, 104, 6, 30, cy=70) + f'''<g class="small"><path d="M34 78L80 68 92 100H38z" fill="#d8342e"/></g>
<g class="flat"><g transform="translate(66 58) rotate(-40) scale(1.24 1.3)">{barrel('titanium', 'gold')}</g></g>
<g class="flat"><circle cx="58" cy="92" r="23" fill="#ffc21a"/></g><circle cx="58" cy="92" r="16" fill="#3a1830"/>{"".join(f'<path d="M58 92L{58+17*math.cos(math.radians(a)):.1f} {92+17*math.sin(math.radians(a)):.1f}" stroke="#ffc21a" stroke-width="5.5"/>' for a in range(15, 375, 60))}
<circle cx="58" cy="92" r="7" fill="#f5352f" stroke="#1d1033" stroke-width="2.4"/>''' + star(112, 16, 25, '#fffbd0', '#ffb21e'), gradients('gold titanium'))


# a round shield that has seen better days, two swords behind it
def sword(s):
    t = f'<g transform="translate(64 64) scale({s} 1) rotate(-45)">'
    return (f'<g class="flat">{t}<path d="M-20-9H66L80 0 66 9H-20z" fill="#f4f8ff"/><path d="M-20 0H80L66 9H-20z" fill="#8d9cd0"/></g></g>'
            f'<g class="small">{t}<path d="M-76-6H-52V6H-76z" fill="#e8283c"/></g></g><g class="small">{t}<path d="M-56-17H-47V17H-56z" fill="#ffc21a"/></g></g><g class="small">{t}<circle cx="-79" r="8" fill="#ffc21a"/></g></g>')


def quarter(a, colour, r=36):
    (x, y), (u, v) = ((64 + r * math.cos(math.radians(b)), 64 + r * math.sin(math.radians(b))) for b in (a, a + 90))
    return f'<path d="M64 64L{x:.1f} {y:.1f}A{r} {r} 0 0 1 {u:.1f} {v:.1f}z" fill="{colour}"/>'


def plaster(turn):
    return f'<rect transform="translate(46 82) rotate({turn})" x="-16" y="-5.5" width="32" height="11" rx="5.5" fill="#ffbe8c" stroke="#1d1033" stroke-width="3"/>'


fitted('missions/emblem_shield_arena', sword(-1) + sword(1) + f"""<g class="flat"><circle cx="64" cy="69" r="46" fill="#33346a"/><circle cx="64" cy="64" r="46" fill="url(#silver)"/></g><circle cx="64" cy="64" r="37.5" fill="#1d1033"/>
{quarter(0, '#e8283c')}{quarter(90, '#fff6e0')}{quarter(180, '#f5453f')}{quarter(270, '#ffe9c0')}<path d="M28 64A36 36 0 0 1 100 64 36 29 0 0 0 28 64z" fill="#1d1033" opacity=".35"/>
<path d="M100 34L86 44 92 53 78 58" fill="none" stroke="#1d1033" stroke-width="5" stroke-linejoin="round" stroke-linecap="round"/>
<g class="flat"><circle cx="66" cy="62" r="11.5" fill="url(#gold)"/></g>{shine('M60 60Q62 55 66 55', 3.2)}{shine('M24 54Q28 38 40 30', 4.6)}{plaster(45)}{plaster(-45)}<path d="M42 82L46 78 50 82 46 86z" fill="#fff0e0" stroke="#fff0e0" stroke-width="3"/>""", gradients('gold silver'))
