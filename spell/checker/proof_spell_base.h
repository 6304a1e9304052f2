#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "spell/checker/spell_dictionaries.h"
#include "spell/reading/ignore_filters.h"
#include "spell/reading/parsing_engine.h"
#include "spell/support/event_list.h"

namespace quillbox::spelling {

struct TProofUndo {
  TPoint position;  // of the word's start
  std::string word, replacement;
  TSpellAction action;
  bool automatic;
  std::int32_t data;    // the parser's own
  std::string learned;  // for the word, before it
};

struct TParserIgnoreWordEventList : TEventList {
  int State = 0;
  bool Before = false;
};

// The spell checker without a window. A check runs up to the first word that needs the user, and
// tells OnPromptWord; each command deals with that word and runs on to the next.
//
//   TProofSpell3Base spell(nullptr);
//   spell.OnPromptWord = [&](TObject*, const std::string& word, bool) { Report(word); spell.Ignore(); };
//   spell.CheckString(text);
class TProofSpell3Base : public SpellDictionaries {
 public:
  explicit TProofSpell3Base(TComponent* owner);
  static const ClassInfo& Info();
  const ClassInfo& Class() const override { return Info(); }

  // ---- Checks. One at a time: a second one is refused. Parsers come initialised. ----
  void CheckString(std::string& text);
  void CheckParser(std::unique_ptr<TControlParser> parser, CheckMode mode);
  bool HasWordInQuestion(std::string_view text);  // would a check stop in it, or change it?
  int WordCountOfString(std::string text);
  int WordCountOfParser(TControlParser& parser, CheckMode mode);
  // The checks between the two have one dialog, one count of words and one end message.
  void BeginMultiPartCheck();
  void EndMultiPartCheck();
  // Undo also reaches the texts before when their owner numbers them: it ends the running check, and the
  // owner checks TextToUndo() next, where the decision is taken back and the check goes on.
  int TextNumber = -1;
  std::optional<int> TextToUndo() const;
  void ForgetText();  // the last one: it has not been kept as it was corrected
  bool IsChecking() const { return parser_ != nullptr; }
  TControlParser* Parser() const { return parser_; }
  bool Cancelled() const { return cancelled_; }  // the running or the last check
  int WordsChecked() const { return words_checked_; }
  const std::string& CurrentWord() const { return word_; }  // a repeated one twice
  bool RepeatedPrompt() const { return repeated_; }
  bool WordAccepted(const std::string& word);

  // ---- Commands on the word in question (proof_commands.cpp) ----
  void Ignore();
  void IgnoreAll();
  void Change(const std::string& replacement);
  void ChangeAll(const std::string& replacement);
  void Add();
  void AutoCorrect(const std::string& replacement);
  void IgnoreRepeated() { Ignore(); }
  void DeleteRepeated();
  bool CanUndo() const { return !undo_.empty() || !earlier_texts_.empty(); }
  void Undo();
  void ClearUndo();
  void Cancel() { StopCheck(true); }
  void StopCheck(bool cancelled);
  void ResyncAfterActivation();  // the user may have edited the text meanwhile

  TSpellUI UIType = suiSilent;
  bool UseExcludeWords = true, UseAutoCorrectFirst = false;
  bool RecheckReplacedWords = true, ResumeFromLastPosition = true;
  int MaxUndo = -1;
  TSpellEndMessage EndMessage = emExceptCancel;
  TSpellEndPosition EndCursorPosition = epOriginal;
  bool EndMessageWordCount = false;

  // ---- What is not checked (proof_filters.cpp) ----
  const std::string& GetQuoteChars() const { return quote_characters_; }
  void SetQuoteChars(const std::string& characters);
  void SetParsingEngine(std::unique_ptr<TParsingEngine> engine);  // null is ignored
  void AddIgnoreFilter(std::unique_ptr<TParserIgnore> filter);    // from OnAddCustomIgnore, each time
  void ClearIgnoreFilters();
  bool IgnoredByFilters(std::string_view word, TControlParser* parser);
  bool LineIgnoredByFilters(std::string_view line);
  bool LiveSpelling() const { return !applied_ || applied_->Has(soLiveSpelling); }
  bool LiveCorrect() const { return !applied_ || applied_->Has(soLiveCorrect); }
  void ConfigChanged(bool reload_dictionaries) override;

  TNotifyEvent OnConfigChanged, OnAddCustomIgnore, OnBeforeChange, OnCompleteCheck, OnShowEndMessage;
  TEvent<const std::string&, TWordCheckType&, std::string&> OnWordCheck;  // word, verdict, replacement
  TEvent<const std::string&, bool> OnPromptWord;                          // word, repeated
  TEvent<bool, const std::string&, int> OnParserReplaceWord;              // before, replacement, state
  TEvent<bool, int> OnParserIgnoreWord;                                   // before, state
  TEvent<int, TSpellAction, std::int32_t> OnParserUndoLast;               // state, action, data
  TEventList OptionsListeners, ConfigListeners;
  TParserIgnoreWordEventList IgnoreWordListeners;

 protected:
  // ---- What a checker with windows adds ----
  virtual void RunCheck(bool wait) { ResumeCheck(); }  // from its start; `wait`: until it has ended
  virtual void AskUser();                              // about the word in question
  virtual void PromptWord();
  virtual void ShowBusy(bool busy) {}  // on: the loop has run for a second
  virtual void HideSpellDialog() {}    // a check has ended, or a part of one
  virtual bool DialogWasShown() const { return false; }
  virtual void ShowMessage(const std::string& text) {}
  virtual bool AskToCheckRest() { return true; }

  void ResumeCheck();
  bool InMultiPartCheck() const { return multi_part_; }
  bool DictionariesBusy() const override { return IsChecking() || multi_part_; }
  void LoadDictionaries() override;
  void LeaveText();  // the user turns to another window, maybe to edit the text

 private:
  static constexpr int kWordsBeforePromotion = 100;
  void StartCheck(TControlParser& parser, CheckMode mode, bool wait);
  void CheckSelectionThenRest(TControlParser& parser);
  bool FindWordInQuestion();
  TWordCheckType Classify(std::string& replacement);
  bool IsRepeatedWord(const std::string& word);
  void FinishCheck();
  void PutCursorBack(TControlParser& parser, TPoint original) const;
  void ShowEndMessage();

  void MarkWord(size_t length);
  void MoveTo(TPoint position) { parser_->SetPosition(position.x, position.y, PositionKind::Current); }
  void ReplaceWord(const std::string& replacement, int state);
  void IgnoreWordInParser(int state);
  void Decide(TSpellAction action, const std::string& replacement, const std::function<void()>& act);
  void CorrectAhead();  // without a question
  void AddUndo(TSpellAction action, const std::string& replacement, bool automatic);
  bool TakeBack();
  bool ReturnToText();
  void KeepUndo(TControlParser& parser);
  void UndoLast();
  void UndoInParser(int state, TSpellAction action, std::int32_t& data);

  void ApplyOptions(bool force);
  void HookUp(TParsingEngine& engine);
  bool RunCharacterFilters(char character, TControlParser& parser);
  bool RunWordFilters(const std::string& word, TControlParser& parser);

  std::unique_ptr<TParsingEngine> engine_ = std::make_unique<TMainParsingEngine>();
  std::vector<std::unique_ptr<TParserIgnore>> filters_;
  std::vector<TParserIgnore*> character_filters_, line_filters_;
  std::optional<TSpellOptions> applied_;
  std::string quote_characters_ = ">";

  std::shared_ptr<TControlParser> owned_parser_;  // whoever is inside one of its calls holds it too
  TControlParser* parser_ = nullptr;
  TPoint start_cursor_;
  TPoint selection_end_;  // moves with the replacements before it
  std::string word_, previous_word_;
  int marked_length_ = 0;
  bool repeated_ = false, cancelled_ = false, change_signalled_ = false, multi_part_ = false;
  int words_checked_ = 0, words_to_promotion_ = kWordsBeforePromotion;
  std::deque<TProofUndo> undo_;
  struct CheckedText {
    int number;
    size_t hash;  // the places in its records hold for this text only
    std::deque<TProofUndo> undo;
  };
  std::vector<CheckedText> earlier_texts_;  // of a check of several, with something to undo
  bool taking_back_ = false;                // a decision, and what was replaced on account of it
  std::optional<size_t> left_text_;
  // A command given from inside OnPromptWord lets the loop go on, and starts no second one.
  bool in_prompt_ = false, resume_wanted_ = false;
};

}  // namespace quillbox::spelling
