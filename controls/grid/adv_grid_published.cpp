#include "controls/grid/adv_grid.h"

#include <algorithm>

#include "controls/grid/markup/html_pictures.h"
#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"

// What the grid publishes, in the order in which a stream sets it again.
namespace quillbox {
namespace {

// A stream may say anything; below nothing, the data would end behind the last row.
PropertyInfo CountOfFixed(std::string name, Watched<int> TAdvStringGrid::*count) {
  PropertyInfo property;
  property.name = std::move(name);
  property.get = [count](const TPersistent& grid) -> PropertyValue {
    return std::int64_t{static_cast<const TAdvStringGrid&>(grid).*count};
  };
  property.set = [count](TPersistent& grid, const PropertyValue& value) {
    static_cast<TAdvStringGrid&>(grid).*count =
        static_cast<int>(std::max<std::int64_t>(0, std::get<std::int64_t>(value)));
  };
  return property;
}

// All widths or heights in pixels: "64,100,64".
PropertyInfo Sizes(std::string name, int (TAdvStringGrid::*count)() const, int (TAdvStringGrid::*usual)() const,
                   int (TAdvStringGrid::*size)(int) const, void (TAdvStringGrid::*set_size)(int, int)) {
  PropertyInfo property;
  property.name = std::move(name);
  property.kind = PropertyKind::String;
  property.get = [=](const TPersistent& object) -> PropertyValue {
    const auto& grid = static_cast<const TAdvStringGrid&>(object);
    TIntList sizes;
    for (int i = 0; i < (grid.*count)(); ++i) sizes.Add((grid.*size)(i));
    return sizes.GetCommaText();
  };
  property.set = [=](TPersistent& object, const PropertyValue& value) {
    auto& grid = static_cast<TAdvStringGrid&>(object);
    int i = 0;
    for (const int one : SizesOfText(std::get<std::string>(value), (grid.*count)())) (grid.*set_size)(i++, one);
  };
  property.stored = [=](const TPersistent& object) {
    const auto& grid = static_cast<const TAdvStringGrid&>(object);
    for (int i = 0; i < (grid.*count)(); ++i)
      if ((grid.*size)(i) != (grid.*usual)()) return true;
    return false;
  };
  return property;
}

}  // namespace

const ClassInfo& TAdvStringGrid::Info() {
  using T = TAdvStringGrid;
  static const ClassInfo info =
      ClassTable<T>("TAdvStringGrid", TBaseGrid::Info())
          .Property("DefaultRowHeight", &T::GetDefaultRowHeight, &T::SetDefaultRowHeight, std::int64_t{21})
          .Field("FixedRowAlways", &T::FixedRowAlways, false)
          .Field("FixedColAlways", &T::FixedColAlways, false)
          .Object("FloatingFooter", &T::FloatingFooter)
          .Add(CountOfFixed("FixedFooters", &T::FixedFooters))
          .StoredIf([](const T& grid) { return grid.FixedFooters != (grid.FloatingFooter.GetVisible() ? 1 : 0); })
          .Add(CountOfFixed("FixedRightCols", &T::FixedRightCols))
          .Field("FixedAsButtons", &T::FixedAsButtons, false)
          .Object("FixedFont", &T::FixedFont)
          .Object("ColumnHeaders", &T::ColumnHeaders)
          .Object("RowHeaders", &T::RowHeaders)
          // Looks
          .Enumeration("Look", {"glStandard", "glSoft", "glClassic", "glNuvex"}, &T::Look, glSoft)
          .Field("Flat", &T::Flat, false)
          .Field("SelectionColor", &T::SelectionColor, std::int64_t{clHighlight})
          .Field("SelectionTextColor", &T::SelectionTextColor, std::int64_t{clHighlightText})
          .Field("SelectionRectangle", &T::SelectionRectangle, false)
          .Field("SelectionResizer", &T::SelectionResizer, false)
          .Field("SelectionRTFKeep", &T::SelectionRTFKeep, false)
          .Field("ShowSelection", &T::ShowSelection, true)
          .Field("HideFocusRect", &T::HideFocusRect, false)
          .Field("ActiveCellShow", &T::ActiveCellShow, false)
          .Object("ActiveCellFont", &T::ActiveCellFont)
          .Field("ActiveCellColor", &T::ActiveCellColor, std::int64_t{clGray})
          .Enumeration("VAlignment", {"vtaTop", "vtaCenter", "vtaBottom"}, &T::VAlignment, vtaTop)
          .Field("WordWrap", &T::WordWrap, false)
          .Field("URLShow", &T::URLShow, false)
          .Field("URLFull", &T::URLFull, false)
          .Field("URLColor", &T::URLColor, std::int64_t{clBlue})
          .Field("URLEdit", &T::URLEdit, false)
          .Field("EnableHTML", &T::EnableHTML, true)
          .Field("EnableBlink", &T::EnableBlink, false)
          .Field("Hovering", &T::Hovering, false)
          .Object("RowIndicator", &T::RowIndicator)
          .Object("BackGround", &T::BackGround)
          .Object("Bands", &T::Bands)
          .Object("CellNode", &T::CellNode)
          .Object("ControlLook", &T::ControlLook)
          .Add(ReferenceField("GridImages", &T::GridImages))
          .Add(ReferenceField("PictureContainer", &T::PictureContainer))
          // Texts and editing
          .Field("FloatFormat", &T::FloatFormat, std::string("%.2f"))
          .Field("AutoNumAlign", &T::AutoNumAlign, false)
          .Field("EnhTextSize", &T::EnhTextSize, false)
          .Field("EditWithTags", &T::EditWithTags, false)
          .Field("Multilinecells", &T::Multilinecells, false)
          .Field("OemConvert", &T::OemConvert, false)
          .Field("ExcelStyleDecimalSeparator", &T::ExcelStyleDecimalSeparator, false)
          .Property("MaxEditLength", &T::GetMaxEditLength, &T::SetMaxEditLength, std::int64_t{0})
          .Field("Lookup", &T::Lookup, false)
          .Field("LookupCaseSensitive", &T::LookupCaseSensitive, false)
          .Field("LookupHistory", &T::LookupHistory, false)
          .Object("LookupItems", &T::LookupItems)
          .Add(ReferenceField("CellChecker", &T::CellChecker))
          // Behaviour
          .Field("EnableWheel", &T::EnableWheel, true)
          .Field("IntelliZoom", &T::IntelliZoom, true)
          .Enumeration("IntelliPan", {"ipNone", "ipVertical", "ipHorizontal", "ipBoth"}, &T::IntelliPan, ipVertical)
          .Field("EnhRowColMove", &T::EnhRowColMove, false)
          .Field("SizeWithForm", &T::SizeWithForm, false)
          .Field("AnchorHint", &T::AnchorHint, false)
          .Field("HTMLHint", &T::HTMLHint, false)
          .Field("HintColor", &T::HintColor, std::int64_t{clInfoBk})
          .Field("HintShowCells", &T::HintShowCells, false)
          .Field("HintShowLargeText", &T::HintShowLargeText, false)
          .Field("HintShowSizing", &T::HintShowSizing, false)
          .Enumeration("ScrollType", {"ssNormal", "ssFlat", "ssEncarta"}, &T::GetScrollType, &T::SetScrollType,
                       ssNormal)
          .Property("ScrollColor", &T::GetScrollColor, &T::SetScrollColor, std::int64_t{clNone})
          .Property("ScrollWidth", &T::GetScrollWidth, &T::SetScrollWidth,
                    std::int64_t{SystemMetrics::scroll_bar_width})
          .Field("ScrollSynch", &T::ScrollSynch, false)
          .Property("ScrollProportional", &T::GetScrollProportional, &T::SetScrollProportional, false)
          .Enumeration("ScrollHints", {"shNone", "shVertical", "shHorizontal", "shBoth"}, &T::ScrollHints, shNone)
          .Object("HTMLSettings", &T::HTMLSettings)
          .Object("MouseActions", &T::MouseActions)
          .Object("Navigation", &T::Navigation)
          .Object("PrintSettings", &T::PrintSettings)
          .Object("SizeWhileTyping", &T::SizeWhileTyping)
          .Object("SortSettings", &T::SortSettings)
          // Sizes, which depend on much of the above
          .Property("AutoSize", &T::GetAutoSize, &T::SetAutoSize, false)
          .Property("FixedColWidth", &T::GetFixedColWidth, &T::SetFixedColWidth)
          .StoredIf([](const T& grid) { return grid.GetFixedColWidth() != grid.GetDefaultColWidth(); })
          .Property("FixedRowHeight", &T::GetFixedRowHeight, &T::SetFixedRowHeight)
          .StoredIf([](const T& grid) { return grid.GetFixedRowHeight() != grid.GetDefaultRowHeight(); })
          .Add(Sizes("ColWidths", &T::GetColCount, &T::GetDefaultColWidth, &T::GetColWidth, &T::SetColWidth))
          .Add(Sizes("RowHeights", &T::GetRowCount, &T::GetDefaultRowHeight, &T::GetRowHeight, &T::SetRowHeight))
          .Object("ColumnSize", &T::ColumnSize)
          .Property("IntegralHeight", &T::GetIntegralHeight, &T::SetIntegralHeight, false)
          .Object("Filter", &T::Filter)
          .Property("FilterActive", &T::GetFilterActive, &T::SetFilterActive, false);
  return info;
}
const ClassInfo& TAdvStringGrid::Class() const { return Info(); }

}  // namespace quillbox
