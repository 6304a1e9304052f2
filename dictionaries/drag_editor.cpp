#include "dictionaries/drag_editor.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "controls/el/forms/form_persist.h"
#include "engine/text_functions.h"
#include "engine/tokenizer.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "workbench/form_parts.h"
#include "workbench/settings.h"

namespace quillbox {

using namespace outline;
using namespace workbench;

namespace {

TOutlineNodePlus* CategoryOf(TOutlineNodePlus* node) {
  if (node && study::IsWord(*node)) node = node->Parent();
  return node && node->GetLevel() > 0 ? node : nullptr;
}

// Their words stay folded away.
void ShowAllCategories(TOutlineTree& tree) {
  for (int row = 0; row < tree.RowCount(); ++row)
    if (const TOutlineNodePlus* child = tree.NodeAtRow(row)->FirstChild(); child && !study::IsWord(*child))
      tree.NodeAtRow(row)->Expand();
}

}  // namespace

TDragDictDlg::TDragDictDlg(Workbench& workbench, WordCommands& commands)
    : StudyListener(workbench.GetStudy()),
      workbench_(workbench),
      study_(workbench.GetStudy()),
      commands_(commands) {
  SetCaption("Drag & drop editor");
  SetPosition(poOwnerFormCenter);
  auto* column = Make<TColumn>(this);
  column->Padding = 10;
  auto* sides = Make<TRow>(column);
  sides->SetStretch(1);
  sides->Spacing = 12;
  sides->CrossAlign = TCrossAlign::Fill;
  BuildWordSide(Make<TColumn>(sides));
  BuildCategorySide(Make<TColumn>(sides));

  auto* foot = Make<TRow>(column);
  bar_ = Make<PassBar>(foot, workbench);
  bar_->SetStretch(1);
  bar_->OnRunning = [sides](TObject*, bool running) { sides->SetEnabled(!running); };
  AddButton(foot, "Close", "close", "", [this] { Close(); })->Cancel = true;
  SetClientSize(720, 540);

  SetName("DragDictDlg");  // its key in the store
  auto* persist = new el::TElFormPersist(this);
  persist->Storage = &workbench.WindowStates();
  persist->OnSave = [persist](TObject*) {
    if (persist->Storage) persist->Storage->SaveIfModified();
  };
}

void TDragDictDlg::BuildWordSide(TWinControl* parent) {
  parent->SetStretch(1);
  auto* choices = Make<TRow>(parent);
  source_ = AddChoice(choices, "&List:", {"Words", "Phrases"});
  source_->SetName("Source");
  source_->OnChange = [this](TObject*) {
    words_->ShowItems({});  // another list begins at its top
    SourceChange();
  };
  order_ = AddChoice(choices, "&Sort by:", {"Frequency", "Alphabet"});
  order_->OnChange = [this](TObject*) {
    words_->ShowItems({});
    ShowWords();
  };
  filter_ = MakeLabelled<TEdit>(Make<TRow>(parent), "C&ontaining:");
  filter_->SetName("Filter");
  filter_->SetStretch(1);
  filter_->OnChange = order_->OnChange;

  words_ = Make<DragList>(parent);
  words_->SetName("Words");
  words_->SetStretch(1);
  words_->OnClick = [this](TObject*) { ShowState(); };
  words_->OnKeyDown = [this](TObject*, int& key, TShiftState) {
    if (key != vkReturn) return;
    key = 0;
    AddTo(all_cat_->SelectedNode());
  };
  words_->OnDblClick = [this](TObject*) { ShowInContext(); };
  auto* buttons = Make<TRow>(parent);
  context_ = AddButton(buttons, "&Key-Word-In-Context", "context", "", [this] { ShowInContext(); });
  buttons->AddSpring();
  add_ = AddButton(buttons, "&Add", "right", "Add the chosen words to the chosen category (Enter)",
                   [this] { AddTo(all_cat_->SelectedNode()); });
}

void TDragDictDlg::BuildCategorySide(TWinControl* parent) {
  parent->SetStretch(1);
  all_cat_ = MakeLabelled<TOutlineCPlus>(parent, "&Categories:");
  all_cat_->SetName("AllCat");
  all_cat_->SetStretch(1);
  all_cat_->SetOutlineStyle(osTreeText);
  all_cat_->OnClick = [this](TObject*) { ShowState(); };
  const auto node_at = [this](int y) {
    const int index = all_cat_->GetItemAtPos(1, y);
    return index > 0 ? all_cat_->GetItem(index) : nullptr;
  };
  all_cat_->OnDragOver = [this, node_at](TObject*, TObject* source, int, int y, bool& accept) {
    accept = source == words_ && CategoryOf(node_at(y));
    if (accept) all_cat_->SetSelectedItem(node_at(y)->Index());
  };
  all_cat_->OnDragDrop = [this, node_at](TObject*, TObject* source, int, int y) {
    if (source == words_) AddTo(node_at(y));
  };
  all_cat_->DragNodes = true;
  all_cat_->OnMove = [this](TObject*, TOutlineNodePlus& entry, TOutlineNodePlus& place, TAttachMode mode) {
    const study::EntryRef moved = originals_[&entry], beside = originals_[&place];
    if (!moved || !beside || workbench_.PassRuns() || !commands_.MoveEntry(*moved, *beside, mode) || !moved) return;
    Select(*moved);
    bar_->ShowStatusText("Moved: it is " + study::PathOf(*moved) + " now");
  };
  all_cat_->OnKeyDown = [this](TObject*, int& key, TShiftState) {
    if (key == vkDelete || key == vkF2) ChangeEntry(std::exchange(key, 0));
  };
  AddButton(Make<TRow>(parent), "&New category...", "add", "", [this] { NewCategory(); });
}

void TDragDictDlg::Open(std::shared_ptr<const PhraseList> phrases) {
  if (ShowsPhrases() != (phrases != nullptr) || phrases_ != phrases)
    words_->ShowItems({});  // or it keeps its place
  source_->SetItemIndex(phrases ? 1 : 0);
  phrases_ = std::move(phrases);
  study_.RefreshWordFiles();
  Show();
  ShowCategories();
  SourceChange();
  filter_->FocusIfPossible();  // where an Enter too many puts no word into a category
}

void TDragDictDlg::Activate() {
  TForm::Activate();
  Application().Post(this, [this] { ListFreedWords(); });
}

bool TDragDictDlg::CloseQuery() {
  if (bar_->Running()) workbench_.StopPass();
  return true;
}

// ---- Following the study ----

void TDragDictDlg::OptionsChanged() {
  if (!GetVisible()) return;
  ShowCategories();
  if (study_.Dictionary().Lines() != shown_lines_) ShowWords();
}

void TDragDictDlg::CountEnded() {
  if (!ShowsPhrases()) phrases_.reset();  // they may be of other cases or texts
  if (GetVisible()) ShowWords();
}

void TDragDictDlg::SourceChange() {
  std::string stopped;
  if (!ShowsPhrases() && !workbench_.RecountIfNeeded(bar_)) stopped = study_.LastCount()->GetOrigin().stopped;
  if (ShowsPhrases() && !phrases_) {
    study::Phrases found;
    const PassEnd end =
        workbench_.RunPass([&](TProgress& progress) { found = study_.FindPhrases(progress); }, bar_);
    if (end == PassEnd::Finished) phrases_ = std::make_shared<PhraseList>(std::move(found.list));
    stopped = found.origin.stopped;
  }
  ShowWords();
  if (!stopped.empty()) bar_->ShowStatusText(stopped);
}

void TDragDictDlg::ShowCategories() {
  TOutlineTree &tree = all_cat_->Tree(), &dictionary = study_.Dictionary().Tree();
  const bool first_time = tree.RowCount() == 0;
  tree.Follow(dictionary, study::KeyOf);
  if (first_time) ShowAllCategories(tree);
  originals_.clear();
  for (int i = 1; i <= dictionary.GetItemCount(); ++i) originals_[tree.GetItem(i)] = dictionary.GetItem(i);
}

// What stands in the dictionary by now is left out, also before the next count; so are the
// categories that the count lists among its words. A word may have the name of another one.
std::vector<DragList::Item> TDragDictDlg::Candidates() const {
  std::unordered_set<std::string> held;
  ForEachNode(all_cat_->Tree(), [&](const TOutlineNodePlus& node) {
    if (study::IsWord(node)) held.insert(study::NameOf(node));
  });
  const study::CountPtr count = study_.LastCount();

  const std::string wanted = AnsiUpperCase(filter_->GetText());
  std::vector<DragList::Item> items;
  const auto offer = [&](const std::string& text, const std::string& name, double frequency) {
    if (!wanted.empty() && AnsiUpperCase(text).find(wanted) == text.npos) return;
    if (!held.contains(name) && !held.contains(AsPhrase(name))) items.push_back({text, frequency});
  };
  if (!ShowsPhrases()) {
    const TS_StringList& counted = count->CountedWords();
    for (int i = 0; i < counted.GetCount(); ++i)
      if (const ResultRow row = count->Row(counted.Text(i)); !row.is_category)
        offer(counted.Text(i), row.name, counted.GetValue(i, kWordFrequency));
  } else if (phrases_) {
    for (const Phrase& phrase : phrases_->Phrases) offer(phrase.Text, phrase.Text, phrase.Frequency);
  }
  return items;
}

// The last count has them among their categories, without a figure of their own.
bool TDragDictDlg::HasFreedWords() const {
  const study::CountPtr count = study_.LastCount();
  const WordRules rules(count->Options());
  std::unordered_set<std::string> held;
  ForEachNode(all_cat_->Tree(),
              [&](const TOutlineNodePlus& node) { held.insert(rules.Entry(study::NameOf(node))); });
  const TS_StringList& entries = count->WordCategoryList();
  for (int i = 0; i < entries.GetCount(); ++i)
    if (!held.contains(entries.Text(i))) return true;
  return false;
}

void TDragDictDlg::ListFreedWords() {
  if (!GetVisible() || ShowsPhrases() || workbench_.PassRuns() || !study_.CountIsOutdated() || !HasFreedWords())
    return;
  if (!workbench_.RecountIfNeeded(bar_)) bar_->ShowStatusText(study_.LastCount()->GetOrigin().stopped);
}

void TDragDictDlg::ShowWords() {
  shown_lines_ = study_.Dictionary().Lines();
  std::vector<DragList::Item> items = Candidates();
  if (order_->GetItemIndex() == 0)
    std::stable_sort(items.begin(), items.end(),
                     [](const auto& a, const auto& b) { return a.frequency > b.frequency; });
  const bool hidden = !ShowsPhrases() && study_.GetOptions().UncodedInfo;
  bar_->ShowStatusText(hidden ? "No other words were counted: \"Don't process uncoded words\" is on."
                              : Format("%d not in the dictionary. Drag them onto a category.", {items.size()}));
  words_->ShowItems(std::move(items));
  ShowState();
}

void TDragDictDlg::ShowState() {
  context_->SetEnabled(words_->GetItemIndex() >= 0);
  add_->SetEnabled(words_->GetItemIndex() >= 0 && CategoryOf(all_cat_->SelectedNode()));
}

// ---- Commands ----

void TDragDictDlg::AddTo(TOutlineNodePlus* node) {
  std::vector<std::string> words = words_->ChosenTexts();
  if (!CategoryOf(node) || words.empty() || workbench_.PassRuns()) return Beep();
  const std::string path = study::PathOf(*CategoryOf(node));
  if (words.size() > kMostUnasked && !ConfirmLoss(Format("Put these %d words into %s?", {words.size(), path})))
    return;
  std::transform(words.begin(), words.end(), words.begin(), AsPhrase);
  const int added = commands_.AddToCategory(originals_[CategoryOf(node)], words);
  bar_->ShowStatusText((added == 1 && words.size() == 1 ? words[0] + " is" : IntToStr(added)) + " new in " + path);
}

// Or the folded category that it is in.
void TDragDictDlg::Select(const TOutlineNodePlus& entry) {
  for (const auto& [copy, original] : originals_) {
    if (original != &entry) continue;
    const TOutlineNodePlus* shown = copy;
    while (!shown->IsParentExpanded()) shown = shown->Parent();
    return all_cat_->SetSelectedItem(shown->Index());
  }
}

void TDragDictDlg::ChangeEntry(int key) {
  const TOutlineNodePlus* node = all_cat_->SelectedNode();
  const study::EntryRef entry = node ? originals_[node] : study::EntryRef();
  if (!entry || workbench_.PassRuns()) return Beep();
  const std::string path = study::PathOf(*entry);
  key == vkF2 ? commands_.EditEntry(study_.Dictionary(), *entry)
              : commands_.DeleteEntries(study_.Dictionary(), {&*entry});
  ListFreedWords();
  if (entry)
    Select(*entry);  // a new name moves it away from the selection
  else
    bar_->ShowStatusText("Deleted: " + path);
}

void TDragDictDlg::NewCategory() {
  if (workbench_.PassRuns()) return Beep();
  study_.RefreshWordFiles();
  const TOutlineNodePlus* made = commands_.AddEntries(nullptr);
  if (made) Select(*made);
  ShowState();
}

void TDragDictDlg::ShowInContext() {
  if (words_->GetItemIndex() < 0) return;
  workbench_.ShowKeyword(AsPhrase(words_->Items()[words_->GetItemIndex()]),
                         ShowsPhrases() ? KwicSource::UserDefined : KwicSource::Leftover);
}

}  // namespace quillbox
