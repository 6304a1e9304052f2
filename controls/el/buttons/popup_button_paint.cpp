#include "controls/el/buttons/popup_button.h"
#include "controls/el/drawing/frames.h"

namespace quillbox::el {

// One painting of a popup button. Its window is buffered, so it draws straight onto the canvas.
class ButtonPainter {
 public:
  explicit ButtonPainter(TCustomElPopupButton& button)
      : button_(button),
        canvas_(button.Canvas()),
        state_(button.State()),
        disabled_(state_ == ButtonState::Disabled),
        pressed_((button.down_ && button.IsSwitch) || state_ == ButtonState::Down ||
                 state_ == ButtonState::Exclusive),
        hot_(button.hot_ != Part::None && !disabled_),
        focused_(button.Focused()),
        body_(button.ClientRect()) {
    arrow_ = body_;
    arrow_.left = body_.right -= button.use_arrow_ ? button.GetArrowWidth() : 0;
  }

  void Paint() {
    if (button_.IsThemeApplied()) {
      PaintThemed();
    } else {
      PaintFace();
      PaintOuterFrame();
      PaintFrame();
      if (button_.use_arrow_) PaintArrow();
    }
    const int frame = !button_.adjust_space_ ? 0 : button_.thin_frame_ ? 1 : 2;
    const TRect inside = body_.Inflated(-frame, -frame);
    PaintContent(inside);
    // The theme shows the focus by its border.
    if (focused_ && button_.show_focus_ && !button_.IsThemeApplied())
      canvas_.DrawFocusRect(inside.Inflated(-2, -2));
  }

 private:
  using Button = TCustomElPopupButton;
  using Part = Button::Part;

  // ---- With the theme ----

  ThemeState BodyState() const {
    if (disabled_) return ThemeState::Disabled;
    if (pressed_) return ThemeState::Pressed;
    if (hot_) return ThemeState::Hot;
    if (focused_) return button_.show_focus_ ? ThemeState::Focused : ThemeState::Defaulted;
    const bool marked = button_.GetDefault() && button_.default_frame_ && button_.TakesEnter();
    return marked ? ThemeState::Defaulted : ThemeState::Normal;
  }

  void PaintThemed() {
    button_.image_form_.PaintBehind(button_, canvas_);
    if (!button_.use_arrow_) {
      DrawThemeBackgroundByClass("BUTTON", canvas_, BodyState(), body_);
      return;
    }
    // Each part loses its round corners on the side where they meet.
    constexpr int kCorner = 4;
    const bool open = state_ == ButtonState::ArrowPressed || state_ == ButtonState::Exclusive;
    const ThemeState arrow_state = disabled_ ? ThemeState::Disabled
                                   : open    ? ThemeState::Pressed
                                   : hot_    ? ThemeState::Hot
                                             : ThemeState::Normal;
    PaintThemedPart(body_, {body_.left, body_.top, body_.right + kCorner, body_.bottom}, BodyState());
    PaintThemedPart(arrow_, {arrow_.left - kCorner, arrow_.top, arrow_.right, arrow_.bottom}, arrow_state);
    FillSolidRect(canvas_, {arrow_.left, arrow_.top + 1, arrow_.left + 1, arrow_.bottom - 1}, clBtnShadow);
    canvas_.DrawFrameControl(arrow_, TFrameControl::ComboArrow, disabled_ ? fcFlat | fcInactive : fcFlat);
  }

  void PaintThemedPart(const TRect& seen, const TRect& drawn, ThemeState state) {
    const SavedCanvas saved(canvas_);
    canvas_.IntersectClipRect(seen);
    DrawThemeBackgroundByClass("BUTTON", canvas_, state, drawn);
  }

  // ---- The classic looks ----

  const TBitmap& FacePicture() const { return pressed_ ? button_.down_background_ : button_.background_; }
  bool HasBorder() const {
    return button_.show_border_ && (FacePicture().Empty() || button_.border_over_background_);
  }
  bool HasDefaultFrame() const { return button_.GetDefault() && button_.default_frame_; }

  void PaintFace() {
    if (button_.GetTransparent()) return;
    if (!button_.image_form_.PaintBehind(button_, canvas_))
      FillSolidRect(canvas_, button_.ClientRect(), button_.GetColor());
    canvas_.StretchDraw(button_.ClientRect(), FacePicture());
  }

  void DrawMoneyFrame(const TRect& rect, bool pressed) {
    const TColor color = pressed ? button_.GetMoneyFlatDownColor()
                         : hot_  ? button_.GetMoneyFlatActiveColor()
                                 : button_.GetMoneyFlatInactiveColor();
    Draw3DRect(canvas_, rect, color, color);
  }

  void DrawFrame(const TRect& rect, bool deep, bool pressed) {
    const TColor face = button_.shadow_follows_color_ ? button_.GetColor() : clBtnFace;
    FrameColors colors = button_.custom_shadows_ ? button_.shadows_ : ShadesOf(face);
    colors.face = face;
    DrawFrameColors(canvas_, rect, colors, {deep, button_.thin_frame_, pressed});
  }

  void PaintOuterFrame() {
    if (!HasDefaultFrame() && !(focused_ && button_.focus_frame_)) return;
    const TColor color = button_.old_styled_ ? cl3DDkShadow : clBtnShadow;
    if (button_.GetMoneyFlat())
      DrawMoneyFrame(body_, pressed_);
    else
      Draw3DRect(canvas_, body_, color, color);
    body_ = body_.Inflated(-1, -1);
  }

  void PaintFrame() {
    if (button_.GetMoneyFlat()) {
      if (button_.flat_ || HasBorder()) DrawMoneyFrame(body_, pressed_);
    } else if (button_.flat_) {
      if (HasBorder() && (pressed_ || hot_ || focused_)) DrawFrame(body_, false, pressed_);
    } else if (HasBorder()) {
      const bool lively = (button_.hot_ == Part::Body || focused_) && !pressed_;
      DrawFrame(body_, (button_.old_styled_ || lively) && !button_.thin_frame_, pressed_);
    }
  }

  void PaintArrow() {
    const TRect rect = HasDefaultFrame() ? arrow_.Inflated(0, -1) : arrow_;
    const bool pressed = state_ == ButtonState::Down || state_ == ButtonState::ArrowPressed;
    const bool framed =
        !button_.flat_ || hot_ || state_ == ButtonState::Exclusive || state_ == ButtonState::ArrowPressed;
    const bool deep =
        (button_.hot_ == Part::Arrow || button_.old_styled_) && !button_.thin_frame_ && !button_.down_;
    if (HasBorder() && button_.GetMoneyFlat())
      DrawMoneyFrame(rect, pressed);
    else if (HasBorder() && framed)
      DrawFrame(rect, deep, pressed);
    DrawArrow(canvas_, ArrowDirection::Down, rect, !disabled_, button_.Font().GetColor());
  }

  // ---- Picture and caption ----

  void PaintContent(const TRect& area) {
    TElButtonGlyph& glyph = button_.glyph_;
    const TSize glyph_size = button_.GlyphSize();
    const Button::Look look = disabled_  ? Button::kDisabled
                              : pressed_ ? Button::kDown
                              : hot_     ? Button::kHot
                                         : Button::kNormal;
    TImageList* own_list = glyph.UseImageList ? button_.lists_[look].Sender() : nullptr;
    if (own_list) glyph.Images = own_list;
    const bool same_picture = glyph.FromImageList() ? glyph.Images == button_.GetImages() : glyph.GetUseIcon();
    const int shift = state_ == ButtonState::Exclusive || (pressed_ && same_picture) ? 1 : 0;

    const ContentPlaces places =
        CalcButtonLayout(area.Offset(shift, shift), glyph_size, button_.CaptionSize(), button_.arrangement_);
    glyph.DrawButtonGlyph(canvas_, places.glyph, own_list ? ButtonState::Up : state_, button_.alpha_blended_);
    button_.text_rect_ = places.text;
    if (!places.text.Empty()) DrawButtonText(places.text, area);
  }

  void DrawButtonText(TRect rect, const TRect& area) {
    if (button_.render_) {
      std::optional<CaptionColors> grey;
      if (disabled_) grey = CaptionColors{clGrayText};
      return button_.render_->PaintCaptionColored(canvas_, {}, rect, grey, clNone);
    }
    const std::string& text = button_.text_;
    const unsigned lines = button_.MultiLine() ? 0 : unsigned{dtSingleLine};
    if (button_.IsThemeApplied() && button_.GetParentFont()) {
      const TAlignment alignment = lines ? taCenter : button_.alignment_;
      const unsigned across = alignment == taCenter ? dtCenter : alignment == taRightJustify ? dtRight : dtLeft;
      DrawThemeTextByClass("BUTTON", canvas_, BodyState(), text, lines | across | dtVCenter, rect);
      return;
    }
    rect.left = std::max(rect.left, area.left);
    rect.right = std::min(rect.right, area.right + 1);
    const unsigned flags = lines | dtCenter | dtVCenter | dtEndEllipsis;
    if (!disabled_) return DrawTypedText(canvas_, rect, text, button_.GetTextDrawType(), flags);
    DrawColoredText(canvas_, rect.Offset(1, 1), text, clBtnHighlight, flags);
    DrawColoredText(canvas_, rect, text, clBtnShadow, flags);
  }

  Button& button_;
  TCanvas& canvas_;
  const ButtonState state_;
  const bool disabled_, pressed_, hot_, focused_;
  TRect body_, arrow_;
};

void TCustomElPopupButton::Paint() { ButtonPainter(*this).Paint(); }

}  // namespace quillbox::el
