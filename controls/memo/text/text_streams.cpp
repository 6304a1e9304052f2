#include "controls/memo/text/text_streams.h"

#include <algorithm>
#include <array>

namespace quillbox::memo {
namespace {

constexpr std::array<std::string_view, 4> kBreakBytes = {"\r\n", "\n\r", "\r", "\n"};
constexpr int kParagraphsPerReport = 4096;

// The kind of the break that `text` begins with.
TMemoLineBreak BreakAtStart(std::string_view text) {
  const auto kind = std::find_if(kBreakBytes.begin(), kBreakBytes.end(),
                                 [text](std::string_view bytes) { return text.starts_with(bytes); });
  return static_cast<TMemoLineBreak>(kind - kBreakBytes.begin());
}

// Calls `take` with each paragraph and returns the kind of the last break.
template <class Take>
std::optional<TMemoLineBreak> ForEachParagraph(std::string_view text, const Take& take) {
  std::optional<TMemoLineBreak> last;
  for (;;) {
    const auto end = std::find_if(text.begin(), text.end(), [](char c) { return c == '\r' || c == '\n'; });
    const auto length = static_cast<size_t>(end - text.begin());
    take(text.substr(0, length));
    if (length == text.size()) return last;
    last = BreakAtStart(text.substr(length));
    text.remove_prefix(length + kBreakBytes[*last].size());
  }
}

}  // namespace

LoadedText ReadText(TStream& stream, const TextRules& rules, const PercentReport& report) {
  const std::int64_t start = stream.GetPosition();
  std::string bytes = stream.ReadToEnd();
  if (rules.null_replacement != '\0') std::replace(bytes.begin(), bytes.end(), '\0', rules.null_replacement);
  if (const size_t end = bytes.find('\0'); end != bytes.npos) {
    bytes.resize(end);
    stream.SetPosition(start + static_cast<std::int64_t>(end));
  }

  LoadedText loaded;
  loaded.last_break = ForEachParagraph(bytes, [&](std::string_view text) {
    loaded.paragraphs.emplace_back().text = rules.discard_trailing_blanks ? WithoutTrailingBlanks(text) : text;
    if (report && loaded.paragraphs.size() % kParagraphsPerReport == 0)
      report(static_cast<int>((text.data() - bytes.data()) * 99 / std::ssize(bytes)));
  });
  return loaded;
}

void WriteText(TStream& stream, const MemoText& text, const TextRules& rules, const PercentReport& report) {
  std::string bytes;
  for (int i = 0; i < text.ParagraphCount(); ++i) {
    const std::string& stored = text.Paragraph(i).text;
    const std::string written = text.StaticFormat ? WithoutEmptyCodePairs(stored) : stored;
    if (i > 0) bytes += kBreakBytes[rules.line_break];
    bytes += rules.discard_trailing_blanks ? WithoutTrailingBlanks(written) : written;
    if ((i + 1) % kParagraphsPerReport != 0) continue;
    stream.WriteText(bytes);
    bytes.clear();
    if (report) report(static_cast<int>(std::int64_t{i} * 99 / text.ParagraphCount()));
  }
  stream.WriteText(bytes);
}

std::string AdjustLineBreaks(std::string_view text) {
  std::string result;
  ForEachParagraph(text, [&](std::string_view paragraph) { result.append(paragraph).append(kBreak); });
  result.resize(result.size() - kBreak.size());
  return result;
}

}  // namespace quillbox::memo
