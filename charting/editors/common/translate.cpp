#include "charting/editors/common/translate.h"

#include <cstdlib>

#include "platform/base/ansi.h"
#include "platform/base/text_tools.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {
namespace {

const TStrings* g_table = nullptr;

bool LocaleIsFarEast() {
  const char* setting = std::getenv("LANG");
  const std::string_view language = setting ? setting : "";
  return language.starts_with("ja") || language.starts_with("zh") || language.starts_with("ko");
}

bool CutEnd(std::string& text, std::string_view end) {
  if (!text.ends_with(end)) return false;
  text.resize(text.size() - end.size());
  return true;
}

void MarkHotKey(std::string& text, std::string& used) {
  for (size_t i = 0; i < text.size(); ++i) {
    const char key = UpperCase(text.substr(i, 1))[0];
    if (!(IsDigit(key) || (key >= 'A' && key <= 'Z')) || UpperCase(used).find(key) != std::string::npos) continue;
    used += text[i];
    text.insert(i, "&");
    return;
  }
}

class Translator {
 public:
  void Caption(TControl& control) {
    if (std::string text = control.GetCaption(); PlotTranslateString(text, used_)) control.SetCaption(text);
  }

  void Component(TComponent& component) {
    if (auto* menu = dynamic_cast<TPopupMenu*>(&component)) return MenuItems(menu->Items());
    if (auto* menu = dynamic_cast<TMainMenu*>(&component)) return MenuItems(menu->Items());
    auto* control = dynamic_cast<TControl*>(&component);
    if (!control) return;
    Contents(*control);
    if (std::string hint = control->GetHint(); PlotTranslateString(hint, used_)) control->SetHint(hint);
  }

 private:
  // Whoever owns them.
  void MenuItems(TMenuItem& parent) {
    for (int i = 0; i < parent.Count(); ++i) {
      TMenuItem& item = *parent.Items(i);
      if (std::string text = item.Caption; PlotTranslateString(text, used_)) item.Caption = text;
      MenuItems(item);
    }
  }

  // Labels follow the size of their text by themselves. What the user types is no caption.
  void Contents(TControl& control) {
    if (auto* combo = dynamic_cast<TCustomComboBox*>(&control)) return Items(*combo);
    if (auto* list = dynamic_cast<TListBox*>(&control)) return Items(*list);
    if (dynamic_cast<TCustomEdit*>(&control) || dynamic_cast<TSpinEdit*>(&control)) return;
    if (auto* pages = dynamic_cast<TPageControl*>(&control)) {
      for (int i = 0; i < pages->PageCount(); ++i) Caption(*pages->Pages(i));
      return;
    }
    if (dynamic_cast<TTabSheet*>(&control) || IsInRadioGroup(control)) return;  // done with what holds them
    Caption(control);
    if (auto* group = dynamic_cast<TRadioGroup*>(&control)) Items(*group);
  }

  static bool IsInRadioGroup(const TControl& control) {
    for (const TControl* holder = control.GetParent(); holder; holder = holder->GetParent())
      if (dynamic_cast<const TRadioGroup*>(holder)) return true;
    return false;
  }

  template <class List>
  void Items(List& list) {
    const int selected = list.GetItemIndex();
    TStringList& items = list.Items();
    const bool sorted = items.GetSorted();
    items.SetSorted(false);
    for (int i = 0; i < items.GetCount(); ++i)
      if (std::string text = items[i]; PlotTranslateString(text, used_)) items.Put(i, text);
    const std::string chosen = selected >= 0 ? items[selected] : std::string();
    items.SetSorted(sorted);
    const int wanted = sorted && selected >= 0 ? items.IndexOf(chosen) : selected;
    if (list.GetItemIndex() != wanted) list.SetItemIndex(wanted);
  }

  std::string used_;
};

}  // namespace

void SetPlotTranslationTable(const TStrings* table) { g_table = table; }

std::string PlotStripAmpersand(const std::string& text) {
  const bool far_east = LocaleIsFarEast();
  std::string stripped = text;
  for (size_t i = 0; i < stripped.size(); ++i) {
    if (stripped[i] != '&') continue;
    if (far_east && i > 0 && stripped[i - 1] == '(' && i + 2 < stripped.size() && stripped[i + 2] == ')')
      stripped.erase(--i, 4);
    else
      stripped.erase(i, 1);
  }
  return stripped;
}

bool PlotTranslateString(std::string& text, std::string& used_hot_keys) {
  if (!g_table || text == "?" || text == "%" || text == "0") return false;
  text = std::string(Trimmed(text));
  if (text.empty()) return false;
  const std::string stripped = PlotStripAmpersand(text);
  std::string key = AnsiUpperCase(stripped);
  const bool colon = CutEnd(key, ":");
  const bool ellipsis = CutEnd(key, "...");
  std::string translation = g_table->GetValue(key);
  if (translation.empty()) return false;
  if (stripped != text) MarkHotKey(translation, used_hot_keys);
  text = translation + (ellipsis ? "..." : "") + (colon ? ":" : "");
  return true;
}

std::string Translated(std::string text) {
  std::string used_hot_keys;
  PlotTranslateString(text, used_hot_keys);
  return text;
}

void PlotTranslateControl(TControl& control) {
  if (!g_table) return;
  Translator translator;
  translator.Caption(control);
  // A radio group makes its buttons anew when its items change.
  std::vector<TRef<TComponent>> owned;
  for (int i = 0; i < control.ComponentCount(); ++i) owned.emplace_back(control.Components(i));
  for (const TRef<TComponent>& component : owned)
    if (component) translator.Component(*component);
}

}  // namespace quillbox::chart
