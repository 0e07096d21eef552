#!/usr/bin/env python3
"""Writes the eight pictures of the orbital cannon, src/assets/ui/satellite/satellite_*.svg.

The ball's middle is the picture's: the game lets the beam begin 138 from it, in any direction below. There sit the lamps.
"""
import math, os

DEFS = {
    'tin': '<radialGradient id="tin" cx=".34" cy=".26" r=".82"><stop offset="0" stop-color="#fff2a0"/><stop offset=".3" stop-color="#ffcf2e"/><stop offset=".62" stop-color="#f99a16"/><stop offset=".86" stop-color="#c2560f"/><stop offset="1" stop-color="#7c3030"/></radialGradient>',
    'steel': '<linearGradient id="steel" x2="1" y2="1"><stop offset="0" stop-color="#fff"/><stop offset=".22" stop-color="#dde6fb"/><stop offset=".45" stop-color="#8d9aca"/><stop offset=".58" stop-color="#e8eeff"/><stop offset=".76" stop-color="#5d6698"/><stop offset="1" stop-color="#33346a"/></linearGradient>',
    'gold': '<linearGradient id="gold" x2="1" y2="1"><stop offset="0" stop-color="#fffbd0"/><stop offset=".25" stop-color="#ffd83a"/><stop offset=".48" stop-color="#f09010"/><stop offset=".58" stop-color="#ffec8a"/><stop offset=".78" stop-color="#cf6a0c"/><stop offset="1" stop-color="#7c300e"/></linearGradient>',
    'calm': '<radialGradient id="calm"><stop offset="0" stop-color="#d8ffff"/><stop offset=".45" stop-color="#4fd8ff"/><stop offset=".8" stop-color="#1f78ee"/><stop offset="1" stop-color="#14206e"/></radialGradient>',
    'rage': '<radialGradient id="rage"><stop offset="0" stop-color="#fff6c0"/><stop offset=".4" stop-color="#ffc21a"/><stop offset=".75" stop-color="#f5352f"/><stop offset="1" stop-color="#6a0c3c"/></radialGradient>',
    'fog': '<radialGradient id="fog"><stop offset="0" stop-color="#fff"/><stop offset=".4" stop-color="#ffee70"/><stop offset=".75" stop-color="#c07a10"/><stop offset="1" stop-color="#3c1c50"/></radialGradient>',
    'blaze': '<radialGradient id="blaze"><stop offset=".5" stop-color="#fff"/><stop offset=".8" stop-color="#b8f8ff"/><stop offset="1" stop-color="#38c8ff"/></radialGradient>',
    'alarm': '<radialGradient id="alarm"><stop offset=".2" stop-color="#fff"/><stop offset=".5" stop-color="#a8f4ff"/><stop offset=".8" stop-color="#2aa6ff"/><stop offset="1" stop-color="#1c3cb0"/></radialGradient>',
    'hot': '<linearGradient id="hot" x2="0" y2="1"><stop offset="0" stop-color="#c41c3c"/><stop offset=".5" stop-color="#ff7a2a"/><stop offset="1" stop-color="#ffd050"/></linearGradient>',
}
C = 256


def at(a, r):
    return C + r * math.cos(math.radians(a)), C + r * math.sin(math.radians(a))


def shine(d, w=5, colour='#fff', opacity=1):
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round"' + (f' opacity="{opacity}"' if opacity < 1 else '') + '/>'


def lid(h, dip, colour='#ff8a22', r=68):
    """The shutter over the eye, down to height h; dip bends its edge downwards, negative is a V."""
    a = math.sqrt(r * r - h * h)
    edge = f'Q{C} {C+h+2*dip:.0f}' if dip >= 0 else f'L{C} {C+h-dip:.0f}L'
    d = f'{C+a:.0f} {C+h}{edge} {C-a:.0f} {C+h}'
    return f'<path d="M{C-a:.0f} {C+h}A{r} {r} 0 {int(h > 0)} 1 {d}z" fill="{colour}"/>' + shine('M' + d, 6, '#1d1033')


def ball(eye='calm', cover='', look=(0, 10), pupil=20, glass=True):
    """The body with its one eye. cover: the lid; look: where the pupil is."""
    return f'''<g class="flat"><circle cx="{C}" cy="{C}" r="112" fill="url(#tin)"/></g>
{''.join(f'<circle cx="{x:.0f}" cy="{y:.0f}" r="5" fill="#8a3c18"/><circle cx="{x-1:.0f}" cy="{y-1.5:.0f}" r="3" fill="#ffe48a"/>' for x, y in (at(a, 99) for a in (-62, -20, 22, 70, 110, 158)))}
{shine('M163 224Q172 186 204 166', 9)}{shine('M352 300Q338 332 306 350', 5, '#ffb85a')}
<g class="flat"><circle cx="{C}" cy="{C}" r="86" fill="url(#steel)"/></g><circle cx="{C}" cy="{C}" r="73" fill="#1d1033"/>
<circle cx="{C}" cy="{C}" r="68" fill="url(#{eye})"/>{f'<circle cx="{C+look[0]}" cy="{C+look[1]}" r="{pupil}" fill="#0c1450"/>' if pupil else ''}
{cover}''' + (f'<path d="M{C-54} {C-12}Q{C-48} {C-42} {C-18} {C-52}L{C-12} {C-37}Q{C-34} {C-30} {C-38} {C-8}z" fill="#fff"/>' if glass else '') + (
        shine(f'M{C+50} {C+20}Q{C+42} {C+42} {C+22} {C+52}', 5, '#c8f8ff', .8) if pupil else '')


def lamps(angles, colour='#4fd8ff', size=16, r=124):
    """Where the beam leaves."""
    out = ''
    for a in angles:
        (x, y), (u, v) = at(a, r - 12), at(a, r)
        out += (f'<g class="small"><circle cx="{x:.0f}" cy="{y:.0f}" r="{size+2}" fill="#8891c4"/><circle cx="{u:.0f}" cy="{v:.0f}" r="{size}" fill="#a2a9d6"/></g>'
                f'<circle cx="{u:.0f}" cy="{v:.0f}" r="{size-5}" fill="{colour}" stroke="#1d1033" stroke-width="3"/><circle cx="{u-3:.0f}" cy="{v-4:.0f}" r="3.5" fill="#fff"/>')
    return out


def both(y, turn, body, x=100, sag=0):
    """A wing drawn from its root to the right, and its mirror image; the right one hangs by sag degrees."""
    return ''.join(f'<g class="{c}"><g transform="translate({C+s*x} {y}) scale({s} 1) rotate({turn+sag*(s>0)})">{d}</g></g>' for c, d in body for s in (-1, 1))


def panels(n, w=48, h=84, colour='#2f7cf4', light='#7cc4ff', flare=0):
    """Solar panels on an arm."""
    out = [('small', '<path d="M-10-8H26V8H-10z" fill="#8891c4"/>')]
    for i in range(n):
        x, a, b = 20 + i * (w + 4), h / 2 + flare * i, h / 2 + flare * (i + 1)
        out.append(('small', f'<path d="M{x} {-a}L{x+w} {-b}V{b}L{x} {a}z" fill="#dde6fb"/>'))
        out.append(('', f'<path d="M{x+6} {6-a}L{x+w-6} {6-b}V{b-6}L{x+6} {a-6}z" fill="{colour}"/><path d="M{x+6} {6-a}L{x+w-6} {6-b}L{x+6} {a*.3}z" fill="{light}"/>'
                        f'<path d="M{x+w/2} {5-a}V{a-5}M{x+5} 0H{x+w-5}" stroke="#14206e" stroke-width="4"/>'))
    return out


def antenna(turn=8, colour='#f5352f', l=56):
    return f'<g class="small"><g transform="rotate({turn} {C} 150)"><path d="M{C-5} {152-l}H{C+5}V152H{C-5}z" fill="#a2a9d6"/><circle cx="{C}" cy="{150-l}" r="14" fill="{colour}"/><path d="M{C-26} 154Q{C} 130 {C+26} 154z" fill="#f5352f"/></g></g>'


def bat():
    """A wing of red sailcloth on golden ribs."""
    return [('small', '<path d="M0-30Q44-62 66-104 92-146 136-166 120-112 146-62 112-44 124 22 88 8 66 52 40 24 0 36z" fill="#d81f3c"/>'),
            ('', '<path d="M8-20Q60-60 74-104 96-140 124-152 104-108 118-74 60-40 8-20z" fill="#ff6a50"/><path d="M10 0Q70-34 132-52 106-34 112 2 60-2 10 0z" fill="#f03c44"/>'),
            ('small', '<path d="M0 6Q70 16 126 26M0 0Q84-24 148-64" fill="none" stroke="#ffb41e" stroke-width="11" stroke-linecap="round"/>'),
            ('small', '<path d="M0-16Q50-58 68-104 94-150 138-168" fill="none" stroke="#ffc21a" stroke-width="17" stroke-linecap="round"/>'),
            ('', '<path d="M62-98Q84-140 112-154" fill="none" stroke="#fff6c0" stroke-width="4" stroke-linecap="round"/>')]


def star(r, r2, n, fill):
    p = [at(i * 180 / n, r2 if i % 2 else r * (1, .84)[i // 2 % 2]) for i in range(2 * n)]
    return '<path d="M' + 'L'.join(f'{x:.0f} {y:.0f}' for x, y in p) + f'z" fill="{fill}"/>'


def fog(dark, body, light, *balls):
    """A bank of fog in three flat tones."""
    part = lambda k, c: f'<g fill="{c}">' + ''.join(f'<circle cx="{x-r*(1-k)*.55:.0f}" cy="{y-r*(1-k)*.7:.0f}" r="{r*k:.0f}"/>' for x, y, r in balls) + '</g>'
    return f'<g class="flat">{part(1, dark)}{part(.82, body)}</g>{part(.42, light)}'


def bolt(x, y, turn, k=1):
    return f'<path transform="translate({x} {y}) rotate({turn}) scale({k})" d="M-8-34H16L4-8H20L-16 36-4 4H-20z" fill="#fff6a0" stroke="#1d1033" stroke-width="5" stroke-linejoin="round"/>'


def picture(name, body):
    defs = '\n  '.join(v for k, v in DEFS.items() if f'#{k})' in body)
    with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), f'../../../src/assets/ui/satellite/satellite_{name}.svg'), 'w') as f:
        f.write(f'<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 512 512">\n<defs>\n  <!-- kit -->\n  {defs}\n</defs>\n'
                f'<g filter="url(#edge)">\n{body}\n</g>\n</svg>\n')


picture('lv1_idle', both(254, 0, panels(2), sag=7) + antenna() + lamps((45, 90, 135)) + ball(cover=lid(-12, 8)))

RING = f'<g class="flat"><circle cx="{C}" cy="{C}" r="141" fill="none" stroke="url(#gold)" stroke-width="19"/></g>'
picture('lv3_gyro', both(256, 0, panels(1, 62, 120, flare=30), 152) + antenna(0, '#ffc21a', 92) + RING
        + '<g class="small"><path d="M108 244H152V268H108zM360 244H404V268H360z" fill="#8891c4"/></g>' + lamps((20, 55, 90, 125, 160), size=18, r=141) + ball(cover=lid(-46, 6, '#f5352f'), pupil=18))

claw = lambda a, s: f'<g class="small"><path transform="rotate({a-90} {C} {C}) translate({C} 356) scale({s} 1)" d="M-21-8C-28 34-12 70 18 94 12 60 24 30 21-8z" fill="#f4f0ff"/></g>'
horn = lambda s: (f'<g class="small"><path transform="translate({C+s*66} 166) scale({s} 1)" d="M-28-6C-18-38 26-30 26-66 26-92 12-108 2-122 52-110 76-74 66-40 58-10 38 6 14 22z" fill="#f4f0ff"/></g>'
                  f'<g class="small"><path transform="translate({C+s*66} 166) scale({s} 1)" d="M-34 0Q-26-32 2-34L36 4Q32 30 10 36z" fill="#d81f3c"/></g>')
picture('lv5_hyper', both(262, 0, bat(), 92) + antenna(0, '#ffee70', 56) + horn(-1) + horn(1) + claw(42, -1) + claw(68, -1) + claw(112, 1) + claw(138, 1)
        + lamps((90,), '#ffee70', 26, 126) + ball('rage', lid(-34, -26, '#c41c3c'), (0, 12), 16))

picture('pre_fire', both(250, -22, panels(2, colour='#ffc21a', light='#fff6a0')) + antenna(0, '#ffee70') + lamps((45, 90, 135), '#ffee70', 20) + ball('alarm', lid(-62, 2), pupil=9, look=(0, 8))
        + bolt(92, 380, 24) + bolt(420, 380, -24) + bolt(170, 84, -20, .9) + bolt(342, 84, 20, .9))

picture('firing', star(222, 142, 12, '#ffc21a') + star(198, 134, 12, '#fff') + both(232, -42, panels(2)) + antenna(-14) + lamps((45, 90, 135), '#ffee70', 20) + ball('blaze', lid(-40, -16), pupil=0, glass=False))

picture('cooldown', both(272, 26, panels(2, colour='#3c4a9c', light='#5c6cc0'), sag=8) + antenna(36, '#8e1040') + fog('#8c78c8', '#b4a4e4', '#e4dcff', (214, 126, 20), (190, 98, 28), (150, 74, 36), (206, 52, 42))
        + lamps((45, 90, 135), '#6a2a4c') + ball('hot', shine(f'M{C-62} {C+12}Q{C} {C+54} {C+62} {C+12}', 7, '#1d1033') + shine(f'M{C-36} {C+32}L{C-42} {C+46}M{C} {C+38}V{C+52}M{C+36} {C+32}L{C+42} {C+46}', 6, '#1d1033'), pupil=0))

picture('dark_fog', fog('#2c1c6c', '#44308e', '#5c46ac', (74, 330, 38), (128, 356, 46), (392, 350, 50), (446, 324, 34)) + both(244, 8, panels(2, colour='#3c2494', light='#6a4ce0')) + antenna() + ball('fog', lid(-24, -10, '#8a3c9c'))
        + fog('#4a349c', '#6e58c0', '#9c86e4', (108, 392, 38), (410, 390, 40), (352, 412, 46), (172, 410, 48), (262, 420, 56)))

petal = lambda a, y, c, w: f'<path transform="rotate({a} {C} {C})" d="M{C-w+8} 160L{C-w} {y+26}Q{C} {y-20} {C+w} {y+26}L{C+w-8} 160z" fill="{c}"/>'
petals = ''.join(f'<g class="small">{petal(a, 74, "#2f7cf4", 33)}</g><path transform="rotate({a} {C} {C})" d="M{C} 80V150M{C-30} 116H{C+30}" stroke="#14206e" stroke-width="4"/>' for a in range(22, 360, 45))
petals += ''.join(f'<g class="small">{petal(a, 34, "#ffc21a", 37)}</g><path transform="rotate({a} {C} {C})" d="M{C-26} 66L{C-22} 150H{C-4}L{C+8} 48Q{C-12} 50 {C-26} 66z" fill="#fff3a0"/>' for a in range(0, 360, 45))
picture('solar_lens', petals + ball('fog', lid(-8, 0, '#4a1c6c') + shine(f'M{C+20} {C-46}L{C+4} {C-20}M{C+40} {C-42}L{C+26} {C-20}', 8, '#ff9a5a'), pupil=20, look=(0, 18)))
