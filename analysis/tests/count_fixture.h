#pragma once

#include <string>
#include <vector>

#include "engine/record_store.h"
#include "engine/word_list.h"
#include "platform/base/progress.h"

namespace quillbox {

// A count made by hand: what each text of each case holds.
struct CountFixture {
  struct Word {
    std::string text;
    double weight = 1;
    int unit = 1;
  };
  using Text = std::vector<Word>;
  struct Case {
    std::string value;  // of the one further variable
    std::vector<Text> texts;
    int words = 0;  // read in each text; 0: as many as its words weigh
  };

  RecordStore store;
  TS_StringList keywords;
  TProgress progress;

  CountFixture() = default;
  explicit CountFixture(const std::vector<Case>& cases) { Fill(cases); }

  void Fill(const std::vector<Case>& cases) {
    store.Start(cases.empty() ? 1 : static_cast<int>(cases[0].texts.size()), 1, false);
    keywords.SetSorted(true);
    int number = 0;
    for (const Case& c : cases) {
      store.AddCase(++number, {c.value});
      for (const Text& text : c.texts) {
        double words = 0;
        for (const Word& word : text) {
          store.Add(store.Words().Add(word.text), static_cast<std::uint32_t>(word.unit), word.weight);
          keywords.Accumulate(word.text, number, word.weight);
          words += word.weight;
        }
        store.EndText(c.words > 0 ? c.words : static_cast<int>(words));
      }
    }
  }
};

}  // namespace quillbox
