#pragma once

namespace quillbox::wp {

// Lets a component stream make the editors and their tools by their class names. Who reads a form calls it.
void RegisterWordProcessorClasses();

}  // namespace quillbox::wp
