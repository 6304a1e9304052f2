#pragma once

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

// Tabs that all show the same Body; OnChange tells which one the user has chosen.
class TTabControl : public TPageControl {
 public:
  explicit TTabControl(TComponent* owner);
  TColumn* const Body;
  void SetTabs(const std::vector<std::string>& captions);  // the first one is chosen
  TSize PreferredSize() override { return Around(Body->PreferredSize()); }
  TSize MinimumSize() override { return Around(Body->MinimumSize()); }

 protected:
  void AlignControls(TRect& rect) override;

 private:
  TSize Around(TSize body) const { return {body.cx + 2, body.cy + ClientRect().top + 1}; }
};

}  // namespace quillbox::chart
