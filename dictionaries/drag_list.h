#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/ui/list_controls.h"

namespace quillbox {

// Words with their frequencies, of which any number can be chosen and dragged away.
class DragList : public TListBox {
 public:
  struct Item {
    std::string text;
    double frequency;
  };
  explicit DragList(TComponent* owner);
  void ShowItems(std::vector<Item> items);  // the current row keeps its number
  std::vector<std::string> ChosenTexts() const;

 protected:
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  void KeyDown(int& key, TShiftState shift) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  std::vector<Item> shown_;
  std::optional<TPoint> pressed_at_;  // without a key: a drag may follow
};

}  // namespace quillbox
