#pragma once

#include <compare>
#include <utility>

#include "platform/base/errors.h"
#include "platform/ui/controls.h"

// The enumerations of the result grid, its error, and the small types that its parts share.
namespace quillbox {

QUILLBOX_ERROR(EAdvGridError, Exception);

enum TVAlignment { vtaTop, vtaCenter, vtaBottom };
enum TGridLook { glStandard, glSoft, glClassic, glNuvex };

enum TCellType {
  ctBitmap,
  ctIcon,
  ctNone,
  ctImageList,
  ctCheckBox,
  ctDataCheckBox,
  ctRotated,
  ctDataImage,
  ctNode,
  ctRadio,
  ctEmpty,
  ctImages,
  ctPicture,
  ctFilePicture,
  ctValue,
  ctProgress,
  ctComment,
  ctButton,
  ctBitButton,
  ctVirtCheckBox,
};
enum TCellVAlign { vaTop, vaBottom, vaCenter, vaUnderText, vaAboveText, vaFull };
enum TCellHAlign { haLeft, haRight, haCenter, haBeforeText, haAfterText, haFull };

// What a cell's text is, by its own look.
enum class TextKind { Plain = 0, Html = 1, RichText = 2, Formula = 3 };

enum TEditorType {
  edNormal,
  edSpinEdit,
  edComboEdit,
  edComboList,
  edEditBtn,
  edCheckBox,
  edDateEdit,
  edDateEditUpDown,
  edTimeEdit,
  edButton,
  edDataCheckBox,
  edNumeric,
  edPositiveNumeric,
  edFloat,
  edCapital,
  edMixedCase,
  edPassword,
  edUnitEditBtn,
  edLowerCase,
  edUpperCase,
  edFloatSpinEdit,
  edTimeSpinEdit,
  edDateSpinEdit,
  edNumericEditBtn,
  edFloatEditBtn,
  edCustom,
  edRichEdit,
};

enum TSortStyle {
  ssAutoDetect,
  ssText,
  ssNumber,
  ssDateTime,
  ssTextUpper,
  ssTextExact,
  ssDateDMY,
  ssDateMDY,
  ssUserCompare,
  ssNumberGrouped,
  ssLocaleText,
  ssLocaleTextNoCase,
  ssUserRowCompare,
  ssPlainText,
  ssImageIndex,
  ssCheckState,
};
enum TSortDirection { sdAscending, sdDescending };
enum TSortBlankPosition { blFirst, blLast };

enum TNodeType { cnFlat, cn3D, cnGlyph, cnLeaf };
enum TAdvanceDirection { adLeftRight, adTopBottom };
enum TInsertPosition { pInsertBefore, pInsertAfter };
enum THomeEndAction { heFirstLastColumn, heFirstLastRow };
enum TPrintPosition { ppNone, ppTopLeft, ppTopRight, ppTopCenter, ppBottomLeft, ppBottomRight, ppBottomCenter };
enum TPrintBorders {
  pbNoborder,
  pbSingle,
  pbDouble,
  pbVertical,
  pbHorizontal,
  pbAround,
  pbAroundVertical,
  pbAroundHorizontal,
  pbCustom,
};
enum TFitToPage { fpNever, fpGrow, fpShrink, fpAlways, fpCustom };
enum TControlStyle { csClassic, csFlat, csWinXP, csVesper, csNuvex, csGlyph, csTheme };
enum TBackGroundDisplay { bdTile, bdFixed };
enum TBackGroundCells { bcNormal, bcFixed, bcAll };
enum TFooterStyle { fsFixedLastRow, fsColumnPreview, fsCustomPreview };
enum TScrollType { ssNormal, ssFlat, ssEncarta };
enum TScrollHintType { shNone, shVertical, shHorizontal, shBoth };
enum TIntelliPan { ipNone, ipVertical, ipHorizontal, ipBoth };

// Sides of a cell that an event may ask to be drawn.
enum TCellBorder : unsigned { cbTop = 1, cbLeft = 2, cbRight = 4, cbBottom = 8 };
using TCellBorders = unsigned;

// No visual styles of another system here: controls in cells are drawn by the canvas.
constexpr bool ThemesActive() { return false; }

// Columns have two numbers: their place in the store, and their place on the screen,
// where hidden ones are left out. Inside the grid the two don't mix.
template <class Tag>
struct ColumnNumber {
  int value = 0;
  constexpr explicit ColumnNumber(int v) : value(v) {}
  constexpr ColumnNumber& operator++() {
    ++value;
    return *this;
  }
  // NOLINTNEXTLINE(modernize-use-nullptr): it sees a 0 in the comparison that the compiler makes
  friend constexpr auto operator<=>(const ColumnNumber&, const ColumnNumber&) = default;
  friend constexpr ColumnNumber operator+(ColumnNumber a, int n) { return ColumnNumber(a.value + n); }
  friend constexpr ColumnNumber operator-(ColumnNumber a, int n) { return ColumnNumber(a.value - n); }
};
using RealCol = ColumnNumber<struct InTheStore>;
using ShownCol = ColumnNumber<struct OnTheScreen>;

// A public property whose change draws its control again.
template <class T>
class Watched {
 public:
  using Value = T;
  Watched(TControl* control, T value) : control_(control), value_(std::move(value)) {}
  Watched(const Watched&) = delete;
  Watched& operator=(const Watched& other) { return *this = other.value_; }
  Watched& operator=(const T& value) {
    if (value == value_) return *this;
    value_ = value;
    control_->Invalidate();
    return *this;
  }
  operator const T&() const { return value_; }

 private:
  TControl* control_;
  T value_;
};

}  // namespace quillbox
