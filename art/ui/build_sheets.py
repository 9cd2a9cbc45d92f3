#!/usr/bin/env python3
"""Draws the interface's pictures into a content folder: build_sheets.py build/content. The build runs it each time;
only files whose sources changed are drawn again. art/README.md says where new ones go.

Sizes are units of the 1080 x 1920 canvas. Sheets have SCALE pixels for each.
"""
import concurrent.futures
import dataclasses
import hashlib
import json
import pathlib
import re
import runpy
import subprocess
import sys

sys.dont_write_bytecode = True
from flags import FLAGS, flag
from goods import goods

HERE = pathlib.Path(__file__).resolve().parent
SCALE = 1.25
SIDE = 2048  # of a page, pixels: what every device can hold
GAP = 8      # between pieces, so that smaller versions of a page keep them apart
# A label draws from one page only, so the icons that stand inside texts (<sprite=coin>) stay on the first.
IN_TEXTS = {'icons/' + name for name in ('coin', 'gem', 'ticket', 'slingcoin', 'xp', 'key', 'star', 'medal', 'trophy',
                                         'pack', 'video', 'clock', 'lock', 'check')}


@dataclasses.dataclass
class Piece:
    name: str  # its address below ui/
    width: float
    height: float
    body: str
    border: tuple = (0, 0, 0, 0)  # of a nine-slice: left, bottom, right, top

    @property
    def pixels(self):
        return round(self.width * SCALE), round(self.height * SCALE)


def read_piece(path):
    text = path.read_text()
    size = re.search(r'viewBox="0 0 ([\d.]+) ([\d.]+)"', text)
    if not size:
        sys.exit(f'{path}: it needs a viewBox="0 0 WIDTH HEIGHT"')
    border = re.search(r'data-border="([\d. ]+)"', text)
    return Piece(path.relative_to(HERE).with_suffix('').as_posix(), *map(float, size.groups()),
                 re.sub(r'^.*?<svg[^>]*>|</svg>\s*$', '', text, flags=re.S),
                 tuple(map(float, border[1].split())) if border else (0, 0, 0, 0))


def icons():
    return [read_piece(path) for path in sorted(HERE.glob('icons/**/*.svg'))]


def surfaces():
    pieces = [read_piece(path) for path in sorted(HERE.glob('surfaces/**/*.svg'))]
    pieces += [Piece('flags/' + country, *flag(*look)) for country, look in FLAGS.items()]

    def add(name, drawing, left=0, bottom=0, right=None, top=None):
        if any(piece.name == 'surfaces/' + name for piece in pieces):
            sys.exit(f'{path}: there is a surface {name} already')
        border = (left, bottom, left if right is None else right, bottom if top is None else top)
        pieces.append(Piece('surfaces/' + name, *drawing, border))

    for path in sorted(HERE.glob('surfaces/*.py')):
        runpy.run_path(str(path))['surfaces'](add)
    return pieces


def paginate(pieces):
    """Shelves, the tallest pieces first. A page is a list of (piece, x, y), from its upper left corner."""
    pages = [[]]
    x, y, shelf = GAP, GAP, 0
    for piece in sorted(pieces, key=lambda piece: (piece.name not in IN_TEXTS, -piece.height, piece.name)):
        width, height = piece.pixels
        if max(width, height) + 2 * GAP > SIDE:
            sys.exit(f'{piece.name} is too large for a sheet: it belongs in {HERE / "pictures"}')
        if x + width + GAP > SIDE:
            x, y, shelf = GAP, y + shelf + GAP, 0
        if y + height + GAP > SIDE:
            x, y, shelf = GAP, GAP, 0
            pages.append([])
        pages[-1].append((piece, x, y))
        x, shelf = x + width + GAP, max(shelf, height)
    return pages


def sheet(address, page):
    """The page's picture and the table of its sprites."""
    bottom = max(y + piece.pixels[1] for piece, _, y in page) + GAP
    side = -(-bottom // 64) * 64
    svg = ['<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" '
           f'width="{SIDE}" height="{side}">']
    rows = {}
    for number, (piece, x, y) in enumerate(page):
        width, height = piece.pixels
        body = re.sub(r'\bid="|url\(#|href="#', rf'\g<0>p{number}-', piece.body)
        svg.append(f'<svg x="{x}" y="{y}" width="{width}" height="{height}" preserveAspectRatio="none" '
                   f'viewBox="0 0 {piece.width:g} {piece.height:g}">{body}</svg>')
        rows[piece.name] = {'rect': [x, side - y - height, width, height],
                            'border': [round(edge * SCALE) for edge in piece.border]}
    sprite = {'type': 'Sprite', 'texture': address, 'pixelsPerUnit': 100 * SCALE}
    return {address + '.png': '\n'.join(svg) + '</svg>',
            address + '.table': json.dumps([{'address': 'ui/*', 'asset': sprite, 'rows': rows}])}


def sources():
    """What each file is made from, by its path in the content folder."""
    made = {}
    for kind, pieces in (('icons', icons()), ('surfaces', surfaces())):
        for number, page in enumerate(paginate(pieces), 1):
            made |= sheet(f'ui/sheets/{kind}-{number}', page)
    for folder, into in (('pictures', 'ui'), ('textures', 'textures')):
        for path in sorted((HERE / folder).rglob('*.svg')):
            made[f'{into}/{path.relative_to(HERE / folder).with_suffix(".png")}'] = path.read_text()
    for address, drawing in goods(lambda name: read_piece(HERE / f'icons/{name}.svg')).items():
        made[address + '.png'] = drawing
    # On the loading cover, which must not wait for a sheet.
    ring = read_piece(HERE / 'icons/ring.svg')
    made['ui/ring.png'] = ('<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" '
                           f'width="240" height="240" viewBox="0 0 {ring.width:g} {ring.height:g}">{ring.body}</svg>')
    return made


def write(path, source):
    path.parent.mkdir(parents=True, exist_ok=True)
    if path.suffix != '.png':
        path.write_text(source)
    elif subprocess.run(['rsvg-convert', '-o', path], input=source.encode()).returncode != 0:
        path.unlink(missing_ok=True)
        sys.exit(f'{path} cannot be drawn; `rsvg-convert FILE > /dev/null` tells which of its sources is broken')


def main(out):
    record = out / '.sheets.json'
    before = json.loads(record.read_text()) if record.exists() else {}
    made = sources()
    sums = {name: hashlib.sha1(source.encode()).hexdigest() for name, source in made.items()}
    for name in before.keys() - made.keys():
        (out / name).unlink(missing_ok=True)
    old = [name for name in made if before.get(name) != sums[name] or not (out / name).exists()]
    with concurrent.futures.ThreadPoolExecutor(4) as workers:
        list(workers.map(lambda name: write(out / name, made[name]), old))
    record.write_text(json.dumps(sums))


if __name__ == '__main__':
    main(pathlib.Path(sys.argv[1]))
