#pragma once

#include <array>
#include <memory>

#include "controls/el/buttons/button_control.h"
#include "controls/el/buttons/button_glyph.h"
#include "controls/el/buttons/button_layout.h"
#include "controls/el/forms/image_form.h"
#include "controls/el/html/html_render.h"
#include "controls/el/store/sound_map.h"
#include "controls/el/tools/colors.h"
#include "platform/ui/menus.h"

namespace quillbox::el {

enum TPopupPlace { ppDown, ppRight, ppTop };
using TElSoundName = std::string;

// A push button with a picture and a plain or HTML caption. It can stay down, alone or in a group, and
// open a menu, from all of it or from an arrow at its right.
class TCustomElPopupButton : public TElButtonControl {
 public:
  explicit TCustomElPopupButton(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Loaded() override;
  void Click() override;  // shows the press for a moment
  ButtonState State() const;

  // ---- Staying down ----
  bool GetDown() const { return down_; }
  void SetDown(bool down);  // in a group, or as a switch
  bool GetChecked() const override { return down_; }
  void SetChecked(bool on) override { SetDown(on); }
  int GetGroupIndex() const { return group_index_; }
  void SetGroupIndex(int index);
  bool GetAllowAllUp() const { return allow_all_up_; }
  void SetAllowAllUp(bool on);
  bool IsSwitch = false;

  // ---- Menu ----
  TPopupMenu* GetPullDownMenu() const { return pull_down_menu_.Get(); }
  void SetPullDownMenu(TPopupMenu* menu);
  bool GetUseArrow() const { return use_arrow_; }
  virtual void SetUseArrow(bool on) { Refit(use_arrow_, on); }
  TPopupPlace PopupPlace = ppDown;
  bool DisableAutoPopup = false;
  TNotifyEvent OnArrowClick;
  TPoint PullDownPoint() const;  // on the screen

  // ---- Picture ----
  TBitmap& Glyph() { return glyph_.SourceBitmap(); }
  void SetGlyph(const TBitmap& strip) override { glyph_.SetGlyph(strip); }
  int GetNumGlyphs() const { return glyph_.GetNumGlyphs(); }
  void SetNumGlyphs(int count) { glyph_.SetNumGlyphs(count); }
  TIcon& Icon() { return glyph_.Icon(); }
  bool GetUseIcon() const { return glyph_.GetUseIcon(); }
  void SetUseIcon(bool on) { glyph_.SetUseIcon(on); }
  int GetImageIndex() const { return glyph_.GetImageIndex(); }
  void SetImageIndex(int index) { glyph_.SetImageIndex(index); }
  bool GetUseImageList() const { return glyph_.UseImageList; }
  void SetUseImageList(bool on) { Refit(glyph_.UseImageList, on); }
  TImageList* GetImages() const { return lists_[kNormal].Sender(); }
  void SetImages(TImageList* list);  // the first one switches UseImageList on
  TImageList* GetHotImages() const { return lists_[kHot].Sender(); }
  void SetHotImages(TImageList* list) { FollowList(kHot, list); }
  TImageList* GetDownImages() const { return lists_[kDown].Sender(); }
  void SetDownImages(TImageList* list) { FollowList(kDown, list); }
  TImageList* GetDisabledImages() const { return lists_[kDisabled].Sender(); }
  void SetDisabledImages(TImageList* list) { FollowList(kDisabled, list); }
  bool GetImageIsAlphaBlended() const { return alpha_blended_; }
  void SetImageIsAlphaBlended(bool on) { Restyle(alpha_blended_, on); }

  // ---- Where picture and caption stand ----
  TButtonLayout GetLayout() const { return arrangement_.layout; }
  void SetLayout(TButtonLayout layout) { Refit(arrangement_.layout, layout); }
  int GetMargin() const { return arrangement_.margin; }
  void SetMargin(int margin) { Refit(arrangement_.margin, margin >= -1 ? margin : arrangement_.margin); }
  int GetSpacing() const { return arrangement_.spacing; }
  void SetSpacing(int spacing) { Refit(arrangement_.spacing, spacing); }
  TAlignment GetAlignment() const { return alignment_; }  // of several lines, with the theme
  void SetAlignment(TAlignment alignment) { Restyle(alignment_, alignment); }
  bool GetShowGlyph() const { return show_glyph_; }
  void SetShowGlyph(bool on) { Refit(show_glyph_, on); }
  bool GetShowText() const { return show_text_; }
  void SetShowText(bool on) { Refit(show_text_, on); }
  bool GetAdjustSpaceForGlyph() const { return adjust_space_; }
  void SetAdjustSpaceForGlyph(bool on) { Restyle(adjust_space_, on); }
  const TRect& TextRect() const { return text_rect_; }  // as last painted

  // ---- HTML caption ----
  bool GetIsHTML() const { return render_ != nullptr; }
  void SetIsHTML(bool on);
  TColor GetLinkColor() const { return link_color_; }
  virtual void SetLinkColor(TColor color) { Restyle(link_color_, color); }
  TFontStyles GetLinkStyle() const { return link_style_; }
  virtual void SetLinkStyle(TFontStyles style) { Refit(link_style_, style); }
  TRef<TPopupMenu> LinkPopupMenu;
  void ShowLinkPopup(TPoint screen);  // a negative x: at the button's corner
  TElHTMLImageNeededEvent OnImageNeeded;
  TElHTMLLinkClickEvent OnLinkClick;

  // ---- Face and frame of the classic look ----
  TBitmap& Background() { return background_; }
  TBitmap& DownBackground() { return down_background_; }
  bool GetBackgroundDrawBorder() const { return border_over_background_; }
  void SetBackgroundDrawBorder(bool on) { Restyle(border_over_background_, on); }
  TCustomElImageForm* GetImageForm() const { return image_form_.LinkedForm(); }
  void SetImageForm(TCustomElImageForm* form);
  bool GetFlat() const { return flat_; }
  virtual void SetFlat(bool on);
  bool GetThinFrame() const { return thin_frame_; }
  void SetThinFrame(bool on);
  bool GetOldStyled() const { return old_styled_; }
  void SetOldStyled(bool on) { Restyle(old_styled_, on && !flat_); }
  bool GetShowBorder() const { return show_border_; }
  void SetShowBorder(bool on) { Restyle(show_border_, on); }
  bool GetShowFocus() const { return show_focus_; }
  void SetShowFocus(bool on) { Restyle(show_focus_, on); }
  bool GetDrawDefaultFrame() const { return default_frame_; }
  void SetDrawDefaultFrame(bool on) { Restyle(default_frame_, on); }
  bool GetDrawFocusFrame() const { return focus_frame_; }
  void SetDrawFocusFrame(bool on) { Restyle(focus_frame_, on); }
  bool GetShadowFollowsColor() const { return shadow_follows_color_; }
  void SetShadowFollowsColor(bool on) { Restyle(shadow_follows_color_, on); }
  bool GetShadowsUseCustom() const { return custom_shadows_; }
  void SetShadowsUseCustom(bool on) { Restyle(custom_shadows_, on); }
  TColor GetShadowBtnHighlight() const { return shadows_.highlight; }
  void SetShadowBtnHighlight(TColor color) { Restyle(shadows_.highlight, color); }
  TColor GetShadowBtnShadow() const { return shadows_.shadow; }
  void SetShadowBtnShadow(TColor color) { Restyle(shadows_.shadow, color); }
  TColor GetShadowBtnDkShadow() const { return shadows_.dark; }
  void SetShadowBtnDkShadow(TColor color) { Restyle(shadows_.dark, color); }

  // ---- Sounds, by the names of their events ----
  TRef<TElSoundMap> SoundMap;
  TElSoundName DownSound, UpSound, ClickSound, ArrowClickSound;

  TSize PreferredSize() override;
  void Paint() override;
  TCursor CursorAt(TPoint p) override;
  unsigned WantedKeys() const override { return kWantAllKeys; }
  void WMLButtonDblClk(TMouseMessage& m) override;
  void WMRButtonUp(TMouseMessage& m) override;
  void WMKillFocus(TWinControl* next) override;
  void WMSetFocus(TWinControl* previous) override { Invalidate(); }
  void CMFocusChanged(TWinControl* now) override;
  void CMMouseEnter() override;
  void CMMouseLeave() override;
  void CMEnabledChanged() override;
  void CMColorChanged() override;

 protected:
  virtual void DoClick(bool on_arrow);
  virtual void DoLinkClick(const std::string& reference);
  virtual int GetArrowWidth() const;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyUp(int& key, TShiftState shift) override;
  void Notification(TComponent* component, TOperation operation) override;

 private:
  friend class ButtonPainter;
  enum Look { kNormal, kHot, kDown, kDisabled, kLooks };
  enum class Part { None, Body, Arrow };

  template <class T>
  void Refit(T& field, const std::type_identity_t<T>& value) {
    if (Changes(field, value)) ContentChanged();
  }
  void ContentChanged();
  void FollowList(Look look, TImageList* list);
  TSize GlyphSize();
  TSize CaptionSize();
  bool MultiLine() const { return text_.find_first_of("\r\n") != std::string::npos; }
  Part PartAt(TPoint point) const;
  bool LinkAt(TPoint point, std::string& reference) const;
  void Press(Part part);
  void Play(const TElSoundName& sound);
  void UpdateExclusive();
  void Activate();
  void PullDown();

  TElButtonGlyph glyph_;
  std::array<TChangeLink, kLooks> lists_;
  std::unique_ptr<TElHTMLRender> render_;
  TBitmap background_, down_background_;
  TImgFormChangeLink image_form_;
  TRef<TPopupMenu> pull_down_menu_;
  ContentArrangement arrangement_;
  TAlignment alignment_ = taCenter;
  FrameColors shadows_;
  TColor link_color_ = clBlue;
  TFontStyles link_style_ = fsUnderline;
  int group_index_ = 0;
  bool down_ = false, allow_all_up_ = false, use_arrow_ = false, alpha_blended_ = false;
  bool show_glyph_ = true, show_text_ = true, adjust_space_ = true, show_border_ = true, show_focus_ = true;
  bool flat_ = false, thin_frame_ = false, old_styled_ = false, border_over_background_ = false;
  bool default_frame_ = false, focus_frame_ = false, shadow_follows_color_ = true, custom_shadows_ = false;

  TRect text_rect_;
  Part pressed_ = Part::None, hot_ = Part::None;
  bool dragging_ = false;  // the left button went down on the body, and is down still
  bool space_held_ = false;
  unsigned left_when_ = 0;  // the last time that a press on the button has closed the menu
};

class TElPopupButton : public TCustomElPopupButton {
 public:
  using TCustomElPopupButton::TCustomElPopupButton;
};

}  // namespace quillbox::el
