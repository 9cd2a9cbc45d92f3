"""Plush hoods of the animal suits: functions of (model, head, looks)."""
import math

from mathutils import Vector

from .heads import HAIR_LAG, curls, disc, shell, spike, through
from .mesh import rad


def hood(m, h, o, edge=((0, 56), (60, 63), (110, 66), (150, 62), (180, 58))):
    """Plush over the whole head with a soft pale rim round the face."""
    shell(m, h, edge, .075, o['suit'], cols=22, rows=5, gloss=.12)
    rim = [h.around(through(edge, abs((q * 18 + 180) % 360 - 180)) + 1, q * 18 + 90, .036) for q in range(21)]
    m.sweep(rim, .046, o['suit2'], sides=5, caps=0, gloss=.1)


def frog(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        b = h.at((s * .48, .24, .86), .10)
        m.ball(b, .160, o['suit'], segs=11, rings=7, gloss=.2)
        m.ball(b + Vector((s * .015, .065, .022)), .118, 'white', segs=10, rings=6, gloss=.3)
        m.ball(b + Vector((s * .015, .150, .025)), (.060, .040, .072), 'ink', segs=8, rings=4, gloss=0)


def penguin(m, h, o):
    hood(m, h, o, ((0, 52), (28, 64), (70, 64), (120, 62), (180, 56)))          # a heart round the face
    b = h.front(0, .72, .07)
    m.sweep([b + Vector((0, -.04, .03)), b + Vector((0, .09, .01)), b + Vector((0, .20, -.05))], [.105, .085, .02],
            'mango', sides=8,
            caps=2, flat=.6, gloss=.3)
    for s in (-1, 1):
        p = h.front(.34 * s, .80, .085)
        m.ball(p, (.050, .035, .060), 'white', segs=8, rings=5)
        m.ball(p + Vector((0, .025, -.004)), (.026, .022, .034), 'ink', segs=6, rings=5)
    with m.skin(HAIR_LAG):
        t = h.at((0, -.1, 1), .05)
        for q, k in ((-1, 1), (0, 1.25), (1, 1)):
            m.sweep([t, t + Vector((q * .06, -.03, .12 * k)), t + Vector((q * .14, -.06, .20 * k))], [.055, .045, .012],
                    o['suit'],
                    sides=6, caps=1)


def dinosaur(m, h, o):
    """Teeth along the upper rim, spikes over the crown and down the back of the head."""
    edge = ((0, 54), (60, 62), (110, 66), (150, 62), (180, 58))
    hood(m, h, o, edge)
    for q in (-2, -1, 0, 1, 2):
        a = h.around(through(edge, abs(q) * 17) - 1, 90 + 17 * q, .075)
        b = h.around(through(edge, abs(q) * 17) - 13, 90 + 17 * q, .050)
        m.sweep([a, b], [.050, .010], 'white', sides=5, caps=1, gloss=.3)
    for s in (-1, 1):
        p = h.front(.42 * s, .80, .085)
        m.ball(p, (.058, .045, .070), 'white', segs=8, rings=5)
        m.ball(p + Vector((0, .032, 0)), (.030, .024, .040), 'ink', segs=6, rings=4)
    for b, size in ((74, .75), (98, 1.0), (124, 1.0), (150, .85)):
        spike(m, h.around(b, 90, .03), h.around(b + 9, 90, .05 + .25 * size), .145 * size)


def bunny(m, h, o):
    """Long ears that swing; one of them flops over."""
    hood(m, h, o)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            b = h.at((s * .34, -.06, .92), .04)
            tip = [(s * .05, -.01, .20), (s * .09, -.02, .40), (s * .10, -.02, .54)] if s < 0 else \
                  [(s * .06, -.01, .20), (s * .16, -.02, .34), (s * .32, -.03, .30)]
            line = [b, *(b + Vector(t) for t in tip)]
            m.tube(line, [.085, .125, .125, .080], o['suit'], n=9, sides=9, caps=2, flat=.55, up=(0, 1, 0), gloss=.12)
            m.tube([p + Vector((0, .042, 0)) for p in line[1:]], [.072, .080, .050], o['suit2'], n=7, sides=6, caps=1,
                   flat=.45,
                   up=(0, 1, 0), gloss=.1)


# ------------------------------------------------------------------- ears, horns and muzzles for the other animals
def ear(m, h, side, kind, outer, inner, x=.58, z=.80, size=1.0):
    """kind: round, pointed, or folded (a pointed ear whose tip hangs forwards)."""
    b = h.at((side * x, .02, z), .06)
    out = (b - h.c).normalized()
    if kind == 'round':
        b += out * .045 * size
        finer = 3 * (size > 1.3)
        m.ball(b, (.150 * size, .075 * size, .150 * size), outer, segs=9, rings=5 + finer, gloss=.12)
        m.ball(b + Vector((0, .045 * size, -.01)), (.095 * size, .050 * size, .095 * size), inner, segs=7,
               rings=3 + finer, gloss=.1)
        return
    tip = b + out * .25 * size + Vector((side * .02, .14 if kind == 'folded' else .02,
                                         -.06 if kind == 'folded' else .05))
    mid = b + out * .14 * size
    m.tube([b - out * .05, mid, tip], [.155 * size, .115 * size, .018], outer, n=5, sides=8, caps=1, flat=.55,
           up=(0, 1, 0), gloss=.12)
    if kind == 'pointed':
        m.tube([b + Vector((0, .060, .01)), mid + Vector((0, .052, 0)), tip + Vector((0, .006, -.05))],
               [.085 * size, .066 * size, .012], inner,
               n=4, sides=6, caps=1, flat=.5, up=(0, 1, 0), gloss=.1)


def back_stripes(m, h, colour, rows=((104, .72), (126, .60), (146, .44))):
    """Short bars over the back of the head."""
    for beta, wide in rows:
        m.sweep([h.around(beta, 90 + q * 64 * wide, .078) for q in (-1, -.5, 0, .5, 1)], [.012, .034, .040, .034, .012],
                colour, sides=4, caps=1)


def muzzle(m, h, colour, nose):
    """A snout on the forehead of the hood."""
    m.ball(h.front(0, .74, .085), (.125, .075, .085), colour, segs=9, rings=4, gloss=.12)
    m.ball(h.front(0, .80, .155), (.045, .035, .034), nose, segs=7, rings=4, gloss=.5)
    for s in (-1, 1):
        m.ball(h.front(.27 * s, .86, .085), (.032, .028, .044), 'ink', segs=6, rings=3, gloss=.4)


def cat(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'pointed', o['suit'], o['suit2'])
    muzzle(m, h, o['suit2'], 'blush')
    back_stripes(m, h, '#E86F1E')


def fox(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'pointed', o['suit'], 'ink', size=1.2)
    muzzle(m, h, 'white', 'ink')


def tiger(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'round', o['suit'], o['suit2'], size=.9)
    muzzle(m, h, 'white', 'blush')
    back_stripes(m, h, 'ink', ((84, .50), (104, .72), (126, .60), (146, .44)))


def bear(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'round', o['suit'], o['suit2'])
    muzzle(m, h, o['suit2'], 'ink')


def panda(m, h, o):
    hood(m, h, {**o, 'suit2': '#DDE4F2'})
    for s in (-1, 1):
        ear(m, h, s, 'round', 'ink', '#4A3F66', size=1.1)
    muzzle(m, h, 'white', 'ink')


def koala(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'round', o['suit'], o['suit2'], .86, .50, 1.55)
    m.ball(h.front(0, .74, .095), (.065, .055, .095), 'ink', segs=8, rings=6, gloss=.5)


def monkey(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'round', o['suit'], o['suit2'], 1.0, .12, 1.15)
    with m.skin(HAIR_LAG):
        b = h.at((0, -.05, 1), .05)
        m.tube([b, b + Vector((0, -.02, .12)), b + Vector((.06, .04, .20))], [.08, .06, .015], o['suit'], n=4, sides=6,
               caps=1)


def pig(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'folded', '#FF86AB', o['suit2'])
    p = h.front(0, .76, .075)
    m.sweep([p, p + Vector((0, .07, .03)), p + Vector((0, .10, .045)), p + Vector((0, .101, .046))],
            [.115, .112, .095, .001], '#FF86AB', sides=10, caps=0, flat=.8, gloss=.2)
    for s in (-1, 1):
        m.ball(p + Vector((.040 * s, .100, .046)), (.020, .018, .030), '#C4476F', segs=6, rings=4)


def cow(m, h, o):
    hood(m, h, {**o, 'suit2': '#FFD3DF'})
    for s in (-1, 1):
        ear(m, h, s, 'folded', 'white' if s < 0 else 'ink', '#FFB3C8', .82, .52, .9)
        b = h.at((s * .42, .0, .90), .05)
        m.tube([b, b + Vector((.05 * s, .01, .11)), b + Vector((.02 * s, .03, .20))], [.062, .050, .012], 'cream', n=4,
               sides=7, caps=1, gloss=.4)
    for a, b, w in ((110, 130, 22), (148, 45, 25), (103, 62, 13), (140, 235, 20), (104, 350, 15)):
        disc(m, h, a, b, w, 'ink', .072)


def lion(m, h, o):
    """A mane of curls instead of a rim."""
    shell(m, h, ((0, 60), (180, 60)), .075, o['suit'], cols=22, rows=5, gloss=.12)
    for s in (-1, 1):
        ear(m, h, s, 'round', o['suit'], o['suit2'], size=.85)
    curls(m, lambda t: h.around(74 - 3 * math.cos(rad(360 * t)), 360 * t + 90, .095), .135, '#D9702F', 9, sides=6,
          caps=0)
    muzzle(m, h, o['suit2'], 'ink')


def unicorn(m, h, o):
    hood(m, h, o)
    for s in (-1, 1):
        ear(m, h, s, 'pointed', o['suit'], o['suit2'], size=.9)
    b = h.front(0, .80, .06)
    m.sweep([b, b + Vector((0, .09, .20)), b + Vector((0, .16, .36))], [.070, .045, .010], 'gold', sides=7, caps=1,
            gloss=.8, glow=.2)
    mane = ('berry', 'mango', 'sun', 'mint', 'sky', 'grape')
    m.sweep([h.around(70 + 5.7 * i, 90, .085) for i in range(19)], [(.080, .120, .120)[i % 3] for i in range(19)],
            lambda t, q: mane[min(5, int(t * 6))], sides=5, caps=1, crisp=True, gloss=.3)


def bee(m, h, o):
    hood(m, h, {**o, 'suit2': 'ink'})
    back_stripes(m, h, 'ink', ((92, .95), (116, .85), (140, .70)))
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            b = h.at((s * .34, .16, .90), .06)
            m.tube([b, b + Vector((.05 * s, .02, .16)), b + Vector((.14 * s, .06, .25))], [.026, .024, .022], 'ink',
                   n=4, sides=4, caps=0)
            m.ball(b + Vector((.15 * s, .065, .27)), .062, 'ink', segs=8, rings=5, gloss=.4)


def reindeer(m, h, o):
    hood(m, h, o)
    muzzle(m, h, o['suit2'], 'coral')
    for s in (-1, 1):
        ear(m, h, s, 'folded', o['suit'], o['suit2'], .80, .55, .8)
        b = h.at((s * .36, -.04, .92), .05)
        m.tube([b, b + Vector((.08 * s, -.02, .16)), b + Vector((.10 * s, -.01, .34))], [.045, .042, .030], '#7A4A28',
               n=5, sides=6, caps=1)
        for z, dx in ((.13, .17), (.22, -.06)):
            r = b + Vector((.08 * s, -.02, z))
            m.sweep([r, r + Vector((dx * s, .01, .11))], [.036, .024], '#7A4A28', sides=5, caps=1)


HOODS = dict(frog=frog, penguin=penguin, chick=penguin, dinosaur=dinosaur, bunny=bunny, cat=cat, fox=fox, tiger=tiger,
             bear=bear, panda=panda, koala=koala,
             monkey=monkey, pig=pig, cow=cow, lion=lion, unicorn=unicorn, bee=bee, reindeer=reindeer)
