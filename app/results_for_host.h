#pragma once

#include <string>

namespace quillbox {

class Engine;
class TForm1;

// The figures of the last count, a line each.
std::string StatisticsText(const Engine& engine);

// When the host started the program and words were counted, asks at the end which
// results it gets back and writes them to QUILLBOX.OUT. False: the user wants to stay.
bool OfferResultsToHost(TForm1& main);
// Removes what an earlier run left for the host.
void DeleteOldResults();

}  // namespace quillbox
