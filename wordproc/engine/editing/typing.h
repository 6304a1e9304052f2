#pragma once

#include <string>
#include <string_view>

#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

// Besides kLineBreak, kPageBreak and kParagraphEnd, these act as keys in the input.
inline constexpr char16_t kBackspace = 8;
inline constexpr char16_t kDeleteKey = 127;

// How far an input has reached. The window is marked for painting by itself.
enum class RepaintLevel { None, Lines, Paragraph, Window };

// The values of a new insert point; see Insertpoint.
struct InsertpointInput {
  char16_t mark = WPFieldStartChar;
  std::u16string text;  // merged text behind the mark
  std::string name;
  std::string text1;
  std::string text2;
  int value = 0;
};

// How text comes in: characters and keys in place of the selection, in the writing attribute.
// A call is one undo step, into which further typing in that paragraph folds. The length
// limits are the caller's to test (Box.CanInsertChars).
class TextTyping : public EditingPart {
 public:
  using EditingPart::EditingPart;

  // ---- For the user's input: nothing when the engine is ReadOnly ----
  // Bytes are those of the writing attribute's font, or with `translate` of the keyboard.
  void InputString(std::string_view bytes) { InputText(bytes, false, bytes.size() < 2); }
  void InputString(std::u16string_view chars) { InputText(chars, chars.size() < 2); }
  // `paint` scrolls to the cursor afterwards.
  void InputText(std::string_view bytes, bool translate, bool paint);
  void InputText(std::u16string_view chars, bool paint);

  // The work itself. Outside fmRichTextUnicode characters that the font's code page lacks raise.
  // After an error what was inserted so far stays, with the cursor behind it.
  RepaintLevel InsertString(std::u16string_view chars);

  // ---- Marks that stand for entries of the document's lists ----
  int InputInsertpoint(const InsertpointInput& input);  // its number; 0 at a protected place. It needs a name.
  // Sizes in twips. Null for no object, and when the place refuses it.
  TTextObj* InputObjectMark(const ObjectPtr& object, int width, int height);
  // A picture or field, or with `ranged` the opening or closing mark of a code. False when refused.
  bool InsertObjectReference(TTextObj& entry, bool ranged, bool is_end);

  // At the cursor, like so many presses of Delete without a selection. Whether the first went.
  bool DeleteChars(int count);

  bool InputInProgress() const { return in_progress_; }
  bool SpecialInsertion() const { return special_; }  // of a mark
  // Set with a ScopedValue: the program writes, so also hidden text goes in. To pass protection
  // there is Text.Switches.IgnoreProtection.
  bool ProgramInsertion = false;
  bool DropLineFeeds = false;
  bool DropLineFeedAfterReturn = false;

 private:
  friend class InputRun;
  std::u16string Decoded(std::string_view bytes, bool translate) const;
  void CheckCharacters(std::u16string_view chars) const;
  void Input(std::u16string_view chars, bool paint);
  RepaintLevel Insert(std::u16string_view chars);
  bool InsertMarked(std::u16string_view chars, const TWPCharAttrRecord& attr);  // whether any went in

  bool in_progress_ = false;
  bool special_ = false;
  bool inserted_ = false;           // a character, by the last input
  unsigned last_reported_par_ = 0;  // to SaveForUNDO
};

}  // namespace quillbox::wp
