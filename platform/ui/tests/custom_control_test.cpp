#include <gtest/gtest.h>

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

TColor At(const TBitmap& image, int x, int y) {
  const std::uint32_t p = image.ScanLine(y)[x];
  return RGB((p >> 16) & 0xFF, (p >> 8) & 0xFF, p & 0xFF);
}

struct Sheet : TCustomControl {
  using TCustomControl::TCustomControl;
  int paints = 0, overlays = 0;
  TColor ground = clYellow, overlay = clNone;
  TRect last_clip;
  void Paint() override {
    ++paints;
    last_clip = Canvas().ClipRect();
    Canvas().Brush().SetColor(ground);
    Canvas().FillRect(ClientRect());
  }
  void PaintOverlay(TCanvas& canvas) override {
    ++overlays;
    if (overlay == clNone) return;
    canvas.Brush().SetColor(overlay);
    canvas.FillRect({0, 0, 10, 10});
  }
};

struct Form : TForm {
  Sheet* sheet;
  Form() {
    SetClientSize(100, 80);
    sheet = Make<Sheet>(this);
    sheet->SetAlign(alClient);
    Show();
    ProcessEvents();
  }
};

TEST(CustomControl, WhatIsPaintedIsKeptUntilItIsMarked) {
  Form f;
  Sheet& s = *f.sheet;
  EXPECT_EQ(At(GrabImage(f), 50, 50), clYellow);
  const int paints = s.paints;

  s.overlay = clRed;
  s.InvalidateOverlay();
  EXPECT_EQ(At(GrabImage(f), 5, 5), clRed);
  EXPECT_EQ(s.paints, paints);  // the overlay costs no painting

  // Drawing outside the pass is a fault; measuring works.
  s.Canvas().Brush().SetColor(clBlue);
  EXPECT_THROW(s.Canvas().FillRect(s.ClientRect()), EInvalidOperation);
  EXPECT_GT(s.Canvas().TextWidth("text"), 0);
  EXPECT_EQ(At(GrabImage(f), 50, 50), clYellow);

  s.ground = clLime;
  s.InvalidateRect({40, 40, 60, 60});
  s.Update();  // at once, and only there
  EXPECT_EQ(s.paints, paints + 1);
  EXPECT_EQ(s.last_clip, (TRect{40, 40, 60, 60}));
  const TBitmap image = GrabImage(f);
  EXPECT_EQ(At(image, 50, 50), clLime);
  EXPECT_EQ(At(image, 30, 50), clYellow);
}

TEST(CustomControl, WhatWasMarkedWhileItWasSmallerIsPaintedWhole) {
  TForm f;
  f.SetClientSize(100, 80);
  auto* column = Make<TColumn>(&f);
  auto* sheet = Make<Sheet>(column);
  auto* other = Make<Sheet>(column);
  for (Sheet* each : {sheet, other}) each->SetStretch(1);
  other->Hide();
  f.Show();
  ProcessEvents();
  EXPECT_EQ(At(GrabImage(f), 50, 70), clYellow);
  other->Show();  // and they share the room
  sheet->Hide();
  sheet->ground = clLime;
  sheet->Invalidate();
  other->Hide();
  sheet->Show();
  EXPECT_EQ(At(GrabImage(f), 50, 70), clLime);
}

TEST(CustomControl, TheOverlayCoversTheWholeControl) {
  Form f;
  auto* inner = Make<Sheet>(f.sheet);
  inner->SetBounds(60, 50, 10, 10);
  inner->overlay = clRed;
  const TBitmap image = GrabImage(f);
  EXPECT_EQ(At(image, 60, 50), clRed);
  EXPECT_EQ(At(image, 69, 59), clRed);
}

TEST(CustomControl, EachMeasuresInItsOwnFont) {
  TForm f;
  auto* a = Make<TPaintBox>(&f);
  auto* b = Make<Sheet>(&f);
  const int plain = a->Canvas().TextWidth("text");
  a->Canvas().Font().SetHeight(-40);
  const int large = a->Canvas().TextWidth("text");
  EXPECT_GT(large, 2 * plain);
  EXPECT_EQ(b->Canvas().TextWidth("text"), plain);
  EXPECT_EQ(a->Canvas().TextWidth("text"), large);  // the other one has not disturbed it
  f.Font().SetHeight(-24);
  EXPECT_EQ(a->Canvas().TextWidth("text"), b->Canvas().TextWidth("text"));
  EXPECT_GT(b->Canvas().TextWidth("text"), plain);
}

TEST(CustomControl, ScrollingPaintsOnlyWhatComesIntoView) {
  Form f;
  Sheet& s = *f.sheet;
  s.ground = clBlue;
  s.ScrollContents({0, 0, 100, 80}, 0, -30);
  const TBitmap image = GrabImage(f);
  EXPECT_EQ(s.last_clip, (TRect{0, 50, 100, 80}));
  EXPECT_EQ(At(image, 50, 49), clYellow);
  EXPECT_EQ(At(image, 50, 50), clBlue);
}

// A graphic child is drawn on the ground of whatever it stands on, and can read it.
TEST(CustomControl, GraphicChildrenSeeTheGroundBelow) {
  struct Reader : TGraphicControl {
    using TGraphicControl::TGraphicControl;
    TColor seen = 0;
    void Paint() override {
      seen = Canvas().GetPixel(1, 1);
      Canvas().SetPixel(2, 2, clRed);
    }
  };
  Form f;
  auto* direct = Make<Reader>(f.sheet);
  direct->SetBounds(20, 20, 10, 10);
  auto* row = Make<TRow>(f.sheet);
  row->SetAlign(alBottom);
  auto* nested = Make<Reader>(row);
  nested->SetMinSize(10, 10);
  const TBitmap image = GrabImage(f);
  EXPECT_EQ(direct->seen, clYellow);
  EXPECT_EQ(At(image, 22, 22), clRed);
  const TPoint place = nested->ClientToScreen({2, 2}) - f.ClientToScreen({0, 0});
  EXPECT_EQ(At(image, place.x, place.y), clRed);
}

TEST(CustomControl, MouseGoesToTheChildBelowItAndStaysWhileHeld) {
  Form f;
  auto* child = Make<TPaintBox>(f.sheet);
  child->SetBounds(20, 20, 20, 20);
  std::string log;
  const auto add = [&](const char* who, int x, int y) {
    log += std::string(who) + std::to_string(x) + "," + std::to_string(y) + " ";
  };
  child->OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int x, int y) { add("down", x, y); };
  child->OnMouseUp = [&](TObject*, TMouseButton, TShiftState, int x, int y) { add("up", x, y); };
  child->OnClick = [&](TObject*) { log += "click "; };
  f.sheet->OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int x, int y) { add("sheet", x, y); };
  Click(*child, 5, 6);
  EXPECT_EQ(std::exchange(log, ""), "down5,6 click up5,6 ");
  Drag(*child, {5, 5}, {50, 5});
  EXPECT_EQ(std::exchange(log, ""), "down5,5 up50,5 ");
  Click(*f.sheet, 50, 50);
  EXPECT_EQ(std::exchange(log, ""), "sheet50,50 ");
  child->SetEnabled(false);
  Click(*f.sheet, 25, 25);
  EXPECT_EQ(std::exchange(log, ""), "sheet25,25 ");
}

TEST(CustomControl, BorderAndScrollBarsLieOutsideTheClientArea) {
  struct Scroller : Sheet {
    using Sheet::Sheet;
    std::vector<int> codes;
    void WMVScroll(TScrollMessage& m) override {
      codes.push_back(static_cast<int>(m.code));
      ScrollInfo info = GetScrollBar(true);
      if (m.code == TScrollCode::PageDown) info.position += info.page;
      SetScrollBar(true, info);
    }
    void WMHScroll(TScrollMessage& m) override { codes.push_back(static_cast<int>(m.code)); }
  };
  TForm f;
  f.SetClientSize(100, 100);
  auto* s = Make<Scroller>(&f);
  s->SetAlign(alClient);
  s->SetBorderStyle(bsSingle);
  f.Show();
  EXPECT_EQ(s->ClientRect(), (TRect{0, 0, 98, 98}));
  s->SetScrollBar(true, {0, 1000, 10, 1, 0});
  EXPECT_EQ(s->ClientWidth(), 98 - SystemMetrics::scroll_bar_width);
  TPoint pressed;
  s->OnMouseDown = [&](TObject*, TMouseButton, TShiftState, int x, int y) { pressed = {x, y}; };
  Click(*s, 0, 0);
  EXPECT_EQ(pressed, (TPoint{0, 0}));
  EXPECT_EQ(s->ClientOrigin() - f.ClientOrigin(), (TPoint{1, 1}));
  Click(*s, s->ClientWidth() + 8, 70);  // below the thumb
  ASSERT_FALSE(s->codes.empty());
  EXPECT_EQ(s->codes[0], static_cast<int>(TScrollCode::PageDown));
  EXPECT_EQ(s->GetScrollBar(true).position, 10);
  s->HideScrollBar(true);
  EXPECT_EQ(s->ClientWidth(), 98);

  s->Hide();  // as on the page of a notebook that is not in front
  s->SetScrollBar(false, {0, 1000, 10, 1, 0});
  s->Show();
  s->codes.clear();
  Click(*s, 70, s->ClientHeight() + 8);
  ASSERT_FALSE(s->codes.empty());
  EXPECT_EQ(s->codes[0], static_cast<int>(TScrollCode::PageDown));
}

TEST(CustomControl, DraggingTellsWhereItMayBeDropped) {
  Form f;
  f.SetClientSize(200, 100);
  auto* from = Make<TPaintBox>(f.sheet);
  auto* to = Make<TPaintBox>(f.sheet);
  from->SetBounds(0, 0, 50, 50);
  to->SetBounds(100, 0, 50, 50);
  std::string log;
  from->OnMouseDown = [](TObject* s, TMouseButton, TShiftState, int, int) {
    static_cast<TControl*>(s)->BeginDrag(false);
  };
  from->OnClick = [&](TObject*) { log += "click "; };
  from->OnStartDrag = [&](TObject*) { log += TControl::Dragging() == from ? "start " : "too early "; };
  from->OnEndDrag = [&](TObject*) { log += "end "; };
  to->OnDragOver = [&](TObject*, TObject* source, int x, int, bool& accept) { accept = source == from && x > 10; };
  to->OnDragDrop = [&](TObject*, TObject*, int x, int y) {
    log += "drop" + std::to_string(x) + "," + std::to_string(y) + " ";
  };
  Drag(*from, {10, 10}, {130, 20});
  EXPECT_EQ(std::exchange(log, ""), "start drop30,20 end ");
  Drag(*from, {10, 10}, {105, 20});
  EXPECT_EQ(std::exchange(log, ""), "start end ");
  Click(*from, 10, 10);
  EXPECT_EQ(std::exchange(log, ""), "");
  EXPECT_EQ(TControl::Dragging(), nullptr);
  EXPECT_EQ(Screen().GetCursor(), crDefault);
}

TEST(CustomControl, ANewWindowKeepsTextStateAndChildren) {
  TForm f;
  auto* column = Make<TColumn>(&f);
  auto* memo = Make<TMemo>(column);
  auto* combo = Make<TComboBox>(column, csDropDown);
  auto* check = Make<TCheckBox>(column, "c");
  auto* edit = Make<TEdit>(column);
  f.Show();
  TypeText(*memo, "ab");
  TypeText(*combo, "cd");
  Click(*check, 5, 5);
  edit->SetFocus();
  TypeText(*edit, "ef");
  f.SetBorderStyle(bsToolWindow);
  EXPECT_EQ(memo->GetText() + combo->GetText() + edit->GetText(), "abcdef");
  EXPECT_TRUE(check->GetChecked());
  EXPECT_TRUE(edit->Focused());
  TypeText(*memo, "x");
  EXPECT_EQ(memo->Lines().Get(0).size(), 3u);
}

TEST(CustomControl, AFaultInPaintingIsToldOnce) {
  struct Broken : TCustomControl {
    using TCustomControl::TCustomControl;
    void Paint() override { throw Exception("cannot paint"); }
  };
  int told = 0;
  Application().OnException = [&](TObject*, const std::exception&) { ++told; };
  TForm f;
  f.SetClientSize(50, 50);
  auto* broken = Make<Broken>(&f);
  broken->SetAlign(alClient);
  f.Show();
  for (int i = 0; i < 3; ++i) {
    broken->Repaint();
    ProcessEvents();
  }
  EXPECT_EQ(told, 1);
  Application().OnException = nullptr;
}

}  // namespace
