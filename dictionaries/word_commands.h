#pragma once

#include <string>
#include <vector>

#include "dictionaries/suggestions.h"
#include "platform/ui/dialogs.h"
#include "workbench/workbench.h"

namespace quillbox {

// What the user can do to the study's dictionary and exclusion list, with the questions that
// belong to it. Every change is saved at once.
class WordCommands {
 public:
  explicit WordCommands(workbench::Workbench& workbench) : workbench_(workbench), study_(workbench.GetStudy()) {}

  // ---- Files. False when the user cancels. ----
  bool OpenFile(study::WordFile& file);
  bool NewFile(study::WordFile& file);
  void SaveFileAs(study::WordFile& file);
  // False: the user wants to save changes elsewhere first.
  bool MayClose() { return MayClose(study_.Dictionary()) && MayClose(study_.ExclusionList()); }

  // ---- Words from result tables. False when nothing has changed. ----
  bool AddToDictionary(const std::vector<std::string>& words);  // asks for the category
  bool RemoveFromDictionary(const std::vector<std::string>& words);
  bool AddToExclusionList(const std::vector<std::string>& entries);
  // Into the category with this path, without a question. Returns how many are new there.
  int AddToCategory(const std::string& path, const std::vector<std::string>& words, double weight = 1);
  bool HaveDictionary() {
    return HaveOpen(study_.Dictionary(), "categorization dictionary");
  }  // offers to make one

  // ---- Entries of the trees, which the caller has refreshed ----
  // Asks for words or a category, proposing `target` as their place. Returns where they went, or null.
  outline::TOutlineNodePlus* AddEntries(outline::TOutlineNodePlus* target);
  void AskForExclusionWords();
  void EditEntry(study::WordFile& file, outline::TOutlineNodePlus& entry);
  void DeleteEntry(study::WordFile& file, outline::TOutlineNodePlus& entry);
  void Suggest(outline::TOutlineNodePlus& entry,
               SuggestionKind kind);                  // the words that the user ticks join its category
  void EntryMoved(outline::TOutlineNodePlus& entry);  // takes the move back, and raises, when it cannot stand there

 private:
  bool AskForName(TFileDialog& dialog, const study::WordFile& file) const;
  bool AskForNewName(TSaveDialog& dialog, const study::WordFile& file) const;
  bool MayClose(study::WordFile& file);
  bool HaveOpen(study::WordFile& file, const std::string& kind);
  int AskAndAdd(bool word_mode, const std::string& text, outline::TOutlineNodePlus* target);
  bool EditExclusionWord(std::string& text) const;

  workbench::Workbench& workbench_;
  study::Study& study_;
  std::string target_;  // the path of the category that words went to last
};

}  // namespace quillbox
