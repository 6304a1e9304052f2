#include "wordproc/ui/toolbar/tool_panel.h"

#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "wordproc/document/defs/messages.h"

namespace quillbox::wp {

TWPCustomToolPanel::TWPCustomToolPanel(TComponent* owner) : TWPCustomToolCtrl(owner) { SetColor(clBtnFace); }

void TWPCustomToolPanel::SetBevels(const Bevels& bevels) {
  bevels_ = bevels;
  SizeChangedByContent();
  Realign();
  Invalidate();
}

void TWPCustomToolPanel::Forward(const std::function<void(TWPCustomToolCtrl&)>& request) {
  if (NextToolBar == this) NextToolBar = nullptr;
  if (!NextToolBar) return;
  if (forwarding_) {
    NextToolBar = nullptr;
    return ShowMessage(WPLoadMessage(meRecursiveToolbarUsage));
  }
  const ScopedValue busy(forwarding_, true);
  request(*NextToolBar);
}

TWPCustomRtfEditClass* TWPCustomToolPanel::FocusedNeighbour() const {
  for (int i = 0; GetParent() && i < GetParent()->ControlCount(); ++i) {
    auto* editor = dynamic_cast<TWPCustomRtfEditClass*>(GetParent()->Controls(i));
    if (editor && editor != GetRtfEdit() && !editor->BeingDestroyed() && editor->Focused()) return editor;
  }
  return nullptr;
}

void TWPCustomToolPanel::DoRTFEditChanged(TWPCustomRtfEditClass* editor) {
  if (!editor) editor = FocusedNeighbour();
  Forward([editor](TWPCustomToolCtrl& next) { next.DoRTFEditChanged(editor); });
  TWPCustomToolCtrl::DoRTFEditChanged(editor);
  FollowEditor();
}

void TWPCustomToolPanel::FollowEditor() {
  if (AutoEnabling && !BeingDestroyed()) SetEnabled(GetRtfEdit() != nullptr);
}

void TWPCustomToolPanel::SetColorTable(const ColorTable* table) {
  TWPCustomToolCtrl::SetColorTable(table);
  Forward([table](TWPCustomToolCtrl& next) { next.SetColorTable(table); });
}

bool TWPCustomToolPanel::SetIconDown(int id, int group, int number) {
  bool was_down = false;
  Forward([&](TWPCustomToolCtrl& next) { was_down = next.SetIconDown(id, group, number); });
  return was_down;
}

bool TWPCustomToolPanel::SetIconUp(int id, int group, int number) {
  bool was_down = false;
  Forward([&](TWPCustomToolCtrl& next) { was_down = next.SetIconUp(id, group, number); });
  return was_down;
}

bool TWPCustomToolPanel::EnableIcon(int id, int group, int number, bool enabled) {
  bool was_enabled = false;
  Forward([&](TWPCustomToolCtrl& next) { was_enabled = next.EnableIcon(id, group, number, enabled); });
  return was_enabled;
}

void TWPCustomToolPanel::UpdateSelection(TWpSelNr kind, const std::string& text, int number) {
  Forward([&](TWPCustomToolCtrl& next) { next.UpdateSelection(kind, text, number); });
}

void TWPCustomToolPanel::ToolMessage(int message, int first, std::intptr_t second) {
  // NOLINTNEXTLINE(performance-no-int-to-ptr): that is how the message carries its editor
  if (message == kLinkEditor) return DoRTFEditChanged(reinterpret_cast<TWPCustomRtfEditClass*>(second));
  const int group = static_cast<int>(second & 0xFF00), number = static_cast<int>(second & 0xFF);
  if (message == kPressIcon) first == 1 ? SetIconDown(0, group, number) : SetIconUp(0, group, number);
  if (message == kEnableIcon) EnableIcon(0, group, number, first == 1);
}

void TWPCustomToolPanel::CMEnabledChanged() {
  TWPCustomToolCtrl::CMEnabledChanged();
  UpdateEnabledState();
}

void TWPCustomToolPanel::AlignControls(TRect& rect) {
  const int edge = bevels_.Width * ((bevels_.Outer != esNone) + (bevels_.Inner != esNone));
  rect = rect.Inflated(-edge, -edge);
  TWPCustomToolCtrl::AlignControls(rect);
}

void TWPCustomToolPanel::Paint() {
  TCanvas& canvas = Canvas();
  TRect rect = ClientRect();
  for (const TEdgeStyle bevel : {bevels_.Outer, bevels_.Inner}) {
    if (bevel == esRaised) canvas.Frame3D(rect, clBtnHighlight, clBtnShadow, bevels_.Width);
    if (bevel == esLowered) canvas.Frame3D(rect, clBtnShadow, clBtnHighlight, bevels_.Width);
  }
  const auto groove = [&](int y) {
    canvas.Brush().SetColor(clBtnShadow);
    canvas.FillRect({0, y, GetWidth(), y + 1});
    canvas.Brush().SetColor(clWhite);
    canvas.FillRect({0, y + 1, GetWidth(), y + 2});
  };
  if (bevels_.Lines.Has(wplTop)) groove(0);
  if (bevels_.Lines.Has(wplBottom)) groove(GetHeight() - 2);
}

}  // namespace quillbox::wp
