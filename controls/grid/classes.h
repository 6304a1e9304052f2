#pragma once

namespace quillbox {

// Lets a component stream make the grid, what it refers to and the entry controls by their class names. Who reads
// a form calls it.
void RegisterGridClasses();

}  // namespace quillbox
