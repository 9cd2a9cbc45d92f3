"""What stands on the slides and hangs in the air. Anything that hurts is striped dark and yellow, as no slide is.

Heights: props on the slide have their origin on its floor; arches and gates on the track's spline, which runs 2.0 above
the floor and 1.4 below the rims (half width 4.74). Builders return {node name: Model} where parts move."""
import math
import random

from mathutils import Vector

from .mesh import Model, R, S, T, TAU, rad, rise
from .palette import blend
from .pickups import emblem, star_points, upright
from .simplify import simplified

HALF, DEPTH = 4.74, 3.4                         # the half-pipe: half width, height of the walls
RIM = 1.4


def striped(t, n=8, a='coral', b='white'):
    return a if int(t * n + 1e-6) % 2 == 0 else b


DANGER, WARNING = '#2A1660', '#FFD21F'


def hazard(t, n):
    return striped(t, n, DANGER, WARNING)


def warning_sign(m, x, foot, height):
    """A pole with a round sign, which is seen over the riders ahead long before what it stands on."""
    m.sweep([(x, 0, foot), (x, 0, foot + height)], .07, DANGER, sides=4, caps=0)
    with m.at(T(x, 0, foot + height + .4)):
        with m.at(R('X', 90)):
            m.lathe([(0, -.07), (.44, -.07), (.57, 0), (.44, .07), (0, .07)], lambda i, j: WARNING if i in (0, 3) else DANGER,
                    segs=16, crisp=True, glow=.6)
        for top, bottom in ((.30, -.06), (-.16, -.30)):
            for s in (-1, 1):
                m.patch([[(q, .09 * s, z) for q in (-.065, .065)] for z in (bottom, top)], DANGER, flip=s > 0)


def floor(x):
    """Height of the slide's floor above its lowest line."""
    return DEPTH * (1 - math.sqrt(max(0, 1 - (x / HALF) ** 2)))


def fragment():
    """What flies when an obstacle breaks: a round stump with its stripe, 1 m long."""
    m = Model()
    m.lathe([(0, -.5), (.38, -.34), (.42, .14), (.36, .42), (0, .5)], lambda i, j: (DANGER, WARNING, DANGER, '#FFF3DC')[i], segs=12,
            crisp=True, gloss=.45, glow=.2)
    return m


def blade():
    """Four soft paddles on a hub, 3.4 m across; turn `Blade` about its upright axis."""
    post, spin = Model(), Model()
    post.lathe([(.66, 0), (.68, .07), (.60, .14), (.34, .20), (.25, .36), (.23, .70), (0, .72)],
               lambda i, j: ('white', 'coral', 'coral', 'white', 'white', 'white')[i],
               segs=12, crisp=True, gloss=.4)
    with spin.tint(rise(-.3, .3, .25, .05)):
        spin.ball((0, 0, .02), (.40, .40, .34), 'sun', segs=10, rings=6, gloss=.6)
        for a in range(0, 360, 90):
            with spin.at(R('Z', a)):
                spin.sweep([(.25, 0, 0), (.62, 0, 0), (.98, 0, 0), (1.34, 0, 0), (1.58, 0, 0)],
                           [.17, .21, .25, .28, .26], lambda t, b: hazard(t, 4), sides=8, caps=2, flat=.9,
                           crisp=True, gloss=.45, glow=.2)
    warning_sign(post, 0, .7, 1.7)
    return {'Post': post, 'Blade': (spin, (0, 0, .95))}


def pendulum():
    """An arch over the slide with a swinging boxing ball; turn `Swing` about the direction of travel, up to 37 degrees.
    Origin: the track's spline. It stands inside the walls, so that it fits below the roof of a closed slide."""
    frame, swing = Model(), Model()
    radius, top, hang = HALF - .36, RIM + HALF - .40, 6.35
    arch = [(radius * math.sin(a), 0, RIM + radius * math.cos(a)) for a in (rad(-90 + 180 * i / 12) for i in range(13))]
    arch = [(-radius + .12, 0, RIM - .75), *arch, (radius - .12, 0, RIM - .75)]
    frame.tube(arch, .27, lambda t, a: striped(t, 19, 'sun', 'cream'), n=20, sides=7, caps=0, crisp=True, gloss=.4)
    for s in (-1, 1):
        frame.ball(((radius - .12) * s, 0, RIM - .75), (.42, .62, .46), 'coral', segs=10, rings=4, gloss=.4)
    ends = [(.49, .20), (.46, .38), (.30, .455)]                # blunt, or they would meet the arch in a ragged line
    frame.sweep([(x, 0, top - .02) for x in (*(-x for x, _ in ends), 0, *(x for x, _ in reversed(ends)))],
                [*(r for _, r in ends), .47, *(r for _, r in reversed(ends))], 'coral', sides=12, caps=0, flat=.81, gloss=.5)
    swing.sweep([(0, 0, 0), (0, 0, .9 - hang)], .10, 'cream', sides=6, caps=0, gloss=.3)
    with swing.at(T(0, 0, -hang)), swing.tint(rise(-hang - 1.1, 1.1 - hang, .25, .05)):
        swing.ball((0, 0, 0), 1.05, lambda i, j: WARNING if i in (2, 6) else DANGER, segs=14, rings=9, crisp=True,
                   gloss=.5)
    swing.sweep([(0, 0, 1.3 - hang), (0, 0, .95 - hang)], [.20, .36], 'sun', sides=10, caps=(1, 0), gloss=.5)
    with swing.at(T(0, 0, -hang)):                             # a grumpy face towards the riders
        for q in (-1, 1):
            swing.ball((.30 * q, -.93, .12), (.16, .10, .21), 'white', segs=9, rings=5, gloss=.4)
            swing.ball((.27 * q, -1.02, .09), (.08, .05, .12), 'ink', segs=6, rings=4)
            swing.sweep([(.11 * q, -1.04, .24), (.47 * q, -.94, .42)], .060, WARNING, sides=4, caps=1)
    return {'Frame': frame, 'Swing': (swing, (0, 0, top))}


def side_obstacle():
    """Two padded rolls over half the slide, from the middle up the wall on +X; turn it round for the other side.
    Arrows point to the free half."""
    m = Model()
    with m.tint(rise(0, 2.6, .25, .05)):
        for up, r, end, first in ((.50, .46, .33, .30), (1.12, .37, .37, .55)):  # slender up the wall, to stay within it
            xs = [first + (4.45 - first) * i / 12 for i in range(13)]
            m.sweep([(x, 0, floor(x) + up) for x in xs], [r + (end - r) * max(0, i - 6) / 6 for i in range(13)],
                    lambda t, a: hazard(t, 6), sides=9, caps=2, crisp=True, gloss=.45, glow=.2)
    warning_sign(m, .9, 1.3, 1.1)
    for x in (1.25, 2.10, 2.95):
        z = floor(x) + .50
        m.sweep([(x + .20, -.45, z + .28), (x - .14, -.48, z), (x + .20, -.45, z - .28)], .095, 'white', sides=6, caps=1,
                gloss=.4, glow=.4)
    return {'SideObstacle': m}


def roller():
    """A striped roll across the whole slide floor that riders must jump or pass; turn `Roll` about X."""
    roll, posts = Model(), Model()
    roll.sweep([(x, 0, 0) for x in (-2.2, -1.5, -.75, 0, .75, 1.5, 2.2)], [.52, .64, .64, .64, .64, .64, .52],
               lambda t, a: hazard(t, 6), sides=10, caps=2, crisp=True, gloss=.45, glow=.2)
    for a in range(0, 360, 90):
        for x in (-1.1, 0, 1.1):
            with roll.at(T(x, 0, 0) @ R('X', a + 45 * (x == 0)) @ T(0, 0, .61)):
                roll.ball((0, 0, 0), (.18, .18, .16), 'white', segs=8, rings=3, gloss=.5)
    for s in (-1, 1):
        with posts.at(T(2.62 * s, 0, floor(2.6) - .05)):
            posts.lathe([(.40, 0), (.38, .10), (.22, .20), (.20, .40), (.0, .52)],
                        lambda i, j: DANGER if i < 2 else WARNING, segs=8, crisp=True, gloss=.4)
            warning_sign(posts, 0, .5, 1.7)
    return {'Posts': posts, 'Roll': (roll, (0, 0, .86))}


def paddle(sides=9, caps=2):
    """A soft blade of the paddle wheel, that points up from the hub; the wheel turns about X."""
    m = Model()
    with m.tint(rise(0, 2.8, .15, .05)):
        m.sweep([(0, 0, .05), (0, 0, .8), (0, 0, 1.5), (0, 0, 2.1), (0, 0, 2.55)], [.20, .30, .36, .42, .40],
                lambda t, b: hazard(t, 4), sides=sides, caps=caps, flat=.7, crisp=True, gloss=.45)
    return {'Paddle': m}


def paddle_large():
    """The slingshot's, as long as a house: its tip sweeps closely past, and has a button."""
    parts = paddle(24, 5)
    with parts['Paddle'].at(T(0, 0, 2.84) @ S(1, .7, 1)):
        parts['Paddle'].lathe([(.25 * math.cos(rad(a)), .22 * math.sin(rad(a))) for a in (-25, 10, 40, 65, 90)], WARNING, segs=24,
                              gloss=.45)
    return parts


def paddle_stump():
    """What is left of a blade, with a plaster. Rings ride over it."""
    m = Model()
    m.sweep([(0, 0, -.10), (0, 0, .06), (.02, .03, .16)], [.20, .24, .19], DANGER, sides=12, caps=2, flat=.7, gloss=.4)
    for q in (-1, 1):
        m.sweep([(-.18, -.17, .12 - .07 * q), (.18, -.17, .12 + .07 * q)], .04, 'cream', sides=5, caps=1)
    return {'PaddleStump': m}


def paddle_case():
    """The drum below the slide that the lower half of the wheel turns in. The wheel stands across the slide, so the drum
    ends where the floor's curve does, inside the wall. Origin: the hub."""
    m, half = Model(), ((.64, 1.9), (.60, 2.38), (.44, 2.78), (.20, 2.97))

    def wall(y):
        return floor(y) - .33

    def arc(x, r, steps=20):
        end = 0
        for _ in range(8):                                      # closer and closer to where it meets the wall
            end = math.asin(wall(r * math.cos(end)) / r)
        angles = (-end - math.pi + (math.pi + 2 * end) * i / steps for i in range(steps + 1))
        return [(x, r * math.cos(a), r * math.sin(a)) for a in angles]

    rows = [*(arc(-x, r) for x, r in half), *(arc(x, r) for x, r in reversed(half))]
    tops = [[(x, y, wall(y)) for x, y, _ in row] for row in (rows[0], rows[-1])]
    with m.tint(rise(-3, .6, .25, .05)):
        m.patch([tops[0], *rows, tops[1]], lambda i, j: 'coral' if i in (3, 4, 5) else 'cream', crisp=True, gloss=.3)
    with m.at(T(0, 0, -.40) @ S(.42, .46, .46)):                # rings ride over it
        m.lathe([(math.cos(rad(a)), math.sin(rad(a))) for a in (0, 30, 60)] + [(0, 1)], 'sun', segs=14, gloss=.6)
    return {'PaddleCase': m}


def bounce_pad():
    """Trampoline: striped rubber rim, stretchy middle with two arrows (`Mat`, squash it when hit)."""
    rim, mat = Model(), Model()
    with rim.at(T(0, 0, .28)), rim.tint(rise(0, .5, .25, .05)):
        rim.torus(1.12, .26, lambda i, j: 'berry' if (i // 3) % 2 else 'white', segs=24, sides=8, flat=.9, crisp=True,
                  gloss=.5)
    for a in range(45, 360, 90):
        with rim.at(R('Z', a) @ T(1.12, 0, 0)):
            rim.lathe([(.17, -.12), (.15, .16), (0, .2)], 'cream', segs=8)
    mat.lathe([(1.02, .06), (.72, .03), (.36, .0), (0, -.01)], lambda i, j: ('flow_deep', 'sky', 'flow_light')[i],
              segs=24, crisp=True, gloss=.4)
    for y in (-.40, .12):
        mat.sweep([(-.46, y - .12, .10), (0, y + .28, .09), (.46, y - .12, .10)], .090, 'sun', sides=6, caps=2, flat=.8,
                  glow=.35)
    return {'Rim': rim, 'Mat': (mat, (0, 0, .30))}


def hoop(m, radius, tube, segs=24):
    with m.at(R('X', 90)):
        m.torus(radius, tube, lambda i, j: 'white' if i % 8 in (0, 1) else 'sun', segs=segs, sides=7, crisp=True,
                gloss=.5, glow=.15)
        m.torus(radius - tube - .02, .055, 'flow_light', segs=20, sides=3, glow=.9)


def air_ring():
    """Hoop to fly through, 4 m across, with little wings and a glowing inner edge."""
    m = Model()
    hoop(m, 1.85, .21)
    for s in (-1, 1):
        for q in range(3):
            a = Vector((1.95 * s, 0, .30 - .24 * q))
            m.tube([a, a + Vector(((.50 - .06 * q) * s, 0, .26 - .10 * q)),
                    a + Vector(((1.10 - .24 * q) * s, 0, .64 - .24 * q))], [.12, .20, .04],
                   'white' if q != 1 else '#DFF6FF',
                   n=4, sides=5, caps=1, flat=.6, up=(0, 1, 0), gloss=.3)
    return {'AirRing': m}


def air_booster():
    """A hoop with three glowing arrows inside that point ahead."""
    m = Model()
    hoop(m, 1.45, .18, 24)
    with m.at(R('X', 55)):                                        # seen as arrows from behind, above and below
        for i in range(3):
            y = -.55 + .55 * i
            m.sweep([(-.55, y - .25, 0), (0, y + .35, 0), (.55, y - .25, 0)], [.10, .13, .10],
                    ('mango', 'sun', 'gold_pale')[i], sides=6, caps=2, glow=.6)
    return {'AirBooster': m}


def air_obstacle():
    """A spiky balloon; it turns slowly."""
    m = Model()
    with m.tint(rise(-1, 1, .25, .05)):
        m.ball((0, 0, 0), 1.0, lambda i, j: WARNING if i in (2, 6) else DANGER, segs=15, rings=9, crisp=True,
               gloss=.55)
    for z, count, turn in ((0, 6, 0), (.72, 4, 45), (-.72, 4, 0)):
        for j in range(count):
            a = TAU * j / count + rad(turn)
            d = Vector((math.cos(a) * math.sqrt(1 - z * z), math.sin(a) * math.sqrt(1 - z * z), z))
            m.sweep([d * .92, d * 1.18, d * 1.40], [.20, .13, .05], 'sun', sides=6, caps=1, gloss=.5)
    return {'AirObstacle': m}


def arrow(m, start):
    """One of a booster's glowing arrows, bent to the slide's floor."""
    for inset, colour, lift in ((0, 'mango', 0), (.14, 'gold_pale', .02)):
        rows = []
        for back, edge in ((0, 1), (1, -1)):
            row = []
            for i in range(9):
                u = -1 + i / 4
                x = u * (1.75 - inset * 1.2)
                row.append((x, start + (1 - abs(u)) * 1.35 + inset * edge + 1.15 * back, floor(x) + lift))
            rows.append(row)
        m.patch(rows, colour, glow=.75, gloss=.2, material='painted')


ARROWS = (-3.5, -1.15, 1.2)


def booster():
    """Three arrows, 7 m long. Lift them a little above the water."""
    m = Model()
    for start in ARROWS:
        arrow(m, start)
    return {'Booster': m}


def foam():
    """A bank of bubbles across the slide that riders plough through."""
    m, chance = Model(), random.Random(4)
    with m.tint(rise(-.2, .7, .16, .05)):
        for i in range(13):
            x = -3.2 + 6.4 * i / 12
            r = chance.uniform(.36, .56)
            out = Vector((-(floor(x + .01) - floor(x - .01)) / .02, 0, 1)).normalized()
            p = Vector((x, chance.uniform(-.7, .7), floor(x))) + out * (r * .95 - .2)  # not through the slide's wall
            m.ball(p, (r * 1.2, r * 1.2, r * .8),
                   ('#F4FBFF', '#FFD3EA', '#CFEFFF', '#F4FBFF', '#E0D2FF')[i % 5], segs=10, rings=6, gloss=.7)
    return {'Foam': m}


def whale():
    """A little whale that swims up the slide and spouts from `Blowhole`."""
    m = Model()
    with m.tint(rise(-.2, .8, .2, .05)):
        m.ball((0, 0, .12), (.95, 1.20, .62), 'berry', segs=13, rings=7, gloss=.6)
        m.ball((0, -.30, -.02), (.82, 1.00, .50), 'white', segs=11, rings=5, gloss=.4)
        for s in (-1, 1):
            m.sweep([(.80 * s, -.10, .05), (1.25 * s, .20, .10), (1.50 * s, .50, .02)], [.22, .20, .05], 'berry', sides=6, caps=2,
                    flat=.4, gloss=.5)
            m.sweep([(0, 1.50, .42), (.40 * s, 1.72, .60), (.78 * s, 1.68, .74)], [.16, .20, .05], 'berry', sides=6, caps=2,
                    flat=.4, gloss=.5)
            m.ball((.62 * s, -.82, .34), (.13, .10, .16), 'white', segs=8, rings=5, gloss=.4)
            m.ball((.63 * s, -.90, .35), (.07, .05, .10), 'ink', segs=6, rings=4)
        m.sweep([(0, .95, .18), (0, 1.30, .30), (0, 1.55, .46)], [.42, .24, .14], 'berry', sides=9, caps=1, gloss=.5)
    m.lathe([(.20, .70), (.17, .80), (.09, .78)], 'grape', segs=9)
    return {'Whale': m, 'Blowhole': (None, (0, 0, .8))}


def whale_jet():
    """What the whale spouts, from its blowhole up: one fat stream that falls over in five round lobes. Turn it."""
    m, lobes, sides = Model(), 5, 30
    profile = [(.22, 0, 0), (.28, .3, 0), (.30, .8, 0), (.31, 1.3, 0), (.40, 1.7, .2), (.62, 1.84, .6), (.80, 1.74, 1),
               (.92, 1.70, 1), (.99, 1.80, 1), (.94, 1.98, .8), (.76, 2.18, .5), (.45, 2.32, .2), (0, 2.36, 0)]

    def ring(r, z, lobed):
        if not r:
            return [(0, 0, z)]
        waves = [(TAU * j / sides, abs(math.cos(lobes / 2 * TAU * j / sides))) for j in range(sides)]
        return [(q * math.cos(a), q * math.sin(a), z - .16 * lobed * wave)
                for a, wave in waves for q in (r * (1 - .16 * lobed * (1 - wave)),)]
    m.patch([ring(*step) for step in profile], lambda i, j: ('#8FE3FF' if i < 7 else '#BDF1FF') if j % 6 in (2, 3) else '#FFFFFF',
            close=True, gloss=.6, glow=.1, crisp=True)
    return {'Jet': m}


def banner(m, width, z, depth, text_colours):
    """A chequered board across an arch."""
    n = 14
    for s in (1, -1):
        rows = [[(width * (-.5 + j / n), depth * s, z - .45 + .45 * i + .10 * math.cos(math.pi * (j / n - .5)))
                 for j in range(n + 1)] for i in range(3)]
        m.patch(rows, lambda i, j: text_colours[(i + j) % 2], crisp=True, gloss=.2, flip=s > 0)
    edge = [[(width * (-.5 + j / n), d, z + up + .10 * math.cos(math.pi * (j / n - .5))) for j in range(n + 1)] for up,
            d in ((.45, depth), (.45, -depth))]
    m.patch(edge, 'white')
    m.patch([[(x, y, z2 - .9) for x, y, z2 in row] for row in edge], 'white', flip=True)


def arch(colours, n=25, sides=11, top=7.4, r=.72):
    """An inflated arch that stands on the rims of the slide."""
    m = Model()
    line = [(-5.7, 0, RIM - .45), (-5.75, 0, 3.4), (-4.9, 0, 6.0), (-2.4, 0, top), (2.4, 0, top), (4.9, 0, 6.0),
            (5.75, 0, 3.4), (5.7, 0, RIM - .45)]
    with m.tint(rise(0, 8, .15, .05)):
        m.tube(line, r, lambda t, a: colours[int(t * 12 + .1) % len(colours)], n=n, sides=sides, caps=2, crisp=True, gloss=.5)
    return m


def finish_arch():
    """Chequered board, a big star, two balls on the feet. Origin: the track's spline."""
    m = arch(('coral', 'white'), *((37, 16) if Model().is_close else ()))  # gliders look down on it
    banner(m, 6.6, 6.15, .42, ('#2B2F77', 'white'))
    for s in (1, -1):
        with m.at(T(0, .60 * s, 7.45) @ upright(s > 0)):
            emblem(m, star_points(1.15, .52), 0, .32, 'sun', 'gold_deep', glow=.3)
    m.patch([[(x, y, 7.45 + z) for x, z in star_points(1.15, .52)] for y in (.6, -.6)], 'gold_deep', close=True, facet=True, gloss=.5, glow=.3)
    return {'FinishArch': m}


def start_gate():
    """Arch with a lamp for each second of the countdown and a beam (`Gate`) that opens upwards."""
    m = arch(('sky', 'white'))
    with m.at(T(0, .0, 6.0)), m.tint(rise(5, 7, .2, .05)):
        m.pillow((4.6, .9, 1.5), 'grape', power=7, segs=18, rings=8, gloss=.35)
    parts = {'StartGate': m}
    for i, c in enumerate(('coral', 'sun', 'lime')):
        lamp = Model()
        for s in (1, -1):
            lamp.ball((0, .42 * s, 0), (.48, .20, .48), blend(c, 'white', .1), segs=14, rings=7, gloss=.7, glow=.35)
        parts[f'Lamp{i + 1}'] = (lamp, (1.35 * (i - 1), 0, 6.0))
    gate = Model()
    gate.sweep([(-4.7 + 9.4 * i / 12, 0, 0) for i in range(13)], .20, lambda t, a: striped(t, 12), sides=8, caps=2,
               crisp=True, gloss=.45)
    parts['Gate'] = (gate, (0, 0, .3))
    return parts


def slide_lip():
    """The padded edge where a slide ends in the air, round the whole wall's end. Origin: the track's spline."""
    m = Model()
    line = [((HALF + .18) * math.sin(a), 0, RIM - (DEPTH + .18) * math.cos(a)) for a in (rad(-92 + 184 * i / 30) for i in range(31))]
    with m.tint(rise(-1.5, 1.5, .2, .05)):
        m.sweep(line, .44, lambda t, a: striped(min(t, .99), 15), sides=12, caps=4, crisp=True, gloss=.45)
    return {'SlideLip': m}


def rim_flags():
    """A feather flag outside each rim: what passes close by makes the speed felt. Origin: the track's spline."""
    m = Model()
    shares = [(1 - math.cos(math.pi * i / 16)) / 2 for i in range(17)]  # of the cloth's height: closer where it is round
    for s, colour in ((-1, 'berry'), (1, 'mint')):
        def mast(t):
            return (HALF + .22 + .55 * t ** 3) * s, 0, RIM - .5 + 3.9 * t
        m.sweep([mast(t) for t in (.13, .3, .55, .8, 1)], [.09, .08, .07, .06, .04], 'white', sides=4, caps=0)
        rows = []
        for share in shares:
            (x, _, z), width = mast(.3 + .7 * share), .03 + .87 * (1 - abs(2 * share - 1) ** 2.6) ** .5
            rows.append([(x + width * u * s, .12 * u * math.sin(9 * share), z - .25 * u * width) for u in (0, .3, 1)])
        m.cloth(rows, lambda i, j: ('white', colour)[j], crisp=True, glow=.25)
    return {'RimFlags': m}


def rim_arch():
    """A string of pennants between two masts that stand in the padded rims, high enough for the camera to pass below. Origin: the track's spline."""
    m, reach, top = Model(), HALF + 1.3, 9.6
    for s in (-1, 1):
        mast = [((HALF + .2 + 1.1 * t) * s, 0, RIM + (top - RIM) * t) for t in (i / 6 for i in range(7))]
        m.sweep(mast, .16, lambda t, a: striped(t + 1 / 6, 6, 'sky'), sides=6, caps=0, crisp=True, gloss=.4)
        m.ball((reach * s, 0, top + .2), .36, 'sun', segs=8, rings=5, gloss=.6)

    def string(t):
        return Vector((reach * (2 * t - 1), 0, top - 3.2 * t * (1 - t)))
    m.sweep([string(i / 8) for i in range(9)], .05, 'white', sides=3, caps=0)
    for i in range(11):
        a, b = string((i + .1) / 11), string((i + .9) / 11)
        m.cloth([[a, b], [(a + b) / 2 - Vector((0, 0, 1.0))]], ('berry', 'sun', 'mint', 'coral', 'white')[i % 5], glow=.25)
    return {'RimArch': m}


def pillar():
    """A slide's support: stretch `Shaft` (1 m) between `Foot` (1.8 m high) and `Head` (2.6 m, origin at its top)."""
    foot, shaft, head = Model(), Model(), Model()
    foot.lathe([(1.45, -2), (1.40, .3), (.90, .9), (.70, 1.8)], lambda i, j: ('coral', 'coral', 'white')[i], segs=10, crisp=True,
               gloss=.2)
    around = lambda r, a, z: (r * math.cos(a), r * math.sin(a), z)
    surf = [TAU * j / 30 for j in range(30)]
    foot.patch([[around(2.15 + .2 * math.sin(5 * a), a, .12) for a in surf], [around(1.3, a, .16) for a in surf]], 'white', close=True,
               gloss=0, rim=0)
    for first in (0, 2.3, 4.1):                                 # ripples that run away from it
        arc = [(first + 1.3 * t / 6, .2 * math.sin(math.pi * t / 6)) for t in range(7)]
        foot.patch([[around(3 + w * side, a, .12) for a, w in arc] for side in (1, -1)], '#D9F4FF', gloss=0, rim=0)
    shaft.lathe([(.70, 0), (.70, 1)], 'cream', segs=10, gloss=.2)
    head.lathe([(.70, -2.6), (.80, -2.45), (.80, -1.65), (1.0, -.9), (1.9, -.05), (1.9, .15)],
               lambda i, j: ('coral', 'coral', 'cream', 'cream', 'cream')[i], segs=10, crisp=True, gloss=.2)
    return {'Foot': foot, 'Shaft': (shaft, (0, 0, 1.8)), 'Head': (head, (0, 0, 5.4))}


MODELS = dict(blade=(blade, .5), paddle=(paddle, .3), paddle_large=(paddle_large, .3), paddle_stump=(paddle_stump, .3), paddle_case=(paddle_case, .5),
              pendulum=(pendulum, .8), side_obstacle=(side_obstacle, .8), roller=(roller, .5),
              bounce_pad=(bounce_pad, .5), air_ring=(air_ring, .5), air_booster=(air_booster, .5),
              air_obstacle=(air_obstacle, .5), booster=(booster, 0), foam=(foam, .3), whale=(whale, .3), whale_jet=(whale_jet, 0),
              finish_arch=(finish_arch, 1.5), start_gate=(start_gate, 1.5), pillar=(pillar, 0), slide_lip=(slide_lip, .3),
              rim_flags=(rim_flags, 0), rim_arch=(rim_arch, 0), fragment=(fragment, 0))
MODELS.update({f'{name}_far': (simplified(MODELS[name][0], 0, triangles), 0) for name, triangles in dict(
    air_obstacle=240, air_booster=240, foam=300, finish_arch=620, air_ring=400, whale=400).items()})
MODELS['side_obstacle_far'] = Model.far(side_obstacle, .5, 0), 0
