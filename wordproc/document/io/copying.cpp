#include "wordproc/document/io/copying.h"

#include <numeric>

#include "wordproc/document/document.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/object.h"

namespace quillbox::wp {
namespace {

// Nothing is laid out, reported or recorded while one document is filled from another.
class CopyScope {
 public:
  explicit CopyScope(TWPRTFText& target)
      : update_(target), quiet_(target.Progress.NoProgress, true), loading_(target.Switches.Loading, true) {}

 private:
  UpdateScope update_;
  ScopedValue<bool> quiet_;
  ScopedValue<bool> loading_;
};

void StartAtTop(TWPRTFText& text) {
  text.Cursor = {text.FirstPar(), 0};
  UpdateNumbering(text);
  text.Header.SignalChange();
}

}  // namespace

DocumentCopier::DocumentCopier(TWPRTFText& target, const TWPRTFText& source) : target_(target), source_(source) {
  PrepareCopyMaps();
}

void DocumentCopier::PrepareCopyMaps() {
  const TTextHeader& from = source_.Header;
  TTextHeader& to = target_.Header;
  for (int slot = 0; slot < kFontSlots; ++slot) {
    const FontEntry& font = from.Fonts[slot];
    if (font.Name.empty()) continue;
    font_map_[slot] = static_cast<std::uint8_t>(to.AddFontCharset(font.Name, font.Charset));
    if (FontEntry& own = to.Fonts[font_map_[slot]]; own.Name == font.Name) own.Family = font.Family;
  }
  to.WorkTabSet.reset();  // so that a full table does not give up those just entered
  for (int slot = 0; slot < kTabSlots; ++slot) {
    to.ExactTabs = true;
    tab_map_[slot] = to.AddTab(from.TabStops[slot].Pos, from.TabStops[slot].Kind);
  }
  std::iota(color_map_.begin(), color_map_.end(), std::uint8_t{0});
  for (int i = 1; i < kColorSlots; ++i) {
    const ColorEntry& color = from.Colors[i];
    int index = 0;
    if (!color.Used || color == to.Colors[i]) continue;
    to.FindColor(color.Color, target_.FullColorMode, index);
    if (index != 0) color_map_[i] = static_cast<std::uint8_t>(index);
  }
}

// ---- Paragraphs ----

void DocumentCopier::AppendParagraphsFrom(const TWPParRecord* first, ParChain& chain) {
  if (!first) return;
  const TWPParRecord* const last = first->Chain().Last();  // the chain may be the one that grows
  TWPParRecord* par = chain.Last();
  const bool fills_last = par->Empty() && !par->IsCell();
  for (const TWPParRecord* from = first; from; from = from == last ? nullptr : from->Next()) {
    if (from != first || !fills_last) par = &chain.InsertBlank(par);
    CopyFormat(*from, *par);
    CopyText(*from, *par);
  }
  InitializeObjects(target_);
}

void DocumentCopier::CopyFormat(const TWPParRecord& from, TWPParRecord& to) {
  const bool starts_page = to.Has(parNewPage);
  to.Properties() = from.Properties();
  to.ParFlags -= {parProtected, parCellSelected, parHasDeleted};
  if (starts_page) to.ParFlags.Add(parNewPage);
  to.ParId = 0;
  to.Attr = WithoutReference(MapLook(from.Attr));
  to.Number = MapNumbering(from);
  to.StyleNo = MapStyle(from.StyleNo);
  MapColorsAndTabs(to);
  if (from.IsCell()) CopyCell(from, to);
  to.MarkChanged();
}

void DocumentCopier::CopyCell(const TWPParRecord& from, TWPParRecord& to) {
  to.SpaceAfter = 0;
  to.SetCell(from.Cell());
  TWPCell& cell = to.GetParExtraData();
  const TWPCell* before = to.Has(parCellHasPrev) && to.Prev() ? to.Prev()->Cell() : nullptr;
  cell.Left = static_cast<std::uint8_t>(before ? std::min(before->Left + before->Width, kRowWidth) : 0);
  const auto [table, is_new] = tables_.try_emplace(cell.TableNo);
  if (is_new) table->second = target_.Tables.AddCopyOf(source_.Tables.TableOf(cell.TableNo));
  cell.TableNo = table->second;
}

void DocumentCopier::CopyText(const TWPParRecord& from, TWPParRecord& to) {
  from.Content().ForEachRun(0, from.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
    if (!attr.Style.Has(afsDelete)) to.Append(from.Text().substr(start, end - start), MapAttr(attr));
  });
  to.ShrinkToFit();
}

void DocumentCopier::AppendChar(const TWPCharAttrRecord& attr, char16_t c, const TWPParRecord& par) {
  TWPParRecord* last = target_.Edited().Last();
  if (c == kParagraphEnd || c == kPageBreak) {
    last = &last->Chain().InsertBlank(last);
    CopyFormat(par, *last);
    last->ParFlags.Set(parNewPage, c == kPageBreak);
  } else if (c != 0) {
    last->Append(c, MapAttr(attr));
  }
  target_.Cursor = EndOf(*last);
}

// ---- Numbers ----

TWPCharAttrRecord DocumentCopier::MapLook(TWPCharAttrRecord attr) const {
  attr.Font = font_map_[attr.Font];
  if (target_.FullColorMode) {
    attr.Color = color_map_[attr.Color];
    attr.BGColor = color_map_[attr.BGColor];
  }
  return attr;
}

TWPCharAttrRecord DocumentCopier::MapAttr(const TWPCharAttrRecord& source) {
  TWPCharAttrRecord attr = MapLook(source);
  if (attr.Style.Has(afsIsObject)) {
    attr.Obj = MapReference(attr.Obj);
  } else if (attr.Style.Has(afsIsFootnote)) {
    attr.Obj = target_.Footnotes.AddCopyOf(source_.Footnotes.ItemByNumber(attr.Obj));
    if (attr.Obj == 0) attr.Style.Remove(afsIsFootnote);
  } else if (attr.Style.HasAny({afsIsInsertpoint, afsAutomatic})) {
    attr.Obj = MapInsertpoint(attr.Obj);
  }
  return attr;
}

void DocumentCopier::MapColorsAndTabs(ParProperties& par) const {
  if (target_.FullColorMode) {
    par.Color = color_map_[par.Color];
    for (std::uint8_t& side : par.BrdColor) side = color_map_[side];
  }
  if (par.Tabs.none()) return;
  const TabSet tabs = std::exchange(par.Tabs, {});
  for (int slot = 0; slot < kTabSlots; ++slot)
    if (tabs[slot] && tab_map_[slot] >= 0) par.Tabs.set(tab_map_[slot]);
}

int DocumentCopier::MapNumbering(const ParProperties& par) {
  const TWPRTFNumberingStyle* style = par.Number != 0 ? source_.NumberStyles.StyleOfParagraph(par) : nullptr;
  if (!style) return 0;
  const auto [known, is_new] = numberings_.try_emplace(style->Number);
  if (!is_new) return known->second;
  // Two lists may look alike and still count apart: its own number is the best match.
  const NumberingLook& look = *style;
  const TWPRTFNumberingStyle* namesake = target_.NumberStyles.FindStyle(style->Number, 0);
  const bool is_same = namesake && static_cast<const NumberingLook&>(*namesake) == look;
  return known->second = is_same ? style->Number : target_.NumberStyles.FindOrAddStyle(look);
}

int DocumentCopier::MapStyle(int number) {
  const TWPRTFTextStyle* style = source_.Styles.GetStyle(number);
  if (!style) return 0;
  const std::string name = source_.Styles.GetStyleName(number);
  if (const int own = target_.Styles.FindStyle(name)) return own;
  const int own = target_.Styles.AddStyle(name);
  TWPRTFTextStyle& copy = *target_.Styles.GetStyle(own) = *style;
  copy.Attr = MapLook(style->Attr);
  copy.Par.Number = MapNumbering(style->Par);
  MapColorsAndTabs(copy.Par);
  return own;
}

int DocumentCopier::MapReference(int number) {
  TTextObj* entry = source_.References.FindReference(number);
  if (!entry) return 0;
  TWPObjReferenceList& list = target_.References;
  if (const auto known = references_.find(number); known != references_.end()) {
    list.AddUse(known->second);
    return known->second;
  }
  if (entry->IsCode(kBookmarkKind))
    if (const TTextObj* namesake = list.FindField(entry->FieldName, kBookmarkKind))
      return references_[number] = namesake->Number;

  ObjectPtr object = CopyObject(*entry);
  TTextObj& copy = *list.FindReference(list.AddCopyOf(entry));
  copy.Placed = copy.Marked = false;
  copy.Par = nullptr;
  copy.Object = std::move(object);
  if (copy.Object) {
    copy.Object->Text = &target_;
    copy.Object->Reference = &copy;
    copy.Object->Initialised = false;
  }
  return references_[number] = copy.Number;
}

ObjectPtr DocumentCopier::CopyObject(TTextObj& entry) {
  if (!entry.Object) return nullptr;
  const std::string& name = entry.Object->ObjName;
  const TTextObj* namesake = name.empty() ? nullptr : target_.References.FindObjectByName(name);
  if (namesake && !namesake->Object->NoSharing) return namesake->Object;

  const ScopedValue at_work(entry.Object->Reference, &entry);
  ObjectPtr clone = entry.Object->Clone();
  if (clone && entry.Width > 0) clone->SetWidthTW(entry.Width);
  if (clone && entry.Height > 0) clone->SetHeightTW(entry.Height);
  return clone;
}

int DocumentCopier::MapInsertpoint(int number) {
  const Insertpoint* point = source_.Insertpoints.ItemByNumber(number);
  if (!point || point->Name.empty()) return number;
  const int own = target_.Insertpoints.FindName(point->Name);
  return own != 0 ? own : target_.Insertpoints.AddCopyOf(point);
}

// ---- Whole texts ----

void CopyDocument(const TWPRTFText& source, TWPRTFText& target) {
  if (&source == &target) return;
  {
    const CopyScope copying(target);
    target.Clear();
    const TLoadOptions options = target.Header.LoadOptions;
    if (!options.Has(loIgnorePageSize)) target.Header.Assign(source.Header);
    target.Header.DocumentFolder = source.Header.DocumentFolder;
    target.Header.UpdateTabDeviceValues();
    target.Insertpoints.Assign(source.Insertpoints);
    target.NumberStyles.Assign(source.NumberStyles);

    DocumentCopier copier(target, source);
    copier.AppendParagraphsFrom(source.Body().First(), target.Body());
    if (!options.Has(loIgnoreHeaderFooter)) target.HeaderFooters.ClearHeaderFooters();
    for (const auto& item : source.HeaderFooters) {
      if (options.Has(loIgnoreHeaderFooter)) continue;
      TWPSpecialTextProperty& own = target.HeaderFooters.AddHeaderFooter();
      own.Name = item->Name;
      own.Kind = item->Kind;
      own.Range = item->Range;
      copier.AppendParagraphsFrom(item->Chain().First(), own.Chain());
      UpdateNumbering(target, own.Chain());
    }
    StartAtTop(target);
  }
  target.Host().Assigned();
}

void CopyHeaderFooterTo(const TWPSpecialTextProperty& item, TWPRTFText& target) {
  const CopyScope copying(target);
  if (&item.Text() == &target) return target.Body().CopyFrom(item.Chain());
  target.Clear();
  target.Header.Assign(item.Text().Header);
  DocumentCopier(target, item.Text()).AppendParagraphsFrom(item.Chain().First(), target.Body());
  StartAtTop(target);
}

void CopyHeaderFooterTo(const TWPRTFText& source, TWPPagePropertyRange range, TWPPagePropertyKind kind,
                        TWPRTFText& target) {
  if (const TWPSpecialTextProperty* item = source.HeaderFooters.FindHeaderFooter(range, kind))
    return CopyHeaderFooterTo(*item, target);
  target.Clear();
  target.Header.Assign(source.Header);
}

void SetHeaderFooterFromText(TWPRTFText& target, TWPPagePropertyRange range, TWPPagePropertyKind kind,
                             const TWPRTFText* source) {
  const CopyScope copying(target);
  TWPSpecialTextProperty& item = target.HeaderFooters.GetHeaderFooter(range, kind);
  if (source)
    item.Assign(source);
  else
    target.HeaderFooters.Remove(item);
}

bool GetNextChar(TWPRTFText& text, TWPCharAttrRecord& attr, char16_t& c, const TWPParRecord*& par) {
  TextPos& cursor = text.Cursor;
  cursor.offset = std::max(cursor.offset, 0);
  if (cursor.offset < cursor.par->Length()) {
    attr = cursor.par->AttrAt(cursor.offset);
    c = cursor.par->CharAt(cursor.offset++);
  } else if (cursor.par->Next()) {
    cursor = {cursor.par->Next(), 0};
    c = cursor.par->Has(parNewPage) ? kPageBreak : kParagraphEnd;
  } else {
    par = cursor.par;
    c = 0;
    return false;
  }
  par = cursor.par;
  return true;
}

}  // namespace quillbox::wp
