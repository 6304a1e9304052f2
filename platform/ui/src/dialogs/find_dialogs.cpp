#include "platform/ui/find_dialogs.h"

#include "platform/ui/buttons.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/text_controls.h"

namespace quillbox {
namespace {

constexpr int kPadding = 10;
constexpr int kFieldWidth = 220;
constexpr int kDownItem = 1;

class FindWindow : public TForm {
 public:
  explicit FindWindow(TFindDialog& dialog)
      : TForm(&dialog), dialog_(dialog), replacing_(dynamic_cast<TReplaceDialog*>(&dialog)) {
    SetCaption(replacing_ ? "Replace" : "Find");
    SetBorderStyle(bsDialog);
    SetPosition(poScreenCenter);
    auto* row = Make<TRow>(this);
    row->Padding = row->Spacing = kPadding;
    row->CrossAlign = TCrossAlign::Start;
    auto* choices = Make<TColumn>(row);
    choices->SetStretch(1);
    AddFields(Make<TTable>(choices, 2));
    AddOptions(Make<TRow>(choices));
    AddButtons(Make<TColumn>(row));
    OnHide = [this](TObject*) {
      if (dialog_.OnClose && !dialog_.BeingDestroyed()) dialog_.OnClose(&dialog_);
    };
  }

  void Present() {
    if (!IsActive()) Hide();  // shown anew it belongs to the window in front, which may be modal
    find_->SetText(dialog_.FindText);
    if (replacing_) replacement_->SetText(replacing_->ReplaceText);
    whole_word_->SetChecked(dialog_.Options & frWholeWord);
    match_case_->SetChecked(dialog_.Options & frMatchCase);
    if (direction_) direction_->SetItemIndex(dialog_.Options & frDown ? kDownItem : 0);
    EnableButtons();
    SetActiveControl(find_);
    Show();
    find_->SelectAll();
  }

 private:
  static TEdit* AddField(TTable* table, const std::string& caption, const std::string& name) {
    auto* label = Make<TLabel>(table, caption);
    auto* field = Make<TEdit>(table);
    field->SetName(name);
    field->SetMinSize(kFieldWidth, 0);
    label->FocusControl = field;
    return field;
  }

  void AddFields(TTable* table) {
    table->StretchColumn = 1;
    find_ = AddField(table, "Fi&nd what:", "FindText");
    find_->OnChange = [this](TObject*) { EnableButtons(); };
    if (replacing_) replacement_ = AddField(table, "Re&place with:", "ReplaceText");
  }

  void AddOptions(TRow* row) {
    auto* boxes = Make<TColumn>(row);
    boxes->SetStretch(1);
    whole_word_ = Make<TCheckBox>(boxes, "Match &whole word only");
    match_case_ = Make<TCheckBox>(boxes, "Match &case");
    if (replacing_) return;
    direction_ = Make<TRadioGroup>(row, "Direction");
    direction_->SetColumns(2);
    direction_->Items().Add("&Up");
    direction_->Items().Add("&Down");
  }

  void AddButtons(TColumn* column) {
    const auto add = [&](const std::string& caption, TNotifyEvent& event, unsigned options) {
      buttons_.push_back(Make<TButton>(column, caption));
      buttons_.back()->OnClick = [this, &event, options](TObject*) { Report(event, options); };
    };
    add("&Find Next", dialog_.OnFind, 0);
    buttons_.front()->SetDefault(true);
    buttons_.front()->SetStepping(true);
    if (replacing_) {
      add("&Replace", replacing_->OnReplace, 0);
      add("Replace &All", replacing_->OnReplace, frReplaceAll);
    }
    auto* close = Make<TButton>(column, "Close");
    close->Cancel = true;
    close->OnClick = [this](TObject*) { Close(); };
  }

  void EnableButtons() {
    for (TButton* button : buttons_) button->SetEnabled(!find_->GetText().empty());
  }

  void Report(const TNotifyEvent& event, unsigned options) {
    if (!direction_ || direction_->GetItemIndex() == kDownItem) options |= frDown;
    if (whole_word_->GetChecked()) options |= frWholeWord;
    if (match_case_->GetChecked()) options |= frMatchCase;
    dialog_.Options = options;
    dialog_.FindText = find_->GetText();
    if (replacing_) replacing_->ReplaceText = replacement_->GetText();
    if (event) event(&dialog_);
  }

  TFindDialog& dialog_;
  TReplaceDialog* replacing_;
  TEdit* find_ = nullptr;
  TEdit* replacement_ = nullptr;
  TCheckBox* whole_word_ = nullptr;
  TCheckBox* match_case_ = nullptr;
  TRadioGroup* direction_ = nullptr;
  std::vector<TButton*> buttons_;
};

}  // namespace

void TFindDialog::Execute() {
  if (!window_) window_ = new FindWindow(*this);
  static_cast<FindWindow&>(*window_).Present();
}

void TFindDialog::CloseDialog() {
  if (window_ && window_->Showing()) window_->Close();
}

}  // namespace quillbox
