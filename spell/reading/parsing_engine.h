#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "spell/control_parser.h"

namespace quillbox::spelling {

enum class CheckMode {
  Selection,
  FromCursor,
  WholeText,
  SelectionThenRest,  // for the checker; an engine takes it as GoOn
  GoOn,               // from where the parser stands, up to its limit
};

// Cuts what a parser reads into words.
class TParsingEngine : public TObject {
 public:
  // True when the hook has moved the parser past text that is not to be checked. The first is asked
  // for each character before a word, the second for each word, with the parser just behind it.
  std::function<bool(char, TControlParser&)> CharacterHook;
  std::function<bool(const std::string&, TControlParser&)> WordHook;

  virtual void Initialize(TControlParser* parser, CheckMode mode) = 0;  // the parser is borrowed
  virtual void SetStart(int x, int y) = 0;                              // before the word there
  virtual std::string GetNextWord() = 0;  // empty at the end; the parser stands behind it
};

class TMainParsingEngine : public TParsingEngine {
 public:
  TMainParsingEngine();
  void SetWordCharacters(std::string_view characters);
  bool PeriodsInside = true;  // "3.14" and "e.g." are one word each
  bool KeepCutWord = false;   // one that the end limit cuts

  void Initialize(TControlParser* parser, CheckMode mode) override;
  void SetStart(int x, int y) override;
  std::string GetNextWord() override;

 private:
  bool Continues(char c) const { return continues_[static_cast<unsigned char>(c)]; }
  bool FindStart();
  std::string ReadWord();

  TControlParser* parser_ = nullptr;
  std::array<bool, 256> starts_{}, continues_{};
};

}  // namespace quillbox::spelling
