#pragma once

#include <functional>
#include <string>
#include <vector>

#include "wordproc/formats/rtf/keywords.h"
#include "wordproc/formats/rtf/rtf_reader.h"
#include "wordproc/formats/rtf/scanner.h"

namespace quillbox::wp::rtf {

// A known control word as it was met.
struct Command {
  Word word;
  int value;
  std::string_view name;
  bool starred;  // \* stood before it
};

// Where characters go.
enum class Destination : std::uint8_t {
  Document,
  // Collected for the step at the destination's end.
  Collected,
  StyleEntry,
  // Taken by one part of the reader.
  FontTable,
  ColorTable,
  PictureData,
  // Dropped.
  Dropped,
  StyleSheet,
  Info,
  Field,
  Numbering,
  ListTable,
  List,
  ListLevel,
  OverrideTable,
};

inline constexpr int kSymbolCodePage = 42;  // bytes are glyph numbers

// What holds up to the end of a group.
struct Group {
  TWPCharAttrRecord attr;
  ParProperties par;
  const TWPRTFTextStyle* style = nullptr;  // the paragraph's, from the file's stylesheet
  int code_page = 0;                       // of the font; 0: that of the document
  int fallback_length = 1;                 // characters behind \u that stand in for it
  bool in_row = false;
  bool keep_with_next = false;
  bool in_link = false;
  bool deleted = false;     // by a tracked change: it does not come back with the next save
  bool in_shape = false;    // the result of a shape, for readers that know none
  bool in_drawing = false;  // the shape itself: only its picture is taken
  bool in_shape_picture = false;
  bool in_text_box = false;
  int insert_point = 0;  // inside a merge field
  int list_group = 0;    // the numbering group of the paragraph's list; 0 outside lists
  int list_level = 0;    // as named for it, perhaps before its list
};

// What the parts of the reader share: the input, the open groups, and the way into the document.
class Reading {
 public:
  using EndStep = std::function<void(std::u16string_view collected)>;

  Reading(TWPRtfReader& owner, std::string_view input);

  bool Loads(TOneLoadOption option) const { return text.Header.LoadOptions.Has(option); }
  TWPParRecord& Paragraph() const { return reader.Paragraph(); }

  // ---- Groups and destinations ----
  void PushGroup();
  void PopGroup();
  int Depth() const { return static_cast<int>(outer_groups_.size()); }
  // It lasts to the end of the open group. `at_end` runs when the outer group holds again.
  void Enter(Destination destination, EndStep at_end = {});
  Destination Current() const { return frames_.back().destination; }
  bool InDocument() const { return Current() == Destination::Document; }
  const Group& ClosedGroup() const { return closed_; }  // for an EndStep

  // ---- Characters ----
  void Write(std::u16string_view chars);  // to the current destination
  void Write(char16_t c) { Write({&c, 1}); }
  void BeginLine() { gap_pending = Paragraph().Empty() ? u'\0' : kLineBreak; }  // unless nothing follows
  void WriteWith(std::u16string_view chars, const TWPCharAttrRecord& attr);     // to the document
  TWPCharAttrRecord TextAttr() const;  // what the next character of the document gets
  void WriteEntryChar(const TTextObj& entry, const TWPCharAttrRecord& attr);

  TWPRtfReader& reader;
  TWPRTFText& text;
  Scanner scanner;
  Group group;
  PageBlock page;
  int code_page;

  const bool from_elsewhere;          // its \uldb is a double underline
  bool format_touched = true;         // the open group has a say in the current paragraph
  bool skipping_number_text = false;  // up to the next \plain
  bool drop_next_char = false;
  bool hyphen_pending = false;
  char16_t gap_pending = {};  // between the texts of merged cells, and around that of a text box
  bool insert_point_pending = false;
  bool bookmark_seen = false;

 private:
  struct Frame {
    Destination destination;
    int depth;
    size_t collected_start;
    EndStep at_end;
  };
  void EndDestination();
  void WriteToDocument(std::u16string_view chars);

  std::vector<Group> outer_groups_;
  std::vector<Frame> frames_;
  std::u16string collected_;
  Group closed_;
};

// Names are in the process code page, without the blanks around them.
std::string NameOf(std::u16string_view collected);

}  // namespace quillbox::wp::rtf
