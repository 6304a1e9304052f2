#pragma once

#include "platform/ui/menus.h"
#include "platform/ui/pictures.h"

namespace quillbox::el {

QUILLBOX_ERROR(EMenuError, Exception);

class TElMenu;
class TElMenuItem;

using TMenuChangeEvent = TEvent<TElMenuItem*, bool>;  // the source, rebuild
using TMenuDrawItemEvent = TEvent<TCanvas&, const TRect&, bool>;
using TMenuMeasureItemEvent = TEvent<TCanvas&, int&, int&>;

// An item that its menu's style draws. A menu is made from the items when it opens, so the plain fields
// of TMenuItem may be set at any time; the setters here keep the rules between siblings as well.
class TElMenuItem : public TMenuItem, public TMenuOwnerDraw {
 public:
  explicit TElMenuItem(TComponent* owner, const std::string& caption = {});
  ~TElMenuItem() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- The tree. Group indexes never fall from one item to the next. ----
  using TMenuItem::Add;
  TElMenuItem* Add(const std::string& caption, TNotifyEvent on_click = {}) override;
  void Insert(int index, TMenuItem* item) override;
  void Remove(TMenuItem* item) override;
  void Delete(int index) { Remove(Items(index)); }
  TElMenuItem* Items(int index) const;
  TElMenuItem* Parent() const { return dynamic_cast<TElMenuItem*>(TMenuItem::Parent()); }
  int IndexOf(const TMenuItem* item) const;
  int GetMenuIndex() const { return Parent() ? Parent()->IndexOf(this) : -1; }
  void SetMenuIndex(int index);
  TElMenu* ParentMenu() const;
  bool IsBarItem() const;
  bool IsSeparator() const { return Caption == "-"; }
  // The other's items show among its own, in the place of those with the same group index.
  void MergeWith(TElMenuItem* other);
  std::vector<TMenuItem*> ShownItems() const override;

  // ---- Properties ----
  const std::string& GetCaption() const { return Caption; }
  void SetCaption(const std::string& caption);
  void SetShortCut(const std::string& keys);
  void SetEnabled(bool on);
  void SetVisible(bool on);
  bool GetChecked() const { return Checked; }
  void SetChecked(bool on);
  void SetRadioItem(bool on);
  void SetGroupIndex(int index);
  bool GetDefault() const { return default_; }
  void SetDefault(bool on);
  int GetImageIndex() const { return image_index_; }
  void SetImageIndex(int index);
  TBitmap& Bitmap() { return bitmap_; }  // shown when there is no picture of a list
  TImageList* GetSubMenuImages() const { return sub_menu_images_.Sender(); }
  void SetSubMenuImages(TImageList* list);
  TMenuBreak GetBreak() const override { return break_; }
  void SetBreak(TMenuBreak kind);  // the bar has one line, whatever its items say
  int HelpContext = 0;             // 0: that of its menu
  TMenuChangeEvent OnChange;
  TMenuDrawItemEvent OnDrawItem;
  TMenuMeasureItemEvent OnMeasureItem;
  virtual void MenuChanged(bool rebuild);

  // ---- Drawing, with the canvas's brush, pen and font (menu_item_paint.cpp) ----
  void MeasureItem(TCanvas& canvas, int& width, int& height);
  void DrawItem(TCanvas& canvas, const TRect& rect, bool selected);
  void DrawCaption(TCanvas& canvas, const std::string& text, unsigned flags, bool selected, TRect& rect);

  TMenuOwnerDraw* OwnerDraw() override { return ParentMenu() ? this : nullptr; }
  TSize Measure(TCanvas& canvas) override;
  void Draw(TCanvas& canvas, const TRect& rect, State state) override;
  CharAnswer MenuChar(char character, const TMenuItem* highlighted) override;
  void Help() override;

 protected:
  void GetChildren(const std::function<void(TComponent*)>& visit) override;
  void SetParentComponent(TComponent* parent) override;

 private:
  friend class TElMenu;
  friend class MenuItemPainter;
  [[noreturn]] void Fail(const std::string& message) const;
  void VerifyGroupIndex(int position, int group);
  void TurnSiblingsOff();
  TImageList* ImageList() const;

  TElMenu* owner_menu_ = nullptr;  // of a root
  TRef<TElMenuItem> merged_, merged_with_;
  TChangeLink sub_menu_images_;
  TBitmap bitmap_;
  TMenuBreak break_ = mbNone;
  int image_index_ = -1;
  bool default_ = false;
};

}  // namespace quillbox::el
