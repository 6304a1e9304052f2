#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox::spelling {

// A label that tells whenever it is given a caption, the same one too.
class TNewLabel : public TLabel {
 public:
  using TLabel::TLabel;
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }
  TNotifyEvent OnChange;
  void SetText(const std::string& text) override {
    TLabel::SetText(text);
    Change();
  }

 protected:
  virtual void Change() {
    if (OnChange) OnChange(this);
  }
};

}  // namespace quillbox::spelling
