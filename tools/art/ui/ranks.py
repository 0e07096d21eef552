#!/usr/bin/env python3
"""Writes the 24 rank medallions, rank_01.svg to rank_24.svg.

The family climbs by silhouette: patch, gears, round plates, shields, cut stones on rays, winged stones with stars,
and three helms and crowns. Pairs (wooden gear, two wooden gears) differ in silhouette, never only in colour."""
from parts import *


def rank(n, body, defs=''):
    side = 212 + 1.5 * n  # later ranks are a little larger
    fitted(f'ranks/rank_{n:02d}', body, defs, region=(128 - side / 2, 128 - side / 2, side, side))


# ---- 1: a hatchling on a sewn patch

def cadet():
    return '''<g class="big"><circle cx="64" cy="62" r="46" fill="#f0843c"/></g>
<circle cx="64" cy="62" r="39" fill="#b84a2a"/><circle cx="64" cy="62" r="40.5" fill="none" stroke="#ffe2b0" stroke-width="3.4" stroke-dasharray="7 5.72" stroke-linecap="round"/>
<path d="M64 33Q58 25 62 19M65 33Q68 25 74 23" fill="none" stroke="#1d1033" stroke-width="7.5" stroke-linecap="round"/><path d="M64 33Q58 25 62 19M65 33Q68 25 74 23" fill="none" stroke="#ffc21a" stroke-width="3.8" stroke-linecap="round"/>
<g class="big"><circle cx="64" cy="56" r="27" fill="#ffd42a"/></g>
<g class="big"><path d="M32 66L41 58 49 69 57 60 65 70 73 60 80 69 87 58 96 66C98 88 84 102 64 102 44 102 30 88 32 66z" fill="#fff6e2"/></g>
<path d="M41 84l8 5-3 7M85 78l-6 6" fill="none" stroke="#c8967a" stroke-width="2.8" stroke-linecap="round"/>
<ellipse cx="52" cy="49" rx="5.4" ry="6.4" fill="#1d1033"/><ellipse cx="76" cy="49" rx="5.4" ry="6.4" fill="#1d1033"/><circle cx="50.4" cy="46.4" r="2.4" fill="#fff"/><circle cx="74.4" cy="46.4" r="2.4" fill="#fff"/>
<path d="M56 54Q64 48 72 54L64 63z" fill="#ff8a22" stroke="#1d1033" stroke-width="2.6" stroke-linejoin="round"/><path d="M43 57h4M81 57h4" stroke="#ff7a3a" stroke-width="4" stroke-linecap="round"/>'''


# ---- 2 to 5: gears, sawn from a log or hewn from rock

WOOD, WOOD2 = ('#e0934c', '#f2b674', '#8a4526'), ('#b0643a', '#cc8450', '#6a3024')
STONE, STONE2 = ('#d2d6dc', '#a9adbc', '#70738e'), ('#a8acb8', '#848899', '#54566f')
GRAIN = ('<filter id="grain" color-interpolation-filters="sRGB"><feTurbulence type="fractalNoise" baseFrequency=".11" numOctaves="3" seed="7"/>'
         '<feColorMatrix values="1.5 0 0 0 -.2 1.5 0 0 0 -.2 1.5 0 0 0 -.2 0 0 0 0 1"/><feComposite in2="SourceAlpha" operator="in"/>'
         '<feBlend in2="SourceGraphic" mode="soft-light"/></filter>')


def wood_gear(cx, cy, r, n, turn, tone):
    a, b, c = tone
    rings = ''.join(f'<circle cx="{cx+r*.03:.1f}" cy="{cy-r*.02:.1f}" r="{r*k:.1f}" fill="none" stroke="{c}" stroke-width="2.4" opacity=".7"/>' for k in (.46, .6))
    return f'''<g class="big"><path d="{gear(cx, cy+4, r, n, turn)}" fill="{c}" stroke="{c}" stroke-width="4" stroke-linejoin="round"/><path d="{gear(cx, cy, r, n, turn)}" fill="{a}" stroke="{a}" stroke-width="4" stroke-linejoin="round"/></g>
<circle cx="{cx}" cy="{cy}" r="{r*.7:.1f}" fill="{b}"/>{rings}<path d="M{cx-r*.68:.1f} {cy-r*.1:.1f}l{r*.2:.1f} {r*.06:.1f}M{cx+r*.3:.1f} {cy+r*.62:.1f}l-{r*.1:.1f}-{r*.2:.1f}" stroke="#5a2a26" stroke-width="2.6" stroke-linecap="round"/>
<g class="small"><circle cx="{cx}" cy="{cy}" r="{r*.3:.1f}" fill="#a2a9d6"/></g><circle cx="{cx}" cy="{cy}" r="{r*.12:.1f}" fill="#1d1033"/>'''


def stone_gear(cx, cy, r, n, turn, tone):
    a, b, c = tone
    moss = f'M{cx-r*.72:.1f} {cy+r*.42:.1f}q{r*.2:.1f}-{r*.12:.1f} {r*.28:.1f} {r*.08:.1f} {r*.22:.1f}-{r*.04:.1f} {r*.24:.1f} {r*.16:.1f} {r*.18:.1f} {r*.1:.1f} {r*.06:.1f} {r*.26:.1f}-{r*.3:.1f} {r*.1:.1f}-{r*.5:.1f}-{r*.08:.1f}-{r*.16:.1f}-{r*.2:.1f}-{r*.08:.1f}-{r*.42:.1f}z'
    return f'''<g class="flat"><path d="{gear(cx, cy+6, r, n, turn)}" fill="#47406e" stroke="#47406e" stroke-width="5" stroke-linejoin="round"/><g filter="url(#grain)"><path d="{gear(cx, cy, r, n, turn)}" fill="{c}" stroke="{c}" stroke-width="5" stroke-linejoin="round"/>
<path d="{gear(cx-1.2, cy-1.8, r*.97, n, turn)}" fill="{a}" stroke="{a}" stroke-width="3" stroke-linejoin="round"/><circle cx="{cx}" cy="{cy}" r="{r*.64:.1f}" fill="{c}"/><circle cx="{cx+.8}" cy="{cy+2.4}" r="{r*.61:.1f}" fill="{b}"/></g></g>
<path d="M{cx+r*.5:.1f} {cy-r*.82:.1f}l-{r*.16:.1f} {r*.26:.1f} {r*.14:.1f} {r*.12:.1f}-{r*.1:.1f} {r*.16:.1f}M{cx-r*.9:.1f}{cy+r*.02:+.1f}l{r*.26:.1f} {r*.08:.1f} {r*.04:.1f} {r*.2:.1f}" fill="none" stroke="#47406e" stroke-width="3.2" stroke-linejoin="round" stroke-linecap="round"/>
<g class="small"><path d="{moss}" fill="#84d42c"/></g>
<g class="flat"><circle cx="{cx}" cy="{cy}" r="{r*.25:.1f}" fill="#2a2048"/></g>'''


# ---- 6 to 11: cannons on round plates

def cannon(metal, band):
    spokes = ''.join(f'<path d="M52 83L{52+15*math.cos(math.radians(a)):.1f} {83+15*math.sin(math.radians(a)):.1f}" stroke="#c67a40" stroke-width="4.4"/>' for a in range(15, 375, 60))
    return f'''<g class="small"><path d="M30 72L78 64 86 91H34z" fill="#a85a30"/></g>
<g class="flat"><g transform="translate(62 55) rotate(-24) scale(1.06)">{barrel(metal, band)}</g></g>
<g class="flat"><circle cx="52" cy="83" r="19" fill="#e09a54"/></g><circle cx="52" cy="83" r="13.5" fill="#3a1830"/>{spokes}<circle cx="52" cy="83" r="17.8" fill="none" stroke="#ffd9a0" stroke-width="1.6" opacity=".8"/>
<circle cx="52" cy="83" r="6" fill="url(#{band})" stroke="#1d1033" stroke-width="2"/>'''


def cannons(metal, band):
    turned = lambda t: f'<g class="flat"><g transform="translate(64 59) {t} rotate(-46) scale(1.14)">{barrel(metal, band, .8)}</g></g>'
    return turned('scale(-1 1)') + turned('') + '''<g class="small"><circle cx="64" cy="92" r="9.5" fill="#4a4690"/></g><path d="M59 90q1-4 4-4.5" fill="none" stroke="#fff" stroke-width="2.4" stroke-linecap="round"/>'''


# ---- 12 to 14: shields of the gunners

EDGE = 'M64 9C77 17 93 20 108 18C112 58 100 94 64 113C28 94 16 58 20 18C35 20 51 17 64 9z'


def shield(metal, field):
    g = lambda s, fill, extra='': f'<path transform="translate(64 60) scale({s}) translate(-64 -60)" d="{EDGE}" fill="{fill}" {extra}/>'
    return f'''<g class="flat"><path d="{EDGE}" transform="translate(0 5)" fill="{METAL[metal].split()[5]}"/><path d="{EDGE}" fill="url(#{metal})"/></g>
{g(.95, 'none', 'stroke="#fff" stroke-opacity=".55" stroke-width="1.7"')}{g(.87, f'url(#{metal}-in)')}{g(.81, '#1d1033')}{g(.775, f'url(#{field})')}
<path transform="translate(64 60) scale(.775) translate(-64 -60)" d="M64 9C77 17 93 20 108 18L108.500 28C93 30 78 27 64 19 50 27 35 30 19.5 28L20 18C35 20 51 17 64 9z" fill="#1d1033" opacity=".45"/>'''


def sights():
    """A gunner's crosshairs, with a star in them."""
    ticks = 'M64 21V36M64 78V93M28 57H43M85 57H100'
    line = lambda colour, width, down=0: (f'<g transform="translate(0 {down})" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round">'
                                          f'<circle cx="64" cy="57" r="25"/><path d="{ticks}"/></g>')
    return (line('#1d1033', 15, 2) + line('#7c300e', 9, 2) + line('#ffc21a', 9) + line('#fff3a0', 3, -1.6)
            + star(64, 58, 18, '#ffffff', '#ff8a3c'))


def grenade():
    return '''<g class="flat"><path d="M64 58C42 57 40 40 49 29 50 37 54 38 55 33 56 25 62 20 66 11 70 22 75 25 76 34 78 36 80 34 81 28 90 40 88 57 64 58z" fill="#ff6a1a"/></g>
<path d="M64 55C51 53 50 43 55 38 59 42 63 36 66 26 68 36 73 38 74 42 77 49 72 54 64 55z" fill="#ffe45a"/>
<g class="big"><circle cx="64" cy="73" r="25" fill="#4f4a9c"/></g><g class="flat"><rect x="53" y="45" width="22" height="9" rx="3" fill="url(#gold-y)"/></g>
<path d="M46 74Q46 60 57 56" fill="none" stroke="#fff" stroke-width="4.6" stroke-linecap="round"/>''' + star(65, 76, 14)


def lily():
    return '''<g class="flat"><path d="M64 36C74 47 75 57 70 68 78 53 95 52 96 66 96 76 86 80 79 74 84 74 87 71 85 67 81 63 73 70 72 78H56C55 70 47 63 43 67 41 71 44 74 49 74 42 80 32 76 32 66 33 52 50 53 58 68 53 57 54 47 64 36z" fill="url(#gold)"/><path d="M57 82H71C71 89 74 92 78 94 71 97 67 95 64 102 61 95 57 97 50 94 54 92 57 89 57 82z" fill="url(#gold)"/></g>
<g class="flat"><rect x="49" y="76" width="30" height="8" rx="3.5" fill="#fff0a0"/></g><path d="M62 45Q58 55 63 68" fill="none" stroke="#fffbe0" stroke-width="3" stroke-linecap="round"/>''' + crown(64, 36, 42, jewel='#2f7cf4')


# ---- 15 to 18: cut stones on rays

def mount(n, r, r2, metal='gold', cy=62, turn=-90):
    p = star_points(64, cy, r, r2, n, turn)
    d = METAL[metal].split()
    rays = ''.join(f'<path d="{pts([(64, cy), p[i], p[i-1]])}" fill="{d[0]}" opacity=".75"/>' for i in range(0, 2 * n, 2))
    return f'''<g class="flat"><path d="{pts([(x, y + 4) for x, y in p])}" fill="{d[5]}" stroke="{d[5]}" stroke-width="3" stroke-linejoin="round"/><path d="{pts(p)}" fill="url(#{metal})" stroke="{d[1]}" stroke-width="3" stroke-linejoin="round"/></g>{rays}'''


def regular(n, r, turn, cy, sx=1, sy=1):
    return [(64 + sx * r * math.cos(math.radians(turn + i * 360 / n)), cy + sy * r * math.sin(math.radians(turn + i * 360 / n))) for i in range(n)]


def outline(kind, k, cy):
    if kind == 'amethyst':  # upright hexagon
        return regular(6, 32 * k, -90, cy, .96, 1.08)
    if kind == 'sapphire':  # square with cut corners
        return regular(8, 32 * k, -67.5, cy)
    return [(64 + x * k, cy + y * k) for x, y in ((-6, -36), (6, -36), (32, -6), (32, 5), (6, 36), (-6, 36), (-32, 5), (-32, -6))]  # lozenge


def set_gem(kind, k=1, cy=62, metal='gold'):
    o = outline(kind, k, cy)
    rim = shrink(o, 1 + .2 / k ** .5)
    dark = METAL[metal].split()[5]
    return f'''<g class="flat"><path d="{pts([(a, b + 3) for a, b in rim])}" fill="{dark}" stroke="{dark}" stroke-width="3" stroke-linejoin="round"/><path d="{pts(rim)}" fill="url(#{metal})" stroke="url(#{metal})" stroke-width="3" stroke-linejoin="round"/></g>
{gem(o, shrink(o, .56, dy=-1), kind)}{glint(round(64 - 13 * k, 1), round(cy - 16 * k, 1), 9 * k)}'''


# ---- 19 to 21: the same stones with wings and stars

def commodore(kind, n, stars):
    top = {1: [(64, 20, 13)], 2: [(50, 22, 12), (78, 22, 12)], 3: [(41, 27, 10.5), (87, 27, 10.5), (64, 19, 13.5)]}[stars]
    low, high, long = {2: (4, -22, 48), 3: (16, -34, 51), 4: (26, -48, 54)}[n]
    return wings(74, 76, n, low, high, 38, long, 17, kind) + set_gem(kind, .76, 73) + ''.join(star(*t) for t in top)


# ---- 22 to 24

def helm(steel, eye, glow):
    return f'''<g class="big"><path d="M64 24C86 24 97 39 97 58 97 76 92 90 83 101L71 114 64 102 57 114 45 101C36 90 31 76 31 58 31 39 42 24 64 24z" fill="{steel}"/></g>
<path d="M36 53C46 53 57 58 64 65 71 58 82 53 92 53 93 67 86 76 72 77L69 103 64 98 59 103 56 77C42 76 35 67 36 53z" fill="{eye}" stroke="url(#gold-y)" stroke-width="3.6" stroke-linejoin="round"/>
<path d="M42 59L57 66.5 55.5 71C48 71 43 66.5 42 59zM86 59L71 66.5 72.5 71C80 71 85 66.5 86 59z" fill="{glow}"/><path d="M46 63L55 67.5M82 63L73 67.5" stroke="#fff" stroke-width="2.2" stroke-linecap="round"/>
<g class="small"><path d="M64 14L74 40 69 76 64 86 59 76 54 40z" fill="#ffd02e"/></g><path d="M62 30L59 42 62 64" fill="none" stroke="#fffbe0" stroke-width="3" stroke-linecap="round"/>
<path d="M40 46Q44 36 51 33" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round"/><path d="M44 86l6 8M84 86l-6 8" stroke="#1d1033" stroke-opacity=".45" stroke-width="3" stroke-linecap="round"/>'''


def guardian():
    return wings(72, 84, 5, 24, -56, 40, 66, 19, 'sky') + f'<g class="flat"><circle cx="64" cy="62" r="35" fill="none" stroke="url(#gold)" stroke-width="9"/></g>' + small_helm('#2b86ff', '#0c1c5c', '#5ff6ff', k=.86, dy=2)


def small_helm(*colours, k=.82, dy=4):
    return f'<g transform="translate({64*(1-k):.2f} {64*(1-k)+dy:.2f}) scale({k})">{helm(*colours)}</g>'


def flames(r, r2, n, turn=0, cx=64, cy=62, lean=9):
    """Rays that all bend the same way round."""
    at = lambda rad, a: f'{cx + rad*math.cos(math.radians(a)):.1f} {cy + rad*math.sin(math.radians(a)):.1f}'
    s, d = 360 / n, 'M' + at(r2, turn)
    for i in range(n):
        a = turn + i * s
        d += f'Q{at(r*.86, a + s*.2)} {at(r, a + s*.5 + lean)}Q{at(r*.82, a + s*.62)} {at(r2, a + s)}'
    return d + 'z'


def titan():
    return f'''<g class="small"><path d="{flames(59, 36, 8, 0)}" fill="#ee2030"/></g><g class="small"><path d="{flames(56, 34, 8, 22)}" fill="#ffac1a"/></g>
<g class="flat"><circle cx="64" cy="62" r="36" fill="url(#sun)"/></g>
<g class="small"><path d="M44 50C32 48 22 38 22 20 31 30 44 30 54 36z" fill="#ffe9a0"/></g><g class="small"><path d="M84 50C96 48 106 38 106 20 97 30 84 30 74 36z" fill="#ffd060"/></g>''' + small_helm('#ee2c38', '#4a0626', '#ffe83a', k=.76, dy=2)


def marshal():
    return wings(72, 88, 6, 32, -58, 38, 68, 18, 'astral') + f'''
{mount(8, 41, 30, cy=77)}<g class="flat"><circle cx="64" cy="77" r="31" fill="url(#gold)"/></g><circle cx="64" cy="77" r="27" fill="#1d1033"/><circle cx="64" cy="77" r="25.5" fill="url(#night)"/>
<g fill="#fff"><circle cx="46" cy="70" r="2"/><circle cx="82" cy="86" r="2"/><circle cx="80" cy="66" r="1.6"/><circle cx="50" cy="91" r="1.6"/></g>
{star(64, 78, 22, '#ffffff', '#ffc81e')}{crown(64, 49, 60, jewel='#f03c94')}'''


if __name__ == '__main__':
    rank(1, cadet())
    rank(2, wood_gear(64, 61, 46, 8, 22.5, WOOD))
    rank(3, wood_gear(83, 42, 31, 7, 8, WOOD2) + wood_gear(46, 75, 37, 8, 10, WOOD))
    rank(4, stone_gear(64, 60, 46, 8, 22.5, STONE), GRAIN)
    rank(5, stone_gear(83, 42, 31, 7, 8, STONE2) + stone_gear(46, 73, 37, 8, 10, STONE), GRAIN)
    for n, metal, band, field in ((6, 'iron', 'copper', 'amber'), (8, 'silver', 'titanium', 'blue'), (10, 'gold', 'gold', 'crimson')):
        d = gradients(' '.join(sorted({metal, band, 'gold'})), field)
        deco = {6: rivets(45, 8, '#b9c2e2', turn=22.5), 8: '', 10: laurel(45, 14, 84, 5)}[n]
        rank(n, plate(metal, field) + deco + cannon(metal, band), d)
        rank(n + 1, plate(metal, field) + deco + cannons(metal, band), d)
    rank(12, shield('titanium', 'blue') + sights(), gradients('titanium gold', 'blue'))
    rank(13, shield('platinum', 'teal') + grenade(), gradients('platinum gold', 'teal'))
    rank(14, shield('gold', 'crimson') + lily(), gradients('gold', 'crimson'))
    rank(15, mount(6, 52, 40) + set_gem('amethyst', .92), gradients('gold'))
    rank(16, mount(8, 54, 39) + set_gem('sapphire', .92), gradients('gold'))
    rank(17, mount(4, 46, 30, turn=-45) + mount(4, 56, 34) + set_gem('ruby', .86), gradients('gold'))
    rank(18, mount(12, 55, 43) + '<g class="flat"><circle cx="64" cy="62" r="41" fill="url(#gold-in)"/></g><circle cx="64" cy="62" r="36" fill="url(#night)"/>'
         + brilliant(64, 61, .92) + glint(44, 42, 12) + glint(88, 76, 7), gradients('gold', 'night'))
    for n, kind in ((19, 'amethyst'), (20, 'sapphire'), (21, 'ruby')):
        rank(n, commodore(kind, n - 17, n - 18), gradients('gold') + plume(kind))
    rank(22, guardian(), gradients('gold') + plume('sky'))
    rank(23, titan(), gradients('gold', 'sun'))
    rank(24, marshal(), gradients('gold', 'night') + plume('astral'))
