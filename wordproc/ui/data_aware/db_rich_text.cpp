#include "wordproc/ui/data_aware/db_rich_text.h"

#include "platform/base/collation.h"
#include "platform/base/reference_property.h"
#include "platform/ui/forms.h"
#include "wordproc/document/defs/published.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/formats/rtf/rtf_reader.h"

namespace quillbox::wp {
namespace {

constexpr char kEnter = 13;

// The RTF reader makes the best of a damaged text, but writing that back would lose the rest.
bool ReadWhole(TWPRTFTextIo& io, TStream& memo) {
  // Read as RTF, a plain text would lose its line ends and braces.
  const bool only_called_rtf = SameText(io.TextLoadFormat, "RTF") && SniffFormat(memo) != TextFormat::Rtf;
  const auto reader = CreateReader(ChooseReader(only_called_rtf ? "ANSI" : io.TextLoadFormat, {}, memo));
  const auto* rtf = dynamic_cast<const TWPRtfReader*>(reader.get());
  return io.ReadFromStream(memo, *reader) == IoResult::Ok && !(rtf && rtf->BrokeOff());
}

}  // namespace

const ClassInfo& TDBWPRichText::Info() {
  using E = TDBWPRichText;
  static const ClassInfo info =
      ClassTable<E>("TDBWPRichText", TWPCustomRichText::Info())
          .Property("AutoDisplay", &E::GetAutoDisplay, &E::SetAutoDisplay, true)
          .Property("DataField", &E::GetDataField, &E::SetDataField, std::string())
          .Add(Reference<E, TDataSource>("DataSource", &E::GetDataSource, &E::SetDataSource))
          .Field("NoUpdateOnExit", &E::NoUpdateOnExit, false)
          .Field("NoReloadOnEdit", &E::NoReloadOnEdit, true)
          .Field("NoResetOnEscape", &E::NoResetOnEscape, false)
          .Add(Part<E>("RtfText", &E::Document))  // the field has it
          .NeverStored();
  return info;
}

TDBWPRichText::TDBWPRichText(TComponent* owner) : TWPCustomRichText(owner) {
  link_.Control = this;
  link_.OnDataChange = [this](TObject*) { FieldDataChanged(); };
  link_.OnEditingChange = [this](TObject*) { FieldEditingChanged(); };
  link_.OnActiveChange = [this](TObject*) { UpdateNavigatorButtons(); };
  link_.OnUpdateData = [this](TObject*) { WriteToField(); };
  FieldEditingChanged();
}

TDBWPRichText::~TDBWPRichText() { Destroying(); }

void TDBWPRichText::BeforeDestruction() {
  link_.OnDataChange = link_.OnEditingChange = link_.OnActiveChange = link_.OnUpdateData = nullptr;
  link_.SetDataSource(nullptr);
  TWPCustomRichText::BeforeDestruction();
}

void TDBWPRichText::SetReadOnly(bool on) {
  link_.SetReadOnly(on);
  FieldEditingChanged();
}

void TDBWPRichText::SetAutoDisplay(bool on) {
  if (!std::exchange(auto_display_, on) && on) LoadFromField();
}

TDataSet* TDBWPRichText::ActiveDataSet() const { return link_.Active() ? link_.DataSet() : nullptr; }

// ---- From the field ----

void TDBWPRichText::FieldDataChanged() {
  if (starting_edit_) return;  // the text stays as she sees it
  const TField* field = Field();
  const bool keeps_showing = link_.Editing() && memo_loaded_;
  memo_loaded_ = load_failed_ = false;
  if (!field)
    ShowText({}, false);
  else if (!field->IsBlob())
    ShowText(focused_ && link_.CanModify() ? field->GetText() : field->DisplayText(), true);
  else if (auto_display_ || keeps_showing)
    LoadFromField();
  else
    ShowText("(" + field->GetDisplayLabel() + ")", false);
}

void TDBWPRichText::ShowText(const std::string& text, bool is_content) {
  const ScopedValue loading(loading_, true);
  reloaded_in_edit_ = true;
  SetText(text);
  TextWasLoaded(is_content && (text.empty() || IOResult() == IoResult::Ok));
  SetCursorPosition(0);
}

void TDBWPRichText::TextWasLoaded(bool is_content) {
  memo_loaded_ = is_content;
  changed_ = false;
  stored_revision_ = Document().Body().Revision();
  SetModified(false);
  FieldEditingChanged();
}

void TDBWPRichText::LoadFromField() {
  if (!Field() || !Field()->IsBlob() || memo_loaded_ || starting_edit_) return;
  const ScopedValue loading(loading_, true);
  reloaded_in_edit_ = true;
  load_failed_ = false;
  SetWorkOnText(TextLayer::Body);
  try {
    DoDefault = !OnLoadData;
    if (OnLoadData) OnLoadData(this);
    load_failed_ = DoDefault && !LoadBlob();
  } catch (const std::exception&) {
    load_failed_ = true;
  }
  if (load_failed_)
    ShowText(
        "(The text of " + Field()->GetDisplayLabel() + " is damaged and cannot be shown. It is left as it is.)",
        false);
  else
    TextWasLoaded(true);
}

bool TDBWPRichText::LoadBlob() {
  TMemoryStream memo(Field()->AsText());
  {
    const BulkUpdate bulk(*this);
    Clear();
    if (memo.GetSize() > 0 && !ReadWhole(Io(), memo)) return false;
    Display.ApplyBackground();
    Document().SetCursorPos(0);
  }
  SetCursorPosition(0);
  Tools.Reconnect();
  return true;
}

void TDBWPRichText::FieldEditingChanged() {
  Engine().ReadOnly = !link_.Editing() || !memo_loaded_;
  UpdateNavigatorButtons();
}

// ---- Editing ----

bool TDBWPRichText::CanEdit() {
  if (loading_) return true;
  if (!memo_loaded_ || !ActiveDataSet() || !TWPCustomRichText::CanEdit()) return false;
  if (!link_.Editing() && !StartEdit()) return false;
  link_.Modified();
  return true;
}

bool TDBWPRichText::CanEditByMouse() {
  reloaded_in_edit_ = false;
  return CanEdit() && !reloaded_in_edit_;
}

bool TDBWPRichText::StartEdit() {
  try {
    if (NoReloadOnEdit) {
      const ScopedValue starting(starting_edit_, true);
      link_.Edit();
    } else {
      StartEditReloading();
    }
  } catch (const Exception&) {
    if (OnNotifyLocked) OnNotifyLocked(this);
    return false;
  }
  return link_.Editing() && memo_loaded_;
}

void TDBWPRichText::StartEditReloading() {
  const PaintLock lock(*this, true);
  const int cursor = GetCursorOffset();
  const int start = GetSelStart();
  const int length = GetSelLength();
  const TWPCharAttrRecord attr = GetCurrentAttr();
  const FontEntry font = GetHeader().Fonts[attr.Font];
  link_.Edit();
  if (length > 0) SetSelection(start, length);
  Document().SetCursorPos(cursor);
  Document().CurrentAttr = attr;
  Document().CurrentAttr.Font = static_cast<std::uint8_t>(GetHeader().AddFontCharset(font.Name, font.Charset));
}

void TDBWPRichText::Changed() {
  if (!loading_ && link_.Editing()) {
    changed_ = true;
    link_.Modified();
    Tools.SetButtonEnabled(wpaOK, true);
    Tools.SetButtonEnabled(wpaCancel, true);
  }
  TWPCustomRichText::Changed();
}

// ---- To the field ----

void TDBWPRichText::WriteToField() {
  if (updating_ || !memo_loaded_ || !ActiveDataSet() || !link_.Editing()) return;
  const ScopedValue updating(updating_, true);
  DoDefault = !OnSaveData;
  // A text that has not changed keeps its very bytes, with all that the readers do not know.
  const bool has_changed = changed_ || GetModified() || Document().Body().Revision() != stored_revision_;
  SetWorkOnText(TextLayer::Body);
  if (OnSaveData) OnSaveData(this);
  if (DoDefault && has_changed) {
    TStoreOptions& options = GetHeader().StoreOptions;
    const ScopedValue no_end_byte(options, options | TStoreOptions{soNoNULLChar});
    Field()->SetAsString(Field()->IsBlob() ? GetAsString() : GetText());
  }
  changed_ = false;
  stored_revision_ = Document().Body().Revision();
  SetModified(false);
}

// ---- Focus, keys and mouse ----

void TDBWPRichText::SetFocusState(bool focused) {
  if (std::exchange(focused_, focused) == focused || GetModified()) return;
  if (!Field() || !Field()->IsBlob()) link_.Reset();
}

void TDBWPRichText::CMEnter() {
  SetFocusState(true);
  TWPCustomRichText::CMEnter();
}

void TDBWPRichText::CMExit() {
  if (!NoUpdateOnExit) link_.UpdateRecord();  // when it raises, the focus stays
  SetFocusState(false);
  TWPCustomRichText::CMExit();
}

void TDBWPRichText::WMSetFocus(TWinControl* previous) {
  TWPCustomRichText::WMSetFocus(previous);
  UpdateNavigatorButtons();
}

void TDBWPRichText::KeyDown(int& key, TShiftState shift) {
  TWPCustomRichText::KeyDown(key, shift);
  if (!memo_loaded_ && key != vkReturn) key = 0;
}

void TDBWPRichText::KeyPress(char& key) {
  const bool is_text = static_cast<unsigned char>(key) >= ' ';
  if (!memo_loaded_) {
    if (std::exchange(key, '\0') == kEnter) LoadFromField();
  } else if (is_text && !Field()->IsValidChar(key)) {
    key = '\0';
    Beep();
  } else if (key == vkEscape && !NoResetOnEscape) {
    key = '\0';
    link_.Reset();
  } else {
    TWPCustomRichText::KeyPress(key);
  }
}

void TDBWPRichText::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  TWPCustomRichText::MouseDown(button, shift, x, y);
  if (!life.expired() && shift.double_click) LoadFromField();
}

// ---- The toolbar ----

void TDBWPRichText::UpdateNavigatorButtons() {
  const TDataSet* data = ActiveDataSet();
  if (!data) return Tools.SetButtonEnabled(kDataGroup, 0, false);
  const bool changed = data->Modified() || (link_.Editing() && GetModified());
  for (const TWPAction action : {wpaNext, wpaToEnd}) Tools.SetButtonEnabled(action, !data->Eof());
  for (const TWPAction action : {wpaBack, wpaToStart}) Tools.SetButtonEnabled(action, !data->Bof());
  for (const TWPAction action : {wpaEdit, wpaAdd, wpaDelete}) Tools.SetButtonEnabled(action, !GetReadOnly());
  for (const TWPAction action : {wpaOK, wpaCancel}) Tools.SetButtonEnabled(action, changed);
}

void TDBWPRichText::DoToolBarIcon(TObject* sender, TWpSelNr& kind, const std::string& text, int group, int number,
                                  int id) {
  const TWPAction action = ActionOf(group, number);
  const bool navigates = group == kDataGroup && ActiveDataSet();
  if (kind != TWpSelNr::IconPressed || (!navigates && action != wpaClose))
    return TWPCustomRichText::DoToolBarIcon(sender, kind, text, group, number, id);
  kind = TWpSelNr::None;
  Tools.SetButtonDown(action, false);
  if (navigates) Navigate(action);
  UpdateNavigatorButtons();
}

void TDBWPRichText::Navigate(TWPAction action) {
  TDataSet& data = *ActiveDataSet();
  switch (action) {
    case wpaNext: return data.Next();
    case wpaBack: return data.Prior();
    case wpaAdd: return data.Insert();
    case wpaDelete: return data.Delete();
    case wpaEdit: return link_.Editing() ? void() : data.Edit();
    case wpaCancel: return data.Cancel();
    case wpaToStart: return data.First();
    case wpaToEnd: return data.Last();
    case wpaOK: return data.Post();
    default: return;
  }
}

}  // namespace quillbox::wp
