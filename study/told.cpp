#include "study/told.h"

#include <algorithm>

namespace quillbox::study {

constexpr const char* kToldKey = "Told about texts";

// Studies once stored words of all these lists, which must not be passed on.
Told::Told(OptionsFile& study) : study_(study) {
  for (const char* key : {"Told about entries", "Told about apostrophes", "Told about names",
                          "Told about namesakes", "Category List losses", "Exclusion List losses",
                          "Exclusion List counted", "Stemming exceptions counted", "Word lists counted"})
    study_.Remove(key);
}

bool Told::IsNewsOfStudy(const std::string& thing) {
  std::vector<std::string> told = study_.ReadList(kToldKey);
  if (std::ranges::find(told, thing) != told.end()) return false;
  told.push_back(thing);
  study_.WriteList(kToldKey, told);
  return true;
}

}  // namespace quillbox::study
