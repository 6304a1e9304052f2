#include "wordproc/formats/rtf/reading/borders.h"

#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/colors.h"

namespace quillbox::wp::rtf {
namespace {

constexpr Border kSideOfColor[] = {Border::Left, Border::Top, Border::Right, Border::Bottom};

std::uint8_t Percent(int hundredths) { return static_cast<std::uint8_t>(std::clamp(hundredths / 100, 0, 100)); }

void RemoveSides(ParBorders& borders, BorderSet sides) {
  if (borders.BrdLines.Has(Border::Box)) borders.BrdLines.Take(kBorderSides | BorderSet{Border::Box}, kBorderSides);
  borders.BrdLines -= sides.Empty() ? kBorderSides : sides;
  if (!borders.BrdLines.HasAny(kBorderSides)) borders = {};
}

}  // namespace

void Borders::Apply(const Command& command) {
  ParProperties& cell = tables_.CellBeingDefined();
  ParProperties& format = tables_.IsDefiningRow() ? cell : reading_.group.par;
  switch (command.word) {
    case Word::Shading:
      format.Color = 0;
      format.Shading = Percent(command.value);
      return;
    case Word::CellShading: cell.Shading = Percent(command.value); return;
    case Word::ShadingBackground:
    case Word::ShadingForeground: return SetShadingColor(format, command.value);
    case Word::CellBackground:
    case Word::CellForeground: return SetShadingColor(cell, command.value);
    case Word::Box: return NameSides(command, kBorderSides);
    case Word::BorderTop: return NameSides(command, {Border::Top});
    case Word::BorderLeft: return NameSides(command, {Border::Left});
    case Word::BorderBottom: return NameSides(command, {Border::Bottom});
    case Word::BorderRight: return NameSides(command, {Border::Right});
    case Word::BorderBetween:
    case Word::ForeignBorder: owner_ = Owner::Other; return;
    default:
      if (owner_ != Owner::Other) ApplyToLines(command, owner_ == Owner::Cell ? cell : reading_.group.par);
  }
}

void Borders::NameSides(const Command& command, BorderSet sides) {
  sides_ = sides;
  may_draw_ = true;
  owner_ = command.name.starts_with("cl") || tables_.IsDefiningRow() ? Owner::Cell : Owner::Paragraph;
  if (owner_ == Owner::Paragraph && reading_.reader.IgnoreBorders) owner_ = Owner::Other;
  if (owner_ == Owner::Other) return;
  ParBorders& borders = owner_ == Owner::Cell ? tables_.CellBeingDefined() : reading_.group.par;
  if (owner_ == Owner::Paragraph && std::exchange(fresh_, false)) borders = {};
  if (command.word == Word::Box) borders.BrdLines |= {Border::On, Border::Box};
}

void Borders::DrawSides(ParBorders& borders) const {
  if (!may_draw_) return;
  borders.BrdLines.Add(Border::On);
  if (!borders.BrdLines.Has(Border::Box)) borders.BrdLines |= sides_;
}

void Borders::ApplyToLines(const Command& command, ParBorders& borders) {
  if (command.word == Word::BorderBar) borders.BrdLines |= {Border::On, Border::Bar};
  constexpr Word kLineWords[] = {Word::BorderSingle,   Word::BorderDouble, Word::BorderDotted,
                                 Word::BorderHairline, Word::BorderWidth,  Word::BorderTableLine};
  if (std::ranges::count(kLineWords, command.word) > 0) DrawSides(borders);
  may_draw_ &= command.word != Word::BorderNone;
  if (!borders.BrdLines.Has(Border::On)) return;
  switch (command.word) {
    case Word::BorderDouble: return borders.BrdLines.Add(Border::Double);
    case Word::BorderDotted: return borders.BrdLines.Add(Border::Dotted);
    case Word::BorderHairline: return borders.BrdLines.Add(Border::Hairline);
    case Word::BorderTableLine: return borders.BrdLines.Add(Border::BetweenRows);
    case Word::BorderNone: return RemoveSides(borders, sides_);
    case Word::BorderWidth: return AssignClamped(borders.BrdWidth, command.value);
    case Word::BorderSpacing: return AssignClamped(borders.BrdSpace, command.value / kTwipsPerPoint);
    case Word::BorderColor:
      for (size_t i = 0; i < std::size(kSideOfColor); ++i)
        if (sides_.Has(kSideOfColor[i])) AssignClamped(borders.BrdColor[i], colors_.IndexOf(command.value));
      return;
    default: return;
  }
}

// Of a pattern's two colours the one that is not white counts.
void Borders::SetShadingColor(ParProperties& format, int number) const {
  const ColorMode mode(reading_.text);
  const int present = mode.Shading(format), index = colors_.IndexOf(number);
  if (index != 0 && (present == 0 || reading_.text.Header.ColorOfIndex(present) == clWhite))
    mode.SetShading(format, index);
}

}  // namespace quillbox::wp::rtf
