#include "app/pages/dictionary_page.h"

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;
using study::Options;

DictionaryPage::DictionaryPage(TComponent* owner, Workbench& workbench, WordCommands& commands)
    : MainPage(owner, workbench), commands_(commands), options_(study_) {
  auto* files = Make<TTable>(this, 3);
  files->StretchColumn = 1;
  AddFile(files, dictionary_, "&Categorization:");
  AddFile(files, exclusion_, "&Exclusion:");
  dictionary_.name->SetName("ChangeL");
  exclusion_.name->SetName("ExclusionL");
  AddStemming(files);

  auto* body = Make<TRow>(this);
  body->SetStretch(1);
  body->CrossAlign = TCrossAlign::Fill;
  body->Spacing = 10;
  BuildViewer(body);
  BuildChoices(body);
  BuildMenu();
  OptionsChanged();
}

bool DictionaryPage::Refuses() {
  if (!workbench_.PassRuns()) return false;
  Beep();
  OptionsChanged();
  return true;
}

void DictionaryPage::AddFile(TWinControl* table, FileView& view, const std::string& caption) {
  view.active = Make<TCheckBox>(table, caption);
  view.active->OnClick = [this, &view](TObject*) { ActiveClick(view); };
  view.name = Make<TEdit>(table);
  view.name->SetReadOnly(true);
  view.name->SetPlaceholder("none");
  auto* buttons = Make<TRow>(table);
  AddButton(buttons, "Open...", "open", "", [this, &view] {
    if (!Refuses() && commands_.OpenFile(view.file)) view.show->SetChecked(true);
  });
  AddButton(buttons, "New...", "new", "", [this, &view] {
    if (!Refuses() && commands_.NewFile(view.file)) view.show->SetChecked(true);
  });
  view.save_as = AddButton(buttons, "Save as...", "save", "", [this, &view] {
    if (Refuses()) return;
    commands_.SaveFileAs(view.file);
    ShowFile(view);
  });
}

void DictionaryPage::AddStemming(TWinControl* table) {
  options_.AddCheck(table, "Stemming:", &Options::StemmingActive);
  auto* row = Make<TRow>(table);
  stemming_list_ = Make<TComboBox>(row);
  stemming_note_ = Make<TLabel>(row);
  stemming_list_->SetName("StemmingList");
  stemming_list_->SetWidthInChars(24);
  for (const std::string& name : study::StemmingLists()) stemming_list_->Items().Add(name);
  stemming_list_->OnChange = [this](TObject*) {
    if (Refuses()) return;
    study_.ChangeOptions([this](Options& options) { options.StemmingList = stemming_list_->GetText(); });
  };
}

// The tree of categories or the exclusion list, with what can be done to its entries.
void DictionaryPage::BuildViewer(TWinControl* parent) {
  auto* viewer = Make<TColumn>(parent);
  viewer->SetStretch(1);
  auto* top = Make<TRow>(viewer);
  dictionary_.show = Make<TRadioButton>(top, "Cate&gories");
  exclusion_.show = Make<TRadioButton>(top, "E&xclusion list");
  dictionary_.show->SetChecked(true);
  dictionary_.show->OnClick = exclusion_.show->OnClick = [this](TObject*) {
    ShowViewer();
    if (!InFront().show->Focused()) InFront().tree->FocusIfPossible();  // the tree that had the keyboard has gone
  };

  dictionary_.tree = list_box_ = Make<TOutlineCPlus>(viewer);
  list_box_->SetName("ListBox");
  list_box_->DragNodes = true;
  list_box_->OnMove = [this](TObject*, auto& entry, auto& place, auto mode) { PutEntry(entry, place, mode); };
  list_box_->OnChecked = [this](TObject*, int index) {
    outline::TOutlineNodePlus& entry = *study_.Dictionary().Tree().GetItem(index);
    if (Refuses())
      entry.SetChecked(!entry.GetChecked());
    else
      study_.Words().MarksChanged();
  };
  exclusion_.tree = Make<TOutlinePlus>(viewer);
  exclusion_.tree->SetName("EListBox");
  exclusion_.tree->SetOptions(exclusion_.tree->GetOptions() | goRangeSelect);
  for (FileView* view : {&dictionary_, &exclusion_}) {
    view->tree->ShowTree(view->file.Tree());
    view->tree->SetStretch(1);
    view->tree->SetOutlineStyle(osTreeText);
    view->tree->OnKeyDown = [this](TObject*, int& key, TShiftState shift) { TreeKeyDown(key, shift); };
  }
  note_ = Make<TLabel>(viewer);
  note_->WordWrap = true;
  note_->SetStretch(1);

  auto* buttons = Make<TRow>(viewer);
  add_button_ = AddButton(buttons, "&Add...", "", "", [this] { AddClick(); });
  edit_button_ = AddButton(buttons, "E&dit", "", "", [this] { EditClick(); });
  delete_button_ = AddButton(buttons, "Delete", "", "", [this] { DeleteClick(); });
  suggest_button_ =
      AddButton(buttons, "&Suggest", "", "More words like the chosen one", [this] { SuggestBtnClick(); });
  suggest_button_->SetName("SuggestBtn");
}

void DictionaryPage::BuildChoices(TWinControl* parent) {
  auto* column = Make<TColumn>(parent);
  choices_ = AddGroup(column, "Counting categories");  // as high as it needs
  include_level_ = MakeLabelled<TSpinEdit>(Make<TRow>(choices_), "Category &level:");
  include_level_->SetName("IncludeLevel");
  options_.Tie(include_level_, &Options::IncludeLevel);
  options_.AddCheck(choices_, "Use full path as category name", &Options::Collapse);
  options_.AddCheck(choices_, "Categories only", &Options::CatOnly);
  options_.AddCheck(choices_, "Select items", &Options::CanSelect);
  options_.AddCheck(choices_, "Allow overlaps", &Options::Overlap);
  options_.AddCheck(choices_, "Exclude words equal to category names from categories", &Options::ExcludeCName);
  options_.AddCheck(choices_, "Don't process uncoded words ", &Options::UncodedInfo);
  drag_button_ =
      AddButton(Make<TRow>(column), "Drag && drop editor...", "", "Drag the words of the texts into categories",
                [this] { workbench_.OpenDragEditor(nullptr); });
  drag_button_->SetName("DragBtn");
}

void DictionaryPage::ActiveClick(FileView& view) {
  const bool on = view.active->GetChecked();
  if (on != study_.Words().TakesPart(view.file) && !Refuses()) study_.Words().Switch(view.file, on);
}

// ---- Showing the study ----

void DictionaryPage::OptionsChanged() {
  const Options& options = study_.GetOptions();
  ShowFile(dictionary_);
  ShowFile(exclusion_);
  ShowViewer();
  choices_->SetEnabled(study_.Words().TakesPart(dictionary_.file));
  const int levels = std::max({dictionary_.file.Levels(), options.IncludeLevel, 2});
  if (levels != include_level_->GetMaxValue()) include_level_->SetRange(1, levels);
  list_box_->SetShowCheckBox(options.CanSelect);
  stemming_list_->SetEnabled(options.StemmingActive);
  stemming_list_->SetItemIndex(stemming_list_->Items().IndexOf(options.StemmingList));
  stemming_note_->SetCaption(options.StemmingActive ? "A word finds all its forms" : "A word finds only itself");
}

// Why a file that was chosen takes no part, and the way out; empty when it is there.
std::string DictionaryPage::WhyAbsent(const study::WordFile& file) const {
  if (file.Name().empty() || (file.IsOpen() && !file.IsLost())) return {};
  if (study_.Words().IsRefused(file))
    return Format("You chose not to open \"%s\". Tick the box beside its name to be asked again.", {file.Name()});
  const std::string backup = file.BackupName();
  const std::string older =
      FileExists(backup) ? " An older version lies there as \"" + ExtractFileName(backup) + "\"." : "";
  return Format(
      "\"%s\" is missing or could not be read. Put it back and tick the box beside its name, or take it "
      "from another place with \"Open...\".%s",
      {file.Name(), older});
}

void DictionaryPage::ShowFile(FileView& view) {
  const std::string &name = view.file.Name(), absent = WhyAbsent(view.file);
  view.name->SetText(name);
  view.name->Font().SetColor(absent.empty() ? clWindowText : clRed);
  view.name->SetHint(absent.empty() ? name : absent);
  view.active->SetEnabled(!name.empty());
  view.active->SetChecked(study_.Words().TakesPart(view.file));
  view.save_as->SetEnabled(view.file.IsOpen());
}

void DictionaryPage::ShowViewer() {
  FileView& front = InFront();
  const bool open = front.file.IsOpen(), filled = open && front.tree->GetItemCount() > 0;
  const std::string absent = WhyAbsent(front.file);
  for (FileView* view : {&dictionary_, &exclusion_}) view->tree->SetVisible(filled && view == &front);
  note_->SetVisible(!filled);
  const std::string purpose =
      &front == &dictionary_
          ? "A categorization dictionary gathers words into categories, which are then counted as one."
          : "The words of an exclusion list are not counted.";
  note_->SetCaption(open ? "Nothing stands here yet. \"Add...\" makes the first entry."
                    : !absent.empty()
                        ? absent
                        : purpose + " \"New...\" begins one, \"Open...\" takes one that is there already.");
  add_button_->SetEnabled(open);
  edit_button_->SetEnabled(filled);
  delete_button_->SetEnabled(filled);
  suggest_button_->SetEnabled(filled && &front == &dictionary_);
  drag_button_->SetEnabled(open && &front == &dictionary_);
}

}  // namespace quillbox
