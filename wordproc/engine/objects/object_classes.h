#pragma once

namespace quillbox::wp {

// Makes pictures, shapes and the controls of forms known to readers and object streams, together
// with the formats. Every editing engine calls it; a second call does nothing.
void RegisterObjectClasses();

}  // namespace quillbox::wp
