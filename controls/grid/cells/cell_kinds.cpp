#include <algorithm>

#include "controls/grid/adv_grid.h"
#include "platform/base/numbers.h"

// Cells that are more than text: check boxes, radio groups, pictures, rotated texts.
namespace quillbox {

TCellType TAdvStringGrid::GetCellType(int col, int row) const {
  const TCellGraphic* graphic = GetCellGraphicObject(col, row);
  return graphic ? graphic->CellType : ctEmpty;
}

TCellGraphic& TAdvStringGrid::CreateCellGraphic(int col, int row) {
  SetCellGraphic(col, row, std::make_unique<TCellGraphic>());
  return *GetCellGraphic(col, row);
}

bool TAdvStringGrid::RemoveCellGraphic(int col, int row) {
  if (!GetCellGraphic(col, row)) return false;
  SetCellGraphic(col, row, nullptr);
  return true;
}

void TAdvStringGrid::SetRotatedCell(int col, int row, int angle, const std::string& text) {
  CreateCellGraphic(col, row).SetRotated(angle);
  SetCellText(col, row, text);
}

bool TAdvStringGrid::GetRotatedAngle(int col, int row, int& angle) const {
  if (GetCellType(col, row) != ctRotated) return false;
  angle = GetCellGraphicObject(col, row)->CellAngle;
  return true;
}

// ---- Questions: about the base cell of a merged range ----

namespace {
TCellType BaseType(const TAdvStringGrid& grid, int col, int row) {
  const TGridCoord base = grid.GetBaseCell(col, row);
  return grid.GetCellType(base.x, base.y);
}
bool IsCheck(TCellType type) { return type == ctCheckBox || type == ctDataCheckBox || type == ctVirtCheckBox; }
}  // namespace

bool TAdvStringGrid::IsCheckBoxCell(int col, int row) const { return IsCheck(BaseType(*this, col, row)); }

bool TAdvStringGrid::IsTextStateCell(int col, int row) const {
  const TCellType type = BaseType(*this, col, row);
  return type == ctDataCheckBox || type == ctDataImage || type == ctVirtCheckBox;
}

bool TAdvStringGrid::IsControlCell(int col, int row) const {
  const TCellType type = BaseType(*this, col, row);
  return IsCheck(type) || type == ctRadio;
}

bool TAdvStringGrid::IsButtonCell(int col, int row) const {
  const TCellType type = BaseType(*this, col, row);
  return type == ctButton || type == ctBitButton;
}

bool TAdvStringGrid::IsRadioCell(int col, int row) const { return BaseType(*this, col, row) == ctRadio; }

TStringList* TAdvStringGrid::GetRadioOptions(int col, int row) const {
  const TGridCoord base = GetBaseCell(col, row);
  return IsRadioCell(col, row) ? GetCellGraphicObject(base.x, base.y)->ObjectAs<TStringList>() : nullptr;
}

bool TAdvStringGrid::GetRadioIndex(int col, int row, int& index) const {
  const TCellGraphic* graphic = GetCellGraphicObject(col, row);
  if (!graphic) return false;
  index = graphic->CellIndex;
  return graphic->CellType == ctRadio;
}

int TAdvStringGrid::ChosenRadioOption(int col, int row) const {
  const TStringList* options = GetRadioOptions(col, row);
  if (!options) return -1;
  const TGridCoord base = GetBaseCell(col, row);
  if (const int index = GetCellGraphicObject(base.x, base.y)->CellIndex; index >= 0) return index;
  const std::string text = GetCellText(col, row);
  for (int i = 0; i < options->GetCount(); ++i) {
    if (options->Text(i) == text) return i;
  }
  return -1;
}

bool TAdvStringGrid::GetCheckBoxState(int col, int row, bool& state) {
  const TCellType type = GetCellType(col, row);
  if (!IsCheck(type)) return false;
  if (type == ctCheckBox) {
    state = GetCellGraphicObject(col, row)->CellBoolean;
  } else {
    std::string checked;
    DoGetCheckTrue(col, row, checked);
    state = GetCellText(col, row) == checked;
  }
  return true;
}

void TAdvStringGrid::SetCheckBoxState(int shown_col, int row, bool state) {
  const int col = RealColumn(shown_col);
  TCellGraphic* graphic = GetCellGraphicObject(col, row);
  if (!graphic) return;
  graphic->CellBoolean = state;
  RepaintCell(col, row);
}

bool TAdvStringGrid::GetCommentText(int col, int row, std::string& text) const {
  const TGridCoord base = GetBaseCell(col, row);
  if (GetCellType(base.x, base.y) != ctComment) return false;
  text = GetCellGraphicObject(base.x, base.y)->CellText;
  return true;
}

void TAdvStringGrid::GetErrorRange(int col, int row, int& from, int& length) const {
  const TCellGraphic* graphic = GetCellGraphicObject(col, row);
  from = graphic ? graphic->CellErrFrom : 0;
  length = graphic ? graphic->CellErrLen : 0;
}

TIntList* TAdvStringGrid::GetImagesList(int col, int row) const {
  const TGridCoord base = GetBaseCell(col, row);
  return GetCellType(base.x, base.y) == ctImages ? GetCellGraphicObject(base.x, base.y)->ObjectAs<TIntList>()
                                                 : nullptr;
}

// Something that orders cells by their pictures: the index of a list's image, otherwise
// the cells with a picture behind those without.
int TAdvStringGrid::GetCellImage(int col, int row) const {
  const TGridCoord base = GetBaseCell(col, row);
  switch (GetCellType(base.x, base.y)) {
    case ctImageList: return GetCellGraphicObject(base.x, base.y)->CellIndex;
    case ctBitmap:
    case ctIcon: return 0;
    default: return -1;
  }
}

TRect TAdvStringGrid::GetButtonRect(int shown_col, int row) const {
  const int col = RealColumn(shown_col);
  const TCellGraphic* button = GetCellGraphicObject(col, row);
  if (!button) return {};
  const TRect cell = GetMergedCellRect(col, row);
  const int place = static_cast<int>(button->CellValue);
  TRect rect = TRect::Sized(cell.left + (place & 0xFFFF), cell.top + ((place >> 16) & 0xFFFF),
                            button->CellIndex & 0xFFFF, (button->CellIndex >> 16) & 0xFFFF);
  if (button->CellVAlign == vaFull) {
    rect.top = cell.top;
    rect.bottom = cell.bottom;
  }
  if (button->CellHAlign == haFull) {
    rect.left = cell.left;
    rect.right = cell.right;
  }
  return rect;
}

// ---- Changes ----

bool TAdvStringGrid::ToggleCheckBox(int col, int row, bool from_user) {
  bool state = false;
  if (!GetCheckBoxState(col, row, state)) return false;
  if (from_user) {
    bool can_edit = true;
    DoCanEditCell(col, row, can_edit);
    if (!can_edit) return false;
  }
  if (GetCellType(col, row) == ctCheckBox) {
    GetCellGraphicObject(col, row)->CellBoolean = !state;
  } else {
    std::string text;
    if (state)
      DoGetCheckFalse(col, row, text);
    else
      DoGetCheckTrue(col, row, text);
    SetCellText(col, row, text);
  }
  RepaintCell(col, row);
  return true;
}

void TAdvStringGrid::NextRadioOption(int col, int row, bool from_user) {
  const TStringList* options = GetRadioOptions(col, row);
  if (!options || options->Empty()) return;
  if (from_user) {
    bool can_edit = true;
    DoCanEditCell(col, row, can_edit);
    if (!can_edit) return;
  }
  TCellGraphic& group = *GetCellGraphicObject(col, row);
  int next = ChosenRadioOption(col, row) + 1;
  if (next >= options->GetCount()) next = 0;
  if (group.CellIndex >= 0) group.CellIndex = next;
  SetCellText(col, row, options->Text(next));
}

// ---- The room that a graphic takes ----

namespace {

TPoint ImagesSize(const TAdvStringGrid& grid, const TCellGraphic& graphic) {
  const TImageList* images = grid.GridImages.Get();
  const TIntList* list = graphic.ObjectAs<TIntList>();
  if (!images || !list) return {};
  return graphic.CellBoolean ? TPoint{list->Count() * images->GetWidth(), images->GetHeight()}
                             : TPoint{images->GetWidth(), list->Count() * images->GetHeight()};
}

TPoint RadioSize(TCanvas& canvas, const TCellGraphic& graphic) {
  const TStringList* options = graphic.ObjectAs<TStringList>();
  const int line = canvas.TextHeight("gh");
  int widest = 12, all = 0;
  const int count = options ? options->GetCount() : 0;
  for (int i = 0; i < count; ++i) {
    const int width = canvas.TextWidth(options->Text(i)) + 12;
    widest = std::max(widest, width);
    all += width;
  }
  return graphic.CellBoolean ? TPoint{all, line} : TPoint{widest, line * count};
}

}  // namespace

TPoint TAdvStringGrid::GetCellGraphicSize(int col, int row) {
  const TCellGraphic* graphic = GetCellGraphicObject(col, row);
  if (!graphic) return {};
  const TPoint cell = GetMergedCellSize(col, row);
  TPoint size;
  const bool beside =
      graphic->CellHAlign == haBeforeText || graphic->CellHAlign == haAfterText || GetCellText(col, row).empty();
  switch (graphic->CellType) {
    case ctBitmap:
    case ctIcon:
      if (const auto* picture = graphic->ObjectAs<TGraphic>()) {
        size = {beside ? picture->GetWidth() : 0, picture->GetHeight()};
      }
      break;
    case ctImageList:
    case ctDataImage:
      if (GridImages) size = {beside ? GridImages->GetWidth() : 0, GridImages->GetHeight()};
      break;
    case ctCheckBox:
    case ctDataCheckBox:
    case ctVirtCheckBox: size = {ControlLook.CheckSize, ControlLook.CheckSize}; break;
    case ctRadio: size = RadioSize(Canvas(), *graphic); break;
    case ctImages: size = ImagesSize(*this, *graphic); break;
    case ctPicture:
    case ctFilePicture: {
      const TSize fitted = graphic->PictureSize(cell.x, cell.y);
      size = {fitted.cx, fitted.cy};
      break;
    }
    case ctButton:
    case ctBitButton: size = {graphic->CellIndex & 0xFFFF, (graphic->CellIndex >> 16) & 0xFFFF}; break;
    default: break;
  }
  if (graphic->CellVAlign == vaFull) size.y = cell.y;
  if (graphic->CellHAlign == haFull) size.x = cell.x;
  return size;
}

TPoint TAdvStringGrid::GetPrintGraphicSize(int col, int row, int cell_width, int cell_height, double scale) {
  const TCellGraphic* graphic = GetCellGraphicObject(col, row);
  if (!graphic) return {};
  switch (graphic->CellType) {
    case ctBitmap:
    case ctIcon: {
      const auto* picture = graphic->ObjectAs<TGraphic>();
      return picture ? TPoint{picture->GetWidth(), picture->GetHeight()} : TPoint{};
    }
    case ctDataImage: return GridImages ? TPoint{GridImages->GetWidth(), GridImages->GetHeight()} : TPoint{};
    case ctPicture:
    case ctFilePicture: {
      const TSize fitted = graphic->PictureSize(cell_width, cell_height);
      return {static_cast<int>(Round(fitted.cx / scale)), static_cast<int>(Round(fitted.cy / scale))};
    }
    case ctRadio: return RadioSize(Canvas(), *graphic);
    case ctImages: return ImagesSize(*this, *graphic);
    case ctButton:
    case ctBitButton: return {graphic->CellIndex & 0xFFFF, (graphic->CellIndex >> 16) & 0xFFFF};
    case ctCheckBox:
    case ctDataCheckBox:
    case ctVirtCheckBox: return {ControlLook.CheckSize, ControlLook.CheckSize};
    case ctImageList: return GetCellGraphicSize(col, row);
    default: return {};
  }
}

}  // namespace quillbox
