#pragma once

#include <array>
#include <string>
#include <string_view>

#include "platform/base/colors.h"

namespace quillbox::wp {

// These three are an application's to change.
inline TColor WPMisspelledColor = clRed;
inline TColor WPAutoColor = clBlack;   // of text without a colour of its own: entry 0 of the colour table
inline TColor WPFrameColor = clBlack;  // of the frame around a selected object

inline constexpr int WPDefaultFontSize = 10;
inline constexpr int WPWidthCacheSize = 50;
inline constexpr std::string_view WPBulletFontName = "WingDings";
inline constexpr char16_t WPBulletChar = 108;
inline constexpr int kDefaultNumberingIndent = 360;  // twips by which a number hangs out

char WPDecimalSeparator();  // the user's

// The extra data that belongs into a file's document information.
inline constexpr std::array<std::string_view, 10> kDocumentInfoNames = {
    "Title", "Subject", "Author", "Keywords", "Operator", "DocComm", "Manager", "Company", "Category", "HLinkBase"};

// The classes that serve the three built-in formats; an application may name others.
struct TDefaultReaderWriter {
  std::string TextWriter = "TWPTextWriter";
  std::string RTFWriter = "TWPRTFWriter";
  std::string HTMLWriter = "TWPHTMLWriter";
  std::string TextReader = "TWPTextReader";
  std::string RTFReader = "TWPRTFReader";
  std::string HTMLReader = "TWPHTMLReader";
};
TDefaultReaderWriter& WPDefaultReaderWriter();

}  // namespace quillbox::wp
