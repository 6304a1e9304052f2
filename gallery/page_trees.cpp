#include "controls/entry/outline.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

constexpr const char* kDictionary[] = {"PLACES",          "\tGREEN",   "\t\tPARK (1)",     "\t\tGARDEN* (1)",
                                       "\t\tTREES (1)",   "\tSHOPS",   "\t\tMARKET (1)",   "\t\tCORNER SHOP (2)",
                                       "\t\tBAKERY (1)",  "PEOPLE",    "\tNEIGHBO?R* (1)", "\tFRIENDS (1)",
                                       "\tCHILDREN (1)",  "TROUBLE",   "\tNOISE",          "\t\tTRAFFIC (1)",
                                       "\t\tLOUD* (0.5)", "\tDIRT",    "\t\tRUBBISH (1)",  "\t\tDOG* (1)",
                                       "TRANSPORT",       "\tBUS (1)", "\tBICYCLE* (1)",   "\tSTATION (1)"};

void Fill(TCustomOutline& tree) {
  for (const char* line : kDictionary) tree.GetLines().Add(line);
  tree.FullExpand();
}

}  // namespace

void AddTreesPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Trees");
  auto* row = Make<TRow>(page);
  row->Spacing = 16;
  row->CrossAlign = TCrossAlign::Fill;
  row->SetStretch(1);

  auto* checked = AddSection(row, "Check marks, to be dragged");
  checked->SetStretch(1);
  auto* dictionary = Make<TOutlineCPlus>(checked);
  dictionary->SetStretch(1);
  dictionary->SetShowCheckBox(true);
  dictionary->SetCheckChildren(true);
  dictionary->DragNodes = true;
  Fill(*dictionary);
  dictionary->GetItem(6)->SetChecked(false);
  dictionary->SetSelectedItem(2);

  auto* large = AddSection(row, "50,000 entries");
  large->SetStretch(1);
  auto* words = Make<TOutlineCPlus>(large);
  words->SetStretch(1);
  words->SetShowCheckBox(true);
  words->SetOutlineStyle(osTreeText);
  words->BeginUpdate();
  for (int i = 0; i < 500; ++i) {
    words->GetLines().Add("CATEGORY " + std::to_string(i + 1));
    for (int k = 1; k < 100; ++k) words->GetLines().Add("\tWORD " + std::to_string(i * 100 + k) + " (1)");
  }
  words->EndUpdate();
  words->GetItem(1)->Expand();

  auto* styles = Make<TRow>(page);
  styles->Spacing = 16;
  styles->CrossAlign = TCrossAlign::Fill;
  styles->SetStretch(1);
  const struct {
    const char* name;
    TOutlineStyle style;
  } all[] = {{"Text", osText},
             {"Plus, minus", osPlusMinusText},
             {"Pictures", osPictureText},
             {"Both", osPlusMinusPictureText},
             {"Tree", osTreeText},
             {"Tree, pictures", osTreePictureText}};
  for (const auto& s : all) {
    auto* section = AddSection(styles, s.name);
    section->SetStretch(1);
    auto* tree = Make<TOutlinePlus>(section);
    tree->SetStretch(1);
    tree->SetOutlineStyle(s.style);
    Fill(*tree);
    tree->GetItem(10)->SetExpanded(false);
    tree->SetSelectedItem(3);
  }
}

}  // namespace quillbox
