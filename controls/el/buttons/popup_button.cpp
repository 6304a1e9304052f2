// The popup button's properties, its size and its group.
#include "controls/el/buttons/popup_button.h"

#include <utility>

namespace quillbox::el {

TCustomElPopupButton::TCustomElPopupButton(TComponent* owner, const std::string& caption)
    : TElButtonControl(owner, caption) {
  const auto changed = [this](TObject*) { ContentChanged(); };
  glyph_.OnChange = background_.OnChange = down_background_.OnChange = changed;
  image_form_.OnChange = [this](TObject*) { Invalidate(); };
  for (TChangeLink& link : lists_) link.OnChange = changed;
}

void TCustomElPopupButton::Loaded() {
  TElButtonControl::Loaded();
  SetDown(std::exchange(down_, false));
}

void TCustomElPopupButton::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && !BeingDestroyed()) Invalidate();  // it may have been a list of pictures
  TElButtonControl::Notification(component, operation);
}

void TCustomElPopupButton::ContentChanged() {
  Invalidate();
  SizeChangedByContent();
}

void TCustomElPopupButton::FollowList(Look look, TImageList* list) {
  TChangeLink& link = lists_[look];
  if (link.Sender()) link.Sender()->UnRegisterChanges(link);
  if (list) {
    list->RegisterChanges(link);
    FreeNotification(list);
  }
  ContentChanged();
}

void TCustomElPopupButton::SetImages(TImageList* list) {
  if (!list || (!GetImages() && !Loading())) glyph_.UseImageList = list != nullptr;
  FollowList(kNormal, list);
}

void TCustomElPopupButton::SetPullDownMenu(TPopupMenu* menu) {
  pull_down_menu_ = menu;
  if (!Loading()) DisableAutoPopup = !menu;
}

void TCustomElPopupButton::SetIsHTML(bool on) {
  if (on == GetIsHTML()) return;
  render_ = on ? std::make_unique<TElHTMLRender>() : nullptr;
  if (on) {
    render_->OnImageNeeded = [this](TObject*, const std::string& source, const TBitmap*& image) {
      if (OnImageNeeded) OnImageNeeded(this, source, image);
    };
  }
  ContentChanged();
}

void TCustomElPopupButton::SetImageForm(TCustomElImageForm* form) {
  image_form_.Follow(form);
  Invalidate();
}

void TCustomElPopupButton::SetFlat(bool on) {
  if (on) old_styled_ = false;
  Restyle(flat_, on);
}

void TCustomElPopupButton::SetThinFrame(bool on) {
  if (on) SetOldStyled(false);
  Restyle(thin_frame_, on);
}

void TCustomElPopupButton::CMColorChanged() {
  if (!custom_shadows_) shadows_ = ShadesOf(GetColor());
  TElButtonControl::CMColorChanged();
}

// ---- Size ----

int TCustomElPopupButton::GetArrowWidth() const {
  TSize part{13, 0};
  if (GetUseXPThemes()) GetThemePartSizeByClass("COMBOBOX", part);
  return part.cx;
}

TSize TCustomElPopupButton::GlyphSize() {
  glyph_.Images = GetImages();
  return show_glyph_ ? glyph_.Size() : TSize();
}

TSize TCustomElPopupButton::CaptionSize() {
  if (render_) {
    TElHTMLData& caption = render_->OwnCaption;
    caption.SetBaseFont(Font());
    caption.LinkTextColor = link_color_;
    caption.LinkFontStyle = link_style_;
    render_->ParseCaption(show_text_ ? text_ : std::string());
    return {caption.ExtentWidth, caption.ExtentHeight};
  }
  if (text_.empty() || !show_text_) return {};
  TRect rect;
  Canvas().DrawText(text_, rect, MultiLine() ? dtCalcRect : dtCalcRect | dtSingleLine);
  return {rect.Width(), rect.Height()};
}

// That of a standard button with the same content, so that the two can stand side by side.
TSize TCustomElPopupButton::PreferredSize() {
  constexpr int kLeastWidth = 76, kLeastHeight = 22, kBeside = 12, kAbove = 4, kUsualSpacing = 6;
  const TSize glyph = GlyphSize(), text = CaptionSize();
  const int wanted_spacing = arrangement_.spacing < 0 ? kUsualSpacing : arrangement_.spacing;
  const int spacing = glyph.cx > 0 && text.cx > 0 ? wanted_spacing : 0;
  const bool beside = arrangement_.layout == blGlyphLeft || arrangement_.layout == blGlyphRight;
  const TSize content = beside ? TSize{glyph.cx + spacing + text.cx, std::max(glyph.cy, text.cy)}
                               : TSize{std::max(glyph.cx, text.cx), glyph.cy + spacing + text.cy};
  const int margin = std::max(arrangement_.margin, 0);
  const int width = content.cx + 2 * std::max(kBeside, beside ? margin : 0);
  const int height = content.cy + 2 * std::max(kAbove, beside ? 0 : margin);
  return {std::max(width, text.cx > 0 ? kLeastWidth : 0) + (use_arrow_ ? GetArrowWidth() : 0),
          std::max({height, Font().Metrics().height + 2 * (kAbove + 1), kLeastHeight})};
}

// ---- Staying down ----

ButtonState TCustomElPopupButton::State() const {
  if (!IsEnabledWithParents()) return ButtonState::Disabled;
  if (pressed_ == Part::Arrow) return ButtonState::ArrowPressed;
  if (down_ && !IsSwitch) return ButtonState::Exclusive;
  return down_ || pressed_ == Part::Body ? ButtonState::Down : ButtonState::Up;
}

void TCustomElPopupButton::SetDown(bool down) {
  if (Loading()) {
    down_ = down;
    return;
  }
  const bool can_stay = group_index_ != 0 || IsSwitch;
  if (down_ && can_stay && !allow_all_up_ && !IsSwitch) return;
  if (!Changes(down_, down && can_stay)) return;
  if (pressed_ == Part::None || !down_) Play(down_ ? DownSound : UpSound);
  Invalidate();
  if (down_) UpdateExclusive();
}

void TCustomElPopupButton::SetGroupIndex(int index) {
  if (Changes(group_index_, index)) UpdateExclusive();
}

void TCustomElPopupButton::SetAllowAllUp(bool on) {
  if (Changes(allow_all_up_, on)) UpdateExclusive();
}

void TCustomElPopupButton::UpdateExclusive() {
  if (group_index_ == 0 || !GetParent()) return;
  for (int i = 0; i < GetParent()->ControlCount(); ++i) {
    auto* other = dynamic_cast<TCustomElPopupButton*>(GetParent()->Controls(i));
    if (!other || other == this || other->group_index_ != group_index_) continue;
    other->allow_all_up_ = allow_all_up_;
    if (!down_ || !std::exchange(other->down_, false)) continue;
    other->Play(other->UpSound);
    other->Invalidate();
  }
}

void TCustomElPopupButton::Play(const TElSoundName& sound) {
  if (SoundMap && !sound.empty()) SoundMap->Play(sound);
}

}  // namespace quillbox::el
