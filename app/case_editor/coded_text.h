#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox {

// On the clipboard with what was copied from a coded text.
inline constexpr char kCodedTextFormat[] = "Quillbox coded text";

// The editor of a formatted text whose bookmarks are the researcher's coded segments. They have a
// pale ground, and the pointer names their codes. While the text may be changed their marks are
// shown; a mark that is deleted alone takes its code along, so Backspace, Delete and overwriting pass over it.
class CodedText : public wp::TWPRichText {
 public:
  explicit CodedText(TComponent* owner);

  void SetEditable(bool on);
  struct SegmentCount {
    int all = 0, with_text = 0;
  };
  std::map<std::string, SegmentCount> SegmentsByCode() const;
  std::function<std::string(wp::TextPos)> CategoryAt;  // for the hint; empty where there is none
  std::function<bool()> MayCopy;                       // asked before the selection is copied, not when it is cut

  void CopyToClipboard() override;
  void CMHintShow(THintInfo& info) override;

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;

 private:
  struct Mark {
    int position;
    bool opens;
    std::string code;
  };
  std::vector<Mark> Marks() const;  // in the order of the text
  std::string CodesAt(int position) const;
  void PassMarks(bool forward);
};

}  // namespace quillbox
