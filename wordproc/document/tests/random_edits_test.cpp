#include <map>
#include <random>
#include <set>

#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/tests/fixture.h"

namespace quillbox::wp {
namespace {

// All of a paragraph that undo must bring back.
struct ParState {
  ParProperties properties;
  StyledText content;
  TWPCharAttrRecord mark;
  std::optional<TWPCell> cell;

  explicit ParState(const TWPParRecord& par)
      : properties(par.Properties()), content(par.Content()), mark(par.Attr) {
    properties.ParFlags.Remove(parCellSelected);
    if (par.Cell()) cell = *par.Cell();
  }
  friend bool operator==(const ParState&, const ParState&) = default;
};

struct TextState {
  std::vector<ParState> paragraphs;
  PageBlock page;
  std::string sketch;

  explicit TextState(const TWPRTFText& text) : page(text.Header.Page) {
    for (const ParChain* chain : {&text.Body(), &std::as_const(*text.HeaderFooters.Items(0)).Chain()}) {
      for (const TWPParRecord& par : *chain) paragraphs.emplace_back(par);
      sketch += SketchOf(*chain) + "\n";
    }
  }
  friend bool operator==(const TextState&, const TextState&) = default;
  friend void PrintTo(const TextState& state, std::ostream* out) { *out << state.sketch; }
};

// Stands for a layout: it looks only at the paragraphs that are said to have changed.
struct Seen : LayoutData {
  explicit Seen(const TWPParRecord& par) : state(par) {}
  ParState state;
};

void CheckChangesWereTold(ParChain& chain) {
  while (!chain.ChangedParagraphs().empty()) {
    TWPParRecord& par = *chain.ChangedParagraphs().back();
    if (par.Layout) {
      const std::u16string_view old = static_cast<Seen&>(*par.Layout).state.content.Chars();
      const ChangedSpan same = par.ChangedText();
      ASSERT_TRUE(old.starts_with(par.Text().substr(0, same.head)));
      ASSERT_TRUE(old.ends_with(par.Text().substr(par.Length() - same.tail)));
    }
    par.Layout = std::make_unique<Seen>(par);
    par.ClearChanged();
  }
  for (const TWPParRecord& par : chain) {
    ASSERT_TRUE(par.Layout && !par.Changed());
    ASSERT_TRUE(static_cast<Seen&>(*par.Layout).state == ParState(par)) << "unmarked change in " << par.Index();
  }
}

void CheckRunsAndMarks(const TWPRTFText& text, const TWPParRecord& par, std::map<int, int>& open_ranges) {
  int start = 0;
  const TWPCharAttrRecord* before = nullptr;
  for (const AttrRun& run : par.Runs()) {
    ASSERT_GT(run.end, start);
    ASSERT_TRUE(!before || *before != run.attr);
    ASSERT_FALSE(run.attr.Style.Has(afsDelete));
    for (const char16_t c : par.Text().substr(start, run.end - start)) {
      ASSERT_EQ(c <= kRangeEnd, run.attr.Style.Has(afsIsObject));
      ASSERT_TRUE(c > kRangeEnd || text.References.FindReference(run.attr.Obj));
      ASSERT_GE(open_ranges[run.attr.Obj] += (c == kRangeStart) - (c == kRangeEnd), 0);
    }
    start = run.end;
    before = &run.attr;
  }
  ASSERT_EQ(start, par.Length());
}

void CheckRow(const TWPParRecord& par) {
  ASSERT_EQ(par.Has(parCellHasNext), par.Next() && par.Next()->Has(parCellHasPrev));
  ASSERT_EQ(par.IsCell(), par.Cell() != nullptr);
  ASSERT_TRUE(par.IsCell() || !par.ParFlags.HasAny(kCellFlags));
  ASSERT_TRUE(par.Prev() || !par.Has(parCellHasPrev));
  if (!par.IsCell()) return;
  const int right = par.Cell()->Left + par.Cell()->Width;
  ASSERT_EQ(right, par.Has(parCellHasNext) ? par.Next()->Cell()->Left : kRowWidth);
  ASSERT_TRUE(par.Has(parCellHasPrev) || par.Cell()->Left == 0);
}

void CheckInvariants(TWPRTFText& text) {
  ParChain& chain = text.Edited();
  SCOPED_TRACE(SketchOf(chain));
  std::set<const TWPParRecord*> alive;
  std::map<int, int> open_ranges;
  int start = 0;
  int selected_cells = 0;
  const TWPParRecord* before = nullptr;
  for (TWPParRecord& par : chain) {
    ASSERT_EQ(par.Prev(), before);
    ASSERT_EQ(&par.Chain(), &chain);
    ASSERT_EQ(chain.PosAt(start + par.Length()), EndOf(par));
    ASSERT_EQ(par.Index(), static_cast<int>(alive.size()));
    ASSERT_EQ(par.Start(), start);
    ASSERT_NO_FATAL_FAILURE(CheckRunsAndMarks(text, par, open_ranges));
    ASSERT_NO_FATAL_FAILURE(CheckRow(par));
    selected_cells += par.Has(parCellSelected);
    start += par.Length() + 1;
    alive.insert(before = &par);
  }
  ASSERT_EQ(chain.Last(), before);
  ASSERT_EQ(chain.Count(), static_cast<int>(alive.size()));
  ASSERT_EQ(chain.Length(), start - 1);
  ASSERT_EQ(text.CellSelCount, selected_cells);
  for (const auto& [reference, open] : open_ranges) ASSERT_EQ(open, 0) << "a lone mark of " << reference;
  ASSERT_TRUE(text.Cursor);
  for (const TextPos& place : {text.Cursor, text.SelStart, text.SelEnd})
    ASSERT_TRUE(!place || (alive.contains(place.par) && place.offset >= 0 && place.offset <= place.par->Length()));
  CheckChangesWereTold(chain);
}

// The words outside [from, to), each character with the bookmarks that hold it.
std::vector<std::pair<char16_t, std::set<int>>> CodedText(const TWPRTFText& text, int from = 0, int to = 0) {
  std::vector<std::pair<char16_t, std::set<int>>> coded;
  std::map<int, int> depths;
  std::set<int> open;
  for (const TWPParRecord& par : text.Edited()) {
    for (int i = 0; i < par.Length(); ++i) {
      const char16_t c = par.CharAt(i);
      const int position = par.Start() + i, reference = par.AttrAt(i).Obj;
      if (c == kRangeStart && ++depths[reference] == 1) open.insert(reference);
      if (c == kRangeEnd && --depths[reference] == 0) open.erase(reference);
      if (c > u' ' && (position < from || position >= to)) coded.emplace_back(c, open);
    }
  }
  return coded;
}

class RandomEditor {
 public:
  RandomEditor(Sketched& text, unsigned seed) : text_(text), random_(seed) {}

  int Below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }

  void EditOnce() {
    if (Below(20) == 0) text_.SelectHeaderFooterById(Below(3) == 0 ? text_.HeaderFooters.Items(0)->Id() : 0);
    if (Below(3) == 0) text_.Cursor = Place();
    if (Below(5) == 0) std::tie(text_.SelStart, text_.SelEnd) = std::pair(Place(), Place());
    if (Below(6) == 0) SelectCellRange(text_, Place().par, Place().par);
    const UndoGroup group(text_, UndoAction::Any);
    for (int count = Below(4) == 0 ? 3 : 1; count > 0; --count) Below(3) > 0 ? EditText() : EditStructure();
  }

 private:
  TextPos Place() { return Below(3) == 0 ? text_.Cursor : text_.Pos(Below(text_.Edited().Length() + 1)); }
  TWPCharAttrRecord AnyLook() { return Look(Below(2) == 0 ? WrtStyle{afsBold} : WrtStyle{}); }
  TextRange Range() {
    const int start = Place().Absolute();
    return {text_.Pos(start), text_.Pos(start + Below(Below(8) == 0 ? 200 : 12))};
  }

  void EditText() {
    switch (Below(9)) {
      case 0: InsertChar(text_, Place(), u'x', AnyLook()); break;
      case 1: InsertTextAtCursor(text_, u"typed", AnyLook()); break;
      case 2: DeleteChar(text_, Place()); break;
      case 3: CutOut(Range()); break;
      case 4: SplitParagraph(text_, Place()); break;
      case 5: ReplaceChars(text_, Place(), Below(4), u"new"); break;
      case 6: AddBookmark(); break;
      case 7: Paste(); break;
      default: Embolden(Range());
    }
  }

  void EditStructure() {
    std::vector<TParProps> cells(1 + Below(3));
    cells.front().Text = u"row";
    switch (Below(11)) {
      case 0: SplitCells(text_); break;
      case 1: CombineCells(text_); break;
      case 2: ClearAndCombineCells(text_); break;
      case 3: SplitCell(text_, *Place().par, true); break;
      case 4: DeleteParagraph(text_, *Place().par); break;
      case 5: InsertParagraphAfter(text_, Place().par->Prev()); break;
      case 6: AppendTableRow(text_, *Place().par, cells, {.record_undo = true}); break;
      case 7: Indent(*Place().par); break;
      case 8: DecOutlineLevel(text_); break;
      case 9:
        text_.History.SaveUndo(text_.Cursor.par, SnapshotKind::PageLayout);
        text_.Header.SetLeftMargin(Below(2000));
        break;
      default: {
        const WholeTextUndo whole(text_, UndoAction::Any);
        EditText();
      }
    }
  }

  // What stays of a coded text keeps its code, unless only the mark was deleted.
  void CutOut(TextRange range) {
    const int from = range.start.Absolute(), to = range.end.Absolute();
    const auto kept = CodedText(text_, from, to);
    const bool cuts_text = CodedText(text_).size() > kept.size();
    DeleteRange(text_, range);
    EXPECT_TRUE(!cuts_text || CodedText(text_) == kept) << from << " to " << to << " gave " << text_.Shown();
  }

  void AddBookmark() {
    const TextRange range = Range();
    const int code = text_.References.AddNamedReference(Below(2) == 0 ? "code" : "other", kBookmarkKind);
    InsertTextInPar(text_, range.end, {&kRangeEnd, 1}, Look({afsIsObject}, code));
    InsertTextInPar(text_, range.start, {&kRangeStart, 1}, Look({afsIsObject}, code));
  }

  void Paste() {
    constexpr std::array kPieces = {"word", "one|[two|three]|", "a,[b;c],d;", "x@|p,q;rest", "[lone,a]b];[c,d;"};
    ParChain piece;
    Sketch(text_, piece, kPieces[Below(kPieces.size())]);
    InsertParChain(text_, text_.Cursor, piece);
  }

  void Embolden(TextRange range) {
    text_.History.SaveUndo(range.start.par, SnapshotKind::Text);
    range.start.par->ChangeAttrs(range.start.offset, range.start.offset + 7,
                                 [](TWPCharAttrRecord& attr) { attr.Style.Add(afsBold); });
  }

  void Indent(TWPParRecord& par) {
    text_.History.SaveUndo(&par, SnapshotKind::Indents);
    par.IndentLeft += 360;
    par.MarkChanged();
  }

  Sketched& text_;
  std::mt19937 random_;
};

// With `folding`, an edit may join the step before it, and undo then skips a state.
void EditUndoAndRedo(unsigned seed, bool folding) {
  Sketched text("first [coded|words] here|a,b,c;d,[e],f;|last @ one");
  Sketch(text, text.HeaderFooters.GetHeaderFooter(wpraOnAllPages, wpIsFooter).Chain(), "page @|foot");
  std::int64_t clock = 0;
  text.History.Milliseconds = [&clock] { return clock += 200; };
  if (seed % 5 == 0) text.EditOptions.Add(wpStreamUndoOperation);
  RandomEditor editor(text, seed);

  std::vector<TextState> states{TextState(text)};
  for (int i = 0; i < 120; ++i) {
    if (!folding) text.History.NewUndoLevel();
    editor.EditOnce();
    ASSERT_NO_FATAL_FAILURE(CheckInvariants(text)) << "after edit " << i;
    states.emplace_back(text);
  }

  std::vector<TextState> undone{states.back()};
  for (auto reached = states.rbegin(); text.History.CanUndo();) {
    text.History.Undo();
    ASSERT_NO_FATAL_FAILURE(CheckInvariants(text));
    undone.emplace_back(text);
    const auto found = std::find(reached, states.rend(), undone.back());
    ASSERT_NE(found, states.rend()) << "a text that never was: " << undone.back().sketch;
    for (; !folding && reached != found; ++reached) ASSERT_EQ(*reached, undone.end()[-2]) << "an edit was skipped";
    reached = found;
  }
  ASSERT_EQ(TextState(text), states.front());

  for (undone.pop_back(); !undone.empty(); undone.pop_back()) {
    text.History.Redo();
    ASSERT_NO_FATAL_FAILURE(CheckInvariants(text));
    ASSERT_EQ(TextState(text), undone.back());
  }
  ASSERT_FALSE(text.History.CanRedo());

  while (text.History.CanUndo()) text.History.Undo();
  ASSERT_EQ(TextState(text), states.front());
}

TEST(RandomEdits, KeepTheInvariantsAndAreUndoneAndRedone) {
  for (unsigned seed = 1; seed <= 40; ++seed)
    ASSERT_NO_FATAL_FAILURE(EditUndoAndRedo(seed, seed % 2 == 0)) << "seed " << seed;
}

TEST(RandomEdits, RunsHoldWhatOneAttributeForEachCharacterWould) {
  std::mt19937 random(7);
  StyledText text;
  std::vector<int> sizes;
  for (int i = 0; i < 3000; ++i) {
    const int from = static_cast<int>(random() % (sizes.size() + 1));
    const int to = std::min<int>(from + random() % 5, text.Length());
    const TWPCharAttrRecord attr{.Style = {}, .Size = static_cast<std::uint8_t>(random() % 3)};
    if (random() % 2 == 0) {
      const std::u16string chars(random() % 5, u'x');
      text.Replace(from, to - from, StyledText(chars, attr));
      sizes.insert(sizes.erase(sizes.begin() + from, sizes.begin() + to), chars.size(), attr.Size);
    } else {
      text.ChangeAttrs(from, to, [&](TWPCharAttrRecord& changed) { changed = attr; });
      std::fill(sizes.begin() + from, sizes.begin() + to, attr.Size);
    }
    StyledText expected;
    for (const int size : sizes) expected.Append(u'x', {.Style = {}, .Size = static_cast<std::uint8_t>(size)});
    ASSERT_TRUE(text == expected) << i;
  }
}

}  // namespace
}  // namespace quillbox::wp
