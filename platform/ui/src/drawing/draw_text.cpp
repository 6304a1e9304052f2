#include <vector>

#include "platform/ui/graphics.h"

// Our own layout of short texts, so that the same widths give the same lines on
// every machine.
namespace quillbox {
namespace {

constexpr int kTabStop = 8;  // average characters

struct Line {
  std::string text;
  int underlined = -1;  // index of the character with the accelerator mark
  int width = 0;
};

class Layout {
 public:
  Layout(const FontMetrics& metrics, int width, unsigned flags) : metrics_(metrics), room_(width), flags_(flags) {}

  std::vector<Line> Split(std::string_view text);
  // The widths of the characters of a line; a tab reaches to its stop.
  std::vector<int> Advances(std::string_view text) const;
  int Width(std::string_view text) const;
  void Shorten(Line& line) const;  // "..." for what does not fit
  // Lines below the rectangle are left out, and the last one seen says so.
  void KeepSeen(std::vector<Line>& lines, size_t seen) const;

 private:
  void AddParagraph(std::string text);
  size_t BreakAt(std::string_view text) const;
  void Add(std::string text);

  const FontMetrics& metrics_;
  int room_;
  unsigned flags_;
  std::vector<Line> lines_;
  int mark_ = -1;  // place of the accelerator in the paragraph being split
};

std::vector<int> Layout::Advances(std::string_view text) const {
  std::vector<int> advances;
  advances.reserve(text.size());
  const int stop = std::max(1, metrics_.average_width * kTabStop);
  int x = 0;
  for (const char c : text) {
    int width = metrics_.widths[static_cast<unsigned char>(c)];
    if (c == '\t' && (flags_ & dtExpandTabs)) width = (x / stop + 1) * stop - x;
    advances.push_back(width);
    x += width;
  }
  return advances;
}

int Layout::Width(std::string_view text) const {
  if (!(flags_ & dtExpandTabs) || text.find('\t') == text.npos) return metrics_.Width(text);
  int sum = 0;
  for (const int advance : Advances(text)) sum += advance;
  return sum;
}

void Layout::Add(std::string text) {
  Line line;
  const int length = static_cast<int>(text.size());
  if (mark_ >= 0 && mark_ < length) line.underlined = mark_;
  line.width = Width(text);
  line.text = std::move(text);
  lines_.push_back(std::move(line));
}

// How many characters the first line takes: up to the last blank that lets it fit,
// else the whole first word. An editor's text is broken inside a word instead.
size_t Layout::BreakAt(std::string_view text) const {
  const std::vector<int> advances = Advances(text);
  size_t blank = 0;
  int x = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == ' ' || text[i] == '\t') blank = i + 1;
    x += advances[i];
    if (x <= room_ || text[i] == ' ') continue;
    if (blank) return blank;
    if (flags_ & dtEditControl) return std::max<size_t>(i, 1);
    const size_t end = text.find_first_of(" \t", i);
    return end == text.npos ? text.size() : end + 1;
  }
  return text.size();
}

void Layout::AddParagraph(std::string text) {
  mark_ = -1;
  if (!(flags_ & dtNoPrefix)) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
      if (text[i] == '&' && i + 1 < text.size()) {
        ++i;
        if (text[i] != '&' && mark_ < 0) mark_ = static_cast<int>(plain.size());
      } else if (text[i] == '&') {
        break;
      }
      plain += text[i];
    }
    text = std::move(plain);
  }
  if (!(flags_ & dtWordBreak) || (flags_ & dtSingleLine)) return Add(std::move(text));
  std::string_view rest = text;
  do {
    const size_t length = BreakAt(rest);
    std::string_view line = rest.substr(0, length);
    rest.remove_prefix(length);
    // The blank at which a line was broken belongs to neither.
    while (!rest.empty() && !line.empty() && line.back() == ' ') line.remove_suffix(1);
    Add(std::string(line));
    mark_ -= static_cast<int>(length);
  } while (!rest.empty());
}

std::vector<Line> Layout::Split(std::string_view text) {
  if (flags_ & dtSingleLine) {
    AddParagraph(std::string(text));
    return std::move(lines_);
  }
  size_t start = 0;
  while (start <= text.size()) {
    const size_t end = std::min(text.find_first_of("\r\n", start), text.size());
    AddParagraph(std::string(text.substr(start, end - start)));
    if (end == text.size()) break;
    start = end + (text.substr(end, 2) == "\r\n" ? 2 : 1);
    if (start == text.size()) break;  // a line end closes the last line, it opens none
  }
  return std::move(lines_);
}

void Layout::Shorten(Line& line) const {
  if (line.width <= room_) return;
  const int dots = metrics_.Width("...");
  std::string text = line.text;
  while (text.size() > 1 && Width(text) + dots > room_) text.pop_back();
  line.text = text + "...";
  line.width = Width(line.text);
}

void Layout::KeepSeen(std::vector<Line>& lines, size_t seen) const {
  const bool cut = lines.size() > seen;
  if (cut) lines.resize(seen);
  for (Line& line : lines) Shorten(line);
  if (!cut || lines.back().text.ends_with("...")) return;
  lines.back().text += "...";
  lines.back().width = Width(lines.back().text);
  Shorten(lines.back());
}

}  // namespace

int TCanvas::DrawText(std::string_view text, TRect& rect, unsigned flags) {
  const FontMetrics& metrics = font_.Metrics();
  const int down = Downwards();  // which way the next line lies
  Layout layout(metrics, rect.Width(), flags);
  std::vector<Line> lines = layout.Split(text);
  const int line_height = metrics.height + (flags & dtExternalLeading ? metrics.external_leading : 0);
  const int height = static_cast<int>(lines.size()) * line_height;

  if (flags & dtCalcRect) {
    int width = 0;
    for (const Line& line : lines) width = std::max(width, line.width);
    rect.right = rect.left + width;
    rect.bottom = rect.top + down * height;
    return height;
  }

  const int room = rect.Height() * down;
  if (flags & dtEndEllipsis) layout.KeepSeen(lines, std::max(1, room / std::max(1, line_height)));

  int top = rect.top;
  if ((flags & dtSingleLine) && (flags & dtVCenter))
    top += down * ((room - line_height) / 2);
  else if ((flags & dtSingleLine) && (flags & dtBottom))
    top = rect.bottom - down * line_height;

  bool wide = height > room;
  for (const Line& line : lines) wide = wide || line.width > rect.Width();
  if (wide) {
    Save();
    IntersectClipRect(rect);
  }
  int y = top;
  for (const Line& line : lines) {
    const int below = (y - rect.top) * down + line_height;
    if ((flags & dtEditControl) && below > room && y != top) break;  // no half lines in an editor
    int x = rect.left;
    if (flags & dtCenter)
      x += (rect.Width() - line.width) / 2;
    else if (flags & dtRight)
      x = rect.right - line.width;
    // The marked character is drawn by itself, with its line.
    const std::vector<int> advances = layout.Advances(line.text);
    const std::string_view whole = line.text;
    // A shortened line may have lost it.
    const size_t mark =
        line.underlined < 0 ? whole.size() : std::min(whole.size(), static_cast<size_t>(line.underlined));
    const size_t cuts[] = {0, mark, std::min(mark + 1, whole.size()), whole.size()};
    for (int part = 0; part < 3; ++part) {
      const size_t length = cuts[part + 1] - cuts[part];
      const std::span<const int> widths = std::span(advances).subspan(cuts[part], length);
      DrawChars(x, y, whole.substr(cuts[part], length), widths, part == 1);
      for (const int width : widths) x += width;
    }
    y += down * line_height;
  }
  if (wide) Restore();
  return height;
}

}  // namespace quillbox
