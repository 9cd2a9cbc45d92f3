"""The plump rings of which the leagues' tower is stacked: 2 m across and 1 m high, with their middle at the origin."""
import math

from mathutils import Vector

from .mesh import Model, rad, rise

RADIUS, WIDTH, HEIGHT, SEGMENTS = .58, .42, .52, 48
STOPS = range(-120, 121, 15)     # degrees round the tube, from its outside; the hole is never seen


def ring(main, stripe):
    def on(i, b):
        a, q = rad(360 * (i % SEGMENTS) / SEGMENTS), RADIUS + WIDTH * math.cos(rad(b))
        return Vector((q * math.cos(a), q * math.sin(a), HEIGHT * math.sin(rad(b))))
    m = Model()
    with m.tint(rise(-HEIGHT, HEIGHT, .42, .08)):
        m.patch([[on(i, b) for b in STOPS] for i in range(SEGMENTS + 1)], lambda i, j: stripe if i % 12 in (4, 5, 6, 7) else main,
                flip=True, gloss=.7, rim=.35, crisp=True)
    return m


COLOURS = {'coral': ('coral', 'white'), 'sky': ('sky', 'flow_light'), 'sun': ('sun', 'mango'), 'grape': ('grape', 'volt'),
           'lime': ('lime', 'white'), 'snow': ('snow', 'snow_edge'), 'berry': ('berry', 'hair_pink')}
MODELS = {f'league_ring_{name}': (lambda pair=pair: ring(*pair), 0) for name, pair in COLOURS.items()}
