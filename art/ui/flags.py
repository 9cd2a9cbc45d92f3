"""The countries' flags, as small rounded tiles."""
from shapes import INK, box

# Columns, rows, a disc or a cross, by the country's code.
R, B, W, G, Y, K, S, O = '#E8324A', '#2346B0', '#FFFFFF', '#1F9B4E', '#FFCB1F', '#2B2740', '#29A3E8', '#FF8A1F'
FLAGS = {
    'fr': ('columns', B, W, R), 'it': ('columns', G, W, R), 'be': ('columns', K, Y, R), 'ie': ('columns', G, W, O), 'ro': ('columns', B, Y, R),
    'pe': ('columns', R, W, R), 'ng': ('columns', G, W, G), 'ci': ('columns', O, W, G), 'ml': ('columns', G, Y, R), 'pt': ('columns', G, G, R, R, R),
    'de': ('rows', K, R, Y), 'nl': ('rows', R, W, B), 'lu': ('rows', R, W, S), 'hu': ('rows', R, W, G), 'bg': ('rows', W, G, R), 'ee': ('rows', S, K, W),
    'lt': ('rows', Y, G, R), 'at': ('rows', R, W, R), 'lv': ('rows', R, R, W, R, R), 'ua': ('rows', S, Y), 'pl': ('rows', W, R), 'id': ('rows', R, W),
    'ar': ('rows', S, W, S), 'co': ('rows', Y, Y, B, R), 'es': ('rows', R, Y, Y, R), 'th': ('rows', R, W, B, B, W, R), 'am': ('rows', R, B, O),
    'jp': ('disc', W, R), 'bd': ('disc', G, R), 'pw': ('disc', S, Y), 'la': ('disc', B, W),
    'se': ('cross', S, Y), 'dk': ('cross', R, W), 'fi': ('cross', W, B), 'no': ('cross', R, W, B), 'is': ('cross', B, W, R), 'ch': ('plus', R, W),
}


def flag(kind, *colors):
    width, height, inner = 68, 46, (5, 5, 58, 36)
    x, y, w, h = inner
    if kind in ('columns', 'rows'):
        n = len(colors)
        picture = ''.join(box(x + w * i / n, y, w / n + .5, h, 0, fill=c) if kind == 'columns' else box(x, y + h * i / n, w, h / n + .5, 0, fill=c) for i, c in enumerate(colors))
    elif kind == 'disc':
        picture = box(x, y, w, h, 0, fill=colors[0]) + f'<circle cx="{x + w / 2}" cy="{y + h / 2}" r="{h * .3}" fill="{colors[1]}"/>'
    elif kind == 'cross':
        picture = box(x, y, w, h, 0, fill=colors[0]) + ''.join(
            box(x + w * .36 - t / 2, y, t, h, 0, fill=c) + box(x, y + h / 2 - t / 2, w, t, 0, fill=c) for c, t in zip(colors[1:], (10, 5)))
    else:
        picture = box(x, y, w, h, 0, fill=colors[0]) + box(x + w / 2 - 4, y + 7, 8, h - 14, 0, fill=colors[1]) + box(x + w / 2 - 11, y + h / 2 - 4, 22, 8, 0, fill=colors[1])
    return width, height, f'<defs><clipPath id="c">{box(*inner, 7)}</clipPath></defs>{box(0, 0, width, height, 12, fill=INK)}<g clip-path="url(#c)">{picture}</g>'
