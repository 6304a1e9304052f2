#include "charting/editors/attributes/attribute_dialogs.h"

#include "charting/editors/attributes/attribute_editors.h"
#include "charting/editors/common/editor_utilities.h"
#include "platform/ui/dialogs.h"

namespace quillbox::chart {

bool EditPlotGradient(TComponent* owner, TCustomPlotGradient& gradient) {
  return EditPlotGradientEx(owner, gradient, false);
}

bool EditPlotGradientEx(TComponent* owner, TCustomPlotGradient& gradient, bool hide_extras) {
  using Use = TPlotGradientEditor::Use;
  const Scoped<TPlotGradientEditor> dialog(
      new TPlotGradientEditor(owner, hide_extras ? Use::DialogWithoutExtras : Use::Dialog));
  TChartGradient backup;
  return RunEditorDialog(*dialog, gradient, backup);
}

bool EditPlotFont(TComponent* owner, TFont& font) {
  TFontDialog dialog(owner);
  dialog.Font.Assign(font);
  if (!dialog.Execute()) return false;
  font.Assign(dialog.Font);
  return true;
}

std::string GetPictureFileName(TComponent* owner) {
  TOpenDialog dialog(owner);
  dialog.Filter = "Pictures|*.png;*.jpg;*.jpeg;*.gif;*.bmp;*.ico;*.emf;*.wmf|All files|*";
  return dialog.Execute() ? dialog.FileName : std::string();
}

void LoadOrClearPicture(TComponent* owner, TPicture& picture) {
  if (!picture.Empty()) return picture.SetGraphic(nullptr);
  if (const std::string name = GetPictureFileName(owner); !name.empty()) picture.LoadFromFile(name);
}

}  // namespace quillbox::chart
