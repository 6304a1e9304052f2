#include <gtest/gtest.h>

#include "controls/grid/markup/html_markup.h"
#include "controls/grid/markup/html_renderer.h"
#include "platform/base/filer.h"

namespace quillbox {
namespace {

TEST(Markup, IsReadAndChangedAsText) {
  const std::pair<const char*, const char*> plain[] = {
      {"a<br>b<BR>c<Hr>d", "a\r\nb\r\nc\r\nd"},
      {"<B>a</B> b", "a b"},
      {"a <", "a <"},
      {"<i>a</i> < b", "a < b"},
      {"&lt;a&gt;", "&lt;a&gt;"},
  };
  for (const auto& [text, stripped] : plain) EXPECT_EQ(StripHtml(text), stripped) << text;
  EXPECT_EQ(DecodeBrackets(EncodeBrackets("<a> &lt;")), "<a> <");

  std::string text = "x<control WIDTH=\"9\" ID=\"a\" TYPE=\"edit\" VALUE=\"1\"> <CONTROL ID=\"b\" VALUE=\"2\">y";
  const std::string before = text;
  EXPECT_FALSE(SetHtmlControlValue(text, "A", "3"));
  EXPECT_EQ(text, before);
  EXPECT_TRUE(SetHtmlControlValue(text, "a", "<3>"));
  EXPECT_EQ(text,
            "x<CONTROL ID=\"a\" VALUE=\"&lt;3&gt;\" WIDTH=\"9\" TYPE=\"EDIT\"> <CONTROL ID=\"b\" VALUE=\"2\">y");
  EXPECT_EQ(ParseHtmlControl(text.substr(1)).value, "<3>");

  EXPECT_EQ(ColorFromHtmlHex("#FF0000"), clRed);
  EXPECT_EQ(ColorFromHtmlName("clRed"), clRed);
  EXPECT_EQ(ColorFromHtmlName("red"), clBlack);
  EXPECT_EQ(ColorFromHtmlHex("#12"), 0x12u);
}

// Letters are 5 wide and 10 high.
class Rendering : public ::testing::Test {
 protected:
  Rendering() {
    SetMeasurer(&measurer_);
    bitmap.Canvas().Font().SetHeight(-10);
    bitmap.Canvas().Font().SetColor(clBlack);
    bitmap.Canvas().Brush().SetColor(clWhite);
  }
  ~Rendering() override { SetMeasurer(nullptr); }
  HtmlResult Draw(const std::string& text, HtmlRequest request = {}, int width = 101) {
    return DrawHtml(bitmap.Canvas(), text, {0, 0, width, 100}, request);
  }
  bool Has(TColor color, const TRect& area) {
    for (int y = area.top; y < area.bottom; ++y) {
      for (int x = area.left; x < area.right; ++x) {
        if (bitmap.Canvas().GetPixel(x, y) == color) return true;
      }
    }
    return false;
  }
  TBitmap bitmap{200, 100};

 private:
  PlainMeasurer measurer_;
};

TEST_F(Rendering, MeasuresWhatItLaysOut) {
  struct Case {
    const char* text;
    int width, height;
    const char* plain;
  };
  const Case cases[] = {
      {"", 0, 10, ""},
      {"<B></B>", 0, 10, ""},
      {"abc", 15, 10, "abc"},
      {"aaaaaaaaaa bbbbbbbbbb", 50, 20, "aaaaaaaaaa bbbbbbbbbb"},          // two words, two lines
      {"aaaaaaaaaa <I>b</I>bbbbbbbbb", 105, 10, "aaaaaaaaaa bbbbbbbbbb"},  // a tag parts no word
      {"aaaaaaaaaaaaaaaaaaaaaaaaa b", 125, 20, "aaaaaaaaaaaaaaaaaaaaaaaaa b"},
      {"a<BR>bb\r\nc", 10, 30, "a\rbb\rc"},
      {"a<Z>hidden</Z>b", 10, 10, "ahiddenb"},
      {"a &amp; b &lt;c&GT; &copy;", 65, 10, "a && b <c&GT; \xA9"},
      {"a<SUB>2</SUB>", 10, 12, "a2"},
      {"<FONT SIZE=\"20\">a</FONT>", 14, 27, "a"},
      {"<FONT SIZE=\"3\">a</FONT>b", 13, 16, "ab"},
      {"<UL><LI>a<LI>b</UL>", 17, 20, "ab"},
      {"a<CONTROL TYPE=\"CHECK\" VALUE=\"true\">", 21, 16, "a"},
      {"total: <#2> items", 70, 10, "total: 2 items"},
      {"a < b and more", 5, 10, "a "},  // an open tag swallows the rest
  };
  HtmlRequest measure;
  measure.measure_only = true;
  for (const Case& c : cases) {
    const HtmlResult size = Draw(c.text, measure);
    EXPECT_EQ(size.width, c.width) << c.text;
    EXPECT_EQ(size.height, c.height) << c.text;
    EXPECT_EQ(size.plain_text, c.plain) << c.text;
    EXPECT_FALSE(size.hit) << c.text;
  }
}

TEST_F(Rendering, FindsAnchorsAndControlsUnderAPoint) {
  const std::string text =
      "ab <A href=\"one\">cd</A> <a HREF=\"Two\">ef</a><BR>gh<CONTROL TYPE=\"edit\" ID=\"e\" VALUE=\"v\" "
      "WIDTH=\"40\">";
  struct Case {
    TPoint point;
    const char* anchor;
    int link;
  };
  const Case cases[] = {
      {{3, 5}, "", -1}, {{20, 5}, "one", 1}, {{34, 5}, "Two", 2}, {{34, 60}, "", -1}, {{20, 16}, "ctrl", -1},
  };
  for (const Case& c : cases) {
    HtmlRequest request;
    request.hit = c.point;
    request.hit_test_only = true;
    const HtmlResult found = Draw(text, request);
    EXPECT_EQ(found.anchor, c.anchor) << c.point.x << "," << c.point.y;
    EXPECT_EQ(found.hit_link, c.link);
    EXPECT_EQ(found.hit, *c.anchor != '\0');
    EXPECT_EQ(found.control_id, found.anchor == "ctrl" ? "e" : "");
    EXPECT_EQ(found.link_count, 2);
  }
  EXPECT_FALSE(Has(clBlack, {0, 0, 200, 100}));  // looking draws nothing
}

TEST_F(Rendering, ColorsTextAndGround) {
  Draw("<FONT BGCOLOR=\"clLime\">ab</FONT>cd<BR><P ALIGN=\"RIGHT\" BGCOLOR=\"#0000FF\">e</P>");
  EXPECT_TRUE(Has(clLime, {1, 0, 11, 10}));
  EXPECT_FALSE(Has(clLime, {11, 0, 200, 100}));
  EXPECT_TRUE(Has(clBlue, {50, 10, 101, 20}));
  EXPECT_EQ(bitmap.Canvas().Font().GetHeight(), -10);
  EXPECT_EQ(bitmap.Canvas().Brush().GetColor(), clWhite);

  // Only what fits is drawn.
  bitmap.Canvas().FillRect({0, 0, 200, 100});
  DrawHtml(bitmap.Canvas(), "a<BR>b<BR><FONT BGCOLOR=\"clRed\">c", {0, 0, 100, 22}, {});
  EXPECT_FALSE(Has(clRed, {0, 0, 200, 100}));
}

std::string FromHex(std::string_view hex) {
  std::string data;
  for (size_t i = 0; i + 1 < hex.size(); i += 2)
    data += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
  return data;
}

TEST(HtmlPictures, ShowTheWantedFrame) {
  // 6 x 4, red; then 2 x 2 lime at (3, 1); then 2 x 2 blue at (0, 2)
  const std::string gif = FromHex(
      "47494638396106000400f00000ff000000000021f904040a00000021ff0b4e45545343415045322e3003010000002c00000000060004"
      "00"
      "000204848fa9570021f904040a0000002c03000100020002008000ff0000000002028451"
      "0021f904040a0000002c0000020002000200800000ff00000002028451003b");
  THTMLPicture picture;
  TMemoryStream stream(gif);
  picture.LoadFromStream(stream);
  EXPECT_EQ(picture.FrameCount(), 3);
  EXPECT_EQ(picture.FrameSize(), (TSize{6, 4}));
  const std::pair<int, TColor> frames[] = {{1, clRed}, {2, clLime}, {3, clBlue}, {99, clBlue}, {-1, clRed}};
  for (const auto& [frame, color] : frames) {
    picture.SetFrame(frame);
    TBitmap target(6, 4);
    picture.Draw(target.Canvas(), {0, 0, 6, 4});
    const TRect shown = picture.FrameRect();
    EXPECT_EQ(target.Canvas().GetPixel(shown.left, shown.top), color) << frame;
  }
  TPictureContainer container, copy;
  auto& item = static_cast<TPictureItem&>(*container.Items().Add());
  item.Picture.Assign(picture);
  item.Picture.SetFrame(2);
  TMemoryStream file;
  TWriter(file).WriteRootComponent(container);
  file.SetPosition(0);
  TReader(file).ReadRootComponent(&copy);
  EXPECT_EQ(static_cast<TPictureItem&>(*copy.Items().Items(0)).Picture.FrameRect(), (TRect{3, 1, 5, 3}));

  // Cut anywhere, it is a picture or an error, never a crash.
  for (size_t length = 0; length < gif.size(); ++length) {
    TMemoryStream damaged(std::string_view(gif).substr(0, length));
    try {
      picture.LoadFromStream(damaged);
    } catch (const Exception&) {
    }
  }
  picture.LoadFromURL("http://example.org/a.gif");
  EXPECT_EQ(picture.LoadedURL(), "HTTP://EXAMPLE.ORG/A.GIF");
  picture.LoadFromFile("/dev/zero");
  EXPECT_TRUE(picture.Empty());
}

}  // namespace
}  // namespace quillbox
