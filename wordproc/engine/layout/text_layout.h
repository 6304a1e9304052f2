#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "wordproc/engine/layout/context.h"
#include "wordproc/engine/layout/word_check.h"

namespace quillbox::wp {

class ChainFormatter;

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
  using LayoutContext::LayoutContext;

  LayoutChange Update();  // of body, headers and footers
  void Invalidate();      // everything is measured again by the next Update
  void InvalidatePages();
  bool IsUpdating() const { return updating_; }
  std::function<void(const Damage&)> OnDamage;  // the view's

  const ParLayout& Of(const TWPParRecord& par);
  int GetTextHeight();                  // of the edited text as the view shows it, with the areas of its pages
  int FormatParChain(ParChain& chain);  // the height of a header or footer

  // Of the body; none only for an event that asks in the middle of a pass.
  const std::vector<PageRecord>& Pages() { return PagesOf(Text.Body()); }
  int PageCount() { return static_cast<int>(Pages().size()); }
  // Of the edited text: a header or footer is one endless page.
  const std::vector<PageRecord>& EditedPages() { return PagesOf(Text.Edited()); }
  int PageAt(int y);  // among those; the nearest
  // Null for none, and where PrintHeaderFooter forbids it.
  TWPSpecialTextProperty* HeaderFooterOfPage(int page, TWPPagePropertyKind kind);
  // Fields of a header or footer take the width of what they show on the document's `Page`.
  void UpdateFieldWidths(ParChain& chain);

  WordCheck Words{*this};

  // ---- The top of a long text, before the rest is laid out ----
  // While this is above 0 (use a ScopedValue), the body may end for all questions some pages below
  // that y. A question about a paragraph beyond, or any without it, has everything laid out.
  int EnoughHeight = 0;
  bool HasOnlyHead() const { return head_.has_value(); }
  bool WrapAhead(int paragraphs);  // does some of the rest in advance; false when none is left

  // ---- News from the document ----
  void ParagraphLeaving(TWPParRecord& par);
  // What is known just now, for fields that ask while they are being measured.
  int KnownPageCount() const { return page_count_; }

 private:
  // What the present lines and pages were made for.
  struct LineInputs {
    LayoutSettings settings;
    WrtStyle hidden;
    TWPViewOptions view_options;
    int text_width = 0;
    int default_tab = 0;
    char decimal_tab = 0;
    bool hyphenation = false;
    bool ignore_margin = false;
    bool stored_lines = false;
    friend bool operator==(const LineInputs&, const LineInputs&) = default;
  };
  struct PageInputs {
    PageViewFlags view;
    PageBlock page;
    TWPFormatOptions options;
    TWPPrintHeaderFooter header_rule = wprNever;
    bool in_margins = false;
    int gap = 0;
    int edited_id = 0;
    std::uint64_t header_footers = 0;  // a digest of their kinds, ranges and heights
    friend bool operator==(const PageInputs&, const PageInputs&) = default;
  };
  LineInputs PresentLineInputs() const;
  PageInputs PresentPageInputs() const;
  bool IsUpToDate() const;
  void NoticeLineInputs();
  const std::vector<PageRecord>& PagesOf(const ParChain& chain);
  void PaginateBody(ChainFormatter& formatter);

  bool HeadServes() const;
  bool LayOutHead(ChainFormatter& formatter);

  struct Head {
    unsigned revision = 0;  // of the body
    int paragraphs = 0;
    int height = 0;
    int wrapped = 0;  // paragraphs, with those of WrapAhead
  };
  std::optional<Head> head_;
  std::optional<LineInputs> line_inputs_;
  std::optional<PageInputs> page_inputs_;
  int page_count_ = 1;
  bool updating_ = false;
};

}  // namespace quillbox::wp
