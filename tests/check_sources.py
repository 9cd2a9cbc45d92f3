#!/usr/bin/env python3
"""Rules that no compiler checks.

Rooms stand on each other: engine/ never includes game/, a header includes only its own room and those at its level or
below, and a .cpp file looks upwards only where the table says so.
Writable values that outlive scenes are engine::Static, so that one call resets them for tests and restarts.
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
    "race": (2, "presentation ui features meta modes debug"),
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


def room_of(path):  # below game/
    return next(room for room in ROOMS if f"{path}/".startswith(room + "/"))


INCLUDE = re.compile(r'^#include "game/([^"]+)"')
# A declaration of a variable: words, a name, then a value or the end. What has parentheses before that is a function.
VARIABLE = r"(?P<type>[A-Za-z_][\w:<>,*& ]*?)[ *&]+\w+(\[[^\]]*\])?\s*(=|;|\{[^(]*\};)"
LOCAL = re.compile(r"^\s+(?:inline |thread_local )*static (?:inline |thread_local )*" + VARIABLE)
GLOBAL = re.compile(r"^(?:inline |static |thread_local |constinit )*" + VARIABLE)
FIXED = re.compile(r"^(const(expr)?\b|(engine::)?Static(Event)?<|std::(recursive_)?mutex|using|struct|class|enum|union|template|namespace|return|extern|typedef|friend|public|private)|\* ?const\b")

root = Path(__file__).resolve().parent.parent
problems = []
for path in sorted([*root.glob("engine/**/*"), *root.glob("game/**/*")]):
    if path.suffix not in (".h", ".cpp"):
        continue
    side = path.relative_to(root).parts[0]
    text = path.read_text()
    if "using Event = engine::StaticEvent<" in text:
        text = text.replace("static Event<", "static StaticEvent<")
    for number, line in enumerate(text.splitlines(), 1):
        def report(what):
            problems.append(f"{path.relative_to(root)}:{number}: {what}")

        include = INCLUDE.match(line)
        if include and side == "engine":
            report("the engine knows nothing of the game")
        elif include:
            room, other = room_of(path.relative_to(root / "game")), room_of(include[1])
            level, may_call = ROOMS[room]
            if ROOMS[other][0] > level and path.suffix == ".h":
                report(f"a header of {room} includes one of {other}; forward-declare, and include it in the .cpp")
            elif ROOMS[other][0] > level and other not in may_call.split():
                report(f"{room} may not call {other}: see the table in {Path(__file__).name}")
        if side == "game":
            variable = LOCAL.match(line) or GLOBAL.match(line)
            if variable and not FIXED.search(variable["type"]) and not FIXED.search(variable["type"].split(" ")[0]):
                if "// outlives restarts" not in line:
                    report("a writable static; make it an engine::Static, or say '// outlives restarts' where it must")

print("\n".join(problems) or "All sources keep the rules.")
sys.exit(1 if problems else 0)
