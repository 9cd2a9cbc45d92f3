"""Floaties with a head in front, low enough to leave the rider's face free. At most 800 triangles."""
import math

from mathutils import Vector

from .mesh import Model, facing, rad
from .rings import eyes, on, seeds, tube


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


def flamingo(pink='#FF6F9F', feathers=('#FF8FB6', '#FFA9C6', '#FFC7DA'), beak='white'):
    m = Model()
    tube(m, pink, 24)
    n = on(90, 40)
    neck = [n + Vector((0, y, z)) for y, z in ((-.10, -.05), (.14, .10), (.20, .28), (.09, .44), (.11, .62))]
    m.tube(neck, [.17, .125, .10, .095, .10], pink, n=7, sides=7, caps=0, gloss=.5)
    h = neck[-1] + Vector((0, .05, .02))
    m.ball(h, (.150, .175, .145), pink, segs=9, rings=5, gloss=.5)
    m.tube([h + Vector((0, .12, .01)), h + Vector((0, .26, -.02)), h + Vector((0, .29, -.18))], [.090, .075, .022],
           lambda t, a: beak if t < .6 else 'ink', n=5, sides=6, caps=1, crisp=True, gloss=.4)
    eyes(m, h, .120, .038, .075, .045, False)
    for s in (-1, 1):                                         # three feathers a side
        for q in range(3):
            a = 90 - s * (80 + 18 * q)
            m.sweep([on(a + s * 24, 14, .0), on(a, 24, .09), on(a - s * 22, 46, .11)], [.06, .115, .03],
                    feathers[q], sides=4, caps=1,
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
    eyes(m, h, .285, .060, .37, .08)
    m.tube([h + Vector((-.20, .43, -.02)), h + Vector((0, .485, -.06)), h + Vector((.20, .43, -.02))], .018, 'ink', n=7,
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
    m.tube([f + Vector((-.13, .165, -.10)), f + Vector((0, .185, -.14)), f + Vector((.13, .165, -.10))], .018, 'ink', n=7,
            sides=3, caps=1, gloss=0)
    return m


def pet(body, face, ears, inner, nose='ink', spots=None, stripes=None, pads=None):
    """A round head with ears and a snout; ears: round, pointed or drooping. Behind, where its rider looks at it, it has
    a tail, and stripes or two feet with pads."""
    def build():
        m = Model()
        tube(m, lambda i, j: stripes if stripes and i % 4 == 0 and 3 <= j <= 5 else body, 24, gloss=.4)
        if spots:
            seeds(m, 5, spots, .17, (74, 118, 40), segs=6)
        h = on(90, 24) + Vector((0, .15, .24))
        m.ball(h, (.30, .25, .25), body, segs=10, rings=6, gloss=.4)
        m.ball(h + Vector((0, .20, -.08)), (.135, .100, .095), face, segs=8, rings=4, gloss=.3)
        m.ball(h + Vector((0, .29, -.045)), (.050, .035, .036), nose, segs=6, rings=3, gloss=.6)
        eyes(m, h, .135, .048, .205, .055, False)
        for s in (-1, 1):
            e = h + Vector((.20 * s, -.02, .19))
            if ears == 'round':
                m.ball(e, (.105, .060, .105), inner, segs=7, rings=4, gloss=.3)
            elif ears == 'pointed':
                m.sweep([e - Vector((.03 * s, 0, .07)), e + Vector((.04 * s, 0, .15))], [.110, .012], inner, sides=5,
                        caps=1, flat=.6, up=(0, 1, 0), gloss=.3)
            else:
                m.tube([e - Vector((.02 * s, 0, .02)), e + Vector((.13 * s, .02, -.02)),
                        e + Vector((.15 * s, .05, -.24))], [.05, .085, .055], inner, n=4, sides=5, caps=1, flat=.5,
                       gloss=.3)
        t = on(270, 40)
        if not pads:
            m.tube([t, t + Vector((0, -.13, .10)), t + Vector((.05, -.14, .27))], [.09, .075, .05], body, n=4, sides=5, caps=1,
                   gloss=.4)
            return m
        m.ball(t, .085, body, segs=6, rings=3, gloss=.3)
        for a in (232, 308):
            with m.at(facing((math.cos(rad(a)), math.sin(rad(a)), .5), on(a, 8))):
                m.lathe([(.16, -.08), (.185, .04), (.155, .12), (.095, .155), (0, .16)],
                        lambda i, j: pads if i == 3 else inner, segs=8, crisp=True, gloss=.3)
        return m
    return build


def pig():
    """Folded ears and a broad snout, or it would be a pink cat."""
    m = pet('#FF9EBB', '#FF86AB', 'drooping', '#FF86AB', '#FF86AB')()
    snout = on(90, 24) + Vector((0, .43, .17))
    m.ball(snout, (.145, .060, .110), '#FF86AB', segs=8, rings=3, gloss=.3)
    for s in (-1, 1):
        m.ball(snout + Vector((.052 * s, .048, .010)), (.026, .022, .040), '#B03A60', segs=4, rings=3)
    return m


def frog():
    m, green = Model(), '#6CCB2E'
    tube(m, lambda i, j: '#E8FFB0' if j in (0, 7) else green, 25)
    h = on(90, 20) + Vector((0, .12, .17))
    m.ball(h, (.36, .27, .21), lambda i, j: '#E8FFB0' if i < 2 else green, segs=11, rings=6, crisp=True, gloss=.5)
    for s in (-1, 1):
        e = h + Vector((.20 * s, .06, .20))
        m.ball(e, .115, 'white', segs=8, rings=5, gloss=.4)
        m.ball(e + Vector((.005 * s, .085, .01)), (.050, .036, .060), 'ink', segs=6, rings=3)
        a = 90 - 105 * s
        m.tube([on(a, 0), on(a, -5, .20), on(a + 14 * s, -14, .36)], [.10, .085, .10], green, n=4, sides=5, caps=1,
               flat=.6, gloss=.5)
    m.sweep([h + Vector((x, .265 - .35 * x * x, -.03 + .25 * x * x)) for x in (-.24, -.1, 0, .1, .24)], .015, 'ink',
            sides=3, caps=1)
    return m


def dragon():
    m, green = Model(), '#2FBF71'
    tube(m, lambda i, j: '#FFE08A' if j in (0, 7) else green, 24)
    n = on(90, 45)
    h = n + Vector((0, .20, .30))
    m.tube([n + Vector((0, -.10, -.08)), n + Vector((0, .08, .12)), h], [.20, .165, .16], green, n=4, sides=7, caps=0,
           gloss=.5)
    m.ball(h, (.200, .210, .170), green, segs=9, rings=5, gloss=.5)
    m.ball(h + Vector((0, .20, -.04)), (.150, .145, .105), '#57D98A', segs=8, rings=4, gloss=.5)
    eyes(m, h, .150, .050, .10, .08, False)
    for s in (-1, 1):
        m.sweep([h + Vector((.09 * s, -.05, .13)), h + Vector((.14 * s, -.14, .33))], [.042, .010], 'cream', sides=4,
                caps=1, gloss=.4)
        w = on(90 - 96 * s, 30)
        m.tube([w, w + Vector((.20 * s, -.02, .22)), w + Vector((.42 * s, -.16, .34))], [.05, .17, .02], 'mango', n=4,
               sides=5, caps=1, flat=.25, up=(0, 1, 0), gloss=.4)
    for i in range(5):                                        # spikes down to the tail
        a = 230 + 20 * i
        m.sweep([on(a, 75, -.02), on(a, 75, .17 if i == 2 else .13)], [.085, .010], 'sun', sides=4, caps=1, gloss=.4)
    return m


def octopus():
    m, skin = Model(), '#B07BFF'
    tube(m, skin, 23)
    h = on(90, 30) + Vector((0, .08, .22))
    m.ball(h, (.30, .27, .29), skin, segs=9, rings=5, gloss=.5)
    eyes(m, h, .115, .062, .235, .02)
    m.sweep([h + Vector((x, .262, -.085 + 2.2 * x * x)) for x in (-.07, 0, .07)], .016, 'ink', sides=3, caps=1)
    for i in range(6):
        a = 90 + (i + 1) * 360 / 7
        m.tube([on(a, 10, -.08), on(a, 0, .18), on(a + 16, 24, .33)], [.20, .095, .04],
               lambda t, q: skin if t < .7 else '#D6B5FF', n=4, sides=5, caps=1, gloss=.5)
    return m


def shark():
    m, blue = Model(), '#3D8BF7'
    tube(m, lambda i, j: '#F4FAFF' if j in (0, 1, 7) else blue, 27)
    f = on(90, 88)
    m.tube([f, f + Vector((0, -.06, .20)), f + Vector((0, -.20, .40))], [.20, .145, .02], blue, n=5, sides=7, caps=1,
           flat=.35, up=(0, 1, 0), gloss=.5)
    for i in range(9):
        a = 90 + 11 * (i - 4)
        m.sweep([on(a, 8, -.01), on(a, -14, .02)], [.055, .008], 'white', sides=4, caps=0, gloss=.3, glow=.2)
    for s in (-1, 1):
        p = on(90 + 34 * s, 38, .0)
        m.ball(p, (.065, .050, .080), 'ink', segs=7, rings=4, gloss=.4)
    t = on(270, 30)
    for s in (-1, 1):
        m.tube([t - Vector((0, -.05, 0)), t + Vector((.12 * s, -.14, .10)), t + Vector((.30 * s, -.20, .24))],
               [.09, .10, .015], '#2F76E6', n=4, sides=5, caps=1, flat=.5, gloss=.5)
    return m


RINGS = dict(
    duck=duck, crab=crab, turtle=turtle, cat=pet('#FF9D42', 'white', 'pointed', '#FF9D42', 'berry', stripes='#E8701E'), frog=frog,
    flamingo=flamingo, whale=whale,
    dog=pet('#F4D9B0', 'white', 'drooping', '#B5713A', spots='#D9A566'),
    pig=pig, swan=lambda: flamingo('#FFFFFF', ('#F1F6FF', '#E3EEFF', '#FFFFFF'), 'mango'),
    panda=pet('#FFFFFF', '#F1F5FF', 'round', '#3A3350', pads='#8A80A8'),
    octopus=octopus, shark=shark, bear=pet('#B5713A', '#F1CFA0', 'round', '#8A4F26', pads='#F1CFA0'), unicorn=unicorn, dragon=dragon)
MODELS = {f'ring_{name}': (f, .5) for name, f in RINGS.items()}
MODELS.update({f'{name}_far': (Model.far(f, .5, .16), reach) for name, (f, reach) in MODELS.items()})
