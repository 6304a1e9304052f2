#include "controls/entry/color_button.h"
#include "controls/entry/image_plus.h"
#include "controls/entry/knob.h"
#include "controls/entry/numeric_edit.h"
#include "controls/entry/ovc_combo_box.h"
#include "controls/entry/rotated_label.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

void AddFields(TWinControl* page) {
  auto* row = Make<TRow>(page);
  row->Spacing = 32;
  row->CrossAlign = TCrossAlign::Start;

  auto* combos = AddSection(row, "Combo boxes that remember");
  for (const bool flat : {false, true}) {
    auto* combo = Make<TOvcComboBox>(combos, flat ? ocsDropDownList : ocsDropDown);
    for (const char* word :
         {"garden", "market", "music", "neighbours", "noise", "park", "quiet", "street", "traffic"})
      combo->Items().Add(word);
    combo->SetItemIndex(3);
    combo->SetMRUListColor(clInfoBk);
    combo->SetHotTrack(flat);
    combo->SetWidthInChars(24);
  }

  auto* numbers = Make<TTable>(AddSection(row, "Numbers"));
  Make<TLabel>(numbers, "&Weight, 0 to 1000:");
  auto* weight = Make<TNumEdit>(numbers);
  weight->PositiveOnly = weight->RangeCheck = true;
  weight->RangeMaximum = 1000;
  weight->SetValue(1);
  Make<TLabel>(numbers, "&Random seed:");
  auto* seed = Make<TNumEdit>(numbers);
  seed->IntegerOnly = true;
  seed->SetValue(4711);

  auto* colors = AddSection(row, "Colours");
  auto* buttons = Make<TRow>(colors);
  buttons->CrossAlign = TCrossAlign::Start;
  Make<TdfsColorButton>(buttons)->SetColor(RGB(0, 127, 127));
  auto* flat = Make<TdfsColorButton>(buttons);
  flat->SetColor(RGB(159, 191, 239));
  flat->SetFlat(true);
  auto* disabled = Make<TdfsColorButton>(buttons);
  disabled->SetEnabled(false);
  buttons->AddSpace(40);
  auto* palette = new TDFSColorButtonPalette(nullptr);
  palette->SetSelectedColor(RGB(0, 127, 127));
  palette->SetParent(buttons);
  palette->SetMinSize(TDFSColorButtonPalette::kWidth, TDFSColorButtonPalette::kHeight);
  palette->SetVisible(true);
}

void AddDials(TWinControl* page) {
  auto* row = Make<TRow>(page);
  row->Spacing = 32;
  row->CrossAlign = TCrossAlign::Start;
  auto* knobs = Make<TRow>(AddSection(row, "Knobs"));
  for (const int position : {0, 90, 180, 359}) {
    auto* column = Make<TColumn>(knobs);
    column->CrossAlign = TCrossAlign::Centre;
    auto* knob = Make<TKnob>(column);
    knob->SetCaption("\xB0");
    knob->SetPositionLabel(Make<TLabel>(column));
    knob->SetParams(position, 0, 359);
  }

  auto* labels = Make<TRow>(AddSection(row, "Turned labels"));
  labels->Spacing = 4;
  for (const int angle : {0, 30, 60, 90, 135, -45}) {
    auto* label = Make<TOvcRotatedLabel>(labels);
    label->SetCaption("Neighbours");
    label->SetFontAngle(angle);
    label->SetAutoSize(true);
    label->SetShadowedText(angle == 0);
  }
}

TImagePlus* AddPicture(TWinControl* parent, const char* heading) {
  auto* section = AddSection(parent, heading);
  section->SetStretch(1);
  auto* image = Make<TImagePlus>(section);
  image->SetStretch(1);
  image->SetBorderStyle(TBorderStyle::bsSingle);
  TBitmap map(400, 300);
  for (int y = 0; y < 15; ++y)
    for (int x = 0; x < 20; ++x) {
      const auto heat = static_cast<unsigned>((x * 37 + y * 53 + x * y * 11) % 160);
      map.Canvas().Brush().SetColor(RGB(255 - heat / 2, 255 - heat, 255 - heat));
      map.Canvas().FillRect(TRect::Sized(x * 20, y * 20, 19, 19));
    }
  image->Picture().Assign(map);
  return image;
}

}  // namespace

void AddEntryFieldsPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Entry fields");
  if (!LocateFormController(&gallery)) new TOvcController(&gallery);
  AddFields(page);
  AddDials(page);
  auto* row = Make<TRow>(page);
  row->Spacing = 16;
  row->SetStretch(1);
  auto* zoomed = AddPicture(row, "A picture at 150 %");
  zoomed->SetScrollBar(true);
  zoomed->SetZoom(150);
  AddPicture(row, "Reduced")->SetZoom(50);
}

}  // namespace quillbox
