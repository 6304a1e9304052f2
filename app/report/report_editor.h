#pragma once

#include <string>

#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox {

// The editor of the report window: whole sheets of the printer's paper in the middle of the window,
// and Save, Print and Find Next as word processors have them.
class ReportEditor : public wp::TWPRichText {
 public:
  explicit ReportEditor(TComponent* owner);

  void DoToolBarIcon(TObject* sender, wp::TWpSelNr& kind, const std::string& text, int group, int number,
                     int id) override;
  void PasteFromClipboard() override;
  void SetZooming(int percent) override;
  void UpdateSize() override;
  void ChangePageSize() override;

 private:
  void FindNext();
  void CentreSheet();
  void KeepFreeBesideSheet(int pixels);

  TSize paper_;  // as last shown
  bool placing_ = false;
};

}  // namespace quillbox
