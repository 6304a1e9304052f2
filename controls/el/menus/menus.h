#pragma once

#include "controls/el/forms/hook.h"
#include "controls/el/html/html_render.h"
#include "controls/el/menus/menu_item.h"

namespace quillbox::el {

enum TDrawStyle { tdsNormal, tdsOfficeXP, tdsWindowsXP };
enum TPopupAlignment { paLeft, paRight, paCenter };
enum TTrackButton { tbRightButton, tbLeftButton };

// How a menu's items look; the main menu and the popup menu share it.
class TElMenu {
 public:
  TDrawStyle GetDrawStyle() const { return draw_style_; }
  void SetDrawStyle(TDrawStyle style);
  TFont& Font() { return font_; }
  bool GetSystemFont() const { return system_font_; }
  void SetSystemFont(bool on);  // on: the font becomes that of the platform's menus
  TImageList* GetImages() const { return images_.Sender(); }
  void SetImages(TImageList* list);
  bool GetRightToLeft() const { return right_to_left_; }
  void SetRightToLeft(bool on);
  bool GetIsHTML() const { return render_ != nullptr; }
  void SetIsHTML(bool on);
  TElHTMLRender* Renderer() const { return render_.get(); }
  bool OwnerDraw = false;  // the items are drawn by the menu in any case
  TElHTMLImageNeededEvent OnImageNeeded;
  int HelpContext = 0;
  TEvent<int> OnHelp;  // F1 on an item, with its help context

  virtual bool IsBar() const { return false; }
  virtual unsigned TextAlignment() const { return dtLeft; }
  virtual void UpdateItems() {}

 protected:
  TElMenu(TComponent& menu, TMenuItem& root);
  ~TElMenu();
  TElMenuItem& root_item_;

 private:
  friend class TElMenuItem;
  TComponent& menu_;
  TFont font_;
  TChangeLink images_;
  std::unique_ptr<TElHTMLRender> render_;
  TDrawStyle draw_style_ = tdsNormal;
  bool system_font_ = true, right_to_left_ = false;
};

// Give it to its form with SetMenu.
class TElMainMenu : public TMainMenu, public TElMenu {
 public:
  explicit TElMainMenu(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TElMenuItem& Items() { return root_item_; }
  void Merge(TElMainMenu* other) { root_item_.MergeWith(other ? &other->Items() : nullptr); }
  bool AutoMerge = false;  // it is merged into the main window's menu while its form is visible
  bool IsBar() const override { return true; }
  void UpdateItems() override;

 protected:
  void GetChildren(const std::function<void(TComponent*)>& visit) override;

 private:
  void FormVisibilityChanged();
  TElHook hook_;
};

// Its shortcuts work in the form that owns it.
class TElPopupMenu : public TPopupMenu, public TElMenu {
 public:
  explicit TElPopupMenu(TComponent* owner);  // raises without a form among its owners
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TElMenuItem& Items() { return root_item_; }
  TPopupAlignment Alignment = paLeft;  // the side of the point on which it opens
  bool PulledDown = false;             // by a button, which has said where its corner belongs
  TTrackButton TrackButton = tbRightButton;
  TMenuAnimation MenuAnimation = 0;
  unsigned TextAlignment() const override;

 protected:
  void GetChildren(const std::function<void(TComponent*)>& visit) override;
  Manner PopupManner() const override;
};

}  // namespace quillbox::el
