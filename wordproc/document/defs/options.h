#pragma once

#include <cstdint>

#include "wordproc/document/defs/enum_set.h"

// The enumerations and option sets that all layers of the word processor share.
namespace quillbox::wp {

// clang-format off
enum TWPMemoryFormat : std::uint8_t {
  fmRichText,         // readers and keyboard deliver only what the fonts' code pages hold
  fmPlainText,        // all characters have one attribute
  fmRichTextUnicode,
};
enum TParAlign : std::uint8_t { paralLeft, paralCenter, paralRight, paralBlock };
enum TParVertAlign : std::uint8_t { paralVertTop, paralVertCenter, paralVertBottom };
enum TThreeState : std::uint8_t { tsIgnore, tsTRUE, tsFALSE };
enum TWPPagePropertyKind : std::uint8_t { wpIsHeader, wpIsFooter };
enum TWPPagePropertyRange : std::uint8_t {
  wpraOnAllPages, wpraOnOddPages, wpraOnEvenPages, wpraOnFirstPage, wpraOnLastPage,
  wpraNotOnFirstAndLastPages, wpraNamed, wpraIgnored,
};
enum TWPNumberStyle : std::uint8_t { wp_none, wp_bullet, wp_lg_a, wp_a, wp_lg_i, wp_i, wp_1 };
enum TWPPageSettings : std::uint8_t {
  wp_Custom, wp_Letter, wp_Legal, wp_Executive, wp_DinA3, wp_DinA4, wp_DinA5, wp_DinA6,
};
enum TWPUnit : std::uint8_t { UnitCm, UnitIn, UnitPt, UnitPix };
enum TWPEditUnit : std::uint8_t { euTwips, euInch, euCm, euPt, euPercent, euMultiple, euStandard };
enum TWPLayoutMode : std::uint8_t {
  wplayNormal, wplayPageGap, wplayLayout, wplayFullLayout, wplayShowManualPageBreaks,
};
enum TWPAutoZoom : std::uint8_t { wpAutoZoomOff, wpAutoZoomWidth, wpAutoZoomFullPage };
enum TWPScreenResMode : std::uint8_t { rmNormal, rm1440 };
enum TWPPrintHeaderFooter : std::uint8_t { wprNever, wprOnAllPages, wprNotOnFirstPage, wprOnlyOnFirstPage };
enum TStoreHTMLComment : std::uint8_t { shcFootnote, shcHiddenFootnote, shcField, shcOFF };
enum TWPHTMLCreateImages : std::uint8_t { wpciDontCreateImages, wpciCreateImages, wpciCreateImageEvent };
enum TWPWriteBitmapMode : std::uint8_t { wbmBMPFile, wbmWBitmap, wbmDIBBitmap };
enum TWPObjectWriteRTFModeGlobal : std::uint8_t { wobDependingOnObject, wobStandard, wobRTF, wobStandardAndRTF };
enum TWPObjectWriteRTFMode : std::uint8_t { wobOnlyStandard, wobOnlyRTF, wobBoth };
enum TWPTextEffect : std::uint8_t { wpeffNone, wpeffPopup, wpeffOutline };

// Which attributes protect text against editing.
enum TProtectProps : std::uint8_t {
  ppProtected, ppHidden, ppIsInsertpoint, ppAutomatic, ppIsInvisible, ppParProtected,
  ppProtectSelectedTextToo, ppDontCopyProtectedAttribute, ppDontUseAttrOfProtected, ppNoEditAfterProtection,
  ppInsertBetweenProtectedPar, ppAllowEditAtTextEnd, ppAllExceptForEditFields, ppNotUsedForSpellAsYouGo,
};
using TProtectProp = EnumSet<TProtectProps>;

enum TWPViewOption : std::uint8_t {
  wpUseDoubleBuffer, wpGrayTables, wpShowGridlines, wpShowCR, wpShowNL, wpShowSPC, wpShowHardSPC, wpShowTAB,
  wpHideObjectFrame, wpShowObjectAnchors, wpShowBookmarkCodes, wpShowEmbeddedCodes, wpShowReferenceObjects,
  wpShowInvisibleText, wpShowPageNRinGap, wpDrawFineUnderlines, wpCenterLinesVertically,
  wpUseAbsoluteFontHeight, wpDontGrayHeaderFooterInLayout, wpThinObjectFrames, wpNoTransparentFloatingObjects,
  wpNoEndOfDocumentLine, wpHideSelection, wpDontIgnoreTabsInRightMargin, wpUseWatermark, wpDontAutohideBorders,
  wpWriteRightToLeft, wpAutoWriteRightToLeft,
};
using TWPViewOptions = EnumSet<TWPViewOption>;

enum TWPEditOption : std::uint8_t {
  wpTableResizing, wpTableOneCellResizing, wpTableColumnResizing, wpObjectMoving, wpObjectResizingWidth,
  wpObjectResizingHeight, wpObjectResizingKeepRatio, wpObjectSelecting, wpObjectDeletion,
  wpFieldObjectsAsGraphicObjects, wpSpreadsheetCursorMovement, wpAutoInsertRow, wpNoEditOutsideTable,
  wpActivateUndo, wpActivateUndoHotkey, wpActivateRedo, wpActivateRedoHotkey, wpAlwaysInsert,
  wpDeactivateCharsetSwitching, wpMoveCPOnPageUpDown, wpAutoDetectHyperlinks, wpNoHorzScrolling,
  wpNoVertScrolling, wpDontJoinParsWithDifferentStyles, wpNoAutomaticHangingBulletsAndNumbers, wpMDIDragAndDrop,
  wpDontDeleteExtraSpace, wpUseHyphenation, wpDontSelectCompleteField, wpStreamUndoOperation,
  wpToolBarDisableDifferentFontsInSelections, wpTabToEditFields,
};
using TWPEditOptions = EnumSet<TWPEditOption>;

enum TWPPrintOption : std::uint8_t {
  wpIgnoreBorders, wpIgnoreShading, wpIgnoreText, wpIgnoreGraphics, wpDoNotChangePrinterDefaults,
  wpDontPrintWatermark, wpDontReadPapernamesFromPrinter,
};
using TWPPrintOptions = EnumSet<TWPPrintOption>;

enum TWPFormatOption : std::uint8_t {
  wpfDontBreakTables, wpfDontBreakTableRows, wpfIgnoreKeep, wpfIgnoreKeepN, wpfAvoidWidows, wpfAvoidOrphans,
  wpfCenterOnPageVert, wpfIgnoreRightMarginAfterTabstop,
};
using TWPFormatOptions = EnumSet<TWPFormatOption>;

enum TOneStoreOption : std::uint8_t {
  soNoColorTableInRTF, soNoPageFormatInRTF, soHardLineBreaks, soNoNULLChar, soNoNumberCompatibilityText,
  soOnlyNumberCompatibilityText, soSimpleNumberCompatibilityText, soNoOutlineStyleTable,
  soOldStyleOutlineStyleTable, soNoHeaderText, soNoFooterText, soWordwrapInformation, soPagebreakInformation,
  soNewParInTableCell, soNoShadingInformation, soNoStyleTable, soAllStylesInCollection, soANSIFormfeedCode,
  soWordHyperLinkFormat, soNoRTFVariables, soDontRenameToBAKFile, soDontDeleteBAKFile,
  soWriteObjectsAsRTFBinary, soSelectionMarker,
};
using TStoreOptions = EnumSet<TOneStoreOption>;

enum TOneHTMLStoreOption : std::uint8_t {
  soOnlyHTMLBody, soNoBasefontTag, soAllFontInformation, soNoSPANBackgroundColor, soOnlyFieldTags, soNoEntities,
  soCreateImageEventForAllImages, soAllUnicodeEntities, soNoHeaderFooterText,
};
using THTMLStoreOptions = EnumSet<TOneHTMLStoreOption>;

enum TOneLoadOption : std::uint8_t {
  loIgnoreDefaultTabstop, loIgnorePageSize, loIgnoreHeaderFooter, loDontAddRTFVariables, loIgnorePageMargins,
  loIgnoreOutlineStyles, loIgnoreFonts, loIgnoreFontSize, soIgnoreWordwrapInformation, loIgnoreColorTable,
  loPrintHeaderFooterParameter, loApplyParagraphStylesAfterReading, loAddReadParagraphStyles,
  loDontAddReadParagraphStyleNames, loOverwriteParagraphStyleAttr, loDontLockAttrDifferentToStyle,
  loANSIFormfeedCode, loOnlyListText, loLoadKEEPNProperty, loSelectionMarker, loIgnoreGraphics,
};
using TLoadOptions = EnumSet<TOneLoadOption>;

enum TWPEditBoxMode : std::uint8_t {
  wpemLimitTextHeight, wpemLimitTextWidth, wpemAutoSizeWidth, wpemAutoSizeHeight, wpemCheckCursorMovement,
  wpemCheckTextFlow,
};
using TWPEditBoxModes = EnumSet<TWPEditBoxMode>;

enum TWPDBCSOneMode : std::uint8_t { wpdb_Enabled, wpdb_OnlyNotANSIChar, wpdb_CalcCharWidth, wpdb_NoWordWrapAtSpace };
using TWPDBCSMode = EnumSet<TWPDBCSOneMode>;
// clang-format on

}  // namespace quillbox::wp
