// The loop of a check, from its start to its end message.

#include "spell/checker/proof_spell_base.h"

#include <chrono>
#include <limits>

#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "spell/reading/string_parser.h"

namespace quillbox::spelling {
namespace {

// Tells once when a loop has run for a second, and again when it has ended.
class LongWork {
 public:
  explicit LongWork(std::function<void(bool)> tell) : tell_(std::move(tell)) {}
  ~LongWork() {
    if (told_) tell_(false);
  }
  LongWork(const LongWork&) = delete;
  LongWork& operator=(const LongWork&) = delete;

  void Step() {
    constexpr int kStepsPerLook = 256;
    if (told_ || ++steps_ % kStepsPerLook != 0) return;
    told_ = std::chrono::steady_clock::now() - start_ > std::chrono::seconds(1);
    if (told_) tell_(true);
  }

 private:
  std::function<void(bool)> tell_;
  std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
  int steps_ = 0;
  bool told_ = false;
};

}  // namespace

TProofSpell3Base::TProofSpell3Base(TComponent* owner) : SpellDictionaries(owner) { HookUp(*engine_); }

// ---- Starting ----

void TProofSpell3Base::CheckString(std::string& text) {
  CheckParser(std::make_unique<TStringParser>(text), CheckMode::WholeText);
}

void TProofSpell3Base::CheckParser(std::unique_ptr<TControlParser> parser, CheckMode mode) {
  if (!parser || IsChecking() || (multi_part_ && cancelled_)) return;
  const std::shared_ptr<TControlParser> held = std::move(parser);
  if (mode == CheckMode::SelectionThenRest) return CheckSelectionThenRest(*held);
  owned_parser_ = held;
  StartCheck(*held, mode, false);
}

void TProofSpell3Base::StartCheck(TControlParser& parser, CheckMode mode, bool wait) {
  if (multi_part_ && cancelled_) return;
  Configuration().EnsureLoaded();
  RefreshDictionaries();
  if (!multi_part_) {
    words_checked_ = 0;
    words_to_promotion_ = kWordsBeforePromotion;
  }
  parser_ = &parser;
  start_cursor_ = parser.GetCursorPosition();
  previous_word_.clear();
  change_signalled_ = cancelled_ = repeated_ = false;
  engine_->Initialize(&parser, mode);
  const auto life = Life();
  const bool goes_on = !taking_back_ || ReturnToText();
  if (life.expired()) return;
  if (!goes_on) return FinishCheck();
  if (TextNumber > 0) parser.InOneUpdate([this] { CorrectAhead(); });
  RunCheck(wait);
  // Nobody can give the command that a part of a check waits for.
  if (wait && !life.expired() && IsChecking()) Cancel();
}

void TProofSpell3Base::CheckSelectionThenRest(TControlParser& parser) {
  constexpr int kFarEnd = std::numeric_limits<int>::max();
  const auto life = Life();
  const auto check = [&](TPoint from, TPoint to) {
    if (life.expired() || cancelled_) return;
    parser.SetPosition(from.x, from.y, PositionKind::Current);
    parser.SetPosition(to.x, to.y, PositionKind::EndLimit);
    StartCheck(parser, CheckMode::GoOn, true);
  };
  const bool whole_check = !multi_part_;
  if (whole_check) BeginMultiPartCheck();
  const ScopeExit end([&] {
    if (!life.expired() && parser_ == &parser) parser_ = nullptr;  // after an exception
  });

  TPoint start;
  parser.GetSelectionPosition(start, selection_end_);
  const bool selected = start != selection_end_;
  StartCheck(parser, selected ? CheckMode::Selection : CheckMode::FromCursor, true);
  if (selected && !life.expired() && !cancelled_) {
    cancelled_ = !AskToCheckRest();
    check(selection_end_, {kFarEnd, kFarEnd});
  }
  check({0, 0}, start);
  if (whole_check && !life.expired()) EndMultiPartCheck();
}

void TProofSpell3Base::BeginMultiPartCheck() {
  Configuration().EnsureLoaded();
  RefreshDictionaries();
  words_checked_ = 0;
  words_to_promotion_ = kWordsBeforePromotion;
  cancelled_ = false;
  ClearUndo();
  multi_part_ = true;
}

void TProofSpell3Base::EndMultiPartCheck() {
  if (!std::exchange(multi_part_, false)) return;
  ClearUndo();
  ShowEndMessage();
  SaveDictionaries();
  TellOfDamage();  // a message before the check would leave the focus in the text
  ReleaseDictionaries();
}

// ---- The loop ----

void TProofSpell3Base::ResumeCheck() {
  resume_wanted_ = true;
  if (in_prompt_) return;
  const std::shared_ptr<TControlParser> held = owned_parser_;
  const auto life = Life();
  while (!life.expired() && IsChecking() && std::exchange(resume_wanted_, false)) {
    bool found = false;
    parser_->InOneUpdate([&] { found = FindWordInQuestion(); });
    if (life.expired()) return;
    if (!found || !IsChecking()) return FinishCheck();  // who hears of the changes may end the check
    MarkWord(word_.size());
    parser_->CenterOnWord();
    AskUser();
  }
}

bool TProofSpell3Base::FindWordInQuestion() {
  LongWork work([this](bool busy) { ShowBusy(busy); });
  while (IsChecking() && !(word_ = engine_->GetNextWord()).empty()) {
    ++words_checked_;
    if (words_to_promotion_ > 0 && --words_to_promotion_ == 0) PromoteBestMainDictionary();
    std::string replacement;
    TWordCheckType verdict = Classify(replacement);
    if (OnWordCheck) OnWordCheck(this, word_, verdict, replacement);
    if (!IsChecking()) break;
    if (verdict == TWordCheckType::AutoCorrect) {
      MarkWord(word_.size());
      AddUndo(TSpellAction::Change, replacement, true);
      ReplaceWord(replacement, kAutoCorrected);
    } else if (verdict != TWordCheckType::Accepted) {
      repeated_ = verdict == TWordCheckType::Repeated;
      if (repeated_) word_ += ' ' + word_;
      return true;
    }
    work.Step();
  }
  return false;
}

TWordCheckType TProofSpell3Base::Classify(std::string& replacement) {
  const auto corrected_or = [&](TWordCheckType verdict) {
    return FindAutoCorrect(word_, replacement) ? TWordCheckType::AutoCorrect : verdict;
  };
  if (!WordAccepted(word_)) return corrected_or(TWordCheckType::Misspelled);
  if (UseExcludeWords && WordExcluded(word_)) return corrected_or(TWordCheckType::Excluded);
  if (UseAutoCorrectFirst && FindAutoCorrect(word_, replacement)) return TWordCheckType::AutoCorrect;
  if (!applied_ || !applied_->Has(soRepeated)) return TWordCheckType::Accepted;
  const bool repeated = previous_word_ == word_ && IsRepeatedWord(word_);
  previous_word_ = word_;
  return repeated ? TWordCheckType::Repeated : TWordCheckType::Accepted;
}

bool TProofSpell3Base::WordAccepted(const std::string& word) {
  double number = 0;
  return word.size() == 1 || WordKnown(word) || (!IsAllLower(word) && WordKnown(AnsiLowerCase(word))) ||
         IsPossessiveOfKnownWord(word) || TryStrToFloat(word, number) || IgnoredByFilters(word, parser_);
}

// The parser stands behind the word. Only one blank between the two counts.
bool TProofSpell3Base::IsRepeatedWord(const std::string& word) {
  const TPoint position = parser_->GetPosition();
  const std::string twice = word + ' ' + word;
  const bool repeated = std::all_of(twice.rbegin(), twice.rend(),
                                    [this](char c) { return parser_->MovePrevious() && parser_->GetChar() == c; });
  MoveTo(position);
  return repeated;
}

void TProofSpell3Base::AskUser() {
  if (OnPromptWord) return PromptWord();
  const ScopedValue prompting(in_prompt_, true);
  Ignore();  // there is nobody to ask
}

void TProofSpell3Base::PromptWord() {
  PromoteBestMainDictionary();
  if (!OnPromptWord) return;
  const ScopedValue prompting(in_prompt_, true);
  OnPromptWord(this, std::string(word_), repeated_);
}

// ---- Ending ----

void TProofSpell3Base::StopCheck(bool cancelled) {
  // Between two parts there is no check, but the next part is not to begin.
  if (IsChecking() || multi_part_) cancelled_ = cancelled;
  FinishCheck();
}

void TProofSpell3Base::FinishCheck() {
  if (!IsChecking()) return;
  TControlParser& parser = *std::exchange(parser_, nullptr);
  const std::shared_ptr<TControlParser> held = std::move(owned_parser_);
  engine_->Initialize(nullptr, CheckMode::GoOn);
  KeepUndo(parser);
  Fire(OnCompleteCheck);
  if (!cancelled_) PutCursorBack(parser, start_cursor_);
  multi_part_ ? HideSpellDialog() : ShowEndMessage();
  SaveDictionaries();  // after each part too: going through all cases of a study may take hours
  if (!multi_part_) TellOfDamage();
  ReleaseDictionaries();
}

void TProofSpell3Base::PutCursorBack(TControlParser& parser, TPoint original) const {
  if (EndCursorPosition == epHome) original = {0, 0};
  if (EndCursorPosition != epNoModify) parser.SetPosition(original.x, original.y, PositionKind::Current);
  parser.StartWord(0);
}

void TProofSpell3Base::ShowEndMessage() {
  const bool due = EndMessage == emAlways || (EndMessage == emExceptCancel && !cancelled_) ||
                   (EndMessage == emNoDialog && DialogWasShown());
  HideSpellDialog();
  if (!due || UIType != suiDialog) return;
  if (OnShowEndMessage) return OnShowEndMessage(this);
  std::string text = GetString(lsComplete);
  if (EndMessageWordCount) text += "\r\n\r\n" + GetString(lsWordsChecked) + " " + IntToStr(words_checked_);
  ShowMessage(text);
}

// ---- Looking without checking ----

bool TProofSpell3Base::HasWordInQuestion(std::string_view text) {
  if (IsChecking()) return false;
  TMainParsingEngine engine;
  HookUp(engine);
  Configuration().EnsureLoaded();
  for (size_t from = 0; from < text.size();) {
    std::string line(text.substr(from, text.find_first_of("\r\n", from) - from));
    from += line.size() + 1;
    TStringParser parser(line);
    const ScopedValue reading(parser_, &parser);
    engine.Initialize(&parser, CheckMode::WholeText);
    for (std::string replacement; !(word_ = engine.GetNextWord()).empty();)
      if (Classify(replacement) != TWordCheckType::Accepted) return true;
  }
  return false;
}

int TProofSpell3Base::WordCountOfString(std::string text) {
  TStringParser parser(text);
  return WordCountOfParser(parser, CheckMode::WholeText);
}

int TProofSpell3Base::WordCountOfParser(TControlParser& parser, CheckMode mode) {
  if (mode != CheckMode::Selection && mode != CheckMode::WholeText) return 0;
  Configuration().EnsureLoaded();
  const TPoint cursor = parser.GetCursorPosition();
  TMainParsingEngine engine;
  HookUp(engine);
  engine.Initialize(&parser, mode);
  LongWork work([this](bool busy) { ShowBusy(busy); });
  int count = 0;
  for (; !engine.GetNextWord().empty(); ++count) work.Step();
  PutCursorBack(parser, cursor);
  return count;
}

}  // namespace quillbox::spelling
