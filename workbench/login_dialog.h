#pragma once

#include <string>

namespace quillbox::workbench {

// Asks for the user name and password of a data dictionary; for TAdsConnection::LoginDialog.
// False when the user cancels.
bool AskForLogin(const std::string& database, std::string& user, std::string& password);

}  // namespace quillbox::workbench
