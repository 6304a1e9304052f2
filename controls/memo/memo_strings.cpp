#include "controls/memo/memo_strings.h"

#include "controls/memo/keyword_memo.h"
#include "platform/base/filer.h"

namespace quillbox::memo {
namespace {

// In a form's stream a long paragraph is cut into strings that end in a mark.
constexpr size_t kLongestString = 255;
constexpr char kContinued = 5;

void WriteParagraph(TWriter& writer, std::string_view text) {
  // A paragraph that itself ends in the mark is followed by an empty string.
  while (text.size() > kLongestString || text.ends_with(kContinued)) {
    const std::string_view piece = text.substr(0, kLongestString - 1);
    writer.WriteString(std::string(piece) + kContinued);
    text.remove_prefix(piece.size());
  }
  writer.WriteString(std::string(text));
}

std::string ReadParagraphs(TReader& reader) {
  std::string text;
  reader.ReadListBegin();
  for (bool new_paragraph = false; !reader.EndOfList();) {
    if (new_paragraph) text += kBreak;
    const std::string piece = reader.ReadString();
    new_paragraph = !piece.ends_with(kContinued);
    text.append(piece, 0, piece.size() - (new_paragraph ? 0 : 1));
  }
  reader.ReadListEnd();
  return text;
}

}  // namespace

void TKeywordMemoStrings::DefineProperties(TFiler& filer) {
  const auto write = [this](TWriter& writer) {
    writer.WriteListBegin();
    for (int i = 0; i < memo_.GetParagraphCount(); ++i) WriteParagraph(writer, memo_.Store().Paragraph(i).text);
    writer.WriteListEnd();
  };
  filer.DefineProperty(
      "Strings", [this](TReader& reader) { SetTextStr(ReadParagraphs(reader)); }, write, memo_.TextLength() > 0);
}

void TKeywordMemoStrings::Assign(const TPersistent& source) {
  const auto* strings = dynamic_cast<const TStrings*>(&source);
  if (!strings) return TStrings::Assign(source);
  TMemoryStream stream;
  strings->SaveToStream(stream);
  stream.SetPosition(0);
  LoadFromStream(stream);
}

std::string TKeywordMemoStrings::GetTextStr() const { return memo_.GetText(); }
void TKeywordMemoStrings::SetTextStr(std::string_view text) { memo_.SetTextBuf(text); }
void TKeywordMemoStrings::Clear() { memo_.Clear(); }
void TKeywordMemoStrings::LoadFromStream(TStream& stream) { memo_.LoadFromStream(stream); }
void TKeywordMemoStrings::SaveToStream(TStream& stream) const { memo_.SaveToStream(stream); }
void TKeywordMemoStrings::SetUpdateState(bool updating) { updating ? memo_.BeginUpdate() : memo_.EndUpdate(); }

int TKeywordMemoStrings::AddParagraph(const std::string& text) {
  const int last = memo_.GetParagraphCount() - 1;
  const bool is_free = memo_.Store().Paragraph(last).text.empty();
  memo_.SetParagraph(is_free ? last : last + 1, is_free ? text + std::string(kBreak) : text);
  return is_free ? last : last + 1;
}

void TKeywordMemoStrings::ReplaceRange(int from, int to, std::string_view text) {
  memo_.Editor().Select(to, from);
  memo_.ReplaceSelection(text);
}

// ---- Paragraphs ----

std::string TMemoParaStrings::Get(int index) const { return memo_.GetParagraph(index); }

int TMemoParaStrings::GetCount() const {
  const int count = memo_.GetParagraphCount();
  return memo_.Store().Paragraph(count - 1).text.empty() ? count - 1 : count;
}

void TMemoParaStrings::Put(int index, const std::string& text) { memo_.SetParagraph(index, text); }

void TMemoParaStrings::Delete(int index) {
  ReplaceRange(memo_.ParagraphStart(index), memo_.Store().ParagraphEnd(index) + kBreakLength, {});
}

void TMemoParaStrings::Insert(int index, const std::string& text) {
  if (index >= memo_.GetParagraphCount())
    return ReplaceRange(memo_.TextLength(), memo_.TextLength(), std::string(kBreak) + text);
  ReplaceRange(memo_.ParagraphStart(index), memo_.ParagraphStart(index), text + std::string(kBreak));
}

// ---- Display lines ----

bool TMemoLinesStrings::HasLine(int index) const {
  memo_.Layout().ThroughLine(index);
  return index >= 0 && index < memo_.LineCount();
}

std::string TMemoLinesStrings::Get(int index) const { return memo_.GetLineText(index); }

int TMemoLinesStrings::GetCount() const {
  memo_.Layout().All();
  const int count = memo_.LineCount();
  return memo_.Store().LineStart(count - 1) == memo_.TextLength() ? count - 1 : count;
}

void TMemoLinesStrings::Put(int index, const std::string& text) {
  if (HasLine(index)) ReplaceRange(memo_.Store().LineStart(index), memo_.Store().LineEnd(index), text);
}

int TMemoLinesStrings::Add(const std::string& text) {
  AddParagraph(text);
  memo_.SetSelStart(memo_.TextLength());
  memo_.ScrollInView();
  return GetCount() - 1;
}

void TMemoLinesStrings::Delete(int index) {
  if (index < 0 || index >= GetCount()) return;
  const int end = memo_.Store().LineEnd(index);
  ReplaceRange(memo_.Store().LineStart(index), end + (memo_.GetCharAt(end) == '\r' ? kBreakLength : 0), {});
}

void TMemoLinesStrings::Insert(int index, const std::string& text) {
  if (HasLine(index)) {
    const int start = memo_.Store().LineStart(index);
    ReplaceRange(start, start, text + std::string(kBreak));
  } else if (index == memo_.LineCount()) {
    ReplaceRange(memo_.TextLength(), memo_.TextLength(), std::string(kBreak) + text);
  }
}

}  // namespace quillbox::memo
