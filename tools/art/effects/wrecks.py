#!/usr/bin/env python3
"""Burns a mobile: HULL.png becomes dark iron, and what still glows in its cracks a picture of its own, so that the
game can let it pulse.

    python3 wrecks.py PICTURE.png HULL.png EMBERS.png [how much it cracks]

Its outline stays exactly as it was. Places are in parts of the picture, and every step works on all pixels at once.
"""
import sys
import numpy as np
from PIL import Image

SEED = 1.7
IRON, INK = np.array([.075, .065, .062]), np.array([.02, .014, .012])
ORANGE, YELLOW, WHITE_HOT = np.array([1, .35, 0]), np.array([1, .72, .01]), np.array([1, .82, .24])
HEARTHS = (((.45, .56), (3.6, 4.2), 1.15), ((.6, .64), (4.2, 4.6), 1.05), ((.36, .68), (4.5, 5), .85))
CLOSE_TO_EDGE = 5.5  # pixels: no crack reaches it
ASH = np.array([.74, .68, .76])
ASHEN = 5, 13        # pixels from the upper left edge: there it's seen before dark rock
CELLS = 8.8, 6.8     # between the cracks


def between(x, a, b):
    """0 at a, 1 at b, softly in between; b may be the smaller one."""
    x = np.clip((x - a) / (b - a), 0, 1)
    return x * x * (3 - 2 * x)


def scattered(x, y, scales):
    """Numbers from 0 to 1 without any order, always the same for the same place."""
    p = [v * s % 1 for v, s in zip((x, y, x), scales)]
    mix = sum(a * (b + 33.33) for a, b in zip(p, p[1:] + p[:1]))
    a, b, c = (v + mix for v in p)
    return (a + b) * c % 1, (a + c) * b % 1


def noise(x, y):
    """The same, flowing softly from one whole place to the next."""
    left, top = np.floor(x), np.floor(y)
    across, down = between(x - left, 0, 1), between(y - top, 0, 1)
    at = lambda i, j: scattered(left + i, top + j, (.1031,) * 3)[0]
    return (at(0, 0) * (1 - across) + at(1, 0) * across) * (1 - down) + (at(0, 1) * (1 - across) + at(1, 1) * across) * down


def away_from_cracks(u, v):
    """The distance to the nearest border between cells that have grown from scattered points."""
    x, y = u * CELLS[0], v * CELLS[1]
    x, y = (x + (noise(1.85 * x + SEED, 1.85 * y + 2.3) - .5) * .42, y + (noise(1.85 * x + 7.1, 1.85 * y + SEED) - .5) * .42)
    left, top = np.floor(x), np.floor(y)
    points = []
    for j in (-1, 0, 1):
        for i in (-1, 0, 1):
            a, b = scattered(left + i + SEED, top + j + SEED, (.1031, .1030, .0973))
            points.append((left + i + .16 + .68 * a - x, top + j + .16 + .68 * b - y))
    points = np.array(points)
    nearest = np.take_along_axis(points, (points ** 2).sum(1).argmin(0)[None, None].repeat(2, 1), 0)[0]
    least = np.full(u.shape, 9.)
    for point in points:
        way = point - nearest
        length = np.hypot(*way)
        border = ((point + nearest) / 2 * way).sum(0) / np.where(length > 1e-4, length, 1)
        least = np.where(length > 1e-4, np.minimum(least, border), least)
    return least


def burn(picture, cracks):
    pixels = np.asarray(picture.convert('RGBA')) / 255
    height, width, _ = pixels.shape
    colour, solid = pixels[..., :3], pixels[..., 3]
    u, v = np.meshgrid((np.arange(width) + .5) / width, (np.arange(height) + .5) / height)

    light = (colour @ [.299, .587, .114])[..., None]
    soot = (.88 + .2 * noise(16 * u + 1.3 * SEED, 16 * v + 1.3 * SEED)) * (1.04 - .2 * between(v, .62, .94))
    iron = (IRON + .23 * (light + .1 * (colour - light))) * soot[..., None]

    around = [np.roll(solid, (round(y * CLOSE_TO_EDGE), round(x * CLOSE_TO_EDGE)), (0, 1))
              for x, y in ((1, 0), (-1, 0), (0, 1), (0, -1), (.75, .75), (-.75, .75), (.75, -.75), (-.75, -.75))]
    inside = between(np.min([solid, *around], 0), .6, .98) * cracks
    heat = sum(weight * np.exp(-((u - x) * a) ** 2 - ((v - y) * b) ** 2) for (x, y), (a, b), weight in HEARTHS)
    crack = inside * between(np.minimum(heat, 1), .14, .48) * (.45 + .55 * between(noise(26 * u + 3.1 * SEED, 26 * v + 4.7), .2, .52))
    away = away_from_cracks(u, v)
    trench, glow, core = (between(away, a, b) * crack for a, b in ((.088, .036), (.062, .014), (.026, .004)))

    near, far = (np.roll(solid, (inwards, round(.6 * inwards)), (0, 1)) for inwards in ASHEN)
    ashes = .8 * solid * near * (1 - far)
    hull = iron + (INK - iron) * .92 * trench[..., None]
    hull += (ASH - hull) * ashes[..., None]
    ember = ORANGE + (YELLOW - ORANGE) * np.minimum(1.15 * core, 1)[..., None] + WHITE_HOT * .32 * core[..., None]
    return [Image.fromarray((np.dstack([np.clip(c, 0, 1), a]) * 255 + .5).astype('uint8'), 'RGBA')
            for c, a in ((hull, solid), (ember, .95 * glow * solid))]


source, *targets = sys.argv[1:4]
for burnt, target in zip(burn(Image.open(source), float((sys.argv + [1])[4])), targets):
    burnt.save(target)
