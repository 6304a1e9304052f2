#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/geometry.h"

namespace quillbox {

class TBitmap;

class TMenuItem : public TComponent {
 public:
  explicit TMenuItem(TComponent* owner, const std::string& caption = {});  // "-" is a line
  ~TMenuItem() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  std::string Caption, Hint;
  std::string ShortCut;  // "Ctrl+F"
  std::string Glyph;     // a name of NamedGlyph
  bool Enabled = true, Visible = true, Checked = false;
  bool RadioItem = false;
  int GroupIndex = 0;
  TNotifyEvent OnClick;

  TMenuItem* Add(const std::string& caption, TNotifyEvent on_click = {});
  TMenuItem* AddLine() { return Add("-"); }
  void Add(TMenuItem* item);
  void Insert(int index, TMenuItem* item);
  void Remove(TMenuItem* item);
  void Clear();  // frees the items that it owns
  int Count() const { return static_cast<int>(items_.size()); }
  TMenuItem* Items(int index) const { return items_.at(index); }
  TMenuItem* Parent() const { return parent_; }
  // Runs OnClick when enabled. An item with items of its own is clicked before they
  // show: the place to enable and to tick them.
  virtual void Click();

 private:
  std::vector<TMenuItem*> items_;
  TMenuItem* parent_ = nullptr;
};

class TPopupMenu : public TComponent {
 public:
  explicit TPopupMenu(TComponent* owner);
  TMenuItem& Items() { return root_; }
  TMenuItem* Add(const std::string& caption, TNotifyEvent on_click = {}) {
    return root_.Add(caption, std::move(on_click));
  }
  TMenuItem* AddLine() { return root_.AddLine(); }
  TNotifyEvent OnPopup;  // the place to enable and to tick
  // Shown at a point of the screen; returns the chosen item, or null, when it has
  // closed. The item's OnClick has run by then.
  TMenuItem* Popup(TPoint screen);
  TComponent* PopupComponent = nullptr;  // the control that was clicked

 private:
  TMenuItem root_;
};

class TMainMenu : public TComponent {
 public:
  explicit TMainMenu(TComponent* owner);
  TMenuItem& Items() { return root_; }

 private:
  TMenuItem root_;
};

}  // namespace quillbox
