#include "controls/grid/entry/edit_button.h"

#include <algorithm>
#include <utility>

#include "controls/grid/painting/cell_glyphs.h"
#include "platform/base/reference_property.h"
#include "platform/ui/menus.h"

namespace quillbox {
namespace {
constexpr int kLeastButtonWidth = 15, kButtonSize = 18;
constexpr TSize kFirstHolderSize{20, 25};
}  // namespace

// ---- The button ----

const ClassInfo& TAdvSpeedButton::Info() {
  using T = TAdvSpeedButton;
  static const ClassInfo info = ClassTable<T>("TAdvSpeedButton", TControl::Info())
                                    .Object<TBitmap>("Glyph", &T::Glyph)
                                    .Property("NumGlyphs", &T::GetNumGlyphs, &T::SetNumGlyphs, std::int64_t{1})
                                    .Field("IsWinXP", &T::IsWinXP, false)
                                    .Field("Flat", &T::Flat, false);
  return info;
}
const ClassInfo& TAdvSpeedButton::Class() const { return Info(); }

TAdvSpeedButton::TAdvSpeedButton(TComponent* owner) : TSpeedButton(owner) {
  Flat = false;
  glyph_.OnChange = [this](TObject*) { Invalidate(); };
}

void TAdvSpeedButton::SetNumGlyphs(int count) {
  images_ = std::clamp(count, 1, 4);
  Invalidate();
}

void TAdvSpeedButton::Paint() {
  TCanvas& canvas = Canvas();
  const bool down = pressed_ || down_;
  TRect rect = ClientRect();
  if (Flat && !IsWinXP) {
    canvas.Brush().SetColor(clBtnFace);
    canvas.FillRect(rect);
    canvas.DrawEdge(rect, down ? esNone : esRaised, down ? esLowered : esNone);
  } else {
    const unsigned state = down ? unsigned{fcPushed} : IsWinXP && hot_ ? unsigned{fcHot} : 0u;
    canvas.DrawFrameControl(rect, TFrameControl::PushButton, state);
  }
  const int push = down ? 1 : 0;
  DrawTransparentGlyph(canvas, glyph_, std::max(0, GetWidth() - glyph_.GetWidth()) / 2 + push,
                       std::max(0, GetHeight() - glyph_.GetHeight()) / 2 + push);
  TRect text = TRect::Sized(push, push, GetWidth(), GetHeight());
  canvas.Font().SetColor(clBtnText);
  canvas.DrawText(GetCaption(), text, dtSingleLine | dtCenter | dtVCenter | dtNoPrefix);
}

// ---- Its window ----

const ClassInfo& TAsgEditButton::Info() {
  using T = TAsgEditButton;
  static const ClassInfo info = ClassTable<T>("TAsgEditButton", TCustomControl::Info())
                                    .Object<TBitmap>("Glyph", &T::Glyph)
                                    .Property("ButtonCaption", &T::GetButtonCaption, &T::SetButtonCaption)
                                    .Property("NumGlyphs", &T::GetNumGlyphs, &T::SetNumGlyphs, std::int64_t{1})
                                    .Property("Flat", &T::GetFlat, &T::SetFlat, false)
                                    .Add(ReferenceField("FocusControl", &T::FocusControl));
  return info;
}
const ClassInfo& TAsgEditButton::Class() const { return Info(); }

TAsgEditButton::TAsgEditButton(TComponent* owner) : TCustomControl(owner), button_(new TAdvSpeedButton(this)) {
  button_->SetParent(this);
  button_->SetCursor(crArrow);
  button_->OnMouseDown = [this](TObject*, TMouseButton button, TShiftState, int, int) { held_ = button == mbLeft; };
  button_->OnMouseUp = [this](TObject*, TMouseButton button, TShiftState, int, int) {
    if (button == mbLeft && std::exchange(held_, false)) Released();
  };
  TAsgEditButton::SetBounds(0, 0, kFirstHolderSize.cx, kFirstHolderSize.cy);
}

void TAsgEditButton::Released() {
  const TRef<TControl> alive(this);
  if (OnClick) OnClick(this);
  if (!alive || (FocusControl && FocusControl->GetTabStop() && FocusControl->FocusIfPossible())) return;
  if (GetTabStop()) FocusIfPossible();
}

void TAsgEditButton::SetBounds(int left, int top, int width, int height) {
  width = std::max(width, kLeastButtonWidth);
  TCustomControl::SetBounds(left, top, width, height);
  button_->SetBounds(0, 0, width, height);
}

// ---- The edit ----

const ClassInfo& TAsgEditBtn::Info() {
  using T = TAsgEditBtn;
  static const ClassInfo info =
      ClassTable<T>("TAsgEditBtn", TWinControl::Info())
          .Property("Caption", &T::GetCaption, &T::SetCaption)
          .NeverStored()
          .Property("Text", &T::GetText, &T::SetText, std::string("0"))
          .Property("ReadOnly", &T::GetReadOnly, &T::SetReadOnly, false)
          .Field("AutoSelect", &T::AutoSelect, true)
          .Property("ButtonWidth", &T::GetButtonWidth, &T::SetButtonWidth, std::int64_t{kButtonSize})
          .Property("ButtonCaption", &T::GetButtonCaption, &T::SetButtonCaption)
          .Object<TBitmap>("Glyph", &T::Glyph)
          .Field("EditorEnabled", &T::EditorEnabled, true)
          .Property("RightAlign", &T::GetRightAlign, &T::SetRightAlign, false)
          .Property("IsWinXP", &T::GetIsWinXP, &T::SetIsWinXP, false);
  return info;
}
const ClassInfo& TAsgEditBtn::Class() const { return Info(); }

TAsgEditBtn::TAsgEditBtn(TComponent* owner) : TEdit(owner, "0"), holder_(new TAsgEditButton(this)) {
  holder_->SetBounds(0, 0, kButtonSize, kButtonSize);
  holder_->SetParent(this);
  holder_->FocusControl = this;
  holder_->OnClick = [this](TObject* sender) { ClickBtn(sender); };
}

void TAsgEditBtn::SetButtonWidth(int width) {
  holder_->SetWidth(width);
  SetEditRect();
}

void TAsgEditBtn::SetRightAlign(bool on) {
  right_align_ = on;
  SetAlignment(on ? taRightJustify : taLeftJustify);
}

void TAsgEditBtn::ClickBtn(TObject* sender) {
  if (OnClickBtn) OnClickBtn(sender);
}

void TAsgEditBtn::SetBounds(int left, int top, int width, int height) {
  const int text = Font().Metrics().height;
  TEdit::SetBounds(left, top, width, std::max(height, text + std::min(text, TFont().Metrics().height) / 4));
  SetEditRect();
}

void TAsgEditBtn::SetEditRect() {
  holder_->SetBounds(GetWidth() - GetButtonWidth() - 1, 1, GetButtonWidth(), std::max(0, GetHeight() - 2));
  SetTextMargin(GetButtonWidth() + 1);
}

void TAsgEditBtn::KeyDown(int& key, TShiftState shift) {
  TEdit::KeyDown(key, shift);
  if (key == vkDelete && !EditorEnabled) key = 0;
  if (key != vkF4 || shift.alt) return;
  key = 0;
  ClickBtn(this);
}

void TAsgEditBtn::WMChar(TKeyMessage& m) {
  const bool writes = m.key >= ' ' || m.key == vkBack;
  if (EditorEnabled || !writes) TEdit::WMChar(m);
}

void TAsgEditBtn::CutToClipboard() {
  if (EditorEnabled) TEdit::CutToClipboard();
}

void TAsgEditBtn::PasteFromClipboard() {
  if (EditorEnabled) TEdit::PasteFromClipboard();
}

void TAsgEditBtn::DoEnter() {
  if (AutoSelect && !CurrentShift().left) SelectAll();
  TEdit::DoEnter();
}

// ---- With a unit ----

const ClassInfo& TAsgUnitEditBtn::Info() {
  using T = TAsgUnitEditBtn;
  static const ClassInfo info =
      ClassTable<T>("TAsgUnitEditBtn", TAsgEditBtn::Info())
          .Property("RightAlign", &T::GetRightAlign, &T::SetRightAlign, true)
          .Object("Units", &T::Units)
          .Property("UnitID", &T::GetUnitID, &T::SetUnitID)
          .Property("UnitSpace", &T::GetUnitSpace, &T::SetUnitSpace, std::int64_t{kUnitSpace});
  return info;
}
const ClassInfo& TAsgUnitEditBtn::Class() const { return Info(); }

TAsgUnitEditBtn::TAsgUnitEditBtn(TComponent* owner) : TAsgEditBtn(owner), unit_(new TPanel(this)) {
  unit_->Alignment = taLeftJustify;
  unit_->SetParent(this);
  SetRightAlign(true);
}

void TAsgUnitEditBtn::SetUnitID(const std::string& unit) {
  unit_->SetCaption(unit);
  unit_->Invalidate();
  SetEditRect();
}

void TAsgUnitEditBtn::SetUnitSpace(int pixels) {
  unit_space_ = pixels;
  SetEditRect();
}

void TAsgUnitEditBtn::SetEditRect() {
  TAsgEditBtn::SetEditRect();
  const int space = std::max(unit_space_, std::min(Font().Metrics().Width(GetUnitID()) + 6, GetWidth() / 2));
  unit_->SetBounds(ButtonHolder().GetLeft() - space, 1, space, ButtonHolder().GetHeight());
  SetTextMargin(GetButtonWidth() + 1 + space);
}

void TAsgUnitEditBtn::ClickBtn(TObject*) {
  if (Units.Empty()) return;
  TPopupMenu menu(nullptr);
  const TRef<TAsgUnitEditBtn> self(this);
  for (int i = 0; i < Units.GetCount(); ++i) {
    menu.Add(Units.Text(i), [self, unit = Units.Text(i)](TObject*) {
      if (self) self->SetUnitID(unit);
    });
  }
  menu.Popup(ClientToScreen({ClientWidth() - kLeastButtonWidth, ClientHeight()}));
}

}  // namespace quillbox
