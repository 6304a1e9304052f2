#pragma once

#include "wordproc/ui/dialogs/attr_dialog.h"
#include "wordproc/ui/dialogs/page_window.h"

namespace quillbox::wp {

// Page set-up: paper, orientation and margins of an editor's document, as one undo step.
class TWPPagePropDlg : public TWPCustomAttrDlg {
 public:
  using TWPCustomAttrDlg::TWPCustomAttrDlg;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  bool UpdatePrinter = false;  // the printer gets the same page
  TWPPagePropOptions Options{ppoGetPrinterPaperList, ppoHeaderFooterMargins};

  bool Execute() override;
};

}  // namespace quillbox::wp
