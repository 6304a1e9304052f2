#include "wordproc/document/styles/paragraph_styles.h"

#include "platform/base/ansi.h"
#include "wordproc/document/document.h"

namespace quillbox::wp {
namespace {

constexpr WrtStyle kOverrideBits{afsParStyleBold, afsParStyleItalic, afsParStyleUnderline, afsParStyleFont,
                                 afsParStyleSize, afsParStyleColor,  afsParStyleBGColor};
constexpr int kFullShading = 100;

void CopyParAttr(ParProperties& par, ParAttr attr, const ParProperties& source) {
  switch (attr) {
    case ParAttr::IndentLeft: par.IndentLeft = source.IndentLeft; break;
    case ParAttr::IndentRight: par.IndentRight = source.IndentRight; break;
    case ParAttr::IndentFirst: par.IndentFirst = source.IndentFirst; break;
    case ParAttr::SpaceBefore: par.SpaceBefore = source.SpaceBefore; break;
    case ParAttr::MultSpaceBetween: par.ParFlags.Take({parMultSpacing}, source.ParFlags); break;
    case ParAttr::SpaceBetween: par.SpaceBetween = source.SpaceBetween; break;
    case ParAttr::SpaceAfter: par.SpaceAfter = source.SpaceAfter; break;
    case ParAttr::BrdLines: par.BrdLines = source.BrdLines; break;
    case ParAttr::BrdWidth: par.BrdWidth = source.BrdWidth; break;
    case ParAttr::BrdColor: par.BrdColor = source.BrdColor; break;
    case ParAttr::Align: par.Align = source.Align; break;
    case ParAttr::Color: par.Color = source.Color; break;
    case ParAttr::Shading: par.Shading = source.Shading; break;
    case ParAttr::Tabs: par.Tabs = source.Tabs; break;
    case ParAttr::Number:
    case ParAttr::NumLevel:
      par.Number = attr == ParAttr::NumLevel && source.NumLevel == 0 ? 0 : source.Number;
      par.NumLevel = source.NumLevel;
      break;
    case ParAttr::IsOutline: par.ParFlags.Take({parIsOutline}, source.ParFlags); break;
    case ParAttr::BrdSpace: par.BrdSpace = source.BrdSpace; break;
    case ParAttr::KeepTogether: par.ParFlags.Take({parKeepTogether}, source.ParFlags); break;
    case ParAttr::KeepWithNext: par.ParFlags.Take({parKeepWithNext}, source.ParFlags); break;
  }
}

// Whether an attribute that the style leaves open goes back to its default.
bool IsReset(const ParProperties& par, ParAttr attr, ParAttrs defined) {
  switch (attr) {
    case ParAttr::BrdLines:
    case ParAttr::BrdSpace:
    case ParAttr::KeepTogether:
    case ParAttr::KeepWithNext: return false;
    case ParAttr::BrdWidth:
    case ParAttr::BrdColor: return !par.IsCell();
    case ParAttr::Shading: return !defined.Has(ParAttr::Color);
    case ParAttr::Number: return !defined.Has(ParAttr::NumLevel);
    case ParAttr::NumLevel: return !defined.Has(ParAttr::Number);
    default: return true;
  }
}

void CopyCharAttr(TWPCharAttrRecord& attr, CharAttr which, const TWPCharAttrRecord& source) {
  switch (which) {
    case CharAttr::Bold: attr.Style.Take({afsBold}, source.Style); break;
    case CharAttr::Italic: attr.Style.Take({afsItalic}, source.Style); break;
    case CharAttr::Underline: attr.Style.Take({afsUnderline}, source.Style); break;
    case CharAttr::Font: attr.Font = source.Font; break;
    case CharAttr::Size: attr.Size = source.Size; break;
    case CharAttr::FontColor: attr.Color = source.Color; break;
    case CharAttr::FontBGColor: attr.BGColor = source.BGColor; break;
  }
}

void ChangeOutlineLevel(TWPRTFText& text, int step) {
  const UndoGroup group(text, UndoAction::Any);
  const TextRange range = text.Selection();
  for (TWPParRecord* par = range.start.par; par != range.end.par->Next(); par = par->Next()) {
    text.History.SaveUndo(par, SnapshotKind::Properties);
    par->OutlineLevel = std::min(par->OutlineLevel + step, 0);
    par->MarkChanged();
  }
  UpdateOutlineVisibility(text);
}

}  // namespace

// ---- The list ----

void ParagraphStyles::Clear() {
  names_.clear();
  styles_.clear();
  numbers_.clear();
  Normal = {};
}

int ParagraphStyles::FindStyle(std::string_view name) const {
  const auto found = numbers_.find(AnsiLowerCase(name));
  return found == numbers_.end() ? 0 : found->second;
}

int ParagraphStyles::AddStyle(std::string_view name) {
  if (name.empty()) return 0;
  if (const int number = FindStyle(name)) return number;
  TWPRTFTextStyle style;
  LoadStyleFromCollection(name, style);
  styles_.push_back(style);
  names_.push_back(AnsiLowerCase(name));
  return numbers_[names_.back()] = Count();
}

TWPRTFTextStyle* ParagraphStyles::GetStyle(int number) {
  return number >= 1 && number <= Count() ? &styles_[number - 1] : nullptr;
}

const TWPRTFTextStyle* ParagraphStyles::GetStyle(int number) const {
  return number >= 1 && number <= Count() ? &styles_[number - 1] : nullptr;
}

std::string ParagraphStyles::GetStyleName(int number) const { return GetStyle(number) ? names_[number - 1] : ""; }

void ParagraphStyles::LoadStyleFromCollection(std::string_view name, TWPRTFTextStyle& style) const {
  const TWPCustomStyleCollection* collection = text_.Host().StyleCollection();
  TWPRTFTextStyle filled;
  if (collection && collection->FillStyle(name, text_, filled)) style = filled;
}

// ---- Applying a style ----

void CopyParAttrsByMask(ParProperties& par, ParAttrs kept, const ParProperties& source, bool clear_undefined,
                        ParAttrs defined) {
  for (size_t i = 0; i < kParAttrNames.size(); ++i) {
    const auto attr = static_cast<ParAttr>(i);
    if (kept.Has(attr)) continue;
    if (defined.Has(attr)) {
      CopyParAttr(par, attr, source);
      if (attr == ParAttr::Color) par.Shading = source.Shading != 0 ? source.Shading : kFullShading;
    } else if (clear_undefined && IsReset(par, attr, defined)) {
      if (attr == ParAttr::Number)
        par.Number = 0;  // its level may be the paragraph's own
      else
        CopyParAttr(par, attr, {});
    }
  }
}

void CopyCharAttrsByMask(TWPCharAttrRecord& attr, WrtStyle kept, const TWPCharAttrRecord& source,
                         bool clear_undefined, CharAttrs defined) {
  for (size_t i = 0; i < kCharAttrNames.size(); ++i) {
    const auto which = static_cast<CharAttr>(i);
    if (kept.Has(OverrideBitOf(which))) continue;
    if (defined.Has(which))
      CopyCharAttr(attr, which, source);
    else if (clear_undefined && which != CharAttr::Font && which != CharAttr::Size)
      CopyCharAttr(attr, which, {});
  }
}

void ApplyStyleToParagraph(const TWPRTFTextStyle& style, TWPParRecord& par, bool reset_overrides,
                           bool clear_undefined) {
  if (reset_overrides) par.AttrMask = {};
  CopyParAttrsByMask(par, par.AttrMask, style.Par, clear_undefined, style.ParMask);
  par.Attr.Style = {};
  CopyCharAttrsByMask(par.Attr, {}, style.Attr, clear_undefined, style.CharMask);
  par.ChangeAttrs(0, par.Length(), [&](TWPCharAttrRecord& attr) {
    if (reset_overrides) attr.Style -= kOverrideBits;
    CopyCharAttrsByMask(attr, attr.Style, style.Attr, clear_undefined, style.CharMask);
  });
  par.MarkChanged();
}

void MarkStyleOverrides(const TWPCharAttrRecord& style_attr, CharAttrs mask, TWPParRecord& par) {
  par.ChangeAttrsUnmarked(0, par.Length(), [&](TWPCharAttrRecord& attr) {
    for (size_t i = 0; i < kCharAttrNames.size(); ++i) {
      const auto which = static_cast<CharAttr>(i);
      TWPCharAttrRecord styled = attr;
      CopyCharAttr(styled, which, style_attr);
      if (mask.Has(which) && styled != attr) attr.Style.Add(OverrideBitOf(which));
    }
  });
}

// ---- The outline ----

void DecOutlineLevel(TWPRTFText& text) { ChangeOutlineLevel(text, -1); }
void IncOutlineLevel(TWPRTFText& text) { ChangeOutlineLevel(text, 1); }

void UpdateOutlineVisibility(TWPRTFText& text) {
  const UndoGroup group(text, UndoAction::Any);
  int limit = 0;  // below 0: this level and those under it are closed
  for (TWPParRecord& par : text.Edited()) {
    const bool shown = limit >= 0 || par.OutlineLevel > limit;
    if (shown) limit = par.Has(parOutlineClosed) ? par.OutlineLevel - 1 : 0;
    if (par.Has(parCollapsed) != shown) continue;
    text.History.SaveUndo(&par, SnapshotKind::Properties);
    par.ParFlags.Set(parCollapsed, !shown);
    par.MarkChanged();
  }
  text.Host().RecalcPageLayout();
  text.Host().KeepCursorVisible();
  text.Host().Repaint();
}

}  // namespace quillbox::wp
