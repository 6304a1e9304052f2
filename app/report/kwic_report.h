#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "workbench/workbench.h"

namespace quillbox {

// Where the context of a keyword begins and ends in its case, at most: the delimiters
// of the report are those of the list, but for the window of words. `position` and `length` are the keyword's.
struct ReportContext {
  size_t start, end;
};
ReportContext FindReportContext(std::string_view text, size_t position, size_t length,
                                const EngineOptions& options);

// The keyword out of context report: a paragraph for each row.
void ShowKwicReport(workbench::Workbench& workbench, const study::Contexts& contexts);

}  // namespace quillbox
