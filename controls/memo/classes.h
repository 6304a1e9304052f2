#pragma once

namespace quillbox::memo {

// Lets a component stream make the memos and their printer by their class names. Who reads a form calls it.
void RegisterMemoClasses();

}  // namespace quillbox::memo
