"""Heads: the egg with full cheeks, the face on its front, beards, and the kit for what is worn over it."""
import math

from mathutils import Vector

from .mesh import TAU, facing, rad, rise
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

    @staticmethod
    def direction(beta, phi):
        """beta: angle from the nose, phi: around it (90 = up)."""
        b, p = rad(beta), rad(phi)
        return Vector((math.sin(b) * math.cos(p), math.cos(b), math.sin(b) * math.sin(p)))

    def around(self, beta, phi, off=0.0):
        return self.at(self.direction(beta, phi), off)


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
            ridge = 1 - 2 * abs((locks * (phi - 90) / 360 + .5) % 1
                                - .5) * 2 if locks else 0       # -1 .. 1, a tip at each lock
            b = e - hem * ridge * (1 - t) ** 2
            b += (180 - b) * t
            th = thick * (1 + depth * ridge * (1 - t * t)) * (0.74 + 0.26 * min(1, t * 4))
            row.append(h.around(min(b, 179.9), phi + twist * t * t, -0.03 if i == 0 else th))
        points.append(row)
    points[-1] = [h.around(180, 90, thick)]
    return m.patch(points, colour, close=True, **k)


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


def disc(m, h, beta, phi, wide, colour, off):
    """A round patch on what covers the head, `wide` degrees from its middle to its rim."""
    turn = facing(h.direction(beta, phi))
    rims = [[h.at(turn @ Vector((r * math.cos(TAU * q / 16), r * math.sin(TAU * q / 16), 1)), up) for q in range(16)]
            for r, up in ((math.tan(rad(wide)), off), (math.tan(rad(wide * .9)), off + .018))]
    m.patch([*rims, [h.around(beta, phi, off + .022)]], colour, close=True, gloss=.1)


def spike(m, root, tip, r):
    m.tube([root, root.lerp(tip, .5), tip], [r, r * .72, r * .16], 'sun', n=4, sides=7, caps=1, flat=.62, up=(1, 0, 0),
           gloss=.3)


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
            dome(m, h, ex, ez, 0.150, 0.215, 'ink', bulge=0.030, segs=20)
            dome(m, h, ex, ez - 0.095, 0.105, 0.085, iris, rim='ink', off=0.027, bulge=0.006, segs=12)
            dome(m, h, ex - 0.045, ez + 0.085, 0.056, 0.066, 'white', off=0.033, bulge=0.006, segs=14, rings=1, glow=1)
            dome(m, h, ex + 0.055, ez - 0.085, 0.026, 0.030, 'white', off=0.034, bulge=0.004, segs=9, rings=1, glow=1)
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
            dome(m, h, 0.60 * s, -0.27, 0.130, 0.090, blend(skin, 'blush', 0.62), rim=skin, off=0.003, bulge=0.004,
                 segs=12, gloss=.18)
    m.ball(h.front(0, -0.17, 0.004), (0.045, 0.035, 0.035), blend(skin, 'blush', 0.38), segs=7, rings=4, gloss=0.15)
    # a half moon with teeth and a round tongue, projected onto the face
    width, depth, top = 0.190, 0.215, -0.285
    with m.skin('Mouth'):
        def lip(q, t, off=0.007):
            """q: -1..1 from corner to corner; t: 0 at the upper lip, 1 at the lower."""
            droop = max(0.0, 1 - q * q)
            return h.front(width * q, top - 0.035 * droop - depth * droop ** 0.75 * t, off)
        across = [-1, -.93, -.75, -.4, 0, .4, .75, .93, 1]
        m.patch([[lip(q, t) for q in across] for t in (0, .30, 1)], lambda i, j: ('white', 'mouth')[i], crisp=True,
                gloss=0)
        across = [-.62, -.45, -.22, 0, .22, .45, .62]
        m.patch([[lip(q, 1 - .50 * (1 - (q / .62) ** 2), .0085) for q in across], [lip(q, 1, .0085) for q in across]],
                'tongue', gloss=0)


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
    curls(m, chin, .112, colour, 6)


def tache(m, h, colour, size=1.0):
    for s in (-1, 1):
        m.sweep([h.front(0, -.245, .032), h.front(.14 * s * size, -.265, .040), h.front(.26 * s * size, -.205, .022)],
                [.034 * size, .036 * size, .011 * size], colour, sides=6, caps=1, gloss=.1)
