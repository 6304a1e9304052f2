#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/component.h"
#include "platform/base/geometry.h"

namespace quillbox {

class TBitmap;
class TCanvas;
class TMenuItem;

enum TMenuBreak { mbNone, mbBreak, mbBarBreak };  // an item begins a column; the last with a line before it
// The ways in which a menu unrolls when it opens.
enum : unsigned { maLeftToRight = 1, maRightToLeft = 2, maTopToBottom = 4, maBottomToTop = 8 };
using TMenuAnimation = unsigned;

// Draws the items of a menu in place of the standard look, and may answer the keys typed in it.
class TMenuOwnerDraw {
 public:
  struct State {
    bool selected = false;
    bool hot = false;  // in the bar: under the pointer, but not open
  };
  struct CharAnswer {
    enum class Action { Ignore, Close, Execute, Select };
    Action action = Action::Ignore;
    TMenuItem* item = nullptr;
  };
  virtual TMenuBreak GetBreak() const = 0;
  virtual TSize Measure(TCanvas& canvas) = 0;
  virtual void Draw(TCanvas& canvas, const TRect& rect, State state) = 0;
  virtual CharAnswer MenuChar(char character, const TMenuItem* highlighted) = 0;  // among its own items
  virtual void Help() = 0;                                                        // F1 while it is highlighted

 protected:
  ~TMenuOwnerDraw() = default;
};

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

  virtual TMenuItem* Add(const std::string& caption, TNotifyEvent on_click = {});
  TMenuItem* AddLine() { return Add("-"); }
  void Add(TMenuItem* item);
  virtual void Insert(int index, TMenuItem* item);
  virtual void Remove(TMenuItem* item);
  int Count() const { return static_cast<int>(items_.size()); }
  TMenuItem* Items(int index) const { return items_.at(index); }
  TMenuItem* Parent() const { return parent_; }
  // Runs OnClick when enabled. An item with items of its own is clicked before they
  // show: the place to enable and to tick them.
  virtual void Click();
  // Its own items, or what merging with another menu has made of them.
  virtual std::vector<TMenuItem*> ShownItems() const { return items_; }
  virtual TMenuOwnerDraw* OwnerDraw() { return nullptr; }

 private:
  std::vector<TMenuItem*> items_;
  TMenuItem* parent_ = nullptr;
};

class TPopupMenu : public TComponent {
 public:
  explicit TPopupMenu(TComponent* owner, std::unique_ptr<TMenuItem> root = {});
  TMenuItem& Items() { return *root_; }
  TMenuItem* Add(const std::string& caption, TNotifyEvent on_click = {}) {
    return root_->Add(caption, std::move(on_click));
  }
  TMenuItem* AddLine() { return root_->AddLine(); }
  TNotifyEvent OnPopup;  // the place to enable and to tick
  // Shown at a point of the screen; returns the chosen item, or null, when it has
  // closed. The item's OnClick has run by then.
  TMenuItem* Popup(TPoint screen);
  TComponent* PopupComponent = nullptr;  // the control that was clicked
  bool AutoPopup = true;                 // false: the right button does not open it

 protected:
  struct Manner {
    int left_of_point = 0;  // per cent of its width
    bool right_button_chooses = true;
    TMenuAnimation animation = 0;
  };
  virtual Manner PopupManner() const { return {}; }

 private:
  std::unique_ptr<TMenuItem> root_;
};

class TMainMenu : public TComponent {
 public:
  explicit TMainMenu(TComponent* owner, std::unique_ptr<TMenuItem> root = {});
  TMenuItem& Items() { return *root_; }
  int Revision = 0;  // raise it to have the bar measured and drawn again
  bool RightToLeft = false;

 private:
  std::unique_ptr<TMenuItem> root_;
};

}  // namespace quillbox
