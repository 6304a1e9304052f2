// How the checker follows its configuration: the options become filters.

#include "spell/checker/proof_spell_base.h"

namespace quillbox::spelling {

void TProofSpell3Base::ConfigChanged(bool reload_dictionaries) {
  if (reload_dictionaries) LoadDictionaries();
  ApplyOptions(false);
  Fire(OnConfigChanged);
  ConfigListeners.Notify(this);
}

void TProofSpell3Base::LoadDictionaries() {
  const auto active_file = [this] {
    const TCustomDictionary* active = ActiveCustomDictionary();
    return active ? active->GetFileName() : std::string();
  };
  const std::string before = active_file();
  words_to_promotion_ = kWordsBeforePromotion;
  SpellDictionaries::LoadDictionaries();
  if (active_file() != before) ClearUndo();  // it would take words out of the wrong one
}

void TProofSpell3Base::ApplyOptions(bool force) {
  if (Loading() || !Configuration().GetConfigLoaded()) return;
  const TSpellOptions options = Configuration().GetSpellOptions();
  if (std::exchange(applied_, options) == options && !force) return;
  ClearIgnoreFilters();
  if (options.Has(soInternet)) AddIgnoreFilter(std::make_unique<TURLIgnore>());
  if (options.Has(soUpcase)) AddIgnoreFilter(std::make_unique<TUppercaseWordIgnore>());
  if (options.Has(soNumbers)) AddIgnoreFilter(std::make_unique<TNumbersIgnore>());
  if (options.Has(soHTML)) AddIgnoreFilter(std::make_unique<THTMLIgnore>());
  if (options.Has(soQuoted)) AddIgnoreFilter(std::make_unique<TQuotedLineIgnore>(quote_characters_));
  if (options.Has(soAbbreviations)) AddIgnoreFilter(std::make_unique<TAbbreviationsIgnore>());
  Fire(OnAddCustomIgnore);
  OptionsListeners.Notify(this);
}

void TProofSpell3Base::SetQuoteChars(const std::string& characters) {
  quote_characters_ = characters;
  ApplyOptions(true);
}

void TProofSpell3Base::SetParsingEngine(std::unique_ptr<TParsingEngine> engine) {
  if (!engine) return;
  engine_ = std::move(engine);
  HookUp(*engine_);
  engine_->Initialize(parser_, CheckMode::GoOn);
  ApplyOptions(true);
}

void TProofSpell3Base::HookUp(TParsingEngine& engine) {
  engine.CharacterHook = [this](char c, TControlParser& parser) { return RunCharacterFilters(c, parser); };
  engine.WordHook = [this](const std::string& word, TControlParser& parser) {
    return RunWordFilters(word, parser);
  };
}

void TProofSpell3Base::AddIgnoreFilter(std::unique_ptr<TParserIgnore> filter) {
  if (!filter) return;
  if (filter->WantsCharacters()) character_filters_.push_back(filter.get());
  if (filter->WantsLines()) line_filters_.push_back(filter.get());
  filters_.push_back(std::move(filter));
}

void TProofSpell3Base::ClearIgnoreFilters() {
  character_filters_.clear();
  line_filters_.clear();
  filters_.clear();
}

bool TProofSpell3Base::RunCharacterFilters(char character, TControlParser& parser) {
  return std::any_of(character_filters_.begin(), character_filters_.end(),
                     [&](TParserIgnore* filter) { return filter->ExecuteIgnore(character, parser); });
}

bool TProofSpell3Base::RunWordFilters(const std::string& word, TControlParser& parser) {
  return std::any_of(character_filters_.begin(), character_filters_.end(),
                     [&](TParserIgnore* filter) { return filter->ExecuteIgnoreWord(word, parser); });
}

bool TProofSpell3Base::IgnoredByFilters(std::string_view word, TControlParser* parser) {
  return std::any_of(filters_.begin(), filters_.end(),
                     [&](const auto& filter) { return filter->IgnoreWord(word, parser); });
}

bool TProofSpell3Base::LineIgnoredByFilters(std::string_view line) {
  return std::any_of(line_filters_.begin(), line_filters_.end(),
                     [line](TParserIgnore* filter) { return filter->IgnoreLine(line); });
}

}  // namespace quillbox::spelling
