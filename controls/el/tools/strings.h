#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/base/text_tools.h"

// Positions count from 1; 0 is "not found".
namespace quillbox::el {

bool ReplaceOnce(std::string& text, std::string_view find, std::string_view replacement);
int LastPos(std::string_view sub, std::string_view text);
void ExtractText(std::string& text, int from, int count, std::string& extracted);
bool StartsWithAt(std::string_view text, int index, std::string_view sub);
std::string_view TrimBlanks(std::string_view text);

int HexToInt(std::string_view text);  // raises EConvertError
int HexToIntDef(std::string_view text, int fallback);
bool TryHexToInt(std::string_view text, int& value);
bool TryTextToInt(std::string_view text, int& value);  // decimal, and within 32 bits
int TextToIntDef(std::string_view text, int fallback);
std::string Int64ToText(std::int64_t value);  // "low.high"

// "454C 3 01 0A FF ": a mark, the count and the bytes.
inline constexpr std::string_view kBinaryMark = "454C";
std::string BinaryToText(std::string_view data);
bool TextToBinary(std::string_view text, std::string& data);  // false: `data` has what could be read

}  // namespace quillbox::el
