#include "gallery/pages.h"
#include "platform/ui/pictures.h"

namespace quillbox {
namespace {

constexpr const char* kWords[] = {"apartment",  "bicycle", "children", "corner shop", "evening",
                                  "friends",    "garden",  "library",  "market",      "music",
                                  "neighbours", "noise",   "park",     "playground",  "quiet",
                                  "school",     "station", "street",   "traffic",     "trees"};

void Fill(TListBox& list) {
  for (const char* word : kWords) list.Items().Add(word);
}

}  // namespace

void AddListsPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Lists and pages");
  auto* row = Make<TRow>(page);
  row->Spacing = 16;
  row->CrossAlign = TCrossAlign::Fill;
  row->SetStretch(1);

  auto* one = AddSection(row, "One");
  one->SetStretch(1);
  auto* list = Make<TListBox>(one);
  list->SetStretch(1);
  Fill(*list);
  list->SetItemIndex(3);

  auto* several = AddSection(row, "Several");
  several->SetStretch(1);
  auto* multi = Make<TListBox>(several);
  multi->SetStretch(1);
  multi->MultiSelect = true;
  Fill(*multi);
  for (const int index : {1, 2, 5}) multi->SetSelected(index, true);

  auto* ticks = AddSection(row, "With ticks");
  ticks->SetStretch(1);
  auto* checks = Make<TCheckListBox>(ticks);
  checks->SetStretch(1);
  Fill(*checks);
  for (const int index : {0, 2, 3}) checks->SetChecked(index, true);

  auto* drawn = AddSection(row, "Drawn by the program");
  drawn->SetStretch(1);
  auto* colors = Make<TListBox>(drawn);
  colors->SetStretch(1);
  for (const char* name : {"clRed", "clGreen", "clBlue", "clOlive", "clPurple", "clTeal"})
    colors->Items().Add(name);
  colors->OnDrawItem = [colors](TObject*, TCanvas& canvas, int index, const TRect& rect, bool) {
    canvas.FillRect(rect);
    canvas.TextOut(rect.left + 26, rect.top + 2, colors->Items()[index].substr(2));
    canvas.Brush().SetColor(StringToColor(colors->Items()[index]));
    canvas.Rectangle(TRect::Sized(rect.left + 4, rect.top + 3, 16, rect.Height() - 6));
  };
  colors->SetItemIndex(0);

  auto* section = AddSection(page, "Pages");
  section->SetStretch(1);
  auto* pages = Make<TPageControl>(section);
  pages->SetStretch(1);
  for (const char* caption : {"Frequencies", "Crosstab", "Keyword in context"}) {
    auto* box = Make<TColumn>(pages->AddPage(caption));
    box->Padding = 12;
    Make<TLabel>(box, std::string("What stands on the page \"") + caption + "\".");
    auto* group = Make<TGroupBox>(box, "Options");
    auto* inner = Make<TColumn>(group);
    inner->Padding = 8;
    Make<TCheckBox>(inner, "Show percentages")->SetChecked(true);
    Make<TCheckBox>(inner, "Hide empty rows");
  }
}

}  // namespace quillbox
