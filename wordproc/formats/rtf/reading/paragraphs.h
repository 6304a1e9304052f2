#pragma once

#include "wordproc/formats/rtf/reading/reading.h"

namespace quillbox::wp::rtf {

// Paragraph words and paragraph ends. A paragraph takes the format that holds at its end; the
// last one, which has no end, that of the last group with a say in it.
class Paragraphs {
 public:
  explicit Paragraphs(Reading& reading);

  void Apply(const Command& command);
  void BeforeGroupEnd();
  void HoldFormat();  // of the current paragraph, which was named in a group that is closed
  void End();         // and begin the next one
  void Close();       // the last one of a text
  void ApplySelectionMarker();

 private:
  void ApplyToCurrent(const Command& command);
  void Reset();
  void AddTabStop(int position);
  void StoreLineEnd(int height);
  void MarkSelection(int offset);
  void TakeFormat();

  Reading& reading_;
  const TWPRTFTextStyle* style_ = nullptr;  // of the current paragraph
  TabKind tab_kind_ = TabKind::Left;
  bool tabs_received_ = false;
  std::vector<StoredLine> stored_lines_;
  TextPos selection_start_, selection_end_;
  int selected_cells_ = 0;
};

}  // namespace quillbox::wp::rtf
