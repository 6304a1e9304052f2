#include "workbench/form_parts.h"

#include "controls/el/buttons/popup_button.h"

namespace quillbox::workbench {

TButton* AddButton(TWinControl* parent, const std::string& caption, const std::string& glyph,
                   const std::string& hint, std::function<void()> on_click) {
  auto* button = Make<el::TElPopupButton>(parent, caption);
  button->SetDrawDefaultFrame(true);  // as on the standard buttons beside it, the user sees which one Enter presses
  if (!glyph.empty()) button->SetGlyph(NamedGlyph(glyph));
  button->SetHint(hint);
  button->OnClick = [call = std::move(on_click)](TObject*) { call(); };
  return button;
}

TColumn* AddGroup(TWinControl* parent, const std::string& caption) {
  auto* column = Make<TColumn>(Make<TGroupBox>(parent, caption));
  column->SetAlign(alClient);
  column->Padding = 8;
  column->Spacing = 8;
  return column;
}

TComboBox* AddChoice(TWinControl* parent, const std::string& caption, const std::vector<std::string>& items) {
  auto* list = MakeLabelled<TComboBox>(parent, caption);
  constexpr int kAroundText = 36;  // the arrow and the margins
  int widest = 0;
  for (const std::string& item : items) {
    list->Items().Add(item);
    widest = std::max(widest, list->Font().Metrics().Width(item));
  }
  list->SetMinSize(widest + kAroundText, 0);
  list->SetItemIndex(items.empty() ? -1 : 0);
  return list;
}

TLabel* AddWarning(TWinControl* parent) {
  constexpr TColor kWarningColor = RGB(0xB0, 0x3A, 0x00);
  auto* label = Make<TLabel>(parent);
  label->Font().SetStyle(fsBold);
  label->Font().SetColor(kWarningColor);
  label->EndEllipsis = true;
  label->Hide();
  return label;
}

TColumn* MakeDialogFrame(TForm& form, const std::string& caption) {
  constexpr int kTitleBarButtons = 130, kLeastWidth = 280;
  form.SetCaption(caption);
  form.SetBorderStyle(bsDialog);
  form.SetPosition(poOwnerFormCenter);
  auto* column = Make<TColumn>(&form);
  column->SetAlign(alClient);
  column->Padding = 12;
  column->Spacing = 10;
  const int title = form.Font().Metrics().Width(caption) * 3 / 2;  // desktops write it bold and wide
  column->SetMinSize(std::max(title + kTitleBarButtons, kLeastWidth), 0);
  return column;
}

TButton* AddOkButton(TButtonRow* row, const std::string& caption, std::function<void()> check) {
  TButton* ok = row->AddButton(caption, mrOk);
  if (!check) return ok;
  ok->ModalResult = mrNone;
  ok->OnClick = [ok, call = std::move(check)](TObject*) {
    call();
    ok->ParentForm()->SetModalResult(mrOk);
  };
  return ok;
}

TButtonRow* AddOkCancel(TColumn* column, std::function<void()> check) {
  auto* row = Make<TButtonRow>(column);
  AddOkButton(row, "OK", std::move(check));
  row->AddButton("Cancel", mrCancel);
  return row;
}

}  // namespace quillbox::workbench
