#include "charting/editors/attributes/attribute_editors.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {

using namespace fields;

Field OkAndCancel() {
  return Custom("Buttons", [](TWinControl* parent) {
    auto* buttons = Make<TButtonRow>(parent);
    buttons->AddButton("OK", mrOk)->SetName("BOk");
    buttons->AddButton("Cancel", mrCancel)->SetName("BCancel");
    return buttons;
  });
}

bool RunEditorDialog(TEditorForm& dialog, TPersistent& subject, TPersistent& backup) {
  backup.Assign(subject);
  dialog.SetBorderStyle(bsDialog);
  dialog.SetPosition(poScreenCenter);
  PlotTranslateControl(dialog);
  dialog.Edit(&subject);
  if (dialog.ShowModal() == mrOk) return true;
  subject.Assign(backup);
  return false;
}

TPlotGradientEditor::TPlotGradientEditor(TComponent* owner, Use use) : TEditorForm(owner) {
  SetCaption("Gradient Editor");
  const Condition extras = [use] { return use != Use::DialogWithoutExtras; };
  const Condition in_use = [this, extras] { return !extras() || Gradient().GetVisible(); };
  const Condition has_middle = [this, extras] {
    return !extras() || (Gradient().GetVisible() && Gradient().GetDirection() < gdFromCenter);
  };
  Build({
      Group("Gradient", {Check("CBVisible", "&Visible", "Visible").ShownIf(extras),
                         Choice("CBDirection", "&Direction:", "Direction",
                                {"Top Bottom", "Bottom Top", "Left Right", "Right Left", "From Center",
                                 "From Top Left", "From Bottom Left"})
                             .EnabledIf(in_use)}),
      Group("Colors",
            {Table(2, {ColorButton("BStart", "&Start...", "StartColor").EnabledIf(in_use),
                       Action("BSwap", "S&wap", [this] { SwapColors(); }).EnabledIf(in_use).ShownIf(extras),
                       ColorButton("BMid", "&Middle...", "MidColor").EnabledIf(has_middle),
                       Check("CBMid", "&No Middle")
                           .Reads(Is("MidColor", clNone))
                           .Writes([this](int none) { SetNoMiddle(none); })
                           .EnabledIf(has_middle),
                       ColorButton("BEnd", "&End...", "EndColor").EnabledIf(in_use).ShownIf(extras)})}),
      OkAndCancel(),
  });
  Control("Buttons").SetVisible(use != Use::Embedded);
}

void TPlotGradientEditor::SwapColors() {
  const TColor start = Gradient().GetStartColor();
  Gradient().SetStartColor(Gradient().GetEndColor());
  Gradient().SetEndColor(start);
}

void TPlotGradientEditor::SetNoMiddle(bool none) {
  if (none)
    Gradient().SetMidColor(clNone);
  else
    Gradient().EnableMidColor();
}

TPlotFontEditor::TPlotFontEditor(TComponent* owner) : TEditorForm(owner) {
  SetCaption("PlotFont Editor");
  Build({
      Row({FontButton("Button3", "&Font...", ""), Swatch("SHText", "Color").Writes([this](int color) {
             Subject<TFont>().SetColor(static_cast<TColor>(color));
           }),
           PenButton("BOutline", "&Outline...", "OutLine")}),
      Spin("Edit2", "&Inter-char spacing:", "InterCharSize", -100, 100),
      Group("Shadow:", {Spin("Edit3", "&Horiz. Size:", "Shadow.HorizSize", -100, 100),
                        Spin("Edit4", "&Vert. Size:", "Shadow.VertSize", -100, 100),
                        Row({ColorButton("BFontShadowColor", "&Color...", "Shadow.Color")})}),
  });
}

TFormPlotShape::TFormPlotShape(TComponent* owner) : TEditorForm(owner) {
  Build({Pages(
      "PC1",
      {
          Page("TabFormat", "Format",
               {Beside({Column({ColorButton("BBackColor", "&Color...", "Color"),
                                PenButton("Button4", "&Frame...", "Frame"),
                                BrushButton("Button6", "&Pattern...", "Brush")}),
                        Column({Check("CBRound", "&Round Frame", "ShapeStyle"),
                                Check("CBTransparent", "&Transparent", "Transparent"),
                                Choice("CBBevel", "&Bevel:", "Bevel", {"None", "Lowered", "Raised"}),
                                Spin("EBevWidth", "Siz&e:", "BevelWidth", 1, 100).EnabledIf(On("Bevel"))})})}),
          FontPage("TabText", "Text", "Font"),
          GradientPage("TabGradient", "Gradient", "Gradient"),
          Page("TabShadow", "Shadow",
               {Spin("Edit1", "Siz&e:", "ShadowSize", -100, 100),
                ColorButton("BShadowColor", "C&olor...", "ShadowColor")}),
      })});
}

TPlotFontEditor* InsertPlotFontEditor(TTabSheet& sheet) {
  auto* editor = new TPlotFontEditor(sheet.Owner());
  AddFormTo(*editor, sheet, nullptr);
  return editor;
}

TPlotGradientEditor* InsertPlotGradientEditor(TTabSheet& sheet) {
  auto* editor = new TPlotGradientEditor(sheet.Owner(), TPlotGradientEditor::Use::Embedded);
  AddFormTo(*editor, sheet, nullptr);
  return editor;
}

TFormPlotShape* InsertShapeEditorPages(TPageControl& pages, TPlotCustomShape* shape) {
  auto* editor = new TFormPlotShape(pages.Owner());
  PlotTranslateControl(*editor);
  editor->SetShape(shape);
  auto& own = editor->Control<TPageControl>("PC1");
  while (own.PageCount() > 0) own.Pages(0)->SetParent(&pages);
  return editor;
}

}  // namespace quillbox::chart
