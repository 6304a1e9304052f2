#include "controls/entry/notebook.h"

#include <gtest/gtest.h>

#include "platform/base/filer.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

// Every character is 10 pixels wide and 16 high, an "i" 5 wide.
class TenPixels : public TextMeasurer {
 public:
  TenPixels() {
    metrics_.height = 16;
    metrics_.ascent = 13;
    metrics_.average_width = 10;
    metrics_.widths.fill(10);
    metrics_.widths['i'] = 5;
    SetMeasurer(this);
  }
  ~TenPixels() override { SetMeasurer(nullptr); }
  const FontMetrics& Metrics(const FontSpec&) override { return metrics_; }

 private:
  FontMetrics metrics_;
};

struct NotebookWindow : TForm {
  TOvcNotebook* notebook;
  TEdit* outside;
  std::string log;

  explicit NotebookWindow(std::initializer_list<const char*> captions) {
    new TOvcController(this);
    notebook = Make<TOvcNotebook>(this);
    notebook->SetBounds(0, 0, 220, 185);
    for (const char* caption : captions) notebook->AddPage(caption);
    outside = Make<TEdit>(this);
    outside->SetTop(200);
    notebook->OnPageChange = [this](TObject*, int index, bool&) { log += "?" + std::to_string(index) + " "; };
    notebook->OnPageChanged = [this](TObject*, int index) { log += "=" + std::to_string(index) + " "; };
    notebook->OnTabClick = [this](TObject*, int index) { log += "click" + std::to_string(index) + " "; };
  }
  std::string Take() { return std::exchange(log, {}); }
  TOvcTabPage& Page(int index) { return *notebook->GetPage(index); }
  void ClickTab(int index) {
    const TRect& tab = Page(index).TabBounds;
    quillbox::testing::Click(*notebook, (tab.left + tab.right) / 2, (tab.top + tab.bottom) / 2);
  }
  std::string Shown() {  // every page that is seen; never more than one
    std::string shown;
    for (int i = 0; i < notebook->PageCount(); ++i)
      if (Page(i).GetVisible()) shown += std::to_string(i);
    return shown;
  }
};

TEST(NotebookLayout, TabsAndRows) {
  const TenPixels measurer;
  struct Case {
    const char* what;
    std::initializer_list<const char*> captions;
    int width, rows;
    bool old_style;
    std::vector<int> lengths, row_numbers;
    int used_rows;
  };
  const Case cases[] = {
      {"by caption", {"abc", "&abcde", "a", "i"}, 220, 0, false, {42, 62, 22, 20}, {0, 0, 0, 0}, 1},
      {"wrapped", {"abc", "abcde", "abc"}, 110, 0, false, {42, 62, 42}, {0, 0, 1}, 2},
      {"wider than the notebook", {"abcdefghjk", "abcdefghjk"}, 100, 0, false, {112, 112}, {0, 1}, 2},
      {"two rows", {"a", "a", "a", "a", "a"}, 220, 2, false, {22, 22, 22, 22, 22}, {0, 0, 1, 1, 0}, 2},
      {"filling the row", {"aaaa", "aaaa"}, 204, 0, true, {100, 100}, {0, 0}, 1},
      {"too wide for the row", {"aaaa", "aaaa"}, 101, 1, true, {48, 49}, {0, 0}, 1},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    NotebookWindow w(c.captions);
    w.notebook->SetUseActiveTabFont(false);
    w.notebook->SetOldStyle(c.old_style);
    w.notebook->SetTabRowCount(c.rows);
    w.notebook->SetWidth(c.width);
    std::vector<int> lengths, rows;
    for (int i = 0; i < w.notebook->PageCount(); ++i) {
      lengths.push_back(w.Page(i).TabLength);
      rows.push_back(w.Page(i).RowNumber);
    }
    EXPECT_EQ(lengths, c.lengths);
    EXPECT_EQ(rows, c.row_numbers);
    EXPECT_EQ(w.notebook->UsedRows(), c.used_rows);
    // The row of the shown page lies next to it.
    const int last = w.notebook->PageCount() - 1;
    w.notebook->SetPageIndex(last);
    EXPECT_EQ(w.Page(last).TabBounds.bottom, 2 + 20 * c.used_rows);
    EXPECT_EQ(w.Page(last).GetTop(), 3 + 20 * c.used_rows);
  }
}

TEST(NotebookLayout, PagesOnEverySide) {
  const TenPixels measurer;
  const std::pair<TOvcTabOrientation, TRect> cases[] = {
      {toTop, TRect::Sized(1, 23, 217, 160)},
      {toBottom, TRect::Sized(1, 1, 217, 160)},
      {toLeft, TRect::Sized(23, 1, 195, 182)},
      {toRight, TRect::Sized(1, 1, 196, 182)},
  };
  for (const auto& [side, place] : cases) {
    NotebookWindow w({"a", "b"});
    w.notebook->SetTabOrientation(side);
    EXPECT_EQ(w.Page(0).BoundsRect(), place) << side;
    EXPECT_TRUE(w.Page(1).TabBounds.Intersected(place).Empty()) << side;
    EXPECT_EQ(w.Page(1).TabBounds.Intersected({0, 0, 220, 185}), w.Page(1).TabBounds) << side;
    w.notebook->SetTabHeight(0);
    EXPECT_EQ(w.Page(0).BoundsRect(), TRect::Sized(0, 0, 220, 185)) << side;
  }
}

TEST(Notebook, CtrlTabTurnsThePages) {
  NotebookWindow w({"a", "b", "c"});
  w.Page(1).SetEnabled(false);
  w.Show();
  w.notebook->SetFocus();
  PressKey(vkTab, {.ctrl = true});
  EXPECT_EQ(w.notebook->GetPageIndex(), 2);
  PressKey(vkTab, {.shift = true, .ctrl = true});
  EXPECT_EQ(w.notebook->GetPageIndex(), 0);
}

TEST(Notebook, KeysSkipWhatCannotBeChosen) {
  NotebookWindow w({"a", "b", "c", "d"});
  w.Page(2).SetEnabled(false);
  w.Page(3).SetPageVisible(false);
  w.Show();
  w.notebook->SetFocus();
  PressKey(vkEnd);
  EXPECT_EQ(w.notebook->GetPageIndex(), 1);
  PressKey(vkRight);
  EXPECT_EQ(w.notebook->GetPageIndex(), 0);
  PressKey(vkLeft);
  EXPECT_EQ(w.notebook->GetPageIndex(), 1);
  PressKey(vkHome);
  EXPECT_EQ(w.Take(), "?1 =1 ?0 =0 ?1 =1 ?0 =0 ");
  w.ClickTab(2);
  EXPECT_EQ(w.Take(), "click2 ");
  for (const int index : {2, 3, 4, -1}) EXPECT_THROW(w.notebook->SetPageIndex(index), EInvalidPageIndex) << index;
  EXPECT_EQ(w.Shown(), "0");
  EXPECT_EQ(w.Take(), "");
}

TEST(Notebook, APageThatIsDisabledWhileShownGoesWithTheNextChange) {
  NotebookWindow w({"a", "b", "c"});
  w.Show();
  w.Page(0).SetEnabled(false);
  EXPECT_EQ(w.Shown(), "0");
  w.notebook->SetPageIndex(1);
  EXPECT_EQ(w.Shown(), "1");
  w.Page(1).Free();  // the neighbour takes its place
  EXPECT_EQ(w.Shown(), "1");
  EXPECT_EQ(w.Page(1).GetCaption(), "c");
}

TEST(Notebook, HandlersMayRefuseAndCannotInterfere) {
  NotebookWindow w({"a", "b", "c"});
  w.notebook->SetDefaultPageIndex(2);
  w.Show();
  EXPECT_EQ(w.Shown(), "2");
  EXPECT_EQ(w.Take(), "");
  w.notebook->OnPageChange = [&](TObject*, int index, bool& allow) {
    w.notebook->SetPageIndex(1);
    allow = index != 0;
  };
  w.notebook->SetPageIndex(0);
  EXPECT_EQ(w.Shown(), "2");
  EXPECT_EQ(w.Take(), "");
  w.notebook->OnPageChange = nullptr;
  w.notebook->OnPageChanged = [&](TObject*, int index) {  // may lead on to another page
    if (index == 0) w.notebook->SetPageIndex(1);
  };
  w.notebook->SetPageIndex(0);
  EXPECT_EQ(w.Shown(), "1");
}

TEST(Notebook, AClickedTabLeadsIntoItsPage) {
  NotebookWindow w({"&first", "&second", "&third"});
  auto* edit = Make<TEdit>(Make<TColumn>(&w.Page(1)));
  w.Show();
  w.outside->SetFocus();
  w.ClickTab(1);
  EXPECT_TRUE(edit->Focused());
  EXPECT_EQ(w.Take(), "?1 =1 click1 ");
  PressKey('T', {.alt = true});
  EXPECT_EQ(w.Take(), "?2 =2 click2 ");
  EXPECT_TRUE(w.notebook->Focused());
  PressKey('S', {.alt = true});
  EXPECT_TRUE(edit->Focused());
}

// The button is up again by the time the page is there.
TEST(Notebook, APageThatTakesItsTimeLeavesTheMouseFree) {
  NotebookWindow window({"One", "Two"});
  window.Show();
  bool captured = true;
  window.notebook->OnPageChanged = [&](TObject*, int) { Click(*window.outside); };
  window.notebook->OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int, int) {
    captured = window.notebook->GetMouseCapture();
  };
  window.ClickTab(1);
  EXPECT_FALSE(captured);
  window.ClickTab(1);
  EXPECT_TRUE(captured);
}

// What is typed on a page or beside the notebook may be wrong: then the page stays.
TEST(Notebook, AControlThatKeepsTheFocusKeepsThePage) {
  NotebookWindow w({"a", "b"});
  auto* inside = Make<TEdit>(Make<TColumn>(&w.Page(0)));
  std::string shown;
  Application().OnException = [&](TObject*, const std::exception& error) { shown += error.what(); };
  inside->OnExit = w.outside->OnExit = [](TObject*) { throw EConvertError("not a number"); };
  w.Show();
  ProcessEvents();
  for (TEdit* edit : {inside, w.outside}) {
    edit->SetFocus();
    w.ClickTab(1);
    EXPECT_EQ(shown, "not a number");
    EXPECT_EQ(w.Shown(), "0");
    shown.clear();
    if (edit == inside) {
      EXPECT_THROW(w.notebook->SetPageIndex(1), EConvertError);
      EXPECT_EQ(w.Shown(), "0");
      inside->OnExit = nullptr;
    }
  }
  w.outside->OnExit = nullptr;
  w.Take();
  w.ClickTab(1);
  EXPECT_EQ(w.Take(), "?1 =1 click1 ");
  Application().OnException = nullptr;
}

TEST(Notebook, UpGoesToTheRowBehind) {
  const TenPixels measurer;
  NotebookWindow w({"a", "b", "c", "d"});
  w.notebook->SetTabRowCount(2);
  w.Show();
  w.notebook->SetFocus();
  PressKey(vkUp);
  EXPECT_EQ(w.Shown(), "2");
  EXPECT_EQ(w.Page(2).TabBounds, TRect::Sized(2, 22, 22, 20));
  EXPECT_EQ(w.Page(0).TabBounds, TRect::Sized(2, 2, 22, 20));
}

TEST(Notebook, WithoutTabsNoneCanBeClicked) {
  NotebookWindow w({"a", "b"});
  w.Show();
  const TRect tab = w.Page(1).TabBounds;
  w.notebook->SetTabHeight(0);
  Click(*w.notebook, tab.left + 5, tab.top + 5);
  EXPECT_EQ(w.notebook->GetPageIndex(), 0);
}

TEST(Notebook, HiddenPagesCanGiveUpTheirWindows) {
  NotebookWindow w({"a", "b"});
  auto* edit = Make<TEdit>(Make<TColumn>(&w.Page(0)), "kept");
  w.notebook->SetConserveResources(true);
  w.Show();
  w.notebook->SetPageIndex(1);
  EXPECT_FALSE(edit->HandleAllocated());
  w.notebook->SetPageIndex(0);
  EXPECT_TRUE(edit->HandleAllocated());
  EXPECT_EQ(edit->GetText(), "kept");
}

TEST(Notebook, ComesBackFromAStream) {
  TOvcNotebook notebook(nullptr), copy(nullptr);
  for (const char* caption : {"a", "b", "c"}) notebook.AddPage(caption);
  notebook.GetPage(1)->SetEnabled(false);
  notebook.SetDefaultPageIndex(2);
  TMemoryStream stream;
  {
    TWriter writer(stream);
    writer.WriteRootComponent(notebook);
  }
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&copy);
  ASSERT_EQ(copy.PageCount(), 3);
  EXPECT_EQ(copy.GetPage(1)->GetCaption(), "b");
  EXPECT_FALSE(copy.IsPageSelectable(1));
  EXPECT_EQ(copy.GetPageIndex(), 2);
  EXPECT_TRUE(copy.GetPage(2)->GetVisible());
  EXPECT_FALSE(copy.GetPage(0)->GetVisible());
}

TEST(Notebook, ColoursFollowTheShownPage) {
  NotebookWindow w({"a", "b"});
  w.Page(1).SetTabColor(clYellow);
  w.notebook->SetPageIndex(1);
  EXPECT_EQ(w.Page(1).GetColor(), clYellow);
  w.notebook->SetColor(clSkyBlue);  // the program's own choice counts for all
  w.notebook->SetPageIndex(0);
  EXPECT_EQ(w.Page(0).GetColor(), clSkyBlue);
  EXPECT_EQ(w.Page(0).GetTabColor(), clSkyBlue);
}

TEST(Notebook, UprightTabsNeedAFontThatCanBeTurned) {
  struct Notebook : TOvcNotebook {
    using TOvcNotebook::TOvcNotebook;
    bool CanTurn(const TFont& font) const override {
      return font.GetName() != "Dots" && TOvcNotebook::CanTurn(font);
    }
  } notebook(nullptr);
  TFont& font = notebook.AddPage("a")->Font();
  font.SetName("Dots");
  EXPECT_THROW(notebook.SetTabOrientation(toLeft), EInvalidTabFont);
  EXPECT_EQ(notebook.GetTabOrientation(), toTop);
  font.SetName("Courier New");
  notebook.SetTabOrientation(toLeft);
  EXPECT_THROW(font.SetName("Dots"), EInvalidTabFont);
  EXPECT_EQ(font.GetName(), "Arial");
}

}  // namespace
