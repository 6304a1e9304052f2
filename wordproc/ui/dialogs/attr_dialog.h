#pragma once

#include "platform/ui/forms.h"

namespace quillbox::wp {

class TWPCustomRichText;

// A component that shows a dialog for an editor.
class TWPCustomAttrDlg : public TComponent {
 public:
  using TComponent::TComponent;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  TWPCustomRichText* GetEditBox() const;  // null: the one that was activated last
  virtual void SetEditBox(TWPCustomRichText* editor);
  TNotifyEvent OnShowDialog;  // the window is its sender

  virtual bool Execute() { return false; }
  virtual bool MayExecute();
  virtual bool HookAllows(TForm& window);
  virtual void DoShowDialog(TForm& window);

 private:
  TRef<TComponent> edit_box_;
};

}  // namespace quillbox::wp
