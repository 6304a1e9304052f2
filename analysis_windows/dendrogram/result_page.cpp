#include "analysis_windows/dendrogram/result_page.h"

#include "platform/base/scope_guards.h"

namespace quillbox::dendrogram {

ResultPage::ResultPage(TAnalysisForm& form, TColumn* page, Clusters& clusters) : form_(form), clusters_(clusters) {
  auto* bar = Make<TRow>(page);
  tools_ = Make<TRow>(bar);
  tools_->SetStretch(1);
  AddCloseButton(bar, "Close dialog");

  body_ = Make<TColumn>(page);
  body_->SetStretch(1);

  constexpr int kNoticeMargin = 40;
  notice_frame_ = Make<TColumn>(page);
  notice_frame_->SetStretch(1);
  notice_frame_->Padding = kNoticeMargin;
  notice_frame_->AddSpring();
  notice_ = Make<TLabel>(notice_frame_);
  notice_->WordWrap = true;
  notice_->Alignment = taCenter;
  notice_->SetStretch(2);  // so it is wrapped and does not widen the window
  ShowBody(false);
}

void ResultPage::Enter() {
  if (cluster_count_) {
    const ScopedValue silent(entering_, true);
    cluster_count_->SetRange(1, Result().items.ItemCount());
    cluster_count_->SetValue(clusters_.cluster_count);
  }
  ShowBody(true);
  Fill();
}

void ResultPage::ShowNotice(const std::string& text) {
  notice_->SetCaption(AsCaption(text));
  ShowBody(false);
}

void ResultPage::ShowBody(bool shown) {
  tools_->SetEnabled(shown);
  notice_frame_->SetVisible(!shown);
  body_->SetVisible(shown);
}

TButton* ResultPage::AddTool(const std::string& name, const std::string& glyph, const std::string& hint,
                             std::function<void()> on_click) {
  return Named(name, workbench::AddButton(tools_, "", glyph, hint, std::move(on_click)));
}

void ResultPage::AddClusterCount(const std::string& name, std::function<void()> changed) {
  cluster_count_ = Named(name, workbench::MakeLabelled<TSpinEdit>(tools_, "Nb clusters:", 1, 100, 3));
  cluster_count_->OnChange = [this, changed = std::move(changed)](TObject*) {
    if (entering_ || !clusters_.clustering) return;
    clusters_.cluster_count = cluster_count_->GetValue();
    changed();
  };
  tools_->AddSpace(tools_->Spacing);
}

}  // namespace quillbox::dendrogram
