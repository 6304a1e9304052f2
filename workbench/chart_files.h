#pragma once

#include <string>

#include "charting/engine/chart.h"
#include "platform/ui/menus.h"
#include "workbench/workbench.h"

// Charts on their way to files, paper, the clipboard and the chart editor.
namespace quillbox::workbench {

// Asks for name and type: a picture, or the program's own chart file with its data, which can be edited again.
// `file` is offered, with the type that it has, and is then the chosen one; `display` tells it. False: nothing was
// saved.
bool SaveChartToDisk(Workbench& workbench, chart::TChart& chart, PassDisplay& display, std::string& file);
// The same, with the chart file as the only type.
bool SaveChartFile(Workbench& workbench, chart::TChart& chart, PassDisplay& display, std::string& file);
bool IsChartFile(const std::string& file);

// Sets the chart up to fill the sheet, with finer texts and lines than on the screen.
void SetUpChartPrinting(chart::TChart& chart);
// That, and the print preview, which proposes a PDF file of that name beside the data.
void PreviewChart(Workbench& workbench, chart::TChart& chart, const std::string& proposal = "Chart");

// A new picture begins with the line that says what narrows its cases, also where the one before had it hidden.
void NameCases(chart::TChart& chart, const study::Origin& origin);

// "Copy as bitmap" and the other, for as long as the chart lives.
TPopupMenu* MakeChartCopyMenu(chart::TChart& chart, const std::string& metafile_caption = "Copy as Metafile");
void PopUpBelow(TPopupMenu& menu, const TControl& button);

// The one place from which the program's windows open the chart editor. Without a title it is the
// whole editor; with one it goes by that name and lacks the pages for paging, export, tools and print preview.
void OpenChartEditor(chart::TChart& chart, const std::string& title = {});

}  // namespace quillbox::workbench
