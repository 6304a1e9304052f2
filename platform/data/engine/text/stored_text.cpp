#include "platform/data/engine/text/stored_text.h"

#include <algorithm>
#include <vector>

#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {

constexpr std::string_view kSoftBreak = "\x8D\n";
constexpr std::size_t kTellingRun = 3;  // fewer equal letters are chance

// What would not come back from the text that is shown for it.
struct StandIn {
  std::size_t place, length;  // in the shown text
  std::string_view stored;
  bool soft_break;
};

// Those that came along with a piece, with their places in the new text. A letter needs a piece
// of some length.
std::vector<StandIn> Kept(const std::vector<StandIn>& stand_ins, std::string_view before,
                          const std::vector<CommonRun>& pieces, std::size_t least_for_letters) {
  std::vector<StandIn> kept;
  for (const CommonRun& piece : pieces) {
    const std::size_t end = piece.before + piece.length;
    auto next = std::ranges::lower_bound(stand_ins, piece.before, {}, &StandIn::place);
    for (; next != stand_ins.end() && next->place < end && next->place + next->length <= end; ++next) {
      const bool letter = next->length > 0 && IsCharAlpha(before[next->place]);
      if (letter && piece.length < least_for_letters) continue;
      kept.push_back(*next);
      kept.back().place = piece.after + (next->place - piece.before);
    }
  }
  return kept;
}

[[noreturn]] void Refuse(const std::string& column, const std::string& reason) {
  throw EngineError(kAdsValueRefused, "The text cannot be stored in column \"" + column + "\": " + reason);
}

}  // namespace

// Windows programs store a formatted text as it is, whatever page the table names. In other tables
// it has been converted along with all texts.
bool StoredText::NamesItsOwnEncoding(std::string_view text) const {
  const std::size_t start = std::min(text.find_first_not_of(" \t\r\n"), text.size());
  return encoding_.IsWindowsPage() && text.substr(start).starts_with("{\\rtf");
}

std::size_t StoredText::SoftBreakAt(std::string_view stored) const {
  if (!soft_breaks_) return 0;
  const std::size_t blank = stored.starts_with(' ') ? 1 : 0;
  return stored.substr(blank).starts_with(kSoftBreak) ? blank + kSoftBreak.size() : 0;
}

void StoredText::Show(std::string& text) const {
  if (NamesItsOwnEncoding(text)) return;
  if (soft_breaks_ && text.find(kSoftBreak) != std::string::npos) {
    std::size_t out = 0;
    for (std::size_t in = 0; in < text.size();) {
      const std::size_t soft = SoftBreakAt(std::string_view(text).substr(in));
      text[out++] = soft ? ' ' : text[in];
      in += std::max<std::size_t>(soft, 1);
    }
    text.resize(out);
  }
  text.resize(encoding_.ToProcess(text.data(), text.size()));
}

std::string StoredText::Store(std::string_view text, std::string_view old_stored, const std::string& column,
                              const TextOrigins* origins) const {
  if (Plain() || NamesItsOwnEncoding(text)) return std::string(text);
  std::string before;
  std::vector<StandIn> stand_ins, kept;
  const auto read = [&](std::string_view old) {
    before.clear();
    stand_ins.clear();
    while (!old.empty()) {
      const std::size_t place = before.size(), soft = SoftBreakAt(old);
      if (soft) before += ' ';
      const std::string_view stored = old.substr(0, soft ? soft : encoding_.ShowFirst(old, before));
      if (encoding_.ToFile(std::string_view(before).substr(place)) != stored)
        stand_ins.push_back({place, before.size() - place, stored, soft > 0});
      old.remove_prefix(stored.size());
    }
  };

  if (origins) {
    for (const TextSource& source : *origins) {
      read(source.stored);
      const std::vector<StandIn> from_here = Kept(stand_ins, before, source.pieces, 0);
      kept.insert(kept.end(), from_here.begin(), from_here.end());
    }
    std::ranges::sort(kept, {}, &StandIn::place);
  } else if (read(old_stored); !stand_ins.empty()) {
    const auto runs = FindCommonRuns(before, text);
    if (runs)
      kept = Kept(stand_ins, before, *runs, std::min(kTellingRun, before.size()));
    else if (std::any_of(stand_ins.begin(), stand_ins.end(), [](const StandIn& s) { return !s.soft_break; }))
      Refuse(column,
             "it holds characters that cannot be shown here, and so much has changed that they would be "
             "lost. Save the changes in smaller steps, or empty the text first.");
  }

  std::string stored;
  auto next = kept.begin();
  for (std::size_t i = 0; i < text.size();) {
    if (next != kept.end() && next->place == i) {
      stored += next->stored;
      i += next++->length;
    } else if (encoding_.AppendToFile(text[i], stored)) {
      ++i;
    } else {
      Refuse(column, "the character set of the table has no \"" + std::string(1, text[i]) + "\". Replace it.");
    }
  }
  return stored;
}

}  // namespace quillbox
