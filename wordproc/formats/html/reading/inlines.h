#pragma once

#include "wordproc/formats/css/css_applier.h"
#include "wordproc/formats/html/reading/flow.h"

namespace quillbox::wp::html {

// The tags that change the look of characters, and anchors.
class Inlines {
 public:
  explicit Inlines(Flow& flow);

  void Switch(TOneWrtStyle style, bool on);
  void Font(const Token& tag);
  void BaseFont(const Token& tag);
  void Small(bool on);
  void Span(const Token& tag);
  void Preformatted(bool on);
  void Anchor(const Token& tag);
  void EndAnchor();

  // For a tag that begins a paragraph: the open span's style, then the tag's own.
  void ApplyStyles(const Token& tag);

 private:
  void PushAttr() { saved_.push_back(flow_.attr); }
  void PopAttr();
  void EndBookmark();
  void ApplyFontRules(const Token& tag);
  void ApplyStyle(const TWPCSSParserStyleWP& style);

  Flow& flow_;
  int base_size_;
  std::vector<TWPCharAttrRecord> saved_;
  TWPCSSParserStyleWP span_style_;
  std::u16string link_target_;
  std::string bookmark_;
  bool inner_bookmark_ = false;  // the open anchor only names a place inside a link
};

// Links and bookmarks do not nest with the other elements: a look comes back without them.
void RestoreLook(TWPCharAttrRecord& attr, const TWPCharAttrRecord& saved);

}  // namespace quillbox::wp::html
