"""What the shop sells: heaps of the currencies' icons, and the packs in their colours."""
import math

from shapes import HUES, INK

SIDE = 320
# x, y, size and degrees of each piece, from the back to the front.
HEAPS = {
    'few': [(112, 132, 200, -14), (196, 188, 236, 10)],
    'some': [(160, 92, 178, 4), (88, 172, 178, -18), (232, 172, 178, 18), (160, 214, 216, 0)],
    'many': [(114, 76, 146, -12), (208, 78, 146, 12), (72, 156, 148, -22), (248, 156, 148, 22), (160, 146, 164, 0),
             (78, 236, 156, -14), (242, 236, 156, 14), (160, 232, 182, 0)],
}
PACKS = {'plain': 'grape', 'common': 'common', 'rare': 'rare', 'epic': 'epic'}


def picture(body):
    return (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" '
            f'width="{SIDE}" height="{SIDE}">{body}</svg>')


def heap(icon, pieces):
    return picture(f'<defs><g id="piece">{icon.body}</g></defs>' + ''.join(
        f'<use xlink:href="#piece" transform="translate({x} {y}) rotate({turn}) scale({size / icon.width:.3f}) '
        f'translate({-icon.width / 2} {-icon.height / 2})"/>' for x, y, size, turn in pieces))


def pack(hue):
    light, main, dark = HUES[hue]
    teeth = [(62 + 196 * i / 12, 9 * (i % 2)) for i in range(13)]
    seams = [f'M62 {inner}' + ''.join(f'L{x:.1f} {outer + way * depth}' for x, depth in teeth) + f'L258 {inner}z'
             for inner, outer, way in ((62, 22, 1), (258, 298, -1))]
    pouch = 'M70 56H250C272 110 272 210 250 264H70C48 210 48 110 70 56z'
    star = 'M' + 'L'.join(f'{160 + reach * math.sin(i * math.pi / 5):.1f} {162 - reach * math.cos(i * math.pi / 5):.1f}'
                          for i, reach in enumerate((38, 22) * 5)) + 'z'
    quarter = 62 * math.pi / 4
    edge = f'stroke="{INK}" stroke-linejoin="round"'
    return picture(
        f'<defs><linearGradient id="foil" x2="0" y2="1"><stop stop-color="{light}"/><stop offset=".6" stop-color="{main}"/></linearGradient>'
        f'<linearGradient id="gold" x2="0" y2="1"><stop stop-color="#FFF3A0"/><stop offset=".7" stop-color="#FFC81E"/></linearGradient>'
        f'<clipPath id="pouch"><path d="{pouch}"/></clipPath></defs><g transform="rotate(5 160 160)">'
        f'<path d="{"".join(seams)}" {edge} stroke-width="24"/><path d="{pouch}" {edge} stroke-width="24"/>'
        f'<path d="{"".join(seams)}" fill="{dark}"/><path d="{pouch}" {edge} stroke-width="12"/><path d="{pouch}" fill="{dark}"/>'
        f'<g clip-path="url(#pouch)"><path d="{pouch}" transform="translate(0 -16)" fill="url(#foil)"/>'
        f'<path d="M40 204q60 -18 120 0t120 0V280H40z" fill="{dark}"/>'
        f'<path d="M40 204q60 -18 120 0t120 0" fill="none" stroke="#fff" stroke-width="20"/>'
        f'<path d="M40 204q60 -18 120 0t120 0" fill="none" stroke="#FFD02E" stroke-width="10"/></g>'
        f'<circle cx="160" cy="158" r="62" fill="{INK}" stroke="{INK}" stroke-width="46"/>'
        f'<circle cx="160" cy="158" r="62" fill="none" stroke="#fff" stroke-width="32"/>'
        f'<circle cx="160" cy="158" r="62" fill="none" stroke="#FF5147" stroke-width="32" stroke-dasharray="{quarter:.2f}" '
        f'transform="rotate(22.5 160 158)"/>'
        f'<path d="{star}" fill="url(#gold)" stroke="url(#gold)" stroke-width="8" stroke-linejoin="round"/>'
        '<path d="M86 80q-6 20-8 38M77 140v.1" fill="none" stroke="#fff" stroke-width="12" stroke-linecap="round" opacity=".85"/></g>')


def goods(icon_named):
    """The pictures by their addresses."""
    return ({f'ui/goods/{currency}s_{size}': heap(icon_named(currency), coins) for currency in ('coin', 'gem')
             for size, coins in HEAPS.items()} |
            {f'ui/goods/pack_{name}': pack(hue) for name, hue in PACKS.items()})
