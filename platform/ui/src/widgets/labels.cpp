#include "platform/base/reference_property.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/events/focus.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

const ClassInfo& TLabel::Info() {
  static const ClassInfo info = ClassTable<TLabel>("TLabel", TControl::Info())
                                    .Enumeration("Alignment", {"taLeftJustify", "taRightJustify", "taCenter"},
                                                 &TLabel::Alignment, taLeftJustify)
                                    .Field("WordWrap", &TLabel::WordWrap, false)
                                    .Add(Reference<TLabel, TWinControl>("FocusControl", &TLabel::FocusControl,
                                                                        [](TLabel& label, TWinControl* control) {
                                                                          label.FocusControl = control;
                                                                          label.FreeNotification(control);
                                                                        }));
  return info;
}
const ClassInfo& TLabel::Class() const { return Info(); }

TLabel::TLabel(TComponent* owner, const std::string& caption) : TGraphicControl(owner) { text_ = caption; }

void TLabel::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == FocusControl) FocusControl = nullptr;
  TGraphicControl::Notification(component, operation);
}

unsigned TLabel::TextFlags() const {
  unsigned flags = Alignment == taCenter ? dtCenter : Alignment == taRightJustify ? dtRight : dtLeft;
  if (WordWrap) flags |= dtWordBreak;
  if (EndEllipsis) flags |= dtEndEllipsis;
  return flags | dtExpandTabs;
}

TSize TLabel::PreferredSize() {
  TRect rect;
  Canvas().DrawText(text_.empty() ? " " : text_, rect, (TextFlags() & ~dtWordBreak) | dtCalcRect);
  return {text_.empty() ? 0 : rect.Width(), rect.Height()};
}

int TLabel::HeightFor(int width) {
  if (!WordWrap) return PreferredSize().cy;
  TRect rect{0, 0, width, 0};
  Canvas().DrawText(text_, rect, TextFlags() | dtCalcRect);
  return rect.Height();
}

void TLabel::Paint() {
  TCanvas& canvas = Canvas();
  TRect rect = ClientRect();
  if (!IsEnabledWithParents()) canvas.Font().SetColor(clGrayText);
  canvas.DrawText(text_, rect, TextFlags());
}

bool TLabel::CMDialogChar(char character) {
  return FocusControl && GetEnabled() && IsAccelerator(character, text_) && EnterByKey(*FocusControl);
}

}  // namespace quillbox
