#include "wordproc/ui/converters/open_procedure.h"

#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/ui/dialogs.h"
#include "wordproc/ui/converters/word_converter.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

enum Filter { kRtf = 1, kHtml, kPlain, kFirstConverter };
constexpr int kHeadBytes = 512;

int FilterOfName(const std::string& name, int otherwise) {
  const std::string extension = ExtractFileExt(name);
  if (SameText(extension, ".HTM") || SameText(extension, ".HTML")) return kHtml;
  return SameText(extension, ".TXT") ? kPlain : otherwise;
}

int FirstFilter(const std::string& format, const std::string& folder) {
  if (SameText(format, "HTML")) return kHtml;
  return SameText(format, "ANSI") ? kPlain : FilterOfName(folder, kRtf);
}

std::string HeadOf(const std::string& name) {
  std::string head(kHeadBytes, ' ');
  TFileStream(name, FileMode::Read).Read(head.data(), kHeadBytes);
  return head;
}

// The RTF reader takes whatever is no RTF for plain text, even a picture.
bool IsBinary(const std::string& head) {
  return head.find('\0') != std::string::npos && head.find("{\\rtf") == std::string::npos;
}

// DOCX and ODT, and the older DOC. The reader of plain text would show their first letters.
bool IsOfWordProcessor(const std::string& head) {
  return head.starts_with("PK\x03\x04") || head.starts_with("\xD0\xCF\x11\xE0");
}

bool HasOwnExtension(const std::string& name) {
  return SameText(ExtractFileExt(name), ".RTF") || FilterOfName(name, kRtf) != kRtf;
}

bool LoadBuiltIn(TWPCustomRichText& editor, const std::string& name, int filter, bool insert) {
  const std::string head = HeadOf(name);
  if (IsOfWordProcessor(head))
    throw EReadError(
        "\"" + name +
        "\" is in a word processor's own format. Save it there as RTF (Rich Text Format), and open that.");
  if (filter == kRtf && IsBinary(head)) return false;
  const ScopedValue format(editor.Io().TextLoadFormat, filter == kHtml    ? "HTML"
                                                       : filter == kPlain ? "ANSI"
                                                                          : "RTF");
  if (insert) {
    TMemoryStream file(ReadFile(name));
    editor.ApplyEdit([&] { editor.LoadFromStream(file); });
  } else {
    editor.Files.LoadFromFile(name);
    // Save must ask: it would put RTF in place of a file of another kind.
    if (editor.IOResult() == IoResult::Ok && !HasOwnExtension(name)) editor.Files.SetLastFileName({});
  }
  return editor.IOResult() == IoResult::Ok;
}

}  // namespace

bool WPConverterOpenFile(TWPCustomRichText& editor, bool insert, bool, const std::string& folder) {
  TWPWordConverter converter;
  converter.SetSource(&editor);
  converter.InsertLoad = insert;
  TStringList filters;
  converter.ListConverters(&filters, ConverterDirection::Import);

  TOpenDialog dialog(&editor);
  dialog.InitialDir = folder;
  dialog.Filter =
      "RTF Text|*.RTF|HTML Text|*.HTML;*.HTM|ANSI Text|*.TXT;*.*|" + TWPWordConverter::BuildFilter(filters);
  dialog.FilterIndex = FirstFilter(editor.Io().TextLoadFormat, folder);
  if (!dialog.Execute()) return false;

  const int filter = FilterOfName(dialog.FileName, dialog.FilterIndex);
  converter.Format = filter - kFirstConverter;
  const bool loaded = filter >= kFirstConverter ? converter.ImportFile(dialog.FileName)
                                                : LoadBuiltIn(editor, dialog.FileName, filter, insert);
  if (!loaded)
    throw EReadError("\"" + dialog.FileName +
                     "\" is incomplete, or not of this type of file. Choose another type, or another copy of it.");
  return true;
}

}  // namespace quillbox::wp
