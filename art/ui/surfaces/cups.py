"""The frame round a world's picture: it covers the picture's square corners, 16 inside it."""
from shapes import INK


def surfaces(add):
    def ring(inset, width, colour, down=0, opacity=1):
        middle = inset + width / 2
        return (f'<rect x="{middle}" y="{middle + down}" width="{140 - 2 * middle}" height="{140 - 2 * middle}" rx="{50 - middle}" '
                f'fill="none" stroke="{colour}" stroke-width="{width}" stroke-opacity="{opacity}"/>')

    add('world-frame', (140, 150, ring(0, 12, INK, down=10, opacity=.28) + ring(0, 22, INK) + ring(7, 10, '#fff')), 56, 66, 56, 56)
