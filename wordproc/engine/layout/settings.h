#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "platform/base/object.h"
#include "wordproc/document/defs/options.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

// What a view shows of the pages.
enum class PageViewFlag : std::uint8_t {
  TopMargin,
  BottomMargin,
  LeftMargin,
  RightMargin,
  Headers,
  Footers,
  Gap,              // pages follow each other with a small gap and a line in it
  Frame,            // sheets of paper on the desktop
  OnlyForcedBreaks  // the gap is shown only where the text asks for a new page
};
using PageViewFlags = EnumSet<PageViewFlag, std::uint16_t>;
PageViewFlags PageViewOf(TWPLayoutMode mode);

// All that decides lines and pages besides the document. The layout notices a change by itself.
struct LayoutSettings {
  int Resolution = kScreenPixelsPerInch;  // layout units to the inch: pixels at 100 %, or twips
  bool WYSIWYG = false;                   // widths are those of the reference device, rounded to layout units
  int Resizing = 100;                     // percent, of the fonts alone
  int WrapWidth = 0;                      // layout units; 0: the page's text width
  bool NoMargins = false;                 // no indents, and lines of any length
  bool ForPaper = false;                  // no anchors and codes, and only the highlights that are printed
  PageViewFlags PageView;
  int MaxLineChars = 0;  // 0: any number
  TWPDBCSMode DBCSMode;
  bool MaskLetters = false;     // letters without a colour are shown as "*"
  bool KeepLineBreaks = false;  // lines and pages end where they did, whatever the new measures say
  bool KeepPageBreaks = false;

  friend bool operator==(const LayoutSettings&, const LayoutSettings&) = default;
};

// Numbers of characters of a word after which a hyphen may stand, rising; 0 ends the list.
using HyphenPoints = std::array<std::uint8_t, 8>;

enum class SpellResult : std::uint8_t { Ignore, Misspelled, HyphenPointsGiven };
using SpellResults = EnumSet<SpellResult, std::uint8_t>;

using TMeasurePageEvent = TEvent<int /*page, from 0*/, int& /*height*/, int& /*top margin*/, int& /*bottom*/>;
using THyphenateEvent = TEvent<const std::u16string& /*word*/, int& /*count*/, HyphenPoints&>;
using TMeasureCharEvent =
    TEvent<bool& /*keep the measures*/, const TWPCharAttrRecord&, double& /*height factor*/, double& /*width*/>;
using TEditFieldGetSizeEvent = TEvent<const std::string& /*name*/, TextPos /*end mark*/, int /*characters*/,
                                      int /*their twips*/, bool& /*reach the next tab*/, int& /*mark's twips*/>;
using TSpellCheckWordEvent = TEvent<const std::u16string& /*word*/, HyphenPoints&, SpellResults&>;

// Fired with the editor as the sender. After assigning one that changes measures, call RefreshLayout.
struct LayoutEvents {
  TMeasurePageEvent OnMeasurePage;  // twips
  TNotifyEvent OnChangedPageBreak;  // after the body was paginated
  THyphenateEvent OnHyphenate;
  TMeasureCharEvent OnMeasureChar;
  TEditFieldGetSizeEvent OnEditFieldGetSize;
  TSpellCheckWordEvent OnSpellCheckWord;
  TEvent<TWPParRecord&> OnCheckParagraph;  // instead of the former
};

}  // namespace quillbox::wp
