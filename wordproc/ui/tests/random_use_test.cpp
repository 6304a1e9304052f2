// A user who presses whatever comes to her mind.
#include <random>

#include "platform/base/numbers.h"
#include "wordproc/ui/tests/editor_window.h"

namespace quillbox::wp {
namespace {

constexpr int kSessions = 25;
constexpr int kActions = 30;

constexpr const char* kText =
    R"({\rtf1{\b A heading}\par one {\*\bkmkstart code}two {\i three}{\*\bkmkend code} four\par )"
    R"(\trowd\cellx2000\cellx4000\cellx6000\pard\intbl a\cell b b\cell c\cell\row\pard\intbl d\cell\cell f\cell\row )"
    R"(\pard see {\field{\*\fldinst HYPERLINK "http://a.org/"}{\fldrslt this page}} now\par\par the end})";

constexpr TWPAction kCommands[] = {
    wpaNorm,      wpaBold,      wpaSuperscript,  wpaHidden,     wpaRight,       wpaCenter,       wpaCopy,
    wpaCut,       wpaPaste,     wpaDeleteText,   wpaParKeep,    wpaBAllOff,     wpaBLeft,        wpaBInner,
    wpaBOuter,    wpaBAllOn,    wpaSelectRow,    wpaInsRow,     wpaDelRow,      wpaInsCol,       wpaDelCol,
    wpaBullets,   wpaNumbers,   wpaSelectColumn, wpaSplitCells, wpaCombineCell, wpaIncIndent,    wpaDecIndent,
    wpaIsOutline, wpaOutlineUp, wpaOutlineDown,  wpaZoomIn,     wpaZoomOut,     wpaInsertNumber, wapInsertField};
constexpr int kKeys[] = {vkBack, vkDelete, vkReturn, vkTab, vkLeft,   vkRight,   vkUp,
                         vkDown, vkHome,   vkEnd,    'A',   vkInsert, vkPageDown};

class RandomUse : public ::testing::Test, protected EditorWindow<> {
 protected:
  using State = std::vector<std::tuple<ParProperties, StyledText, TWPCell>>;

  State Body() {
    State all;
    for (const TWPParRecord& par : editor_.Document().Body()) {
      ParProperties format = par.Properties();
      format.ParFlags.Remove(parCellSelected);
      all.emplace_back(format, par.Content(), par.IsCell() && par.Cell() ? *par.Cell() : TWPCell{});
    }
    return all;
  }

  void Begin(int seed) {
    random_.seed(seed);
    done_ = "session " + IntToStr(seed) + ":";
    editor_.Mouse.HyperLinkEvent = [](auto&&...) {};
    editor_.SetZooming(100);
    editor_.SetInserting(true);
    Clipboard().SetText("two\r\nlines");
    Load(kText);
  }

  void Act() {
    const int length = editor_.Document().Body().Length();
    const int first = Below(length + 1), second = Below(length + 1);
    const TShiftState shift{.shift = Below(4) == 0, .ctrl = Below(5) == 0};
    const int kind = Below(14), key = kKeys[Below(std::size(kKeys))];
    const TWPAction command = kCommands[Below(std::size(kCommands))];
    done_ += Format(" [%d at %d %d key %d%s%s command %x]", {kind, first, second, key, shift.shift ? " shift" : "",
                                                             shift.ctrl ? " ctrl" : "", int{command}});
    switch (kind) {
      case 0: return Type("a word ");
      case 1: return ClickAt(first, shift);
      case 2: return DoubleClickAt(first);
      case 3: return testing::Drag(editor_, PointOf(first), PointOf(second), {.ctrl = shift.ctrl});
      case 4: return editor_.Transfer.HandleDragDrop(&editor_, PointOf(first));
      case 5: return editor_.Tables.InsertTable(1 + first % 3, 1 + second % 2, true);
      case 6: Clipboard().SetGraphic(TBitmap(30, 20)); return editor_.PasteFromClipboard();
      case 7: return Press(shift.shift ? 'X' : shift.ctrl ? 'C' : 'V', kCtrl);
      case 8:
      case 9:
      case 10: return Press(key, shift);
      default: return editor_.Commands.Execute(command, "PAGE");
    }
  }

  bool RowsAreWhole() {
    for (const TWPParRecord& par : editor_.Document().Body()) {
      const bool goes_on = par.IsCell() && par.Has(parCellHasNext);
      if (goes_on != (par.Next() && par.Next()->IsCell() && par.Next()->Has(parCellHasPrev))) return false;
    }
    return true;
  }

  int Below(size_t limit) { return static_cast<int>(random_() % limit); }

  std::mt19937 random_;
  std::string done_;
};

TEST_F(RandomUse, EveryChangeIsSignalledAndCanBeUndone) {
  for (int seed = 0; seed < kSessions; ++seed) {
    Begin(seed);
    const State first = Body();
    for (int i = 0; i < kActions; ++i) {
      const State before = Body();
      changes_ = 0;
      Act();
      ASSERT_TRUE(changes_ > 0 || Body() == before) << done_;
      ASSERT_TRUE(RowsAreWhole()) << done_;
    }
    const State last = Body();
    while (editor_.Document().History.CanUndo()) editor_.Undo();
    ASSERT_TRUE(Body() == first) << done_;
    while (editor_.Document().History.CanRedo()) editor_.Redo();
    ASSERT_TRUE(Body() == last) << done_;
  }
}

TEST_F(RandomUse, NothingChangesAReadOnlyText) {
  Begin(0);
  editor_.SetReadOnly(true);
  const State first = Body();
  for (int i = 0; i < kActions * kSessions; ++i) Act();
  EXPECT_TRUE(Body() == first);
  EXPECT_EQ(changes_, 0);
}

}  // namespace
}  // namespace quillbox::wp
