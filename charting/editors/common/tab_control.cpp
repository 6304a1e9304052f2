#include "charting/editors/common/tab_control.h"

namespace quillbox::chart {

TTabControl::TTabControl(TComponent* owner) : TPageControl(owner), Body(new TColumn(this)) {
  Body->SetParent(this);
}

void TTabControl::SetTabs(const std::vector<std::string>& captions) {
  while (PageCount() > 0) Pages(PageCount() - 1)->Free();
  for (const std::string& caption : captions) AddPage(caption);
}

// The pages only carry the captions.
void TTabControl::AlignControls(TRect& rect) {
  for (int i = 0; i < PageCount(); ++i) Pages(i)->SetBounds(0, 0, 0, 0);
  if (ControlCount() > PageCount()) Controls(0)->SetBounds(rect.left, rect.top, rect.Width(), rect.Height());
}

}  // namespace quillbox::chart
