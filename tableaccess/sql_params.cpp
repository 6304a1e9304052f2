#include "tableaccess/sql_params.h"

#include <algorithm>

namespace quillbox {

void CreateParamsFromSQL(const std::string& sql, TParams& params, std::string& prepared) {
  prepared.clear();
  char quote = 0;
  for (size_t i = 0; i < sql.size(); ++i) {
    const char c = sql[i];
    if (quote) {
      if (c == quote) quote = 0;
    } else if (c == '\'' || c == '"') {
      quote = c;
    } else if (c == ':' && i + 1 < sql.size() && sql[i + 1] == ':') {
      ++i;
    } else if (c == ':') {
      size_t end = i + 1;
      std::string name;
      if (end < sql.size() && (sql[end] == '\'' || sql[end] == '"')) {
        const size_t close = std::min(sql.find(sql[end], end + 1), sql.size());
        name = sql.substr(end + 1, close - end - 1);
        end = std::min(close + 1, sql.size());
      } else {
        end = std::min(sql.find_first_of("\n\r ),;", end), sql.size());
        name = sql.substr(i + 1, end - i - 1);
      }
      params.Add(name);
      prepared += '?';
      i = end - 1;
      continue;
    }
    prepared += c;
  }
}

}  // namespace quillbox
