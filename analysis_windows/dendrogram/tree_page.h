#pragma once

#include "analysis_windows/dendrogram/result_page.h"
#include "analysis_windows/tree/dendrogram_view.h"

namespace quillbox::dendrogram {

// The page "Dendrogram".
class TreePage : public ResultPage {
 public:
  TreePage(TAnalysisForm& form, TColumn* page, Clusters& clusters);

  bool InAgglomerationOrder() const { return leaves_->GetItemIndex() == 0; }
  void Save(study::OptionsFile& file) const;
  void Clear() override;

 protected:
  void Fill() override;

 private:
  void SetFontSize(int size);
  void SaveAsDictionary();

  TComboBox* leaves_;
  TButton *zoom_in_, *zoom_out_;
  clustering::TDendrogramView* view_;
  int font_size_ = 0;
  int stored_width_;  // only kept for the options file: the tree is as wide as its window
};

}  // namespace quillbox::dendrogram
