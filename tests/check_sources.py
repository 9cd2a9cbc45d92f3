#!/usr/bin/env python3
"""Rules that no compiler checks.

Rooms stand on each other: engine/ never includes game/, a header includes only its own room and those at its level or
below, and a .cpp file looks upwards only where the table says so. The folders of race/ do the same among themselves.
Writable values that outlive scenes are engine::Static, so that one call resets them for tests and restarts.
An Instance() is never checked: who asks for a manager that may be absent asks Registered().
Names of stored values stay as they are: stored_names.txt lists them.
"""
import re
import sys
from pathlib import Path

# Each room's level, and the higher rooms that its .cpp files may call. A new pair is a decision: could an event do?
ROOMS = {
    "foundation": (0, "race ui debug"),
    "sdk": (0, ""),
    "services": (0, "race meta"),
    "race/simulation": (1, ""),
    "presentation/audio": (1, "race features"),
    "race/bridge": (2.1, "race/track race/riders race/rivals race/flow"),  # it reads the scene for the race world
    # The generator calls for lanes and sky routes, and what lies on a slide acts on riders.
    "race/track": (2.2, "race/braids race/riders race/skyroutes race/flow presentation features meta"),
    "race/braids": (2.3, "race/flow"),
    "race/riders": (2.4, "race/rivals race/flow presentation ui features meta modes"),  # the player bumps into rivals
    "race/rivals": (2.5, "race/flow meta debug"),
    "race/skyroutes": (2.5, "race/flow features meta"),
    "race/flow": (2.6, "presentation ui features meta modes debug"),
    "presentation": (3, "features meta modes"),
    "ui": (3, "features meta modes debug"),
    "features": (4, "debug"),
    "meta": (4, "debug"),
    "modes": (4, "debug"),
    "debug": (5, ""),
    "telemetry": (6, ""),
    "app": (6, ""),
    "main.cpp": (7, ""),
}

# Headers that hold parts from a higher room by value: a track has its lanes and its sky routes.
HOLDS = {"race/track/SceneManager.h": "race/braids/TrackBraids.h race/skyroutes/TrackSkyRoutes.h"}


def is_in(path, room):
    return f"{path}/".startswith(room + "/")


def room_of(path):  # below game/
    room = next((room for room in ROOMS if is_in(path, room)), None)
    return room or sys.exit(f"game/{path} is in no room: see the table in {Path(__file__).name}")


MANAGER = r"\b(?:\w+::)*Instance\(\)"
CHECKED = re.compile(
    rf"\b(?:if|while) \([^;{{}}]*= {MANAGER}\)|{MANAGER}\s+(?:\?|&&|\|\|)|(?:!|&& |\|\| |\bif \(){MANAGER}(?!->|\.|\w)"
)
KEPT = re.compile(rf"^( *).*?\b(\w+) = {MANAGER};$", re.M)


def checked_instances(text):  # where they begin; also those that a variable keeps until its block ends
    yield from (found.start() for found in CHECKED.finditer(text))
    for kept in KEPT.finditer(text):
        indent, name = max(len(kept[1]) - 4, 0), kept[2]
        block = re.compile(rf"\n {{0,{indent}}}\}}").split(text[kept.end():], maxsplit=1)[0]
        if re.search(rf"!{name}\b(?!->|\.)|(?:\bif \(|&& |\|\| ){name}(?:\)| &&| \|\|)|\b{name} (?:\?|&&|\|\|) ", block):
            yield kept.start()


INCLUDE = re.compile(r'^#include "game/([^"]+)"')


def include_problem(path, included):  # both below game/; None: it may
    room, other = room_of(path), room_of(included)
    level, may_call = ROOMS[room]
    if ROOMS[other][0] <= level or included in HOLDS.get(str(path), ""):
        return None
    if path.suffix == ".h":
        return f"a header of {room} includes one of {other}; forward-declare, and include it in the .cpp"
    if not any(is_in(other, allowed) for allowed in may_call.split()):
        return f"{room} may not call {other}: see the table in {Path(__file__).name}"
    return None


# A declaration of a variable: words, a name, then a value or the end. What has parentheses before that is a function.
VARIABLE = r"(?P<type>[A-Za-z_][\w:<>,*& ]*?)[ *&]+\w+(\[[^\]]*\])?\s*(=|;|\{[^(]*\};)"
LOCAL = re.compile(r"^\s+(?:inline |thread_local )*static (?:inline |thread_local )*" + VARIABLE)
GLOBAL = re.compile(r"^(?:inline |static |thread_local |constinit )*" + VARIABLE)
FIXED = re.compile(r"^(const(expr)?\b|(engine::)?Static(Event)?<|std::(recursive_)?mutex"
                   r"|using|struct|class|enum|union|template|namespace|return|extern|typedef|friend|public|private)"
                   r"|\* ?const\b")


def is_writable_static(line):
    variable = LOCAL.match(line) or GLOBAL.match(line)
    return (variable and not FIXED.search(variable["type"]) and not FIXED.search(variable["type"].split(" ")[0])
            and "// outlives restarts" not in line)


def problems_of(path, text):  # path: from the root
    if path.parts[0] == "engine":
        for number, line in enumerate(text.splitlines(), 1):
            if INCLUDE.match(line):
                yield number, "the engine knows nothing of the game"
        return
    if "using Event = engine::StaticEvent<" in text:
        text = text.replace("static Event<", "static StaticEvent<")
    for number, line in enumerate(text.splitlines(), 1):
        include = INCLUDE.match(line)
        if include and (problem := include_problem(path.relative_to("game"), include[1])):
            yield number, problem
        if is_writable_static(line):
            yield number, "a writable static; make it an engine::Static, or say '// outlives restarts' where it must"
    for start in checked_instances(text):
        yield text.count("\n", 0, start) + 1, "an Instance() is there, unchecked; what may be absent is Registered()"


def stored_names(text):  # of the values that this source declares
    for declaration in re.findall(r"\bPlayerPrefs[A-Z]\w+ ([^;]*)", re.sub("//.*", "", text)):
        yield from re.findall(r'[({]\s*"(\w[^"]*)"', declaration)


def name_problems(texts):
    listed = {line for line in (root / "tests/stored_names.txt").read_text().splitlines() if line and line[0] != "#"}
    everything = "\n".join(texts)
    for name in sorted(listed):
        if f'"{name}"' not in everything:
            yield f'"{name}" is gone, under which saved games hold something: see tests/stored_names.txt'
    for name in sorted(set(stored_names(everything)) - listed):
        yield f'"{name}" is a new name of a stored value: see tests/stored_names.txt'


root = Path(__file__).resolve().parent.parent
paths = [path for side in ("engine", "game") for path in sorted(root.glob(f"{side}/**/*")) if path.suffix in (".h", ".cpp")]
texts = {path.relative_to(root): path.read_text() for path in paths}
problems = [f"{path}:{number}: {problem}" for path, text in texts.items() for number, problem in problems_of(path, text)]
problems += name_problems(texts.values())
print("\n".join(problems) or "All sources keep the rules.")
sys.exit(1 if problems else 0)
