#pragma once

#include <cstdint>
#include <cstdlib>

#include "wordproc/formats/formats.h"

namespace quillbox::wp {

// Reads the input, writes it in all formats, which must succeed, and pastes the RTF into it.
// The length of the input chooses among the options.
inline void ExerciseFormat(const char* format, const std::uint8_t* data, size_t size) {
  RegisterFormats();
  TWPRTFText text(size % 7 == 0 ? fmRichText : fmRichTextUnicode);
  text.FullColorMode = size % 5 != 0;
  text.Io.HTMLStoreComment = static_cast<TStoreHTMLComment>(size % 4);
  text.Header.LoadOptions |= {loLoadKEEPNProperty, loSelectionMarker};
  if (size % 3 == 0) text.Header.StoreOptions = {soHardLineBreaks, soWordwrapInformation, soSelectionMarker};
  text.Io.TextLoadFormat = format;
  TMemoryStream input({reinterpret_cast<const char*>(data), size});
  if (text.Io.LoadFromStream(input) != IoResult::Ok) return;

  TMemoryStream output;
  for (const char* written : {"ANSI", "HTML", "RTF"}) {
    output.Clear();
    text.Io.TextSaveFormat = written;
    if (text.Io.SaveToStream(output) != IoResult::Ok) std::abort();
  }
  output.SetPosition(0);
  text.Io.TextLoadFormat = "RTF";
  text.Io.LoadFromStream(output);  // into the text that is there
}

}  // namespace quillbox::wp
