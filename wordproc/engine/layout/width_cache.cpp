#include "wordproc/engine/layout/width_cache.h"

#include <cmath>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/unicode.h"
#include "wordproc/document/defs/units.h"
#include "wordproc/document/document.h"

namespace quillbox::wp {
namespace {

constexpr WrtStyle kMeasuredStyles{afsBold, afsItalic, afsSuper, afsSub, afsUserdefined, afsUppercaseStyle};
constexpr int kAbsoluteTwipsPerPoint = 24;
constexpr int kProcessCharset = 1;
constexpr char16_t kSymbolArea = 0xF000;  // where other programs keep the signs of symbol fonts

int Scaled(int value, double scale) { return static_cast<int>(std::lround(value * scale)); }

int CharacterHeight(const TWPCharAttrRecord& attr, int resolution, int resizing) {
  int height = MulDiv(attr.Size, resolution, kPointsPerInch);
  if (attr.Style.HasAny({afsSuper, afsSub}) && height > 1) height = MulDiv(height, 2, 3);
  return std::max(MulDiv(height, resizing, 100), 1);
}

bool HoldsSigns(const std::string& name, int charset) {
  const std::string lower = LowerCase(name);
  return charset == kSymbolCharset || lower == "symbol" || lower.starts_with("wingdings");
}

}  // namespace

int FontWidths::Width(std::u16string_view text) const {
  int width = 0;
  for (const char16_t c : text) width += Advance(c);
  return width;
}

int FontWidths::RareAdvance(char16_t c) const {
  if (symbols && (c & 0xFF00) == kSymbolArea) return latin_[c & 0xFF];
  const auto [known, is_new] = rare_.try_emplace(c, 0);
  const bool is_second_half = IsLowSurrogate(c);
  if (is_new && !is_second_half) known->second = Scaled(Measurer().WideWidth(measured_, c), scale_);
  return known->second;
}

FontRef WidthCache::SelectWidthCache(const TWPCharAttrRecord& attr, std::string_view face) {
  const FontEntry& slot = text_.Header.Fonts[attr.Font];
  const std::string_view name = !face.empty() ? face : slot.Name.empty() ? text_.Header.Fonts[0].Name : slot.Name;
  const int charset = face.empty() ? slot.Charset : kNoCharset;
  TWPCharAttrRecord look = attr;
  if (look.Size == 0) look.Size = WPDefaultFontSize;

  // By the name, since readers give the slots of the font table new meanings.
  const std::uint64_t measures =
      std::uint64_t{(look.Style & kMeasuredStyles).Bits()} << 9 | look.Size << 1 | (charset == kSymbolCharset);
  const std::uint64_t key = std::hash<std::string_view>()(name) ^ measures;
  if (const auto found = entries_.find(key); found != entries_.end() && found->second.font->spec.name == name) {
    found->second.last_use = ++uses_;
    return found->second.font;
  }
  FontRef font = Measure(look, std::string(name), charset);
  MakeRoom(capacity_ - 1);
  entries_[key] = {font, ++uses_};
  return font;
}

int WidthCache::GetTextWidth(const TWPCharAttrRecord& attr, std::u16string_view text) {
  return SelectWidthCache(attr)->Width(text);
}

void WidthCache::SetWidthCacheSize(int entries) {
  capacity_ = std::max(entries, 1);
  MakeRoom(capacity_);
}

void WidthCache::MakeRoom(size_t entries) {
  const auto is_older = [](const auto& a, const auto& b) { return a.second.last_use < b.second.last_use; };
  while (entries_.size() > entries) entries_.erase(std::min_element(entries_.begin(), entries_.end(), is_older));
}

FontRef WidthCache::Measure(const TWPCharAttrRecord& attr, const std::string& name, int charset) const {
  auto font = std::make_shared<FontWidths>();
  font->symbols = HoldsSigns(name, charset);
  font->spec = {.name = name,
                .height = -CharacterHeight(attr, settings_.Resolution, settings_.Resizing),
                .bold = attr.Style.Has(afsBold),
                .italic = attr.Style.Has(afsItalic),
                .charset = font->symbols ? kSymbolCharset : kProcessCharset};
  const int resolution = settings_.WYSIWYG ? kReferenceResolution : settings_.Resolution;
  font->measured_ = font->spec;
  font->measured_.height = -CharacterHeight(attr, resolution, settings_.Resizing);

  bool keep = true;
  double height_factor = 1, width_factor = 1;
  if (events_.OnMeasureChar) events_.OnMeasureChar(text_.Sender(), keep, attr, height_factor, width_factor);
  const double to_layout = static_cast<double>(settings_.Resolution) / resolution;
  if (keep) height_factor = width_factor = 1;
  const double scale_y = to_layout * height_factor;
  font->scale_ = to_layout * width_factor;

  const FontMetrics& metrics = Measurer().Metrics(font->measured_);
  font->height = std::max(Scaled(metrics.height + metrics.external_leading, scale_y), 1);
  font->ascent = std::max(Scaled(metrics.ascent + metrics.external_leading, scale_y), 1);
  if (text_.ViewOptions.Has(wpUseAbsoluteFontHeight))
    font->height =
        Scaled(MulDiv(attr.Size * kAbsoluteTwipsPerPoint, settings_.Resolution, kTwipsPerInch), height_factor);

  for (char16_t c = 0; c < font->latin_.size(); ++c) {
    const bool is_blank = c < u' ' || (c == kHardBlank && !font->symbols);
    const bool is_byte = c < 128 || font->symbols;
    const int width = is_blank  ? metrics.widths[' ']
                      : is_byte ? metrics.widths[c]
                                : Measurer().WideWidth(font->measured_, c);
    font->latin_[c] = std::max(Scaled(width, font->scale_), 1);
  }
  if (font->spec.italic) font->latin_[u'\''] = font->latin_[u'\''] * 5 / 4;
  return font;
}

}  // namespace quillbox::wp
