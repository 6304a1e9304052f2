#include <gtest/gtest.h>

#include "controls/entry/color_button.h"
#include "controls/entry/image_plus.h"
#include "controls/entry/knob.h"
#include "controls/entry/meter.h"
#include "controls/entry/numeric_edit.h"
#include "controls/entry/rotated_label.h"
#include "platform/base/filer.h"
#include "platform/base/numbers.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

TEST(Meter, DividesItsBar) {
  const std::pair<int, int> cases[] = {{-5, 0},   {0, 0},    {1, 0},     {2, 4},
                                       {50, 100}, {99, 197}, {100, 200}, {150, 200}};
  for (const auto& [percent, used] : cases) EXPECT_EQ(TOvcMeter::UsedLength(percent, 200), used) << percent;
}

// Every pixel between the borders has one of the two colours.
TEST(Meter, PaintsItsPartsWithoutAGap) {
  for (const TMeterOrientation way : {moHorizontal, moVertical}) {
    TForm form;
    auto* meter = Make<TOvcMeter>(&form);
    meter->SetOrientation(way);
    meter->SetBounds(10, 10, way == moHorizontal ? 104 : 14, way == moHorizontal ? 14 : 104);
    meter->SetUsedColor(clBlue);
    meter->SetUnusedColor(clYellow);
    form.Show();
    meter->SetPercent(40);
    const TBitmap shown = GrabImage(form);
    int used = 0;
    for (int i = 0; i < 100; ++i) {
      const int x = 12 + (way == moHorizontal ? i : 4), y = 12 + (way == moHorizontal ? 4 : 99 - i);
      const unsigned pixel = shown.ScanLine(y)[x] & 0xFFFFFF;
      ASSERT_TRUE(pixel == 0x0000FF || pixel == 0xFFFF00) << way << " " << i;
      if (pixel == 0x0000FF) {
        EXPECT_EQ(used++, i);
      }
    }
    EXPECT_EQ(used, 40);
  }
}

// A pass that lets no events through still shows how far it is.
TEST(Meter, IsSeenAtOnceInALongPass) {
  struct Counted : TOvcMeter {
    using TOvcMeter::TOvcMeter;
    int paints = 0;
    void Paint() override {
      ++paints;
      TOvcMeter::Paint();
    }
  };
  TForm form;
  auto* meter = Make<Counted>(&form);
  meter->SetBounds(0, 0, 200, 20);
  meter->SetPercent(0);
  form.Show();
  ProcessEvents();
  meter->paints = 0;
  for (int done = 0; done < 1000; ++done) meter->SetPercent(done / 10);
  EXPECT_EQ(meter->paints, 99);
}

struct CommaCountry {
  CommaCountry() { Formats().decimal_separator = ','; }
  ~CommaCountry() { Formats().decimal_separator = '.'; }
};

TEST(NumEdit, LetsOnlyANumberBeTyped) {
  struct Case {
    const char* typed;
    bool integer, positive;
    const char* text;
    double value;
  };
  const Case cases[] = {
      {"3,5", false, false, "3.5", 3.5}, {"1.2,3x4", false, false, "1.234", 1.234},
      {"-7-", false, false, "-7", -7},   {"12-", false, false, "12-", -1},
      {"-3.5", true, true, "35", 35},    {"", false, false, "", 0},
  };
  for (const Case& c : cases) {
    TForm form;
    auto* edit = Make<TNumEdit>(&form);
    edit->IntegerOnly = c.integer;
    edit->PositiveOnly = c.positive;
    edit->RangeMinimum = -1;  // what no number reads as
    form.Show();
    TypeText(*edit, c.typed);
    EXPECT_EQ(edit->GetText(), c.text);
    EXPECT_EQ(edit->GetValue(), c.value) << c.typed;
    if (c.integer) continue;
    edit->SetText("-2.5");
    edit->SelectAll();
    TypeText(*edit, "-.5");
    EXPECT_EQ(edit->GetText(), "-.5") << "in place of what stood there";
  }
  const CommaCountry comma;
  TNumEdit edit(nullptr);
  edit.SetValue(2.5);
  EXPECT_EQ(edit.GetText(), "2,5");
  EXPECT_EQ(edit.GetValue(), 2.5);
}

TEST(NumEdit, PutsItsRangeRightOnLeaving) {
  const std::pair<const char*, double> cases[] = {{"250", 100}, {"-5", 1},      {"", 1},     {"1-2", 1},
                                                  {"-", 1},     {"99.5", 99.5}, {"100", 100}};
  for (const auto& [text, value] : cases) {
    TForm form;
    auto* edit = Make<TNumEdit>(&form);
    auto* next = Make<TEdit>(&form);
    edit->RangeCheck = true;
    edit->RangeMinimum = 1;
    edit->RangeMaximum = 100;
    int left = 0;
    edit->OnExit = [&](TObject*) { ++left; };
    form.Show();
    edit->SetFocus();
    edit->SetText(text);
    next->SetFocus();
    EXPECT_TRUE(next->Focused()) << text;
    EXPECT_EQ(left, 1) << text;
    EXPECT_EQ(NumEditTextToFloat(edit->GetText()), value) << text;
  }
}

TEST(Knob, TurnsThrough300Degrees) {
  TKnob knob(nullptr);
  knob.SetBounds(0, 0, 40, 40);
  int changes = 0;
  knob.OnChange = [&](TObject*) { ++changes; };
  const std::pair<int, int> positions[] = {{0, 240}, {180, 90}, {359, -60}, {500, -60}, {-1, 240}};
  knob.SetParams(0, 0, 359);
  for (const auto& [position, angle] : positions) {
    knob.SetPosition(position);
    EXPECT_EQ(knob.IndicatorAngle(), angle) << position;
  }
  EXPECT_EQ(changes, 6);  // also when nothing changed
  const std::pair<TPoint, int> places[] = {{{20, 39}, 240}, {{20, 0}, 90},   {{39, 20}, 0},
                                           {{0, 20}, 180},  {{19, 39}, 240}, {{23, 39}, -60}};
  for (const auto& [place, angle] : places) EXPECT_EQ(knob.AngleAt(place), angle) << place.x << "," << place.y;
  knob.SetParams(5, 7, 7);
  EXPECT_EQ(knob.PositionForAngle(0), 7);
  EXPECT_EQ(knob.IndicatorAngle(), 240);
  knob.SetBounds(0, 0, 40, 60);
  EXPECT_EQ(knob.BoundsRect(), TRect::Sized(0, 0, 60, 60));
}

TEST(Knob, FollowsMouseAndKeys) {
  TForm form;
  auto* knob = Make<TKnob>(&form);
  knob->SetBounds(0, 0, 60, 60);
  auto* label = Make<TLabel>(&form);
  knob->SetCaption("100%d");  // nothing but a unit
  knob->SetPositionLabel(label);
  knob->SetParams(50, 0, 100);
  form.Show();
  Click(*knob, 1, 1);  // beside the dial
  EXPECT_EQ(knob->GetPosition(), 50);
  Drag(*knob, {5, 30}, {55, 30});
  EXPECT_EQ(knob->GetPosition(), 80);
  PressKey(*knob, vkPageUp);
  PressKey(*knob, vkRight);
  EXPECT_EQ(knob->GetPosition(), 91);
  EXPECT_EQ(label->GetCaption(), "91 100%d");
  PressKey(*knob, vkEnd);
  EXPECT_EQ(knob->GetPosition(), 100);
  knob->SetSpringLoaded(true);
  Drag(*knob, {5, 30}, {30, 5});
  EXPECT_EQ(knob->GetPosition(), 0);
}

TEST(RotatedLabel, TurnsOnlyAFontThatCanBeTurned) {
  struct Label : TOvcRotatedLabel {
    using TOvcRotatedLabel::TOvcRotatedLabel;
    bool CanTurn(const TFont& font) const override { return font.GetName() != "Dots"; }
  } label(nullptr);
  label.SetFontAngle(45);
  label.Font().SetName("Dots");
  EXPECT_EQ(label.GetFontAngle(), 0);
  label.SetFontAngle(30);
  EXPECT_EQ(label.GetFontAngle(), 30);
  EXPECT_EQ(label.Font().GetName(), "Arial");
}

TEST(RotatedLabel, FitsItsText) {
  // Sixteen pixels high, a character eight wide.
  struct Measurer : TextMeasurer {
    FontMetrics metrics;
    Measurer() {
      metrics.height = 16;
      metrics.widths.fill(10);
      SetMeasurer(this);
    }
    ~Measurer() override { SetMeasurer(nullptr); }
    const FontMetrics& Metrics(const FontSpec&) override { return metrics; }
  } measurer;
  struct Case {
    int angle, stored, width, height, x, y;
  };
  const Case cases[] = {{90, 90, 32, 132, 16, 108}, {60, 60, 82, 119, 16, 95},   {360, 0, 100, 16, 0, 0},
                        {370, 10, 130, 49, 16, 25}, {-725, -5, 132, 41, 16, 16}, {180, 180, 132, 32, 116, 16}};
  for (const Case& c : cases) {
    TOvcRotatedLabel label(nullptr);
    label.SetAutoSize(true);
    label.SetCaption("ten signs.");
    label.SetFontAngle(c.angle);
    EXPECT_EQ(label.GetFontAngle(), c.stored);
    EXPECT_EQ(label.BoundsRect(), TRect::Sized(0, 0, c.width, c.height)) << c.angle;
    EXPECT_EQ(label.GetOriginX(), c.x) << c.angle;
    EXPECT_EQ(label.GetOriginY(), c.y) << c.angle;
  }
}

TEST(ImagePlus, ScrollsAndFits) {
  TImagePlus image(nullptr);
  image.SetBounds(0, 0, 300, 300);
  image.SetScrollBar(true);
  image.Picture().Assign(TBitmap(200, 100));
  const auto last = [&](bool vertical) {  // position
    const auto bar = image.TCustomControl::GetScrollBar(vertical);
    return std::max(0, bar.max - bar.page);
  };
  EXPECT_EQ(last(false), 0);
  image.SetZoom(200);
  EXPECT_EQ(last(false), 50);
  EXPECT_EQ(last(true), 0);
  TScrollMessage message{TScrollCode::PageDown, 0};
  image.WMHScroll(message);
  EXPECT_EQ(image.GetOffset(), (TPoint{50, 0}));
  message.code = TScrollCode::LineUp;
  image.WMHScroll(message);
  EXPECT_EQ(image.GetOffset(), (TPoint{49, 0}));
  message = {TScrollCode::ThumbTrack, 5000};
  image.WMHScroll(message);
  EXPECT_EQ(image.GetOffset(), (TPoint{50, 0}));

  image.SetBounds(0, 0, 200, 200);
  const std::pair<TSize, int> fits[] = {{{400, 100}, 50}, {{100, 50}, 200}, {{30000, 10}, 1}};
  for (const auto& [size, zoom] : fits) {
    image.SetAutoFit(false);
    image.Picture().Assign(TBitmap(size.cx, size.cy));
    image.SetAutoFit(true);
    EXPECT_EQ(image.GetZoom(), zoom) << size.cx;
  }
  image.SetZoom(0);
  EXPECT_EQ(image.GetZoom(), 1);
  EXPECT_TRUE(image.GetAutoFit());  // it had been 1 already
  image.SetZoom(100);
  EXPECT_FALSE(image.GetAutoFit());
}

TEST(ColorButton, StepsThroughItsPalette) {
  TForm form;
  auto* button = Make<TdfsColorButton>(&form);
  button->SetBounds(0, 0, 45, 22);
  button->CycleColors = true;
  button->SetOtherColor(clSkyBlue);
  int changes = 0;
  button->OnColorChange = [&](TObject*) { ++changes; };
  form.Show();
  button->SetColor(clWhite);
  EXPECT_EQ(button->GetColorIndex(), 1);
  for (int i = 2; i <= 20; ++i) {
    Click(*button, 10, 10);
    ASSERT_EQ(button->GetColorIndex(), i);
    ASSERT_EQ(button->GetColor(), button->PaletteColors().GetColorByIndex(i));
  }
  Click(*button, 10, 10);
  EXPECT_EQ(button->GetColor(), clSkyBlue);
  Click(*button, 10, 10);
  EXPECT_EQ(button->GetColor(), clWhite);
  EXPECT_EQ(changes, 22);
  button->SetColor(0x123456);
  EXPECT_EQ(button->GetColorIndex(), 0);
}

TEST(ColorButton, KnowsItsPlaceInAPaletteThatIsReadAfterIt) {
  TdfsColorButton button(nullptr), read(nullptr);
  button.PaletteColors().SetColorXY(3, 1, 0x123456);
  button.SetColor(0x123456);
  TMemoryStream stream;
  TWriter(stream).WriteRootComponent(button);
  stream.SetPosition(0);
  TReader(stream).ReadRootComponent(&read);
  EXPECT_EQ(read.GetColorIndex(), 3);

  TdfsColorButton untouched(nullptr), read_again(nullptr);
  TMemoryStream black;
  TWriter(black).WriteRootComponent(untouched);
  black.SetPosition(0);
  TReader(black).ReadRootComponent(&read_again);
  EXPECT_EQ(read_again.GetColorIndex(), untouched.GetColorIndex());
}

TEST(ColorButton, DropsDownItsPalette) {
  TForm form;
  auto* button = Make<TdfsColorButton>(&form);
  button->SetBounds(0, 0, 45, 22);
  form.Show();
  const auto open = [&]() -> TDFSColorButtonPalette& {
    Click(*button, 10, 10);
    if (!button->Palette()) throw Exception("The palette did not open");
    return *button->Palette();
  };
  Click(open(), 27, 27);  // second column, second row
  EXPECT_EQ(button->GetColor(), RGB(127, 0, 0));
  EXPECT_EQ(button->Palette(), nullptr);

  TDFSColorButtonPalette& palette = open();  // begins at the chosen cell
  for (const int key : {vkRight, vkRight, vkRight, vkDown}) PressKey(palette, key);
  PressKey(palette, vkReturn);
  EXPECT_EQ(button->GetColor(), RGB(0, 127, 127));
  PressKey(open(), vkEscape);
  EXPECT_EQ(button->GetColor(), RGB(0, 127, 127));
  EXPECT_EQ(button->Palette(), nullptr);
}

TEST(ColorButton, OpensWithEveryOtherClick) {
  TForm form;
  auto* button = Make<TdfsColorButton>(&form);
  button->SetBounds(0, 0, 45, 22);
  form.Show();
  for (const bool press_arrives : {true, false, false}) {
    Click(*button, 10, 10);
    ASSERT_NE(button->Palette(), nullptr);
    button->Palette()->Close();  // a press on the button has taken the focus
    if (press_arrives) Click(*button, 10, 10);
    EXPECT_EQ(button->Palette(), nullptr);
    Wait(150);
  }
}

TEST(ColorArray, KeepsItsColours) {
  TMemoryStream stream;
  TWriter writer(stream);
  TColorArrayClass palette(4, 5), copy(1, 1);
  palette.Assign(DefaultPalette());
  writer.WriteProperties(palette);
  writer.WriteListEnd();
  writer.FlushBuffer();
  stream.SetPosition(0);
  TReader reader(stream);
  reader.ReadProperties(copy);
  EXPECT_TRUE(copy.IsEqual(&DefaultPalette()));
  EXPECT_THROW(copy.GetColorXY(5, 1), EColorArrayIndexError);
  EXPECT_THROW(copy.GetColorByIndex(0), EColorArrayIndexError);

  TColorArrayClass custom(8, 2), read(8, 2);
  for (int x = 1; x <= 8; ++x) custom.SetColorXY(x, 2, RGB(x, 20, 30));
  const std::string text = CustomColorsToText(custom);
  EXPECT_EQ(text.size(), 159u);
  TextToCustomColors(text, read);
  EXPECT_TRUE(read.IsEqual(&custom));
  TextToCustomColors("$00000001,nothing!!,$0", read);
  EXPECT_EQ(read.GetColorXY(1, 1), 1u);
  EXPECT_EQ(read.GetColorXY(1, 2), clWhite);
  EXPECT_EQ(read.GetColorXY(8, 2), clWhite);
}

TEST(ImagePlus, ShowsAndReportsWhatIsLoaded) {
  TForm form;
  auto* image = Make<TImagePlus>(&form);
  image->SetAlign(alClient);
  image->IncrementalDisplay = true;
  form.Show();
  ProcessEvents();
  std::string steps;
  image->OnPaint = [&](TObject*) { steps += "paint "; };
  image->OnProgress = [&](TObject*, TProgressStage, int percent, bool) { steps += std::to_string(percent) + " "; };
  TMemoryStream file;
  TBitmap(4, 4).SaveToStream(file);
  file.SetPosition(0);
  image->Picture().LoadFromStream(file);
  EXPECT_EQ(steps, "0 paint 100 ");
}

TEST(ColorButton, TakesEnterBeforeTheDefaultButton) {
  TForm form;
  auto* button = Make<TdfsColorButton>(&form);
  auto* ok = Make<TButton>(&form, "OK");
  ok->SetDefault(true);
  ok->OnClick = [](TObject*) { ADD_FAILURE(); };
  form.Show();
  button->SetFocus();
  PressKey(*button, vkReturn);
  EXPECT_NE(button->Palette(), nullptr);
}

}  // namespace
