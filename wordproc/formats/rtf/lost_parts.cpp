#include "wordproc/formats/rtf/lost_parts.h"

#include <algorithm>
#include <map>
#include <optional>
#include <unordered_map>
#include <utility>

#include "platform/base/ansi.h"
#include "wordproc/formats/rtf/scanner.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/origin.h"

namespace quillbox::wp::rtf {
namespace {

constexpr const char* kSpecialLines = "special lines under and through words (plain ones stay)";
constexpr const char* kDrawings = "drawings";
constexpr const char* kHalfPoints = "sizes with half a point, such as 10.5";

struct Part {
  std::string_view words;  // any of them; each has a blank behind it
  const char* name;
  std::optional<int> plain = {};  // the value with which they say that there is none
};
// Not here: what nearly every document has and few would miss, such as language, hyphenation and kerning.
constexpr Part kParts[] = {
    // The document
    {"annotation ", "comments"},
    {"revauth ", "tracked changes"},
    {"deleted ", "tracked changes", 0},
    {"objdata ", "embedded objects"},
    {"shpinst ", kDrawings},
    {"shpgrp ", "groups of drawings and text boxes"},
    {"pict ", "pictures"},
    {"moMath ", "formulas"},
    {"xe ", "index entries"},
    {"tc ", "entries for a table of contents"},
    {"ftnalt ", "endnotes (they become footnotes)"},
    // Pages
    {"sect ", "section breaks"},
    {"cols ", "columns", 1},
    {"linemod ", "line numbers", 0},
    {"gutter guttersxn ", "gutters", 0},
    {"pgbrdrt pgbrdrl pgbrdrb pgbrdrr ", "frames around pages"},
    {"vertalb vertalc vertalj ", "vertical alignment on the page"},
    {"pgnrestart ", "page numbers that start anew"},
    {"pgnucrm pgnlcrm pgnucltr pgnlcltr ", "page numbers in letters or Roman numerals"},
    // Tables
    {"nestcell ", "tables inside tables (their text stays)"},
    {"trhdr ", "table headings that repeat on each page"},
    {"trrh ", "heights of table rows", 0},
    {"clvmgf clvmrg ", "cells that span several rows (their text stays)"},
    {"cldglu cldgll ", "diagonal lines in cells"},
    {"cltxbtlr cltxtbrl cltxtbrlv cltxlrtbv horzvert ", "text that runs upwards or downwards"},
    // Paragraphs
    {"tldot tlmdot tlhyph tlul tlth tleq ", "dots and lines that lead to tab stops"},
    {"tb ", "vertical lines at tab stops"},
    {"dropcapli ", "drop capitals"},
    {"rtlpar ", "paragraphs from right to left"},
    {"contextualspace ", "spacing that is left out between paragraphs of one style"},
    {"qd qk qt ", "distributed lines (they become justified)"},
    // Characters
    {"scaps ", "small capitals", 0},
    {"uld uldash uldashd uldashdd ulhwave ulldash ulth ulthd ulthdash ulthdashd ulthdashdd ulthldash ululdbwave "
     "ulw ulwave ulc striked ",
     kSpecialLines, 0},
    {"expnd expndtw ", "letter spacing", 0},
    {"charscalex ", "stretched letters", 100},
    {"outl embo impr animtext ", "effects on letters, such as outlines", 0},
    {"accdot acccomma acccircle accunderdot ", "emphasis marks", 0},
    {"chbrdr ", "frames around words"},
    {"chshdng ", "patterns behind words", 0},
};

const Part* PartOf(std::string_view word) {
  static const auto parts = [] {
    std::unordered_map<std::string_view, const Part*> by_word;
    for (const Part& part : kParts)
      for (std::string_view rest = part.words; !rest.empty(); rest.remove_prefix(rest.find(' ') + 1))
        by_word.emplace(rest.substr(0, rest.find(' ')), &part);
    return by_word;
  }();
  const auto found = parts.find(word);
  return found != parts.end() ? found->second : nullptr;
}

// What stands there is repeated elsewhere.
bool IsTable(std::string_view word) {
  return word == "stylesheet" || word == "listtable" || word == "pgdsctbl" || word == "defchp" ||
         word == "defpap" || word == "nonshppict" || word == "shprslt" || word == "listpicture";
}

constexpr std::string_view kNoteFormats[] = {"b", "i", "ul", "strike", "scaps", "sub"};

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
  explicit PartCounter(std::string_view document)
      : scanner_(document), from_elsewhere_(IsFromElsewhere(document, TextFormat::Rtf)) {
    for (Token token = scanner_.Next(); token.kind != Token::Kind::End; token = scanner_.Next()) Take(token);
  }
  std::map<std::string, int> counts;  // by name

 private:
  void Take(const Token& token) {
    if (token.kind == Token::Kind::GroupStart) ++depth_;
    if (token.kind == Token::Kind::GroupEnd && --depth_ < field_depth_) EndFieldName();
    if (depth_ < note_depth_) note_depth_ = 0;
    if (token.kind == Token::Kind::Text && field_depth_ > 0) TakeFieldName(token.text);
    if (token.kind == Token::Kind::Text && token.text == "pib") {  // a drawing that is a picture
      --counts[kDrawings];
      ++counts["places of pictures beside the text (they move into it)"];
    }
    if (token.kind == Token::Kind::Control) TakeWord(token);
  }

  void TakeWord(const Token& token) {
    if (token.text == "bin") scanner_.TakeBytes(token.value);
    if (IsTable(token.text)) scanner_.SkipGroup();
    if (const Part* part = PartOf(token.text); part && !(token.has_value && token.value == part->plain))
      ++counts[part->name];
    if (token.text == "shptxt") {
      --counts[kDrawings];
      ++counts["text boxes (their text stays)"];
    }
    if (token.text == "footnote") note_depth_ = depth_;
    if (note_depth_ > 0 && (!token.has_value || token.value != 0) &&
        std::ranges::count(kNoteFormats, token.text) > 0)
      ++counts["italics and other formatting in footnotes"];
    if (token.text == "uldb" && from_elsewhere_) ++counts[kSpecialLines];
    if (token.text == "fs" && token.value % 2 != 0) ++counts[kHalfPoints];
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
    if (name == "TOC")
      ++counts["tables of contents that renew themselves (their text stays)"];
    else if (std::find(std::begin(kKeptFields), std::end(kKeptFields), name) == std::end(kKeptFields))
      ++counts[name + " fields (their text stays)"];
  }

  Scanner scanner_;
  const bool from_elsewhere_;  // there \uldb is a double underline, here a link
  int depth_ = 0;
  int note_depth_ = 0;   // of the footnote that is being read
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
