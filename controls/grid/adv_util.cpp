#include "controls/grid/adv_util.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/graphics.h"

// Kinds of text, lines, quotes, letter case, colours. Numbers and dates:
// adv_util_numbers.cpp; the row filter: adv_util_filter.cpp.
namespace quillbox {

// ---- Kinds of text ----

TextKind CellTextKind(std::string_view text, bool html_allowed) {
  if (text.empty()) return TextKind::Plain;
  if (text.front() == '=') return TextKind::Formula;
  if (text.starts_with("{\\")) return TextKind::RichText;
  if (!html_allowed) return TextKind::Plain;
  for (size_t i = text.find('<'); i != text.npos && i + 1 < text.size(); i = text.find('<', i + 1)) {
    const char next = text[i + 1];
    if (next == '/' || next == 'B' || next == 'I') return TextKind::Html;
  }
  return TextKind::Plain;
}

bool IsURL(std::string_view text) { return text.find("://") != text.npos || text.find("mailto:") != text.npos; }

void StripURLPrefix(std::string& text) {
  for (const std::string_view prefix : {"://", "mailto:"}) {
    const size_t place = text.find(prefix);
    if (place == text.npos) continue;
    text.erase(0, place + prefix.size());
    return;
  }
}

// ---- Lines and quotes ----

int LineCount(std::string_view text, bool multi_line) {
  return multi_line ? 1 + static_cast<int>(std::count(text.begin(), text.end(), '\r')) : 1;
}

std::string TakeFirstLine(std::string& text, bool multi_line) {
  const size_t end = text.find('\r');
  if (end == text.npos || !multi_line) {
    std::string line = text.substr(0, end);
    text.clear();
    return line;
  }
  std::string line = text.substr(0, end);
  text.erase(0, text.compare(end, 2, "\r\n") == 0 ? end + 2 : end + 1);
  return line;
}

namespace {
std::string Replaced(std::string_view text, std::string_view what, std::string_view by) {
  std::string result;
  result.reserve(text.size());
  size_t start = 0;
  for (size_t place; (place = text.find(what, start)) != text.npos; start = place + what.size()) {
    result.append(text, start, place - start).append(by);
  }
  return result.append(text, start);
}
}  // namespace

std::string EscapedNewlines(std::string_view text) { return Replaced(text, "\\n", "\r"); }
std::string CRToBreak(std::string_view text) { return Replaced(text, "\r", "<br>"); }
std::string LFToCRLF(std::string_view text) { return Replaced(text, "\n", "\r\n"); }
std::string RemoveCR(std::string_view text) { return Replaced(text, "\r", ""); }
std::string CRToTilde(std::string_view text) { return Replaced(Replaced(text, "\r", "~"), "\n", ""); }

std::string QuoteForCSV(std::string_view text) {
  return '"' + Replaced(Replaced(text, "\r\n", "\n"), "\"", "\"\"") + '"';
}

std::string WithLineBreaks(std::string_view text, std::string_view by) {
  if (text.find_first_of("\r\n") == text.npos) return std::string(text);
  return Replaced(Replaced(Replaced(text, "\r\n", "\n"), "\r", "\n"), "\n", by);
}

// ---- Letter case ----

std::string ProperCase(std::string_view text) {
  constexpr std::string_view kBeforeCapital = " ',-.";
  std::string result(text);
  bool capital = true;
  for (size_t i = 0; i < result.size(); ++i) {
    if (kBeforeCapital.find(result[i]) != kBeforeCapital.npos) {
      capital = true;
      continue;
    }
    result[i] = capital ? UpperChar(result[i]) : LowerChar(result[i]);
    const std::string_view done(result.data(), i + 1);
    const bool near_end = i + 3 >= result.size();  // Henry III
    capital = done.ends_with("Mc") || (near_end && (done.ends_with(" I") || done.ends_with(" II")));
  }
  return result;
}

// ---- Colours and drawing ----

std::string ColorToHexText(TColor color) {
  const TColor rgb = ColorToRGB(color);
  return IntToHex(RedOf(rgb), 2) + IntToHex(GreenOf(rgb), 2) + IntToHex(BlueOf(rgb), 2);
}

void DrawErrorUnderline(TCanvas& canvas, const std::string& text, int from, int length, const TRect& rect,
                        int vertical_offset) {
  const int count = static_cast<int>(text.size());
  const auto place = [&](int characters) {  // behind so many of them
    const auto part = std::string_view(text).substr(0, static_cast<size_t>(std::clamp(characters, 0, count)));
    return rect.left + canvas.TextWidth(part) + (characters > count ? 4 : 0);
  };
  const int end = place(from - 1 + length);
  const int bottom = rect.top + canvas.TextHeight() + 3 + vertical_offset;
  canvas.Pen().SetColor(clRed);
  canvas.Pen().SetWidth(2);
  int x = place(from - 1);
  canvas.MoveTo(x, bottom);
  for (bool up = true; x < end; up = !up) {
    x += 3;
    canvas.LineTo(x, up ? bottom - 3 : bottom);
  }
  canvas.Pen().SetWidth(1);
}

}  // namespace quillbox
