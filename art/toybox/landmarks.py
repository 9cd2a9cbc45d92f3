"""The large things by which one knows a world. Each draws into a model, stands on z = 0, looks towards +Y, and fits
into some 30 m; what drifts in the air has its middle at the origin."""
import math
import random

from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree

from . import afloat, beach, pickups, worlds
from .mesh import R, S, T, TAU, facing, rise
from .palette import blend, rgb
from .pickups import emblem, star_points, upright


def box(m, at, size, colour, power=9.0, **k):
    worlds.block(m, at, size, colour, power=power, segs=12, rings=4, **k)


def face(m, at, k=1.0):
    """Two eyes and a smile on a front that looks towards +Y."""
    x, y, z = at
    for s in (-1, 1):
        with m.at(T(x + 1.5 * k * s, y, z) @ R('X', -90) @ S(.55 * k, .8 * k, .35 * k)):
            m.lathe([(1, -.6), (0, 1)] if m.is_far else [(1, -.6), (.8, .6), (0, 1)], 'ink', segs=8 if m.is_far else 14, gloss=.4)
    m.tube([(x - k, y, z - 1.4 * k), (x, y + .15 * k, z - 1.9 * k), (x + k, y, z - 1.4 * k)], .2 * k, 'ink',
           **dict(n=3, sides=3, caps=0) if m.is_far else dict(n=7, sides=4, caps=1))


def plain_from_afar(draw, share=1):
    """It draws itself with few triangles for a far model, where colours matter that go with its edges, or with that
    share of its rows and columns."""
    draw.share_from_afar = share
    return draw


def whole(build, matrix=Matrix.Identity(4), part=None):
    """A model of another family as a landmark."""
    def draw(m):
        made = build()
        m.add(made[part] if part else made, matrix)
    return draw


def several(*parts):
    """parts: (landmark, matrix)"""
    def draw(m):
        for part, matrix in parts:
            with m.at(matrix):
                part(m)
    return draw


def tree(plant, height, seed=0):
    return lambda m: plant(m, (0, 0, 0), height, (.12, 0), seed, not m.is_far)


def crystals(colours, glow=.25):
    def draw(m):
        for i, (x, y, r, h) in enumerate(((0, -1, 4.4, 30), (-6, 2, 3.2, 19), (6, 1, 3.5, 22), (2, 6, 2.4, 12),
                                          (-4, -6, 2.8, 16))):
            with m.at(facing((x * .055, y * .055, 1), (x, y, -1))), m.tint(rise(0, 28, .3, .15)):
                m.lathe([(r * .75, 0), (r, h * .72), (0, h)], colours[i % len(colours)], segs=6, facet=True, gloss=.7,
                        glow=glow)
    return draw


# ------------------------------------------------------------------- beach and jungle
def beach_day(m):
    beach.parasol(m, (-3, -2, 0), 14, ('coral', 'white'), 9, 40)
    m.add(beach.beach_ball(), T(7, 6, 0) @ S(10))


def stone_head(m):
    stone, dark = '#C9C08E', '#9A9468'
    with m.tint(rise(0, 26, .3, .1)):
        worlds.block(m, (0, 0, -1), (17, 15, 23), stone, power=4.5)
        box(m, (0, 7, 14.6), (15, 3, 2.4), dark)
        box(m, (0, 7.6, 7.6), (4, 3.6, 7.4), stone, power=4)
        box(m, (0, 6.8, 3), (9, 2, 2), '#6B4A4A', power=4)
        for s in (-1, 1):
            m.ball((4.4 * s, 7.1, 12.4), (1.9, .8, 1.6), 'gem', segs=8, rings=4, glow=.7)
            m.ball((9.2 * s, 0, 9), (1.3, 2.8, 2.8), 'gold', segs=8, rings=4, gloss=.7)
        box(m, (0, 0, 18.6), (18, 16, 3), 'gold', gloss=.7)
    for i in range(5):
        with m.at(T(0, 0, 18) @ R('Y', (i - 2) * 27)):
            m.ball((0, 0, 9.5), (2.3, 1, 6.5), ('coral', 'mint', 'sun')[abs(i - 2)], segs=6, rings=4)


def ruin_gate(m):
    with m.tint(rise(0, 24, .3, .1)):
        for s in (-1, 1):
            for i in range(3):
                box(m, (8 * s + (i % 2) * .5, 0, 6.2 * i - .5), (6.4, 6.4, 6.8), ('#E8C98C', '#D3B070')[i % 2])
        box(m, (0, 0, 18), (26, 7.6, 4.4), '#F2DBA8')
        for x, length in ((-10, 9), (-3, 5), (4, 8), (10, 12)):
            m.tube([(x, 2, 22.6), (x, 4.1, 21), (x + .6, 4, 22 - length)], [1.3, 1, .5], 'leaf', n=4, sides=5, caps=1)
    with m.at(T(0, 0, 26.5) @ upright(True)):
        emblem(m, star_points(5.4, .7, 10), 0, 1.5, 'gold', 'gold_deep')
        m.ball((0, 0, 0), (3.6, 3.6, 1), 'gold_deep', segs=10, rings=3)


# ------------------------------------------------------------------- city
def spire(m):
    for i, w in enumerate((22, 16, 10)):
        box(m, (0, 0, 6.4 * i - .5), (w, w, 7), ('#6FB7FF', '#8CC8FF')[i % 2], gloss=.4)
        box(m, (0, 0, 6.4 * i + 2.4), (w + .3, w + .3, 1.8), '#FFF6C9', glow=.3)
    m.lathe([(4, 19), (2.4, 23), (.7, 26), (.3, 37)], 'white', segs=8, gloss=.6)
    m.ball((0, 0, 37), 1.3, 'coral', segs=7, rings=4, glow=.8)


def big_wheel(m):
    pieces, sides, segs, rings = (40, 6, 16, 5) if m.is_close else (24, 8, 12, 6)
    ring = [(14 * math.cos(TAU * j / pieces), 0, 17 + 14 * math.sin(TAU * j / pieces)) for j in range(pieces + 1)]
    m.sweep(ring, .8, 'berry', sides=sides, caps=0, gloss=.4)
    for i, (x, _, z) in enumerate(ring[:-1:pieces // 8]):
        m.sweep([(0, 0, 17), (x, 0, z)], .36, 'white', sides=4, caps=0)
        with m.at(T(x, 1, z - 1.4) @ R('X', -90)):              # roundest from the front
            m.ball((0, 0, 0), (2.3, 2.1, 2), ('sun', 'sky', 'mint', 'coral')[i % 4], segs=segs, rings=rings, gloss=.5)
    for s in (-1, 1):
        m.sweep([(7 * s, -1.5, 0), (0, -1, 17)], .9, 'white', sides=5, caps=0)
    with m.at(T(0, 0, 17) @ R('X', -90)):
        m.ball((0, 0, 0), 2.2, 'sun', segs=segs, rings=rings, glow=.3)


def clock_tower(m):
    box(m, (0, 0, -.5), (17, 17, 19), '#FF9A6B')
    with m.at(T(0, 0, 18) @ R('Z', 45)):
        m.lathe([(13.5, 0), (13.5, 1), (5, 7), (0, 16)], 'mint', segs=4, facet=True, gloss=.4)
    for turn in range(0, 360, 90):
        with m.at(R('Z', turn)):
            with m.at(T(0, 7.4, 10) @ R('X', -90)):             # out of the wall, which bulges
                m.lathe([(6, 0), (5.9, 1.4), (0, 1.7)], 'white', segs=32, glow=.4)
            m.sweep([(0, 9.2, 14.2), (0, 9.2, 10), (-3, 9.2, 8.8)], .45, 'ink', sides=4, caps=1 if m.is_close else 0)


def blimp(colour, band):
    def draw(m):
        with m.at(R('Y', 90)):
            fine = 2 if m.is_close else 1
            m.ball((0, 0, 0), (5.4, 5.4, 13), lambda i, j: band if i // fine in (3, 6) else colour, segs=8 + 4 * fine, rings=10 * fine,
                   crisp=True, gloss=.5, glow=.15)
        for turn in (0, 90):
            with m.at(T(-11.5, 0, 0) @ R('X', turn)):
                m.ball((0, 0, 0), (2.6, 5, .4), band, segs=16 if m.is_close else 8, rings=2, outline=True)
        box(m, (0, 0, -7), (6, 2.6, 2.4), 'white', glow=.3)
    return draw


# ------------------------------------------------------------------- ice
@plain_from_afar
def snowman(m):
    """With a horned helmet and a shield."""
    segs, rings = (8, 5) if m.is_far else (14, 7)
    with m.tint(rise(0, 26, .2)):
        m.ball((0, 0, 7), (9.5, 9, 8.4), 'white', segs=segs, rings=rings, gloss=.1)
        m.ball((0, 0, 19), 6.4, 'white', segs=segs, rings=rings, gloss=.1)
    with m.at(T(0, 0, 14.2)):
        m.torus(5.2, 1.4, 'coral', segs=8 if m.is_far else 12, sides=3 if m.is_far else 5)
    m.lathe([(6.3, 21.2), (6.4, 22.6), (4.8, 25.2), (0, 27)], lambda i, j: 'gold' if i == 0 else '#8FA3C8',
            segs=8 if m.is_far else 12, crisp=True, gloss=.7)
    for s in (-1, 1):
        m.tube([(5 * s, 0, 23.5), (9 * s, 0, 25.5), (9.4 * s, 0, 30.5)], [1.7, 1.3, .2], 'cream',
               n=3 if m.is_far else 5, sides=4 if m.is_far else 6, caps=0 if m.is_far else 1)
    face(m, (0, 6, 19.8), 1.3)
    m.sweep([(0, 6, 18.8), (0, 11, 18.4)], [1, .15], 'mango', sides=4 if m.is_far else 6, caps=0 if m.is_far else 1)
    with m.at(T(6, 8, 7) @ R('Z', -25) @ R('X', -90)):
        m.lathe([(5, 0), (4.8, .7), (1.2, 1), (0, 2)], lambda i, j: ('sky', 'sun')[j // 3 % 2] if i == 1 else 'gold',
                segs=12, crisp=True)


def log_house(*roof):
    """Under boards of two colours in turn, or under one sheet of snow."""
    rows = 4 if len(roof) > 1 else 1

    def slope(t, lift):
        return 12.5 * t + .66 * lift, 20 - 11 * t + .75 * lift

    def draw(m):
        for i in range(4):
            z, colour = 1.3 + 2.5 * i, ('wood', '#C47E3E')[i % 2]
            for s in (-1, 1):
                m.sweep([(-10.5, 7 * s, z), (10.5, 7 * s, z)], 1.45, colour, sides=12, caps=1)
                m.sweep([(8.5 * s, -9, z + 1), (8.5 * s, 9, z + 1)], 1.45, colour, sides=12, caps=1)
        if m.is_close:                                          # each board's lower edge lies on the next one
            side = [slope((i + j) / rows, .5 * j) for i in range(rows) for j in (0, 1)] + [slope(1, -.6)]
            around = [*side, (0, 19.2), *((-x, z) for x, z in side[:0:-1])]
            m.patch([[(x, y, z) for x, z in around] for y in (-9.6, -8.4, 8.4, 9.6)],  # corners inside the beams alone would shade it all
                    lambda i, j: roof[min(j, len(around) - 1 - j) // 2 % len(roof)], close=True, crisp=True, facet=True)
        else:
            m.cloth([[(x, y, z) for y in (-9.6, 9.6)] for x, z in ((-12.5, 9), (0, 20), (12.5, 9))], roof[0], facet=True)
        for y in (-7.4, 7.4):
            m.cloth([[(-10, y, 9.6), (10, y, 9.6)], [(0, y, 19.4)]], '#F0BE7C')
        for y in (-9.6, 9.6):
            m.sweep([(-13, y, 8.6), (2.4, y, 22.2)], .8, 'cream', sides=4, caps=1)
            m.sweep([(13, y, 8.6), (-2.4, y, 22.2)], .8, 'cream', sides=4, caps=1)
        box(m, (0, 8.6, 0), (4.6, 1.4, 7.4), '#6B3A24')
        worlds.dome(m, (0, 7.4, 13.4), (2, .6, 2), '#FFE08A', 24, 2, glow=.9)
    return draw


# ------------------------------------------------------------------- blossom, pirates, canyon, treasure
@plain_from_afar
def sky_lantern(m):
    segs, rings, sides, caps = (14, 6, 4, 1) if m.is_far else (28, 12, 10, 3)
    body = [(5 * math.cos(a), 4.4 * math.sin(a)) for a in (math.radians(134 * i / rings - 67) for i in range(rings + 1))]
    m.lathe(body, lambda i, j: ('#FF4A3D', '#FF7448')[j * 14 // segs % 2], segs=segs, crisp=True, glow=.55)
    for profile in ([(0, -4.6), (2.2, -4.6), (2.2, -3.8)], [(2.2, 3.8), (2.2, 4.6), (0, 4.6)]):
        m.lathe(profile, 'gold', segs=2 * sides, glow=.3)
    m.sweep([(0, 0, -4.6), (0, 0, -10)], [.15, .8], 'sun', sides=sides, caps=caps, glow=.4)


def skull_rock(m):
    bone, close = '#F4EBD8', m.is_close

    def bulge(at, size, colour, near, far, **k):
        """Half a ball close by; where edges collapse, a whole one keeps its shape better."""
        if close:
            worlds.dome(m, (at[0], at[1] - .2 * size[1], at[2]), (size[0], 1.2 * size[1], size[2]), colour, *near, **k)
        else:
            m.ball(at, size, colour, segs=far[0], rings=far[1], **k)
    with m.tint(rise(0, 22, .3, .05)):
        if close:                                               # up into the scarf
            with m.at(T(0, 0, 13) @ S(12, 11, 10.5)):
                m.lathe([(0, -1), *((math.cos(a), math.sin(a)) for a in (math.radians(12 * i - 72) for i in range(9)))], bone, segs=28, gloss=.1)
        else:
            m.ball((0, 0, 13), (12, 11, 10.5), bone, segs=28, rings=14, gloss=.1)
        worlds.block(m, (0, 3, -1), (13, 13, 8), bone, power=4, segs=24 if close else 12, rings=8 if close else 4)
    for s in (-1, 1):
        bulge((4.8 * s, 9, 12), (3.2, 1.8, 3.6), 'ink', (32, 3), (16, 10))
        bulge((4.8 * s, 10.6, 12), (.9, .9, .9), 'sun', (18, 2), (10, 7), glow=1)
    bulge((0, 9.4, 7.4), (1.2, 1, 1.6), 'ink', (18, 3), (10, 8))
    for x in (-3, 0, 3):
        m.sweep([(x, 9.5, .5), (x, 9.5, 4)], .3, 'ink', sides=6 if close else 4, caps=1)
    scarf = [(12.2, 16), (12, 17.6), (10.8, 20.1), (8.6, 22.3), (5.2, 23.9), (0, 24.6)]
    if close:
        scarf = [(10.2, 16.3), (12.2, 16), (12.1, 17.3), (11.4, 19.1), (10.2, 20.9), (8.4, 22.45), (5.9, 23.7), (3, 24.4), (0, 24.6)]
    m.lathe(scarf, 'coral', segs=34 if close else 28, gloss=.2)
    for z in (-3, 2):
        m.ball((14, -1, 16 + z * .6), (3.2, 1, 1.5), 'coral', segs=14 if close else 12, rings=8)


def fort(m):
    with m.tint(rise(0, 18, .3, .08)):
        m.lathe([(11.5, -1), (10.4, 6), (10, 12), (12, 13.4), (12, 15.4), (0, 15.4)],
                lambda i, j: '#B9B4CC' if i == 4 else ('#B9B4CC', '#A29CBB')[(i + j // 2) % 2], segs=24, crisp=True, gloss=.05)
        for j in range(6):
            with m.at(R('Z', 60 * j)):
                box(m, (10.4, 0, 15), (2.8, 5, 3.6), '#C9C4DA')
    m.sweep([(0, 4, 7), (0, 16, 9.5)], [2.8, 2.1], '#3A3560', sides=14, caps=1, gloss=.6)
    m.sweep([(0, 0, 15), (0, 0, 35)], .45, 'wood', sides=5, caps=1)
    m.cloth([[(x, math.sin(x * .5) * .5, z) for z in (34.5, 26)] for x in (0, 3, 6, 9, 13)], '#2F2B55')
    m.ball((6.4, 0, 30.8), (2.3, .9, 2.1), 'white', segs=14, rings=6, glow=.3)
    m.ball((6.4, 0, 28.8), (1.3, .8, 1), 'white', segs=10, rings=5, glow=.3)
    for s in (-1, 1):
        m.ball((6.4 + .95 * s, 0, 30.6), (.6, 1.1, .7), 'ink', segs=8, rings=5)


@plain_from_afar
def flying_ship(m):
    segs, rings = (12, 6) if m.is_far else (36, 12) if m.is_close else (24, 12)
    with m.at(T(0, 0, -9) @ R('Z', 70) @ S(.8)):
        m.add(worlds.plain_pirate_ship() if m.is_far else worlds.pirate_ship())
        with m.at(T(0, 0, 25) @ S(7.4, 13, 6.6)):               # rings lie closer where it bends more
            m.lathe([(math.cos(a), math.sin(a)) for a in (math.atan(.66 * math.tan(math.pi * (i / rings - .5))) for i in range(rings + 1))],
                    lambda i, j: ('coral', 'cream')[j * 12 // segs % 2], segs=segs, crisp=True, gloss=.3)


def cactus(m, at=(0, 0, 0), h=9.0, lean=None, seed=0, near=True):
    with m.at(Matrix.Translation(at) @ R('Z', seed * 50) @ S(h / 9)):
        sides = 20 if near == 'close' else 10 if near else 5
        ribs = lambda t, q: ('#3FB85C', '#2C9A55')[round(q * sides) * 10 // sides % 2]
        m.sweep([(0, 0, 0), (0, 0, 7.6)], 1.25, ribs, sides=sides, caps=4 if near == 'close' else 2 if near else 1, crisp=True, gloss=.15)
        elbow = ((1.7, .2), (2.65, 1.15)) if near == 'close' else ((2.3, .4),)
        for s, z in ((-1, 2.8), (1, 3.9)):
            m.tube([(0, 0, z), *((x * s, 0, z + up) for x, up in elbow), (2.7 * s, 0, z + 2.8)], .8, '#3FB85C',
                   n=(12 if h > 20 else 8) if near == 'close' else 5 if near else 3, sides=12 if near == 'close' else 7 if near else 4,
                   caps=3 if near == 'close' else 2 if near else 1, gloss=.15)


def bandit_cactus(m):
    """With a sombrero and a moustache."""
    cactus(m, h=30, near='close' if m.is_close else not m.is_far)
    with m.at(T(0, 0, 26.5) @ R('Y', 8)):
        m.lathe([(0, 0), (8, -.2), (11, 1.6), (8, .8), (4, 1.2), (3.4, 2.6), (2.2, 7), (0, 7.8)],
                lambda i, j: 'coral' if i in (1, 4) else 'sun', segs=32 if m.is_close else 14, crisp=True)
    eye, moustache = (dict(segs=12, rings=7), dict(n=8, sides=8, caps=2)) if m.is_close else (dict(segs=7, rings=4), dict(n=4, sides=5, caps=1))
    for s in (-1, 1):
        m.ball((1.6 * s, 3.8, 23.4), (.7, .5, 1), 'ink', **eye)
        m.tube([(0, 4.3, 21), (2.2 * s, 4.1, 20), (4.2 * s, 3.4, 21.2)], [.7, .9, .2], 'hair_black', **moustache)


def rock_arch(m):
    with m.tint(rise(0, 24, .25, .12)):
        m.tube([(-11, 0, -2), (-10, 0, 12), (-3, 0, 21), (6, 0, 20), (11, 0, 10), (11, 0, -2)], [5.6, 4, 3.4, 3, 4, 5.4],
               lambda t, q: ('#E2683A', '#F28E4E', '#C9502F')[int(t * 12.1) % 3], n=13, sides=7, caps=0, crisp=True,
               facet=True, gloss=.03, rim=.3)


def water_tank(m):
    segs = 28 if m.is_close else 14
    for x in (-1, 1):
        for y in (-1, 1):
            m.sweep([(7 * x, 7 * y, -1), (5 * x, 5 * y, 14)], .8, 'wood_deep', sides=5, caps=0)
        m.sweep([(6.8 * x, 6.8, 1), (-5.2 * x, 5.2, 12)], .5, 'wood', sides=4, caps=0)
    m.lathe([(0, 13), (8, 13), (8.5, 15), (8.6, 16), (8.6, 21), (8.5, 22), (8, 24)],
            lambda i, j: '#5A4A6A' if i in (2, 4) else ('wood', '#C47E3E')[j * 14 // segs % 2], segs=segs, crisp=True)
    m.lathe([(0, 23.6), (10, 23.6), (0, 30)], 'mint', segs=segs)
    with m.at(T(0, 8.5, 18.5) @ upright(True)):
        emblem(m, star_points(3.2, .55, 6), 0, .6, 'gold', 'gold_deep')


def volcano(m, is_awake=True):
    rng, segs = random.Random(4), 16
    runs = [rng.choice((9, 9, 2, 3, 1)) if j % 2 else 9 for j in range(segs)]
    with m.tint(rise(0, 24, .2, .2)):
        m.lathe([(17, -1), (13, 6), (9.6, 13), (7.4, 20), (7, 24), (5.4, 23)], '#5B4070', segs=32 if m.is_close else segs,
                facet=not m.is_close, gloss=.1)
    for j, run in enumerate(runs):
        if run < 9:
            with m.at(R('Z', 360 * j / segs)):
                line = [(6.6, 0, 24), (7.3, .3, 20), (9.5, -.4, 13), (12.9, .5, 6), (16, 0, .5)][:run + 2]
                if m.is_close:                                  # ends in a fat drop
                    m.tube([(6, 0, 23), *line[1:]], [1.5] * (run + 1) + [2], '#FF7A1A', n=4 * run + 5, sides=8, caps=3, glow=1)
                else:
                    m.sweep(line, 1.3, '#FF7A1A', sides=4, caps=1, glow=1)
    brim = [(7.6, 23.9), (7, 24.8), (4.6, 25.7)] if m.is_close else [(7.2, 24.6)]
    m.lathe([(6, 23.2), (7.5, 23.2), *brim, (0, 26)], '#FFB01F', segs=28 if m.is_close else 12, glow=1)
    for x, z, r in ((-2, 29, 1.7), (3, 32, 1.3), (-.5, 35, 1)) if is_awake else ():
        m.ball((x, 0, z), r, '#FFD23A', segs=16 if m.is_close else 10, rings=10 if m.is_close else 6, glow=1)


def hoard(m):
    """An open chest on a heap of gold."""
    chest = pickups.chest()
    with m.at(S(15, 14, 4)):
        m.lathe([(1, 0), (.87, .5), (.5, .87), (0, 1)], 'gold', segs=28, gloss=.8, glow=.45)
    with m.at(T(0, -1, 2) @ S(13)):
        m.add(chest['Base'])
        m.add(chest['Lid'][0], T(0, 0, -.06) @ T(*chest['Lid'][1]) @ R('X', 62))
    for i in range(7):
        with m.at(T(12 * math.cos(i * .55 - .1), 11 * math.sin(i * .55 - .1), 4) @ R('Z', i * 40) @ R('X', 60)):
            m.lathe([(0, -.35), (2.3, -.25), (2.3, .25), (1.6, .35), (1.5, .2), (0, .2)], 'gold_pale', segs=24 if m.is_close else 16,
                    gloss=.8, glow=.6)


# ------------------------------------------------------------------- sweets and woods
def cupcake(m):
    m.lathe([(8.6, -1), (12, 10)], lambda i, j: ('#7FE3D0', '#4FC9BE')[j % 2], segs=20, crisp=True, facet=True)
    for r, z in ((9.6, 11.4), (6.8, 15.8), (3.6, 19.8)):
        with m.at(T(0, 0, z)):
            colour = '#FFF3DC' if z == 15.8 else '#FF9CCB'
            if m.is_close:                                      # only what one sees of each ring
                m.lathe([(r + 3.3 * math.cos(a), 3.3 * math.sin(a)) for a in (math.radians(-75 + 24 * i) for i in range(8))], colour,
                        segs=36, gloss=.35)
            else:
                m.torus(r, 3.3, colour, segs=22, sides=10, gloss=.35)
    m.ball((0, 0, 24.4), 3.4, 'ruby', segs=20 if m.is_close else 10, rings=12 if m.is_close else 6, gloss=.9)
    with m.at(T(0, 10.7, 5.8) @ R('X', -17)):                  # its cup leans out
        face(m, (0, 0, 0), 1.5)


@plain_from_afar
def doughnut(m):
    segs, sides = (18, 6) if m.is_far else (32, 12)
    with m.at(R('X', -62)):
        m.torus(6, 3.2, lambda i, j: '#FF6FB5' if j < sides // 2 else '#F2B36B', segs=segs, sides=sides, crisp=True, gloss=.5)
        for i in range(10):
            with m.at(R('Z', i * 36) @ T(5 + i % 3, 0, 3.1) @ R('Z', i * 70)):
                if m.is_far:
                    m.patch([[(x, y, .1) for x in (-.9, .9)] for y in (-.35, .35)], ('white', 'sky', 'sun')[i % 3])
                    continue
                m.sweep([(-.7, 0, 0), (.7, 0, 0)], .3, ('white', 'sky', 'sun')[i % 3], sides=4, caps=1)


def tree_house(m):
    segs, rings = (22, 12) if m.is_close else (16, 9)
    m.tube([(0, 0, -1), (0, 0, 8), (0, 0, 20)], [6, 4, 3.4], 'wood_deep', n=5 if m.is_close else 3, sides=segs // 2, caps=0)
    m.lathe([(3, 5), (9.8, 8), (10, 8.7), (0, 9)], '#B97338', segs=segs)
    worlds.block(m, (0, 3, 9), (11, 10, 8), 'cream', power=9, segs=16, rings=8)
    for size, colour in ((2.5, 'wood_deep'), (1.9, 'sky')):
        worlds.dome(m, (1.9, 7.8, 13), (size, 3.1 - size, size), colour, segs, 2, glow=.4 if colour == 'sky' else 0)
    with m.at(T(-2.6, 7.9, 11.7) @ R('X', -90)):                # the door
        m.pillow((2.9, 5.4, .8), '#C9643C', power=5, segs=16, rings=4, gloss=.12, rim=.4)
    first, crowns = len(m.faces), [((x, y, z), (r, r, r * .85)) for x, y, z, r in ((-8, -2, 22, 8), (8, -2, 23, 8), (0, -3, 29, 9), (0, 4, 22, 6))]
    for i, (at, size) in enumerate(crowns):
        with m.tint(rise(14, 36, .35, .12)):
            m.ball(at, size, ('#5CC552', '#3FB04E')[i % 2], segs=segs, rings=rings, gloss=.06, rim=.4)
    if m.is_close:
        m.drop_inside(first, crowns)


def stump_with_axe(m):
    segs = 28 if m.is_close else 14
    foot = [(14.6, -1), (12.9, .6), (11.9, 2.6), (11.3, 5.4)] if m.is_close else [(14, -1), (11.6, 3)]
    m.lathe([*foot, (11, 10)], lambda i, j: ('#8A5230', '#74422A')[j % 2], segs=segs, crisp=True, facet=not m.is_close, gloss=.03)
    m.lathe([(r, 10) for r in (11, 10, 7.6, 6.8, 4.2, 3.4, 0)], lambda i, j: ('#D9A060', '#F7D59A')[i % 2], segs=segs, crisp=True)
    with m.at(T(-3, 0, 12) @ R('Y', -32)):
        m.sweep([(-3, 0, 2), (19, 0, 2)], 1.1, '#F0BE7C', sides=6, caps=1)
        box(m, (0, 0, -1), (5.6, 2.6, 6.4), 'coral', gloss=.6)
        box(m, (0, 0, -4.4), (7.6, 1.2, 4.6), '#E4ECF8', gloss=.8)


def logs(m, rows=3, r=3.6, length=11, segs=16):
    for row in range(rows):
        for i in range(rows - row):
            with m.at(T((i - (rows - row - 1) / 2) * r * 2, 0, r * (.8 + 1.72 * row)) @ R('X', 90)):
                m.lathe([(0, -length), (r * .8, -length), (r, -length), (r, length), (r * .8, length), (0, length)],
                        lambda a, b: '#F7D59A' if a in (0, 4) else ('#9A5C34', '#864D2C')[b % 2], segs=segs, crisp=True, gloss=.05)


def beaver(m):
    """On his pile of logs."""
    logs(m, 2, 4.4, 10)
    fur, (segs, rings) = '#B5703C', (24, 12) if m.is_close else (16, 9)
    with m.at(T(0, 2, 15)):
        m.ball((0, 0, 4), (5.4, 5, 5.6), fur, segs=segs, rings=rings)
        m.ball((0, 1, 12), (5, 4.6, 4.3), fur, segs=segs, rings=rings)
        with m.at(T(0, -3.4, 1.7) @ R('X', 76)):                # the tail lies behind him: upright, it looks like a hole in his back
            m.ball((0, 0, 5.2), (3.5, .9, 5.2), '#7A452B', segs=14, rings=9)
        m.ball((0, 5, 11), (2.4, 1.3, 1.5), '#F7D59A', segs=10, rings=7)
        m.ball((0, 6.1, 11.8), .8, 'ink', segs=6, rings=3)
        box(m, (0, 5.6, 8.2), (2, .6, 2), 'white', glow=.3)
        for s in (-1, 1):
            m.ball((2 * s, 4.9, 13.4), (.6, .4, .8), 'ink', segs=6, rings=4)
        m.lathe([(5.6, 14.1), (4.7, 14.5), (4.4, 16.2), (2.8, 17.7), (0, 18.2)], 'sun', segs=segs, gloss=.6)


def raft(m):
    for i in range(4):
        with m.at(T(i * 1.9 - 2.85, 0, -.4)):
            logs(m, 1, 1, 5, 9)
    m.sweep([(0, 0, 0), (0, 0, 8)], .2, 'wood', sides=4, caps=0)
    m.cloth([[(-2.6, .3, z), (0, 1, z), (2.6, .3, z)] for z in (7.6, 2.6)], 'coral')


def glow_cap(colour):
    """A toadstool that shines, less towards its rim: there one sees where the next one begins."""
    deep = [v * share for v, share in zip(rgb(colour), (.45, .45, .7))]

    def plant(m, at=(0, 0, 0), h=9.0, lean=None, seed=0, near=True):
        with m.at(Matrix.Translation(at) @ S(h / 9)):
            segs = (28 if h > 20 or near == 'close' else 20) if near else 14 if h > 20 else 11
            m.lathe([(1.5, -.3), (1, 2.5), (1.1, 5.6)], '#D9D2FF', segs=segs // 2 + 1, glow=.3)
            dome = lambda up: (5 * math.cos(up), 5.5 + 3.5 * math.sin(up))
            steps = (8 if segs > 20 else 6) if near else 3 if h > 20 else 2
            rim = (4.7, 5) if near else dome(0)
            m.lathe([(1, 5.6), rim], '#FFF3C4', segs=segs, gloss=.3, glow=.8)
            first, rows = len(m.faces), [rim] * bool(near) + [dome(math.pi / 2 * i / steps) for i in range(steps)] + [(0, 9)]
            m.lathe(rows, lambda i, j: blend(colour, deep, min(1, (9 - rows[i][1]) / 3.5) ** 2), segs=segs, gloss=.3, glow=.8)
            cap = BVHTree.FromPolygons(m.points, [face[0] for face in m.faces[first:]]) if segs > 20 else None
            for i in range(8 if near or h > 20 else 0):
                if near:
                    around, up, first = i * TAU / 8, (.31, 1.04)[i % 2], len(m.points)
                    m.spot((0, 0, 5.5), (5, 5, 3.5), (math.cos(around), math.sin(around), up), .8, 'white', segs=22 if cap else 14,
                           rings=2 if cap else 1, lift=.006, glow=1)
                    for n in range(first, len(m.points)) if cap else ():  # close to the cap's flat faces, for the same reason as below
                        place = cap.find_nearest(m.points[n])[0]
                        m.points[n] = place + (m.points[n] - place).normalized() * (.03 * h / 9)
                    continue
                # Flat on one of the dome's few faces, or one would see it stand off at the cap's outline.
                low, high = (Vector((r * math.cos(math.pi / segs), 0, z)) for r, z in
                             (dome(math.pi / 2 * (i % 2 + end) / steps) for end in (0, 1)))
                side, up = Vector((0, .8, 0)), (high - low).normalized() * .8
                middle = (low + high) / 2 + side.cross(up).normalized() * .06
                with m.at(R('Z', 360 / segs * (i * segs // 8 + .5))):
                    m.patch([[middle + side * math.cos(a) + up * math.sin(a) for a in (TAU * j / 7 for j in range(7))], [middle]],
                            'white', close=True, glow=1)
    return plant


def owl(m):
    body = (0, 0, 11), (9.6, 8.6, 12)
    with m.tint(rise(0, 24, .2, .1)):
        m.ball(*body, '#8A63E0', segs=16, rings=10, glow=.3)
    m.spot(*body, (0, 1, -.45), (6, 6.6), '#E6DCFF', segs=18, rings=2, lift=.03, glow=.4,
           thick=True, outline=True)
    first = len(m.faces)
    for s in (-1, 1):
        m.ball((3.8 * s, 6.6, 16), (3.6, 1.6, 3.6), '#FFE46B', segs=8, rings=14, glow=1)
        m.ball((3.6 * s, 8, 16), (1.6, .6, 1.8), 'ink', segs=8, rings=8)
        m.sweep([(4.6 * s, 0, 20), (8 * s, 0, 26)], [2.4, .2], '#6A45C4', sides=5, caps=1, glow=.3)
        wing = (9.2 * s, 0, 9), (2, 5, 7.6)
        m.ball(*wing, '#6A45C4', segs=14, rings=10, glow=.3)
        for row, places in enumerate(((-2.4, 0, 2.4), (-3.6, -1.2, 1.2, 3.6), (-4.6, -2.4, 0, 2.4, 4.6)) if m.is_close else ()):
            for y in places:
                m.spot(*wing, (2 * s, y, 2.6 * row - 3.6), (1.35, 2.2), ('#A586F0', '#8A63E0', '#6A45C4')[row], segs=12, lift=.05 + .04 * row, glow=.3)
    m.drop_inside(first, [body])
    m.sweep([(0, 8, 14), (0, 9.8, 11.6)], [1.2, .2], 'mango', sides=5, caps=1, glow=.6)


def windmill(m):
    with m.tint(rise(0, 22, .2, .05)):
        m.lathe([(8.6, -1), (8, 4), (5.6, 20)], lambda i, j: ('#C9503A', 'cream')[i], segs=10, crisp=True)
        m.lathe([(0, 19.6), (7, 19.6), (4.6, 24.6), (0, 27.4)], '#C9503A', segs=10)
    box(m, (0, 7.8, 0), (3.6, 1.6, 6), 'wood_deep')
    for turn in range(25, 360, 90):
        with m.at(T(0, 8.4, 20) @ R('Y', turn)):
            m.sweep([(0, 0, 0), (0, 0, 16)], .45, 'wood_deep', sides=4, caps=1)
            m.cloth([[(.3, 0, z), (4.6, 0, z)] for z in (4, 7, 10, 13, 16)], lambda i, j: ('white', '#FFD9A0')[i % 2],
                    crisp=True, glow=.25)
    m.ball((0, 7.6, 20), (1.5, 2, 1.5), 'sun', segs=7, rings=4)


# ------------------------------------------------------------------- films and the reef
def clapperboard(m):
    box(m, (0, 0, 0), (24, 3, 16), '#3A3560', power=14, glow=.4)
    for z, tilt in ((17.6, 0), (20.8, -20)):
        with m.at(T(-12, 0, z) @ R('Y', tilt)):
            m.sweep([(3 * i, 0, 0) for i in range(9)], 2, lambda t, q: ('white', 'berry')[round(t * 8) % 2], sides=4, caps=1,
                    crisp=True, glow=.7)
    with m.at(T(0, 1.5, 8) @ upright(True)):
        emblem(m, star_points(6, .5), 0, .8, 'gold', 'gold_deep', glow=.9)


def popcorn(m):
    rng = random.Random(3)
    m.lathe([(7.4, -1), (11, 20)], lambda i, j: ('coral', 'white')[j % 2], segs=16, crisp=True, facet=True, glow=.55)
    for i in range(14):
        r = 8.4 * math.sqrt(i / 13)
        m.ball((r * math.cos(i * 2.4), r * math.sin(i * 2.4), 26 - r * .6 + rng.uniform(-.6, .6)), 3.3,
               ('#FFF3C4', '#FFDD7A')[i % 3 == 0], segs=4 if m.is_far else 9, rings=2 if m.is_far else 5, glow=.55)


def film_camera(m):
    for turn in (30, 150, 270):
        with m.at(R('Z', turn)):
            m.sweep([(9, 0, -1), (0, 0, 12)], .7, 'gold', sides=3 if m.is_far else 5, caps=0, glow=.5)
    if m.is_far:
        with m.at(T(0, 0, 11) @ S(15, 7, 9) @ R('Z', 45)):
            m.lathe([(0, 0), (.7, 0), (.7, 1), (0, 1)], '#2FA8FF', segs=4, facet=True, gloss=.12, rim=.4, glow=.45)
    else:
        box(m, (0, 0, 11), (15, 7, 9), '#2FA8FF', glow=.45)
    with m.at(T(7, 0, 15.5) @ R('Y', 90)):
        m.lathe([(2, 0), (4.2, 7), (0, 6.6)] if m.is_far else [(2, 0), (2.2, 3), (4.2, 7), (0, 6.6)],
                lambda i, j: '#FFF6B8' if i == (1 if m.is_far else 2) else 'gold', segs=8 if m.is_far else 10, crisp=True, glow=.7)
    for x in (-5, 4.6):
        with m.at(T(x, 0, 24.4) @ R('X', 90)):
            if m.is_far:
                flat_reel(m)
                continue
            m.lathe([(0, -1.3), (1.2, -1.3), (3.8, -1.3), (4.9, -1.3), (4.9, 1.3), (3.8, 1.3), (1.2, 1.3), (0, 1.3)],
                    lambda i, j: '#3A3560' if i in (1, 5) and j % 2 else 'white', segs=12, crisp=True, glow=.55)


def flat_reel(m):
    """A white disc with its dark gaps laid on both faces."""
    m.lathe([(0, -1.3), (4.9, -1.3), (4.9, 1.3), (0, 1.3)], 'white', segs=12, facet=True, glow=.55)
    for turn in (0, 180):
        with m.at(R('X', turn)):
            for i in range(1, 12, 2):
                m.patch([[(r * math.cos(a), r * math.sin(a), 1.45) for a in (TAU * i / 12, TAU * (i + 1) / 12)]
                         for r in (3.8, 1.2)], '#3A3560', glow=.55)


def shining_star(m):
    """Thick in the middle and flat at the edge, whose darker band shows all round however it turns: stars that cover
    each other stay apart."""
    points = star_points(7, .5)
    for front in (True, False):
        with m.at(upright(front)):
            m.patch([[(x * q, y * q, z) for x, y in points] for q, z in ((1, 0), (.77, .4))] + [[(0, 0, 2.3)]],
                    lambda i, j: ('#E8690C', ('gold', '#FFD447')[j % 2])[i], close=True, crisp=True, gloss=.5, glow=.9, outline=True)


def coral_tree(colour):
    def plant(m, at=(0, 0, 0), h=9.0, lean=None, seed=0, near=True):
        with m.at(Matrix.Translation(at) @ R('Z', seed * 40) @ S(h / 9)), m.tint(rise(at[2], at[2] + h, .2, .2)):
            arms = ((0, 0, 0, 8.4), (1.5, -3, .6, 6.6), (2.2, 3.2, -.5, 7.2), (4.4, -1.7, -.8, 8.4), (1, 1.2, 2.4, 4.8),
                    (4.8, 1.6, .6, 8.8))
            stations, sides, caps = (8, 10, 3) if near == 'close' else (3, 4, 1) if not near else (4, 6, 2)
            if near is True and m.is_close:
                stations, sides, caps = (8, 8, 2) if h >= 14 else (6, 7, 2)
            for z, x, y, top in arms if near else arms[:3]:
                is_trunk = z == 0                               # the others start inside it
                m.tube([(0, 0, z), (x * .8, y * .8, z + (top - z) * .35), (x, y, top)], [.9, .8, .7] if is_trunk else [.45, .68, .6], colour,
                       n=2 if is_trunk else stations, sides=sides, caps=(0, caps) if near else caps, gloss=.2)
    return plant


@plain_from_afar
def clam(m):
    """Scallop shells, whose ribs run from the hinge to the rim."""
    ribs, points = 9, 2 if m.is_far else 3
    depths = ((1, 0),) if m.is_far else ((.18, -2.9), (.4, -3.9), (.64, -3.5), (.86, -2), (1, 0))

    def at(q, deep, j):
        a, out = TAU * (j / (ribs * points) * .9 + .05 - .25), math.sin(math.pi * (j % points) / points)
        return 13 * q * (1 + .07 * out) * math.cos(a), -1 + 12 * q * (1 + math.sin(a) * (1 + .07 * out)), deep - .7 * out * q

    def shell(belly):
        for colours, inside in ((('#B58CFF', '#9468F2'), False), (('#FFD3E8', '#FFA8D2'), True)):
            thick = belly * (1 if inside else 1.15)
            rows = [[(0, -1, 0)], *([at(q, deep * thick, j) for j in range(ribs * points + 1)] for q, deep in depths)]
            m.patch(rows, lambda i, j: colours[j // points % 2], crisp=True, flip=inside, gloss=.45, glow=.15 * inside)
    with m.at(T(0, -10, 4.4)):
        shell(1)
        with m.at(R('X', 72) @ R('Y', 180)):
            shell(1.9)                                          # round from its side and back too
    m.ball((0, 2, 6.6), 5.2, 'white', segs=8 if m.is_far else 20, rings=5 if m.is_far else 10, gloss=1, glow=.4)


@plain_from_afar
def jellyfish(m):
    if m.is_far:
        bell, arm = [(0, .2), (6.2, .2), (5.2, 3.1), (3.5, 5.1), (0, 6)], dict(n=5, sides=3, caps=0)
    else:
        bell = [(0, 0), (5.5, -.6), (6.1, -.25), (6.25, .35), (6, 1.5), (5.4, 3.1), (4.2, 4.6), (2.5, 5.6), (0, 6)]
        arm = dict(n=10, sides=6, caps=1)
    m.lathe(bell, '#FF9CE0', segs=12 if m.is_far else 24, gloss=.7, glow=.45)
    for i in range(5):
        with m.at(R('Z', i * 72)):
            m.tube([(3.2, 0, 0), (3.9, .9, -4), (3, -.9, -8), (3.7, .5, -12)], [.8, .7, .55, .25], '#D9B8FF', glow=.45, **arm)
    with m.at(T(0, 5.2, 3.1) @ R('X', 22)):                  # leans back with the bell
        face(m, (0, 0, 0))


def balloon(*colours):
    return whole(afloat.balloon(colours), S(1.3))
