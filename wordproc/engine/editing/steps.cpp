#include "wordproc/engine/editing/steps.h"

namespace quillbox::wp {
namespace {

bool PartsAPair(TextPos place) {
  const auto is_half = [](char16_t c, char16_t first) { return (c & 0xFC00) == first; };
  return is_half(place.par->CharAt(place.offset - 1), 0xD800) && is_half(place.par->CharAt(place.offset), 0xDC00);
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
