#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/object.h"

namespace quillbox::spelling {

// A tree of rules that say what a stretch of letters sounds like.
class TReplaceNode : public TObject {
 public:
  struct Rule {
    std::string replacement;
    int consumed;  // the rest of the source only had to follow
  };
  virtual void AddRule(std::string_view source, std::string_view replacement, int consumed);
  virtual const Rule* Match(std::string_view text) const;  // the longest rule that `text` begins with, or null
  virtual void Clear();                                    // all but its own rule

 private:
  std::optional<Rule> rule_;
  std::array<std::uint16_t, 256> child_of_{};  // from 1; 0: none
  std::vector<std::unique_ptr<TReplaceNode>> children_;
};

// Gives words that sound alike the same short code.
class TPhoneticsMap : public TReplaceNode {
 public:
  int GetLanguage() const { return language_; }
  virtual void SetLanguage(int language);
  int GetDepth() const { return depth_; }  // so many first letters stay as they are
  virtual void SetDepth(int depth);
  bool RemoveDuplicates = true;
  int CodeLimit = 6;
  int Divisor = 2;
  int MaxDistance = 4;

  virtual std::string GetPhoneticCode(std::string_view word) const;
  virtual bool WithinDistance(std::string_view word, int distance) const;

 private:
  int language_ = -1;
  int depth_ = 2;
};

// The code is the beginning itself: with it a dictionary lists all words that begin alike.
class TPrefixMap : public TPhoneticsMap {
 public:
  std::string GetPhoneticCode(std::string_view word) const override;
};

}  // namespace quillbox::spelling
