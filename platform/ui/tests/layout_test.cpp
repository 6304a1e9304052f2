#include <gtest/gtest.h>

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

// A control that asks for a fixed size.
struct Block : TGraphicControl {
  Block(TComponent* owner, int w, int h) : TGraphicControl(owner), want{w, h} {}
  TSize PreferredSize() override { return want; }
  void Want(int w, int h) {
    want = {w, h};
    SizeChangedByContent();
  }
  TSize want;
};

std::string Places(TWinControl& parent) {
  std::string text;
  for (int i = 0; i < parent.ControlCount(); ++i) {
    const TRect& r = parent.Controls(i)->BoundsRect();
    text += std::to_string(r.left) + "," + std::to_string(r.top) + " " + std::to_string(r.Width()) + "x" +
            std::to_string(r.Height()) + "  ";
  }
  return text.substr(0, text.size() - 2);
}

struct Frame : TForm {
  template <class T, class... Args>
  T* Box(int width, int height, Args... args) {
    SetClientSize(width, height);
    T* box = Make<T>(this, args...);
    box->Spacing = 10;
    return box;
  }
  std::string Laid() {
    Show();
    return Places(*static_cast<TWinControl*>(Controls(0)));
  }
};

TEST(Layout, RowsShareTheRoomThatIsLeft) {
  {
    Frame f;
    auto* row = f.Box<TRow>(400, 60);
    Make<Block>(row, 50, 20);
    Make<Block>(row, 10, 30)->SetStretch(1);
    Make<Block>(row, 90, 30)->SetStretch(2);
    Make<Block>(row, 50, 60);
    // Centred across, but what is taller than a line fills.
    EXPECT_EQ(f.Laid(), "0,20 50x20  60,15 90x30  160,15 180x30  350,0 50x60");
    row->Controls(1)->SetMaxSize(40, 0);
    EXPECT_EQ(f.Laid(), "0,20 50x20  60,15 40x30  110,15 230x30  350,0 50x60");
    row->Controls(3)->Hide();
    row->Controls(0)->SetWidth(100);
    EXPECT_EQ(f.Laid(), "0,20 100x20  110,15 40x30  160,15 240x30  350,0 50x60");
  }
  {  // fixed gaps replace the spacing; a spring pushes the rest to the end
    Frame f;
    auto* row = f.Box<TRow>(300, 20);
    row->Padding = 0;
    Make<Block>(row, 50, 20);
    row->AddSpace(3);
    Make<Block>(row, 50, 20);
    row->AddSpring();
    Make<Block>(row, 50, 20);
    f.Show();
    EXPECT_EQ(row->Controls(2)->GetLeft(), 53);
    EXPECT_EQ(row->Controls(4)->GetLeft(), 250);
  }
}

TEST(Layout, ColumnsFillAndFollowTheirContent) {
  Frame f;
  auto* column = f.Box<TColumn>(200, 200);
  column->Padding = 5;
  auto* head = Make<Block>(column, 50, 20);
  Make<Block>(column, 50, 20)->SetStretch(1);
  Make<Block>(column, 50, 20);
  EXPECT_EQ(f.Laid(), "5,5 190x20  5,35 190x130  5,175 190x20");
  head->Want(50, 60);  // seen at once in a window that is shown
  EXPECT_EQ(Places(*column), "5,5 190x60  5,75 190x90  5,175 190x20");
  f.SetClientSize(100, 300);
  EXPECT_EQ(Places(*column), "5,5 90x60  5,75 90x190  5,275 90x20");
}

TEST(Layout, TablesAlignTheirCells) {
  Frame f;
  auto* table = f.Box<TTable>(300, 100, 2);
  table->StretchColumn = 1;
  Make<Block>(table, 40, 20);
  Make<Block>(table, 50, 30);
  auto* label = Make<Block>(table, 80, 20);
  auto* field = Make<Block>(table, 50, 20);
  EXPECT_EQ(f.Laid(), "0,5 40x20  90,0 210x30  0,40 80x20  90,40 210x20");
  label->Hide();
  field->Hide();
  Make<Block>(table, 60, 20);
  EXPECT_EQ(table->Controls(4)->GetTop(), 40);  // a row without visible cells takes no room
  EXPECT_EQ(table->Controls(1)->GetLeft(), 70);
}

TEST(Layout, AlignedControlsTakeTheirSides) {
  TForm f;
  f.SetClientSize(300, 200);
  auto* panel = Make<TPanel>(&f);
  panel->SetAlign(alClient);
  Make<Block>(panel, 10, 20)->SetAlign(alTop);
  Make<Block>(panel, 10, 30)->SetAlign(alTop);
  Make<Block>(panel, 40, 10)->SetAlign(alLeft);
  Make<Block>(panel, 10, 10)->SetAlign(alClient);
  Make<Block>(panel, 10, 25)->SetAlign(alBottom);
  f.Show();
  EXPECT_EQ(Places(*panel), "0,0 300x20  0,20 300x30  0,50 40x125  40,50 260x125  0,175 300x25");
  panel->Controls(2)->SetWidth(100);  // a splitter does this
  EXPECT_EQ(panel->Controls(3)->BoundsRect(), TRect::Sized(100, 50, 200, 125));
}

TEST(Layout, WindowsFitTheirContentAndGrowWithIt) {
  TForm f;
  auto* column = Make<TColumn>(&f);
  column->Padding = 10;
  auto* block = Make<Block>(column, 200, 100);
  auto* buttons = Make<TButtonRow>(column);
  TButton* ok = buttons->AddButton("OK", mrOk);
  TButton* longer = buttons->AddButton("A much longer caption", mrNone);
  f.Show();
  EXPECT_EQ(f.ClientWidth(), std::max(200, buttons->PreferredSize().cx) + 20);
  EXPECT_EQ(ok->GetWidth(), longer->GetWidth());
  EXPECT_EQ(longer->BoundsRect().right, buttons->GetWidth());
  const int height = f.ClientHeight();
  block->Want(500, 150);
  EXPECT_EQ(f.ClientWidth(), 520);
  EXPECT_EQ(f.ClientHeight(), height + 50);
  block->Want(100, 100);  // it does not shrink under the user's eyes
  EXPECT_EQ(f.ClientWidth(), 520);
}

TEST(Layout, LargerFontsMakeRoom) {
  TForm f;
  auto* column = Make<TColumn>(&f);
  auto* button = Make<TButton>(column, "A caption of some length");
  Make<TEdit>(column);
  f.Show();
  const int width = f.ClientWidth(), height = button->GetHeight();
  f.Font().SetSize(18);
  EXPECT_GT(f.ClientWidth(), width * 3 / 2);
  EXPECT_GT(button->GetHeight(), height);
  EXPECT_EQ(button->Font().GetSize(), 18);
  button->Font().SetSize(8);
  f.Font().SetSize(12);
  EXPECT_EQ(button->Font().GetSize(), 8);
}

}  // namespace
