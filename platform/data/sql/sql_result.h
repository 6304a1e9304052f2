#pragma once

#include <sqlite3.h>

#include <stdexcept>

#include "platform/data/engine/engine_api.h"

namespace quillbox {

// Runs a prepared query to its end and puts its rows into a table of their own in the
// temporary folder. Gives that table, opened; its files are gone when it is closed.
TAdsHandle TableOfRows(sqlite3_stmt* query);
// The same into a table of that name. One that stays must hold the names of its columns whole.
enum class RowsFile { Passing, Stays };
TAdsHandle TableOfRows(sqlite3_stmt* query, const std::string& name, RowsFile file);

// What SQLite has to say about the last call, in the words of the interface.
[[noreturn]] void FailSql(sqlite3* database);

}  // namespace quillbox
