#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace quillbox::study {

// What the host knows of a variable beyond its field.
struct TVariableInfo {
  std::string Name;
  std::string Label;
  std::string MissingCode;          // empty: none
  std::string RangeLow, RangeHigh;  // missing as well when kMissingRange is set
  unsigned Flags = 0;
  std::string LabelOwner;                                        // the variable whose value labels this one shares
  std::vector<std::pair<std::string, std::string>> ValueLabels;  // value and label
  static constexpr unsigned kMissingRange = 1;
};

// The first line of .STR, and the columns of the others: name, missing value, the ends of a range of missing
// values, 1 when that holds or 0, the variable whose labels it shares, its own label.
inline constexpr char kVariablesHeading[] = "[Quillbox variables 1]";
std::vector<std::string> ColumnsOfVariable(const std::string& line);

// The variable dictionary beside the data file: .STR with a line for each variable
// and .VLB with the value labels. Both may be missing: then every value shows
// itself and only an empty field is a missing value. Files of another form are left
// alone.
class VariableDictionary {
 public:
  // `texts` are the variables that hold texts: 1.1 and 1.10 are two values there.
  void Load(const std::string& data_file, const std::vector<std::string>& texts = {});

  const TVariableInfo* Find(const std::string& name) const;
  // Values and labels, its own or those of the variable whose labels it shares.
  const std::vector<std::pair<std::string, std::string>>& LabelsOf(const std::string& name) const;
  // The label of a value, found by its text, else by its number ("1.00" is 1) unless the variable
  // holds texts; the value itself when it has none.
  std::string GetValueLabel(const std::string& value, const std::string& name) const;
  // The values behind a label, which may group several; the text itself when it is no label.
  std::vector<std::string> GetRawValues(const std::string& label, const std::string& name) const;
  bool IsMissing(const std::string& value, const std::string& name) const;

 private:
  std::map<std::string, TVariableInfo> variables_;  // by upper-case name
  std::set<std::string> texts_;                     // likewise
};

}  // namespace quillbox::study
