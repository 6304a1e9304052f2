#include "app/kwic_window.h"

#include "app/form_parts.h"
#include "platform/ui/layout.h"

namespace quillbox {

TKWICwindow::TKWICwindow(TComponent* owner) : TForm(owner) {
  SetCaption("Window definition");
  SetBorderStyle(bsDialog);
  SetPosition(poScreenCenter);
  auto* column = Make<TColumn>(this);
  column->SetAlign(alClient);
  column->Padding = 12;
  column->SetMinSize(260, 0);  // the caption fits
  auto* row = Make<TRow>(column);
  nb_words_ = MakeLabelled<TSpinEdit>(row, "Keep up to", 1, 50, 5);
  Make<TLabel>(row, "words");
  within_sentence_ = Make<TCheckBox>(column, "within same sentence");
  column->AddSpace(6);
  Make<TButtonRow>(column)->AddButton("OK", mrOk);
}

void TKWICwindow::Set(int words, bool within_sentence) {
  nb_words_->SetValue(words);
  within_sentence_->SetChecked(within_sentence);
}

void TKWICwindow::Ask() {
  const int words = NbWords();
  const bool within_sentence = WithinSentence();
  if (ShowModal() != mrOk) Set(words, within_sentence);
}

}  // namespace quillbox
