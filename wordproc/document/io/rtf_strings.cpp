#include "wordproc/document/io/rtf_strings.h"

#include "platform/base/ansi.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/io/format_choice.h"

namespace quillbox::wp {

int TWPRtfStrings::GetCount() const { return text_.ParCount(); }

std::string TWPRtfStrings::Get(int index) const {
  const TWPParRecord* par = text_.Edited().At(index);
  if (!par) return {};
  std::string line = Utf16ToAnsi(par->Text());
  if (line.size() == par->Text().size()) return line;
  // Offsets in the line must stay those of the paragraph, also behind a surrogate pair.
  line.clear();
  for (const char16_t& c : par->Text()) {
    const std::string bytes = Utf16ToAnsi({&c, 1});
    line += bytes.empty() ? '?' : bytes.front();
  }
  return line;
}

void TWPRtfStrings::Put(int index, const std::string& line) { SetParagraphText(text_, index, AnsiToUtf16(line)); }
void TWPRtfStrings::Insert(int index, const std::string& line) {
  InsertParagraphText(text_, index, AnsiToUtf16(line));
}
void TWPRtfStrings::Delete(int index) { DeleteParagraphAt(text_, index); }
void TWPRtfStrings::Clear() { text_.Clear(); }

void TWPRtfStrings::SetUpdateState(bool updating) {
  if (updating)
    text_.BeginUpdate();
  else
    text_.EndUpdate();
}

void TWPRtfStrings::LoadFromStream(TStream& stream) {
  const ScopedValue by_content(text_.Io.TextLoadFormat, "AUTO");
  text_.Clear();
  text_.Io.LoadFromStream(stream);
}

void TWPRtfStrings::SaveToStream(TStream& stream) const {
  text_.Io.LastIOResult = text_.Io.WriteWithWriter(stream, *CreateWriter(WPDefaultReaderWriter().TextWriter));
  if (text_.Io.LastIOResult != IoResult::Ok) throw EWriteError("Stream write error");
}

}  // namespace quillbox::wp
