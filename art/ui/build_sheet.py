#!/usr/bin/env python3
"""Draws everything of the interface into one picture, content/ui/sheet.png, and writes a sprite file for each
part: icons/*.svg and the surfaces that are described below. Run it after changing any of them.
It needs Python and rsvg-convert; the game needs neither, since what it makes is committed.

Sizes are units of the 1080 x 1920 canvas, drawn at SCALE pixels for each.
"""
import json
import os
import re
import shutil
import subprocess

HERE = os.path.dirname(os.path.abspath(__file__))
CONTENT = os.path.join(HERE, '..', '..', 'content', 'ui')
SCALE = 1.25
WIDTH = 2048       # of the sheet, pixels; its height follows
GAP = 8            # between parts, so that smaller versions of the sheet keep them apart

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


def parts():
    """name: (width, height, svg, border left, bottom, right, top)"""
    made = {}

    def add(name, drawn, left, bottom=0, right=None, top=None):
        made['surfaces/' + name] = (*drawn, (left, bottom, left if right is None else right, bottom if top is None else top))

    for hue in ('sun', 'lime', 'grape', 'aqua', 'coral', 'off', 'indigo'):
        # Wide buttons: the gloss belongs to the left end.
        add(f'button-large-{hue}', surface(hue, 204, 172, 66, 16, gloss=(30, 11, 64, 12, 14, 10)), 132, 86, 66, 74)
        add(f'button-medium-{hue}', surface(hue, 188, 128, 50, 16, gloss=(30, 11, 64, 12, 14, 10)), 132, 70, 50, 58)
        add(f'button-small-{hue}', surface(hue, 138, 96, 38, 12, shadow=8, gloss=(22, 8, 40, 9, 10, 8)), 94, 50, 38, 46)
        add(f'button-round-{hue}', surface(hue, 112, 112, 40, 16, gloss=(20, 9, 30, 10, 10, 6)), 0)
    add('add', surface('lime', 78, 78, 30, 10, shadow=0, outline=7), 0)
    add('plate', surface('foam', 112, 112, 48, 14, shadow=14), 52, 66, 52, 50)
    for hue in ('plate-sun', 'plate-lime', 'plate-off'):
        add(hue, surface(hue, 112, 112, 48, 14, shadow=14), 52, 66, 52, 50)
    add('row', surface('foam', 96, 118, 40, 10, shadow=0), 46, 54, 46, 46)
    width, height, body = surface('sun', 116, 156, 50, 14, shadow=0)  # the player's own, with a white ring round it
    add('row-own', (width + 18, height + 18, box(0, 0, width + 18, height + 18, 59, fill='#fff') + f'<g transform="translate(9 9)">{body}</g>'), 65, 77, 65, 65)
    add('place-chip', (68, 68, box(0, 0, 68, 68, 30, fill='#D4E6F8')), 33, 33)
    add('place-chip-own', (68, 68, box(0, 0, 68, 68, 30, fill='#EE860A')), 33, 33)
    add('plate-indigo', surface('tab', 112, 150, 48, 12, shadow=10, reach=1), 52, 66, 52, 50)
    add('well', well(76, 76, 32, '#DCEFFD', '#BBD9F2', 6), 36, 36)
    add('well-dark', well(104, 104, 44, DARK, DARKER, 10, outline=8), 50, 50)
    add('pill', well(90, 78, 39, DARK, DARKER, 8, outline=7, shadow=8), 43, 47, 43, 39)
    add('toast', well(96, 84, 42, DARK, DARKER, 8, outline=7), 46, 42)
    for name, height in (('small', 40), ('medium', 52), ('large', 66)):
        add(f'bar-{name}', well(height + 8, height, height / 2, '#544AD1', '#3B3299', 8, outline=7), height / 2 + 2, height / 2 - 1)
    for name, (light, main, lip) in {'sun': ('#FFF08A', '#FFD91A', '#F5A300'), 'lime': ('#C2F780', '#6CDD3C', '#2EA33B')}.items():
        # The fill of a bar, with the ink edge that ends it.
        clip = f'<defs><clipPath id="c">{box(0, 0, 50, 38, 19)}</clipPath></defs>'
        body = clip + box(0, 0, 55, 38, 19, fill=INK) + f'<g clip-path="url(#c)">{box(0, 0, 50, 38, 0, fill=lip)}{box(0, -9, 50, 38, 19, fill=light)}{box(0, 7, 50, 22, 11, fill=main)}</g>'
        add(f'fill-{name}', (55, 38, body), 20, 18, 25, 18)
    add('badge', surface('coral', 66, 58, 29, 7, shadow=0, outline=6), 30, 28)
    add('tab-on', surface('sun', 84, 96, 34, 10, shadow=0, outline=7), 38, 46, 38, 46)
    add('tab-off', surface('tab', 84, 96, 34, 10, shadow=0, outline=7, reach=1), 38, 46, 38, 46)
    add('tab-raised', surface('aqua', 128, 160, 56, 14, shadow=0), 60, 72, 60, 60)
    for hue in ('common', 'rare', 'epic', 'legend', 'off'):
        add(f'card-{hue}', surface(hue, 96, 120, 40, 14, shadow=10, reach=.55), 44, 64, 44, 44)
    add('card-window', (64, 64, '<rect x="2.5" y="2.5" width="59" height="59" rx="23.5" fill="none" stroke="#241C5E" stroke-width="5"/>'), 30, 30)
    glow = '<defs><radialGradient id="w" gradientUnits="userSpaceOnUse" cx="125" cy="113" r="170"><stop offset="0" stop-color="#fff"/><stop offset=".26" stop-color="#fff" stop-opacity=".75"/><stop offset=".7" stop-color="#fff" stop-opacity=".12"/></radialGradient></defs>'
    add('card-glow', (250, 270, glow + box(0, 0, 250, 270, 21, fill='url(#w)')), 0)
    for name, hue in (('on', '#5FD233'), ('off', '#B5C2DF')):
        add(f'switch-{name}', well(190, 92, 46, hue, {'on': '#269B37', 'off': '#8191BC'}[name], 10, outline=8), 0)
    add('knob', surface('foam', 98, 98, 49, 12, shadow=0), 0)
    for name, hue in (('empty', None), ('won', 'mint'), ('lost', 'coral')):
        drawn = well(64, 48, 24, '#3B3299', '#2A2176', 6, outline=6) if not hue else surface(hue, 64, 48, 24, 7, shadow=0, outline=6)
        add(f'step-{name}', drawn, 28, 23)
    add('side', surface('tab', 112, 150, 48, 12, shadow=10, reach=1), 52, 66, 52, 50)
    add('white', (16, 16, box(-8, -8, 32, 32, 0, fill='#fff')), 0)
    add('round', (80, 80, box(0, 0, 80, 80, 40, fill='#fff')), 39, 39)
    add('select', (120, 120, f'<rect x="6" y="6" width="108" height="108" rx="46" fill="none" stroke="#FFD91A" stroke-width="12"/>'), 56, 56)
    add('bubble', (196, 196, '<defs><radialGradient id="b" cx=".5" cy=".6" r=".5"><stop offset=".55" stop-color="#fff" stop-opacity=".15"/><stop offset="1" stop-color="#BEF5FF" stop-opacity=".85"/></radialGradient></defs>'
                    '<circle cx="98" cy="98" r="94.5" fill="url(#b)" stroke="#fff" stroke-width="7"/><rect x="26" y="36" width="34" height="16" rx="8" fill="#fff" transform="rotate(-45 43 44)"/>'), 0)
    add('frame-face', (110, 110, f'<defs><linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#BDF3FF"/><stop offset="1" stop-color="#4CC9F8"/></linearGradient></defs>'
                       + box(0, 0, 110, 110, 55, fill=INK) + box(7, 7, 96, 96, 48, fill='url(#g)')), 0)

    for name, dark in (('aqua', '#0A6FC4'), ('coral', '#B01E4E'), ('sun', '#E07000')):
        add(f'frame-{name}', frame(HUES[name][1], dark), 120, 120)
    for name, deep in (('coral', '#C32552'), ('lime', '#1F8A35'), ('sun', '#E07808'), ('grape', '#5927B4'), ('indigo', '#332988')):
        add(f'ribbon-{name}', ribbon(*HUES[name], deep), 130)

    for country, look in FLAGS.items():
        made['flags/' + country] = (*flag(*look), (0, 0, 0, 0))
    for file in sorted(os.listdir(os.path.join(HERE, 'icons'))):
        text = open(os.path.join(HERE, 'icons', file)).read()
        width, height = map(float, re.search(r'viewBox="0 0 ([\d.]+) ([\d.]+)"', text).groups())
        made['icons/' + file[:-4]] = (width, height, re.sub(r'^.*?<svg[^>]*>|</svg>\s*$', '', text, flags=re.S), (0, 0, 0, 0))
    return made


def place(made):
    """Shelves, the tallest parts first."""
    x = y = GAP
    shelf = 0
    places = {}
    for name, (width, height, _, _) in sorted(made.items(), key=lambda item: (-item[1][1], item[0])):
        w, h = round(width * SCALE), round(height * SCALE)
        if x + w + GAP > WIDTH:
            x, y, shelf = GAP, y + shelf + GAP, 0
        shelf = max(shelf, h)
        places[name] = (x, y, w, h)
        x += w + GAP
    height = -(-(y + shelf + GAP) // 64) * 64
    print(f'{len(places)} parts, {WIDTH} x {height}')
    return places, height


def main():
    made = parts()
    places, side = place(made)
    sheet = [f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{WIDTH}" height="{side}" viewBox="0 0 {WIDTH} {side}">']
    for number, (name, (x, y, w, h)) in enumerate(places.items()):
        width, height, body, _ = made[name]
        body = re.sub(r'\bid="', f'id="p{number}-', body)
        body = re.sub(r'url\(#', f'url(#p{number}-', body)
        body = re.sub(r'href="#', f'href="#p{number}-', body)
        sheet.append(f'<svg x="{x}" y="{y}" width="{w}" height="{h}" viewBox="0 0 {width:g} {height:g}" preserveAspectRatio="none">{body}</svg>')
    sheet.append('</svg>')
    subprocess.run(['rsvg-convert', '-o', os.path.join(CONTENT, 'sheet.png')], input='\n'.join(sheet).encode(), check=True)
    for name in ('pattern', 'rays', 'glow', 'logo', 'crack'):
        subprocess.run(['rsvg-convert', os.path.join(HERE, 'pictures', name + '.svg'), '-o', os.path.join(CONTENT, '..', 'textures' if name == 'pattern' else 'ui', name + '.png')], check=True)
    # On the loading cover, which must not wait for the sheet.
    subprocess.run(['rsvg-convert', '-w', '240', os.path.join(HERE, 'icons', 'ring.svg'), '-o', os.path.join(CONTENT, 'ring.png')], check=True)

    for folder in ('icons', 'surfaces', 'flags'):
        shutil.rmtree(os.path.join(CONTENT, folder), ignore_errors=True)
        os.makedirs(os.path.join(CONTENT, folder))
    for name, (x, y, w, h) in places.items():
        sprite = {'type': 'Sprite', 'texture': 'ui/sheet', 'rect': [x, side - y - h, w, h], 'pixelsPerUnit': 100 * SCALE}
        border = [round(b * SCALE) for b in made[name][3]]
        if any(border):
            sprite['border'] = border
        with open(os.path.join(CONTENT, name + '.json'), 'w') as file:
            file.write(json.dumps(sprite) + '\n')


os.makedirs(CONTENT, exist_ok=True)
main()
