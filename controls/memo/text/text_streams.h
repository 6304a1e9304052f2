#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "controls/memo/text/memo_text.h"
#include "platform/base/streams.h"

namespace quillbox::memo {

enum TMemoLineBreak { pbCRLF, pbLFCR, pbCR, pbLF };

// Hears how far a long piece of work has come, in percent.
using PercentReport = std::function<void(int)>;

// ---- Plain text ----
struct TextRules {
  TMemoLineBreak line_break = pbCRLF;
  char null_replacement = '\0';  // none: a NUL ends the text
  bool discard_trailing_blanks = false;
};

struct LoadedText {
  std::vector<ParagraphRecord> paragraphs;
  std::optional<TMemoLineBreak> last_break;
};
LoadedText ReadText(TStream& stream, const TextRules& rules, const PercentReport& report = {});
void WriteText(TStream& stream, const MemoText& text, const TextRules& rules, const PercentReport& report = {});

// Every CR, LF, CR LF and LF CR becomes CR LF.
std::string AdjustLineBreaks(std::string_view text);

// ---- Text with its lines and format entries, so that neither need be made again ----
void WriteState(TStream& stream, const MemoText& text, int longest_line);
std::vector<ParagraphRecord> ReadState(TStream& stream);  // raises EReadError

}  // namespace quillbox::memo
