#pragma once

#include <string>

#include "wordproc/document/io/protocol.h"
#include "wordproc/document/undo/kinds.h"

namespace quillbox::wp {

// Loading and saving: the part `Io` of a document. It concerns the edited text.
class TWPRTFTextIo {
 public:
  explicit TWPRTFTextIo(TWPRTFText& text) : text_(text) {}

  // ---- Loading. It fills an empty text and inserts into any other: Clear first to replace. ----
  // An error of the reader does not pass: test the result, which is also left in
  // LastIOResult. An unknown class and a file that cannot be opened raise.
  IoResult LoadFromStream(TStream& stream);
  IoResult LoadFromFile(const std::string& name);
  IoResult LoadFromFileStream(TStream& stream, const std::string& name);
  IoResult ReadFromStream(TStream& stream, TWPCustomTextReader& reader);  // lets errors pass
  // Into a chain that shares this document's tables; as RTF without a reader.
  IoResult ReadIntoChain(TStream& stream, ParChain& chain, TWPCustomTextReader* reader = nullptr);

  // ---- Saving ----
  IoResult SaveToStream(TStream& stream);
  IoResult SaveSelectionToStream(TStream& stream);
  IoResult SaveRangeToStream(const std::string& format, TextRange range, TStream& stream);
  // The old file stays until the new one is complete. Raises "Cannot write to file %s!".
  void SaveToFile(const std::string& name);
  IoResult WriteWithWriter(TStream& stream, TWPCustomTextWriter& writer);
  IoResult WriteSelectionWithWriter(TStream& stream, TWPCustomTextWriter& writer);
  // No start: from the first paragraph; no end: to the end of the chain; no writer: RTF.
  IoResult WriteRangeWithWriter(TextRange range, TStream& stream, TWPCustomTextWriter* writer);

  IoResult SaveHeaderFooterToStream(TWPPagePropertyRange range, TWPPagePropertyKind kind, TStream& stream);
  IoResult LoadHeaderFooterFromStream(TWPPagePropertyRange range, TWPPagePropertyKind kind, TStream& stream);

  // The property "Data" of the document.
  void ReadData(TStream& stream);
  void WriteData(TStream& stream);

  // ---- Settings ----
  std::string TextLoadFormat = "AUTO";  // see format_choice.h
  std::string TextSaveFormat = "AUTO";
  std::string HTMLFilePath;  // for linked pictures; empty: the folder of the file
  TStoreHTMLComment HTMLStoreComment = shcFootnote;
  TWPHTMLCreateImages HTMLCreateImages = wpciDontCreateImages;
  TWPWriteBitmapMode WriteBitmapMode = wbmDIBBitmap;
  TWPObjectWriteRTFModeGlobal WriteObjectMode = wobDependingOnObject;
  bool KeepColorUsage = false;     // a save marks exactly the colours in use
  bool KeepCursorOnce = false;     // the next load leaves the cursor at the start
  bool IgnoreStoredLines = false;  // line breaks recorded in a file are not taken over

  // ---- Set by the editor for the time of one copy, paste or drop ----
  UndoAction InsertUndoKind = UndoAction::None;  // any other inserts, also into an empty text
  bool PasteKeepIndents = false;
  bool PasteKeepBorders = false;
  bool PasteKeepShading = false;
  bool NoWriteProtectedAttr = false;
  bool WriteCellTextOnly = false;
  bool DragDropMode = false;

  // ---- State ----
  IoResult LastIOResult = IoResult::Ok;
  std::string LastErrorMessage;  // why the last load failed
  std::string LastFileName;      // loaded or saved
  std::string LastLoadPath;
  std::string LastFileExt;  // these three only during a file operation
  std::string SaveFileName;
  bool SavingToFile = false;

 private:
  void PrepareReader(TWPCustomTextReader& reader) const;
  IoResult ReadReplacing(TStream& stream, TWPCustomTextReader& reader);
  IoResult ReadInserting(TStream& stream, TWPCustomTextReader& reader);
  void PrepareWriter(TWPCustomTextWriter& writer) const;

  TWPRTFText& text_;
};

}  // namespace quillbox::wp
