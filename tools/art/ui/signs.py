#!/usr/bin/env python3
"""Writes the winged logo and the lettered banners. The letters become paths."""
from parts import *
from letters import word

V = lambda name, y0, y1, *stops: (f'<linearGradient id="{name}" gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="{y0}" y2="{y1}">'
                                  + ''.join(f'<stop offset="{o}" stop-color="{c}"/>' for o, c in stops) + '</linearGradient>')


def logo():
    """560 x 196. The letters swell towards the middle; back to front: wings, blue rim with a thick lower side, dark
    line, orange side, golden face, gloss."""
    cx, base, cap, gap = 280, 160, 68, 9
    width = word('ORVALIS', cap, gap)[1]

    def bend(x, y):
        u = (x - width / 2) / (width / 2)
        return cx + (x - width / 2), base - 12 * u * u + y * (1.02 + .34 * (1 - u * u))

    d = ''.join(word('ORVALIS', cap, gap, bend)[0])
    layer = lambda dy, paint, w: f'<path transform="translate(0 {dy})" d="{d}" fill="{paint}" stroke="{paint}" stroke-width="{w}" stroke-linejoin="round"/>'
    defs = (gradients('gold') + plume('sky')
            + V('face', 64, 162, (0, '#fffde0'), (.3, '#ffe65a'), (.54, '#ffc21a'), (.55, '#ff9f12'), (1, '#ffd23a'))
            + V('rim', 56, 176, (0, '#a8e8ff'), (.45, '#2f8cff'), (1, '#1a2f9c')) + f'<clipPath id="letters"><path d="{d}"/></clipPath>')
    picture('hd_theme/tmx_orvalis_winged_logo', f'''<g filter="url(#edge)">
{wings(392, 136, 7, 14, -36, 92, 172, 33, 'sky', cx=cx)}
{layer(9, '#121a5c', 27)}{layer(0, 'url(#rim)', 25)}
</g>
<g>{layer(6, '#1d1033', 12)}{layer(0, '#1d1033', 12)}{layer(4, '#b8520c', 4.5)}{layer(0, 'url(#face)', 4.5)}</g>
<path clip-path="url(#letters)" d="M0 0H560V110Q280 88 0 116z" fill="#fff" opacity=".34"/>
<g filter="url(#edge)">{crown(cx, 58, 66, jewel='#f03c94')}</g>''', defs, 560, 196, 2)


def banner(name, text, w, h, tone, cap, gap=4):
    """A ribbon with its ends folded back; tone: light, middle, dark, darkest."""
    a, b, c, e = tone
    paths, width = word(text, cap, gap)
    d, x, y = ''.join(paths), (w - width) / 2, h / 2 + cap / 2 - 2
    m, t = h * .62, h * .1           # tails, upper edge
    foot = h * .81
    defs = V('cloth', t, foot, (0, a), (.42, b), (.5, c), (1, b)) + V('tail', t, h, (0, b), (1, e)) + V('face', -cap, 0, (0, '#ffffff'), (.5, '#fff6d0'), (1, '#ffd24a')) + gradients('gold')
    tail = lambda s: (f'<g class="flat"><path transform="translate({w/2} 0) scale({s} 1)" d="M{w/2-m*1.75:.0f} {t+h*.1:.0f}H{w/2-8}L{w/2-m*.44:.0f} {(t+h*.1+h-11)/2:.0f} {w/2-8} {h-11}H{w/2-m*1.75:.0f}z" fill="url(#tail)"/></g>')
    inner = w / 2 - m * 1.1
    body = f'''<g filter="url(#edge)">
{tail(-1)}{tail(1)}
<path d="M{w/2-inner:.0f} {foot-2:.0f}v{h*.11:.0f}l{m*.5:.0f}-{h*.11:.0f}zM{w/2+inner:.0f} {foot-2:.0f}v{h*.11:.0f}l-{m*.5:.0f}-{h*.11:.0f}z" fill="{e}"/>
<g class="flat"><path d="M{w/2-inner:.0f} {t:.0f}Q{w/2} {t-5:.0f} {w/2+inner:.0f} {t:.0f}V{foot:.0f}Q{w/2} {foot-5:.0f} {w/2-inner:.0f} {foot:.0f}z" fill="url(#cloth)"/></g>
</g>
<g fill="none" stroke-linecap="round"><path d="M{w/2-inner+9:.0f} {t+7:.0f}Q{w/2} {t+2:.0f} {w/2+inner-9:.0f} {t+7:.0f}" stroke="#ffe27a" stroke-width="3"/><path d="M{w/2-inner+9:.0f} {foot-7:.0f}Q{w/2} {foot-12:.0f} {w/2+inner-9:.0f} {foot-7:.0f}" stroke="#ffc21a" stroke-width="3"/></g>
<g transform="translate({x:.1f} {y-2:.1f})" stroke-linejoin="round"><path transform="translate(0 4)" d="{d}" fill="#1d1033" stroke="#1d1033" stroke-width="13"/><path d="{d}" fill="#1d1033" stroke="#1d1033" stroke-width="13"/><path d="{d}" fill="url(#face)" stroke="url(#face)" stroke-width="2.6"/></g>
{star(w/2-width/2-cap*.95, h/2-2, cap*.52)}{star(w/2+width/2+cap*.95, h/2-2, cap*.52)}'''
    picture(name, body, defs, w, h, 1)


PINK = ('#ff8ad0', '#f03c94', '#c81e7c', '#6a0c50')
BLUE = ('#7fd0ff', '#2f8cf4', '#1a62d4', '#14206e')

if __name__ == '__main__':
    logo()
    banner('skin_shop_hd/banner_loja_de_skins', 'LOJA DE SKINS', 792, 108, PINK, 46)
    banner('skin_shop_hd/banner_provador_ao_vivo', 'PROVADOR AO VIVO', 492, 80, BLUE, 27, 2)
