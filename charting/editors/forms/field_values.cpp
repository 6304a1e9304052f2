// The way of a value between a property and its control, in both directions.
#include "charting/editors/attributes/attribute_dialogs.h"
#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/pen_dialog.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/forms/editor_form.h"
#include "charting/editors/forms/field_spec.h"
#include "charting/engine/core/formats.h"
#include "charting/engine/core/texts.h"
#include "platform/base/numbers.h"

namespace quillbox::chart {
namespace {

using Kind = FieldKind;

template <class T>
T& As(const Binding& binding) {
  return static_cast<T&>(*binding.control);
}

// "Marks.Color" is "Marks" and "Color".
std::pair<std::string, std::string> SplitPath(const std::string& path) {
  const size_t point = path.rfind('.');
  if (point == std::string::npos) return {"", path};
  return {path.substr(0, point), path.substr(point + 1)};
}

bool IsShown(const Binding& binding) {
  const Condition& shown = binding.field.Spec().shown;
  return (!binding.box || IsShown(*binding.box)) && (!shown || shown());
}

void SetItems(TStrings& items, const Names& names) {
  bool same = items.GetCount() == static_cast<int>(names.size());
  for (int i = 0; same && i < items.GetCount(); ++i) same = items[i] == names[i];
  if (same) return;
  items.Clear();
  for (const std::string& name : names) items.Add(name);
}

void ShowText(TControl& control, const std::string& text) {
  if (control.GetText() != text) control.SetText(text);
}

std::string WithLineEnds(const std::string& text, const char* line_end) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '\n' && i > 0 && text[i - 1] == '\r') continue;
    if (text[i] == '\r' || text[i] == '\n')
      result += line_end;
    else
      result += text[i];
  }
  return result;
}

void ShowFormat(TComboBox& box, const FieldSpec& field, const std::string& format) {
  Names formats = field.items_from ? field.items_from() : LocalValueFormats();
  if (std::find(formats.begin(), formats.end(), format) == formats.end()) formats.push_back(format);
  SetItems(box.Items(), formats);
  ShowText(box, format);
}

// "-" and "1e" are no errors: the user has not finished.
bool BeginsANumber(const std::string& text) {
  double number = 0;
  return TryStrToFloat(text + "0", number);
}

}  // namespace

int TEditorForm::ReadNumber(const FieldSpec& field) const {
  const int number = field.read ? field.read() : Number(field.path);
  if (field.values.empty()) return number;
  const auto found = std::find(field.values.begin(), field.values.end(), number);
  return found == field.values.end() ? -1 : static_cast<int>(found - field.values.begin());
}

std::string TEditorForm::ReadText(const FieldSpec& field) const {
  if (field.read_text) return field.read_text();
  const PropertyValue value = GetPropertyAt(*GetSubject(), field.path);
  if (const auto* text = std::get_if<std::string>(&value))
    return field.kind == Kind::FormatBox ? LocalizeNumberText(*text) : *text;
  if (std::holds_alternative<TPersistent*>(value)) return Part<TChartStrings>(field.path).Joined();
  return FloatToStr(detail::AsFloat(value));
}

void TEditorForm::ShowBinding(const Binding& binding, bool keep_value) {
  const FieldSpec& field = binding.field.Spec();
  const bool shown = IsShown(binding);
  for (TControl* control : {binding.control, binding.label, binding.note, binding.holder}) {
    if (control && field.shown) control->SetVisible(shown);
    if (control && field.enabled && shown) control->SetEnabled(field.enabled());
  }
  if (!shown) return LetGo(binding);
  if (field.caption_from) ShowText(*binding.label, Translated(field.caption_from()));
  const bool typed_in = field.kind == Kind::Spin || field.kind == Kind::TextBox || field.kind == Kind::NumberBox ||
                        field.kind == Kind::FormatBox || field.kind == Kind::Memo;
  if (!keep_value || !typed_in) ShowValue(binding);
}

void TEditorForm::ShowValue(const Binding& binding) {
  const FieldSpec& field = binding.field.Spec();
  switch (field.kind) {
    case Kind::Check: return As<TCheckBox>(binding).SetChecked(ReadNumber(field) != 0);
    case Kind::Radio: return As<TRadioButton>(binding).SetChecked(ReadNumber(field) != 0);
    case Kind::Spin: return As<TSpinEdit>(binding).SetValue(ReadNumber(field));
    case Kind::Radios: return As<TRadioGroup>(binding).SetItemIndex(ReadNumber(field));
    case Kind::Track:
      As<TTrackBar>(binding).SetPosition(ReadNumber(field));
      return ShowText(*binding.note, IntToStr(ReadNumber(field)) + field.unit);
    case Kind::Choice:
      if (field.items_from) SetItems(As<TComboBox>(binding).Items(), field.items_from());
      return As<TComboBox>(binding).SetItemIndex(ReadNumber(field));
    case Kind::TextBox:
    case Kind::NumberBox:
    case Kind::Readout: return ShowText(*binding.control, ReadText(field));
    case Kind::Memo: return ShowText(*binding.control, WithLineEnds(ReadText(field), "\r\n"));
    case Kind::FormatBox: return ShowFormat(As<TComboBox>(binding), field, ReadText(field));
    case Kind::ColorButton: {
      const auto [holder, property] = SplitPath(field.path);
      return As<TButtonColor>(binding).LinkProperty(&PartOfSubject(holder), property);
    }
    case Kind::PenButton: return As<TButtonPen>(binding).LinkPen(&Part<TPen>(field.path));
    case Kind::Swatch:
      As<TShape>(binding).Brush.SetColor(static_cast<TColor>(ReadNumber(field)));
      return binding.control->Invalidate();
    case Kind::PictureButton:
      return ShowText(*binding.control, Translated(Part<TPicture>(field.path).Empty() ? PlotConst::kBrowseImage
                                                                                      : PlotConst::kClearImage));
    case Kind::PicturePreview:
      As<TImage>(binding).Picture().Assign(Part<TPicture>(field.path));
      return binding.control->Invalidate();
    default:
      if (binding.editor) binding.editor->Edit(&PartOfSubject(field.path));
      if (field.show) field.show();
  }
}

void TEditorForm::LetGo(const Binding& binding) {
  if (auto* button = dynamic_cast<TPlotButton*>(binding.control)) button->LinkProperty(nullptr, {});
  if (binding.editor) binding.editor->Edit(nullptr);
}

void TEditorForm::WriteNumber(const FieldSpec& field, int value) {
  if (!field.values.empty()) value = field.values.at(value);
  if (field.write)
    field.write(value);
  else
    SetNumber(field.path, value);
}

void TEditorForm::WriteText(const FieldSpec& field, const std::string& text) {
  if (field.kind == Kind::NumberBox) {
    double number = 0;
    if (!TryStrToFloat(text, number)) {
      if (field.reports_errors && !BeginsANumber(text)) StrToFloat(text);  // raises
      return;
    }
    if (!field.write_text) return SetPropertyAt(*GetSubject(), field.path, number);
  }
  if (field.write_text) return field.write_text(text);
  if (std::holds_alternative<TPersistent*>(GetPropertyAt(*GetSubject(), field.path)))
    return Part<TStrings>(field.path).SetTextStr(text);
  SetPropertyAt(*GetSubject(), field.path, field.kind == Kind::FormatBox ? DelocalizeNumberText(text) : text);
}

// False: nothing was chosen.
bool TEditorForm::Write(const Binding& binding) {
  const FieldSpec& field = binding.field.Spec();
  switch (field.kind) {
    case Kind::Check: WriteNumber(field, As<TCheckBox>(binding).GetChecked()); break;
    case Kind::Radio: WriteNumber(field, 1); break;
    case Kind::Spin: WriteNumber(field, As<TSpinEdit>(binding).GetValue()); break;
    case Kind::Track: WriteNumber(field, As<TTrackBar>(binding).GetPosition()); break;
    case Kind::Radios: WriteNumber(field, As<TRadioGroup>(binding).GetItemIndex()); break;
    case Kind::Choice: {
      const int item = As<TComboBox>(binding).GetItemIndex();
      if (item < 0) return false;
      WriteNumber(field, item);
      break;
    }
    case Kind::TextBox:
    case Kind::NumberBox:
    case Kind::FormatBox: WriteText(field, binding.control->GetText()); break;
    case Kind::Memo: WriteText(field, WithLineEnds(binding.control->GetText(), "\r")); break;
    case Kind::Action: field.click(); break;
    case Kind::BrushButton: EditChartBrush(this, Part<TChartBrush>(field.path)); break;
    case Kind::GradientButton: EditPlotGradient(this, Part<TCustomPlotGradient>(field.path)); break;
    case Kind::FontButton: EditPlotFont(this, Part<TFont>(field.path)); break;
    case Kind::PictureButton: LoadOrClearPicture(this, Part<TPicture>(field.path)); break;
    case Kind::Swatch: {
      const auto old = static_cast<TColor>(ReadNumber(field));
      const TColor chosen = EditColorDialog(this, old);
      if (chosen == old) return false;
      WriteNumber(field, static_cast<int>(chosen));
      break;
    }
    default: break;  // colour and pen buttons have written by themselves
  }
  return true;
}

}  // namespace quillbox::chart
