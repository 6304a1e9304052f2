#include "controls/grid/cells/cell_properties.h"

#include "controls/grid/base_grid.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TCellProperties::Info() {
  static const ClassInfo info =
      ClassTable<TCellProperties>("TCellProperties", TPersistent::Info())
          .Field("OwnerCol", &TCellProperties::OwnerCol)
          .Field("OwnerRow", &TCellProperties::OwnerRow)
          .EnumField("BrushStyle", &TCellProperties::BrushStyle, bsDiagCross)
          .Property("BrushColor", &TCellProperties::GetBrushColor, &TCellProperties::SetBrushColor)
          .Field("FontSize", &TCellProperties::FontSize)
          .Field("FontColor", &TCellProperties::FontColor)
          .Field("FontStyle", &TCellProperties::FontStyle)
          .Field("CellSpanY", &TCellProperties::CellSpanY)
          .Field("CellSpanX", &TCellProperties::CellSpanX)
          .Field("BorderWidth", &TCellProperties::BorderWidth)
          .Field("BorderColor", &TCellProperties::BorderColor)
          .EnumField("Alignment", &TCellProperties::Alignment, taCenter)
          .EnumField("VAlignment", &TCellProperties::valignment_, vtaBottom)
          .Property("WordWrap", &TCellProperties::GetWordWrap, &TCellProperties::SetWordWrap)
          .Field("IsBaseCell", &TCellProperties::IsBaseCell)
          .Field("NodeLevel", &TCellProperties::NodeLevel)
          .EnumField("Editor", &TCellProperties::Editor, edRichEdit)
          .Field("FontName", &TCellProperties::FontName)
          .Field("ReadOnly", &TCellProperties::ReadOnly);
  return info;
}
const ClassInfo& TCellProperties::Class() const { return Info(); }

void TCellProperties::Assign(const TPersistent& source) {
  if (dynamic_cast<const TCellProperties*>(&source))
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

void TCellProperties::Repaint() {
  if (grid_) grid_->RepaintCell(OwnerCol, OwnerRow);
}

void TCellProperties::SetBrushColor(TColor color) {
  brush_color_ = color;
  Repaint();
}

void TCellProperties::SetVAlignment(TVAlignment alignment) {
  valignment_ = alignment;
  Repaint();
}

void TCellProperties::SetWordWrap(bool on) {
  word_wrap_ = on;
  Repaint();
}

}  // namespace quillbox
