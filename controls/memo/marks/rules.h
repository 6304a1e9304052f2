#pragma once

#include <array>
#include <bitset>
#include <string>
#include <string_view>

#include "controls/memo/text/paragraph.h"

namespace quillbox {
class TReader;
class TWriter;
}  // namespace quillbox

// What keywords and start/stop keys have in common.
namespace quillbox::memo {

enum : unsigned { kMatchCase = 1, kWholeWord = 2 };

struct RuleInfo {
  unsigned options = 0;
  unsigned style = 0;
  int context = 0;  // told to OnContext; nothing else is found inside a span that has one
  int cursor = 0;
  TColor background = kNoColor;
  TColor text_color = kNoColor;

  // The format of its span inside `outer`; `rule` is its number on the stack.
  DynFormatEntry Inside(const DynFormatEntry& outer, int rule) const;
  void Write(TWriter& writer) const;
  static RuleInfo Read(TReader& reader);
};

class SeparatorSet {
 public:
  SeparatorSet() : SeparatorSet("\t $%&,./:;<=>") {}
  explicit SeparatorSet(std::string_view characters);
  bool Contains(char c) const { return bits_[static_cast<unsigned char>(c)]; }
  std::string Characters() const;  // ascending
  bool Meets(const std::bitset<256>& characters) const { return (bits_ & characters).any(); }
  // The ends of the text count as separators.
  bool StandsBefore(std::string_view text, size_t at) const { return at == 0 || Contains(text[at - 1]); }
  bool StandsAt(std::string_view text, size_t at) const { return at >= text.size() || Contains(text[at]); }

 private:
  std::bitset<256> bits_;
};

enum TpmUpperCase { pmuAscii, pmuAnsi, pmuUserDefined };
void SetUserUpperCase(char (*upper)(char));  // for all memos with pmuUserDefined; null: a to z only
char ToUpper(char c, TpmUpperCase how);
std::string ToUpper(std::string_view text, TpmUpperCase how);

}  // namespace quillbox::memo
