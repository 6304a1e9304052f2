#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "platform/base/properties.h"

namespace quillbox::testing {

// For the one test of a library that goes through all of its published classes: whatever can be set by its
// name has to come back from a component stream. Register the classes, then expect Run() to find nothing:
//
//   StreamCheck check;
//   check.exceptions = {{"TGauge.Percent", "follows Total"}};
//   EXPECT_EQ(check.Run(), "");
//
// Every property is changed alone, emptied alone, and changed together with all others; parts, items of
// collections and references are properties like any other. One that needs others to be set, or is stored
// only with them, has to come back with all of them.
struct StreamCheck {
  // What stays out, with the reason: "TClass" or "TClass.Part.Property", also for descendants of the class.
  // One that names nothing is told, too.
  std::map<std::string, std::string> exceptions;
  // Changes a part that has no properties of its own, such as a picture; true: it has.
  std::function<bool(TPersistent&)> change_part;
  // Gives a new object what its properties stand for, such as pages.
  std::function<void(TComponent&)> prepare;
  // What references may lead to, and what may own a component that needs an owner, beside all registered classes.
  std::vector<ComponentFactory> targets;

  // A line for each property that cannot be changed or does not come back; empty: all is well.
  std::string Run() const;
};

}  // namespace quillbox::testing
