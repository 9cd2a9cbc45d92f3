"""Islands and what grows and stands on them."""
import math
import random

from mathutils import Vector

from .mesh import Model, TAU, rad


def cushion(m, at, r, h, colour, seed=0, segs=30, wob=.13, edge=None, **k):
    """A soft slab with a wavy outline: the building block of all land."""
    rng = random.Random(seed)
    phase = [rng.uniform(0, TAU) for _ in range(3)]
    f = lambda a: 1 + wob * (math.sin(2 * a + phase[0]) * .6 + math.sin(3 * a + phase[1]) * .45 + math.sin(5 * a + phase[2]) * .22)
    rows = []
    for s, z in ((.97, -.10), (1.0, .12), (1.0, .45), (.95, .75), (.84, .93), (.55, 1.0), (.25, 1.03)):
        rows.append([(at[0] + r * s * f(TAU * j / segs) * math.cos(TAU * j / segs),
                      at[1] + r * s * f(TAU * j / segs) * math.sin(TAU * j / segs), at[2] + h * z) for j in range(segs)])
    rows.append([(at[0], at[1], at[2] + h * 1.04)])
    c = colour if edge is None else (lambda i, j: edge if i < 2 else colour)
    m.patch(rows, c, close=True, crisp=edge is not None, gloss=k.pop('gloss', .06), rim=.2, **k)


def palm(m, at=(0, 0, 0), h=9.0, lean=(.25, .1), seed=0, k=1.0):
    """Bent trunk in bands, seven folded fronds, coconuts."""
    rng, a = random.Random(seed), Vector(at)
    points = [a + Vector((lean[0] * h * t * t, lean[1] * h * t * t, h * t)) for t in (0, .2, .4, .6, .8, 1)]
    m.sweep(points, [.52 * k, .40 * k, .36 * k, .33 * k, .30 * k, .30 * k],
            lambda t, q: 'trunk' if int(t * 5 + .1) % 2 else '#DDA062', sides=7, caps=1, crisp=True, gloss=.05)
    top = points[-1]
    for i in range(7):
        d = rad(i * 360 / 7 + rng.uniform(-12, 12))
        length = h * .46 * rng.uniform(.9, 1.1)
        out = Vector((math.cos(d), math.sin(d), 0))
        side = Vector((-out.y, out.x, 0))
        rows = []
        for t, w, z in ((0, .06, .0), (.22, .17, .14), (.45, .22, .15), (.70, .19, -.02), (.90, .10, -.28), (1, .01, -.42)):
            c = top + out * (length * t * 1.12) + Vector((0, 0, length * z + .1))
            rows.append([c + side * (length * w * u) - Vector((0, 0, length * w * drop))
                         for u, drop in ((1, .55), (.5, .12), (0, -.02 / max(w, .01)), (-.5, .12), (-1, .55))])
        m.patch(rows, lambda i, j: ('leaf' if j in (1, 2) else 'leaf_deep') if i < 5 else 'leaf', crisp=True, gloss=.12)
    for q in range(3):
        m.ball(top + Vector((.45 * k * math.cos(q * 2.1), .45 * k * math.sin(q * 2.1), -.15)), .36 * k, 'wood_deep', segs=7,
               rings=5, gloss=.2)


def single_palm():
    m = Model()
    palm(m)
    return m


def islet(r=10.0, seed=4, palms=2):
    """A small neighbour island."""
    rng, m = random.Random(seed), Model()
    cushion(m, (0, 0, 0), r, r * .16, 'sand', seed=seed, edge='sand_wet')
    cushion(m, (r * .12, r * .15, r * .12), r * .62, r * .42, 'grass', seed=seed + 1, edge='grass_deep')
    for i in range(palms):
        a = rng.uniform(0, TAU)
        palm(m, (r * .35 * math.cos(a), r * .35 * math.sin(a), r * .4), r * rng.uniform(.8, 1.1),
             (rng.uniform(-.35, .35), rng.uniform(-.2, .2)), i + seed, r / 9)
    return m
