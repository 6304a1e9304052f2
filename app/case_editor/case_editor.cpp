#include "app/case_editor/case_editor.h"

#include "platform/base/numbers.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;

CaseEditor::CaseEditor(study::Study& study, const CasePlace& place) : study_(study), place_(place) {
  const std::string& variable = study.Data().TextVariables().at(static_cast<size_t>(place.text_variable));
  TColumn* column = MakeDialogFrame(*this, Format("Case %d, %s", {place.record_number, variable}));
  SetClientSize(620, 420);
  memo_ = Make<TMemo>(column);
  memo_->SetName("Text");
  memo_->SetStretch(1);
  memo_->SetText(study.CaseText(place.record_number, place.text_variable));
  memo_->SetReadOnly(study.CaseIsFormatted(place.record_number, place.text_variable));
  memo_->Select(place.position, place.length);
  shown_ = memo_->GetText();
  AddOkCancel(column, [this] { Save(); });  // a text that cannot be written is not lost
}

void CaseEditor::Save() {
  if (memo_->GetText() == shown_) return;
  study_.SetCaseText(place_.record_number, place_.text_variable, memo_->GetText());
  saved_ = true;
}

bool CaseEditor::Edit() {
  ShowModal();
  return saved_;
}

}  // namespace quillbox
