#include "controls/entry/notebook.h"

#include <algorithm>

#include "controls/entry/entry_classes.h"
#include "platform/base/properties.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/font_kinds.h"

namespace quillbox {

// ---- A page ----

namespace {

TOvcNotebook& NotebookOf(TComponent* owner) {
  if (auto* notebook = dynamic_cast<TOvcNotebook*>(owner)) return *notebook;
  throw EInvalidOperation("A tab page can only stand on a notebook");
}

PropertyInfo AlwaysZero(std::string name) {
  PropertyInfo property;
  property.name = std::move(name);
  property.get = [](const TPersistent&) -> PropertyValue { return std::int64_t{0}; };
  property.set = [](TPersistent&, const PropertyValue&) {};
  property.in_streams = false;
  return property;
}

}  // namespace

const ClassInfo& TOvcTabPage::Info() {
  static const ClassInfo info =
      ClassTable<TOvcTabPage>("TOvcTabPage", TOvcCollectibleControl::Info())
          .Add(AlwaysZero("Cursor"))  // the notebook has them
          .Add(AlwaysZero("TabOrder"))
          .Property("PageVisible", &TOvcTabPage::GetPageVisible, &TOvcTabPage::SetPageVisible, true)
          .Property("TabColor", &TOvcTabPage::GetTabColor, &TOvcTabPage::SetTabColor, std::int64_t{clBtnFace})
          .Property("TextColor", &TOvcTabPage::GetTextColor, &TOvcTabPage::SetTextColor, std::int64_t{clBtnText});
  return info;
}
const ClassInfo& TOvcTabPage::Class() const { return Info(); }

TOvcTabPage::TOvcTabPage(TComponent* notebook) : TOvcCollectibleControl(notebook), notebook_(NotebookOf(notebook)) {
  SetVisible(false);
  SetParent(&notebook_);
  JoinCollection();
}

TOvcTabPage::~TOvcTabPage() { Destroying(); }

void TOvcTabPage::SetPageVisible(bool visible) {
  if (visible == page_visible_) return;
  page_visible_ = visible;
  notebook_.TabsChanged();
}

void TOvcTabPage::SetTabColor(TColor color) {
  if (color == tab_color_) return;
  tab_color_ = color;
  notebook_.TakeTabColor();
  notebook_.InvalidateRect(TabBounds);
}

void TOvcTabPage::SetTextColor(TColor color) {
  if (color == text_color_) return;
  text_color_ = color;
  notebook_.InvalidateRect(TabBounds);
}

void TOvcTabPage::CMTextChanged() {
  notebook_.TabsChanged();
  if (Collection()) Collection()->Changed();
}

void TOvcTabPage::CMEnabledChanged() {
  TOvcCollectibleControl::CMEnabledChanged();
  notebook_.Invalidate();
}

void TOvcTabPage::CMFontChanged() {
  TOvcCollectibleControl::CMFontChanged();
  notebook_.RequireTurnable(Font());
  notebook_.TabsChanged();
}

// ---- The notebook ----

const ClassInfo& TOvcNotebook::Info() {
  using N = TOvcNotebook;
  static const ClassInfo info =
      ClassTable<N>("TOvcNotebook", TOvcCustomControlEx::Info())
          .Object("ActiveTabFont", &N::ActiveTabFont)
          .StoredIf([](const N& n) { return n.own_active_font_; })
          .Property("ConserveResources", &N::GetConserveResources, &N::SetConserveResources, false)
          .Property("DefaultPageIndex", &N::GetDefaultPageIndex, &N::SetDefaultPageIndex, std::int64_t{0})
          .Property("HighlightColor", &N::GetHighlightColor, &N::SetHighlightColor, std::int64_t{clBtnHighlight})
          .Property("OldStyle", &N::GetOldStyle, &N::SetOldStyle, false)
          .Property("PageIndex", &N::GetPageIndex, &N::SetPageIndex)
          .NeverStored()
          .Property("PageUsesTabColor", &N::GetPageUsesTabColor, &N::SetPageUsesTabColor, true)
          .Property("ShadowColor", &N::GetShadowColor, &N::SetShadowColor, std::int64_t{clBtnShadow})
          .Property("ShadowedText", &N::GetShadowedText, &N::SetShadowedText, false)
          .Property("TabHeight", &N::GetTabHeight, &N::SetTabHeight)
          .Property("TabAutoHeight", &N::GetTabAutoHeight, &N::SetTabAutoHeight, true)
          .Enumeration("TabOrientation", {"toTop", "toRight", "toBottom", "toLeft"}, &N::GetTabOrientation,
                       &N::SetTabOrientation, toTop)
          .Property("TabRowCount", &N::GetTabRowCount, &N::SetTabRowCount, std::int64_t{0})
          .Property("TextShadowColor", &N::GetTextShadowColor, &N::SetTextShadowColor, std::int64_t{clBtnShadow})
          .Property("TabUseDefaultColor", &N::GetTabUseDefaultColor, &N::SetTabUseDefaultColor, true)
          .Property("UseActiveTabFont", &N::GetUseActiveTabFont, &N::SetUseActiveTabFont, true);
  return info;
}
const ClassInfo& TOvcNotebook::Class() const { return Info(); }

TOvcNotebook::TOvcNotebook(TComponent* owner) : TOvcCustomControlEx(owner), pages_(*this, TOvcTabPage::Info()) {
  RegisterEntryClasses();  // its pages and what stands on them may come from a stream
  control_style_ = csClickEvents | csCaptureMouse | csTransparent | csGrows;
  SetTabStop(true);
  SetParentColor(false);
  SetMinSize(20, 0);
  active_tab_font_.Assign(Font());
  active_tab_font_.OnChange = [this](TObject*) {
    own_active_font_ = true;
    TabsChanged();
  };
  pages_.OnChanged = [this](TObject*) { PagesChanged(); };
}

TOvcNotebook::~TOvcNotebook() {
  Destroying();
  pages_.OnChanged = nullptr;
  pages_.Clear();
}

void TOvcNotebook::Loaded() {
  TOvcCustomControlEx::Loaded();
  SetDefaultPageIndex(default_page_index_);
  TabsChanged();
}

// ---- Pages ----

TOvcTabPage* TOvcNotebook::AddPage(const std::string& caption) {
  auto* page = new TOvcTabPage(this);
  page->SetCaption(caption);
  return page;
}

TOvcTabPage* TOvcNotebook::GetPage(int index) const {
  return index >= 0 && index < PageCount() ? static_cast<TOvcTabPage*>(pages_.Item(index)) : nullptr;
}

bool TOvcNotebook::IsPageSelectable(int index) const {
  const TOvcTabPage* page = GetPage(index);
  return page && page->GetEnabled() && page->GetPageVisible();
}

int TOvcNotebook::NextSelectablePage(int index) const {
  const int count = PageCount();
  if (index < 0 || index >= count) index = count - 1;
  for (int step = 1; step < count; ++step) {
    if (const int next = (index + step) % count; IsPageSelectable(next)) return next;
  }
  return -1;
}

int TOvcNotebook::PreviousSelectablePage(int index) const {
  const int count = PageCount();
  if (index < 0 || index >= count) index = 0;
  for (int step = 1; step < count; ++step) {
    if (const int next = (index + count - step) % count; IsPageSelectable(next)) return next;
  }
  return -1;
}

// One has come, gone or moved: the shown page stays, or its neighbour takes its place.
void TOvcNotebook::PagesChanged() {
  if (BeingDestroyed() || Loading()) return;
  int shown = PageCount() - 1;
  while (shown >= 0 && !GetPage(shown)->GetVisible()) --shown;
  if (shown >= 0)
    page_index_ = shown;
  else if (PageCount() > 0)
    ShowPage(std::clamp(page_index_, 0, PageCount() - 1));
  TabsChanged();
}

void TOvcNotebook::SetDefaultPageIndex(int index) {
  default_page_index_ = index;
  if (Loading() || HandleAllocated() || !GetPage(index)) return;
  ShowPage(index);
  PlaceTabs();
}

// The new page comes before the old one goes, so that nothing else shines through.
void TOvcNotebook::ShowPage(int index) {
  TOvcTabPage& page = *GetPage(index);
  DisableAlign();
  page.BringToFront();
  page.SetVisible(true);
  for (int i = 0; i < PageCount(); ++i)
    if (i != index) HidePage(*GetPage(i));
  EnableAlign();
  page_index_ = index;
  SetHint(page.GetHint());
  TakeTabColor();
}

void TOvcNotebook::HidePage(TOvcTabPage& page) {
  page.SetVisible(false);
  if (conserve_resources_ && page.HandleAllocated()) page.DestroyWnd();
}

// Whatever has the focus on the old page is left for good; its exit may raise and so
// keep the page.
void TOvcNotebook::LeavePage() {
  TForm* form = ParentForm();
  TWinControl* active = form ? form->GetActiveControl() : nullptr;
  if (!active || active == this || !ContainsControl(active)) return;
  if (CanFocus())
    SetFocus();
  else
    form->SetActiveControl(nullptr);
}

void TOvcNotebook::SetPageIndex(int index) {
  if (Loading()) {
    page_index_ = index;
    return;
  }
  if (!IsPageSelectable(index)) throw EInvalidPageIndex();
  if (index == page_index_ || changing_page_) return;

  const TRef<TOvcNotebook> alive(this);
  {
    changing_page_ = true;
    const ScopeExit changed([&] {
      if (alive) changing_page_ = false;
    });
    bool allow = true;
    if (OnPageChange) OnPageChange(this, index, allow);
    if (!alive || !allow) return;
    LeavePage();
    if (!alive) return;
    if (!IsPageSelectable(index)) throw EInvalidPageIndex();  // a handler has taken it away
    ShowPage(index);
    PlaceTabs();
    Invalidate();
  }
  if (OnPageChanged) OnPageChanged(this, page_index_);
}

void TOvcNotebook::SetConserveResources(bool on) {
  conserve_resources_ = on;
  if (!on || Loading()) return;
  for (int i = 0; i < PageCount(); ++i)
    if (i != page_index_) HidePage(*GetPage(i));
}

// ---- Tabs and their look ----

bool TOvcNotebook::CanTurn(const TFont& font) const { return IsOutlineFont(font); }

void TOvcNotebook::RequireTurnable(TFont& font) {
  const std::string substitute = "Arial";
  if (!Upright() || Loading() || font.GetName() == substitute || CanTurn(font)) return;
  font.SetName(substitute);
  throw EInvalidTabFont();
}

void TOvcNotebook::SetTabOrientation(TOvcTabOrientation orientation) {
  if (orientation == orientation_) return;
  if ((orientation == toLeft || orientation == toRight) && !Loading()) {
    bool turnable = CanTurn(Font()) && (!use_active_tab_font_ || CanTurn(active_tab_font_));
    for (int i = 0; i < PageCount(); ++i) turnable = turnable && CanTurn(GetPage(i)->Font());
    if (!turnable) throw EInvalidTabFont();
  }
  orientation_ = orientation;
  if (Upright())
    SetMinSize(0, 20);
  else
    SetMinSize(20, 0);
  TabsChanged();
}

void TOvcNotebook::SetTabHeight(int height) {
  if (height == tab_height_ || height < 0) return;
  tab_height_ = height;
  if (!Loading()) tab_auto_height_ = false;
  TabsChanged();
}

void TOvcNotebook::SetTabAutoHeight(bool on) {
  tab_auto_height_ = on;
  if (on) TabsChanged();
}

void TOvcNotebook::SetTabRowCount(int rows) {
  if (!Loading() && (rows < 0 || rows > PageCount())) return;
  tab_row_count_ = rows;
  TabsChanged();
}

void TOvcNotebook::SetOldStyle(bool on) {
  old_style_ = on;
  TabsChanged();
}

void TOvcNotebook::SetUseActiveTabFont(bool on) {
  use_active_tab_font_ = on;
  TabsChanged();
}

template <class T>
void TOvcNotebook::SetLook(T& field, T value) {
  if (field == value) return;
  field = value;
  Invalidate();
}

void TOvcNotebook::SetHighlightColor(TColor color) { SetLook(highlight_color_, color); }
void TOvcNotebook::SetShadowColor(TColor color) { SetLook(shadow_color_, color); }
void TOvcNotebook::SetTextShadowColor(TColor color) { SetLook(text_shadow_color_, color); }
void TOvcNotebook::SetShadowedText(bool on) { SetLook(shadowed_text_, on); }

void TOvcNotebook::SetPageUsesTabColor(bool on) {
  SetLook(page_uses_tab_color_, on);
  TakeTabColor();
}

void TOvcNotebook::SetTabUseDefaultColor(bool on) {
  tab_use_default_color_ = on;
  if (!on || Loading()) return;
  for (int i = 0; i < PageCount(); ++i) GetPage(i)->SetTabColor(GetColor());
}

void TOvcNotebook::TakeTabColor() {
  const TOvcTabPage* page = GetPage(page_index_);
  if (!page_uses_tab_color_ || !page || taking_color_) return;
  taking_color_ = true;
  SetColor(page->GetTabColor());
  taking_color_ = false;
}

void TOvcNotebook::CMColorChanged() {
  TOvcCustomControlEx::CMColorChanged();
  if (Loading() || taking_color_) return;
  page_uses_tab_color_ = false;
  if (!tab_use_default_color_) return;
  for (int i = 0; i < PageCount(); ++i) GetPage(i)->SetTabColor(GetColor());
}

void TOvcNotebook::CMFontChanged() {
  TOvcCustomControlEx::CMFontChanged();
  RequireTurnable(Font());
  if (!own_active_font_) {
    active_tab_font_.Assign(Font());
    own_active_font_ = false;
  }
  TabsChanged();
}

void TOvcNotebook::CMEnabledChanged() {
  TOvcCustomControlEx::CMEnabledChanged();
  Invalidate();
}

}  // namespace quillbox
