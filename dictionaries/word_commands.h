#pragma once

#include <functional>
#include <string>
#include <vector>

#include "dictionaries/suggestions.h"
#include "platform/ui/dialogs.h"
#include "study/words/category_tree.h"
#include "workbench/workbench.h"

namespace quillbox {

// More words or entries at once come from a slip, as with Ctrl+A.
inline constexpr size_t kMostUnasked = 20;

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
  bool AddToExclusionList(const std::vector<std::string>& rows) {
    return !rows.empty() && ConfirmExclusion(rows) && Exclude(rows);
  }
  // Without a question. Raises when the category is no longer there. Returns how many are new in it.
  int AddToCategory(study::EntryRef category, const std::vector<std::string>& words, double weight = 1);
  bool HaveDictionary() {
    return HaveOpen(study_.Dictionary(), "categorization dictionary");
  }  // offers to make one

  // ---- Entries of the trees. The files are read again first; an entry that has gone is left alone. ----
  bool IsStillThere(study::EntryRef entry);  // says so when it is not
  // Asks for words or a category, proposing the place of `target`. Returns where they went, or null.
  outline::TOutlineNodePlus* AddEntries(outline::TOutlineNodePlus* target);
  std::string AskForExclusionWords();  // returns the first of them when any is new there
  void EditEntry(study::WordFile& file, outline::TOutlineNodePlus& entry);
  void DeleteEntries(study::WordFile& file, const std::vector<outline::TOutlineNodePlus*>& entries);
  // The words that the user ticks join its category.
  void Suggest(outline::TOutlineNodePlus& entry, SuggestionKind kind);
  // Nothing stands in a word, only beside it. Raises when the entry cannot stand there; false: it has not moved.
  bool MoveEntry(outline::TOutlineNodePlus& entry, outline::TOutlineNodePlus& place, outline::TAttachMode mode);

 private:
  bool AskForName(TFileDialog& dialog, const study::WordFile& file, const std::string& beside) const;
  bool AskForNewName(TSaveDialog& dialog, const study::WordFile& file) const;
  bool MayClose(study::WordFile& file);
  bool HaveOpen(study::WordFile& file, const std::string& kind);
  int AskAndAdd(bool word_mode, const std::string& text, outline::TOutlineNodePlus* target);
  // `put` returns the category, and how many entries are new in it; so does this.
  int Add(const std::function<outline::TOutlineNodePlus&(int& added)>& put);
  std::string RemarkOn(std::string typed) const;
  bool ConfirmRemoval(const std::vector<outline::TOutlineNodePlus*>& entries) const;
  // Of the exclusion list (exclusion_commands.cpp).
  bool ConfirmExclusion(const std::vector<std::string>& rows) const;
  bool Exclude(const std::vector<std::string>& words);
  void EditExclusionWord(outline::TOutlineNodePlus& entry);
  // False, and the status line says why, when one of the entries has gone or the edit does not stand.
  bool Edit(study::WordFile& file, const std::vector<study::EntryRef>& entries, const std::function<void()>& edit);

  workbench::Workbench& workbench_;
  study::Study& study_;
  study::EntryRef target_;  // the category that words went to last
};

}  // namespace quillbox
