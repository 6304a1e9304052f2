#pragma once

#include <cmath>
#include <cstring>

// The loops over all pairs of points work on two pairs at once, which every processor
// does in the time of one. A kernel is written once, for Lanes and for the odd last double.
namespace quillbox::scaling {

using Lanes = double __attribute__((vector_size(2 * sizeof(double))));
inline constexpr int kLanes = 2;

inline void Load(double& to, const double* from) { to = *from; }
inline void Load(Lanes& to, const double* from) { std::memcpy(&to, from, sizeof to); }
inline void Store(double* to, double value) { *to = value; }
inline void Store(double* to, Lanes value) { std::memcpy(to, &value, sizeof value); }

// Similarities are at most 1, so that no dissimilarity is negative.
inline void LoadDissimilarity(double& to, const float* similarity) { to = 1.0 - *similarity; }
inline void LoadDissimilarity(Lanes& to, const float* similarity) {
  to = 1.0 - Lanes{similarity[0], similarity[1]};
}

inline double Root(double value) { return std::sqrt(value); }
inline Lanes Root(Lanes value) { return Lanes{std::sqrt(value[0]), std::sqrt(value[1])}; }
inline double Total(double value) { return value; }
inline double Total(Lanes value) { return value[0] + value[1]; }

// Calls kernel(Lanes, from, to) for the even part of a range, kernel(double, from, to) for the rest.
template <class Kernel>
void InLanes(int begin, int end, Kernel kernel) {
  const int even_end = end - (end - begin) % kLanes;
  kernel(Lanes{}, begin, even_end);
  kernel(0.0, even_end, end);
}

}  // namespace quillbox::scaling
