#pragma once

#include <optional>
#include <string>

#include "platform/ui/buttons.h"
#include "platform/ui/list_controls.h"
#include "platform/ui/text_controls.h"
#include "wordproc/engine/objects/control_object.h"

// The fields of a form. In HTML they are its elements; in RTF they have only the program's own form.
namespace quillbox::wp {

class TWPOEdit : public ControlObject {
 public:
  TWPOEdit();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  void SetText(const std::string& text) override;
  void LoadData(TStream& stream) override;
  std::string GetDataExt() const override { return {}; }
  std::string GetFileFilter() const override;
  void WriteHTML(TWPCustomTextWriter& writer) override;
  bool ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) override;
  bool HTMLTagContinues(std::string_view tag) override;

 private:
  void WatchControl() override;
  void PaintContent(TCanvas& canvas) override { PaintOneLine(canvas, 1); }
};

// Keeps its own height, and stands at the bottom of a higher place.
class TWPEmbeddedComboBox : public TComboBox {
 public:
  explicit TWPEmbeddedComboBox(TComponent* owner) : TComboBox(owner, csDropDown) {}
  void SetBounds(int left, int top, int width, int height) override;
};

class TWPOComboBox : public ControlObject {
 public:
  TWPOComboBox();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TComboBox* Box() const { return ControlAs<TComboBox>(); }
  TComboBoxStyle GetComboboxStyle() const;
  void SetComboboxStyle(TComboBoxStyle style);
  int GetItemIndex() const;
  void SetItemIndex(int index);
  std::string GetText() const override;
  void SetText(const std::string& text) override;
  void SetTextValue(int index, const std::string& value) override;  // chooses the item of that text

  int GetNaturalWidth() override;
  int GetNaturalHeight() override;
  void LoadData(TStream& stream) override;  // the items
  void SaveData(TStream& stream) override;
  std::string GetDataExt() const override { return "TXT"; }
  std::string GetFileFilter() const override;
  void WriteHTML(TWPCustomTextWriter& writer) override;
  bool ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) override;
  void ReadHTMLChar(char16_t c) override;
  bool HTMLTagContinues(std::string_view tag) override;

 private:
  void WatchControl() override;
  void PaintContent(TCanvas& canvas) override { PaintOneLine(canvas, 1); }
  void EndOption();

  int item_index_ = -1;                   // as it was set: in an object stream it comes before the items
  std::optional<std::u16string> option_;  // the one that is being read
};

// One more word that ticks a check box.
std::string& WPCheckBoxYesText();

class TWPOCheckBox : public ControlObject {
 public:
  TWPOCheckBox();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  bool GetChecked() const;
  void SetChecked(bool on);
  // Where the text stands: with taLeftJustify the box is to its right.
  TAlignment GetAlignment() const { return alignment_; }
  void SetAlignment(TAlignment alignment);
  void SetText(const std::string& text) override;
  void SetTextValue(int index, const std::string& value) override { SetValue(value, value); }
  void SetValue(const std::string& caption, const std::string& value);  // ticked for "1", "yes" and the like

  int GetNaturalHeight() override;
  void WriteHTML(TWPCustomTextWriter& writer) override;
  bool ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) override;
  bool HTMLTagContinues(std::string_view tag) override;

 private:
  void WatchControl() override;
  void PaintContent(TCanvas& canvas) override;

  TAlignment alignment_ = taLeftJustify;
};

class TWPOMemo : public ControlObject {
 public:
  TWPOMemo();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TMemo* Memo() const { return ControlAs<TMemo>(); }
  void SetTextValue(int index, const std::string& value) override;
  void LoadData(TStream& stream) override;  // the lines
  void SaveData(TStream& stream) override;
  std::string GetDataExt() const override { return "TXT"; }
  std::string GetFileFilter() const override;
  void WriteHTML(TWPCustomTextWriter& writer) override;
  bool ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) override;
  void ReadHTMLChar(char16_t c) override { read_ += c; }
  bool HTMLTagContinues(std::string_view tag) override;

 private:
  void WatchControl() override;
  void PaintContent(TCanvas& canvas) override;
  int FontSize() const;
  void SetLines(std::string_view text);

  std::u16string read_;  // of its element so far
};

}  // namespace quillbox::wp
