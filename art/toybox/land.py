"""Islands and what grows on them. `near` builds are for land that riders pass; the others, with a fraction of the
triangles, for land that stays far away: False, or None where it is tiny."""
import math
import random

from mathutils import Matrix, Vector
from mathutils.bvhtree import BVHTree

from .mesh import Model, R, S, T, TAU, rad, rise
from .palette import blend

def waves(seed, wob):
    """The outline that a cushion and the shallows round it share."""
    rng = random.Random(seed)
    phase = [rng.uniform(0, TAU) for _ in range(3)]
    return lambda a: 1 + wob * (math.sin(2 * a + phase[0]) * .6 + math.sin(3 * a + phase[1]) * .45
                                + math.sin(5 * a + phase[2]) * .22)


def cushion(m, at, r, h, colour, edge, seed=0, near=True, wob=.13, rock=()):
    """A soft slab with a wavy outline, bulging sides and a darker lower edge: the building block of all land.
    It is open below, or floats on `rock`: its colour, a deeper one below the shore, and what it fades into as stems do.
    The rock is round and nearly flat where a stem carries it, so that they meet in an even line. Close by, wavy layers
    of a richer tone run round it."""
    f, segs = waves(seed, wob), 30 if near else 10 if near is None else 16
    profile = ((.97, -.10), (1.0, .12), (1.0, .45), (.95, .75), (.84, .93), (.55, 1.0)) if near else ((.98, -.10),
        (1.0, .42), (.84, .93))
    paint = [edge, edge, colour] if near else [edge, colour]
    if rock:
        foot = ((0, -9.5), (.22, -8.1), (.48, -7.3), (.61, -6.1), (.87, -2.8), (.93, -1.9)) if near else ((0, -9.5), (.46, -7.4), (.80, -2.9))
        segs, profile, paint = 24 if near else 14, foot + (profile[1:-1] if near else profile), [rock[1]] * len(foot) + [edge, colour]
        layer = blend(*rock[:2], 1.1)
        if near:
            paint[2] = paint[4] = layer

    def ring(share, z):
        for a in (TAU * j / segs for j in range(segs if share else 1)):
            bulge = (.05 if near else .09) * (math.sin(2 * a + .5 * z + seed) + .7 * math.sin(3 * a - .6 * z)) if -7 < z < -2 else 0
            q = r * share * f(a) * (1 + bulge)
            wave = .22 * math.sin(3 * a + seed + z) if near and -7 < z < -1 else 0
            yield at[0] + q * math.cos(a), at[1] + q * math.sin(a), at[2] + h * (z + wave)
    rows = [list(ring(*step)) for step in (*profile, (0, 1.04))]
    soft = rise(at[2], at[2] + h * 1.05, .12, .07)

    def hanging(p, c):
        deep = max(0, at[2] - p.z)
        c = c if c == layer else blend(soft(p, c), rock[0], min(1, deep / (h * 5)))
        return blend(c, rock[2], .75 * min(1, deep / 100) ** .7)
    with m.tint(hanging if rock else soft):
        m.patch(rows, lambda i, j: paint[min(i, len(paint) - 1)], close=True, crisp=True, gloss=.06, rim=.2)


def waterfall(m, x, start, end, width, foam=True, colours=('flow_light', 'flow')):
    """A stream over the terrain that `m` holds so far, from y = start to y = end, with foam where it lands."""
    ground = BVHTree.FromPolygons(m.points, [f[0] for f in m.faces])
    count = round(abs(end - start) / .8)
    heights = []
    for i in range(count + 1):
        y = start + (end - start) * i / count
        hits = [ground.ray_cast(Vector((x + side * width, y, 90)), Vector((0, 0, -1)))[0] for side in (-.8, 0, .8)]
        heights.append(max(h.z for h in hits if h))
    rows, falls = [], []
    for i, z in enumerate(heights):
        y = start + (end - start) * i / count
        z = max(heights[max(0, i - 1)], z) + .22              # keeps clear of the edge that it runs over
        bend = x + .5 * width * math.sin(y * .35)
        rows.append([(bend + u * width, y, z - .30 * abs(u) ** 3) for u in (-1, -.78, -.2, .3, .78, 1)])
        if i and heights[i - 1] - heights[i] < .5 < heights[i - 2] - heights[i - 1] and i > 1:
            falls.append((bend, y, z))
    m.patch(rows, lambda i, j: ('white', colours[0], colours[1], colours[0], 'white')[j], crisp=True, gloss=.3,
            glow=.25, flip=start > end)
    for fx, y, z in falls if foam else ():
        for u in (-.8, -.3, .3, .8):
            m.ball((fx + u * width, y - .2, z), (width * .34, width * .30, width * .26), 'white', segs=7, rings=4,
                   gloss=.2, glow=.3)


def shallows(m, r, width, seed, wob=.13, segs=40):
    """Turquoise water round an island: u runs from 0 at the shore to 1 outside, v round the island."""
    f, rows = waves(seed, wob), []
    for e in (0, .3, 1):
        rows.append([((r * .99 * f(TAU * j / segs) + width * e) * math.cos(TAU * j / segs),
                      (r * .99 * f(TAU * j / segs) + width * e) * math.sin(TAU * j / segs), .15)
                     for j in range(segs + 1)])
    m.patch(rows, '#4FEBDD', flip=True, uv=lambda i, j: ((0, .3, 1)[i], 4 * j / segs), material='shallows')


def palm(m, at=(0, 0, 0), h=9.0, lean=(.25, .1), seed=0, near=True):
    """Bent trunk in bands, folded fronds, coconuts."""
    rng, a, k = random.Random(seed), Vector(at), h / 9
    stops = (0, .2, .4, .6, .8, 1) if near else (0, 1) if near is None else (0, .5, 1)
    points = [a + Vector((lean[0] * h * t * t, lean[1] * h * t * t, h * t)) for t in stops]
    m.sweep(points, [(.30 + .22 * (1 - t) ** 3) * k for t in stops],
            lambda t, q: 'trunk' if int(t * 5 + .1) % 2 else '#DDA062', sides=7 if near else 3 if near is None else 4, caps=0, crisp=bool(near),
            gloss=.05)
    top, fronds = points[-1], 7 if near else 6
    if near is None:                                              # a star
        star = [(top.x + q * math.cos(TAU * j / 10), top.y + q * math.sin(TAU * j / 10), top.z - (.24 * h if j % 2 else .04 * h))
                for j in range(10) for q in [h * (.42 if j % 2 else .20)]]
        m.patch([star, [top + Vector((0, 0, h * .08))]], lambda i, j: ('leaf', 'leaf_deep')[j % 2], close=True, crisp=True)
        return
    stations = ((0, .06, .0), (.22, .17, .14), (.45, .22, .15), (.70, .19, -.02), (.90, .10, -.28),
                (1, .01, -.42)) if near else ((0, .05, .0), (.42, .24, .16), (1, .02, -.40))
    for i in range(fronds):
        d = rad(i * 360 / fronds + rng.uniform(-12, 12))
        length = h * .46 * rng.uniform(.9, 1.1)
        out = Vector((math.cos(d), math.sin(d), 0))
        side = Vector((-out.y, out.x, 0))
        rows = []
        for t, w, z in stations:
            c = top + out * (length * t * 1.12) + Vector((0, 0, length * z + .1))
            across = ((1, .55), (.5, .12), (0, 0), (-.5, .12), (-1, .55)) if near else ((1, .55), (0, 0), (-1, .55))
            rows.append([c + side * (length * w * u) - Vector((0, 0, length * (w * drop if u else -.02)))
                         for u, drop in across])
        inner = (1, 2) if near else (0,)
        m.patch(rows, lambda i, j: 'leaf' if j in inner or i > 4 else 'leaf_deep', crisp=True, gloss=.12)
    if near:
        for q in range(3):
            m.ball(top + Vector((.45 * k * math.cos(q * 2.1), .45 * k * math.sin(q * 2.1), -.15)), .36 * k, 'wood_deep',
                   segs=7, rings=5, gloss=.2)


def pine(m, at=(0, 0, 0), h=9.0, lean=None, seed=0, near=True):
    """Three cones under snow."""
    a, segs = Vector(at), 20 if near == 'close' else 10 if near else 6
    m.sweep([a, a + Vector((0, 0, h * .3))], .040 * h, 'wood_deep', sides=6 if near else 4, caps=0)
    for i, (z, r) in enumerate(((.16, .30), (.40, .235), (.62, .165))):
        with m.at(Matrix.Translation(a + Vector((0, 0, h * z))) @ R('Z', 18 * i)):
            if m.is_far:
                m.lathe([(r * h, 0), (r * h * .62, .13 * h), (0, .38 * h)], lambda i, j: ('#2A9A66', 'white')[i], segs=5, crisp=True)
                continue
            m.lathe([(0, .05 * h), (r * h, 0), (r * h * .62, .13 * h), (r * h * .30, .25 * h), (0, .38 * h)],
                    lambda i, j: ('leaf_deep', '#2FA36B', 'white', 'white')[i], segs=segs, crisp=True, gloss=.05)


def bush(m, at, r, colours=('leaf', 'berry'), seed=0):
    """Three soft balls with a few flowers."""
    rng = random.Random(seed)
    for i in range(3):
        a = TAU * i / 3 + rng.uniform(-.4, .4)
        p = Vector(at) + Vector((.55 * r * math.cos(a), .55 * r * math.sin(a), .35 * r))
        with m.tint(rise(at[2], at[2] + 1.3 * r, .3, .1)):
            m.ball(p, (r * .75, r * .75, r * rng.uniform(.62, .85)), colours[0], segs=8, rings=5, gloss=.08, rim=.4)
        f = p + Vector((.30 * r * math.cos(a), .30 * r * math.sin(a), .62 * r))
        m.ball(f, r * .17, colours[1], segs=5, rings=3, gloss=.2, glow=.2)


def rock(m, at, r, seed=0):
    rng = random.Random(seed)
    with m.at(Matrix.Translation(at) @ R('Z', rng.uniform(0, 90))), m.tint(rise(at[2] - r * .4, at[2] + r * .7, .3,
        .12)):
        m.pillow((r * 1.5, r * 1.2, r * 1.1), 'rock', power=3.2, segs=10, rings=6, gloss=.06, rim=.4)


def hut(m, at, k=1.0, roof='coral', yaw=0):
    with m.at(Matrix.Translation(at) @ R('Z', yaw) @ S(k)):
        with m.tint(rise(at[2] - 1, at[2] + 2, .2)):
            m.pillow((4.2, 3.8, 3.4), 'cream', power=8, segs=16, rings=6)
        with m.at(T(0, 0, 1.3)):
            m.lathe([(3.2, -.2), (3.25, .15), (2.2, 1.3), (1.0, 2.5), (0, 3.1)],
                    lambda i, j: (roof, '#FFE9D2')[j % 2], segs=12, crisp=True, gloss=.15)
        m.pillow((1.3, 4.1, 2.4), 'wood_deep', power=8, segs=12, rings=4)


def islet(r, seed, trees, near=True):
    """A neighbour island: beach, one grassy cushion (two on large ones), trees, rocks and bushes."""
    def build():
        rng, m = random.Random(seed), Model()
        cushion(m, (0, 0, 0), r, r * .16, 'sand', 'sand_wet', seed, near)
        cushion(m, (r * .10, r * .14, r * .10), r * .66, r * .44, 'grass', 'grass_deep', seed + 1, near)
        if r > 16:
            cushion(m, (r * .18, r * .24, r * .40), r * .36, r * .46, 'grass', 'grass_deep', seed + 2, near)
        for i in range(trees):
            a = TAU * (i + rng.uniform(.1, .7)) / trees
            high = i % 3 != 2
            q, z = (.46, .50) if high else (.80, .15)
            if r > 16 and high:
                q, z = .50, .50
            palm(m, (r * .10 + r * q * math.cos(a), r * .14 * high + r * q * math.sin(a), r * z),
                 (4.6 + r * .42) * rng.uniform(.88, 1.15),
                 (.30 * math.cos(a) + rng.uniform(-.08, .08), .30 * math.sin(a)), i + seed, near)
        if near:
            for i in range(3):
                a = rng.uniform(0, TAU)
                rock(m, (r * .84 * math.cos(a), r * .84 * math.sin(a), r * .17), r * rng.uniform(.07, .12), i + seed)
            for i in range(3):
                a = rng.uniform(0, TAU)
                bush(m, (r * .10 + r * .40 * math.cos(a), r * .14 + r * .40 * math.sin(a), r * .53), r * .075 + .25,
                     ('leaf', 'berry' if i else 'white'), i + seed)
        shallows(m, r, r * .9, seed, segs=40 if near else 12 if near is None else 20)
        return m
    return build
