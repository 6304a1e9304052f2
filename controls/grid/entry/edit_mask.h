#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/ui/text_controls.h"

namespace quillbox {

// Gives a text a fixed form, such as "(000) 000-0000". 0 9 # stand for a digit, L l for a letter,
// A a for either, C c for anything; > and < set the case of what follows, <> ends that; \ makes
// the next character a plain one. Places that are not filled yet hold a blank.
class EditMask {
 public:
  EditMask() = default;
  explicit EditMask(std::string_view pattern);
  bool Empty() const { return places_.empty(); }
  std::string Applied(std::string_view text) const;
  bool Filled(std::string_view text) const;

  // Typing writes over the next place. False: the character does not fit there.
  bool Type(TCustomEdit& edit, char character) const;
  void Erase(TCustomEdit& edit, bool backward) const;  // the selection, or one place

 private:
  enum class Kind { Literal, Digit, SignedDigit, Letter, LetterOrDigit, Any };
  struct Place {
    Kind kind;
    char literal;
    TEditCharCase letter_case;
    bool Takes(char character) const;
    char Cased(char character) const;
  };
  size_t NextOpenPlace(size_t from) const;
  std::string Blanked(const TCustomEdit& edit, size_t from, size_t count) const;

  std::vector<Place> places_;
};

}  // namespace quillbox
