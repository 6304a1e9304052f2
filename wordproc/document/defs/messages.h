#pragma once

#include <functional>
#include <optional>
#include <string>

namespace quillbox::wp {

// clang-format off
enum TWPVCLString {
  meDefaultUnit_INCH_or_CM, meUnitInch, meUnitCm, meDecimalSeperator, meDefaultCharSet, meFilterRTF,
  meFilterHTML, meFilterTXT, meFilterXML, meFilterCSS, meFilterALL, meFilter, meUserCancel, meReady, meReading,
  meWriting, meFormatA, meFormatB, meClearMemory, meNoSelection, meRichText, mePlainText, meSysError,
  meClearTabs, meObjGraphicFilter, meObjGraphicFilterExt, meObjTextFilter, meObjNotSupported,
  meObjGraphicNotLinked, meObjDelete, meObjInsert, meSaveChangedText, meClearChangedText, meCannotRenameFile,
  meErrorWriteToFile, meErrorReadingFile, meRecursiveToolbarUsage, meWrongScreenmode, meTextNotFound,
  meUndefinedInsertpoint, meNotSupportedProperty, meUseOnlyBitmaps, meWrongUsageOfFastAppend,
  mePaletteCompletelyUsed, meWriterClassNotFound, meReaderClassNotFound, meWrongArgumentError, meIOClassError,
  meNotSupportedError, meutNone, meutAny, meutInput, meutDeleteText, meutChangeAttributes, meutChangeIndent,
  meutChangeSpacing, meutChangeAlignment, meutChangeTabs, meutChangeBorder, meutDeleteSelection,
  meutDragAndDrop, meutPaste, meutChangeTable, meutChangeGraphic, meutChangeCode, meutUpdateStyle,
  meutChangeTemplate, meutInsertBookmark, meutInsertHyperlink, meutInsertField, meDiaAlLeft, meDiaAlCenter,
  meDiaAlRight, meDiaAlJustified, meDiaYes, meDiaNo, meTkLeft, meTkCenter, meTkRight, meTkDecimal,
  meSpacingMultiple, meSpacingAtLeast, meSpacingExact, mePaperCustom, meWrongFormat, meReportTemplateErr,
  meUnicodeModeNotActivated,
};
// clang-format on

const std::string& WPLoadMessage(TWPVCLString message);

// Translation: every message goes out and comes in under "WPString/" and its identifier.
void WPExportMessages(const std::function<void(const std::string& key, const std::string& text)>& write);
void WPImportMessages(const std::function<std::optional<std::string>(const std::string& key)>& read);

// The unit of ruler and page dialog: centimetres until imported messages ask for inches.
enum class DefaultUnit { Inch = 1, Cm = 2 };
DefaultUnit& WPDefaultUnit();

}  // namespace quillbox::wp
