#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/ui/forms.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// One window with a page for each family of controls. A page is made by a function
// in a file of its own, which is listed in pages.h.
class Gallery : public TForm {
 public:
  Gallery();
  // An empty page; what is made on it stands one below the other.
  TColumn* AddPage(const std::string& title);
  int PageCount() const { return static_cast<int>(pages_.size()); }
  void ShowPage(int index);
  const std::string& Title(int index) const { return titles_.at(index); }

 private:
  void BuildMenu();
  TListBox* list_;
  TPanel* area_;
  std::vector<TColumn*> pages_;
  std::vector<std::string> titles_;
};

// A heading with what belongs to it below.
TColumn* AddSection(TWinControl* page, const std::string& heading);
// A section with a white box of at least this size, on which `draw` paints.
void AddDrawing(TWinControl* page, const std::string& heading, int width, int height,
                std::function<void(TCanvas&)> draw);

}  // namespace quillbox
