"""The game as a child process that takes script steps one by one: what tools and tests play through."""
import json
import subprocess
import sys
import tempfile
from pathlib import Path

PROGRAM = Path(__file__).resolve().parent.parent / "build/flumeway"


def built(program):
    if not Path(program).exists():
        sys.exit(f"{program} is not there yet: `tools/setup && tools/build flumeway` makes it")
    return program


class Failure(Exception):
    """A step failed, or the game ended badly."""


class RunningGame:
    def __init__(self, *options, program=PROGRAM, draws=False, real_clock=False):
        self.log = tempfile.TemporaryFile("w+")
        mode = [] if real_clock else ["--offscreen" if draws else "--headless"]
        command = [built(program), *mode, "--script", "-", *options]
        self.process = subprocess.Popen([str(word) for word in command], text=True, stdin=subprocess.PIPE,
                                        stdout=subprocess.PIPE, stderr=self.log)

    def do(self, **step):
        """Runs one step, as in do(tap="Play", within=5), and gives the lines that it printed."""
        self.process.stdin.write(json.dumps(step) + "\n")
        self.process.stdin.flush()
        printed = []
        for line in self.process.stdout:
            if line == "ok\n":
                return printed
            if line.startswith("failed: "):
                raise Failure(f"{json.dumps(step)} {line.strip()}")
            printed.append(line)
        raise Failure(f"the game ended with {self.process.wait()} in {json.dumps(step)}")

    def state(self, name):
        return json.loads(self.do(print=name)[-1])

    def find(self, name):
        return next((control for control in self.state("controls") if control["name"] == name), None)

    def middle(self, control):
        """Where a person taps a control: the middle of what is seen of it."""
        if control["under"]:
            self.do(wait=0.5)  # what is on its way in or out may cover it for a moment
        if control["under"] and any(now["path"] == control["path"] and now["under"] for now in self.state("controls")):
            raise Failure(f"the invisible '{control['under']}' lies over the middle of {control['path']}")
        return control["place"]

    def logged(self, *levels):
        self.log.seek(0)
        return [line.strip() for line in self.log if line.startswith(levels)]

    def errors(self):
        return self.logged("error: ", "exception: ")

    def peak_bytes(self):
        """The most memory that it has had resident."""
        status = Path(f"/proc/{self.process.pid}/status").read_text()
        return 1024 * int(status.split("VmHWM:")[1].split()[0])

    def kill(self, once_written=False):
        """Ends it at once, or as soon as what it has saved is on disk."""
        if once_written:
            self.do(until="written")
        self.process.kill()
        self.process.wait()

    def quit(self):
        """Ends it as a player would, and gives the exit code."""
        self.process.stdin.close()
        return self.process.wait()
