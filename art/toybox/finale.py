"""What makes the finish a feast: the crowd on its stands, what one sees under water, and the showcase's things."""
import math
import random

from .mesh import Model, R, S, T, TAU, rise
from .palette import blend
from .simplify import simplified

SHIRTS = ('coral', 'sun', 'mint', 'grape', 'berry', 'sky', 'mango')
GARDEN = .2   # gloss of what grows under water: content/shaders/basin.glsl lights it
HAIR = ('hair_brown', 'hair_black', 'hair_blond', 'hair_ginger', 'hair_pink')


def fan(m, number):
    """One of the crowd, arms up."""
    skin, shirt, shorts = f'skin{number * 3 % 5 + 1}', SHIRTS[number % 7], SHIRTS[(number + 3) % 7]
    m.lathe([(.22, 0), (.31, .26), (.31, .52), (.25, .80), (.11, .96)], lambda i, j: shirt if i else shorts, segs=9,
            crisp=True, gloss=.15)
    m.ball((0, 0, 1.24), (.39, .35, .35), skin, segs=12, rings=6, gloss=.15)
    m.ball((0, -.08, 1.35), (.42, .37, .33), HAIR[number * 2 % 5], segs=11, rings=5, gloss=.15)
    for s in (-1, 1):
        hand = (.58 * s, .05, 1.30 - .5 * (s > 0 and number % 3 == 0))
        m.sweep([(.16 * s, 0, .72), hand], [.095, .085], skin, sides=5, caps=0)
        m.ball(hand, .125, skin, segs=6, rings=3)
        with m.at(T(.14 * s, .330, 1.22) @ R('X', -90) @ S(1, 1.4, 1)):
            m.lathe([(.055, -.02), (0, .025)], 'ink', segs=12)
    m.sweep([(-.10, .31, 1.11), (0, .315, 1.07), (.10, .31, 1.11)], [.015, .04, .015], 'mouth', sides=4, caps=0)


def crowd():
    """Two rows for a stand, looking towards +Y."""
    m, rng = Model(), random.Random(1)
    for i, (x, y, z) in enumerate(((-2.4, .6, .7), (-.8, .6, .7), (.8, .6, .7), (2.4, .6, .7), (-1.6, -.9, 1.7), (0, -.9, 1.7),
                                   (1.6, -.9, 1.7))):
        with m.at(T(x, y, z) @ R('Z', rng.uniform(-14, 14)) @ R('Y', rng.uniform(-6, 6)) @ S(1.25)):
            fan(m, i)
    return m


def stand():
    """Two steps, 7 m wide, under a string of pennants."""
    m = Model()
    for y, z, colour in ((.7, .7, 'sun'), (-.8, 1.7, 'white')):
        with m.at(T(0, y, z / 2 - .3)):
            m.pillow((7, 1.7, z + .6), colour, power=12, segs=8, rings=4, gloss=.3)
    sag = lambda t: (7 * t - 3.5, -1.5, 6.2 - 3.2 * t * (1 - t))
    for x in (-3.5, 3.5):
        m.sweep([(x, -1.5, 0), (x, -1.5, 6.3)], .09, 'white', sides=4, caps=1)
    m.sweep([sag(i / 6) for i in range(7)], .04, 'white', sides=3, caps=0)
    for i in range(7):
        a, b = sag((i + .1) / 7), sag((i + .9) / 7)
        m.cloth([[a, b], [((a[0] + b[0]) / 2, -1.5, (a[2] + b[2]) / 2 - 1)]], SHIRTS[i], glow=.4)
    return m


def leaf(m, height, width, lean, colours):
    """A soft blade with a fold, pointed at the top; it leans towards +X."""
    rows = []
    for i in range(7):
        t = i / 6
        x, w = lean * t * t + .09 * height * math.sin(5 * t), width * (.12 + .88 * math.sin(2.4 * t)) * (1 - t ** 4)
        rows.append([(x, -w, height * t), (x - .5 * w, 0, height * t), (x, w, height * t)] if i < 6 else [(x, 0, height)])
    m.patch(rows, lambda i, j: blend(*colours, i / 6), gloss=GARDEN)


def finger_coral(m, colours):
    """Round fingers from one foot, paler at their ends."""
    for i in range(5):
        out, high = ((.1, 1.7), (.9, .8), (.8, 1.3), (1.0, .9), (.75, 1.2))[i]
        with m.at(R('Z', 90 * i)):
            m.sweep([(out * q, 0, high * z) for q, z in ((0, -.1), (.7, .5), (1, 1), (1.03, 1.2), (1.04, 1.28))],
                    [.32, .29, .34, .26, .01], lambda t, a: blend(*colours, t), sides=8, caps=0, gloss=GARDEN)


def round_coral(m, colours):
    for x, y, q in (0, 0, 1), (1.15, .5, .7), (.5, -1.05, .55):
        m.ball((x, y, .1), (q, q, .9 * q), lambda i, j: blend(*colours, i / 6), segs=14, rings=6, gloss=GARDEN)


def basin(r=21.0):
    """Below the pool: striped walls, a ceiling round the water's surface, a sandy floor. Low beds of leaves and corals stand
    along the wall, but none in front (+Y): the game turns that side behind whom the camera watches."""
    m, rng, segs, sand = Model(), random.Random(5), 32, '#E4FFF4'
    m.lathe([(13.6, 1.2), (15, 0), (r, -1.2)], '#7FE9FF', segs=segs, gloss=0)
    m.lathe([(r, z) for z in (0, -2, -3, -7, -11, -12, -17)], lambda i, j: '#E8FCFF' if i in (1, 4) else '#34C3F3', segs=segs,
            crisp=True, gloss=0)
    m.lathe([(r, -17), (15, -17.6), (8, -17.8), (0, -17.6)], sand, segs=segs, gloss=0)
    greens = ('#0FA58A', '#5BE8B0'), ('#2FA84A', '#B4EE5A')
    corals = ('#FF2E74', '#FF9CC4'), ('#8A3DFF', '#DDB0FF'), ('#FF4038', '#FFA08C')
    for i in range(9):
        place = R('Z', 90 + 21 + 39.75 * i + (rng.uniform(-6, 6) if 0 < i < 8 else 0)) @ T(rng.uniform(16, 17.5), 0, -17.45)
        with m.at(place @ R('Z', rng.uniform(0, 360)) @ S(1.2)):
            m.lathe([(2.6, -.3), (1.9, .05), (1.1, .18), (0, .2)], lambda a, b: sand if a < 2 else '#A9D9DC', segs=10, gloss=0)
            (finger_coral, round_coral)[i % 2](m, corals[i % 3])
            for k in range(4):
                with m.at(R('Z', 100 + 50 * k) @ T(1.6 + .3 * (k % 2), 0, -.1) @ R('Z', rng.uniform(-40, 40))):
                    leaf(m, rng.uniform(2, 3), .36, rng.uniform(.4, .9), greens[(i + k) % 2])
    return m


def shafts():
    """Sunlight that falls into the pool: upright sheets; alpha is how bright."""
    m, rng = Model(), random.Random(2)
    for i in range(14):
        w = rng.uniform(.5, 1.3)
        with m.at(R('Z', i * 137.5) @ T(rng.uniform(2.5, 10), 0, 0) @ R('Z', rng.uniform(50, 130))):
            rows = [[(x * w * (1 + t) + 3 * t, 0, 1 - 17 * t) for x in (-1, 0, 1)] for t in (0, .4, 1)]
            m.patch(rows, lambda a, b: (lambda v: (v, v, v))((1, .55, 0)[a] * (b == 1)))
    return m


def shoal():
    """Toy fish on circles round the origin; the game turns them. None swims as deep as a dive ends, behind his head."""
    m, rng = Model(), random.Random(7)
    for i in range(14):
        colour = ('mango', 'sun', 'berry', 'coral')[i % 4]
        with m.at(R('Z', i * 137.5) @ T(rng.uniform(5, 15), 0, rng.uniform(-11, -4)) @ S(rng.uniform(.8, 1.3))):
            with m.at(R('X', 90)):
                m.ball((0, 0, 0), (.26, .46, .7), lambda a, b: 'white' if a in (2, 5) else colour, segs=10, rings=8, crisp=True,
                       gloss=.4)
            fin = [(-.50, 0), (-.80, .20), (-1.10, .44), (-1.22, .30), (-1.08, 0)]
            for up in (1, -1):
                m.cloth([[(0, y, z * up) for y, z in fin[:3]], [(0, y, z * up) for y, z in (fin[4], fin[4], fin[3])]], colour)
            m.cloth([[(0, .12, .42), (0, -.14, .66), (0, -.34, .62)], [(0, .12, .36), (0, -.14, .36), (0, -.38, .34)]], colour)
            for s in (-1, 1):
                m.ball((.18 * s, .42, .10), .085, 'ink', segs=8, rings=4)
    return m


def showcase_ring(stripe=4, sides=12):
    """White with eight grey and white stripes of so many segments: its material colours it."""
    m = Model()
    with m.at(T(0, 0, .17)):
        m.torus(.70, .31, lambda i, j: '#FFFFFF' if i // stripe % 2 else '#DEDEDE', segs=8 * stripe, sides=sides, flat=.86,
                crisp=True, gloss=.5)
    return m


def fin():
    """A shark's back fin, in a round wake."""
    m = Model()
    with m.tint(rise(0, 1.4, .3, .1)):
        rows = [[(w * math.cos(TAU * j / 16), y + d * math.sin(TAU * j / 16), z) for j in range(16)]
                for w, d, y, z in ((.24, .90, 0, -.1), (.22, .78, -.04, .25), (.19, .62, -.14, .6), (.14, .42, -.32, .95),
                                   (.08, .22, -.56, 1.22))]
        m.patch([*rows, [(0, -.74, 1.32)]], '#5A6FB8', close=True, gloss=.5)
    for width, length, thick in ((.62, 1.25, .10), (1.05, 1.75, .055)):
        with m.at(T(0, -.25, .02) @ S(width, length, .4)):
            m.torus(1, thick / width, 'white', segs=26, sides=6, glow=.5)
    return m


WHEEL, HUB, SEATS = 15, 23, 10   # metres of radius, and from the sea to the axle


def wheel():
    """A big wheel that lies flat, since it turns about its up axis. Its cabins hang on the bars between the rims."""
    m = Model()
    for z in (-2.1, 2.1):
        with m.at(T(0, 0, z)):
            m.torus(WHEEL, .5, lambda i, j: 'white' if i // 2 % 2 else 'coral', segs=40, sides=4, crisp=True, gloss=.4)
            m.torus(WHEEL * .55, .3, 'sun', segs=20, sides=3, gloss=.4, glow=.4)
    for i in range(SEATS):
        x, y = WHEEL * math.cos(TAU * i / SEATS), WHEEL * math.sin(TAU * i / SEATS)
        m.sweep([(x, y, -2.4), (x, y, 2.4)], .55, 'gold_pale', sides=4, caps=1, glow=.8)
        for z in (-2.1, 2.1):
            m.sweep([(0, 0, z), (x, y, z)], .26, 'white', sides=3, caps=0)
    m.ball((0, 0, 0), (2.3, 2.3, 3.6), 'sun', segs=10, rings=6, gloss=.6, glow=.3)
    return m


def wheel_stand():
    """Its legs, on a rock in the sea."""
    m = Model()
    with m.tint(rise(0, HUB, .25, .05)):
        m.lathe([(13, -1), (12.5, 1.2), (11, 2.2), (0, 2.4)], 'sand', segs=14)
        for y in (-1, 1):
            for x in (-1, 1):
                m.sweep([(8 * x, 5 * y, 1.5), (0, 3.2 * y, HUB)], [.95, .65], 'grape', sides=6, caps=1, gloss=.4)
    return m


def wheel_cabin():
    """Round, so that it looks right whichever way the wheel faces; it hangs from its origin."""
    m = Model()
    shape = [(0, -4.3), (1.5, -4.1), (1.85, -2.8), (1.5, -2.75), (1.5, -1.6), (2.0, -1.6), (1.1, -.7), (0, -.3)]
    m.lathe(shape, lambda i, j: 'sun' if i < 3 else 'flow_light' if i == 3 else 'berry', segs=8, crisp=True, gloss=.5)
    return m


MODELS = dict(wheel=(wheel, 0), wheel_stand=(wheel_stand, 0), wheel_cabin=(wheel_cabin, 0),
              crowd=(crowd, 0), crowd_far=(simplified(crowd, .34), 0),
              stand=(stand, 0), basin=(basin, 0), shafts=(shafts, 0), shoal=(shoal, 0),
              showcase_ring=(showcase_ring, 0), showcase_ring_far=(lambda: showcase_ring(3, 7), 0),
              fin=(fin, 0))
