#pragma once

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// "Window definition": how many words are kept on each side of a keyword.
class TKWICwindow : public TForm {
 public:
  explicit TKWICwindow(TComponent* owner);
  int NbWords() const { return nb_words_->GetValue(); }
  bool WithinSentence() const { return within_sentence_->GetChecked(); }
  void Set(int words, bool within_sentence);
  void Ask();  // the old values come back unless OK is pressed

 private:
  TSpinEdit* nb_words_;
  TCheckBox* within_sentence_;
};

}  // namespace quillbox
