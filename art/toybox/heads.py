"""Heads: the egg with full cheeks, the face on its front, and hair, hats and hoods as skins over it."""
import math

from mathutils import Vector

from .mesh import R, T, TAU, facing, rad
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


def shell(m, h, edge, thick, colour, cols=24, rows=6, locks=0, depth=0.0, hem=0.0, **k):
    """Hair, caps and hoods: a thick skin over the head from an edge line to the back.
    edge: keys (angle from the crown 0..180 down to the chin, angle from the nose), mirrored left and right."""
    points = []
    for i in range(rows + 2):
        row, t = [], max(0, i - 1) / rows
        for j in range(cols):
            phi = 360 * j / cols
            from_top = abs((phi - 90 + 180) % 360 - 180)
            e = through(edge, from_top)
            b = e + (180 - e) * t + (hem * math.cos(locks * rad(phi - 90)) * (1 - t) if locks else 0)
            th = thick * (1 + depth * math.cos(locks * rad(phi) + math.pi * i) * (1 - t) ** .5) if locks else thick
            row.append(h.around(min(b, 179.9), phi, -0.03 if i == 0 else th * (0.70 + 0.30 * min(1, t * 4))))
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
                   for a in [rad(20 + 140 * q / 5) for q in range(6)]]
            m.sweep(arc, [.013, .022, .026, .026, .022, .013], 'ink', sides=4, caps=1, gloss=0)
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
        dome(m, h, 0.60 * s, -0.27, 0.125, 0.085, blend(skin, 'blush', 0.62), rim=skin, off=0.003, bulge=0.004, segs=10)
    m.ball(h.front(0, -0.17, 0.004), (0.045, 0.035, 0.035), blend(skin, 'blush', 0.38), segs=7, rings=4, gloss=0.15)
    width, depth, top = 0.185, 0.18, -0.29      # a half moon with teeth and tongue, projected onto the face
    with m.skin('Mouth'):
        def band(t):
            row = []
            for q in range(9):
                x, droop = -width + 2 * width * q / 8, math.sin(math.pi * q / 8)
                row.append(h.front(x, top - 0.030 * droop - depth * droop ** 0.62 * t, 0.007))
            return row
        m.patch([band(0), band(0.26), band(0.62), band(1)], lambda i, j: ('white', 'mouth', 'tongue')[i], crisp=True,
                gloss=0)


# ------------------------------------------------------------------- hair
def tuft(m, h, o, colour):
    line = [(0, 44), (40, 50), (75, 74), (100, 92), (135, 112), (180, 128)]
    shell(m, h, line, .075, colour, cols=27, rows=4, locks=9, depth=.16, hem=7, gloss=.22)
    for x, r in ((-.16, .10), (.05, .11), (.22, .09)):                       # fringe
        m.sweep([h.front(x * 1.5, .70, .06), h.front(x * 1.9 + .06, .52, .085), h.front(x * 2.1 + .14, .36, .05)],
                [r * .8, r * .75, r * .25], colour, sides=6, caps=2, flat=.6, gloss=.22)
    with m.skin(HAIR_LAG):
        for x, length, q in ((-.05, .22, -.10), (.04, .27, .02), (.10, .19, .13)):   # sprout
            b = h.at((x * .8, -.10, 1), .03)
            m.sweep([b, b + Vector((q * .5, -.02, length * .6)), b + Vector((q * 1.6, .05, length))],
                    [.085, .065, .018], colour, sides=6, caps=1, gloss=.22)


def short(m, h, o, colour):
    shell(m, h, [(0, 44), (40, 50), (75, 74), (100, 92), (135, 112), (180, 128)], .055, colour, gloss=.2)


def buns(m, h, o, colour):
    shell(m, h, [(0, 50), (35, 54), (75, 78), (100, 96), (135, 112), (180, 126)], .05, colour, gloss=.3)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            b = h.at((s * .72, -.12, .80), .12)
            m.ball(b, .175, colour, segs=10, rings=7, gloss=.3)
            away = (b - h.c).normalized()
            with m.at(facing(away, b - away * .13)):
                m.torus(.115, .035, o['ribbon'], segs=10, sides=5, gloss=.3)


def braids(m, h, o, colour):
    shell(m, h, [(0, 46), (40, 52), (75, 76), (100, 92), (135, 108), (180, 126)], .055, colour, gloss=.3)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            a = h.at((s, -.12, -.35), .04)
            for q in range(4):
                m.ball(a + Vector((s * (.045 + .012 * q), .03 * q, -.115 * q)), .088 - .008 * q, colour, segs=6, rings=3,
                       gloss=.3)
            m.ball(a + Vector((s * .09, .12, -.40)), (.05, .05, .04), o['ribbon'], segs=6, rings=3)
            m.ball(a + Vector((s * .10, .14, -.47)), (.06, .06, .07), colour, segs=6, rings=4, gloss=.3)


def afro(m, h, o, colour):
    shell(m, h, [(0, 52), (40, 56), (75, 72), (100, 88), (140, 104), (180, 122)], .17, colour, cols=36, rows=7, locks=9,
          depth=.09, gloss=.10)


HAIR = dict(tuft=tuft, short=short, buns=buns, braids=braids, afro=afro)


# ------------------------------------------------------------------- hats
def goggles(m, h, o, colour):
    """Pushed up into the hair, the strap runs round the back."""
    strap = []
    for q in range(17):
        a = TAU * q / 16
        e = rad(26 + 16 * math.cos(a))
        strap.append(h.at((math.sin(a) * math.cos(e), math.cos(a) * math.cos(e), math.sin(e)), .088))
    m.sweep(strap, .042, colour, sides=4, caps=0, gloss=.2)
    for s in (-1, 1):
        p = h.front(.30 * s, .66, .10)
        with m.at(facing(p - h.c, p)):
            m.torus(.105, .038, 'white', segs=12, sides=4, gloss=.3)
            m.lathe([(.10, .0), (.06, .035), (0, .045)], lambda i, j: ('#1E6BE0', '#6FD0FF', 'white')[i], segs=10, gloss=.8)


HATS = dict(goggles=goggles)
HOODS = {}
