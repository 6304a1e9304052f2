#pragma once

#include <string>
#include <vector>

#include "controls/entry/outline_lines.h"
#include "outline/outline_tree.h"
#include "platform/base/numbers.h"
#include "platform/ui/grids.h"
#include "platform/ui/pictures.h"
#include "platform/ui/typed_start.h"

namespace quillbox {

enum TOutlineStyle {
  osText,
  osPlusMinusText,
  osPictureText,
  osPlusMinusPictureText,
  osTreeText,
  osTreePictureText
};
enum TOutlineOption : unsigned { ooDrawTreeRoot = 1, ooDrawFocusRect = 2, ooStretchBitmaps = 4 };
enum TOutlineType { otStandard, otOwnerDraw };
enum TOutlinePicture { opPlus, opMinus, opOpen, opClosed, opLeaf };
enum TOwnerDrawState : unsigned { odSelected = 1, odFocused = 2 };

using EOutlineChange = TEvent<int>;                          // index
using TDrawItemEvent = TEvent<int, const TRect&, unsigned>;  // index, place, state
using EGetBitmap = TEvent<outline::TOutlineNodePlus&, TOutlinePicture, const TBitmap*&>;

// What both outline controls are: a tree (outline_tree.h) whose shown nodes are the
// rows of a grid with one column. There is one selected node as long as there are
// any; it stands in the grid's current row.
class TCustomOutline : public TCustomGrid, private outline::TOutlineListener {
 public:
  explicit TCustomOutline(TComponent* owner);
  ~TCustomOutline() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // ---- Nodes, by their index from 1, shown or not. Errors as in TOutlineTree. ----
  outline::TOutlineTree& Tree() { return *tree_; }
  const outline::TOutlineTree& Tree() const { return *tree_; }
  // Shows and changes a tree that belongs to somebody else and outlives the control, in
  // place of its own. A tree is shown by one control at a time.
  void ShowTree(outline::TOutlineTree& tree);
  int GetItemCount() { return tree_->GetItemCount(); }
  outline::TOutlineNodePlus* GetItem(int index) { return tree_->GetItem(index); }
  int Add(int index, const std::string& text) { return AddObject(index, text, nullptr); }
  // As last child of a node, or at the top for 0. Returns the new index; 0 when the
  // node stands too deep, which the user has been told then.
  int AddObject(int index, const std::string& text, TObject* data) { return tree_->AddObject(index, text, data); }
  int Insert(int index, const std::string& text) { return InsertObject(index, text, nullptr); }
  int InsertObject(int index, const std::string& text, TObject* data) {
    return tree_->InsertObject(index, text, data);
  }
  void Delete(int index) { tree_->Delete(index); }
  void Clear() { tree_->Clear(); }
  void FullExpand() { tree_->FullExpand(); }
  int GetSelectedItem();                                    // 0 in an empty tree
  void SetSelectedItem(int index);                          // scrolls it into view
  outline::TOutlineNodePlus* SelectedNode();                // null in an empty tree
  std::vector<outline::TOutlineNodePlus*> SelectedNodes();  // with goRangeSelect there may be several in a row
  int GetItemAtPos(int x, int y);                           // 0 beside the rows, -1 in an empty tree

  TOutlineStrings& GetLines() { return lines_; }
  void SetLines(const TStrings& lines) { lines_.Assign(lines); }
  // A load error keeps what was read, and the file safe from being written over.
  void LoadFromFile(const std::string& name) { tree_->LoadFromFile(name); }
  void SaveToFile(const std::string& name) { tree_->SaveToFile(name); }
  void LoadFromStream(TStream& stream) { tree_->LoadFromStream(stream); }
  void SaveToStream(TStream& stream) { tree_->SaveToStream(stream); }

  // ---- Looks ----
  TOutlineStyle GetOutlineStyle() const { return outline_style_; }
  void SetOutlineStyle(TOutlineStyle style);
  unsigned GetOutlineOptions() const { return outline_options_; }
  void SetOutlineOptions(unsigned options);
  TOutlineType GetStyle() const { return style_; }
  void SetStyle(TOutlineType style);
  int GetItemHeight() const { return GetDefaultRowHeight(); }
  void SetItemHeight(int height);  // with otOwnerDraw; otherwise it follows the font
  const std::string& GetItemSeparator() const { return tree_->ItemSeparator; }
  void SetItemSeparator(const std::string& separator) { tree_->ItemSeparator = separator; }
  // What is written into a picture takes the place of the standard one; an empty
  // picture is not drawn.
  TBitmap& GetPicture(TOutlinePicture kind);
  TBitmap& PicturePlus() { return GetPicture(opPlus); }
  TBitmap& PictureMinus() { return GetPicture(opMinus); }
  TBitmap& PictureOpen() { return GetPicture(opOpen); }
  TBitmap& PictureClosed() { return GetPicture(opClosed); }
  TBitmap& PictureLeaf() { return GetPicture(opLeaf); }

  EOutlineChange OnExpand, OnCollapse;  // before it happens, after it has
  TDrawItemEvent OnDrawItem;            // with otOwnerDraw
  EGetBitmap OnGetBitmap;               // may choose another picture for a node

  void DefineProperties(TFiler& filer) override;  // "Data"
  void Loaded() override;
  void DblClick() override;
  void CMFontChanged() override;
  void WMHScroll(TScrollMessage& m) override;
  void WMMouseWheel(TWheelMessage& m) override;
  TSize PreferredSize() override { return {220, 240}; }

 protected:
  // Where the parts of a row begin, from its left end; -1: it has no such part.
  struct RowParts {
    int mark = -1;  // for expanding; tree lines run through it
    int check = -1;
    int picture = -1;
    int text = 0;
  };
  RowParts PartsOf(int level) const;
  virtual int CheckWidth() const { return 0; }  // of a box with its margin
  bool DrawsLines() const { return outline_style_ >= osTreeText; }
  bool HasOwnPicture(TOutlinePicture kind) const { return own_pictures_ >> kind & 1; }
  int PictureSize() const { return MulDiv(GetDefaultRowHeight(), 100, 120); }
  TRect RowRect(int row) const;  // with what has scrolled out sideways
  void SelectNode(outline::TOutlineNodePlus& node, bool by_user);
  void UpdateExtent();

  // ---- One row ----
  virtual void DrawTree(const outline::TOutlineNodePlus& node, const TRect& row);
  void DrawBitmap(const TBitmap* bitmap, TOutlinePicture kind, const TRect& cell);
  virtual void DrawMark(outline::TOutlineNodePlus& node, const TRect& cell);
  virtual void DrawCheck(const outline::TOutlineNodePlus& node, const TRect& cell) {}
  virtual void DrawPicture(outline::TOutlineNodePlus& node, TOutlinePicture kind, const TRect& cell);
  virtual void DrawText(const outline::TOutlineNodePlus& node, const TRect& rect, bool selected);
  virtual void DoExpand(int index) {
    if (OnExpand) OnExpand(this, index);
  }
  virtual void DoCollapse(int index) {
    if (OnCollapse) OnCollapse(this, index);
  }
  // The left button went down on a node, which is selected now.
  enum class Part { Nothing, Mark, Check, Rest };
  virtual void NodePressed(outline::TOutlineNodePlus& node, Part part);

  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override;
  bool SelectCell(int col, int row) override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void Resize() override;
  void CreateWnd() override;

  void RowsChanged() override;

  static constexpr int kTextMargin = 3;  // on both sides of a text, inside its highlight

 private:
  void Expanding(outline::TOutlineNodePlus& node) override { DoExpand(node.Index()); }
  void Collapsed(outline::TOutlineNodePlus& node) override { DoCollapse(node.Index()); }
  void NodeChanged(outline::TOutlineNodePlus& node) override;
  void Removing(outline::TOutlineNodePlus& node) override;
  void TreeLoaded() override;
  bool ShowError(const outline::EOutlineError& error) override;
  void UpdateRowHeight();
  void MakeStandardPictures();
  void ScrollSideways(int to);
  void FindTyped(char letter);
  bool OwnerDrawn() const { return style_ == otOwnerDraw && OnDrawItem; }

  void Attach();
  void Detach();

  outline::TOutlineTree own_tree_;
  outline::TOutlineTree* tree_ = &own_tree_;
  TOutlineStrings lines_;
  outline::TOutlineNodePlus* selected_ = nullptr;
  bool placing_row_ = false;  // the grid's row follows the selection, not the other way
  bool show_later_ = false;   // the selected row, when there is room to show it
  TOutlineStyle outline_style_ = osTreePictureText;
  unsigned outline_options_ = ooDrawTreeRoot | ooDrawFocusRect;
  TOutlineType style_ = otStandard;
  int offset_ = 0;  // pixels that have scrolled out on the left
  Part pressed_part_ = Part::Nothing;
  TypedStart typed_;
  TBitmap pictures_[5];
  unsigned own_pictures_ = 0;     // a bit for each kind that the program supplies
  unsigned loaded_pictures_ = 0;  // the same as a stream says it
};

}  // namespace quillbox
