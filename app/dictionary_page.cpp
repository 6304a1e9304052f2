#include "app/dictionary_page.h"

#include "app/form_parts.h"
#include "app/main_form.h"
#include "dictionaries/category_tree.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

std::string DefaultExclusionList() { return ResourceFile("Dict/Default.exc"); }

TWinControl* AddGroup(TWinControl* parent, const std::string& caption) {
  auto* column = Make<TColumn>(Make<TGroupBox>(parent, caption));
  column->SetAlign(alClient);
  column->Padding = 8;
  column->Spacing = 8;
  return column;
}

}  // namespace

DictionaryPage::DictionaryPage(TForm1& main) : MainPage(main) {
  auto* files = Make<TTable>(this, 3);
  files->StretchColumn = 1;
  AddFile(files, dictionary_, "&Categorization:");
  AddFile(files, exclusion_, "&Exclusion:");
  stemming_active_ = AddCheck(files, "Stemming:", &EngineOptions::StemmingActive, "Stemming");
  auto* rules = Make<TRow>(files);
  stemming_list_ = Make<TComboBox>(rules);
  for (const std::string& name : FindResources("Proof", "*.lem"))
    stemming_list_->Items().Add(ChangeFileExt(name, ""));
  stemming_list_->SetItemIndex(stemming_list_->Items().Empty() ? -1 : 0);
  stemming_list_->SetWidthInChars(24);
  stemming_list_->OnChange = [this](TObject*) { Changed(); };

  auto* body = Make<TRow>(this);
  body->SetStretch(1);
  body->CrossAlign = TCrossAlign::Fill;
  body->Spacing = 10;
  BuildViewer(body);
  BuildChoices(body);

  const std::pair<TControl*, const char*> names[] = {
      {dictionary_.name, "ChangeL"}, {exclusion_.name, "ExclusionL"},  {list_box_, "ListBox"},
      {e_list_box_, "EListBox"},     {include_level_, "IncludeLevel"}, {stemming_list_, "StemmingList"}};
  for (const auto& [control, name] : names) control->SetName(name);
}

void DictionaryPage::AddFile(TWinControl* table, WordFile& file, const std::string& caption) {
  file.active = Make<TCheckBox>(table, caption);
  file.active->OnClick = [this, &file](TObject*) {
    // A file that was missing may be there by now.
    if (!quiet_ && file.active->GetChecked() && !file.open) Open(file, file.name->GetText());
    Changed();
  };
  file.name = Make<TEdit>(table);
  file.name->SetReadOnly(true);
  file.name->SetPlaceholder("none");
  auto* buttons = Make<TRow>(table);
  main_.AddButton(buttons, "Open...", "open", "", [this, &file] { OpenClick(file); });
  main_.AddButton(buttons, "New...", "new", "", [this, &file] { NewClick(file); });
  file.save_as = main_.AddButton(buttons, "Save as...", "save", "", [this, &file] { SaveAsClick(file); });
}

// The tree of categories or the exclusion list, with what can be done to its entries.
void DictionaryPage::BuildViewer(TWinControl* parent) {
  auto* viewer = Make<TColumn>(parent);
  viewer->SetStretch(1);
  auto* top = Make<TRow>(viewer);
  dictionary_.show = Make<TRadioButton>(top, "Categories");
  exclusion_.show = Make<TRadioButton>(top, "Exclusion list");
  dictionary_.show->SetChecked(true);
  dictionary_.show->OnClick = exclusion_.show->OnClick = [this](TObject*) { UpdateControls(); };

  list_box_ = Make<TOutlineCPlus>(viewer);
  list_box_->SetCheckChildren(true);
  list_box_->DragNodes = true;
  list_box_->OnMoved = [this](TObject*) { NodeMoved(); };
  list_box_->OnChecked = [this](TObject*, int) { Changed(); };
  e_list_box_ = Make<TOutlinePlus>(viewer);
  dictionary_.tree = list_box_;
  exclusion_.tree = e_list_box_;
  for (TCustomOutline* tree : {dictionary_.tree, exclusion_.tree}) {
    tree->SetStretch(1);
    tree->SetOutlineStyle(osTreeText);
    tree->OnKeyDown = [this](TObject*, int& key, TShiftState) {
      if (key != vkDelete || !delete_button_->GetEnabled()) return;
      key = 0;
      DeleteClick();
    };
  }
  note_ = Make<TLabel>(viewer);
  note_->WordWrap = true;
  note_->SetStretch(1);

  auto* buttons = Make<TRow>(viewer);
  add_button_ = main_.AddButton(buttons, "Add...", "", "", [this] { AddClick(); });
  edit_button_ = main_.AddButton(buttons, "E&dit", "", "", [this] { EditClick(); });
  delete_button_ = main_.AddButton(buttons, "Delete", "", "", [this] { DeleteClick(); });
}

void DictionaryPage::BuildChoices(TWinControl* parent) {
  choices_ = AddGroup(Make<TColumn>(parent), "Counting categories");  // as high as it needs
  auto* level = Make<TRow>(choices_);
  include_level_ = MakeLabelled<TSpinEdit>(level, "Category &level:", 1, 4, 1);
  include_level_->OnChange = [this](TObject*) { Changed(); };
  AddCheck(choices_, "Use full path as category name", &EngineOptions::Collapse, "Full path");
  AddCheck(choices_, "Categories only", &EngineOptions::CatOnly, "Categories only");
  can_select_ = AddCheck(choices_, "Select items", &EngineOptions::CanSelect, "Select items");
  overlap_ = AddCheck(choices_, "Allow overlaps", &EngineOptions::Overlap, "Allow overlaps");
  AddCheck(choices_, "Exclude words equal to category names from categories", &EngineOptions::ExcludeCName,
           "Exclude category names");
  AddCheck(choices_, "Don't process uncoded words ", &EngineOptions::UncodedInfo, "Skip uncoded words");
}

TCheckBox* DictionaryPage::AddCheck(TWinControl* parent, const std::string& caption, bool EngineOptions::*field,
                                    const char* key) {
  auto* box = Make<TCheckBox>(parent, caption);
  box->OnClick = [this](TObject*) { Changed(); };
  checks_.push_back({key, field, box});
  return box;
}

void DictionaryPage::Changed() {
  UpdateControls();
  if (!quiet_) main_.SimplyReActivate();
}

DictionaryPage::WordFile& DictionaryPage::Shown() const {
  return const_cast<WordFile&>(exclusion_.show->GetChecked() ? exclusion_ : dictionary_);
}

void DictionaryPage::UpdateControls() {
  const WordFile& shown = Shown();
  const bool filled = shown.open && shown.tree->GetItemCount() > 0;
  dictionary_.tree->SetVisible(filled && &shown == &dictionary_);
  exclusion_.tree->SetVisible(filled && &shown == &exclusion_);
  note_->SetVisible(!filled);
  note_->SetCaption(
      shown.open ? "Nothing stands here yet. \"Add...\" makes the first entry."
      : &shown == &dictionary_
          ? "A categorization dictionary gathers words into categories, which are then counted as one. "
            "\"New...\" begins one, \"Open...\" takes one that is there already."
          : "The words of an exclusion list are not counted. \"New...\" begins one, \"Open...\" takes "
            "one that is there already.");
  add_button_->SetEnabled(shown.open);
  edit_button_->SetEnabled(filled);
  delete_button_->SetEnabled(filled);
  for (const WordFile* file : {&dictionary_, &exclusion_}) {
    file->active->SetEnabled(!file->name->GetText().empty());
    file->save_as->SetEnabled(file->open);
  }
  choices_->SetEnabled(dictionary_.active->GetChecked());
  stemming_list_->SetEnabled(stemming_active_->GetChecked());
  list_box_->SetShowCheckBox(can_select_->GetChecked());
}

// ---- Options ----

void DictionaryPage::LoadOptions(const OptionsFile& file) {
  quiet_ = true;
  // The dictionary's depth first: it bounds the level.
  const std::string dictionary = file.ReadFileName("Category List", "");
  if (!dictionary.empty()) Open(dictionary_, dictionary);
  include_level_->SetValue(file.ReadInteger("Category level", 1));
  dictionary_.active->SetChecked(dictionary_.open && file.ReadBool("Categorization", true));

  const std::string exclusion = file.ReadFileName("Exclusion List", "");
  Open(exclusion_, exclusion.empty() ? DefaultExclusionList() : exclusion);
  exclusion_.active->SetChecked(exclusion_.open && file.ReadBool("Exclusion", true));

  for (const Check& check : checks_) check.box->SetChecked(file.ReadBool(check.key, false));
  const int rules = stemming_list_->Items().IndexOf(file.ReadString("Stemming rules", ""));
  if (rules >= 0) stemming_list_->SetItemIndex(rules);
  quiet_ = false;
  UpdateControls();
}

void DictionaryPage::SaveOptions(OptionsFile& file) const {
  const std::string exclusion = exclusion_.name->GetText();
  file.WriteFileName("Category List", dictionary_.name->GetText());
  file.WriteBool("Categorization", dictionary_.active->GetChecked());
  file.WriteFileName("Exclusion List", exclusion == DefaultExclusionList() ? "" : exclusion);
  file.WriteBool("Exclusion", exclusion_.active->GetChecked());
  file.WriteInteger("Category level", include_level_->GetValue());
  for (const Check& check : checks_) file.WriteBool(check.key, check.box->GetChecked());
  file.WriteString("Stemming rules", stemming_list_->GetText());
}

void DictionaryPage::TakeOptions(EngineOptions& options) const {
  options.SubstitutionActive = dictionary_.active->GetChecked();
  options.ChangeL = dictionary_.name->GetText();
  options.ExclusionActive = exclusion_.active->GetChecked();
  options.ExclusionL = exclusion_.name->GetText();
  options.IncludeLevel = include_level_->GetValue();
  options.StemmingList = stemming_list_->GetText();
  for (const Check& check : checks_) options.*check.field = check.box->GetChecked();
  if (!options.SubstitutionActive) return;

  // The tree itself, whether its file could be written or not.
  TMemoryStream stream;
  list_box_->Tree().SaveToStream(stream, options.CanSelect);
  TStringList lines;
  lines.SetTextStr(stream.Text());
  options.CanSelect = true;
  for (int i = 0; i < lines.GetCount(); ++i) options.CheckedItems.push_back(lines.Text(i));
}

void DictionaryPage::TakeOverOverlap() {
  quiet_ = true;
  if (main_.TextEngine.Options.Overlap) overlap_->SetChecked(true);
  quiet_ = false;
}

}  // namespace quillbox
