#include <gtest/gtest.h>

#include "platform/ui/forms.h"

int main(int argc, char** argv) {
  ::testing::InitGoogleTest(&argc, argv);
  quillbox::TApplication app(argc, argv);
  return RUN_ALL_TESTS();
}
