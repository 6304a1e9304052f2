#pragma once

#include <string>
#include <string_view>

#include "spell/control_parser.h"

// Filters keep out of a check what is not prose.
namespace quillbox::spelling {

class TParserIgnore : public TObject {
 public:
  virtual bool WantsCharacters() const = 0;  // the next two are asked
  virtual bool WantsLines() const = 0;       // the last one is
  // True when the parser has been moved past text to skip, from a character or from behind a word.
  virtual bool ExecuteIgnore(char character, TControlParser& parser) = 0;
  virtual bool ExecuteIgnoreWord(std::string_view word, TControlParser& parser) = 0;
  virtual bool IgnoreWord(std::string_view word, TControlParser* parser) = 0;  // it counts as correct
  virtual bool IgnoreLine(std::string_view line) = 0;
};

class TParserIgnoreBase : public TParserIgnore {
 public:
  bool WantsCharacters() const override { return false; }
  bool WantsLines() const override { return false; }
  bool ExecuteIgnore(char character, TControlParser& parser) override { return false; }
  bool ExecuteIgnoreWord(std::string_view word, TControlParser& parser) override { return false; }
  bool IgnoreWord(std::string_view word, TControlParser* parser) override { return false; }
  bool IgnoreLine(std::string_view line) override { return false; }
};

// Tags, comments, server blocks and entities.
class THTMLIgnore : public TParserIgnoreBase {
 public:
  bool WantsCharacters() const override { return true; }
  bool ExecuteIgnore(char character, TControlParser& parser) override;
  bool IgnoreWord(std::string_view word, TControlParser* parser) override { return word.starts_with('&'); }
};

// Web and mail addresses.
class TURLIgnore : public TParserIgnoreBase {
 public:
  bool WantsCharacters() const override { return true; }
  bool ExecuteIgnoreWord(std::string_view word, TControlParser& parser) override;
  bool IgnoreWord(std::string_view word, TControlParser* parser) override;
};

class TQuotedLineIgnore : public TParserIgnoreBase {
 public:
  explicit TQuotedLineIgnore(std::string quote_characters) : quote_characters_(std::move(quote_characters)) {}
  bool WantsLines() const override { return true; }
  bool IgnoreWord(std::string_view word, TControlParser* parser) override;
  bool IgnoreLine(std::string_view line) override;

 private:
  std::string quote_characters_;
};

class TUppercaseWordIgnore : public TParserIgnoreBase {
 public:
  bool IgnoreWord(std::string_view word, TControlParser* parser) override;
};

class TNumbersIgnore : public TParserIgnoreBase {
 public:
  bool IgnoreWord(std::string_view word, TControlParser* parser) override;
};

// Single letters with periods, such as "e.g.".
class TAbbreviationsIgnore : public TParserIgnoreBase {
 public:
  bool IgnoreWord(std::string_view word, TControlParser* parser) override;
};

}  // namespace quillbox::spelling
