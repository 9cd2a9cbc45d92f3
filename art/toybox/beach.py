"""What stands on the beaches and round the pool. Origin: on the ground, the front towards +Y."""
import math
import random

from mathutils import Matrix

from .land import bush, cushion, hut, palm, rock, shallows, waterfall
from .mesh import Model, R, T, TAU, rad, rise
from .simplify import simplified
from .palette import blend
from .pickups import emblem, star_points, upright


def parasol(m, at=(0, 0, 0), r=2.2, colours=('coral', 'white'), tilt=10, yaw=0):
    """Scalloped shade with a valance and a knob."""
    with m.at(Matrix.Translation(at) @ R('Z', yaw) @ R('X', tilt)):
        m.sweep([(0, 0, -.2), (0, 0, r * 1.38)], .045 * r, 'white', sides=6, caps=0)
        hem = lambda j: .94 if j % 2 else 1
        rows = [[(r * k * hem(j) * math.cos(TAU * j / 16), r * k * hem(j) * math.sin(TAU * j / 16),
                  r * z) for j in range(16)]
                for k, z in ((1.0, .93), (.99, 1.02), (.62, 1.28))]
        m.patch([*rows, [(0, 0, r * 1.42)]], lambda i, j: colours[(j // 2) % 2], close=True, crisp=True, gloss=.25)
        m.patch([rows[1], [(0, 0, r * 1.30)]], lambda i, j: blend(colours[(j // 2) % 2], '#C98AA8', .30), close=True,
                crisp=True, flip=True, gloss=0)
        m.ball((0, 0, r * 1.45), r * .055, 'sun', segs=7, rings=5, gloss=.5)


def lounger(m, at=(0, 0, 0), yaw=0, colours=('sky', 'white')):
    """Beach chair with a striped cushion."""
    with m.at(Matrix.Translation(at) @ R('Z', yaw)):
        for s in (-1, 1):
            m.sweep([(.46 * s, 1.05, .34), (.46 * s, -.15, .36), (.46 * s, -.95, .98)], .055, 'wood', sides=5, caps=1)
            for y in (.80, -.20):
                m.sweep([(.46 * s, y, .34), (.46 * s, y, .0)], .055, 'wood', sides=5, caps=0)
        line, rows = [(1.10, .40), (.85, .44), (.5, .44), (.15, .44), (-.12, .47), (-.42, .70), (-.72, .93),
                      (-1.0, 1.14)], []
        for y, z in line:
            rows.append([(-.42, y, z - .05), (-.40, y, z + .05), (0, y, z + .08), (.40, y, z + .05), (.42, y, z - .05)])
        m.patch(rows, lambda i, j: colours[i % 2], crisp=True, gloss=.1, flip=True)
        with m.at(T(0, -.86, 1.10) @ R('X', -42)):
            m.pillow((.66, .34, .16), 'sun', power=4, segs=10, rings=5)


def castle():
    """Four towers, a keep with a flag, a moat wall and a bucket."""
    m = Model()
    sand, deep = '#FFD98A', '#F0B765'
    with m.tint(rise(0, 2.2, .25, .08)):
        with m.at(T(0, 0, .30)):
            m.pillow((2.5, 2.5, .9), sand, power=7, segs=16, rings=6, gloss=.04, rim=.4)
        for x, y, r, h in ((-1, -1, .42, 1.3), (1, -1, .42, 1.3), (-1, 1, .42, 1.3), (1, 1, .42, 1.3),
                           (0, 0, .62, 1.9)):
            with m.at(T(x * 1.0, y * 1.0, 0)):
                m.lathe([(r * 1.12, 0), (r, h * .8), (r * 1.18, h * .84), (r * 1.18, h), (r * .85, h),
                         (r * .82, h * .93), (0, h * .93)],
                        lambda i, j: deep if i == 3 and j % 2 else sand, segs=12, crisp=True, gloss=.04, rim=.4)
                for j in range(0, 12, 2):                         # battlements
                    a = TAU * (j + .5) / 12
                    m.ball((r * 1.02 * math.cos(a), r * 1.02 * math.sin(a), h), (r * .22, r * .22, r * .26), sand,
                           segs=5, rings=3, gloss=.04)
    m.ball((0, -1.22, .35), (.26, .10, .38), '#C9823F', segs=8, rings=5)
    m.sweep([(0, 0, 1.8), (0, 0, 2.75)], .035, 'white', sides=5, caps=1)
    m.cloth([[(0, 0, 2.72), (0, 0, 2.30)], [(.34, .05, 2.62), (.34, .05, 2.32)], [(.62, 0, 2.50)]], 'coral', glow=.15)
    with m.at(T(1.9, -1.5, .0) @ R('X', 8)):
        m.lathe([(.24, 0), (.34, .52), (.38, .54), (.34, .54), (.28, .10), (0, .10)],
                lambda i, j: ('sky', 'sun', 'sun', 'flow_deep', 'flow_deep')[i], segs=12, crisp=True, gloss=.5)
    return m


def beach_ball():
    m = Model()
    panels = ('coral', 'white', 'sun', 'white', 'sky', 'white')
    with m.at(T(0, 0, .5) @ R('X', 24)):
        m.ball((0, 0, 0), .5, lambda i, j: 'white' if i in (0, 7) else panels[j // 3], segs=18, rings=8, crisp=True,
               gloss=.6)
    return m


def lighthouse():
    """Striped tower on a rock; `Beam` is glass and turns at night."""
    if Model().is_far:
        return {'Lighthouse': lighthouse_from_afar()}
    m, beam = Model(), Model()
    with m.tint(rise(0, 20, .12, .03)):
        cushion(m, (0, 0, 0), 5.4, 2.2, 'rock', 'rock_deep', seed=3, wob=.10)
        m.lathe([(3.0, 1.8), (2.65, 4.4), (2.35, 7.0), (2.1, 9.6), (1.9, 12.2), (1.75, 14.6)],
                lambda i, j: 'coral' if i % 2 == 0 else 'white', segs=18, crisp=True, gloss=.35, outline=True)
        m.lathe([(1.75, 14.5), (2.65, 15.0), (2.7, 15.35), (2.3, 15.45), (1.2, 15.45)], 'cream', segs=18, gloss=.3)
    m.lathe([(1.25, 15.4), (1.25, 17.5)], '#FFE89A', segs=12, gloss=.6, glow=.7)
    for j in range(8):
        a = TAU * j / 8
        m.sweep([(2.45 * math.cos(a), 2.45 * math.sin(a), 15.4), (2.45 * math.cos(a), 2.45 * math.sin(a), 16.3)], .07,
                'white', sides=4, caps=1)
    m.sweep([(2.45 * math.cos(TAU * j / 16), 2.45 * math.sin(TAU * j / 16), 16.3) for j in range(17)], .08, 'white',
            sides=4, caps=0)
    m.lathe([(1.9, 17.4), (1.95, 17.65), (1.2, 18.6), (0, 19.5)], 'coral', segs=16, gloss=.4)
    m.ball((0, 0, 19.6), .28, 'gold', segs=8, rings=6, gloss=.8)
    for z, a in ((4.2, 90), (8.2, 120), (11.4, 60)):
        with m.at(R('Z', a) @ T(2.9 - z * .085, 0, z)):
            m.pillow((.5, .9, 1.3), 'sky', power=4, segs=10, rings=5, gloss=.7)
    for s in (-1, 1):
        rows = [[(s * (1.2 + 22 * t), w * math.cos(TAU * j / 10),
                  w * .6 * math.sin(TAU * j / 10)) for j in range(10)] for t, w in ((0, .8), (1, 3.6))]
        beam.patch(rows, '#FFF3B0', close=True, flip=s > 0, alpha=.12, glow=1, material='glass')
    shallows(m, 5.2, 4.5, 3, .10, 28)
    return {'Lighthouse': m, 'Beam': (beam, (0, 0, 16.5))}


def lighthouse_from_afar():
    """With few triangles, but its lantern and its roof."""
    m = Model()
    m.lathe([(5.5, 0), (4.7, 2), (0, 2.2)], 'rock', segs=8)
    m.lathe([(3, 1.8), (2.65, 4.4), (2.35, 7), (2.1, 9.6), (1.9, 12.2), (1.75, 14.5), (2.8, 15.1), (1.4, 15.4), (1.4, 17.5), (2.1, 17.5),
             (0, 19.8)], lambda i, j: ('coral', 'white')[i % 2] if i < 5 else '#FFE89A' if i == 7 else 'cream' if i < 7 else 'coral',
            segs=8, crisp=True, gloss=.35)
    return m


# ------------------------------------------------------------------- the pool
def pool():
    """Round pool with a fat striped rim. `Water` lies .9 above the ground (u = 0 in the middle, 1 at the rim), `Ropes`
    and `Target` float on it."""
    m, water, ropes, target, segs, r = Model(), Model(), Model(), Model(), 72, 14.0
    with m.tint(rise(-.5, 1.4, .25, .05)):
        m.lathe([(r + 1.5, -.5), (r + 1.58, .35), (r + 1.49, .83), (r + 1.25, 1.17), (r + .92, 1.34), (r + .53, 1.34),
                 (r + .22, 1.15), (r + .05, .83), (r, .4)], lambda i, j: ('coral', 'white')[(j // 6) % 2], segs=segs, crisp=True, gloss=.45)
    rows = [[(q * r * 1.01 * math.cos(TAU * j / segs), q * r * 1.01 * math.sin(TAU * j / segs),
              0) for j in range(segs)] for q in (1, .5)]
    water.patch([*rows, [(0, 0, 0)]], 'flow', close=True, uv=lambda i, j: ((1, .5, 0)[i], j / segs),
                material='pool')
    turns = [(math.cos(q), math.sin(q)) for q in (rad(22.5 * i - 90) for i in range(9))]  # as much at each corner
    profile = [(.28 * .28 * c / math.hypot(.28 * c, .62 * s), .62 * .62 * s / math.hypot(.28 * c, .62 * s)) for c, s in turns]
    for x in (-.62, .62):
        half, floats = r * math.sqrt(1 - x * x) * .95, 11
        ropes.sweep([(x * r, -half, 0), (x * r, half, 0)], .05, 'white', sides=4, caps=0)
        for i in range(floats):
            with ropes.at(T(x * r, half * (2 * (i + .5) / floats - 1), 0) @ R('X', 90)):
                ropes.lathe(profile, 'white' if i % 2 else 'coral', segs=14, gloss=.5)
    target.torus(1.3, .27, lambda i, j: ('sun', 'white')[(i // 3) % 2], segs=30, sides=10, flat=.86, crisp=True,
                 gloss=.5)                                # a dive through it pays
    return {'Rim': m, 'Water': (water, (0, 0, .9)), 'Target': (target, (0, 0, .95)), 'Ropes': (ropes, (0, 0, .92))}


def pool_arch():
    """Inflated gate for the edge of the pool, 9 m wide."""
    m = Model()
    m.tube([(-4.6, 0, -.5), (-4.7, 0, 2.6), (-3.6, 0, 5.0), (0, 0, 6.1), (3.6, 0, 5.0), (4.7, 0, 2.6), (4.6, 0, -.5)],
           .62,
           lambda t, a: ('sky', 'white')[int(t * 12 + .26) % 2], n=25, sides=10,
           caps=0, crisp=True, gloss=.5)
    for s in (1, -1):
        with m.at(T(0, .5 * s, 6.1) @ upright(s > 0)):
            emblem(m, star_points(.95, .52), 0, .30, 'sun', 'gold_deep', glow=.3)
    return m


def arc(x, z, r, first, last, n=15):
    """Points of a part of a circle; degrees from the right over the top."""
    angles = [math.radians(first + (last - first) * i / (n - 1)) for i in range(n)]
    return [(x + r * math.cos(a), z + r * math.sin(a)) for a in angles]


# Strokes with round ends, one high. What leads sideways has points on the way, to bend with a drum.
NUMERALS = {1: [[(-.20, .27), (-.075, .37), (.05, .47)], [(.05, .47), (.05, -.47)]],
            2: [[*arc(0, .21, .26, 165, -30), (.06, -.10), (-.105, -.28), (-.27, -.46)], [(-.27, -.46), (-.09, -.46), (.10, -.46), (.28, -.46)]],
            3: [arc(-.02, .235, .235, 155, -90), arc(-.02, -.225, .245, 90, -155)]}


def pedestal(place):
    """One step of the podium, with its number; riders sit at the origin."""
    height, colour = {1: (3.4, 'coral'), 2: (2.5, 'sky'), 3: (2.0, 'grape')}[place]
    radius, stroke, large = 1.8, .125, 1.1

    def build():
        m = Model()
        with m.at(T(0, 0, -height)), m.tint(rise(-1, 4, .2, .04)):
            m.lathe([(radius, -1.0), (radius, height - .70), (1.95, height - .56), (1.97, height - .35), (1.95, height - .14),
                     (radius, height), (0, height)],
                    lambda i, j: (colour, 'sun', 'sun', 'sun', 'gold_pale', 'cream')[i], segs=48, crisp=True, gloss=.4)
            before = len(m.points)
            for line in NUMERALS[place]:
                m.sweep([(-x * large, 0, height - 1.45 + z * large) for x, z in line],
                        stroke, 'white', sides=6, caps=3, flat=.24, up=(0, 1, 0), gloss=.2, glow=.8)
            for p in m.points[before:]:                         # bent round the drum: its widest line lies just above that
                p.y += math.sqrt(radius ** 2 - p.x ** 2) + .006
        return m
    return build


def podium():
    """All three steps, the first in the middle."""
    m = Model()
    for place, at in {1: (0, 0, 3.4), 2: (3.75, -.6, 2.5), 3: (-3.75, -.6, 2.0)}.items():
        m.add(pedestal(place)(), T(*at))
    return m


# ------------------------------------------------------------------- islands of a race
def finish_island(near=True):
    """Beach, layered hills with a peak, trees, huts, parasols, 88 m across. The slide comes from -Y; the pool
    belongs at the node `Pool`."""
    def build():
        m, rng, r = Model(), random.Random(3), 44
        cushion(m, (0, 0, 0), r, 4.2, 'sand', 'sand_wet', 3, near)
        for (x, y), q, h, seed in (((2, 15), 25, 9, 5), ((-17, 9), 14, 9, 6), ((19, 10), 14, 8, 8),
                                   ((1, 18), 17, 19, 9), ((-2, 20), 10.5, 29, 4)):
            cushion(m, (x, y, 3), q, h, 'grass', 'grass_deep', seed, near, .09)
        waterfall(m, -1.5, 17, -13, 2.0 if near else 2.6, near)
        spots = ((-30, -6, 4), (-26, 14, 4), (30, -6, 4), (29, 14, 4), (-14, 4, 11.6), (16, 6, 10.6), (-22, -22, 4),
                 (24, -22, 4), (8, 3, 11.5), (-36, 4, 4), (36, 3, 4), (-10, 12, 21), (10, 14, 21))
        for i, (x, y, z) in enumerate(spots):
            palm(m, (x, y, z), rng.uniform(9, 13), (math.copysign(rng.uniform(.1, .35), x), rng.uniform(-.25, .05)), i,
                 near and y < 0)                            # those that riders pass
        colours = (('coral', 'white'), ('sun', 'white'), ('sky', 'white'), ('berry', 'white'))
        if near:
            hut(m, (-25, -5, 5.2), 1.3, 'coral', 22)
            hut(m, (26, -5, 5.2), 1.3, 'sky', -22)
            for i, (x, y) in enumerate(((-20, -13), (-29, -15), (21, -14), (29, -15), (-15, -33), (16, -33))):
                parasol(m, (x, y, 4), 2.7, colours[i % 4], rng.uniform(-12, 12), 40 * i)
                lounger(m, (x + 2.0, y - 1.6, 4.25), 160 + 13 * i, (colours[(i + 1) % 4][0], 'white'))
            for i, (x, y, a) in enumerate(((-8, -35, 15), (5, -36, 10), (31, -21, 40), (-33, -20, -30), (35, -6, 70))):
                with m.at(T(x, y, 4.38) @ R('Z', a)):
                    m.pillow((1.5, 3.0, .16), ('sky', 'berry', 'sun', 'mint', 'grape')[i], power=8, segs=10, rings=3)
            for i, (x, y, q) in enumerate(((-38, -8, 1.6), (-34, 16, 2.2), (38, -9, 1.9), (33, 20, 2.4),
                                           (-5, 36, 2.0))):
                rock(m, (x, y, 4.4), q, i)
            for i, (x, y, z) in enumerate(((-19, -1, 12), (21, 1, 11), (-5, 2, 11.8), (12, 9, 12), (-8, 14, 21.5))):
                bush(m, (x, y, z), 1.5, ('leaf', 'berry' if i % 2 else 'white'), i)
        else:                                                 # spots of colour
            for x, y, z, q, h, i in ((-25, -5, 4, 5, 8, 0), (26, -5, 4, 5, 8, 2), (-20, -13, 6, 3, 2, 1), (-29, -15, 6, 3, 2, 0),
                                     (21, -14, 6, 3, 2, 3), (29, -15, 6, 3, 2, 2)):
                with m.at(T(x, y, z)):
                    m.lathe([(q, 0), (0, h)], lambda _, j, i=i: colours[i][j % 2], segs=8, crisp=True)
        shallows(m, r, 27, 3, segs=48 if near else 24)
        return {'Island': m, 'Pool': (None, (0, -20, 3.9))}
    return build


def start_deck():
    """The pool that the slide leaves from, high above the sea on a striped column: its water runs over the slide's lip.
    Origin: the first point of the track's spline."""
    m, r, level = Model(), 9.5, -1.94
    middle = -r * .86                                          # its rim passes below the slide
    with m.at(T(0, middle, -2.32)):
        with m.tint(rise(-6, 0, .2, .04)):
            m.lathe([(3.2, -30), (2.6, -24), (2.4, -9), (3.2, -5.5), (r * .8, -1.6), (r, -1.0)],
                    lambda i, j: ('coral', 'white', 'cream', 'cream', 'coral')[i], segs=30, crisp=True, gloss=.2)
            m.lathe([(r, -1.0), (r + .35, -.7), (r + .2, -.35), (0, -.3)], lambda i, j: 'flow' if i == 2 else 'coral',
                    segs=30, crisp=True, gloss=.2)
            around = [math.radians(28 + 304 * i / 44) for i in range(45)]  # from the slide's one wall to the other
            m.sweep([((r - .1) * math.sin(a), (r - .1) * math.cos(a), .32) for a in around], [.62] * len(around),
                    lambda t, a: ('coral', 'white')[int(t * 15.99) % 2], sides=9, crisp=True, gloss=.45)
    segs, rim, lip = 72, r - .42, -1.9
    shore = [(-rim * math.sin(TAU * j / segs), middle + rim * math.cos(TAU * j / segs)) for j in range(segs)]
    shore = [(x, min(y, lip + max(abs(x) - 4.9, 0))) for x, y in shore]
    steps = ((1, 1), (.965, .92), (.9, .5), (.5, .25), (0, 0))  # of the way to the shore, and how shallow it looks there
    m.patch([[(q * x, middle + q * (y - middle), level) for x, y in shore[:segs if q else 1]] for q, _ in steps], 'flow',
            close=True, uv=lambda i, j: (steps[i][1], j / segs), material='pool')
    foam = [[(x, lip + reach * (1 + .35 * math.sin(2.3 * x + 4 * reach) + .3 * math.sin(5.1 * x)), level + lift) for x in
             (5.6 * (i / 20 - 1) for i in range(41))] for reach, lift in ((-.32, .03), (.42, .1))]
    m.patch(foam, 'white', gloss=.1, glow=.35)                 # where the water breaks over the lip
    for s in (-1, 1):
        with m.at(T(6.4 * s, middle - 4.6, level - .1)):
            m.lathe([(1.15, -.4), (1.25, .1), (1.05, .34), (0, .40)], lambda i, j: 'sand' if i else 'sand_wet', segs=14)
            palm(m, (0, 0, .3), 5.4, (.18 * s, -.05), 3 + s)
    return m


MODELS = dict(pool_arch=(pool_arch, 1.2), podium=(podium, 1.5),
              **{f'pedestal_{place}': (pedestal(place), 1.5) for place in (1, 2, 3)},
              start_deck=(start_deck, 2), pool=(pool, 1.2))
MODELS['start_deck_far'] = simplified(start_deck, .25), 0
