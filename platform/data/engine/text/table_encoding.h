#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/data/engine/text/text_encoding.h"

namespace quillbox {

class Table;

struct FoundEncoding {
  TextEncoding encoding;
  std::string name;         // "UTF-8", "850"; empty when it is not known
  std::string unsupported;  // what the table names, when that cannot be read here
  bool assumed = false;     // nothing tells how its letters beyond A to Z are to be read
};

// By the .CPG file beside the table, else by the language byte of its header, else by
// whether its texts are UTF-8. So is a table without accents that says nothing, unless `oem` is expected.
FoundEncoding FindEncoding(Table& table, bool oem);
// For the header of a new table; 0 when none stands for the encoding.
std::uint8_t LanguageByteOf(std::string_view encoding);

CharacterCounts CountCharacters(Table& table);  // reads every text

// The first record with a text in another character set than the rest of a UTF-8 table, or 0.
std::uint32_t FindMisreadText(Table& table);

}  // namespace quillbox
