#pragma once

#include <set>
#include <string>

#include "study/options_file.h"

namespace quillbox::study {

// What the user has been told of data that may be lost, so that no notice comes again and again. All else that
// holds is shown beside the results for as long as it does.
class Told {
 public:
  explicit Told(OptionsFile& study);

  // What would come at every start is said once for a study, which stores this.
  bool IsNewsOfStudy(const std::string& thing);
  // The rest comes once in a session, and again when it has ended meanwhile.
  bool IsNews(const std::string& thing) { return things_.insert(thing).second; }
  void Ended(const std::string& thing) { things_.erase(thing); }

 private:
  OptionsFile& study_;
  std::set<std::string> things_;
};

}  // namespace quillbox::study
