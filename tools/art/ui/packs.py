#!/usr/bin/env python3
"""Writes the shop's gold and gem packs (336 x 348) and the reward chests."""
from parts import *

DEFS = COIN + gradients('gold silver titanium')


def pack(name, body, light='', fill=1.0, w=336, h=348):
    """fill: how much of the frame it takes; dearer packs are larger"""
    rw, rh = (w - 8) * fill, (h - 8) * fill
    fitted(name, body, DEFS, light, w, h, 1, ((w - rw) / 2, (h - rh) / 2, rw, rh))


def shine(d, w=6, opacity=1):
    return f'<path d="{d}" fill="none" stroke="#fff" stroke-width="{w}" stroke-linecap="round" opacity="{opacity}"/>'


def crest(x, y, r, what):
    if what == 'coins':
        return f'<g class="flat"><circle cx="{x}" cy="{y}" r="{r}" fill="url(#coin)"/></g><circle cx="{x}" cy="{y}" r="{r*.76:.1f}" fill="url(#coin-in)"/>{star(x, y+1, r*.6, "#fffbd0", "#ffb21e")}'
    return f'<g class="flat"><circle cx="{x}" cy="{y}" r="{r}" fill="url(#gold)"/></g><circle cx="{x}" cy="{y}" r="{r*.76:.1f}" fill="#2a0f6c"/>' + brilliant(x, y - r * .06, r / 62, 'sapphire')


def mound(cx, base, width, height, n, size, what, seed=3, rows=4):
    """A heap in rows, each lower and wider than the one behind it."""
    spots = []
    for row in range(rows):
        t = (row + 1) / rows
        half, y, k = width / 2 * (.35 + .65 * t), base - height * (1 - t), max(2, round(n * (.5 + .5 * t)))
        for i in range(k):
            u = (i + .5 * (row % 2) * .9) / max(1, k - 1) * 2 - 1
            if abs(u) <= 1.02:
                spots.append((cx + u * half, y + abs(u) ** 2 * height * .34 - (row % 2) * 3, size * (.92 + .16 * ((i * 7 + row * 3) % 3) / 2)))
    return heap(spots, what, seed)


def bag(what):
    skin, dark, rope = ('#d08a4a', '#7c3c28', '#ffd24a') if what == 'coins' else ('#8a4cf0', '#3c1a94', '#ffd24a')
    return f'''<g class="big"><path d="M112 118C92 104 84 82 94 66 116 50 220 50 242 66 252 82 244 104 224 118z" fill="{dark}"/></g>
{mound(168, 92, 120, 40, 5, 25, what, 5, 3)}
<g class="big"><path d="M108 126C88 112 82 96 88 80 100 96 124 92 134 98 150 106 160 94 176 98 194 104 204 92 220 94 232 96 242 90 248 80 254 98 246 112 228 126 274 158 300 208 296 262 292 306 244 318 168 318 92 318 44 306 40 262 36 208 62 158 108 126z" fill="{skin}"/></g>
<path d="M104 150C84 176 72 204 70 236M140 148C132 160 128 172 126 184M222 148C238 168 250 188 256 210M192 146C198 156 202 164 204 172" fill="none" stroke="{dark}" stroke-width="6" stroke-linecap="round" opacity=".6"/>{shine('M66 214C70 192 78 178 90 164', 9, .75)}
<g class="small"><path d="M100 122C140 138 196 138 236 122 244 126 244 140 236 144 196 158 140 158 100 144 92 138 92 126 100 122z" fill="{rope}"/></g><path d="M118 134l8 14M146 140l6 13M176 141l5 13M206 138l3 12" stroke="#b8680c" stroke-width="5" stroke-linecap="round"/>
<g class="small"><path d="M226 140C246 146 254 162 250 182L238 178C240 164 234 156 220 152z" fill="{rope}"/></g>
{crest(166, 226, 44, what)}
{heap([(52, 304, 28), (292, 300, 27), (88, 318, 27), (254, 320, 28)], what, 8)}'''


def cart(what):
    return f'''{mound(168, 146, 236, 84, 7, 29, what, 4, 4)}
<g class="big"><path d="M34 142H302L276 276Q274 288 262 288H74Q62 288 60 276z" fill="#5fae2c"/></g>
<path d="M48 204H288M56 246H280" stroke="#2c6a24" stroke-width="6"/><path d="M44 178L62 268" stroke="#d8ff8a" stroke-width="7" stroke-linecap="round" opacity=".8"/>
<g class="flat"><path d="M24 132H312Q320 132 318 142L314 160H22L18 142Q16 132 24 132z" fill="url(#silver-y)"/></g>
<g class="flat"><path d="M92 160H116L122 288H104zM220 160H244L232 288H214z" fill="url(#silver-y)"/></g>{"".join(f'<circle cx="{x}" cy="{y}" r="5.5" fill="#fff" stroke="#33346a" stroke-width="3"/>' for x, y in ((105, 180), (110, 224), (114, 268), (231, 180), (226, 224), (222, 268), (40, 146), (296, 146), (168, 146)))}
{star(168, 224, 40, '#fffbd0', '#ffb21e')}
{"".join(f'<g class="big"><circle cx="{x}" cy="292" r="34" fill="#4f4a8c"/></g><circle cx="{x}" cy="292" r="22" fill="#1d1033"/><g class="small"><circle cx="{x}" cy="292" r="18" fill="#a2a9d6"/></g><circle cx="{x}" cy="292" r="7" fill="#ffc21a" stroke="#1d1033" stroke-width="3"/>' for x in (92, 244))}
{heap([(34, 312, 24), (302, 314, 23), (168, 318, 24)], what, 2)}'''


BOX = {'coins': ('#e8303c', '#8e1040', '#ff7a5a'), 'gems': ('#7a3cf0', '#34148c', '#b890ff'), 'wood': ('#c8763a', '#6a2c28', '#eaa462'), 'day': ('#2f8cf4', '#14308c', '#7fd0ff')}


def straps(xs, y0, y1, w=26):
    return ''.join(f'<g class="flat"><path d="M{x-w/2} {y0}h{w}v{y1-y0}h{-w}z" fill="url(#gold)"/></g><circle cx="{x}" cy="{y0+14}" r="5" fill="#fffbd0" stroke="#8a3c12" stroke-width="2.6"/><circle cx="{x}" cy="{y1-14}" r="5" fill="#fffbd0" stroke="#8a3c12" stroke-width="2.6"/>' for x in xs)


def lock(x, y, k=1, open_=False):
    hole = f'<circle cx="{x}" cy="{y-3*k}" r="{6.5*k:.1f}" fill="#3a1030"/><path d="M{x-3.6*k:.1f} {y}h{7.2*k:.1f}l{2.4*k:.1f} {14*k:.1f}h{-12*k:.1f}z" fill="#3a1030"/>'
    return f'<g class="small"><path d="M{x-24*k} {y-24*k}H{x+24*k}V{y+12*k}Q{x+22*k} {y+28*k} {x} {y+32*k} {x-22*k} {y+28*k} {x-24*k} {y+12*k}z" fill="#ffd02e"/></g>{hole}'


def body(skin, y0=186, y1=308):
    a, d, l = BOX[skin]
    return f'''<g class="big"><path d="M44 {y0}H292L284 {y1-10}Q282 {y1} 272 {y1}H64Q54 {y1} 52 {y1-10}z" fill="{a}"/></g>
<path d="M48 {y0+38}H288M50 {y0+76}H286" stroke="{d}" stroke-width="5"/><path d="M58 {y0+16}H150M62 {y0+56}H104" stroke="{l}" stroke-width="6" stroke-linecap="round"/>
<g class="flat"><path d="M50 {y1-26}H286L284 {y1-8}Q282 {y1+2} 272 {y1+2}H64Q54 {y1+2} 52 {y1-8}z" fill="url(#gold-y)"/></g>
<g class="flat"><path d="M42 {y0}H76V{y0+30}L60 {y0+46} 45 {y0+44}zM294 {y0}H260V{y0+30}L276 {y0+46} 291 {y0+44}z" fill="url(#gold)"/></g>'''


def chest_closed(skin):
    a, d, l = BOX[skin]
    return f'''{body(skin)}{straps((112, 224), 190, 306)}
<g class="big"><path d="M40 178C38 118 62 78 104 74H232C274 78 298 118 296 178z" fill="{a}"/></g>
<path d="M46 144Q168 134 290 144M62 108Q168 98 274 108" fill="none" stroke="{d}" stroke-width="5"/><path d="M66 126Q78 96 104 88M92 126Q98 106 110 98" fill="none" stroke="{l}" stroke-width="7" stroke-linecap="round"/>
<g class="flat"><path d="M98 178C94 130 100 90 114 74H138C126 92 121 132 124 178zM238 178C242 130 236 90 222 74H198C210 92 215 132 212 178z" fill="url(#gold)"/></g>
<g class="flat"><path d="M38 178C36 122 56 82 98 73L112 74C76 86 64 128 66 178zM298 178C300 122 280 82 238 73L224 74C260 86 272 128 270 178z" fill="url(#gold)"/></g>
<g class="flat"><path d="M34 168H302V192Q302 198 296 198H40Q34 198 34 192z" fill="url(#gold-y)"/></g>{lock(168, 190, 1.15)}'''


def chest_open(skin, what, jewel=True):
    a, d, l = BOX[skin]
    top = heap([(112, 112, 26), (224, 112, 26)], what, 6) + mound(168, 186, 206, 78, 7, 28, what, 9, 4)
    king = crown(168, 118, 96, jewel='#f03c94') if jewel else ''
    return f'''<g class="big"><path d="M36 176C20 110 40 44 94 36H242C296 44 316 110 300 176z" fill="{a}"/></g>
<path d="M58 176C46 118 60 64 104 58H232C276 64 290 118 278 176z" fill="#3a0c3c"/><path d="M74 176C66 124 78 80 112 74H224C258 80 270 124 262 176z" fill="{d}"/>
<g class="flat"><path d="M30 178C14 106 36 38 92 30H244C300 38 322 106 306 178H280C292 118 278 66 232 58H104C58 66 44 118 56 178z" fill="url(#gold)"/></g>
{"".join(f'<circle cx="{x}" cy="{y}" r="5.5" fill="#fffbd0" stroke="#8a3c12" stroke-width="2.6"/>' for x, y in ((42, 130), (66, 68), (120, 45), (216, 45), (270, 68), (294, 130)))}
{king}{top}
{body(skin)}{straps((112, 224), 190, 306)}
<g class="flat"><path d="M36 180H300V198Q300 206 292 206H44Q36 206 36 198z" fill="url(#gold-y)"/></g>{lock(168, 206, 1.1)}'''


def vault(what):
    bars = ''.join(f'<g class="flat"><path d="M{x} {y}h44l8 22h-60z" fill="url(#gold)"/></g><path d="M{x+6} {y+5}h26" stroke="#fffbd0" stroke-width="4" stroke-linecap="round"/>' for x, y in ((150, 186), (206, 186), (178, 162), (128, 210), (184, 210), (240, 210)))
    if what == 'gems':
        bars = mound(206, 216, 130, 70, 5, 26, what, 12, 3)
    return f'''<g class="big"><path d="M92 22H292Q316 22 316 46V268Q316 292 292 292H92Q68 292 68 268V46Q68 22 92 22z" fill="#4c58b8"/></g><g class="flat"><path d="M84 290h40v20h-40zM262 290h40v20h-40z" fill="#33346a"/></g>
<path d="M98 34H286Q304 34 304 52V262Q304 280 286 280H98Q80 280 80 262V52Q80 34 98 34z" fill="none" stroke="#ffc21a" stroke-width="8"/>
{"".join(f'<circle cx="{x}" cy="{y}" r="7" fill="#fffbd0" stroke="#1d1033" stroke-width="3"/>' for x, y in ((98, 52), (286, 52), (98, 262), (286, 262)))}
<g class="flat"><circle cx="200" cy="156" r="100" fill="url(#gold)"/></g><circle cx="200" cy="156" r="84" fill="#1d1033"/><circle cx="200" cy="156" r="80" fill="url(#glow)"/>
<path d="M126 188H274A80 80 0 0 1 126 188z" fill="#7c300e"/>{bars}
<g class="flat"><path d="M96 64C126 92 130 220 96 250 80 262 62 262 54 250 22 214 22 100 54 64 64 52 84 52 96 64z" fill="#5d6698"/></g>
<g class="flat"><path d="M82 62C108 92 110 220 82 250 72 260 56 260 46 248 18 212 18 102 46 66 56 54 72 52 82 62z" fill="url(#silver)"/></g>
<path d="M74 80C92 106 94 206 74 234 66 242 58 242 52 234 32 206 32 108 52 80 58 72 68 72 74 80z" fill="none" stroke="#5a68a8" stroke-width="6"/>
<g class="small"><path d="M62 112V202M36 134L88 180M36 180L88 134" stroke="#ffc21a" stroke-width="12" stroke-linecap="round" fill="none"/><ellipse cx="62" cy="157" rx="24" ry="33" fill="none" stroke="#ffc21a" stroke-width="10"/></g><g class="small"><ellipse cx="62" cy="157" rx="11" ry="15" fill="#f5352f"/></g>
{mound(186, 302, 226, 40, 8, 26, what, 7, 3)}'''


DEFS += '<radialGradient id="glow" cy=".6"><stop offset="0" stop-color="#fffbd0"/><stop offset=".5" stop-color="#ffc43a"/><stop offset="1" stop-color="#c2540f"/></radialGradient>'
DEFS += '<radialGradient id="halo"><stop offset=".6" stop-color="#fffbd0" stop-opacity=".95"/><stop offset=".8" stop-color="#ffe45a" stop-opacity=".6"/><stop offset="1" stop-color="#ffc21a" stop-opacity="0"/></radialGradient>'


def halo(x, y, r, n=12):
    rays = ''.join(f'<path d="M{x} {y}L{x+r*math.cos(a-.1):.1f} {y+r*math.sin(a-.1):.1f} {x+r*math.cos(a+.1):.1f} {y+r*math.sin(a+.1):.1f}z"/>' for a in (math.tau * i / n for i in range(n)))
    return f'<g fill="url(#halo)"><circle cx="{x}" cy="{y}" r="{r}"/>{rays}</g>'


sparks = lambda *p: ''.join(glint(*q) for q in p)

if __name__ == '__main__':
    for kind, what in (('gold', 'coins'), ('gem', 'gems')):
        pack(f'currency_store/{kind}_pack_3', chest_open(what, what), sparks((108, 124, 17), (244, 138, 13)), .95)
        pack(f'currency_store/{kind}_pack_4', vault(what), sparks((244, 100, 18), (110, 282, 13)))
    pack('currency_store/gold_pack_1', bag('coins'), sparks((214, 60, 17), (60, 290, 12)), .88)
    pack('currency_store/gold_pack_2', cart('coins'), sparks((112, 66, 17), (250, 92, 13)), .96)
    handful = [(92, 196, 50), (244, 204, 50), (168, 140, 62), (54, 268, 48), (282, 270, 48), (116, 272, 56), (222, 280, 54), (168, 226, 60)]
    pack('currency_store/gem_pack_1', heap(handful, 'gems', 4), sparks((130, 130, 20), (150, 212, 14)), .82)
    pack('currency_store/gem_pack_2', bag('gems'), sparks((214, 60, 17), (60, 290, 12)), .9)
    half = lambda text: f'<g transform="scale(.5)">{text}</g>'  # shown half as large, with the same outline
    fitted('missions/chest_day_closed', half(chest_closed('wood')), DEFS, '', 184, 184, 1.4, (32, 34, 194, 194))
    fitted('missions/chest_day_open_glow', half(chest_open('wood', 'coins', False)), DEFS, half(sparks((108, 124, 24), (244, 138, 18))), 184, 184, 1.4, (32, 34, 194, 194), halo(92, 88, 90))
    weekly = (heap([(-6, 286, 26), (342, 288, 27)], 'gems', 5) + chest_open('day', 'coins') + heap([(24, 306, 27), (318, 304, 26)], 'coins', 5)
              + heap([(-18, 316, 24), (352, 318, 22)], 'gems', 2))
    pack('missions/chest_weekly_7_7', weekly, sparks((108, 124, 17), (244, 138, 13)), 1, 452, 338)
