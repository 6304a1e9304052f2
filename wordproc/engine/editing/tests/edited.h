#pragma once

#include "wordproc/document/tests/fixture.h"
#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {

// Every character is as wide as any other, on every machine.
class PlainMeasures {
 public:
  PlainMeasures() : before_(&Measurer()) { SetMeasurer(&measurer_); }
  ~PlainMeasures() { SetMeasurer(before_); }

 private:
  PlainMeasurer measurer_;
  TextMeasurer* before_;
};

// An engine with undo, a window that nobody sees, and a sketched text (see the document's fixture).
class Edited : private PlainMeasures, public TWPRTFTextInput {
 public:
  explicit Edited(std::string_view sketch = {}) {
    Text.EditOptions |= {wpActivateUndo, wpActivateRedo};
    Text.CurrentAttr = Look();
    Sketch(Text, Text.Body(), sketch);
    for (TWPParRecord& par : Text.Body()) par.Attr = Look();
    View.SetWindowSize({800, 300});
    FormatAndShow();
  }

  void WrapAfter(int characters) {
    View.SetWordWrap(true);
    SetViewWidthPixels(characters * CharWidth() + CharWidth() / 2 + View.LeftOffset() + View.RightOffset());
  }
  int CharWidth() { return Layout.Fonts.GetTextWidth(Look(), u"x"); }

  std::string Shown() const { return SketchOf(Text.Edited()); }
  TWPParRecord& Par(int index) const { return *Text.Edited().At(index); }
  TextPos Pos(int absolute) const { return Text.Edited().PosAt(absolute); }
  int Cursor() const { return Text.GetCursorPos(); }
  Edited& At(int absolute) {
    Marking.HideSelection();
    Text.SetCursorPos(absolute);
    return *this;
  }
  Edited& Select(int from, int to) {
    Selection.SetSelection(from, to - from);
    return *this;
  }
  Edited& Type(std::u16string_view chars) {
    Typing.InputString(chars);
    return *this;
  }
  void Style(int from, int to, TOneWrtStyle style) {
    const TextPos start = Pos(from);
    start.par->ChangeAttrs(start.offset, start.offset + to - from,
                           [style](TWPCharAttrRecord& attr) { attr.Style.Add(style); });
  }
};

}  // namespace quillbox::wp
