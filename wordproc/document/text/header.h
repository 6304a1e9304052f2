#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "platform/base/colors.h"
#include "platform/base/lists.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/document/text/par_properties.h"

namespace quillbox::wp {

enum class TabKind : std::uint8_t { Left, Right, Center, Decimal, Any };

struct TabStop {
  int Pos = 0;  // twips; 0 marks a free slot
  int PosDev = 0;
  TabKind Kind = TabKind::Left;
};

struct FontEntry {
  std::string Name;  // empty marks a free slot
  int Family = 0;
  int Charset = kNoCharset;
};

struct ColorEntry {
  TColor Color = clBlack;
  bool Used = false;
  friend bool operator==(const ColorEntry&, const ColorEntry&) = default;
};

// The page as it is laid out: a landscape page is wider than high.
struct PageBlock {
  int Width = 0;
  int Height = 0;
  int LeftMargin = 0;
  int RightMargin = 0;
  int TopMargin = 0;
  int BottomMargin = 0;
  int MarginHeader = 0;
  int MarginFooter = 0;
  int DefaultTabstop = 0;
  bool Landscape = false;
  bool TitlePage = false;
  bool FacingPages = false;
  bool MarginMirror = false;

  int TextWidth() const { return Width - LeftMargin - RightMargin; }
  int TextHeight() const { return Height - TopMargin - BottomMargin; }
  friend bool operator==(const PageBlock&, const PageBlock&) = default;
};

struct TWPPageDef {
  int PaperNumber;  // as printers know it
  bool Metric;      // centimetres, else inches
  double Width;
  double Height;
  std::string_view Name;

  int WidthTW() const { return Metric ? CmToTwips(Width) : InchToTwips(Width); }
  int HeightTW() const { return Metric ? CmToTwips(Height) : InchToTwips(Height); }
};
const TWPPageDef& PageDefOf(TWPPageSettings size);

inline constexpr int kFontSlots = 255;
inline constexpr int kColorSlots = 255;
inline constexpr int kFixedColors = 16;

// What a document has besides its paragraphs: page, fonts, colours, tab stops, and the
// options of readers and writers.
class TTextHeader : public TPersistent {
 public:
  TTextHeader();
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  void Reset();                                     // page, fonts (but slot 0) and colours
  void Assign(const TPersistent& source) override;  // options, fonts, tabs, page and colours
  void CopyPageAndColors(const TTextHeader& source);

  // Several changes of the page, one signal.
  void BeginUpdate() { UpdateLock = true; }
  void EndUpdate();
  void SignalChange(int code = 1);
  bool UpdateLock = false;
  std::function<void(int code)> OnChange;  // the document's: it tells its host

  // ---- Options ----
  TStoreOptions StoreOptions{soAllStylesInCollection, soWordHyperLinkFormat, soWriteObjectsAsRTFBinary};
  THTMLStoreOptions HTMLStoreOptions;
  TLoadOptions LoadOptions{loAddReadParagraphStyles, loOverwriteParagraphStyleAttr};
  TWPUnit UsedUnit = UnitIn;
  bool KeepAttributes = true;  // off in fmPlainText
  char DecimalTabChar = 0;     // 0: the user's decimal separator
  bool PrintHeaderFooterInPageMargins = true;
  std::string DocumentFolder;  // of the file loaded last

  // ---- The page. Readers write `Page` itself; the setters signal the change. ----
  PageBlock Page;
  int GetPageWidth() const { return Page.Landscape ? Page.Height : Page.Width; }  // as in portrait
  int GetPageHeight() const { return Page.Landscape ? Page.Width : Page.Height; }
  int GetPaperWidth() const { return Page.Width; }  // as laid out
  int GetPaperHeight() const { return Page.Height; }
  void SetPageWidth(int twips);
  void SetPageHeight(int twips);
  void SetLeftMargin(int twips);
  void SetRightMargin(int twips);
  void SetTopMargin(int twips);
  void SetBottomMargin(int twips);
  void SetMarginHeader(int twips) { Page.MarginHeader = twips; }
  void SetMarginFooter(int twips) { Page.MarginFooter = twips; }
  void SetMarginMirror(bool on);
  void SetLandscape(bool on);
  void SetDefaultTabstop(int twips);
  TWPPageSettings GetPageSize() const { return page_size_; }
  void SetPageSize(TWPPageSettings size);

  // What Reset returns to.
  int DefaultPageWidth = 12240;
  int DefaultPageHeight = 15840;
  int DefaultTopMargin = 1440;
  int DefaultBottomMargin = 1440;
  int DefaultLeftMargin = 1880;
  int DefaultRightMargin = 1880;
  int DefaultMarginHeader = 720;
  int DefaultMarginFooter = 720;
  bool DefaultLandscape = false;
  TWPPageSettings GetDefaultPageSize() const { return default_page_size_; }
  void SetDefaultPageSize(TWPPageSettings size);

  // ---- The page in dots of the device that the layout uses ----
  int ResX = kScreenPixelsPerInch;
  int ResY = kScreenPixelsPerInch;
  int YOffsetX2 = 282;  // the gap between pages on the screen, twips
  PageBlock PageDev;
  int TextWidthDev = 0;
  int TextHeightDev = 0;
  int DefaultTabDev = 0;
  void UpdateDeviceValues();
  void UpdateTabDeviceValues();

  // ---- Fonts. Every value of a character's `Font` is a valid index. ----
  std::array<FontEntry, 256> Fonts;
  int AddFont(std::string_view name) { return AddFontCharset(name, kNoCharset); }
  int AddFontCharset(std::string_view name, int charset);  // 0 when the table is full
  void ClearFonts();

  // ---- Colours. Entry 0 is the automatic colour. ----
  std::array<ColorEntry, 256> Colors;
  // The nearest entry if it is near enough or the table is full, else a new one.
  // `extended` reaches beyond the 16 fixed entries.
  bool FindColor(TColor color, bool extended, int& index);
  int GetColorIndex(TColor color);
  TColor ColorOfIndex(int index) const;

  // ---- Tab stops, which paragraphs name by their slots ----
  std::array<TabStop, kTabSlots> TabStops;
  std::array<std::uint8_t, kTabSlots> TabOrder{};  // the slots by position, free ones last
  TabSet WorkTabSet;                               // those added since it was last cleared
  TabKind DefaultTabKind = TabKind::Left;          // for TabKind::Any
  bool ExactTabs = false;                          // no rounding in the next AddTab
  bool RoundTabs = true;
  int RoundTabsDivForInch = 90;
  int RoundTabsDivForCm = 144;
  std::function<void()> OnTabTableFull;  // the document's: it frees unused slots
  int RoundTabPos(int position) const;
  int FindTab(int position, TabKind kind, const TabSet& set) const;  // the slot, or -1
  int FindTabIndex(int& position, TabKind kind) const;
  int AddTab(int position, TabKind kind);
  int ClearTabsAndAdd(int position, TabKind kind);
  void SortTabs();
  void ClearTabs();
  // Whether exactly one of the paragraph's stops is a decimal one.
  bool IsWPTabParagraph(const ParProperties& par) const;

 private:
  void SwitchOrientation();
  TWPPageSettings page_size_ = wp_Custom;
  TWPPageSettings default_page_size_ = wp_Custom;
};

// The numbers of the fixed colours and of the others in use, as the items of a list.
void WPFillColorCombo(const TTextHeader& header, TStrings& items);

}  // namespace quillbox::wp
