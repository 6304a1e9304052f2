#include "wordproc/formats/css/css_applier.h"
#include "wordproc/formats/tests/documents.h"

namespace quillbox::wp {
namespace {

TWPCSSParserStyleWP Parsed(std::string_view text) {
  TWPCSSParserStyleWP style;
  style.Parse(text);
  return style;
}

TEST(Css, Declarations) {
  const TWPCSSParserStyleWP style =
      Parsed("'/* a;b */ COLOR:red; font-family:\"Times New\", /*x*/serif;color :red;p{margin:0};x'");
  ASSERT_EQ(style.Count(), 5);
  EXPECT_EQ(style.GetElement(0).Comment(), "/* a;b */");
  EXPECT_EQ(static_cast<int>(style.GetElement(1).Property()), 44);
  EXPECT_EQ(style.GetElement(2).GetString(""), "Times New");
  EXPECT_TRUE(style.GetElement(2).HasValue("SERIF") && !style.GetElement(2).IsValue("serif"));
  EXPECT_EQ(style.GetElement(3).Property(), CssProperty::Unknown);
  EXPECT_EQ(style.GetElement(4).Property(), CssProperty::Unknown);
}

TEST(Css, Values) {
  const auto atom = [](std::string_view text) {
    TWPCSSParserAtom value;
    value.SetText(text);
    return value;
  };
  const std::pair<const char*, int> kLengths[] = {{"10pt", 200}, {"2cm", 1134}, {"12", 17280}, {"-.5in", -720},
                                                  {"16px", 240}, {"50%", 0},    {"2em", 0},    {"25.4mm", 1440}};
  for (const auto& [text, twips] : kLengths) EXPECT_EQ(atom(text).AsTwips(), twips) << text;
  const std::pair<const char*, TColor> kColors[] = {{"#ff0000", clRed}, {"$000000FF", clRed}, {"Olive", clOlive},
                                                    {"clNavy", clNavy}, {"#f00", clNone},     {"clear", clNone}};
  for (const auto& [text, color] : kColors) EXPECT_EQ(atom(text).AsColor(), color) << text;
  EXPECT_THROW(atom("1cm").AsInteger(), EConvertError);
}

TEST(Css, Paragraphs) {
  Document text;
  const auto applied = [&text](std::string_view style) {
    ParProperties par;
    Parsed(style).ApplyToParagraph(text, par);
    return par;
  };
  const auto margins = [&](std::string_view style) {
    const ParProperties par = applied(style);
    return std::array{par.SpaceBefore, par.IndentRight, par.SpaceAfter, par.IndentLeft};
  };
  EXPECT_EQ(margins("margin:1pt"), (std::array{20, 20, 20, 20}));
  EXPECT_EQ(margins("margin:1pt 2pt"), (std::array{20, 40, 20, 40}));
  EXPECT_EQ(margins("margin:1pt 2pt 3pt"), (std::array{20, 40, 60, 40}));
  EXPECT_EQ(margins("margin:1pt 2pt 3pt 4pt;margin-top:999in"), (std::array{32767, 40, 60, 80}));
  EXPECT_EQ(applied("border-width:2px").BrdWidth, 30);
  EXPECT_EQ(applied("border-width:2px").BrdLines.Bits(), 0x3D);
  EXPECT_EQ(applied("border-width:2px;border-style:none").BrdLines.Bits(), 0);
  EXPECT_EQ(applied("border-left:1px solid black").BrdLines, (BorderSet{Border::On, Border::Left}));
  const TWPRTFNumberingStyle& decimal = *text.NumberStyles.StyleOfParagraph(applied("list-style:decimal"));
  EXPECT_EQ(std::pair(decimal.Style, decimal.Indent), std::pair(wp_1, kDefaultNumberingIndent));
  EXPECT_EQ(text.NumberStyles.StyleOfParagraph(applied("list-style:none"))->Indent, 0);
  EXPECT_GE(text.Header.FindTab(2880, TabKind::Right, applied("tabstop-right:2in").Tabs), 0);
}

}  // namespace
}  // namespace quillbox::wp
