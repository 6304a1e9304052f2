#pragma once

#include <sqlite3.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/data/engine/api/handles.h"

namespace quillbox {

// One SQL statement over the tables of a folder, with values for its parameters.
class SqlStatement : public StatementObject {
 public:
  explicit SqlStatement(std::string folder);

  void Prepare(std::string_view sql);
  TAdsHandle Execute();  // a table of the rows, 0 when the statement gives none

  using Value =
      std::variant<std::monostate, double, std::int64_t, std::string>;  // texts in the page of the process
  void SetValue(int parameter, Value value, bool binary = false);
  void SetEmpty(int parameter) override { SetValue(parameter, {}); }
  std::uint32_t ChangedRows() const override;

 private:
  struct CloseDatabase {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
  };
  struct Finalize {
    void operator()(sqlite3_stmt* query) const { sqlite3_finalize(query); }
  };
  void RefuseMore(const char* rest);
  void WriteCreatedTable();

  std::string folder_;
  std::unique_ptr<sqlite3, CloseDatabase> database_;
  std::unique_ptr<sqlite3_stmt, Finalize> query_;
  std::optional<std::uint32_t> changed_rows_;
};

// Raises kAdsSqlError when the text cannot become SQL; it need not be whole, nor its tables exist.
void CheckSyntax(std::string_view sql);

}  // namespace quillbox
