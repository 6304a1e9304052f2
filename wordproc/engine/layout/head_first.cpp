// The part of TextLayout that makes the top of a long text ready before the rest.
#include "wordproc/engine/layout/chain_formatter.h"
#include "wordproc/engine/layout/paginator.h"
#include "wordproc/engine/layout/text_layout.h"

namespace quillbox::wp {
namespace {

constexpr size_t kParagraphsWorthAHead = 2000;
constexpr int kSparePages = 3;  // so that the page that breaks off is never seen

}  // namespace

bool TextLayout::HeadServes() const {
  const auto is_ready = [](const auto& item) { return item->Chain().ChangedParagraphs().empty(); };
  return head_ && EnoughHeight > 0 && EnoughHeight <= head_->height && head_->revision == Text.Body().Revision() &&
         line_inputs_ == PresentLineInputs() && page_inputs_ == PresentPageInputs() &&
         std::all_of(Text.HeaderFooters.begin(), Text.HeaderFooters.end(), is_ready);
}

// False when all must be laid out.
bool TextLayout::LayOutHead(ChainFormatter& formatter) {
  ParChain& body = Text.Body();
  ChainLayout& state = formatter.State();
  head_.reset();
  const bool pages_stand_alone = !Text.FormatOptions.Has(wpfCenterOnPageVert) && !Settings.KeepPageBreaks;
  if (EnoughHeight <= 0 || Settings.ForPaper || Text.EditedItem() || !pages_stand_alone ||
      !state.with_objects.empty() || body.ChangedParagraphs().size() < kParagraphsWorthAHead)
    return false;

  const int page_height = ToUnits(Text.Header.Page.Height);
  const TWPParRecord* rest = formatter.WrapDownTo(EnoughHeight + kSparePages * page_height);
  if (!rest) return false;
  state.stale_page = 0;
  formatter.AddDamage(Paginate(*this, body, kNoLastPage, rest), INT32_MAX, true);
  state.stale_page = 0;
  const int height = state.pages.back().top - page_height / 2;
  if (height < EnoughHeight) return false;
  page_count_ = static_cast<int>(state.pages.size());
  Text.CountPages();
  head_ =
      Head{.revision = body.Revision(), .paragraphs = rest->Index(), .height = height, .wrapped = rest->Index()};
  return true;
}

bool TextLayout::WrapAhead(int paragraphs) {
  const ScopedValue any_height(EnoughHeight, 1);
  if (updating_ || !HeadServes()) return false;
  const ScopedValue updating(updating_, true);
  ParChain& body = Text.Body();
  ChainFormatter formatter(*this, body);
  formatter.WrapRun(body.At(head_->wrapped), paragraphs);
  head_->wrapped += paragraphs;
  head_->revision = body.Revision();
  return head_->wrapped < body.Count();
}

}  // namespace quillbox::wp
