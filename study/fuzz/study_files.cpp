// The text files beside a data file: the same bytes are read as options, variables, labels,
// dictionary and exclusion list, and a dictionary must come back from its file as it was.
#include <cstdlib>

#include "engine/memo_reader.h"
#include "platform/base/files.h"
#include "study/data/data_file.h"
#include "study/options.h"
#include "study/words/word_file.h"

using namespace quillbox;
using namespace quillbox::study;

namespace {

void ReadAsWordFile(WordFile::Kind kind, const std::string& name) {
  WordFile file(kind);
  try {
    file.Open(name);
  } catch (const Exception&) {
    return;
  }
  if (file.Edited() || file.ChangedOutside()) std::abort();
  file.SetUnchecked(file.Lines());
  const std::vector<std::string> lines = file.Lines();
  file.Reload();
  if (file.Lines() != lines) std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view bytes(reinterpret_cast<const char*>(data), size);
  const std::string name = JoinPath(TempFolder(), "study.dbf");
  SetFolders({TempFolder(), TempFolder(), TempFolder()});
  for (const char* extension : {".OPT", ".STR", ".VLB", ".CAT", ".SUB"})
    TFileStream(ChangeFileExt(name, extension), FileMode::Create).WriteText(bytes);

  ReadOptions(OptionsFile(name));
  VariableDictionary variables;
  variables.Load(name);
  variables.IsMissing(variables.GetValueLabel("1", "SEX"), "SEX");
  MemoReader().Text(bytes);
  ReadAsWordFile(WordFile::Kind::Dictionary, ChangeFileExt(name, ".CAT"));
  ReadAsWordFile(WordFile::Kind::Dictionary, ChangeFileExt(name, ".SUB"));
  ReadAsWordFile(WordFile::Kind::ExclusionList, ChangeFileExt(name, ".CAT"));
  return 0;
}
