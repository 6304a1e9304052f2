#pragma once

#include <string>

#include "platform/base/ini_files.h"
#include "platform/ui/forms.h"
#include "study/options_file.h"

// What the program remembers for all studies. What belongs to one is in Study::Settings().
namespace quillbox::workbench {

// Quillbox.ini, where windows keep their looks: TIniFile ini(ProgramIniPath());
using study::ProgramIniPath;

// Quillbox.CFG, the file for stores of window state.
std::string WindowStatePath();

// A switch of the store Quillbox4.INI, by which an installation offers or hides a feature.
bool FeatureIsOn(const std::string& name, bool fallback);

// A window comes back where it was closed; `key` names it: "Main window", "Dendrogram".
void SaveWindowPosition(const TForm& form, const std::string& key);
bool RestoreWindowPosition(TForm& form, const std::string& key);  // false: none is stored
// The same for a window that keeps it with its other settings.
void SaveWindowPosition(const TForm& form, TIniFile& file, const std::string& section, const std::string& key);
bool RestoreWindowPosition(TForm& form, const TIniFile& file, const std::string& section, const std::string& key);

}  // namespace quillbox::workbench
