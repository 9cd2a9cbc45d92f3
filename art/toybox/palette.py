"""The game's colours by role. Values are sRGB; builders mix them in linear light."""

PALETTE = dict(
    # slides and toys
    coral='#FF5147', mango='#FF9A1F', sun='#FFC91F', lime='#86D62B', mint='#25D3A2',
    sky='#2FA8FF', grape='#7A55F2', berry='#F0459A', cream='#FFF3DC', white='#FFFFFF',
    # water
    flow='#12B4EE', flow_light='#5FE3FF', flow_deep='#0787D8',
    # land
    sand='#FFE1A1', sand_wet='#F2C27B', grass='#7FD83B', grass_deep='#35B257',
    leaf='#3CC24E', leaf_deep='#159A5B', trunk='#C48449', rock='#B7A6D3', rock_deep='#8C7CB8',
    wood='#D9954F', wood_deep='#A8632F',
    snow='#F4F9FF', snow_edge='#A9C4EA',
    # pickups
    gold='#FFC51C', gold_deep='#F38A05', gold_pale='#FFE77A', gem='#27E0A0', ruby='#FF3E6C',
    key='#FFB21C', turbo='#FF5A1F', volt='#B44CFF',
    # figures
    ink='#2B1B45', blush='#FF7F7B', mouth='#8C1F44', tongue='#FF6F84',
    skin1='#FFD3AE', skin2='#F5B183', skin3='#D08A55', skin4='#A3623B', skin5='#7C4A30',
    hair_black='#33233F', hair_brown='#7A3F1E', hair_ginger='#F2701D', hair_blond='#FFC64A',
    hair_grey='#EEF0F8', hair_pink='#FF72B4',
)


def rgb(colour):
    """Palette name, hex text or linear triple -> linear triple."""
    if not isinstance(colour, str):
        return tuple(colour)[:3]
    digits = PALETTE.get(colour, colour).lstrip('#')
    values = [int(digits[i:i + 2], 16) / 255 for i in (0, 2, 4)]
    return tuple(v / 12.92 if v <= 0.04045 else ((v + 0.055) / 1.055) ** 2.4 for v in values)


def blend(a, b, t):
    return tuple(x + (y - x) * t for x, y in zip(rgb(a), rgb(b)))


def encode(colour):
    """Linear triple -> three sRGB bytes."""
    values = [min(1.0, max(0.0, v)) for v in colour]
    return tuple(round(255 * (v * 12.92 if v <= 0.0031308 else 1.055 * v ** (1 / 2.4) - 0.055)) for v in values)
