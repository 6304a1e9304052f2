#include <cmath>
#include <random>
#include <set>

#include "benchmark/bench.h"
#include "controls/memo/keyword_memo.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::memo;

namespace {

// Made-up words, the frequent ones first and shorter.
std::vector<std::string> Vocabulary(int count) {
  std::mt19937 random(1);
  std::set<std::string> known;
  std::vector<std::string> words;
  while (std::ssize(words) < count) {
    std::string word(2 + random() % (words.size() < 100 ? 4 : 9), ' ');
    for (char& c : word) c = static_cast<char>('a' + random() % 26);
    if (known.insert(word).second) words.push_back(word);
  }
  return words;
}

// The n-th word stands 1/n times as often as the first.
std::string Text(const std::vector<std::string>& words, size_t bytes) {
  std::mt19937 random(2);
  std::uniform_real_distribution<double> share;
  std::string text;
  while (text.size() < bytes) {
    text += words[static_cast<size_t>(std::pow(words.size(), share(random))) - 1];
    text += random() % 80 == 0 ? ".\r\n" : " ";
  }
  return text;
}

void AddKeywords(TKeywordMemo& memo, const std::vector<std::string>& words, int count) {
  memo.Keywords().Clear();
  for (int i = 0; i < count; ++i) memo.Keywords().AddKeyWord(words[i], kWholeWord, kBold, 1, 0, kNoColor, clNavy);
  bench::Keep(memo.Keywords().Search());
}

}  // namespace

int main(int argc, char** argv) {
  TApplication application(argc, argv);
  bench::Group group("memo");
  const std::vector<std::string> words = Vocabulary(20000);

  TKeywordMemo few(nullptr), many(nullptr);
  AddKeywords(few, words, 100);
  AddKeywords(many, words, 10000);
  for (TKeywordMemo* memo : {&few, &many}) memo->SetText(Text(words, 100000));
  const auto mark = [](TKeywordMemo& memo) {
    memo.ReApplyKeywords();
    memo.Layout().All();
  };
  group.Ratio(
      "marking 100 KB, 10,000 keywords / 100", 3, [&] { mark(few); }, [&] { mark(many); }, 21);
  group.Ratio(
      "adding 10,000 keywords / 1,000", 12, [&] { AddKeywords(few, words, 1000); },
      [&] { AddKeywords(many, words, 10000); }, 21);

  constexpr size_t kPage = 3000;
  TForm small_form, large_form;
  const auto opened = [&](TForm& form, size_t pages) {
    auto* memo = Make<TKeywordMemo>(&form);
    memo->SetBounds(0, 0, 600, 400);
    AddKeywords(*memo, words, 1000);
    memo->SetText(Text(words, pages * kPage));
    form.Show();
    memo->Layout().All();
    memo->SetSelStart(memo->TextLength() / 2);
    memo->ScrollInView();
    testing::ProcessEvents();
    return memo;
  };
  TKeywordMemo *small = opened(small_form, 3), *large = opened(large_form, 300);
  const auto type = [](TKeywordMemo& memo) {
    for (const char c : std::string("some more words ")) {
      memo.SendChar(c);
      memo.Update();
    }
  };
  group.Ratio(
      "a key typed and shown, in 300 pages / in 3", 3, [&] { type(*small); }, [&] { type(*large); }, 9);
  return group.Finish();
}
