#pragma once

#include <gtest/gtest.h>

#include "analysis_windows/frame/crosstab_input.h"
#include "controls/entry/notebook.h"
#include "platform/base/numbers.h"
#include "platform/ui/testing.h"
#include "workbench/testing/test_workbench.h"

namespace quillbox {

// Eight answers of four groups, counted and tabulated. Groups 1 and 3 speak of animals, 2 and 4 of traffic.
class CrosstabWindowTest : public ::testing::Test {
 protected:
  CrosstabWindowTest() {
    bench.GetStudy().ChangeOptions([](study::Options& options) {
      options.ForceInclude = true;
      options.MinStat = 1;
    });
    bench.Recount();
    const study::CountPtr count = bench.GetStudy().LastCount();
    keywords.Assign(count->IncludedWords());
    TProgress progress;
    table = BuildCrosstab(count->Records(), keywords, {}, progress);
  }
  CrosstabInput Input() { return {bench.GetStudy().LastCount(), keywords, table, {}, "GROUP"}; }

  const study::TableFolder folder{"GROUP,N,2,0;AGE,N,3,0;TEXT,M,10,0;",
                                  {{"1", "31", "Ants, bees and more bees"},
                                   {"2", "32", "Cars, cars, trams"},
                                   {"3", "33", "Bees and ants and ants"},
                                   {"4", "34", "Trams and cars"},
                                   {"1", "35", "Bees, bees, ants, cars"},
                                   {"2", "36", "Trams and more cars"},
                                   {"3", "37", "Ants, more bees"},
                                   {"4", "38", "Trams, trams, more trams, cars"}}};
  workbench::TestWorkbench bench{folder};
  TS_StringList keywords;
  CrosstabTable table;
};

// As the user does it: with the event.
inline void Choose(TWinControl& window, const std::string& list, int index) {
  auto& box = testing::Find<TComboBox>(window, list);
  box.SetItemIndex(index);
  box.OnChange(&box);
}

}  // namespace quillbox
