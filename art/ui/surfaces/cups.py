"""The frame round a world's picture, which covers the picture's square corners 16 inside it; a row's soft halo."""
from shapes import INK, box


def surfaces(add):
    def ring(inset, width, colour, down=0, opacity=1):
        middle = inset + width / 2
        return (f'<rect x="{middle}" y="{middle + down}" width="{140 - 2 * middle}" height="{140 - 2 * middle}" rx="{50 - middle}" '
                f'fill="none" stroke="{colour}" stroke-width="{width}" stroke-opacity="{opacity}"/>')

    add('world-frame', (140, 150, ring(0, 12, INK, down=10, opacity=.28) + ring(0, 22, INK) + ring(7, 10, '#fff')), 56, 66, 56, 56)
    add('halo', (150, 110, ''.join(box(i, i, 150 - 2 * i, 110 - 2 * i, 55 - i, fill='#fff', opacity=.02 + i / 200)
                                   for i in range(0, 44, 2))), 54, 54, 54, 54)
