"""A short slice of each way of tools/break, from a save of a few races."""
import subprocess
import sys
import tempfile
from pathlib import Path

TOOLS = Path(__file__).resolve().parent.parent / "tools"
program, is_sanitized = sys.argv[1], sys.argv[2] == "1"

with tempfile.TemporaryDirectory() as save:
    subprocess.run([TOOLS / "career", "--days", "1", "--races", "3", "--data", save, "--program", program], check=True)
    for way in (["taps", "--seeds", "1", "--minutes", "2"],
                ["keys", "--only", "^(Cup|Currency|PowerTiers|Race).* (huge|cut)$", "--together", "100"],
                ["fields", "--only", "MaxQuantityPerRace -1"]):
        subprocess.run([TOOLS / "break", *way, "--save", save, "--date", "2026-01-16T12:00:00", "--program", program,
                        *(["--memory", "0"] if is_sanitized else [])], check=True)
