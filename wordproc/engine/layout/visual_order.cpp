#include "wordproc/engine/layout/visual_order.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <numeric>

#include "platform/base/unicode.h"

namespace quillbox::wp {
namespace {

bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }

// Whether the character keeps its order among its like.
bool RunsLeftToRight(const TWPRTFText& text, const TWPParRecord& par, int offset) {
  const char16_t c = par.CharAt(offset);
  if (IsDigit(c) || IsSurrogate(c)) return true;
  if ((c == u',' || c == u'.') && IsDigit(par.CharAt(offset - 1)) && IsDigit(par.CharAt(offset + 1))) return true;
  return text.ViewOptions.Has(wpAutoWriteRightToLeft) &&
         !RunsRightToLeft(text.Header.Fonts[par.AttrAt(offset).Font].Charset);
}

// Spares nearly every line the full rules: Hebrew to Arabic, and their presentation forms.
bool MayRunBackwards(char16_t c) { return c >= 0x0590 && (c < 0x0900 || (c >= 0xFB1D && c < 0xFEFF)); }

}  // namespace

VisualOrder::VisualOrder(const TWPRTFText& text, TextLine line)
    : line_(line), turned_round_(text.ViewOptions.Has(wpWriteRightToLeft) || line.par->Has(parRightToLeft)) {
  if (turned_round_)
    TurnRound(text);
  else
    OrderByLetters();
}

void VisualOrder::TurnRound(const TWPRTFText& text) {
  offsets_.resize(line_->Length());
  std::iota(offsets_.rbegin(), offsets_.rend(), line_->start);
  const auto keeps_order = [&](int offset) { return RunsLeftToRight(text, *line_.par, offset); };
  for (auto end = offsets_.begin(); end != offsets_.end();) {
    const auto start = std::find_if(end, offsets_.end(), keeps_order);
    end = std::find_if_not(start, offsets_.end(), keeps_order);
    std::reverse(start, end);
  }
}

void VisualOrder::OrderByLetters() {
  const std::u16string_view all = line_.par->Text();
  std::u16string_view chars = all.substr(line_->start, line_->Length());
  if (std::none_of(chars.begin(), chars.end(), MayRunBackwards)) return;
  // The blanks at which the line broke go on hanging over the right margin.
  while (!line_.IsLast() && chars.back() <= u' ') chars.remove_suffix(1);
  const int length = static_cast<int>(chars.size());

  const bool starts_right = ubidi_getBaseDirection(all.data(), line_.par->Length()) == UBIDI_RTL;
  const icu::LocalUBiDiPointer bidi(ubidi_open());
  std::vector<int> order(line_->Length());
  std::iota(order.begin(), order.end(), 0);
  UErrorCode status = U_ZERO_ERROR;
  ubidi_setPara(bidi.getAlias(), chars.data(), length, starts_right ? UBIDI_RTL : UBIDI_LTR, nullptr, &status);
  ubidi_getVisualMap(bidi.getAlias(), order.data(), &status);
  if (U_FAILURE(status)) return;

  for (int i = 0; i < length; ++i) {
    backwards_.push_back(ubidi_getLevelAt(bidi.getAlias(), order[i]) % 2 != 0);
    const bool pair_is_turned = i > 0 && order[i - 1] == order[i] + 1 && U16_IS_LEAD(chars[order[i]]);
    if (pair_is_turned) std::swap(order[i - 1], order[i]);
  }
  for (const int index : order) offsets_.push_back(line_->start + index);
}

char16_t VisualOrder::ShownAt(int index) const {
  const char16_t c = line_.par->Text()[OffsetAt(index)];
  return RunsBackwards(index) ? static_cast<char16_t>(u_charMirror(c)) : c;
}

int VisualOrder::CountLeftOf(int offset) const {
  const int before = std::clamp(offset - line_->start, 0, line_->Length());
  if (turned_round_) return line_->Length() - before;
  if (offsets_.empty()) return before;
  // The caret stands where its character begins; at the line's end, where the last one ends.
  const bool at_end = before == line_->Length();
  const auto character = std::find(offsets_.begin(), offsets_.end(), line_->start + before - at_end);
  const int index = static_cast<int>(character - offsets_.begin());
  return RunsBackwards(index) != at_end ? index + 1 : index;
}

int VisualOrder::OffsetBehind(int count) const {
  if (turned_round_) return line_->end - count;
  if (offsets_.empty()) return line_->start + count;
  const bool at_right_end = count == line_->Length();
  const int index = count - at_right_end;
  const int offset = offsets_[index] + (RunsBackwards(index) != at_right_end);
  return U16_IS_TRAIL(line_.par->CharAt(offset)) ? offset + 1 : offset;
}

}  // namespace quillbox::wp
