#pragma once

#include <array>
#include <compare>
#include <string>
#include <string_view>

namespace quillbox {

// What decides the widths of a text. Height is in pixels of the device: negative
// means the height of the characters, positive that of the whole cell.
struct FontSpec {
  std::string name;
  int height = -11;
  bool bold = false;
  bool italic = false;
  bool fixed_pitch = false;
  int charset = 1;  // which characters the bytes stand for; 1: those of the process code page
  // NOLINTNEXTLINE(modernize-use-nullptr): it sees a 0 in the comparison that the compiler makes
  auto operator<=>(const FontSpec&) const = default;
};

// Every character has one whole advance width, without kerning: the sum of the
// widths is the width that is drawn, on every device.
struct FontMetrics {
  int height = 0;  // ascent + descent
  int ascent = 0;
  int descent = 0;
  int internal_leading = 0;
  int external_leading = 0;
  int average_width = 0;
  int max_width = 0;
  std::array<short, 256> widths{};  // by byte of the process code page

  int Width(std::string_view text) const {
    int sum = 0;
    for (const char c : text) sum += widths[static_cast<unsigned char>(c)];
    return sum;
  }
  // How many leading characters fit into `width`.
  int Fitting(std::string_view text, int width) const;
};

// Measuring is an interface, so that layouts can be tested with fixed widths and
// give the same lines on every machine. References stay valid until the measurer
// is replaced or the code page changes.
class TextMeasurer {
 public:
  virtual ~TextMeasurer() = default;
  virtual const FontMetrics& Metrics(const FontSpec& font) = 0;
  // Of a 16-bit character. Unless overridden, that of the nearest byte.
  virtual int WideWidth(const FontSpec& font, char16_t character);
};
TextMeasurer& Measurer();                          // the injected one, else that of the user interface
void SetMeasurer(TextMeasurer* measurer);          // borrowed; null: back to the standard one
void SetStandardMeasurer(TextMeasurer* measurer);  // the user interface sets it at its start

// Each character is half as wide as its height, rounded up; ascent four fifths.
// Used when no user interface runs, and by tests.
class PlainMeasurer : public TextMeasurer {
 public:
  const FontMetrics& Metrics(const FontSpec& font) override;
};

}  // namespace quillbox
