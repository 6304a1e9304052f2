#!/usr/bin/env python3
"""Fails when a source includes what its folder may not use.

    scripts/check_includes.py BUILD_FOLDER [ROOT]

The libraries, their folders and their USES are read from BUILD_FOLDER/libraries.txt, which
CMakeLists.txt writes. Sources outside every library (programs, the gallery) may use them all.
"""
import re
import sys
from pathlib import Path

INCLUDE = re.compile(r'^\s*#\s*include\s*([<"])([^>"]+)[>"]')
QT_HEADER = re.compile(r"Q[A-Zt]|q\w+\.h$")
QT_FOLDER = "platform/ui/src/"
MAIN_FORM = "app/main_form/"
CHECKS = {"tests", "bench", "fuzz"}


class Libraries:
    def __init__(self, listing):
        self.folder, self.reach = {}, {}
        for line in listing.splitlines():
            name, folder, *uses = line.split()
            self.folder[name] = folder + "/"
            # A library may only use those listed before it, so there can be no circle.
            late = [used for used in uses if used not in self.reach]
            if late:
                sys.exit(f"CMakeLists.txt: {name} uses {late[0]}, which must be listed before it")
            self.reach[name] = {name}.union(*(self.reach[used] for used in uses))

    def owner(self, path):
        holders = [name for name, folder in self.folder.items() if path.startswith(folder)]
        return max(holders, key=lambda name: len(self.folder[name]), default=None)


def is_check(path):
    return not CHECKS.isdisjoint(path.split("/")[:-1])


def complaint(libraries, source, header, quoted):
    if not quoted:
        outside = QT_HEADER.match(header) and not source.startswith(QT_FOLDER)
        return f"only {QT_FOLDER} may include Qt" if outside else None
    if ".." in header.split("/"):
        return "name headers by their path from the project's root"
    if header.startswith(QT_FOLDER) and not source.startswith(QT_FOLDER):
        return f"the headers of {QT_FOLDER} are private to it"
    if is_check(header) and not is_check(source):
        return "the program may not include what belongs to its tests"
    if is_check(source):
        return None  # what a test may use, its linking decides
    if header.startswith(MAIN_FORM) and not source.startswith((MAIN_FORM, "app/main/")):
        return "no window knows the main form; ask the Workbench"
    user, used = libraries.owner(source), libraries.owner(header)
    if user and used and used not in libraries.reach[user]:
        return f"{user} may not use {used}; see USES in CMakeLists.txt"
    if user and not used:
        return f"{user} may not use what lies outside the libraries"
    return None


def sources(root):
    for folder in sorted(root.iterdir()):
        if folder.is_dir() and folder.name != "build" and not folder.name.startswith("."):
            yield from sorted(file for file in folder.rglob("*") if file.suffix in (".cpp", ".h"))


def main():
    if len(sys.argv) not in (2, 3):
        sys.exit(__doc__)
    root = Path(sys.argv[2]) if len(sys.argv) == 3 else Path(__file__).resolve().parent.parent
    libraries = Libraries((Path(sys.argv[1]) / "libraries.txt").read_text())
    failed = False
    for file in sources(root):
        source = file.relative_to(root).as_posix()
        for number, line in enumerate(file.read_text(errors="replace").splitlines(), 1):
            found = INCLUDE.match(line)
            reason = found and complaint(libraries, source, found[2], found[1] == '"')
            if reason:
                print(f"{source}:{number}: {found[2]}: {reason}")
                failed = True
    return 1 if failed else 0


if __name__ == "__main__":
    sys.exit(main())
