#pragma once

#include "wordproc/document/text/paragraph.h"

// Walking through a text.
namespace quillbox::wp {

// By one character or paragraph end; the halves of a surrogate pair go together. False at the
// text's end or start, where `place` stays.
bool StepForward(TextPos& place);
bool StepBack(TextPos& place);

// The nearest neighbour that is neither hidden nor collapsed; null when there is none.
TWPParRecord* DisplayableNeighbour(const TWPParRecord& par, bool forward);

inline bool IsTextStart(TextPos place) { return place.offset == 0 && !place.par->Prev(); }
inline bool IsParEnd(TextPos place) { return place.offset >= place.par->Length(); }
inline bool IsTextEnd(TextPos place) { return IsParEnd(place) && !place.par->Next(); }

}  // namespace quillbox::wp
