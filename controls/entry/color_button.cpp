#include "controls/entry/color_button.h"

#include <algorithm>
#include <utility>

#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {
namespace {

constexpr int kArrowPart = 13;
constexpr unsigned kSamePress = 100;  // milliseconds
constexpr const char* kColorsFile = "colors.ini";

}  // namespace

const ClassInfo& TdfsColorButton::Info() {
  using B = TdfsColorButton;
  static const ClassInfo info =
      ClassTable<B>("TdfsColorButton", TCustomControl::Info())
          .ReadOnlyText("Version", Version())
          .Field("ShowColorHints", &B::ShowColorHints, true)
          .Enumeration("Style", {"bsAutoDetect", "bsWin31", "bsNew"}, &B::GetStyle, &B::SetStyle, bsAutoDetect)
          .Field("OtherBtnCaption", &B::OtherBtnCaption, std::string("&Other"))
          .Property("OtherColor", &B::GetOtherColor, &B::SetOtherColor)
          .Field("CycleColors", &B::CycleColors, false)
          .Object("PaletteColors", &B::PaletteColors)
          .Object("CustomColors", &B::CustomColors)
          .Property("Color", &B::GetColor, &B::SetColor, std::int64_t{clBlack})
          .Property("Flat", &B::GetFlat, &B::SetFlat, false)
          .Field("CustomColorsKey", &B::CustomColorsKey, std::string());
  return info;
}
const ClassInfo& TdfsColorButton::Class() const { return Info(); }

TdfsColorButton::TdfsColorButton(TComponent* owner)
    : TCustomControl(owner), palette_colors_(4, 5), custom_colors_(8, 2) {
  control_style_ = csClickEvents | csCaptureMouse | csClickFocus | csTransparent;
  SetTabStop(true);
  InitDefaultColors();
}

TdfsColorButton::~TdfsColorButton() {
  Destroying();
  if (custom_colors_loaded_) SaveCustomColors();
}

void TdfsColorButton::InitDefaultColors() {
  palette_colors_.Assign(DefaultPalette());
  custom_colors_.Fill(clWhite);
  other_color_ = clBtnFace;
}

// ---- The colour ----

void TdfsColorButton::SetColor(TColor color) {
  if (color == color_) return;
  color_ = color;
  color_index_ = palette_colors_.IndexOf(color);
  Invalidate();
  ColorChanged();
}

void TdfsColorButton::SetColorIndex(int index) {
  if (index == color_index_ || index < 0 || index > palette_colors_.Count()) return;
  color_index_ = index;
  color_ = index > 0 ? palette_colors_.GetColorByIndex(index) : other_color_;
  Invalidate();
  ColorChanged();
}

void TdfsColorButton::ColorChanged() {
  if (OnColorChange) OnColorChange(this);
}

// ---- Clicks and the palette ----

void TdfsColorButton::Click() {
  if (skip_click_) return;
  const bool on_arrow = ScreenToClient(GetCursorPos()).x > GetWidth() - kArrowPart;
  if (!CycleColors || on_arrow) return OpenPalette();
  SetColorIndex(color_index_ < palette_colors_.Count() ? color_index_ + 1 : 0);
}

void TdfsColorButton::OpenPalette() {
  if (palette_) return;
  constexpr int width = TDFSColorButtonPalette::kWidth, height = TDFSColorButtonPalette::kHeight;
  auto* palette = new TDFSColorButtonPalette(this);
  const TRect area = Screen().WorkArea();
  TPoint place = ClientToScreen({0, GetHeight()});
  if (place.y + height > area.bottom) place = ClientToScreen({0, -height});
  place.x = std::max(area.left, std::min(place.x, area.right - width));
  palette->SetBounds(place.x, place.y, width, height);
  palette->ShowHint = ShowColorHints;
  palette->SetOtherCaption(OtherBtnCaption);
  palette->PaletteColors().Assign(palette_colors_);
  palette->CustomColors().Assign(custom_colors_);
  palette->CustomColor = other_color_;
  palette->SetSelectedColor(color_);
  palette->OnGetColorHintText = OnGetColorHintText;
  palette->OnColorSelected = [this](TObject*, bool other, TColor color) {
    if (other) other_color_ = color;
    SetColor(color);
  };
  palette->OnPaletteClose = [this](TObject*) { PaletteClosed(); };
  palette_ = palette;
  Invalidate();
  palette->Show();
}

// A press on the button closes the palette by taking the focus away. If it goes on to the button, it must not
// open the palette again; often it does not.
void TdfsColorButton::PaletteClosed() {
  TDFSColorButtonPalette* palette = std::exchange(palette_, nullptr);
  if (!palette || BeingDestroyed()) return;
  if (!palette->KeyClosed() && MouseInside()) left_when_ = GetTickCount();
  custom_colors_.Assign(palette->CustomColors());
  Invalidate();
}

bool TdfsColorButton::MouseInside() const {
  return TRect::Sized(0, 0, GetWidth(), GetHeight()).Contains(ScreenToClient(GetCursorPos()));
}

void TdfsColorButton::Press(bool pressed) {
  if (std::exchange(pressed_, pressed) != pressed) Invalidate();
}

void TdfsColorButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  skip_click_ = GetTickCount() - left_when_ < kSamePress;
  if (button == mbLeft) Press(true);
  TCustomControl::MouseDown(button, shift, x, y);
}

void TdfsColorButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  skip_click_ = false;
  Press(false);
  TCustomControl::MouseUp(button, shift, x, y);
}

void TdfsColorButton::KeyDown(int& key, TShiftState shift) {
  if (key == vkSpace) Press(true);
  const auto life = Life();
  TCustomControl::KeyDown(key, shift);
  if (life.expired() || key != vkReturn) return;
  key = 0;
  Click();
}

void TdfsColorButton::KeyUp(int& key, TShiftState shift) {
  const auto life = Life();
  if (key == vkSpace && pressed_) {
    Press(false);
    Click();
  }
  if (!life.expired()) TCustomControl::KeyUp(key, shift);
}

// ---- Look ----

void TdfsColorButton::SetStyle(TButtonStyle style) {
  if (std::exchange(style_, style) != style) Invalidate();
}

void TdfsColorButton::SetFlat(bool flat) {
  if (std::exchange(flat_, flat) != flat) Invalidate();
}

void TdfsColorButton::CMMouseEnter() {
  Invalidate();
  TCustomControl::CMMouseEnter();
}
void TdfsColorButton::CMMouseLeave() {
  Invalidate();
  TCustomControl::CMMouseLeave();
}
void TdfsColorButton::WMSetFocus(TWinControl* previous) {
  Invalidate();
  TCustomControl::WMSetFocus(previous);
}
void TdfsColorButton::WMKillFocus(TWinControl* next) {
  Press(false);
  Invalidate();
  TCustomControl::WMKillFocus(next);
}

void TdfsColorButton::Paint() {
  TCanvas& canvas = Canvas();
  const bool enabled = IsEnabledWithParents(), focused = Focused(), hot = enabled && MouseInside();
  unsigned state = 0;
  if (pressed_ || palette_) state |= fcPushed;
  if (!enabled) state |= fcInactive;
  if (hot) state |= fcHot;
  if (flat_ && !hot && !focused) state |= fcFlat;
  const TRect button{0, 0, GetWidth(), GetHeight()};
  canvas.DrawFrameControl(button, TFrameControl::PushButton, state);
  if (focused) canvas.DrawFocusRect(button.Inflated(-3, -3));

  const TRect swatch{6, 5, GetWidth() - 16, GetHeight() - 5};
  canvas.Brush().SetColor(color_);
  if (enabled) {
    canvas.FillRect(swatch);
  } else {
    canvas.Brush().SetColor(clGrayText);
    canvas.Brush().SetStyle(bsFDiagonal);
    canvas.FillRect(swatch);
  }
  canvas.Brush().SetColor(enabled ? clWindowFrame : clBtnShadow);
  canvas.FrameRect(swatch);
  canvas.Brush().SetColor(clBtnShadow);
  canvas.FillRect({swatch.right + 3, swatch.top, swatch.right + 4, swatch.bottom});
  const TRect arrow{swatch.right + 4, 0, GetWidth() - 3, GetHeight()};
  canvas.DrawFrameControl(arrow, TFrameControl::ComboArrow, enabled ? fcFlat : fcFlat | fcInactive);
}

// ---- The custom colours in the settings ----

std::string CustomColorsToText(const TColorArrayClass& colors) {
  std::string text;
  for (int x = 1; x <= colors.GetXSize(); ++x)
    for (int y = 1; y <= colors.GetYSize(); ++y)
      text += (text.empty() ? "$" : ",$") + IntToHex(colors.GetColorXY(x, y), 8);
  return text;
}

void TextToCustomColors(const std::string& text, TColorArrayClass& colors) {
  const size_t width = text.find(',');  // of every entry
  if (width == std::string::npos) return;
  size_t at = 0;
  for (int x = 1; x <= colors.GetXSize(); ++x)
    for (int y = 1; y <= colors.GetYSize(); ++y, at += width + 1)
      colors.SetColorXY(
          x, y, at < text.size() ? static_cast<TColor>(StrToIntDef(text.substr(at, width), clWhite)) : clWhite);
}

std::string TdfsColorButton::GetRegistryValueName() const {
  return GetParent() ? GetParent()->GetName() + "." + GetName() : GetName();
}

void TdfsColorButton::Loaded() {
  TCustomControl::Loaded();
  // The palette may have come after the colour. The black that a button begins with is no choice from it.
  if (color_ != clBlack) color_index_ = palette_colors_.IndexOf(color_);
  if (!custom_colors_loaded_) LoadCustomColors();
}

void TdfsColorButton::CreateWnd() {
  TCustomControl::CreateWnd();
  if (!custom_colors_loaded_ && !Loading()) LoadCustomColors();
}

void TdfsColorButton::LoadCustomColors() {
  custom_colors_loaded_ = true;
  registry_value_name_ = GetRegistryValueName();
  if (CustomColorsKey.empty()) return;
  const TIniFile settings(kColorsFile);
  TextToCustomColors(settings.ReadString(CustomColorsKey, registry_value_name_, ""), custom_colors_);
}

void TdfsColorButton::SaveCustomColors() {
  if (CustomColorsKey.empty()) return;
  TIniFile settings(kColorsFile);
  settings.WriteString(CustomColorsKey, registry_value_name_, CustomColorsToText(custom_colors_));
}

}  // namespace quillbox
