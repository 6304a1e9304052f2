#include "workbench/file_choice.h"

#include "platform/base/numbers.h"

namespace quillbox::workbench {

std::optional<ChosenFile> ChooseFileAndKind(TSaveDialog& dialog, const std::vector<FileKind>& kinds) {
  for (const FileKind& kind : kinds) {
    std::string patterns;
    for (const std::string& extension : kind.extensions) patterns += (patterns.empty() ? "*" : ";*") + extension;
    dialog.Filter += Format(
        "%s%s (*%s)|%s", {dialog.Filter.empty() ? "" : "|", kind.description, kind.extensions.front(), patterns});
  }
  if (!dialog.Execute()) return std::nullopt;
  return ChosenFile{dialog.FileName, static_cast<size_t>(dialog.FilterIndex - 1)};
}

}  // namespace quillbox::workbench
