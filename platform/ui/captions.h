#pragma once

#include <string>
#include <string_view>

// In a caption "&" marks the next letter as its accelerator, and "&&" is one "&".
namespace quillbox {

// A text of the user's as a caption that shows all of it.
inline std::string AsCaption(std::string_view text) {
  std::string caption;
  for (const char c : text) caption.append(c == '&' ? 2 : 1, c);
  return caption;
}

// The caption as it is seen.
inline std::string WithoutAccelerator(std::string_view caption) {
  std::string text;
  for (size_t i = 0; i < caption.size(); ++i) {
    if (caption[i] == '&' && i + 1 < caption.size()) ++i;
    text += caption[i];
  }
  return text;
}

}  // namespace quillbox
