#pragma once

#include <string>

#include "platform/ui/controls.h"
#include "wordproc/document/text/par_properties.h"
#include "wordproc/ui/base/actions.h"

namespace quillbox {
class TStream;
}

namespace quillbox::wp {

class TTextHeader;
class TWPCustomStyleCollection;
class TWPRTFTextInput;

// An editor as its tools see it.
class TWPCustomRtfEditClass : public TCustomControl {
 public:
  using TCustomControl::TCustomControl;
  ~TWPCustomRtfEditClass() override;

  virtual TWPRTFTextInput& Engine() const = 0;
  virtual TTextHeader& GetHeader() const = 0;

  // ---- Whoever changes the text through the engine asks the first and then tells the second ----
  virtual bool CanEdit() = 0;
  virtual void Changed() = 0;
  virtual void KeepCursorVisible() = 0;

  // ---- From toolbar and ruler. A plain editor ignores them. ----
  // `kind` is IconPressed or IconReleased; `text` is the name for the insertion group.
  virtual void DoToolBarIcon(TObject* sender, TWpSelNr& kind, const std::string& text, int group, int number,
                             int id) {}
  virtual void DoToolBarSelection(TObject* sender, TWpSelNr& kind, const std::string& text, int number) {}
  // These slots of the header's tab table come to the selected paragraphs, or leave them.
  virtual void RulerTabsChanged(TObject* sender, bool remove, const TabSet& tabs) {}
  virtual void ToolFocus(TObject* sender, TWpSelNr& kind) {}  // a tool gives the focus back

  // ---- The whole text ----
  virtual void Clear() = 0;
  virtual void SaveToStream(TStream& stream) = 0;
  virtual void ExtractToStream(bool clear, TStream& stream) = 0;
  virtual void ReceiveFlowCursor(bool to_end, int position, char16_t key) = 0;  // from a neighbouring box
  virtual void ChangePageSize() = 0;                                            // the text area has changed
  virtual void UpdateSize() = 0;                                                // the window has

  TWPCustomStyleCollection* GetWPStyleCollection() const;
  virtual void SetWPStyleCollection(TWPCustomStyleCollection* collection);  // borrowed

 private:
  void LeaveStyleCollection();
  TRef<TComponent> style_collection_;
};

}  // namespace quillbox::wp
