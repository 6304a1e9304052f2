#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>

#include "analysis_windows/dendrogram/dendrogram_window.h"
#include "platform/ui/testing.h"
#include "workbench/testing/test_workbench.h"

namespace quillbox::dendrogram {

// Ants go with bees and cars with trams; every word is a keyword.
class DendrogramWindow : public ::testing::Test {
 protected:
  DendrogramWindow() {
    bench.GetStudy().ChangeOptions([](study::Options& options) { options.MinStat = 1; });
    Open();
  }
  ~DendrogramWindow() override { EXPECT_THAT(bench.messages, ::testing::IsEmpty()); }

  void Open() {
    window.emplace(bench);
    window->Open();
    testing::ProcessEvents();
  }
  template <class T>
  T& The(const std::string& name) {
    return testing::Find<T>(*window, name);
  }
  void TurnTo(TDendrogram::Page page) {
    The<TOvcNotebook>("OvcNotebook1").SetPageIndex(page);
    testing::ProcessEvents();
  }
  void Choose(const std::string& list, int index) {
    The<TComboBox>(list).SetItemIndex(index);
    The<TComboBox>(list).OnChange(nullptr);
  }
  std::string Status() const { return window->StatusLine().StatusText(); }

  study::PeopleFolder folder{{{"F", 30, "", "Ants bees."},
                              {"M", 40, "", "Ants bees. Cars."},
                              {"F", 50, "", "Cars trams."},
                              {"F", 60, "", "Ants. Trams."}}};
  workbench::TestWorkbench bench{folder};
  std::optional<TDendrogram> window;
};

}  // namespace quillbox::dendrogram
