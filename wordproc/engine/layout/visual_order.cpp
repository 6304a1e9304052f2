#include <numeric>

#include "wordproc/engine/layout/positions.h"

namespace quillbox::wp {
namespace {

constexpr int kHebrewCharset = 177, kArabicCharset = 178;

bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }

// Whether the character keeps its order among its like.
bool RunsLeftToRight(const TWPRTFText& text, const TWPParRecord& par, int offset) {
  const char16_t c = par.CharAt(offset);
  if (IsDigit(c) || (c & 0xF800) == 0xD800) return true;
  if ((c == u',' || c == u'.') && IsDigit(par.CharAt(offset - 1)) && IsDigit(par.CharAt(offset + 1))) return true;
  const int charset = text.Header.Fonts[par.AttrAt(offset).Font].Charset;
  return text.ViewOptions.Has(wpAutoWriteRightToLeft) && charset != kHebrewCharset && charset != kArabicCharset;
}

}  // namespace

std::vector<int> GetVisualOrder(const TWPRTFText& text, TextLine line) {
  if (!text.ViewOptions.Has(wpWriteRightToLeft) && !line.par->Has(parRightToLeft)) return {};
  std::vector<int> order(line->Length());
  std::iota(order.rbegin(), order.rend(), line->start);
  const auto keeps_order = [&](int offset) { return RunsLeftToRight(text, *line.par, offset); };
  for (auto end = order.begin(); end != order.end();) {
    const auto start = std::find_if(end, order.end(), keeps_order);
    end = std::find_if_not(start, order.end(), keeps_order);
    std::reverse(start, end);
  }
  return order;
}

}  // namespace quillbox::wp
