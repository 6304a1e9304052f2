#include "wordproc/ui/printing/paper_definitions.h"

#include <cstdlib>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "wordproc/document/text/header.h"
#include "wordproc/ui/printing/printer_engine.h"
#include "wordproc/ui/printing/printer_wrapper.h"

namespace quillbox::wp {
namespace {

constexpr int kSameSizeTwips = 14;
constexpr double kCmPerTenthMillimetre = 0.01;

}  // namespace

const ClassInfo& TWPPaperDefinition::Info() {
  using P = TWPPaperDefinition;
  static const ClassInfo info = ClassTable<P>("TWPPaperDefinition", TCollectionItem::Info())
                                    .Field("Name", &P::Name)
                                    .Field("DisplayName", &P::DisplayName)
                                    .Field("Width", &P::Width)
                                    .Field("Height", &P::Height)
                                    .Field("Locked", &P::Locked)
                                    .Field("DEFCode", &P::DEFCode);
  return info;
}

int TWPPaperDefinition::ComparePaperSize(int width, int height) const {
  if (std::abs(Width - width) < kSameSizeTwips && std::abs(Height - height) < kSameSizeTwips) return 0;
  return Width < width || Height < height ? -1 : 1;
}

std::string TWPPaperDefinition::GetDisplayName() const {
  return Format("%s=%s: %d X %d", {Name, DisplayName, Width, Height});
}

int TWPPaperDefinitionCollection::IndexOfCode(int code) const {
  int index = Count() - 1;
  while (index >= 0 && Items(index).DEFCode != code) --index;
  return index;
}

int TWPPaperDefinitionCollection::IndexOfSize(int width, int height) const {
  int index = Count() - 1;
  while (index >= 0 && Items(index).ComparePaperSize(width, height) != 0) --index;
  return index;
}

void TWPPaperDefinitionCollection::LoadPaperList(bool from_printer) {
  RemoveIf([](const TWPPaperDefinition& paper) { return !paper.Locked; });
  if (from_printer && !owner_.GetPrintOptions().Has(wpDontReadPapernamesFromPrinter)) AddPrinterPapers();
  if (Count() > 0) return;
  for (const TWPPageSettings size : {wp_Letter, wp_Legal, wp_Executive, wp_DinA3, wp_DinA4, wp_DinA5, wp_DinA6}) {
    const TWPPageDef& paper = PageDefOf(size);
    Add({"", std::string(paper.Name), paper.WidthTW(), paper.HeightTW(), paper.PaperNumber, false});
  }
}

void TWPPaperDefinitionCollection::AddPrinterPapers() {
  try {
    if (!GlobalPrinterWrapper().GetPrinter()) return;
    for (const TPaper& paper : GlobalPrinterWrapper().GetPapers()) {
      Add({"", paper.name, CmToTwips(paper.size.cx * kCmPerTenthMillimetre),
           CmToTwips(paper.size.cy * kCmPerTenthMillimetre), paper.code, false});
    }
  } catch (const Exception&) {
    return;  // a printer that cannot be reached has no papers
  }
}

}  // namespace quillbox::wp
