"""The colours and the shapes that surfaces are made of. A drawing is (width, height, SVG) in units of the canvas."""

INK, DARK, DARKER = '#241C5E', '#342A7E', '#251C63'
HUES = {           # light, main, lip
    'sun': ('#FFE866', '#FFC21E', '#EE860A'), 'lime': ('#B6F263', '#5FD233', '#269B37'),
    'grape': ('#CBA3FF', '#9A5BF5', '#6431C2'), 'aqua': ('#8BF1FF', '#29C3F5', '#0B84D2'),
    'coral': ('#FF9A92', '#FF5562', '#CC2A55'), 'off': ('#DDE5F6', '#B5C2DF', '#8191BC'),
    'indigo': ('#8E88FA', '#5B50DA', '#382F97'), 'foam': ('#FFFFFF', '#F1F9FF', '#B7D6F4'),
    'common': ('#A9F07E', '#3CC93A', '#1C8A34'), 'rare': ('#8FD0FF', '#2E86F5', '#1553C4'),
    'epic': ('#FFD36B', '#FF8A1F', '#D9500C'), 'legend': ('#FFF3A0', '#F2C71A', '#C98500'),
    'plate-sun': ('#FFF4D0', '#FFF4D0', '#FFD36B'), 'plate-lime': ('#DFFFD0', '#DFFFD0', '#9BE27A'), 'plate-off': ('#C9DDF5', '#C9DDF5', '#9DB6DA'),
    'tab': ('#7A70EC', '#5449CE', '#382F97'), 'mint': ('#C2F780', '#6CDD3C', '#2EA33B'),
}


def box(x, y, w, h, r, **look):
    r = max(0, min(r, w / 2, h / 2))
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" ' + ' '.join(f'{k.replace("_", "-")}="{v}"' for k, v in look.items()) + '/>'


def surface(hue, width, height, radius, lip, shadow=12, outline=8, gloss=None, reach=.62):
    """Ink, lip, gradient, gloss and shadow, as every inflated thing has them. The shadow hangs out below."""
    light, main, dark = HUES[hue]
    o = outline
    inner = radius - o
    body = f'<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{light}"/><stop offset="{reach}" stop-color="{main}"/></linearGradient>' \
           f'<clipPath id="c">{box(o, o, width - 2 * o, height - 2 * o, inner)}</clipPath></defs>'
    if shadow:
        body += box(0, shadow, width, height, radius, fill=INK, opacity=.28 if shadow < 14 else .22)
    body += box(0, 0, width, height, radius, fill=INK) + box(o, o, width - 2 * o, height - 2 * o, inner, fill=dark)
    body += f'<g clip-path="url(#c)">{box(o, o - lip, width - 2 * o, height - 2 * o, inner, fill="url(#g)")}</g>'
    if gloss:
        x, y, w, h, dot, gap = gloss
        body += box(o + x, o + y, w, h, h / 2, fill='#fff', opacity=.85) + box(o + x + w + gap, o + y, dot, h, h / 2, fill='#fff', opacity=.85)
    return width, height + shadow, body


def well(width, height, radius, fill, shade, depth, outline=0, shadow=0):
    """Something sunk: darker along its upper edge."""
    o = outline
    body = f'<defs><clipPath id="c">{box(o, o, width - 2 * o, height - 2 * o, radius - o)}</clipPath></defs>'
    if shadow:
        body += box(0, shadow, width, height, radius, fill=INK, opacity=.22)
    if o:
        body += box(0, 0, width, height, radius, fill=INK)
    body += box(o, o, width - 2 * o, height - 2 * o, radius - o, fill=shade)
    body += f'<g clip-path="url(#c)">{box(o, o + depth, width - 2 * o, height - 2 * o, radius - o, fill=fill)}</g>'
    return width, height + shadow, body


def rounded(x, y, w, h, r):
    return (f'M{x + r} {y}h{w - 2 * r}a{r} {r} 0 0 1 {r} {r}v{h - 2 * r}a{r} {r} 0 0 1 {-r} {r}'
            f'h{-(w - 2 * r)}a{r} {r} 0 0 1 {-r} {-r}v{-(h - 2 * r)}a{r} {r} 0 0 1 {r} {-r}z')


def frame(main, dark):
    """An inflated tube with white bands at its corners, round a plate."""
    side, tube = 248, 44
    outer, inner = rounded(5, 5, side - 10, side - 10, 88), rounded(5 + tube, 5 + tube, side - 10 - 2 * tube, side - 10 - 2 * tube, 50)
    bands = ''.join(f'<rect x="{x - 10}" y="{y - 17}" width="130" height="34" fill="#fff" transform="rotate({angle} {x} {y})"/>'
                    for x, y, angle in ((0, 0, 45), (side, 0, 135), (side, side, 225), (0, side, 315)))
    shade, light = (rounded(5 + tube * k, 5 + tube * k, side - 10 - 2 * tube * k, side - 10 - 2 * tube * k, r) for k, r in ((.62, 62), (.3, 76)))
    return side, side, (
        f'<defs><clipPath id="t"><path clip-rule="evenodd" d="{outer}{inner}"/></clipPath></defs><path d="{outer}" fill="#F4FBFF"/>'
        f'<g clip-path="url(#t)"><rect width="{side}" height="{side}" fill="{main}"/>{bands}'
        f'<path d="{shade}" fill="none" stroke="{dark}" stroke-width="{tube * .76}" opacity=".3"/><path d="{light}" fill="none" stroke="#fff" stroke-width="7" opacity=".55"/></g>'
        f'<path d="{outer}" fill="none" stroke="{INK}" stroke-width="9"/><path d="{inner}" fill="none" stroke="{INK}" stroke-width="7"/>')


def ribbon(light, main, dark, deep):
    width, height, tail = 272, 150, 'M14 52H110V140H14L44 96z'
    ends = f'fill="{deep}" stroke="{INK}" stroke-width="9" stroke-linejoin="round"'
    return width, height, (
        f'<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{light}"/><stop offset=".7" stop-color="{main}"/></linearGradient></defs>'
        f'<path d="{tail}" {ends}/><path d="{tail}" transform="translate({width} 0) scale(-1 1)" {ends}/>'
        f'<path d="M66 118L110 118L110 140z" fill="{INK}"/><path d="M{width - 66} 118L{width - 110} 118L{width - 110} 140z" fill="{INK}"/>'
        f'<path d="{rounded(62, 10, width - 124, 108, 26)}" fill="{dark}"/><path d="{rounded(62, 10, width - 124, 96, 26)}" fill="url(#g)"/>'
        f'<path d="M84 27H{width - 84}" stroke="#fff" stroke-width="7" stroke-linecap="round" opacity=".55"/>'
        f'<path d="{rounded(62, 10, width - 124, 108, 26)}" fill="none" stroke="{INK}" stroke-width="9"/>')
