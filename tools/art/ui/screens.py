#!/usr/bin/env python3
"""Writes what only one screen shows: the rocket of the missions."""
from parts import *


def shine(d, w=4.6, colour='#fff'):
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{w}" stroke-linecap="round" stroke-linejoin="round"/>'


# ---- missions


def cloud(balls):
    """White over blue: no violet on white smoke."""
    layer = lambda k, away, colour: ''.join(f'<circle cx="{x-away*r:.1f}" cy="{y-away*r:.1f}" r="{r*k:.1f}" fill="{colour}"/>' for x, y, r in balls)
    return f'<g class="flat">{layer(1, 0, "#8fc4f4")}</g>{layer(.8, .15, "#ffffff")}'


def rocket(x, y, turn, paint):
    """A tin rocket, drawn along the x axis with its nose to the right."""
    t = lambda *paths: f'<g transform="translate({x} {y}) rotate({turn})">{"".join(paths)}</g>'
    part = lambda cls, *paths: f'<g class="{cls}">{t(*paths)}</g>'
    fin = f'<path d="M0-25C-14-48-40-60-62-55-51-48-44-31-40-12z" fill="{paint}"/>'
    return (part('small', '<path d="M-32-16C-46-26-61-20-68-10-77-13-87-10-96-1-85 1-80 6-81 12-90 13-95 18-100 26-80 30-48 29-32 16z" fill="#ff7a1a"/>')
            + t('<path d="M-32-11C-46-17-56-11-61-2-67-3-73-1-79 4-70 6-66 10-67 15-73 16-76 18-80 21-61 23-46 19-32 11z" fill="#ffe23a"/>',
                '<path d="M-32-7C-43-11-53-5-58 3-53 5-52 8-53 12-45 13-38 11-32 7z" fill="#fff"/>')
            + part('small', fin) + part('small', f'<g transform="scale(1 -1)">{fin}</g>')
            + part('small', '<path d="M-43-16H-28V16H-43z" fill="#ffc21a"/>')
            + part('big', '<path d="M-35-23C-12-38 28-36 60 0 28 36-12 38-35 23z" fill="#fff0d2"/>',
                   f'<path d="M25-25.5C39-20 50-11 60 0 50 11 39 20 25 25.5Q35 0 25-25.5z" fill="{paint}"/><path d="M-24-28Q-15 0-24 28" fill="none" stroke="{paint}" stroke-width="8"/>')
            + t('<path d="M25-25.5Q35 0 25 25.5" fill="none" stroke="#1d1033" stroke-width="3.6"/>')
            + part('small', '<circle cx="6" r="15" fill="#ffc21a"/>')
            + t('<circle cx="6" r="9.8" fill="#1d1033"/><circle cx="6" r="8" fill="#2fb4ff"/><circle cx="8.5" cy="-3" r="2.8" fill="#fff"/>')
            + part('small', f'<path d="M-14 0C-30-10-56-10-72 0-56 10-30 10-14 0z" fill="{paint}"/>'))


smoke = cloud([(-4, 121, 11), (13, 111, 17), (36, 122, 14), (80, 121, 13), (60, 126, 11), (97, 125, 9)])
fitted('missions/emblem_rocket_special', smoke + rocket(72, 48, -64, '#f5325a') + shine('M54 53Q56 44 61 36'))
