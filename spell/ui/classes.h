#pragma once

namespace quillbox::spelling {

// Lets a component stream make the spelling checker and its label by their class names. Who reads a form calls it.
void RegisterSpellingClasses();

}  // namespace quillbox::spelling
