#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/object.h"
#include "spell/dictionary_format.h"

namespace quillbox {

namespace spelling {
class TPhoneticsMap;
}

// Reads a compiled word list. Words are compared byte by byte: upper and lower case
// are the caller's business. Nothing is loaded: the file is mapped at the first
// lookup and released by SetActive(false).
class TMainDictionary : public TObject {
 public:
  TMainDictionary() = default;
  ~TMainDictionary() override;

  // Succeeded when FileName() equals `name` afterwards. A missing or foreign file
  // leaves the list as it was; a header whose sums leave 32 bits raises EMathError.
  void LoadFromFile(const std::string& name);
  void SetActive(bool active);
  bool WordExists(std::string_view word);
  // Adds the words that share the first letters of `word` and its code, until the list holds 501.
  void GetPhoneticSuggestions(std::string_view word, const spelling::TPhoneticsMap& map,
                              std::vector<std::string>& list);
  void GetWordsWithOtherAccents(std::string_view word, std::vector<std::string>& list);

  const std::string& FileName() const { return file_name_; }
  bool Active() const { return view_ != nullptr; }
  const std::string& Title() const { return header_.title; }
  std::int32_t Language() const { return header_.language; }
  std::int32_t WordCount() const { return header_.word_count; }
  std::int32_t NodeCount() const { return static_cast<std::int32_t>(header_.node_count); }

  // How often the list knew a word; whoever asks several lists counts it, to ask the
  // most successful one first.
  int WordsFound() const { return words_found_; }
  void IncrementWordsFound() { ++words_found_; }

 private:
  class SoundWalk;
  class AccentWalk;
  struct Header {
    std::string title;
    std::int32_t language = 0;
    std::int32_t word_count = 0;
    std::uint32_t node_count = 0;
    std::array<std::uint32_t, adm::kLevels + 1> offset{};  // where each level starts, and where the last ends
    std::array<std::uint32_t, adm::kLevels + 1> first{};   // the number of each level's first node
  };
  struct Node {
    std::uint32_t entry = 0;
    std::string_view run;
    char Letter() const { return static_cast<char>(entry & 0xFF); }
    std::uint32_t Link() const { return entry >> adm::kLinkShift & adm::kNoLink; }
  };
  // `count` references from `link` in the link area; a single child is `link` itself.
  struct Children {
    std::uint32_t count = 0;
    std::uint32_t link = 0;
  };
  static bool ReadHeader(const std::string& name, Header& header);
  bool Map();
  // False for whatever a damaged file points to outside itself.
  bool GetNode(std::uint32_t number, Node& node) const;
  bool ReadReference(std::uint32_t& position, std::uint32_t& number) const;
  bool FindChild(Children children, char letter, Node& node) const;
  Children ChildrenOf(const Node& node) const;

  std::string file_name_;
  Header header_;
  int words_found_ = 0;

  const unsigned char* view_ = nullptr;  // the mapped file
  size_t size_ = 0;
  const unsigned char* links_ = nullptr;
  std::uint32_t links_size_ = 0;
  const unsigned char* first_letters_ = nullptr;
};

}  // namespace quillbox
