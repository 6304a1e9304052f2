#pragma once

namespace quillbox {

// With a value that is not a number "less" and "equal" hold, the other two do not.
// Sorts must not rest on these alone: they put such values last.
inline bool DoubleLess(double a, double b) { return !(a >= b); }
inline bool DoubleGreater(double a, double b) { return a > b; }
inline bool DoubleEqual(double a, double b) { return !(a < b) && !(a > b); }
inline bool DoubleNotEqual(double a, double b) { return a < b || a > b; }

}  // namespace quillbox
