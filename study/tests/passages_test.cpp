// Coded passages in random texts, against a model that reads them sign by sign.
#include <gtest/gtest.h>

#include <map>
#include <random>
#include <sstream>

#include "analysis/clustering/similarities.h"
#include "platform/base/text_tools.h"
#include "study/study.h"
#include "study/testing/study_folder.h"

namespace quillbox::study {
namespace {

enum class Brackets { Count, Alone, Ignored };

struct PlainWord {
  std::string text;
  size_t begin;
  bool counts;
  std::array<int, 5> places;  // for each OccurrenceUnit
};

struct PlainText {
  std::string text, rtf;
  std::vector<bool> coded;  // A or B

  bool IsBlank(size_t at) const { return at >= text.size() || std::isspace(text[at]); }
  bool IsLetter(size_t at) const { return at < text.size() && std::isalpha(text[at]); }
  bool EndsSentence(size_t at) const { return text[at] == '!' && IsBlank(at + 1); }

  std::vector<PlainWord> Words(CodesMode codes, Brackets brackets) const {
    std::vector<PlainWord> words;
    int word = 0, paragraph = 0, sentence = 0, section = 0;
    bool in_bracket = false, skipping = brackets == Brackets::Alone;
    for (size_t i = 0; i < text.size(); ++i) {
      const bool hidden = brackets != Brackets::Count && in_bracket == (brackets == Brackets::Ignored);
      skipping = hidden && (skipping || IsLetter(i));  // so marks that close a hidden part may still count
      if (text[i] == '[' || text[i] == ']') in_bracket = text[i] == '[';
      if (skipping) continue;
      paragraph += text[i] == '\n';
      section += text[i] == '/';
      sentence += EndsSentence(i);
      if (!IsLetter(i)) continue;
      const size_t begin = i;
      while (IsLetter(i + 1)) ++i;
      words.push_back({UpperCase(text.substr(begin, i + 1 - begin)),
                       begin,
                       codes == CodesMode::AllText || coded[begin] == (codes == CodesMode::OnlyCodes),
                       {0, paragraph, sentence, section, word++}});
    }
    return words;
  }

  std::string Shown(size_t from, size_t to, CodesMode codes) const {
    std::string shown;
    bool behind_sign = false;
    for (size_t i = from; i < to; ++i) {
      if (IsBlank(i)) {
        shown += ' ';
      } else if (codes == CodesMode::AllText || coded[i] == (codes == CodesMode::OnlyCodes)) {
        shown += text[i];
        behind_sign = false;
      } else if (!std::exchange(behind_sign, true)) {
        shown += " [...] ";
      }
    }
    return shown;
  }

  std::pair<std::string, std::string> Contexts(size_t begin, ContextDelimiter delimiter, int words,
                                               CodesMode codes) const {
    size_t end = begin, from = begin;
    while (IsLetter(end)) ++end;
    size_t to = end;
    const auto parts = [&](size_t at) {
      switch (delimiter) {
        case ContextDelimiter::Paragraph: return text[at] == '\n' || text[at] == '\r';
        case ContextDelimiter::Sentences: return EndsSentence(at);
        case ContextDelimiter::UserDefined: return text[at] == '/';
        default: return false;
      }
    };
    if (delimiter == ContextDelimiter::WindowOfWords) {
      for (int left = words; from > 0 && left > 0; left -= IsLetter(from) && (from == 0 || !IsLetter(from - 1)))
        --from;
      for (int left = words; to < text.size() && left > 0; left -= IsLetter(to - 1) && !IsLetter(to)) ++to;
      if (from > 0) --from;  // and the signs beside them
      if (to < text.size()) ++to;
    } else {
      while (from > 0 && !parts(from - 1)) --from;
      while (to < text.size() && !parts(to)) ++to;
      if (delimiter == ContextDelimiter::Sentences && to < text.size()) ++to;
    }
    return {Shown(from, begin, codes), Shown(end, to, codes)};
  }
};

std::string WithSingleBlanks(const std::string& text) {
  std::istringstream parts(text);
  std::string joined;
  for (std::string part; parts >> part;) joined += (joined.empty() ? "" : " ") + part;
  return joined;
}

class PassageTexts {
 public:
  explicit PassageTexts(unsigned seed) : random_(seed) {}

  PlainText Next() {
    const char* const kWords[] = {"Ant", "Bee", "Cat", "Dog", "Eel"};
    const char* const kBehind[] = {" ", " ", " ", " ", "! ", " / ", "\r\n", "!\r\n", "] ", "!] "};
    PlainText text;
    for (size_t i = Below(30); i > 0; --i) {
      if (Below(6) == 0) text.text += "[";
      text.text.append(kWords[Below(std::size(kWords))]).append(kBehind[Below(std::size(kBehind))]);
    }
    text.text += "Eel";
    text.coded.resize(text.text.size());
    std::map<size_t, std::string> ends, empty, starts;
    for (const char* const code : {"A", "B", "C"}) {
      for (size_t at = Place(text.text, Below(20)); at < text.text.size(); at = Place(text.text, at + Below(20))) {
        const size_t end = Place(text.text, at + Below(3) * Below(15));
        const std::string start_mark = Mark("start", code), end_mark = Mark("end", code);
        if (end == at) {
          empty[at] += start_mark + end_mark;
          ++at;
          continue;
        }
        starts[at] += start_mark;
        ends[end] += end_mark;
        if (*code != 'C') std::fill(text.coded.begin() + at, text.coded.begin() + end, true);
        at = end;
      }
    }
    text.rtf = "{\\rtf1 ";
    for (size_t i = 0; i <= text.text.size(); ++i) {
      text.rtf += ends[i] + empty[i] + starts[i];
      if (i == text.text.size()) break;
      if (text.text[i] == '\r') text.rtf += "\\par ";
      if (text.text[i] != '\r' && text.text[i] != '\n') text.rtf += text.text[i];
    }
    text.rtf += "}";
    return text;
  }

 private:
  size_t Below(size_t limit) { return random_() % limit; }
  static std::string Mark(const std::string& which, const std::string& code) {
    return "{\\*\\bkmk" + which + " " + code + "}";
  }
  static size_t Place(const std::string& text, size_t at) {  // not inside a line end
    at = std::min(at, text.size());
    return at + (at < text.size() && text[at] == '\n');
  }
  std::mt19937 random_;
};

TEST(Passages, KeepTheirPlacesInAnyText) {
  constexpr int kTexts = 60, kWindow = 3;
  PassageTexts random(1);
  std::vector<PlainText> texts;
  TableFolder::Rows rows;
  for (int i = 0; i < kTexts; ++i) rows.push_back({texts.emplace_back(random.Next()).rtf});
  const TableFolder folder("TEXT,M,10,0;", rows);
  Study study(folder.Line());
  TProgress progress;
  for (const CodesMode codes : {CodesMode::AllText, CodesMode::OnlyCodes, CodesMode::WithoutCodes}) {
    for (const Brackets brackets : {Brackets::Count, Brackets::Alone, Brackets::Ignored}) {
      SCOPED_TRACE(Format("codes %d, brackets %d", {static_cast<int>(codes), static_cast<int>(brackets)}));
      study.ChangeOptions([&](Options& options) {
        options.Segments = {codes, {"A", "B"}};
        options.InBracket = brackets == Brackets::Alone;
        options.IgnoreBracket = brackets == Brackets::Ignored;
        options.MinStat = 1;
        options.NbWords = kWindow;
      });

      std::map<std::string, int> counts;
      for (const PlainText& text : texts)
        for (const PlainWord& word : text.Words(codes, brackets)) counts[word.text] += word.counts;

      for (int unit = 0; unit < 5; ++unit) {
        study.ChangeOptions([&](Options& options) { options.OccIndicator = static_cast<OccurrenceUnit>(unit); });
        ASSERT_TRUE(study.Recount(progress));
        const CountPtr count = study.LastCount();
        int all = 0;
        for (const auto& [word, frequency] : counts) {
          EXPECT_EQ(count->CountedWords().GetValue(count->CountedWords().IndexOf(word), kWordFrequency), frequency);
          all += frequency;
        }
        EXPECT_EQ(count->WordsProcessed(), all);

        std::map<std::pair<std::string, std::string>, int> meetings;
        for (const PlainText& text : texts) {
          std::map<std::pair<std::string, std::string>, std::set<int>> places;
          const std::vector<PlainWord> words = text.Words(codes, brackets);
          for (const PlainWord& a : words)
            for (const PlainWord& b : words) {
              const int distance = std::abs(a.places[unit] - b.places[unit]);
              if (!a.counts || !b.counts || a.text >= b.text) continue;
              if (unit == 4) meetings[{a.text, b.text}] += distance < kWindow;
              if (unit != 4 && distance == 0) places[{a.text, b.text}].insert(a.places[unit]);
            }
          for (const auto& [pair, together] : places) meetings[pair] += static_cast<int>(together.size());
        }
        const auto similar = clustering::KeywordSimilarities(
            count->Records(), count->IncludedWords(), {static_cast<OccurrenceUnit>(unit), kWindow}, progress);
        for (int i = 0; i < similar->ItemCount(); ++i)
          for (int j = i + 1; j < similar->ItemCount(); ++j)
            EXPECT_EQ(similar->Count(i, j), (meetings[{similar->labels[i], similar->labels[j]}]))
                << similar->labels[i] << ' ' << similar->labels[j] << ", unit " << unit;
      }

      for (int delimiter = 0; delimiter < 5; ++delimiter) {
        study.ChangeOptions(
            [&](Options& options) { options.ContextDelimitor = static_cast<ContextDelimiter>(delimiter); });
        const Contexts contexts = study.FindContexts("CAT", KwicSource::UserDefined, progress);
        auto row = contexts.rows.begin();
        for (const PlainText& text : texts)
          for (const PlainWord& word : text.Words(codes, brackets)) {
            if (!word.counts || word.text != "CAT") continue;
            ASSERT_NE(row, contexts.rows.end());
            const auto [left, right] =
                text.Contexts(word.begin, static_cast<ContextDelimiter>(delimiter), kWindow, codes);
            EXPECT_EQ(WithSingleBlanks(row->Left + " | " + row->Right), WithSingleBlanks(left + " | " + right))
                << "delimiter " << delimiter << " in " << text.rtf;
            ++row;
          }
        EXPECT_EQ(row, contexts.rows.end());
      }
    }
  }
}

}  // namespace
}  // namespace quillbox::study
