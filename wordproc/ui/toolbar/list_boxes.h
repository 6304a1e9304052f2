#pragma once

#include "platform/ui/list_controls.h"
#include "wordproc/ui/base/tool_ctrl.h"

namespace quillbox::wp {

// In the order in which they stand.
enum TwpTbListbox : std::uint8_t {
  SelFontName,
  SelFontSize,
  SelFontColor,
  SelBackgroundColor,
  SelStyle,
  SelParColor,
};
using TwpTbListboxen = EnumSet<TwpTbListbox>;

enum TFontSelChoice : std::uint8_t { fsPrinterFonts, fsScreenFonts };

struct ListOptions {
  int FontSizeFrom = 8;
  int FontSizeTo = 72;
  TFontSelChoice FontChoice = fsPrinterFonts;  // the same here: all fonts of the screen can be printed
  bool TrueTypeOnly = false;
  bool ShowFont = false;  // names are drawn in their own font
};

// A list of a toolbar. It shows what the editor reports; a choice counts only from the open list.
class TWPTBCombo : public TComboBox {
 public:
  TWPTBCombo(TWPCustomToolCtrl* tool_bar, TwpTbListbox kind);

  TwpTbListbox Kind() const { return kind_; }
  TWpSelNr SelectionKind() const;
  void SetUp(const ListOptions& options);
  void UpdateHint();
  void ShowValue(const std::string& text, int number);
  int ChosenNumber() const;

  TEvent<bool /*another entry*/> OnChosen;
  TNotifyEvent OnCancelled;

  void Click() override;
  TSize PreferredSize() override;

 protected:
  void Change() override {}
  void DropDown() override;
  void CloseUp() override;
  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  void PaintWindow(TCanvas& canvas) override;

 private:
  bool ShowsColors() const;
  void Refill();
  void SelectNameItem(const std::string& name);
  void SelectNumberItem(int number);
  void ShowAgain();
  void DrawFontItem(TCanvas& canvas, int index, const TRect& rect, TColor ink);
  void DrawColorItem(TCanvas& canvas, int index, const TRect& rect);

  TWPCustomToolCtrl& tool_bar_;
  TwpTbListbox kind_;
  bool show_font_ = false;
  int names_width_ = 0;
  bool choosing_ = false;  // from dropping down until the choice is known
  std::string shown_;      // what it returns to when nothing is chosen
};

bool IsTrueTypeFont(const std::string& name);

}  // namespace quillbox::wp
