#pragma once

#include "wordproc/formats/rtf/reading/tables.h"

namespace quillbox::wp::rtf {

// The page, and its headers and footers.
class Pages {
 public:
  Pages(Reading& reading, Paragraphs& paragraphs, Tables& tables)
      : reading_(reading), paragraphs_(paragraphs), tables_(tables) {}

  void Apply(const Command& command);
  void BeginHeaderFooter(TWPPagePropertyKind kind, int pages);  // pages: 'f'irst, 'l'eft, 'r'ight, or 0
  void StorePage();
  void BeginPage();  // both with the paragraph that is being read
  void BeginSection();

 private:
  void SetSectionStartsPage(bool on);
  TWPPagePropertyRange RangeOf(int pages) const;
  void EndHeaderFooter(TWPPagePropertyKind kind, TWPPagePropertyRange range);

  Reading& reading_;
  Paragraphs& paragraphs_;
  Tables& tables_;
  bool special_ranges_ = false;     // "left" and "right" mean the inner pages and the last one
  std::array<bool, 2> has_text_{};  // by kind
  std::optional<ParChain> chain_;   // being read
  TWPParRecord* body_paragraph_ = nullptr;
  bool has_sections_ = false;        // one has ended
  bool section_starts_page_ = true;  // holds for the following sections too
  unsigned section_start_ = 0;       // Id of the paragraph whose page break depends on that
};

}  // namespace quillbox::wp::rtf
