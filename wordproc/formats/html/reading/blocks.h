#pragma once

#include "wordproc/formats/html/reading/inlines.h"

namespace quillbox::wp::html {

// Paragraphs, headings, lists and divisions.
class Blocks {
 public:
  enum class Nesting { Division, Bullets, Numbers, Definitions };

  Blocks(Flow& flow, Inlines& inlines) : flow_(flow), inlines_(inlines) {}

  void BeginParagraph(const Token& tag);
  void BeginItem(const Token& tag);
  void BeginHeading(const Token& tag, int level);
  void BeginCellText(const Token& tag);
  void EndBlock();  // the look from before its tag comes back
  void BreakLine();
  void Align(TParAlign align, bool on);
  void Open(const Token& tag, Nesting nesting);
  void Close();

 private:
  struct Level {
    Nesting nesting = Nesting::Bullets;
    int indent = 0;
    int depth = 0;  // lists around it, and itself
    TabSet tabs;
    bool has_items = false;
    int start = 1;                  // the number of the first item
    TWPNumberStyle type = wp_none;  // of its numbers, when it names one
  };
  void Begin();
  void ApplyAttributes(const Token& tag);
  void Number(Level& level);

  Flow& flow_;
  Inlines& inlines_;
  std::vector<Level> levels_;
  int ignored_levels_ = 0;
  const TWPParRecord* aligned_ = nullptr;  // by a <center> or <div> around its text
  std::optional<TWPCharAttrRecord> look_before_;
};

}  // namespace quillbox::wp::html
