#pragma once

#include "platform/ui/std_controls.h"
#include "wordproc/document/text/par_properties.h"

namespace quillbox::wp {

class TTextHeader;
class TWPCustomRichText;
class TWPRTFTextInput;

// A ruler as its editor sees it. The editor writes the fields, calls the setters, and last UpdateMarkers.
class TWPBasicRulerType : public TPanel {
 public:
  explicit TWPBasicRulerType(TComponent* owner) : TPanel(owner) {}

  // An override calls this one, which sets the three references; null clears them, and so does the
  // editor's end.
  virtual void SetEditor(TWPCustomRichText* editor);
  virtual void SetResolution(int pixels_per_inch) = 0;                     // with the zoom
  virtual void SetIndents(int first, int left, int right, int table) = 0;  // twips; the cell's TableNo, or 0
  virtual void SetPageMargins(int left, int right, int top, int bottom) = 0;
  // In the ruler's pixels the text area begins at `start + margin`. `margin` is the part of the
  // paper that is seen before it: 0 unless whole pages are shown.
  virtual void SetOffset(int start, int margin) = 0;
  virtual void UpdateMarkers() = 0;
  virtual void SetPageExtent(int origin, int extent) = 0;  // for an upright ruler: the text area of the page
  virtual void SetNoPageMode(bool on) = 0;

  TWPCustomRichText* Editor = nullptr;
  TWPRTFTextInput* Engine = nullptr;
  TTextHeader* Header = nullptr;
  TabSet Tabs;  // of the cursor's paragraph

  // ---- Pixels of the editor's window, before scrolling ----
  int PageLeft = 0;  // where the text area of the page begins, and its width
  int PagePixelWidth = 0;
  int TextLeft = 0;  // the same, but in a table those of the cursor's cell
  int TextPixelWidth = 0;
  int BandBottom = 0;  // the ruler's own

 protected:
  void Notification(TComponent* component, TOperation operation) override;
};

// A panel beside the editor that follows its text.
class TWPCustomGutter : public TPanel {
 public:
  explicit TWPCustomGutter(TComponent* owner) : TPanel(owner) {}
  virtual void UpdateGutter() = 0;  // the text has changed or scrolled

  TWPCustomRichText* Editor = nullptr;  // the editor sets and clears it
};

}  // namespace quillbox::wp
