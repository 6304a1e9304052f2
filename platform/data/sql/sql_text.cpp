#include "platform/data/sql/sql_text.h"

#include <algorithm>

namespace quillbox {

std::string NumberParameters(std::string_view sql) {
  std::string result;
  for (std::size_t i = 0; i < sql.size();) {
    const char c = sql[i];
    if (c == '\'' || c == '"') {
      const std::size_t end = std::min(sql.find(c, i + 1), sql.size() - 1);
      result += sql.substr(i, end + 1 - i);
      i = end + 1;
    } else if (c == ':' && sql.substr(i, 2) == "::") {
      result += ':';
      i += 2;
    } else if (c == ':') {
      const char quote = i + 1 < sql.size() ? sql[i + 1] : ' ';
      const bool quoted = quote == '"' || quote == '\'';
      i = quoted ? sql.find(quote, i + 2) : sql.find_first_of("\n\r ),;", i + 1);
      i = std::min(i == std::string_view::npos ? i : i + quoted, sql.size());
      result += '?';
    } else {
      result += c;
      ++i;
    }
  }
  return result;
}

}  // namespace quillbox
