#include "wordproc/document/defs/messages.h"

#include <array>

#include "platform/base/collation.h"

namespace quillbox::wp {
namespace {

struct Message {
  const char* identifier;
  std::string text;

  std::string Key() const { return std::string("WPString/") + identifier; }
};
using MessageTable = std::array<Message, meUnicodeModeNotActivated + 1>;

// In the order of TWPVCLString. The four texts of tab kinds are used by position, which is
// why two of them seem exchanged.
MessageTable& Messages() {
  static MessageTable messages = {{
      {"meDefaultUnit_INCH_or_CM", "INCH"},
      {"meUnitInch", "Inch"},
      {"meUnitCm", "Cm"},
      {"meDecimalSeperator", ""},
      {"meDefaultCharSet", "0"},
      {"meFilterRTF", "RTF files (*.rtf)|*.RTF"},
      {"meFilterHTML", "HTML files (*.htm,*.html)|*.HTM;*.HTML"},
      {"meFilterTXT", "Text files (*.txt)|*.TXT"},
      {"meFilterXML", "XML files (*.xml)|*.XML"},
      {"meFilterCSS", "Stylesheets files (*.CSS)|*.CSS"},
      {"meFilterALL", "All files (*.*)|*.*"},
      {"meFilter",
       "RTF files (*.rtf)|*.RTF|HTML files (*.htm,*.html)|*.HTM;*.HTML|Text files (*.txt)|*.TXT|All files "
       "(*.*)|*.*"},
      {"meUserCancel", "Do you want to abort operation?"},
      {"meReady", "Ready"},
      {"meReading", "reading ..."},
      {"meWriting", "writing ..."},
      {"meFormatA", "formatting ..."},
      {"meFormatB", "formatting ..."},
      {"meClearMemory", "initialize memory"},
      {"meNoSelection", "no text selected"},
      {"meRichText", "RICH"},
      {"mePlainText", "PLAIN"},
      {"meSysError", "Internal Error"},
      {"meClearTabs", "Delete all tab stops?"},
      {"meObjGraphicFilter", "Graphic Files (*.BMP,*.WMF)|*.BMP;*.WMF"},
      {"meObjGraphicFilterExt", "Graphic Files (*.BMP,*.WMF,*.JPG,*.GIF)|*.BMP;*.WMF;*.JPG;*.GIF"},
      {"meObjTextFilter", "Text files (*.TXT)|*.TXT"},
      {"meObjNotSupported", "Cannot use other objects than of type TWPObject."},
      {"meObjGraphicNotLinked", "Graphic support was not linked. Please include unit DOZoVOZ to project."},
      {"meObjDelete", "Delete the object"},
      {"meObjInsert", "Insert new object"},
      {"meSaveChangedText", "Save changed text?"},
      {"meClearChangedText", "Discard changes?"},
      {"meCannotRenameFile", "Cannot rename file %s!"},
      {"meErrorWriteToFile", "Cannot write to file %s!"},
      {"meErrorReadingFile", "Error occurred when reading file %s!"},
      {"meRecursiveToolbarUsage", "property NextToolBar was used recursively"},
      {"meWrongScreenmode", "Wrong ScreenResMode in object "},
      {"meTextNotFound", "Text not found"},
      {"meUndefinedInsertpoint", "Insertpoint not defined. Provide tag or fieldname"},
      {"meNotSupportedProperty", "This property is not yet supported"},
      {"meUseOnlyBitmaps", "Please use only bitmaps"},
      {"meWrongUsageOfFastAppend", "cannot append text to <self>"},
      {"mePaletteCompletelyUsed", "All colors in palette in use"},
      {"meWriterClassNotFound", "Text-Writer class not found "},
      {"meReaderClassNotFound", "Wrong Arguments!"},
      {"meWrongArgumentError", "Text-Reader class not found "},
      {"meIOClassError", "Incorrect IO Class :"},
      {"meNotSupportedError", "Mode not supported"},
      {"meutNone", ""},
      {"meutAny", "Changes"},
      {"meutInput", "Input"},
      {"meutDeleteText", "Delete"},
      {"meutChangeAttributes", "Attribute Modification"},
      {"meutChangeIndent", "Indent Modification"},
      {"meutChangeSpacing", "Spacing Modification"},
      {"meutChangeAlignment", "Alignment Modification"},
      {"meutChangeTabs", "Tabs Modification"},
      {"meutChangeBorder", "Border Modification"},
      {"meutDeleteSelection", "Deletion"},
      {"meutDragAndDrop", "Drag and Drop"},
      {"meutPaste", "Paste"},
      {"meutChangeTable", "Change Table"},
      {"meutChangeGraphic", "Change Graphic"},
      {"meutChangeCode", "Change Code"},
      {"meutUpdateStyle", "Update Style"},
      {"meutChangeTemplate", "Change Template"},
      {"meutInsertBookmark", "Insert Bookmark"},
      {"meutInsertHyperlink", "Insert Hyperlink"},
      {"meutInsertField", "Insert Field"},
      {"meDiaAlLeft", "Left"},
      {"meDiaAlCenter", "Center"},
      {"meDiaAlRight", "Right"},
      {"meDiaAlJustified", "Justified"},
      {"meDiaYes", "Yes"},
      {"meDiaNo", "No"},
      {"meTkLeft", "Left"},
      {"meTkCenter", "Right"},
      {"meTkRight", "Center"},
      {"meTkDecimal", "Decimal"},
      {"meSpacingMultiple", "multiple"},
      {"meSpacingAtLeast", "at least"},
      {"meSpacingExact", "exactly"},
      {"mePaperCustom", "Custom Size"},
      {"meWrongFormat", "File has wrong format!"},
      {"meReportTemplateErr", "Error in Report Template!"},
      {"meUnicodeModeNotActivated", "Unicode mode was not activated"},
  }};
  return messages;
}

}  // namespace

const std::string& WPLoadMessage(TWPVCLString message) { return Messages().at(message).text; }

void WPExportMessages(const std::function<void(const std::string& key, const std::string& text)>& write) {
  for (const Message& message : Messages()) write(message.Key(), message.text);
}

void WPImportMessages(const std::function<std::optional<std::string>(const std::string& key)>& read) {
  for (Message& message : Messages()) message.text = read(message.Key()).value_or(message.text);
  const std::string& unit = WPLoadMessage(meDefaultUnit_INCH_or_CM);
  if (SameText(unit, "INCH")) WPDefaultUnit() = DefaultUnit::Inch;
  if (SameText(unit, "CM")) WPDefaultUnit() = DefaultUnit::Cm;
}

DefaultUnit& WPDefaultUnit() {
  static DefaultUnit unit = DefaultUnit::Cm;
  return unit;
}

}  // namespace quillbox::wp
