#include "wordproc/document/text/paragraph.h"

#include <atomic>

#include "wordproc/document/text/chain.h"

namespace quillbox::wp {
namespace {

unsigned NextParId() {
  static std::atomic<unsigned> last = 0;
  return ++last;
}

}  // namespace

TWPParRecord::TWPParRecord(ParChain& chain) : chain_(&chain), id_(NextParId()) {}

int TWPParRecord::Index() const {
  chain_->IndexUpTo(*this);
  return index_;
}

int TWPParRecord::Start() const {
  chain_->IndexUpTo(*this);
  return start_;
}

const TWPCharAttrRecord& TWPParRecord::AttrAt(int offset) const {
  return Empty() ? Attr : Runs()[content_.RunIndexAt(offset)].attr;
}

void TWPParRecord::Append(std::u16string_view chars, const TWPCharAttrRecord& attr) {
  content_.Append(chars, attr);
  Appended(static_cast<int>(chars.size()));
}

void TWPParRecord::Appended(int count) {
  chain_->TextResized(*this, count);
  MarkChanged({Length() - count, 0});
}

void TWPParRecord::Replace(int offset, int count, const StyledText& with) {
  offset = std::clamp(offset, 0, Length());
  count = std::clamp(count, 0, Length() - offset);
  const int tail = Length() - offset - count;
  const int growth = with.Length() - count;
  ChainWatcher* const watcher = chain_->watcher_;
  if (watcher && count > 0) watcher->CharactersLeaving(*this, offset, offset + count);
  content_.Replace(offset, count, with);
  StoredLines.clear();
  chain_->TextResized(*this, growth);
  MarkChanged({offset, tail});
  if (watcher && growth < 0) watcher->ParagraphShortened(*this);
}

void TWPParRecord::MarkChanged(ChangedSpan span) {
  ++chain_->revision_;
  if (Changed()) {
    changed_span_ = {std::min(changed_span_.head, span.head), std::min(changed_span_.tail, span.tail)};
    return;
  }
  chain_->changed_.push_back(this);
  changed_slot_ = static_cast<int>(chain_->changed_.size()) - 1;
  changed_span_ = span;
}

void TWPParRecord::ClearChanged() {
  if (!Changed()) return;
  std::vector<TWPParRecord*>& changed = chain_->changed_;
  changed[changed_slot_] = changed.back();
  changed.back()->changed_slot_ = changed_slot_;
  changed.pop_back();
  changed_slot_ = -1;
  changed_span_ = {};
}

TWPCell& TWPParRecord::GetParExtraData() {
  if (!cell_) cell_ = std::make_unique<TWPCell>();
  return *cell_;
}

void TWPParRecord::SetCell(const TWPCell* cell) {
  if (cell)
    GetParExtraData() = *cell;
  else
    cell_.reset();
}

TParBandObject* TWPParRecord::GetBandObject() const {
  if (!ParFlags.HasAny({parMergeStart, parMergeEnd})) return nullptr;
  for (TParObject* object = ParObjects.get(); object; object = object->Next.get())
    if (auto* band = dynamic_cast<TParBandObject*>(object)) return band;
  return nullptr;
}

bool IsBefore(const TextPos& a, const TextPos& b) {
  return a.par == b.par ? a.offset < b.offset : a.par->Index() < b.par->Index();
}

bool HasVisiblePar(const TWPParRecord* par, bool forward) {
  while (par && !par->IsDisplayable()) par = forward ? par->Next() : par->Prev();
  return par != nullptr;
}

int ParagraphsBetween(const TWPParRecord& from, const TWPParRecord& to) {
  const bool follows = &from.Chain() == &to.Chain() && to.Index() >= from.Index();
  return (follows ? to.Index() + 1 : from.Chain().Count()) - from.Index();
}

}  // namespace quillbox::wp
