#pragma once

#include "platform/data/dataset/data_source.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {

// The editor for one field of the current record. The first change puts the data set into edit
// state. A memo is written back in TextSaveFormat, whole or not at all; one that could not be read
// is shown as a notice and can be neither changed nor written.
class TDBWPRichText : public TWPCustomRichText {
 public:
  explicit TDBWPRichText(TComponent* owner);
  ~TDBWPRichText() override;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  TDataSource* GetDataSource() const { return link_.GetDataSource(); }
  void SetDataSource(TDataSource* source) { link_.SetDataSource(source); }
  const std::string& GetDataField() const { return link_.GetFieldName(); }
  void SetDataField(const std::string& name) { link_.SetFieldName(name); }
  TField* Field() const { return link_.Field(); }
  TFieldDataLink& DataLink() { return link_; }
  bool GetReadOnly() const override { return link_.GetReadOnly(); }
  void SetReadOnly(bool on) override;
  // Off: a memo is shown as its label, until Enter or a double click loads it.
  bool GetAutoDisplay() const { return auto_display_; }
  void SetAutoDisplay(bool on);

  void LoadFromField();
  bool MemoLoaded() const { return memo_loaded_; }  // the text is the field's
  bool LoadFailed() const { return load_failed_; }

  bool NoUpdateOnExit = false;   // else the field gets the text when the focus leaves
  bool NoReloadOnEdit = true;    // else the record is read again when an edit begins
  bool NoResetOnEscape = false;  // else Escape brings the field's text back
  TNotifyEvent OnNotifyLocked;   // the record could not be put into edit state
  // In place of the built-in load and write; a handler that sets DoDefault has that run too.
  TNotifyEvent OnLoadData, OnSaveData;
  bool DoDefault = false;

  bool CanEdit() override;
  bool CanEditByMouse() override;  // false when the text was loaded anew for it
  void Changed() override;
  void DoToolBarIcon(TObject* sender, TWpSelNr& kind, const std::string& text, int group, int number,
                     int id) override;
  void CMEnter() override;
  void CMExit() override;
  void WMSetFocus(TWinControl* previous) override;

 protected:
  void BeforeDestruction() override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  void FieldDataChanged();
  void FieldEditingChanged();
  void WriteToField();
  void ShowText(const std::string& text, bool is_content);
  void TextWasLoaded(bool is_content);
  bool LoadBlob();
  bool StartEdit();
  void StartEditReloading();
  void SetFocusState(bool focused);
  void Navigate(TWPAction action);
  void UpdateNavigatorButtons();
  TDataSet* ActiveDataSet() const;

  TFieldDataLink link_;
  unsigned stored_revision_ = 0;  // of the text that the field holds
  bool changed_ = false;          // since then; unlike Modified it outlasts saving the text as a file
  bool auto_display_ = true;
  bool memo_loaded_ = false;
  bool load_failed_ = false;
  bool loading_ = false;
  bool focused_ = false;
  bool starting_edit_ = false;
  bool reloaded_in_edit_ = false;
  bool updating_ = false;
};

}  // namespace quillbox::wp
