#pragma once

namespace quillbox {

// Lets a component stream make the grid by its class name. Who reads a form calls it.
void RegisterGridClasses();

}  // namespace quillbox
