#include "wordproc/formats/rtf/reading/field_instruction.h"

#include "platform/base/ansi.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {

FieldInstruction::FieldInstruction(std::u16string_view text) {
  for (size_t at = 0; at < text.size();) {
    if (text[at] <= u' ') {
      ++at;
      continue;
    }
    const bool quoted = text[at] == u'"';
    const size_t start = at + quoted;
    for (at = start; at < text.size() && text[at] != u'"' && (quoted || text[at] > u' ');) ++at;
    Part part{std::u16string(text.substr(start, at - start)), quoted};
    at += quoted;
    if (name_.empty())
      name_ = Utf16ToAnsi(part.text);
    else
      parts_.push_back(std::move(part));
  }
}

bool FieldInstruction::Is(std::string_view name) const { return ascii::Same(name_, name); }

std::u16string FieldInstruction::Argument() const {
  for (const Part& part : parts_)
    if (!part.IsSwitch()) return part.text;
  return {};
}

std::u16string FieldInstruction::SwitchValue(char16_t letter) const {
  for (size_t i = 0; i + 1 < parts_.size(); ++i)
    if (parts_[i].IsSwitch() && parts_[i].text == std::u16string{u'\\', letter}) return parts_[i + 1].text;
  return {};
}

std::u16string FieldInstruction::Mask() const {
  std::u16string mask;
  for (const Part& part : parts_) {
    if (part.IsSwitch()) continue;
    if (part.quoted && mask.empty()) return part.text;
    mask += (mask.empty() ? u"" : u" ") + part.text;
  }
  return mask;
}

}  // namespace quillbox::wp::rtf
