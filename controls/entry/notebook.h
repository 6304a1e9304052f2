#pragma once

#include "controls/entry/entry_control.h"

namespace quillbox {

class TOvcNotebook;

// A page of a notebook and its tab. It holds controls like any other surface; a box,
// or one control with alClient, fills it.
class TOvcTabPage : public TOvcCollectibleControl {
 public:
  explicit TOvcTabPage(TComponent* notebook);  // becomes the last page
  ~TOvcTabPage() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TOvcNotebook& Notebook() const { return notebook_; }

  // A page without a tab cannot be chosen, no more than a disabled one.
  bool GetPageVisible() const { return page_visible_; }
  void SetPageVisible(bool visible);
  TColor GetTabColor() const { return tab_color_; }
  void SetTabColor(TColor color);
  TColor GetTextColor() const { return text_color_; }
  void SetTextColor(TColor color);

  // Where the tab is; the notebook lays it out.
  TRect TabBounds;
  int RowNumber = 0;
  int TabLength = 65;

  void CMTextChanged() override;
  void CMEnabledChanged() override;
  void CMFontChanged() override;
  bool HitTest(TPoint) const override { return false; }  // its bare ground belongs to the notebook

 private:
  friend class TOvcNotebook;
  TOvcNotebook& notebook_;
  bool page_visible_ = true;
  TColor tab_color_ = clBtnFace;
  TColor text_color_ = clBtnText;
};

enum TOvcTabOrientation { toTop, toRight, toBottom, toLeft };

// Pages of which one is shown, with a strip of tabs in one or more rows.
//
//   auto* notebook = Make<TOvcNotebook>(this);  // the form has a TOvcController
//   notebook->SetAlign(alClient);
//   auto* column = Make<TColumn>(notebook->AddPage("&Frequencies"));
class TOvcNotebook : public TOvcCustomControlEx {
 public:
  explicit TOvcNotebook(TComponent* owner);
  ~TOvcNotebook() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TOvcTabPage* AddPage(const std::string& caption);
  int PageCount() const { return pages_.Count(); }
  TOvcTabPage* GetPage(int index) const;  // null outside
  TOvcCollection& PageCollection() { return pages_; }

  // Only an enabled page with a tab can be shown; others raise EInvalidPageIndex.
  int GetPageIndex() const { return page_index_; }
  void SetPageIndex(int index);
  bool IsPageSelectable(int index) const;
  int NextSelectablePage(int index) const;  // with wrap-around; -1: there is no other
  int PreviousSelectablePage(int index) const;
  // The page that is shown first. Until the window exists it is shown without events.
  int GetDefaultPageIndex() const { return default_page_index_; }
  void SetDefaultPageIndex(int index);

  TEvent<int, bool&> OnPageChange;  // the page that is to come; false refuses
  TEvent<int> OnPageChanged;
  TEvent<int> OnTabClick, OnMouseOverTab;
  TEvent<int> OnUserCommand;  // of the key tables
  // Draws a caption in place of the notebook: page, caption, place, enabled, shown. On Canvas().
  TEvent<int, const std::string&, const TRect&, bool, bool> OnDrawTab;

  // ---- Tabs ----
  TOvcTabOrientation GetTabOrientation() const { return orientation_; }
  void SetTabOrientation(TOvcTabOrientation orientation);  // upright tabs need outline fonts: EInvalidTabFont
  int GetTabHeight() const { return tab_height_; }         // depth of a row; 0: no tabs at all
  void SetTabHeight(int height);
  bool GetTabAutoHeight() const { return tab_auto_height_; }  // as the fonts need
  void SetTabAutoHeight(bool on);
  int GetTabRowCount() const { return tab_row_count_; }  // 0: as many as the captions need
  void SetTabRowCount(int rows);
  bool GetOldStyle() const { return old_style_; }  // tabs of one width that fill their row
  void SetOldStyle(bool on);
  int UsedRows() const { return used_rows_; }
  int FrontRow() const { return front_row_; }  // the one next to the page
  int TabAt(TPoint p) const;                   // -1: none
  TRect TabCaptionBounds(int index) const;

  // ---- Look ----
  TFont& ActiveTabFont() { return active_tab_font_; }  // the notebook's own until it is changed
  bool GetUseActiveTabFont() const { return use_active_tab_font_; }
  void SetUseActiveTabFont(bool on);
  bool GetPageUsesTabColor() const { return page_uses_tab_color_; }
  void SetPageUsesTabColor(bool on);
  bool GetTabUseDefaultColor() const { return tab_use_default_color_; }  // tabs follow the notebook's colour
  void SetTabUseDefaultColor(bool on);
  TColor GetHighlightColor() const { return highlight_color_; }
  void SetHighlightColor(TColor color);
  TColor GetShadowColor() const { return shadow_color_; }
  void SetShadowColor(TColor color);
  bool GetShadowedText() const { return shadowed_text_; }
  void SetShadowedText(bool on);
  TColor GetTextShadowColor() const { return text_shadow_color_; }
  void SetTextShadowColor(TColor color);
  bool GetConserveResources() const { return conserve_resources_; }  // hidden pages have no window
  void SetConserveResources(bool on);

  void Paint() override;
  TSize PreferredSize() override;
  TSize MinimumSize() override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMLButtonDown(TMouseMessage& m) override;
  void WMMouseMove(TMouseMessage& m) override;
  void CMMouseLeave() override;
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  bool CMDialogKey(int key, TShiftState shift) override;  // Ctrl+Tab turns the pages
  bool CMDialogChar(char character) override;
  void CMFontChanged() override;
  void CMColorChanged() override;
  void CMEnabledChanged() override;
  void Loaded() override;

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void AlignControls(TRect& rect) override;
  virtual bool CanTurn(const TFont& font) const;

 private:
  friend class TOvcTabPage;
  void PagesChanged();
  void TabsChanged();  // captions, fonts, sizes: everything is laid out again
  void ShowPage(int index);
  void HidePage(TOvcTabPage& page);
  void LeavePage();
  void TakeTabColor();
  void RequireTurnable(TFont& font);
  template <class T>
  void SetLook(T& field, T value);

  // notebook_layout.cpp
  bool Upright() const { return orientation_ == toLeft || orientation_ == toRight; }
  int WantedTabLength(const TOvcTabPage& page) const;
  int WantedTabHeight() const;
  void LayoutTabs();
  void MeasureTabs();
  void FillRows(int room);
  void StretchRows(int room);
  void PlaceTabs();
  TRect PageBounds() const;
  TSize Measure(bool least);

  // notebook_input.cpp
  bool TabPressed(int index);  // false: the press is void
  void EnterPage();
  int PageForCommand(int command) const;
  int TabInNextRow(int command) const;
  void SetHotTab(int index);
  void InvalidateTab(int index);

  // notebook_paint.cpp
  void PaintTab(int index);
  void PaintCaption(int index, const TRect& tab, bool active);

  TOvcCollection pages_;
  int page_index_ = 0;
  int default_page_index_ = 0;
  bool changing_page_ = false;
  bool taking_color_ = false;
  int hot_tab_ = -1;

  TOvcTabOrientation orientation_ = toTop;
  int tab_height_ = 20;
  bool tab_auto_height_ = true;
  int tab_row_count_ = 0;
  bool old_style_ = false;
  int used_rows_ = 0;
  int front_row_ = 0;

  TFont active_tab_font_;
  bool own_active_font_ = false;
  bool use_active_tab_font_ = true;
  bool page_uses_tab_color_ = true;
  bool tab_use_default_color_ = true;
  TColor highlight_color_ = clBtnHighlight;
  TColor shadow_color_ = clBtnShadow;
  TColor text_shadow_color_ = clBtnShadow;
  bool shadowed_text_ = false;
  bool conserve_resources_ = false;
};

}  // namespace quillbox
