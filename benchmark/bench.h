#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

// Benchmarks compare: each measures something of the program and a reference of
// the same size in the same run, turn by turn, and prints one line with the ratio
// and its limit. Absolute times depend on the machine; ratios hardly do.
//
//   int main() {
//     quillbox::bench::Group group("grid");
//     group.Ratio("paint last rows / first rows", 1.5, [&] { PaintTop(); }, [&] { PaintBottom(); });
//     return group.Finish();  // 1 when a limit was passed
//   }
namespace quillbox::bench {

template <class T>
inline void Keep(const T& value) {
  asm volatile("" : : "r,m"(value) : "memory");
}

inline double Seconds(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

class Group {
 public:
  explicit Group(std::string name) : name_(std::move(name)) {}

  // The median of `runs` turns of each; one unmeasured turn before.
  void Ratio(const std::string& what, double limit, const std::function<void()>& reference,
             const std::function<void()>& measured, int runs = 5) {
    reference();
    measured();
    std::vector<double> a, b;
    for (int i = 0; i < runs; ++i) {
      a.push_back(Seconds(reference));
      b.push_back(Seconds(measured));
    }
    Report(what, Median(b) / Median(a), limit, Median(a), Median(b));
  }

  // For figures that were measured elsewhere: bytes a record, seconds, ...
  void Value(const std::string& what, double value, double limit) {
    const bool over = value > limit;
    failed_ |= over;
    std::printf("%s: %-52s %8.2f  (limit %.2f)%s\n", name_.c_str(), what.c_str(), value, limit,
                over ? "  OVER" : "");
    std::fflush(stdout);
  }

  int Finish() const { return failed_ ? 1 : 0; }

 private:
  static double Median(std::vector<double> v) {
    std::sort(v.begin(), v.end());
    return v[v.size() / 2];
  }
  void Report(const std::string& what, double ratio, double limit, double reference, double measured) {
    const bool over = ratio > limit;
    failed_ |= over;
    std::printf("%s: %-52s %8.2f  (limit %.2f)%s  [%.4f s / %.4f s]\n", name_.c_str(), what.c_str(), ratio, limit,
                over ? "  OVER" : "", measured, reference);
    std::fflush(stdout);
  }

  std::string name_;
  bool failed_ = false;
};

}  // namespace quillbox::bench
