#include "wordproc/formats/lost_format.h"

#include "wordproc/formats/tests/documents.h"

namespace quillbox::wp {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST(LostFormat, NamesWhatTextAndPagesCannotHold) {
  const struct {
    std::string body, in_text, in_page;
  } cases[] = {
      {R"(\fs28 a {\v hidden}b\par c)", "", ""},
      {R"({\b a})", "formatting;", ""},
      {R"(a{\fs40 b})", "formatting;", ""},
      {R"(\li720 a)", "formatting;", "indents, tab stops and line spacing;"},
      {R"(\trowd\cellx2000\cellx4000 a\cell b\cell\row)", "tables (their text stays);", ""},
      {R"({\field{\*\fldinst HYPERLINK "http://a.org"}{\fldrslt b}})", "links (their text stays);", ""},
      {R"({\*\bkmkstart x}b{\*\bkmkend x}\chpgn)", "bookmarks;", ""},
      {R"(a\page b)", "page breaks;", "page breaks;"},
      {R"({\header a}b)", "headers and footers;", "headers and footers;"},
      {R"(a{\super\chftn{\footnote b}})", "footnotes;", "footnotes (they become text);"},
      {R"({\pict\wbitmap0\wbmbitspixel24\wbmwidthbytes4\picw1\pich1 01020300})", "pictures;", ""},
  };
  for (const auto& [body, in_text, in_page] : cases) {
    Document text;
    UseFileSettings(text);
    text.Rtf(body);
    const auto lost = [&](TextFormat format) {
      std::string names;
      for (const std::string& name : PartsLostIn(text, format)) names += name + ";";
      return names;
    };
    EXPECT_EQ(lost(TextFormat::Plain), in_text) << body;
    EXPECT_EQ(lost(TextFormat::Html), in_page) << body;
    EXPECT_EQ(lost(TextFormat::Rtf), "") << body;
  }
}

TEST(LostFormat, NamesWhatAnotherProgramHasPutIntoTheFile) {
  Document text;
  text.Rtf("a");
  const std::string page = text.Save("HTML"), document = text.Save("RTF");
  const std::string commented = R"({\rtf1{\*\generator X}{\uldb a}{\*\annotation b}})";
  EXPECT_THAT(PartsLostIn(text, TextFormat::Html, "<html>a</html>"),
              ElementsAre(HasSubstr("details from another")));
  EXPECT_THAT(PartsLostIn(text, TextFormat::Html, page), IsEmpty());
  EXPECT_THAT(PartsLostIn(text, TextFormat::Rtf, commented), ElementsAre("comments", HasSubstr("special lines")));
  EXPECT_THAT(PartsLostIn(text, TextFormat::Rtf, document), IsEmpty());
}

}  // namespace
}  // namespace quillbox::wp
