#include "controls/grid/settings.h"
#include "platform/base/properties.h"

// What the option objects of the result grid publish.
namespace quillbox {

void GridOptions::Assign(const TPersistent& source) {
  if (&source.Class() == &Class())
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

const ClassInfo& TCellNode::Class() const {
  static const ClassInfo info =
      ClassTable<TCellNode>("TCellNode", TPersistent::Info())
          .Field("Color", &TCellNode::Color, std::int64_t{clSilver})
          .Enumeration("NodeType", {"cnFlat", "cn3D", "cnGlyph", "cnLeaf"}, &TCellNode::NodeType, cnFlat)
          .Field("NodeColor", &TCellNode::NodeColor, std::int64_t{clBlack})
          .Object("ExpandGlyph", &TCellNode::ExpandGlyph)
          .Object("ContractGlyph", &TCellNode::ContractGlyph)
          .Field("ShowTree", &TCellNode::ShowTree, false);
  return info;
}

const ClassInfo& TSizeWhileTyping::Class() const {
  static const ClassInfo info = ClassTable<TSizeWhileTyping>("TSizeWhileTyping", TPersistent::Info())
                                    .Field("Height", &TSizeWhileTyping::Height, false)
                                    .Field("Width", &TSizeWhileTyping::Width, false);
  return info;
}

const ClassInfo& TMouseActions::Class() const {
  static const ClassInfo info = ClassTable<TMouseActions>("TMouseActions", TPersistent::Info())
                                    .Field("ColSelect", &TMouseActions::ColSelect, false)
                                    .Field("RowSelect", &TMouseActions::RowSelect, false)
                                    .Field("AllSelect", &TMouseActions::AllSelect, false)
                                    .Field("DirectEdit", &TMouseActions::DirectEdit, false)
                                    .Field("DirectComboDrop", &TMouseActions::DirectComboDrop, false)
                                    .Field("DisjunctRowSelect", &TMouseActions::DisjunctRowSelect, false)
                                    .Field("AllColumnSize", &TMouseActions::AllColumnSize, false)
                                    .Field("AllRowSize", &TMouseActions::AllRowSize, false)
                                    .Field("SizeFixedCol", &TMouseActions::SizeFixedCol, false)
                                    .Field("DisjunctCellSelect", &TMouseActions::DisjunctCellSelect, false)
                                    .Field("RangeSelectAndEdit", &TMouseActions::RangeSelectAndEdit, false)
                                    .Field("CaretPositioning", &TMouseActions::CaretPositioning, false);
  return info;
}

const ClassInfo& TNavigation::Class() const {
  using T = TNavigation;
  static const ClassInfo info =
      ClassTable<T>("TNavigation", TPersistent::Info())
          .Field("AllowInsertRow", &T::AllowInsertRow, false)
          .Field("AllowDeleteRow", &T::AllowDeleteRow, false)
          .Field("AdvanceOnEnter", &T::AdvanceOnEnter, false)
          .Field("AdvanceInsert", &T::AdvanceInsert, false)
          .Field("AutoGotoWhenSorted", &T::AutoGotoWhenSorted, false)
          .Field("AutoGotoIncremental", &T::AutoGotoIncremental, false)
          .Field("AutoComboDropSize", &T::AutoComboDropSize, false)
          .Enumeration("AdvanceDirection", {"adLeftRight", "adTopBottom"}, &T::AdvanceDirection, adLeftRight)
          .Field("AllowClipboardShortCuts", &T::AllowClipboardShortCuts, false)
          .Field("AllowSmartClipboard", &T::AllowSmartClipboard, false)
          .Field("AllowRTFClipboard", &T::AllowRTFClipboard, false)
          .Field("AllowFmtClipboard", &T::AllowFmtClipboard, false)
          .Field("AllowClipboardAlways", &T::AllowClipboardAlways, false)
          .Field("AllowClipboardRowGrow", &T::AllowClipboardRowGrow, true)
          .Field("AllowClipboardColGrow", &T::AllowClipboardColGrow, true)
          .Field("CopyHTMLTagsToClipboard", &T::CopyHTMLTagsToClipboard, true)
          .Field("CopyTable", &T::CopyTable, false)
          .Field("AdvanceAuto", &T::AdvanceAuto, false)
          .Enumeration("InsertPosition", {"pInsertBefore", "pInsertAfter"}, &T::InsertPosition, pInsertBefore)
          .Enumeration("HomeEndKey", {"heFirstLastColumn", "heFirstLastRow"}, &T::HomeEndKey, heFirstLastColumn)
          .Field("CursorWalkEditor", &T::CursorWalkEditor, false)
          .Field("MoveRowOnSort", &T::MoveRowOnSort, false)
          .Field("ImproveMaskSel", &T::ImproveMaskSel, false)
          .Field("AlwaysEdit", &T::AlwaysEdit, false)
          .Field("LineFeedOnEnter", &T::LineFeedOnEnter, false)
          .Field("KeepHorizScroll", &T::KeepHorizScroll, false);
  return info;
}

const ClassInfo& TColumnSize::Class() const {
  using T = TColumnSize;
  static const ClassInfo info = ClassTable<T>("TColumnSize", TPersistent::Info())
                                    .Field("Save", &T::Save, false)
                                    .Field("Key", &T::Key)
                                    .Field("Section", &T::Section)
                                    .Field("StretchColumn", &T::StretchColumn, std::int64_t{-1})
                                    .Property("Stretch", &T::GetStretch, &T::SetStretch, false)
                                    .Field("SynchWithGrid", &T::SynchWithGrid, false);
  return info;
}

const ClassInfo& THTMLSettings::Class() const {
  using T = THTMLSettings;
  static const ClassInfo info = ClassTable<T>("THTMLSettings", TPersistent::Info())
                                    .Field("SaveColor", &T::SaveColor, true)
                                    .Field("SaveFonts", &T::SaveFonts, true)
                                    .Field("FooterFile", &T::FooterFile)
                                    .Field("HeaderFile", &T::HeaderFile)
                                    .Field("BorderSize", &T::BorderSize, std::int64_t{1})
                                    .Field("CellSpacing", &T::CellSpacing, std::int64_t{0})
                                    .Field("CellPadding", &T::CellPadding, std::int64_t{0})
                                    .Field("TableStyle", &T::TableStyle)
                                    .Field("PrefixTag", &T::PrefixTag)
                                    .Field("SuffixTag", &T::SuffixTag)
                                    .Field("Width", &T::Width, std::int64_t{100})
                                    .Field("BreakLines", &T::BreakLines, false)
                                    .Field("XHTML", &T::XHTML, false);
  return info;
}

const ClassInfo& TPrintSettings::Class() const {
  using T = TPrintSettings;
  static const std::vector<std::string> places = {"ppNone",       "ppTopLeft",     "ppTopRight",    "ppTopCenter",
                                                  "ppBottomLeft", "ppBottomRight", "ppBottomCenter"};
  static const ClassInfo info =
      ClassTable<T>("TPrintSettings", TPersistent::Info())
          .Object("Font", &T::Font)
          .Object("HeaderFont", &T::HeaderFont)
          .Object("FooterFont", &T::FooterFont)
          .Enumeration("Time", places, &T::Time, ppNone)
          .Enumeration("Date", places, &T::Date, ppNone)
          .Field("DateFormat", &T::DateFormat, std::string("dd/mm/yyyy"))
          .Enumeration("PageNr", places, &T::PageNr, ppNone)
          .Field("PagePrefix", &T::PagePrefix)
          .Field("PageSuffix", &T::PageSuffix)
          .Field("PageNumSep", &T::PageNumSep, std::string("/"))
          .Field("PageNumberOffset", &T::PageNumberOffset, std::int64_t{0})
          .Field("MaxPagesOffset", &T::MaxPagesOffset, std::int64_t{0})
          .Enumeration("Title", places, &T::Title, ppNone)
          .Field("TitleText", &T::TitleText)
          .Object("TitleLines", &T::TitleLines)
          .Field("BoldTitle", &T::BoldTitle, false)
          .Field("TitleSpacing", &T::TitleSpacing, std::int64_t{0})
          .Enumeration("Borders",
                       {"pbNoborder", "pbSingle", "pbDouble", "pbVertical", "pbHorizontal", "pbAround",
                        "pbAroundVertical", "pbAroundHorizontal", "pbCustom"},
                       &T::Borders, pbNoborder)
          .Enumeration("BorderStyle",
                       {"psSolid", "psDash", "psDot", "psDashDot", "psDashDotDot", "psClear", "psInsideFrame",
                        "psSmallDots"},
                       &T::BorderStyle, psSolid)
          .Field("Centered", &T::Centered, false)
          .Field("RepeatFixedRows", &T::RepeatFixedRows, false)
          .Field("RepeatFixedCols", &T::RepeatFixedCols, false)
          .Field("LeftSize", &T::LeftSize, std::int64_t{0})
          .Field("RightSize", &T::RightSize, std::int64_t{0})
          .Field("HeaderSize", &T::HeaderSize, std::int64_t{0})
          .Field("FooterSize", &T::FooterSize, std::int64_t{0})
          .Field("ColumnSpacing", &T::ColumnSpacing, std::int64_t{0})
          .Field("RowSpacing", &T::RowSpacing, std::int64_t{0})
          .Enumeration("Orientation", {"poPortrait", "poLandscape"}, &T::Orientation, poPortrait)
          .Field("FixedWidth", &T::FixedWidth, std::int64_t{0})
          .Field("UseFixedWidth", &T::UseFixedWidth, false)
          .Field("FixedHeight", &T::FixedHeight, std::int64_t{0})
          .Field("UseFixedHeight", &T::UseFixedHeight, false)
          .Enumeration("FitToPage", {"fpNever", "fpGrow", "fpShrink", "fpAlways", "fpCustom"}, &T::FitToPage,
                       fpNever)
          .Field("JobName", &T::JobName)
          .Field("NoAutoSize", &T::NoAutoSize, false)
          .Field("NoAutoSizeRow", &T::NoAutoSizeRow, false)
          .Field("PrintGraphics", &T::PrintGraphics, false);
  return info;
}

const ClassInfo& TSortSettings::Class() const {
  using T = TSortSettings;
  static const ClassInfo info =
      ClassTable<T>("TSortSettings", TPersistent::Info())
          .Field("Column", &T::Column, std::int64_t{0})
          .Field("Show", &T::Show, false)
          .Field("IndexShow", &T::IndexShow, false)
          .Field("IndexColor", &T::IndexColor, std::int64_t{clYellow})
          .Field("Full", &T::Full, true)
          .Field("SingleColumn", &T::SingleColumn, false)
          .Field("IgnoreBlanks", &T::IgnoreBlanks, false)
          .Enumeration("BlankPos", {"blFirst", "blLast"}, &T::BlankPos, blFirst)
          .Field("AutoFormat", &T::AutoFormat, true)
          .Enumeration("Direction", {"sdAscending", "sdDescending"}, &T::Direction, sdAscending)
          .Object("UpGlyph", &T::UpGlyph)
          .Object("DownGlyph", &T::DownGlyph)
          .Field("FixedCols", &T::FixedCols, false)
          .Field("NormalCellsOnly", &T::NormalCellsOnly, false)
          .Property("Row", &T::GetRow, &T::SetRow, std::int64_t{0})
          .Field("AutoColumnMerge", &T::AutoColumnMerge, false);
  return info;
}

const ClassInfo& TControlLook::Class() const {
  using T = TControlLook;
  static const ClassInfo info =
      ClassTable<T>("TControlLook", TPersistent::Info())
          .Field("Color", &T::Color, std::int64_t{clBlack})
          .Object("CheckedGlyph", &T::CheckedGlyph)
          .Object("UnCheckedGlyph", &T::UnCheckedGlyph)
          .Object("RadioOnGlyph", &T::RadioOnGlyph)
          .Object("RadioOffGlyph", &T::RadioOffGlyph)
          .Field("CheckSize", &T::CheckSize, std::int64_t{15})
          .Field("RadioSize", &T::RadioSize, std::int64_t{10})
          .Enumeration("ControlStyle",
                       {"csClassic", "csFlat", "csWinXP", "csVesper", "csNuvex", "csGlyph", "csTheme"},
                       &T::ControlStyle, csClassic)
          .Field("FlatButton", &T::FlatButton, false);
  return info;
}

const ClassInfo& TBackGround::Class() const {
  using T = TBackGround;
  static const ClassInfo info = ClassTable<T>("TBackGround", TPersistent::Info())
                                    .Field("Top", &T::Top, std::int64_t{0})
                                    .Field("Left", &T::Left, std::int64_t{0})
                                    .Enumeration("Display", {"bdTile", "bdFixed"}, &T::Display, bdTile)
                                    .Object("Bitmap", &T::Bitmap)
                                    .Enumeration("Cells", {"bcNormal", "bcFixed", "bcAll"}, &T::Cells, bcNormal);
  return info;
}

const ClassInfo& TBands::Class() const {
  using T = TBands;
  static const ClassInfo info = ClassTable<T>("TBands", TPersistent::Info())
                                    .Field("Active", &T::Active, false)
                                    .Field("PrimaryColor", &T::PrimaryColor, std::int64_t{clInfoBk})
                                    .Field("PrimaryLength", &T::PrimaryLength, std::int64_t{1})
                                    .Field("SecondaryColor", &T::SecondaryColor, std::int64_t{clWindow})
                                    .Field("SecondaryLength", &T::SecondaryLength, std::int64_t{1})
                                    .Field("Print", &T::Print, false);
  return info;
}

const ClassInfo& TFloatingFooter::Class() const {
  using T = TFloatingFooter;
  static const ClassInfo info =
      ClassTable<T>("TFloatingFooter", TPersistent::Info())
          .Property("Color", &T::GetColor, &T::SetColor, std::int64_t{clBtnFace})
          .Property("Column", &T::GetColumn, &T::SetColumn, std::int64_t{0})
          .Enumeration("FooterStyle", {"fsFixedLastRow", "fsColumnPreview", "fsCustomPreview"}, &T::GetFooterStyle,
                       &T::SetFooterStyle, fsFixedLastRow)
          .Property("CustomTemplate", &T::GetCustomTemplate, &T::SetCustomTemplate)
          .Property("Visible", &T::GetVisible, &T::SetVisible, false);
  return info;
}

}  // namespace quillbox
