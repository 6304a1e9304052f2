#include "app/case_editor/case_editor.h"

#include "engine/memo_reader.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/base/shared_save.h"
#include "platform/ui/dialogs.h"
#include "workbench/form_parts.h"
#include "workbench/settings.h"

namespace quillbox {

using namespace workbench;

namespace {

constexpr char kCasePositionKey[] = "Text of case";

// The words of a selection as one entry, "NEW_YORK"; empty when it is too long for one.
std::string AsKeyword(const std::string& selected, const EngineOptions& options) {
  constexpr size_t kLongest = 200;
  return selected.size() > kLongest ? std::string() : WordRules(options).EntryFor(selected);
}

}  // namespace

CaseEditor::CaseEditor(Workbench& workbench, const CasePlace& place, bool& editing)
    : workbench_(workbench), study_(workbench.GetStudy()), place_(place), editing_(editing) {
  SetCaption("Text of case");
  SetPosition(poOwnerFormCenter);
  KeyPreview = true;
  auto* column = Make<TColumn>(this);
  column->Padding = 10;
  column->Spacing = 8;
  BuildCaseRow(Make<TRow>(column));
  text_area_ = Make<TColumn>(column);
  text_area_->SetStretch(1);
  view_ = (plain_ = MakePlainView(text_area_, study_, [this](TObject*) { ShowState(); })).get();
  BuildEditRow(Make<TRow>(column));
  BuildCommandRow(Make<TRow>(column));
  if (!RestoreWindowPosition(*this, kCasePositionKey)) SetClientSize(800, 520);
}

CaseEditor::~CaseEditor() { view_ = nullptr; }

void CaseEditor::BuildCaseRow(TWinControl* parent) {
  command_rows_.push_back(parent);
  const auto add_step = [&](Step step, const char* name, const char* glyph, const char* hint) {
    steps_.emplace_back(step, AddButton(parent, "", glyph, hint, [this, step] { GoTo(step); }));
    steps_.back().second->SetName(name);
    steps_.back().second->SetStepping(true);
  };
  add_step(Step::First, "FirstBtn", "first", "First case");
  add_step(Step::Previous, "PriorBtn", "left", "Previous case (Ctrl+Page Up)");
  add_step(Step::Next, "NextBtn", "right", "Next case (Ctrl+Page Down)");
  add_step(Step::Last, "LastBtn", "last", "Last case");
  position_ = Make<TLabel>(parent);
  position_->SetName("Position");
  position_->SetStretch(1);
  variable_ = AddChoice(parent, "&Variable:", study_.Data().TextVariables());
  variable_->SetName("Variable");
  variable_->OnChange = [this](TObject*) { VariableChange(); };
  AddButton(parent, "", "find", "Find in this text (Ctrl+F); F3 finds the next", [this] { Find(true); });
  AddButton(parent, "&Key-Word-In-Context", "context", "The contexts of the selected words",
            [this] { KwicClick(); });
  AddButton(parent, "", "print", "Print this text", [this] { view_->Print(Title()); })->SetName("PrintBtn");
}

void CaseEditor::BuildEditRow(TRow* row) {
  command_rows_.push_back(row);
  editable_ = Make<TCheckBox>(row, "&Edit text");
  editable_->SetChecked(editing_);
  editable_->OnClick = [this](TObject*) {
    editing_ = editable_->GetChecked();
    bar_->ShowStatusText("");  // it may have asked for this
    ShowState();
    if (editing_) TellObstacle();
    view_->Editor().FocusIfPossible();
  };
  row->AddSpring();
  spelling_.BuildControls(row);
}

void CaseEditor::BuildCommandRow(TWinControl* parent) {
  bar_ = Make<PassBar>(parent, workbench_);
  bar_->SetName("StatusLine");
  bar_->SetStretch(1);
  save_ = AddButton(parent, "&Save", "save", "Write the changes to the data file (Ctrl+S)", [this] { Save(); });
  AddButton(parent, "Close", "close", "", [this] { Close(); })->Cancel = true;
}

bool CaseEditor::Edit() {
  ShowPlace(place_);
  if (place_.position > 0 && place_.length == 0) bar_->ShowStatusText("The word is no longer in this text.");
  ShowModal();
  SaveWindowPosition(*this, kCasePositionKey);
  if (!kwic_word_.empty()) workbench_.ShowKeyword(kwic_word_, KwicSource::UserDefined);
  return saved_;
}

void CaseEditor::DoShow() {
  SetActiveControl(&view_->Editor());
  TForm::DoShow();
  Application().Post(this, [this] { view_->ScrollToSelection(); });
}

// ---- Showing ----

std::string CaseEditor::Title() const {
  return Format("Case %d, %s", {place_.record_number, study_.Data().TextVariables().at(place_.text_variable)});
}

void CaseEditor::ShowPlace(const CasePlace& place) {
  const std::string stored = study_.StoredCaseText(place.record_number, place.text_variable);
  lost_ = stored.empty() && study_.Data().Cases().UnreadableRecords.contains(place.record_number);
  const bool formatted =
      stored.empty() ? !lost_ && study_.HasFormattedTexts(place.text_variable) : IsFormattedMemo(stored);
  if (formatted && !formatted_)
    formatted_ = MakeFormattedView(text_area_, study_, [this](TObject*) { ShowState(); });
  TWinControl* const active = GetActiveControl();
  CaseView* const wanted = (formatted ? formatted_ : plain_).get();
  if (view_ != wanted) view_->Hide();
  view_ = wanted;
  view_->Panel().Show();
  place_ = place;
  {
    const ScopedValue loading(view_, nullptr);  // these are no changes of hers
    wanted->Load(stored, place);
  }
  view_->Editor().FocusIfPossible();  // it has the keyboard again after a click on a button
  if (active) active->FocusIfPossible();

  variable_->SetItemIndex(place.text_variable);
  ShowPosition();
  bar_->ShowState(lost_              ? "This text cannot be read or changed: the memo file is damaged or cut off."
                  : view_->MayEdit() ? ""
                                     : "This text is damaged. What could be read is shown, and cannot be changed.");
  ShowState();
}

void CaseEditor::ShowPosition() {
  const int record = place_.record_number;
  const int position = study_.PositionOfCase(record), count = study_.RecordCount();
  const std::string number = Format("Case %d", {record});
  position_->SetCaption(position == 0        ? Format("%s (not in the filter)", {number})
                        : position == record ? Format("%s of %d", {number, count})
                                             : Format("%s (%d of %d)", {number, position, count}));
  const bool any_before = study_.CaseFrom(record, Step::Previous).has_value();
  const bool any_behind = study_.CaseFrom(record, Step::Next).has_value();
  for (const auto& [step, button] : steps_)
    button->SetEnabled(step == Step::First || step == Step::Previous ? any_before : any_behind);
}

void CaseEditor::ShowState() {
  if (!view_ || !save_) return;
  if (view_->Modified()) bar_->ShowStatusText("");  // it was said of the text before
  view_->SetEditable((editing_ || checking_) && view_->MayEdit() && !lost_);
  save_->SetEnabled(view_->Modified() && !checking_);
  for (TWinControl* row : command_rows_) row->SetEnabled(!checking_);
}

void CaseEditor::SetChecking(bool on) {
  checking_ = on;
  ShowState();
  if (on) TellObstacle();
}

// Better now than after an hour of corrections.
void CaseEditor::TellObstacle() {
  const std::string obstacle = study_.Data().ObstacleToWriting();
  if (!obstacle.empty()) MessageDlg(obstacle, mtWarning, mbOK);
}

// ---- Going from text to text ----

void CaseEditor::GoTo(Step step) {
  const auto record = [&] { return study_.CaseFrom(place_.record_number, step); };
  if (checking_ || !record() || !MayLeave()) return;
  ShowPlace(
      {record().value_or(place_.record_number), place_.text_variable});  // the filter may see another text now
}

void CaseEditor::VariableChange() {
  const int wanted = variable_->GetItemIndex();
  variable_->SetItemIndex(place_.text_variable);  // for as long as the text is not left
  if (wanted != place_.text_variable && MayLeave()) ShowPlace({place_.record_number, wanted});
}

bool CaseEditor::AgreesToLosses() {
  std::string list;
  for (const std::string& loss : view_->Losses()) list += "\r\n    " + loss;
  return list.empty() || ConfirmLoss(Title() + " would lose:\r\n" + list + "\r\n\r\nSave it all the same?");
}

bool CaseEditor::Save() {
  if (!view_->Modified()) return true;
  const std::string text = view_->StoredText();
  if (view_->DiffersFrom(study_.StoredCaseText(place_.record_number, place_.text_variable))) {
    if (!AgreesToLosses()) return false;
    if (const std::string obstacle = study_.Data().ObstacleToWriting(); !obstacle.empty()) {
      std::string file;
      IgnoringErrors([&] { file = KeepUnsaved(); });
      throw Exception(obstacle +
                      (file.empty() ? "" : "\r\n\r\nThis text, as you see it, is also kept in \"" + file + "\"."));
    }
    study_.SetCaseText(place_.record_number, place_.text_variable, text, view_->Origins());
    saved_ = true;
    ShowPosition();  // the filter may not let it pass any more
    bar_->ShowStatusText("Saved: " + Title());
  }
  view_->MarkSaved();
  ShowState();
  return true;
}

bool CaseEditor::Changed() {
  return view_->Modified() && view_->DiffersFrom(study_.StoredCaseText(place_.record_number, place_.text_variable));
}

// When saving fails it raises: the user reads why, and the text stays on the screen.
bool CaseEditor::MayLeave() {
  bar_->ShowStatusText("");  // it was said of this text
  if (!Changed()) return true;
  const bool unasked = std::exchange(SavesUnasked, false);  // she is asked again when it cannot be saved
  const int answer = unasked ? mrAll
                             : MessageDlg(Title() + " has been changed. Save the changes in the data file?",
                                          mtConfirmation, mbYesNoCancel | mbYesToAll);
  if (answer == mrNo) return true;
  const bool saved = answer != mrCancel && Save();
  SavesUnasked = saved && answer == mrAll;
  return saved;
}

std::string CaseEditor::KeepUnsaved() {
  if (!view_->Modified()) return {};
  const std::string text = view_->TextForFile();
  if (kept_ == Title() + text) return kept_in_;
  const std::string& data = study_.Data().FileName();
  const std::string variable = study_.Data().TextVariables().at(place_.text_variable);
  const std::string name =
      Format("%s case %d %s kept%s", {ChangeFileExt(ExtractFileName(data), ""), place_.record_number, variable,
                                      view_ == formatted_.get() ? ".rtf" : ".txt"});
  kept_in_ = KeepBeside(data, name, text);
  kept_ = Title() + text;
  return kept_in_;
}

bool CaseEditor::CloseQuery() {
  const std::string word = std::exchange(kwic_word_, {});
  SavesUnasked = false;  // she may close the window to be rid of an accident
  if (!MayLeave()) return false;
  kwic_word_ = word;
  return true;
}

// ---- Commands ----

void CaseEditor::KeyDown(int& key, TShiftState shift) {
  const int pressed = std::exchange(key, 0);
  const bool ctrl = shift.ctrl && !shift.alt && !shift.shift;
  if (pressed == vkEscape) return Close();
  const bool found = std::exchange(found_, false) && !view_->SelectedText().empty();
  if (!checking_) {
    if (pressed == vkReturn && found) return Find(false);  // it is not to replace the word
    if (pressed == vkF3 || (ctrl && pressed == 'F')) return Find(pressed == 'F');
    if (ctrl && (pressed == vkPageUp || pressed == vkPageDown))
      return GoTo(pressed == vkPageUp ? Step::Previous : Step::Next);
    if (ctrl && pressed == 'S') return void(Save());
  }
  if (ctrl && pressed == 'P') return view_->Print(Title());
  key = pressed;
  TForm::KeyDown(key, shift);
}

void CaseEditor::KeyPress(char& key) {
  const bool writes = static_cast<unsigned char>(key) >= ' ' || key == vkBack || key == vkReturn;
  if (writes && !editing_ && !checking_ && view_->MayEdit() && view_->Editor().Focused()) {
    key = 0;
    Beep();
    return bar_->ShowStatusText("To change the text, tick \"Edit text\" first.");
  }
  TForm::KeyPress(key);
}

void CaseEditor::Find(bool ask) {
  if ((ask || wanted_.empty()) && !InputQuery("Find", "Find what:", wanted_)) return;
  if (wanted_.empty()) return;
  found_ = view_->FindNext(wanted_);
  bar_->ShowStatusText(found_ ? "" : Format("\"%s\" is not in this text.", {wanted_}));
  view_->Editor().FocusIfPossible();
}

void CaseEditor::KwicClick() {
  kwic_word_ = AsKeyword(view_->SelectedText(), study_.GetOptions());
  if (kwic_word_.empty()) return ShowMessage("Select a word or a few words in the text first.");
  Close();
}

}  // namespace quillbox
