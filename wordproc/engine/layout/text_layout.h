#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "wordproc/engine/layout/context.h"
#include "wordproc/engine/layout/word_check.h"

namespace quillbox::wp {

// How much a new layout differs from the old one.
enum class LayoutChange { None, Characters, LineHeights, LineCount };

// A stretch of the edited text that looks different now.
struct Damage {
  int top = 0;
  int bottom = 0;  // INT_MAX when all that follows has moved
  bool paginated = false;
};

// Lines and pages of a document. It needs no window and no canvas.
//
// Every question first brings the layout up to date, so nobody can see stale lines. That costs
// what has changed: the paragraphs on the chain's list are wrapped, and pages are made anew only
// when a height changed, from the page before it on.
class TextLayout : public LayoutContext {
 public:
  explicit TextLayout(TWPRTFText& text);
  ~TextLayout();

  LayoutChange Update();  // of body, headers and footers
  void Invalidate();      // everything is measured again by the next Update
  void InvalidatePages();
  bool IsUpdating() const { return updating_; }
  std::function<void(const Damage&)> OnDamage;  // the view's

  const ParLayout& Of(const TWPParRecord& par);
  int GetTextHeight();                  // of the edited text as the view shows it, with the areas of its pages
  int FormatParChain(ParChain& chain);  // the height of a header or footer

  // Of the body; there is always one.
  const std::vector<PageRecord>& Pages();
  int PageCount() { return static_cast<int>(Pages().size()); }
  // Of the edited text: a header or footer is one endless page.
  const std::vector<PageRecord>& EditedPages();
  int PageAt(int y);  // among those; the nearest
  // Null for none, and where PrintHeaderFooter forbids it.
  TWPSpecialTextProperty* HeaderFooterOfPage(int page, TWPPagePropertyKind kind);
  // Fields of a header or footer take the width of what they show on the document's `Page`.
  void UpdateFieldWidths(ParChain& chain);

  WordCheck Words{*this};

  // ---- News from the document ----
  void ParagraphLeaving(TWPParRecord& par);
  // What is known just now, for fields that ask while they are being measured.
  int KnownPageCount() const;

 private:
  bool IsUpToDate() const;
  void NoticeSettings();
  LayoutChange UpdateHeadersFooters();
  LayoutChange UpdateBody();

  struct Known;  // the settings with which the present lines were made
  std::unique_ptr<Known> known_;
  bool updating_ = false;
};

}  // namespace quillbox::wp
