#include "gallery/pages.h"
#include "platform/ui/pictures.h"

namespace quillbox {
namespace {

void AddButtons(TWinControl* page) {
  auto* section = AddSection(page, "Buttons");
  auto* row = Make<TRow>(section);
  Make<TButton>(row, "&Default")->SetDefault(true);
  Make<TButton>(row, "&Plain");
  Make<TButton>(row, "With &glyph")->SetGlyph(NamedGlyph("find"));
  Make<TButton>(row, "Disabled")->SetEnabled(false);

  auto* tools = Make<TRow>(section);
  tools->Spacing = 2;
  for (const char* name : {"new", "open", "save", "print"}) Make<TSpeedButton>(tools)->SetGlyph(NamedGlyph(name));
  tools->AddSpace(10);
  int index = 0;
  for (const char* name : {"table", "chart", "tree"}) {
    auto* button = Make<TSpeedButton>(tools);
    button->SetGlyph(NamedGlyph(name));
    button->GroupIndex = 1;
    button->SetDown(index++ == 1);
  }
  tools->AddSpace(10);
  auto* filter = Make<TSpeedButton>(tools, "Filter");
  filter->SetGlyph(NamedGlyph("filter"));
  auto* disabled = Make<TSpeedButton>(tools, "Not now");
  disabled->SetGlyph(NamedGlyph("delete"));
  disabled->SetEnabled(false);
}

void AddChoices(TWinControl* page) {
  auto* row = Make<TRow>(page);
  row->Spacing = 24;
  row->CrossAlign = TCrossAlign::Start;
  auto* boxes = AddSection(row, "Check boxes");
  Make<TCheckBox>(boxes, "Remove &numbers")->SetChecked(true);
  Make<TCheckBox>(boxes, "Keep case");
  auto* third = Make<TCheckBox>(boxes, "Some of them");
  third->AllowGrayed = true;
  third->SetState(cbGrayed);
  auto* off = Make<TCheckBox>(boxes, "Disabled");
  off->SetChecked(true);
  off->SetEnabled(false);

  auto* radios = AddSection(row, "Radio buttons");
  Make<TRadioButton>(radios, "By frequency")->SetChecked(true);
  Make<TRadioButton>(radios, "By case occurrence");
  Make<TRadioButton>(radios, "Disabled")->SetEnabled(false);

  auto* group = Make<TRadioGroup>(row, "Sort words");
  for (const char* text : {"Alphabetically", "By frequency", "By word ending"}) group->Items().Add(text);
  group->SetItemIndex(1);
}

void AddFields(TWinControl* page) {
  auto* section = AddSection(page, "Fields");
  auto* table = Make<TTable>(section, 4);
  table->StretchColumn = 1;
  Make<TLabel>(table, "&Keyword:");
  Make<TEdit>(table, "neighbourhood");
  Make<TLabel>(table, "&At least:");
  Make<TSpinEdit>(table, 1, 100, 5);
  Make<TLabel>(table, "&Stemming:");
  auto* combo = Make<TComboBox>(table);
  for (const char* text : {"None", "English", "French", "Spanish"}) combo->Items().Add(text);
  combo->SetItemIndex(1);
  Make<TLabel>(table, "&From:");
  Make<TDateTimePicker>(table)->SetDateTime(EncodeDate(2024, 5, 17));
  Make<TLabel>(table, "&Password:");
  auto* secret = Make<TEdit>(table, "secret");
  secret->SetPasswordChar('*');
  Make<TLabel>(table, "&Detail:");
  Make<TTrackBar>(table, 0, 10)->SetPosition(4);
  Make<TLabel>(table, "Disabled:");
  Make<TEdit>(table, "cannot be changed")->SetEnabled(false);
  Make<TLabel>(table, "Time:");
  Make<TDateTimePicker>(table, dtkTime);
}

}  // namespace

void AddStandardPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Standard controls");
  AddButtons(page);
  AddChoices(page);
  AddFields(page);
  auto* section = AddSection(page, "Text of several lines");
  section->SetStretch(1);
  auto* memo = Make<TMemo>(section);
  memo->SetStretch(1);
  memo->SetText(
      "What do you like about your neighbourhood?\r\n\r\nThe park, the quiet streets and above all the people. "
      "On summer evenings everybody sits outside and talks until late.");
}

}  // namespace quillbox
