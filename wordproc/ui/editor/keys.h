#pragma once

#include "platform/ui/input.h"
#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// Turns keys into operations of the engine.
class EditorKeys : public EditorPart {
 public:
  using PartOf::PartOf;

  void KeyDown(int& key, TShiftState shift);  // 0 afterwards: no character is to follow
  void Character(char16_t c, TShiftState shift);
  void SetKeyboardCharset(int charset);  // the writing attribute takes its font in that character set

  bool WantsCtrlTab() const;
  bool Deleting() const { return deleting_; }
  bool Typing() const { return typing_; }

  bool WantTabs = true;
  TNotifyEvent CtrlTabPressed;
  TNotifyEvent ShiftTabPressed;

 private:
  bool RightToLeft() const;
  bool MovesInTable() const;
  void Backspace(TShiftState shift);
  void Delete(TShiftState shift);
  void DeleteWord(bool forward);
  bool StandsAtTable(bool forward) const;
  void Tab(TShiftState shift);
  void TabInTable(TShiftState shift);
  void Insert(TShiftState shift);
  void MoveSideways(bool right, TShiftState shift);
  void MoveByLine(bool down, TShiftState shift);
  void MoveToEdge(bool end, TShiftState shift);
  void MoveByPage(bool down, TShiftState shift);
  void ToggleSoftHyphen();
  void ControlCharacter(char16_t c, TShiftState shift);
  void Type(std::u16string_view chars);
  void TypeKey(char16_t key);
  void SpareUnseenMarks(bool forward);
  void FollowKeyboardLanguage(char16_t typed);

  bool deleting_ = false;
  bool typing_ = false;
  char16_t first_half_ = 0;  // of a surrogate pair
};

}  // namespace quillbox::wp
