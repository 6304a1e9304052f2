#pragma once

namespace quillbox {

class TForm1;

// "Export": asks what to save and in which form, and writes it.
void ExportResults(TForm1& main);

}  // namespace quillbox
