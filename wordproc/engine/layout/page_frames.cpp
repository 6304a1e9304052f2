#include "wordproc/engine/layout/page_frames.h"

namespace quillbox::wp {
namespace {

// What a header or footer takes from the room between the margins.
int AreaOf(const LayoutContext& context, const TWPSpecialTextProperty* item, int distance_twips, int margin) {
  if (!item) return 0;
  const int reach = context.ToUnits(distance_twips) + item->TextHeight;
  return context.Text.Header.PrintHeaderFooterInPageMargins ? std::max(reach - margin, 0) : reach;
}

}  // namespace

TWPSpecialTextProperty* HeaderFooterOf(const TWPRTFText& text, const PageQuery& page) {
  const TWPPrintHeaderFooter rule = text.PrintHeaderFooter;
  if (rule == wprNever || rule == (page.page_index == 0 ? wprNotOnFirstPage : wprOnlyOnFirstPage)) return nullptr;
  TWPSpecialTextProperty* item = text.HeaderFooters.HeaderFooterForPage(page);
  return item && !item->IsEmpty() && item->Chain().Layout ? item : nullptr;
}

PageFrame PageFrameOf(const LayoutContext& context, TextPos first, int page, bool is_last) {
  const TWPRTFText& text = context.Text;
  PageBlock block = text.Header.Page;
  if (context.Events.OnMeasurePage)
    context.Events.OnMeasurePage(text.Sender(), page, block.Height, block.TopMargin, block.BottomMargin);
  PageFrame frame{context.ToUnits(block.Height), context.ToUnits(block.TopMargin),
                  context.ToUnits(block.BottomMargin)};
  // However tall they are, they leave the body some room.
  const int most = std::max(frame.Room(), 0) * 2 / 5;
  const auto area = [&](TWPPagePropertyKind kind, int distance, int margin) {
    return std::min(AreaOf(context, HeaderFooterOf(text, {first, page, kind, is_last}), distance, margin), most);
  };
  frame.header_area = area(wpIsHeader, block.MarginHeader, frame.top_margin);
  frame.footer_area = area(wpIsFooter, block.MarginFooter, frame.bottom_margin);
  return frame;
}

int HeaderFooterTop(const LayoutContext& context, const PageFrame& frame, TWPPagePropertyKind kind, int height) {
  const TTextHeader& header = context.Text.Header;
  const int body_bottom = frame.height - frame.bottom_margin;
  if (!header.PrintHeaderFooterInPageMargins) return kind == wpIsHeader ? frame.top_margin : body_bottom - height;
  if (kind == wpIsHeader) return std::max(frame.top_margin - height, context.ToUnits(header.Page.MarginHeader));
  return std::min(body_bottom, frame.height - context.ToUnits(header.Page.MarginFooter) - height);
}

bool LastPageMatters(const TWPRTFText& text) {
  const auto cares = [](const auto& item) {
    return item->Range == wpraOnLastPage || item->Range == wpraNotOnFirstAndLastPages;
  };
  return text.Events.OnGetSpecialText || std::any_of(text.HeaderFooters.begin(), text.HeaderFooters.end(), cares);
}

}  // namespace quillbox::wp
