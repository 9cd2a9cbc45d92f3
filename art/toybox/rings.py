"""Floaties: a flattened torus, 2 m across and half a metre high, some with a figurehead towards +Y.
Origin: the centre at the water line, which is also the origin of a seated rider. At most 800 triangles."""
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


def tube(m, colour, segs=30, around=AROUND, **k):
    """The plain ring, open below the water line; a colour function gets (segment, stop)."""
    with m.tint(rise(LIFT - .22, LIFT + .26, .30, .06)):
        m.patch([[on(360 * (i % segs) / segs, b) for b in around] for i in range(segs + 1)], colour, flip=True,
                **{'gloss': .55, 'crisp': True, **k})


def eyes(m, centre, gap, size, forward=.0, up=.0, shine=True):
    for s in (-1, 1):
        p = Vector(centre) + Vector((s * gap, forward, up))
        m.ball(p, (size * .6, size * .8, size), 'ink', segs=7, rings=3, gloss=.2)
        if shine:
            m.ball(p + Vector((s * size * .40, size * .42, size * .38)), size * .36, 'white', segs=5, rings=3, glow=1)


def donut():
    m, segs = Model(), 36
    m.patch([[on(360 * (i % segs) / segs, b) for b in (172, 222, 283, 340, 376)] for i in range(segs + 1)], '#E79A4B',
            gloss=.2, flip=True)
    rows = []
    for i in range(segs + 1):
        a = 360 * (i % segs) / segs
        drip = 11 * math.sin(rad(a * 6)) + 6 * math.sin(rad(a * 3 + 40))
        rows.append([on(a, b, o) for b, o in ((-8 - drip, -.01), (6 - drip, .036), (48, .05), (92, .052), (138, .048),
                                              (184 + drip * .4, -.01))])
    with m.tint(rise(LIFT, LIFT + .3, .18, .05)):
        m.patch(rows, '#FF6FB5', gloss=.6, flip=True)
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


def duck():
    m = Model()
    tube(m, 'sun', 27)
    n = on(90, 40)
    m.tube([n + Vector((0, -.12, -.08)), n + Vector((0, .03, .15)), n + Vector((0, .05, .36))], [.23, .155, .16], 'sun',
           n=4, sides=8, caps=0, gloss=.5)
    h = n + Vector((0, .09, .47))
    m.ball(h, (.245, .240, .222), 'sun', segs=10, rings=7, gloss=.55)
    m.tube([h + Vector((0, .15, -.02)), h + Vector((0, .29, -.05)), h + Vector((0, .39, -.015))], [.110, .100, .040],
           'mango', n=4, sides=7, caps=1,
           flat=.5, gloss=.5)
    eyes(m, h, .190, .052, .10, .055)
    t = on(270, 35)
    m.tube([t, t + Vector((0, -.12, .09)), t + Vector((0, -.17, .25))], [.16, .115, .02], 'sun', n=4, sides=6, caps=1,
           gloss=.5)
    return m


def flamingo():
    m, pink = Model(), '#FF6F9F'
    tube(m, pink, 24)
    n = on(90, 40)
    neck = [n + Vector((0, y, z)) for y, z in ((-.10, -.05), (.14, .10), (.20, .28), (.09, .44), (.11, .62))]
    m.tube(neck, [.17, .125, .10, .095, .10], pink, n=7, sides=7, caps=0, gloss=.5)
    h = neck[-1] + Vector((0, .05, .02))
    m.ball(h, (.150, .175, .145), pink, segs=9, rings=5, gloss=.5)
    m.tube([h + Vector((0, .12, .01)), h + Vector((0, .26, -.02)), h + Vector((0, .29, -.18))], [.090, .075, .022],
           lambda t, a: 'white' if t < .6 else 'ink', n=5, sides=6, caps=1, crisp=True, gloss=.4)
    eyes(m, h, .120, .038, .075, .045, False)
    for s in (-1, 1):                                         # three feathers a side
        for q in range(3):
            a = 90 - s * (80 + 18 * q)
            m.sweep([on(a + s * 24, 14, .0), on(a, 24, .09), on(a - s * 22, 46, .11)], [.06, .115, .03],
                    ('#FF8FB6', '#FFA9C6', '#FFC7DA')[q], sides=4, caps=1,
                    gloss=.4)
    return m


def turtle():
    m, skin = Model(), '#8BE36A'
    tube(m, lambda i, j: '#FFE3A0' if j in (0, 7, 8) else '#2FBF71' if (i // 3 + (j + 1) // 2) % 2 else '#57D98A', 24)
    h = on(90, 20) + Vector((0, .22, .16))
    m.sweep([on(90, 20) + Vector((0, -.05, 0)), h], [.15, .15], skin, sides=7, caps=0, gloss=.3)
    m.ball(h + Vector((0, .06, .05)), (.225, .235, .20), skin, segs=10, rings=7, gloss=.4)
    eyes(m, h, .160, .050, .19, .10)
    for a in (35, 145, 215, 325):
        p, d = on(a, -8), Vector((math.cos(rad(a)), math.sin(rad(a)) * .8, -.08)).normalized()
        m.sweep([p - d * .05, p + d * .20, p + d * .38], [.10, .14, .07], skin, sides=5, caps=1, flat=.45, gloss=.4)
    return m


def unicorn():
    m, white = Model(), '#FFFFFF'
    tube(m, lambda i, j: '#FFFFFF' if (i // 2) % 2 else '#E9D3FF', 24, (-40, -10, 20, 52, 84, 118, 155, 205))
    n = on(90, 45)
    m.tube([n + Vector((0, -.12, -.10)), n + Vector((0, .07, .12)), n + Vector((0, .10, .28))], [.22, .170, .16], white,
           n=4, sides=8, caps=0, gloss=.4)
    h = n + Vector((0, .16, .36))
    m.ball(h, (.200, .215, .200), white, segs=9, rings=5, gloss=.4)
    m.ball(h + Vector((0, .18, -.065)), (.145, .140, .120), '#FFD3EA', segs=8, rings=4, gloss=.4)
    eyes(m, h, .165, .050, .09, .04, False)
    m.sweep([h + Vector((0, .05, .17)), h + Vector((0, .13, .46))], [.062, .012], 'gold', sides=5, caps=1, gloss=.8,
            glow=.2)
    for s in (-1, 1):
        m.sweep([h + Vector((.11 * s, -.03, .14)), h + Vector((.15 * s, -.04, .30))], [.055, .010], '#FFD3EA', sides=4,
                caps=1, gloss=.3)
    mane = ('berry', 'mango', 'sun', 'mint', 'sky')           # one lumpy roll in five colours
    m.sweep([h + Vector((0, -.15 - .03 * (i % 2) - .016 * i, .24 - .058 * i)) for i in range(11)],
            [.060, .105] * 5 + [.06],
            lambda t, q: mane[min(4, int(t * 5))], sides=6, caps=1, crisp=True, gloss=.35)
    t = on(270, 30)
    for i, c in ((-.6, 'berry'), (.6, 'sky')):
        m.sweep([t, t + Vector((i * .09, -.17, .16)), t + Vector((i * .20, -.30, .05))], [.08, .10, .02], c, sides=4,
                caps=1, gloss=.35)
    return m


def whale():
    m, blue, deep = Model(), '#3E8BFF', '#2A6DE6'
    tube(m, lambda i, j: '#F4FAFF' if j in (0, 7) else blue, 24)
    h = on(90, 20)
    m.ball(h + Vector((0, .10, .05)), (.42, .36, .27), lambda i, j: '#F4FAFF' if i < 3 else blue, segs=10, rings=6,
           crisp=True, gloss=.5)
    eyes(m, h, .285, .056, .30, .08)
    m.sweep([h + Vector((-.20, .43, -.02)), h + Vector((0, .485, -.045)), h + Vector((.20, .43, -.02))], .018, 'ink',
            sides=3, caps=1, gloss=0)
    t = on(270, 40)
    m.tube([t + Vector((0, .05, -.06)), t + Vector((0, -.14, .12)), t + Vector((0, -.20, .34))], [.17, .11, .07], blue,
           n=4, sides=6, caps=0, gloss=.5)
    for s in (-1, 1):
        e = t + Vector((0, -.20, .33))
        m.tube([e, e + Vector((.18 * s, -.02, .08)), e + Vector((.34 * s, .0, .17))], [.075, .115, .02], deep, n=4,
               sides=5, caps=1, flat=.5, gloss=.5)
    for s in (-1, 0, 1):                                      # the spout
        p = h + Vector((0, .0, .30))
        m.sweep([p, p + Vector((.05 * s, 0, .14)), p + Vector((.15 * s, 0, .19 if s else .24))], [.035, .045, .055],
                '#CFF6FF', sides=4, caps=1, gloss=.4, glow=.3)
    return m


def crab():
    m, red, deep = Model(), '#FF6A3D', '#E94A2B'
    tube(m, lambda i, j: '#FFD9A8' if j == 0 else red, 21)
    f = on(90, 55)
    for s in (-1, 1):
        m.sweep([f + Vector((.13 * s, 0, -.03)), f + Vector((.15 * s, .03, .17))], .042, red, sides=5, caps=0, gloss=.4)
        m.ball(f + Vector((.155 * s, .03, .24)), .098, 'white', segs=8, rings=4, gloss=.4)
        m.ball(f + Vector((.155 * s, .105, .25)), (.048, .036, .058), 'ink', segs=6, rings=3)
        a = on(90 - 42 * s, 10)
        e = a + Vector((.20 * s, .22, .14))
        m.sweep([a, a + Vector((.14 * s, .06, .04)), e], [.08, .075, .08], red, sides=5, caps=0, gloss=.4)
        for out, reach, r in ((.9, .34, .125), (-.75, .27, .085)):          # the two halves of a claw
            m.tube([e - Vector((0, .07, 0)), e + Vector((.15 * s * out, .14, .04)),
                    e + Vector((.03 * s * out, reach, .05))], [.06, r, .03], deep, n=4, sides=5,
                   caps=1, gloss=.5)
        for q in (0, 1):
            b = on(90 - s * (96 + 36 * q), -6)
            d = Vector((s, -.15 - .45 * q, 0)).normalized()
            m.sweep([b, b + d * .28 - Vector((0, 0, .02))], [.085, .03], deep, sides=5, caps=1, gloss=.4)
    m.sweep([f + Vector((-.13, .165, -.10)), f + Vector((0, .185, -.14)), f + Vector((.13, .165, -.10))], .018, 'ink',
            sides=3, caps=1, gloss=0)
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


RINGS = dict(donut=donut, melon=melon, lifebuoy=lifebuoy, duck=duck, flamingo=flamingo, turtle=turtle, unicorn=unicorn,
             whale=whale, crab=crab, stars=stars)

MODELS = {f'ring_{name}': (f, .5) for name, f in RINGS.items()}
MODELS.update({f'{name}_far': (Model.far(f, .5, .12), reach) for name, (f, reach) in MODELS.items()})
