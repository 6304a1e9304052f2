#pragma once

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox::wp {

class TWPCustomRichText;

// A grid to drag over: how many columns and rows a new table gets, and whether it has borders.
class TWPTableSelect : public TForm {
 public:
  explicit TWPTableSelect(TComponent* owner);

  int Columns() const { return columns_; }
  int Rows() const { return rows_; }
  bool WithBorders() const { return borders_->GetDown(); }
  int CellSize() const;
  void PlaceAt(TPoint screen);  // as far as the screen allows

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;

 private:
  void AddButtons(TWinControl* parent);
  void ChooseAt(int x, int y);
  void Choose(int columns, int rows);
  void PaintGrid();

  TSpeedButton* borders_ = nullptr;
  TPaintBox* grid_;
  TPanel* status_;
  int columns_ = 1;
  int rows_ = 1;
  bool dragging_ = false;
};

// Asks below `anchor`, or at the pointer without one, and puts the table into the editor.
void ShowTableSelect(TControl* parent, TControl* anchor, TWPCustomRichText* editor);

}  // namespace quillbox::wp
