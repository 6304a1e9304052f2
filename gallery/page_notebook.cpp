#include "controls/entry/meter.h"
#include "controls/entry/notebook.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

TOvcNotebook* AddNotebook(TWinControl* parent, std::initializer_list<const char*> captions) {
  auto* notebook = Make<TOvcNotebook>(parent);
  for (const char* caption : captions) {
    auto* column = Make<TColumn>(notebook->AddPage(caption));
    column->Padding = 12;
    Make<TLabel>(column, std::string("What stands on the page \"") + caption + "\".");
    Make<TCheckBox>(column, "Sho&w percentages");
    Make<TEdit>(column, "neighbourhood");
  }
  return notebook;
}

void AddMeters(TWinControl* page) {
  auto* row = Make<TRow>(AddSection(page, "Meters"));
  row->Spacing = 16;
  const auto add = [&](int percent) {
    auto* meter = Make<TOvcMeter>(row);
    meter->SetUsedColor(clHighlight);
    meter->SetPercent(percent);
    return meter;
  };
  add(60)->SetHeight(16);
  add(35)->SetShowPercent(true);
  auto* flat = add(80);
  flat->SetBorderStyle(TBorderStyle::bsNone);
  flat->SetUnusedColor(cl3DLight);
  flat->SetHeight(6);
}

}  // namespace

void AddNotebookPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Notebook");
  if (!LocateFormController(&gallery)) new TOvcController(&gallery);

  auto* main = AddSection(page, "As the main window has it");
  main->SetStretch(2);
  auto* notebook = AddNotebook(main, {"&Dictionaries", "&Options", "&Frequencies", "&Phrases", "&Crosstab",
                                      "&Keyword in context", "&Results"});
  notebook->SetStretch(1);
  notebook->SetTabHeight(26);
  notebook->ActiveTabFont().SetStyle(fsBold);
  notebook->SetPageIndex(2);
  notebook->GetPage(4)->SetEnabled(false);

  auto* row = Make<TRow>(page);
  row->Spacing = 16;
  row->SetStretch(1);
  auto* rows =
      AddNotebook(AddSection(row, "Two rows"), {"Words", "Categories", "Cases", "Variables", "Weights", "Dates"});
  rows->SetTabRowCount(2);
  rows->SetStretch(1);
  auto* old = AddNotebook(AddSection(row, "Tabs that fill their row"), {"Bars", "Lines", "Pies"});
  old->SetOldStyle(true);
  old->SetStretch(1);
  auto* left = AddNotebook(AddSection(row, "On the left"), {"One", "Two", "Three"});
  left->SetTabOrientation(toLeft);
  left->SetStretch(1);
  AddMeters(page);
}

}  // namespace quillbox
