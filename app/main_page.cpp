#include "app/main_page.h"

#include "app/main_form.h"

namespace quillbox {

MainPage::MainPage(TForm1& main) : TColumn(&main), main_(main) {
  Padding = 10;
  Spacing = 8;
}

}  // namespace quillbox
