#include "workbench/pass_bar.h"

#include "platform/base/numbers.h"
#include "workbench/form_parts.h"
#include "workbench/gauge.h"

namespace quillbox::workbench {
namespace {

void FindCancelButtons(TWinControl& parent, std::vector<TRef<TButton>>& found) {
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl* child = parent.Controls(i);
    if (auto* button = dynamic_cast<TButton*>(child); button && button->Cancel) found.emplace_back(button);
    if (auto* container = dynamic_cast<TWinControl*>(child)) FindCancelButtons(*container, found);
  }
}

}  // namespace

PassBar::PassBar(TComponent* owner, Workbench& workbench) : TRow(owner) {
  info_ = Make<TLabel>(this);
  info_->EndEllipsis = true;
  info_->SetStretch(1);  // a long text gives way
  gauge_ = MakeGauge(this);
  gauge_->Hide();
  stop_ = AddButton(this, "Sto&p", "stop", "End the running work (Esc)", [&workbench] { workbench.StopPass(); });
  SetMinSize(0, stop_->PreferredSize().cy);  // as high with the button as without
  stop_->Hide();
}

void PassBar::ShowRunning(bool running) {
  running_ = running;
  if (running) {
    TWinControl* window = this;
    while (window->GetParent()) window = window->GetParent();
    FindCancelButtons(*window, cancel_buttons_);
  }
  for (const TRef<TButton>& button : cancel_buttons_)
    if (button.Get()) button.Get()->Cancel = !running;
  if (!running) cancel_buttons_.clear();
  stop_->Cancel = running;
  stop_->SetVisible(running);
  ShowStatusText("");  // of what was done before, or while it ran
  if (OnRunning) OnRunning(this, running);
}

void PassBar::ShowProgress(double percent) {
  gauge_->SetVisible(percent > 0);
  gauge_->SetPercent(static_cast<int>(Round(percent)));
}

void PassBar::ShowStatusText(const std::string& text) {
  status_ = text;
  ShowTexts();
}

void PassBar::ShowState(const std::string& text) {
  state_ = text;
  ShowTexts();
}

void PassBar::ShowTexts() {
  const bool both = !status_.empty() && !state_.empty();
  const std::string text = running_ ? status_ : status_ + (both ? "    " : "") + state_;
  info_->SetCaption(AsCaption(text));
  info_->SetHint(text);  // the window may be too narrow for it
  info_->Update();
}

}  // namespace quillbox::workbench
