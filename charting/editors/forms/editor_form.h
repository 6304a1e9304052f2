#pragma once

#include "charting/editors/forms/field.h"
#include "charting/engine/core/published.h"
#include "platform/ui/forms.h"

namespace quillbox::chart {

// A field and the controls that were made for it.
struct Binding {
  Field field;
  const Binding* box = nullptr;  // that it stands in
  TControl* control = nullptr;
  TControl* label = nullptr;      // before it
  TControl* note = nullptr;       // behind it: a unit or a value
  TControl* holder = nullptr;     // the box of control and note
  TEditorForm* editor = nullptr;  // embedded, for a part of the subject
};

// A form that edits one object, its subject, through bound controls. Showing a value never writes it;
// what the user changes is written at once, and all controls and their rules are then shown anew.
class TEditorForm : public TForm {
 public:
  explicit TEditorForm(TComponent* owner);
  ~TEditorForm() override;

  void Edit(TPersistent* subject);  // borrowed, and kept as TagObject; null lets go of the old one
  void Open();                      // FormShow for the first time, then Refresh; showing the form does it too
  void Refresh() { RefreshExcept(nullptr); }
  TPersistent* GetSubject() const { return dynamic_cast<TPersistent*>(TagObject); }
  const std::vector<std::unique_ptr<Binding>>& Bindings() const { return bindings_; }

  template <class T = TControl>
  T& Control(const std::string& name) const {
    return dynamic_cast<T&>(NamedControl(name));
  }

 protected:
  void Build(Fields fields);  // in a column that fills the form
  virtual void FormShow() {}  // once, with a subject
  void DoShow() override;

  template <class T>
  T& Subject() const {
    return dynamic_cast<T&>(*TagObject);
  }
  template <class T>
  T& Part(const std::string& path) const {
    return dynamic_cast<T&>(PartOfSubject(path));
  }
  int Number(const std::string& path) const;  // a flag, an ordinal, or a number rounded
  void SetNumber(const std::string& path, int value);

  Condition On(const char* path) const;  // set, or not 0
  Condition Off(const char* path) const;
  template <class... Values>
  Condition Is(const char* path, Values... values) const {
    return IsOneOf(path, {static_cast<int>(values)...});
  }
  Condition HasPicture(const char* path) const;
  Condition IsA(const char* class_name) const;  // the subject is of that class or descends from it

 private:
  friend class FieldBuilder;
  TControl& NamedControl(const std::string& name) const;
  TPersistent& PartOfSubject(const std::string& path) const;
  Condition IsOneOf(const char* path, std::vector<int> values) const;
  void RefreshExcept(const Binding* being_edited);
  void ShowBinding(const Binding& binding, bool keep_value);
  void ShowValue(const Binding& binding);
  void LetGo(const Binding& binding);
  int ReadNumber(const FieldSpec& field) const;
  std::string ReadText(const FieldSpec& field) const;
  void UserChanged(const Binding& binding);
  bool Write(const Binding& binding);
  void WriteNumber(const FieldSpec& field, int value);
  void WriteText(const FieldSpec& field, const std::string& text);

  std::vector<std::unique_ptr<Binding>> bindings_;
  bool filling_ = true, opened_ = false;
};

// AddFormTo for an editor: it is filled at once, whether its place is seen or not.
void EmbedEditor(TEditorForm& editor, TWinControl& parent, TObject* subject);
void RefreshEditorsIn(TWinControl& parent);  // after something else has changed the chart

void RegisterEditorClass(const char* name, TEditorForm* (*create)(TComponent* owner));
template <class T>
void RegisterEditor(const char* name) {
  RegisterEditorClass(name, [](TComponent* owner) -> TEditorForm* { return new T(owner); });
}
TEditorForm* CreateRegisteredEditor(const std::string& name, TComponent* owner);  // null when there is none

}  // namespace quillbox::chart
