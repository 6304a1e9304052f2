#include "app/word_window/kwic_window.h"

#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;

TKWICwindow::TKWICwindow(study::Study& study) : study_(study) {
  TColumn* column = MakeDialogFrame(*this, "Window definition");
  auto* row = Make<TRow>(column);
  nb_words_ = MakeLabelled<TSpinEdit>(row, "Keep up to", 1, 50, study.GetOptions().NbWords);
  nb_words_->SetName("NbWords");
  Make<TLabel>(row, "words");
  within_sentence_ = Make<TCheckBox>(column, "within same sentence");
  within_sentence_->SetChecked(study.GetOptions().WithinSentence);
  AddOkCancel(column);
}

void TKWICwindow::Ask() {
  if (ShowModal() != mrOk) return;
  study_.ChangeOptions([this](study::Options& options) {
    options.NbWords = nb_words_->GetValue();
    options.WithinSentence = within_sentence_->GetChecked();
  });
}

}  // namespace quillbox
