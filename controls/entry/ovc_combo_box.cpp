#include "controls/entry/ovc_combo_box.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "controls/entry/entry_errors.h"
#include "platform/base/collation.h"
#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"

namespace quillbox {

// ---- Recent items ----

void TOvcMRUList::Add(const std::string& text, TObject* object) {
  if (const int index = items_.IndexOf(text); index >= 0) {
    items_.Move(index, 0);
    return;
  }
  items_.InsertObject(0, text, object);
  Shrink();
}

void TOvcMRUList::Shrink() {
  while (items_.GetCount() > MaxItems) items_.Delete(items_.GetCount() - 1);
}

const ClassInfo& TOvcHTColors::Info() {
  static const ClassInfo info = ClassTable<TOvcHTColors>("TOvcHTColors", TPersistent::Info())
                                    .Field("Highlight", &TOvcHTColors::Highlight, std::int64_t{clBtnHighlight})
                                    .Field("Shadow", &TOvcHTColors::Shadow, std::int64_t{clBtnShadow});
  return info;
}
const ClassInfo& TOvcHTColors::Class() const { return Info(); }

void TOvcHTColors::Assign(const TPersistent& source) {
  if (dynamic_cast<const TOvcHTColors*>(&source))
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

// ---- The combo box ----

const ClassInfo& TOvcBaseComboBox::Info() {
  using C = TOvcBaseComboBox;
  static const ClassInfo info =
      ClassTable<C>("TOvcBaseComboBox", TWinControl::Info())
          .ReadOnlyText("About", kEntryControlsVersion)
          .Field("AutoSearch", &C::AutoSearch, true)
          .Object("Borders", &C::Borders)
          .Add(Reference<C, TOvcController>("Controller", &C::GetController, &C::SetController))
          .Property("Ctl3D", &C::GetCtl3D, &C::SetCtl3D, true)
          .Property("DropDownCount", &C::GetDropDownCount, &C::SetDropDownCount, std::int64_t{12})
          .Property("DroppedWidth", &C::GetDroppedWidth, &C::SetDroppedWidth, std::int64_t{-1})
          .Property("HotTrack", &C::GetHotTrack, &C::SetHotTrack, false)
          .Property("HotTrackBorder", &C::GetHotTrackBorder, &C::SetHotTrackBorder, true)
          .Object("HotTrackColors", &C::HotTrackColors)
          .Property("ItemHeight", &C::GetItemHeight, &C::SetItemHeight)
          .Property("KeyDelay", &C::GetKeyDelay, &C::SetKeyDelay, std::int64_t{500})
          .Object("LabelInfo", &C::LabelInfo)
          .Field("MaxLength", &C::MaxLength, std::int64_t{0})
          .Property("MRUListColor", &C::GetMRUListColor, &C::SetMRUListColor, std::int64_t{clWindow})
          .Property("MRUListCount", &C::GetMRUListCount, &C::SetMRUListCount, std::int64_t{3})
          .Enumeration("Style", {"ocsDropDown", "ocsDropDownList"}, &C::GetStyle, &C::SetStyle, ocsDropDown)
          .Property("Sorted", &C::GetSorted, &C::SetSorted, false)
          .Object<TStringList>("Items", &C::Items)
          .Property("Text", &C::GetText, &C::SetText, std::string());  // one of the items
  return info;
}
const ClassInfo& TOvcBaseComboBox::Class() const { return Info(); }

const ClassInfo& TOvcComboBox::Info() {
  static const ClassInfo info = ClassTable<TOvcComboBox>("TOvcComboBox", TOvcBaseComboBox::Info());
  return info;
}
const ClassInfo& TOvcComboBox::Class() const { return Info(); }

TOvcBaseComboBox::TOvcBaseComboBox(TComponent* owner, TOvcComboStyle style)
    : TCustomComboBox(owner, style == ocsDropDown ? csDropDown : csDropDownList),
      label_info_(*this),
      style_(style) {
  item_height_ = Font().Metrics().height;
  for (TOvcBorder* border :
       {&borders_.LeftBorder(), &borders_.RightBorder(), &borders_.TopBorder(), &borders_.BottomBorder()})
    border->OnChange = [this](TObject*) { BordersChanged(); };
}

TOvcBaseComboBox::~TOvcBaseComboBox() {
  Destroying();
  StopCompleting();
}

void TOvcBaseComboBox::SetController(TOvcController* controller) {
  StopCompleting();
  controller_ = controller;
}

TOvcController* TOvcBaseComboBox::GetController() const {
  return controller_ ? controller_.Get() : LocateFormController(NearestParentForm(this));
}

void TOvcBaseComboBox::CreateWnd() {
  if (!GetController() && !Loading()) throw ENoControllerAssigned();
  TCustomComboBox::CreateWnd();
}

void TOvcBaseComboBox::Notification(TComponent* component, TOperation operation) {
  TCustomComboBox::Notification(component, operation);
  if (operation == TOperation::Removed) label_info_.ComponentRemoved(component);
}

void TOvcBaseComboBox::SetStyle(TOvcComboStyle style) {
  style_ = style;
  TCustomComboBox::SetStyle(style == ocsDropDown ? csDropDown : csDropDownList);
}

void TOvcBaseComboBox::SetDroppedWidth(int pixels) {
  dropped_width_ = pixels;
  TCustomComboBox::SetDroppedWidth(pixels < 0 ? 0 : pixels);
}

void TOvcBaseComboBox::SetKeyDelay(int milliseconds) {
  if (milliseconds >= 0) key_delay_ = milliseconds;
}

// ---- Choosing. The recent items stand at the top of the list, the newest first ----

void TOvcBaseComboBox::SetMRUListCount(int count) {
  if (!Loading()) {
    RemoveRecent();
    mru_.Clear();
    SetSorted(GetSorted());
  }
  mru_.MaxItems = mru_list_count_ = count;
}

void TOvcBaseComboBox::SetMRUListColor(TColor color) { mru_list_color_ = color; }

// None when the program has filled the list anew since.
int TOvcBaseComboBox::RecentCount() const {
  const int count = static_cast<int>(recent_.size());
  const TStringList& items = const_cast<TOvcBaseComboBox*>(this)->Items();
  for (int i = 0; i < count; ++i)
    if (i >= items.GetCount() || items.Text(i) != recent_[i]) return 0;
  return count;
}

void TOvcBaseComboBox::RemoveRecent() {
  for (int i = RecentCount(); i > 0; --i) Items().Delete(0);
  recent_.clear();
}

void TOvcBaseComboBox::SetSorted(bool sorted) {
  sorted_below_recent_ = sorted && RecentCount() > 0;
  Items().SetSorted(sorted && !sorted_below_recent_);
  SortOrdinaryItems();
}

void TOvcBaseComboBox::SortOrdinaryItems() {
  if (!sorted_below_recent_) return;
  TStringList& items = Items();
  const int first = RecentCount(), chosen = GetItemIndex();
  std::vector<int> order(static_cast<size_t>(items.GetCount() - first));
  std::iota(order.begin(), order.end(), first);
  std::stable_sort(order.begin(), order.end(),
                   [&](int a, int b) { return AnsiCompareText(items.Text(a), items.Text(b)) < 0; });
  if (std::is_sorted(order.begin(), order.end())) return;
  TStringList old;
  old.Assign(items);
  items.BeginUpdate();
  for (int i = 0; i < static_cast<int>(order.size()); ++i) {
    items.Put(first + i, old.Text(order[i]));
    items.PutObject(first + i, old.GetObject(order[i]));
  }
  items.EndUpdate();
  if (chosen >= first)
    SetItemIndex(first + static_cast<int>(std::find(order.begin(), order.end(), chosen) - order.begin()));
}

void TOvcBaseComboBox::TakeOver(int index) {
  if (index < 0 || index >= Items().GetCount() || mru_list_count_ <= 0) return;
  sorted_below_recent_ = GetSorted();
  Items().SetSorted(false);  // the recent ones have their own order
  const std::string text = Items()[index];
  TObject* object = Items().GetObject(index);
  const int count = mru_.Count();
  mru_.Add(text, object);
  if (mru_.Count() == count) return;
  if (RecentCount() == 0) recent_.clear();
  recent_.insert(recent_.begin(), text);
  Items().InsertObject(0, text, object);
}

void TOvcBaseComboBox::SelectionChanged() {
  if (mru_list_count_ > 0) {
    const std::string text = GetText();
    Items().BeginUpdate();
    RemoveRecent();
    mru_.Shrink();
    for (int i = 0; i < mru_.Count(); ++i) {
      Items().InsertObject(i, mru_.Items()[i], mru_.Items().GetObject(i));
      recent_.push_back(mru_.Items()[i]);
    }
    Items().EndUpdate();
    int index = mru_.Count();
    while (index < Items().GetCount() && !AnsiSameText(Items().Text(index), text)) ++index;
    if (index < Items().GetCount())
      SetItemIndex(index);
    else if (style_ == ocsDropDownList)
      SetItemIndex(-1);
    else
      SetText(text);
  }
  if (OnSelectionChange) OnSelectionChange(this);
}

void TOvcBaseComboBox::DropDown() {
  dropped_ = true;
  SortOrdinaryItems();
  TCustomComboBox::DropDown();
}

// The choice that closes the list is told right after its closing.
void TOvcBaseComboBox::CloseUp() {
  dropped_ = false;
  chosen_in_list_ = true;
  Application().Post(this, [this] { chosen_in_list_ = false; });
  TCustomComboBox::CloseUp();
}

void TOvcBaseComboBox::Click() {
  const bool chosen = std::exchange(chosen_in_list_, false);
  const auto life = Life();
  if (chosen) TakeOver(GetItemIndex());
  TCustomComboBox::Click();
  if (chosen && !life.expired()) SelectionChanged();
}

// ---- Typing ----

void TOvcBaseComboBox::KeyPress(char& key) {
  TCustomComboBox::KeyPress(key);
  const bool full = MaxLength > 0 && std::ssize(GetText()) - GetSelLength() >= MaxLength;
  if (full && style_ == ocsDropDown && static_cast<unsigned char>(key) >= ' ') key = 0;
}

void TOvcBaseComboBox::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  SortOrdinaryItems();
  last_was_backspace_ = key == vkBack;
  if (key == vkReturn) {
    if (!Complete()) {
      Beep();
    } else {
      TakeOver(GetItemIndex());
      TCustomComboBox::Click();
      if (life.expired()) return;
      SelectionChanged();
      if (life.expired()) return;
      Select(0, static_cast<int>(GetText().size()));
    }
  } else if (key == vkEscape) {
    SetItemIndex(0);
    Change();
  } else if (AutoSearch && key >= vkSpace && !(key >= vkPageUp && key <= 47) && !(key >= vkF1 && key <= 135) &&
             key != 144 && key != 145) {
    CompleteLater();
  }
  if (!life.expired()) TCustomComboBox::KeyDown(key, shift);
}

void TOvcBaseComboBox::CompleteLater() {
  StopCompleting();
  completing_at_ = GetController();
  if (!completing_at_) return;
  completing_ =
      completing_at_->TimerPool().RegisterOneShotTrigger(key_delay_, [this](TObject*, int, unsigned, int) {
        completing_ = -1;
        if (last_was_backspace_) return;
        const int caret = GetSelStart();
        if (!Complete()) return;
        const auto life = Life();
        SelectionChanged();
        if (!life.expired()) Select(caret, static_cast<int>(GetText().size()) - caret);
      });
}

void TOvcBaseComboBox::StopCompleting() {
  if (completing_ >= 0 && completing_at_) completing_at_->TimerPool().UnregisterTrigger(completing_);
  completing_ = -1;
}

bool TOvcBaseComboBox::Complete() {
  const std::string typed = GetText();
  if (typed.empty()) return false;
  for (int i = RecentCount(); i < Items().GetCount(); ++i) {
    const std::string& item = Items().Text(i);
    if (item.size() < typed.size() || !AnsiSameText(item.substr(0, typed.size()), typed)) continue;
    SetItemIndex(i);
    return true;
  }
  return false;
}

// ---- Focus and mouse ----

void TOvcBaseComboBox::WMSetFocus(TWinControl* previous) {
  TCustomComboBox::WMSetFocus(previous);
  Application().Post(this, [this] {
    if (AfterEnter) AfterEnter(this);
  });
}

void TOvcBaseComboBox::WMKillFocus(TWinControl* next) {
  TCustomComboBox::WMKillFocus(next);
  if (!dropped_) TakeOver(GetItemIndex());
  Application().Post(this, [this] {
    if (AfterExit) AfterExit(this);
  });
}

void TOvcBaseComboBox::CMMouseEnter() {
  mouse_inside_ = true;
  if (hot_track_) Invalidate();
  TCustomComboBox::CMMouseEnter();
}

void TOvcBaseComboBox::CMMouseLeave() {
  mouse_inside_ = false;
  if (hot_track_) Invalidate();
  TCustomComboBox::CMMouseLeave();
}

// ---- The attached label ----

void TOvcBaseComboBox::SetBounds(int left, int top, int width, int height) {
  TCustomComboBox::SetBounds(left, top, width, height);
  if (HandleAllocated()) label_info_.ControlMoved();
}

void TOvcBaseComboBox::CMVisibleChanged() {
  TCustomComboBox::CMVisibleChanged();
  label_info_.ControlShownOrHidden();
}

}  // namespace quillbox
