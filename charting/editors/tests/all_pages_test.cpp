// Every page for every type of series and tool. With QUILLBOX_SCREENSHOTS=FOLDER each is saved as a picture.
#include "charting/editors/forms/field_spec.h"
#include "charting/editors/pages/series_page.h"
#include "charting/editors/tests/editor_fixture.h"
#include "charting/editors/tools/tools_page.h"
#include "charting/engine/buttons/plot_button.h"

namespace quillbox::chart {
namespace {

class AllPages : public EditorFixture {
 protected:
  std::string Saved() {
    chart->Changed();  // automatic places are saved as they were laid out last, perhaps for the preview
    chart->EnsureLayout();
    TMemoryStream file;
    SaveChartToStream(*chart, file);
    return std::string(file.Text());
  }

  // Turns to every page that can be reached below `place`.
  void Walk(TWinControl& place, const std::string& name) {
    if (!WalkPagesIn(place, name)) LookAt(name);
  }

  bool WalkPagesIn(TWinControl& place, const std::string& name) {
    if (auto* pages = dynamic_cast<TPageControl*>(&place)) {
      for (int i = 0; i < pages->PageCount(); ++i) {
        TTabSheet& page = *pages->Pages(i);
        if (!page.GetTabVisible() || skipped.contains(page.GetCaption())) continue;
        pages->SetActivePageIndex(i);
        if (pages->OnChange) pages->OnChange(pages);
        testing::ProcessEvents();
        Walk(page, name + "-" + page.GetCaption());
      }
      return true;
    }
    for (int i = 0; i < place.ControlCount(); ++i)
      if (auto* inner = dynamic_cast<TWinControl*>(place.Controls(i));
          inner && inner->GetVisible() && WalkPagesIn(*inner, name))
        return true;
    return false;
  }

  void LookAt(const std::string& name) {
    ++pages_seen;
    EXPECT_LE(editor->GetWidth(), 1000) << name;
    EXPECT_LE(editor->GetHeight(), 700) << name;
    if (const char* folder = std::getenv("QUILLBOX_SCREENSHOTS"))
      testing::SaveScreenshot(*editor, std::string(folder) + "/" + name + ".png");
  }

  // Gives each control that is bound to a plain property another value, and finds it in the property.
  void DriveControlsOf(TComponent& component) {
    if (auto* form = dynamic_cast<TEditorForm*>(&component); form && form->GetSubject())
      for (const auto& binding : form->Bindings()) Drive(*form, *binding);
    for (int i = 0; i < component.ComponentCount(); ++i) DriveControlsOf(*component.Components(i));
  }

  void Drive(TEditorForm& form, const Binding& binding) {
    const FieldSpec& field = binding.field.Spec();
    if (field.path.empty() || !binding.control || field.allow || field.path == "Logarithmic") return;
    for (const Binding* shown = &binding; shown; shown = shown->box)
      if (shown->field.Spec().shown && !shown->field.Spec().shown()) return;
    const PropertyValue before = GetPropertyAt(*form.GetSubject(), field.path);
    if (!Change(*binding.control)) return;
    ++controls_driven;
    EXPECT_NE(GetPropertyAt(*form.GetSubject(), field.path), before)
        << form.GetSubject()->ClassName() << " " << field.name;
  }

  bool Change(TControl& control) {
    if (auto* check = dynamic_cast<TCheckBox*>(&control)) {
      check->Toggle();
    } else if (auto* spin = dynamic_cast<TSpinEdit*>(&control)) {
      spin->SetValue(spin->GetValue() + (spin->GetValue() < spin->GetMaxValue() ? 1 : -1));
    } else if (auto* track = dynamic_cast<TTrackBar*>(&control)) {
      const int old = track->GetPosition();
      track->SetPosition(old + 1);
      if (track->GetPosition() == old) track->SetPosition(old - 1);
    } else if (auto* radios = dynamic_cast<TRadioGroup*>(&control)) {
      radios->SetItemIndex((radios->GetItemIndex() + 1) % radios->Items().GetCount());
    } else if (auto* box = dynamic_cast<TComboBox*>(&control)) {
      Choose(*box, (std::max(0, box->GetItemIndex()) + 1) % box->Items().GetCount());
    } else if (auto* edit = dynamic_cast<TEdit*>(&control)) {
      edit->SetText("17");
    } else if (dynamic_cast<TButtonColor*>(&control) || dynamic_cast<TShape*>(&control)) {
      control.Click();
    } else {
      return false;
    }
    return true;
  }

  void SetUp() override {
    TColorDialog::Answer = [next = TColor{0x010203}](TColorDialog& dialog) mutable {
      dialog.Color = ++next;
      return true;
    };
  }

  void UseOnly(const TPlotSeriesType& type) {
    chart->FreeAllSeries();
    TChartSeries* series = CreateNewSeries(window.get(), chart, type.series_class);
    series->FillSampleValues(series->NumSampleValues(), 1);
    OpenTab(editor->TabChart);
    OpenTab(editor->TabSeries);
  }

  std::set<std::string> skipped;
  int pages_seen = 0, controls_driven = 0;
};

TEST_F(AllPages, OfTheChartLeaveItUnchangedAndThenWriteEveryProperty) {
  chart->Title().SetText("Categories by gender");
  TBarSeries& women = AddSeries("Women", {12, 30.5, 7});
  for (int i = 0; i < women.GetCount(); ++i) women.SetPointLabel(i, "Topic " + IntToStr(i + 1));
  AddSeries<TLineSeries>("Men", {9, 14, 21, 4});
  chart->SetView3D(true);
  chart->PrintProportional = false;  // else the margins follow the paper
  const std::string before = Saved();
  OpenEditor();
  Walk(*editor, "editor");
  EXPECT_GE(pages_seen, 45);
  EXPECT_TRUE(Saved() == before);
  chart->BackImage().Assign(TBitmap(4, 4));
  RefreshEditorsIn(*editor);
  DriveControlsOf(*editor);
  EXPECT_GE(controls_driven, 150);
}

TEST_F(AllPages, OfEveryTypeOfSeries) {
  OpenEditor();
  skipped = {"General", "Marks", "Data Source"};
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    if (!type.series_class) continue;
    SCOPED_TRACE(type.description);
    UseOnly(type);
    ASSERT_FALSE(editor->SeriesPage->SeriesEditors().empty());
    const std::string before = Saved();
    Walk(*editor->TabSeries, "series-" + type.description);
    EXPECT_TRUE(Saved() == before);
    for (TEditorForm* form : editor->SeriesPage->SeriesEditors()) DriveControlsOf(*form);
  }
  EXPECT_GE(controls_driven, 500);
}

TEST_F(AllPages, OfEveryTool) {
  AddSeries("Women", {12, 30, 7});
  for (const TPlotToolType& type : PlotToolTypes()) CreateNewTool(window.get(), chart, type.tool_class);
  OpenEditor();
  OpenTab(editor->TabTools);
  TFormPlotTools& page = *editor->ToolsPage;
  for (int i = 0; i < PlotToolTypes().GetCount(); ++i) {
    const std::string name = PlotToolTypes().GetToolType(i).description, before = Saved();
    SCOPED_TRACE(name);
    page.LBTools->SetItemIndex(i);
    page.LBToolsClick();
    testing::ProcessEvents();
    Walk(page, "tool-" + name);
    EXPECT_TRUE(Saved() == before);
    ASSERT_EQ(page.ToolEditor() == nullptr, name == "Rotate");
    if (page.ToolEditor()) DriveControlsOf(*page.ToolEditor());
  }
  EXPECT_GE(controls_driven, 60);
}

}  // namespace
}  // namespace quillbox::chart
