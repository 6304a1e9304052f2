#pragma once

namespace quillbox {

// Lets a component stream make the standard controls that publish their properties. Who reads
// a form calls it; the program reads nothing but its own files, and does not.
void RegisterStandardClasses();

}  // namespace quillbox
