#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/object.h"
#include "spell/words/word_list.h"

namespace quillbox::spelling {

// Tries every word that is one slip of the finger away from a misspelled one.
class TSuggestionsGenerator : public TObject {
 public:
  enum : unsigned { kInsertions = 1, kSwaps = 2, kDeletions = 4, kSubstitutions = 8, kSplits = 16, kAllTypes = 31 };
  using WordTest = std::function<bool(std::string_view)>;

  int GetLanguage() const { return language_; }
  virtual void SetLanguage(int language);  // its letters are tried from now on
  virtual void SetUseDefaultTypes(bool on);
  unsigned GetTypes() const { return types_; }
  virtual void SetTypes(unsigned types);

  // Appends to `list` until it holds one more than `maximum`; -1 is no limit to speak of.
  virtual void Generate(const std::string& word, int maximum, const WordTest& exists, Words& list);
  virtual void GenerateWithCase(const std::string& word, int maximum, const WordTest& exists, Words& list);

 protected:
  // Each is true when the list is full.
  virtual bool TryCandidate(std::string_view candidate);
  virtual bool TryInsertions();
  virtual bool TrySwaps(size_t distance);
  virtual bool TryDeletions();
  virtual bool TrySubstitutions();
  virtual bool TrySplits();

 private:
  bool TryLettersAt(std::string& candidate, size_t at);
  bool IsFull() const { return run_.list->size() > run_.maximum; }

  struct Run {
    std::string word, inner_letters, first_letters;
    size_t maximum = 0;
    const WordTest* exists = nullptr;
    Words* list = nullptr;
  } run_;
  int language_ = 0;
  std::string extra_letters_;
  bool use_default_types_ = true;
  unsigned types_ = kAllTypes;
};

}  // namespace quillbox::spelling
