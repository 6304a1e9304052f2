#pragma once

#include "controls/el/drawing/fills.h"
#include "controls/el/drawing/theme.h"
#include "controls/el/forms/messages.h"
#include "platform/ui/buttons.h"

namespace quillbox::el {

// What the library's buttons share. To its dialog it is a TButton: caption and accelerator, Default,
// Cancel and ModalResult are that one's.
class TElButtonControl : public Themed<TCustomButton>, public TElMessageReceiver {
 public:
  explicit TElButtonControl(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  virtual bool GetChecked() const = 0;
  virtual void SetChecked(bool on) = 0;
  bool GetTransparent() const { return transparent_; }
  virtual void SetTransparent(bool on) { Restyle(transparent_, on); }
  TElTextDrawType GetTextDrawType() const { return text_draw_type_; }
  void SetTextDrawType(TElTextDrawType type) { Restyle(text_draw_type_, type); }

  // A frame of one line, in a colour for each state.
  bool GetMoneyFlat() const { return money_flat_; }
  void SetMoneyFlat(bool on) { Restyle(money_flat_, on); }
  TColor GetMoneyFlatActiveColor() const { return money_active_; }
  void SetMoneyFlatActiveColor(TColor color) { Restyle(money_active_, color); }
  TColor GetMoneyFlatInactiveColor() const { return money_inactive_; }
  void SetMoneyFlatInactiveColor(TColor color) { Restyle(money_inactive_, color); }
  TColor GetMoneyFlatDownColor() const { return money_down_; }
  void SetMoneyFlatDownColor(TColor color) { Restyle(money_down_, color); }

  bool Receive(const TElMessage& message) override { return RepaintForMessage(*this, message, transparent_); }

 protected:
  std::string_view GetThemedClassName() const override { return "BUTTON"; }

 private:
  TElTextDrawType text_draw_type_ = tdtNormal;
  TColor money_active_ = clBlack, money_inactive_ = clBlack, money_down_ = clBlack;
  bool transparent_ = false, money_flat_ = false;
};

}  // namespace quillbox::el
