#include "gallery/pages.h"
#include "platform/ui/pictures.h"

namespace quillbox {

void AddPicturesPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Glyphs");
  auto* section = AddSection(page, "Glyphs for buttons and menus, by name");
  auto* table = Make<TTable>(section, 6);
  table->Spacing = 12;
  for (const std::string& name : GlyphNames()) {
    auto* row = Make<TRow>(table);
    Make<TImage>(row)->Picture().Assign(NamedGlyph(name));
    Make<TLabel>(row, name);
  }
  auto* sizes = AddSection(page, "Sizes, colours and states");
  auto* row = Make<TRow>(sizes);
  row->Spacing = 14;
  for (const int size : {12, 16, 20, 24, 32, 48}) Make<TImage>(row)->Picture().Assign(NamedGlyph("chart", size));
  for (const TColor color : {clRed, clNavy, clGreen})
    Make<TImage>(row)->Picture().Assign(NamedGlyph("chart", 24, color));
  Make<TImage>(row)->Picture().Assign(NamedGlyph("chart", 24).Greyed());
}

}  // namespace quillbox
