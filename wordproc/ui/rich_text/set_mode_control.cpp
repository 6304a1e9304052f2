#include "wordproc/ui/rich_text/set_mode_control.h"

#include "platform/base/collation.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

// Without FullColorMode one byte holds both colours.
constexpr int kHalfBits = 4;
constexpr int kLowHalf = 0x0F;
constexpr int kHighHalf = 0xF0;
constexpr int kNoFont = 255;

std::uint8_t Byte(int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, UINT8_MAX)); }

NumberingLook UsualLookOf(TWPNumberStyle kind) {
  NumberingLook look;
  look.Style = kind;
  look.Indent = kDefaultNumberingIndent;
  if (kind == wp_bullet) {
    look.TextB += WPBulletChar;
    look.Font = WPBulletFontName;
  } else {
    look.TextA += kind == wp_lg_a || kind == wp_a ? u')' : u'.';
  }
  return look;
}

}  // namespace

TWPSetModeControl::TWPSetModeControl(TWPCustomRichText& editor) : PartOf(editor) {}

void TWPSetModeControl::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TWPSetModeControl*>(&source);
  if (!other) return TPersistent::Assign(source);
  const auto own_color = [&](int index) {
    return &other->text_ == &text_ || index == 0
               ? index
               : text_.Header.GetColorIndex(other->text_.Header.ColorOfIndex(index));
  };
  BeginChange();
  SetAlignment(other->GetAlignment());
  new_par_.Borders() = other->ShownParagraph().Borders();
  par_mask_ |= {ParChange::BorderLines, ParChange::BorderWidth};
  SetColor(own_color(other->GetColor()));
  SetBKColor(own_color(other->GetBKColor()));
  SetFontName(other->GetFontName());
  SetOutlineLevel(other->GetOutlineLevel());
  SetOutlineStyle(other->GetOutlineStyle());
  SetOutlineMode(other->GetOutlineMode());
  SetSize(other->GetSize());
  if (other->GetParShading() > 0) SetParColor(own_color(other->GetParColor()));
  SetParShading(other->GetParShading());
  SetIndentLeft(other->GetIndentLeft());
  SetIndentRight(other->GetIndentRight());
  SetIndentFirst(other->GetIndentFirst());
  SetSpaceBefore(other->GetSpaceBefore());
  SetSpaceAfter(other->GetSpaceAfter());
  SetSpaceBetween(other->GetSpaceBetween());
  SetParId(other->GetParId());
  SetMultSpaceBetween(other->GetMultSpaceBetween());
  EndChange();
}

// ---- Requests ----

void TWPSetModeControl::EndChange() {
  lock_count_ = std::max(lock_count_ - 1, 0);
  ApplyChanges();
}

void TWPSetModeControl::ApplyChanges() {
  if (lock_count_ > 0 || (par_mask_.Empty() && char_mask_.Empty())) return;
  const ParChanges par_mask = std::exchange(par_mask_, {});
  const AttrChanges char_mask = std::exchange(char_mask_, {});
  const ParProperties par = std::exchange(new_par_, {});
  const TWPCharAttrRecord attr = std::exchange(new_attr_, {});
  {
    const SeparateStep step(text_, UndoAction::None);
    const ScopedValue unprotected(text_.Switches.IgnoreProtection,
                                  text_.Switches.IgnoreProtection || par_mask.Has(ParChange::Protected));
    if (!par_mask.Empty()) engine_.Formats.ApplyParAttrs(par, par_mask);
    if (!char_mask.Empty()) engine_.Formats.ApplyCharAttrs(attr, char_mask);
  }
  editor_.Tools.RefreshParagraphState();
  editor_.Tools.RefreshCharState();
  editor_.KeepCursorVisible();
}

void TWPSetModeControl::Request(ParChange change) {
  par_mask_.Add(change);
  ApplyChanges();
}

void TWPSetModeControl::Request(AttrChange change) {
  char_mask_.Add(change);
  ApplyChanges();
}

void TWPSetModeControl::RequestFlag(ParFlag flag, bool on, ParChange change) {
  new_par_.ParFlags.Set(flag, on);
  Request(change);
}

void TWPSetModeControl::RequestValue(int ParProperties::*field, int value, ParChange change) {
  new_par_.*field = value;
  Request(change);
}

// ---- Characters ----

void TWPSetModeControl::SetStyle(WrtStyle style) {
  new_attr_.Style = style;
  Request(AttrChange::SetStyle);
}

void TWPSetModeControl::IncludeStyle(WrtStyle style) {
  new_attr_.Style |= style;
  Request(AttrChange::AddStyle);
}

int TWPSetModeControl::GetColor() const {
  return text_.FullColorMode ? text_.CurrentAttr.Color : text_.CurrentAttr.Color & kLowHalf;
}

void TWPSetModeControl::SetColor(int index) {
  new_attr_.Color = Byte(text_.FullColorMode ? index : (new_attr_.Color & kHighHalf) | (index & kLowHalf));
  Request(AttrChange::Color);
}

int TWPSetModeControl::GetBKColor() const {
  return text_.FullColorMode ? text_.CurrentAttr.BGColor : text_.CurrentAttr.Color >> kHalfBits;
}

void TWPSetModeControl::SetBKColor(int index) {
  if (text_.FullColorMode)
    new_attr_.BGColor = Byte(index);
  else
    new_attr_.Color = Byte((new_attr_.Color & kLowHalf) | (index & kLowHalf) << kHalfBits);
  Request(AttrChange::BGColor);
}

std::string TWPSetModeControl::GetFontName() const {
  return GetFontNr() == kNoFont ? std::string() : text_.Header.Fonts[GetFontNr()].Name;
}

void TWPSetModeControl::SetFontName(const std::string& name) { SetFontNr(text_.Header.AddFont(name)); }

void TWPSetModeControl::SetFontNr(int slot) {
  new_attr_.Font = Byte(slot);
  Request(AttrChange::Font);
}

int TWPSetModeControl::GetSize() const {
  return text_.CurrentAttr.Size != 0 ? text_.CurrentAttr.Size : WPDefaultFontSize;
}

void TWPSetModeControl::SetSize(int points) {
  new_attr_.Size = Byte(points);
  Request(AttrChange::Size);
}

// ---- Paragraphs ----

const TWPParRecord& TWPSetModeControl::ShownParagraph() const {
  const TWPParRecord* only_reached = engine_.Marking.SelectionEndParExcluded();
  return only_reached && only_reached->Prev() ? *only_reached->Prev() : *text_.Cursor.par;
}

void TWPSetModeControl::SetAlignment(TParAlign align) {
  new_par_.Align = align;
  Request(ParChange::Align);
}

TParVertAlign TWPSetModeControl::GetVertAlignment() const {
  const TWPParRecord& par = ShownParagraph();
  if (!par.IsCell()) return paralVertTop;
  return par.Has(parCellVertCenter) ? paralVertCenter : par.Has(parCellVertBottom) ? paralVertBottom : paralVertTop;
}

void TWPSetModeControl::SetVertAlignment(TParVertAlign align) {
  new_par_.ParFlags.Set(parCellVertCenter, align == paralVertCenter);
  RequestFlag(parCellVertBottom, align == paralVertBottom, ParChange::VertAlign);
}

void TWPSetModeControl::SetIndentLeft(int twips) {
  RequestValue(&ParProperties::IndentLeft, ClampTwips(twips), ParChange::IndentLeft);
}
void TWPSetModeControl::SetIndentRight(int twips) {
  RequestValue(&ParProperties::IndentRight, ClampTwips(twips), ParChange::IndentRight);
}
void TWPSetModeControl::SetIndentFirst(int twips) {
  RequestValue(&ParProperties::IndentFirst, ClampTwips(twips), ParChange::IndentFirst);
}
void TWPSetModeControl::SetSpaceBefore(int twips) {
  RequestValue(&ParProperties::SpaceBefore, ClampTwips(twips), ParChange::SpaceBefore);
}
void TWPSetModeControl::SetSpaceAfter(int twips) {
  RequestValue(&ParProperties::SpaceAfter, ClampTwips(twips), ParChange::SpaceAfter);
}
void TWPSetModeControl::SetSpaceBetween(int twips) {
  RequestValue(&ParProperties::SpaceBetween, ClampTwips(twips), ParChange::SpaceBetween);
}
void TWPSetModeControl::SetParId(int id) { RequestValue(&ParProperties::ParId, id, ParChange::ParId); }

void TWPSetModeControl::SetParColor(int index) {
  new_par_.Color = Byte(index);
  Request(ParChange::Color);
}

void TWPSetModeControl::SetParShading(int percent) {
  new_par_.Shading = Byte(std::min(percent, 100));
  Request(ParChange::Shading);
}

std::string TWPSetModeControl::GetStyleName() const { return editor_.GetStyleName(ShownParagraph().StyleNo); }

void TWPSetModeControl::SetStyleName(const std::string& name) {
  RequestValue(&ParProperties::StyleNo, editor_.AddStyle(name), ParChange::Style);
}

void TWPSetModeControl::SetBorderRecord(const ParBorders& borders) {
  new_par_.Borders() = borders;
  par_mask_ |= {ParChange::BorderColors, ParChange::BorderWidth, ParChange::BorderSpace};
  Request(ParChange::BorderLines);
}

// ---- Lists and outline ----

void TWPSetModeControl::SetNumberStyle(int number) {
  RequestValue(&ParProperties::Number, number, ParChange::Number);
}

void TWPSetModeControl::SetOutlineLevel(int level) {
  level = std::clamp(level, 0, kNumberingLevels);
  if (GetOutlineLevel() == 0 && level > 0) {
    new_par_.Number = text_.NumberStyles.GetGroupLevelStyle(kOutlineGroup, level)->Number;
    par_mask_.Add(ParChange::Number);
  }
  new_par_.NumLevel = Byte(level);
  Request(ParChange::NumLevel);
}

TWPRTFNumberingStyle* TWPSetModeControl::GetExNumberStyle() const {
  return text_.NumberStyles.StyleOfParagraph(ShownParagraph());
}

void TWPSetModeControl::SetExNumberStyle(const TWPRTFNumberingStyle* style) {
  new_par_.NumLevel = Byte(style && style->Group > 0 ? style->LevelInGroup : 0);
  par_mask_.Add(ParChange::NumLevel);
  SetNumberStyle(style ? style->Number : 0);
}

TWPNumberStyle TWPSetModeControl::GetOutlineStyle() const {
  const TWPRTFNumberingStyle* style = GetExNumberStyle();
  return style ? style->Style : wp_none;
}

void TWPSetModeControl::SetOutlineStyle(TWPNumberStyle kind) { SetNumberStyle(NumberingOfKind(kind)); }

int TWPSetModeControl::NumberingOfKind(TWPNumberStyle kind) {
  if (kind == wp_none) return 0;
  for (const TWPParRecord* par = text_.Cursor.par; par; par = par->Next()) {
    if (par->Number == 0 || par->NumLevel != 0) continue;
    const TWPRTFNumberingStyle* style = text_.NumberStyles.StyleOfParagraph(*par);
    if (style && style->Style == kind) return par->Number;
  }
  const NumberingLook usual = UsualLookOf(kind);
  for (const auto& style : text_.NumberStyles) {
    const bool same_sign = kind != wp_bullet || (style.TextB == usual.TextB && SameText(style.Font, usual.Font));
    if (style.Style == kind && style.Group == 0 && same_sign) return style.Number;
  }
  return text_.NumberStyles.FindOrAddStyle(usual);
}

void TWPSetModeControl::SetNumberStart(int value) {
  TWPParRecord& par = *text_.Cursor.par;
  if (par.NumberStart == value || engine_.ReadOnly) return;
  text_.History.SaveUndo(&par, SnapshotKind::Properties, UndoAction::ChangeAttributes);
  par.NumberStart = value;
  par.MarkChanged();
  if (lock_count_ == 0) engine_.FormatAndShow();
}

void TWPSetModeControl::SetOutlineMode(bool on) { Request(on ? ParChange::OutlineOn : ParChange::OutlineOff); }

// ---- Tables ----

const TWPCell* TWPSetModeControl::CursorCell() const {
  return text_.Cursor.par->IsCell() ? text_.Cursor.par->Cell() : nullptr;
}

std::string TWPSetModeControl::GetCellName() const { return CursorCell() ? CursorCell()->CellName : std::string(); }
std::string TWPSetModeControl::GetCellCommand() const {
  return CursorCell() ? CursorCell()->CellCommand : std::string();
}
int TWPSetModeControl::GetCellFormat() const { return CursorCell() ? CursorCell()->CellFormat : 0; }

void TWPSetModeControl::SetCellName(const std::string& name) {
  engine_.Formats.SetCellProps(name, {}, {CellProp::Name}, 0);
}
void TWPSetModeControl::SetCellCommand(const std::string& command) {
  engine_.Formats.SetCellProps({}, command, {CellProp::Command}, 0);
}
void TWPSetModeControl::SetCellFormat(int value) { engine_.Formats.SetCellProps({}, {}, {CellProp::Value}, value); }

std::string TWPSetModeControl::GetTableName() const {
  const TWPTable* table = CursorCell() ? text_.Tables.TableOf(CursorCell()->TableNo) : nullptr;
  return table ? table->Name : std::string();
}

void TWPSetModeControl::SetTableName(const std::string& name) {
  if (CursorCell()) text_.Tables.SetItemName(CursorCell()->TableNo, name);
}

}  // namespace quillbox::wp
