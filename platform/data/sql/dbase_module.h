#pragma once

#include <sqlite3.h>

#include <string>

namespace quillbox {

// Lets SQLite read and write "FOLDER/NAME.DBF": CREATE VIRTUAL TABLE name USING dbase(path).
void RegisterDbaseModule(sqlite3* database);

// The statement that makes a table of `folder` known; empty when there is no such file.
std::string DeclareTable(const std::string& folder, const std::string& name);

}  // namespace quillbox
