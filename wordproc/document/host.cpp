#include "wordproc/document/host.h"

#include "wordproc/document/defs/errors.h"
#include "wordproc/document/defs/messages.h"

namespace quillbox::wp {

std::vector<LineSpan> DocumentHost::LinesOf(const TWPParRecord& par) {
  std::vector<LineSpan> lines;
  int start = 0;
  for (const StoredLine& stored : par.StoredLines) {
    const int end = std::clamp(stored.end, start, par.Length());
    lines.push_back({.start = start, .end = end, .height_twips = stored.height});
    start = end;
  }
  if (lines.empty() || start < par.Length()) lines.push_back({.start = start, .end = par.Length()});
  return lines;
}

int DocumentHost::PageOf(TextPos place) { return place ? place.par->Chain().PageBreaksUpTo(*place.par) : 0; }

int DocumentHost::CountPages(const ParChain& body) { return PageOf(EndOf(*body.Last())) + 1; }

void DocumentHost::CopyObjectToClipboard(TWPObject& object) {
  throw EWPEngineModeError(WPLoadMessage(meNotSupportedError));
}

}  // namespace quillbox::wp
