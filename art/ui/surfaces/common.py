"""The surfaces that all screens share: buttons, plates, wells, bars, cards, frames and ribbons."""
from shapes import DARK, DARKER, HUES, INK, box, frame, ribbon, surface, well


def surfaces(add):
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
    width, height, body = surface('sun', 116, 126, 50, 14, shadow=0)  # the player's own, with a white ring round it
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
