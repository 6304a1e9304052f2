// Loads a damaged state stream into a memo, and goes on to work with it.

#include <cstdint>
#include <cstdlib>

#include "controls/memo/keyword_memo.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox;
  memo::TKeywordMemo memo(nullptr);
  memo.StartStopKeys().AddStartStopKey("{", "}", 0, memo::kItalic, 0, 0, clYellow, clNavy, false);
  memo.Keywords().AddKeyWord("a", 0, memo::kBold, 1, 0, clYellow, clNavy);
  TMemoryStream stream(std::string_view(reinterpret_cast<const char*>(data), size));
  try {
    memo.LoadLayoutFromStream(stream, false);
  } catch (const EStreamError&) {
    return 0;
  }
  memo.SetJustified(true);
  for (int offset = 0; offset < memo.TextLength(); offset += 7) memo.View().PointOf(offset);
  const std::string before = memo.GetText();
  memo.SetSelStart(memo.TextLength() / 2);
  memo.SetSelText("a{\r");
  memo.Layout().All();
  memo.CheckConsistency();
  memo.Undo();
  if (memo.GetText() != before) std::abort();
  return 0;
}
