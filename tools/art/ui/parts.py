"""Shapes that several interface pictures share: metals, plates, stones, feathers, stars, coins. They return SVG text."""
import math, os, re, subprocess, tempfile
from PIL import Image

HERE = os.path.dirname(os.path.abspath(__file__))
PICTURES = os.path.normpath(HERE + '/../../../src/assets/ui')

METAL = {  # light, middle, dark, glint, dark, darkest: swept from upper left to lower right
    'gold':     '#fffbd0 #ffd83a #f09010 #ffec8a #cf6a0c #7c300e',
    'silver':   '#ffffff #dde8fb #8d9aca #f6faff #7480b4 #3a3f78',
    'iron':     '#b9c2e2 #7a82b0 #45487c #98a2cc #393a6a #1d1a3e',
    'titanium': '#f0f7ff #9cc4ff #4470c4 #d3e6ff #3658a6 #182c6c',
    'platinum': '#ffffff #ccfbff #55bcd8 #f0ffff #3692b8 #144a7c',
    'copper':   '#ffe6c0 #f8a860 #b85826 #ffd0a0 #983e1e #54183a',
}
FIELD = {  # enamel: light in the middle above, dark at the foot
    'amber': '#ffd25a #e88a14 #8a3408', 'blue': '#62b4ff #2560dc #14206e', 'crimson': '#ff7a6a #d81f3c #6a0c3c',
    'night': '#7a5cf0 #3c2494 #170c44', 'teal': '#5ff0e8 #1598b4 #0c3c6e', 'sun': '#fff0a0 #ff9a1a #b82a10',
}
STOPS = (0, .2, .42, .56, .74, 1)


def gradients(metals='', fields=''):
    out = []
    for m in metals.split():
        s = ''.join(f'<stop offset="{o}" stop-color="{c}"/>' for o, c in zip(STOPS, METAL[m].split()))
        out.append(f'<linearGradient id="{m}" x2="1" y2="1">{s}</linearGradient>'
                   f'<linearGradient id="{m}-in" xlink:href="#{m}" x1="1" y1="1" x2="0" y2="0"/>'
                   f'<linearGradient id="{m}-y" xlink:href="#{m}" x2="0" y2="1"/>')
    for f in fields.split():
        a, b, c = FIELD[f].split()
        out.append(f'<radialGradient id="{f}" cx=".42" cy=".3" r=".8"><stop offset="0" stop-color="{a}"/>'
                   f'<stop offset=".5" stop-color="{b}"/><stop offset="1" stop-color="{c}"/></radialGradient>')
    return '\n  '.join(out)


def picture(name, body, defs='', w=128, h=128, scale=2):
    text = (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" '
            f'width="{w*scale:g}" height="{h*scale:g}" viewBox="0 0 {w} {h}">\n<defs>\n  <!-- kit -->\n  {defs}\n</defs>\n{body}\n</svg>\n')
    os.makedirs(os.path.dirname(f'{PICTURES}/{name}'), exist_ok=True)
    with open(f'{PICTURES}/{name}.svg', 'w') as f:
        f.write(text)


def fitted(name, body, defs='', light='', w=128, h=128, scale=2, region=(9, 9, 238, 238), behind=''):
    """A picture whose visible part fills the region (x, y, width, height in pixels of the PNG) as far as its shape
    allows, in the middle of it. The outline keeps its width: only what lies inside it is scaled. behind: a glow that may
    fill the whole frame; it has no outline."""
    k, dx, dy = 1, 0, 0
    for turn in range(4):
        t = f'transform="translate({dx:.2f} {dy:.2f}) scale({k:.4f})"'
        picture(name, (behind + '\n' if behind and turn == 3 else '') + f'<g filter="url(#edge)"><g {t}>\n{body}\n</g></g>' + (f'\n<g id="light" {t}>{light}</g>' if light else ''), defs, w, h, scale)
        if turn == 3:
            return
        with tempfile.TemporaryDirectory() as tmp:  # drawn with a wide margin, so that nothing is cut off
            text = open(f'{PICTURES}/{name}.svg').read()
            text = re.sub(r'width="[^"]*" height="[^"]*" viewBox="[^"]*"', f'width="{2*w*scale:g}" height="{2*h*scale:g}" viewBox="{-w/2} {-h/2} {2*w} {2*h}"', text, count=1)
            kit = open(HERE + '/../kit.svg.part').read().replace('x="0" y="0" width="100%" height="100%"', 'x="-50%" y="-50%" width="200%" height="200%"')
            open(tmp + '/p.svg', 'w').write(text.replace('<!-- kit -->', kit))
            subprocess.run(['rsvg-convert', tmp + '/p.svg', '-o', tmp + '/p.png'], check=True)
            box = Image.open(tmp + '/p.png').getchannel('A').point(lambda a: 255 * (a > 63)).getbbox()
        bx, by, right, foot = (v / scale for v in box)
        bw, bh = right - bx, foot - by
        bx, by = bx - w / 2, by - h / 2
        rx, ry, rw, rh = (v / scale for v in region)
        edge = 10.5  # both outlines together
        grow = min((rw - edge) / (bw - edge), (rh - edge) / (bh - edge))
        cx, cy = bx + bw / 2, by + bh / 2
        dx, dy, k = rx + rw / 2 - (cx - dx) * grow, ry + rh / 2 - (cy - dy) * grow, k * grow


def pts(points):
    return 'M' + 'L'.join(f'{x:.1f} {y:.1f}' for x, y in points) + 'z'


def star_points(cx, cy, r, r2, n=5, turn=-90):
    return [(cx + (r2 if i % 2 else r) * math.cos(math.radians(turn + i * 180 / n)),
             cy + (r2 if i % 2 else r) * math.sin(math.radians(turn + i * 180 / n))) for i in range(2 * n)]


def star(cx, cy, r, light='#fff3a0', dark='#f59a12', n=5, r2=None):
    """A cut star: every ray has a light and a dark half."""
    p = star_points(cx, cy, r, r2 or r * .46, n)
    out = f'<g class="flat"><path d="{pts(p)}" fill="{dark}" stroke="{dark}" stroke-width="1.6" stroke-linejoin="round"/>'
    for i in range(0, 2 * n, 2):
        a, b = p[i], p[i - 1]
        out += f'<path d="{pts([(cx, cy), a, b])}" fill="{light}"/>'
    return out + '</g>'


def gear(cx, cy, r, n=8, turn=0, depth=.22):
    p = []
    for i in range(n):
        for part, rad in ((-.3, 1 - depth), (-.2, 1), (.2, 1), (.3, 1 - depth)):
            a = math.radians(turn + (i + part) * 360 / n)
            p.append((cx + r * rad * math.cos(a), cy + r * rad * math.sin(a)))
    return pts(p)


def plate(metal, field, r=50, cx=64, cy=62, ring=10):
    """A thick round medal: side, bright rim, groove, enamel with a shadow along its upper edge."""
    i = r - ring
    return f'''<g class="flat"><circle cx="{cx}" cy="{cy+5}" r="{r}" fill="{METAL[metal].split()[5]}"/><circle cx="{cx}" cy="{cy}" r="{r}" fill="url(#{metal})"/></g>
<circle cx="{cx}" cy="{cy}" r="{r-2}" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="1.6"/>
<circle cx="{cx}" cy="{cy}" r="{i+3}" fill="url(#{metal}-in)"/><circle cx="{cx}" cy="{cy}" r="{i+.6}" fill="#1d1033"/>
<circle cx="{cx}" cy="{cy}" r="{i-1}" fill="url(#{field})"/>
<path d="M{cx-i+1} {cy}A{i-1} {i-1} 0 0 1 {cx+i-1} {cy}A{i-1} {i-4} 0 0 0 {cx-i+1} {cy}z" fill="#1d1033" opacity=".45"/>'''


def rivets(r, n, metal='#fff', cx=64, cy=62, turn=0):
    out = ''
    for i in range(n):
        a = math.radians(turn + i * 360 / n)
        x, y = cx + r * math.cos(a), cy + r * math.sin(a)
        out += f'<circle cx="{x:.1f}" cy="{y:.1f}" r="3.4" fill="#1d1033"/><circle cx="{x:.1f}" cy="{y:.1f}" r="2.4" fill="{metal}"/>'
    return out


def barrel(metal, band, slim=1):
    """A cannon barrel along the x axis, muzzle right, 88 long, for turning."""
    mid = METAL[band].split()[1]
    ring = lambda x, w, h: (f'<rect x="{x}" y="{-h*slim:.1f}" width="{w}" height="{2*h*slim:.1f}" rx="2.6" fill="url(#{band}-y)" stroke="#1d1033" stroke-width="2.4"/>')
    return f'''<circle cx="-42" r="5.5" fill="url(#{band}-y)" stroke="#1d1033" stroke-width="2.4"/>
<g transform="scale(1 {slim})"><path d="M-28-15C-37-15-40-8-40 0-40 8-37 15-28 15L32 10V-10z" fill="url(#{metal}-y)" stroke="#1d1033" stroke-width="2.4"/></g>
{ring(-25, 8, 16.5)}{ring(28, 11, 14.5)}<ellipse cx="39" rx="4.6" ry="{10.5*slim:.1f}" fill="#1d1033" stroke="{mid}" stroke-width="2.4"/>'''


PLUME = {  # tip, middle, root
    'white': '#ffffff #fff0cc #f2a23c', 'amethyst': '#ffffff #ecc8ff #8a3ce0', 'sapphire': '#ffffff #b4e4ff #1e74f4',
    'ruby': '#fffbe0 #ffc07a #e8283c', 'sky': '#ffffff #c8f2ff #2f9cf4', 'astral': '#ffffff #e2d0ff #7a34e0',
}


def plume(tone):
    a, b, c = PLUME[tone].split()
    return (f'<linearGradient id="plume-{tone}"><stop offset=".05" stop-color="{c}"/><stop offset=".42" stop-color="{b}"/>'
            f'<stop offset=".8" stop-color="{a}"/></linearGradient>')


def feather(l, w):
    """Lies along the x axis, the tip curled upwards; second path: its shaded lower edge."""
    end = f'{l:.1f} {-w*.62:.1f}C{l*1.03:.1f} {w*.2:.1f} {l*.7:.1f} {w*.66:.1f} 0 {w*.5:.1f}z'
    return (f'M0 {-w*.5:.1f}C{l*.3:.1f} {-w*.7:.1f} {l*.72:.1f} {-w*.72:.1f} {end}',
            f'M0 {w*.1:.1f}C{l*.5:.1f} {w*.2:.1f} {l*.8:.1f} 0 {end}')


def wing(x, y, n, low, high, short, long, w, tone, mirror=False):
    """n feathers from the lowest (angle low, length short) to the highest; angles from straight out, up is negative.
    A second, shorter row covers the roots."""
    s, out, dark = -1 if mirror else 1, '', PLUME[tone].split()[2]
    for row, k in ((n, 1), (n - 1, .52)):
        for i in range(row):
            t = i / max(1, n - 1) + (0 if k == 1 else .5 / max(1, n - 1))
            d, e = feather((short + (long - short) * t) * k, w * (1 if k == 1 else .9))
            out += (f'<g class="flat"><g transform="translate({x} {y}) scale({s} 1) rotate({low + (high - low) * t:.0f})">'
                    f'<path d="{d}" fill="url(#plume-{tone})"/><path d="{e}" fill="{dark}" opacity=".3"/></g></g>')
    return out


def wings(x, y, n, low, high, short, long, w, tone='white', cx=64):
    return wing(2 * cx - x, y, n, low, high, short, long, w, tone, True) + wing(x, y, n, low, high, short, long, w, tone)


def laurel(r, a0, a1, n, size=20, light='#b6f03a', dark='#2f8f2a', cx=64, cy=62):
    """Leaves on both sides, from the foot (a0 degrees off straight down) upwards; every leaf light above, dark below."""
    out = ''
    for s in (-1, 1):
        for i in range(n):
            a = a0 + (a1 - a0) * i / max(1, n - 1)
            t = math.radians(90 - s * a)
            x, y, l = cx + r * math.cos(t), cy + r * math.sin(t), size * (1 - .2 * i / n)
            d = f'M0 0C{l*.2:.1f} {-l*.46:.1f} {l*.66:.1f} {-l*.4:.1f} {l:.1f} 0C{l*.66:.1f} {l*.4:.1f} {l*.2:.1f} {l*.46:.1f} 0 0z'
            h = f'M0 0C{l*.2:.1f} {-l*.46:.1f} {l*.66:.1f} {-l*.4:.1f} {l:.1f} 0z'
            out += (f'<g class="flat"><g transform="translate({x:.1f} {y:.1f}) scale({s} 1) rotate({-a - 14:.0f})"><path d="{d}" fill="{dark}"/>'
                    f'<path d="{h}" fill="{light}"/></g></g>')
    return out


GEM = {  # seven tones from light to dark
    'amethyst': '#fbeaff #e2b0ff #c07aff #9a44f0 #7424cc #52129c #340a6c',
    'sapphire': '#e6f8ff #96d8ff #4aa8ff #1e74f4 #1450c8 #0e3494 #0a1f64',
    'ruby':     '#ffe8e0 #ffa8a0 #ff6468 #f42a48 #c4123c #8c0a3c #560632',
    'diamond':  '#ffffff #eaffff #b6f6ff #7ae4fa #48bce8 #2c8cc8 #1c5c9c',
    'emerald':  '#efffdc #b0ffa0 #5cf07a #20c85c #0f9850 #0a6a48 #06443a',
}


def gem(outer, inner, tone):
    """A cut stone: outer and inner outline with equally many points, light from the upper left."""
    c = GEM[tone].split()
    n = len(outer)
    out = f'<g class="flat"><path d="{pts(outer)}" fill="{c[4]}" stroke="{c[4]}" stroke-width="1.5" stroke-linejoin="round"/></g>'
    for i in range(n):
        a, b, d, e = outer[i], outer[(i + 1) % n], inner[(i + 1) % n], inner[i]
        nx, ny = b[1] - a[1], a[0] - b[0]
        light = -(nx * .55 + ny * .83) / (math.hypot(nx, ny) or 1)
        if (b[0] - a[0]) * (inner[i][1] - a[1]) - (b[1] - a[1]) * (inner[i][0] - a[0]) < 0:
            light = -light
        k = min(6, max(0, round(3.3 - 2.9 * light + (.55 if i % 2 else -.35))))
        out += f'<path d="{pts([a, b, d, e])}" fill="{c[k]}" stroke="{c[k]}" stroke-width=".5"/>'
    xs, ys = [p[0] for p in inner], [p[1] for p in inner]
    x0, x1, y0, y1 = min(xs), max(xs), min(ys), max(ys)
    out += f'<path d="{pts(inner)}" fill="{c[3]}"/>'
    m = len(inner)
    top = sorted(range(m), key=lambda i: inner[i][0] + inner[i][1])[0]
    out += f'<path d="{pts([inner[top-1], inner[top], inner[(top+1)%m], ((x0+x1)/2+(x1-x0)*.08, (y0+y1)/2+(y1-y0)*.02)])}" fill="{c[1]}"/>'
    bot = (top + m // 2) % m
    out += f'<path d="{pts([inner[bot-1], inner[bot], inner[(bot+1)%m], ((x0+x1)/2, (y0+y1)/2)])}" fill="{c[4]}" opacity=".8"/>'
    return out


def shrink(points, k, cx=None, cy=None, dy=0):
    cx = sum(p[0] for p in points) / len(points) if cx is None else cx
    cy = sum(p[1] for p in points) / len(points) if cy is None else cy
    return [(cx + (x - cx) * k, cy + (y - cy) * k + dy) for x, y in points]


def glint(x, y, r, opacity=1):
    k = r * .14
    return (f'<path d="M{x} {y-r}Q{x+k:.1f} {y-k:.1f} {x+r} {y}Q{x+k:.1f} {y+k:.1f} {x} {y+r}Q{x-k:.1f} {y+k:.1f} {x-r} {y}Q{x-k:.1f} {y-k:.1f} {x} {y-r}z" '
            f'fill="#fff" opacity="{opacity}"/>')


def crown(cx, y, w, metal='gold', jewel='#f5352f'):
    """Five points; y is the lower edge of the band."""
    k = w / 60
    P = lambda dx, dy: f'{cx+dx*k:.1f} {y+dy*k:.1f}'
    balls = ''.join(f'<circle cx="{cx+dx*k:.1f}" cy="{y+dy*k:.1f}" r="{r*k:.1f}" fill="#ffe04a"/>' for dx, dy, r in ((-30, -29, 4.8), (-15, -34, 4.8), (0, -41, 6), (15, -34, 4.8), (30, -29, 4.8)))
    return f'''<g class="small">{balls}<path d="M{P(-25,0)}L{P(-30,-27)}L{P(-19,-15)}L{P(-15,-32)}L{P(-7,-16)}L{P(0,-39)}L{P(7,-16)}L{P(15,-32)}L{P(19,-15)}L{P(30,-27)}L{P(25,0)}Q{P(0,7)} {P(-25,0)}z" fill="url(#{metal}-y)"/></g>
<path d="M{P(-24.5,-3)}Q{P(0,4)} {P(24.5,-3)}L{P(25.5,-9)}Q{P(0,-2)} {P(-25.5,-9)}z" fill="{METAL[metal].split()[4]}"/>
<ellipse cx="{cx}" cy="{y-3*k:.1f}" rx="{5.4*k:.1f}" ry="{4.6*k:.1f}" fill="{jewel}" stroke="#1d1033" stroke-width="1.6"/><circle cx="{cx-1.6*k:.1f}" cy="{y-4.6*k:.1f}" r="{1.5*k:.1f}" fill="#fff"/>'''


def brilliant(cx, cy, k, tone='diamond', turn=0):
    """A cut stone from the side, 76 x 62 at k = 1."""
    c = GEM[tone].split()
    f = lambda col, *pp: f'<path d="{pts(pp)}" fill="{c[col]}" stroke="{c[col]}" stroke-width=".6"/>'
    facets = (f(1, (-22,-26), (-38,-8), (-18,-8)) + f(0, (-22,-26), (-18,-8), (0,-26)) + f(2, (0,-26), (-18,-8), (18,-8)) + f(3, (0,-26), (22,-26), (18,-8))
              + f(4, (22,-26), (38,-8), (18,-8)) + f(2, (-38,-8), (-18,-8), (0,36)) + f(1, (-18,-8), (0,-8), (0,36)) + f(3, (0,-8), (18,-8), (0,36)) + f(5, (18,-8), (38,-8), (0,36)))
    return (f'<g class="flat"><g transform="translate({cx} {cy}) rotate({turn}) scale({k})"><path d="{pts([(-22,-26), (22,-26), (38,-8), (0,36), (-38,-8)])}" '
            f'fill="{c[3]}" stroke="{c[3]}" stroke-width="2" stroke-linejoin="round"/>{facets}</g></g>')


COIN = ('<linearGradient id="coin" x2="1" y2="1"><stop offset="0" stop-color="#fff6a8"/><stop offset=".4" stop-color="#ffd02a"/><stop offset="1" stop-color="#f28a12"/></linearGradient>'
        '<linearGradient id="coin-in" x2="1" y2="1"><stop offset="0" stop-color="#d8720e"/><stop offset=".5" stop-color="#f5a41c"/><stop offset="1" stop-color="#ffd84a"/></linearGradient>')


def coin(x, y, r, flat=1, turn=0, thick=.24):
    """A coin seen more or less from the side: flat 1 faces us, .3 lies; for heaps, without any filter."""
    t, ry, w = r * thick, r * flat, 2.6
    s = pts([(a, b * flat) for a, b in star_points(0, 0, r * .46, r * .22)])
    return (f'<g transform="translate({x:.1f} {y:.1f}) rotate({turn:.0f})"><path d="M{-r} 0V{t:.1f}A{r} {ry:.1f} 0 0 0 {r} {t:.1f}V0z" fill="#b8600c" stroke="#1d1033" stroke-width="{w*2}" stroke-linejoin="round"/>'
            f'<ellipse rx="{r}" ry="{ry:.1f}" fill="none" stroke="#1d1033" stroke-width="{w*2}"/><path d="M{-r} 0V{t:.1f}A{r} {ry:.1f} 0 0 0 {r} {t:.1f}V0z" fill="#b8600c"/>'
            f'<path d="M{-r*.5:.1f} {ry*.9:.1f}v{t:.1f}M{-r*.1:.1f} {ry:.1f}v{t:.1f}M{r*.3:.1f} {ry*.96:.1f}v{t:.1f}" stroke="#ffce3a" stroke-width="2"/>'
            f'<ellipse rx="{r}" ry="{ry:.1f}" fill="url(#coin)"/><ellipse rx="{r*.74:.1f}" ry="{ry*.74:.1f}" fill="url(#coin-in)"/><path d="{s}" fill="#fff0a0"/>'
            f'<path d="M{-r*.84:.1f} {-ry*.24:.1f}Q{-r*.72:.1f} {-ry*.66:.1f} {-r*.36:.1f} {-ry*.82:.1f}" fill="none" stroke="#fff" stroke-width="{max(2, r*.08):.1f}" stroke-linecap="round"/></g>')


def heap(spots, what='coins', seed=3):
    """spots: (x, y, size) from the back to the front; neighbours lie differently."""
    import random
    rnd, out = random.Random(seed), ''
    for i, (x, y, r) in enumerate(spots):
        if what == 'coins':
            flat, turn = ((.42, rnd.randint(-14, 14)), (.9, rnd.randint(-20, 20)), (.62, rnd.randint(-34, 34)))[i % 3]
            out += coin(x, y, r, flat, turn)
        else:
            tone = ('sapphire', 'sapphire', 'diamond', 'sapphire', 'sapphire', 'amethyst', 'sapphire')[i % 7]
            out += loose_gem(x, y, r / 30, tone, rnd.randint(-24, 24), i % 2)
    return out


def loose_gem(x, y, k, tone, turn, from_above):
    """For heaps: a heavy outline and few facets, so that every stone stays whole."""
    c = GEM[tone].split()
    f = lambda col, *pp: f'<path d="{pts(pp)}" fill="{c[col]}"/>'
    if from_above:
        edge = [(-15, -27), (15, -27), (30, -10), (30, 10), (15, 27), (-15, 27), (-30, 10), (-30, -10)]
        t = [(a * .56, b * .56) for a, b in edge]
        cut = ''.join(f(col, edge[i], edge[(i + 1) % 8], t[(i + 1) % 8], t[i]) for i, col in enumerate((0, 2, 4, 5, 5, 4, 2, 1))) + f(3, *t) + f(1, t[7], t[0], t[1], t[6])
    else:
        edge = [(-20, -26), (20, -26), (36, -6), (0, 32), (-36, -6)]
        cut = f(0, (-20, -26), (-36, -6), (-13, -6)) + f(2, (-20, -26), (-13, -6), (13, -6), (20, -26)) + f(3, (20, -26), (36, -6), (13, -6)) + f(2, (-36, -6), (-13, -6), (0, 32)) + f(3, (-13, -6), (13, -6), (0, 32)) + f(5, (13, -6), (36, -6), (0, 32))
    return (f'<g transform="translate({x:.1f} {y:.1f}) rotate({turn}) scale({k:.2f})"><path d="{pts(edge)}" fill="{c[3]}" stroke="#1d1033" stroke-width="{6.4/k:.1f}" stroke-linejoin="round"/>{cut}</g>')
