#pragma once

#include <cstdint>
#include <functional>

#include "analysis/numeric/symmetric_matrix.h"
#include "analysis/scaling/configuration.h"
#include "platform/base/numbers.h"
#include "platform/base/progress.h"

// Places items so that the distance of two points follows 1 - their similarity, which is at most 1.
namespace quillbox::scaling {

struct ScalingOptions {
  int dimensions = 2;      // or 3
  bool classical = true;   // the start: classical scaling, else random places
  std::uint32_t seed = 0;  // of the random places
  int tolerance_digits = 6;
  int max_iterations = 500;
  bool animation = false;  // the map is offered after every iteration, else after every 25th

  double Tolerance() const;
};

// Told when the configuration is worth showing; may be empty.
using ShowMap = std::function<void()>;

// A whole run: the start, then MinimiseStress. Returns the stress. After a stop the
// configuration is the one reached so far.
double ComputeMDS(const SymmetricMatrix& similarities, const ScalingOptions& options, T2dMatrix& configuration,
                  TProgress& progress, const ShowMap& show = {});

void RandomStart(T2dMatrix& configuration, RandomGenerator& random);
// The leading eigenvectors of the centred squared dissimilarities, each with 1 as its
// greatest component. Dimensions that have none get random places.
void ClassicalStart(const SymmetricMatrix& similarities, T2dMatrix& configuration, RandomGenerator& random,
                    TProgress& progress);

// Guttman transforms until the stress changes by less than the tolerance. Returns the
// stress: the root of sum (distance - dissimilarity)^2 / sum distance^2.
double MinimiseStress(const SymmetricMatrix& similarities, const ScalingOptions& options, T2dMatrix& configuration,
                      TProgress& progress, const ShowMap& show = {});

}  // namespace quillbox::scaling
