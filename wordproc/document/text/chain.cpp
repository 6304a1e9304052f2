#include "wordproc/document/text/chain.h"

#include <unordered_map>
#include <utility>

#include "wordproc/document/defs/characters.h"

namespace quillbox::wp {
namespace {

// What a paragraph does not hand on to one that is made behind it.
constexpr ParFlagSet kOwnFlags =
    kCellFlags | ParFlagSet{parIsOutline, parMergeStart, parMergeEnd, parNoWrap, parCellSelected, parHasDeleted};

void CopyContents(const TWPParRecord& source, TWPParRecord& target) {
  target.Properties() = source.Properties();
  target.ParFlags.Remove(parCellSelected);
  target.SetCell(source.Cell());
  target.Attr = source.Attr;
  target.SetContent(source.Content());
  target.NumberValue = source.NumberValue;
  target.NumberPrefix = source.NumberPrefix;
  target.StoredLines = source.StoredLines;
}

}  // namespace

struct ParChain::Landmarks {
  unsigned revision = 0;
  std::vector<int> page_breaks;  // indexes of paragraphs
  std::unordered_map<int, TextPos> first_marks;
};

ParChain::ParChain() { InsertBlank(nullptr); }
ParChain::~ParChain() { FreeAll(); }

// ---- The index ----

void ParChain::IndexNext() const {
  const TWPParRecord* before = index_.empty() ? nullptr : index_.back();
  TWPParRecord* par = before ? before->next_ : first_;
  par->index_ = static_cast<int>(index_.size());
  par->start_ = before ? before->start_ + before->Length() + 1 : 0;
  index_.push_back(par);
}

void ParChain::IndexUpTo(const TWPParRecord& par) const {
  while (!IsIndexed(par)) IndexNext();
}

void ParChain::DropIndexBehind(const TWPParRecord* par) {
  if (!par)
    index_.clear();
  else if (IsIndexed(*par))
    index_.resize(par->index_ + 1);
}

void ParChain::TextResized(TWPParRecord& par, int growth) {
  if (growth == 0) return;
  chars_ += growth;
  if (par.next_) DropIndexBehind(&par);
}

TWPParRecord* ParChain::At(int index) const {
  if (index < 0 || index >= count_) return nullptr;
  while (static_cast<int>(index_.size()) <= index) IndexNext();
  return index_[index];
}

TextPos ParChain::PosAt(int absolute) const {
  if (absolute >= Length()) return EndOf(*last_);
  absolute = std::max(absolute, 0);
  const auto ends_before = [absolute](const TWPParRecord* par) { return par->start_ + par->Length() < absolute; };
  while (index_.empty() || ends_before(index_.back())) IndexNext();
  TWPParRecord* par = *std::partition_point(index_.begin(), index_.end(), ends_before);
  return {par, absolute - par->start_};
}

const ParChain::Landmarks& ParChain::CurrentLandmarks() const {
  if (landmarks_ && landmarks_->revision == revision_) return *landmarks_;
  auto found = std::make_unique<Landmarks>();
  found->revision = revision_;
  for (TWPParRecord& par : *this) {
    if (par.Has(parNewPage) && !par.Has(parCellHasPrev)) found->page_breaks.push_back(par.Index());
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      for (int i = start; i < end && attr.Style.Has(afsIsObject); ++i)
        if (par.CharAt(i) == kObjectChar || par.CharAt(i) == kRangeStart)
          found->first_marks.try_emplace(attr.Obj, TextPos{&par, i});
    });
  }
  landmarks_ = std::move(found);
  return *landmarks_;
}

int ParChain::PageBreaksUpTo(const TWPParRecord& par) const {
  const std::vector<int>& breaks = CurrentLandmarks().page_breaks;
  return static_cast<int>(std::upper_bound(breaks.begin(), breaks.end(), par.Index()) - breaks.begin());
}

TextPos ParChain::FirstMarkOf(int reference) const {
  const auto& marks = CurrentLandmarks().first_marks;
  const auto found = marks.find(reference);
  return found == marks.end() ? TextPos{} : found->second;
}

// ---- Single paragraphs ----

TWPParRecord& ParChain::InsertBlank(TWPParRecord* after) {
  auto* par = new TWPParRecord(*this);
  TWPParRecord*& forward_link = after ? after->next_ : first_;
  par->prev_ = after;
  par->next_ = std::exchange(forward_link, par);
  (par->next_ ? par->next_->prev_ : last_) = par;
  ++count_;
  DropIndexBehind(after);
  par->MarkChanged();
  return *par;
}

TWPParRecord& ParChain::InsertParagraphAfter(TWPParRecord& after, bool copy_borders) {
  TWPParRecord& par = InsertBlank(&after);
  par.Properties() = after.Properties();
  par.ParFlags -= kOwnFlags;
  par.NumberStart = 0;
  par.AttrMask = {};
  if (after.IsCell()) par.Tabs.reset();
  if (after.ParFlags.HasAny({parMergeStart, parMergeEnd})) par.Color = 0;
  if (after.Number != 0) par.NumberValue = after.NumberValue + 1;
  par.Attr = WithoutReference(after.AttrAt(after.Length()));
  par.Attr.Style.Remove(afsDelete);

  if (!copy_borders || !after.BrdLines.Has(Border::On)) {
    par.Borders() = {};
  } else if (after.BrdLines.Has(Border::EndOfGroup) && !after.IsCell()) {
    after.BrdLines.Remove(Border::EndOfGroup);  // the frame now ends with the new paragraph
    after.MarkChanged();
  }
  return par;
}

TWPParRecord& ParChain::InsertCopy(TWPParRecord* after, const TWPParRecord& source) {
  TWPParRecord& par = InsertBlank(after);
  CopyContents(source, par);
  return par;
}

TWPParRecord* ParChain::DeleteParagraph(TWPParRecord& par) {
  if (count_ == 1) {
    par.SetContent({});
    return nullptr;
  }
  if (watcher_) watcher_->ParagraphLeaving(par);
  TWPParRecord* const prev = par.prev_;
  TWPParRecord* const next = par.next_;
  DropIndexBehind(prev);
  (prev ? prev->next_ : first_) = next;
  (next ? next->prev_ : last_) = prev;
  --count_;
  chars_ -= par.Length();
  par.ClearChanged();
  delete &par;
  for (TWPParRecord* neighbour : {prev, next})
    if (neighbour) neighbour->MarkChanged();
  return next;
}

// ---- All of them ----

void ParChain::FreeAll() {
  Layout.reset();
  while (first_) delete std::exchange(first_, first_->next_);
  last_ = nullptr;
  count_ = chars_ = 0;
  index_.clear();
  changed_.clear();
}

void ParChain::BeginClearing() {
  if (watcher_) watcher_->ChainClearing(*this);
}

void ParChain::EndClearing() {
  ++revision_;
  if (!first_) InsertBlank(nullptr);
  if (watcher_) watcher_->ChainCleared(*this);
}

void ParChain::Clear() {
  BeginClearing();
  FreeAll();
  EndClearing();
}

void ParChain::TakeFrom(ParChain& source) {
  if (&source == this) return;
  BeginClearing();
  source.BeginClearing();
  FreeAll();
  source.Layout.reset();
  std::swap(first_, source.first_);
  std::swap(last_, source.last_);
  std::swap(count_, source.count_);
  std::swap(chars_, source.chars_);
  std::swap(index_, source.index_);
  std::swap(changed_, source.changed_);
  for (TWPParRecord& par : *this) {
    par.Layout.reset();
    par.chain_ = this;
    par.MarkChanged();
  }
  source.EndClearing();
  EndClearing();
}

void ParChain::CopyFrom(const ParChain& source) {
  ParChain copy;
  CopyContents(*source.first_, *copy.first_);
  for (const TWPParRecord* par = source.first_->next_; par; par = par->next_) copy.InsertCopy(copy.last_, *par);
  TakeFrom(copy);
}

void ParChain::MarkAllChanged() {
  const unsigned revision = revision_;  // it is the same text
  for (TWPParRecord& par : *this) par.MarkChanged();
  revision_ = revision;
}

}  // namespace quillbox::wp
