// What the user does to the entries of the tree in front.
#include "app/pages/dictionary_page.h"
#include "platform/base/numbers.h"
#include "platform/ui/forms.h"
#include "platform/ui/menus.h"
#include "study/words/category_tree.h"

namespace quillbox {

using namespace outline;

using study::IsWordEntry;

void DictionaryPage::BuildMenu() {
  auto* menu = new TPopupMenu(this);
  menu->Add("Add...", [this](TObject*) { AddClick(); })->ShortCut = "Ins";
  menu->Add("Edit", [this](TObject*) { EditClick(); })->ShortCut = "F2";
  menu->Add("Delete", [this](TObject*) { DeleteClick(); })->ShortCut = "Del";
  std::vector<TMenuItem*> moves = {menu->AddLine()};
  const auto add = [&](const char* caption, const char* keys, Move move) {
    moves.push_back(menu->Add(caption, [this, move](TObject*) { MoveNode(move); }));
    moves.back()->ShortCut = keys;
  };
  add("Move up", "Alt+Up", Move::Up);
  add("Move down", "Alt+Down", Move::Down);
  add("Move out of its category", "Alt+Left", Move::Out);
  add("Move into the category above", "Alt+Right", Move::In);
  menu->OnPopup = [this, moves](TObject*) {
    for (TMenuItem* item : moves) item->Visible = &InFront() == &dictionary_;
  };
  dictionary_.tree->PopupMenu = exclusion_.tree->PopupMenu = menu;
}

void DictionaryPage::TreeKeyDown(int& key, TShiftState shift) {
  const int pressed = std::exchange(key, 0);
  const bool categories = &InFront() == &dictionary_;
  if (pressed == vkInsert) return AddClick();
  if (pressed == vkF2) return EditClick();
  if (pressed == vkDelete) return DeleteClick();
  if (categories && shift.alt) {
    if (pressed == vkUp || pressed == vkDown) return MoveNode(pressed == vkUp ? Move::Up : Move::Down);
    if (pressed == vkLeft || pressed == vkRight) return MoveNode(pressed == vkLeft ? Move::Out : Move::In);
  }
  if (TOutlineNodePlus* node = list_box_->SelectedNode();
      node && categories && pressed == vkSpace && list_box_->GetShowCheckBox()) {
    node->SetChecked(!node->GetChecked());
    return study_.MarksChanged();
  }
  key = pressed;
}

// The selected entry in the file as it is now; null when somebody else has removed it.
TOutlineNodePlus* DictionaryPage::NodeToEdit() {
  FileView& view = InFront();
  TOutlineNodePlus* node = view.tree->SelectedNode();
  const std::string path = node ? study::PathOf(*node) : "";
  if (!study_.RefreshWordFiles() || !node) return node;
  node = study::FindPath(view.file.Tree(), path);
  if (node)
    view.tree->SetSelectedItem(node->Index());
  else
    workbench_.ShowStatusText(Format("%s is no longer there: the file has been changed elsewhere.", {path}));
  return node;
}

void DictionaryPage::AddClick() {
  if (&InFront() == &exclusion_) return commands_.AskForExclusionWords();
  TOutlineNodePlus* node = NodeToEdit();
  if (node && IsWordEntry(node->GetText())) node = node->Parent();
  if (TOutlineNodePlus* category = commands_.AddEntries(node)) list_box_->SetSelectedItem(category->Index());
}

void DictionaryPage::SuggestBtnClick() {
  TPopupMenu menu(nullptr);
  menu.Add("Words &beginning with this word...", [this](TObject*) { Suggest(SuggestionKind::SameBeginning); });
  menu.Add("Similar &spellings...", [this](TObject*) { Suggest(SuggestionKind::SimilarSpelling); });
  menu.AddLine();
  menu.Add("&Advanced...")->Enabled = false;  // it would need a thesaurus, and none comes with the program
  menu.Popup(suggest_button_->ClientToScreen({0, suggest_button_->GetHeight()}));
}

void DictionaryPage::Suggest(SuggestionKind kind) {
  if (TOutlineNodePlus* node = NodeToEdit()) commands_.Suggest(*node, kind);
}

void DictionaryPage::EditClick() {
  if (TOutlineNodePlus* node = NodeToEdit()) commands_.EditEntry(InFront().file, *node);
}

void DictionaryPage::DeleteClick() {
  if (TOutlineNodePlus* node = NodeToEdit()) commands_.DeleteEntry(InFront().file, *node);
}

// ---- Moving ----

void DictionaryPage::MoveNode(Move move) {
  TOutlineNodePlus* node = NodeToEdit();
  if (!node) return;
  TOutlineTree& tree = dictionary_.file.Tree();
  TOutlineNodePlus *above = node->PrevSibling(), *below = node->NextSibling();
  const auto put_behind = [&](TOutlineNodePlus& other) {
    tree.MoveTo(other.NextSibling() ? *other.NextSibling() : other, *node, other.NextSibling() ? oaInsert : oaAdd);
  };
  if (move == Move::Up && above) {
    tree.MoveTo(*above, *node, oaInsert);
  } else if (move == Move::Down && below) {
    put_behind(*below);
  } else if (move == Move::Out && node->GetLevel() > 1) {
    put_behind(*node->Parent());
  } else if (move == Move::In && above && !IsWordEntry(above->GetText())) {
    tree.MoveTo(*above, *node, oaAddChild);
    above->Expand();
  } else {
    return Beep();
  }
  list_box_->SetSelectedItem(node->Index());
  NodeMoved(node);
}

// `node` is the moved one, or the collapsed one that it went into.
void DictionaryPage::NodeMoved(TOutlineNodePlus* node) {
  if (IsWordEntry(node->GetText()) && node->HasChildren()) {  // nothing stands in a word, only beside it
    TOutlineNodePlus* moved = node->FirstChild();
    dictionary_.file.Tree().MoveTo(*node, *moved, oaInsert);
    node = moved;
    list_box_->SetSelectedItem(node->Index());
  }
  const bool went_inside = node->HasChildren() && !node->GetExpanded() && study::HasNamesake(*node->LastChild());
  commands_.EntryMoved(went_inside ? *node->LastChild() : *node);
}

}  // namespace quillbox
