#include "workbench/login_dialog.h"

#include "workbench/form_parts.h"

namespace quillbox::workbench {

bool AskForLogin(const std::string& database, std::string& user, std::string& password) {
  TForm dialog;
  TColumn* column = MakeDialogFrame(dialog, "Database Login");
  Make<TLabel>(column, "Database: " + database);
  auto* name = MakeLabelled<TEdit>(column, "&User Name:");
  auto* secret = MakeLabelled<TEdit>(column, "&Password:");
  name->SetText(user);
  secret->SetPasswordChar('*');
  AddOkCancel(column);
  dialog.SetActiveControl(user.empty() ? name : secret);
  if (dialog.ShowModal() != mrOk) return false;
  user = name->GetText();
  password = secret->GetText();
  return true;
}

}  // namespace quillbox::workbench
