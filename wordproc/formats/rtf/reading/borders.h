#pragma once

#include "wordproc/formats/rtf/reading/fonts_and_colors.h"
#include "wordproc/formats/rtf/reading/tables.h"

namespace quillbox::wp::rtf {

// Borders and shading, of paragraphs and of the cell being defined.
class Borders {
 public:
  Borders(Reading& reading, const ColorTable& colors, Tables& tables)
      : reading_(reading), colors_(colors), tables_(tables) {}

  void Apply(const Command& command);
  void ParagraphEnded() { fresh_ = true; }

 private:
  enum class Owner { Paragraph, Cell, Other };
  void NameSides(const Command& command, BorderSet sides);
  void DrawSides(ParBorders& borders) const;
  void ApplyToLines(const Command& command, ParBorders& borders);
  void SetShadingColor(ParProperties& format, int number) const;

  Reading& reading_;
  const ColorTable& colors_;
  Tables& tables_;
  Owner owner_ = Owner::Paragraph;  // of the sides last named, which the next words describe
  BorderSet sides_;
  bool may_draw_ = false;  // a side has no line before a word tells its style or width
  bool fresh_ = false;     // the next side of a paragraph begins a new set
};

}  // namespace quillbox::wp::rtf
