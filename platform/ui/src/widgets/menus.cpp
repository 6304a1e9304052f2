#include "platform/ui/menus.h"

#include "platform/base/ansi.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"
#include "platform/ui/short_cuts.h"
#include "platform/ui/src/widgets/menu_widgets.h"
#include "platform/ui/src/windows/form_host.h"

namespace quillbox {

const ClassInfo& TMenuItem::Info() {
  static const ClassInfo info = ClassTable<TMenuItem>("TMenuItem", TComponent::Info());
  return info;
}
const ClassInfo& TMenuItem::Class() const { return Info(); }

TMenuItem::TMenuItem(TComponent* owner, const std::string& caption) : TComponent(owner), Caption(caption) {}

TMenuItem::~TMenuItem() {
  if (parent_) parent_->Remove(this);
  for (TMenuItem* item : items_) item->parent_ = nullptr;
}

TMenuItem* TMenuItem::Add(const std::string& caption, TNotifyEvent on_click) {
  auto* item = new TMenuItem(this, caption);
  item->OnClick = std::move(on_click);
  Add(item);
  return item;
}

void TMenuItem::Add(TMenuItem* item) { Insert(Count(), item); }

void TMenuItem::Insert(int index, TMenuItem* item) {
  if (item->parent_) item->parent_->Remove(item);
  items_.insert(items_.begin() + std::clamp(index, 0, Count()), item);
  item->parent_ = this;
}

void TMenuItem::Remove(TMenuItem* item) {
  if (std::erase(items_, item)) item->parent_ = nullptr;
}

void TMenuItem::Click() {
  if (Enabled && OnClick) OnClick(this);
}

TPopupMenu::TPopupMenu(TComponent* owner, std::unique_ptr<TMenuItem> root)
    : TComponent(owner), root_(root ? std::move(root) : std::make_unique<TMenuItem>(nullptr)) {}

TMainMenu::TMainMenu(TComponent* owner, std::unique_ptr<TMenuItem> root)
    : TComponent(owner), root_(root ? std::move(root) : std::make_unique<TMenuItem>(nullptr)) {}

namespace {

// A menu is made when it opens, from the items as they are then.
void Fill(MenuWidget& menu, TMenuItem& parent, const std::function<void(TMenuItem*)>& chosen) {
  menu.clear();
  menu.ShowItemsOf(parent);
  menu.setToolTipsVisible(false);
  for (TMenuItem* item : parent.ShownItems()) {
    if (!item->Visible) continue;
    if (item->Caption == "-") {
      Bind(*menu.addSeparator(), *item);
      continue;
    }
    QString text = ToQString(item->Caption);
    if (!item->ShortCut.empty() && !item->OwnerDraw()) text += QLatin1Char('\t') + ToQString(item->ShortCut);
    QAction* action = nullptr;
    if (item->Count() > 0) {
      auto* sub = new MenuWidget(text, &menu);
      const TRef<TMenuItem> alive(item);
      QObject::connect(sub, &QMenu::aboutToShow, sub, [sub, alive, chosen] {
        Guarded([&] {
          if (alive) alive->Click();  // the place to enable and to tick
          if (alive) Fill(*sub, *alive, chosen);
        });
      });
      action = menu.addMenu(sub);
    } else {
      action = menu.addAction(text);
      action->setCheckable(item->Checked || item->RadioItem);
      action->setChecked(item->Checked);
      if (item->RadioItem) {
        auto* group = new QActionGroup(action);
        group->addAction(action);
        action->setChecked(item->Checked);
      }
      const TRef<TMenuItem> alive(item);
      QObject::connect(action, &QAction::triggered, &menu, [alive, chosen] { chosen(alive.Get()); });
    }
    Bind(*action, *item);
    action->setEnabled(item->Enabled);
    if (!item->Glyph.empty())
      action->setIcon(ToQIcon(NamedGlyph(item->Glyph), NamedGlyph(item->Glyph, 16, clHighlightText)));
  }
  menu.BreakIntoColumns();
}

// "Ctrl+Shift+F4", "Del", "Ctrl++"
bool IsShortCut(const std::string& text, int key, TShiftState shift) {
  TShiftState wanted;
  size_t at = 0;
  const auto take = [&](const char* name) {
    const size_t size = std::string_view(name).size();
    if (UpperCase(text.substr(at, size)) != name) return false;
    at += size;
    return true;
  };
  for (bool more = true; more;) {
    more = true;
    if (take("CTRL+"))
      wanted.ctrl = true;
    else if (take("SHIFT+"))
      wanted.shift = true;
    else if (take("ALT+"))
      wanted.alt = true;
    else
      more = false;
  }
  if (wanted.ctrl != shift.ctrl || wanted.shift != shift.shift || wanted.alt != shift.alt) return false;
  const std::string name = UpperCase(text.substr(at));
  if (name.size() == 1) {
    const char c = name[0];
    if (c == '+') return key == 187 || key == vkAdd;
    if (c == '-') return key == vkMinus || key == vkSubtract;
    return key == c;
  }
  if (name.size() > 1 && name[0] == 'F' && IsDigit(name[1])) return key == vkF1 - 1 + std::atoi(name.c_str() + 1);
  static const std::pair<const char*, int> names[] = {
      {"DEL", vkDelete}, {"DELETE", vkDelete}, {"INS", vkInsert},    {"INSERT", vkInsert}, {"ENTER", vkReturn},
      {"ESC", vkEscape}, {"SPACE", vkSpace},   {"BKSP", vkBack},     {"TAB", vkTab},       {"HOME", vkHome},
      {"END", vkEnd},    {"PGUP", vkPageUp},   {"PGDN", vkPageDown}, {"LEFT", vkLeft},     {"RIGHT", vkRight},
      {"UP", vkUp},      {"DOWN", vkDown}};
  for (const auto& [known, code] : names)
    if (name == known) return key == code;
  return false;
}

// The items on the way to the one with this key, outermost first.
bool FindByKey(TMenuItem& parent, int key, TShiftState shift, std::vector<TRef<TMenuItem>>& way) {
  for (TMenuItem* item : parent.ShownItems()) {
    way.push_back(item);
    if (!item->ShortCut.empty() && IsShortCut(item->ShortCut, key, shift)) return true;
    if (FindByKey(*item, key, shift, way)) return true;
    way.pop_back();
  }
  return false;
}

}  // namespace

// ---- Shown at a point ----

TMenuItem* TPopupMenu::Popup(TPoint screen) {
  const auto life = Life();
  if (OnPopup) OnPopup(this);
  if (life.expired()) return nullptr;
  MenuWidget menu({}, nullptr);
  TRef<TMenuItem> picked;
  Fill(menu, *root_, [&picked](TMenuItem* item) { picked = item; });
  const Manner manner = PopupManner();
  menu.right_button_chooses = manner.right_button_chooses;
  screen.x -= menu.sizeHint().width() * manner.left_of_point / 100;
  menu.wanted_top = screen.y;
  menu.animation = manner.animation;
  menu.exec(ToQPoint(screen));
  if (!picked) return nullptr;
  picked->Click();
  return picked.Get();
}

// ---- The bar of a window ----

void TForm::SetMenu(TMainMenu* menu) {
  menu_ = menu;
  if (!HandleAllocated()) return;
  auto* host = static_cast<FormHost*>(ControlAccess::Widget(*this));
  host->SetMenuBar(menu ? new MenuBarWidget : nullptr);
  ControlAccess::ShowMenuBar(*this);
  const auto children = ControlAccess::AllInOrder(*this);
  for (TControl* child : children)
    if (auto* window = dynamic_cast<TWinControl*>(child)) ControlAccess::PlaceNative(*window);
  Realign();
}

// Brings the bar up to the items: called when the program is idle, so that changed
// captions and states show by themselves.
void ControlAccess::ShowMenuBar(TForm& form) {
  auto* host = static_cast<FormHost*>(Widget(form));
  auto* bar = static_cast<MenuBarWidget*>(host ? host->MenuBar() : nullptr);
  if (!bar || !form.menu_ || QApplication::activePopupWidget()) return;
  TMenuItem& root = form.menu_->Items();
  const QList<QAction*> actions = bar->actions();
  const std::vector<TMenuItem*> items = root.ShownItems();
  const int count = static_cast<int>(items.size());
  const bool revised = std::exchange(bar->revision, form.menu_->Revision) != form.menu_->Revision;
  bool same = actions.size() == count && !revised;
  for (int i = 0; same && i < count; ++i) same = ItemOf(actions[i]) == items[i];
  if (!same) {
    bar->clear();
    for (QMenu* old : bar->findChildren<QMenu*>(Qt::FindDirectChildrenOnly)) old->deleteLater();
    bar->ShowItemsOf(root);
    bar->setLayoutDirection(form.menu_->RightToLeft ? Qt::RightToLeft : Qt::LeftToRight);
    for (int i = 0; i < count; ++i) {
      const TRef<TMenuItem> item(items[i]);
      auto* menu = new MenuWidget({}, bar);
      Bind(*bar->addMenu(menu), *item);
      const auto chosen = [](TMenuItem* picked) {
        Guarded([&] {
          if (picked) picked->Click();
        });
      };
      QObject::connect(menu, &QMenu::aboutToShow, menu, [menu, item, chosen] {
        Guarded([&] {
          if (item) item->Click();
          if (item) Fill(*menu, *item, chosen);
        });
      });
    }
  }
  for (int i = 0; i < count; ++i) {
    QAction* action = bar->actions()[i];
    const TMenuItem* item = items[i];
    if (const QString text = ToQString(item->Caption); action->text() != text) action->setText(text);
    if (action->isVisible() != item->Visible) action->setVisible(item->Visible);
    if (action->isEnabled() != item->Enabled) action->setEnabled(item->Enabled);
  }
  if (same || bar->height() == bar->sizeHint().height()) return;
  bar->resize(bar->width(), bar->sizeHint().height());
  for (TControl* child : AllInOrder(form))
    if (auto* window = dynamic_cast<TWinControl*>(child)) PlaceNative(*window);
  form.Realign();
}

// ---- Shortcuts ----

namespace {

std::vector<std::pair<TRef<TForm>, TRef<TPopupMenu>>> g_followed;

bool RunShortCut(TMenuItem& root, int key, TShiftState shift, int searches_left = 8) {
  std::vector<TRef<TMenuItem>> way;
  if (!FindByKey(root, key, shift, way)) return false;
  const TRef<TMenuItem> alive(&root);
  // Opening the menus on the way would have enabled or disabled it, or given its key to another.
  for (size_t i = 0; i + 1 < way.size(); ++i) {
    if (way[i]) way[i]->Click();
    if (!way[i] || !way[i]->Enabled) return false;
  }
  if (!way.back() || !IsShortCut(way.back()->ShortCut, key, shift))
    return alive && searches_left > 0 && RunShortCut(root, key, shift, searches_left - 1);
  if (!way.back()->Enabled) return false;
  way.back()->Click();
  return true;
}

}  // namespace

void FollowShortCuts(TForm& form, TPopupMenu& menu) {
  std::erase_if(g_followed, [](const auto& pair) { return !pair.first || !pair.second; });
  g_followed.emplace_back(&form, &menu);
}

bool ControlAccess::MenuKey(TForm& form, int key, TShiftState shift) {
  if (form.menu_ && RunShortCut(form.menu_->Items(), key, shift)) return true;
  const auto followed = g_followed;  // a handler may make or free menus
  for (const auto& [window, menu] : followed)
    if (window == &form && menu && RunShortCut(menu->Items(), key, shift)) return true;
  return false;
}

}  // namespace quillbox
