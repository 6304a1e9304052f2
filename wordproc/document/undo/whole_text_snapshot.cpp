#include <list>

#include "wordproc/document/document.h"
#include "wordproc/document/objects/object.h"
#include "wordproc/document/undo/snapshots.h"

namespace quillbox::wp {
namespace {

template <class Item>
std::vector<Item> ItemsOf(const TWPCustomList<Item>& list) {
  return {list.begin(), list.end()};
}

// A copy of the structure: exact, and it needs neither a writer nor a reader. Objects are
// shared with the document. Slots and entries that came later stay, unused.
class WholeTextSnapshot : public Snapshot {
 public:
  explicit WholeTextSnapshot(TWPRTFText& text)
      : text_(text),
        references_(ItemsOf(text.References)),
        insertpoints_(ItemsOf(text.Insertpoints)),
        footnotes_(ItemsOf(text.Footnotes)),
        tables_(ItemsOf(text.Tables)),
        uses_stored_lines_(text.UseStoredLineHeights) {
    Copy(text.Body(), body_);
    for (const auto& item : text.HeaderFooters) {
      SideText& kept = side_texts_.emplace_back();
      kept.id = item->Id();
      kept.name = item->Name;
      kept.kind = item->Kind;
      kept.range = item->Range;
      Copy(item->Chain(), kept.chain);
    }
    header_.Assign(text.Header);
    numbering_.Assign(text.NumberStyles);
    variables_.Assign(text.RTFVariables);
  }

  std::unique_ptr<Snapshot> Restore() override {
    auto opposite = std::make_unique<WholeTextSnapshot>(text_);
    text_.Body().TakeFrom(body_);
    RestoreLists();
    RestoreSideTexts();
    RestoreHeader();
    return opposite;
  }

 private:
  struct SideText {
    int id = 0;
    std::string name;
    TWPPagePropertyKind kind = wpIsHeader;
    TWPPagePropertyRange range = wpraIgnored;
    ParChain chain;
  };

  static void Copy(const ParChain& source, ParChain& target) {
    target.CopyFrom(source);
    for (TWPParRecord& par : target) {
      if (!par.Has(parHasDeleted)) continue;
      par.ParFlags.Remove(parHasDeleted);
      par.ChangeAttrs(0, par.Length(), [](TWPCharAttrRecord& attr) { attr.Style.Remove(afsDelete); });
    }
  }

  void RestoreLists() {
    text_.Insertpoints.Restore(insertpoints_);
    text_.Footnotes.Restore(footnotes_);
    text_.Tables.Restore(tables_);
    text_.NumberStyles.Assign(numbering_);
    text_.RTFVariables.Assign(variables_);
    text_.UseStoredLineHeights = uses_stored_lines_;

    // After a Clear the same number may stand for another object, which must go first.
    for (const TTextObj& kept : references_) {
      const TTextObj* now = text_.References.FindReference(kept.Number);
      if (now && now->Object != kept.Object) text_.References.DeleteItem(kept.Number);
    }
    text_.References.Restore(references_);
    for (TTextObj& entry : text_.References) {
      entry.Placed = false;
      entry.Par = nullptr;
      if (!entry.Object) continue;
      entry.Object->Text = &text_;
      entry.Object->Reference = &entry;
    }
  }

  void RestoreSideTexts() {
    TWPHeaderFooterCollection& items = text_.HeaderFooters;
    for (int i = items.Count() - 1; i >= 0; --i) {
      const auto is_kept = [&](const SideText& kept) { return kept.id == items.Items(i)->Id(); };
      if (std::none_of(side_texts_.begin(), side_texts_.end(), is_kept)) items.Remove(*items.Items(i));
    }
    for (SideText& kept : side_texts_) {
      TWPSpecialTextProperty* item = items.FindById(kept.id);
      if (!item) item = &items.AddHeaderFooter(kept.id);
      item->Name = kept.name;
      item->Kind = kept.kind;
      item->Range = kept.range;
      item->SetParagraphs(kept.chain);
    }
  }

  void RestoreHeader() {
    TTextHeader& header = text_.Header;
    for (size_t i = 0; i < header.Fonts.size(); ++i)
      if (!header_.Fonts[i].Name.empty()) header.Fonts[i] = header_.Fonts[i];
    for (size_t i = 0; i < header.Colors.size(); ++i)
      if (header_.Colors[i].Used) header.Colors[i] = header_.Colors[i];
    for (size_t i = 0; i < header.TabStops.size(); ++i)
      if (header_.TabStops[i].Pos != 0) header.TabStops[i] = header_.TabStops[i];
    header.SortTabs();
    header.Page = header_.Page;
    header.UpdateTabDeviceValues();
    text_.Host().ResetWidthCache();
    header.SignalChange();
  }

  TWPRTFText& text_;
  ParChain body_;
  std::list<SideText> side_texts_;
  TTextHeader header_;
  TWPRTFNumberingStyleCollection numbering_;
  std::vector<TTextObj> references_;
  std::vector<Insertpoint> insertpoints_;
  std::vector<Footnote> footnotes_;
  std::vector<TWPTable> tables_;
  TWPRTFExtraDataCollection variables_;
  bool uses_stored_lines_;
};

}  // namespace

std::unique_ptr<Snapshot> TakeWholeTextSnapshot(TWPRTFText& text) {
  return std::make_unique<WholeTextSnapshot>(text);
}

}  // namespace quillbox::wp
