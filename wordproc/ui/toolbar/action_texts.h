#pragma once

#include <string>

namespace quillbox::wp {

// The caption and hint of an editor's action. False, and both empty, for an unknown one.
bool WPGetActionText(int group, int number, std::string& caption, std::string& hint);

// Through the hooks of WPLocalization(), under "WPAction/" and the action's name.
void WPSaveActionTexts();
void WPLoadActionTexts();

}  // namespace quillbox::wp
