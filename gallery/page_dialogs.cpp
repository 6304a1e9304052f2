#include "gallery/pages.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/menus.h"
#include "platform/ui/printers.h"

namespace quillbox {
namespace {

struct SampleDialog : TForm {
  SampleDialog() {
    SetCaption("Export words");
    SetBorderStyle(bsDialog);
    SetPosition(poOwnerFormCenter);
    auto* column = Make<TColumn>(this);
    column->Padding = 14;
    column->Spacing = 12;
    auto* table = Make<TTable>(column);
    table->StretchColumn = 1;
    Make<TLabel>(table, "&Name:");
    Make<TEdit>(table, "words")->SetWidthInChars(30);
    Make<TLabel>(table, "&Format:");
    auto* format = Make<TComboBox>(table);
    for (const char* name : {"Text", "Web page", "Workbook"}) format->Items().Add(name);
    format->SetItemIndex(0);
    Make<TCheckBox>(column, "&Open when done");
    auto* buttons = Make<TButtonRow>(column);
    buttons->AddButton("OK", mrOk);
    buttons->AddButton("Cancel", mrCancel);
  }
};

}  // namespace

void AddDialogsPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Dialogs");
  const auto add = [](TWinControl* row, const char* caption, std::function<void()> open) {
    Make<TButton>(row, caption)->OnClick = [open = std::move(open)](TObject*) { open(); };
  };
  auto* messages = Make<TRow>(AddSection(page, "Messages"));
  add(messages, "Information", [] { ShowMessage("12 words were added to the dictionary."); });
  add(messages, "Question", [] { ConfirmYesNo("Remove the category and the words in it?"); });
  add(messages, "Warning",
      [] { MessageDlg("The table has been changed. Save it first?", mtWarning, mbYesNoCancel); });
  add(messages, "Error", [] { ShowErrorBox("Cannot open file \"words.dbf\". There is no such file."); });
  add(messages, "Question for a text", [] {
    std::string name = "Places";
    InputQuery("Rename", "New name of the category:", name);
  });

  auto* dialogs = Make<TRow>(AddSection(page, "Dialogs"));
  add(dialogs, "Own dialog", [] { SampleDialog().ShowModal(); });
  add(dialogs, "Open", [] {
    TOpenDialog dialog;
    dialog.Filter = "Tables (*.dbf)|*.dbf|All files|*";
    dialog.Execute();
  });
  add(dialogs, "Save", [] {
    TSaveDialog dialog;
    dialog.FileName = "words.txt";
    dialog.Execute();
  });
  add(dialogs, "Font", [] { TFontDialog().Execute(); });
  add(dialogs, "Colour", [] { TColorDialog().Execute(); });
  add(dialogs, "Print", [] {
    PrintRange range{.to = 12};
    ChoosePrinter("Gallery", range);
  });

  auto* menus = Make<TRow>(AddSection(page, "Pop-up menu, also with the right button on this page"));
  auto* menu = new TPopupMenu(&gallery);
  menu->Add("&Copy")->Glyph = "copy";
  menu->Add("&Paste")->Enabled = false;
  menu->AddLine();
  menu->Add("Select &all")->Checked = true;
  page->PopupMenu = menu;
  auto* button = Make<TButton>(menus, "Show");
  button->OnClick = [menu, button](TObject*) { menu->Popup(button->ClientToScreen({0, button->GetHeight()})); };

  auto* errors = Make<TRow>(AddSection(page, "Errors in a handler are shown, and the program goes on"));
  add(errors, "Raise one", [] { throw Exception("Something went wrong on purpose."); });
}

}  // namespace quillbox
