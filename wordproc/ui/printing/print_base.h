#pragma once

#include <memory>

#include "wordproc/ui/base/edit_class.h"

namespace quillbox::wp {

// The layer of an editor that owns its engine and prints it.
class TWPCustomRtfEditPrint : public TWPCustomRtfEditClass {
 public:
  explicit TWPCustomRtfEditPrint(TComponent* owner);
  ~TWPCustomRtfEditPrint() override;

  TWPRTFTextInput& Engine() const final { return *engine_; }
  TTextHeader& GetHeader() const final;

  static constexpr int kAllPages = 0xFFFFFF;
  void Print() { PrintPages(0, kAllPages); }
  void PrintPages(int from, int to);  // from 1; 0 is the first too

 private:
  std::unique_ptr<TWPRTFTextInput> engine_;
};

}  // namespace quillbox::wp
