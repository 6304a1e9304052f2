#include "wordproc/document/edit/characters.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/tests/fixture.h"
#include "wordproc/document/undo/undo_stack.h"

namespace quillbox::wp {
namespace {

// A stack whose entries only note that they were applied.
class Notes : public TWPUndoStack {
 public:
  Notes() {
    OnUndoStringAction = [this](TWPUndoStack&, TObject*, TWPUndoObject*&, int, const std::string& text) {
      applied += text;
    };
  }
  bool Note(const std::string& text, UndoEntryKind kind = UndoEntryKind::Text, int key = 0) {
    auto entry = std::make_unique<TWPUndoObject>();
    entry->Kind = kind;
    entry->Text = text;
    entry->Key = key != 0 ? key : text[0];
    return AddOrMerge(false, std::move(entry));
  }
  void NoteGroup(std::string_view letters) {
    BeginGroup();
    for (const char letter : letters) Note({letter});
    EndGroup();
  }
  std::string UndoAll() {
    while (Undo()) applied += '.';
    return applied;
  }
  std::string applied;
};

void Type(Sketched& text, int at, std::u16string_view chars) {
  text.SetCursorPos(at);
  for (const char16_t c : chars) InsertTextAtCursor(text, {&c, 1}, Look());
}

TEST(UndoStack, AppliesStepsNewestFirstAndSkipsCheckpoints) {
  Notes stack;
  stack.Note("0", UndoEntryKind::Checkpoint);
  EXPECT_FALSE(stack.CanUndo());
  stack.Note("a");
  stack.NoteGroup("bc");
  EXPECT_TRUE(stack.Note("d", UndoEntryKind::Text, 7));
  EXPECT_FALSE(stack.Note("e", UndoEntryKind::Text, 7));
  stack.ForceNewLevel();
  EXPECT_TRUE(stack.Note("f", UndoEntryKind::Text, 7));
  stack.Note("1", UndoEntryKind::Checkpoint);
  EXPECT_EQ(stack.UndoName(), "Text Change");
  EXPECT_EQ(stack.UndoAll(), "f.d.cb.a.");
}

TEST(UndoStack, DropsWholeStepsBeyondItsLimit) {
  Notes stack;
  stack.SetMaxCount(2);
  stack.NoteGroup("abc");
  stack.Note("d");
  stack.NoteGroup("efg");
  EXPECT_EQ(stack.CountSteps(), 2);
  EXPECT_EQ(stack.UndoAll(), "gfe.d");
}

TEST(Undo, TypingFoldsWithinAParagraph) {
  Sketched text("a|b");
  Type(text, 1, u"12345");
  Type(text, 8, u"67");
  EXPECT_EQ(text.History.GetUndoStack().EntryCount(), 2);
  EXPECT_EQ(text.History.GetUndoStack().UndoName(), "Input");
  text.History.Undo();
  EXPECT_EQ(text.Shown(), "a12345|b");
  EXPECT_EQ(text.GetCursorPos(), 8);

  Type(text, 0, u"x");
  EXPECT_FALSE(text.History.CanRedo());
  text.History.Undo();
  EXPECT_EQ(text.Shown(), "a12345|b");
}

TEST(Undo, AStepThatBeginsLikeTheLastOneIsStillWhole) {
  Sketched text("a|b|c");
  Type(text, 1, u"123");
  DeleteRange(text, {text.Pos(2), text.Pos(7)});
  text.History.Undo();
  EXPECT_EQ(text.Shown(), "a123|b|c");
}

TEST(Undo, NumbersAListAnew) {
  Sketched text("a|gap|b");
  text.Par(0).Number = text.Par(2).Number = wp_1;
  DeleteParagraph(text, text.Par(1));
  UpdateNumbering(text);
  text.History.Undo();
  EXPECT_EQ(text.Par(2).NumberValue, 1);
  text.History.Redo();
  EXPECT_EQ(text.Par(1).NumberValue, 2);
}

TEST(Undo, WholeTextSnapshotsFoldWithinHalfASecond) {
  Sketched text("a");
  std::int64_t clock = 0;
  text.History.Milliseconds = [&clock] { return clock; };
  text.EditOptions.Add(wpStreamUndoOperation);
  for (const auto& [now, entries] : {std::pair(0, 1), std::pair(300, 1), std::pair(600, 2)}) {
    clock = now;
    text.History.SaveUndo(text.FirstPar(), SnapshotKind::Spacing, UndoAction::ChangeSpacing);
    EXPECT_EQ(text.History.GetUndoStack().EntryCount(), entries);
  }
}

TEST(Undo, BringsBackAClearedDocumentWithItsObjectsAndFooter) {
  Sketched text("x@[y]");
  const std::weak_ptr<TWPObject> object = text.References.FindReference(1)->Object;
  Sketch(text, text.HeaderFooters.GetHeaderFooter(wpraOnAllPages, wpIsFooter).Chain(), "foot");
  const int font = text.Header.AddFont("Garamond");
  {
    const WholeTextUndo whole(text, UndoAction::DeleteText);
    const ScopedValue keeping(text.Switches.ClearKeepsSettings, true);
    text.Clear();
    Sketch(text, text.Body(), "@new");
  }
  text.History.Undo();
  EXPECT_EQ(text.Shown(), "x@[y]");
  EXPECT_EQ(text.References.FindReference(1)->Object, object.lock());
  EXPECT_EQ(object.lock()->Text, &text);
  EXPECT_EQ(text.Header.Fonts[font].Name, "Garamond");
  EXPECT_EQ(SketchOf(text.HeaderFooters.Items(0)->Chain()), "foot");
  text.History.Redo();
  EXPECT_EQ(text.Shown(), "@new");
  EXPECT_EQ(text.HeaderFooters.Count(), 0);
}

TEST(Undo, ReturnsToTheTextAndTheObjectThatItConcerns) {
  Sketched text("body@");
  TTextObj* entry = text.References.FindReference(1);
  text.History.SaveObjectUndo(entry, SnapshotKind::ObjectSize, UndoAction::ResizeGraphic);
  SetObjectSize(text, entry, 500, 600);
  text.SetCursorPos(2);
  text.SelectHeaderFooterText(TextLayer::Footer);
  Type(text, 0, u"foot");
  text.SelectHeaderFooterText(TextLayer::Body);
  EXPECT_EQ(text.GetCursorPos(), 2);

  text.History.Undo();
  EXPECT_EQ(text.EditLayer(), TextLayer::Footer);
  EXPECT_TRUE(text.IsEmpty());
  text.History.Undo();
  EXPECT_EQ(entry->Height, 0);
  text.History.Redo();
  EXPECT_EQ(entry->Object->GetHeightTW(), 600);
}

TEST(Undo, SeveralDocumentsShareAStackAndEitherMayGoFirst) {
  auto stack = std::make_unique<TWPUndoStack>();
  Sketched first("a");
  first.History.SetWPUndoStack(stack.get());
  Type(first, 1, u"1");
  {
    Sketched second("b@");
    second.History.SetWPUndoStack(stack.get());
    Type(second, 1, u"2");
    first.History.Undo();
    EXPECT_EQ(first.Shown() + second.Shown(), "a1b@");
  }
  EXPECT_FALSE(stack->CanRedo());
  stack->LockedEditors.push_back(&first);
  first.History.Undo();
  EXPECT_EQ(first.Shown(), "a1");

  stack.reset();
  Type(first, 0, u"x");
  first.History.Undo();
  EXPECT_EQ(first.Shown(), "a1");
}

}  // namespace
}  // namespace quillbox::wp
