#include "wordproc/engine/editing/typing.h"

#include "platform/base/numbers.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/input_run.h"
#include "wordproc/engine/objects/object_env.h"

namespace quillbox::wp {
namespace {

bool IsDeletingKey(char16_t c) { return c == kBackspace || c == kDeleteKey; }

// Typed text never stands for an entry, but in a form it belongs to its field.
void MakeOrdinary(TWPCharAttrRecord& attr, bool in_form) {
  if (in_form && attr.Style.Has(afsIsInsertpoint)) attr.Style.Add(afsAutomatic);
  if (attr.Style.HasAny({afsIsObject, afsIsFootnote})) attr = WithoutReference(attr);
  if (attr.Style.Has(afsIsInsertpoint) && !attr.Style.Has(afsAutomatic)) attr.Obj = 0;
  attr.Style.Remove(afsIsInsertpoint);
}

void TakeLookOfText(TWPObject& object, const TWPRTFText& text) {
  const TWPCharAttrRecord& attr = text.CurrentAttr;
  if (object.GetParentFont()) {
    ObjectFont& font = object.Font();
    font.Name = text.Header.Fonts[attr.Font].Name;
    font.Size = attr.Size;
    font.Color = text.Header.ColorOfIndex(attr.Color);
    font.Style.Set(ObjectFont::Look::Bold, attr.Style.Has(afsBold));
    font.Style.Set(ObjectFont::Look::Italic, attr.Style.Has(afsItalic));
    font.Style.Set(ObjectFont::Look::Underline, attr.Style.Has(afsUnderline));
    font.Style.Set(ObjectFont::Look::StrikeOut, attr.Style.Has(afsStrikeOut));
  }
  if (object.GetParentColor()) object.SetColor(attr.BGColor ? text.Header.ColorOfIndex(attr.BGColor) : clWindow);
}

void FitIntoPage(TTextObj& entry, const PageBlock& page) {
  const auto limit = [](int& side, int& other, int room) {
    if (room <= 0 || side <= room) return;
    other = MulDiv(other, room, side);
    side = room;
  };
  limit(entry.Width, entry.Height, page.TextWidth());
  limit(entry.Height, entry.Width, page.TextHeight());
  if (!entry.Object) return;
  entry.Object->SetWidthTW(entry.Width);
  entry.Object->SetHeightTW(entry.Height);
}

}  // namespace

// ---- Strings ----

std::u16string TextTyping::Decoded(std::string_view bytes, bool translate) const {
  const int charset = text_.Header.Fonts[text_.CurrentAttr.Font].Charset;
  translate &= text_.GetMemoryFormat() == fmRichTextUnicode;
  if (charset != kSymbolCharset && !translate) return DecodeCodePage(bytes, CharsetToCodePage(charset));
  std::u16string chars;
  for (const char c : bytes)
    chars += charset == kSymbolCharset ? static_cast<unsigned char>(c) : KeyCharToUnicode(c);
  return chars;
}

void TextTyping::CheckCharacters(std::u16string_view chars) const {
  if (text_.GetMemoryFormat() == fmRichTextUnicode) return;
  const int code_page = CharsetToCodePage(text_.Header.Fonts[text_.CurrentAttr.Font].Charset);
  for (const char16_t c : chars)
    if (c > UINT8_MAX && !UnicodeToByte(c, code_page)) throw Exception(WPLoadMessage(meUnicodeModeNotActivated));
}

void TextTyping::InputText(std::string_view bytes, bool translate, bool paint) {
  Input(Decoded(bytes, translate), paint);
}

void TextTyping::InputText(std::u16string_view chars, bool paint) {
  if (!engine_.ReadOnly) CheckCharacters(chars);
  Input(chars, paint);
}

void TextTyping::Input(std::u16string_view chars, bool paint) {
  if (engine_.ReadOnly || engine_.Deleting.InProgress()) return;
  Insert(chars);
  if (paint) engine_.View.KeepCursorVisible();
  const bool deleted = !chars.empty() && IsDeletingKey(chars.back());
  if (!special_ && (text_.Cursor.offset > 0 || deleted)) engine_.NotifyTextChanged();
}

RepaintLevel TextTyping::InsertString(std::u16string_view chars) {
  CheckCharacters(chars);
  return Insert(chars);
}

RepaintLevel TextTyping::Insert(std::u16string_view chars) {
  if (chars.empty()) return RepaintLevel::None;
  const ScopedValue in_progress(in_progress_, true);
  const ScopedValue word_unfinished(engine_.Layout.Words.SkipCursorWord, true);
  engine_.Marking.Extending = false;
  engine_.Moves.ForgetPreferredColumn();
  if (engine_.ObjectEnv && chars.front() != kObjectChar) engine_.ObjectEnv->HideFrame();
  if (!special_) MakeOrdinary(text_.CurrentAttr, engine_.Fields.IsForm());
  if (!IsDeletingKey(chars.front())) engine_.Box.KeepState();

  InputRun run(engine_);
  const UndoGroup group(text_, IsDeletingKey(chars.front()) ? UndoAction::DeleteText : UndoAction::Input);
  try {
    run.Take(chars);
  } catch (const std::exception&) {
    IgnoringErrors([&run] { run.Finish(); });
    throw;
  }
  inserted_ = run.InsertedAny();
  return run.Finish();
}

bool TextTyping::DeleteChars(int count) {
  if (engine_.ReadOnly || count <= 0) return false;
  InputRun run(engine_);
  const UndoGroup group(text_, UndoAction::DeleteText);
  if (!run.DeleteAt(text_.Cursor)) return false;
  while (--count > 0 && run.DeleteAt(text_.Cursor)) continue;
  run.Finish();
  return true;
}

// ---- Marks ----

bool TextTyping::InsertMarked(std::u16string_view chars, const TWPCharAttrRecord& attr) {
  const ScopedValue special(special_, true);
  const ScopedValue marked(text_.CurrentAttr, attr);
  const ScopedValue inserting(text_.Inserting, true);
  inserted_ = false;
  Input(chars, true);
  return inserted_;
}

int TextTyping::InputInsertpoint(const InsertpointInput& input) {
  if (engine_.ReadOnly || IsProtectedPos(text_, text_.Cursor)) return 0;
  if (input.name.empty()) throw EWPEngineModeError(WPLoadMessage(meUndefinedInsertpoint));
  const Insertpoint* known = text_.Insertpoints.ItemByNumber(text_.Insertpoints.FindName(input.name));
  const bool is_same =
      known && known->Value == input.value && known->Text1 == input.text1 && known->Text2 == input.text2;

  text_.CurrentAttr = WithoutReference(text_.CurrentAttr);
  TWPCharAttrRecord attr = text_.CurrentAttr;
  attr.Obj = is_same ? known->Number
                     : text_.Insertpoints.AddInsertpoint(input.name, input.text1, input.text2, input.value);
  const ScopedValue unprotected(text_.Switches.IgnoreProtection, true);
  const UndoGroup group(text_, UndoAction::Input);
  attr.Style.Add(afsIsInsertpoint);
  if (!InsertMarked({&input.mark, 1}, attr)) return 0;
  attr.Style.Take({afsIsInsertpoint, afsAutomatic}, {afsAutomatic});
  InsertMarked(input.text, attr);
  return attr.Obj;
}

TTextObj* TextTyping::InputObjectMark(const ObjectPtr& object, int width, int height) {
  if (!object || engine_.ReadOnly) return nullptr;
  TakeLookOfText(*object, text_);
  TTextObj& entry = text_.References.AddObject(object);
  entry.Width = width;
  entry.Height = height;
  if (const TWPObjectEnv* env = engine_.ObjectEnv; env && !dynamic_cast<TWPObjectField*>(object.get())) {
    entry.Type = env->Placement;
    entry.RelX = env->RelX;
    entry.RelY = env->RelY;
  }
  const int number = entry.Number;
  if (!InsertObjectReference(entry, false, false)) text_.References.DeleteItem(number);
  return text_.References.FindReference(number);
}

bool TextTyping::InsertObjectReference(TTextObj& entry, bool ranged, bool is_end) {
  if (!text_.Header.KeepAttributes) return false;  // plain text has no objects
  if (engine_.Fields.IsForm() && engine_.Fields.HotStyleAtCursor() == FieldPlace::Outside) return false;
  const SeparateStep step(text_, entry.Object ? UndoAction::InsertGraphic : UndoAction::Input);
  if (entry.Type != RefType::Code) FitIntoPage(entry, text_.Header.Page);
  entry.IsStart = ranged && !is_end;
  entry.IsEnd = ranged && is_end;
  TWPCharAttrRecord attr = WithoutReference(text_.CurrentAttr);
  attr.Style.Take({afsIsObject, afsBookmark}, {afsIsObject});
  attr.Obj = entry.Number;
  if (!InsertMarked({!ranged ? &kObjectChar : is_end ? &kRangeEnd : &kRangeStart, 1}, attr)) return false;
  if (ranged && is_end)
    text_.References.AddUse(attr.Obj);  // the first mark has the use that a new entry comes with
  return true;
}

}  // namespace quillbox::wp
