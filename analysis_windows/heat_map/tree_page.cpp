#include "analysis_windows/heat_map/tree_page.h"

#include "analysis_windows/frame/analysis_form.h"
#include "analysis_windows/heat_map/map_page.h"
#include "platform/base/ansi.h"

namespace quillbox::heat_map {

using clustering::Dendrogram;
using workbench::AddButton;

TreePage::TreePage(TColumn* page, HeatAxis& axis, const std::string& what, const std::string& letter,
                   std::function<void()> changed)
    : axis_(axis), changed_(std::move(changed)) {
  auto* tools = Make<TRow>(page);
  nb_cluster_ = AddClusterCount(tools, axis, changed_);
  nb_cluster_->SetName(letter + "NbCluster");
  tools->AddSpace(tools->Spacing);
  leaves_ = workbench::AddChoice(tools, "Display:", {"Agglomeration Order", "Similarity Index"});
  leaves_->SetName(letter + "Leaves");
  leaves_->SetItemIndex(axis.dendrogram.show_levels ? 1 : 0);
  leaves_->OnChange = [this](TObject*) {
    axis_.dendrogram.show_levels = leaves_->GetItemIndex() == 1;
    changed_();
  };
  tools->AddSpring();
  zoom_in_ = AddButton(tools, "", "zoomin", "Zoom in", [this] { Zoom(1); });
  zoom_in_->SetName(letter + "ZoomIn");
  zoom_out_ = AddButton(tools, "", "zoomout", "Zoom out", [this] { Zoom(-1); });
  zoom_out_->SetName(letter + "ZoomOut");
  for (TButton* zoom : {zoom_in_, zoom_out_}) zoom->SetStepping(true);
  AddPictureButtons(tools, what + " dendrogram", [this] { return tree_->Picture(); });
  AddCloseButton(tools, "Close heatmap dialog");

  tree_ = Make<clustering::TDendrogramView>(page);
  tree_->SetName(letter + "Tree");
  tree_->SetStretch(1);
  tree_->SetBorderStyle(bsSingle);
}

void TreePage::Zoom(int points) {
  axis_.dendrogram.font_size += points;
  changed_();
}

void TreePage::RedrawTree() {
  Dendrogram& dendrogram = axis_.dendrogram;
  dendrogram.title = UpperCase(leaves_->GetText());
  nb_cluster_->SetValue(dendrogram.cluster_count);
  zoom_in_->SetEnabled(dendrogram.font_size < Dendrogram::kMostFontSize);
  zoom_out_->SetEnabled(dendrogram.font_size > Dendrogram::kLeastFontSize);
  tree_->SetDendrogram(dendrogram);
}

}  // namespace quillbox::heat_map
