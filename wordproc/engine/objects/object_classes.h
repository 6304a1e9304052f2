#pragma once

namespace quillbox::wp {

// Makes pictures, shapes and the controls of forms known to readers and object streams, together
// with the formats. Programs call it at their start, and every editing engine makes sure of it.
void RegisterObjectClasses();

}  // namespace quillbox::wp
