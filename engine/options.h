#pragma once

#include <optional>
#include <string>
#include <vector>

namespace quillbox {

// What a number of co-occurrence units means: every word line of a case carries
// the unit it stood in.
enum class OccurrenceUnit { ByCase, SameParagraph, SameSentence, UserSection, WindowOfWords };

enum class ContextDelimiter { None, Paragraph, Sentences, UserDefined, WindowOfWords };
enum class KwicSource { Included, Leftover, UserDefined };
enum class WordOrder { Word, Frequency, CaseOccurrence, DictionaryOrder, WordEnding };

// Which parts of the texts count. The codes are the names of bookmarks in formatted memos.
enum class CodesMode { AllText, OnlyCodes, WithoutCodes };
struct CodedSegments {
  CodesMode Mode = CodesMode::AllText;
  std::vector<std::string> Codes;

  friend bool operator==(const CodedSegments&, const CodedSegments&) = default;
};

// Everything that a pass of the engine reads from the options page, each field
// named after its control. A pass works on the values it started with.
struct EngineOptions {
  // Categorisation dictionary
  bool SubstitutionActive = false;        // "&Categorization:"
  std::string ChangeL;                    // its file
  bool CanSelect = false;                 // "Select items": only the checked part of the tree
  std::vector<std::string> CheckedItems;  // ... as lines of a dictionary file
  int IncludeLevel = 1;                   // category level, from 1
  bool Collapse = false;                  // "Use full path as category name"
  bool CatOnly = false;                   // "Categories only"
  bool ExcludeCName = false;              // "Exclude words equal to category names from categories"
  bool Overlap = false;                   // "Allow overlaps"
  bool UncodedInfo = false;               // "Don't process uncoded words "

  // Exclusion list
  bool ExclusionActive = false;  // "&Exclusion:"
  std::string ExclusionL;        // its file
  // Its entries, from whoever has read it already; then the file is not looked at.
  std::optional<std::vector<std::string>> ExclusionWords;

  // Words
  bool StemmingActive = false;  // "Stemming:"
  std::string StemmingList;     // name of the rule file in Proof, without ".lem"
  bool CaseSensitive = false;
  bool ProcessNumeric = false;     // "Accept &numeric characters"
  std::string ValidChar2 = "_'-";  // "&Valid characters:"
  bool InBracket = false;          // "Process &only text within brackets"
  bool IgnoreBracket = false;      // "Don't process text within brackets"
  bool InBraces = false;           // "Don't process text within &braces"

  // Cases
  CodedSegments Segments;   // "Coded segments"; who starts the pass hands them to its TableCaseSource
  bool SampleOnly = false;  // "Random &sample: 1 out of:"
  int SkipSize = 5;         // 1..100

  // Which words are kept
  bool ForceInclude = false;  // "Add words with:"
  bool MinStatR = false;      // "case occurrence higher or equal to:", else "frequency"
  int MinStat = 30;           // 1..10000
  bool ForceExclude = false;  // " Remove words with:"
  bool MinStatR2 = false;     // "case occurrence less than:", else "frequency"
  int MinStat2 = 30;          // 1..10000
  WordOrder SortWordList = WordOrder::Word;

  // Per-case records
  bool CrossInfo = false;   // "Disable crosstab and cluster (faster)"
  bool WorkOnDisk = false;  // "Disk (slower)", else "Memory (faster)"
  OccurrenceUnit OccIndicator = OccurrenceUnit::ByCase;

  // Keywords in context
  KwicSource KWICList = KwicSource::Included;
  std::string KWICWord;  // the selected keyword, or the user's own word
  ContextDelimiter ContextDelimitor = ContextDelimiter::None;
  bool ParagraphMarks = false;  // "Show paragraph marks ... (KWIC list)"
  int NbWords = 5;              // window of n words, 1..50
  bool WithinSentence = false;

  // Phrase finder
  int MinWords = 2;       // 2..100
  int MaxWords = 6;       // 2..100
  int MinFreqPhrase = 2;  // 2..9999

  friend bool operator==(const EngineOptions&, const EngineOptions&) = default;
};

}  // namespace quillbox
