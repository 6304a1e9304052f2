#include "study/data/data_file.h"

#include <gtest/gtest.h>

#include <fstream>
#include <utility>

#include "platform/base/progress.h"
#include "platform/data/engine/engine_api.h"
#include "study/testing/study_folder.h"

namespace quillbox::study {
namespace {

// Another program, which asks for no lock, gives the last case another group.
void WriteElsewhere(const StudyFolder& folder) {
  const auto place = static_cast<std::streamoff>(ReadFile(folder.DataFileName()).rfind("B"));
  std::fstream(folder.DataFileName(), std::ios::in | std::ios::out | std::ios::binary).seekp(place).put('X');
}

class WritingProgress : public TProgress {
 public:
  explicit WritingProgress(const StudyFolder& folder) : folder_(folder) {}
  void Percent(double) override {
    if (!std::exchange(written_, true)) WriteElsewhere(folder_);
  }

 private:
  bool written_ = false;
  const StudyFolder& folder_;
};

// In the same instant as this program reads or writes: neither may pass for its own.
TEST(DataFileTest, AnotherProgramsChangeIsNoticedWheneverItComes) {
  const TableFolder folder("GROUP,C,1,0;TEXT,M,10,0;", TableFolder::Rows(300, {"B", "Busy bees"}));
  for (const char* variable : {"GROUP", "TEXT"}) {
    for (const bool meanwhile : {false, true}) {
      DataFile data(folder.Line());
      data.Write([&] {
        data.Table1().Edit();
        data.Table1().FieldByName(variable).SetAsString(meanwhile ? "D" : "C");
        data.Table1().Post();
        if (meanwhile) WriteElsewhere(folder);
      });
      data.SettleChanges();
      EXPECT_EQ(data.ChangedOutside(), meanwhile) << variable;
    }
  }
  WritingProgress progress(folder);
  AdsSetProgress(&progress);
  DataFile data(folder.Line());
  AdsSetProgress(nullptr);
  EXPECT_TRUE(data.ChangedOutside());
}

}  // namespace
}  // namespace quillbox::study
