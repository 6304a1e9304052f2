// What passes through a toolbar: the user's choices to the editor, the editor's state to the user.
#include "platform/ui/std_controls.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {
namespace {

TFontStyles FontStyleOf(int icon_number) {
  switch (ActionOf(kStyleGroup, icon_number)) {
    case wpaBold: return fsBold;
    case wpaItalic: return fsItalic;
    case wpaUnderline: return fsUnderline;
    case wpaStrikeout: return fsStrikeOut;
    default: return 0;
  }
}

bool IsPlainControl(TComponent* component) {
  return dynamic_cast<TCustomEdit*>(component) || dynamic_cast<TLabel*>(component) ||
         dynamic_cast<TPanel*>(component);
}

bool ExchangeDown(TSpeedButton& button, bool down) {
  const bool was_down = button.GetDown();
  button.SetDown(down);
  return was_down;
}

}  // namespace

// ---- To the editor ----

TWPCustomRtfEditClass* TWPToolBar::FocusEditor() {
  if (GetRtfEdit()) GetRtfEdit()->FocusIfPossible();
  return GetRtfEdit();
}

// A handler may close the window, and the toolbar with it.
void TWPToolBar::IconClicked(TWPSpeedButton& button) {
  const auto life = button.Life();
  const IconSlot icon = button.Icon;
  const TWpSelNr click = button.GetDown() ? TWpSelNr::IconPressed : TWpSelNr::IconReleased;
  TWpSelNr kind = click;
  if (OnIconSelection) OnIconSelection(this, kind, icon.name, icon.group, icon.number, icon.id);
  if (life.expired() || kind == TWpSelNr::None) return;
  if (icon.group == kStyleGroup) ApplyToNamedObject(click, icon.name, icon.number);
  TWPCustomRtfEditClass* editor = FocusEditor();
  if (!editor) return;
  int group = icon.group, number = icon.number;
  TranslateIcon(group, number);
  editor->DoToolBarIcon(&button, kind, icon.name, group, number, icon.id);
}

void TWPToolBar::ListChosen(TWPTBCombo& list, bool another) {
  const auto life = Life();
  const std::string text = list.GetText();
  const int number = list.ChosenNumber();
  TWpSelNr kind = list.SelectionKind();
  if (!another && OnExit) OnExit(this);
  if (life.expired()) return;
  ApplyToNamedObject(kind, text, number);
  ApplyToUpdateObject(UpdateObject.Get(), kind, text, number);
  if (OnSelection) OnSelection(this, kind, text, number);
  if (!life.expired() && kind != TWpSelNr::None && FocusEditor())
    GetRtfEdit()->DoToolBarSelection(this, kind, text, number);
  if (!life.expired() && OnChange) OnChange(this);
}

void TWPToolBar::ApplyToNamedObject(TWpSelNr kind, const std::string& text, int number) {
  if (UpdateObjectName.empty() || !GetParent()) return;
  TComponent* named = GetParent()->FindComponent(UpdateObjectName);
  if (!named) named = OwnerFor(GetParent())->FindComponent(UpdateObjectName);
  if (!named) UpdateObjectName.clear();
  ApplyToUpdateObject(named, kind, text, number);
}

void TWPToolBar::ApplyToUpdateObject(TComponent* component, TWpSelNr kind, const std::string& text, int number) {
  if (!GetEnabled() || !IsPlainControl(component)) return;
  auto& control = static_cast<TControl&>(*component);
  const bool in_palette = number > 0 && number < static_cast<int>(Palette().size());
  const TColor color = in_palette ? Palette()[static_cast<size_t>(number)].Color : clBlack;
  switch (kind) {
    case TWpSelNr::FontName: return control.Font().SetName(text);
    case TWpSelNr::FontSize: return control.Font().SetSize(number);
    case TWpSelNr::FontColor: return control.Font().SetColor(color);
    case TWpSelNr::BackgroundColor: return control.SetColor(color);
    case TWpSelNr::IconPressed: return control.Font().SetStyle(FontStyleOf(number));
    case TWpSelNr::IconReleased: return control.Font().SetStyle(0);
    default: return;
  }
}

// ---- From the editor ----

TWPSpeedButton* TWPToolBar::FindIcon(int id, int group, int number) const {
  for (TWPSpeedButton* button : buttons_) {
    const IconSlot& icon = button->Icon;
    if (id != 0 ? icon.id == id : icon.group == group && (number == 0 || icon.number == number)) return button;
  }
  return nullptr;
}

bool TWPToolBar::SetIconDown(int id, int group, int number) {
  TWPSpeedButton* button = FindIcon(id, group, number);
  return button ? ExchangeDown(*button, true) : TWPCustomToolPanel::SetIconDown(id, group, number);
}

bool TWPToolBar::SetIconUp(int id, int group, int number) {
  TWPSpeedButton* button = FindIcon(id, group, number);
  return button ? ExchangeDown(*button, false) : TWPCustomToolPanel::SetIconUp(id, group, number);
}

bool TWPToolBar::EnableIcon(int id, int group, int number, bool enabled) {
  bool was_enabled = false;
  for (TWPSpeedButton* button : buttons_) {
    const IconSlot& icon = button->Icon;
    const bool meant = number > 0 ? icon.number == number : icon.number != -number;
    if (id != 0 ? icon.id != id : icon.group != group || !meant) continue;
    was_enabled = button->GetEnabled();
    button->SetEnabled(enabled);
  }
  TWPCustomToolPanel::EnableIcon(id, group, number, enabled);
  return was_enabled;
}

void TWPToolBar::UpdateSelection(TWpSelNr kind, const std::string& text, int number) {
  const TWpSelNr shown = kind == TWpSelNr::StyleName ? TWpSelNr::ParagraphStyle : kind;
  for (TWPTBCombo* list : lists_) {
    if (list && list->SelectionKind() == shown) list->ShowValue(text, number);
  }
  TWPCustomToolPanel::UpdateSelection(kind, text, number);
}

// The controls of a disabled toolbar are disabled with it and keep their own state.
void TWPToolBar::UpdateEnabledState() {
  if (GetEnabled() && !AutoEnabling) {
    for (TWPSpeedButton* button : buttons_) button->SetEnabled(true);
  }
  Invalidate();
}

}  // namespace quillbox::wp
