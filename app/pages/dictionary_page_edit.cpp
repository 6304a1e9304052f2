// What the user does to the entries of the tree in front.
#include "app/pages/dictionary_page.h"
#include "platform/ui/forms.h"
#include "platform/ui/menus.h"
#include "study/words/category_tree.h"

namespace quillbox {

using namespace outline;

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
    if (Refuses()) return;
    node->SetChecked(!node->GetChecked());
    return study_.Words().MarksChanged();
  }
  key = pressed;
}

void DictionaryPage::AddClick() {
  if (Refuses()) return;
  if (&InFront() == &exclusion_) {
    const std::string added = commands_.AskForExclusionWords();
    outline::TOutlineTree& words = exclusion_.tree->Tree();
    for (int row = 0; row < words.RowCount() && !added.empty(); ++row)
      if (words.NodeAtRow(row)->GetText() == added) exclusion_.tree->SetSelectedItem(row + 1);
  } else if (TOutlineNodePlus* category = commands_.AddEntries(list_box_->SelectedNode())) {
    Select(*category);
  }
  InFront().tree->FocusIfPossible();
}

void DictionaryPage::SuggestBtnClick() {
  if (Refuses()) return;
  TPopupMenu menu(nullptr);
  menu.Add("Words &beginning with this word...", [this](TObject*) { Suggest(SuggestionKind::SameBeginning); });
  menu.Add("Similar &spellings...", [this](TObject*) { Suggest(SuggestionKind::SimilarSpelling); });
  menu.AddLine();
  menu.Add("&Advanced...")->Enabled = false;  // it would need a thesaurus, and none comes with the program
  menu.Popup(suggest_button_->ClientToScreen({0, suggest_button_->GetHeight()}));
}

void DictionaryPage::Suggest(SuggestionKind kind) {
  if (TOutlineNodePlus* node = list_box_->SelectedNode()) commands_.Suggest(*node, kind);
}

void DictionaryPage::EditClick() {
  if (Refuses()) return;
  if (TOutlineNodePlus* node = InFront().tree->SelectedNode()) commands_.EditEntry(InFront().file, *node);
}

void DictionaryPage::DeleteClick() {
  if (Refuses()) return;
  commands_.DeleteEntries(InFront().file, InFront().tree->SelectedNodes());
}

// ---- Moving ----

void DictionaryPage::MoveNode(Move move) {
  TOutlineNodePlus* node = list_box_->SelectedNode();
  if (!node || Refuses() || !commands_.IsStillThere(node)) return;
  TOutlineNodePlus *above = node->PrevSibling(), *below = node->NextSibling();
  const auto put_behind = [&](TOutlineNodePlus& other) {
    if (other.NextSibling())
      PutEntry(*node, *other.NextSibling(), oaInsert);
    else
      PutEntry(*node, other, oaAdd);
  };
  if (move == Move::Up && above)
    PutEntry(*node, *above, oaInsert);
  else if (move == Move::Down && below)
    put_behind(*below);
  else if (move == Move::Out && node->GetLevel() > 1)
    put_behind(*node->Parent());
  else if (move == Move::In && above && !study::IsWord(*above))
    PutEntry(*node, *above, oaAddChild);
  else
    Beep();
}

void DictionaryPage::PutEntry(TOutlineNodePlus& entry, TOutlineNodePlus& place, TAttachMode mode) {
  if (Refuses()) return;
  const study::EntryRef moved = &entry;
  if (commands_.MoveEntry(entry, place, mode) && moved) Select(*moved);
}

void DictionaryPage::Select(TOutlineNodePlus& entry) { list_box_->SetSelectedItem(entry.Index()); }

}  // namespace quillbox
