"""Heads: the egg with full cheeks, the face on its front, and hair, hats and hoods as skins over it."""
import math

from mathutils import Matrix, Vector

from .mesh import R, TAU, facing, rad, rise
from .palette import blend

HAIR_LAG = {'Head': .35, 'Hair': .65}           # loose hair follows the head only in part


class Head:
    """The head's surface: a wide egg with full cheeks, face looking along +Y."""

    def __init__(self, centre, wide=1.0):
        self.c = Vector(centre)
        self.r = Vector((0.455 * wide, 0.415, 0.415))

    def bend(self, d):
        """Unit direction -> surface point (relative): cheeks out, chin up."""
        cheek = math.exp(-((d.z + 0.38) / 0.42) ** 2)
        return Vector((d.x * self.r.x * (1 + 0.10 * cheek), d.y * self.r.y * (1 + 0.03 * cheek),
                       d.z * self.r.z * (0.93 if d.z < 0 else 1.0)))

    def at(self, d, off=0.0):
        d = Vector(d).normalized()
        n = Vector((d.x / self.r.x, d.y / self.r.y, d.z / self.r.z)).normalized()
        return self.c + self.bend(d) + n * off

    def front(self, x, z, off=0.0):
        """Project a face feature at (x, z), in head radii, onto the front."""
        return self.at((x, math.sqrt(max(0.02, 1 - x * x - z * z)), z), off)

    def around(self, beta, phi, off=0.0):
        """beta: angle from the nose, phi: around it (90 = up)."""
        b, p = rad(beta), rad(phi)
        return self.at((math.sin(b) * math.cos(p), math.cos(b), math.sin(b) * math.sin(p)), off)


def through(keys, x):
    """Smooth interpolation of (x, y) keys."""
    for (a, ya), (b, yb) in zip(keys, keys[1:]):
        if x <= b:
            t = (x - a) / (b - a)
            return ya + (yb - ya) * t * t * (3 - 2 * t)
    return keys[-1][1]


def shell(m, h, edge, thick, colour, cols=24, rows=6, locks=0, depth=0.0, hem=0.0, twist=0.0, **k):
    """Hair, caps and hoods: a thick skin over the head from an edge line to the back.
    edge: keys (angle from the crown 0..180 down to the chin, angle from the nose), mirrored left and right.
    Hair has `locks`: ridges of `depth` with pointed ends (`hem` degrees) that wind by `twist` into a whorl."""
    points = []
    for i in range(rows + 2):
        row, t = [], max(0, i - 1) / rows
        for j in range(cols):
            phi = 360 * j / cols
            from_top = abs((phi - 90 + 180) % 360 - 180)
            e = through(edge, from_top)
            ridge = 1 - 2 * abs((locks * (phi - 90) / 360 + .5) % 1 - .5) * 2 if locks else 0       # -1 .. 1, a tip at each lock
            b = e - hem * ridge * (1 - t) ** 2
            b += (180 - b) * t
            th = thick * (1 + depth * ridge * (1 - t * t)) * (0.74 + 0.26 * min(1, t * 4))
            row.append(h.around(min(b, 179.9), phi + twist * t * t, -0.03 if i == 0 else th))
        points.append(row)
    points[-1] = [h.around(180, 90, thick)]
    return m.patch(points, colour, close=True, **k)


def dome(m, h, x, z, w, t, colour, rim=None, off=0.0, bulge=0.02, segs=12, gloss=0.0, rings=2, glow=0.0):
    """A button on the face (eye, cheek, highlight); the colour may fade to `rim` at its edge."""
    rows = []
    for i in range(rings):
        s = 1 - i / rings
        rows.append([h.front(x + w * s * math.cos(TAU * j / segs), z + t * s * math.sin(TAU * j / segs),
                             off + bulge * math.sqrt(1 - s * s)) for j in range(segs)])
    rows.append([h.front(x, z, off + bulge)])
    m.patch(rows, lambda i, j: blend(rim or colour, colour, i / rings), gloss=gloss, glow=glow, close=True, flip=True)


def face(m, h, skin, brow, iris, lashes=False):
    """Big glossy eyes low on the face, a small nose, rosy cheeks, an open smile. Joints of their own let the eyes
    blink, turn into happy arcs, lift the brows and open the mouth."""
    for s in (-1, 1):
        ex, ez = 0.36 * s, -0.06
        with m.skin('Joy'):
            arc = [h.front(ex + 0.135 * math.cos(a), ez - 0.05 + 0.13 * math.sin(a), 0.012)
                   for a in [rad(20 + 140 * q / 4) for q in range(5)]]
            m.sweep(arc, [.013, .024, .027, .024, .013], 'ink', sides=4, caps=1, gloss=0)
        with m.skin('Eyes'):
            dome(m, h, ex, ez, 0.150, 0.215, 'ink', bulge=0.030, segs=13)
            dome(m, h, ex, ez - 0.095, 0.105, 0.085, iris, rim='ink', off=0.027, bulge=0.006, segs=8)
            dome(m, h, ex - 0.045, ez + 0.085, 0.056, 0.066, 'white', off=0.033, bulge=0.006, segs=8, rings=1, glow=1)
            dome(m, h, ex + 0.055, ez - 0.085, 0.026, 0.030, 'white', off=0.034, bulge=0.004, segs=5, rings=1, glow=1)
            if lashes:
                for q in (0, 1):
                    a = rad(40 - 26 * q)
                    p = [h.front(ex + s * (0.135 + e) * math.cos(a), ez + (0.195 + e) * math.sin(a), 0.012)
                         for e in (0, 0.09)]
                    m.sweep(p, [.015, .006], 'ink', sides=3, caps=1, gloss=0)
        with m.skin('Brows'):
            arc = [h.front(ex + s * q * 0.10, ez + 0.315 + 0.035 * math.cos(q * 1.5) - 0.012 * q, 0.012)
                   for q in (-1, -.3, .4, 1)]
            m.sweep(arc, [.016, .026, .024, .012], brow, sides=4, caps=1, gloss=0)
        with m.tint(flush(h)):
            dome(m, h, 0.60 * s, -0.27, 0.130, 0.090, blend(skin, 'blush', 0.62), rim=skin, off=0.003, bulge=0.004, segs=12, gloss=.18)
    m.ball(h.front(0, -0.17, 0.004), (0.045, 0.035, 0.035), blend(skin, 'blush', 0.38), segs=7, rings=4, gloss=0.15)
    # a half moon with teeth and a round tongue, projected onto the face
    width, depth, top = 0.190, 0.215, -0.285
    with m.skin('Mouth'):
        def lip(q, t, off=0.007):
            """q: -1..1 from corner to corner; t: 0 at the upper lip, 1 at the lower."""
            droop = max(0.0, 1 - q * q)
            return h.front(width * q, top - 0.035 * droop - depth * droop ** 0.75 * t, off)
        across = [-1, -.93, -.75, -.4, 0, .4, .75, .93, 1]
        m.patch([[lip(q, t) for q in across] for t in (0, .30, 1)], lambda i, j: ('white', 'mouth')[i], crisp=True, gloss=0)
        across = [-.62, -.45, -.22, 0, .22, .45, .62]
        m.patch([[lip(q, 1 - .50 * (1 - (q / .62) ** 2), .0085) for q in across], [lip(q, 1, .0085) for q in across]], 'tongue', gloss=0)


def flush(h):
    """The face grows a little warmer towards the chin."""
    return rise(h.c.z - .42, h.c.z + .1, .22)


def egg(m, h, skin, reach=150, segs=20):
    """The skin of the head: rings around the nose, back to where hair or a hood covers it."""
    rings = [[h.around(0, 90)]] + [[h.around(b, 360 * j / segs) for j in range(segs)] for b in
                                   [reach * t for t in (.16, .32, .47, .61, .75, .88, 1)]]
    with m.tint(flush(h)):
        m.patch(rings, skin, close=True, gloss=.18)


def ears(m, h, skin):
    for s in (-1, 1):
        e = h.at((s, -.05, -.12), .005)
        m.ball(e, (.055, .075, .095), skin, segs=7, rings=4, gloss=.1)


# ------------------------------------------------------------------- hair
BOY = [(0, 44), (40, 50), (75, 74), (100, 92), (135, 112), (180, 128)]
GIRL = [(0, 50), (35, 54), (75, 78), (100, 96), (135, 112), (180, 126)]


def tuft(m, h, o, colour):
    """Short hair with a fringe and a sprout of three on top."""
    shell(m, h, BOY, .085, colour, cols=27, rows=4, locks=9, depth=.30, hem=13, twist=50, gloss=.22)
    for x, r in ((-.16, .10), (.05, .11), (.22, .09)):
        m.sweep([h.front(x * 1.5, .70, .06), h.front(x * 1.9 + .06, .52, .085), h.front(x * 2.1 + .14, .36, .05)],
                [r * .8, r * .75, r * .25], colour, sides=5, caps=1, flat=.6, gloss=.22)
    with m.skin(HAIR_LAG):
        for x, length, q, r in ((-.07, .22, -.12, .085), (.03, .31, .02, .10), (.11, .20, .15, .08)):
            b = h.at((x * .8, -.10, 1), .02)
            m.tube([b, b + Vector((q * .5, -.05, length * .55)), b + Vector((q * 2.0, .07, length))], [r, r * .95, r * .12], colour,
                   n=5, sides=6, caps=1, gloss=.22)


def cropped(m, h, o, colour):
    shell(m, h, BOY, .055, colour, cols=20, rows=3, gloss=.1)


def mop(m, h, o, colour):
    """Shaggy beach hair that hangs over the ears."""
    shell(m, h, [(0, 48), (40, 56), (70, 76), (100, 88), (140, 112), (180, 140)], .105, colour, cols=27, rows=4, locks=9, depth=.22,
          hem=12, twist=30, gloss=.25)


def buns(m, h, o, colour):
    shell(m, h, GIRL, .05, colour, rows=5, gloss=.14)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            b = h.at((s * .72, -.14, .80), .13)
            m.ball(b, .185, colour, segs=11, rings=8, gloss=.14)
            away = (b - h.c).normalized()
            with m.at(facing(away, b - away * .135)):
                m.torus(.120, .042, o['ribbon'], segs=12, sides=5, gloss=.35)


def pigtails(m, h, o, colour):
    """Two fat tails that spring from high on the sides."""
    shell(m, h, GIRL, .055, colour, cols=22, rows=4, gloss=.3)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            b = h.at((s * .80, -.22, .62), .08)
            out = (b - h.c).normalized()
            m.tube([b - out * .03, b + out * .13 + Vector((0, -.02, .05)), b + Vector((s * .26, -.07, -.06)),
                    b + Vector((s * .28, -.08, -.26)), b + Vector((s * .18, -.06, -.45))], [.060, .135, .150, .115, .03], colour,
                   n=10, sides=10, caps=1, gloss=.3)
            with m.at(facing(out, b + out * .040)):
                m.torus(.085, .045, o['ribbon'], segs=12, sides=5, gloss=.35)


def braids(m, h, o, colour):
    shell(m, h, [(0, 46), (40, 52), (75, 76), (100, 92), (135, 108), (180, 126)], .055, colour, cols=20, rows=3, gloss=.3)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            a = h.at((s, -.16, -.38), .05)
            curls(m, lambda t: a + Vector((s * (.04 + .045 * t), .07 * t, .06 - .44 * t)), .090, colour, 4, sides=5, gloss=.3)
            m.ball(a + Vector((s * .09, .08, -.41)), (.055, .055, .04), o['ribbon'], segs=7, rings=3, gloss=.3)
            m.ball(a + Vector((s * .10, .10, -.48)), (.062, .062, .07), colour, segs=7, rings=4, gloss=.3)


def afro(m, h, o, colour):
    shell(m, h, [(0, 52), (40, 56), (75, 72), (100, 86), (140, 102), (180, 124)], .18, colour, cols=32, rows=7, locks=8, depth=.07,
          twist=25, gloss=.08)


HAIR = dict(tuft=tuft, cropped=cropped, mop=mop, buns=buns, pigtails=pigtails, braids=braids, afro=afro)


# ------------------------------------------------------------------- beards
def curls(m, place, r, colour, count=7, **k):
    """A row of curls as one lumpy roll; place(t) runs from 0 to 1."""
    n = 3 * count
    m.sweep([place(i / n) for i in range(n + 1)], [r * (.70, 1.08, 1.08)[i % 3] for i in range(n + 1)], colour,
            **{'sides': 6, 'caps': 1, 'gloss': .05, **k})


def beard(m, h, colour):
    tache(m, h, colour, 1.5)

    def chin(q):
        x = (q - .5) * 1.42
        z = -.58 - .24 * math.cos(x * 2.28)
        return h.at((x, math.sqrt(max(.05, 1 - x * x - z * z)) * .9, z), .015)
    curls(m, chin, .112, colour)


def tache(m, h, colour, size=1.0):
    for s in (-1, 1):
        m.sweep([h.front(0, -.245, .032), h.front(.14 * s * size, -.265, .040), h.front(.26 * s * size, -.205, .022)],
                [.034 * size, .036 * size, .011 * size], colour, sides=6, caps=1, gloss=.1)


# ------------------------------------------------------------------- hats
def goggles(m, h, o, colour):
    """Pushed up into the hair, the strap runs round the back."""
    strap = []
    for q in range(19):
        a = TAU * q / 18
        e = rad(26 + 16 * math.cos(a))
        strap.append(h.at((math.sin(a) * math.cos(e), math.cos(a) * math.cos(e), math.sin(e)), .098))
    m.sweep(strap, .046, colour, sides=4, caps=0, gloss=.3)
    for s in (-1, 1):
        p = h.front(.30 * s, .66, .11)
        with m.at(facing(p - h.c, p)):
            m.torus(.105, .038, 'white', segs=11, sides=4, gloss=.3)
            m.lathe([(.10, .0), (.06, .035), (0, .045)], lambda i, j: ('#1E6BE0', '#6FD0FF', 'white')[i], segs=8, gloss=.8)


def crown(m, h, hem, thick, colour, cols=24, rows=5, **k):
    """A cap from a hem line to the top. hem: keys (azimuth from the front 0..180, elevation in degrees)."""
    def at(q, e, off):
        a, e = rad(360 * q / cols), rad(e)
        return h.at((math.sin(a) * math.cos(e), math.cos(a) * math.cos(e), math.sin(e)), off)

    def edge(q):
        return through(hem, abs((360 * q / cols + 180) % 360 - 180))
    points = [[at(q, edge(q) + (90 - edge(q)) * t, off) for q in range(cols)]
              for t, off in [(0, -.02), (0, thick * .85), *((i / rows, thick) for i in range(1, rows))]]
    m.patch([*points, [h.at((0, 0, 1), thick)]], colour, close=True, flip=True, **k)
    return lambda q, off, up=0.0: at(q, edge(q) + up, off)


def swimcap(m, h, o, colour):
    """Rubber cap with a stripe from the forehead to the neck, white tufts below."""
    line = crown(m, h, [(0, 26), (90, 2), (180, -20)], .045, lambda i, j: 'white' if j % 10 in (0, 9) else colour, cols=20, crisp=True,
                 gloss=.55)
    m.sweep([line(q, .03) for q in range(21)], .026, 'white', sides=4, caps=0, gloss=.4)
    curls(m, lambda t: line(5.5 + 9 * t, .0, -7), .085, o['hair'], 6)


def fincap(m, h, o, colour):
    """A swimming cap with a shark's fin and small friendly eyes."""
    line = crown(m, h, [(0, 30), (90, 6), (180, -6)], .140, colour, gloss=.5)
    m.sweep([line(q, .125) for q in range(25)], .036, 'white', sides=4, caps=0, gloss=.4)
    with m.skin({'Head': .8, 'Hair': .2}):
        b = h.at((0, -.10, 1), .05)
        m.tube([b, b + Vector((0, -.05, .20)), b + Vector((0, -.20, .40))], [.225, .165, .035], colour, n=7, sides=10, caps=1, flat=.36,
               up=(0, 1, 0), gloss=.5)
    for s in (-1, 1):
        p = h.front(.30 * s, .76, .15)
        m.ball(p, (.062, .040, .070), 'white', segs=8, rings=5)
        m.ball(p + Vector((.004 * s, .030, .002)), (.032, .024, .042), 'ink', segs=6, rings=4)


def cap(m, h, o, colour):
    """Peaked cap, worn forwards; the half moon at the back shows the hair."""
    crown(m, h, [(0, 30), (90, 10), (180, -12)], .09, colour, gloss=.2)
    back = lambda x, z, off: h.at((x, -math.sqrt(1 - x * x - z * z), z), off)
    arch = [(-.34 * math.cos(math.pi * q / 7), .26 * math.sin(math.pi * q / 7)) for q in range(8)]
    m.patch([[back(x, -.12, .097) for x, _ in arch], [back(x, -.12 + z * .6, .099) for x, z in arch], [back(x, -.12 + z, .097) for x, z in arch]],
            o['hair'], flip=True, gloss=.1)
    m.sweep([back(x, -.12 + z, .10) for x, z in arch], .024, 'white', sides=3, caps=1)
    m.sweep([back(x, -.13, .10) for x, _ in arch], .036, 'white', sides=3, caps=1)
    peak = []
    for t in (0, .35, .7, 1.0):
        peak.append([h.c + Vector((math.sin(rad(a)) * (.36 + .07 * t), .20 + math.cos(rad(a)) * (.20 + .30 * t),
                                   .268 - .02 * t - .085 * math.sin(rad(a)) ** 2)) for a in range(-90, 91, 20)])
    under = [[p - Vector((0, 0, .045)) for p in row] for row in peak]
    m.patch(peak + under[::-1], lambda i, j: 'white' if i >= 2 else colour, crisp=True, gloss=.2)
    dome(m, h, 0, .74, .16, .12, 'white', off=.092, bulge=.02)
    m.ball(h.at((0, 0, 1), .09), .045, 'white', segs=8, rings=5)


def straw(m, h, o, colour):
    with m.at(Matrix.Translation(h.c + Vector((0, -.03, .20))) @ R('X', 6)):
        m.lathe([(.44, .0), (.58, -.015), (.675, .02), (.68, .05), (.58, .03), (.44, .055), (.425, .15), (.385, .24), (.33, .305),
                 (.18, .335), (0, .34)], lambda i, j: 'berry' if i == 5 else ('#FFE08A' if i % 2 else '#F7CB62'), segs=16, crisp=True, gloss=.05)
        for s in (-.4, .4):                                   # the ribbon's ends hang over the brim
            m.sweep([(s * .1, -.44, .10), (s * .25, -.56, .07), (s * .42, -.70, .03)], [.05, .055, .06], 'berry', sides=3, caps=1, flat=.3)
        m.ball((.36, .22, .10), (.085, .05, .085), 'white', segs=6, rings=3)
        m.ball((.38, .25, .10), (.035, .035, .035), 'sun', segs=5, rings=2)


def mask(m, h, o, colour):
    """Diving mask pushed up, a snorkel at the side, the strap round the back."""
    band = [h.front(.62 * math.cos(a), .66 + .20 * math.sin(a), .175) for a in [TAU * q / 14 for q in range(15)]]
    m.sweep(band, .042, 'sun', sides=6, caps=0, gloss=.4)
    glass = [[h.front(.58 * t * math.cos(TAU * q / 14), .66 + .17 * t * math.sin(TAU * q / 14), .17 + .02 * (1 - t)) for q in range(14)]
             for t in (1, .5)]
    m.patch(glass + [[h.front(0, .66, .195)]], lambda i, j: ('#7FE6FF', '#BFF6FF', '#FFFFFF')[i], close=True, flip=True, gloss=.8)
    strap = []
    for q in range(13):
        a = rad(52 + 256 * q / 12)
        e = rad(20 + 22 * math.cos(a))
        strap.append(h.at((math.sin(a) * math.cos(e), math.cos(a) * math.cos(e), math.sin(e)), .178))
    m.sweep(strap, .036, 'sun', sides=4, caps=0, gloss=.3)
    s = h.at((1, .02, .10), .20)
    m.sweep([s + Vector((0, .06, -.16)), s, s + Vector((.03, -.03, .22)), s + Vector((.03, -.05, .48))], .042,
            lambda t, a: 'coral' if t > .7 else 'sun', sides=7, caps=1, gloss=.4)


HATS = dict(goggles=goggles, swimcap=swimcap, fincap=fincap, cap=cap, straw=straw, mask=mask)


# ------------------------------------------------------------------- animal hoods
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
    m.sweep([b + Vector((0, -.04, .03)), b + Vector((0, .09, .01)), b + Vector((0, .20, -.05))], [.105, .085, .02], 'mango', sides=8,
            caps=2, flat=.6, gloss=.3)
    for s in (-1, 1):
        p = h.front(.34 * s, .80, .085)
        m.ball(p, (.050, .035, .060), 'white', segs=8, rings=5)
        m.ball(p + Vector((0, .025, -.004)), (.026, .022, .034), 'ink', segs=6, rings=5)
    with m.skin(HAIR_LAG):
        t = h.at((0, -.1, 1), .05)
        for q, k in ((-1, 1), (0, 1.25), (1, 1)):
            m.sweep([t, t + Vector((q * .06, -.03, .12 * k)), t + Vector((q * .14, -.06, .20 * k))], [.055, .045, .012], o['suit'],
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


def spike(m, root, tip, r):
    m.tube([root, root.lerp(tip, .5), tip], [r, r * .72, r * .16], 'sun', n=4, sides=7, caps=1, flat=.62, up=(1, 0, 0), gloss=.3)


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
            m.tube([p + Vector((0, .042, 0)) for p in line[1:]], [.072, .080, .050], o['suit2'], n=7, sides=6, caps=1, flat=.45,
                   up=(0, 1, 0), gloss=.1)


HOODS = dict(frog=frog, penguin=penguin, dinosaur=dinosaur, bunny=bunny)
