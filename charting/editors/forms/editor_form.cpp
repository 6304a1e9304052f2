#include "charting/editors/forms/editor_form.h"

#include <cmath>
#include <map>

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/forms/field_builder.h"
#include "charting/editors/forms/field_spec.h"
#include "platform/base/scope_guards.h"

namespace quillbox::chart {

TEditorForm::TEditorForm(TComponent* owner) : TForm(owner) {}
TEditorForm::~TEditorForm() { filling_ = true; }

void TEditorForm::Build(Fields fields) {
  FieldBuilder(*this).FillPage(*this, fields::Column(fields).Spec());
  filling_ = false;
}

void TEditorForm::Edit(TPersistent* subject) {
  TagObject = subject;
  if (subject)
    Open();
  else
    Refresh();
}

void TEditorForm::Open() {
  if (!GetSubject()) return;
  if (!std::exchange(opened_, true)) FormShow();
  Refresh();
}

void TEditorForm::DoShow() {
  Open();
  TForm::DoShow();
}

void TEditorForm::RefreshExcept(const Binding* being_edited) {
  const ScopedValue filling(filling_, true);
  for (const auto& binding : bindings_) {
    if (GetSubject())
      ShowBinding(*binding, binding.get() == being_edited);
    else
      LetGo(*binding);
  }
}

// The control keeps what is being typed; after a refusal it shows what holds.
void TEditorForm::UserChanged(const Binding& binding) {
  if (filling_ || !GetSubject()) return;
  bool accepted = false;
  try {
    accepted = Write(binding);
  } catch (const EConvertError&) {
    throw;
  } catch (const Exception&) {
    Refresh();
    throw;
  }
  if (accepted && binding.field.Spec().then) binding.field.Spec().then();
  RefreshExcept(accepted ? &binding : nullptr);
}

TControl& TEditorForm::NamedControl(const std::string& name) const {
  for (const auto& binding : bindings_)
    if (binding->control && binding->field.Spec().name == name) return *binding->control;
  throw EInvalidOperation("There is no control named " + name);
}

TPersistent& TEditorForm::PartOfSubject(const std::string& path) const {
  return path.empty() ? *GetSubject() : PartAt(*GetSubject(), path);
}

int TEditorForm::Number(const std::string& path) const {
  const PropertyValue value = GetPropertyAt(*GetSubject(), path);
  const double* real = std::get_if<double>(&value);
  if (!real) return static_cast<int>(detail::AsInteger(value));
  constexpr double kLargest = 1e9;
  return std::isnan(*real) ? 0 : static_cast<int>(std::lround(std::clamp(*real, -kLargest, kLargest)));
}

void TEditorForm::SetNumber(const std::string& path, int value) {
  SetPropertyAt(*GetSubject(), path, std::int64_t{value});
}

Condition TEditorForm::On(const char* path) const {
  return [this, path] { return Number(path) != 0; };
}

Condition TEditorForm::Off(const char* path) const { return Is(path, 0); }

Condition TEditorForm::IsOneOf(const char* path, std::vector<int> values) const {
  return [this, path, values = std::move(values)] {
    return std::find(values.begin(), values.end(), Number(path)) != values.end();
  };
}

Condition TEditorForm::HasPicture(const char* path) const {
  return [this, path] { return !Part<TPicture>(path).Empty(); };
}

Condition TEditorForm::IsA(const char* class_name) const {
  return [this, class_name] {
    for (const ClassInfo* info = &GetSubject()->Class(); info; info = info->Parent())
      if (info->Name() == class_name) return true;
    return false;
  };
}

void EmbedEditor(TEditorForm& editor, TWinControl& parent, TObject* subject) {
  AddFormTo(editor, parent, subject);
  editor.Open();
}

void RefreshEditorsIn(TWinControl& parent) {
  if (auto* editor = dynamic_cast<TEditorForm*>(&parent)) editor->Refresh();
  for (int i = 0; i < parent.ControlCount(); ++i)
    if (auto* holder = dynamic_cast<TWinControl*>(parent.Controls(i))) RefreshEditorsIn(*holder);
}

void RegisterEditorClass(const char* name, TEditorForm* (*create)(TComponent*)) {
  static std::map<std::string, ClassInfo> classes;
  RegisterClass(classes.try_emplace(name, name, &TForm::Info()).first->second, create);
}

TEditorForm* CreateRegisteredEditor(const std::string& name, TComponent* owner) {
  if (!GetClass(name)) return nullptr;
  return dynamic_cast<TEditorForm*>(CreateByName(name, TForm::Info(), owner));
}

}  // namespace quillbox::chart
