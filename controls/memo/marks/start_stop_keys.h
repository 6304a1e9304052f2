#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "controls/memo/marks/rules.h"
#include "platform/base/object.h"

namespace quillbox::memo {

struct StartStopInfo : RuleInfo {
  std::string start_key, stop_key;
  std::string prepared_start, prepared_stop;  // in upper case unless the case must match
  bool ends_with_paragraph = false;
  int continues = -1;  // the first earlier key with the same start; its span goes over into this one's
};

// Pairs of keys whose span, over any number of paragraphs, has a style and colours of its own.
class TStartStopKeyList : public TPersistent {
 public:
  int AddStartStopKey(const std::string& start_key, const std::string& stop_key, unsigned options, unsigned style,
                      int context, int cursor, TColor background, TColor text_color, bool ends_with_paragraph);
  int Count() const { return static_cast<int>(keys_.size()); }
  const StartStopInfo& Get(int index) const;
  void Clear() { keys_.clear(); }
  void SetUpperCaseType(TpmUpperCase how);
  void Assign(const TPersistent& source) override;
  void DefineProperties(TFiler& filer) override;  // "Keys"

  struct Start {
    int column, key;
  };
  // The first start key from `column` on; of several there, the first in the list.
  std::optional<Start> FindStart(std::string_view text, int column, const SeparatorSet& separators) const;
  // The column behind the key's next stop key.
  std::optional<int> FindStop(int key, std::string_view text, int column, const SeparatorSet& separators) const;
  std::optional<int> ContinuationOf(int key) const;

 private:
  int Add(StartStopInfo key);
  bool Matches(const StartStopInfo& key, std::string_view prepared, std::string_view text, size_t at,
               const SeparatorSet& separators) const;

  std::vector<StartStopInfo> keys_;
  TpmUpperCase upper_case_ = pmuAscii;
};

}  // namespace quillbox::memo
