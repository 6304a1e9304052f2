#include "platform/data/engine/code_page_map.h"

#include <deque>

namespace quillbox {

CodePageMap::CodePageMap(CodePage file_page, CodePage process_page)
    : file_page_(file_page), process_page_(process_page), same_(file_page == process_page) {
  for (int i = 0; i < 256; ++i) {
    const char byte = static_cast<char>(i);
    const std::string_view letter(&byte, 1);
    const std::string in = FromCodePage(letter, file_page), out = ToCodePage(letter, file_page);
    to_process_[i] = in.size() == 1 ? static_cast<unsigned char>(in[0]) : '?';
    to_file_[i] = out.size() == 1 ? static_cast<unsigned char>(out[0]) : '?';
  }
}

const CodePageMap& CodePageMap::For(std::optional<CodePage> file_page) {
  const CodePage process = ProcessCodePage();
  const CodePage file = file_page.value_or(process);
  static std::deque<CodePageMap> maps;
  for (const CodePageMap& map : maps)
    if (map.file_page_ == file && map.process_page_ == process) return map;
  return maps.emplace_back(file, process);
}

}  // namespace quillbox
