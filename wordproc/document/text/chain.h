#pragma once

#include <memory>
#include <vector>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

// Told of what would leave a position pointing at nothing. The document watches its chains.
class ChainWatcher {
 public:
  virtual void ParagraphLeaving(TWPParRecord& par) = 0;  // it is still linked
  virtual void CharactersLeaving(TWPParRecord& par, int from, int to) = 0;
  virtual void ParagraphShortened(TWPParRecord& par) = 0;
  virtual void ChainClearing(ParChain& chain) = 0;  // instead of ParagraphLeaving for each
  virtual void ChainCleared(ParChain& chain) = 0;

 protected:
  ~ChainWatcher() = default;
};

// The paragraphs of one text: the body, a header, or what a reader has just read. It owns
// them and always holds at least one.
//
// Indexes and absolute positions come from a table that holds from the first paragraph to
// the last change and is extended on demand. Work at one place, or moving through the
// text, so costs the same in any length of text.
class ParChain {
 public:
  ParChain();
  ParChain(const ParChain&) = delete;
  ParChain& operator=(const ParChain&) = delete;
  ~ParChain();

  TWPParRecord* First() const { return first_; }
  TWPParRecord* Last() const { return last_; }
  int Count() const { return count_; }
  int Length() const { return chars_ + count_ - 1; }  // the absolute position of its end
  bool IsEmpty() const { return count_ == 1 && chars_ == 0; }

  unsigned Revision() const { return revision_; }  // another one after every change of text or format
  TWPParRecord* At(int index) const;               // null outside
  TextPos PosAt(int absolute) const;               // clamped to the text

  // These two come from one pass over the text, which is made again after a change.
  int PageBreaksUpTo(const TWPParRecord& par) const;  // its own included
  TextPos FirstMarkOf(int reference) const;           // the entry's object or opening mark; none without one

  //   for (TWPParRecord& par : chain) ...
  class Iterator {
   public:
    explicit Iterator(TWPParRecord* par) : par_(par) {}
    TWPParRecord& operator*() const { return *par_; }
    void operator++() { par_ = par_->Next(); }
    bool operator==(const Iterator&) const = default;

   private:
    TWPParRecord* par_;
  };
  Iterator begin() const { return Iterator(first_); }
  Iterator end() const { return Iterator(nullptr); }

  // ---- Raw changes: no undo, no protection ----
  // An empty paragraph without format behind `after`; null puts it in front of all.
  TWPParRecord& InsertBlank(TWPParRecord* after);
  // An empty paragraph that goes on in the format of `after`, but is no cell.
  TWPParRecord& InsertParagraphAfter(TWPParRecord& after, bool copy_borders = true);
  TWPParRecord& InsertCopy(TWPParRecord* after, const TWPParRecord& source);
  // Returns its successor. The only paragraph is emptied instead.
  TWPParRecord* DeleteParagraph(TWPParRecord& par);
  void Clear();                     // leaves one blank paragraph
  void TakeFrom(ParChain& source);  // its paragraphs take the place of ours; it is left blank
  void CopyFrom(const ParChain& source);

  // ---- For the layout ----
  // In no order. New paragraphs are among them, and the neighbours of removed ones.
  const std::vector<TWPParRecord*>& ChangedParagraphs() const { return changed_; }
  void MarkAllChanged();
  std::unique_ptr<LayoutData> Layout;  // dropped when the chain is cleared or replaced

  void SetWatcher(ChainWatcher* watcher) { watcher_ = watcher; }

 private:
  friend class TWPParRecord;
  struct Landmarks;
  const Landmarks& CurrentLandmarks() const;
  bool IsIndexed(const TWPParRecord& par) const {
    return static_cast<size_t>(par.index_) < index_.size() && index_[par.index_] == &par;
  }
  void IndexNext() const;
  void IndexUpTo(const TWPParRecord& par) const;
  void DropIndexBehind(const TWPParRecord* par);
  void TextResized(TWPParRecord& par, int growth);
  void FreeAll();
  void BeginClearing();
  void EndClearing();

  TWPParRecord* first_ = nullptr;
  TWPParRecord* last_ = nullptr;
  int count_ = 0;
  int chars_ = 0;
  unsigned revision_ = 0;
  mutable std::vector<TWPParRecord*> index_;
  mutable std::unique_ptr<Landmarks> landmarks_;
  std::vector<TWPParRecord*> changed_;
  ChainWatcher* watcher_ = nullptr;
};

}  // namespace quillbox::wp
