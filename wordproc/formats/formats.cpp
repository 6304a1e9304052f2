#include "wordproc/formats/formats.h"

#include <mutex>

#include "platform/base/files.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/html/html_reader.h"
#include "wordproc/formats/html/html_writer.h"
#include "wordproc/formats/objects/image.h"
#include "wordproc/formats/rtf/rtf_reader.h"
#include "wordproc/formats/rtf/rtf_writer.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp {

void RegisterFormats() {
  static std::once_flag once;
  std::call_once(once, [] {
    WPRegisterClass<TWPTextReader>("TWPTextReader");
    WPRegisterClass<TWPRtfReader>("TWPRTFReader");
    WPRegisterClass<TWPHTMLReader>("TWPHTMLReader");
    WPRegisterClass<TWPTextWriter>("TWPTextWriter");
    WPRegisterClass<TWPRTFWriter>("TWPRTFWriter");
    WPRegisterClass<TWPHTMLWriter>("TWPHTMLWriter");
    WPRegisterClass<TWPOImage>();
    for (const char* extension : {".BMP", ".WMF", ".EMF", ".PNG", ".JPG", ".JPEG", ".GIF", ".OLE"})
      WPRegisterObjectExt("TWPOImage", extension);
  });
}

void UseFileSettings(TWPRTFText& text) {
  text.Header.LoadOptions |= {loLoadKEEPNProperty, loANSIFormfeedCode};
  text.Header.StoreOptions |= {soNoNULLChar, soDontRenameToBAKFile};
  text.Io.HTMLStoreComment = shcHiddenFootnote;
  text.Header.HTMLStoreOptions.Add(soAllFontInformation);  // browsers ignore <basefont>
  text.Io.HTMLCreateImages = wpciCreateImages;
}

IoResult OpenDocumentFile(TWPRTFText& text, const std::string& name) {
  RegisterFormats();
  TMemoryStream file(ReadFile(name));
  const std::string reader = ChooseReader(text.Io.TextLoadFormat, UpperCase(ExtractFileExt(name)), file);
  const bool is_page = reader == WPDefaultReaderWriter().HTMLReader;
  if (!is_page && reader != WPDefaultReaderWriter().TextReader) return text.Io.LoadFromFileStream(file, name);
  TMemoryStream prepared(is_page ? PrepareForeignHtml(file.Text()) : PrepareForeignText(file.Text()));
  const ScopedValue format(text.Io.TextLoadFormat, reader);
  return text.Io.LoadFromFileStream(prepared, name);
}

}  // namespace quillbox::wp
