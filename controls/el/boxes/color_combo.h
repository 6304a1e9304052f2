#pragma once

#include "controls/el/boxes/advanced_combo_box.h"
#include "platform/ui/dialogs.h"

namespace quillbox::el {

enum : unsigned { ccoNoColor = 1, cco4BitColors = 2, ccoSystemColors = 4, ccoCustomChoice = 8, ccoShowNames = 16 };
using TColorComboOptions = unsigned;
inline constexpr TColorComboOptions kAllColorOptions =
    ccoNoColor | cco4BitColors | ccoSystemColors | ccoCustomChoice | ccoShowNames;
using TTranslateColorNameEvent = TEvent<TColor, std::string&>;

// A list of colours, and at its end a way to any other.
class TElColorCombo : public TElAdvancedComboBox {
 public:
  explicit TElColorCombo(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Loaded() override;

  TColor GetSelectedColor() const { return selected_; }
  void SetSelectedColor(TColor color);  // refused when it is not listed and there is no custom choice
  TColorComboOptions GetOptions() const { return options_; }
  void SetOptions(TColorComboOptions options);
  TColorDialogOptions DialogOptions = cdFullOpen;
  TNotifyEvent OnDialogHelp;  // its button, with cdShowHelp
  TTranslateColorNameEvent OnTranslateColorName;
  TEvent<TStrings&> OnAddColors;  // add what ColorToString gives

 protected:
  virtual void TranslateColorName(TColor color, std::string& name);
  virtual void AddExtraColors(TStrings& items);
  void CreateWnd() override;
  void Change() override;
  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  int ItemHeight() const override;

 private:
  TStringList& IgnoredItems() { return ignored_items_; }
  void FillColorList();
  bool IsCustom(int index);
  TColor ColorAt(int index);
  int IndexFor(TColor color);
  void DrawSwatch(TCanvas& canvas, const TRect& rect, TColor color);
  TColor selected_ = clLime;
  TColorComboOptions options_ = kAllColorOptions;
  bool in_dialog_ = false;
  // What a stream says of these is taken and has no effect: list, height, choice and style are the box's own.
  TStringList ignored_items_;
  int ignored_height_ = 0, ignored_index_ = -1, ignored_style_ = 0;
  bool ignored_transparent_ = false;
};

}  // namespace quillbox::el
