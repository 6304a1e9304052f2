#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/object.h"
#include "spell/user/word_table.h"

namespace quillbox::spelling {

// The words that a user has taught the checker: those to accept, those never to accept, and those
// to replace. It reads its file at the first use. Changes are merged into what the file holds when
// they are saved, so two programs can add to it at once.
class TCustomDictionary : public TObject {
 public:
  ~TCustomDictionary() override;  // saves

  // Not taken when the file is something else, is damaged, or is missing and cannot be made.
  // Without a name it lives in memory only.
  const std::string& GetFileName() const { return file_name_; }
  virtual void SetFileName(const std::string& name);
  bool GetActive() const { return active_; }
  virtual void SetActive(bool active);  // off: saves and forgets, unless the save fails
  bool GetModified() const { return modified_; }
  void SetModified();

  // False when it could not be written: the changes are kept then, and SaveError says why.
  virtual bool Save();
  const std::string& SaveError() const { return save_error_; }
  void SaveToFile(const std::string& name);  // raises
  void Refresh();                            // takes in what others have saved

  bool IsIgnored(std::string_view word) { return Find(EntryKind::Ignore, word).has_value(); }
  bool IsExcluded(std::string_view word) { return Find(EntryKind::Exclude, word).has_value(); }
  bool GetAutoCorrectReplacement(std::string_view word, std::string& replacement);
  bool Holds(std::string_view word) { return Table().FindEntry(word).has_value(); }  // in any kind

  bool AddIgnore(const std::string& word) { return Apply({EntryKind::Ignore, true, word, {}}); }
  bool AddExclude(const std::string& word) { return Apply({EntryKind::Exclude, true, word, {}}); }
  bool AddAutoCorrect(const std::string& word, const std::string& replacement) {
    return Apply({EntryKind::AutoCorrect, true, word, replacement});
  }
  bool RemoveIgnore(const std::string& word) { return Apply({EntryKind::Ignore, false, word, {}}); }
  bool RemoveExclude(const std::string& word) { return Apply({EntryKind::Exclude, false, word, {}}); }
  bool RemoveAutoCorrect(const std::string& word) { return Apply({EntryKind::AutoCorrect, false, word, {}}); }
  void Clear();

  // Indexes outside give empty texts.
  int GetIgnoreCount() { return Table().Count(EntryKind::Ignore); }
  int GetExcludeCount() { return Table().Count(EntryKind::Exclude); }
  int GetAutoCorrectCount() { return Table().Count(EntryKind::AutoCorrect); }
  std::string GetIgnoreWord(int index) { return std::string(At(EntryKind::Ignore, index).word); }
  std::string GetExcludeWord(int index) { return std::string(At(EntryKind::Exclude, index).word); }
  void GetAutoCorrect(int index, std::string& word, std::string& replacement);

 private:
  struct Change {
    EntryKind kind;
    bool adds;
    std::string word, replacement;
    bool ApplyTo(WordTable& table) const;
  };
  static bool CheckFile(const std::string& name);
  WordTable& Table() {
    if (!active_) SetActive(true);
    return table_;
  }
  std::optional<Entry> Find(EntryKind kind, std::string_view word);
  Entry At(EntryKind kind, int index) { return Table().At(kind, index).value_or(Entry{kind, {}, {}}); }
  bool Apply(Change change);
  void MergeWithFile();
  void WriteFile();

  std::string file_name_;
  bool active_ = false;
  bool modified_ = false;
  WordTable table_;
  std::string bytes_seen_;   // what the file held when it was last read or written
  std::vector<Change> log_;  // since then, in their order
  std::string save_error_;
};

}  // namespace quillbox::spelling
