// convert_document IN OUT
//
// Converts between .rtf, .htm or .html, and .txt (in UTF-8), as the extensions say.
#include <cstdio>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "wordproc/engine/document/io/format_choice.h"
#include "wordproc/formats/formats.h"
#include "wordproc/formats/text/text_writer.h"

namespace quillbox::wp {
namespace {

TextFormat FormatOf(const std::string& name) {
  const std::string extension = LowerCase(ExtractFileExt(name));
  if (extension == ".rtf") return TextFormat::Rtf;
  if (extension == ".htm" || extension == ".html") return TextFormat::Html;
  if (extension == ".txt") return TextFormat::Plain;
  throw Exception(name + ": the name must end in .rtf, .htm, .html or .txt.");
}

void SaveAsUtf8(TWPRTFText& text, const std::string& name) {
  SaveFile(name, [&](TStream& stream) {
    TWPTextWriter writer;
    writer.WriteUtf8 = true;
    if (text.Io.WriteWithWriter(stream, writer) != IoResult::Ok)
      throw EWriteError("Cannot write to file " + name + "!");
  });
}

void Convert(const std::string& source, const std::string& target) {
  const TextFormat from = FormatOf(source), to = FormatOf(target);
  TWPRTFText text;
  text.Header.LoadOptions |= {loLoadKEEPNProperty, loANSIFormfeedCode};
  text.Header.StoreOptions |= {soNoNULLChar, soDontRenameToBAKFile};
  text.Io.HTMLStoreComment = to == TextFormat::Html ? shcHiddenFootnote : shcOFF;
  text.Io.HTMLCreateImages = wpciCreateImages;
  if (from == TextFormat::Rtf && SniffFormat(ReadFile(source)) != TextFormat::Rtf)
    throw EReadError(source + " is no RTF document.");
  if (OpenDocumentFile(text, source) != IoResult::Ok)
    throw EReadError("Cannot read " + source + ". " + text.Io.LastErrorMessage);
  if (to == TextFormat::Plain)
    SaveAsUtf8(text, target);
  else
    text.Io.SaveToFile(target);
}

}  // namespace
}  // namespace quillbox::wp

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc != 3) {
    std::fprintf(stderr, "usage: convert_document IN OUT    (.rtf, .htm, .html or .txt)\n");
    return 2;
  }
  wp::Convert(NameFromSystem(argv[1]), NameFromSystem(argv[2]));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "convert_document: %s\n", quillbox::AnsiToUtf8(error.what()).c_str());
  return 1;
}
