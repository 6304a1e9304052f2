"""Clicks on the window behind a modal one, on desktops of its own, and looks which is in front."""
import glob
import os
import shutil
import subprocess
import sys
import tempfile
import time
import unittest
from pathlib import Path

BUILD = Path(os.environ.get("QUILLBOX_BUILD") or Path(__file__).resolve().parents[2] / "build")
PACKAGES = {"Xvfb": "xvfb", "weston": "weston", "openbox": "openbox", "xdotool": "xdotool"}
SETTINGS = """[core]
idle-time=0
use-pixman=true
renderer=pixman
[shell]
panel-position=none
animation=none
startup-animation=none
"""
WIDTH, HEIGHT = 1024, 768


def missing_packages():
    missing = [package for program, package in PACKAGES.items() if not shutil.which(program)]
    if not glob.glob("/usr/lib/*/qt6/plugins/platforms/libqwayland*"):
        missing.append("qt6-wayland")
    return missing


class Desktop(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder = Path(folder.name)
        self.environment = {**os.environ, "XDG_RUNTIME_DIR": folder.name, "WAYLAND_DISPLAY": "desk"}
        reader, writer = os.pipe()
        self.start("Xvfb", "-displayfd", writer, "-screen", "0", f"{WIDTH}x{HEIGHT}x24", "-fbdir", folder.name,
                   pass_fds=[writer])
        self.environment["DISPLAY"] = ":" + os.read(reader, 9).decode().strip()
        self.empty = [0] * WIDTH * HEIGHT

    def start_program(self, platform):
        shutil.copytree(BUILD / "resources" / "sample", self.folder / "study")
        self.environment["QT_QPA_PLATFORM"] = platform
        self.start(BUILD / "quillbox", self.folder / "study" / "Neighbourhood.DBF", "LIKES", "/", "PLACE")
        return self.settled_screen(self.empty)

    def start(self, *command, **options):
        log = open(self.folder / "log", "a")
        self.addCleanup(log.close)
        process = subprocess.Popen([str(part) for part in command], env=self.environment, stdout=log, stderr=log,
                                   **options)
        self.addCleanup(process.wait)
        self.addCleanup(process.terminate)

    def hand(self, *command):
        subprocess.run(["xdotool", *map(str, command)], env=self.environment, check=True)

    def wait_for_window_manager(self):
        for _ in range(300):
            if subprocess.run(["xdotool", "get_desktop"], env=self.environment, capture_output=True).returncode == 0:
                return
            time.sleep(0.1)
        self.fail("No window manager answers")

    def screen(self):
        """The pixels, row by row."""
        file = (self.folder / "Xvfb_screen0").read_bytes()
        return memoryview(file)[-WIDTH * HEIGHT * 4:].cast("I")

    def settled_screen(self, before):
        """Once it differs from that one in more than a caret, and rests."""
        last = None
        for _ in range(90):
            time.sleep(1)
            now = self.screen()
            if last and self.changes(last, now) < 50 and (not before or self.changes(before, now) > 5000):
                return now
            last = now
        self.fail("Nothing happens: " + (self.folder / "log").read_text()[-2000:])

    @staticmethod
    def changes(one, other):
        return sum(a != b for a, b in zip(one, other))

    def press(self, *keys):
        before = self.screen()
        self.hand("key", *keys)
        return self.settled_screen(before)

    def check_front(self, main, modal):
        """What has come since the main window was alone stays in front of it when that is clicked."""
        filled = [i for i, (a, b) in enumerate(zip(self.empty, main)) if a != b]
        left, bottom = min(i % WIDTH for i in filled), filled[-1] // WIDTH
        self.hand("mousemove", left + 40, bottom - 25, "click", 1)
        clicked = self.settled_screen(None)
        window = [i for i, (a, b) in enumerate(zip(main, modal)) if a != b]
        self.assertGreater(sum(clicked[i] == modal[i] for i in window), len(window) * 0.8)

    def test_a_chart_on_wayland(self):
        (self.folder / "weston.ini").write_text(SETTINGS)
        self.start("weston", "--backend=x11-backend.so", f"--width={WIDTH}", f"--height={HEIGHT}", "--socket=desk",
                   f"--config={self.folder}/weston.ini")
        self.empty = self.settled_screen(self.empty)
        self.start_program("wayland")
        self.check_front(self.press("alt+t"), self.press("alt+c"))

    def test_a_text_with_its_spelling_dialog_on_x11(self):
        self.start("openbox")
        self.wait_for_window_manager()  # a window that is opened while it starts is never seen
        self.start_program("xcb")
        self.press("alt+k")
        main = self.press("Tab", "Tab", "space")
        self.press("alt+e")
        self.check_front(main, self.press("alt+c"))


if __name__ == "__main__":
    if missing := missing_packages():
        print("Skipped: it needs", *missing)
        sys.exit(77)
    unittest.main()
