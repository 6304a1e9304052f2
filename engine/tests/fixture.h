#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/engine.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox {

// An engine with files of its own for each test.
class EngineTest : public ::testing::Test {
 protected:
  EngineTest() {
    folder_ = JoinPath(TempFolder(), ::testing::UnitTest::GetInstance()->current_test_info()->name());
    ForceDirectories(JoinPath(folder_, "Proof"));
    SetFolders({folder_, folder_, folder_});
  }
  ~EngineTest() override { SetFolders({}); }

  std::string Write(const std::string& name, const std::string& contents) const {
    SaveFile(JoinPath(folder_, name), contents);
    return JoinPath(folder_, name);
  }
  void UseDictionary(const std::string& lines) {
    engine_.Options.ChangeL = Write("test.cat", lines);
    engine_.Options.SubstitutionActive = true;
  }
  void UseExclusion(const std::string& lines) {
    engine_.Options.ExclusionL = Write("test.exc", lines);
    engine_.Options.ExclusionActive = true;
  }
  void UseStemming(const std::string& rules) {
    Write("Proof/Test.lem", rules);
    engine_.Options.StemmingList = "Test";
    engine_.Options.StemmingActive = true;
  }

  // "CAT 2 DOG 1": the texts with a statistic, in the order of the list.
  static std::string Show(const TS_StringList& list, int statistic = 1) {
    std::string text;
    for (int i = 0; i < list.GetCount(); ++i)
      text += (i ? " " : "") + list[i] + " " + FloatToStr(list.GetValue(i, statistic));
    return text;
  }
  std::string Count(const std::vector<std::string>& texts) {
    MemoryCaseSource cases(texts);
    engine_.CountWords(cases, progress_);
    return Show(engine_.CountedWords);
  }

  std::string folder_;
  Engine engine_;
  TProgress progress_;
};

}  // namespace quillbox
