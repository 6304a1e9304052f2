#include "gallery/gallery.h"

#include "platform/ui/menus.h"

namespace quillbox {

Gallery::Gallery() {
  SetCaption("Gallery of controls");
  SetClientSize(980, 680);
  BuildMenu();
  list_ = Make<TListBox>(this);
  list_->SetAlign(alLeft);
  list_->SetWidth(170);
  list_->SetBorderStyle(bsNone);
  list_->OnClick = [this](TObject*) { ShowPage(list_->GetItemIndex()); };
  Make<TSplitter>(this);
  area_ = Make<TPanel>(this);
  area_->SetAlign(alClient);
}

void Gallery::BuildMenu() {
  auto* menu = new TMainMenu(this);
  TMenuItem* file = menu->Items().Add("&File");
  TMenuItem* open = file->Add("&Open...");
  open->Glyph = "open";
  open->ShortCut = "Ctrl+O";
  file->Add("&Save")->Glyph = "save";
  file->Add("Not now")->Enabled = false;
  file->AddLine();
  file->Add("&Close", [this](TObject*) { Close(); });
  TMenuItem* view = menu->Items().Add("&View");
  TMenuItem* ticked = view->Add("&Toolbar");
  ticked->Checked = true;
  ticked->OnClick = [ticked](TObject*) { ticked->Checked = !ticked->Checked; };
  TMenuItem* sort = view->Add("&Sort by");
  sort->Add("Word");
  sort->Add("Frequency");
  SetMenu(menu);
}

TColumn* Gallery::AddPage(const std::string& title) {
  auto* page = Make<TColumn>(area_);
  page->SetAlign(alClient);
  page->Padding = 16;
  page->Spacing = 16;
  page->SetVisible(false);
  pages_.push_back(page);
  titles_.push_back(title);
  list_->Items().Add(title);
  return page;
}

void Gallery::ShowPage(int index) {
  list_->SetItemIndex(index);
  for (int i = 0; i < PageCount(); ++i) pages_[i]->SetVisible(i == index);
}

TColumn* AddSection(TWinControl* page, const std::string& heading) {
  auto* section = Make<TColumn>(page);
  section->Spacing = 8;
  auto* label = Make<TLabel>(section, heading);
  label->Font().SetStyle(fsBold);
  return section;
}

void AddDrawing(TWinControl* page, const std::string& heading, int width, int height,
                std::function<void(TCanvas&)> draw) {
  auto* section = AddSection(page, heading);
  auto* box = Make<TPaintBox>(section);
  box->SetMinSize(width, height);
  box->OnPaint = [box, draw](TObject*) {
    TCanvas& canvas = box->Canvas();
    canvas.Brush().SetColor(clWindow);
    canvas.FillRect(box->ClientRect());
    draw(canvas);
  };
}

}  // namespace quillbox
