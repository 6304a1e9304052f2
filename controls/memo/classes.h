#pragma once

namespace quillbox::memo {

// Lets a component stream make the memos by their class names. Who reads a form calls it.
void RegisterMemoClasses();

}  // namespace quillbox::memo
