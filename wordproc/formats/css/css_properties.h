#pragma once

#include <cstdint>
#include <string_view>

namespace quillbox::wp {

// A property is its place in this list. Place 0 matches nothing.
inline constexpr std::string_view CSSPropertyNames[] = {"XXnameXX", "direction", "font", "font-family", "font-size", "font-style", "font-variant", "font-weight", "ime-mode", "layout-grid", "layout-grid-char", "layout-grid-line", "layout-grid-mode", "layout-grid-type", "letter-spacing", "line-break", "line-height", "min-height", "ruby-align", "ruby-overhang", "ruby-position", "text-align", "text-autospace", "text-decoration", "text-indent", "text-justify", "text-kashida-space", "text-overflow", "text-transform", "text-underline-position", "unicode-bidi", "vertical-align", "white-space", "word-break", "word-spacing", "word-wrap", "writing-mode", "background-attachment", "background-color", "background-image", "background-position", "background-position-x", "background-position-y", "background-repeat", "color", "border", "border-bottom", "border-bottom-color", "border-bottom-style", "border-bottom-width", "border-collapse", "border-color", "border-left", "border-left-color", "border-left-style", "border-left-width", "border-right", "border-right-color", "border-right-style", "border-right-width", "border-style", "border-top", "border-top-color", "border-top-style", "border-top-width", "border-width", "clear", "float", "layout-flow", "margin", "margin-bottom", "margin-left", "margin-right", "margin-top", "padding", "padding-bottom", "padding-left", "padding-right", "padding-top", "scrollbar-3dlight-color", "scrollbar-arrow-color", "scrollbar-base-color", "scrollbar-darkshadow-color", "scrollbar-face-color", "scrollbar-highlight-color", "scrollbar-shadow-color", "table-layout", "zoom", "list-style", "list-style-image", "list-style-position", "list-style-type", "clip", "height", "left", "overflow", "overflow-x", "overflow-y", "position", "right", "top", "visibility", "width", "z-index", "pageBreakAfter", "pageBreakBefore", "tabstop", "tabstop-left", "tabstop-right", "tabstop-center", "tabstop-decimal"};

// Those that have an effect in a document.
enum class CssProperty : std::uint8_t {
  Unknown = 0,
  Font = 2,
  FontFamily = 3,
  FontSize = 4,
  FontStyle = 5,
  FontVariant = 6,
  FontWeight = 7,
  LineHeight = 16,
  TextAlign = 21,
  TextDecoration = 23,
  TextIndent = 24,
  TextTransform = 28,
  BackgroundColor = 38,
  Color = 44,
  BorderBottom = 46,
  BorderBottomStyle = 48,
  BorderLeft = 52,
  BorderLeftStyle = 54,
  BorderRight = 56,
  BorderRightStyle = 58,
  BorderStyle = 60,
  BorderTop = 61,
  BorderTopStyle = 63,
  BorderWidth = 65,
  Margin = 69,
  MarginBottom = 70,
  MarginLeft = 71,
  MarginRight = 72,
  MarginTop = 73,
  ListStyle = 88,
  Tabstop = 106,
  TabstopLeft = 107,
  TabstopRight = 108,
  TabstopCenter = 109,
  TabstopDecimal = 110,
};

}  // namespace quillbox::wp
