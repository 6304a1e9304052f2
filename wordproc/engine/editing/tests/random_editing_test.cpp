#include <random>
#include <sstream>

#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/editing/tests/edited.h"
#include "wordproc/engine/finding/finder.h"
#include "wordproc/engine/objects/object_env.h"
#include "wordproc/engine/objects/shape.h"
#include "wordproc/engine/paint/table_commands.h"

namespace quillbox::wp {
namespace {

constexpr std::string_view kStart =
    "one two [three] four five six seven eight nine ten|a b|x y,cell with some words in it,z;p,q,r;"
    "more words @ follow here and there/and on|[coded|over two]|lone;|the end of it all";

// All that undo must bring back.
struct Content {
  std::vector<std::tuple<ParProperties, StyledText, std::optional<TWPCell>>> paragraphs;
  PageBlock page;
  std::string sketch;

  explicit Content(const TWPRTFText& text) : page(text.Header.Page), sketch(SketchOf(text.Body())) {
    for (const TWPParRecord& par : text.Body()) {
      ParProperties properties = par.Properties();
      properties.ParFlags.Remove(parCellSelected);
      paragraphs.emplace_back(properties, par.Content(), par.Cell() ? std::optional(*par.Cell()) : std::nullopt);
    }
  }
  friend bool operator==(const Content&, const Content&) = default;
  friend void PrintTo(const Content& content, std::ostream* out) { *out << content.sketch; }
};

std::string Described(const ParLayout& layout) {
  std::ostringstream out;
  for (const TWPLineRecord& line : layout.lines) {
    out << line.start << '-' << line.end << " x " << line.left << '+' << line.width << " y " << line.top << '+'
        << line.Height() << " base " << line.Base() << " page " << line.page << " flags " << +line.flags.Bits()
        << '\n';
  }
  for (const CellBox& box : layout.boxes)
    out << "box " << box.top << '-' << box.bottom << " page " << box.page << '\n';
  for (const int advance : layout.advances) out << advance << ' ';
  return out.str();
}

struct Lines {
  std::vector<std::string> paragraphs;
  std::vector<std::pair<int, int>> pages;

  explicit Lines(Edited& edited) {
    for (const TWPParRecord& par : edited.Text.Body()) {
      paragraphs.push_back(Described(edited.Layout.Of(par)));
      paragraphs.back() += Utf16ToAnsi(GetNumberingText(edited.Text, par).text);
    }
    for (const PageRecord& page : edited.Layout.Pages()) pages.emplace_back(page.top, page.bottom);
  }
};

void ExpectFreshLayout(Edited& edited) {
  const Lines kept(edited);
  UpdateNumbering(edited.Text);
  for (TWPParRecord& par : edited.Text.Body()) par.MarkChanged();
  edited.RefreshLayout();
  const Lines fresh(edited);
  for (size_t i = 0; i < kept.paragraphs.size(); ++i)
    ASSERT_EQ(kept.paragraphs[i], fresh.paragraphs[i]) << "paragraph " << i << " of " << edited.Shown();
  ASSERT_EQ(kept.pages, fresh.pages);
}

void ExpectSoundText(const Edited& edited) {
  const TWPRTFText& text = edited.Text;
  int selected = 0;
  for (const TWPParRecord& par : text.Body()) {
    ASSERT_EQ(par.Has(parCellHasNext), par.Next() && par.Next()->Has(parCellHasPrev)) << edited.Shown();
    ASSERT_TRUE(par.IsCell() || !par.ParFlags.HasAny(kCellFlags));
    selected += par.Has(parCellSelected);
  }
  ASSERT_EQ(selected, text.CellSelCount);
  int open = 0;
  for (const char c : edited.Shown()) ASSERT_GE(open += (c == '[') - (c == ']'), 0) << edited.Shown();
  ASSERT_EQ(open, 0) << edited.Shown();
  for (const TextPos& place : {text.Cursor, text.SelStart, text.SelEnd})
    ASSERT_TRUE(!place || (place.offset >= 0 && place.offset <= place.par->Length()));
}

class User {
 public:
  User(Edited& edited, unsigned seed) : edited_(edited), objects_(edited), random_(seed) {}

  void Act() {
    edited_.Text.History.NewUndoLevel();
    Aim();
    switch (Below(14)) {
      case 0: return FormatCharacters();
      case 1:
      case 2: return FormatParagraphs();
      case 3: return ChangeTable();
      case 4: return Below(2) ? Replace() : InsertShape();
      case 12: return Copy();
      case 13: return Paste();
      case 5: return Below(3) ? edited_.Text.History.Undo() : edited_.Text.History.Redo();
      default: return Type();
    }
  }

 private:
  int Below(int count) { return static_cast<int>(random_() % count); }

  void Aim() {
    if (Below(2)) edited_.At(Below(edited_.Text.Body().Length() + 1));
    const bool extend = Below(3) == 0;
    if (!extend) edited_.Marking.HideSelection();
    for (int i = Below(3); i > 0; --i)
      edited_.Moves.MoveCursor(static_cast<CursorMove>(Below(static_cast<int>(CursorMove::WindowBottom) + 1)),
                               extend);
  }

  void Type() {
    constexpr std::u16string_view kInputs[] = {
        u"x",  u" ",  u"\r",   u"\r",
        u"\b", u"\b", u"\x7f", u"\x7f",
        u"\n", u"\f", u"\t",   u"some words that fill more than one line\rand a second paragraph\r"};
    edited_.Text.Inserting = Below(8) > 0;
    edited_.Type(kInputs[Below(std::size(kInputs))]);
  }

  void Copy() {
    if (Below(2)) SelectCellRange(edited_.Text, edited_.Text.Cursor.par, edited_.Pos(Below(200)).par);
    if (!edited_.Text.HasTextSelection() && edited_.Text.CellSelCount == 0) return;
    copied_.Clear();
    edited_.Text.Io.TextSaveFormat = "RTF";
    ASSERT_EQ(edited_.Text.Io.SaveSelectionToStream(copied_), IoResult::Ok);
    if (Below(2)) edited_.Deleting.DeleteSelection(false);
  }

  void Paste() {
    if (copied_.GetSize() == 0) return;
    const ScopedValue pasting(edited_.Text.Io.InsertUndoKind, UndoAction::Paste);
    copied_.SetPosition(0);
    edited_.Text.Io.TextLoadFormat = "RTF";
    edited_.Text.Io.LoadFromStream(copied_);
  }

  void FormatCharacters() {
    TWPCharAttrRecord attr = Look({Below(2) ? afsBold : afsSuper});
    attr.Size = static_cast<std::uint8_t>(6 + Below(30));
    edited_.Formats.ApplyCharAttrs(attr, {Below(2) ? AttrChange::Size : AttrChange::AddStyle});
  }

  void FormatParagraphs() {
    ParProperties record;
    record.IndentLeft = Below(900);
    record.IndentFirst = Below(600) - 300;
    record.SpaceBefore = record.SpaceAfter = record.SpaceBetween = Below(400);
    record.Align = static_cast<TParAlign>(Below(4));
    record.Number = Below(7);
    record.NumLevel = static_cast<std::uint8_t>(Below(3));
    record.BrdLines.Set(Border::Box, Below(2));
    record.ParFlags = {parKeepTogether, parKeepWithNext, parCellVertBottom};
    edited_.Formats.ApplyParAttrs(record, {static_cast<ParChange>(Below(28)), static_cast<ParChange>(Below(20))});
  }

  void ChangeTable() {
    TWPParRecord& par = *edited_.Text.Cursor.par;
    switch (Below(5)) {
      case 0: return SplitCells(edited_.Text);
      case 1: return CombineCells(edited_.Text);
      case 2: return par.IsCell() ? InsertRowBelow(edited_, par) : void();
      case 3: return edited_.Formats.SetSelectedTableBounds(false, Below(400), Below(400));
      default:
        edited_.Formats.SetPageLayout(200 + Below(400), kUnchanged, Below(300), kUnchanged, kUnchanged, kUnchanged);
    }
  }

  void Replace() {
    TWPTextFinder finder;
    finder.Text = &edited_;
    finder.Wildcard = u'*';
    finder.ReplaceAll(Below(2) ? u"o" : u"e*r", Below(2) ? u"O O" : u"");
  }

  void InsertShape() {
    objects_.Placement = Below(3) ? RefType::InLine : RefType::ParRelative;
    objects_.InsertObjectEx(MakeObject<TWPOShape>(), {{}, {}, 0, 200 + Below(1000), 200 + Below(1000)});
  }

  Edited& edited_;
  TWPObjectEnv objects_;
  std::mt19937 random_;
  TMemoryStream copied_;
};

void EditAtRandom(unsigned seed) {
  constexpr int kActions = 80;
  SCOPED_TRACE("seed " + std::to_string(seed));
  Edited edited(kStart);
  edited.Text.EditOptions.Set(wpMoveCPOnPageUpDown, seed % 2);
  edited.View.SetLayoutMode(seed % 3 == 0 ? wplayNormal : wplayFullLayout);
  edited.Formats.SetPageLayout(300, 300, 200, 200, 4500, 3000);
  edited.Text.History.ClearUndo();
  const Content first(edited.Text);
  User user(edited, seed);
  for (int i = 0; i < kActions; ++i) {
    user.Act();
    ASSERT_NO_FATAL_FAILURE(ExpectSoundText(edited)) << "action " << i;
    if (i % (1 + seed % 4) != 0) continue;  // so that errors can also pile up
    ASSERT_NO_FATAL_FAILURE(ExpectFreshLayout(edited)) << "action " << i;
  }
  while (edited.Text.History.CanRedo()) edited.Text.History.Redo();
  const Content last(edited.Text);
  while (edited.Text.History.CanUndo()) edited.Text.History.Undo();
  ASSERT_EQ(Content(edited.Text), first);
  ASSERT_NO_FATAL_FAILURE(ExpectFreshLayout(edited));
  while (edited.Text.History.CanRedo()) edited.Text.History.Redo();
  ASSERT_EQ(Content(edited.Text), last);
  ASSERT_NO_FATAL_FAILURE(ExpectFreshLayout(edited));
}

TEST(RandomEditing, LeavesTheLayoutOfAFreshStartAndIsUndoneAndRedone) {
  for (unsigned seed = 0; seed < 150 && !HasFailure(); ++seed) EditAtRandom(seed);
}

}  // namespace
}  // namespace quillbox::wp
