#include "wordproc/engine/editing/steps.h"

#include "platform/base/unicode.h"

namespace quillbox::wp {
namespace {

bool PartsAPair(TextPos place) {
  return IsHighSurrogate(place.par->CharAt(place.offset - 1)) && IsLowSurrogate(place.par->CharAt(place.offset));
}

}  // namespace

bool StepForward(TextPos& place) {
  if (IsTextEnd(place)) return false;
  place = IsParEnd(place) ? TextPos{place.par->Next(), 0} : TextPos{place.par, place.offset + 1};
  if (PartsAPair(place)) ++place.offset;
  return true;
}

bool StepBack(TextPos& place) {
  if (IsTextStart(place)) return false;
  place = place.offset == 0 ? EndOf(*place.par->Prev()) : TextPos{place.par, place.offset - 1};
  if (PartsAPair(place)) --place.offset;
  return true;
}

TWPParRecord* DisplayableNeighbour(const TWPParRecord& par, bool forward) {
  TWPParRecord* neighbour = forward ? par.Next() : par.Prev();
  while (neighbour && !neighbour->IsDisplayable()) neighbour = forward ? neighbour->Next() : neighbour->Prev();
  return neighbour;
}

}  // namespace quillbox::wp
