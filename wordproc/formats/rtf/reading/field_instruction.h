#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quillbox::wp::rtf {

// What a field is to show, such as:  HYPERLINK \l "top"   or   SYMBOL 183 \f "Symbol" \s 10
class FieldInstruction {
 public:
  FieldInstruction() = default;
  explicit FieldInstruction(std::u16string_view text);

  const std::string& Name() const { return name_; }
  bool Is(std::string_view name) const;
  std::u16string Argument() const;                    // the first one that is no switch
  std::u16string SwitchValue(char16_t letter) const;  // what follows that switch
  std::u16string Mask() const;                        // a first argument in quotes, or else all of them

 private:
  struct Part {
    std::u16string text;
    bool quoted = false;
    bool IsSwitch() const { return !quoted && text.starts_with(u'\\'); }
  };
  std::string name_;
  std::vector<Part> parts_;
};

}  // namespace quillbox::wp::rtf
