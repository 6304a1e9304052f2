#pragma once

namespace quillbox::el {

// Lets a component stream make the library's components by their names.
void RegisterElClasses();

}  // namespace quillbox::el
