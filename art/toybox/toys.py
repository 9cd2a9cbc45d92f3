"""Rings to ride on, gliders, and everything that lies or turns on the slides."""
import math

from mathutils import Vector

from .mesh import Model, R, T, TAU, rad
from .palette import blend

RING, TUBE, FLAT, LIFT = .68, .30, .86, .16      # a floatie's torus; its centre lies LIFT above the water line


def on(a, b, off=0.0):
    """Point on a floatie: angle a around it (90 = front), b over the tube (0 = outside, 90 = top)."""
    a, b = rad(a), rad(b)
    q = RING + (TUBE + off) * math.cos(b)
    return Vector((q * math.cos(a), q * math.sin(a), LIFT + (TUBE * FLAT + off) * math.sin(b)))


def donut():
    m = Model()
    m.patch([[on(a * 12 % 360, b) for b in (170, 205, 245, 290, 335, 372)] for a in range(31)], '#E79A4B', gloss=.2, flip=True)
    rows = []
    for i in range(31):
        a = 12 * i % 360
        drip = 12 * math.sin(rad(a * 5)) + 7 * math.sin(rad(a * 9 + 40))
        rows.append([on(a, b, o) for b, o in ((-4 - drip, -.01), (10 - drip, .035), (58, .05), (116, .05),
                                              (168 + drip * .6, .035), (182 + drip * .6, -.01))])
    m.patch(rows, '#FF6FB5', gloss=.6, flip=True)
    sprinkles = ['white', 'sun', 'sky', 'lime', 'white', 'coral']
    for i in range(15):
        a, b = i * 137.5, 40 + (i * 61) % 105
        m.sweep([on(a, b, .052), on(a + 6 * math.cos(i * 2.1), b + 15 * math.sin(i * 2.1), .052)], .026, sprinkles[i % 6],
                sides=3, caps=1, gloss=.2)
    return m


def coin():
    """Gold disc, 0.9 across, standing upright and facing both ways, a drop embossed on each side."""
    m = Model()
    drop = [(.215 * math.sin(a) * math.sin(a / 2) ** 1.5, .23 * math.cos(a) + .02) for a in [TAU * q / 9 for q in range(9)]]
    for s in (0, 180):
        with m.at(R('Z', s) @ R('X', 90)):
            m.lathe([(.45, 0), (.43, .075), (.35, .080), (.32, .045), (0, .045)],
                    lambda i, j: ('gold_deep', 'gold', 'gold_deep', 'gold')[i], segs=16, crisp=True, gloss=.8, glow=.32)
            m.patch([[(x, y, .045) for x, y in drop], [(x * .82, y * .82, .085) for x, y in drop], [(0, 0, .095)]],
                    'gold_pale', close=True, gloss=.5, glow=.45, flip=True)
    return m
