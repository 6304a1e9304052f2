#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "study/options_file.h"

namespace quillbox::study {

// The lists that the last count of a study was made with. They lie elsewhere: others may change them, and they stay
// behind when the study is passed on. The study stores them, so that the next count can tell what differs.
class CountedLists {
 public:
  enum List { ExclusionList, StemmingExceptions, Sum };  // the last one of both word lists
  using Lines = std::set<std::string>;
  struct Difference {
    std::vector<std::string> gone, come;
    bool Any() const { return !gone.empty() || !come.empty(); }
  };

  explicit CountedLists(const OptionsFile& file);
  void Write(OptionsFile& file) const;

  // The next count is made with these. Against the last one; a first count differs in nothing.
  Difference Replace(List list, Lines now);
  // The user has changed this herself, which is no news.
  void Follow(List list, const Lines& before, const Lines& after);

 private:
  static Difference Between(const Lines& before, const Lines& after);
  std::map<List, Lines> lists_;
};

}  // namespace quillbox::study
