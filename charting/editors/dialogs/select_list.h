#pragma once

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

// Chooses some items of a list, in an order.
class TSelectListForm : public TForm {
 public:
  explicit TSelectListForm(TComponent* owner);
  void EnableButtons();
  void Changed();
  TNotifyEvent OnChange;

  TListBox *FromList, *ToList;
  TButton *BRightOne, *BRightAll, *BLeftOne, *BLeftAll;
  TButton *BMoveUP, *BMoveDown;

 protected:
  void DoShow() override;

 private:
  TListBox* AddList(TWinControl* parent, const std::string& caption);
  void SelectMarked();
  void UnselectMarked();
  void MoveAll(TListBox& from, TListBox& to);
  void MoveCurrent(int step);
};

}  // namespace quillbox::chart
