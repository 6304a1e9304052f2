#pragma once

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/base/numbers.h"
#include "platform/base/progress.h"

namespace quillbox {

// What takes some milliseconds in all is not worth the start of threads.
enum class Threads { One, Several };

// Works on the rows 0..count-1. `make_worker` gives each thread a function of its own
// that takes a row. When the user stops it, the rest is left out.
template <class MakeWorker>
void ForEachRow(int count, Threads use, TProgress& progress, const MakeWorker& make_worker) {
  constexpr unsigned kMostThreads = 8;
  constexpr int kFewRows = 100;
  std::atomic<int> next = 0;
  std::exception_ptr error;
  std::mutex error_guard;
  const auto work = [&](const auto& after_row) {
    try {
      auto worker = make_worker();
      for (int row = next++; row < count; row = next++) {
        worker(row);
        after_row(row);
      }
    } catch (...) {
      next = count;
      const std::lock_guard lock(error_guard);
      error = std::current_exception();
    }
  };
  {
    std::vector<std::jthread> threads;
    const bool several = use == Threads::Several && count > kFewRows;
    const unsigned wanted = several ? std::min(std::thread::hardware_concurrency(), kMostThreads) : 1;
    for (unsigned i = 1; i < wanted; ++i) threads.emplace_back([&] { work([](int) {}); });
    // Only this thread talks to the window.
    int reported = 0;
    if (progress.Stopped()) next = count;
    work([&](int row) {
      if (progress.Stopped()) next = count;
      if (row < reported) return;
      reported = row + 64;
      progress.Status(IntToStr(row + 1));
      progress.Percent(100.0 * row / count);
    });
  }
  progress.Status("");
  progress.Percent(0);
  if (error) std::rethrow_exception(error);
}

}  // namespace quillbox
