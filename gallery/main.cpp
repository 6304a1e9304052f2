// The gallery: every control and every drawing primitive, to look at.
//   gallery                                  opens the window
//   gallery --screenshot FOLDER [--scale 2]  writes a PNG of every page and ends
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "gallery/pages.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/testing.h"

namespace {

using namespace quillbox;

int TakeScreenshots(Gallery& gallery, const std::string& folder) {
  if (!ForceDirectories(folder)) {
    std::fprintf(stderr, "Cannot make the folder %s\n", folder.c_str());
    return 1;
  }
  gallery.Show();
  for (int i = 0; i < gallery.PageCount(); ++i) {
    gallery.ShowPage(i);
    testing::ProcessEvents();
    std::string name = Format("%.2d-%s.png", {i + 1, LowerCase(gallery.Title(i))});
    std::replace(name.begin(), name.end(), ' ', '-');
    testing::SaveScreenshot(gallery, JoinPath(folder, name));
    std::printf("%s\n", name.c_str());
  }
  return 0;
}

}  // namespace

int main(int argc, char** argv) {
  std::string folder;
  for (int i = 1; i + 1 < argc; i += 2) {
    if (!std::strcmp(argv[i], "--screenshot"))
      folder = NameFromSystem(argv[i + 1]);
    else if (!std::strcmp(argv[i], "--scale"))
      setenv("QT_SCALE_FACTOR", argv[i + 1], 1);
  }
  std::string why;
  if (!TApplication::DisplayAvailable(why)) {
    std::fprintf(stderr, "%s\n", why.c_str());
    return 1;
  }
  TApplication app(argc, argv);
  Gallery gallery;
  AddAllPages(gallery);
  gallery.ShowPage(0);
  return folder.empty() ? app.Run(gallery) : TakeScreenshots(gallery, folder);
}
