#!/usr/bin/env python3
"""Makes the catalog of lanes, content/track/lanes/: splits, braids and merges for the slides of build_track.py.

A segment spans three slots, 14 m apart. Each of its strands is a tube that begins at its own origin, runs along z and sinks by
5 %, plus smooth steps (from, to, metres) sideways and down. So every strand enters and leaves as all tubes do.
"""
import math

from build_track import (BANK, DEPTH, FLOOR, HEIGHT_IN_PLAY as HIGHER, MOST_BANK, OUT, SLICES, WIDTH, WIDTH_IN_PLAY as WIDER, cross,
                         rounded, slide, unit, write)

LANES = OUT / "lanes"
SPACING, GRADE = 14, 0.05
DIVIDER = (2.2, 3.3)  # half the distance of two lanes where the wall between them begins, and where it is full
LEAST_LIMIT = 40      # degrees that a rider may always roll towards a neighbour


class Strand:
    def __init__(self, aside=(), down=()):
        self.aside, self.down = aside, down

    def mirrored(self):
        return Strand([(a, b, -by) for a, b, by in self.aside], self.down)


class Segment:
    """strands: by slot, None for no lane. carrier: of a junction, the slot whose piece has the floor of all."""

    def __init__(self, name, length, strands, kind="Braid", carrier=None, **fields):
        self.name, self.length, self.strands, self.kind, self.carrier, self.fields = name, length, strands, kind, carrier, fields

    def ease(self, t):
        """Junctions ease as their floors do (game/race/braids/JunctionSurface.h), braids more softly."""
        t = min(max(t, 0), 1)
        return t * t * (3 - 2 * t) if self.carrier is not None else t ** 3 * (t * (t * 6 - 15) + 10)

    def place(self, slot, z):
        def steps(ramps):
            return sum(by * self.ease((z - a) / (b - a)) for a, b, by in ramps)
        return (steps(self.strands[slot].aside), -GRADE * z - steps(self.strands[slot].down), z)

    def x(self, slot, z):
        """Seen from the section's middle."""
        return (0 if self.kind == "Split" else (slot - 1) * SPACING) + self.place(slot, z)[0]

    def slots(self):
        return [slot for slot in range(3) if self.strands[slot]]


def junction(name, kind, slots, carrier=1, **fields):
    length, towards = (64, 1) if kind == "Split" else (56, -1)
    strands = [Strand([(0, length, towards * (slot - 1) * SPACING)]) if slot in slots else None for slot in range(3)]
    return Segment(name, length, strands, kind, carrier, **fields)


def crossing(name, side, side_dives):
    """A side lane and the centre one change places, one a storey below the other."""
    early, late = [(0, 48, 16), (44, 100, 6)], [(44, 100, 6), (96, 144, 16)]
    strands = [Strand([(40, 104, SPACING)], early if side_dives else late),
               Strand([(40, 104, -SPACING)], late if side_dives else early),
               Strand([(16, 72, 7), (72, 128, -7)], [(0, 72, 11), (72, 144, 11)])]
    return Segment(name, 144, strands if side < 0 else [one.mirrored() for one in reversed(strands)], weight=6, minRace=4)


BREATH = Strand([(0, 64, -10), (64, 128, 10)], [(0, 128, 24)])
SEGMENTS = [
    junction("BR_Split_Fan", "Split", (0, 1, 2)),
    # These have no weight: only designs and authored levels name them.
    junction("BR_Split_ShortcutFork", "Split", (0, 1, 2), carrier=0, weight=0),
    junction("BR_Split_SideFork", "Split", (1, 2), weight=0),
    junction("BR_Merge_Funnel", "Merge", (0, 1, 2)),
    junction("BR_Merge_SideJoin", "Merge", (1, 2), weight=0),
    # The first strand of the first braid is the one that computed lanes are copies of.
    Segment("BR_Parallel", 104, [Strand(down=[(0, 104, 20)])] * 3, weight=4),
    Segment("BR_WaveSync", 128, [Strand(down=[(0, 64, 13), (64, 128, 13)])] * 3, weight=6),
    Segment("BR_Slalom", 144, [Strand([(0, 48, 8), (40, 104, -16), (96, 144, 8)], [(0, 80, 13), (64, 144, 13)])] * 3),
    Segment("BR_Breathe", 128, [BREATH, Strand(down=[(0, 56, 12), (72, 128, 12)]), BREATH.mirrored()]),
    Segment("BR_Stairs", 128, [Strand(down=[(at, at + 56, 16), (0, 128, 8)]) for at in (0, 36, 72)]),
    crossing("BR_DiveLeft", -1, True),
    crossing("BR_LeapLeft", -1, False),
    crossing("BR_DiveRight", 1, True),
    crossing("BR_LeapRight", 1, False),
    Segment("BR_Plait", 184, [Strand([(48, 136, 28)], [(0, 72, 26), (56, 128, 5)]),
                              Strand(down=[(0, 72, 13), (56, 128, 5), (112, 184, 13)]),
                              Strand([(48, 136, -28)], [(56, 128, 5), (112, 184, 26)])], weight=14, minRace=5),
]

# The inner wall in play, from the left rim to the right one.
SECTION = [[round((i / SLICES - .5) * WIDTH * WIDER, 5),
            round((DEPTH * (1 - math.sqrt(1 - (2 * i / SLICES - 1) ** 2)) - FLOOR) * HIGHER, 5)] for i in range(SLICES + 1)]


def control_points(segment, slot):
    step, small = 8, 1e-3
    points = []
    for z in range(0, segment.length + 1, step):
        before, place, after = (segment.place(slot, z + by) for by in (-small, 0, small))
        is_end = z in (0, segment.length)
        slope = (0, -GRADE, 1) if is_end else [(b - a) / (2 * small) for a, b in zip(before, after)]
        bend = 0 if is_end or segment.carrier is not None else (before[0] - 2 * place[0] + after[0]) / small ** 2
        bank = max(-MOST_BANK, min(MOST_BANK, bend * BANK / 2))
        way = unit(slope)
        right = unit(cross((0, 1, 0), way))
        normal = [u * math.cos(bank) + r * math.sin(bank) for u, r in zip(cross(way, right), right)]
        handles = [rounded([p + s * by for p, s in zip(place, slope)]) for by in (-step / 3, step / 3)]
        points.append({"position": rounded(place), "handleIn": handles[0], "handleOut": handles[1], "normal": rounded(normal)})
    return points


def strand_template(segment, slot):
    """Strands of braids are ridden from their splines' ends to their starts, as computed lanes must be."""
    points = [dict(p, handleIn=p["handleOut"], handleOut=p["handleIn"]) for p in reversed(control_points(segment, slot))]
    return {"extends": "track/tube", "components": [
        {"type": "Spline", "points": points}, {"type": "TubeSceneController", "isBraidStrand": True, "followDirection": "Backward"}]}


def junction_template(segment, slot):
    """Only where it has parted from the others has it an outside that flying riders bounce off."""
    apart = {"clipFrom": .72} if segment.kind == "Split" else {"clipTo": .28}
    floor = {"name": "Junction", "children": [{"name": "Surface", "layer": "tube", "components": [{"type": "MeshRenderer"}]}]}
    if slot == segment.carrier:
        floor = {"name": "Junction", "tag": "tube", "layer": "tube", "components": [
            {"type": "MeshCollider"},
            {"type": "JunctionSurface", "shape": f"track/lanes/floors/{segment.name}", "surface": "#Junction/Surface", "water": "#Junction/Water"}],
            "children": [{"name": "Surface", "layer": "tube", "components": [{"type": "MeshRenderer", "materials": ["track/materials/SlideWaves_01"] * 3}]},
                         {"name": "Water", "tag": "tubeWater", "components": [{"type": "MeshRenderer", "materials": ["track/materials/Water"]}]}]}
    return {"components": [
        {"type": "Spline", "points": control_points(segment, slot)},
        {"type": "TubeSceneController", "splineComputer": "#", "meshRenderer": "#Junction/Surface", "isBraidStrand": True}],
        "children": [floor, {"name": "Outside", "tag": "tubeOuter", "layer": "tubeOuter", "components": [
            {"type": "PathGenerator", "outward": True, **slide(), "size": round(WIDTH * 1.1, 3), "offset": [0, -0.27, 0], **apart},
            {"type": "MeshCollider"}]}]}


def floor_shape(segment):
    def submesh(slot):
        return 0 if slot == segment.carrier else 2 if slot == 2 else 1
    lanes = [{"fromX": segment.x(slot, 0), "toX": segment.x(slot, segment.length), "submesh": submesh(slot)} for slot in segment.slots()]
    return {"type": "JunctionShape", "length": segment.length, "lanes": lanes, "dividerFrom": DIVIDER[0], "dividerFull": DIVIDER[1], "section": SECTION}


def roll_limit(segment, slot, other, z):
    """The roll at which a rider is on the border to the lane beside; none once the wall there is higher than the spline."""
    if other not in segment.slots() or z == (0 if segment.kind == "Split" else segment.length):
        return 180
    half = abs(segment.x(slot, z) - segment.x(other, z)) / 2
    floor = (DEPTH * (1 - math.sqrt(max(0, 1 - (2 * half / WIDTH / WIDER) ** 2))) - FLOOR) * HIGHER
    risen = min(max((half - DIVIDER[0]) / (DIVIDER[1] - DIVIDER[0]), 0), 1)
    top = floor + (SECTION[-1][1] - floor) * math.sin(risen * math.pi / 2)
    return 180 if top > .3 else round(min(max(LEAST_LIMIT, math.degrees(math.atan2(half, -top))), 89), 1)


def segment_asset(segment):
    slots, length = segment.slots(), segment.length
    courses = {slot: [segment.place(slot, z) for z in range(length + 1)] for slot in slots}
    steps = [[b - a for a, b in zip(p, q)] for course in courses.values() for p, q in zip(course, course[1:])]
    arcs = {slot: sum(map(math.dist, course, course[1:])) for slot, course in courses.items()}
    data = {"type": "BraidSegment", "id": segment.name, "kind": segment.kind, "valid": True, **segment.fields,
            "strands": [{"tube": f"track/lanes/strands/{segment.name} {slot}", "arcLength": round(arcs[slot], 2)} if slot in slots else {} for slot in range(3)],
            "length": length, "drop": round(-courses[1][-1][1], 2),
            "maxPitchDeg": round(max(math.degrees(math.atan2(-y, math.hypot(x, z))) for x, y, z in steps), 1),
            "maxYawDeg": round(max(abs(math.degrees(math.atan2(x, z))) for x, y, z in steps), 1),
            "lengthSpread": round(max(arcs.values()) - min(arcs.values()), 2)}
    if segment.carrier is not None:
        limits = [{key: [roll_limit(segment, slot, slot + side, z) for z in range(length + 1)]
                   for key, side in (("towardLeftDeg", -1), ("towardRightDeg", 1))} if slot in slots else {} for slot in range(3)]
        return {**data, "junctionEndZ": length, "laneLimits": limits}
    exits = [round(segment.x(slot, length) / SPACING) + 1 for slot in slots]
    clearance = min(math.hypot(segment.x(a, z) - segment.x(b, z), courses[a][z][1] - courses[b][z][1])
                    for a in slots for b in slots if a < b for z in range(length + 1))
    assert clearance >= 12, f"{segment.name}: its strands come within {clearance:.1f} m"
    assert all(abs(course[-1][1] - courses[1][-1][1]) < 1e-6 for course in courses.values()), f"{segment.name}: its strands end at different heights"
    return {**data, "exitSlotOfEntrySlot": exits, "hasCrossing": exits != slots, "minClearance": round(clearance, 1)}


if __name__ == "__main__":
    for segment in SEGMENTS:
        write(LANES / "segments" / f"{segment.name}.json", segment_asset(segment))
        for slot in segment.slots():
            make = strand_template if segment.carrier is None else junction_template
            write(LANES / "strands" / f"{segment.name} {slot}.json", make(segment, slot))
        if segment.carrier is not None:
            write(LANES / "floors" / f"{segment.name}.json", floor_shape(segment))
    reach = max(abs(one.x(slot, z)) for one in SEGMENTS for slot in one.slots() for z in range(one.length + 1))
    write(LANES / "Catalog.json", {
        "type": "BraidCatalog", "maxLateralReach": round(reach, 1), "junctionWidthMultiplier": WIDER, "junctionHeightMultiplier": HIGHER,
        **{key: [f"track/lanes/segments/{one.name}" for one in SEGMENTS if one.kind == kind]
           for key, kind in (("splits", "Split"), ("braids", "Braid"), ("merges", "Merge"))}})
