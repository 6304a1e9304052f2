#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "study/study.h"
#include "study/testing/study_folder.h"

namespace quillbox::study {

// A study of one text, with word files that a test writes. It notes what the user is told and asked.
class WordFilesTest : public ::testing::Test {
 protected:
  void Open(const std::string& options) {
    study.reset();
    folder.WriteOptions(options);
    OpenAgain();
  }
  void OpenAgain() {
    study.reset();
    const auto note = [this](const std::string& text) {
      told.push_back(text);
      return keep_mine;
    };
    study = std::make_unique<Study>(folder.Line(), Questions{{}, note, note});
  }
  double Frequency(const std::string& word) {
    TProgress progress;
    study->Recount(progress);
    const TS_StringList& words = study->LastCount()->CountedWords();
    return words.GetValue(words.IndexOf(word), 1);
  }
  bool AddWord(
      const std::string& entry, const std::function<void()>& meanwhile = [] {}) {
    return study->Words().Edit(study->Dictionary(), [&] {
      outline::TOutlineTree& tree = study->Dictionary().Tree();
      tree.AddChild(*tree.GetItem(1), entry);
      meanwhile();
    });
  }
  void AddCategory(const std::string& name, const std::string& word) {
    study->Words().Edit(study->Dictionary(), [&] {
      outline::TOutlineTree& tree = study->Dictionary().Tree();
      tree.AddChild(*tree.AddChild(tree.Root(), name), word);
    });
  }

  const TableFolder folder{"TEXT,M,10,0;", {{"Dog, cat and owl in the caf\xE9"}}};
  const std::string pets = folder.InFolder("Pets.CAT");
  std::unique_ptr<Study> study;
  std::vector<std::string> told;
  bool keep_mine = false;
};

}  // namespace quillbox::study
