#include "platform/ui/dialogs.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/dialogs/dialog_place.h"

namespace quillbox {
namespace {

void ShowAll(QLayout& layout, bool visible) {
  for (int i = 0; i < layout.count(); ++i) {
    if (QWidget* widget = layout.itemAt(i)->widget()) widget->setVisible(visible);
    if (QLayout* inner = layout.itemAt(i)->layout()) ShowAll(*inner, visible);
  }
}

// The toolkit's dialog has the ready colours at its left and the mixer at its right; on a tiny screen
// the mixer alone, which then must stay.
void FoldMixer(QColorDialog& dialog, QDialogButtonBox& buttons, bool may_unfold) {
  const QLayout* halves = dialog.layout() ? dialog.layout()->itemAt(0)->layout() : nullptr;
  QLayout* mixer = halves && halves->count() == 2 ? halves->itemAt(1)->layout() : nullptr;
  if (!mixer) return;
  ShowAll(*mixer, false);
  QPushButton* unfold = buttons.addButton("&Define Custom Colors >>", QDialogButtonBox::ActionRole);
  unfold->setEnabled(may_unfold);
  QObject::connect(unfold, &QPushButton::clicked, &dialog, [mixer, unfold] {
    ShowAll(*mixer, true);
    unfold->setEnabled(false);
  });
}

}  // namespace

std::function<bool(TColorDialog&)> TColorDialog::Answer;

bool TColorDialog::Execute() {
  if (Answer) return Answer(*this);
  for (int i = 0; i < static_cast<int>(CustomColors.size()) && i < QColorDialog::customCount(); ++i) {
    QColorDialog::setCustomColor(i, ToQColor(CustomColors[i]));
  }
  QColorDialog dialog(ToQColor(Color), DialogOwner());
  auto* buttons = dialog.findChild<QDialogButtonBox*>();
  if (buttons && (!(Options & cdFullOpen) || (Options & cdPreventFullOpen)))
    FoldMixer(dialog, *buttons, !(Options & cdPreventFullOpen));
  if (buttons && (Options & cdShowHelp)) {
    QObject::connect(buttons->addButton(QDialogButtonBox::Help), &QPushButton::clicked, &dialog, [this] {
      if (OnHelp) Guarded([this] { OnHelp(this); });
    });
  }
  const bool chosen = RunOverOwner(dialog) == QDialog::Accepted;
  CustomColors.resize(std::min(16, QColorDialog::customCount()));
  for (size_t i = 0; i < CustomColors.size(); ++i)
    CustomColors[i] = FromQColor(QColorDialog::customColor(static_cast<int>(i)));
  if (chosen) Color = FromQColor(dialog.selectedColor());
  return chosen;
}

}  // namespace quillbox
