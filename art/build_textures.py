"""Builds content/textures/*.png:  blender -b --factory-startup -P art/build_textures.py   (or any Python with numpy)

`data/` holds what shaders read as it is: `waves` for water, `effects` for all that flies in a race. Everything else is a
particle sprite: white shapes with crisp edges that the game tints, except where a colour says otherwise."""
import math
import struct
import zlib
from pathlib import Path

import numpy as np

OUT = Path(__file__).resolve().parent.parent / 'content' / 'textures'
TAU = math.tau


def save(name, image):
    """image: rows from the top, channels 0..1."""
    data = (np.clip(image, 0, 1) * 255 + .5).astype(np.uint8)
    height, width, channels = data.shape
    left, above = np.zeros_like(data), np.zeros_like(data)
    left[:, 1:], above[1:] = data[:, :-1], data[:-1]
    rows = b''
    for raw, sub, up in zip(data, data - left, data - above):            # the filter that packs each row best
        kind, best = min(enumerate((raw, sub, up)), key=lambda f: np.abs(f[1].astype(np.int8).astype(int)).sum())
        rows += bytes([kind]) + best.tobytes()
    chunk = lambda kind, body: struct.pack('>I', len(body)) + kind + body + struct.pack('>I', zlib.crc32(kind + body))
    head = struct.pack('>IIBBBBB', width, height, 8, {3: 2, 4: 6}[channels], 0, 0, 0)
    (OUT / f'{name}.png').write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', head) + chunk(b'IDAT',
        zlib.compress(rows, 9)) + chunk(b'IEND', b''))
    print(f'{name:12}{width:5} x{height:4}', flush=True)


def waves(size=512, cells=26, seed=5, rounding=.010):
    """Tiles. R: web of foam lines, G: soft noise, B: streaks (above .73 on a tenth of it), A: the web once more, moved by
    (-13, -9) pixels, for the lines' shadows. The web lies between the cells of jittered points on a torus, whose corners
    are round."""
    rng = np.random.default_rng(seed)
    points = []
    while len(points) < cells:                                # well-spaced points
        p = rng.random(2)
        if all(np.hypot(*((np.abs(p - q) + .5) % 1 - .5)) > 0.135 for q in points):
            points.append(p)
    y, x = np.mgrid[0:size, 0:size] / size
    wx = x + .018 * np.sin(TAU * (2 * y + x)) + .010 * np.sin(TAU * (5 * y))
    wy = y + .018 * np.sin(TAU * (2 * x - y)) + .010 * np.sin(TAU * (4 * x))
    dx, dy = (np.stack([(w - p[k] + .5) % 1 - .5 for p in points]) for k, w in enumerate((wx, wy)))

    def soft(fx, fy, n):                                      # tiling sum of sines
        s = 0
        for _ in range(n):
            a, b = rng.integers(-fx, fx + 1), rng.integers(-fy, fy + 1)
            s = s + np.sin(TAU * (a * x + b * y) + rng.random() * TAU) / (1 + .35 * np.hypot(a, b))
        return (s - s.min()) / (s.max() - s.min())

    def streaks(n=30):
        s = 0
        for _ in range(n):
            a, b = rng.integers(8, 34), rng.integers(-2, 3)
            s = s + np.sin(TAU * (a * x + b * y) + rng.random() * TAU) / (1 + .05 * a)
        return .73 + (s - np.quantile(s, .905)) / s.std() * .17
    order = np.argsort(np.hypot(dx, dy), 0)
    (dx, dy) = (np.take_along_axis(d, order, 0) for d in (dx, dy))
    far = np.hypot(dx, dy)
    gap = (far[1:] ** 2 - far[0] ** 2) / (2 * np.hypot(dx[1:] - dx[0], dy[1:] - dy[0]))    # to the line with each other cell
    inside = -np.log(np.exp(-gap / rounding).sum(0))             # no corner is left where three of them meet
    web = np.empty(inside.size)
    web[np.argsort(-inside, None)] = np.sort(far[0] / far[1], None)
    web = web.reshape(inside.shape)
    return np.stack([web, soft(4, 4, 14), streaks(), np.roll(web, (-9, -13), (0, 1))], -1)[::-1]


# ---- sprites: shapes as signed distances (negative inside) on a square from -1 to 1, y upwards
def grid(size, aspect=1.0):
    y, x = np.mgrid[0:size, 0:int(size * aspect)]
    return (x + .5) / size * 2 - aspect, 1 - (y + .5) / size * 2


def cover(distance, size, soft=1.0):
    """Alpha of a shape with an edge `soft` pixels wide."""
    return np.clip(.5 - distance * size / 2 / soft, 0, 1)


def circle(x, y, cx, cy, r, rx=1.0):
    return (np.hypot((x - cx) / rx, y - cy) - r)


def sprite(alpha, colour=(1, 1, 1)):
    return np.concatenate([np.broadcast_to(colour, (*alpha.shape, 3)), alpha[..., None]], -1)


def glow(size=128):
    x, y = grid(size)
    return sprite(np.clip(1 - np.hypot(x, y), 0, 1) ** 2)


def blob(size=64):
    """Shadow under riders and pickups."""
    x, y = grid(size)
    t = np.clip((np.hypot(x, y) - .35) / .65, 0, 1)
    return sprite(1 - t * t * (3 - 2 * t))


def puff(size=128):
    """Cartoon smoke: four overlapping balls with a pale blue belly."""
    x, y = grid(size)
    balls = [(-.34, -.12, .50), (.36, -.14, .46), (.02, .24, .56), (.04, -.36, .44)]
    d = np.min([circle(x, y, *b) for b in balls], 0)
    shade = np.clip((y + .25) * .9 + .45, 0, 1)[..., None]
    return np.concatenate([(1 - shade) * (.78, .89, 1) + shade, cover(d, size)[..., None]], -1)


def cloud(size=256, seed=3):
    """Far cloud, twice as wide as high: flat base, white crown, lilac-blue belly."""
    rng = np.random.default_rng(seed)
    x, y = grid(size, 2.0)
    d = np.full(x.shape, 9.0)
    for i in range(11):
        a = (i / 10 - .5) * 2
        r = (.62 - .36 * abs(a) ** 1.4) * (1 + .16 * rng.uniform(-1, 1))
        d = np.minimum(d, circle(x, y, a * 1.48, -.62 + r * .82 + (.16 * rng.random() if abs(a) < .6 else 0), r))
    d = np.maximum(d, -.72 - y - .03 * np.sin(x * 9))
    light = np.clip(.32 + .62 * (y + .62), 0, 1)
    light = (light * light * (3 - 2 * light))[..., None]
    colour = (1 - light) * (.77, .86, 1) + light
    return np.concatenate([colour, cover(d, size, 2.5)[..., None]], -1)


def confetti(size=256):
    """Four shapes in 2 by 2 cells: curled chip, disc, streamer, star."""
    half = size // 2
    x, y = grid(half)
    bend = x + .14 * np.cos(y * 2.2)
    chip = np.maximum(np.abs(bend) - .42, np.abs(y) - .74)
    disc = circle(x, y, 0, 0, .60)
    streamer = np.maximum(np.abs(x - .34 * np.sin(y * 5.0)) - .17, np.abs(y) - .88)
    cells = []
    for d in (chip, disc, streamer, star_distance(x, y, .72) - .07):
        fold = np.clip(.94 + .08 * np.sin(x * 2.2 + y * 1.6 + .6), 0, 1)[..., None]
        cells.append(np.concatenate([np.broadcast_to(fold, (*x.shape, 3)), cover(d, half)[..., None]], -1))
    return np.concatenate([np.concatenate(cells[:2], 1), np.concatenate(cells[2:], 1)], 0)


def star_distance(x, y, r, inner=.52):
    a = (np.arctan2(x, y) / TAU * 5 + .5) % 1 - .5
    a, q = np.abs(a) * TAU / 5, np.hypot(x, y)
    px, py = q * np.sin(a), q * np.cos(a)                     # one half of one point
    ix, iy = inner * r * math.sin(TAU / 10), inner * r * math.cos(TAU / 10)
    ex, ey = ix, iy - r
    length = math.hypot(ex, ey)
    return -(px * ey - (py - r) * ex) / length


def star(size=128):
    x, y = grid(size)
    return sprite(cover(star_distance(x, y, .78) - .08, size))


def sparkle(size=64):
    """Four-pointed glint."""
    x, y = grid(size)
    arms, fade = (.055 - np.abs(x * y)) * 30, (.95 - np.maximum(np.abs(x), np.abs(y))) * 3
    return sprite(np.clip(arms, 0, 1) * np.clip(fade, 0, 1) ** 1.5)


# ---- the sheet of all race effects: one texture, so that everything that flies can be one draw
def field(d, colour):
    """A shape by its distance: .5 on the edge, 1 from .3 inside. The shader cuts it sharp, and ever thinner as it fades."""
    x, y = grid(len(d))
    d = np.maximum(d, np.maximum(np.abs(x), np.abs(y)) - .94)               # nothing of the next cell
    return np.concatenate([np.broadcast_to(colour, (*d.shape, 3)), np.clip(.5 - d / .6, 0, 1)[..., None]], -1)


def two_tone(d, light, size, shade, body=(1, 1, 1)):
    """Flat cartoon shading: `light` is the shape of the bright part inside the shape `d`."""
    k = cover(light, size)[..., None]
    return field(d, np.array(shade) * (1 - k) + np.array(body) * k)


def segment(x, y, ax, ay, bx, by, ra, rb):
    """A line with round ends that goes from radius `ra` to `rb`."""
    t = np.clip(((x - ax) * (bx - ax) + (y - ay) * (by - ay)) / ((bx - ax) ** 2 + (by - ay) ** 2), 0, 1)
    return np.hypot(x - ax - (bx - ax) * t, y - ay - (by - ay) * t) - (ra + (rb - ra) * t)


def effects(size=512):
    """4 by 4 cells, row by row from the top:
    bead, aqua bead, foam, tear | streak, broken ring, crescent, splat | star, glint, disc, bang | bolt, bolt, puff, shard"""
    n = size // 4
    x, y = grid(n)
    r, a = np.hypot(x, y), np.arctan2(y, x)
    aqua, pale, white = (.45, .87, 1), (.78, .96, 1), (1, 1, 1)
    union = lambda *shapes: np.min(shapes, 0)

    def heap(balls):
        spread = lambda dx, dy, k: union(*[circle(x, y, cx + dx, cy + dy, q * k) for cx, cy, q in balls])
        return two_tone(spread(0, 0, 1), spread(-.05, .13, .96), n, pale)

    def bead(shade, body):
        cell = two_tone(r - .80, circle(x, y, -.10, .16, .72), n, shade, body)
        shine = cover(circle(x, y, -.30, .36, .22), n)[..., None]
        cell[..., :3] = cell[..., :3] * (1 - shine) + shine
        return cell

    def tear(k):                                                            # a round head in front, thin behind
        back = np.clip((.44 - y) / (1.32 * k), 0, 1)
        return np.where(y < .44, np.abs(x) - .44 * k * (1 - back ** 1.5) ** 1.5, circle(x, y, 0, .44, .44 * k))

    def bolt(corners, widths):
        pairs = list(zip(corners, corners[1:], widths, widths[1:]))
        line = lambda k: union(*[segment(x, y, *p, *q, u * k, v * k) for p, q, u, v in pairs])
        return two_tone(line(1), line(.50), n, (1, .78, .16), (1, 1, .90))

    def shard(k):
        angle = math.radians(18)
        u, v = x * math.cos(angle) + y * math.sin(angle), y * math.cos(angle) - x * math.sin(angle)
        return np.maximum(np.maximum(v - .36 * k, -v - .28 * k), np.abs(u + v * .35) - .40 * k) - .14
    thick = .085 + .055 * np.sin(3 * a + .6) + .03 * np.sin(7 * a)
    lobes = .62 + .15 * np.cos(7 * a) * (.75 + .45 * np.sin(3 * a + 1)) + .05 * np.sin(2 * a)
    spikes = np.abs((a / TAU * 11) % 1 - .5) * 2                            # 1 on each
    cells = [
        bead(aqua, white), bead((.22, .74, .96), (.62, .92, 1)),
        heap([(-.36, -.12, .48), (.38, -.14, .44), (.02, .26, .54), (.04, -.38, .42)]), two_tone(tear(1), tear(.80), n, aqua),
        field(np.abs(x) - .50 * np.clip(1 - np.abs(y / .94) ** 2.2, 0, 1) ** 1.1, white),
        field(np.abs(r - .78 - .02 * np.sin(5 * a)) - thick, white), field(np.maximum(r - .88, -circle(x, y, 0, -.42, .90)), white),
        two_tone((r - lobes) * .7, (np.hypot(x + .04, y - .07) - lobes * .90) * .7, n, pale),
        two_tone(star_distance(x, y, .70) - .10, star_distance(x, y - .04, .58) - .08, n, (.86, .86, .86)),
        field((np.abs(x) ** .55 + np.abs(y) ** .55 - .93 ** .55) * .55, white), field(r - .62, white),
        field((r - .50 - .36 * spikes ** 1.3 * (1 + .16 * np.sin(3 * a + 1))) * .55, white),
        bolt([(-.22, .86), (.20, .30), (-.24, .10), (.18, -.36), (-.02, -.88)], [.03, .15, .16, .11, .02]),
        bolt([(.10, .88), (-.26, .42), (.24, .14), (-.14, -.24), (.26, -.52), (.12, -.90)], [.02, .11, .15, .14, .10, .02]),
        heap([(-.40, .02, .42), (.30, -.24, .48), (.20, .30, .46), (-.14, -.34, .38)]), two_tone(shard(1), shard(.80) + .03, n, (.80, .80, .80))]
    return np.concatenate([np.concatenate(cells[i:i + 4], 1) for i in range(0, 16, 4)], 0)


(OUT / 'data').mkdir(parents=True, exist_ok=True)
for texture in (waves, glow, blob, puff, cloud, confetti, star, sparkle, effects):
    save(('data/' if texture in (waves, effects) else '') + texture.__name__, texture())
