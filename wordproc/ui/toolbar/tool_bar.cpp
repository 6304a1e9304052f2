// What a toolbar consists of, and where that stands.
#include "wordproc/ui/toolbar/tool_bar.h"

#include <algorithm>
#include <climits>
#include <utility>

#include "platform/ui/forms.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/toolbar/action_texts.h"

namespace quillbox::wp {
namespace {

constexpr size_t kMostIcons = 89;
constexpr int kButtonPadding = 9;
constexpr int kSmallestButton = SystemMetrics::small_icon + 8;
constexpr int kUsualWidth = 300;

}  // namespace

TWPSpeedButton::TWPSpeedButton(TComponent* owner, IconSlot icon) : TSpeedButton(owner), Icon(std::move(icon)) {
  SetGlyph(ToolBarPicture(Icon.name));
  AllowAllUp = Icon.group != kAlignGroup;
}

TWPToolBar::TWPToolBar(TComponent* owner) : TWPCustomToolPanel(owner) {
  RebuildLists();
  RebuildIcons();
  WPContext().WPToolBarList.push_back(this);
}

TWPToolBar::~TWPToolBar() {
  std::erase(WPContext().WPToolBarList, this);
  lists_ = {};
  buttons_.clear();
}

void TWPToolBar::CreateWnd() {
  TWPCustomToolPanel::CreateWnd();
  FollowEditor();
}

void TWPToolBar::SetListBoxes(TwpTbListboxen lists) {
  list_choice_ = lists;
  RebuildLists();
}

void TWPToolBar::SetListOptions(const ListOptions& options) {
  list_options_ = options;
  for (TWPTBCombo* list : lists_) {
    if (list) list->SetUp(options);
  }
}

void TWPToolBar::SetIcons(const IconChoice& icons) {
  icon_choice_ = icons;
  RebuildIcons();
}

void TWPToolBar::AddIcon(const std::string& name, int id, int group, int number) {
  if (buttons_.size() >= kMostIcons) return;
  added_icons_.push_back({name, id, group, number});
  RebuildIcons();
}

void TWPToolBar::UsePreviewIcons() {
  IconChoice icons = icon_choice_;
  icons.Action = {SelExit,   SelPrint,   SelPrintSetup, SelFitWidth, SelFitHeight,
                  SelZoomIn, SelZoomOut, SelNextPage,   SelPriorPage};
  icons.Status = {};
  icons.Database = {};
  icons.Edit = {};
  SetListBoxes({});
  SetIcons(icons);
}

void TWPToolBar::SetLook(const Look& look) {
  look_ = look;
  DressButtons();
}

void TWPToolBar::CMFontChanged() {
  TWPCustomToolPanel::CMFontChanged();
  DressButtons();
}

void TWPToolBar::RebuildLists() {
  for (size_t i = 0; i < lists_.size(); ++i) {
    const auto kind = static_cast<TwpTbListbox>(i);
    if (!list_choice_.Has(kind) && lists_[i]) std::exchange(lists_[i], nullptr)->Free();
    if (!list_choice_.Has(kind) || lists_[i]) continue;
    auto* list = lists_[i] = new TWPTBCombo(this, kind);
    list->SetParent(this);
    list->SetUp(list_options_);
    list->OnChosen = [this, list](TObject*, bool another) { ListChosen(*list, another); };
    list->OnCancelled = [this](TObject*) { FocusEditor(); };
  }
  SizeChangedByContent();
}

void TWPToolBar::RebuildIcons() {
  std::vector<IconSlot> icons;
  for (const TTbBtnSty& row : icon_choice_.Rows()) icons.push_back({row.name, 0, row.group, row.number});
  icons.insert(icons.end(), added_icons_.begin(), added_icons_.end());
  icons.resize(std::min(icons.size(), kMostIcons));

  DisableAlign();
  std::vector<TWPSpeedButton*> old = std::exchange(buttons_, {});
  for (const IconSlot& icon : icons) {
    const auto kept = std::find_if(old.begin(), old.end(), [&](auto* button) { return button->Icon == icon; });
    const bool is_new = kept == old.end();
    auto* button = is_new ? new TWPSpeedButton(this, icon) : *kept;
    if (!is_new) old.erase(kept);
    buttons_.push_back(button);
    // Alignments exclude each other; every other icon is a group of its own.
    button->GroupIndex = icon.group + (icon.group == kAlignGroup ? 0 : static_cast<int>(buttons_.size()));
    if (!is_new) continue;
    button->SetParent(this);
    button->SetDown(ActionOf(icon.group, icon.number) == wpaLeft);
    button->OnClick = [this, button](TObject*) { IconClicked(*button); };
  }
  for (TWPSpeedButton* button : old) button->Free();
  EnableAlign();
  UpdateHints();
  DressButtons();
}

void TWPToolBar::DressButtons() {
  const int automatic = std::max(std::abs(Font().GetHeight()) + kButtonPadding, kSmallestButton);
  for (TWPSpeedButton* button : buttons_) {
    button->Flat = look_.FlatButtons;
    button->Side = look_.ButtonHeight > 0 ? look_.ButtonHeight : automatic;
  }
  SizeChangedByContent();
  Realign();
  Invalidate();
}

void TWPToolBar::UpdateHints() {
  for (TWPTBCombo* list : lists_) {
    if (list) list->UpdateHint();
  }
  for (TWPSpeedButton* button : buttons_) {
    std::string caption, hint;
    if (WPGetActionText(button->Icon.group, button->Icon.number, caption, hint)) button->SetHint(hint);
  }
}

// Lists, icons, and then what others have put on it.
std::vector<TControl*> TWPToolBar::FlowingControls() const {
  std::vector<TControl*> controls;
  std::copy_if(lists_.begin(), lists_.end(), std::back_inserter(controls), [](auto* list) { return list; });
  controls.insert(controls.end(), buttons_.begin(), buttons_.end());
  for (int i = 0; i < ControlCount(); ++i) {
    if (Controls(i)->Owner() != this && Controls(i)->GetAlign() == alNone) controls.push_back(Controls(i));
  }
  std::erase_if(controls, [](const TControl* control) { return !control->GetVisible(); });
  return controls;
}

Flow TWPToolBar::Arrange(int width) const {
  std::vector<FlowItem> items;
  for (TControl* control : FlowingControls()) {
    const auto* button = dynamic_cast<const TSpeedButton*>(control);
    const bool sized = control->Owner() != this && control->GetWidth() > 0 && control->GetHeight() > 0;
    items.push_back({sized ? TSize{control->GetWidth(), control->GetHeight()} : control->PreferredSize(),
                     button ? button->GroupIndex & 0xFF00 : 0});
  }
  const int border = GetBevels().Width * (GetBevels().Outer == esNone ? 1 : 2);
  return ArrangeInRows(items, {width, border, look_.WidthBetweenGroups, look_.KeepGroupsTogether});
}

void TWPToolBar::AlignControls(TRect& rect) {
  TWPCustomToolPanel::AlignControls(rect);  // they have their sizes afterwards
  const std::vector<TControl*> controls = FlowingControls();
  const Flow flow = Arrange(GetWidth());
  for (size_t i = 0; i < controls.size(); ++i)
    controls[i]->SetBounds(flow.places[i].x, flow.places[i].y, controls[i]->GetWidth(), controls[i]->GetHeight());
}

TSize TWPToolBar::PreferredSize() { return {kUsualWidth, Arrange(INT_MAX).size.cy}; }
TSize TWPToolBar::MinimumSize() { return {Arrange(0).size.cx, PreferredSize().cy}; }

}  // namespace quillbox::wp
