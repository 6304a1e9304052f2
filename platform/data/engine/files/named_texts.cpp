#include "platform/data/engine/files/named_texts.h"

#include <algorithm>

#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/engine_progress.h"

namespace quillbox {

namespace {

[[noreturn]] void NotItsOwn(const std::string& memo_file) {
  throw EngineError(
      kAdsFileDamaged,
      "The memo file \"" + memo_file +
          "\" does not belong to its table as it is now: texts would stand beside other cases or be "
          "missing.\r\n\r\n"
          "Two files that were saved together belong together. Put the memo file that was saved with this table "
          "beside it, or take both from one backup. If somebody has sent you the table, ask for its memo file "
          "too.\r\n\r\n"
          "If there is no other, open the table in LibreOffice Calc, look whether each text stands beside its "
          "case, and save it there under another name. Quillbox opens what you have saved.");
}

}  // namespace

void NamedTexts::Add(std::uint32_t block) {
  if (block == 0) {
    ++empty_at_end_;
  } else {
    blocks_.push_back(block);
    empty_at_end_ = 0;
  }
}

std::uint32_t NamedTexts::CountLost(MemoFile& memos, bool table_of_spreadsheet) {
  const bool in_turn = std::ranges::is_sorted(blocks_);
  if (!in_turn) std::ranges::sort(blocks_);
  const auto count = static_cast<std::uint32_t>(blocks_.size());
  std::uint32_t lost = 0;
  std::uint64_t behind = 1;  // the text before
  bool without_gaps = true;
  for (std::uint32_t i = 0; i < count; ++i) {
    TellOfRecord(i + 1, count);
    const std::uint32_t block = blocks_[i];
    if (i > 0 && block == blocks_[i - 1]) continue;  // some programs copy a record with the place of its text
    if (block < behind || !memos.MayBegin(block)) NotItsOwn(memos.Name());
    without_gaps = without_gaps && block == behind;
    try {
      behind = memos.BlockBehindText(block);
    } catch (const EngineError&) {
      ++lost;
    }
  }
  const bool written_at_once = table_of_spreadsheet && memos.IsOfSpreadsheet() && in_turn && without_gaps;
  if (written_at_once && lost == 0 && !AreAll(memos, behind)) NotItsOwn(memos.Name());
  return lost;
}

// A spreadsheet writes both files anew, so no text lies behind those of the records. But where a database program
// has emptied the last answers since, their texts are still there.
bool NamedTexts::AreAll(MemoFile& memos, std::uint64_t behind) const {
  std::uint32_t others = 0;
  for (; behind < memos.FreeBlock() && others <= empty_at_end_; ++others)
    behind = memos.BlockBehindText(static_cast<std::uint32_t>(behind));
  return others <= empty_at_end_;
}

}  // namespace quillbox
