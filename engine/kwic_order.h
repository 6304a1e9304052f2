#pragma once

#include "engine/kwic.h"
#include "platform/base/progress.h"

namespace quillbox {

// Letter case plays no part. Dates follow time, other values are ordered as numbers where they are some:
// missing ones first, other texts last.
//
// It can be stopped: false then, and the rows stand as they stood. They may be
// read while it runs. A short list is always sorted.
bool SortKwicRows(std::vector<KwicRow>& rows, const KwicOrder& order, const CaseSource& cases,
                  const WordRules& rules, TProgress& progress);

}  // namespace quillbox
