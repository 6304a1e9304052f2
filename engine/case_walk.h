#pragma once

#include <chrono>
#include <vector>

#include "engine/case_source.h"
#include "engine/options.h"
#include "engine/silent_cases.h"
#include "platform/base/numbers.h"
#include "platform/base/progress.h"

namespace quillbox {

// Leads a pass from case to case: leaves out those without valid values, takes the
// random sample, keeps the gauge moving. Passes with the same seed and options
// visit the same cases.
//
//   CaseWalk walk(cases, options, seed, progress);
//   while (walk.Next()) Read(cases);
class CaseWalk {
 public:
  CaseWalk(CaseSource& cases, const EngineOptions& options, std::uint32_t seed, TProgress& progress)
      : cases_(cases), options_(options), random_(seed), progress_(progress) {
    Silent.left_out.resize(cases.OtherVariableCount());
    const int count = cases.CaseCount();
    step_ = count > 0 ? 100.0 / count : 100;
  }

  bool Next() {
    started_ ? cases_.Next() : cases_.First();
    started_ = true;
    ToValidValues();
    if (cases_.Eof() || progress_.Stopped()) return false;
    if (!options_.SampleOnly) return true;
    cases_.Skip(random_.Next(2 * options_.SkipSize));  // past the end: the last case
    ToValidValues();
    return cases_.VariableWithoutValue() < 0;
  }

  SilentCases Silent;  // who reads the texts adds those without words

  // True about every 50 ms; the gauge has moved then, and a status text is due.
  bool TimeToReport() {
    const auto now = std::chrono::steady_clock::now();
    if (now - last_ < std::chrono::milliseconds(50)) return false;
    last_ = now;
    progress_.Percent(step_ * cases_.Position());
    return true;
  }

 private:
  void ToValidValues() {
    for (int lacking; !cases_.Eof() && (lacking = cases_.VariableWithoutValue()) >= 0; cases_.Next())
      ++Silent.left_out[lacking];
  }

  CaseSource& cases_;
  const EngineOptions& options_;
  RandomGenerator random_;
  TProgress& progress_;
  double step_;
  bool started_ = false;
  std::chrono::steady_clock::time_point last_ = std::chrono::steady_clock::now();
};

}  // namespace quillbox
