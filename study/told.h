#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "study/options_file.h"

namespace quillbox::study {

// What the user has been told, so that nothing is said twice. A condition holds for some things, as "without a
// weight" for the entry CAT. It is told when it arises for one, and forgotten when it ends, so that it is told
// again when it comes back.
//
//   if (const std::vector<std::string> news = told_.News(Told::GoneCode, codes); !news.empty()) Notice(...);
class Told {
 public:
  enum Condition {
    // The study remembers these.
    TextsInDoubt,
    EntryWithoutEffect,
    ElidedWord,
    RowOfNameAlone,
    RowOfNamesakes,
    LostLettersInDictionary,
    LostLettersInExclusionList,
    // Also the lists that its last count was made with. They lie elsewhere: others may change them, and they stay
    // behind when the study is passed on.
    ExclusionListCounted,
    StemmingExceptionsCounted,
    WordListsCounted,  // a sum of both
    // Each session begins with these anew.
    StemmingTrouble,
    UnsavedWordFile,
    DamagedMemo,
    GoneCode,
  };
  using Things = std::set<std::string>;

  explicit Told(const OptionsFile& file);
  void Write(OptionsFile& file) const;

  // It holds for these things and no others. Returns those that the user does not know of yet.
  std::vector<std::string> News(Condition condition, const Things& all);
  // It holds for this one too. True when it is news.
  bool IsNews(Condition condition, const std::string& thing) { return things_[condition].insert(thing).second; }
  void Ended(Condition condition, const std::string& thing) { things_[condition].erase(thing); }
  void Ended(Condition condition, const std::function<bool(const std::string&)>& for_thing);

  void Forget(Condition condition) { things_.erase(condition); }  // as if it had never been looked at

  // ---- Lists of the last count ----
  using Lines = std::vector<std::string>;
  struct Difference {
    Lines gone, come;
  };
  // The next count is made with this one. A first count differs in nothing.
  Difference Replace(Condition list, const Lines& now);
  // The user has changed this herself, which is no news.
  void Follow(Condition list, const Lines& before, const Lines& after);

 private:
  std::map<Condition, Things> things_;
};

}  // namespace quillbox::study
