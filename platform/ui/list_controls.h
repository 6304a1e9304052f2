#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/lists.h"
#include "platform/ui/controls.h"
#include "platform/ui/typed_start.h"

// Setting an index or a tick in code fires nothing.
namespace quillbox {

enum TComboBoxStyle { csDropDown, csDropDownList, csSimple };

class TCustomComboBox : public TWinControl {
 public:
  explicit TCustomComboBox(TComponent* owner, TComboBoxStyle style = csDropDownList);
  ~TCustomComboBox() override;
  TStringList& Items() { return items_; }  // also before the window exists; 200,000 items open at once
  int GetItemIndex() const;
  void SetItemIndex(int index);  // fires nothing; -1: none
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  TComboBoxStyle GetStyle() const { return style_; }
  void SetStyle(TComboBoxStyle style);
  bool GetSorted() const { return items_.GetSorted(); }
  void SetSorted(bool on) { items_.SetSorted(on); }
  int GetDropDownCount() const { return drop_down_count_; }
  void SetDropDownCount(int lines) { drop_down_count_ = lines; }
  void SetDroppedWidth(int pixels) { dropped_width_ = pixels; }
  void SetHorizontalExtent(int pixels) { list_extent_ = pixels; }  // a narrower list scrolls sideways
  void SetWidthInChars(int chars);
  bool GetDroppedDown() const;
  void SetDroppedDown(bool open);
  int GetSelStart() const;
  int GetSelLength() const;
  void Select(int start, int length);
  TNotifyEvent OnChange;  // the user chose an item or changed the text
  TNotifyEvent OnDropDown, OnCloseUp, OnSelect;
  TSize PreferredSize() override;
  unsigned WantedKeys() const override { return kWantArrows | kWantChars; }

 protected:
  virtual void Change();
  virtual void DropDown();
  virtual void CloseUp();
  // Draws an item of the open list; false: the standard look does.
  virtual bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) { return false; }
  virtual int ItemHeight() const { return 0; }     // in the open list; 0: as the font needs
  virtual void ListEvent(TControlEvent& event) {}  // mouse and keys of the open list, before it has them
  // The open list has the keys. Those go to the box as if it were closed; one that writes nothing takes
  // the item there that the user went to.
  virtual bool PassesListKey(int key, bool writes) { return false; }
  // PaintWindow draws over the closed box.
  NativeWidget* CreateNative(NativeWidget* parent) override;

 private:
  // Keeps the index right while items come and go.
  class ComboItems : public TStringList {
   public:
    explicit ComboItems(TCustomComboBox& combo) : combo_(combo) {}
    int AddObject(const std::string& text, TObject* object) override;
    void Insert(int index, const std::string& text) override;
    void Delete(int index) override;
    void Clear() override;
    void Sort() override;

   protected:
    void Changed() override;

   private:
    TCustomComboBox& combo_;
  };
  struct State;
  void ItemsChanged();
  std::unique_ptr<State> state_;
  TComboBoxStyle style_;
  ComboItems items_;
  int item_index_ = -1;
  int drop_down_count_ = 12;
  int dropped_width_ = 0;
  int list_extent_ = 0;
};

class TComboBox : public TCustomComboBox {
 public:
  using TCustomComboBox::TCustomComboBox;
};

// The items of a list box. Selection and ticks belong to an item and move with it.
class TListBoxItems : public TStringList {
 public:
  enum Mark : unsigned char { Selected = 1, Checked = 2 };
  bool Has(int index, Mark mark) const;
  void Set(int index, Mark mark, bool on);
  void ClearMarks(Mark mark);
  int current = -1;

  int AddObject(const std::string& text, TObject* object) override;
  void Insert(int index, const std::string& text) override;
  void Delete(int index) override;
  void Clear() override;
  void Exchange(int a, int b) override;
  void Sort() override;

 private:
  void Inserted(int index);
  std::vector<unsigned char> marks_;  // as far as there are any
};

class TListBox : public TCustomControl {
 public:
  explicit TListBox(TComponent* owner);
  TStringList& Items() { return items_; }
  int GetItemIndex() const { return items_.current; }
  void SetItemIndex(int index);  // fires nothing; scrolls it into view
  bool MultiSelect = false;
  bool GetSelected(int index) const;
  void SetSelected(int index, bool on);
  int SelCount() const;
  int GetTopIndex() const { return top_index_; }
  void SetTopIndex(int index);
  int ItemAtPos(TPoint p) const;  // -1 below the last
  TRect ItemRect(int index) const;
  virtual int ItemHeight() const;
  // Draws an item in place of the standard look.
  TEvent<TCanvas&, int, const TRect&, bool> OnDrawItem;
  TSize PreferredSize() override;
  void Paint() override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMVScroll(TScrollMessage& m) override;
  void WMMouseWheel(TWheelMessage& m) override;
  void WMSize() override;
  void WMSetFocus(TWinControl* previous) override { Invalidate(); }
  void WMKillFocus(TWinControl* next) override { Invalidate(); }
  void CMFontChanged() override;

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  virtual void ItemClicked(int index, TPoint p) {}
  virtual void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected);
  virtual int ItemIndent() const { return 0; }  // what stands before the text
  bool Searching() const { return typed_.GoesOn(); }
  void ItemsChanged();

  TListBoxItems items_;

 private:
  void MoveTo(int index, TShiftState shift);  // by the user
  int VisibleItems() const;
  void UpdateScrollBar();
  void ShowCurrent();
  int top_index_ = 0;
  bool hidden_ = true;  // no room yet to show the current item in
  int anchor_ = -1;     // where a selection with Shift begins
  TypedStart typed_;
};

class TCheckListBox : public TListBox {
 public:
  explicit TCheckListBox(TComponent* owner);
  bool GetChecked(int index) const;
  void SetChecked(int index, bool on);  // fires nothing
  TNotifyEvent OnClickCheck;

 protected:
  void ItemClicked(int index, TPoint p) override;
  void KeyPress(char& key) override;
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  int ItemIndent() const override;

 private:
  void Toggle(int index);
};

}  // namespace quillbox
