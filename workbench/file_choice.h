#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/ui/dialogs.h"

namespace quillbox::workbench {

struct FileKind {
  std::string description;
  std::vector<std::string> extensions;  // with the dot; the first one is proposed
};

struct ChosenFile {
  std::string name;
  size_t kind;  // its place in the list
};

// Runs the dialog with a filter for each kind.
std::optional<ChosenFile> ChooseFileAndKind(TSaveDialog& dialog, const std::vector<FileKind>& kinds);

}  // namespace quillbox::workbench
