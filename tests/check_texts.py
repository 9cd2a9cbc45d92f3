#!/usr/bin/env python3
"""What a script can find in the texts: a key that a language lacks or that nobody reads, a mission without a text, a
straight apostrophe, and a place where a line could end between a number and what belongs to it.

content/texts/README.md has the terms and the rules for translators.
"""
import json
import re
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent
TEXTS = ROOT / "content/texts/main"
# Keys that the game puts together: what comes before and after a name that stands elsewhere.
MADE = re.compile(r"(?:league|power_card)_(.+?)(?:_title|_desc)?|KNOCK_OUT_\d")
NUMBER = r"(?:\{[^}]*\}|\d)"
UNITS = r"(?:%|s|m|с|м|sn|dtk|วิ|ม\.|שנ׳|מ׳|ث|م)"
LOOSE_NUMBER = re.compile(rf"{NUMBER} {UNITS}(?=$|[\s.,:;!?])| \d|(?<!>) #?\{{\d\}}$")  # after markup: a caption

languages = {}  # by code: texts by key
for path in TEXTS.glob("*/*.json"):
    languages.setdefault(path.stem, {}).update(json.loads(path.read_text()))
english = languages["EN"]

sources = "\n".join(path.read_text() for folder in ("game", "content") for path in (ROOT / folder).rglob("*")
                    if path.suffix in (".cpp", ".h", ".json") and TEXTS.parent not in path.parents)
words = set(re.findall(r"\w+", sources))

problems = []
for key in english:
    made = MADE.fullmatch(key)
    if key not in words and f'"{key}"' not in sources and not (made and (not made[1] or made[1] in sources)):
        problems.append(f"{key}: nobody reads it")
missions = json.loads((ROOT / "content/missions/Catalogue.json").read_text())["_missionsSettings"]
problems += [f"{each['_missionId']}: this mission has no text" for each in missions if each["_missionId"] not in english]
for code, texts in sorted(languages.items()):
    isRegion = code.split("-")[0] in languages and "-" in code  # what it leaves out comes from its base
    problems += [f"{code}: {key} is missing" for key in english if not isRegion and key not in texts]
    problems += [f"{code}: {key} has no English text" for key in texts if key not in english]
    for key, text in texts.items():
        if LOOSE_NUMBER.search(text):
            problems.append(f"{code}: {key} needs a no-break space (\\u00a0) beside the number: {text}")
        if "'" in text:
            problems.append(f"{code}: {key} has a straight apostrophe: {text}")

print("\n".join(problems) or "The texts are whole.")
sys.exit(bool(problems))
