#include "wordproc/document/text/header.h"

#include "platform/base/numbers.h"
#include "wordproc/document/defs/published.h"

// The header as a whole, and its page.
namespace quillbox::wp {
namespace {

constexpr int kLeastTextSize = 100;
constexpr int kLeastHeaderMargin = 254;
constexpr int kStandardTabstop = 720;

constexpr std::array<TColor, kFixedColors> kFixedColorValues = {
    clBlack, clRed,  clGreen, clBlue, clYellow, clFuchsia, clPurple, clMaroon,
    clLime,  clAqua, clTeal,  clNavy, clWhite,  clSilver,  clGray,   clBlack};

int ToDevice(int twips, int resolution) { return MulDiv(twips, resolution, kTwipsPerInch); }

bool IsSizeOf(TWPPageSettings paper, int width, int height) {
  return width == PageDefOf(paper).WidthTW() && height == PageDefOf(paper).HeightTW();
}

}  // namespace

const TWPPageDef& PageDefOf(TWPPageSettings size) {
  static constexpr std::array<TWPPageDef, 8> kPapers = {{
      {-1, true, 21.0, 29.0, "Custom"},
      {1, false, 8.5, 11.0, "Letter 8 1/2 x 11 in"},
      {5, false, 8.5, 14.0, "Legal 8 1/2 x 14 in"},
      {7, false, 7.25, 10.5, "Executive 7.25 x 10.5 in"},
      {8, true, 29.7, 42.0, "DIN A3 297 x 420 mm"},
      {9, true, 21.0, 29.7, "DIN A4 210 x 297 mm"},
      {11, true, 14.8, 21.0, "DIN A5 148 x 210 mm"},
      {70, true, 10.5, 14.8, "DIN A6 105 x 148 mm"},
  }};
  return kPapers.at(size);
}

const ClassInfo& TTextHeader::Info() {
  using H = TTextHeader;
  static const ClassInfo info =
      ClassTable<H>("TTextHeader", TPersistent::Info())
          .Set("StoreOptions", ValueNames<TOneStoreOption>(), &H::StoreOptions)
          .Set("HTMLStoreOptions", ValueNames<TOneHTMLStoreOption>(), &H::HTMLStoreOptions)
          .Set("LoadOptions", ValueNames<TOneLoadOption>(), &H::LoadOptions)
          .Enumeration("UsedUnit", ValueNames<TWPUnit>(), &H::UsedUnit)
          .Field("RoundTabs", &H::RoundTabs)
          .Field("RoundTabsDivForInch", &H::RoundTabsDivForInch)
          .Field("RoundTabsDivForCm", &H::RoundTabsDivForCm)
          .Field("DecimalTabChar", &H::DecimalTabChar)
          .Field("PrintHeaderFooterInPageMargins", &H::PrintHeaderFooterInPageMargins)
          .Add(Setting<H>(
              "DefaultTabstop", [](H& h) { return h.Page.DefaultTabstop; }, &H::SetDefaultTabstop))
          .Field("DefaultPageWidth", &H::DefaultPageWidth)
          .Field("DefaultPageHeight", &H::DefaultPageHeight)
          .Field("DefaultTopMargin", &H::DefaultTopMargin)
          .Field("DefaultBottomMargin", &H::DefaultBottomMargin)
          .Field("DefaultLeftMargin", &H::DefaultLeftMargin)
          .Field("DefaultRightMargin", &H::DefaultRightMargin)
          .Field("DefaultMarginHeader", &H::DefaultMarginHeader)
          .Field("DefaultMarginFooter", &H::DefaultMarginFooter)
          .Field("DefaultLandscape", &H::DefaultLandscape)
          .Add(Setting<H>(
              "MarginMirror", [](H& h) { return h.Page.MarginMirror; }, &H::SetMarginMirror))
          .Property("PageWidth", &H::GetPageWidth, &H::SetPageWidth)
          .Property("PageHeight", &H::GetPageHeight, &H::SetPageHeight)
          .Add(Setting<H>(
              "LeftMargin", [](H& h) { return h.Page.LeftMargin; }, &H::SetLeftMargin))
          .Add(Setting<H>(
              "RightMargin", [](H& h) { return h.Page.RightMargin; }, &H::SetRightMargin))
          .Add(Setting<H>(
              "TopMargin", [](H& h) { return h.Page.TopMargin; }, &H::SetTopMargin))
          .Add(Setting<H>(
              "BottomMargin", [](H& h) { return h.Page.BottomMargin; }, &H::SetBottomMargin))
          .Add(Setting<H>(
              "MarginHeader", [](H& h) { return h.Page.MarginHeader; }, &H::SetMarginHeader))
          .Add(Setting<H>(
              "MarginFooter", [](H& h) { return h.Page.MarginFooter; }, &H::SetMarginFooter))
          .Add(Setting<H>(
              "Landscape", [](H& h) { return h.Page.Landscape; }, &H::SetLandscape))
          // Each of these resets those behind it: width and height, the size of the page, the default size.
          // A document may have brought another size since.
          .Enumeration("PageSize", ValueNames<TWPPageSettings>(), &H::GetPageSize, &H::SetPageSize)
          .StoredIf([](const H& h) { return IsSizeOf(h.GetPageSize(), h.GetPageWidth(), h.GetPageHeight()); })
          .Enumeration("DefaultPageSize", ValueNames<TWPPageSettings>(), &H::GetDefaultPageSize,
                       &H::SetDefaultPageSize)
          .StoredIf(
              [](const H& h) { return IsSizeOf(h.GetDefaultPageSize(), h.DefaultPageWidth, h.DefaultPageHeight); });
  return info;
}

TTextHeader::TTextHeader() {
  ClearTabs();
  Reset();
}

void TTextHeader::Reset() {
  for (int slot = 1; slot < kFontSlots; ++slot) Fonts[slot].Name.clear();
  Colors = {};
  for (int i = 0; i < kFixedColors; ++i) Colors[i] = {kFixedColorValues[i], true};
  DefaultTabKind = TabKind::Left;

  DefaultPageWidth = std::max(DefaultPageWidth, DefaultLeftMargin + DefaultRightMargin + kLeastTextSize);
  DefaultPageHeight = std::max(DefaultPageHeight, DefaultTopMargin + DefaultBottomMargin + kLeastTextSize);
  Page = {.Width = DefaultPageWidth,
          .Height = DefaultPageHeight,
          .LeftMargin = DefaultLeftMargin,
          .RightMargin = DefaultRightMargin,
          .TopMargin = DefaultTopMargin,
          .BottomMargin = DefaultBottomMargin,
          .MarginHeader = DefaultMarginHeader,
          .MarginFooter = DefaultMarginFooter,
          .DefaultTabstop = Page.DefaultTabstop != 0 ? Page.DefaultTabstop : kStandardTabstop,
          .MarginMirror = Page.MarginMirror};
  if (DefaultLandscape) SwitchOrientation();
  UpdateDeviceValues();
}

void TTextHeader::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TTextHeader*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  HTMLStoreOptions = other->HTMLStoreOptions;
  StoreOptions = other->StoreOptions;
  LoadOptions = other->LoadOptions;
  Reset();
  Fonts = other->Fonts;
  TabStops = other->TabStops;
  TabOrder = other->TabOrder;
  CopyPageAndColors(*other);
}

void TTextHeader::CopyPageAndColors(const TTextHeader& source) {
  Colors = source.Colors;
  Page = source.Page;
  DefaultPageWidth = source.DefaultPageWidth;
  DefaultPageHeight = source.DefaultPageHeight;
  DefaultTopMargin = source.DefaultTopMargin;
  DefaultBottomMargin = source.DefaultBottomMargin;
  DefaultLeftMargin = source.DefaultLeftMargin;
  DefaultRightMargin = source.DefaultRightMargin;
  DefaultMarginHeader = source.DefaultMarginHeader;
  DefaultMarginFooter = source.DefaultMarginFooter;
  DefaultLandscape = source.DefaultLandscape;
  default_page_size_ = source.default_page_size_;
  PrintHeaderFooterInPageMargins = source.PrintHeaderFooterInPageMargins;
  SignalChange();
}

void TTextHeader::EndUpdate() {
  UpdateLock = false;
  SignalChange();
}

void TTextHeader::SignalChange(int code) {
  if (UpdateLock) return;
  UpdateDeviceValues();
  if (OnChange) OnChange(code);
}

// ---- Setters of the page ----

void TTextHeader::SetPageWidth(int twips) {
  (Page.Landscape ? Page.Height : Page.Width) = twips;
  default_page_size_ = page_size_ = wp_Custom;
  SignalChange();
}

void TTextHeader::SetPageHeight(int twips) {
  (Page.Landscape ? Page.Width : Page.Height) = twips;
  default_page_size_ = page_size_ = wp_Custom;
  SignalChange();
}

void TTextHeader::SetLeftMargin(int twips) {
  Page.LeftMargin = twips;
  SignalChange();
}

void TTextHeader::SetRightMargin(int twips) {
  Page.RightMargin = twips;
  SignalChange();
}

void TTextHeader::SetTopMargin(int twips) {
  Page.TopMargin = twips;
  SignalChange();
}

void TTextHeader::SetBottomMargin(int twips) {
  Page.BottomMargin = twips;
  SignalChange();
}

void TTextHeader::SetMarginMirror(bool on) {
  Page.MarginMirror = on;
  SignalChange();
}

void TTextHeader::SetDefaultTabstop(int twips) {
  Page.DefaultTabstop = twips;
  SignalChange();
}

void TTextHeader::SetLandscape(bool on) {
  if (on == Page.Landscape) return;
  SwitchOrientation();
  SignalChange();
}

void TTextHeader::SwitchOrientation() {
  std::swap(Page.Width, Page.Height);
  Page.Landscape = !Page.Landscape;
  UpdateDeviceValues();
}

void TTextHeader::SetPageSize(TWPPageSettings size) {
  if (size != wp_Custom) {
    SetPageWidth(PageDefOf(size).WidthTW());
    SetPageHeight(PageDefOf(size).HeightTW());
  }
  page_size_ = size;
}

void TTextHeader::SetDefaultPageSize(TWPPageSettings size) {
  if (size != wp_Custom) {
    DefaultPageWidth = PageDefOf(size).WidthTW();
    DefaultPageHeight = PageDefOf(size).HeightTW();
  }
  default_page_size_ = size;
}

// ---- Device values ----

void TTextHeader::UpdateDeviceValues() {
  Page.MarginHeader = std::max(Page.MarginHeader, kLeastHeaderMargin);
  Page.MarginFooter = std::max(Page.MarginFooter, kLeastHeaderMargin);
  PageDev = Page;
  for (int* across : {&PageDev.Width, &PageDev.LeftMargin, &PageDev.RightMargin})
    *across = ToDevice(*across, Page.Landscape ? ResY : ResX);
  for (int* down :
       {&PageDev.Height, &PageDev.TopMargin, &PageDev.BottomMargin, &PageDev.MarginHeader, &PageDev.MarginFooter})
    *down = ToDevice(*down, Page.Landscape ? ResX : ResY);
  DefaultTabDev = PageDev.DefaultTabstop = ToDevice(Page.DefaultTabstop, ResX);
  TextWidthDev = PageDev.TextWidth();
  TextHeightDev = PageDev.TextHeight();
}

void TTextHeader::UpdateTabDeviceValues() {
  DefaultTabDev = ToDevice(Page.DefaultTabstop, ResX);
  for (TabStop& stop : TabStops) stop.PosDev = ToDevice(stop.Pos, ResX);
  TextWidthDev = ToDevice(Page.TextWidth(), ResX);
  TextHeightDev = ToDevice(Page.TextHeight(), ResY);
}

}  // namespace quillbox::wp
