"""The guards themselves: that they catch what they are there for."""
import os
import subprocess
import tempfile
import unittest
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
LIBRARIES = "base base\nui platform/ui base\nspell spell base\nspell_ui spell/ui spell ui\napp app spell_ui\n"


def run(*command):
    return subprocess.run([str(part) for part in command], capture_output=True, text=True)


class Guards(unittest.TestCase):
    def setUp(self):
        folder = tempfile.TemporaryDirectory()
        self.addCleanup(folder.cleanup)
        self.folder = Path(folder.name)

    def test_includes_follow_the_layers(self):
        (self.folder / "libraries.txt").write_text(LIBRARIES)
        for source, header, allowed in [
            ("app/a.cpp", '"base/b.h"', True),
            ("base/b.h", '"app/a.h"', False),
            ("spell/s.cpp", '"spell/ui/dialog.h"', False),
            ("spell/s.cpp", '"platform/ui/forms.h"', False),
            ("spell/ui/s.cpp", '"platform/ui/forms.h"', True),
            ("spell/s.cpp", '"../app/a.h"', False),
            ("platform/ui/src/u.cpp", "<QtCore/QtCore>", True),
            ("platform/ui/forms.h", "<QWidget>", False),
            ("app/a.cpp", '"platform/ui/src/bridge.h"', False),
            ("app/a.cpp", '"app/tests/study.h"', False),
            ("app/pages/a.cpp", '"app/main_form/main_form.h"', False),
            ("app/bench/a.cpp", '"benchmark/bench.h"', True),
        ]:
            with self.subTest(source=source, header=header):
                file = self.folder / source
                file.parent.mkdir(parents=True, exist_ok=True)
                file.write_text(f"#include {header}\n")
                result = run(ROOT / "scripts/check_includes.py", self.folder, self.folder)
                file.unlink()
                self.assertEqual((result.returncode == 0, result.stderr), (allowed, ""), result.stdout)

    def test_a_checkout_may_have_an_odd_name_and_be_moved(self):
        names = [self.folder / "c++" / "tests" / name for name in ("quillbox (1)", "my quillbox")]
        names[0].mkdir(parents=True)
        for entry in ROOT.iterdir():
            if entry.name != "build" and not entry.name.startswith("."):
                self.assertEqual(run("cp", "-rs", entry, names[0]).returncode, 0)

        def tests(build):
            return [line for line in run("ctest", "--test-dir", build, "-N").stdout.splitlines() if "Test  " in line]

        self.assertTrue(tests(os.environ["QUILLBOX_BUILD"]))
        for folder in names:
            if not folder.exists():
                names[0].rename(folder)
            prepared = run("bash", "-c", 'source "$0/scripts/prepare.sh"; configure build; build help', folder)
            self.assertEqual(prepared.returncode, 0, prepared.stdout + prepared.stderr)
            self.assertEqual(tests(folder / "build"), tests(os.environ["QUILLBOX_BUILD"]))

    def test_the_installed_program_has_its_resources_and_leaves_what_is_hers(self):
        hers = [self.folder / "share" / file for file in
                ("quillbox/Dict/Default.exc", "quillbox/Proof/English.lex", "doc/quillbox/sample/Neighbourhood.CAT")]
        for again in (False, True):
            installed = run("cmake", "--install", os.environ["QUILLBOX_BUILD"], "--prefix", self.folder)
            self.assertEqual(installed.returncode, 0, installed.stderr)
            self.assertTrue((self.folder / "share/doc/quillbox/sample/Neighbourhood.DBF").is_file())
            for file in hers:
                if again:
                    self.assertEqual(file.read_text(), "HERS")
                file.parent.mkdir(exist_ok=True)
                file.write_text("HERS")
        self.assertIn("DATAFILE", run(self.folder / "bin/quillbox", "--help").stdout.upper().replace(" ", ""))
        for file in ("Proof/English.lem", "Lists/Default.exc"):
            self.assertTrue((self.folder / "share/quillbox" / file).is_file())


if __name__ == "__main__":
    unittest.main()
