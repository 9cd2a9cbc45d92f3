"""The badges of the 28 ranks: a shield in the league's colours, with one to three stars. Higher leagues add wings, a crown."""
import math

from shapes import INK, box

# Light, main and lip, from the lowest league up. The first has one rank, all others three.
LEAGUES = [('#FFC896', '#E8914A', '#A9571F'), ('#F4F8FF', '#C3CFEA', '#8191BC'), ('#FFE866', '#FFC81E', '#F18A0A'),
           ('#D9FFF8', '#7FE3D8', '#2FA6AE'), ('#9CF59A', '#2FCB66', '#128A4E'), ('#B8F4FF', '#3DBDFF', '#1C6FE0'),
           ('#FF9A92', '#FF4560', '#B81A4B'), ('#D7B5FF', '#9A5BF5', '#6431C2'), ('#FFC46B', '#FF7F24', '#D1441A'),
           ('#FFB3EE', '#F552CB', '#A323A8')]
FIRST_WITH_GEM, FIRST_WITH_WINGS, FIRST_WITH_CROWN = 4, 7, 8
SHIELD = 'M64 22c13 8 26 11 39 11c2 38 -8 65 -39 83C33 98 23 71 25 33c13 0 26 -3 39 -11z'
WING = 'M30 44C22 44 13 39 7 33c-2 10 1 18 7 22c-1 8 3 14 9 17c1 7 6 11 14 12z'
CROWN = 'M45 30l-4 -18l13 7l10 -12l10 12l13 -7l-4 18z'
GEM = 'M53 44h22l9 12l-20 22l-20 -22z'
SIZE = 224


def star(x, y, radius):
    points = [(x + math.sin(i * math.pi / 5) * radius * (1, .5)[i % 2], y - math.cos(i * math.pi / 5) * radius * (1, .5)[i % 2]) for i in range(10)]
    return 'M' + 'L'.join(f'{a:.1f} {b:.1f}' for a, b in points) + 'z'


def inked(path, fill, outline, more=''):
    return (f'<g stroke-linejoin="round" {more}><path d="{path}" fill="{INK}" stroke="{INK}" stroke-width="{outline}"/>'
            f'<path d="{path}" fill="{fill}" stroke="{fill}" stroke-width="1.5"/></g>')


def badge(league, stars):
    light, main, lip = LEAGUES[league]
    body = (f'<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{light}"/><stop offset=".62" stop-color="{main}"/>'
            f'</linearGradient><clipPath id="c"><path d="{SHIELD}"/></clipPath></defs>')
    if league >= FIRST_WITH_WINGS:
        feathers = '#FFE14A' if league == len(LEAGUES) - 1 else '#FFFFFF'
        body += inked(WING, feathers, 11) + inked(WING, feathers, 11, 'transform="matrix(-1 0 0 1 128 0)"')
    if league >= FIRST_WITH_CROWN:
        body += inked(CROWN, '#FFD91A', 11)
    body += inked(SHIELD, lip, 13) + f'<path clip-path="url(#c)" d="{SHIELD}" fill="{lip}"/>'
    body += f'<g clip-path="url(#c)"><path d="{SHIELD}" transform="translate(0 -8)" fill="url(#g)"/></g>'
    body += '<path d="M64 35c8 5 17 8 27 9c0 26 -8 44 -27 56z" fill="#fff" opacity=".25"/>'
    body += '<path d="M36 45c0 9 1 16 4 23" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".85"/>'
    if league >= FIRST_WITH_GEM:
        body += inked(GEM, '#FFFFFF', 6) + f'<path d="M44 56h40l-20 22z" fill="{light}"/><path d="M56 56h16l-8 22z" fill="{main}"/>'
    else:
        body += inked(star(64, 62, 20), '#FFFFFF', 6)
    for i in range(stars):
        x = 64 + (i - (stars - 1) / 2) * 27
        body += inked(star(x, 108 - abs(x - 64) * .3, 13), '#FFE14A', 8)
    return SIZE, SIZE, f'<g transform="scale({SIZE / 128})">{body}</g>'


def prize_disc():
    """What a prize turns in front of, so that it shows on a ring of any colour."""
    rings = ((0, INK), (9, '#FFFFFF'), (22, INK), (28, '#4A3FC4'))
    return 300, 300, ''.join(box(inset, inset, 300 - 2 * inset, 300 - 2 * inset, 150 - inset, fill=fill) for inset, fill in rings)


def surfaces(add):
    add('prize-disc', prize_disc(), 0)
    add('rank-0', badge(0, 0), 0)
    for rank in range(27):
        add(f'rank-{rank + 1}', badge(1 + rank // 3, 1 + rank % 3), 0)
