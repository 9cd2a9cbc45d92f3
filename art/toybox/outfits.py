"""What riders wear on their body: functions of (model, torso, looks)."""
import math

from mathutils import Vector

from .heads import spike, through
from .mesh import R, T, TAU, facing, rad


class Torso:
    """The body's surface: a pear whose waist, belly and shoulders vary."""
    PROFILE = [(-.185, 0), (-.17, .135), (-.13, .205), (-.05, .245), (.03, .262), (.10, .255), (.17, .238), (.24, .224),
               (.31, .205),
               (.375, .165), (.42, .10), (.44, .0)]

    def __init__(self, o):
        self.o = o

    def at(self, angle, z, off=0.0):
        """Point at an angle (90 = front) and a height above the hips, before the stretch of tall figures."""
        o, a = self.o, rad(angle)
        r = through(self.PROFILE, z)
        r *= (1 + (o['belly'] - 1) * math.exp(-((z - .05) / .16) ** 2))
        chest = 1 + (o['broad'] - 1) * math.exp(-((z - .28) / .14) ** 2)
        return Vector(((r * chest * 1.04 + off) * math.cos(a), (r * .94 + off) * math.sin(a),
                       z * (o['tall'] if z > 0 else 1)))

    def bands(self, m, bands, segs=14, bottom=-.185, **k):
        """Rings of colour: (height, colour up to there) from the bottom."""
        rows, colours = [], []
        for top, colour in bands:
            steps = max(1, round((top - bottom) / .085))
            for i in range(steps):
                rows.append(bottom + (top - bottom) * i / steps)
                colours.append(colour)
            bottom = top
        rows.append(bottom)
        m.patch([[self.at(90, z)] if abs(z + .185) < .001 or z > .439
                 else [self.at(360 * j / segs, z) for j in range(segs)]
                 for z in rows], lambda i, j: colours[i], close=True, crisp=True, **{'gloss': .16, **k})

    def spot(self, m, angle, z, w, h, colour, off=.006, segs=10, bulge=.008, **k):
        """A round patch on the cloth: half width in degrees, half height in metres."""
        rim = [self.at(angle + w * math.cos(TAU * j / segs), z + h * math.sin(TAU * j / segs),
                       off) for j in range(segs)]
        m.patch([rim, [self.at(angle, z, off + bulge)]], colour, close=True, gloss=.08, **k)

    def strap(self, m, x, colour, r=.036, front=True, back=True):
        """Over one shoulder."""
        line = [(.185, .265), (.150, .350), (.0, .402), (-.150, .350),
                (-.185, .265)][0 if front else 2:5 if back else 3]
        m.sweep([(x * (1 if abs(y) > .1 else .95), y, z * self.o['tall']) for y, z in line], r, colour, sides=5, caps=0)


def star(m, at, turn, r, colour='white'):
    """A raised star whose face looks along the turned Z axis."""
    rim = [((r if q % 2 == 0 else r * .48) * math.cos(TAU * q / 10 + TAU / 4),
            (r if q % 2 == 0 else r * .48) * math.sin(TAU * q / 10 + TAU / 4), 0)
           for q in range(10)]
    with m.at(T(*at) @ turn):
        m.patch([[(x, y, -.02) for x, y, _ in rim], rim, [(0, 0, r * .20)]], colour, close=True, gloss=.1)


# ------------------------------------------------------------------- outfits
def vest(m, t, o):
    """A puffy life vest in two cushions with a belt, a star on the back."""
    t.bands(m, [(.06, o['trunks'])])
    t.bands(m, [(.44, o['skin'])], bottom=.33)
    up, top = o['tall'], o['top']
    profile = [(.255, .02), (.298, .035), (.312, .085), (.288, .125), (.300, .140), (.300, .175), (.288, .19),
               (.306, .24), (.280, .31),
               (.18, .37)]
    colours = [top, top, top, 'coral', 'coral', 'coral', top, top, top]
    m.patch([[(r * 1.05 * math.cos(TAU * j / 15), r * .97 * math.sin(TAU * j / 15), z * up) for j in range(15)] for r,
             z in profile],
            lambda i, j: 'cream' if j in (3, 4) else colours[i], close=True, crisp=True, gloss=.35)
    star(m, (0, -.305, .235 * up), R('X', 84), .088)


def dots(m, t, o):
    t.bands(m, [(.27, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        t.strap(m, .105 * s * o['broad'], o['top'])
    for a, z in ((90, .06), (52, .15), (128, .15), (20, .03), (160, .03), (270, .10), (232, .19), (308, .19),
                 (200, .05), (340, .05), (270, .24)):
        t.spot(m, a, z, 9, .036, 'white', segs=8)


def swimsuit(m, t, o):
    """Crossed straps and a bow on the back."""
    t.bands(m, [(.27, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        x = .105 * s * o['broad']
        t.strap(m, x, o['top'], back=False)
        m.sweep([(x * .95, 0, .402 * o['tall']), (x * .9, -.135, .352 * o['tall']), (-x * .6, -.20, .24 * o['tall'])],
                .032, o['top'], sides=5, caps=0)
        b = t.at(270, .20, .03)
        m.sweep([b, b + Vector((.07 * s, -.03, .035)), b + Vector((.13 * s, -.02, .0)),
                 b + Vector((.07 * s, -.02, -.03)), b],
                [.02, .035, .045, .035, .02], o['ribbon'], sides=5, caps=1, flat=.7, gloss=.2)
    m.ball(t.at(270, .20, .045), .034, o['ribbon'], segs=6, rings=4, gloss=.2)


def stripes(m, t, o):
    t.bands(m, [(-.02, o['trunks']), (.06, 'white'), (.13, o['top']), (.20, 'white'), (.27, o['top']), (.34, 'white'),
                (.39, o['top']), (.44, o['skin'])])


def rash(m, t, o):
    """A swim shirt with a broad band and a number on the back."""
    t.bands(m, [(.02, o['trunks']), (.09, o['top']), (.15, 'white'), (.44, o['top'])])
    star(m, t.at(270, .255, .012), R('X', 80), .075)


def guard(m, t, o):
    """Lifeguard: a shirt, a whistle, a lifebuoy on the back."""
    t.bands(m, [(.0, o['trunks']), (.36, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        t.strap(m, .115 * s * o['broad'], o['top'], .045)
    m.ball(t.at(90, .17, .01), (.035, .03, .03), 'gold', segs=8, rings=5, gloss=.6)
    with m.at(facing((0, -1, .1), t.at(270, .20, .012))):
        m.torus(.075, .032, lambda i, j: 'coral' if (i // 2) % 2 else 'white', segs=16, sides=4, crisp=True, gloss=.3)


def plush(m, t, o):
    """Animal suit with a pale belly."""
    t.bands(m, [(.44, o['suit'])] if o['hood'] != 'bee' else [(.02, 'ink'), (.10, 'sun'), (.18, 'ink'), (.27, 'sun'),
                                                              (.44, 'ink')], gloss=.12)
    rows = [[t.at(90 + 46 * q * math.cos(TAU * j / 16), .125 + .17 * q * math.sin(TAU * j / 16),
                  .008 + .01 * (1 - q * q)) for j in range(16)]
            for q in (1, .6)]
    m.patch(rows + [[t.at(90, .125, .018)]], o['suit2'], close=True, gloss=.1)


def coat(m, t, o):
    """A belted coat with a pale hem, buttons and a collar."""
    trim = o['suit2']
    t.bands(m, [(-.06, o['trunks']), (.0, trim), (.075, o['top']), (.125, 'ink'), (.36, o['top']), (.44, trim)])
    m.ball(t.at(90, .100, .004), (.050, .022, .038), 'gold', segs=8, rings=4, gloss=.8)
    for z in (.20, .28):
        m.ball(t.at(90, z, .004), (.024, .016, .024), 'gold', segs=6, rings=3, gloss=.7)


def wrap(m, t, o):
    """Crossed over the chest, with a broad sash knotted at the back."""
    t.bands(m, [(.03, o['trunks']), (.07, o['top']), (.15, o['ribbon']), (.38, o['top']), (.44, o['skin'])])
    for s in (-1, 1):
        m.sweep([t.at(90 + 52 * s, .36, .004), t.at(90 + 22 * s, .27, .006), t.at(90 - 16 * s, .16, .006)], .024,
                'white', sides=4, caps=1)
        b = t.at(270, .11, .03)
        m.tube([b, b + Vector((.06 * s, -.05, .05)), b + Vector((.12 * s, -.03, -.02))], [.030, .050, .020],
               o['ribbon'], n=4, sides=5, caps=1, flat=.6)


# ------------------------------------------------------------------- what the back shows
def spots(m, t, o):
    for a, z, r in ((250, .22, 1), (292, .13, 1.25), (262, .05, .9), (225, .10, .8), (318, .24, .8),
                    (34, .21, 1.5), (146, .06, 1.3)):
        t.spot(m, a, z, 11 * r, .045 * r, o['mark'])


def spikes(m, t, o):
    for z, k in ((.29, 1.0), (.14, 1.1)):
        b = t.at(270, z, -.02)
        spike(m, b, b + Vector((0, -.15 * k, .06)), .075 * k)


def cotton(m, t, o):
    """A round tail and a star."""
    m.ball(t.at(270, .06, .05), .095, o['suit2'], segs=9, rings=6, gloss=.05)
    star(m, t.at(270, .24, .012), R('X', 80), .07, o['suit2'])


def scarf(m, t, o):
    """Round the neck, one end hangs on the back."""
    m.sweep([t.at(a, .335, .035) for a in range(90, 451, 30)], .055, o['mark'], sides=5, caps=0, gloss=.1)
    b = t.at(285, .32, .05)
    m.sweep([b, b + Vector((.02, -.05, -.09)), b + Vector((.03, -.07, -.20))], [.05, .062, .065],
            lambda q, a: 'cream' if q > .8 else o['mark'], sides=5, caps=1, flat=.5,
            crisp=True, gloss=.1)


def bars(m, t, o):
    """Stripes from the sides to the spine."""
    for z in (.06, .15, .24):
        for s in (-1, 1):
            m.sweep([t.at(270 + s * a, z + .012 * a / 60, .004) for a in (14, 34, 56)], [.026, .026, .008], o['mark'],
                    sides=4, caps=1)


def brush(m, t, o):
    """A bushy tail that rises behind."""
    b = t.at(270, .02, .0)
    m.tube([b, b + Vector((.10, -.14, .06)), b + Vector((.14, -.20, .22)), b + Vector((.06, -.17, .36))],
           [.05, .095, .105, .015],
           lambda q, a: o['suit2'] if q > .62 else '#C94F0C', n=8, sides=8, caps=1, crisp=True, gloss=.1)


def curl(m, t, o):
    """A pig's tail."""
    b = t.at(270, .09, .0)
    m.sweep([b + Vector((.080 * math.sin(a), -.015 - .020 * a, .080 * (1 - math.cos(a)) - .03))
             for a in (TAU * 1.4 * i / 14 for i in range(15))], [.038 - .0014 * i for i in range(15)], o['mark'], sides=5,
            caps=1, gloss=.2)


def plume(m, t, o):
    """Three tail feathers."""
    b = t.at(270, .05, -.01)
    for x, k in ((-1, .85), (0, 1.1), (1, .85)):
        m.tube([b, b + Vector((.08 * x, -.12, .10 * k)), b + Vector((.17 * x, -.16, .26 * k))], [.050, .078, .012],
               o['mark'], n=5, sides=6, caps=1, flat=.6, gloss=.15)


def cape(m, t, o):
    """Short cape with a lining and a collar."""
    rows = []
    for i, (z, off) in enumerate(((.36, .020), (.29, .045), (.20, .075), (.10, .115), (.02, .150))):
        rows.append([t.at(192 + 156 * j / 6, z, off + .014 * i * (1 if j % 2 else -1) * (i > 1)) for j in range(7)])
    m.patch(rows, lambda i, j: 'white' if i == 3 and o['hat'] == 'royal' else o['mark'], crisp=True, flip=True,
            gloss=.15)
    m.patch([[p + Vector((0, .014, 0)) for p in row] for row in rows], o['ribbon'], gloss=.1)
    m.sweep([t.at(a, .365, .02) for a in range(90, 451, 30)], .040, 'white' if o['hat'] == 'royal' else o['ribbon'],
            sides=5, caps=0)


def wings(m, t, o):
    """Four clear little wings."""
    with m.skin('Spine2'):
        for s in (-1, 1):
            for up, k in ((.16, 1.0), (-.03, .75)):
                b = t.at(270, .25, .01)
                m.tube([b, b + Vector((.16 * s * k, -.09, up * .6)), b + Vector((.34 * s * k, -.13, up))],
                       [.03, .105 * k, .05 * k], '#E6F8FF', n=5, sides=6, caps=1, flat=.22,
                       up=(0, 1, 0), gloss=.6, glow=.2)


def tank(m, t, o):
    """Two air bottles."""
    for s in (-1, 1):
        b = t.at(270, .16, .075) + Vector((.075 * s, 0, 0))
        m.sweep([b - Vector((0, 0, .10)), b + Vector((0, 0, .11))], .072, o['mark'], sides=8, caps=2, gloss=.5)
        m.ball(b + Vector((0, 0, .20)), (.030, .030, .030), 'ink', segs=6, rings=4)
    m.sweep([t.at(270, .16, .145) + Vector((x, 0, 0)) for x in (-.15, 0, .15)], .022, 'white', sides=4, caps=1)


BACKS = dict(spots=spots, spikes=spikes, cotton=cotton, scarf=scarf, bars=bars, brush=brush, curl=curl, plume=plume,
             cape=cape, wings=wings, tank=tank)
OUTFITS = dict(vest=vest, dots=dots, swimsuit=swimsuit, stripes=stripes, rash=rash, guard=guard, plush=plush, coat=coat,
               wrap=wrap)
