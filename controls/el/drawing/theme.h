#pragma once

#include <string_view>

#include "controls/el/tools/change.h"
#include "platform/ui/controls.h"

// The theme is the look of the platform's own controls, so a themed control and a standard one match.
namespace quillbox::el {

inline constexpr bool ThemesAvailable = true, ThemeActive = true;

enum class ThemeState { Normal = 1, Hot, Pressed, Disabled, Defaulted, Focused };
enum class ThemeResult { Done, NotImplemented };  // the second for a class that the theme does not know

// A class stands for the one part of it that is drawn: "BUTTON" a push button, "COMBOBOX" the button
// that opens a list, "EDIT" a field, "STATUS" the size grip; "GLOBALS" and "WINDOW" are plain ground.
bool ThemeKnows(std::string_view class_name);
ThemeResult DrawThemeBackgroundByClass(std::string_view class_name, TCanvas& canvas, ThemeState state,
                                       const TRect& rect);
ThemeResult DrawThemeTextByClass(std::string_view class_name, TCanvas& canvas, ThemeState state,
                                 std::string_view text, unsigned flags, TRect rect);
ThemeResult GetThemePartSizeByClass(std::string_view class_name, TSize& size);

// Gives any kind of window control the choice between the theme and its classic look.
template <class Control>
class Themed : public Control {
 public:
  using Control::Control;
  bool GetUseXPThemes() const { return use_themes_; }
  virtual void SetUseXPThemes(bool on) {
    if (!Changes(use_themes_, on)) return;
    if (this->HandleAllocated()) WMThemeChanged();
    this->SizeChangedByContent();
  }
  bool IsThemeApplied() const { return use_themes_ && theme_open_; }

  void WMThemeChanged() {
    FreeThemeHandle();
    if (use_themes_) CreateThemeHandle();
    this->Invalidate();
  }
  void CMSysColorChange() override {
    Control::CMSysColorChange();
    if (this->HandleAllocated()) WMThemeChanged();
  }

 protected:
  virtual std::string_view GetThemedClassName() const = 0;
  virtual void CreateThemeHandle() { theme_open_ = ThemeKnows(GetThemedClassName()); }
  virtual void FreeThemeHandle() { theme_open_ = false; }
  void CreateWnd() override {
    if (use_themes_) CreateThemeHandle();
    Control::CreateWnd();
  }
  void DestroyWnd() override {
    Control::DestroyWnd();
    FreeThemeHandle();
  }

  // For setters of what shows.
  template <class T>
  void Restyle(T& field, const std::type_identity_t<T>& value) {
    if (Changes(field, value)) this->Invalidate();
  }

 private:
  bool use_themes_ = true;
  bool theme_open_ = false;  // as long as the window exists
};

using TElXPThemedControl = Themed<TCustomControl>;

}  // namespace quillbox::el
