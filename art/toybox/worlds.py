"""What tells one world from another: trees, landmarks, toy buildings. Every piece stands on z = 0 with its middle over
the origin, as one mesh, and looks towards +Y."""
import math
import random

from mathutils import Matrix, Vector

from .beach import finish_island
from .land import cushion, islet, palm, shallows
from .mesh import Model, R, S, T, TAU, facing, rad, rise, through_points
from .pickups import emblem, star_points, upright


# ------------------------------------------------------------------- trees: (model, place, height, lean, seed, near)
def crown_tree(colours, flowers=None, tall=(16, 8)):
    """A bent trunk under a heap of soft balls: cherry, autumn and forest trees. tall: columns and rows of each ball, when tall and close."""
    def plant(m, at=(0, 0, 0), h=9.0, lean=(.1, 0), seed=0, near=True):
        rng, a, first = random.Random(seed), Vector(at), len(m.faces)
        top = a + Vector((lean[0] * h * .45, lean[1] * h * .45, h * .55))
        m.tube([a, a + Vector((0, 0, h * .25)), top], [.060 * h, .042 * h, .036 * h], 'wood_deep', n=5 if near else 2,
               sides=7 if near else 4, caps=0, gloss=.05)
        is_whole = near or m.is_far
        balls, heap = 5 if is_whole else 3, []
        if m.is_far:                                            # few, but round: thinned-out balls look like cut stones
            segs, rings = (8, 5) if h > 13 else (7, 4)
        else:
            segs, rings = (6, 4) if not near else (18, 10) if near == 'close' else (tall if m.is_close else (16, 8)) if h > 20 else (14, 6)
        for i in range(balls):
            d = TAU * i / max(1, balls - 1) + rng.uniform(-.3, .3)
            q, z = (.0, .32) if i == balls - 1 else (.20, .12 + .05 * (i % 2))
            p = top + Vector((q * h * math.cos(d), q * h * math.sin(d), z * h))
            r = h * (.25 if i == balls - 1 else .215) * rng.uniform(.92, 1.08) * (1 if is_whole else 1.18)
            with m.tint(rise(top.z - .05 * h, top.z + .55 * h, .35, .12)):
                m.ball(p, (r, r, r * .86), colours[i % len(colours)], segs=segs, rings=rings, gloss=.06, rim=.4)
            heap.append((p, (r, r, r * .86)))
            if flowers and near:
                m.spot(p, (r, r, r * .86), (math.cos(d), math.sin(d), .7), r * .2, lambda i, j: (flowers, 'sun')[i], segs=15,
                       lift=.035, glow=.5, shape=lambda a: 1 if round(a * 15 / TAU) % 3 else .5)
        if is_whole:
            m.drop_inside(first, heap)
    return plant


def fir(m, at=(0, 0, 0), h=9.0, lean=None, seed=0, near=True):
    a, segs = Vector(at), 20 if near == 'close' else 10 if near else 6
    m.sweep([a, a + Vector((0, 0, h * .3))], .045 * h, 'wood_deep', sides=6 if near else 4, caps=0)
    for i, (z, r) in enumerate(((.16, .27), (.38, .215), (.60, .15))):
        with m.at(Matrix.Translation(a + Vector((0, 0, h * z))) @ R('Z', 18 * i)):
            m.lathe([(0, .05 * h), (r * h, 0), (r * h * .55, .16 * h), (0, .38 * h)],
                    lambda i, j: ('#1C7A46', '#2FA35A', '#49BF68')[i], segs=segs, crisp=True, gloss=.05)


def lollipop(m, at=(0, 0, 0), h=9.0, lean=(0, 0), seed=0, near=True):
    """A striped stick with a swirl."""
    a, pairs = Vector(at), (('berry', 'white'), ('sky', 'white'), ('mint', '#FFF3DC'), ('grape', '#FFD3F0'))
    colours, r, segs = pairs[seed % 4], h * .26, 36 if near == 'close' else 24 if near else 12
    m.sweep([a + Vector((0, 0, h * .74 * t)) for t in (0, .25, .5, .75, 1)], .028 * h,
            lambda t, q: 'white' if int(t * 4 + .1) % 2 else '#FFB3DA', sides=10 if near == 'close' else 6 if near else 4, caps=0,
            crisp=True)
    with m.at(Matrix.Translation(a + Vector((0, 0, h * .74))) @ R('Z', seed * 47 % 60 - 30) @ R('X', 90)):
        side = ((0, .2),)
        if near:
            steps = (.97, .89, .79, .69, .58, .47, .36, .25, .14, 0) if near == 'close' else (.96, .8, .6, .4, .2, 0)
            side = [(q, .24 * math.sqrt(1 - q ** 4)) for q in steps]
        rows = [(q, -z) for q, z in reversed(side)] + ([(1, 0)] if near in (False, 'close') else []) + list(side)
        swirl = [[(r * q * math.cos(a), r * q * math.sin(a), r * z) for a in (TAU * j / segs + 1.5 * q for j in range(segs if q else 1))]
                 for q, z in rows]
        m.patch(swirl, lambda i, j: colours[j * 6 // segs % 2], close=True, crisp=True, gloss=.6, outline=not near)


def block(m, at, size, colour, power=7.0, segs=16, rings=6, **k):
    """Rounded box that stands on `at`."""
    with m.at(Matrix.Translation(Vector(at) + Vector((0, 0, size[2] / 2)))):
        m.pillow(size, colour, power=power, segs=segs, rings=rings, **{'gloss': .12, 'rim': .4, **k})


# ------------------------------------------------------------------- landmarks
def temple():
    """Stepped pyramid with a stair and a friendly stone face."""
    m = Model()
    with m.tint(rise(0, 26, .25, .08)):
        for i in range(4):
            w = 30 - 6.6 * i
            block(m, (0, 0, 5.0 * i - (.4 if i else 0)), (w, w, 5.6), ('#E8C98C', '#DDB676')[i % 2], segs=20)
        block(m, (0, 0, 19.2), (7.6, 7.6, 5.4), '#F2DBA8')
        block(m, (0, 0, 24.0), (10, 10, 1.9), 'coral')
        for i in range(10):                                       # stairs up the front
            block(m, (0, 15.4 - 1.12 * i, 0), (6.4, 1.9, 1.9 * (i + 1)), '#FBEBC6', segs=8, rings=4)
    for s in (-1, 1):
        m.ball((1.7 * s, 3.85, 22.4), (.8, .3, .95), 'ink', segs=9, rings=6)
        m.ball((1.55 * s, 4.1, 22.8), .25, 'white', segs=6, rings=4, glow=1)
        for y in (-1, 1):
            with m.at(T(11.8 * s, 11.8 * y, 5.0)):
                m.lathe([(1.0, 0), (.8, 2.6), (1.5, 3.2), (1.1, 3.6), (0, 3.6)], 'grape', segs=8, gloss=.2)
                m.ball((0, 0, 4.3), (.9, .9, 1.2), 'mango', segs=8, rings=5, glow=.6)
    return m


def pagoda():
    """Five sweeping roofs, whose golden eaves stay from afar."""
    m = Model()
    segs = 8 if m.is_far else 16
    with m.tint(rise(0, 30, .2, .06)):
        if m.is_far:
            with m.at(R('Z', 45)):
                m.lathe([(10.2, 0), (10.2, 1.6), (0, 1.6)], '#D9CBE8', segs=4, facet=True, gloss=.12, rim=.4)
        else:
            block(m, (0, 0, 0), (15, 15, 1.6), '#D9CBE8')
        z = 1.4
        for i in range(5):
            w = 10.4 - 1.5 * i
            if m.is_far:                                        # in the tones that the baked shade gives the others
                with m.at(R('Z', 45)):
                    m.lathe([(w * .68, z - .4), (w * .68, z + 4.2)], '#F6EBD2' if i % 2 else '#F4D0A8', segs=4,
                            facet=True, gloss=.12, rim=.4)
            else:
                block(m, (0, 0, z), (w, w, 4.2), 'cream' if i % 2 else '#FFE3C0', segs=12, rings=4)
            r = w * .92
            rows = []
            for q, up in ((.80, -.1), (1.06, .0), (.98, .42), *([] if m.is_far else [(.60, 1.15)]), (.30, 1.9)):
                rows.append([(r * q * (1 + .20 * abs(math.sin(2 * TAU * j / segs)) ** 3 * (q > .7))
                              * math.cos(TAU * (j + .0) / segs),
                              r * q * (1 + .20 * abs(math.sin(2 * TAU * j / segs)) ** 3 * (q > .7))
                              * math.sin(TAU * j / segs),
                              z + 3.9 + up + (.9 * abs(math.sin(2 * TAU * j / segs)) ** 3 if q > .7 else 0))
                             for j in range(segs)])
            if i == 4:                                          # nothing stands on it
                rows.append([(0, 0, z + 6.2)])
            m.patch(rows, lambda i_, j: 'sun' if i_ == 1 else 'coral', close=True, crisp=True, gloss=.3)
            z += 4.9
        m.lathe([(.7, z - .8), (.35, z + .6), (.6, z + 1.2), (.2, z + 2), (.28, z + 2.6), (0, z + 4.2)][::3 if m.is_far else 1],
                'gold', segs=4 if m.is_far else 8, gloss=.8, glow=.2)
    return m


def torii():
    """A gate to ride or fly through, 13 m wide."""
    m = Model()
    with m.tint(rise(0, 14, .25, .05)):
        for s in (-1, 1):
            m.sweep([(5.4 * s, 0, 0), (5.0 * s, 0, 11.4)], [.85, .70], 'coral', sides=12, caps=0, gloss=.35)
            with m.at(T(5.4 * s, 0, 0)):
                m.lathe([(1.25, 0), (1.2, .9), (.95, 1.2)], '#3A2F6B', segs=12, gloss=.3)
        m.sweep([(-6.4, 0, 8.6), (6.4, 0, 8.6)], .52, 'coral', sides=8, caps=2, gloss=.35)
        m.tube([(-8.4, 0, 12.7), (-4, 0, 11.7), (4, 0, 11.7), (8.4, 0, 12.7)], [.70, .78, .78, .70], 'coral', n=11,
               sides=8, caps=2, gloss=.35)
        m.tube([(-8.9, 0, 13.5), (-4, 0, 12.5), (4, 0, 12.5), (8.9, 0, 13.5)], [.55, .62, .62, .55], '#3A2F6B', n=11,
               sides=8, caps=2, gloss=.35)
        block(m, (0, 0, 9.0), (1.5, .9, 2.2), 'sun')
    return m


def dome(m, at, size, colour, segs, rings, **k):
    """Half a ball, open at its back, that looks towards +Y."""
    with m.at(T(*at) @ S(*size) @ R('X', -90)):
        m.lathe([(math.cos(TAU / 4 * i / rings), math.sin(TAU / 4 * i / rings)) for i in range(rings)] + [(0, 1)], colour, segs=segs, **k)


def ship(m, hull, band, sail, stripe, k=1.0):
    """A fat toy ship's hull along Y with a mast and a bellied square sail."""
    smooth = lambda keys, n: [through_points([Vector(key) for key in keys], i / n) for i in range(n + 1)] if m.is_close else keys
    keel = .45 if m.is_close else 0                             # bent upwards
    stations = smooth(((-9.4, 1.2, 3.6, 8.2), (-7.6, 2.8, 1.2, 6.2), (-4, 3.7, keel, 4.9), (0, 3.9, 0, 4.5), (4, 3.5, keel, 4.9),
                       (7.6, 2.2, 1.0, 6.3), (9.6, .5, 3.6, 8.6)), 17)
    rows = [[(-w, y, high), *smooth(((-w * 1.05, y, high * .7 + low * .3), (-w * .75, y, low * .8 + high * .15), (0, y, low),
                                     (w * .75, y, low * .8 + high * .15), (w * 1.05, y, high * .7 + low * .3)), 8),
             (w, y, high)] for y, w, low, high in stations]
    with m.tint(rise(0, 9, .3, .05)):
        m.patch([[(0, -9.7, 6.0)], *rows, [(0, 9.9, 6.4)]], lambda i, j: band if j in (0, len(rows[0]) - 2) else hull, flip=True,
                crisp=True, gloss=.3)
        m.patch([[(-w * .97, y, high - .7), (w * .97, y, high - .7)] for y, w, low, high in stations], '#F0BE7C',
                gloss=.1)
    m.sweep([(0, .5, 3.6), (0, .5, 19.5)], [.42, .28], 'wood', sides=8, caps=1)
    m.sweep([(-5.4, .7, 17.2), (5.4, .7, 17.2)], .24, 'wood', sides=6, caps=1)
    sheet = [[(-5.1 + 10.2 * i / 8, .9 + 2.0 * math.sin(math.pi * i / 8) ** .8 * math.sin(math.pi * (.15 + .75 * q)),
               17.0 - 9.6 * q) for i in range(9)] for q in (0, .25, .5, .75, 1)]
    m.cloth(sheet, lambda i, j: stripe if (j // 2) % 2 else sail, crisp=True, gloss=.08, glow=.08)


def longship():
    """Dragon head at the bow, shields along the sides."""
    m = Model()
    ship(m, 'wood', 'wood_deep', 'white', 'coral')
    m.tube([(0, 9.2, 7.2), (0, 10.3, 9.6), (0, 10.2, 12.0), (0, 11.4, 13.0)], [.75, .70, .62, .55], 'mint', n=8,
           sides=9, caps=1, gloss=.4)
    m.ball((0, 11.6, 13.1), (.95, 1.35, .85), 'mint', segs=12, rings=7, gloss=.4)
    for s in (-1, 1):
        m.ball((.62 * s, 12.0, 13.65), .34, 'white', segs=8, rings=6, gloss=.4)
        m.ball((.70 * s, 12.28, 13.68), .18, 'ink', segs=7, rings=5)
        m.sweep([(.35 * s, 10.9, 13.7), (.6 * s, 10.4, 14.6)], [.20, .03], 'sun', sides=5, caps=1)
        for i, c in enumerate(('sun', 'sky', 'coral', 'white', 'sun', 'sky')):
            y = -5.5 + 2.2 * i
            w = 3.95 - .03 * y * y
            with m.at(T(w * s, y, 4.3) @ R('Y', 90 * s)):
                m.lathe([(1.05, -.1), (1.0, .16), (.38, .20), (.30, .42), (0, .48)],
                        lambda a, b, c=c: ('gold', c, 'gold', 'gold')[a], segs=12, crisp=True, gloss=.4)
    return m


def pirate_ship():
    """High stern with lit windows, a smiling skull on the sail."""
    m = Model()
    ship(m, '#8C5A3C', 'sun', '#2F2B55', '#3B3670')
    block(m, (0, -7.05, 4.6), (5.6, 5.7, 4.6), '#A56A45')
    block(m, (0, -6.9, 9.0), (6.2, 6.1, .8), 'sun', rings=4)
    with m.at(R('Z', 180)):
        for x in (-1.5, 0, 1.5):
            dome(m, (x, 9.88, 7.0), (.55, .18, .75), '#FFE08A', 14, 2, glow=.9)
    for s in (-1, 1):
        for y in (-2, 1, 4):
            with m.at(T(4.0 * s - .03 * y * y * s, y, 2.9) @ R('Z', -90 * s)):
                dome(m, (0, 0, 0), (.62, .34, .62), 'ink', 14, 2, gloss=.4)
    dome(m, (0, 2.95, 12.8), (1.75, .49, 1.6), 'white', 18, 3, gloss=.2, glow=.2)
    dome(m, (0, 2.9, 11.3), (1.0, .46, .75), 'white', 14, 2, gloss=.2, glow=.2)
    for s in (-1, 1):
        dome(m, (.68 * s, 3.40, 12.7), (.44, .14, .52), 'ink', 14, 2)
        m.sweep([(2.3 * s, 2.75, 10.2), (-2.3 * s, 2.75, 9.0)], .22, 'white', sides=6, caps=2, glow=.2)
    m.sweep([(0, 9.2, 7.6), (0, 13.4, 10.0)], [.34, .16], 'wood', sides=7, caps=1)
    return m


def plain_pirate_ship():
    """The same with the fewest triangles that still show its golden rail and its skull."""
    m = Model()
    stations = ((-9.4, 1.2, 3.6, 8.2), (-7.6, 2.8, 1.2, 6.2), (-4, 3.7, 0, 4.9), (4, 3.5, 0, 4.9), (7.6, 2.2, 1.0, 6.3),
                (9.6, .5, 3.6, 8.6))
    half = [[(w, y, high), (w * 1.05, y, high * .7 + low * .3), (w * .75, y, low * .8 + high * .15)] for y, w, low, high in stations]
    rows = [[*((-x, y, z) for x, y, z in side), *side[::-1]] for side in half]
    with m.tint(rise(0, 9, .3, .05)):
        m.patch([[(0, -9.7, 6.0)], *rows, [(0, 9.9, 6.4)]], lambda i, j: 'sun' if j in (0, 4) else '#8C5A3C', flip=True,
                crisp=True, gloss=.3)
        m.patch([[(-w * .97, y, high - .7), (w * .97, y, high - .7)] for y, w, low, high in stations], '#F0BE7C', gloss=.1)
    with m.at(T(0, -7, 0) @ R('Z', 45)):
        m.lathe([(0, 4.6), (3.9, 4.6), (3.9, 8.8), (4.3, 9.8), (0, 9.8)], lambda i, j: 'sun' if i > 1 else '#A56A45', segs=4,
                crisp=True, facet=True)
    m.sweep([(0, .5, 3.6), (0, .5, 19.5)], [.6, .45], 'wood', sides=4, caps=0)
    m.sweep([(0, 9.2, 7.6), (0, 13.4, 10.0)], [.5, .3], 'wood', sides=3, caps=0)
    sheet = [[(-5.1, .9, z), (-2, .9 + belly, z), (2, .9 + belly, z), (5.1, .9, z)]
             for z, belly in ((17, .8), (14.6, 1.5), (9.8, 1.4), (7.4, .5))]
    m.cloth(sheet, lambda i, j: '#3B3670' if j == 1 else '#2F2B55', crisp=True, gloss=.08, glow=.08)
    for s in (-1, 1):                                           # bones, skull and eyes lie flat, each a little before the last
        m.patch([[(x * s, 2.65, z + d) for d in (.3, -.3)] for x, z in ((-2.3, 9), (2.3, 10.2))], 'white', flip=s > 0, glow=.2)
        m.patch([[(.8 * s + x, 3.1, 12.8 + z) for x in (-w, w)] for w, z in ((.25, -.65), (.5, 0), (.25, .65))], 'ink', flip=True)
    skull = ((.8, 10.6), (.95, 11.5), (1.8, 12.2), (1.95, 13.2), (1.3, 14.3), (.45, 14.7))
    m.patch([[(x, 2.8, z) for x, z in (*skull, *((-x, z) for x, z in skull[::-1]))], [(0, 3, 12.9)]], 'white', close=True, flip=True,
            glow=.2)
    return m


def ice_cream():
    """Three scoops in a cone that stands on its wafer plate."""
    m = Model()
    m.lathe([(0, 0), (8.4, 0), (8.9, .6), (8.4, 1.3), (0, 1.3)], '#F2B36B', segs=24, gloss=.1)
    m.lathe([(2.3, 1.0), (3.2, 4), (5.2, 12.4), (5.8, 12.8), (5.9, 14.2), (5.2, 14.5)],
            lambda i, j: ('#F0AE62', '#DF9448')[(j + i) % 2] if i < 2 else '#F7C27F', segs=18, crisp=True, gloss=.1)
    for x, z, r, c in ((-2.3, 16.6, 4.4, '#FF8CC0'), (2.6, 16.9, 4.2, '#8CEBD2'), (0, 21.4, 4.3, '#FFF3DC')):
        with m.tint(rise(z - r, z + r, .2, .06)):
            m.ball((x, 0, z), (r, r * 1.02, r * .94), c, segs=18, rings=11, gloss=.35)
            m.sweep([(x + r * 1.0 * math.cos(TAU * j / 12), r * 1.02 * math.sin(TAU * j / 12),
                      z - r * .42 - .25 * (j % 2)) for j in range(13)], [r * .17] * 13, c, sides=6, caps=0, gloss=.35)
    m.ball((0, 0, 26.3), 1.5, 'ruby', segs=12, rings=8, gloss=.9)
    m.sweep([(0, 0, 27.4), (.5, 0, 28.9), (1.5, 0, 29.7)], .16, 'leaf_deep', sides=5, caps=1)
    for i in range(14):
        a, b = i * 2.4, .25 + .5 * (i % 3) / 3
        p = Vector((4.3 * math.cos(a) * math.cos(b), 4.35 * math.sin(a) * math.cos(b), 21.4 + 4.05 * math.sin(b)))
        d = Vector((-math.sin(a), math.cos(a), .4)) * .5
        m.sweep([p - d, p + d], .18, ('coral', 'sky', 'sun', 'grape')[i % 4], sides=4, caps=1, gloss=.4)
    for s in (-1, 1):
        m.ball((1.35 * s, 4.05, 21.8), (.45, .24, .66), 'ink', segs=9, rings=6, gloss=.3)
    m.tube([(-.7, 4.12, 20.6), (0, 4.22, 20.2), (.7, 4.12, 20.6)], .13, 'ink', n=5, sides=4, caps=1)
    return m


def mushroom_house():
    """Spotted cap, round door, chimney."""
    m, cap = Model(), [Vector(p) for p in ((7.6, 8), (8.5, 8.8), (8.2, 10.8), (6.4, 13.6), (3.4, 15.4), (0, 16))]
    slope, rows = lambda t: through_points(cap, t), 11 if m.is_close else 5
    with m.tint(rise(0, 14, .2, .05)):
        m.lathe([(5.1, -.4), (4.6, 2), (4.12, 4.6), (3.8, 7), (3.7, 9.0)], '#FFF0D6', segs=24, gloss=.1)
        m.lathe([(3.4, 8.6), *(slope(i / rows) for i in range(rows)), (0, 16)],
                lambda i, j: '#FFD9C2' if i == 0 else 'coral', segs=28 if m.is_close else 24, crisp=True, gloss=.4)
    for i in range(11):
        share = (.31, .53, .71)[i % 3]
        (r, z), along = slope(share), slope(share + .02) - slope(share - .02)
        with m.at(R('Z', math.degrees(i * 2.4)) @ facing((along.y, 0, -along.x), (r, 0, z))):
            m.lathe([(1.2, -.3), (1.0, .1), (0, .2)], 'white', segs=18 if m.is_close else 10, gloss=.2)
    with m.at(T(0, 4.4, 2.2) @ R('X', 11)):                     # the door leans as the stalk does
        dome(m, (0, 0, 0), (1.6, .5, 3), 'wood_deep', 24, 3, gloss=.2)
        m.ball((.8, .45, .2), .22, 'gold', segs=8, rings=5, gloss=.8)
    for s in (-1, 1):
        with m.at(T(2.75 * s, 3.15, 5.9) @ R('Z', -41 * s)):
            dome(m, (0, 0, 0), (.95, .25, .95), '#FFE08A', 20, 2, glow=.8)
            m.sweep([(.95 * math.cos(TAU * j / 20), .12, .95 * math.sin(TAU * j / 20)) for j in range(21)], .17, 'wood',
                    sides=5, caps=0)
    with m.at(T(-4, -2.7, 0)):
        m.lathe([(.9, 11), (.9, 15.2), (1.25, 15.2), (1.25, 16), (.7, 16), (0, 15.7)], lambda i, j: ('rock', 'rock', 'cream', 'cream', 'ink')[i],
                segs=14, crisp=True)
    return m


def pumpkin():
    """A grinning pumpkin house, 16 m across."""
    m, segs = Model(), 32
    with m.tint(rise(0, 12, .3, .08)):
        rows = [[(0, 0, 0)]]
        for i in range(1, 9):
            a = math.pi * i / 9 - math.pi / 2
            rows.append([(8 * math.cos(a) ** .8 * (1 + .09 * abs(math.cos(4 * TAU * j / segs)) ** .6)
                          * math.cos(TAU * j / segs),
                          8 * math.cos(a) ** .8 * (1 + .09 * abs(math.cos(4 * TAU * j / segs)) ** .6)
                          * math.sin(TAU * j / segs), 5.6 + 5.6 * math.sin(a)) for j in range(segs)])
        m.patch([*rows, [(0, 0, 10.6)]], lambda i, j: ('#FF8A1F', '#FF9D35')[(j // 4) % 2], close=True, gloss=.3)
    m.tube([(0, 0, 10.3), (.3, 0, 12.2), (1.6, 0, 13.6)], [1.1, .8, .6], 'leaf_deep', n=5, sides=8, caps=1, gloss=.2)
    m.tube([(.4, 0, 11.2), (2.6, 1.0, 11.6), (4.6, 2.0, 10.9)], [.2, 1.1, .1], 'leaf', n=6, sides=6, caps=1, flat=.25,
           gloss=.2)
    for s in (-1, 1):
        m.ball((2.9 * s, 7.75, 7.2), (1.15, .5, 1.35), '#FFE46B', segs=10, rings=7, glow=.9)
    m.tube([(-3.6, 7.45, 4.3), (-1.8, 8.5, 3.1), (1.8, 8.5, 3.1), (3.6, 7.45, 4.3)], [.35, .75, .75, .35], '#FFE46B',
           n=9, sides=7, caps=1, glow=.9)
    return m


def star_statue():
    """A golden star on a stage with two searchlights."""
    m = Model()
    for r, z, c in ((10, 0, 'grape'), (7.6, 1.4, 'berry'), (5.2, 2.8, 'sun')):
        with m.at(T(0, 0, z)):
            m.lathe([(r, 0), (r + .25, .35), (r + .1, 1.2), (r - .4, 1.6), (0, 1.6)], c, segs=28, gloss=.4)
    for s in (1, -1):
        with m.at(T(0, .0, 12.6) @ upright(s > 0)), m.tint(rise(4, 21, .2, .06)):
            emblem(m, star_points(8.4, .52), 0, 2.2, 'gold', 'gold_deep', gloss=.8, glow=.2, outline=True)
    for s in (-1, 1):
        m.ball((1.5 * s, 2.3, 13.2), (.6, .35, .95), 'ink', segs=9, rings=6, gloss=.4)
        with m.at(T(8.2 * s, 1.5, 1.6) @ R('Y', 22 * s) @ R('X', -14)):
            m.lathe([(.8, 0), (1.1, 2.4), (1.5, 2.7), (1.5, 3.0), (0, 2.8)],
                    lambda i, j: ('#4A46A8', '#4A46A8', 'white', '#FFF6B8')[i], segs=12, crisp=True, gloss=.5, glow=.2)
    m.tube([(-1.1, 2.5, 11.0), (0, 2.6, 10.4), (1.1, 2.5, 11.0)], .22, 'ink', n=5, sides=5, caps=1)
    return m


ARMS = (1, .1, .1, 1, .45, 1, .45, 1)  # how high an octopus lifts them: those before its face stay low


def octopus():
    """A giant that rises from the sea, with a tiny hat."""
    if Model().is_far:
        return octopus_from_afar()
    m, skin = Model(), '#FF7A5C'
    with m.tint(rise(0, 24, .3, .06)):
        with m.at(S(1, .93, 1)):
            head = [(8.2 * math.cos(a), 13.5 + 8.6 * math.sin(a)) for a in (rad(-32 + 122 * i / 8) for i in range(8))]
            m.lathe([(8.8, 0), (7.0, 2.6), (6.3, 5.8), *head, (0, 22.1)], skin, segs=24, gloss=.5)
        for i, lift in enumerate(ARMS):
            a = TAU * (i + .5) / 8
            out, side = Vector((math.cos(a), math.sin(a), 0)), Vector((-math.sin(a), math.cos(a), 0))
            line = [out * 5.4 + Vector((0, 0, 3.6)), out * 10.2 + Vector((0, 0, 1.2)),
                    out * 14.2 + Vector((0, 0, 2.2 + 2 * lift)),
                    out * 15.8 + side * 1.2 + Vector((0, 0, 5.4 + 4 * lift)),
                    out * 14.8 + side * 2.6 + Vector((0, 0, 8 + 5 * lift))]
            m.tube(line, [2.6, 2.1, 1.6, 1.1, .5], skin, n=11, sides=8, caps=(0, 1), gloss=.45)
    for s in (-1, 1):
        dome(m, (3.0 * s, 6.6, 14.2), (1.9, 1.0, 2.5), 'white', 20, 4, gloss=.5)
        dome(m, (2.8 * s, 7.45, 14.0), (1.15, .55, 1.7), 'ink', 16, 3, gloss=.4)
        dome(m, (2.8 * s - .45, 7.9, 14.8), (.45, .45, .45), 'white', 10, 2, glow=1)
        dome(m, (5.2 * s, 5.9, 11.0), (1.1, .5, .7), 'blush', 12, 2, gloss=.3)
    m.sweep([(1.7 * math.sin(a), 7.15, 10.9 - 1.3 * math.cos(a)) for a in (.35 * i for i in range(-4, 5))], .34, 'ink',
            sides=5, caps=1)
    with m.at(T(1.6, 0, 21.7) @ R('Y', 12)):
        m.lathe([(0, 0), (3.6, 0), (3.7, .3), (2.3, .5), (2.2, 1.3), (2.1, 3.4), (0, 3.6)],
                lambda i, j: 'sun' if i == 4 else '#2B4FC7', segs=18, crisp=True, gloss=.4)
    return m


def octopus_from_afar(is_neighbour=False):
    """With few triangles, but eight whole arms; a neighbour's are round."""
    m, skin = Model(), '#FF7A5C'
    with m.tint(rise(0, 24, .3, .06)):
        with m.at(S(1, .93, 1)):
            m.lathe([(8.8, 0), (6.7, 6.5), (8.5, 12.5), (7.6, 18), (4.5, 21.2), (0, 22.1)], skin, segs=16 if is_neighbour else 10, gloss=.5)
        for i, lift in enumerate(ARMS):
            with m.at(R('Z', 45 * (i + .5))):
                line = [(4, 0, 3), (12, 0, 2), (15.8, 1.2, 5.4 + 4 * lift), (15, 2.4, 9 + 5 * lift)]
                if is_neighbour:
                    m.tube(line, [2.6, 2.1, 1.5, .5], skin, n=5, sides=5, caps=1, gloss=.45)
                else:
                    m.sweep(line, [2.6, 2.3, 1.6, 0], skin, sides=3, caps=0, gloss=.45)
    for s in (-1, 1):
        for at, size, colour, segs in (((3 * s, 6.8, 14.2), (2, 1, 2.6), 'white', 12), ((2.8 * s, 7.6, 14), (1.2, .5, 1.75), 'ink', 10)):
            with m.at(T(*at) @ S(*size) @ R('X', -90)):
                m.lathe([(1, 0), (0, 1)], colour, segs=segs, gloss=.4)
    m.patch([[(1.7, 7.2, z + .9), (0, 7.8, z), (-1.7, 7.2, z + .9)] for z in (9.5, 10.3)], 'ink', gloss=.4)
    with m.at(T(1.6, 0, 21.7) @ R('Y', 12)):
        m.lathe([(3.7, -.2), (2.2, .8), (2.1, 3.4), (0, 3.6)], lambda i, j: 'sun' if i == 1 else '#2B4FC7', segs=7, crisp=True, gloss=.4)
    return m


# ------------------------------------------------------------------- toy city
# ------------------------------------------------------------------- neighbours
def slide_island(main, stripe, turns):
    """An island with a slide of its own, which winds down round the hill into the sea: a landmark for afar."""
    def build(near=True):
        m, r, top = Model(), 28, 47
        cushion(m, (0, 0, 0), r, 4.5, 'sand', 'sand_wet', 5, near)
        hill = len(m.faces)
        cushion(m, (0, 0, 3), 17, 14, 'grass', 'grass_deep', 6, near, .07)
        cushion(m, (0, 0, 14), 11.5, 17, 'grass', 'grass_deep', 7, near, .07)
        cushion(m, (0, 0, 28), 7, 13, 'grass', 'grass_deep', 8, near, .07)
        if near:                                                # with more than 3000 triangles it would show much later
            m.drop_inside(hill, [((0, 0, z), (r, r, h)) for z, r, h in ((2, 24, 6), (11, 14.5, 16), (26, 8.6, 11.5))])
        count = round(turns * (23 if near else 7 if near is None else 15))

        def place(t):
            a, reach = TAU * turns * t, 12 + 15 * t ** 1.4 + 14 * max(0, t - .88) / .12 - 8.5 * max(0, 1 - t / .08)
            return Vector((reach * math.cos(a), reach * math.sin(a), top - 1.9 - top * t ** .92))
        # From the outer foot over the wall, through the water and back below: a closed section.
        section = ((2.9, -.6), (3.5, 2.2), (2.9, 2.3), (2.1, .2), (-2.1, .2), (-2.9, 2.3), (-3.5, 2.2), (-2.9, -.6))
        colours = (main, 'cream', stripe, 'flow', stripe, 'cream', main, main)
        if near is None:
            section, colours = ((3.5, 2.2), (0, .2), (-3.5, 2.2), (0, -.8)), (stripe, stripe, main, main)
        rows = []
        for i in range(count + 1):
            t = i / count
            along = place(t + .01) - place(t - .01 if i else 0)
            side = Vector((along.y, -along.x, 0)).normalized()
            wall = min(1, t / .04)                              # rises from the platform
            rows.append([place(t) + side * x + Vector((0, 0, z * wall + x * .12 if z > .2 else z + x * .12)) for x, z in section])
        m.patch(rows, lambda i, j: colours[j], close=True, crisp=True, flip=True, gloss=.4, rim=.2)
        for k in range(2, round(turns * 4), 4 if near is None else 2):
            p = place(k / (turns * 4))
            m.sweep([(p.x, p.y, 0), (p.x, p.y, p.z - .5)], .55, 'white', sides=6 if near else 3, caps=0)
        m.lathe([(5, top - 9), (5.4, top - 3.5), (6.8, top - 2.4), (6.8, top - 1.8), (0, top - 1.7)],
                lambda i, j: (stripe, main, 'cream', 'sand')[i], segs=14 if near else 8, crisp=True)
        m.lathe([(6.6, top + 4.2), (3.5, top + 6.4), (0, top + 8.4)], lambda i, j: (stripe, 'white')[j % 2],
                segs=12 if near else 8, crisp=True, gloss=.2)
        m.sweep([(0, 0, top - 2), (0, 0, top + 8)], .4, 'white', sides=5, caps=0)

        def palms():
            grown = Model()
            for i, a in enumerate((.5, 1.9, 3.4)):
                palm(grown, (22 * math.cos(a), 22 * math.sin(a), 4), 11, (.3 * math.cos(a), .3 * math.sin(a)), i, near)
            return grown
        m.add(Model.far(palms, .6, 1)() if near else palms())
        shallows(m, r, 25, 5, segs=40 if near else 12 if near is None else 20)
        return m
    return build


MODELS = {}
for name, look in {'coral': ('coral', 'sun', 3.2), 'grape': ('grape', 'mint', 2.6)}.items():
    MODELS[f'island_slide_{name}'] = slide_island(*look), 6
    MODELS[f'island_slide_{name}_far'] = lambda build=slide_island(*look): build(False), 0
    MODELS[f'island_slide_{name}_distant'] = lambda build=slide_island(*look): build(None), 0
for near in (True, False):
    far = '' if near else '_far'
    for size, radius, seed, trees in (('small', 9, 4, 2), ('large', 26, 9, 6)):
        MODELS[f'island_{size}{far}'] = islet(radius, seed, trees, near), radius * .3 * near
        if not near:
            MODELS[f'island_{size}_distant'] = islet(radius, seed, trees, None), 0
    MODELS[f'island_finish{far}'] = finish_island(near), 6 * near
