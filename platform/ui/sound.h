#pragma once

#include <functional>
#include <string>

namespace quillbox {

// Hands a sound file to the desktop's player. False without a player or without the file.
bool PlaySound(const std::string& file_name, bool wait = false);
// In place of the player, for tests; empty: the real one.
void SetSoundHandler(std::function<void(const std::string& file_name)> handler);

}  // namespace quillbox
