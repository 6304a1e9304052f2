#include "wordproc/document/text/highlight.h"

#include "wordproc/document/defs/published.h"

namespace quillbox::wp {

const ClassInfo& TCharacterAttr::Info() {
  using A = TCharacterAttr;
  using V = HighlightValues;
  // A colour switches its use on, an effect brings its colour: so the colours and effects come first, and
  // what they have changed is always stored.
  static const ClassInfo info =
      ClassTable<A>("TCharacterAttr", TPersistent::Info())
          .Add(Setting<A>("Bold", &V::Bold, &A::SetBold))
          .Add(Setting<A>("Italic", &V::Italic, &A::SetItalic))
          .Add(Setting<A>("DoubleUnderline", &V::DoubleUnderline, &A::SetDoubleUnderline))
          .Add(Setting<A>("Underline", &V::Underline, &A::SetUnderline))
          .Add(Setting<A>("StrikeOut", &V::StrikeOut, &A::SetStrikeOut))
          .Add(Setting<A>("SuperScript", &V::SuperScript, &A::SetSuperScript))
          .Add(Setting<A>("SubScript", &V::SubScript, &A::SetSubScript))
          .Add(Setting<A>("Hidden", &V::Hidden, &A::SetHidden))
          .Field("NotUsedForSpellAsYouGo", &V::NotUsedForSpellAsYouGo, false)
          .Add(Setting<A>("UnderlineColor", &V::UnderlineColor, &A::SetUnderlineColor))
          .Add(Setting<A>("TextColor", &V::TextColor, &A::SetTextColor))
          .Add(Setting<A>("BackgroundColor", &V::BackgroundColor, &A::SetBackgroundColor))
          .Add(Setting<A>("UseUnderlineColor", &V::UseUnderlineColor, &A::SetUseUnderlineColor))
          .Add(Setting<A>("UseTextColor", &V::UseTextColor, &A::SetUseTextColor))
          .Add(Setting<A>("UseBackgroundColor", &V::UseBackgroundColor, &A::SetUseBackgroundColor))
          .Add(Setting<A>("HotUnderlineColor", &V::HotUnderlineColor, &A::SetHotUnderlineColor))
          .Field("UseHotUnderlineColor", &V::UseHotUnderlineColor)
          .Add(Setting<A>("HotBackgroundColor", &V::HotBackgroundColor, &A::SetHotBackgroundColor))
          .Field("UseHotBackgroundColor", &V::UseHotBackgroundColor)
          .Add(Setting<A>("HotTextColor", &V::HotTextColor, &A::SetHotTextColor))
          .Field("UseHotTextColor", &V::UseHotTextColor)
          .Enumeration("HotUnderline", ValueNames<TThreeState>(), &V::HotUnderline)
          .Add(Setting<A>("HotEffect", &V::HotEffect, &A::SetHotEffect))
          .Field("HotStyleIsActive", &V::HotStyleIsActive)
          .Field("AlsoUseForPrintout", &V::AlsoUseForPrintout, true)
          .Field("HotEffectColor", &V::HotEffectColor)
          .Field("UseOnGetAttrColorEvent", &V::UseOnGetAttrColorEvent, false);
  return info;
}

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

void TCharacterAttr::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TCharacterAttr*>(&source);
  if (!other) return TPersistent::Assign(source);
  const HighlightValues own = *this;
  static_cast<HighlightValues&>(*this) = *other;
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
