#pragma once

#include "controls/memo/keyword_memo.h"
#include "platform/data/dataset/data_source.h"

namespace quillbox::memo {

// A keyword memo that shows one field of the current record and writes its edits back when the
// record is posted. Its text changes only once the data set has agreed to be edited.
class TDBKeywordMemo : public TKeywordMemo {
 public:
  explicit TDBKeywordMemo(TComponent* owner);
  ~TDBKeywordMemo() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TDataSource* GetDataSource() const { return link_.GetDataSource(); }
  void SetDataSource(TDataSource* source) { link_.SetDataSource(source); }
  const std::string& GetDataField() const { return link_.GetFieldName(); }
  void SetDataField(const std::string& name) { link_.SetFieldName(name); }
  // The link's flag. The plain memo's own one is off just while the record is being edited.
  bool GetReadOnly() const { return link_.GetReadOnly(); }
  void SetReadOnly(bool on) { link_.SetReadOnly(on); }
  bool GetAutoDisplay() const { return auto_display_; }
  void SetAutoDisplay(bool on);  // off: a memo field shows its name until it is asked for
  TFieldDataLink& DataLink() { return link_; }

  virtual void LoadMemo();
  // Draws the field as the current record has it, without touching what is being edited.
  void PaintCopy(TCanvas& canvas);

  void WMLButtonDblClk(TMouseMessage& message) override;
  void CMEnter() override;
  void CMExit() override;

 protected:
  bool BeginEdit() override;
  void Edited(int start, int stop) override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;

 private:
  void DataChange();
  void EditingChange();
  void ShowField(std::string text);
  void SetFocused(bool focused);

  TFieldDataLink link_;
  bool auto_display_ = true;
  bool focused_ = false;
  bool loaded_ = false;     // it holds the field's text, and not just its name
  bool self_edit_ = false;  // the data set's news is of the memo's own making
};

}  // namespace quillbox::memo
