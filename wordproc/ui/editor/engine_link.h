#pragma once

#include "wordproc/engine/paint/editor_link.h"

namespace quillbox::wp {

class TWPCustomRtfEdit;

// The editor as its engine sees it.
class EngineLink : public EditorLink {
 public:
  explicit EngineLink(TWPCustomRtfEdit& editor) : editor_(editor) {}

  TObject* Sender() override;
  TWinControl* Window() override;
  bool IsLoading() override;
  TWPCustomStyleCollection* StyleCollection() override;
  void Beep() override;
  void ShowHourglass(bool on) override;
  std::optional<std::string> AskText(const std::string& caption, const std::string& prompt,
                                     const std::string& text) override;
  void InvalidateArea(const TRect& area) override;
  void ScrollWindow(const TRect& area, int dx, int dy) override;
  void UpdateCaret() override;
  void UpdateHorzScrollBar() override;
  bool UpdateVertScrollBar() override;
  void TextAreaChanged() override;
  bool PostUpdate() override;
  void EditedTextChanged() override;
  TSize BoxSize() override;
  void ResizeBox(TSize size) override;
  void TakeFocus() override;

 private:
  TWPCustomRtfEdit& editor_;
  int cursor_before_hourglass_ = 0;
};

}  // namespace quillbox::wp
