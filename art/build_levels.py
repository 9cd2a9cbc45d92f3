#!/usr/bin/env python3
"""Makes the authored levels, content/track/levels/, and the map of the cups' races that play them: one of each shape that a
level can have (game/race/track/CustomLevelData.h). Tubes are those of build_track.py, junctions those of build_lanes.py.
"""
import math

from build_track import OUT, TUBES, course, rounded, write

LEVELS = OUT / "levels"
FIRST_PLACE = (0, 0, -5.78)  # of every start tube
STARTS = (0, -64, 64)        # of lanes beside each other, to the right: clear of the start island
TUBE = {tube.name: tube for tube in TUBES}


def tubes(names):
    return [name if name.startswith("Curve:") else f"Tube {name}" for name in names.split(", ")]


def turned(point, heading):
    x, y, z = point
    return (x * math.cos(heading) + z * math.sin(heading), y, z * math.cos(heading) - x * math.sin(heading))


def curve(*points, yaw=0):
    return {"Points": [list(point) for point in points], "EndYaw": yaw}


def lane(*curves):
    return {"Elements": [f"Curve:{i}" for i in range(len(curves))], "Curves": list(curves)}


def beside(address, tube, share, place, scale=1):
    return {"Address": address, "UseSplineAnchor": True, "AnchorTubeIndex": tube, "AnchorSplinePercent": share,
            "LocalPosition": place, "LocalScale": [scale] * 3}


SWERVE, LEFT, RIGHT = (3, 4, 5, 5, 4, 3, 2, 1, 1), (3, 2, 1, 1, 1, 1, 1, 1), (3, 4, 5, 5, 5, 5, 5, 5)


def trail(tube, columns, prize="Coin"):
    """Coins through these columns of a tube, 0 to 6 from the left; the last is the prize."""
    names = ["Coin"] * (len(columns) - 1) + [prize]
    return {"tubeIndex": tube, "pattern": {"Placements": [{"position": {"x": x, "y": y}, "templateName": f"Collectable{name}"}
                                                          for y, (x, name) in enumerate(zip(columns, names))]}}


def delta():
    """A list of elements. Its river parts into three arms, of which the middle one parts again; later comes a plait.
    The outer arms are longer, and end early: their closers boost."""
    def arm(side):
        return lane(curve((side * 14, -12, 70), (side * 48, -34, 150), (side * 58, -50, 220)),
                    curve((side * -10, -20, 70), (side * -36, -42, 136), yaw=side * -26))

    def merge(ahead, below):
        """Searching for its place would take longer than a frame."""
        return {"MergeMode": "Manual", "MergeOffset": [0, -below, ahead]}
    island = [{}, lane(curve((-14, -16, 60), (-14, -26, 100), (0, -40, 160))), lane(curve((12, -20, 60), (12, -32, 100), (0, -40, 160)))]
    return {
        "Elements": tubes("straight, down, smooth forward l, wave, smooth r, Curve:0, straight, down, booster, 90 l, wave, "
                          "smooth forward r, down, straight, finish"),
        "Curves": [curve((-10, -12, 60), (-52, -26, 108), (-116, -38, 118), yaw=-90)],
        "BraidSections": [
            {"AfterElementIndex": 2, "SplitId": "BR_Split_Fan", "MergeId": "BR_Merge_Funnel", **merge(440, 108),
             "LaneElements": [arm(-1), lane(curve((0, -12, 45), (0, -24, 90))), arm(1)]},
            {"ParentSection": 0, "ParentLane": 2, "AfterElementIndex": 0, "SplitId": "BR_Split_SideFork",
             "MergeId": "BR_Merge_SideJoin", **merge(160, 40), "LaneElements": island},
            {"AfterElementIndex": 7, "SplitId": "BR_Split_Fan", "BraidIds": ["BR_Plait", "BR_Breathe"], "MergeId": "BR_Merge_Funnel"}],
        "DecoElements": [beside(f"models/balloon_{colour}", tube, .5, [side * 24, 4, 0], 1.5)
                         for tube in (2, 4, 7, 10, 12) for colour, side in (("coral", -1), ("sky", 1))]}


def leap():
    """The fourth race of the first cup, where a profile gives it one: wide bends, and three gaps to jump."""
    return {"Elements": tubes("straight, down, smooth l, wave, down, straight, cut, cut end, smooth forward r, down, booster, 90 r, "
                              "wave, down, straight, cut, cut end, smooth r, down, 90 l, wave, smooth forward l, down, straight, "
                              "cut, cut end, wave, down, straight, finish")}


def helix():
    """Three lanes from three starts that wind round each other. Their finishes lie above each other, so that none is shorter."""
    length, turns, step, pieces = 1680, 2, 28, 12
    ends = [(0, 0), (-12, 15), (12, 30)]  # of the winding, to the right and up

    def smooth(t):
        t = min(max(t, 0), 1)
        return t * t * (3 - 2 * t)

    def place(k, z):
        angle = 2 * math.pi * (turns * smooth((z - 100) / (length - 200)) + (0, -1, 1)[k] / 3)
        wound = (30 * math.sin(angle), 13 * math.cos(angle))
        first, last = 1 - smooth(z / 280), 1 - smooth((length - z) / 400)
        x, y = (w * (1 - first - last) + a * first + b * last for w, a, b in zip(wound, (STARTS[k], 0), ends[k]))
        return (x + 50 * math.sin(math.pi * z / length) ** 2 * math.sin(3 * math.pi * z / length), y - .05 * z - .2 * (z - 60 * smooth(z / 120) - 60 * smooth((z - length + 120) / 120)), z)

    def way(k, z):
        a, b = place(k, z - .01), place(k, z + .01)
        return (0, -.05) if z in (0, length) else (math.atan2(b[0] - a[0], b[2] - a[2]), (b[1] - a[1]) / math.hypot(b[0] - a[0], b[2] - a[2]))

    nearest = min(math.dist(place(a, z), place(b, z)) for a, b in ((0, 1), (0, 2), (1, 2)) for z in range(length))
    assert nearest >= 12, f"the lanes come within {nearest:.1f} m"
    curves, lanes, each = [], [], length // pieces
    for k in range(3):
        first = len(curves)
        for z in range(0, length, each):
            origin, (heading, _), (end_heading, grade) = place(k, z), way(k, z), way(k, z + each)
            points = [turned([p - o for p, o in zip(place(k, at), origin)], -heading) for at in range(z + step, z + each + 1, step)]
            curves.append({"Points": [rounded(point) for point in points], "EndYaw": round(math.degrees(end_heading - heading), 3), "EndGrade": round(grade, 4)})
        lanes.append({"Elements": [f"Curve:{i}" for i in range(first, len(curves))], "Offset": [STARTS[k], 0, 0]})
    # Curves bring no coins, and only the other lanes are given some.
    prizes = {3: "Turbo", 5: "Gem", 7: "Turbo", 9: "Key", 11: "CoinBig"}
    trails = [trail(tube, (SWERVE, LEFT, RIGHT)[tube % 3], prizes.get(tube, "Coin")) for tube in range(1, pieces)]
    return {"StartElements": ["Tube start"], "FinishElements": ["Tube finish"], "Lanes": lanes, "Curves": curves,
            "CollectablePatterns": trails}


CORKSCREW = tubes("straight, down, 360 r, 360 r, 360 r, wave, booster, smooth l, down, smooth forward r, 360 l, 360 l, 360 l, down, "
                  "smooth r, wave, 90 r, down, 90 l, booster, smooth forward l, 360 r, 360 r, 360 r, down, wave, straight, finish")


def corkscrew_template():
    children, place, heading = [], FIRST_PLACE, 0
    for i, name in enumerate(["Tube start"] + CORKSCREW):
        children.append({"name": f"{name} {i}", "template": f"track/tubes/{name}", "position": rounded(place), "rotation": [0, round(math.degrees(heading), 4), 0]})
        end, way, _ = course(TUBE[name])[-1]
        place = [p + e for p, e in zip(place, turned(end, heading))]
        heading += math.atan2(way[0], way[2])
    lanes = [{"Tubes": [f"#{child['name']}" for child in children], "IsReferenceLane": True}]
    return {"components": [{"type": "BakedLevelInfo", "Lanes": lanes}], "children": children}


def on_finish(share, kind):
    """One pickup in the middle of the corkscrew's last tube, as seen from its start."""
    finish, points = corkscrew_template()["children"][-1], course(TUBE["Tube finish"])
    x, y, z = points[round(share * (len(points) - 1))][0]
    way = turned((x, y - .5, z), math.radians(finish["rotation"][1]))
    return {"Type": kind, "Mode": "OnElement", "WorldPosition": rounded([p + w - f for p, w, f in zip(finish["position"], way, FIRST_PLACE)])}


def corkscrew():
    """Baked into one template, with obstacles and pickups placed by hand. Where that is not wanted, it is built from its elements."""
    obstacles = {6: "Side left", 9: "Spiky ball", 14: "Side right", 16: "Roller", 18: "Spinner", 21: "Side left", 25: "Spiky ball"}
    trails = {2: (SWERVE,), 4: (LEFT, "Turbo"), 8: (RIGHT,), 10: (SWERVE,), 12: (RIGHT, "Gem"), 15: (SWERVE, "CoinBig"),
              17: (LEFT,), 19: (RIGHT, "Turbo"), 23: (LEFT, "Key"), 26: (SWERVE,)}
    return {"Elements": CORKSCREW, "BakedLevelTemplate": "track/levels/Corkscrew baked", "SpawnRandomObstacles": False,
            "SpawnRandomCollectables": False, "ManualCollectables": [on_finish(share, "CoinsBig") for share in (.3, .43, .56)],
            "Obstacles": [beside(f"track/obstacles/{name}", tube, .6, [0, 0, 0]) for tube, name in obstacles.items()],
            "CollectablePatterns": [trail(tube, *pickups) for tube, pickups in trails.items()]}


if __name__ == "__main__":
    played = {"Leap": (leap(), 1, 4), "Delta": (delta(), 2, 3), "Helix": (helix(), 4, 2), "Corkscrew": (corkscrew(), 6, 2)}
    for name, (level, _, _) in played.items():
        write(LEVELS / f"{name}.json", {"type": "CustomLevelData", **level})
    write(LEVELS / "Corkscrew baked.json", corkscrew_template())
    write(LEVELS / "Tube cut start.json", {"extends": "track/tubes/Tube cut"})
    write(OUT.parent / "CustomLevelElements.json", {"type": "LevelElementsRepository", "_elements": ["track/levels/Tube cut start"]})
    write(OUT.parent / "CupLevelMap.json", {"type": "CupLevelMap", "_entries": [
        {"_cupNumber": cup, "_raceNumber": race, "_level": f"track/levels/{name}"} for name, (_, cup, race) in played.items()]})
