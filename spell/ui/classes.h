#pragma once

namespace quillbox::spelling {

// Lets a component stream make the spelling checker, what binds a dialog to it, and its label by their class names.
// Who reads a form calls it.
void RegisterSpellingClasses();

}  // namespace quillbox::spelling
