#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/colors.h"
#include "wordproc/formats/css/css_properties.h"

// The text of a `style` attribute: a list of declarations. Selectors and rules are not parsed.
namespace quillbox::wp {

// One value of a declaration.
class TWPCSSParserAtom {
 public:
  enum class Kind : std::uint8_t {
    None,
    Points,
    Pixels,
    Inches,
    Millimetres,
    Centimetres,
    Percentage,
    Integer,
    Decimal,
    Name,
    String,
    Url
  };

  void SetText(std::string_view text);

  Kind GetKind() const { return kind_; }
  double Number() const { return number_; }
  const std::string& GetText() const { return text_; }
  bool HasUnit() const { return kind_ >= Kind::Points && kind_ <= Kind::Centimetres; }
  bool IsLength() const { return HasUnit() || kind_ == Kind::Integer || kind_ == Kind::Decimal; }
  bool IsWord() const { return kind_ == Kind::Name || kind_ == Kind::String; }

  int AsTwips() const;     // a plain number counts as inches; 0 for what is no length
  int AsInteger() const;   // raises EConvertError for what is no whole measure
  TColor AsColor() const;  // clNone for what is no colour

 private:
  void ReadNumber(std::string_view text);

  Kind kind_ = Kind::None;
  double number_ = 0;
  std::string text_;
};

// A declaration or a comment.
class TWPCSSParserStyleElement {
 public:
  enum class Kind : std::uint8_t { Declaration, Comment };

  explicit TWPCSSParserStyleElement(Kind kind) : kind_(kind) {}
  void SetText(std::string_view text);
  static CssProperty LookupProperty(std::string_view name);

  Kind GetKind() const { return kind_; }
  CssProperty Property() const { return property_; }
  const std::string& Comment() const { return comment_; }
  int AtomCount() const { return static_cast<int>(atoms_.size()); }
  const TWPCSSParserAtom& GetAtom(int index) const { return atoms_.at(index); }
  const std::vector<TWPCSSParserAtom>& Atoms() const { return atoms_; }

  int GetTwips(int index, int otherwise) const;
  TColor GetColor(TColor otherwise) const;
  std::string GetString(const std::string& otherwise) const;
  bool IsValue(std::string_view word) const;   // the first atom
  bool HasValue(std::string_view word) const;  // any atom

 private:
  Kind kind_;
  CssProperty property_ = CssProperty::Unknown;
  std::vector<TWPCSSParserAtom> atoms_;
  std::string comment_;
};

class TWPCSSParserStyle {
 public:
  virtual ~TWPCSSParserStyle() = default;

  void Parse(std::string_view text);  // never raises
  void Clear() { elements_.clear(); }
  int Count() const { return static_cast<int>(elements_.size()); }
  const TWPCSSParserStyleElement& GetElement(int index) const { return elements_.at(index); }
  const std::vector<TWPCSSParserStyleElement>& Elements() const { return elements_; }

 protected:
  virtual void AfterParse() {}

 private:
  std::vector<TWPCSSParserStyleElement> elements_;
};

struct TWPXMLStyleColors {
  std::string_view name;
  TColor color;
};
inline constexpr TWPXMLStyleColors CSSColorNames[] = {
    {"aqua", clAqua},   {"navy", clNavy},     {"black", clBlack},     {"blue", clBlue},
    {"olive", clOlive}, {"purple", clPurple}, {"fuchsia", clFuchsia}, {"red", clRed},
    {"gray", clGray},   {"silver", clSilver}, {"green", clGreen},     {"teal", clTeal},
    {"lime", clLime},   {"white", clWhite},   {"maroon", clMaroon},   {"yellow", clYellow}};

// The colour of one of these names, whatever its case; else clNone.
TColor NamedWebColor(std::string_view name);
// Two hexadecimal digits from `position`, counted from 0.
unsigned WPCSSHexByte(std::string_view text, size_t position);

}  // namespace quillbox::wp
