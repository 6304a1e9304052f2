#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace quillbox {

// Texts of a UTF-8 table that another program has put there in another character set: "schöne" has become
// "sch”ne", and "Süd" "S├╝d" or "SÃ¼d".
bool IsMisread(std::string_view stored);

// A quotation mark inside a word may be just that. Adds the word that it would be otherwise, "schöne", with
// `record`.
void AddMendedWords(std::string_view stored, std::uint32_t record, std::map<std::string, std::uint32_t>& words);

}  // namespace quillbox
