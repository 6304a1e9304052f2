#pragma once

#include <optional>

#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"

namespace quillbox::el {

TCursor LinkCursor();  // the hand over links

// "www..." gains "http://", "ftp..." "ftp://", and a text with an "@" "mailto:".
std::string CompleteURL(const std::string& text);
bool OpenURL(const std::string& text);  // web and mail addresses only

// The picture of a file that has none of its own, in both sizes.
struct TElShellIconCache {
  TElShellIconCache();
  TImageList SmallImages, LargeImages;
};

class TElCustomLabel : public TLabel {
 public:
  using TLabel::TLabel;
  void Loaded() override;
  bool GetShowAccelChar() const { return show_accelerator_; }
  void SetShowAccelChar(bool on);  // off: an "&" is a character like any other

  TSize PreferredSize() override;
  int HeightFor(int width) override;
  void Paint() override;
  bool CMDialogChar(char character) override { return show_accelerator_ && TLabel::CMDialogChar(character); }

 private:
  std::string DrawnText() const;
  bool show_accelerator_ = true;
};

// A label that opens an address. With AutoSize it is as large as its text, unless its parent places it.
class TElURLLabel : public TElCustomLabel {
 public:
  explicit TElURLLabel(TComponent* owner, const std::string& caption = {});
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void GotoURL();
  void CopyURL();

  std::string URL;
  TColor HyperLinkColor = clBlue;  // these two under the pointer
  TFontStyles HyperLinkStyle = fsUnderline;
  bool ShowURLInHint = true;
  bool GetAutoSize() const { return auto_size_; }
  void SetAutoSize(bool on);
  bool GetVisited() const { return visited_; }
  void SetVisited(bool visited);
  TColor GetVisitedColor() const { return visited_color_; }
  void SetVisitedColor(TColor color);

  void SetParent(TWinControl* parent) override;
  void SetBounds(int left, int top, int width, int height) override;
  TSize PreferredSize() override;
  void Click() override;
  void CMMouseEnter() override;
  void CMMouseLeave() override;
  void CMHintShow(THintInfo& info) override;
  bool CMDialogChar(char character) override;
  void WMRButtonUp(TMouseMessage& m) override;

 private:
  struct Look {
    TColor color;
    TFontStyles style;
  };
  std::optional<Look> before_hover_;
  TColor visited_color_ = clBlue;
  bool visited_ = false;
  bool auto_size_ = true;
};

}  // namespace quillbox::el
