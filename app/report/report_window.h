#pragma once

#include <string>
#include <vector>

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// A window that shows a report as text, to read, copy and save. Filled first, then
// shown modally.
class TReportDlg : public TForm {
 public:
  enum Style { kHeading = 1, kContext = 2, kKeyword = 3 };

  explicit TReportDlg(TComponent* owner);
  void ClearText();
  void AddText(const std::string& text, int spacing);  // a new paragraph; `spacing` before it, in twips
  void AppendText(const std::string& text, Style style);
  const std::string& Text() const { return text_; }

 protected:
  void DoShow() override;

 private:
  struct Part {
    int start, length;
    Style style;
  };
  void Save();
  std::string text_;
  std::vector<Part> parts_;
  TMemo* memo_;
};

}  // namespace quillbox
