#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "wordproc/document/document.h"
#include "wordproc/document/edit/append.h"
#include "wordproc/document/objects/fields.h"

// Texts in the tests are sketches: "|" ends a paragraph, "," a cell that has a neighbour and
// ";" the last of a row; "[" and "]" are the marks of a bookmark, "@" an object, "/" a line break.
namespace quillbox::wp {

inline TWPCharAttrRecord Look(WrtStyle style = {}, int reference = 0) {
  return {.Style = style, .Obj = reference, .Size = WPDefaultFontSize};
}

inline void AppendSketchChar(TWPRTFText& text, TWPParRecord& par, char c) {
  if (c == '[' || c == ']') {
    const int code = text.References.AddNamedReference("code", kBookmarkKind);
    par.Append(c == '[' ? kRangeStart : kRangeEnd, Look({afsIsObject}, code));
  } else if (c == '@') {
    par.Append(kObjectChar, Look({afsIsObject}, text.References.AddObject(MakeObject<TWPObjectField>()).Number));
  } else {
    par.Append(c == '/' ? kLineBreak : c, Look());
  }
}

inline void ShareRowWidth(TWPParRecord& last_cell) {
  std::vector<TWPParRecord*> row{&last_cell};
  while (row.front()->Has(parCellHasPrev)) row.insert(row.begin(), row.front()->Prev());
  const int count = static_cast<int>(row.size());
  for (int i = 0; i < count; ++i) {
    TWPCell& cell = row[i]->GetParExtraData();
    cell.Left = static_cast<std::uint8_t>(kRowWidth * i / count);
    cell.Width = static_cast<std::uint8_t>(kRowWidth * (i + 1) / count - cell.Left);
  }
}

inline void Sketch(TWPRTFText& text, ParChain& chain, std::string_view sketch) {
  TWPParRecord* par = chain.Last();
  for (size_t i = 0; i < sketch.size(); ++i) {
    const char c = sketch[i];
    if (c != '|' && c != ',' && c != ';') {
      AppendSketchChar(text, *par, c);
      continue;
    }
    par->ParFlags.Set(parIsCell, c != '|');
    par->ParFlags.Set(parCellHasNext, c == ',');
    if (c == ';') ShareRowWidth(*par);
    if (c == ';' && i + 1 == sketch.size()) break;
    par = &chain.InsertBlank(par);
    par->ParFlags.Set(parCellHasPrev, c == ',');
  }
}

inline std::string SketchOf(const ParChain& chain) {
  std::string sketch;
  for (const TWPParRecord& par : chain) {
    for (const char16_t c : par.Text())
      sketch += c >= u' ' ? static_cast<char>(c) : c == kLineBreak ? '/' : "?@[]"[c & 3];
    if (par.IsCell())
      sketch += par.Has(parCellHasNext) ? ',' : ';';
    else if (par.Next())
      sketch += '|';
  }
  return sketch;
}

// A document with undo and redo.
class Sketched : public TWPRTFText {
 public:
  explicit Sketched(std::string_view sketch = {}) {
    EditOptions |= {wpActivateUndo, wpActivateRedo};
    Sketch(*this, Body(), sketch);
  }
  std::string Shown() const { return SketchOf(Edited()); }
  TWPParRecord& Par(int index) const { return *Edited().At(index); }
  TextPos Pos(int absolute) const { return Edited().PosAt(absolute); }
};

}  // namespace quillbox::wp
