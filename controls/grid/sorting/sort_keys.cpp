#include "controls/grid/sorting/sort_keys.h"

#include <algorithm>
#include <bit>

#include "controls/grid/adv_grid.h"
#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_markup.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

// A date begins with one or two digits and a slash.
bool LooksLikeDate(const std::string& text) {
  const size_t slash = text.find('/');
  return (slash == 1 || slash == 2) && slash + 1 < text.size() && IsDigit(text[slash - 1]) &&
         IsDigit(text[slash + 1]);
}

// "12.5%", "12.5 %" and " 12" are numbers as well.
std::string_view BareNumber(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  if (text.ends_with('%')) text.remove_suffix(text.ends_with(" %") ? 2 : 1);
  return text;
}

TSortStyle Detect(const std::string& text) {
  if (NumberTypeOf(BareNumber(text)) != NumberType::Other) return ssNumber;
  return LooksLikeDate(text) ? ssDateTime : ssText;
}

void Erase(std::string& text, const std::string& part) {
  const size_t place = part.empty() ? std::string::npos : text.find(part);
  if (place != std::string::npos) text.erase(place, part.size());
}

double ReadNumber(std::string text, const SortFormat& format, bool& whole) {
  Erase(text, format.suffix);
  Erase(text, format.prefix);
  bool grouped = format.style == ssNumberGrouped;
  if (format.style == ssAutoDetect) {
    text = std::string(BareNumber(text));
    grouped = NumberTypeOf(text) != NumberType::Other && ThousandsGrouped(text);
  }
  if (grouped) std::erase(text, Formats().thousand_separator);
  const size_t decimal = text.find(Formats().decimal_separator);
  if (decimal != std::string::npos) text[decimal] = '.';
  int code = 0;
  const double value = Val(text, code);
  whole = code == 0;
  return value;
}

void ReadValue(SortKey& key, TSortStyle style, const SortFormat& format) {
  if (key.value_style == style) return;
  key.value_style = style;
  key.value = 0;
  key.converted = true;
  switch (style) {
    case ssNumber:
    case ssNumberGrouped:
      key.value = ReadNumber(key.text, format, key.converted);
      if (key.empty) key.converted = true;
      break;
    case ssDateTime:
      if (!TryStrToDateTime(key.text, key.value)) key.value = 0;
      break;
    case ssDateDMY:
    case ssDateMDY: try { key.value = style == ssDateDMY ? ParseDateDMY(key.text) : ParseDateMDY(key.text);
      } catch (const EConvertError&) {
        key.value = 0;  // a day that no calendar has
      }
      break;
    default: break;
  }
}

}  // namespace

SortKey MakeSortKey(TAdvStringGrid& grid, int col, int row, const SortFormat& format) {
  SortKey key;
  key.text = grid.GetCellText(col, row);
  key.empty = key.text.empty();
  TSortStyle style = format.style;
  if (style == ssAutoDetect) {
    key.detected =
        grid.HasCellProperties(col, row) && grid.IsCheckBoxCell(col, row) ? ssCheckState : Detect(key.text);
    style = key.detected;
  }
  switch (style) {
    case ssTextUpper: key.text = UpperCase(key.text); break;
    case ssPlainText: key.text = StripHtml(key.text); break;
    case ssLocaleText: key.text = CollationKey(key.text, true); break;
    case ssLocaleTextNoCase: key.text = CollationKey(key.text, false); break;
    case ssImageIndex:
      key.value_style = ssImageIndex;
      key.value = grid.GetCellImage(col, row);
      key.converted = true;
      break;
    case ssCheckState: {
      bool state = false;
      grid.GetCheckBoxState(col, row, state);
      key.value_style = ssCheckState;
      key.value = state ? 1 : 0;
      key.converted = true;
      break;
    }
    default: break;
  }
  return key;
}

SortLead LeadOf(SortKey& key, const SortFormat& format) {
  const TSortStyle style = format.style == ssAutoDetect ? key.detected : format.style;
  SortLead lead;
  switch (style) {
    case ssText:
    case ssTextUpper:
    case ssTextExact:
    case ssLocaleText:
    case ssLocaleTextNoCase:
    case ssPlainText:
      for (size_t i = 0; i < 8; ++i) {
        lead.value = lead.value << 8 | (i < key.text.size() ? static_cast<unsigned char>(key.text[i]) : 0u);
      }
      lead.kind = SortLead::Kind::Text;
      break;
    case ssNumber:
    case ssNumberGrouped:
    case ssDateTime:
    case ssDateDMY:
    case ssDateMDY: {
      ReadValue(key, style, format);
      if (!key.converted) break;
      const auto bits = std::bit_cast<std::uint64_t>(key.value + 0.0);  // one zero, not two
      constexpr std::uint64_t sign = 1ull << 63;
      lead.value = bits & sign ? ~bits : bits | sign;
      lead.kind = style == ssNumber || style == ssNumberGrouped ? SortLead::Kind::Number : SortLead::Kind::Date;
      break;
    }
    default: break;
  }
  return lead;
}

namespace {

// What a cell is among others; an empty one counts as 0.
TSortStyle KindOf(SortKey& key, const SortFormat& format) {
  if (key.detected != ssNumber) return key.empty && key.detected == ssText ? ssNumber : key.detected;
  ReadValue(key, ssNumber, format);
  return key.converted ? ssNumber : ssText;
}

}  // namespace

int CompareSortKeys(SortKey& a, SortKey& b, const SortFormat& format, bool kinds_apart) {
  TSortStyle style = format.style == ssAutoDetect ? a.detected : format.style;
  if (kinds_apart && format.style == ssAutoDetect) {
    style = KindOf(a, format);
    const TSortStyle other = KindOf(b, format);
    if (style != other) return other == ssText || (style != ssText && style < other) ? -1 : 1;
  }
  switch (style) {
    case ssNumber:
    case ssNumberGrouped:
    case ssDateTime:
    case ssDateDMY:
    case ssDateMDY:
    case ssImageIndex:
    case ssCheckState:
      ReadValue(a, style, format);
      ReadValue(b, style, format);
      if (!a.converted && !b.converted) return 0;
      return a.value < b.value ? -1 : a.value > b.value ? 1 : 0;
    default: return a.text.compare(b.text);
  }
}

}  // namespace quillbox
