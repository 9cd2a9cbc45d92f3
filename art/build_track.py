#!/usr/bin/env python3
"""Makes the tubes of the slide: content/track/tube.json, LevelElements.json, patterns/, tubes/ and mechanics/. To change the family's shape, change it here and run this again.

Every tube enters and leaves level across, straight on, and sinking by 5 %: the track joins them by place and by turn about
the vertical alone, so any two fit without a seam. In between each goes its own way: TUBES says how far it turns and sinks,
and the bank follows from the bend. Lengths are metres along the slide, angles degrees, right turns are positive.

Whatever a level mechanic may replace is LENGTH long, as its replacements are. So the large figures that invite flight are
chains of tubes (content/track/track.json): one "360" between straights is a switchback whose corner can be cut, three in a
row are a spiral that can be flown over.
"""
import json
import math
import pathlib
import sys
import textwrap

OUT = pathlib.Path(__file__).parent.parent / "content/track"

LENGTH = 64
END_SLOPE = math.atan(0.05)
STRETCHES = 6       # between control points, for each LENGTH
EASE = 0.32         # the share of a turn or a drop in which it sets in
BANK = 9            # radians for each unit of curvature
MOST_BANK = 0.2     # steering does not lean with the slide: more would move the rims far from where a thumb expects them

# The cross-section in play: half an ellipse with its floor so far below the spline. Riders roll about the spline, so the
# deeper it lies, the wider is the strip that a rival's steering reaches, and the further a thumb moves the player.
FLOOR_IN_PLAY, DEPTH_IN_PLAY = 2.0, 3.4
WIDTH_IN_PLAY, HEIGHT_IN_PLAY = 1.5, 1.3  # the race's own multipliers, as a rule: templates are made for 1
WIDTH, FLOOR, DEPTH, SLICES = 6.32, FLOOR_IN_PLAY / HEIGHT_IN_PLAY, DEPTH_IN_PLAY / HEIGHT_IN_PLAY, 16
RINGS, COLLARS = 0.6, 21  # metres between the rings that are drawn, where it bends, and between the bands round the outside
ROOF_RINGS = 1.9          # of the clear roof, whose rings nobody sees

# Rows of coins: a place across the slide for each coin, from -2.5 at the left rim to 2.5.
COIN_SPACING = 3
MIDDLE, LEFT, RIGHT = [0] * 8, [-1.8] * 7, [1.8] * 7
CROSS_TO_RIGHT = [-2.1, -2, -1.6, -.9, 0, .9, 1.6, 2, 2.1]
BOW_RIGHT = [0, .9, 1.6, 2, 2.2, 2, 1.6, .9, 0]
CROSS_TO_LEFT, BOW_LEFT = ([-x for x in row] for row in (CROSS_TO_RIGHT, BOW_RIGHT))


class Tube:
    """turns: [(degrees, from, to)], drops: [(steepest degrees, from, to)]; places are shares of the length.
    ease: the share of a turn in which it sets in, and fades.
    mouth: how many times as wide it begins; it narrows over its second half.
    props: [(template, metres from the start, metres above the floor)] on the middle of the slide. They stand below
    "Props", which is hidden while a level mechanic gives the tube another course.
    coins: a row round the tube's middle. It stands below "Props" too."""

    def __init__(self, name, turns=(), drops=(), length=LENGTH, props=(), children=(), mouth=1, ease=EASE, coins=(),
                 **flags):
        self.name, self.turns, self.drops, self.length = name, turns, drops, length
        self.props, self.children, self.mouth, self.ease, self.flags = props, children, mouth, ease, flags
        self.coins = coins


RAMP = {"isDownwardTubeType": True, "downwardTubeMeshRenderer": "#Slide"}
TUBES = [
    Tube("Tube straight", drops=[(15, 0, 1)], coins=MIDDLE),
    Tube("Tube smooth l", turns=[(-52, 0, 1)], drops=[(14, 0, 1)], coins=LEFT),
    Tube("Tube smooth r", turns=[(52, 0, 1)], drops=[(14, 0, 1)], coins=RIGHT),
    Tube("Tube smooth forward l", turns=[(-42, 0, .5), (42, .5, 1)], drops=[(15, 0, 1)], coins=CROSS_TO_RIGHT),
    Tube("Tube smooth forward r", turns=[(42, 0, .5), (-42, .5, 1)], drops=[(15, 0, 1)], coins=CROSS_TO_LEFT),
    Tube("Tube wave", drops=[(22, 0, .5), (22, .5, 1)], coins=BOW_RIGHT),
    Tube("Tube down", drops=[(30, 0, 1)], coins=BOW_LEFT),
    Tube("Tube 90 l", turns=[(-90, 0, 1)], drops=[(14, 0, 1)], coins=BOW_LEFT),
    Tube("Tube 90 r", turns=[(90, 0, 1)], drops=[(14, 0, 1)], coins=BOW_RIGHT),
    Tube("Tube 360 l", turns=[(-120, 0, 1)], drops=[(13, 0, 1)], ease=.2),
    Tube("Tube 360 r", turns=[(120, 0, 1)], drops=[(13, 0, 1)], ease=.2),
    Tube("Tube booster", drops=[(18, 0, 1)], isBooster=True, props=[("models/booster", at, .12) for at in (14, 24, 34, 44)]),
    # Ramps bring a slide of single tubes down, so that flatter ones may follow.
    Tube("DownwardTubeStart", drops=[(60, .1, 1)], **RAMP),
    Tube("DownwardTubeMiddle", drops=[(66, 0, 1)], coins=CROSS_TO_LEFT, **RAMP),
    Tube("DownwardTubeEnd", drops=[(60, 0, .9)], **RAMP),
    Tube("Tube brake", drops=[(12, 0, 1)], isBrake=True, ObstaclesAvailable=False,
         props=[("models/foam", at, .05) for at in (16, 25, 34, 43)]),
    # Riders jump from the end of the first onto the second, 94 metres further and 28 lower (see mechanics/Cut.json).
    Tube("Tube cut", drops=[(12, 0, .7), (-9, .7, 1.3)], isCutTube=True, ObstaclesAvailable=False),
    Tube("Tube cut end", drops=[(14, 0, 1)], isCutTubeEnd=True, ObstaclesAvailable=False),
    # The start grid stands on the first 75 metres.
    Tube("Tube start", length=96, isFirstScene=True, ObstaclesAvailable=False,
         props=[("models/start_deck", 2, FLOOR_IN_PLAY), ("track/props/Start gate", 84, FLOOR_IN_PLAY)],
         # The deck's column stands on clouds. They are hidden where the tube comes in the middle of a designed level.
         children=[{"name": "OutOfScreen", "children": [
             {"template": "models/cloud_1", "position": [0, -37, -8], "scale": 17},
             {"template": "models/cloud_3", "position": [-11, -36, -2], "rotation": [0, 150, 0], "scale": 12}]}]),
    # A last bend to each side that ends in line with its entry, at [0, -31.2, 94.1]: who jumps just before it flies straight
    # into the pool. It is hardly longer than that flight, so that the race is still open there.
    Tube("Tube finish", length=104, turns=[(25, 0, .24), (-50, .21, .65), (25, .62, .86)], drops=[(28.3, 0, .86)],
         isFinishScene=True, ObstaclesAvailable=False, props=[("track/props/Finish arch", 88, FLOOR_IN_PLAY)],
         children=[{"name": "KillZone", "tag": "gameOver", "active": False, "position": [0, -44, 120],
                    "components": [{"type": "BoxCollider", "isTrigger": True, "size": [400, 2, 400]}]}]),
]

# What patterns are made of. The first sign tells how steep they are (0 or 3), the second where they lead.
ELEMENTS = [
    Tube("0F straight", drops=[(14, 0, 1)], coins=MIDDLE),
    Tube("0F wave", drops=[(24, 0, .5), (24, .5, 1)], coins=BOW_RIGHT),
    Tube("0L bend", turns=[(-40, 0, 1)], drops=[(16, 0, 1)], coins=LEFT),
    Tube("0R bend", turns=[(40, 0, 1)], drops=[(16, 0, 1)], coins=RIGHT),
    Tube("0L swing", turns=[(-44, 0, .5), (44, .5, 1)], drops=[(18, 0, 1)], coins=CROSS_TO_RIGHT),
    Tube("0R swing", turns=[(44, 0, .5), (-44, .5, 1)], drops=[(18, 0, 1)], coins=CROSS_TO_LEFT),
    Tube("0F tunnel", drops=[(14, 0, 1)], coins=MIDDLE, isClosedTubeType=True, closedTubeMeshRenderer="#Roof",
         children=[{"name": "Roof", "template": "track/mechanics/Closed tube"}]),
    Tube("3F fall", drops=[(48, 0, 1)]),
    Tube("3F steps", drops=[(46, 0, .5), (46, .5, 1)], coins=BOW_LEFT),
    Tube("3L fall", turns=[(-40, 0, 1)], drops=[(44, 0, 1)], coins=LEFT),
    Tube("3R fall", turns=[(40, 0, 1)], drops=[(44, 0, 1)]),
    # Steeper than the main track is on the whole: racing lanes, which start above it, come down to it on these.
    Tube("3F plunge", drops=[(60, 0, 1)]),
    Tube("3L plunge", turns=[(-30, 0, 1)], drops=[(58, 0, 1)]),
    Tube("3R plunge", turns=[(30, 0, 1)], drops=[(58, 0, 1)]),
]
PATTERNS = {
    "LevelStart": ["0F straight", "3F fall", "3F fall"],
    "Snake": ["0L bend", "3R fall", "3R fall", "0L bend"],
    "Snake back": ["0R bend", "3L fall", "3L fall", "0R bend"],
    "Waterfall": ["3F fall", "3F steps", "3F fall"],
    "Dolphin": ["0F wave", "3F fall", "0F wave"],
    "Slalom": ["0L swing", "3F fall", "0R swing"],
    "Round the rock": ["3L fall", "3L fall", "3R fall", "3R fall"],
    "Round the reef": ["3R fall", "3R fall", "3L fall", "3L fall"],
    "Stairs": ["3F steps", "0F straight", "3F steps"],
    "Eel": ["0R swing", "3L fall", "3R fall", "0L swing"],
    "Horseshoe": ["3L fall", "3L fall", "3L fall", "3L fall"],
    "Shoehorse": ["3R fall", "3R fall", "3R fall", "3R fall"],
    "Rapids": ["0F wave", "3L fall", "3R fall", "3F steps"],
    "Sprint": ["3F fall", "0F straight", "3F fall"],
    "Leap": ["3F fall", "Tube cut", "Tube cut end", "0F wave"],
    "Bubble bath": ["3F fall", "Tube brake", "0L bend", "3R fall"],
    "Burrow": ["3F fall", "0F tunnel", "0F tunnel", "3R fall"],
    "Staircase": ["DownwardTubeStart", "DownwardTubeMiddle", "DownwardTubeEnd"],
    "Cliff": ["3F plunge", "3F plunge", "3F plunge", "3F plunge"],
    "Cataract": ["3L plunge", "3R plunge", "3R plunge", "3L plunge"],
    "Cataract back": ["3R plunge", "3L plunge", "3L plunge", "3R plunge"],
}

# What level mechanics put in the place of a plain tube. Their splines run from the end to the start.
PATHS = [
    Tube("Downward start", drops=[(30, .1, 1)]),
    Tube("Downward middle", drops=[(36, 0, 1)], coins=CROSS_TO_RIGHT),
    Tube("Downward end", drops=[(30, 0, .9)]),
    Tube("Cut intro", drops=[(12, 0, .7), (-9, .7, 1.3)],
         children=[{"template": "track/props/Air ring", "position": [0, -0.6, 90]}]),  # on the flight that nobody steers
    Tube("Cut outro", drops=[(14, 0, 1)], mouth=2),
]


def swell(t, start, end, edge=EASE):
    """Rises from 0 and falls back to it between two places, smoothly, with a flat top; its mean there is 1."""
    if not start < t < end:
        return 0
    x = (t - start) / (end - start)
    x = min(x, 1 - x, edge) / edge
    return x * x * x * (x * (x * 6 - 15) + 10) / (1 - edge)


def course(tube, steps=1800):
    """Places, ways and banks at steps + 1 points along the tube, from the origin towards +z."""
    peak = 1 / (1 - EASE)
    place, points = [0.0, 0.0, 0.0], []
    heading = 0.0
    for i in range(steps + 1):
        t = i / steps
        rate = sum(math.radians(angle) * swell(t, a, b, tube.ease) / (b - a) for angle, a, b in tube.turns) / tube.length
        slope = END_SLOPE + sum((math.radians(angle) - END_SLOPE) * swell(t, a, b) / peak for angle, a, b in tube.drops)
        way = (math.sin(heading) * math.cos(slope), -math.sin(slope), math.cos(heading) * math.cos(slope))
        bank = max(-MOST_BANK, min(MOST_BANK, rate * BANK))
        points.append((tuple(place), way, bank))
        place = [p + w * tube.length / steps for p, w in zip(place, way)]
        heading += rate * tube.length / steps
    return points


def cross(a, b):
    return (a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0])


def unit(v):
    length = math.sqrt(sum(c * c for c in v))
    return tuple(c / length for c in v)


def rounded(v):
    return [round(c, 5) + 0.0 for c in v]


def control_points(tube, backward=False):
    points = course(tube)
    stretches = STRETCHES * (tube.length // LENGTH)
    each = (len(points) - 1) // stretches
    handle = tube.length / stretches / 3
    result = []
    for place, way, bank in points[::each]:
        right = unit(cross((0, 1, 0), way))
        up = cross(way, right)
        normal = [u * math.cos(bank) + r * math.sin(bank) for u, r in zip(up, right)]
        before, after = ([p + w * h for p, w in zip(place, way)] for h in (-handle, handle))
        result.append({"position": rounded(place), "handleIn": rounded(before), "handleOut": rounded(after), "normal": rounded(normal)})
    if tube.mouth != 1:
        for i, point in enumerate(result):
            narrow = max(0, 2 * i / stretches - 1)
            point["size"] = round(1 + (tube.mouth - 1) * (1 - narrow * narrow * (3 - 2 * narrow)), 5)
    if backward:
        result = [dict(p, handleIn=p["handleOut"], handleOut=p["handleIn"]) for p in reversed(result)]
    return result


def prop(tube, address, at, lift):
    points = course(tube)
    place, way, bank = points[round(at / tube.length * (len(points) - 1))]
    up = cross(way, unit(cross((0, 1, 0), way)))
    return {
        "template": address,
        "position": rounded([p + u * (lift - FLOOR_IN_PLAY) for p, u in zip(place, up)]),
        "rotation": rounded([math.degrees(math.asin(-way[1])), math.degrees(math.atan2(way[0], way[2])), -math.degrees(bank)]),
    }


def coin_row(tube):
    """One object that holds the tube's coins, or none. They lie higher towards the rims, as the slide does."""
    points, coins = course(tube), []
    for i, across in enumerate(tube.coins):
        at = tube.length / 2 + (i - (len(tube.coins) - 1) / 2) * COIN_SPACING
        place, way, bank = points[round(at / tube.length * (len(points) - 1))]
        right = unit(cross((0, 1, 0), way))
        aside = across * WIDTH_IN_PLAY
        lift = min(1, abs(aside) / 2.5) - .5 - aside * math.sin(bank)
        position = [p + r * aside + u * lift for p, r, u in zip(place, right, cross(way, right))]
        coins.append({"template": "track/pickups/Baked coin", "position": [round(c, 2) + 0.0 for c in position]})
    return [{"name": "Coins", "children": coins}] if coins else []


def template(tube):
    components = [{"type": "Spline", "points": control_points(tube)}]
    if tube.flags:
        components.append({"type": "TubeSceneController", **tube.flags})
    props = [prop(tube, *one) for one in tube.props] + coin_row(tube)
    children = [{"name": "Props", "children": props}] if props else []
    children += tube.children
    return {"extends": "track/tube", "components": components, **({"children": children} if children else {})}


def path_template(path):
    children = [*path.children, *coin_row(path)]
    return {"tag": "tube", "layer": "tube", "components": [
        {"type": "Spline", "points": control_points(path, backward=True)},
        {"type": "PathGenerator", "form": "Shell", **slide(), "ringSpacing": RINGS, "collarEvery": COLLARS},
        {"type": "MeshRenderer"}, {"type": "MeshCollider"}], **({"children": children} if children else {})}


def closed_template():
    """A clear roof over an open slide: the upper half of a tube that stands on the rims, seen from both sides."""
    rim = round(DEPTH - FLOOR, 5)
    roof = {"size": WIDTH, "revolve": 180, "rotation": 180, "sides": 16, "offset": [0, rim, 0], "ringSpacing": ROOF_RINGS, "enabled": False}
    return {"tag": "tube", "layer": "tube", "components": [
        {"type": "TubeGenerator", **roof}, {"type": "MeshRenderer"}, {"type": "MeshCollider"}], "children": [
            {"name": "Outside", "tag": "tubeOuter", "layer": "tubeOuter", "components": [
                {"type": "TubeGenerator", "outward": True, **roof, "size": WIDTH + .05}, {"type": "MeshRenderer"}, {"type": "MeshCollider"}]},
            {"name": "Entrances", "children": [{"name": "Entry"}, {"name": "Exit"}]},
            {"name": "Slide", "tag": "tube", "layer": "tube", "components": [
                {"type": "PathGenerator", "form": "Shell", **slide(spline=False), "ringSpacing": RINGS, "collarEvery": COLLARS},
                {"type": "MeshRenderer"}, {"type": "MeshCollider"}]},
            {"name": "Hoops", "components": [
                {"type": "TubeGenerator", "form": "Collar", **roof, "ringSpacing": RINGS, "sides": 60, "size": WIDTH - .4, "collarEvery": COLLARS / 2},
                {"type": "MeshRenderer", "materials": ["track/materials/Hoop"]}]},
        ]}


def section():
    """The height of the wall from side to side, as keys of a curve with straight stretches."""
    heights = [DEPTH * (1 - math.sqrt(max(0, 1 - (2 * i / SLICES - 1) ** 2))) - FLOOR for i in range(SLICES + 1)]
    slopes = [(b - a) * SLICES for a, b in zip(heights, heights[1:])]
    return [[i / SLICES, round(h, 5), round(slopes[max(i - 1, 0)], 4), round(slopes[min(i, SLICES - 1)], 4)] for i, h in enumerate(heights)]


def slide(spline=True):
    shape = {"size": WIDTH, "slices": SLICES, "usesShape": True, "shape": section(), "enabled": False}
    return {**shape, "spline": "#"} if spline else shape


def base_tube():
    """What all tubes have in common."""
    return {
        "components": [
            {"type": "Spline"},
            {"type": "TubeSceneController", "splineComputer": "#", "meshRenderer": "#Slide"},
        ],
        "children": [
            {"name": "Slide", "tag": "tube", "layer": "tube", "components": [
                {"type": "PathGenerator", "form": "Shell", **slide(), "ringSpacing": RINGS, "collarEvery": COLLARS},
                {"type": "MeshRenderer"}, {"type": "MeshCollider"}]},
            {"name": "Water", "tag": "tubeWater", "components": [
                {"type": "PathGenerator", "form": "Water", **slide(), "ringSpacing": RINGS},
                {"type": "MeshRenderer", "materials": ["track/materials/Water"]},
                {"type": "WaterAnimation", "meshRenderer": "#Water", "speed": 1}]},
            {"name": "Outside", "tag": "tubeOuter", "layer": "tubeOuter", "components": [
                {"type": "PathGenerator", "outward": True, **slide(), "size": round(WIDTH * 1.1, 3), "offset": [0, -0.27, 0]},
                {"type": "MeshCollider"}]},
        ],
    }


def write(path, data):
    text = compact(data) + "\n"
    if "--check" not in sys.argv:
        path.parent.mkdir(parents=True, exist_ok=True)
        path.write_text(text)
    elif not path.exists() or path.read_text() != text:
        sys.exit(f"{path} is not what {sys.argv[0]} makes: change the script, and run it")


def compact(data, indent=0):
    """JSON whose short lists and objects stand on one line."""
    line = json.dumps(data)
    if len(line) + indent <= 118 or not data or not isinstance(data, (dict, list)):
        return line
    inner = " " * (indent + 2)
    if isinstance(data, list) and all(isinstance(v, (int, float)) for v in data):
        return "[\n" + textwrap.fill(line[1:-1], 118, initial_indent=inner, subsequent_indent=inner) + "\n" + " " * indent + "]"
    if isinstance(data, dict):
        parts = [f"{inner}{json.dumps(k)}: {compact(v, indent + 2)}" for k, v in data.items()]
    else:
        parts = [inner + compact(v, indent + 2) for v in data]
    return "{["[isinstance(data, list)] + "\n" + ",\n".join(parts) + "\n" + " " * indent + "}]"[isinstance(data, list)]


if __name__ == "__main__":
    write(OUT / "tube.json", base_tube())
    for tube in TUBES:
        write(OUT / "tubes" / f"{tube.name}.json", template(tube))
    for tube in ELEMENTS:
        write(OUT / "patterns" / f"{tube.name}.json", template(tube))
    elements = [f"track/tubes/{tube.name}" for tube in TUBES] + [f"track/patterns/{tube.name}" for tube in ELEMENTS]
    patterns = [{"Id": name, "Elements": names} for name, names in PATTERNS.items()]
    write(OUT / "LevelElements.json", {"type": "LevelElementsRepository", "_elements": elements, "_patterns": patterns})
    for path in PATHS:
        write(OUT / "mechanics" / f"{path.name}.json", path_template(path))
    write(OUT / "mechanics" / "Closed tube.json", closed_template())
