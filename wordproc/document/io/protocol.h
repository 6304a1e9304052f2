#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/object.h"
#include "platform/base/streams.h"
#include "wordproc/document/text/chain.h"

// The bases of all readers and writers. One object serves one load or save. The dispatch
// (text_io.h) makes it by its class name, fills the public fields and calls it.
namespace quillbox::wp {

class TTextHeader;
class TWPRTFText;

// Every value but Ok is a failure.
enum class IoResult : std::uint8_t {
  Ok = 0,
  Cancelled = 1,
  ReaderError = 3,
  Refused = 4,
  Failed = 5,
  Incomplete = 6,  // the input broke off and some of its text may be missing, or there was nothing to write
};

class TWPCustomTextReader : public TPersistent {
 public:
  virtual void Init(TStream& stream) = 0;
  // Appends to `chain`, whose one empty paragraph has the format of `Prototype`. Fonts,
  // colours, tabs, entries, headers and footers go straight into `Text`. May raise.
  virtual IoResult Read(TStream& stream, ParChain& chain) = 0;

  virtual void PutChar(char16_t c) = 0;
  virtual void PutCharRaw(char16_t c) = 0;
  virtual void PutControlChar(char16_t c) = 0;
  virtual void PutTab(char16_t c) = 0;
  // Of the HTML tag that is being read.
  virtual std::optional<std::string> GetTagParam(std::string_view name) const { return std::nullopt; }

  TWPRTFText* Text = nullptr;
  TTextHeader* Header = nullptr;
  ParProperties Prototype;        // never that of a cell
  TWPCharAttrRecord CurrentAttr;  // to start with
  int DefaultFont = 0;            // for loIgnoreFonts and loIgnoreFontSize
  int DefaultSize = 0;
  bool Inserting = false;      // the chain goes into a text that exists: leave its page and headers alone
  bool IgnoreBorders = false;  // the pasted paragraphs will take those of their place
  bool DragDropMode = false;
  TStoreHTMLComment HTMLStoreComment = shcFootnote;
  std::string HTMLFilePath;  // where linked pictures lie
  int CodePage = 1252;
  IoResult Error = IoResult::Ok;  // a failure here counts also when Read answers Ok
};

class TWPCustomTextWriter : public TPersistent {
 public:
  // Called in this order, as long as they answer Ok.
  virtual void ClearError() { Error = IoResult::Ok; }
  virtual IoResult SetStream(TStream& stream);
  virtual IoResult Write(TStream& stream) { return IoResult::Ok; }
  virtual IoResult WriteEnd(TStream& stream) { return IoResult::Ok; }

  // True has DefaultFont, DefaultSize and DefaultColor set to the most frequent ones.
  virtual bool WantsDefaultAttributes() const { return false; }

  // All output of this class and of text objects passes here; a writer with a buffer overrides it.
  virtual IoResult WriteRaw(std::string_view bytes);
  IoResult WriteHexData(std::string_view bytes);  // two lower-case digits for each
  static void PutDecimal(std::string& out, std::int64_t value);
  static void PutHexByte(std::string& out, unsigned char byte);

  TStream* Stream = nullptr;
  TWPRTFText* Text = nullptr;
  TextPos Start;
  TextPos End;                     // none: to the end of Start's chain, with the end of its last paragraph
  std::vector<int> OpenBookmarks;  // at Start, by reference: a part of a coded text has the code too
  bool TextIsEmpty = false;
  bool NoNULChar = false;
  bool NoProtectedAttr = false;
  bool CellTextOnly = false;  // the text of one cell, without its table
  bool NoFontTags = false;
  bool ObjectsAlwaysRTF = false;
  bool NoBorders = false;
  TWPWriteBitmapMode WriteBitmapMode = wbmDIBBitmap;
  std::string HTMLFilePath;
  int DefaultFont = 0;
  int DefaultSize = 0;
  int DefaultColor = 0;
  IoResult Error = IoResult::Ok;
};

}  // namespace quillbox::wp
