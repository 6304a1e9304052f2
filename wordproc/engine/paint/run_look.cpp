#include "wordproc/engine/paint/run_look.h"

#include "wordproc/formats/text/colors.h"

namespace quillbox::wp {
namespace {

constexpr TColor kHeaderFooterGray = RGB(128, 128, 128);

bool IsExemptFromSpelling(const TWPRTFText& text, const TWPParRecord& par, WrtStyle style) {
  const TProtectProp rules = text.ProtectedProp;
  return rules.Has(ppNotUsedForSpellAsYouGo) &&
         ((rules.Has(ppProtected) && style.Has(afsProtected)) ||
          (rules.Has(ppIsInsertpoint) && style.Has(afsIsInsertpoint)) ||
          (rules.Has(ppAutomatic) && style.Has(afsAutomatic)) || (rules.Has(ppHidden) && style.Has(afsHidden)) ||
          (rules.Has(ppParProtected) && par.Has(parProtected)));
}

void ApplyHighlight(const TCharacterAttr& highlight, RunLook& look) {
  if (highlight.UseTextColor) look.text = highlight.TextColor;
  if (highlight.UseBackgroundColor) look.background = highlight.BackgroundColor;
  look.underline_color = highlight.UseUnderlineColor ? highlight.UnderlineColor : look.text;
  look.double_underline = highlight.DoubleUnderline;
  look.misspelled &= !highlight.NotUsedForSpellAsYouGo;
}

void ApplyHotStyle(const TCharacterAttr& highlight, RunLook& look) {
  if (highlight.UseHotTextColor) look.text = highlight.HotTextColor;
  if (highlight.UseHotBackgroundColor) look.background = highlight.HotBackgroundColor;
  if (highlight.UseHotUnderlineColor) look.underline_color = highlight.HotUnderlineColor;
  if (highlight.HotUnderline != tsIgnore) look.underline = highlight.HotUnderline == tsTRUE;
  look.effect = highlight.HotEffect;
  look.effect_color = highlight.HotEffectColor;
}

}  // namespace

RunLook SelectAttrFont(const PaintJob& job, TextPos place, const TWPCharAttrRecord& attr, bool selected) {
  TWPRTFTextPaint& engine = job.engine;
  const TWPRTFText& text = job.Text();
  const ColorMode colors(text);
  RunLook look;
  look.attr = engine.Layout.ShownAttr(*place.par, attr);
  look.font = engine.Layout.Fonts.SelectWidthCache(look.attr);
  const int color = colors.TextColor(look.attr);
  look.text = text.Header.ColorOfIndex(color);
  if (color == 0 && look.text == clBlack) look.text = WPAutoColor;
  look.underline_color = look.text;
  if (const int index = colors.Background(look.attr); index != 0 && job.Shades())
    look.background = text.Header.ColorOfIndex(index);
  look.underline = look.attr.Style.Has(afsUnderline);
  look.dotted = attr.Style.HasAll({afsHyperLink, afsUnderline});
  look.misspelled =
      attr.Style.Has(afsMisSpelled) && !job.printing && !IsExemptFromSpelling(text, *place.par, attr.Style);

  if (const TCharacterAttr* highlight = engine.Layout.GetHighlightAttr(attr)) {
    const bool hot = !job.printing && highlight->HotStyleIsActive && attr.Style.Has(afsHotStyle) &&
                     place.par->Id() == engine.Painter.HotParagraphId();
    ApplyHighlight(*highlight, look);
    if (hot) ApplyHotStyle(*highlight, look);
    if (highlight->UseOnGetAttrColorEvent && engine.Events.OnGetAttrColor)
      engine.Events.OnGetAttrColor(text.Sender(), highlight->Kind(), place, hot, look);
  }
  if (job.in_margin && !job.printing && !text.ViewOptions.Has(wpDontGrayHeaderFooterInLayout))
    look.text = look.underline_color = kHeaderFooterGray;
  if (selected) {
    look.text = look.underline_color = engine.Painter.HighLightTextColor;
    look.background = engine.Painter.HighLightColor;
  }
  return look;
}

}  // namespace quillbox::wp
