#include "wordproc/ui/toolbar/list_boxes.h"

#include <algorithm>
#include <map>

#include "platform/base/numbers.h"
#include "platform/ui/font_kinds.h"
#include "platform/ui/forms.h"
#include "platform/ui/glyph_drawing.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/ui/toolbar/action_texts.h"

namespace quillbox::wp {
namespace {

constexpr int kArrowWidth = 22;
constexpr int kBoxPadding = 12;
constexpr int kMarkWidth = 20;
constexpr int kWidestNames = 130;  // in the closed box
constexpr const char* kTrueTypeMark =
    "P0.4 M2.5 5 L2.5 3.5 L9.5 3.5 L9.5 5 M6 3.5 L6 10.5 M4.5 10.5 L7.5 10.5 "
    "P1 M6.5 8 L6.5 6.5 L13.5 6.5 L13.5 8 M10 6.5 L10 13.5 M8.5 13.5 L11.5 13.5";

struct ListRule {
  TWpSelNr kind;
  int action;  // in the group of lists
};
// In the order of TwpTbListbox.
constexpr ListRule kRules[] = {{TWpSelNr::FontName, 1},        {TWpSelNr::FontSize, 2},
                               {TWpSelNr::FontColor, 3},       {TWpSelNr::BackgroundColor, 4},
                               {TWpSelNr::ParagraphStyle, 84}, {TWpSelNr::ParagraphColor, 10}};

int NumberIn(const std::string& entry, int fallback = 0) { return static_cast<int>(StrToIntDef(entry, fallback)); }
std::string EntryFor(int number) { return " " + IntToStr(number); }

// Those of the editor's collection, then the document's own.
void AddStyleNames(const TWPCustomRtfEditClass& editor, TStrings& names) {
  if (const TWPCustomStyleCollection* collection = editor.GetWPStyleCollection()) {
    for (const std::string& name : collection->StyleNames()) names.Add(name);
  }
  const ParagraphStyles& styles = editor.Engine().Text.Styles;
  for (int number = 1; number <= styles.Count(); ++number) {
    if (names.IndexOf(styles.GetStyleName(number)) < 0) names.Add(styles.GetStyleName(number));
  }
}

}  // namespace

bool IsTrueTypeFont(const std::string& name) {
  static std::map<std::string, bool> known;  // finding out loads the font
  const auto [entry, is_new] = known.try_emplace(name);
  if (is_new) entry->second = IsOutlineFont(TFont(name, 10));
  return entry->second;
}

TWPTBCombo::TWPTBCombo(TWPCustomToolCtrl* tool_bar, TwpTbListbox kind)
    : TComboBox(tool_bar), tool_bar_(*tool_bar), kind_(kind) {
  SetTabStop(false);
  SetDropDownCount(kFixedColors);
  SetSorted(kind == SelFontName);
  UpdateHint();
}

TWpSelNr TWPTBCombo::SelectionKind() const { return kRules[kind_].kind; }

bool TWPTBCombo::ShowsColors() const {
  return kind_ == SelFontColor || kind_ == SelBackgroundColor || kind_ == SelParColor;
}

void TWPTBCombo::UpdateHint() {
  std::string caption, hint;
  ShowHint = WPGetActionText(kListBoxGroup, kRules[kind_].action, caption, hint);
  SetHint(hint);
}

void TWPTBCombo::SetUp(const ListOptions& options) {
  show_font_ = options.ShowFont;
  Items().Clear();
  if (kind_ == SelFontName) {
    names_width_ = 0;
    for (const std::string& name : Screen().Fonts()) {
      if (options.TrueTypeOnly && !IsTrueTypeFont(name)) continue;
      Items().Add(name);
      names_width_ = std::max(names_width_, Font().Metrics().Width(name));
    }
    SetDroppedWidth(names_width_ + kMarkWidth + kArrowWidth);
  }
  if (kind_ == SelFontSize) {
    for (int size = std::max(1, options.FontSizeFrom); size <= options.FontSizeTo; ++size)
      Items().Add(EntryFor(size));
  }
  if (ShowsColors()) Items().Add("0");
  if (shown_.empty() && !Items().Empty()) shown_ = Items()[0];
  ShowAgain();
  SizeChangedByContent();
}

TSize TWPTBCombo::PreferredSize() {
  const FontMetrics& metrics = Font().Metrics();
  int width = metrics.Width("AA");
  if (kind_ == SelFontName) width = kMarkWidth + std::min(names_width_, kWidestNames);
  if (kind_ == SelFontSize) width = metrics.Width(" 888");
  if (kind_ == SelStyle) width = metrics.Width("Heading 10");
  return {width + kBoxPadding + kArrowWidth, TComboBox::PreferredSize().cy};
}

// ---- What the editor reports ----

void TWPTBCombo::ShowValue(const std::string& text, int number) {
  if (ShowsColors() && number >= kColorSlots) return;
  const bool named = kind_ == SelFontName || kind_ == SelStyle;
  shown_ = named ? text : number < 0 ? std::string() : EntryFor(number);
  if (!choosing_) ShowAgain();
}

void TWPTBCombo::ShowAgain() {
  if (shown_.empty())
    SetItemIndex(-1);
  else if (kind_ == SelFontName || kind_ == SelStyle)
    SelectNameItem(shown_);
  else
    SelectNumberItem(NumberIn(shown_));
}

void TWPTBCombo::SelectNameItem(const std::string& name) {
  if (GetText() == name) return;
  const int index = Items().IndexOf(name);
  SetItemIndex(index >= 0 ? index : Items().Add(name));
}

void TWPTBCombo::SelectNumberItem(int number) {
  int index = 0;
  while (index < Items().GetCount() && NumberIn(Items().Text(index)) < number) ++index;
  if (index == Items().GetCount() || NumberIn(Items().Text(index)) != number)
    Items().Insert(index, EntryFor(number));
  if (index != GetItemIndex()) SetItemIndex(index);
}

// ---- What the user chooses ----

int TWPTBCombo::ChosenNumber() const {
  return kind_ == SelStyle ? GetItemIndex() : NumberIn(GetText(), kind_ == SelFontSize ? 1 : 0);
}

void TWPTBCombo::Refill() {
  if (ShowsColors()) tool_bar_.FillColorList(this);
  if (kind_ == SelStyle && tool_bar_.GetRtfEdit()) {
    Items().Clear();
    AddStyleNames(*tool_bar_.GetRtfEdit(), Items());
  }
  ShowAgain();
}

void TWPTBCombo::DropDown() {
  Refill();
  choosing_ = true;
  TComboBox::DropDown();
}

// The list closes before a choice is told, so only afterwards is it known that there was none.
void TWPTBCombo::CloseUp() {
  TComboBox::CloseUp();
  Application().Post(this, [this] {
    if (GetDroppedDown() || !std::exchange(choosing_, false)) return;
    ShowAgain();
    if (OnCancelled) OnCancelled(this);
  });
}

void TWPTBCombo::Click() {
  const int chosen = GetItemIndex();
  ShowAgain();
  if (!std::exchange(choosing_, false) || chosen < 0) return;
  const bool another = chosen != GetItemIndex();
  SetItemIndex(chosen);
  shown_ = GetText();
  if (OnChosen) OnChosen(this, another);
}

// ---- Drawing ----

bool TWPTBCombo::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  if (kind_ != SelFontName && !ShowsColors()) return false;
  canvas.Brush().SetColor(selected ? clHighlight : clWindow);
  canvas.FillRect(rect);
  if (show_font_ && kind_ == SelFontName) canvas.Font().SetName(Items().Text(index));
  if (ShowsColors())
    DrawColorItem(canvas, index, rect.Inflated(-4, -2));
  else
    DrawFontItem(canvas, index, rect, selected ? clHighlightText : clWindowText);
  return true;
}

void TWPTBCombo::PaintWindow(TCanvas& canvas) {
  if (GetItemIndex() < 0) return;
  const TRect field{3, 3, GetWidth() - kArrowWidth, GetHeight() - 3};
  if (ShowsColors())
    DrawColorItem(canvas, GetItemIndex(), {field.left + 2, field.top + 2, field.right, field.bottom - 2});
  if (kind_ != SelFontName || !IsEnabledWithParents()) return;
  canvas.Brush().SetColor(clWindow);
  canvas.FillRect(field);
  DrawFontItem(canvas, GetItemIndex(), field, clWindowText);
}

void TWPTBCombo::DrawFontItem(TCanvas& canvas, int index, const TRect& rect, TColor ink) {
  const std::string& name = Items().Text(index);
  if (IsTrueTypeFont(name)) {
    const TBitmap mark = DrawnGlyph(kTrueTypeMark, SystemMetrics::small_icon, ink);
    canvas.Draw(rect.left + 2, rect.top + (rect.Height() - mark.GetHeight()) / 2, mark);
  }
  canvas.Font().SetColor(ink);
  TRect text{rect.left + kMarkWidth, rect.top, rect.right, rect.bottom};
  canvas.DrawText(name, text, dtSingleLine | dtVCenter | dtNoPrefix);
}

void TWPTBCombo::DrawColorItem(TCanvas& canvas, int index, const TRect& rect) {
  const int number = std::clamp(NumberIn(Items().Text(index)), 0, kColorSlots);
  const bool none = number == 0 && kind_ != SelFontColor;
  canvas.Brush().SetColor(none ? clWindow : tool_bar_.Palette()[static_cast<size_t>(number)].Color);
  canvas.Pen().SetColor(IsEnabledWithParents() ? clBlack : clGrayText);
  canvas.Rectangle(rect);
  if (kind_ != SelParColor) return;
  for (const int third : {1, 2}) {
    const int y = rect.top + rect.Height() * third / 3;
    canvas.MoveTo(rect.left, y);
    canvas.LineTo(rect.right, y);
  }
}

}  // namespace quillbox::wp
