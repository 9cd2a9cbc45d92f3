"""What floats on the sea and in the sky."""
import math
import random

from mathutils import Vector

from .mesh import Model, S, T, TAU, rise, through_points
from .simplify import simplified


def sailing_boat(sail='coral'):
    """9 m long; origin at the water line, bow towards +Y."""
    def build():
        m = Model()
        rows = []
        for y, w, low, high in ((-3.6, 1.05, .15, 1.35), (-2.4, 1.45, -.35, 1.20), (-.6, 1.65, -.50, 1.15),
                                (1.4, 1.45, -.40, 1.25), (3.2, .80, .0, 1.55), (4.3, .10, .75, 1.85)):
            rows.append([(-w, y, high), (-w * 1.04, y, high * .72), (-w * .72, y, low * .55 + .1), (0, y, low),
                         (w * .72, y, low * .55 + .1), (w * 1.04, y, high * .72), (w, y, high)])
        with m.tint(rise(-.5, 1.8, .2, .04)):
            m.patch([[(0, -3.75, .75)], *rows], lambda i, j: 'white' if j in (2, 3) else sail if j in (0,
                5) else 'white', flip=True, crisp=True, gloss=.4)
            deck = [[(-w * .98, y, h - .08), (w * .98, y, h - .08)] for y, w, _,
                    h in ((-3.6, 1.05, 0, 1.35), (-2.4, 1.45, 0, 1.2), (-.6, 1.65, 0, 1.15), (1.4, 1.45, 0, 1.25),
                          (3.2, .8, 0, 1.55), (4.3, .1, 0, 1.85))]
            m.patch(deck, '#F0BE7C', gloss=.1)
        with m.at(T(0, -1.6, 1.35)):
            m.pillow((1.7, 2.0, .9), 'white', power=5, segs=12, rings=5, gloss=.3)
        m.sweep([(0, .5, 1.0), (0, .5, 10.2)], [.13, .08], 'wood', sides=6, caps=1)
        m.sweep([(0, .5, 2.3), (0, -3.6, 2.4)], .08, 'wood', sides=5, caps=1)
        for y0, reach, top, colour, belly in ((.35, -3.8, 9.8, sail, .75), (.75, 3.3, 8.4, 'white', -.55)):
            rows = []
            for i in range(6):                                    # bellied triangles, seen from both sides
                t = i / 5
                z, width = 2.6 + (top - 2.6) * t, reach * (1 - t) ** .9
                rows.append([(belly * math.sin(math.pi * q) * (1 - t), y0 + width * q, z) for q in (0, .3, .65, 1)]
                            if i < 5 else [(0, y0, top)])
            m.cloth(rows, lambda i, j: 'white' if colour != 'white' and i == 2 else colour, crisp=True, glow=.12,
                    gloss=.05)
        m.cloth([[(0, .5, 10.2), (0, .5, 9.75)], [(0, -.6, 9.95)]], 'sun', glow=.2)
        return m
    return build


def balloon(colours=('coral', 'cream', 'sun', 'cream')):
    """Hot-air balloon, 15 m high; origin in the middle of the envelope."""
    def build():
        m, segs, keys = Model(), 16, [(.95, -6.0), (2.3, -4.0), (3.7, -1.6), (4.55, .8), (4.5, 2.6), (3.6, 4.4), (1.9, 5.6)]
        if m.is_close:                                          # a round outline, no wider than the other
            line = [Vector((min(r, 4.45), z)) for r, z in (*keys, (0, 5.95))]
            keys = [through_points(line, i / 14) for i in range(14)]
        band = (6, 7) if m.is_close else () if m.is_far else (3,)
        with m.tint(rise(-6, 6, .22, .06)):
            rows = []
            for r, z in keys:
                rows.append([(r * (1 if j % 2 else .955) * math.cos(TAU * j / segs),
                              r * (1 if j % 2 else .955) * math.sin(TAU * j / segs), z) for j in range(segs)])
            m.patch([*rows, [(0, 0, 5.95)]], lambda i, j: 'white' if i in band else colours[(j // 2) % len(colours)],
                    close=True, crisp=True, gloss=.35)
        with m.at(T(0, 0, -8.3)):
            m.pillow((1.8, 1.8, 1.4), 'wood', power=6, segs=12, rings=6)
            with m.at(T(0, 0, .66)):
                m.pillow((2.0, 2.0, .26), 'wood_deep', power=6, segs=12, rings=4)
        for x in (-1, 1):
            for y in (-1, 1):
                m.sweep([(.72 * x, .72 * y, -7.6), (.66 * x, .66 * y, -6.0)], .06, 'white', sides=4, caps=0)
        return m
    return build


def cloud(seed, near=True):
    """A heap of balls, 2 m wide and scaled up in the game; its normals are bent towards the heap's own shape. The ball
    that reaches furthest forwards comes last: they are drawn in this order, each melting into those behind it."""
    def build():
        rng, m, balls = random.Random(seed), Model(), []
        for i in range(9):
            a = (i / 8 - .5) * 2
            r = (.46 - .20 * abs(a) ** 1.5) * (1 + .25 * rng.uniform(-1, 1))
            balls.append(((a * .96, rng.uniform(-.25, .25), r * .55 + (rng.uniform(0, .28) if abs(a) < .6 else 0)), r))
        for p, r in sorted(balls, key=lambda ball: ball[1] * .9 - ball[0][1]):
            with m.at(S(1, .8, .82)):
                m.ball(p, (r, r * .9, r * .88), 'white', segs=14 if near else 10, rings=8 if near else 5, gloss=0,
                       rim=.3, material='cloud')
        return m
    return build


def soft(p, n):
    return (n * .40 + (p - Vector((0, 0, .08))).normalized() * .75).normalized()


def floe(seed=2):
    """A flat piece of ice."""
    m = Model()
    rows = [[(r * q * math.cos(a), r * q * math.sin(a), z) for a in (TAU * j / 20 for j in range(20))
             for q in [1 + .14 * math.sin(a * 2 + seed) + .07 * math.sin(a * 3)]]
            for r, z in ((4.1, -.1), (3.5, .1), (3.2, .62), (2.3, .72))]
    m.patch([*rows, [(0, 0, .72)]], lambda i, j: ('#7FD3F2', '#A9D4F5', '#DCEEFC', 'white')[i], close=True, crisp=True, gloss=.15,
            rim=.4)
    return m


def catching_cloud():
    """A soft cushion for one who falls: he sinks into its middle, at the origin."""
    m = Model()
    m.ball((0, 0, -.62), (1.15, 1.15, .62), '#EAF4FF', segs=20, rings=10, gloss=0, rim=.2)
    for i, r in enumerate((.74, .62, .80, .66, .72, .60)):
        a = TAU * (i + .25) / 6
        m.ball((1.28 * math.cos(a), 1.28 * math.sin(a), -.42 + .1 * (i % 2)), (r, r, r * .86), '#EAF4FF', segs=14, rings=9,
               gloss=0, rim=.2)
    return m


MODELS = dict(floe=(floe, 0), cloud_catching=(catching_cloud, .9), balloon_coral=(balloon(), 0),
              balloon_sky=(balloon(('sky', 'white', 'berry', 'white')), 0),
              **{f'boat_{sail}': (sailing_boat(sail), .8) for sail in ('coral', 'sun', 'berry')})
MODELS.update({f'{name}_far': (Model.far(MODELS[name][0], .5, 1.2), 0) for name in ('balloon_coral', 'balloon_sky')})
MODELS.update({f'boat_{sail}_far': (simplified(sailing_boat(sail), .5), 0) for sail in ('coral', 'sun', 'berry')})
MODELS['cloud_catching_far'] = Model.far(catching_cloud, .62, 0), 0
for number, seed in ((1, 1), (2, 2), (3, 7)):
    MODELS[f'cloud_{number}'] = cloud(seed), 0, soft
    MODELS[f'cloud_{number}_far'] = cloud(seed, False), 0, soft
    MODELS[f'cloud_{number}_distant'] = Model.far(cloud(seed, False), .62, 0), 0, soft
