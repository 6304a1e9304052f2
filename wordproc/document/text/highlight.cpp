#include "wordproc/document/text/highlight.h"

namespace quillbox::wp {

template <class T>
void TCharacterAttr::Change(T& field, T value, bool measure_again) {
  if (field == value) return;
  field = value;
  if (OnChange) OnChange({kind_}, measure_again);
}

void TCharacterAttr::ChangeColor(TColor& field, bool& used, TColor color) {
  if (field != color) used = true;
  Change(field, color, false);
}

void TCharacterAttr::Assign(const TCharacterAttr& source) {
  const HighlightValues own = *this;
  static_cast<HighlightValues&>(*this) = source;
  HotEffect = own.HotEffect;
  HotEffectColor = own.HotEffectColor;
  NotUsedForSpellAsYouGo = own.NotUsedForSpellAsYouGo;
  DoubleUnderline = own.DoubleUnderline;
  UseOnGetAttrColorEvent = own.UseOnGetAttrColorEvent;
}

void TCharacterAttr::SetBold(TThreeState value) { Change(Bold, value, true); }
void TCharacterAttr::SetItalic(TThreeState value) { Change(Italic, value, true); }
void TCharacterAttr::SetSuperScript(TThreeState value) { Change(SuperScript, value, true); }
void TCharacterAttr::SetSubScript(TThreeState value) { Change(SubScript, value, true); }
void TCharacterAttr::SetHidden(bool on) { Change(Hidden, on, true); }
void TCharacterAttr::SetUnderline(TThreeState value) { Change(Underline, value, false); }
void TCharacterAttr::SetStrikeOut(TThreeState value) { Change(StrikeOut, value, false); }
void TCharacterAttr::SetUseTextColor(bool on) { Change(UseTextColor, on, false); }
void TCharacterAttr::SetUseBackgroundColor(bool on) { Change(UseBackgroundColor, on, false); }
void TCharacterAttr::SetUnderlineColor(TColor color) { ChangeColor(UnderlineColor, UseUnderlineColor, color); }
void TCharacterAttr::SetTextColor(TColor color) { ChangeColor(TextColor, UseTextColor, color); }
void TCharacterAttr::SetBackgroundColor(TColor color) { ChangeColor(BackgroundColor, UseBackgroundColor, color); }

void TCharacterAttr::SetDoubleUnderline(bool on) {
  if (on && !DoubleUnderline) Underline = tsTRUE;
  Change(DoubleUnderline, on, false);
}

void TCharacterAttr::SetUseUnderlineColor(bool on) {
  if (Underline == tsTRUE)
    Change(UseUnderlineColor, on, false);
  else
    UseUnderlineColor = on;
}

void TCharacterAttr::SetHotUnderlineColor(TColor color) {
  HotUnderlineColor = color;
  UseHotUnderlineColor = HotStyleIsActive = true;
}

void TCharacterAttr::SetHotTextColor(TColor color) {
  HotTextColor = color;
  UseHotTextColor = HotStyleIsActive = true;
}

void TCharacterAttr::SetHotBackgroundColor(TColor color) {
  HotBackgroundColor = color;
  UseHotBackgroundColor = HotStyleIsActive = true;
}

void TCharacterAttr::SetHotEffect(TWPTextEffect effect) {
  HotEffect = effect;
  if (effect == wpeffNone) return;
  HotStyleIsActive = true;
  HotEffectColor = effect == wpeffPopup ? clBtnFace : clYellow;
}

Highlights::Highlights() {
  InsertPointAttr.SetTextColor(clRed);
  HiddenTextAttr.SetHidden(true);
  HyperlinkTextAttr.SetUnderline(tsTRUE);
  HyperlinkTextAttr.SetUnderlineColor(clBlue);
  BookmarkTextAttr.SetUnderline(tsTRUE);
  BookmarkTextAttr.SetUnderlineColor(clGreen);
}

WrtStyle Highlights::HiddenStyles() const {
  WrtStyle hidden;
  for (const TCharacterAttr* highlight : {&InsertPointAttr, &HiddenTextAttr, &AutomaticTextAttr, &HyperlinkTextAttr,
                                          &ProtectedTextAttr, &BookmarkTextAttr})
    hidden.Set(highlight->Kind(), highlight->Hidden);
  return hidden;
}

}  // namespace quillbox::wp
