#include "controls/memo/db_keyword_memo.h"

#include "platform/base/reference_property.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/forms.h"

namespace quillbox::memo {
namespace {

std::string Placeholder(const TField& field) { return "(" + field.GetDisplayLabel() + ")"; }

// A NUL would end the text, and the rest would be lost with the next edit.
std::string WithoutNul(std::string text) {
  std::replace(text.begin(), text.end(), '\0', ' ');
  return text;
}

bool EditsText(char key) {
  constexpr std::string_view kEditingCodes = "\x02\x05\x06\x08\x09\x0A\x0D\x14\x15\x16\x18";
  return static_cast<unsigned char>(key) >= ' ' || kEditingCodes.find(key) != kEditingCodes.npos;
}

}  // namespace

const ClassInfo& TDBKeywordMemo::Info() {
  using M = TDBKeywordMemo;
  static const ClassInfo info =
      ClassTable<M>("TDBKeywordMemo", TKeywordMemo::Info())
          .Property("AutoDisplay", &M::GetAutoDisplay, &M::SetAutoDisplay, true)
          .Property("DataField", &M::GetDataField, &M::SetDataField, std::string())
          .Add(Reference<M, TDataSource>("DataSource", &M::GetDataSource, &M::SetDataSource))
          .Property("ReadOnly", &M::GetReadOnly, &M::SetReadOnly, false);
  return info;
}
const ClassInfo& TDBKeywordMemo::Class() const { return Info(); }

TDBKeywordMemo::TDBKeywordMemo(TComponent* owner) : TKeywordMemo(owner) {
  TKeywordMemo::SetReadOnly(true);
  link_.Control = this;
  link_.OnDataChange = [this](TObject*) { DataChange(); };
  link_.OnEditingChange = [this](TObject*) { EditingChange(); };
  link_.OnUpdateData = [this](TObject*) {
    const ScopedValue own(self_edit_, true);
    if (loaded_) link_.Field()->SetAsString(GetText());
  };
}

TDBKeywordMemo::~TDBKeywordMemo() {
  Destroying();
  link_.OnDataChange = link_.OnEditingChange = link_.OnUpdateData = nullptr;
}

// ---- From the field ----

void TDBKeywordMemo::DataChange() {
  if (self_edit_) return;
  const TField* field = link_.Field();
  const bool was_loaded = std::exchange(loaded_, false);
  if (!field) {
    ShowField({});
  } else if (!field->IsBlob()) {
    ShowField(focused_ && link_.CanModify() ? field->GetText() : field->DisplayText());
    loaded_ = true;
  } else if (auto_display_ || (link_.Editing() && was_loaded)) {
    LoadMemo();
  } else {
    ShowField(Placeholder(*field));
  }
  EditingChange();
}

void TDBKeywordMemo::LoadMemo() {
  const TField* field = link_.Field();
  if (loaded_ || !field || !field->IsBlob()) return;
  try {
    ShowField(field->GetAsString());
  } catch (...) {
    ShowField(Placeholder(*field));  // never the text of the record before
    throw;
  }
  loaded_ = true;
  EditingChange();
}

void TDBKeywordMemo::ShowField(std::string text) {
  text = WithoutNul(std::move(text));
  if (text.empty() && TextLength() == 0) {
    ClearUndo();
    return Change();
  }
  SetTextBuf(text);
}

void TDBKeywordMemo::EditingChange() { TKeywordMemo::SetReadOnly(!link_.Editing() || !loaded_); }

void TDBKeywordMemo::SetAutoDisplay(bool on) {
  if (std::exchange(auto_display_, on) != on && on) LoadMemo();
}

void TDBKeywordMemo::PaintCopy(TCanvas& canvas) {
  TKeywordMemo copy(nullptr);
  copy.AssignLook(*this);
  copy.Keywords().Assign(Keywords());
  copy.StartStopKeys().Assign(StartStopKeys());
  copy.SetHighlighter(GetHighlighter());
  if (const TField* field = link_.Field()) {
    const bool hidden = field->IsBlob() && !auto_display_;
    copy.SetText(hidden ? Placeholder(*field)
                        : WithoutNul(field->IsBlob() ? field->GetAsString() : field->DisplayText()));
  }
  copy.LayoutForCanvas(&canvas, ClientWidth());
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(ClientRect());
  canvas.Brush().SetColor(GetColor());
  canvas.FillRect(ClientRect());
  copy.PaintLines(canvas, 0, ClientHeight() / GetLineHeight(), {}, GetLineHeight());
}

// ---- Editing ----

bool TDBKeywordMemo::BeginEdit() {
  if (!loaded_) return false;
  const ScopedValue own(self_edit_, true);
  return link_.Edit();
}

void TDBKeywordMemo::Edited(int start, int stop) {
  link_.Modified();
  TKeywordMemo::Edited(start, stop);
}

void TDBKeywordMemo::KeyDown(int& key, TShiftState shift) {
  if (!loaded_) {
    // Enter must still arrive as a character.
    if (key != vkReturn) key = 0;
    return;
  }
  if (key == vkDelete || key == vkBack || (key == vkInsert && shift.shift) || (key == vkTab && shift.NoKeys()))
    BeginEdit();
  TKeywordMemo::KeyDown(key, shift);
}

void TDBKeywordMemo::KeyPress(char& key) {
  if (!loaded_) {
    if (std::exchange(key, '\0') == '\r') LoadMemo();
    return;
  }
  if (static_cast<unsigned char>(key) >= ' ' && link_.Field() && !link_.Field()->IsValidChar(key)) {
    key = '\0';
    return Beep();
  }
  if (EditsText(key)) BeginEdit();
  if (key == vkEscape) link_.Reset();
  TKeywordMemo::KeyPress(key);
}

void TDBKeywordMemo::WMLButtonDblClk(TMouseMessage& message) {
  loaded_ ? TKeywordMemo::WMLButtonDblClk(message) : LoadMemo();
}

// ---- Focus ----

void TDBKeywordMemo::SetFocused(bool focused) {
  const TField* field = link_.Field();
  if (std::exchange(focused_, focused) == focused || !field || field->IsBlob()) return;
  // Most fields read the same either way; they keep their selection and their undo steps.
  if (field->GetText() != field->DisplayText() || field->GetText() != GetText()) link_.Reset();
}

void TDBKeywordMemo::CMEnter() {
  SetFocused(true);
  TKeywordMemo::CMEnter();
}

void TDBKeywordMemo::CMExit() {
  link_.UpdateRecord();  // raising keeps the focus here
  SetFocused(false);
  TKeywordMemo::CMExit();
}

}  // namespace quillbox::memo
