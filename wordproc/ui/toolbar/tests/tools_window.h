#pragma once

#include <gtest/gtest.h>

#include "platform/ui/dialogs.h"
#include "platform/ui/testing.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {

// An editor that shows whole pages, below a toolbar and a ruler.
class ToolsWindowTest : public ::testing::Test {
 protected:
  ToolsWindowTest() {
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages.push_back(text);
      return mrNo;
    });
    form.SetClientSize(900, 400);
    bar->SetAlign(alTop);
    ruler->SetAlign(alTop);
    editor->SetAlign(alClient);
    editor->Display.SetLayoutMode(wplayFullLayout);
    editor->Tools.SetWPToolBar(bar);
    editor->Tools.SetWPRuler(ruler);
    form.Show();
    editor->SetFocus();
    testing::ProcessEvents();
  }
  ~ToolsWindowTest() override { SetMessageHandler({}); }

  void Load(const std::string& rtf) {
    editor->SetText("{\\rtf1 " + rtf + "}");
    editor->SetCursorPosition(0);
    editor->Document().History.ClearUndo();
    editor->SetModified(false);
    testing::ProcessEvents();
  }
  TWPParRecord& Par() const { return *editor->GetCurrentParagraph(); }

  std::vector<std::string> messages;
  TForm form;
  TWPToolBar* bar = Make<TWPToolBar>(&form);
  TWPRuler* ruler = Make<TWPRuler>(&form);
  TWPRichText* editor = Make<TWPRichText>(&form);
};

}  // namespace quillbox::wp
