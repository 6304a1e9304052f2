#include "controls/memo/marks/start_stop_keys.h"

#include <algorithm>
#include <utility>

#include "controls/memo/text/memo_text.h"
#include "platform/base/filer.h"

namespace quillbox::memo {

int TStartStopKeyList::AddStartStopKey(const std::string& start_key, const std::string& stop_key, unsigned options,
                                       unsigned style, int context, int cursor, TColor background,
                                       TColor text_color, bool ends_with_paragraph) {
  const RuleInfo info{options, style, context, cursor, background, text_color};
  return Add({info, start_key, stop_key, {}, {}, ends_with_paragraph});
}

int TStartStopKeyList::Add(StartStopInfo key) {
  if (Count() + kStartStopBase >= 0) throw EListError("Too many start and stop keys");
  const bool match_case = (key.options & kMatchCase) != 0;
  key.prepared_start = match_case ? key.start_key : ToUpper(key.start_key, upper_case_);
  key.prepared_stop = match_case ? key.stop_key : ToUpper(key.stop_key, upper_case_);
  const auto earlier = std::find_if(keys_.begin(), keys_.end(), [&](const StartStopInfo& other) {
    return other.options == key.options && other.prepared_start == key.prepared_start;
  });
  key.continues = earlier != keys_.end() ? static_cast<int>(earlier - keys_.begin()) : -1;
  keys_.push_back(std::move(key));
  return Count() - 1;
}

const StartStopInfo& TStartStopKeyList::Get(int index) const {
  if (index < 0 || index >= Count()) RaiseIndexError();
  return keys_[index];
}

void TStartStopKeyList::SetUpperCaseType(TpmUpperCase how) {
  upper_case_ = how;
  for (StartStopInfo& key : std::exchange(keys_, {})) Add(std::move(key));
}

void TStartStopKeyList::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TStartStopKeyList*>(&source);
  if (!other) return TPersistent::Assign(source);
  keys_ = other->keys_;
  SetUpperCaseType(upper_case_);
}

void TStartStopKeyList::DefineProperties(TFiler& filer) {
  const auto read = [this](TReader& reader) {
    Clear();
    reader.ReadListBegin();
    while (!reader.EndOfList()) {
      const std::string start_key = reader.ReadString();
      const std::string stop_key = reader.ReadString();
      Add({RuleInfo::Read(reader), start_key, stop_key, {}, {}, reader.ReadBoolean()});
    }
    reader.ReadListEnd();
  };
  const auto write = [this](TWriter& writer) {
    writer.WriteListBegin();
    for (const StartStopInfo& key : keys_) {
      writer.WriteString(key.prepared_start);
      writer.WriteString(key.prepared_stop);
      key.Write(writer);
      writer.WriteBoolean(key.ends_with_paragraph);
    }
    writer.WriteListEnd();
  };
  filer.DefineProperty("Keys", read, write, !keys_.empty());
}

bool TStartStopKeyList::Matches(const StartStopInfo& key, std::string_view prepared, std::string_view text,
                                size_t at, const SeparatorSet& separators) const {
  if (prepared.empty() || prepared.size() > text.size() - at) return false;
  const auto same = [&](char wanted, char c) {
    return wanted == (key.options & kMatchCase ? c : ToUpper(c, upper_case_));
  };
  if (!std::equal(prepared.begin(), prepared.end(), text.begin() + at, same)) return false;
  if (!(key.options & kWholeWord)) return true;
  return (separators.Contains(prepared.front()) || separators.StandsBefore(text, at)) &&
         (separators.Contains(prepared.back()) || separators.StandsAt(text, at + prepared.size()));
}

std::optional<TStartStopKeyList::Start> TStartStopKeyList::FindStart(std::string_view text, int column,
                                                                     const SeparatorSet& separators) const {
  if (keys_.empty()) return std::nullopt;
  for (; column < std::ssize(text); ++column) {
    for (int i = 0; i < Count(); ++i)
      if (Matches(keys_[i], keys_[i].prepared_start, text, column, separators)) return Start{column, i};
  }
  return std::nullopt;
}

std::optional<int> TStartStopKeyList::FindStop(int key, std::string_view text, int column,
                                               const SeparatorSet& separators) const {
  const StartStopInfo& info = Get(key);
  for (; column < std::ssize(text); ++column) {
    if (Matches(info, info.prepared_stop, text, column, separators))
      return column + static_cast<int>(info.prepared_stop.size());
  }
  return std::nullopt;
}

std::optional<int> TStartStopKeyList::ContinuationOf(int key) const {
  for (int i = key + 1; i < Count(); ++i)
    if (keys_[i].continues == key) return i;
  return std::nullopt;
}

}  // namespace quillbox::memo
