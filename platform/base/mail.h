#pragma once

#include <string>
#include <string_view>

// Mail through the desktop's helper program, xdg-email. No shell is involved.
namespace quillbox {

bool CanSendMail();  // the helper is installed

// Opens a new message with the file attached, which must stay until the program ends: the mail program
// reads it when it likes. Returns 0, or the number with which the helper has failed.
int ComposeMail(const std::string& subject, const std::string& attachment);

// Of a "mailto:" link the one address alone, empty when it has none. What else such a link may
// carry can make the mail program attach a file of the user's.
std::string PlainMailLink(std::string_view link);

}  // namespace quillbox
