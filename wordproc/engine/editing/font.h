#pragma once

#include <string>

#include "platform/base/colors.h"
#include "platform/base/object.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/text/char_attr.h"

namespace quillbox::wp {

class TWPRTFText;
class TWPRTFTextPaint;

// A font by name and colours rather than by the slots of a document; at first Arial 11 without
// colours (clNone). One that is linked to an engine shows its writing attribute, and what is set
// goes to that and to the selection.
class TWPFont : public TPersistent {
 public:
  TWPFont() = default;
  explicit TWPFont(TWPRTFTextPaint& linked) : engine_(&linked) {}
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;  // these two: a TWPFont or a TFont
  void AssignTo(TPersistent& target) const override;

  std::string GetName() const;
  void SetName(const std::string& name);
  int GetSize() const;  // points
  void SetSize(int size);
  WrtStyle GetStyle() const;
  void SetStyle(WrtStyle style);
  TColor GetColor() const;
  void SetColor(TColor color);
  TColor GetBKColor() const;
  void SetBKColor(TColor color);
  bool UseBKColor = false;
  int Charset = kNoCharset;

  TWPCharAttrRecord ToAttr(TWPRTFText& text) const;  // its font and colours enter the tables

 private:
  TWPCharAttrRecord StoredAttr(TWPRTFText& text) const;
  void Apply(AttrChange change);

  TWPRTFTextPaint* engine_ = nullptr;
  std::string name_ = "Arial";
  int size_ = 11;
  WrtStyle style_;
  TColor color_ = clNone;
  TColor background_ = clNone;
};

}  // namespace quillbox::wp
