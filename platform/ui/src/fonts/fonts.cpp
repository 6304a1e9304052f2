#include "platform/ui/src/fonts/fonts.h"

#include <cmath>
#include <map>

#include "platform/base/ansi.h"
#include "platform/ui/charsets.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

// Fonts that documents and windows name but that free systems lack, and the
// installed ones that are as wide (scripts/packages.txt installs them).
struct Substitute {
  const char* name;
  const char* installed;
};
constexpr const char* kCondensed = "DejaVu Sans Condensed";
constexpr Substitute kSubstitutes[] = {
    {"tahoma", kCondensed},
    {"ms sans serif", kCondensed},
    {"ms shell dlg", kCondensed},
    {"ms shell dlg 2", kCondensed},
    {"segoe ui", kCondensed},
    {"system", kCondensed},
    {"verdana", "DejaVu Sans"},
    {"arial", "Liberation Sans"},
    {"helvetica", "Liberation Sans"},
    {"arial narrow", "Liberation Sans Narrow"},
    {"times new roman", "Liberation Serif"},
    {"times", "Liberation Serif"},
    {"ms serif", "Liberation Serif"},
    {"georgia", "DejaVu Serif"},
    {"courier new", "Liberation Mono"},
    {"courier", "Liberation Mono"},
    {"fixedsys", "Liberation Mono"},
    {"terminal", "Liberation Mono"},
    {"lucida console", "DejaVu Sans Mono"},
    {"consolas", "Liberation Mono"},
    {"symbol", "DejaVu Sans"},
    {"wingdings", "DejaVu Sans"},
};
// Where signs are found that the font itself lacks.
constexpr const char* kHelpers[] = {"DejaVu Sans", "Liberation Sans"};

QString FamilyOf(const FontSpec& spec) {
  const QString family = InstalledFamily(spec.name);
  return spec.fixed_pitch && !QFontDatabase::hasFamily(family) ? InstalledFamily("Courier New") : family;
}

QFont MakeFont(const QString& family, const FontSpec& spec, double pixel_size) {
  QFont font(family);
  font.setPixelSize(std::max(1, static_cast<int>(std::lround(pixel_size))));
  font.setBold(spec.bold);
  font.setItalic(spec.italic);
  font.setKerning(false);
  font.setHintingPreference(QFont::PreferVerticalHinting);
  if (spec.fixed_pitch) font.setStyleHint(QFont::Monospace);
  return font;
}

// A positive height is that of the whole cell: the em that gives it.
double EmHeight(const QString& family, const FontSpec& spec) {
  if (spec.height <= 0) return spec.height == 0 ? 11 : -spec.height;
  const QRawFont big = QRawFont::fromFont(MakeFont(family, spec, 1000));
  return spec.height * 1000.0 / std::max(1.0, big.ascent() + big.descent());
}

bool FindGlyph(FontFace& face, char16_t character, int byte) {
  quint32 glyph = 0;
  int count = 1;
  const QChar c(character);
  for (size_t i = 0; i < face.fonts.size(); ++i) {
    if (!face.fonts[i].glyphIndexesForChars(&c, 1, &glyph, &count) || !glyph) continue;
    face.glyphs[byte] = glyph;
    face.source[byte] = static_cast<std::uint8_t>(i);
    return true;
  }
  return false;
}

short AdvanceOf(const FontFace& face, int byte) {
  QPointF advance;
  face.fonts[face.source[byte]].advancesForGlyphIndexes(&face.glyphs[byte], &advance, 1,
                                                        QRawFont::SeparateAdvances);
  return static_cast<short>(std::lround(advance.x()));
}

FontFace MakeFace(const FontSpec& spec) {
  FontFace face;
  const QString family = FamilyOf(spec);
  const double em = EmHeight(family, spec);
  face.fonts.push_back(QRawFont::fromFont(MakeFont(family, spec, em)));
  for (const char* helper : kHelpers) {
    if (family != QLatin1String(helper)) face.fonts.push_back(QRawFont::fromFont(MakeFont(helper, spec, em)));
  }
  const QRawFont& font = face.fonts.front();
  face.em = std::max(1, static_cast<int>(std::lround(em)));

  FontMetrics& m = face.metrics;
  m.ascent = static_cast<int>(std::lround(font.ascent()));
  m.height = spec.height > 0 ? spec.height : static_cast<int>(std::ceil(font.ascent() + font.descent() - 0.05));
  m.descent = m.height - m.ascent;
  m.internal_leading = std::max(0, m.height - static_cast<int>(std::lround(em)));
  m.external_leading = static_cast<int>(std::lround(font.leading()));

  for (int byte = 0; byte < 256; ++byte) {
    const char c = static_cast<char>(byte);
    const char16_t character = FontByteToUnicode(c, spec.name, spec.charset);
    face.characters[byte] = character;
    face.source[byte] = FontFace::kNoGlyph;
    const bool control = byte < 32 || (character >= 0x7F && character < 0xA0) || character == 0;
    if (control && c != '\t') continue;
    if (c == '\t') {
      FindGlyph(face, u' ', byte);
    } else if (!FindGlyph(face, character, byte) && !FindGlyph(face, u'?', byte)) {
      continue;
    }
    m.widths[byte] = AdvanceOf(face, byte);
    m.max_width = std::max<int>(m.max_width, m.widths[byte]);
    if (character == ' ' || character == 0xA0 || c == '\t') face.source[byte] = FontFace::kNoGlyph;
  }
  int letters = 0;
  for (char c = 'a'; c <= 'z'; ++c) letters += m.widths[static_cast<unsigned char>(c)];
  for (char c = 'A'; c <= 'Z'; ++c) letters += m.widths[static_cast<unsigned char>(c)];
  m.average_width = (letters + 26) / 52;

  face.line_width = std::max(1, static_cast<int>(std::lround(font.lineThickness())));
  face.underline = std::max(1, static_cast<int>(std::lround(font.underlinePosition())));
  face.underline = std::min(face.underline, std::max(1, m.descent - face.line_width));
  face.strike_out = std::max(1, static_cast<int>(std::lround(font.xHeight() / 2)));
  return face;
}

struct FaceCache {
  std::map<FontSpec, FontFace> faces;
  CodePage page = ProcessCodePage();
  unsigned generation = 1;
};
FaceCache& Cache() {
  static FaceCache cache;
  if (cache.page != ProcessCodePage()) {
    cache.page = ProcessCodePage();
    cache.faces.clear();
    ++cache.generation;
  }
  return cache;
}

}  // namespace

QString InstalledFamily(const std::string& name) {
  const std::string lower = LowerCase(name);
  const QString wanted = ToQString(name);
  const bool symbols = IsSymbolFont(name);
  if (!symbols && QFontDatabase::hasFamily(wanted)) return wanted;
  for (const Substitute& s : kSubstitutes) {
    if (lower == s.name || (symbols && lower.starts_with(s.name))) return QString::fromLatin1(s.installed);
  }
  return wanted;
}

std::string NameForOthers(const std::string& name) {
  const QString family = InstalledFamily(name);
  return IsSymbolFont(name) || family == QLatin1String(kCondensed) ? FromQString(family) : name;
}

const FontFace& FaceOf(const FontSpec& spec) {
  FaceCache& cache = Cache();
  const auto found = cache.faces.find(spec);
  if (found != cache.faces.end()) return found->second;
  return cache.faces.emplace(spec, MakeFace(spec)).first->second;
}

int WideWidthOf(const FontSpec& spec, char16_t character) {
  const FontFace& face = FaceOf(spec);
  const auto [known, fresh] = face.wide_widths.try_emplace(character, 0);
  if (!fresh || QChar::isLowSurrogate(character)) return known->second;
  const auto byte = std::find(face.characters.begin(), face.characters.end(), character);
  if (byte != face.characters.end())
    known->second = face.metrics.widths[byte - face.characters.begin()];
  else if (QChar::isHighSurrogate(character))  // the pair is taken to be square
    known->second = face.metrics.height;
  else if (character >= u' ')
    known->second = qRound(QFontMetricsF(ToQFont(spec)).horizontalAdvance(QChar(character)));
  return known->second;
}

std::vector<std::string> FontsWithStandIns() {
  return {"Arial", "Courier New", "Georgia", "Symbol", "Tahoma", "Times New Roman", "Verdana", "Wingdings"};
}

unsigned FaceGeneration() { return Cache().generation; }

QFont ToQFont(const FontSpec& spec) {
  const QString family = FamilyOf(spec);
  return MakeFont(family, spec, EmHeight(family, spec));
}

QFont ToQFont(const TFont& font) {
  QFont result = ToQFont(font.Spec());
  result.setUnderline((font.GetStyle() & fsUnderline) != 0);
  result.setStrikeOut((font.GetStyle() & fsStrikeOut) != 0);
  return result;
}

}  // namespace quillbox
