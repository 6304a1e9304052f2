#include "spell/main_dictionary.h"

#include <gtest/gtest.h>

#include <set>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "spell/dictionary_compiler.h"

namespace quillbox {
namespace {

std::string Save(const std::string& bytes) {
  const std::string name = TempFileName("words", ".adm");
  SaveFile(name, bytes);
  return name;
}

// Every word and every prefix, extension and near miss of it, checked against a set.
void ExpectSameWords(TMainDictionary& dictionary, const std::set<std::string>& words) {
  for (const std::string& word : words) {
    for (size_t length = 0; length <= word.size(); ++length) {
      const std::string prefix = word.substr(0, length);
      ASSERT_EQ(dictionary.WordExists(prefix), words.contains(prefix)) << prefix;
      ASSERT_EQ(dictionary.WordExists(prefix + "e"), words.contains(prefix + "e")) << prefix + "e";
    }
  }
}

TEST(MainDictionaryTest, KnowsExactlyTheWordsOfItsList) {
  const std::set<std::string> cases[] = {
      {"a"},
      {"a", "I", "ab", "incomprehensibilities"},  // runs over several levels; a single child
      {"station", "nation", "stationary", "cat", "cats", "Cat", "\xE9t\xE9", "\xFF\xFF\xFF"},
      {"xa", "xb", "xc", "xd", "xe", "xf", "xg"},        // seven children: the count in the code
      {"xa", "xb", "xc", "xd", "xe", "xf", "xg", "xh"},  // eight: a count byte
      {"pxa", "pxb", "pxc", "pxd", "pxe", "pxf", "pxg", "pxh", "px"},
  };
  for (const auto& words : cases) {
    TMainDictionary dictionary;
    dictionary.LoadFromFile(Save(CompileDictionary({words.begin(), words.end()}, {"Some \xE9t\xE9 words", 1036})));
    EXPECT_EQ(dictionary.Title(), "Some \xE9t\xE9 words");
    EXPECT_EQ(dictionary.Language(), 1036);
    EXPECT_EQ(dictionary.WordCount(), static_cast<int>(words.size()));
    EXPECT_FALSE(dictionary.Active());
    ExpectSameWords(dictionary, words);
    EXPECT_TRUE(dictionary.Active());
  }
}

// Endings that no two words share keep the graph from folding up, so that the list
// needs the long form of references.
TEST(MainDictionaryTest, ReadsBothFormsOfReferences) {
  for (const int count : {5000, 80000}) {
    RandomGenerator random(7);
    std::set<std::string> words;
    while (static_cast<int>(words.size()) < count) {
      std::string word;
      for (int length = 3 + random.Next(12); length > 0; --length) word += static_cast<char>('a' + random.Next(9));
      words.insert(word);
    }
    TMainDictionary dictionary;
    dictionary.LoadFromFile(Save(CompileDictionary({words.begin(), words.end()}, {})));
    EXPECT_EQ(dictionary.NodeCount() > 65534, count == 80000) << dictionary.NodeCount();
    ExpectSameWords(dictionary, words);
  }
}

TEST(MainDictionaryTest, KeepsItsListWhenAnotherFileIsNone) {
  const std::string good = CompileDictionary({"cat"}, {"Good"});
  std::string foreign = good;
  foreign[3] = 1;
  const std::string name = Save(good);
  TMainDictionary dictionary;
  EXPECT_FALSE(dictionary.WordExists("cat"));
  dictionary.LoadFromFile(name);
  ASSERT_TRUE(dictionary.WordExists("cat"));
  for (const std::string& bad : {foreign, good.substr(0, 1024), std::string()}) {
    dictionary.LoadFromFile(Save(bad));
    EXPECT_EQ(dictionary.FileName(), name);
    EXPECT_FALSE(dictionary.Active());
    EXPECT_TRUE(dictionary.WordExists("cat"));
  }
  dictionary.LoadFromFile(name + ".missing");
  EXPECT_TRUE(dictionary.Active());

  std::string huge = good;
  huge[1027 + 2 * 4 + 12 + 3] = 0x7F;  // the count of level 0
  EXPECT_THROW(dictionary.LoadFromFile(Save(huge)), EMathError);
  EXPECT_TRUE(dictionary.WordExists("cat"));

  // An active list goes on with the new file at once.
  dictionary.LoadFromFile(Save(CompileDictionary({"dog"}, {})));
  EXPECT_TRUE(dictionary.Active());
  EXPECT_TRUE(dictionary.WordExists("dog"));
  EXPECT_FALSE(dictionary.WordExists("cat"));
}

TEST(MainDictionaryTest, SurvivesDamagedFiles) {
  std::vector<std::string> words;
  for (char a = 'a'; a <= 'z'; ++a) {
    for (char b = 'a'; b <= 'z'; ++b) words.push_back({a, b, 'x', 'y', a, b, 's'});
  }
  const std::string good = CompileDictionary(words, {});
  RandomGenerator random(11);
  int opened = 0;
  for (int round = 0; round < 200; ++round) {
    std::string bad = good;
    if (round % 4 == 0) {
      bad.resize(1025 + random.Next(static_cast<int>(good.size()) - 1025));
    } else {
      for (int i = 0; i < 40; ++i) {
        bad[1024 + random.Next(static_cast<int>(good.size()) - 2048)] = static_cast<char>(random.Next(256));
      }
      // Half of them keep a sound header, so that the damage reaches the lookups.
      if (round % 2) bad.replace(1024, 51, good, 1024, 51);
    }
    TMainDictionary dictionary;
    try {
      dictionary.LoadFromFile(Save(bad));
    } catch (const EMathError&) {
    }
    for (const std::string& word : words) dictionary.WordExists(word);
    opened += dictionary.Active();
  }
  EXPECT_GT(opened, 50);
}

}  // namespace
}  // namespace quillbox
