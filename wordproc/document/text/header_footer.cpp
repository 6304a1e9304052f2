#include "wordproc/document/text/header_footer.h"

#include <atomic>

#include "platform/base/filer.h"
#include "wordproc/document/document.h"
#include "wordproc/document/io/copying.h"

namespace quillbox::wp {
namespace {

int NextItemId() {
  static std::atomic<int> last = 0;
  return ++last;
}

void CopyInto(TWPSpecialTextProperty& item, const TWPRTFText& source, const ParChain& paragraphs) {
  ParChain copy;
  if (&source == &item.Text())
    copy.CopyFrom(paragraphs);
  else
    DocumentCopier(item.Text(), source).AppendParagraphsFrom(paragraphs.First(), copy);
  item.SetParagraphs(copy);
}

}  // namespace

// ---- The contents ----

void TWPSpecialTextPropertyContents::DefineProperties(TFiler& filer) {
  filer.DefineBinaryProperty(
      "Data", [this](TStream& stream) { ReadData(stream); }, [this](TStream& stream) { WriteData(stream); },
      !item_.IsEmpty());
}

void TWPSpecialTextPropertyContents::Assign(const TPersistent& source) {
  if (const auto* contents = dynamic_cast<const TWPSpecialTextPropertyContents*>(&source))
    CopyInto(item_, contents->item_.Text(), contents->item_.Chain());
  else if (const auto* document = dynamic_cast<const TWPRTFText*>(&source))
    CopyInto(item_, *document, document->Body());
  else
    TPersistent::Assign(source);
}

void TWPSpecialTextPropertyContents::ReadData(TStream& stream) {
  ParChain read;
  if (stream.GetPosition() < stream.GetSize() && item_.Text().Io.ReadIntoChain(stream, read) != IoResult::Ok)
    throw EReadError(WPLoadMessage(meWrongFormat));
  item_.SetParagraphs(read);
}

void TWPSpecialTextPropertyContents::WriteData(TStream& stream) const {
  if (item_.IsEmpty()) return;
  const TextRange whole{{item_.Chain().First(), 0}, {}};
  if (item_.Text().Io.WriteRangeWithWriter(whole, stream, nullptr) != IoResult::Ok)
    throw EWriteError("Stream write error");
}

std::string TWPSpecialTextPropertyContents::SaveToString() const {
  TMemoryStream stream;
  WriteData(stream);
  return std::string(stream.Text());
}

void TWPSpecialTextPropertyContents::LoadFromString(std::string_view rtf) {
  TMemoryStream stream(rtf);
  ReadData(stream);
}

// ---- One header or footer ----

TWPSpecialTextProperty::TWPSpecialTextProperty(TWPRTFText& text) : text_(text), id_(NextItemId()) {}

void TWPSpecialTextProperty::Clear() {
  chain_.Clear();
  Changed = true;
}

void TWPSpecialTextProperty::SetParagraphs(ParChain& paragraphs) {
  chain_.TakeFrom(paragraphs);
  UpdateNumbering(text_, chain_);
  Changed = true;
}

bool TWPSpecialTextProperty::GetEditing() const { return text_.EditedItem() == this; }

void TWPSpecialTextProperty::SetEditing(bool on) {
  if (on || GetEditing()) text_.SelectHeaderFooterById(on ? id_ : 0);
  Changed = true;
  text_.Host().Repaint();
}

void TWPSpecialTextProperty::UpdateTextHeight() {
  TextHeight = 0;
  if (IsEmpty()) return;
  for (const TWPParRecord& par : chain_) {
    if (par.Has(parCellHasPrev)) continue;
    for (const LineSpan& line : text_.Host().LinesOf(par)) TextHeight += line.height;
  }
}

void TWPSpecialTextProperty::Assign(const TPersistent* source) {
  if (source)
    contents_.Assign(*source);
  else
    Clear();
}

// ---- The collection ----

TWPSpecialTextProperty* TWPHeaderFooterCollection::Items(int index) const {
  return index >= 0 && index < Count() ? items_[index].get() : nullptr;
}

TWPSpecialTextProperty& TWPHeaderFooterCollection::AddHeaderFooter(int id) {
  TWPSpecialTextProperty& item = *items_.emplace_back(std::make_unique<TWPSpecialTextProperty>(text_));
  if (id != 0) item.id_ = id;
  item.chain_.SetWatcher(&text_);
  return item;
}

void TWPHeaderFooterCollection::Remove(TWPSpecialTextProperty& item) {
  if (item.GetEditing()) text_.Edit(nullptr);
  item.Clear();
  std::erase_if(items_, [&](const auto& held) { return held.get() == &item; });
}

void TWPHeaderFooterCollection::ClearHeaderFooters() {
  while (!items_.empty()) Remove(*items_.back());
}

TWPSpecialTextProperty* TWPHeaderFooterCollection::FindById(int id) const {
  for (const auto& item : items_)
    if (item->Id() == id) return item.get();
  return nullptr;
}

TWPSpecialTextProperty* TWPHeaderFooterCollection::FindHeaderFooter(TWPPagePropertyRange range,
                                                                    TWPPagePropertyKind kind) const {
  for (const auto& item : items_)
    if (item->Range == range && item->Kind == kind) return item.get();
  return nullptr;
}

TWPSpecialTextProperty& TWPHeaderFooterCollection::GetHeaderFooter(TWPPagePropertyRange range,
                                                                   TWPPagePropertyKind kind) {
  if (TWPSpecialTextProperty* found = FindHeaderFooter(range, kind)) return *found;
  TWPSpecialTextProperty& item = AddHeaderFooter();
  item.Range = range;
  item.Kind = kind;
  return item;
}

TWPSpecialTextProperty* TWPHeaderFooterCollection::HeaderFooterForPage(const PageQuery& page) const {
  TWPSpecialTextProperty* offered = nullptr;
  if (text_.Events.OnGetSpecialText) {
    bool use_this = false;
    text_.Events.OnGetSpecialText(text_.Sender(), page, page.page_index + 1, use_this, offered);
    if (use_this) return offered;
  }
  const bool is_first = page.page_index == 0;
  if (is_first && text_.LastPageIndex() <= 0 && FindHeaderFooter(wpraOnLastPage, wpIsFooter))
    return FindHeaderFooter(wpraOnFirstPage, page.kind);

  const TWPPagePropertyRange later = page.is_last_page ? wpraOnLastPage : wpraNotOnFirstAndLastPages;
  const TWPPagePropertyRange side = page.page_index % 2 == 0 ? wpraOnOddPages : wpraOnEvenPages;
  for (const TWPPagePropertyRange range : {is_first ? wpraOnFirstPage : later, side})
    if (TWPSpecialTextProperty* item = FindHeaderFooter(range, page.kind)) return item;
  return offered ? offered : FindHeaderFooter(wpraOnAllPages, page.kind);
}

bool TWPHeaderFooterCollection::Has(TWPPagePropertyKind kind) const {
  return std::any_of(begin(), end(), [kind](const auto& item) {
    return item->Kind == kind && !item->IsEmpty() && item->Range != wpraIgnored;
  });
}

}  // namespace quillbox::wp
