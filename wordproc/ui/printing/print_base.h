#pragma once

#include <memory>

#include "wordproc/ui/base/edit_class.h"
#include "wordproc/ui/printing/printer_engine.h"
#include "wordproc/ui/printing/range_renderer.h"

namespace quillbox::wp {

// The layer of an editor that owns its engine and prints it.
class TWPCustomRtfEditPrint : public TWPCustomRtfEditClass {
 public:
  explicit TWPCustomRtfEditPrint(TComponent* owner);
  ~TWPCustomRtfEditPrint() override;

  TWPRTFTextInput& Engine() const final { return *engine_; }
  TTextHeader& GetHeader() const final;

  TWPPrinterEngine& PrintParameter() { return printing_; }  // with PrintHeader and PrintFooter
  TWPPaperDefinitionCollection& PaperDefs() { return printing_.PaperDefs; }

  static constexpr int kAllPages = TWPPrinterEngine::kLastPage;
  void Print() { PrintPages(0, kAllPages); }
  // From 1; 0 is the first too. `sets`: collated copies.
  void PrintPages(int from, int to, int sets = 1);

  virtual int RenderRange(TCanvas* canvas, const TRect& area, int start_line, RenderMode mode) {
    return renderer_.RenderRange(canvas, area, start_line, mode);
  }
  int RenderedBottom() const { return renderer_.LastBottom(); }

 private:
  std::unique_ptr<TWPRTFTextInput> engine_;
  TWPPrinterEngine printing_;
  RangeRenderer renderer_;
};

}  // namespace quillbox::wp
