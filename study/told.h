#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "study/options_file.h"

namespace quillbox::study {

// What the user has been told, so that nothing is said twice. A condition holds for some things, as "without a
// weight" for the entry CAT. It is told when it arises for one, and forgotten when it ends, so that it is told
// again when it comes back.
//
//   if (const Told::Things news = told_.News(Told::GoneCode, codes); !news.empty()) Notice(...);
class Told {
 public:
  enum Condition {
    // The study remembers these.
    TextsInDoubt,
    EntryWithoutEffect,
    ElidedWord,
    RowOfNameAlone,
    LostLettersInDictionary,
    LostLettersInExclusionList,
    // Each session begins with these anew.
    StemmingTrouble,
    UnsavedWordFile,
    DamagedMemo,
    GoneCode,
  };
  using Things = std::set<std::string>;

  explicit Told(const OptionsFile& file);
  void Write(OptionsFile& file) const;

  const Things& Known(Condition condition) { return things_[condition]; }
  // It holds for these things and no others. Returns those that the user does not know of yet.
  Things News(Condition condition, const Things& all);
  // It holds for this one too. True when it is news.
  bool IsNews(Condition condition, const std::string& thing) { return things_[condition].insert(thing).second; }
  void Ended(Condition condition, const std::string& thing) { things_[condition].erase(thing); }
  void Ended(Condition condition, const std::function<bool(const std::string&)>& for_thing);

  // Has it ever been looked at? Forget() brings that back.
  bool Knows(Condition condition) const { return things_.contains(condition); }
  void Forget(Condition condition) { things_.erase(condition); }

 private:
  std::map<Condition, Things> things_;
};

}  // namespace quillbox::study
