"""The skyline cup's kit. A tower is a shaft, which is stretched, with a crown on it; both are 40 m wide.

The city's shader reads a face's opacity as its finish: its own colour, the paint of the tower that it belongs to, that
paint with windows (u counts their columns), or streets."""
import math

from mathutils import Vector

from . import afloat, beach, creatures, land, ring_animals, worlds
from .mesh import TAU, Model, R, S, T

OWN = dict(gloss=.3)
PAINT = dict(gloss=.3, alpha=.75)
WINDOWS = dict(gloss=.3, alpha=.5)
STREETS = dict(gloss=0, alpha=.25)
WATER = dict(gloss=.6, glow=.6)


def square(half, z, depth=None):
    """With its corners cut, counter-clockwise; the long sides begin at even points."""
    x, y = half, depth or half
    c = min(x, y) * .16
    return [(-x + c, -y, z), (x - c, -y, z), (x, -y + c, z), (x, y - c, z),
            (x - c, y, z), (-x + c, y, z), (-x, y - c, z), (-x, -y + c, z)]


def block(m, profile, colour, longer=0, finish=OWN):
    """profile: (half width, height) upwards; a width of 0 closes it."""
    rows = [square(half, z, half + longer) if half else [(0, 0, z)] for half, z in profile]
    m.patch(rows, colour, close=True, facet=True, crisp=callable(colour), **finish)


def storeys(m, half, low, high, columns):
    foot, head = square(half, low), square(half, high)
    for i in range(8):
        wall = [[foot[i], foot[(i + 1) % 8]], [head[i], head[(i + 1) % 8]]]
        if i % 2:
            m.patch(wall, 'cream', **OWN)
        else:
            m.patch(wall, 'white', uv=lambda _, j: (j * columns + i * 8, 1), **WINDOWS)


def drum(m, radius, low, high, columns):
    rows = [[(radius * math.cos(TAU * j / 12), radius * math.sin(TAU * j / 12), z) for j in range(13)] for z in (low, high)]
    m.patch(rows, 'white', uv=lambda _, j: (j * columns / 12, 1), **WINDOWS)


def cornice(m, floor, half=20, z=0):
    """A cream parapet round a floor 2 above z."""
    block(m, [(half, z), (half + 1.4, z + 1), (half + 1.4, z + 3.2), (half - 1, z + 3.2), (half - 1, z + 2), (0, z + 2)],
          lambda i, j: floor if i == 4 else 'cream')


def tree(m, x, y, z, r, colour, near):
    with m.at(T(x, y, z)):
        m.lathe([(r * .2, 0), (r * .16, r)], 'trunk', segs=3, **OWN)
        m.ball((0, 0, r * 1.6), r, colour, **(dict(segs=12, rings=7) if near else dict(segs=6, rings=4)), **OWN)


def sunshade(m, x, y, z, r, colour):
    with m.at(T(x, y, z)):
        m.lathe([(r * .06, 0), (r * .06, r)], 'white', segs=3, **OWN)
        m.lathe([(r, r), (0, r * 1.45)], lambda i, j: (colour, 'white')[j % 2], segs=8, crisp=True, **OWN)


def piece(build):
    def made(*arguments):
        m = Model()
        build(m, *arguments)
        return m
    return made


@piece
def shaft_square(m):
    storeys(m, 20, 0, 100, 4)
    block(m, [(20, 100), (0, 100)], 'cream')


@piece
def shaft_round(m):
    drum(m, 20, 0, 100, 14)
    m.lathe([(20, 100), (0, 100)], 'cream', segs=12, **OWN)


@piece
def crown_steps(m):
    block(m, [(20, 0), (21.4, 1), (21.4, 3), (0, 3)], 'cream')
    for half, low, high, columns in ((14, 3, 19, 3), (8.5, 21, 35, 2)):
        storeys(m, half, low, high, columns)
        block(m, [(half + 1.2, high), (half + 1.2, high + 2), (0, high + 2)], 'cream')
    m.lathe([(5, 37), (1.6, 44), (0, 62)], 'gold', segs=6, gloss=.8, glow=.2)


@piece
def crown_clock(m, near=True):
    block(m, [(20, 0), (21.4, 1), (21.4, 3), (0, 3)], 'cream')
    block(m, [(15, 3), (15, 29)], 'white', finish=PAINT)
    block(m, [(15, 29), (18, 31), (9, 42), (0, 62)], lambda i, j: 'coral' if i else 'cream')
    for turn in range(4):
        with m.at(R('Z', 90 * turn) @ T(0, -15.3, 16) @ R('X', 90)):
            m.lathe([(10.5, 0), (8.8, .5), (0, .5)], lambda i, j: ('gold', 'white')[i], segs=24 if near else 12, crisp=True,
                    glow=.5)
            for angle, length in ((-60, 7.2), (50, 5)):
                with m.at(R('Z', angle)):
                    m.patch([[(-.9, -1, .9), (.9, -1, .9)], [(-.6, length, .9), (.6, length, .9)]], 'ink', **OWN)


@piece
def crown_pool(m, near=True):
    cornice(m, 'sand')
    with m.at(T(-3.5, 0, 0)):
        block(m, [(12, 2), (12, 3.4), (10.6, 3.4)], 'white', longer=4)
        block(m, [(10.6, 3.4), (8, 3.3), (0, 3.3)], lambda i, j: ('flow_light', 'flow')[i], longer=4, finish=WATER)
    for y, colour in ((-11, 'coral'), (0, 'sun'), (11, 'berry')):
        sunshade(m, 13.8, y, 2, 4.6, colour)
    for x, y, colour in ((-6, -7, 'berry'), (-1, 6, 'sun')) if near else ():
        with m.at(T(x, y, 3.8)):
            m.torus(2.6, 1.1, lambda i, j: (colour, 'white')[i // 3 % 2], segs=12, sides=5, crisp=True, gloss=.5)


@piece
def crown_garden(m, near=True):
    cornice(m, 'grass')
    for x, y, r, colour in ((-9, -8, 7, 'leaf'), (9, -6, 5.2, '#FF8FC0'), (1, 10, 6, 'leaf_deep')):
        tree(m, x, y, 2, r, colour, near)


@piece
def crown_pad(m, near=True):
    cornice(m, '#8F86E8')
    m.lathe([(15, 2), (15, 3.6), (12.5, 3.6), (0, 3.6)], lambda i, j: ('white', 'sun', 'mint')[i],
            segs=32 if near else 12, crisp=True, facet=True, **OWN)
    star = [((9, 4)[j % 2] * math.cos(TAU * j / 10), (9, 4)[j % 2] * math.sin(TAU * j / 10), 4.2) for j in range(10)]
    m.patch([star, [(0, 0, 5)]], 'white', close=True, **OWN)


@piece
def crown_dome(m):
    m.lathe([(20, 0), (22, 1.5), (22, 3.5), (17, 3.5)], 'cream', segs=12, facet=True, **OWN)
    for stripe, finish in enumerate((PAINT, OWN)):
        for j in range(stripe, 12, 2):
            m.patch([[(r * math.cos(TAU * k / 12), r * math.sin(TAU * k / 12), z) for k in (j, j + 1)]
                     for r, z in ((17, 3.5), (18, 11), (14, 20), (6, 26), (1, 31))], 'white', **finish)
    m.ball((0, 0, 33), 3.2, 'gold', segs=6, rings=4, gloss=.8, glow=.2)


@piece
def crown_turret(m):
    m.lathe([(20, 0), (22, 1.5), (22, 3.5), (18.5, 3.5), (13, 3.5)], lambda i, j: 'grass' if i == 3 else 'cream', segs=12,
            crisp=True, facet=True, **OWN)
    drum(m, 13, 3.5, 19, 9)
    m.lathe([(13, 19), (16.5, 20), (7, 32), (0, 52)], lambda i, j: ('berry', 'white')[j % 2] if i else 'cream', segs=12,
            crisp=True, **OWN)


@piece
def saucer(m):
    """On the slim tower in a spiral's middle."""
    m.lathe([(20, 0), (24, 6), (42, 16), (44, 20), (42, 27), (44, 29), (30, 37), (9, 42)],
            lambda i, j: ('cream', ('coral', 'white')[j // 2 % 2], 'sun', 'sky', 'sun', ('white', 'mint')[j % 2], 'coral')[i],
            segs=24, crisp=True, gloss=.5)
    for i in range(24):                                       # a slide leads closely past its roof
        m.ball((40.5 * math.cos(TAU * i / 24), 40.5 * math.sin(TAU * i / 24), 31.5), 1.6, 'gold', segs=6, rings=4, glow=.4)
    m.lathe([(9, 42), (6, 56), (4.5, 68), (3, 80), (2, 92)], lambda i, j: ('white', 'coral')[i % 2], segs=8, crisp=True, **OWN)
    m.ball((0, 0, 96), 7, 'gold', gloss=.8, glow=.3)


@piece
def park(m, near=True):
    block(m, [(24, 0), (23, 2), (0, 2)], lambda i, j: ('grass_deep', 'grass')[i])
    for x, y, r, colour in ((-12, -11, 9, 'leaf'), (12, -9, 7, '#FF8FC0'), (10, 12, 9.5, 'leaf_deep'), (-11, 12, 6.5, 'lime')):
        tree(m, x, y, 2, r, colour, near)


@piece
def wheel(m):
    block(m, [(20, 0), (21.4, 1), (21.4, 3), (0, 3)], 'cream')
    for x in (-15, 15):
        for y in (-1, 1):
            m.sweep([(x, 9 * y, 3), (0, 3 * y, 46)], 1.5, 'white', sides=5, caps=0, **OWN)
    with m.at(T(0, 0, 46) @ R('X', 90)):
        m.torus(34, 1.6, 'berry', segs=24, sides=5, **OWN)
        m.torus(20, 1, 'sun', segs=24, sides=4, **OWN)
        m.ball((0, 0, 0), 5.5, 'sun', **OWN)
        for i in range(12):
            x, y = 34 * math.cos(TAU * i / 12), 34 * math.sin(TAU * i / 12)
            m.sweep([(0, 0, 0), (x, y, 0)], .7, 'white', sides=4, caps=0, **OWN)
            m.ball((x, y - 2, 0), 5.2, ('coral', 'mint', 'sun', 'grape')[i % 4], segs=8, rings=5, gloss=.5)


@piece
def tunnel(m):
    """Lines a hole through a shaft of the same scale; seen from inside."""
    with m.at(T(0, 0, 12.5) @ R('X', 90)):
        m.lathe([(12.5, 20 - 2.5 * i) for i in range(17)],
                lambda i, j: 'white' if i % 2 else ('berry', 'mango', 'sun', 'mint', 'sky', 'grape')[i // 2 % 6], segs=24,
                crisp=True, glow=.75)


@piece
def ring(m):
    with m.at(R('X', 90)):
        m.torus(13.7, 2, lambda i, j: ('coral', 'white')[i // 3 % 2], segs=24, sides=8, crisp=True, gloss=.5, glow=.3)


@piece
def plate(m):
    """The island: 100 m in radius, its streets 60 above its foot."""
    m.lathe([(100, 0), (100, 60)], 'cream', segs=48, **OWN)
    m.lathe([(100, 60), (98.5, 60)], 'sand', segs=48, **OWN)
    m.lathe([(r, 60) for r in (98.5, 75, 50, 25, 0)], 'white', segs=48, **STREETS)


def statue(build, width):
    """A toy, as large as a house, on a tower's roof."""
    def made():
        toy, m = build(), Model()
        toy = toy if isinstance(toy, Model) else next(iter(toy.values()))
        toy.faces = [(*face[:2], (*face[2][:3], 1), *face[3:]) for face in toy.faces]
        low, high = extent(toy)
        cornice(m, 'flow')
        return m.add(toy, T(0, 0, 2) @ S(width / max(high - low)) @ T(-(low.x + high.x) / 2, -(low.y + high.y) / 2, -low.z))
    return made


def extent(model):
    return [Vector([pick(p[k] for p in model.points) for k in range(3)]) for pick in (min, max)]


def terrace_things(m, places):
    for number, (x, y, z) in enumerate(places):
        if number % 2:
            beach.parasol(m, (x, y, z), 3, (('coral', 'sky', 'sun')[number // 2 % 3], 'white'))
        else:
            land.palm(m, (x, y, z), 10, (.1, .05), number)


@piece
def podium(m):
    """The terrace round the finish pool, at the pool's origin. The slide comes in from -Y."""
    m.lathe([(29, -21), (31, -20), (31, -13), (33, -12), (33, -5), (35, -4), (37, -1), (37, 1.6), (35.6, 1.6), (35.6, .7)],
            lambda i, j: {1: ('sky', 'white')[j % 2], 3: ('grape', 'white')[j % 2], 6: ('coral', 'white')[j // 2 % 2]}.get(i, 'cream'),
            segs=48, crisp=True, facet=True)
    m.lathe([(35.6, .7), (29, .7), (28, .7), (21.5, .7), (15, .7)],
            lambda i, j: ('grass', 'white', ('#FFE3A6', '#FFD384')[j // 2 % 2], ('#FFD384', '#FFE3A6')[j // 2 % 2])[i],
            segs=48, crisp=True, gloss=.05, rim=.15)
    terrace_things(m, [(31 * math.sin(math.radians(a)), 31 * math.cos(math.radians(a)), .7) for a in range(-140, 141, 20)])


@piece
def start_roof(m):
    """The roof under the first tube, which runs along +Y from the origin."""
    with m.at(T(0, 14, 0)):
        block(m, [(24, -10), (28, -6), (28, 2), (26, 2), (26, 1), (0, 1)], lambda i, j: ('grape', 'cream', 'white', 'cream', 'grass')[i],
              longer=14)
        with m.at(T(0, 0, 1)):
            block(m, [(12, 0), (12, .6), (11, .6)], 'white', longer=24)
            block(m, [(11, .6), (0, .6)], 'flow', longer=24, finish=WATER)
    terrace_things(m, [(side * 17, y, 1) for side in (-1, 1) for y in range(-14, 51, 16)])


# id: (class, builder, builder of what is seen from afar)
KIT = dict(
    shaft_square=('Block', shaft_square), shaft_round=('Block', shaft_round), plate=('Landmark', plate),
    crown_steps=('Prop', crown_steps), crown_clock=('Prop', crown_clock, lambda: crown_clock(False)),
    crown_garden=('Prop', crown_garden, lambda: crown_garden(False)),
    crown_pool=('Prop', crown_pool, lambda: crown_pool(False)), crown_pad=('Prop', crown_pad, lambda: crown_pad(False)),
    crown_dome=('Prop', crown_dome), crown_turret=('Prop', crown_turret), park=('Prop', park, lambda: park(False)),
    balloon=('Prop', afloat.balloon(('berry', 'white', 'sun', 'white'))),
    saucer=('Landmark', saucer), clash_tunnel=('Landmark', tunnel), clash_ring=('Landmark', ring),
    statue_wheel=('Statue', wheel), statue_duck=('Statue', statue(creatures.duck, 56)),
    statue_flamingo=('Statue', statue(ring_animals.flamingo, 62)),
    statue_ice_cream=('Statue', statue(worlds.ice_cream, 72)))
# From the second distance on they have half their triangles; windows would not survive that.
SIMPLIFIED = ('crown_clock crown_garden crown_pool crown_pad crown_dome park balloon saucer '
              'statue_wheel statue_duck statue_flamingo statue_ice_cream').split()
DECKS = dict(podium=podium, start_roof=start_roof)
