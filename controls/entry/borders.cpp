#include "controls/entry/borders.h"

#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TOvcBorder::Info() {
  static const ClassInfo info =
      ClassTable<TOvcBorder>("TOvcBorder", TPersistent::Info())
          .Enumeration("BorderStyle", {"bpsSolid"}, &TOvcBorder::GetBorderStyle, &TOvcBorder::SetBorderStyle,
                       bpsSolid)
          .Property("Enabled", &TOvcBorder::GetEnabled, &TOvcBorder::SetEnabled, false)
          .Property("PenColor", &TOvcBorder::GetPenColor, &TOvcBorder::SetPenColor, std::int64_t{clBlack})
          .Enumeration("PenStyle",
                       {"psSolid", "psDash", "psDot", "psDashDot", "psDashDotDot", "psClear", "psInsideFrame",
                        "psSmallDots"},
                       &TOvcBorder::GetPenStyle, &TOvcBorder::SetPenStyle, psSolid)
          .Property("PenWidth", &TOvcBorder::GetPenWidth, &TOvcBorder::SetPenWidth, std::int64_t{2});
  return info;
}
const ClassInfo& TOvcBorder::Class() const { return Info(); }

void TOvcBorder::Assign(const TPersistent& source) {
  if (dynamic_cast<const TOvcBorder*>(&source))
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

const ClassInfo& TOvcBorders::Info() {
  static const ClassInfo info = ClassTable<TOvcBorders>("TOvcBorders", TPersistent::Info())
                                    .Object("LeftBorder", &TOvcBorders::LeftBorder)
                                    .Object("RightBorder", &TOvcBorders::RightBorder)
                                    .Object("TopBorder", &TOvcBorders::TopBorder)
                                    .Object("BottomBorder", &TOvcBorders::BottomBorder);
  return info;
}
const ClassInfo& TOvcBorders::Class() const { return Info(); }

void TOvcBorders::Assign(const TPersistent& source) {
  if (dynamic_cast<const TOvcBorders*>(&source))
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

}  // namespace quillbox
