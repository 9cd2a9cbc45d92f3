"""Model: collects patches of points and turns them into vertex arrays for the game.

Builders work with X right, Y forward, Z up, in metres; `glb.py` turns that into glTF's axes.
Colours are given per face corner, so stripes stay crisp while normals stay shared within a patch.
"""
import math
from contextlib import contextmanager

from mathutils import Matrix, Vector, geometry
from mathutils.bvhtree import BVHTree

from .palette import encode, rgb

TAU = math.tau
rad = math.radians


def T(x=0, y=0, z=0): return Matrix.Translation((x, y, z))
def R(axis, degrees): return Matrix.Rotation(rad(degrees), 4, axis)
def S(x, y=None, z=None): return Matrix.Diagonal((x, y or x, z or x, 1))


def facing(direction, at=(0, 0, 0)):
    """Matrix at a point whose Z axis looks along `direction`."""
    turn = Vector((0, 0, 1)).rotation_difference(Vector(direction)).to_matrix().to_4x4()
    return Matrix.Translation(at) @ turn


def through_points(keys, t):
    """Point at the share t of a smooth line through keys."""
    x = t * (len(keys) - 1)
    i = min(int(x), len(keys) - 2)
    u = x - i
    a, b = keys[i], keys[i + 1]
    before = keys[i - 1] if i else a * 2 - b
    after = keys[i + 2] if i + 2 < len(keys) else b * 2 - a
    return .5 * (2 * a + (b - before) * u + (2 * before - 5 * a + 4 * b - after) * u * u
                 + (3 * a - before - 3 * b + after) * u ** 3)


def thinned(rows, colour, uv, close, crisp, matrix, share, smallest):
    """Every few rows and columns of a patch, with its colours; nothing of a small patch."""
    points = [matrix @ Vector(p) for row in rows for p in row]
    if max(max(p[k] for p in points) - min(p[k] for p in points) for k in range(3)) < smallest:
        return [], colour, uv

    def pick(count, least, ends):
        if count <= least:
            return list(range(count)) + [count]
        kept = max(least, round((count - ends) * share) + ends)
        return [round(i * (count - ends) / (kept - ends)) for i in range(kept)] + [count]
    across = max(len(row) for row in rows)
    down, side = pick(len(rows), 3, 1), pick(across, 5 if close else 3, 0 if close else 1)
    fewer = [[rows[i][0]] if len(rows[i]) == 1 else [rows[i][j] for j in side[:-1]] for i in down[:-1]]

    def middle(steps, i):
        """The old row or column whose colour a new one takes."""
        last = steps[min(i + 1, len(steps) - 1)] - 1
        return (steps[i] + max(steps[i], last)) // 2 if crisp else steps[i]
    paint = (lambda i, j: colour(middle(down, i), middle(side, j))) if callable(colour) else colour
    return fewer, paint, uv and (lambda i, j: uv(down[i], side[j]))


def rise(low, high, deep=0.0, light=0.0, axis=2):
    """A tint that grows richer towards `low` and paler towards `high`, by the shares `deep` and `light`."""
    def paint(p, c):
        t = min(1.0, max(0.0, (p[axis] - low) / (high - low)))
        dark, pale, top = deep * (1 - t) ** 2, 1 + 2 * light * t * t, max(c) or 1.0
        return tuple(min(1.0, v * (1 - dark + dark * (.35 + .65 * v / top)) * pale) for v in c)
    return paint


class Model:
    _coarse = None              # (share of rows and columns kept, size below which parts are left out)
    _is_thinned = False         # once it is built

    @classmethod
    def far(cls, build, share, smallest):
        """A builder for the same thing seen from afar: thinned-out patches, small parts left out."""
        def coarse():
            before = cls._coarse
            cls._coarse = min(before or (1, 0), (share, smallest))
            try:
                return build()
            finally:
                cls._coarse = before
        return coarse

    @classmethod
    def to_thin(cls, build):
        """What a builder gives when its edges will collapse afterwards."""
        before, cls._is_thinned = cls._is_thinned, True
        try:
            return build()
        finally:
            cls._is_thinned = before

    def __init__(self):
        self.points = []        # Vector
        self.patches = []       # patch number of each point: normals are shared inside one patch only
        self.uvs = []
        self.skins = []         # ((joint name, weight), ...) of each point
        self.outlined = set()   # patches that keep their corners and stripes from afar
        self.ground = 0         # how many of the first faces stay although others hide them
        self.faces = []         # (point numbers, colour of each corner, (gloss, glow, rim, alpha), material, facet)
        self._matrices = [Matrix.Identity(4)]
        self._skin = None
        self._tint = None
        self._patch = 0

    @property
    def is_far(self):
        return self._coarse is not None

    @property
    def is_close(self):
        """Worth round outlines: where edges collapse later, those would cost other parts their shape."""
        return not (self.is_far or self._is_thinned)

    @contextmanager
    def at(self, matrix):
        """Everything built inside is placed by `matrix`, on top of the places around it."""
        self._matrices.append(self._matrices[-1] @ matrix)
        yield
        self._matrices.pop()

    @contextmanager
    def skin(self, joint):
        """Bind what is built inside to a joint by name, to {joint name: weight}, or to a function of the point
        that gives such weights."""
        weights = {joint: 1.0} if isinstance(joint, str) else joint
        before, self._skin = self._skin, weights if callable(weights) else lambda p: weights
        yield
        self._skin = before

    @contextmanager
    def tint(self, paint):
        """Repaint what is built inside: paint(point, linear colour) gives the colour of that corner."""
        before, self._tint = self._tint, paint
        yield
        self._tint = before

    def patch(self, rows, colour, gloss=0.25, glow=0.0, rim=1.0, alpha=1.0, close=False, crisp=False, flip=False,
              facet=False, uv=None, material='toy', outline=False):
        """Surface through rows of points; a row of one point is a pole.

        colour: constant, or a function of (row, column): corner values, or face values when `crisp`.
        `close` joins the last column to the first; `facet` gives flat faces; `outline` keeps its corners and stripes from afar."""
        matrix = self._matrices[-1]
        if self._coarse:
            share, smallest = self._coarse
            rows, colour, uv = thinned(rows, colour, uv, close, crisp, matrix, 1 if outline else share, smallest)
        flip ^= matrix.determinant() < 0
        self._patch += 1
        if outline:
            self.outlined.add(self._patch)
        starts = []
        for i, row in enumerate(rows):
            starts.append(len(self.points))
            for j, point in enumerate(row):
                p = matrix @ Vector(point)
                self.points.append(p)
                self.patches.append(self._patch)
                self.uvs.append(uv(i, j) if uv else (0.0, 0.0))
                self.skins.append(self._skin and tuple(self._skin(p).items()))
        surface = (gloss, glow, rim, alpha)
        constant = None if callable(colour) else rgb(colour)
        for i in range(len(rows) - 1):
            width = max(len(rows[i]), len(rows[i + 1]))
            for j in range(width if close else width - 1):
                corners = []
                for row, column, label in ((i, j, j), (i, (j + 1) % width, j + 1),
                                           (i + 1, (j + 1) % width, j + 1), (i + 1, j, j)):
                    pole = len(rows[row]) == 1
                    number = starts[row] + (0 if pole else column)
                    if not (pole and corners and corners[-1][0] == number):
                        corners.append((number, row, label))
                if len({c[0] for c in corners}) < 3:
                    continue
                if constant:
                    colours = [constant] * len(corners)
                elif crisp:
                    colours = [rgb(colour(i, j))] * len(corners)
                else:
                    colours = [rgb(colour(row, label)) for _, row, label in corners]
                numbers = [c[0] for c in corners]
                if self._tint:
                    colours = [self._tint(self.points[n], c) for n, c in zip(numbers, colours)]
                if flip:
                    numbers.reverse()
                    colours.reverse()
                self.faces.append((numbers, colours, surface, material, facet))
        return self

    def cloth(self, rows, colour, **k):
        """A patch seen from both sides: sails, flags, foil."""
        a, b, c = Vector(rows[0][0]), Vector(rows[0][-1]), Vector(rows[-1][0])
        gap = (b - a).cross(c - a).normalized() * -.012
        self.patch(rows, colour, **k)
        return self.patch([[Vector(p) + gap for p in row] for row in rows], colour, flip=True, **k)

    # ---- solids
    def lathe(self, profile, colour, segs=16, **k):
        """profile: (radius, height) from bottom to top; radius 0 makes a pole."""
        rows = [[(0, 0, z)] if r <= 1e-6 else
                [(r * math.cos(TAU * j / segs), r * math.sin(TAU * j / segs), z) for j in range(segs)]
                for r, z in profile]
        return self.patch(rows, colour, close=True, **k)

    def ball(self, centre, radius, colour, segs=12, rings=8, **k):
        """Ellipsoid: one radius or three."""
        rx, ry, rz = radius if hasattr(radius, '__len__') else (radius,) * 3
        x, y, z = centre
        rows = [[(x, y, z - rz)]]
        for i in range(1, rings):
            a = math.pi * i / rings - math.pi / 2
            c, s = math.cos(a), math.sin(a)
            rows.append([(x + rx * c * math.cos(TAU * j / segs), y + ry * c * math.sin(TAU * j / segs), z + rz * s)
                         for j in range(segs)])
        rows.append([(x, y, z + rz)])
        return self.patch(rows, colour, close=True, **k)

    def spot(self, centre, radius, towards, size, colour, segs=14, rings=1, lift=.02, shape=lambda a: 1, thick=False,
             **k):
        """Mark on a ball of such a centre and radius, a share `lift` above it. size: one radius, or across and up.
        A thick one has a rim that reaches into the ball."""
        ball = Vector(radius if hasattr(radius, '__len__') else (radius,) * 3)
        across, high = size if hasattr(size, '__len__') else (size, size)

        def on(p):
            return Vector(p) / math.sqrt(sum((v / r) ** 2 for v, r in zip(p, ball)))
        middle = on(towards)
        out = Vector([v / r ** 2 for v, r in zip(middle, ball)]).normalized()
        side = Vector((-out.y, out.x, 0)).normalized() if abs(out.z) < .99 else Vector((1, 0, 0))
        up = out.cross(side)
        steps = [(1, .95)] * thick + [(1 - i / rings, 1 + lift) for i in range(rings)]
        rows = [[Vector(centre) + on(middle + (side * (across * math.cos(a)) + up * (high * math.sin(a))) * (q * shape(a))) * out_to
                 for a in (TAU * j / segs for j in range(segs))] for q, out_to in steps]
        return self.patch([*rows, [Vector(centre) + middle * (1 + lift)]], colour, close=True, **k)

    def torus(self, radius, tube, colour, segs=24, sides=10, flat=1.0, **k):
        rows = []
        for i in range(segs + 1):
            a = TAU * (i % segs) / segs
            row = []
            for j in range(sides):
                b = TAU * j / sides
                q = radius + tube * math.cos(b)
                row.append((q * math.cos(a), q * math.sin(a), tube * flat * math.sin(b)))
            rows.append(row)
        return self.patch(rows, colour, close=True, flip=True, **k)

    def sweep(self, points, radii, colour, sides=8, caps=2, flat=1.0, up=(0, 0, 1), **k):
        """Tube through points with a radius each and round caps of `caps` rings (0: open ends; two: first and last).
        A line that ends where it begins closes without a seam (use no caps).
        A colour function gets (share of the length, share of the way round)."""
        points = [Vector(p) for p in points]
        n = len(points)
        radii = [radii] * n if not hasattr(radii, '__len__') else list(radii)
        tangents = [(points[min(i + 1, n - 1)] - points[max(i - 1, 0)]).normalized() for i in range(n)]
        closed = n > 3 and (points[0] - points[-1]).length < 1e-4
        if closed:
            tangents[0] = tangents[-1] = (points[1] - points[-2]).normalized()
        reference = Vector(up)
        if abs(tangents[0].dot(reference)) > 0.95:
            reference = Vector((0, 1, 0.01))
        side, frames = tangents[0].cross(reference).normalized(), []
        for t in tangents:                                    # carry the frame along the bend
            side = (side - t * side.dot(t)).normalized()
            frames.append((t, side, side.cross(t)))
        if closed:                                            # spread the twist that is left over
            (_, s, u), first = frames[-1], frames[0][1]
            twist = math.atan2(first.dot(u), first.dot(s))
            for i, (t, s, u) in enumerate(frames):
                c, q = math.cos(twist * i / (n - 1)), math.sin(twist * i / (n - 1))
                frames[i] = (t, s * c + u * q, u * c - s * q)

        def circle(centre, r, frame):
            _, s, u = frame
            return [centre + (s * math.cos(TAU * j / sides) + u * (math.sin(TAU * j / sides) * flat)) * r
                    for j in range(sides)]
        rows, source = [], []

        first, last = caps if hasattr(caps, '__len__') else (caps, caps)

        def cap(i, sign, count, order):
            for q in order:
                a = math.pi / 2 * q / count
                centre = points[i] + frames[i][0] * (sign * radii[i] * math.cos(a))
                rows.append([centre] if q == 0 else circle(centre, radii[i] * math.sin(a), frames[i]))
                source.append(i)
        cap(0, -1, first, range(first))
        for i in range(n):
            rows.append(circle(points[i], radii[i], frames[i]))
            source.append(i)
        cap(n - 1, 1, last, reversed(range(last)))
        shade = colour
        if callable(colour):
            shade = lambda i, j: colour(source[min(i, len(source) - 1)] / max(1, n - 1), j / sides)
        return self.patch(rows, shade, close=True, flip=True, **k)

    def tube(self, points, radii, colour, n=9, **k):
        """A sweep whose line and thickness run smoothly through a few points."""
        radii = [radii] * len(points) if not hasattr(radii, '__len__') else radii
        keys = [Vector((*p, r)) for p, r in zip(points, radii)]
        line = [through_points(keys, i / (n - 1)) for i in range(n)]
        return self.sweep([q.xyz for q in line], [max(.001, q.w) for q in line], colour, **k)

    def pillow(self, size, colour, power=4.0, segs=20, rings=10, **k):
        """Rounded box; size = full extents, centred. The higher the power, the squarer."""
        hx, hy, hz = (s / 2 for s in size)
        bend = lambda t: math.copysign(abs(t) ** (2.0 / power), t)
        rows = [[(0, 0, -hz)]]
        for i in range(1, rings):
            a = math.pi * i / rings - math.pi / 2
            rows.append([(hx * bend(math.cos(a)) * bend(math.cos(TAU * j / segs)),
                          hy * bend(math.cos(a)) * bend(math.sin(TAU * j / segs)), hz * bend(math.sin(a)))
                         for j in range(segs)])
        rows.append([(0, 0, hz)])
        return self.patch(rows, colour, close=True, **k)

    def add(self, other, matrix=Matrix.Identity(4)):
        """Another model, as a part of this one; without water of its own."""
        matrix, first, patch = self._matrices[-1] @ matrix, len(self.points), self._patch
        self.points += [matrix @ p for p in other.points]
        self.patches += [patch + number for number in other.patches]
        self.outlined |= {patch + number for number in other.outlined}
        self.uvs += other.uvs
        self.skins += other.skins
        self.faces += [([first + n for n in f[0]], *f[1:]) for f in other.faces if f[3] != 'shallows']
        self._patch += other._patch
        return self

    def drop_inside(self, first, balls):
        """Of the faces since number `first`, drops those that lie inside one of the balls: (centre, three radii)."""
        back = self._matrices[-1].inverted()

        def is_inside(numbers, centre, radii):
            return all(sum(((p - c) / r) ** 2 for p, c, r in zip(back @ self.points[n], centre, radii)) < .86 for n in numbers)
        self.faces[first:] = [face for face in self.faces[first:] if not any(is_inside(face[0], *ball) for ball in balls)]

    def drop_unseen(self):
        """Drops the faces that are seen from nowhere: those in the ground, or inside other parts."""
        corners = lambda numbers: [(numbers[0], *pair) for pair in zip(numbers[1:], numbers[2:])]
        solid = [face for face in self.faces if face[3] == 'toy' and face[2][3] == 1]
        tree = BVHTree.FromPolygons(self.points, [three for face in solid for three in corners(face[0])])
        spread = {steps: [(.02 + .94 * i / steps, .02 + .94 * j / steps) for i in range(steps + 1) for j in range(steps + 1 - i)]
                  for steps in (3, 6)}

        def is_seen(three):
            a, b, c = (self.points[n] for n in three)
            normal, is_large = geometry.normal(a, b, c), geometry.area_tri(a, b, c) > 1
            turn = Vector((0, 0, 1)).rotation_difference(normal)
            rays = [turn @ ray for ray in _all_round]
            places = (a + (b - a) * u + (c - a) * v + normal * .01 for u, v in spread[6 if is_large else 3])
            return any(tree.ray_cast(place, ray)[0] is None for place in places for ray in rays)
        unseen = {id(face) for face in solid if not any(map(is_seen, corners(face[0])))}
        self.faces = [face for i, face in enumerate(self.faces) if i < self.ground or id(face) not in unseen]
        return self

    def triangles(self):
        return sum(len(f[0]) - 2 for f in self.faces)

    # ---- vertex arrays
    def _normals(self):
        """One normal for each place of each patch, weighted by the corner's angle. Returns the place of
        every face corner and the list of (position, normal)."""
        places, sums, corners = {}, [], []
        for f, (numbers, _, _, _, facet) in enumerate(self.faces):
            ring = [self.points[n] for n in numbers]
            face_corners = []
            for k, n in enumerate(numbers):
                p = self.points[n]
                key = (self.patches[n], f if facet else -1, round(p.x, 4), round(p.y, 4), round(p.z, 4))
                if key not in places:
                    places[key] = len(sums)
                    sums.append([p, Vector((0, 0, 0))])
                a, b = ring[k - 1] - p, ring[(k + 1) % len(ring)] - p
                across = b.cross(a)
                if across.length > 1e-12:
                    sums[places[key]][1] += across.normalized() * a.angle(b, 0)
                face_corners.append(places[key])
            corners.append(face_corners)
        return corners, [(p, n.normalized() if n.length > 1e-9 else Vector((0, 0, 1))) for p, n in sums]

    def arrays(self, occlusion=0.0, least=0.0, bend_normals=None):
        """{material: dict of numpy arrays}. occlusion: reach of the baked shade in metres (0: none);
        least: what stays open in the darkest corner; bend_normals: function (position, normal) -> normal."""
        corners, places = self._normals()
        shade = bake_occlusion(self, places, corners, occlusion) if occlusion else [1.0] * len(places)
        shade = [least + (1 - least) * v for v in shade]
        if bend_normals:
            places = [(p, bend_normals(p, n)) for p, n in places]
        out = {}
        for (numbers, colours, surface, material, _), face_corners in zip(self.faces, corners):
            store = out.setdefault(material, dict(index={}, position=[], normal=[], colour=[], surface=[], uv=[],
                                                  skin=[], triangles=[]))
            ids = []
            for n, colour, place in zip(numbers, colours, face_corners):
                c = (*encode(colour), round(255 * shade[place]))
                s = tuple(round(255 * min(1, max(0, v))) for v in surface)
                key = (place, c, s, self.uvs[n])
                if key not in store['index']:
                    store['index'][key] = len(store['position'])
                    p, normal = places[place]
                    store['position'].append(tuple(p))
                    store['normal'].append(tuple(normal))
                    store['colour'].append(c)
                    store['surface'].append(s)
                    store['uv'].append(self.uvs[n])
                    store['skin'].append(self.skins[n])
                ids.append(store['index'][key])
            for k in range(1, len(ids) - 1):
                if len({ids[0], ids[k], ids[k + 1]}) == 3:
                    store['triangles'].append((ids[0], ids[k], ids[k + 1]))
        return out


_rays = [Vector((math.sqrt((i + .5) / 28) * math.cos(i * 2.39996), math.sqrt((i + .5) / 28) * math.sin(i * 2.39996),
                 math.sqrt(1 - (i + .5) / 28))) for i in range(28)]
_all_round = [Vector((math.sqrt(1 - z * z) * math.cos(i * 2.39996), math.sqrt(1 - z * z) * math.sin(i * 2.39996), z))
              for i in range(150) for z in [1 - (i + .5) / 150]]


def bake_occlusion(model, places, corners, reach):
    """Share of open sky over each place, from cosine-weighted rays against the model itself."""
    solid = [f[0] for f in model.faces if f[3] == 'toy']
    tree = BVHTree.FromPolygons(model.points, solid)
    open_sky = []
    for p, n in places:
        turn = Vector((0, 0, 1)).rotation_difference(n)
        start, blocked = p + n * 0.012, 0.0
        for ray in _rays:
            hit = tree.ray_cast(start, turn @ ray, reach)
            if hit[0] is not None:
                blocked += 1 - 0.5 * hit[3] / reach
        open_sky.append(max(0.0, 1 - blocked / len(_rays)) ** 0.8)
    total, count = list(open_sky), [1] * len(open_sky)       # one smoothing pass hides the triangles
    for ring in corners:
        for a, b in zip(ring, ring[1:] + ring[:1]):
            total[a] += open_sky[b]
            total[b] += open_sky[a]
            count[a] += 1
            count[b] += 1
    return [t / c for t, c in zip(total, count)]
