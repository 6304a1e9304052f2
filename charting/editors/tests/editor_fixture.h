#pragma once

#include <gtest/gtest.h>

#include "charting/editors/chart_edit_form.h"
#include "charting/editors/common/editor_utilities.h"
#include "charting/engine/chart.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {

// A chart in a window, and the editor for it. Messages are noted and questions get `answer`.
class EditorFixture : public ::testing::Test {
 protected:
  EditorFixture() {
    chart = Make<TChart>(window.get());
    chart->SetName("Chart1");
    chart->SetBounds(0, 0, 600, 300);
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned asked_with) {
      messages.push_back(text);
      buttons = asked_with;
      return answer;
    });
    Application().OnException = [this](TObject*, const std::exception& error) {
      errors.emplace_back(error.what());
    };
  }

  ~EditorFixture() override {
    editor.reset();
    EXPECT_EQ(errors, std::vector<std::string>());
    SetMessageHandler({});
    Application().OnException = nullptr;
    TFileDialog::Answer = nullptr;
    TColorDialog::Answer = nullptr;
  }

  template <class T = TBarSeries>
  T& AddSeries(const std::string& title, std::initializer_list<double> values) {
    auto& series = static_cast<T&>(*CreateNewSeries(window.get(), chart, &T::Info()));
    series.SetTitle(title);
    for (const double value : values) series.Add(value);
    return series;
  }

  void OpenEditor() {
    editor.reset(CreateChartEditor(chart));
    editor->Show();
    testing::ProcessEvents();
  }

  void OpenTab(TTabSheet* tab) {
    editor->ShowTab(tab);
    testing::ProcessEvents();
  }

  template <class T = TControl>
  T& Find(const std::string& name) {
    return testing::Find<T>(*editor, name);
  }

  // On whatever page the field stands.
  void Type(const std::string& name, const std::string& text) {
    auto& field = Find<TWinControl>(name);
    for (TWinControl* parent = field.GetParent(); parent; parent = parent->GetParent())
      if (auto* page = dynamic_cast<TTabSheet*>(parent))
        if (auto* pages = dynamic_cast<TPageControl*>(page->GetParent()))
          pages->SetActivePageIndex(pages->IndexOfPage(page));
    testing::PressKey(field, 'A', {.ctrl = true});
    testing::TypeText(field, text);
  }

  static void Choose(TComboBox& box, int item) {
    box.SetItemIndex(item);
    box.OnChange(&box);
  }

  Scoped<TForm> window{new TForm};
  TChart* chart;
  Scoped<TChartEditForm> editor;
  std::vector<std::string> messages, errors;
  unsigned buttons = 0;  // of the last message
  int answer = mrYes;
};

}  // namespace quillbox::chart
