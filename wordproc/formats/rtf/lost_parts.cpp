#include "wordproc/formats/rtf/lost_parts.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/base/ansi.h"
#include "wordproc/formats/rtf/scanner.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

struct Part {
  std::string_view word;
  const char* name;
  int least = 0;  // the value from which on it means anything
};
constexpr Part kParts[] = {{"annotation", "comments"},
                           {"revauth", "tracked changes"},
                           {"deleted", "tracked changes"},
                           {"objdata", "embedded objects"},
                           {"shpinst", "drawings and text boxes"},
                           {"sect", "section breaks"},
                           {"cols", "columns", 2},
                           {"moMath", "formulas"},
                           {"xe", "index entries"},
                           {"tc", "entries for a table of contents"},
                           {"nestcell", "tables inside tables (their text stays)"}};
constexpr const char* kLaterHeaders = "headers and footers of later sections";

// Their result is all there is to them, or the document has them in its own way.
constexpr std::string_view kKeptFields[] = {"HYPERLINK", "SYMBOL",   "INCLUDEPICTURE", "IMPORT",
                                            "PAGE",      "NEXTPAGE", "PRIORPAGE",      "NUMPAGES",
                                            "DATE",      "TIME",     "PAGEREF",        "MERGEFIELD"};

bool IsHeaderOrFooter(std::string_view word) {
  return (word.starts_with("header") || word.starts_with("footer")) &&
         (word.size() == 6 || (word.size() == 7 && std::string_view("lrf").find(word[6]) != word.npos));
}

class PartCounter {
 public:
  explicit PartCounter(std::string_view document) : scanner_(document) {
    for (Token token = scanner_.Next(); token.kind != Token::Kind::End; token = scanner_.Next()) Take(token);
  }
  std::map<std::string, int> counts;  // by name

 private:
  void Take(const Token& token) {
    if (token.kind == Token::Kind::GroupStart) ++depth_;
    if (token.kind == Token::Kind::GroupEnd && --depth_ < field_depth_) EndFieldName();
    if (token.kind == Token::Kind::Text && field_depth_ > 0) TakeFieldName(token.text);
    if (token.kind == Token::Kind::Control) TakeWord(token);
  }

  void TakeWord(const Token& token) {
    if (token.text == "bin") scanner_.TakeBytes(token.value);
    for (const Part& part : kParts)
      if (token.text == part.word && token.value >= part.least) ++counts[part.name];
    if (IsHeaderOrFooter(token.text) && counts.contains("section breaks")) ++counts[kLaterHeaders];
    if (token.text != "fldinst") return;
    EndFieldName();
    field_depth_ = depth_;
  }

  // The first word of the instruction, which may lie in several groups.
  void TakeFieldName(std::string_view text) {
    if (field_name_.empty()) text = ascii::TrimLeft(text);
    const auto end = std::find_if_not(text.begin(), text.end(), [](char c) { return ascii::IsLetter(c); });
    field_name_.append(text.begin(), end);
    if (end != text.end()) EndFieldName();
  }

  void EndFieldName() {
    constexpr size_t kLongest = 20;
    field_depth_ = 0;
    std::string name = UpperCase(std::exchange(field_name_, {}));
    if (name.empty() || name.size() > kLongest) return;
    if (std::find(std::begin(kKeptFields), std::end(kKeptFields), name) == std::end(kKeptFields))
      ++counts[name + " fields (their text stays)"];
  }

  Scanner scanner_;
  int depth_ = 0;
  int field_depth_ = 0;  // of the instruction whose name is being read
  std::string field_name_;
};

}  // namespace

std::vector<std::string> LostParts(std::string_view read, std::string_view written) {
  PartCounter before(read), after(written);
  std::vector<std::string> lost;
  for (const auto& [name, count] : before.counts)
    if (count > after.counts[name]) lost.push_back(name);
  return lost;
}

}  // namespace quillbox::wp::rtf
