#pragma once

#include "wordproc/ui/editor/rtf_edit.h"
#include "wordproc/ui/rich_text/commands.h"
#include "wordproc/ui/rich_text/fields.h"
#include "wordproc/ui/rich_text/files.h"
#include "wordproc/ui/rich_text/search.h"
#include "wordproc/ui/rich_text/set_mode_control.h"
#include "wordproc/ui/rich_text/tables.h"
#include "wordproc/ui/rich_text/tools.h"

namespace quillbox::wp {

// The editor with all that a word processor has around it.
//
//   auto* editor = Make<TWPRichText>(column);
//   editor->Tools.SetWPToolBar(tool_bar);
//   editor->Files.LoadFromFile(name);
//   menu->Add("&Bold", [=](TObject*) { editor->Commands.Execute(wpaBold); });
class TWPCustomRichText : public TWPCustomRtfEdit {
 public:
  explicit TWPCustomRichText(TComponent* owner);
  ~TWPCustomRichText() override;
  void Loaded() override;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  TWPSetModeControl SetModeControl{*this};
  EditorTools Tools{*this};
  EditorCommands Commands{*this};
  EditorTables Tables{*this};
  EditorSearch Search{*this};
  EditorFiles Files{*this};
  EditorFields Fields{*this};

  void Clear() override;  // also forgets the file, and is not modified afterwards
  void LoadFromStream(TStream& stream) override;
  void SaveSelectionToStream(TStream& stream);
  void SelectAll();
  TWPParRecord* GetFirstParagraph() const { return Document().FirstPar(); }
  TWPParRecord* GetCurrentParagraph() const { return Document().Cursor.par; }
  void SetCurrentParagraph(TWPParRecord* par);  // null is the first; it shows nothing
  // Twips; kUnchanged leaves a value as it is.
  virtual void ChangePageLayout(int left, int right, int top, int bottom, int width, int height);

  void SetZooming(int percent) override;
  void SetResizing(int percent) override;
  void SetWordWrap(bool at_window) override;

  // ---- From toolbar and ruler ----
  void DoToolBarIcon(TObject* sender, TWpSelNr& kind, const std::string& text, int group, int number,
                     int id) override;
  void DoToolBarSelection(TObject* sender, TWpSelNr& kind, const std::string& text, int number) override;
  void RulerTabsChanged(TObject* sender, bool remove, const TabSet& tabs) override;
  void ToolFocus(TObject* sender, TWpSelNr& kind) override;

  // ---- What the tools must hear of ----
  void ChangePageSize() override;
  void UpdateSize() override;
  void UpdateHorzScrollBar() override;
  bool UpdateVertScrollBar() override;
  void UpdateToolbarState(UpdateFlags flags) override { Tools.UpdateToolbarState(flags); }
  void DoAfterCompleteWord(char16_t delimiter) override;
  void DoEditState(bool selection_marked, bool clipboard_not_empty) override;
  void UndoStackChanged() override;
  void WMSetFocus(TWinControl* previous) override;

 protected:
  void BeforeDestruction() override;
  void KeyDown(int& key, TShiftState shift) override;

 private:
  bool IsInLastCell() const;
};

class TWPRichText : public TWPCustomRichText {
 public:
  using TWPCustomRichText::TWPCustomRichText;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
};

}  // namespace quillbox::wp
