#!/usr/bin/env python3
"""Two rules that no compiler checks.

Headers point down: engine/ never includes game/, and a room's headers include only its own or lower rooms.
Writable values that outlive scenes are engine::Static, so that one call resets them for tests and restarts.
"""
import re
import sys
from pathlib import Path

ROOMS = [["foundation", "services", "sdk"], ["race"], ["presentation", "ui"], ["features", "meta", "modes"], ["debug"]]
LEVEL = {room: level for level, rooms in enumerate(ROOMS) for room in rooms}

INCLUDE = re.compile(r'^#include "(engine|game)/([^/"]+)/')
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
    side, room = path.relative_to(root).parts[:2]
    text = path.read_text()
    if "using Event = engine::StaticEvent<" in text:
        text = text.replace("static Event<", "static StaticEvent<")
    for number, line in enumerate(text.splitlines(), 1):
        def report(what):
            problems.append(f"{path.relative_to(root)}:{number}: {what}")

        include = INCLUDE.match(line)
        if include and side == "engine" and include[1] == "game":
            report("the engine knows nothing of the game")
        elif include and side == "game" and path.suffix == ".h" and include[1] == "game" and room in LEVEL:
            if LEVEL.get(include[2], 0) > LEVEL[room]:
                report(f"a header of {room} includes one of {include[2]}; forward-declare, and include it in the .cpp")
        if side == "game":
            variable = LOCAL.match(line) or GLOBAL.match(line)
            if variable and not FIXED.search(variable["type"]) and not FIXED.search(variable["type"].split(" ")[0]):
                if "// outlives restarts" not in line:
                    report("a writable static; make it an engine::Static, or say '// outlives restarts' where it must")

print("\n".join(problems) or "All sources keep the rules.")
sys.exit(1 if problems else 0)
