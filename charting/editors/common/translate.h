#pragma once

#include <string>

#include "platform/base/lists.h"
#include "platform/ui/controls.h"

// The captions of the chart dialogs in another language. The table has lines "KEY=Translation", the
// key being an English text in capitals, without its hot-key mark, ellipsis and colon.
namespace quillbox::chart {

void SetPlotTranslationTable(const TStrings* table);  // borrowed; without one, nothing is translated

void PlotTranslateControl(TControl& control);  // and all components that it owns
bool PlotTranslateString(std::string& text, std::string& used_hot_keys);
std::string Translated(std::string text);  // for a caption that is set later
// In the Far East a hot key is written "(&F)" behind the text; the whole group then goes.
std::string PlotStripAmpersand(const std::string& text);

}  // namespace quillbox::chart
