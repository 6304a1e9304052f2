#pragma once

#include <array>
#include <string>

#include "engine/options.h"

namespace quillbox::clustering {

inline constexpr int kMostItems = 5000;  // keywords or cases in one tree

enum class CoefficientType { Jaccard, Sorensen, Ochiai, Cosine, Inclusion };

// As the user reads them, in the order of CoefficientType and of OccurrenceUnit.
inline constexpr std::array<const char*, 5> kCoefficientNames = {
    "Jaccard's coefficient (occurrence)", "Sorensen's coefficient (occurrence)",
    "Ochiai's coefficient (occurrence)", "Cosine theta (frequency)", "Inclusion index (occurrence)"};
inline constexpr std::array<const char*, 5> kOccurrenceUnitNames = {"By case", "Same paragraph", "Same sentence",
                                                                    "User defined section", "Window of n words"};

// What it means that two keywords go together.
struct CooccurrenceOptions {
  OccurrenceUnit unit = OccurrenceUnit::ByCase;  // the count must have been made with the same
  int window_words = 5;                          // for OccurrenceUnit::WindowOfWords
  CoefficientType coefficient = CoefficientType::Jaccard;

  std::string CoefficientName() const { return kCoefficientNames[static_cast<int>(coefficient)]; }
};

}  // namespace quillbox::clustering
