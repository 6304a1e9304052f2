#pragma once

#include <cstdlib>

#include "app/tests/main_window_fixture.h"
#include "engine/memo_reader.h"
#include "platform/base/scope_guards.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "workbench/case_memo.h"

namespace quillbox {

using workbench::CaseMemo;

// A study of texts that a test edits in the window of the case.
class CaseEditorTest : public MainWindowTest {
 protected:
  void Start(const std::string& fields, const study::TableFolder::Rows& rows) {
    folder = std::make_unique<study::TableFolder>(fields, rows);
    study::CommandLine line = folder->Line();
    if (line.text_variables.empty()) line.text_variables = {"TEXT"};
    line.variables.clear();
    Open(line);
    form->Recount();
  }
  ~CaseEditorTest() override {
    form.reset();
    study.reset();
  }
  static CaseMemo& Text(TForm& editor) { return testing::Find<CaseMemo>(editor, "Text"); }
  static void Type(TForm& editor, const std::string& text) {
    testing::Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    Text(editor).SetFocus();
    testing::TypeText(Text(editor), text);
  }
  void UseTheBuiltResources() const {
    SetFolders({folder->InFolder("program"), JoinPath(std::getenv("QUILLBOX_BUILD"), "resources"),
                folder->InFolder("settings")});
  }
  // `act` is called again and again while the dialog asks about a word.
  static void CheckSpelling(TForm& editor, const std::function<void(TForm& dialog)>& act) {
    bool acts = false;
    TTimer user(nullptr);
    user.OnTimer = [&](TObject*) {
      // Until the last click has done its work and the next text in question is found, the dialog is still there.
      if (acts || RunningPass::Active()) return;
      acts = true;
      const ScopeExit done([&] { acts = false; });
      for (TForm* dialog : Screen().Forms())
        if (dialog->GetVisible() && testing::FindControl(*dialog, "ChangeButton")) return act(*dialog);
    };
    user.SetInterval(1);
    user.SetEnabled(true);
    Press(editor, "Check spelling");
  }
  static void ClickOn(TForm& dialog, const char* button) { testing::Click(testing::Find<TButton>(dialog, button)); }
  static wp::TWPRichText& Formatted(TForm& editor) {
    testing::Find<TCheckBox>(editor, "Edit text").SetChecked(true);
    return testing::Find<wp::TWPRichText>(editor, "FormattedText");
  }
  std::string Coded(const std::string& code) const {  // in the first case
    MemoReader reader;
    const std::string stored = study->StoredCaseText(1, 0);
    const Passages passages = reader.Read(stored, {CodesMode::WithoutCodes, {code}});
    std::string text;
    for (const auto& [begin, end] : passages.left_out) text += passages.text.substr(begin, end - begin);
    return text;
  }
  void CountWith(const std::string& dictionary, const CodedSegments& segments = {}) {
    SaveFile(folder->InFolder("Own.CAT"), dictionary);
    study->Words().Open(study->Dictionary(), folder->InFolder("Own.CAT"));
    study->ChangeOptions([&](study::Options& options) {
      options.SubstitutionActive = true;
      options.Segments = segments;
    });
    form->Recount();
  }
  static std::string Coloured(CaseMemo& memo) {
    memo.Layout().All();
    std::string coloured;
    for (int i = 0; i < memo.GetParagraphCount(); ++i) {
      const memo::ParagraphRecord& paragraph = memo.Store().Paragraph(i);
      for (int column = 0; column < paragraph.Length(); ++column)
        if (paragraph.EntryAt(column).style & memo::kBold) coloured += paragraph.text[column];
    }
    return coloured;
  }

  std::unique_ptr<study::TableFolder> folder;
};

}  // namespace quillbox
