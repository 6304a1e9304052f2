#include "app/pages/main_page.h"

namespace quillbox {

MainPage::MainPage(TComponent* owner, workbench::Workbench& workbench)
    : TColumn(owner), StudyListener(workbench.GetStudy()), workbench_(workbench), study_(workbench.GetStudy()) {
  Padding = 10;
  Spacing = 8;
}

}  // namespace quillbox
