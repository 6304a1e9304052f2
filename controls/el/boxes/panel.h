#pragma once

#include <array>
#include <optional>

#include "controls/el/drawing/theme.h"
#include "controls/el/forms/image_form.h"
#include "controls/el/forms/messages.h"

namespace quillbox::el {

enum TElPanelGrabHandleKind { ghkNone, ghkMove, ghkResize, ghkMoveParent };
enum TPanelBevel { bvNone, bvLowered, bvRaised };
enum TTextLayout { tlTop, tlCenter, tlBottom };

// A strip along one edge of a panel. It answers the mouse when it is enabled, and takes room when it is
// visible too.
struct TElPanelGrabHandle {
  bool Enabled = false, Visible = false;
  int Size = 0;
  TElPanelGrabHandleKind Kind = ghkNone;
  TPanelBevel BevelKind = bvNone;
  int Room() const { return Enabled && Visible ? Size : 0; }
  friend bool operator==(const TElPanelGrabHandle&, const TElPanelGrabHandle&) = default;
};

// A panel with a painted background, which the user may move and size.
class TCustomElPanel : public TElXPThemedControl, public TElMessageReceiver {
 public:
  explicit TCustomElPanel(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- Background. With the theme it is the parent's, or the colour. ----
  TBitmap& Background() { return background_; }
  void SetBackground(const TBitmap& picture) { background_ = picture; }
  TElBkGndType GetBackgroundType() const { return type_; }
  virtual void SetBackgroundType(TElBkGndType type);  // one with a picture needs the picture first
  TColor GetGradientStartColor() const { return gradient_.start; }
  void SetGradientStartColor(TColor color) { Restyle(gradient_.start, color); }
  TColor GetGradientEndColor() const { return gradient_.end; }
  void SetGradientEndColor(TColor color) { Restyle(gradient_.end, color); }
  int GetGradientSteps() const { return gradient_.steps; }
  void SetGradientSteps(int steps) { Restyle(gradient_.steps, steps > 0 ? steps : gradient_.steps); }
  TCustomElImageForm* GetImageForm() const { return image_form_.LinkedForm(); }
  virtual void SetImageForm(TCustomElImageForm* form);
  bool GetTransparent() const { return transparent_; }
  virtual void SetTransparent(bool on) { Restyle(transparent_, on); }
  bool GetTransparentXPThemes() const { return transparent_themed_; }
  virtual void SetTransparentXPThemes(bool on) { Restyle(transparent_themed_, on); }
  int GetAlphaLevel() const { return alpha_; }  // how much of its colour lies over what shines through
  void SetAlphaLevel(int level) { Restyle(alpha_, std::clamp(level, 0, kOpaque)); }

  // ---- Content ----
  bool GetOwnerDraw() const { return owner_draw_; }  // OnPaint in place of background and caption
  void SetOwnerDraw(bool on) { Restyle(owner_draw_, on); }
  bool GetAlwaysPaintBackground() const { return always_background_; }
  void SetAlwaysPaintBackground(bool on) { Restyle(always_background_, on); }
  TAlignment GetAlignment() const { return alignment_; }
  void SetAlignment(TAlignment alignment) { Restyle(alignment_, alignment); }
  TTextLayout GetLayout() const { return layout_; }
  void SetLayout(TTextLayout layout) { Restyle(layout_, layout); }

  // ---- Edges ----
  TPanelBevel GetBevelInner() const { return inner_; }
  void SetBevelInner(TPanelBevel bevel) { Reframe(inner_, bevel); }
  TPanelBevel GetBevelOuter() const { return outer_; }
  void SetBevelOuter(TPanelBevel bevel) { Reframe(outer_, bevel); }
  int GetBevelWidth() const { return bevel_width_; }
  void SetBevelWidth(int width) { Reframe(bevel_width_, std::max(width, 1)); }
  int GetBorderWidth() const { return border_width_; }
  void SetBorderWidth(int width) { Reframe(border_width_, std::max(width, 0)); }
  TColor BevelSpaceColor = clBtnFace;
  const TElPanelGrabHandle& GetLeftGrabHandle() const { return handles_[kLeft]; }
  void SetLeftGrabHandle(const TElPanelGrabHandle& handle) { Reframe(handles_[kLeft], handle); }
  const TElPanelGrabHandle& GetRightGrabHandle() const { return handles_[kRight]; }
  void SetRightGrabHandle(const TElPanelGrabHandle& handle) { Reframe(handles_[kRight], handle); }
  const TElPanelGrabHandle& GetTopGrabHandle() const { return handles_[kTop]; }
  void SetTopGrabHandle(const TElPanelGrabHandle& handle) { Reframe(handles_[kTop], handle); }
  const TElPanelGrabHandle& GetBottomGrabHandle() const { return handles_[kBottom]; }
  void SetBottomGrabHandle(const TElPanelGrabHandle& handle) { Reframe(handles_[kBottom], handle); }

  // ---- Moving and sizing ----
  bool GetMovable() const { return movable_; }
  virtual void SetMovable(bool on) { movable_ = on; }
  bool GetResizable() const { return resizable_; }
  void SetResizable(bool on) { Restyle(resizable_, on); }
  bool GetSizeGrip() const { return size_grip_; }
  void SetSizeGrip(bool on) { Restyle(size_grip_, on); }
  // The edges that a drag from this point takes along; all four: the panel moves.
  unsigned GraspedEdges(TPoint point) const;
  bool MouseInPanel() const { return mouse_in_panel_; }
  bool Locked = false;  // is only kept
  TNotifyEvent OnMove, OnPaint, OnMouseEnter, OnMouseLeave;

  TSize PreferredSize() override;
  TSize MinimumSize() override;
  void PaintBackground(TCanvas& canvas) override;
  void Paint() override;
  TCursor CursorAt(TPoint p) override;
  void CMMouseEnter() override { DoMouseEnter(); }
  void CMMouseLeave() override { DoMouseLeave(); }
  bool Receive(const TElMessage& message) override { return RepaintForMessage(*this, message, transparent_); }

 protected:
  virtual void DoMove();
  virtual void DoPaint();
  virtual void DoMouseEnter();
  virtual void DoMouseLeave();
  virtual void AdjustClientRect(TRect& rect) const;  // takes the grab handles away
  virtual void DrawThemedBackground() {}
  virtual TRect GetBackgroundRect() const { return ClientRect(); }
  virtual void BevelsChanged() {}
  std::string_view GetThemedClassName() const override { return "GLOBALS"; }
  void AlignControls(TRect& rect) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  enum Side { kLeft, kRight, kTop, kBottom, kSides };
  // A grab handle as a stream or a store sees it.
  class PublishedHandle : public TPersistent {
   public:
    PublishedHandle(TCustomElPanel& panel, Side side) : panel_(panel), handle_(panel.handles_[side]) {}
    const ClassInfo& Class() const override;
    void Assign(const TPersistent& source) override;

   private:
    template <class Value, Value TElPanelGrabHandle::*member>
    Value Get() const {
      return handle_.*member;
    }
    template <class Value, Value TElPanelGrabHandle::*member>
    void Set(Value value) {
      panel_.Reframe(handle_.*member, value);
    }
    TCustomElPanel& panel_;
    TElPanelGrabHandle& handle_;
  };
  template <Side side>
  PublishedHandle& Published() {
    return published_[side];
  }
  struct Drag {
    TRef<TWinControl> control;  // the panel, or its parent
    unsigned edges;
    TPoint from;  // on the screen
    TRect bounds;
  };
  template <class T>
  void Reframe(T& field, const std::type_identity_t<T>& value) {
    if (Changes(field, value)) FrameChanged();
  }
  void FrameChanged();
  void PictureChanged();
  int FrameWidth() const;
  TSize WithEdges(TSize content) const;
  static TRect Strip(const TRect& rect, int side, int size);
  std::optional<Side> HandleAt(TPoint point) const;
  TRect SizeGripRect() const;
  void BeginMovingParent(TPoint screen);
  void PaintParent(TCanvas& canvas);
  void PaintOwnBackground(TCanvas& canvas);
  void PaintBevel(TRect& rect, TPanelBevel bevel);
  void PaintHandle(const TRect& rect, int side);
  void PaintCaption(TRect rect);

  TBitmap background_;
  TImgFormChangeLink image_form_;
  TElBkGndType type_ = bgtColorFill;
  Gradient gradient_;
  std::array<TElPanelGrabHandle, kSides> handles_;
  PublishedHandle published_[kSides]{{*this, kLeft}, {*this, kRight}, {*this, kTop}, {*this, kBottom}};
  std::optional<Drag> drag_;
  TAlignment alignment_ = taCenter;
  TTextLayout layout_ = tlCenter;
  TPanelBevel inner_ = bvNone, outer_ = bvRaised;
  int alpha_ = 0, bevel_width_ = 1, border_width_ = 0;
  bool transparent_ = false, transparent_themed_ = true, owner_draw_ = false, always_background_ = false;
  bool movable_ = false, resizable_ = false, size_grip_ = false, mouse_in_panel_ = false;
};

class TElPanel : public TCustomElPanel {
 public:
  using TCustomElPanel::TCustomElPanel;
};

}  // namespace quillbox::el
