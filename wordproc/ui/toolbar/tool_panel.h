#pragma once

#include <functional>

#include "wordproc/ui/base/tool_ctrl.h"

namespace quillbox::wp {

enum TWPBevelLine : std::uint8_t { wplTop, wplBottom };
using TWPBevelLines = EnumSet<TWPBevelLine, std::uint8_t>;

// A panel of tools in a chain: what it is told, it tells NextToolBar. A chain that leads back
// to it is cut.
class TWPCustomToolPanel : public TWPCustomToolCtrl {
 public:
  explicit TWPCustomToolPanel(TComponent* owner);

  struct Bevels {
    TEdgeStyle Inner = esNone;
    TEdgeStyle Outer = esRaised;
    int Width = 1;
    TWPBevelLines Lines;
  };
  const Bevels& GetBevels() const { return bevels_; }
  void SetBevels(const Bevels& bevels);

  // A tool control gives way to the tools of an object that is edited in its window; a locked panel stays.
  bool Locked = false;
  bool IsToolControl() const { return !Locked; }

  // Without an editor it takes one beside it that has the focus.
  void DoRTFEditChanged(TWPCustomRtfEditClass* editor) override;
  void SetColorTable(const ColorTable* table) override;
  bool SetIconDown(int id, int group, int number) override;
  bool SetIconUp(int id, int group, int number) override;
  bool EnableIcon(int id, int group, int number, bool enabled) override;
  void UpdateSelection(TWpSelNr kind, const std::string& text, int number) override;
  void ToolMessage(int message, int first, std::intptr_t second) override;
  // `second` is the editor, or group and number in one; `first` is 1 for down or enabled.
  static constexpr int kLinkEditor = 0xB801, kPressIcon = 0xB802, kEnableIcon = 0xB803;

  void Paint() override;
  void CMEnabledChanged() override;

 protected:
  void AlignControls(TRect& rect) override;
  void FollowEditor();  // with AutoEnabling it is enabled while it has one

 private:
  void Forward(const std::function<void(TWPCustomToolCtrl&)>& request);
  TWPCustomRtfEditClass* FocusedNeighbour() const;

  Bevels bevels_;
  bool forwarding_ = false;
};

}  // namespace quillbox::wp
