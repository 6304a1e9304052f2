#pragma once

#include <cstdint>
#include <string_view>

// The control words that the reader knows. Those that begin with "wp", and \inaut, \inspnt and \dureroz,
// are this program's own.
namespace quillbox::wp::rtf {

// Which part of the reader a word goes to.
enum class Topic : std::uint8_t { Symbol, Character, FontsAndColors, Paragraph, Border, Table, Numbering, Stylesheet, Page, Picture, Mark, Destination };

enum class Word : std::uint8_t {
  // Symbol
  Character, Unicode, FallbackLength, Ignorable, Binary, OptionalHyphen, CodePage, DefaultFont, ParagraphEnd, PageBreak, ColumnBreak,
  // Character
  Plain, Font, FontSize, Bold, Italic, Underline, LinkStyle, StrikeOut, Hidden, Capitals, Protected, Super, Sub, NoSuperSub, Raised, Lowered, TextColor, BackgroundColor, RawCode, Automatic,
  // FontsAndColors
  FontCharset, FontCodePage, Red, Green, Blue,
  // Paragraph
  ResetParagraph, IndentLeft, IndentRight, IndentFirst, SpaceBefore, SpaceAfter, LineSpacing, MultipleSpacing, AlignLeft, AlignRight, AlignCenter, AlignBlock, TabStop, TabKind, KeepTogether, KeepGroupWithNext, KeepWithNext, Style, ParagraphId, SelectionMarker, HiddenParagraph, NoWordWrap, NoParagraphLines, ProtectedParagraph, MergeStart, MergeEnd, OutlineBreak, BorderGroupEnd, OutlineLevel, Contents, NumberStyle, NumberText, Preformatted, StoredLineEnd,
  // Border
  Box, BorderTop, BorderLeft, BorderBottom, BorderRight, BorderDouble, BorderDotted, BorderHairline, BorderBar, BorderTableLine, BorderNone, BorderBetween, BorderWidth, BorderSpacing, BorderColor, ForeignBorder, Shading, ShadingBackground, ShadingForeground, CellShading, CellBackground, CellForeground,
  // Table
  RowDefinition, CellGap, RowLeft, RowCentered, RowRight, CellEdge, CellMerged, CellCenter, CellBottom, InTable, CellEnd, RowEnd, TableLeft, TableRight, CellFrame,
  // Numbering
  NumberLevel, NumberBullet, NumberFormat, NumberIndent, NumberFont, NumberSize, NumberPrevious, NumberStart, LevelFormat, ListId, ListOverride, ListLevelNumber,
  // Stylesheet
  BasedOn, OtherStyle,
  // Page
  PaperWidth, PaperHeight, MarginLeft, MarginRight, MarginTop, MarginBottom, MarginHeader, MarginFooter, Landscape, FacingPages, TitlePage, MirroredMargins, SpecialRanges, PrintHeaderFooter, DefaultTab,
  // Picture
  Metafile, EnhancedMetafile, Png, Jpeg, IndependentBitmap, DeviceBitmap, BitmapFile, GoalWidth, GoalHeight, ScaleX, ScaleY, PictureWidth, PictureHeight, BitsPerPixel, BytesPerRow, Anchor, PositionX, PositionY, Wrap, Object, ObjectResult, ObjectWidth, ObjectHeight,
  // Mark
  InsertPoint, DateField, TimeField, PageField, FootnoteMark, FootnoteNumber, PropertyType,
  // Destination
  FontTable, ColorTable, StyleSheet, Info, InfoItem, PropertyName, PropertyValue, Pict, PictureFile, NativeObject, Background, ModernPicture, FallbackPicture, ObjectData, Field, FieldInstruction, FieldResult, FieldFormat, BookmarkStart, BookmarkEnd, Footnote, Header, Footer, Numbering, SectionNumbering, TextBefore, TextAfter, ListText, ListTable, List, ListLevel, LevelText, OverrideTable, TableName, CellName, CellCommand, DataItem, DataName, DataBytes, TwoEncodings, ShapeResult, Transparent, Skipped,
};

struct Keyword {
  std::string_view name;
  Topic topic;
  Word word;
  int default_value = 0;  // for a word without digits
  bool fixed = false;     // the default replaces any digits
};

// The row of RtfKeywordTable with that name, or null. Upper and lower case differ.
const Keyword* FindKeyword(std::string_view name);

}  // namespace quillbox::wp::rtf
