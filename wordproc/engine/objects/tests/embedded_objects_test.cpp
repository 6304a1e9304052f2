#include "platform/base/files.h"
#include "platform/ui/metafile/metafile.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/testing.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/engine/editing/tests/edited.h"
#include "wordproc/engine/objects/form_controls.h"
#include "wordproc/engine/objects/frame.h"
#include "wordproc/engine/objects/object_env.h"
#include "wordproc/engine/objects/paint_box.h"
#include "wordproc/engine/objects/shape.h"

namespace quillbox::wp {
namespace {

// The least that an editor is: a window that paints its engine.
class Page : public TCustomControl, public EditorLink {
 public:
  Page(TComponent* owner, TWPRTFTextInput& engine) : TCustomControl(owner), engine_(engine) {}
  TObject* Sender() override { return this; }
  TWinControl* Window() override { return this; }
  void InvalidateArea(const TRect& area) override { InvalidateRect(area); }
  void Paint() override { engine_.Painter.PaintWindow(Canvas()); }

 private:
  TWPRTFTextInput& engine_;
};

class EmbeddedObjects : public ::testing::Test {
 protected:
  EmbeddedObjects() {
    edited.Text.EditOptions |=
        {wpObjectMoving, wpObjectResizingWidth, wpObjectResizingHeight, wpObjectResizingKeepRatio};
    page->SetBounds(0, 0, 800, 300);
    form->SetClientSize(800, 300);
    edited.SetEditorLink(page);
    form->Show();
  }
  ~EmbeddedObjects() override {
    edited.SetEditorLink(nullptr);
    form->Free();
  }

  TTextObj& Framed(int number) {
    TTextObj* entry = edited.Text.References.FindReference(number);
    env.SetFramedObject(entry);
    testing::ProcessEvents();
    return *entry;
  }
  void DragHandle(int number, TPoint by) {
    const TPoint from = env.Frame()->Handle(number).ClientToScreen({3, 3});
    testing::Drag(*page, page->ScreenToClient(from), page->ScreenToClient(from + by));
  }
  std::string Saved(const std::string& format) {
    TMemoryStream stream;
    edited.Text.Io.TextSaveFormat = format;
    edited.Text.Io.SaveToStream(stream);
    return std::string(stream.Text());
  }
  void Load(const std::string& bytes) {
    TMemoryStream stream(bytes);
    edited.Text.Clear();
    ASSERT_EQ(edited.Text.Io.LoadFromStream(stream), IoResult::Ok);
  }
  template <class T>
  T& Only() {
    for (TTextObj& entry : edited.Text.References)
      if (auto* object = dynamic_cast<T*>(entry.Object.get())) return *object;
    throw Exception("There is no such object");
  }

  Edited edited{"ab|cd efgh"};
  TWPObjectEnv env{edited};
  TForm* form = new TForm();
  Page* page = Make<Page>(form, edited);
};

TEST_F(EmbeddedObjects, PicturesGetTheirSizeAndAreSharedByName) {
  const auto size = [this](int number) {
    const TTextObj* entry = edited.Text.References.FindReference(number);
    return TSize{entry->Width, entry->Height};
  };
  EXPECT_EQ(size(env.InsertObjectEx(TBitmap(96, 48), {"logo", {}, 0, 0, 0})), (TSize{1440, 720}));
  EXPECT_EQ(size(env.InsertObjectEx(TBitmap(96, 48), {{}, {}, 0, 2000, -1})), (TSize{2000, 1000}));
  EXPECT_EQ(size(env.InsertObject(TBitmap(2000, 1000))), (TSize{8480, 4240}));
  const int again = env.InsertObjectEx(TBitmap(10, 10), {"LOGO", {}, 0, 0, 0});
  EXPECT_EQ(edited.Text.References.FindReference(again)->Object.get(), &Only<TWPOImage>());
  EXPECT_EQ(Only<TWPOImage>().GetPicture().Pixels().cx, 10);
  EXPECT_EQ(edited.Shown(), "@@@@ab|cd efgh");

  EXPECT_THROW(env.InsertObject(TPen()), EWPIOClassError);
  EXPECT_EQ(env.InsertObject(TPicture()), 0);
  env.CanEdit = [] { return false; };
  EXPECT_EQ(env.InsertObject(TBitmap(5, 5)), 0);
  edited.Text.History.Undo();
  EXPECT_EQ(edited.Shown(), "@@@ab|cd efgh");
}

TEST_F(EmbeddedObjects, InsertedPicturesAreWrittenInTheStandardFormsOfRtf) {
  TMetafile drawing = TMetafile::Record(96, 48, [](TCanvas& canvas) { canvas.Ellipse({0, 0, 96, 48}); });
  drawing.SetEnhanced(false);
  env.InsertObject(TBitmap(100, 50));
  env.InsertObject(drawing);
  const auto linked = MakeObject<TWPOImage>();
  linked->FileName = "C:\\p\\" + std::string(400, 'x') + ".bmp";
  env.InsertObject(linked);
  const std::string rtf = Saved("RTF");
  for (const std::string words :
       {R"(\dibitmap0\wbmbitspixel24\wbmplanes1\wbmwidthbytes300\picw100\pich50\picscalex100\picscaley100)",
        R"(\wmetafile8\picw2540\pich1270\picwgoal1440\pichgoal720)", R"(INCLUDEPICTURE "C:\\\\p\\\\xx)",
        R"(x.bmp" MERGEFORMAT}}})"})
    EXPECT_NE(rtf.find(words), std::string::npos) << words;
}

TEST_F(EmbeddedObjects, APictureTakesGraphicsAndTheRecordsOfAMetafile) {
  const auto image = MakeObject<TWPOImage>();
  EXPECT_THROW(image->Assign(TPen()), EConvertError);

  TMetafile drawing = TMetafile::Record(96, 48, [](TCanvas& canvas) { canvas.Ellipse({0, 0, 96, 48}); });
  drawing.SetEnhanced(false);
  TMemoryStream file;
  drawing.SaveToStream(file);
  const std::string records = std::string(22, '\0') + std::string(file.Text().substr(22));
  for (const auto& [mode, size] : {std::pair{8, TSize{2540, 1270}}, {6, {1440, 720}}, {1, {1440, 720}}}) {
    TMemoryStream stream(records);
    EXPECT_TRUE(image->LoadMetafileData(stream, size.cx, size.cy, mode));
    EXPECT_EQ((TSize{image->GetWidthTW(), image->GetHeightTW()}), (TSize{1440, 720})) << mode;
    EXPECT_EQ(image->GetPicture().Format(), PictureFormat::Wmf);
  }
  TMemoryStream text("twenty-two characters and a text");
  EXPECT_FALSE(image->LoadMetafileData(text, 100, 100, 8));
  EXPECT_EQ(image->GetWidthTW(), 1440);
}

TEST_F(EmbeddedObjects, ADrawingIsABitmapForBrowsers) {
  TMetafile drawing = TMetafile::Record(96, 48, [](TCanvas& canvas) { canvas.Ellipse({0, 0, 96, 48}); });
  const auto image = MakeObject<TWPOImage>();
  image->Assign(drawing);
  env.InsertObject(image);
  const std::string folder = TempFileName("page", "");
  ForceDirectories(folder);
  image->WriteHTMLImage(folder);
  const Picture written = Picture::FromBytes(ReadFile(JoinPath(folder, "PIC0001.PNG")));
  EXPECT_EQ(std::pair(written.Format(), written.Pixels().cx), std::pair(PictureFormat::Png, 96));
}

TEST_F(EmbeddedObjects, ADeletedObjectComesBackWithUndo) {
  edited.At(4);
  const int number = Framed(env.InsertObject(TBitmap(40, 20))).Number;
  ASSERT_TRUE(env.Frame()->GetVisible());
  env.DeleteFramedObject();
  EXPECT_EQ(edited.Shown(), "ab|cd efgh");
  EXPECT_FALSE(env.Frame()->GetVisible());
  EXPECT_FALSE(env.GotoObjectMark(number, false));
  edited.Text.History.Undo();
  EXPECT_TRUE(edited.At(0).ObjectEnv->GotoObjectMark(0, false));
  EXPECT_EQ(edited.Cursor(), 4);
  EXPECT_EQ(Only<TWPOImage>().GetPicture().Pixels().cx, 40);
}

TEST_F(EmbeddedObjects, HandlesResizeAndCornersKeepTheProportions) {
  const TTextObj& entry = Framed(env.InsertObject(TBitmap(96, 48)));
  EXPECT_EQ(env.Frame()->GetWidth(), 96 + 8);
  DragHandle(4, {100, 24});
  EXPECT_EQ((TSize{entry.Width, entry.Height}), (TSize{2160, 1080}));
  EXPECT_TRUE(env.ChangePending);
  DragHandle(3, {-500, 30});
  EXPECT_EQ((TSize{entry.Width, entry.Height}), (TSize{120, 1080}));
  edited.Text.History.Undo();
  edited.Text.History.Undo();
  EXPECT_EQ((TSize{entry.Width, entry.Height}), (TSize{1440, 720}));
  EXPECT_EQ(env.Frame()->GetWidth(), 96 + 8);

  edited.Type(u"x");
  EXPECT_FALSE(env.Frame()->GetVisible());
  edited.Text.ViewOptions.Add(wpHideObjectFrame);
  Framed(entry.Number);
  EXPECT_FALSE(env.Frame()->GetVisible());
}

TEST_F(EmbeddedObjects, TheFrameDropsItsObjectAtTheCharacterUnderItsCorner) {
  Framed(env.InsertObject(TBitmap(30, 30)));
  TextPos dropped;
  env.OnObjectDrop = [&](TObject*, TTextObj&, TextPos place) { dropped = place; };
  const TPoint corner = env.Frame()->BoundsRect().TopLeft() + TPoint{4, 4};
  const TPoint target = edited.View.ToWindow(edited.Positions.CaretRect(edited.Pos(8)).TopLeft()) + TPoint{0, 3};
  testing::Drag(*page, corner + TPoint{10, 10}, target + TPoint{10, 10});
  EXPECT_EQ(dropped, edited.Pos(8));
}

TEST_F(EmbeddedObjects, ShapesAndPaintBoxesAreDrawn) {
  const auto shape = MakeObject<TWPOShape>();
  shape->SetShape(stSquare);
  EXPECT_EQ(shape->Outline({0, 0, 100, 50}, 1), TRect::Sized(25, 0, 50, 50));
  shape->Brush().SetColor(clRed);
  env.InsertObject(shape);
  const auto box = MakeObject<TWPOPaintBox>();
  int drawn = 0;
  box->OnPaintContents = [&, &bitmap = box->Bitmap()](TObject*) {
    bitmap.Fill(clBlue);
    ++drawn;
  };
  env.InsertObject(box);
  const auto middle = [this](TWPObject& object) {
    page->Invalidate();
    TBitmap image = testing::GrabImage(*page);
    return image.Canvas().GetPixel(object.ScreenRect.left + 48, object.ScreenRect.top + 24);
  };
  EXPECT_EQ(middle(*shape), clRed);
  EXPECT_EQ(middle(*box), clBlue);
  EXPECT_EQ(drawn, 1);
}

TEST_F(EmbeddedObjects, ControlsLieOverTheirPlaceAndWhatIsTypedThereIsKept) {
  const auto edit = MakeObject<TWPOEdit>();
  edited.At(4);
  env.InsertObject(edit);
  testing::ProcessEvents();
  auto& control = dynamic_cast<TEdit&>(*edit->GetControl());
  ASSERT_TRUE(control.Showing());
  EXPECT_EQ(control.BoundsRect(), edited.View.ToWindow(edit->Reference->Rect));
  testing::TypeText(control, "typed");
  EXPECT_EQ(edit->GetText(), "typed");

  Framed(edit->Reference->Number);
  EXPECT_FALSE(env.Frame()->Handle(4).GetVisible());
  bool editing = false;
  env.OnTextObjectEdit = [&](TObject*, TTextObj&, bool active) { editing = active; };
  testing::DoubleClick(*env.Frame(), 20, 20);
  EXPECT_TRUE(editing && control.Focused());
  EXPECT_FALSE(env.Frame()->GetVisible());

  edited.Type(u"\b");
  testing::ProcessEvents();
  EXPECT_FALSE(control.Showing());
}

TEST_F(EmbeddedObjects, FormsAreReadFromHtmlAndSurviveBothFormats) {
  Load(
      "<html><body><input name=n text=t value='a<\"b'> <input type=checkbox name=c text=ok> kept "
      "<select name=s><option>one<option> two </option></select>"
      "<textarea name=m rows=10 cols=40>l1\n l2");
  Only<TWPOComboBox>().SetItemIndex(1);
  Only<TWPOCheckBox>().SetChecked(true);
  for (const std::string format : {"RTF", "HTML"}) {
    Load(Saved(format));
    SCOPED_TRACE(format);
    EXPECT_EQ(edited.Shown().find("@ @ kept @"), 0U) << edited.Shown();
    EXPECT_EQ(Only<TWPOEdit>().GetText(), "a<\"b");
    EXPECT_EQ(Only<TWPOCheckBox>().GetText() + Only<TWPOCheckBox>().ObjName, "okc");
    EXPECT_EQ(Only<TWPOCheckBox>().GetChecked(), format == "RTF");
    EXPECT_EQ(Only<TWPOComboBox>().Box()->Items().GetTextStr(), "one\r\ntwo\r\n");
    EXPECT_EQ(Only<TWPOComboBox>().GetItemIndex(), format == "RTF" ? 1 : -1);
    EXPECT_EQ(Only<TWPOMemo>().Memo()->GetText(), "l1\r\n l2");
    EXPECT_EQ(Only<TWPOMemo>().GetWidthTW(), 2800);
  }
  Only<TWPOMemo>().Font().Size = 0;
  EXPECT_NE(Saved("HTML").find("<TEXTAREA NAME=\"m\" ROWS=10 COLS=40>"), std::string::npos);
}

TEST_F(EmbeddedObjects, ACheckBoxStandsOnTheSideOfItsAlignment) {
  const auto box = MakeObject<TWPOCheckBox>();
  env.InsertObject(box);
  box->SetChecked(true);
  const auto ink_on_the_left = [&] {
    testing::ProcessEvents();
    TBitmap image = testing::GrabImage(dynamic_cast<TWinControl&>(*box->GetControl()));
    const int y = image.GetHeight() / 2;
    int ink = 0;
    for (int x = 0; x < 16; ++x) ink += image.Canvas().GetPixel(x, y) != image.Canvas().GetPixel(40, y);
    return ink;
  };
  EXPECT_EQ(ink_on_the_left(), 0);
  box->SetAlignment(taRightJustify);
  EXPECT_GT(ink_on_the_left(), 0);
  const TPoint beside_text = box->ScreenRect.TopLeft() + TPoint{box->ScreenRect.Width() - 4, 4};
  for (const TColor color : {clWindow, clYellow}) {
    box->SetColor(color);
    testing::ProcessEvents();
    EXPECT_EQ(testing::GrabImage(*page).Canvas().GetPixel(beside_text.x, beside_text.y), ColorToRGB(color));
    TBitmap alone = testing::GrabImage(dynamic_cast<TWinControl&>(*box->GetControl()));
    EXPECT_EQ(alone.Canvas().GetPixel(alone.GetWidth() - 4, 4), ColorToRGB(color));
  }
}

TEST_F(EmbeddedObjects, AnObjectThatCannotBeDrawnIsCrossedOutInItsFrame) {
  struct Broken : TWPObject {
    void Paint() override { throw EInvalidGraphic("damaged"); }
  };
  Framed(env.InsertObject(MakeObject<Broken>()));
  TBitmap image = testing::GrabImage(*env.Frame());
  EXPECT_NE(image.Canvas().GetPixel(image.GetWidth() / 2, image.GetHeight() / 2),
            image.Canvas().GetPixel(image.GetWidth() / 2, 10));
}

TEST_F(EmbeddedObjects, TheBottomRightPixelOfAPictureGivesItsTransparentColour) {
  TBitmap bitmap(20, 20);
  bitmap.Fill(clRed);
  bitmap.Canvas().SetPixel(19, 19, clBlue);
  const auto image = MakeObject<TWPOImage>();
  image->Assign(bitmap);
  image->Transparent = true;
  env.InsertObject(image);
  testing::GrabImage(*page);
  EXPECT_EQ(image->TransparentColor, clBlue);
}

TEST(ControlObjects, TakeValues) {
  const auto box = MakeObject<TWPOCheckBox>();
  for (const std::string value : {"yes", "T", "x", "0", ".t.", "", "ja"}) {
    const bool was = box->GetChecked();
    box->SetValue("caption", value);
    EXPECT_NE(box->GetChecked(), was) << value;  // they take turns
  }
  const auto combo = MakeObject<TWPOComboBox>();
  combo->Box()->Items().SetTextStr("one\ntwo");
  combo->SetComboboxStyle(csDropDownList);
  combo->SetTextValue(0, "ONE");
  EXPECT_EQ(combo->GetItemIndex(), 0);
  combo->SetTextValue(0, "three");
  EXPECT_EQ(combo->GetItemIndex(), -1);
  combo->Box()->SetBounds(0, 0, 80, 100);
  EXPECT_EQ(combo->Box()->BoundsRect(), TRect::Sized(0, 79, 80, 21));
}

}  // namespace
}  // namespace quillbox::wp
