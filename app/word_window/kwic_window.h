#pragma once

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"
#include "study/study.h"

namespace quillbox {

// "Window definition": how many words are kept on each side of a keyword.
class TKWICwindow : public TForm {
 public:
  explicit TKWICwindow(study::Study& study);
  void Ask();  // OK writes the options into the study

 private:
  study::Study& study_;
  TSpinEdit* nb_words_;
  TCheckBox* within_sentence_;
};

}  // namespace quillbox
