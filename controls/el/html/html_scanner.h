#pragma once

#include <map>
#include <string>
#include <string_view>

namespace quillbox::el {

struct HtmlTag {
  std::string name;  // in lower case; empty for a comment and for one that the text's end cuts off
  std::map<std::string, std::string> attributes;
  bool has_attributes = false;

  std::string Value(const std::string& attribute) const;  // empty when it is missing
};

// Both begin behind the "<" or "&" and take what they read from `text`.
HtmlTag ScanTag(std::string_view& text);
struct HtmlEntity {
  char character = '\0';  // '\0': none
  bool hard = false;      // a blank that stays beside another
};
HtmlEntity ScanEntity(std::string_view& text);

}  // namespace quillbox::el
