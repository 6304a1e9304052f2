// Word files that come, go and change elsewhere while she ticks, opens and edits them, against a plain model.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <optional>
#include <random>
#include <set>

#include "platform/base/numbers.h"
#include "study/study.h"
#include "study/testing/study_folder.h"

using namespace quillbox;
using namespace quillbox::study;

namespace {

using Words = std::set<std::string>;

class WordFilesModel : public ::testing::Test {
 protected:
  // What one of the two should be like.
  struct Model {
    WordFile::Kind kind;
    Words known;  // those of the texts that it may hold
    std::string name;
    bool wanted = true;              // her choice
    std::optional<Words> tree = {};  // once the file was read
    bool lost = false;
    std::map<std::string, std::optional<Words>> disk = {};  // without a value: damaged

    bool TakesPart() const { return wanted && tree && !lost; }
  };

  bool Chance(int of) { return std::uniform_int_distribution(1, of)(random) == 1; }
  template <class Items>
  auto Any(const Items& items) {
    return *std::next(items.begin(), std::uniform_int_distribution<long>(0, std::ssize(items) - 1)(random));
  }
  bool IsDictionary(const Model& model) const { return model.kind == WordFile::Kind::Dictionary; }
  WordFile& FileOf(const Model& model) {
    return IsDictionary(model) ? study->Dictionary() : study->ExclusionList();
  }

  bool IsOutside(const std::string& name) const { return !name.starts_with(folder.folder); }
  bool MayUse(const std::string& name, bool after_all = false) {
    if (!IsOutside(name) || !FileExists(name)) return true;
    const auto known = agreed.find(name);
    if (known != agreed.end() && (known->second || !after_all)) return known->second;
    return agreed[name] = answer;
  }
  void Read(Model& model) {
    const auto file = model.disk.find(model.name);
    model.tree = file != model.disk.end() && MayUse(model.name) ? file->second : std::nullopt;
    model.lost = false;
  }
  void Refresh(Model& model) {
    if (!model.tree) return;
    const auto file = model.disk.find(model.name);
    model.lost = file == model.disk.end() || !file->second;
    if (!model.lost) model.tree = file->second;
  }

  // ---- What may happen ----
  void SomebodyWrites(Model& model, const std::string& name) {
    Words words;
    for (const std::string& word : model.known)
      if (Chance(2)) words.insert(word);
    std::string text = IsDictionary(model) ? "PETS\r\n" : "";
    for (const std::string& word : words) text += IsDictionary(model) ? "\t" + word + " (1)\r\n" : word + "\r\n";
    const bool damaged = Chance(5);
    std::ofstream(name) << (damaged ? "PETS\r\n\tDOG (1)\r\n\t\t\tDOG (1)\r\n"
                                    : text);  // the study judges SaveFile
    model.disk[name] = damaged ? std::nullopt : std::optional(words);
  }
  void SomebodyDeletes(Model& model, const std::string& name) {
    if (model.disk.erase(name) > 0) DeleteFile(name);
  }
  void SheClicksTheBox(Model& model) {
    const bool on = !model.TakesPart();
    study->Words().Switch(FileOf(model), on);
    if (on && !model.tree && MayUse(model.name, true)) Read(model);
    model.wanted = on && model.tree;  // one that is still away is given up
  }
  void SheOpens(Model& model, const std::string& name) {
    if (!FileExists(name)) return;
    study->Words().Open(FileOf(model), name);
    if (IsOutside(name)) agreed[name] = true;
    if (!model.disk[name]) return;
    model.name = name;
    Read(model);
    model.wanted = true;
  }
  void SheAdds(Model& model, const std::string& word) {
    Refresh(model);
    if (!model.tree || model.tree->contains(word)) return;
    if (IsDictionary(model)) {
      outline::TOutlineTree& tree = study->Dictionary().Tree();
      EXPECT_TRUE(
          study->Words().Edit(study->Dictionary(), [&] { tree.AddChild(*tree.GetItem(1), word + " (1)"); }));
      study->ChangeOptions([](Options& options) { options.SubstitutionActive = true; });
    } else {
      EXPECT_EQ(study->AddToExclusionList({word}), 1);
    }
    model.tree->insert(word);
    model.disk[model.name] = model.tree;
    model.wanted = true;
  }
  void TheStudyIsOpenedAgain(bool by_somebody_else) {
    if (study) study->SaveOptions();
    study.reset();
    if (by_somebody_else) {
      SetFolders({folder.InFolder("program" + std::to_string(++programs)), folder.InFolder("installed"),
                  folder.InFolder("settings")});
      agreed.clear();
    }
    const auto ask = [this](const std::string& question) {
      return answer || question.find("Do you want to use ") == question.npos;
    };
    study = std::make_unique<Study>(folder.Line(), Questions{{}, ask, {}});
    for (Model* model : {&dictionary, &list}) Read(*model);
  }

  void Compare() {
    TProgress progress;
    study->Recount(progress);
    for (Model* model : {&dictionary, &list}) Refresh(*model);
    const TS_StringList& words = study->LastCount()->CountedWords();
    const auto frequency = [&](const std::string& word) { return words.GetValue(words.IndexOf(word), 1); };
    EXPECT_EQ(frequency("PETS"), dictionary.TakesPart() ? std::ssize(*dictionary.tree) : 0);
    for (const std::string& word : list.known)
      EXPECT_EQ(frequency(word), !list.TakesPart() || !list.tree->contains(word)) << word;
    for (const Model* model : {&dictionary, &list}) {
      EXPECT_EQ(study->Words().TakesPart(FileOf(*model)), model->TakesPart());
      EXPECT_EQ(FileOf(*model).Name(), model->name);
      EXPECT_EQ(FileOf(*model).IsOpen(), model->tree.has_value());
    }
  }

  const TableFolder folder{"TEXT,M,10,0;", {{"ant bee cat dog owl pig rat yak"}}};
  const std::string elsewhere = TempFileName("elsewhere", "");
  Model dictionary{WordFile::Kind::Dictionary, {"ANT", "BEE", "CAT", "DOG"}, folder.InFolder("Own.CAT")};
  Model list{WordFile::Kind::ExclusionList, {"OWL", "PIG", "RAT", "YAK"}, folder.InFolder("Own.EXC")};
  std::map<std::string, bool> agreed;  // to use what lies elsewhere
  bool answer = false;
  int programs = 0;
  std::minstd_rand random;
  std::unique_ptr<Study> study;
};

}  // namespace

TEST_F(WordFilesModel, WhateverHappensToThemEachTakesPartWhenSheWantsItAndItIsThere) {
  ForceDirectories(elsewhere);
  folder.WriteOptions("Category List=Own.CAT\r\nExclusion List=Own.EXC\r\n");
  for (Model* model : {&dictionary, &list}) SomebodyWrites(*model, model->name);
  TheStudyIsOpenedAgain(true);
  std::string story;
  for (int step = 0; step < 400 && !HasFailure(); ++step) {
    answer = Chance(2);
    Model& model = Chance(2) ? dictionary : list;
    const std::string extension = IsDictionary(model) ? ".CAT" : ".EXC";
    const std::string file =
        Any(std::vector{folder.InFolder("Own" + extension), folder.InFolder("Other" + extension),
                        JoinPath(elsewhere, "Far" + extension)});
    const std::string word = Any(model.known);
    const int event = std::uniform_int_distribution(0, 6)(random);
    story = Format("%d: %d %s %s %d", {step, event, file, word, answer});
    switch (event) {
      case 0: SomebodyWrites(model, file); break;
      case 1: SomebodyDeletes(model, Chance(2) ? file : model.name); break;
      case 2: SheClicksTheBox(model); break;
      case 3: SheOpens(model, file); break;
      case 4: SheAdds(model, word); break;
      default: TheStudyIsOpenedAgain(event == 5);
    }
    Compare();
  }
  EXPECT_FALSE(HasFailure()) << story;
}
