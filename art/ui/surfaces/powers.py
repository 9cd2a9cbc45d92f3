"""The powers' cards, discs and bar. What is white here gets its colour from the game."""
from shapes import INK, box


def toy(width, height, radius, lip, shadow=0, outline=8):
    """White with a grey lip, in an ink outline."""
    inner = (outline, outline, width - 2 * outline)
    body = box(0, shadow, width, height, radius, fill=INK, opacity=.28) if shadow else ''
    body += box(0, 0, width, height, radius, fill=INK) + box(*inner, height - 2 * outline, radius - outline, fill='#ADADC4')
    return width, height + shadow, body + box(*inner, height - 2 * outline - lip, radius - outline, fill='#fff')


def surfaces(add):
    add('power-card', toy(112, 124, 48, 16, shadow=14), 52, 80, 52, 50)
    add('power-tag', toy(80, 70, 35, 7, outline=7), 38, 34)
    add('power-disc', toy(280, 280, 140, 18, outline=14), 0)
    add('power-band', (72, 72, box(0, 0, 72, 72, 30, fill='#fff')), 34, 34)
    add('power-window', (84, 84, box(0, 0, 84, 84, 34, fill=INK) + box(6, 6, 72, 72, 28, fill='#F1F9FF')), 38, 38)
    add('power-halo', (200, 200, box(0, 0, 200, 200, 100, fill='#DCEFFD')), 0)
    add('power-shade', (112, 112, box(8, 8, 96, 96, 40, fill='#5B50DA', opacity=.72)), 52, 52)
    add('power-track', (80, 72, box(0, 0, 80, 72, 36, fill=INK) + box(8, 8, 64, 56, 28, fill='#544AD1')), 38, 35)
    add('power-gloss', (24, 8, box(0, 0, 24, 8, 4, fill='#fff', opacity=.45)), 8, 3)
    add('power-sparkle', (96, 96, '<path d="M48 2Q54 42 94 48Q54 54 48 94Q42 54 2 48Q42 42 48 2z" fill="#fff"/>'), 0)
