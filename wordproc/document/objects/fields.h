#pragma once

#include <functional>
#include <string>

#include "wordproc/document/objects/object.h"

namespace quillbox::wp {

enum FieldFrameOption : std::uint8_t { wpfoBox, wpfoCornersLeft, wpfoCornersRight, wpfoBackColor, wpfoFrameColor };
using TWPObjectFieldFrameOpt = EnumSet<FieldFrameOption>;

// A value that is computed when it is shown: page number, date, or what the application supplies.
class TWPObjectField : public TWPObject {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // While `measuring`, page numbers come at their widest.
  virtual std::string GetFieldText(bool measuring);
  int GetNaturalWidth() override;  // -1 unless the application gives bounds
  int GetNaturalHeight() override;

  std::string FieldName;
  std::string FieldMask;  // kept for the application
  std::string BeforeText;
  std::string FieldDefaultValue;
  TWPObjectFieldFrameOpt BoxOpt;
  TColor FrameColor = clBlack;
  TColor BackColor = clBlack;
  int ParNumber = 0;  // of its paragraph, from 0; set by the layer that places it
  bool Measuring = false;
  bool IsPageField = false;  // its text depends on where it stands, and is measured again when that changes
  int BoundsWidth = -1;
  int BoundsHeight = -1;
  int BoundsBase = -1;

 private:
  void AskForBounds();
};

// A framed box that stands for a markup tag.
class TWPTagField : public TWPObjectField {
 public:
  TWPTagField();
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  std::string GetFieldText(bool measuring) override;
  void WriteHTML(TWPCustomTextWriter& writer) override;

  std::string Code;
  std::string Tag;        // shown
  bool IsMarkup = false;  // the code came from a page, and goes into one as it is; never stored
};

// Computes the texts of fields; at first the standard ones.
std::function<std::string(TWPObjectField&)>& WPFieldTextFunc();

}  // namespace quillbox::wp
