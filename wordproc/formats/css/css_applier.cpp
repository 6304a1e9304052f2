#include "wordproc/formats/css/css_applier.h"

#include <cmath>

#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp {
namespace {

using Element = TWPCSSParserStyleElement;

void TakeLength(const Element& element, int atom, int& field) { field = ClampTwips(element.GetTwips(atom, field)); }

void ApplyMargin(const Element& element, ParProperties& par) {
  const int count = element.AtomCount();
  if (count == 1) par.SpaceBefore = par.IndentLeft = 0;
  TakeLength(element, 0, par.SpaceBefore);
  if (count == 1 || count == 2)
    par.SpaceAfter = par.SpaceBefore;
  else
    TakeLength(element, 2, par.SpaceAfter);
  if (count >= 1 && count <= 3) {
    TakeLength(element, count == 1 ? 0 : 1, par.IndentLeft);
    par.IndentRight = par.IndentLeft;
  } else {
    TakeLength(element, 1, par.IndentRight);
    TakeLength(element, 3, par.IndentLeft);
  }
}

void ApplyAlignment(const Element& element, ParProperties& par) {
  if (element.IsValue("left")) par.Align = paralLeft;
  if (element.IsValue("right")) par.Align = paralRight;
  if (element.IsValue("center")) par.Align = paralCenter;
  if (element.IsValue("justify")) par.Align = paralBlock;
}

void ApplySolid(const Element& element, ParBorders& borders, BorderSet sides) {
  if (element.HasValue("solid")) borders.BrdLines |= sides | BorderSet{Border::On};
}

void ApplyListStyle(const Element& element, TWPRTFText& text, ParProperties& par) {
  constexpr std::pair<std::string_view, TWPNumberStyle> kStyles[] = {
      {"none", wp_none},        {"circle", wp_bullet}, {"upper-alpha", wp_lg_a}, {"lower-alpha", wp_a},
      {"upper-roman", wp_lg_i}, {"lower-roman", wp_i}, {"decimal", wp_1}};
  for (const auto& [word, style] : kStyles) {
    if (!element.HasValue(word)) continue;
    NumberingLook look;
    look.Style = style;
    if (style != wp_none) look.Indent = kDefaultNumberingIndent;
    par.Number = text.NumberStyles.FindOrAddStyle(look);
    par.NumLevel = 0;
  }
}

void AddTabStops(const Element& element, TTextHeader& header, ParProperties& par, TabKind kind) {
  const ScopedValue no_purge(header.OnTabTableFull, nullptr);  // the paragraphs may not be the document's yet
  for (const TWPCSSParserAtom& atom : element.Atoms())
    if (const int slot = header.ClearTabsAndAdd(ClampTwips(atom.AsTwips()), kind); slot >= 0) par.Tabs.set(slot);
}

void SetSize(TWPCharAttrRecord& attr, int twips) {
  AssignClamped(attr.Size, std::lrint(static_cast<double>(twips) / kTwipsPerPoint));
}

void SetFont(TWPRTFText& text, TWPCharAttrRecord& attr, const std::string& name) {
  if (!name.empty()) AssignClamped(attr.Font, text.Header.AddFont(name));
}

void ApplyFont(const Element& element, TWPRTFText& text, TWPCharAttrRecord& attr) {
  for (const TWPCSSParserAtom& atom : element.Atoms()) {
    if (atom.HasUnit()) SetSize(attr, atom.AsTwips());
    if (atom.GetKind() == TWPCSSParserAtom::Kind::String) SetFont(text, attr, atom.GetText());
  }
}

using Words = std::initializer_list<std::string_view>;
void Switch(const Element& element, WrtStyle& style, TOneWrtStyle bit, Words off, Words on) {
  const auto is_value = [&element](std::string_view word) { return element.IsValue(word); };
  if (std::any_of(off.begin(), off.end(), is_value)) style.Remove(bit);
  if (std::any_of(on.begin(), on.end(), is_value)) style.Add(bit);
}

}  // namespace

void TWPCSSParserStyleWP::ApplyToParagraph(TWPRTFText& text, ParProperties& par) const {
  using enum CssProperty;
  for (const Element& element : Elements()) {
    switch (element.Property()) {
      case LineHeight: TakeLength(element, 0, par.SpaceBetween); break;
      case TextIndent: TakeLength(element, 0, par.IndentFirst); break;
      case MarginTop: TakeLength(element, 0, par.SpaceBefore); break;
      case MarginBottom: TakeLength(element, 0, par.SpaceAfter); break;
      case MarginLeft: TakeLength(element, 0, par.IndentLeft); break;
      case MarginRight: TakeLength(element, 0, par.IndentRight); break;
      case Margin: ApplyMargin(element, par); break;
      case TextAlign: ApplyAlignment(element, par); break;
      case BorderTop:
      case BorderTopStyle: ApplySolid(element, par, {Border::Top}); break;
      case BorderBottom:
      case BorderBottomStyle: ApplySolid(element, par, {Border::Bottom}); break;
      case BorderLeft:
      case BorderLeftStyle: ApplySolid(element, par, {Border::Left}); break;
      case BorderRight:
      case BorderRightStyle: ApplySolid(element, par, {Border::Right}); break;
      case BorderStyle:
        if (element.HasValue("none")) par.BrdLines = {};
        ApplySolid(element, par, kBorderSides);
        break;
      case BorderWidth: ApplyBorderWidth(element, par); break;
      case ListStyle: ApplyListStyle(element, text, par); break;
      case Tabstop:
      case TabstopLeft: AddTabStops(element, text.Header, par, TabKind::Left); break;
      case TabstopRight: AddTabStops(element, text.Header, par, TabKind::Right); break;
      case TabstopCenter: AddTabStops(element, text.Header, par, TabKind::Center); break;
      case TabstopDecimal: AddTabStops(element, text.Header, par, TabKind::Decimal); break;
      case BackgroundColor:
        if (BackgroundToCharacters) break;
        ColorMode(text).SetShading(par, EnterColor(text, ColorToRGB(element.GetColor(clWindow))));
        par.Shading = 100;
        break;
      default: break;
    }
  }
}

void TWPCSSParserStyleWP::ApplyBorderWidth(const Element& element, ParBorders& borders) const {
  constexpr int kWidthThatNeedsRoom = 96, kWidthPerSpace = 120;
  AssignClamped(borders.BrdWidth, element.GetTwips(0, 0));
  if (borders.BrdWidth / kWidthThatNeedsRoom > borders.BrdSpace)
    AssignClamped(borders.BrdSpace, borders.BrdWidth / kWidthPerSpace);
  if (borders.BrdWidth == 0 || borders.BrdLines.Has(Border::On) || has_border_style_) return;
  borders.BrdLines = kBorderSides | BorderSet{Border::On};
}

void TWPCSSParserStyleWP::AfterParse() {
  has_border_style_ = std::any_of(Elements().begin(), Elements().end(), [](const Element& element) {
    return element.Property() == CssProperty::BorderStyle;
  });
}

void TWPCSSParserStyleWP::ApplyToAttribute(TWPRTFText& text, TWPCharAttrRecord& attr) const {
  using enum CssProperty;
  const ColorMode colors(text);
  for (const Element& element : Elements()) {
    switch (element.Property()) {
      case Font: ApplyFont(element, text, attr); break;
      case FontFamily: SetFont(text, attr, element.GetString("")); break;
      case FontSize: SetSize(attr, element.GetTwips(0, attr.Size * kTwipsPerPoint)); break;
      case FontStyle: Switch(element, attr.Style, afsItalic, {"normal"}, {"italic", "oblique"}); break;
      case FontVariant: Switch(element, attr.Style, afsUppercaseStyle, {"normal"}, {"small-caps"}); break;
      case FontWeight: Switch(element, attr.Style, afsBold, {"normal"}, {"bold", "bolder"}); break;
      case TextDecoration: Switch(element, attr.Style, afsUnderline, {"none"}, {"underline"}); break;
      case TextTransform:
        Switch(element, attr.Style, afsUppercaseStyle, {"none", "lowercase"}, {"uppercase"});
        break;
      case Color: colors.SetTextColor(attr, EnterColor(text, ColorToRGB(element.GetColor(clBlack)))); break;
      case BackgroundColor:
        if (BackgroundToCharacters)
          colors.SetBackground(attr, EnterColor(text, ColorToRGB(element.GetColor(clWindow))));
        break;
      default: break;
    }
  }
}

}  // namespace quillbox::wp
