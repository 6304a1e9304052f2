#include "gallery/gallery.h"

namespace quillbox {

Gallery::Gallery() {
  SetCaption("Gallery of controls");
  SetClientSize(980, 680);
  list_ = Make<TListBox>(this);
  list_->SetAlign(alLeft);
  list_->SetWidth(170);
  list_->SetBorderStyle(bsNone);
  list_->OnClick = [this](TObject*) { ShowPage(list_->GetItemIndex()); };
  Make<TSplitter>(this);
  area_ = Make<TPanel>(this);
  area_->SetAlign(alClient);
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

}  // namespace quillbox
