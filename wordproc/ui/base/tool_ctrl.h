#pragma once

#include <array>
#include <string>

#include "wordproc/document/text/header.h"
#include "wordproc/ui/base/edit_class.h"

namespace quillbox::wp {

using ColorTable = std::array<ColorEntry, 256>;
using TNotifyRTFEditChangedEvent = TEvent<TWPCustomRtfEditClass* /*or null*/>;

// A toolbar as its editor sees it. It passes every call on to NextToolBar.
class TWPCustomToolCtrl : public TCustomControl {
 public:
  explicit TWPCustomToolCtrl(TComponent* owner);

  TWPCustomRtfEditClass* GetRtfEdit() const { return rtf_edit_.Get(); }  // the one that was activated last
  virtual void DoRTFEditChanged(TWPCustomRtfEditClass* editor);          // stores it and fires RTFEditChanged
  // The document's, until the editor takes it back with null; an override calls this one.
  virtual void SetColorTable(const ColorTable* table) { palette_ = table; }
  const ColorTable& Palette() const { return palette_ ? *palette_ : own_palette_; }
  void FillColorList(TObject* combo_box) const;  // with the numbers of the fixed colours and of those in use

  // An icon is named by `id`, or when that is 0 by group and number. These answer whether it was down, or
  // enabled, before; false when there is none.
  virtual bool SetIconDown(int id, int group, int number) = 0;
  virtual bool SetIconUp(int id, int group, int number) = 0;
  virtual bool EnableIcon(int id, int group, int number, bool enabled) = 0;  // number 0: the whole group
  // What a list is to show; an empty text or -1 when the selection is mixed.
  virtual void UpdateSelection(TWpSelNr kind, const std::string& text, int number) = 0;
  virtual void UpdateEnabledState() {}
  virtual void UsePreviewIcons() {}
  virtual void ToolMessage(int message, int first, std::intptr_t second) {}

  TRef<TWPCustomToolCtrl> NextToolBar;
  bool AutoEnabling = true;
  int AttachedEditors = 0;  // those whose WPToolBar it is keep this count
  TNotifyRTFEditChangedEvent RTFEditChanged;

 private:
  TRef<TWPCustomRtfEditClass> rtf_edit_;
  ColorTable own_palette_;
  const ColorTable* palette_ = nullptr;
};

}  // namespace quillbox::wp
