#include "wordproc/document/undo/snapshots.h"

#include "wordproc/document/document.h"
#include "wordproc/document/objects/entries.h"

namespace quillbox::wp {
namespace {

// States of the moment that no step brings back.
constexpr ParFlagSet kPassingFlags{parCellSelected, parHasDeleted};

bool KeepsText(SnapshotKind kind) {
  return kind == SnapshotKind::Paragraph || kind == SnapshotKind::Text || kind == SnapshotKind::ParRemoved;
}

// Any part of one paragraph, or its absence. The paragraph is found again by its index.
class ParagraphSnapshot : public Snapshot {
 public:
  ParagraphSnapshot(TWPRTFText& text, const TWPParRecord& par, SnapshotKind kind)
      : text_(text), kind_(kind), index_(par.Index()), properties_(par.Properties()), mark_(par.Attr) {
    properties_.ParFlags -= kPassingFlags;
    concerns_numbering_ = par.Number != 0 || (par.Prev() && par.Prev()->Number != 0);
    if (par.Cell()) cell_ = std::make_unique<TWPCell>(*par.Cell());
    if (const TWPTable* table =
            kind == SnapshotKind::Table && cell_ ? text.Tables.TableOf(cell_->TableNo) : nullptr)
      table_ = std::make_unique<TableValues>(*table);
    if (!KeepsText(kind)) return;
    content_ = par.Content();
    if (par.Has(parHasDeleted))
      content_.ChangeAttrs(0, content_.Length(), [](TWPCharAttrRecord& attr) { attr.Style.Remove(afsDelete); });
    AddLineRefs(text_, content_);
    CountUndoUses(1);
  }

  ~ParagraphSnapshot() override {
    const ScopedValue still_placed(text_.References.SnapshotMode, true);
    CountUndoUses(-1);
    ReleaseLineRefs(text_, content_);
  }

  bool ConcernsNumbering() const override { return concerns_numbering_; }

  std::unique_ptr<Snapshot> Restore() override {
    if (kind_ == SnapshotKind::ParRemoved) return Reinsert();
    TWPParRecord* par = text_.Edited().At(index_);
    if (!par) return nullptr;
    if (kind_ == SnapshotKind::ParInserted) return Remove(*par);
    auto opposite = std::make_unique<ParagraphSnapshot>(text_, *par, kind_);
    if (KeepsText(kind_)) RestoreText(*par);
    RestoreFormat(*par);
    par->MarkChanged();
    return opposite;
  }

 private:
  void CountUndoUses(int sign) {
    content_.ForEachRun(0, content_.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      TTextObj* entry = attr.Style.Has(afsIsObject) ? text_.References.FindReference(attr.Obj) : nullptr;
      if (entry) entry->UndoRefCount += sign * (end - start);
    });
  }

  std::unique_ptr<Snapshot> Reinsert() {
    ParChain& chain = text_.Edited();
    if (index_ > chain.Count()) return nullptr;
    TWPParRecord& par = chain.InsertBlank(chain.At(index_ - 1));
    RestoreText(par);
    RestoreFormat(par);
    return std::make_unique<ParagraphSnapshot>(text_, par, SnapshotKind::ParInserted);
  }

  std::unique_ptr<Snapshot> Remove(TWPParRecord& par) {
    const bool is_only = par.Chain().Count() == 1;
    auto opposite = std::make_unique<ParagraphSnapshot>(
        text_, par, is_only ? SnapshotKind::Paragraph : SnapshotKind::ParRemoved);
    ReleaseLineRefs(text_, par.Content());
    if (is_only) {
      par.ParFlags = {};
      par.BrdLines = {};
      par.SetCell(nullptr);
    }
    par.Chain().DeleteParagraph(par);
    return opposite;
  }

  void RestoreText(TWPParRecord& par) {
    AddLineRefs(text_, content_);
    ReleaseLineRefs(text_, par.Content());
    par.SetContent(content_);
    par.Attr = mark_;
  }

  void RestoreFormat(TWPParRecord& par) {
    const auto copy = [&](ParAttrs attrs) {
      CopyParAttrsByMask(par, {}, properties_, false, attrs);
      par.AttrMask.Take(attrs, properties_.AttrMask);
    };
    switch (kind_) {
      case SnapshotKind::Text: break;
      case SnapshotKind::Indents: copy({ParAttr::IndentFirst, ParAttr::IndentLeft, ParAttr::IndentRight}); break;
      case SnapshotKind::Spacing:
        copy({ParAttr::SpaceBefore, ParAttr::SpaceAfter, ParAttr::SpaceBetween, ParAttr::MultSpaceBetween});
        break;
      case SnapshotKind::Style:
        par.StyleNo = properties_.StyleNo;
        par.AttrMask = properties_.AttrMask;
        break;
      case SnapshotKind::Alignment: copy({ParAttr::Align}); break;
      case SnapshotKind::Borders:
        copy({ParAttr::BrdLines, ParAttr::BrdWidth, ParAttr::BrdColor, ParAttr::BrdSpace});
        break;
      case SnapshotKind::Tabs: copy({ParAttr::Tabs}); break;
      case SnapshotKind::Cell:
      case SnapshotKind::Table:
        par.SetCell(cell_.get());
        if (table_) RestoreTable(par);
        break;
      default: par.Properties() = properties_; par.SetCell(cell_.get());
    }
  }

  // The bounds concern all cells of the table.
  void RestoreTable(TWPParRecord& cell) {
    const int number = cell_->TableNo;
    int left = 0;
    int right = 0;
    text_.Tables.GetTableInfo(number, left, right);
    text_.Tables.SetTableInfo(number, *table_);
    if (left == table_->Left && right == table_->Right) return;
    for (TWPParRecord& par : cell.Chain())
      if (par.Cell() && par.Cell()->TableNo == number) par.MarkChanged();
  }

  TWPRTFText& text_;
  SnapshotKind kind_;
  bool concerns_numbering_ = false;
  int index_;
  ParProperties properties_;
  TWPCharAttrRecord mark_;
  StyledText content_;
  std::unique_ptr<TWPCell> cell_;
  std::unique_ptr<TableValues> table_;
};

class PageSnapshot : public Snapshot {
 public:
  explicit PageSnapshot(TWPRTFText& text) : text_(text), page_(text.Header.Page) {}
  std::unique_ptr<Snapshot> Restore() override {
    auto opposite = std::make_unique<PageSnapshot>(text_);
    text_.Header.Page = page_;
    text_.Header.SignalChange();
    return opposite;
  }

 private:
  TWPRTFText& text_;
  PageBlock page_;
};

class WritingAttrSnapshot : public Snapshot {
 public:
  explicit WritingAttrSnapshot(TWPRTFText& text) : text_(text), attr_(text.CurrentAttr) {}
  std::unique_ptr<Snapshot> Restore() override {
    auto opposite = std::make_unique<WritingAttrSnapshot>(text_);
    text_.CurrentAttr = attr_;
    return opposite;
  }

 private:
  TWPRTFText& text_;
  TWPCharAttrRecord attr_;
};

// The size or the place of an object.
class ObjectSnapshot : public Snapshot {
 public:
  ObjectSnapshot(TWPRTFText& text, const TTextObj& entry, SnapshotKind kind)
      : text_(text), kind_(kind), kept_(entry) {
    kept_.Object = nullptr;
  }
  std::unique_ptr<Snapshot> Restore() override {
    TTextObj* entry = text_.References.FindReference(kept_.Number);
    if (!entry) return nullptr;
    auto opposite = std::make_unique<ObjectSnapshot>(text_, *entry, kind_);
    if (kind_ == SnapshotKind::ObjectSize) {
      SetObjectSize(text_, entry, kept_.Width, kept_.Height);
      return opposite;
    }
    entry->Type = kept_.Type;
    entry->RelX = kept_.RelX;
    entry->RelY = kept_.RelY;
    entry->Anchor = kept_.Anchor;
    entry->Wrap = kept_.Wrap;
    SetObjectSize(text_, entry, entry->Width, entry->Height);
    return opposite;
  }

 private:
  TWPRTFText& text_;
  SnapshotKind kind_;
  TTextObj kept_;
};

class StyleCollectionSnapshot : public Snapshot {
 public:
  StyleCollectionSnapshot(TWPRTFText& text, TWPCustomStyleCollection& collection)
      : text_(text), collection_(&collection) {
    collection.SaveToStream(saved_);
  }
  std::unique_ptr<Snapshot> Restore() override {
    if (!collection_ || collection_.Get() != text_.Host().StyleCollection()) return nullptr;
    auto opposite = std::make_unique<StyleCollectionSnapshot>(text_, *collection_);
    saved_.SetPosition(0);
    collection_->LoadFromStream(saved_);
    return opposite;
  }

 private:
  TWPRTFText& text_;
  TRef<TWPCustomStyleCollection> collection_;
  TMemoryStream saved_;
};

}  // namespace

std::unique_ptr<Snapshot> TakeSnapshot(TWPRTFText& text, TWPParRecord& par, SnapshotKind kind) {
  switch (kind) {
    case SnapshotKind::None:
    case SnapshotKind::ObjectSize:
    case SnapshotKind::ObjectPlace: return nullptr;
    case SnapshotKind::StyleCollection: return TakeStyleCollectionSnapshot(text);
    case SnapshotKind::WholeText: return TakeWholeTextSnapshot(text);
    case SnapshotKind::PageLayout: return std::make_unique<PageSnapshot>(text);
    case SnapshotKind::WritingAttr: return std::make_unique<WritingAttrSnapshot>(text);
    default: return std::make_unique<ParagraphSnapshot>(text, par, kind);
  }
}

std::unique_ptr<Snapshot> TakeObjectSnapshot(TWPRTFText& text, const TTextObj& entry, SnapshotKind kind) {
  return std::make_unique<ObjectSnapshot>(text, entry, kind);
}

std::unique_ptr<Snapshot> TakeStyleCollectionSnapshot(TWPRTFText& text) {
  TWPCustomStyleCollection* collection = text.Host().StyleCollection();
  return collection ? std::make_unique<StyleCollectionSnapshot>(text, *collection) : nullptr;
}

}  // namespace quillbox::wp
