#pragma once

namespace quillbox {

// Lets streams make the entry controls by their class names. For the start of a program;
// calling it again changes nothing.
void RegisterEntryClasses();

}  // namespace quillbox
