#include "charting/engine/drawing/paint.h"

#include "charting/engine/core/palette.h"

namespace quillbox::chart {

Fill Fill::Shaded(double darkness) const {
  const auto shade = [darkness](TColor c) { return darkness >= 0 ? Darker(c, darkness) : Lighter(c, -darkness); };
  Fill shaded = *this;
  shaded.color = shade(color);
  shaded.hatch_color = shade(hatch_color);
  if (gradient)
    shaded.gradient = {gradient->direction, shade(gradient->start), shade(gradient->middle), shade(gradient->end)};
  return shaded;
}

TextStyle::TextStyle(const TFont& font, double scale)
    : color(font.GetColor()), spec_(font.Spec()), styles_(font.GetStyle()) {
  SetHeight(spec_.height * scale);
}

void TextStyle::SetHeight(double height) {
  constexpr int kSmallest = 4, kLargest = 400;
  const int pixels = std::clamp(std::abs(ToPixel(height)), kSmallest, kLargest);
  spec_.height = height > 0 ? pixels : -pixels;
  metrics_ = &Measurer().Metrics(spec_);
}

TextStyle TextStyle::Scaled(double factor) const {
  TextStyle scaled = *this;
  scaled.SetHeight(spec_.height * factor);
  return scaled;
}

TextStyle TextStyle::In(TColor other) const {
  TextStyle coloured = *this;
  coloured.color = other;
  return coloured;
}

double TextStyle::LineWidth(std::string_view line) const {
  return std::max(0.0, metrics_->Width(line) + spacing * static_cast<double>(line.size()));
}

Size TextStyle::Measure(std::string_view text) const {
  Size size;
  while (!text.empty()) {
    size.width = std::max(size.width, LineWidth(TakeLine(text)));
    size.height += LineHeight();
  }
  return size;
}

std::string TextStyle::Shortened(const std::string& text, double width) const {
  if (Measure(text).width <= width) return text;
  std::string_view rest = text;
  const std::string_view line = TakeLine(rest);
  double left = width - LineWidth("...");
  size_t begin = 0, end = line.size();
  while (begin < end) {
    const bool from_front = begin <= line.size() - end;
    left -= LineWidth(line.substr(from_front ? begin : end - 1, 1));
    if (left < 0) break;
    from_front ? ++begin : --end;
  }
  return std::string(line.substr(0, begin)) + "..." + std::string(line.substr(end));
}

std::string TextStyle::Wrapped(const std::string& text, double width) const {
  std::string wrapped = text;
  size_t line_start = 0, last_blank = std::string::npos;
  for (size_t i = 0; i <= text.size(); ++i) {
    if (i < text.size() && text[i] != ' ') continue;
    if (last_blank != std::string::npos &&
        LineWidth(std::string_view(text).substr(line_start, i - line_start)) > width) {
      wrapped[last_blank] = '\r';
      line_start = last_blank + 1;
    }
    last_blank = i;
  }
  return wrapped;
}

void TextStyle::ApplyTo(TFont& font) const {
  font.SetName(spec_.name);
  font.SetHeight(spec_.height);
  font.SetStyle(styles_);
}

std::string_view TakeLine(std::string_view& text) {
  size_t end = 0;
  while (end < text.size() && text[end] != '\r' && text[end] != '\n') ++end;
  const std::string_view line = text.substr(0, end);
  text.remove_prefix(std::min(text.size(), end + (text.substr(end, 2) == "\r\n" ? 2 : 1)));
  return line;
}

}  // namespace quillbox::chart
