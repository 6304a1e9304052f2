#pragma once

#include <array>

#include "wordproc/document/text/header.h"
#include "wordproc/ui/dialogs/shading.h"
#include "wordproc/ui/dialogs/value_edit.h"
#include "wordproc/ui/printing/printer_engine.h"

namespace quillbox::wp {

enum TWPPagePropOption : std::uint8_t {
  ppoNoPagePreview,
  ppoGetPrinterPaperList,
  ppoHeaderFooterMargins,
  ppoNoMimimumMargins,  // they may lie in the printer's dead edge
};
using TWPPagePropOptions = EnumSet<TWPPagePropOption, std::uint8_t>;

// The window of the page set-up. It changes no document: see Page().
class TWPPageProp : public TWPShadedForm {
 public:
  TWPPageProp(TComponent* owner, const TTextHeader& header, TWPPrinterEngine& printing, TWPPagePropOptions options);

  PageBlock Page();  // as it is chosen
  void ApplyToPrinter();

 protected:
  bool CloseQuery() override;

 private:
  void AddPaperBox(TWinControl* parent);
  void AddMarginBox(TWinControl* parent);
  void AddButtons(TWinControl* parent);
  TWPValueEdit* AddEdit(TWinControl* table, const char* name, const char* label);
  void ShowPage(const TTextHeader& header);
  void ShareUnit(TWPEditUnit unit);

  void FillPaperSizes();
  void SelectPaperBySize();
  void PaperChosen();
  void EnableSizeEdits();
  void ReadPrinterPage();
  void KeepClearOfDeadEdges();
  void SetUpPrinter();
  void CheckMargins();
  bool Landscape() const { return orientation_->GetItemIndex() == 1; }

  TWPPrinterEngine& printing_;
  TWPPagePropOptions options_;
  PageBlock page_;
  bool updating_ = false;  // list and size edits do not answer each other
  TPaintBox* preview_ = nullptr;
  TComboBox* papers_ = nullptr;  // "Custom Size", then the definitions
  TRadioGroup* orientation_ = nullptr;
  std::vector<TWPValueEdit*> edits_;
  TWPValueEdit* width_ = nullptr;
  TWPValueEdit* height_ = nullptr;
  TWPValueEdit* left_ = nullptr;
  TWPValueEdit* right_ = nullptr;
  TWPValueEdit* top_ = nullptr;
  TWPValueEdit* bottom_ = nullptr;
  TWPValueEdit* header_ = nullptr;  // these two only when they are printed
  TWPValueEdit* footer_ = nullptr;
};

}  // namespace quillbox::wp
