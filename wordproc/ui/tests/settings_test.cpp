// What no window of the program uses yet: panels beside the editor, backgrounds, merging.
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/tests/editor_window.h"

namespace quillbox::wp {
namespace {

class EditorSettings : public ::testing::Test, protected EditorWindow<> {
 protected:
  void LoadLines(int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += "line\r\n";
    Load(text);
  }
  TColor ShownAt(int x, int y) { return testing::GrabImage(editor_).Canvas().GetPixel(x, y); }
};

class UprightRuler : public TWPBasicRulerType {
 public:
  using TWPBasicRulerType::TWPBasicRulerType;
  void SetResolution(int pixels_per_inch) override { resolution = pixels_per_inch; }
  void SetIndents(int, int, int, int) override {}
  void SetPageMargins(int, int, int top, int) override { top_margin = top; }
  void SetOffset(int, int) override {}
  void UpdateMarkers() override {}
  void SetPageExtent(int origin, int extent) override { page = {origin, extent}; }
  void SetNoPageMode(bool on) override { no_page = on; }

  int resolution = 0, top_margin = 0;
  std::pair<int, int> page;
  bool no_page = false;
};

class CountingGutter : public TWPCustomGutter {
 public:
  using TWPCustomGutter::TWPCustomGutter;
  void UpdateGutter() override { ++updates; }
  int updates = 0;
};

TEST_F(EditorSettings, PanelsBesideTheEditorFollowModeZoomAndScrolling) {
  auto& ruler = *Make<UprightRuler>(&form_);
  auto& gutter = *Make<CountingGutter>(&form_);
  auto& bar = *Make<TScrollBar>(&form_);
  editor_.Tools.SetWPVertRuler(&ruler);
  editor_.Tools.SetWPGutter(&gutter);
  editor_.Tools.SetExternVerScrollBar(&bar);
  LoadLines(3000);
  EXPECT_TRUE(ruler.no_page);
  EXPECT_EQ(ruler.page, std::pair(0, 0));

  editor_.Display.SetLayoutMode(wplayFullLayout);
  testing::ProcessEvents();
  EXPECT_FALSE(ruler.no_page);
  EXPECT_EQ(ruler.top_margin, 1440);
  EXPECT_EQ(ruler.page.second, 9 * 96);
  const int origin = ruler.page.first;
  gutter.updates = 0;
  testing::Wheel(editor_, 400, 300, -120);
  EXPECT_EQ(ruler.page.first, origin - 48);
  EXPECT_GT(gutter.updates, 0);
  editor_.SetZooming(200);
  EXPECT_EQ(ruler.resolution, 192);

  bar.SetPosition(1000);
  EXPECT_EQ(editor_.Engine().View.ScrollY(), 1000 << editor_.Display.VertShift());
  testing::Wheel(bar, 2, 2, -120);
  EXPECT_EQ(bar.GetPosition(), 1000 + SystemMetrics::wheel_lines * editor_.Display.VertScrollInfo().line);
  Press(vkHome, kCtrl);
  EXPECT_LT(bar.GetPosition(), 100);
  editor_.Display.SetLayoutMode(wplayNormal);
  Load("short");
  EXPECT_FALSE(bar.GetVisible());
}

TEST_F(EditorSettings, TheBackgroundTravelsWithTheText) {
  editor_.Document().Background.SaveToFile = true;
  Load("<html><body bgcolor=\"#ff0000\">text</body></html>");
  EXPECT_EQ(ShownAt(400, 200), clWhite);
  editor_.Document().Background.LoadFromFile = true;
  Load("<html><body bgcolor=\"#ff0000\">text</body></html>");
  EXPECT_EQ(ShownAt(400, 200), clRed);
  editor_.SetColor(clYellow);
  editor_.Io().TextSaveFormat = "HTML";
  EXPECT_NE(editor_.GetAsString().find("BGCOLOR=\"Yellow\""), std::string::npos);

  TBitmap green(8, 8);
  green.Canvas().Brush().SetColor(clGreen);
  green.Canvas().FillRect({0, 0, 8, 8});
  TPicture picture;
  picture.Assign(green);
  editor_.Display.SetBackgroundImage(&picture);
  editor_.Io().TextSaveFormat = "RTF";
  const std::string saved = editor_.GetAsString();
  editor_.Display.ClearBackground();
  EXPECT_EQ(ShownAt(400, 200), clYellow);
  Load(saved);
  EXPECT_EQ(ShownAt(400, 200), clGreen);
  editor_.Display.ClearBackground();
  form_.SetColor(clBlue);
  editor_.Display.SetTransparent(true);
  EXPECT_EQ(ShownAt(400, 200), clBlue);
}

TEST_F(EditorSettings, MergesTextIntoInsertPoints) {
  for (const char* name : {"name", "kept", "town"}) {
    editor_.Commands.Execute(wapInsertField, name);
    Type(" ");
  }
  const std::string form = editor_.GetText();
  editor_.Fields.OnMailMergeGetText = [](TObject*, const std::string& name, TWPMMInsertTextContents& contents) {
    if (name != "kept") contents.Text = name == "name" ? u"Ann" : u"";
  };
  editor_.Fields.MergeText();
  EXPECT_EQ(Par(0).Text(), u"«Ann» «<kept>» «» ");
  editor_.Undo();
  EXPECT_EQ(editor_.GetText(), form);
}

TEST_F(EditorSettings, ATextOfCodePagesFollowsTheKeyboard) {
  editor_.SetMemoryFormat(fmRichText);
  editor_.SendWideText(u"aЖé");
  EXPECT_EQ(Par(0).Text(), u"aЖé");
  EXPECT_EQ(editor_.GetHeader().Fonts[Par(0).AttrAt(1).Font].Charset, 204);
  EXPECT_EQ(editor_.GetHeader().Fonts[Par(0).AttrAt(2).Font].Charset, 0);
}

TEST_F(EditorSettings, KeysChangeSidesFromRightToLeft) {
  Load("abc");
  editor_.Display.SetViewOptions({wpWriteRightToLeft});
  Press(vkLeft);
  Press(vkBack);
  EXPECT_EQ(editor_.GetText(), "ac");
}

TEST_F(EditorSettings, AFloatingPictureMovesToAnotherParagraphInOneStep) {
  LoadLines(20);
  editor_.ObjectEnv.Placement = RefType::ParRelative;
  Clipboard().SetGraphic(TBitmap(40, 40));
  editor_.PasteFromClipboard();
  testing::ProcessEvents();
  TTextObj& entry = *editor_.Document().References.begin();
  const auto corner = [&] {
    testing::GrabImage(editor_);
    return editor_.Engine().View.ToWindow(entry.Rect.TopLeft());
  };
  const TPoint before = corner();
  editor_.Objects.MovePositionedObject(entry, {100, 150});
  EXPECT_EQ(Par(0).Text(), u"line");
  EXPECT_EQ(corner() - before, (TPoint{100, 150}));
  editor_.Undo();
  EXPECT_EQ(Par(0).Text(), u"\1line");
  EXPECT_EQ(corner(), before);
}

}  // namespace
}  // namespace quillbox::wp
