// Reads a damaged user dictionary, changes it, and expects to read back what it wrote.

#include <cstdint>
#include <cstdlib>

#include "spell/user/word_table.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace quillbox::spelling;
  std::optional<WordTable> table = WordTable::FromBytes({reinterpret_cast<const char*>(data), size});
  if (!table) return 0;
  for (const EntryKind kind : {EntryKind::Ignore, EntryKind::Exclude, EntryKind::AutoCorrect})
    if (const std::optional<Entry> entry = table->At(kind, 0)) table->RemoveEntry(kind, std::string(entry->word));
  const bool added = table->AddEntry(EntryKind::AutoCorrect, "nwe", "new");
  const std::optional<WordTable> again = WordTable::FromBytes(table->ToBytes());
  if (!again || (added && !again->FindEntry("nwe"))) std::abort();
  return 0;
}
