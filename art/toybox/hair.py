"""Hair styles: functions of (model, head, looks, colour)."""
from mathutils import Vector

from .heads import HAIR_LAG, curls, shell
from .mesh import facing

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
            m.tube([b, b + Vector((q * .5, -.05, length * .55)), b + Vector((q * 2.0, .07, length))],
                   [r, r * .95, r * .12], colour,
                   n=5, sides=6, caps=1, gloss=.22)


def cropped(m, h, o, colour):
    shell(m, h, BOY, .055, colour, cols=18, rows=3, gloss=.1)


def mop(m, h, o, colour):
    """Shaggy beach hair that hangs over the ears."""
    shell(m, h, [(0, 48), (40, 56), (70, 76), (100, 88), (140, 112), (180, 140)], .105, colour, cols=27, rows=4,
          locks=9, depth=.22,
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
                    b + Vector((s * .28, -.08, -.26)), b + Vector((s * .18, -.06, -.45))],
                   [.060, .135, .150, .115, .03], colour,
                   n=10, sides=10, caps=1, gloss=.3)
            with m.at(facing(out, b + out * .040)):
                m.torus(.085, .045, o['ribbon'], segs=12, sides=5, gloss=.35)


def braids(m, h, o, colour):
    shell(m, h, [(0, 46), (40, 52), (75, 76), (100, 92), (135, 108), (180, 126)], .055, colour, cols=20, rows=3,
          gloss=.3)
    with m.skin(HAIR_LAG):
        for s in (-1, 1):
            a = h.at((s, -.16, -.38), .05)
            curls(m, lambda t: a + Vector((s * (.04 + .045 * t), .07 * t, .06 - .44 * t)), .090, colour, 4, sides=5,
                  gloss=.3)
            m.ball(a + Vector((s * .09, .08, -.41)), (.055, .055, .04), o['ribbon'], segs=7, rings=3, gloss=.3)
            m.ball(a + Vector((s * .10, .10, -.48)), (.062, .062, .07), colour, segs=7, rings=4, gloss=.3)


def afro(m, h, o, colour):
    shell(m, h, [(0, 52), (40, 56), (75, 72), (100, 86), (140, 102), (180, 124)], .18, colour, cols=32, rows=7, locks=8,
          depth=.07,
          twist=25, gloss=.08)


def bob(m, h, o, colour):
    """Chin-long with the ends turned in."""
    edge = [(0, 48), (40, 54), (75, 74), (100, 84), (140, 98), (180, 120)]
    shell(m, h, edge, .105, colour, cols=24, rows=4, locks=8, depth=.08, gloss=.25)


def ponytail(m, h, o, colour):
    """One fat tail from high at the back."""
    shell(m, h, GIRL, .055, colour, cols=22, rows=4, gloss=.3)
    with m.skin(HAIR_LAG):
        b = h.at((0, -.80, .62), .07)
        m.tube([b, b + Vector((0, -.18, .07)), b + Vector((0, -.30, -.12)), b + Vector((.03, -.27, -.40))],
               [.070, .135, .140, .02], colour, n=9, sides=9, caps=1,
               gloss=.3)
        with m.at(facing((0, -.8, .45), b + Vector((0, -.04, .02)))):
            m.torus(.085, .045, o['ribbon'], segs=11, sides=5, gloss=.35)


def long(m, h, o, colour):
    """Falls over the shoulders to the middle of the back."""
    shell(m, h, [(0, 48), (40, 54), (75, 74), (100, 86), (140, 104), (180, 126)], .065, colour, cols=22, rows=4,
          gloss=.3)
    with m.skin({'Head': .55, 'Hair': .45}):
        b = h.at((0, -.85, -.30), .0)
        m.tube([b + Vector((0, .05, .16)), b + Vector((0, -.03, -.05)), b + Vector((0, -.06, -.28)),
                b + Vector((0, .0, -.46))], [.36, .36, .27, .05], colour, n=8,
               sides=10, caps=1, flat=.36, up=(0, 1, 0), gloss=.3)


def mohawk(m, h, o, colour):
    """A crest of seven spikes over short hair."""
    shell(m, h, BOY, .035, o['ribbon'], cols=20, rows=3, gloss=.1)
    with m.skin({'Head': .7, 'Hair': .3}):
        for i, k in enumerate((.7, .9, 1.1, 1.15, 1.05, .9, .7)):
            b = 42 + 19 * i
            root, tip = h.around(b, 90, .0), h.around(b + 7, 90, .08 + .27 * k)
            m.tube([root, root.lerp(tip, .5), tip], [.125 * k, .100 * k, .016], colour, n=4, sides=7, caps=1, flat=.6,
                   up=(1, 0, 0), gloss=.25)


def topknot(m, h, o, colour):
    shell(m, h, BOY, .050, colour, cols=20, rows=4, gloss=.14)
    with m.skin(HAIR_LAG):
        b = h.at((0, -.25, 1), .09)
        m.ball(b, (.135, .135, .125), colour, segs=10, rings=7, gloss=.14)
        m.ball(b - Vector((0, 0, .085)), (.115, .115, .045), o['ribbon'], segs=10, rings=4, gloss=.3)


HAIR = dict(tuft=tuft, cropped=cropped, mop=mop, buns=buns, pigtails=pigtails, braids=braids, afro=afro, bob=bob,
            ponytail=ponytail, long=long, mohawk=mohawk,
            topknot=topknot)
