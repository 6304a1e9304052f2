// What the user decides about the word in question, and how it is taken back.

#include <tuple>

#include "platform/base/scope_guards.h"
#include "spell/checker/proof_spell_base.h"

namespace quillbox::spelling {
namespace {

size_t HashOfText(TControlParser& parser) {
  const TPoint position = parser.GetPosition();
  std::string text;
  parser.SetPosition(0, 0, PositionKind::Current);
  do text += parser.GetChar();
  while (parser.MoveNext());
  parser.SetPosition(position.x, position.y, PositionKind::Current);
  return std::hash<std::string>()(text);
}

}  // namespace

void TProofSpell3Base::MarkWord(size_t length) {
  marked_length_ = static_cast<int>(length);
  parser_->StartWord(marked_length_);
}

void TProofSpell3Base::ReplaceWord(const std::string& replacement, int state) {
  if (!std::exchange(change_signalled_, true)) Fire(OnBeforeChange);
  if (OnParserReplaceWord) OnParserReplaceWord(this, true, replacement, state);
  if (!parser_) return;
  if (parser_->GetPosition().y == selection_end_.y)
    selection_end_.x += static_cast<int>(replacement.size()) - marked_length_;
  parser_->ReplaceWord(replacement, state);
  if (OnParserReplaceWord) OnParserReplaceWord(this, false, replacement, state);
}

void TProofSpell3Base::IgnoreWordInParser(int state) {
  const auto tell = [&](bool before) {
    if (OnParserIgnoreWord) OnParserIgnoreWord(this, before, state);
    IgnoreWordListeners.State = state;
    IgnoreWordListeners.Before = before;
    IgnoreWordListeners.Notify(this);
  };
  tell(true);
  if (parser_) parser_->IgnoreWord(state);
  tell(false);
}

void TProofSpell3Base::Decide(TSpellAction action, const std::string& replacement,
                              const std::function<void()>& act) {
  if (!IsChecking() || resume_wanted_) return;
  const std::shared_ptr<TControlParser> held = owned_parser_;
  AddUndo(action, replacement, false);
  act();
  ResumeCheck();
}

void TProofSpell3Base::Ignore() {
  Decide(TSpellAction::Ignore, {}, [this] { IgnoreWordInParser(kIgnored); });
}

void TProofSpell3Base::IgnoreAll() {
  if (repeated_) return;
  Decide(TSpellAction::IgnoreAll, {}, [this] {
    InternalDictionary().AddIgnore(word_);
    IgnoreWordInParser(kIgnoredAll);
  });
}

void TProofSpell3Base::Change(const std::string& replacement) {
  if (repeated_) return;
  Decide(TSpellAction::Change, replacement, [&] {
    const TPoint start = parser_->GetPosition();
    ReplaceWord(replacement, kChanged);
    if (RecheckReplacedWords && parser_) MoveTo(start);
    LearnChange(word_, replacement);
  });
}

void TProofSpell3Base::ChangeAll(const std::string& replacement) {
  if (repeated_) return;
  Decide(TSpellAction::ChangeAll, replacement, [&] {
    InternalDictionary().AddAutoCorrect(word_, replacement);
    LearnChange(word_, replacement);
    parser_->InOneUpdate([&] {
      ReplaceWord(replacement, kChangedAll);
      CorrectAhead();
    });
  });
}

// All are changed together, so that the text's own Undo takes them back together, and also where the check is
// left at another word.
void TProofSpell3Base::CorrectAhead() {
  if (!parser_) return;
  const TPoint here = parser_->GetPosition();
  const ScopedValue checked(words_checked_, words_checked_), to_promotion(words_to_promotion_, 0);
  const ScopedValue previous(previous_word_, previous_word_);
  while (FindWordInQuestion()) continue;
  if (parser_) MoveTo(here);
}

void TProofSpell3Base::Add() {
  if (repeated_) return;
  Decide(TSpellAction::Add, {}, [this] {
    if (TCustomDictionary* active = ActiveCustomDictionary()) active->AddIgnore(word_);
    IgnoreWordInParser(kAdded);
  });
}

void TProofSpell3Base::AutoCorrect(const std::string& replacement) {
  if (repeated_) return;
  Decide(TSpellAction::AutoCorrect, replacement, [&] {
    if (TCustomDictionary* active = ActiveCustomDictionary()) active->AddAutoCorrect(word_, replacement);
    LearnChange(word_, replacement);
    ReplaceWord(replacement, kAutoCorrected);
  });
}

void TProofSpell3Base::DeleteRepeated() {
  const std::string once = word_.substr(0, word_.size() / 2);
  if (repeated_) Decide(TSpellAction::Change, once, [&] { ReplaceWord(once, kChanged); });
}

void TProofSpell3Base::LeaveText() {
  if (IsChecking()) left_text_ = HashOfText(*parser_);
}

void TProofSpell3Base::ResyncAfterActivation() {
  if (!IsChecking()) return;
  const std::optional<size_t> left = std::exchange(left_text_, std::nullopt);
  if (left && *left != HashOfText(*parser_)) undo_.clear();
  const TPoint word = parser_->GetPosition(), cursor = parser_->GetCursorPosition();
  const bool word_first = std::tie(word.y, word.x) < std::tie(cursor.y, cursor.x);
  const TPoint from = ResumeFromLastPosition && word_first ? word : cursor;
  engine_->SetStart(from.x, from.y);
  ResumeCheck();
}

// ---- Undo ----

void TProofSpell3Base::AddUndo(TSpellAction action, const std::string& replacement, bool automatic) {
  if (MaxUndo == 0) return;
  TProofUndo record{parser_->GetPosition(), word_, replacement, action, automatic, 0, LearnedFor(word_)};
  UndoInParser(kUndoRecorded, action, record.data);
  undo_.push_back(std::move(record));
  while (MaxUndo > 0 && std::ssize(undo_) > MaxUndo) undo_.pop_front();
}

void TProofSpell3Base::UndoInParser(int state, TSpellAction action, std::int32_t& data) {
  if (OnParserUndoLast) OnParserUndoLast(this, state, action, data);
  if (parser_) parser_->UndoLast(state, static_cast<int>(action), data);
}

void TProofSpell3Base::ClearUndo() {
  undo_.clear();
  earlier_texts_.clear();
  taking_back_ = false;
}

void TProofSpell3Base::Undo() {
  if (!IsChecking() || !CanUndo()) return;
  const std::shared_ptr<TControlParser> held = owned_parser_;
  const auto life = Life();
  taking_back_ = true;
  const bool done = TakeBack();
  if (!life.expired()) done ? ResumeCheck() : FinishCheck();
}

// What was replaced without asking goes back together with the decision before it. False when that is one
// in an earlier text.
bool TProofSpell3Base::TakeBack() {
  parser_->InOneUpdate([this] {
    while (taking_back_ && IsChecking() && !undo_.empty()) {
      taking_back_ = undo_.back().automatic;
      UndoLast();
    }
  });
  taking_back_ = taking_back_ && !earlier_texts_.empty();
  return !taking_back_;
}

std::optional<int> TProofSpell3Base::TextToUndo() const {
  return taking_back_ ? std::optional(earlier_texts_.back().number) : std::nullopt;
}

void TProofSpell3Base::ForgetText() {
  std::erase_if(earlier_texts_, [this](const CheckedText& text) { return text.number == TextNumber; });
}

void TProofSpell3Base::KeepUndo(TControlParser& parser) {
  if (!multi_part_ || cancelled_ || TextNumber < 0) return ClearUndo();
  if (!undo_.empty()) earlier_texts_.push_back({TextNumber, HashOfText(parser), std::move(undo_)});
  undo_.clear();
}

bool TProofSpell3Base::ReturnToText() {
  CheckedText text = std::move(earlier_texts_.back());
  earlier_texts_.pop_back();
  if (text.hash == HashOfText(*parser_)) {
    undo_ = std::move(text.undo);
    return TakeBack();
  }
  taking_back_ = false;
  ShowMessage("This text has been changed by someone else, so its corrections cannot be taken back.");
  return true;
}

void TProofSpell3Base::UndoLast() {
  TProofUndo last = std::move(undo_.back());
  undo_.pop_back();
  UndoInParser(kBeforeUndo, last.action, last.data);
  const auto revert = [&](int state) {
    MoveTo({last.position.x + static_cast<int>(last.replacement.size()), last.position.y});
    MarkWord(last.replacement.size());
    ReplaceWord(last.word, state);
    LearnChange(last.word, last.learned);
  };
  TCustomDictionary* const active = ActiveCustomDictionary();
  switch (last.action) {
    case TSpellAction::Ignore: break;
    case TSpellAction::IgnoreAll: InternalDictionary().RemoveIgnore(last.word); break;
    case TSpellAction::Add:
      if (active) active->RemoveIgnore(last.word);
      break;
    case TSpellAction::Change: revert(kChangeUndone); break;
    case TSpellAction::ChangeAll:
      InternalDictionary().RemoveAutoCorrect(last.word);
      revert(kChangeAllUndone);
      break;
    case TSpellAction::AutoCorrect:
      if (active) active->RemoveAutoCorrect(last.word);
      InternalDictionary().RemoveAutoCorrect(last.word);
      revert(kAutoCorrectUndone);
      break;
  }
  if (parser_) MoveTo(last.position);
  UndoInParser(kAfterUndo, last.action, last.data);
}

}  // namespace quillbox::spelling
