#pragma once

#include <array>
#include <unordered_map>

#include "wordproc/document/lists/references.h"
#include "wordproc/document/text/chain.h"

// Between two documents no number means the same: fonts, colours, tabs, styles, tables
// and entries are all translated. TWPRTFText::Assign copies a whole document.
namespace quillbox::wp {

class TWPRTFText;
class TWPSpecialTextProperty;

class DocumentCopier {
 public:
  // Enters the source's fonts, tabs and colours into the target's header.
  DocumentCopier(TWPRTFText& target, const TWPRTFText& source);

  // `first` and all behind it, to the end of a chain of the target. Records no undo step.
  void AppendParagraphsFrom(const TWPParRecord* first, ParChain& chain);

  // One character of a stream of them (GetNextChar) to the end of the target's edited
  // text. 13 and 12 start a paragraph in the format of `par`; 0 only moves the cursor there.
  void AppendChar(const TWPCharAttrRecord& attr, char16_t c, const TWPParRecord& par);

 private:
  void PrepareCopyMaps();
  void CopyFormat(const TWPParRecord& from, TWPParRecord& to);
  void CopyCell(const TWPParRecord& from, TWPParRecord& to);
  void CopyText(const TWPParRecord& from, TWPParRecord& to);
  TWPCharAttrRecord MapLook(TWPCharAttrRecord attr) const;
  TWPCharAttrRecord MapAttr(const TWPCharAttrRecord& attr);
  void MapColorsAndTabs(ParProperties& par) const;
  int MapNumbering(const ParProperties& par);
  int MapStyle(int number);
  ObjectPtr CopyObject(TTextObj& entry);
  int MapReference(int number);
  int MapInsertpoint(int number);

  TWPRTFText& target_;
  const TWPRTFText& source_;
  std::array<std::uint8_t, 256> font_map_{};
  std::array<std::uint8_t, 256> color_map_{};
  std::array<int, kTabSlots> tab_map_{};
  std::unordered_map<int, int> tables_;
  std::unordered_map<int, int> references_;
  std::unordered_map<int, int> numberings_;
};

// Body, headers and footers, and the header unless the target's load options ignore the page.
void CopyDocument(const TWPRTFText& source, TWPRTFText& target);

// `target` becomes a document whose body is that header or footer of `source`.
void CopyHeaderFooterTo(const TWPRTFText& source, TWPPagePropertyRange range, TWPPagePropertyKind kind,
                        TWPRTFText& target);
void CopyHeaderFooterTo(const TWPSpecialTextProperty& item, TWPRTFText& target);
// That header or footer of `target` becomes a copy of the body of `source`; null removes it.
void SetHeaderFooterFromText(TWPRTFText& target, TWPPagePropertyRange range, TWPPagePropertyKind kind,
                             const TWPRTFText* source);

// The character at the cursor, which moves on; 13 or 12 between paragraphs, and false with 0
// at the end. `par` is the paragraph that the cursor is in afterwards.
bool GetNextChar(TWPRTFText& text, TWPCharAttrRecord& attr, char16_t& c, const TWPParRecord*& par);

}  // namespace quillbox::wp
