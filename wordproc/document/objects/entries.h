#pragma once

#include <string>

#include "wordproc/document/lists/references.h"
#include "wordproc/document/text/paragraph.h"

// What the document does with its reference entries.
namespace quillbox::wp {

// Offers each new object to OnTextObjectCheck, which may replace it.
void InitializeObjects(TWPRTFText& text);

// The picture or text of a linked object, if its file lies in the folder of the document.
void LoadLinkedFile(const TWPRTFText& text, TWPObject& object);

// Stores the size (twips) and has the object laid out and painted again. No undo step.
void SetObjectSize(TWPRTFText& text, TTextObj* entry, int width, int height);

// What is shown for the code whose character stands at `place`; empty for objects.
std::string GetFieldText(TWPRTFText& text, TTextObj* entry, TextPos place);

// Each character with afsIsObject holds one use of its entry.
void AddLineRefs(TWPRTFText& text, const StyledText& content);
void ReleaseLineRefs(TWPRTFText& text, const StyledText& content);

}  // namespace quillbox::wp
