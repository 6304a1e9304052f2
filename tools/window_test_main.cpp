// The main of every test program whose library has windows.
#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "platform/ui/forms.h"

int main(int argc, char** argv) {
  ::testing::InitGoogleTest(&argc, argv);
  quillbox::TApplication app(argc, argv);
  quillbox::SetFolders({"", "", quillbox::TempFolder()});  // the settings are not the user's
  return RUN_ALL_TESTS();
}
