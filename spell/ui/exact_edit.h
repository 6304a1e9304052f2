#pragma once

#include "platform/base/ansi_losses.h"
#include "platform/base/unicode.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/std_controls.h"

namespace quillbox::spelling {

// For what goes into a text or a dictionary: a character that the code page lacks is refused rather
// than written as another one.
class ExactEdit : public TEdit {
 public:
  using TEdit::TEdit;

  void WMChar(TKeyMessage& message) override {
    if (!KeepsInAnsi({&message.wide, 1}) && !GetReadOnly())
      throw Exception("This character cannot be kept here. Write it in another way.");
    TEdit::WMChar(message);
  }
  void PasteFromClipboard() override {
    RefuseLossOfPasted(Utf8ToUtf16(Clipboard().GetFormat("UTF-8 Text")));
    TEdit::PasteFromClipboard();
  }
};

}  // namespace quillbox::spelling
