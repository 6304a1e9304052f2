#include "analysis_windows/dendrogram/tree_page.h"

#include "analysis/clustering/cluster_files.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/ui/dialogs.h"

namespace quillbox::dendrogram {

using clustering::Dendrogram;

TreePage::TreePage(TAnalysisForm& form, TColumn* page, Clusters& clusters) : ResultPage(form, page, clusters) {
  AddClusterCount("NbCluster3", [this] { Fill(); });
  leaves_ = Named("Leaves", workbench::AddChoice(tools_, "Display:", {"Agglomeration Order", "Similarity Index"}));
  leaves_->OnChange = [this](TObject*) { Fill(); };
  tools_->AddSpring();
  const auto zoom = [this](int points) {
    SetFontSize(font_size_ + points);
    Fill();
  };
  zoom_in_ = AddTool("DZoomIn", "zoomin", "Zoom In", [zoom] { zoom(1); });
  zoom_out_ = AddTool("DZoomOut", "zoomout", "Zoom Reset", [zoom] { zoom(-1); });
  for (TButton* button : {zoom_in_, zoom_out_}) button->SetStepping(true);
  tools_->AddSpace(tools_->Spacing);
  AddTool("SaveDictionary", "book", "Save cluster as dictionary", [this] { SaveAsDictionary(); });
  AddTool("SaveDendro", "save", "Save cluster image", [this] {
    workbench::SavePicture(form_.GetWorkbench(), view_->Picture(), form_.GetOrigin(), &form_.StatusLine());
  });
  AddTool("PrintDendo", "print", "Print dendrogram", [this] {
    workbench::PrintGraphic(form_.GetWorkbench(), view_->Picture(), form_.GetOrigin(), &form_.StatusLine());
  });

  view_ = Named("WTree", Make<clustering::TDendrogramView>(body_));
  view_->SetStretch(1);
  view_->SetBorderStyle(bsSingle);

  const study::OptionsFile& file = form.GetWorkbench().GetStudy().Settings();
  SetFontSize(file.ReadInteger("Dendrogram font", Dendrogram().font_size));
  stored_width_ = std::clamp(file.ReadInteger("Dendrogram", 70), 40, 250);
}

void TreePage::Save(study::OptionsFile& file) const {
  file.WriteInteger("Dendrogram", stored_width_);
  file.WriteInteger("Dendrogram font", font_size_);
}

void TreePage::SetFontSize(int size) {
  font_size_ = std::clamp(size, Dendrogram::kLeastFontSize, Dendrogram::kMostFontSize);
  zoom_in_->SetEnabled(font_size_ < Dendrogram::kMostFontSize);
  zoom_out_->SetEnabled(font_size_ > Dendrogram::kLeastFontSize);
}

void TreePage::Clear() { view_->SetDendrogram({}); }

void TreePage::Fill() {
  const clustering::Similarities& items = Result().items;
  Dendrogram dendrogram;
  dendrogram.tree = Result().tree;
  dendrogram.labels = items.labels;
  dendrogram.cluster_count = clusters_.cluster_count;
  dendrogram.cluster_numbers = ClusterNumbers(Result().tree, clusters_.cluster_count);
  dendrogram.font_size = font_size_;
  dendrogram.show_levels = !InAgglomerationOrder();
  dendrogram.title =
      UpperCase(leaves_->GetText() + ": " + (items.of_cases ? "Cosine" : items.options.CoefficientName()));
  view_->SetDendrogram(std::move(dendrogram));
}

void TreePage::SaveAsDictionary() {
  study::Study& study = form_.GetWorkbench().GetStudy();
  const study::Count& count = *clusters_.count;
  const std::string text = AnsiToUtf8(ClustersAsDictionary(
      Result(), clusters_.cluster_count, count.WordCategoryList(), !count.Options().ExcludeCName));
  const std::string& dictionary = study.Dictionary().Name();
  TSaveDialog dialog;
  dialog.Title = "Save cluster as dictionary";
  dialog.Filter = "Category files|*.CAT";
  dialog.DefaultExt = "CAT";
  dialog.InitialDir = ExtractFileDir(dictionary.empty() ? study.Data().FileName() : dictionary);
  if (!dialog.Execute()) return;
  study.RefuseOwnFile(dialog.FileName);
  SaveFile(dialog.FileName, text);
  form_.StatusLine().ShowStatusText("Saved: " + dialog.FileName);
}

}  // namespace quillbox::dendrogram
