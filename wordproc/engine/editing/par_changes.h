#pragma once

#include <vector>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

// What ApplyParAttrs takes from its record. The numbers are those of the bits.
enum class ParChange : std::uint8_t {
  IndentLeft = 0,
  IndentRight = 1,
  IndentFirst = 2,
  SpaceBefore = 3,
  MultSpacing = 4,
  SpaceBetween = 5,
  SpaceAfter = 6,
  BorderColors = 7,
  BorderWidth = 8,
  BorderSpace = 9,
  BorderLines = 10,
  Align = 11,
  VertAlign = 12,
  Color = 13,  // a paragraph without shading gets 100 %
  Shading = 14,
  Number = 16,  // these two also set the indents of the numbering style
  NumLevel = 17,
  IncIndent = 18,  // to the next indent in use; in a list of several levels, to the next level
  DecIndent = 19,
  OutlineOn = 20,
  OutlineOff = 21,
  ParId = 22,
  MakeCell = 23,
  MakePlain = 24,
  NoWrap = 25,
  KeepTogether = 26,
  KeepWithNext = 27,
  Protected = 28,
  Style = 29,
  OutlineBreak = 31,
};
using ParChanges = EnumSet<ParChange>;

// One request, applied to one paragraph after the other, with their undo steps.
class ParChanger {
 public:
  ParChanger(TWPRTFText& text, const ParProperties& record, ParChanges mask);
  void Apply(TWPParRecord& par) const;

 private:
  void CollectIndentStops();
  void ChangeStyle(TWPParRecord& par) const;
  void ChangeCell(TWPParRecord& par) const;
  void ChangeValues(TWPParRecord& par) const;
  void ChangeBorders(TWPParRecord& par) const;
  void ChangeNumber(TWPParRecord& par) const;
  void SetLevel(TWPParRecord& par, int number, int level) const;
  void SetNumberingIndents(TWPParRecord& par, int base) const;
  void StepIndent(TWPParRecord& par, bool increase) const;

  TWPRTFText& text_;
  const ParProperties record_;
  ParChanges mask_;
  std::vector<int> stops_;  // rising
};

// The first line no longer hangs out, and the others follow it.
void ResolveHangingIndent(ParProperties& par);

}  // namespace quillbox::wp
