#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>
#include <unordered_map>

#include "platform/base/text_metrics.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/engine/layout/settings.h"

namespace quillbox::wp {

class TWPRTFText;

// The device on which pages are laid out for printing. It is the same on every machine.
inline constexpr int kReferenceResolution = kTwipsPerInch;

// One font at one size, in layout units.
class FontWidths {
 public:
  FontSpec spec;         // as the canvas is to draw it
  bool symbols = false;  // characters are the numbers of its signs
  int height = 0;
  int ascent = 0;

  int Advance(char16_t c) const { return c < latin_.size() ? latin_[c] : RareAdvance(c); }
  int Width(std::u16string_view text) const;

 private:
  friend class WidthCache;
  int RareAdvance(char16_t c) const;

  std::array<int, 256> latin_{};
  mutable std::unordered_map<char16_t, int> rare_;
  FontSpec measured_;
  double scale_ = 1;  // from the units of `measured_`
};
using FontRef = std::shared_ptr<const FontWidths>;

// The fonts in use, so that the device is asked once for each.
class WidthCache {
 public:
  WidthCache(TWPRTFText& text, const LayoutSettings& settings, const LayoutEvents& events)
      : text_(text), settings_(settings), events_(events) {}

  // Of the attribute's font, size, weight, slant and raised or lowered position. `face` takes
  // the place of its font.
  FontRef SelectWidthCache(const TWPCharAttrRecord& attr, std::string_view face = {});
  int GetTextWidth(const TWPCharAttrRecord& attr, std::u16string_view text);

  void SetWidthCacheSize(int entries);  // beyond it the one that was not used for longest goes
  int Count() const { return static_cast<int>(entries_.size()); }
  void Clear() { entries_.clear(); }

 private:
  struct Entry {
    FontRef font;
    std::uint64_t last_use = 0;
  };
  FontRef Measure(const TWPCharAttrRecord& attr, const std::string& name, int charset) const;
  void MakeRoom(size_t entries);

  TWPRTFText& text_;
  const LayoutSettings& settings_;
  const LayoutEvents& events_;
  std::unordered_map<std::uint64_t, Entry> entries_;
  size_t capacity_ = WPWidthCacheSize;
  std::uint64_t uses_ = 0;
};

}  // namespace quillbox::wp
