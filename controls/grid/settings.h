#pragma once

#include <string>
#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/base/lists.h"
#include "platform/ui/pictures.h"
#include "platform/ui/printers.h"

// The option objects of the result grid. Each is a member of the grid under the name of
// its class without the T. What is Watched draws the grid again when it changes. What
// they publish stands in settings_published.cpp.
namespace quillbox {

class TAdvStringGrid;

// Copied as a whole, they keep their own grid and their own OnChange.
class GridOptions : public TPersistent {
 public:
  GridOptions() = default;
  GridOptions(const GridOptions&) : TPersistent() {}
  GridOptions& operator=(const GridOptions&) { return *this; }
  void Assign(const TPersistent& source) override;  // all that another one of the class publishes
};

// The look of outline rows.
struct TCellNode : GridOptions {
  explicit TCellNode(TControl* grid) : NodeType(grid, cnFlat), ShowTree(grid, false) {}
  const ClassInfo& Class() const override;
  TColor Color = clSilver;
  Watched<TNodeType> NodeType;
  TColor NodeColor = clBlack;
  TBitmap ExpandGlyph, ContractGlyph;
  Watched<bool> ShowTree;
};

// The editor in a cell makes its row higher or its column wider while the user types.
struct TSizeWhileTyping : GridOptions {
  const ClassInfo& Class() const override;
  bool Height = false;
  bool Width = false;
};

struct TMouseActions : GridOptions {
  const ClassInfo& Class() const override;
  bool ColSelect = false;  // a click on a heading selects the column, the row, everything
  bool RowSelect = false;
  bool AllSelect = false;
  bool DirectEdit = false;
  bool DirectComboDrop = false;
  bool DisjunctRowSelect = false;  // any set of rows, by flags
  bool AllColumnSize = false;      // sizing one column or row sizes all in proportion
  bool AllRowSize = false;
  bool SizeFixedCol = false;
  bool DisjunctCellSelect = false;  // any set of cells
  bool RangeSelectAndEdit = false;
  bool CaretPositioning = false;
};

struct TNavigation : GridOptions {
  const ClassInfo& Class() const override;
  bool AllowInsertRow = false;
  bool AllowDeleteRow = false;
  TInsertPosition InsertPosition = pInsertBefore;
  THomeEndAction HomeEndKey = heFirstLastColumn;
  bool AutoGotoWhenSorted = false;  // typing goes to the row that begins so
  bool AutoGotoIncremental = false;
  bool MoveRowOnSort = false;    // the current and the selected rows stay on their data
  bool KeepHorizScroll = false;  // whole rows never scroll sideways by themselves, so it is always kept

  bool AllowClipboardShortCuts = false;
  bool AllowSmartClipboard = false;  // a paste continues the series that it begins
  bool AllowRTFClipboard = false;
  bool AllowFmtClipboard = false;  // cells with their properties
  bool CopyTable = false;          // a table for word processors, with its headings, goes with the text
  bool AllowClipboardAlways = false;
  bool AllowClipboardRowGrow = true;
  bool AllowClipboardColGrow = true;
  bool CopyHTMLTagsToClipboard = true;

  bool AdvanceOnEnter = false;
  bool AdvanceInsert = false;  // behind the last cell comes a new row or column
  TAdvanceDirection AdvanceDirection = adLeftRight;
  bool AdvanceAuto = false;  // a filled mask counts as Enter
  bool AlwaysEdit = false;
  bool AutoComboDropSize = false;
  bool CursorWalkEditor = false;
  bool ImproveMaskSel = false;
  bool LineFeedOnEnter = false;  // then Ctrl+Enter ends the edit
};

class TColumnSize : public GridOptions {
 public:
  explicit TColumnSize(TAdvStringGrid* grid) : grid_(grid) {}
  TColumnSize& operator=(const TColumnSize& other) {
    Assign(other);
    return *this;
  }
  const ClassInfo& Class() const override;
  bool Save = false;  // widths are kept in the settings file Key, section Section
  std::string Key, Section;
  bool GetStretch() const { return stretch_; }
  void SetStretch(bool on);  // one column takes the room that is left
  int StretchColumn = -1;    // -1: the last one
  bool SynchWithGrid = false;

 private:
  TAdvStringGrid* grid_;
  bool stretch_ = false;
};

struct THTMLSettings : GridOptions {
  const ClassInfo& Class() const override;
  bool SaveColor = true;
  bool SaveFonts = true;
  std::string FooterFile, HeaderFile;
  int BorderSize = 1;
  int CellSpacing = 0;
  int CellPadding = 0;
  std::string TableStyle, PrefixTag, SuffixTag;
  int Width = 100;          // per cent
  bool BreakLines = false;  // in cells, also when the grid does not: a sheet of paper is narrow
  bool XHTML = false;
  std::vector<int> ColumnWidths;  // from the first written column on
};

// Lengths are in tenths of a millimetre.
struct TPrintSettings : GridOptions {
  const ClassInfo& Class() const override;
  TFont Font, HeaderFont, FooterFont;
  TPrintPosition Time = ppNone;
  TPrintPosition Date = ppNone;
  std::string DateFormat = "dd/mm/yyyy";
  TPrintPosition PageNr = ppNone;
  std::string PagePrefix, PageSuffix;
  std::string PageNumSep = "/";
  int PageNumberOffset = 0;
  int MaxPagesOffset = 0;
  TPrintPosition Title = ppNone;
  std::string TitleText;
  TStringList TitleLines;
  bool BoldTitle = false;  // its first line, over plain ones
  int TitleSpacing = 0;
  TPrintBorders Borders = pbNoborder;
  TPenStyle BorderStyle = psSolid;
  bool Centered = false;
  bool RepeatFixedRows = false;
  bool RepeatFixedCols = false;
  int LeftSize = 0, RightSize = 0, HeaderSize = 0, FooterSize = 0;
  int ColumnSpacing = 0, RowSpacing = 0;
  TPrinterOrientation Orientation = poPortrait;
  int FixedWidth = 0;
  bool UseFixedWidth = false;
  int FixedHeight = 0;
  bool UseFixedHeight = false;
  TFitToPage FitToPage = fpNever;
  std::string JobName;
  bool NoAutoSize = false;  // columns and rows as on the screen
  bool NoAutoSizeRow = false;
  bool PrintGraphics = false;
};

class TSortSettings : public GridOptions {
 public:
  explicit TSortSettings(TAdvStringGrid* grid) : grid_(grid) {}
  TSortSettings& operator=(const TSortSettings& other) {
    Assign(other);
    return *this;
  }
  const ClassInfo& Class() const override;
  int Column = 0;  // a real one; outside the grid: nothing is sorted
  bool Show = false;
  bool IndexShow = false;  // several columns, chosen with Shift
  TColor IndexColor = clYellow;
  bool Full = true;  // equal cells are ordered by the columns behind
  bool SingleColumn = false;
  bool IgnoreBlanks = false;
  TSortBlankPosition BlankPos = blFirst;
  bool AutoFormat = true;  // numbers, dates and texts are told apart by themselves
  TSortDirection Direction = sdAscending;
  TBitmap UpGlyph, DownGlyph;
  bool FixedCols = false;
  bool NormalCellsOnly = false;
  int GetRow() const { return row_; }
  void SetRow(int row);  // raises "Sort row should be smaller than number of fixed rows"
  bool AutoColumnMerge = false;

 private:
  TAdvStringGrid* grid_;
  int row_ = 0;
};

struct TControlLook : GridOptions {
  explicit TControlLook(TControl* grid)
      : Color(grid, clBlack),
        CheckSize(grid, 15),
        RadioSize(grid, 10),
        ControlStyle(grid, csClassic),
        FlatButton(grid, false) {}
  const ClassInfo& Class() const override;
  Watched<TColor> Color;
  TBitmap CheckedGlyph, UnCheckedGlyph, RadioOnGlyph, RadioOffGlyph;
  Watched<int> CheckSize;
  Watched<int> RadioSize;
  Watched<TControlStyle> ControlStyle;
  Watched<bool> FlatButton;
};

struct TBackGround : GridOptions {
  explicit TBackGround(TControl* grid)
      : Top(grid, 0), Left(grid, 0), Display(grid, bdTile), Cells(grid, bcNormal) {}
  const ClassInfo& Class() const override;
  Watched<int> Top, Left;
  Watched<TBackGroundDisplay> Display;
  TBitmap Bitmap;
  Watched<TBackGroundCells> Cells;
};

// Rows in two colours by turns.
struct TBands : GridOptions {
  explicit TBands(TControl* grid)
      : Active(grid, false),
        PrimaryColor(grid, clInfoBk),
        PrimaryLength(grid, 1),
        SecondaryColor(grid, clWindow),
        SecondaryLength(grid, 1) {}
  const ClassInfo& Class() const override;
  Watched<bool> Active;
  Watched<TColor> PrimaryColor;
  Watched<int> PrimaryLength;
  Watched<TColor> SecondaryColor;
  Watched<int> SecondaryLength;
  bool Print = false;
  bool IsPrimary(int data_row) const {  // counted from the first row that is not fixed
    const int period = PrimaryLength + SecondaryLength;
    return period <= 0 || data_row % period < PrimaryLength;
  }
};

// A bar below the rows: the last row with its totals, or something of the current row. While it
// is visible the last row is a fixed one.
class TFloatingFooter : public GridOptions {
 public:
  explicit TFloatingFooter(TAdvStringGrid* grid) : grid_(grid) {}
  TFloatingFooter& operator=(const TFloatingFooter& other) {
    Assign(other);
    return *this;
  }
  const ClassInfo& Class() const override;
  bool GetVisible() const { return visible_; }
  void SetVisible(bool visible);
  TFooterStyle GetFooterStyle() const { return style_; }
  void SetFooterStyle(TFooterStyle style);
  TColor GetColor() const { return color_; }  // of the previews
  void SetColor(TColor color);
  int GetColumn() const { return column_; }  // a shown one, for fsColumnPreview
  void SetColumn(int col);
  const std::string& GetCustomTemplate() const { return template_; }  // markup; "<#2>" is column 2
  void SetCustomTemplate(const std::string& pattern);

 private:
  TAdvStringGrid* grid_;
  bool visible_ = false;
  TFooterStyle style_ = fsFixedLastRow;
  TColor color_ = clBtnFace;
  int column_ = 0;
  std::string template_;
};

struct ScrollSettings {
  TScrollType type = ssNormal;
  TColor color = clNone;
  int width = 0;  // 0: the usual one
  bool proportional = false;
};

}  // namespace quillbox
