#include "app/pages/coded_segments_box.h"

#include "platform/base/collation.h"
#include "wordproc/document/defs/names.h"
#include "workbench/form_parts.h"

namespace quillbox {

using workbench::PassEnd;

namespace {

bool Holds(const std::vector<std::string>& codes, const std::string& code) {
  return std::any_of(codes.begin(), codes.end(),
                     [&](const std::string& other) { return AnsiSameText(other, code); });
}

// Shows the letters that a name can only spell out, because the study's code page lacks them.
class CodeList : public TCheckListBox {
 public:
  using TCheckListBox::TCheckListBox;

 private:
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override {
    constexpr int kGap = 4;
    const std::string name = Items().Get(index);
    const std::u16string letters = wp::DecodeName(name);
    if (letters.size() == name.size()) return TCheckListBox::DrawItem(canvas, index, rect, selected);
    const int text_left = rect.left + ItemIndent() + kGap;
    canvas.WideTextOut(text_left, rect.top + (rect.Height() - canvas.TextHeight(name)) / 2, letters);
    const SavedCanvas saved(canvas);
    canvas.IntersectClipRect({rect.left, rect.top, text_left - 1, rect.bottom});  // only the tick
    TCheckListBox::DrawItem(canvas, index, rect, selected);
  }
};

}  // namespace

CodedSegmentsBox::CodedSegmentsBox(TComponent* owner, workbench::Workbench& workbench)
    : TColumn(owner), StudyListener(workbench.GetStudy()), workbench_(workbench) {
  SetName("CodedSegments");
  auto* group = workbench::AddGroup(this, "Coded segments");
  auto* row = Make<TRow>(group);
  row->CrossAlign = TCrossAlign::Start;
  row->Spacing = 12;
  auto* modes = Make<TColumn>(row);
  modes->Spacing = 6;
  for (const char* caption : {"All text", "Only these codes", "Without these codes"}) {
    modes_.push_back(Make<TRadioButton>(modes, caption));
    modes_.back()->OnClick = [this](TObject*) { TakeChoice(); };
  }
  codes_ = Make<CodeList>(row);
  codes_->SetName("Codes");
  codes_->SetStretch(1);
  codes_->OnClickCheck = [this](TObject*) { TakeChoice(); };
  hint_ = Make<TLabel>(group, "Tick at least one code: until then no text is counted.");
  hint_->SetName("NoCodeHint");
  OptionsChanged();
}

void CodedSegmentsBox::FindCodes() {
  if (workbench_.PassRuns()) return;
  const PassEnd end = workbench_.RunPass([this](TProgress& progress) {
    listed_ = workbench_.GetStudy().FindCodes(progress);
    gone_ = 0;
  });
  known_ = end == PassEnd::Finished;
  OptionsChanged();
}

void CodedSegmentsBox::OptionsChanged() {
  const CodedSegments& segments = workbench_.GetStudy().GetOptions().Segments;
  const bool before = std::exchange(showing_, true);
  modes_[static_cast<size_t>(segments.Mode)]->SetChecked(true);
  ListCodes(segments);
  codes_->SetEnabled(segments.Mode != CodesMode::AllText);
  hint_->SetVisible(segments.Mode == CodesMode::OnlyCodes && segments.Codes.empty());
  SetVisible(!listed_.empty() || segments.Mode != CodesMode::AllText);
  showing_ = before;
}

// A chosen code that the cases no longer hold is listed too, so that it can be taken back.
void CodedSegmentsBox::ListCodes(const CodedSegments& segments) {
  for (const std::string& code : segments.Codes)
    if (!Holds(listed_, code)) listed_.insert(listed_.begin() + static_cast<std::ptrdiff_t>(gone_++), code);
  std::vector<std::string> names = listed_;
  for (size_t i = 0; known_ && i < gone_; ++i) names[i] += " (in no case)";
  TStrings& items = codes_->Items();
  bool same = items.GetCount() == static_cast<int>(names.size());
  for (int i = 0; same && i < items.GetCount(); ++i) same = items.Get(i) == names[i];
  if (!same) {
    items.Clear();
    for (const std::string& name : names) items.Add(name);
    codes_->SizeChangedByContent();
  }
  for (int i = 0; i < items.GetCount(); ++i) codes_->SetChecked(i, Holds(segments.Codes, listed_[i]));
}

void CodedSegmentsBox::TakeChoice() {
  if (showing_) return;
  if (workbench_.PassRuns()) {
    Beep();
    return OptionsChanged();
  }
  CodedSegments chosen;
  for (size_t mode = 0; mode < modes_.size(); ++mode)
    if (modes_[mode]->GetChecked()) chosen.Mode = static_cast<CodesMode>(mode);
  for (size_t i = 0; i < listed_.size(); ++i)
    if (codes_->GetChecked(static_cast<int>(i))) chosen.Codes.push_back(listed_[i]);
  workbench_.GetStudy().ChangeOptions([&](study::Options& options) { options.Segments = chosen; });
}

}  // namespace quillbox
