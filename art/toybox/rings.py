"""Floaties: a flattened torus, 2 m across and half a metre high, some with a figurehead towards +Y.
Origin: the centre at the water line, which is also the origin of a seated rider. At most 800 triangles;
the doughnuts more, since one of them is what every player first sees from close by."""
import math

from mathutils import Vector

from .mesh import Model, TAU, facing, rad, rise

RING, TUBE, FLAT, LIFT = .68, .30, .86, .16     # radii of the torus, its flatness, its centre above the water
AROUND = (-85, -38, -8, 20, 50, 82, 114, 150, 205)     # stops round the tube, dense where one looks


def on(a, b, off=0.0):
    """Point on a ring: angle a round it (90 = front), b round the tube (0 = outside, 90 = top)."""
    a, b = rad(a), rad(b)
    q = RING + (TUBE + off) * math.cos(b)
    return Vector((q * math.cos(a), q * math.sin(a), LIFT + (TUBE * FLAT + off) * math.sin(b)))


def tube(m, colour, segs=30, around=AROUND, off=lambda a, b: 0, **k):
    """The plain ring, open below the water line; a colour function gets (segment, stop), `off` both angles."""
    with m.tint(rise(LIFT - .22, LIFT + .26, .30, .06)):
        angles = [360 * (i % segs) / segs for i in range(segs + 1)]
        m.patch([[on(a, b, off(a, b)) for b in around] for a in angles], colour, flip=True,
                **{'gloss': .55, 'crisp': True, **k})


def eyes(m, centre, gap, size, forward=.0, up=.0, shine=True):
    for s in (-1, 1):
        p = Vector(centre) + Vector((s * gap, forward, up))
        m.ball(p, (size * .6, size * .8, size), 'ink', segs=7, rings=3, gloss=.2)
        if shine:
            m.ball(p + Vector((s * size * .40, size * .42, size * .38)), size * .36, 'white', segs=5, rings=3, glow=1)


def donut(dough='#E79A4B', icing='#FF6FB5'):
    m, segs = Model(), 36
    m.patch([[on(360 * (i % segs) / segs, b) for b in (172, 240, 300, 330, 355, 376)] for i in range(segs + 1)], dough,
            gloss=.2, flip=True)
    rows = []
    for i in range(segs + 1):
        a = 360 * (i % segs) / segs
        drip = 11 * math.sin(rad(a * 6)) + 6 * math.sin(rad(a * 3 + 40))
        rows.append([on(a, b, o) for b, o in ((-8 - drip, -.01), (-1 - drip, .026), (14 - drip * .6, .042), (36, .049), (58, .051),
                                              (82, .052), (110, .051), (142, .048), (184 + drip * .4, -.01))])
    with m.tint(rise(LIFT, LIFT + .3, .18, .05)):
        m.patch(rows, icing, gloss=.6, flip=True)
    colours = ['white', 'sun', 'sky', 'lime', 'white', 'coral']
    for i in range(12):
        a, b = i * 137.5, 42 + (i * 61) % 100
        m.sweep([on(a, b, .054), on(a + 6 * math.cos(i * 2.1), b + 15 * math.sin(i * 2.1), .054)], .027, colours[i % 6],
                sides=3, caps=1, gloss=.2)
    return m


def melon():
    m = Model()
    peel = lambda i: '#1F9A52' if (i // 2) % 2 else '#7FD83B'
    tube(m, lambda i, j: '#FF4D5E' if 3 <= j <= 6 else '#FFF0D8' if j in (2, 7) else peel(i), 32,
         (-85, -38, -8, 22, 36, 70, 104, 138, 152, 205))
    for i in range(14):
        with m.at(facing((0, 0, 1), on(i * 360 / 14, (94, 118, 66)[i % 3], .0))):
            m.ball((0, 0, 0), (.030, .040, .022), 'ink', segs=6, rings=2, gloss=.3)
    return m


def lifebuoy():
    m = Model()
    tube(m, lambda i, j: 'coral' if (i // 4) % 2 else 'white', 32)
    for a in range(0, 360, 90):                               # grab rope in four loops
        m.sweep([on(a + q, 4, o) for q, o in ((-31, .0), (-22, .06), (-8, .095), (8, .095), (22, .06), (31, .0))], .026,
                'sun', sides=4, caps=0,
                gloss=.2)
    return m


def stars():
    """The starter's ring: deep blue with white bands and yellow stars."""
    m = Model()
    tube(m, lambda i, j: 'white' if i % 8 in (0, 1) else '#3257E8', 32)
    for i in range(4):
        a = 90 * i + 56.25
        n = on(a, 62, .1) - on(a, 62)
        with m.at(facing(n, on(a, 62, .004))):
            rim = [((.135 if q % 2 == 0 else .062) * math.cos(TAU * q / 10 + .31),
                    (.135 if q % 2 == 0 else .062) * math.sin(TAU * q / 10 + .31)) for q in range(10)]
            m.patch([[(x, y, -.03) for x, y in rim], [(x, y, .014) for x, y in rim], [(0, 0, .035)]], 'sun', close=True,
                    gloss=.4, glow=.1)
    return m


def seeds(m, count, colour, size, heights=(94, 118, 66), **k):
    """Little flattened balls spread over the upper side."""
    for i in range(count):
        a, b = 360 * i / count, heights[i % len(heights)]
        with m.at(facing(on(a, b, .1) - on(a, b), on(a, b))):
            m.ball((0, 0, 0), (size, size * 1.25, size * .55), colour, **{'segs': 6, 'rings': 2, 'gloss': .3, **k})


def slice_of(peel, pith, flesh, pips=None):
    """Citrus and kiwi: the flesh in segments between the rinds."""
    def build():
        m = Model()
        tube(m, lambda i, j: pith if j in (2, 7) or (3 <= j <= 6 and i % 4 == 0) else flesh if 3 <= j <= 6 else peel,
             32,
             (-85, -38, -8, 22, 36, 70, 104, 138, 152, 205))
        if pips:
            seeds(m, 16, pips, .026, (112, 100))
        return m
    return build


def pattern(colour, segs=32, **k):
    """A plain ring painted by a function of (segment, stop)."""
    def build():
        m = Model()
        tube(m, colour, segs, **k)
        return m
    return build


def spotted(ground, dots, size=.075, count=20):
    def build():
        m = Model()
        tube(m, ground, 28)
        seeds(m, count, dots, size, (96, 48, 140, 15), segs=8, glow=.05)
        return m
    return build


def cookie():
    m = Model()
    tube(m, '#E2A45C', 30, gloss=.1)
    seeds(m, 15, '#6B3A22', .070, (88, 52, 128), segs=7, rings=2, gloss=.5)
    return m


def pizza():
    """Crust outside and inside, cheese, salami and basil."""
    m = Model()
    tube(m, lambda i, j: '#FFD166' if 3 <= j <= 5 else '#E8573A' if j in (2, 6) else '#D9964A', 30, gloss=.2)
    seeds(m, 10, 'coral', .105, (90, 64, 116), segs=9)
    seeds(m, 7, 'leaf', .055, (76, 120, 100))
    return m


def strawberry():
    m = Model()
    tube(m, '#FF4560', 28)
    seeds(m, 20, 'gold_pale', .028, (90, 44, 132, 12), segs=5)
    for i in range(5):                                        # a collar of leaves in front
        a = 90 + 24 * (i - 2)
        m.sweep([on(a, 120, .0), on(a, 80, .06), on(a + 3 * (i - 2), 40, .07)], [.05, .095, .015], 'leaf', sides=4,
                caps=1, flat=.4, gloss=.2)
    return m


def pineapple():
    m = Model()
    tube(m, lambda i, j: '#FFC93B' if (i + j) % 2 else '#F2A32B', 32, gloss=.3)
    f = on(90, 50)
    for i in range(7):
        q = (i - 3) / 3
        m.tube([f, f + Vector((.16 * q, .07, .17)), f + Vector((.34 * q, .05, .40 - .13 * abs(q)))], [.07, .065, .010],
               ('leaf', 'leaf_deep')[i % 2], n=4, sides=5, caps=1, gloss=.2)
    return m


def tennis():
    """A winding white seam on a bright ball."""
    m = Model()
    tube(m, '#D6F23C', 28, gloss=.15)
    m.sweep([on(10 * i, 62 + 42 * math.sin(rad(30 * i)), .012) for i in range(37)], .030, 'white', sides=4, caps=0)
    return m


def flower():
    """Eight petals round a golden ring."""
    m = Model()
    tube(m, 'sun', 24)
    for i in range(8):
        a = 45 * i + 22.5
        m.tube([on(a, 20, -.04), on(a, 5, .15), on(a, -10, .30)], [.15, .21, .05], ('#FF7DB8', '#FFA6CF')[i % 2], n=4,
               sides=6, caps=1, flat=.5, gloss=.4)
    return m


def cloudy():
    """Puffs outside, and between them others on top."""
    def puff(a, b):
        return .17 * abs(math.sin(rad(4.5 * a + (90 if b > 60 else 0)))) ** .7 * math.sin(rad(min(180, max(0, b + 85) * .62)))
    m = Model()
    tube(m, 'white', 36, (-85, -45, -10, 22, 50, 75, 105, 140, 205), puff, gloss=.2)
    return m


def royal():
    """Gold with a velvet band and jewels."""
    m = Model()
    tube(m, lambda i, j: 'ruby' if j in (3, 4) else 'gold', 28, gloss=.85)
    for i in range(10):
        p = on(36 * i, 66, .01)
        with m.at(facing(on(36 * i, 66, .1) - p, p)):
            m.lathe([(.085, -.03), (.085, .03), (.045, .06), (0, .06)], ('sky', 'gem', 'white')[i % 3], segs=6,
                    facet=True, gloss=.9, glow=.15)
    return m


RAINBOW = ('coral', 'mango', 'sun', 'lime', 'sky', 'grape')
RINGS = dict(
    stars=stars, lifebuoy=lifebuoy, donut=donut, melon=melon, orange=slice_of('#FF9A1F', '#FFF3DC', '#FFB347'),
    tennis=tennis,
    dots=spotted('berry', 'white'), cookie=cookie, lemon=slice_of('#FFD93B', '#FFFBE6', '#FFE873'),
    candy=pattern(lambda i, j: 'coral' if (i + j * 2) % 8 < 4 else 'white'), choco=lambda: donut('#C98A4B', '#7A4326'),
    strawberry=strawberry,
    kiwi=slice_of('#A9774A', '#E9F7B8', '#8FD63B', 'ink'), pizza=pizza, mint=lambda: donut('#F3C98B', '#6FE3C4'),
    pineapple=pineapple, flower=flower,
    rainbow=pattern(lambda i, j: RAINBOW[min(5, max(0, j - 1))], 30), cloud=cloudy, royal=royal)
MODELS = {f'ring_{name}': (f, .5) for name, f in RINGS.items()}
MODELS.update({f'{name}_far': (Model.far(f, .5, .16), reach) for name, (f, reach) in MODELS.items()})
