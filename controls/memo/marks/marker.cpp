#include "controls/memo/marks/marker.h"

#include <algorithm>
#include <utility>

namespace quillbox::memo {
namespace {

// Adds an entry behind all others; it takes the place of one at the same column.
void Append(std::vector<DynFormatEntry>& entries, const DynFormatEntry& entry, int column) {
  if (!entries.empty() && entries.back().column == column)
    entries.back() = entry;
  else
    entries.push_back(entry);
  entries.back().column = column;
  entries.back().style |= kRuleMade;
}

int FirstDifferingColumn(const std::vector<DynFormatEntry>& a, const std::vector<DynFormatEntry>& b) {
  const auto same = [](const DynFormatEntry& x, const DynFormatEntry& y) {
    return x.column == y.column && x.style == y.style;
  };
  const auto [in_a, in_b] = std::mismatch(a.begin(), a.end(), b.begin(), b.end(), same);
  return std::min(in_a != a.end() ? in_a->column : kLongestText, in_b != b.end() ? in_b->column : kLongestText);
}

// A flag for each character in which no keyword may be found; empty when there is none.
std::vector<bool> ClosedToKeywords(const ParagraphRecord& paragraph) {
  std::vector<bool> closed;
  const int count = static_cast<int>(paragraph.entries.size());
  for (int i = 0; i <= count; ++i) {
    const DynFormatEntry& state = paragraph.EntryBefore(i);
    if (!state.Formats() || (state.context == 0 && state.level + 1 < kMostOpenRules)) continue;
    closed.resize(paragraph.text.size());
    const int to = i < count ? paragraph.entries[i].column : paragraph.Length();
    std::fill(closed.begin() + (i > 0 ? state.column : 0), closed.begin() + to, true);
  }
  return closed;
}

}  // namespace

void Marker::SetUpperCaseType(TpmUpperCase how) {
  upper_case_ = how;
  Keywords.SetUpperCaseType(how);
  StartStopKeys.SetUpperCaseType(how);
}

void Marker::Forget() {
  for (int i = 0; i < text_.ParagraphCount(); ++i) {
    ParagraphRecord& paragraph = text_.Paragraph(i);
    paragraph.marked = false;
    paragraph.entries.clear();
    paragraph.start_state = {};
    text_.Invalidate(i);
  }
}

void Marker::Mark(int index) {
  ParagraphRecord& paragraph = text_.Paragraph(index);
  if (!std::exchange(paragraph.marked, true)) {
    std::vector<DynFormatEntry> before;
    if (paragraph.unchanged_columns > 0) before = paragraph.entries;
    paragraph.entries.clear();
    ParseStartStop(index);
    ParseKeywords(index);
    text_.Invalidate(index, FirstDifferingColumn(before, paragraph.entries));
  }
  if (index + 1 == text_.ParagraphCount()) return;
  ParagraphRecord& next = text_.Paragraph(index + 1);
  if (next.start_state.SameFormat(paragraph.EndState())) return;
  next.start_state = paragraph.EndState();
  next.marked = false;
  text_.Invalidate(index + 1);
}

// ---- Start and stop keys ----

void Marker::ParseStartStop(int index) {
  const ParagraphRecord& paragraph = text_.Paragraph(index);
  for (std::optional<int> column = 0; column;) {
    const DynFormatEntry& state = paragraph.EndState();
    if (const std::optional<int> key = OwnKeyOf(state))
      column = CloseSpan(index, *column, *key);
    else if (state.level >= 0 && Highlighter)
      column = AskHighlighter(&TMemoHighlighter::MatchStop, index, *column, paragraph.Length());
    else
      column = OpenSpan(index, *column);
  }
}

std::optional<int> Marker::OwnKeyOf(const DynFormatEntry& state) const {
  if (state.level < 0 || state.stack[state.level] >= 0) return std::nullopt;
  const int key = state.stack[state.level] - kStartStopBase;
  return key >= 0 && key < StartStopKeys.Count() ? std::optional(key) : std::nullopt;
}

// These three return the column at which the search goes on, or nothing when the paragraph is done.
template <class Hook>
std::optional<int> Marker::AskHighlighter(Hook hook, int index, int column, int limit) {
  if (!Highlighter) return std::nullopt;
  const int start = text_.ParagraphStart(index);
  TMemoNavigator current(text_, start + column), end(text_, start + limit);
  current.SkipEntriesHere();
  if (!((*Highlighter).*hook)(current, end, StartStopKeys.Count())) return std::nullopt;
  const ParagraphRecord& paragraph = text_.Paragraph(index);
  const int read_to =
      std::max(current.GetOffset() - start, paragraph.entries.empty() ? 0 : paragraph.EndState().column);
  const int next = std::max(read_to, column + 1);  // a hook that stands still must not hold the program up
  return next <= paragraph.Length() ? std::optional(next) : std::nullopt;
}

std::optional<int> Marker::OpenSpan(int index, int column) {
  ParagraphRecord& paragraph = text_.Paragraph(index);
  std::optional<TStartStopKeyList::Start> start;
  if (ApplyStartStopKeys && paragraph.EndState().level + 1 < kMostOpenRules)
    start = StartStopKeys.FindStart(paragraph.text, column, Separators);
  const int limit = start ? start->column : paragraph.Length();
  if (const std::optional<int> next = AskHighlighter(&TMemoHighlighter::MatchStart, index, column, limit))
    return next;
  if (!start) return std::nullopt;

  const StartStopInfo& key = StartStopKeys.Get(start->key);
  const int length = static_cast<int>(key.start_key.size());
  DynFormatEntry entry = key.Inside(paragraph.EndState(), start->key + kStartStopBase);
  entry.key_length = length + (key.options & kWholeWord && !Separators.Contains(key.start_key.back()) ? 1 : 0);
  entry.stop_length = static_cast<int>(key.stop_key.size());
  Append(paragraph.entries, entry, start->column);
  return start->column + length;
}

std::optional<int> Marker::CloseSpan(int index, int column, int key) {
  ParagraphRecord& paragraph = text_.Paragraph(index);
  const std::optional<int> end = StartStopKeys.FindStop(key, paragraph.text, column, Separators);
  // Start keys are not looked for inside a span, so what lies around this one is plain text.
  const DynFormatEntry plain;
  if (!end) {
    if (StartStopKeys.Get(key).ends_with_paragraph) Append(paragraph.entries, plain, paragraph.Length());
    return std::nullopt;
  }
  const std::optional<int> next = StartStopKeys.ContinuationOf(key);
  Append(paragraph.entries, next ? StartStopKeys.Get(*next).Inside(plain, *next + kStartStopBase) : plain, *end);
  return end;
}

// ---- Keywords ----

void Marker::ParseKeywords(int index) {
  if (Highlighter) {
    TMemoNavigator start(text_, text_.ParagraphStart(index)), end(text_, text_.ParagraphEnd(index));
    Highlighter->HighlightRange(start, end, Keywords.GetCount());
  }
  if (!ApplyKeyWords || Keywords.Empty()) return;
  ParagraphRecord& paragraph = text_.Paragraph(index);
  const KeywordSearch& search = Keywords.Search();
  const std::vector<KeywordSearch::Hit> hits = search.Find(paragraph.text, Separators, ClosedToKeywords(paragraph));
  if (hits.empty()) return;

  const std::vector<DynFormatEntry> spans = paragraph.entries;
  std::vector<DynFormatEntry>& merged = paragraph.entries;
  merged.clear();
  merged.reserve(spans.size() + 2 * hits.size());
  auto span = spans.begin();
  const auto state = [&]() -> const DynFormatEntry& {
    return span == spans.begin() ? paragraph.start_state : span[-1];
  };
  for (const KeywordSearch::Hit& hit : hits) {
    for (; span != spans.end() && span->column <= hit.from; ++span) Append(merged, *span, span->column);
    Append(merged, search.Info(hit.key).Inside(state(), hit.key), hit.from);
    merged.back().key_length = merged.back().stop_length = hit.to - hit.from;
    while (span != spans.end() && span->column <= hit.to) ++span;
    Append(merged, state(), hit.to);
  }
  merged.insert(merged.end(), span, spans.end());
}

void Marker::SetDynFormat(int from, int to, bool rule_made, const DynFormatEntry& entry) {
  const TextPlace first = text_.PlaceOf(std::min(from, to)), last = text_.PlaceOf(std::max(from, to));
  const DynFormatEntry behind = text_.Paragraph(last.paragraph).EntryAt(last.column);
  const bool applies = rule_made || text_.Paragraph(first.paragraph).EntryAt(first.column).Formats();
  for (int i = first.paragraph; i <= last.paragraph; ++i) {
    ParagraphRecord& paragraph = text_.Paragraph(i);
    const int start = i == first.paragraph ? std::min(first.column, paragraph.Length()) : 0;
    const int end = i == last.paragraph ? std::min(last.column, paragraph.Length()) : paragraph.Length();
    std::vector<DynFormatEntry> inside;
    if (i > first.paragraph)
      paragraph.start_state = text_.Paragraph(i - 1).EndState();
    else if (applies)
      Append(inside, entry, start);
    if (i == last.paragraph) Append(inside, behind, end);

    std::vector<DynFormatEntry>& entries = paragraph.entries;
    const auto place = entries.erase(entries.begin() + paragraph.EntriesBefore(start),
                                     entries.begin() + paragraph.EntriesBefore(end + 1));
    entries.insert(place, inside.begin(), inside.end());
    text_.Invalidate(i, start);
  }
}

}  // namespace quillbox::memo
