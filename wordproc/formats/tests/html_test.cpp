#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/html/html_reader.h"
#include "wordproc/formats/objects/image.h"
#include "wordproc/formats/tests/documents.h"

namespace quillbox::wp {
namespace {

TEST(HtmlReader, KeepsTheWordsApart) {
  for (const auto& [page, chars] : Cases{
           {"a  <b>  b</b>\n c", "a b c"},
           {"&Agrave; la AT&T &#x41;&#233;&#146;&euro; &amp x &bogus; a < b", "À la AT&T Aé’€ & x a < b"},
           {"<head><title>T</title><style>p{}</style><body>a<script>if (a<b) '</p>'</script>b</html>c", "ab"},
           {"a<!-- b <!-- c --> d -->e<!-->f<!-- g --->h-->i<!-- <!-- j -->k", "aefik"},
           {"<p title='a > b'>c<a href=\"open>d</a> e<br/>f", "cdopen e\nf"},
           {"<h2>x</h2>y<p>z</p><blockquote>q</blockquote><dl><dt>t<dd>d</dl>", "x y|z|q|t|d|"},
           {"<body>a</body></html><html><body>b", "a b"},
           {"<ul><li>a<li><p>b</p></ul>", "a|b|"},
           {"<div><div>a<br>b</div></div><div>c</div>", "a|b|c|"},
           {"<pre>a  b\nc\r\n\r\nd</pre>e", "a  b|c||d|e"},
           {"<input type=checkbox>a<select><option>b<option>c</select>d", "a|b|c d"},
           {"<table><tr><td>a<td><table><td>b<p>c</p><div>d</div></table><tr><td>e</table>f", "a|b\nc\nd|e|f"},
           {"<a name=n>t</a> <a href=' x?a=1&copy=2&amp;b'>l</a>", "[t] lx?a=1&copy=2&b"},
       }) {
    Document text;
    text.Io.HTMLStoreComment = shcOFF;
    EXPECT_EQ(text.Html(page).Chars(), chars) << page;
  }
}

TEST(HtmlReader, Looks) {
  Document text;
  text.Html(
      "<title> A  title</title><font size=+2 face=courier color=White>a<font size=9 color=nocolor>b</font></font>"
      "<font size=-5>c</font><h2 align=right>d</h2><p style='color:red;background-color:yellow'>e</p>"
      "<p>f<span style=\"font:16px 'Gill Sans';font-weight:bold;background-color:lime\">g</span><hr size=3>");
  EXPECT_EQ(text.RTFVariables.ReadText("title"), u"A title");
  EXPECT_EQ((std::array<int, 3>{text.AttrAt(0).Size, text.AttrAt(1).Size, text.AttrAt(2).Size}),
            (std::array{14, 36, 8}));
  EXPECT_EQ(text.FontAt(0) + "/" + text.FontAt(2), "Courier New/Arial");
  EXPECT_EQ(text.ColorAt(1), text.ColorAt(0));
  EXPECT_EQ(std::pair(text.AttrAt(4).Style, +text.AttrAt(4).Size), std::pair(WrtStyle{afsBold}, 15));
  EXPECT_EQ(text.Styles.GetStyleName(text.Par(1).StyleNo), "h2");
  EXPECT_EQ(text.Par(1).Align, paralRight);
  EXPECT_EQ(std::pair(text.ColorAt(6), text.Header.ColorOfIndex(text.Par(2).Color)), std::pair(clRed, clYellow));
  EXPECT_EQ(std::pair(text.ColorAt(8), +text.Par(3).Shading), std::pair(clBlack, 0));
  EXPECT_EQ(std::pair(text.FontAt(9), +text.AttrAt(9).Size), std::pair(std::string("Gill Sans"), 12));
  EXPECT_EQ(text.Header.ColorOfIndex(text.AttrAt(9).BGColor), clLime);
  EXPECT_EQ(text.EntryAt(10).Height, 60);

  text.Html("<ol><li>a<ol><li>b</ol><li>c<ul><li>d</ul></ol>e<ol><li>f</ol>");
  EXPECT_EQ(text.Numbers(), "I.|A.|II.|l||I.||");
  EXPECT_EQ(std::pair(text.Par(1).IndentLeft, text.Par(1).IndentFirst), std::pair(720, -360));
  EXPECT_EQ(text.Html("<ol start=3><li>a<li>b<li value=9>c</ol><ol><li>d</ol>").Numbers(), "III.|IV.|IX.|I.||");

  text.Html("<ol TYPE=1><li>a<ol TYPE=a><li>b</ol><li>c</ol><ol TYPE=A><li>d</ol><ol TYPE=1><li>e<li>f</ol>");
  EXPECT_EQ(text.Numbers(), "1.|a)|2.|A)|1.|2.||");
  EXPECT_EQ(text.Html(text.Save("HTML")).Numbers(), "1.|a)|2.|A)|1.|2.||");

  text.Html("<center><p>a</p></center><div align=right><p>b</div><center></center><p>c");
  EXPECT_EQ(std::tie(text.Par(0).Align, text.Par(1).Align, text.Par(2).Align),
            std::tuple(paralCenter, paralRight, paralLeft));
}

TEST(HtmlReader, Tables) {
  for (const auto& [page, cells] : Cases{
           {"<table border=1><tr><td>a<td>b</tr></table>", "0+127 127+127;"},
           {"<table><tr><td width=\"30%\">a<td>b<tr><td>c<td>d</table>", "0+96 96+159;0+96 96+159;"},
           {"<table><tr><td colspan=\"2\">a<tr><td>b<td>c", "0+254;0+127 127+127;"},
           {"<table><tr><td>a<td rowspan=99>b<tr><td>c</table>", "0+127 127+127;0+127 127+127;"},
           {"<table></table>", ""},
       })
    EXPECT_EQ(Document().Html(page).Cells(), cells) << page;

  Document text;
  text.Html("<table border bgcolor=red><tr><th rowspan=2>a<td>b<tr><td bgcolor=blue>c</table>d");
  EXPECT_EQ(text.Chars(), "a|b||c|d");
  EXPECT_EQ(text.Par(0).Align, paralCenter);
  EXPECT_FALSE(text.Par(0).BrdLines.HasAny({Border::Box, Border::Bottom}));
  EXPECT_TRUE(text.Par(1).BrdLines.Has(Border::Box) && text.Par(2).Cell()->IsLocked());
  EXPECT_EQ(text.Header.ColorOfIndex(text.Par(1).Color), clRed);
  EXPECT_EQ(text.Header.ColorOfIndex(text.Par(3).Color), clBlue);
  EXPECT_TRUE(text.Par(4).ParFlags.Empty() && text.Par(4).BrdLines.Empty());
}

TEST(HtmlReader, ObjectsTakeTheirElements) {
  struct Area : TWPObject {
    bool ReadHTMLTag(std::string_view, TWPCustomTextReader& reader) override {
      SetText(reader.GetTagParam("NAME").value_or("?"));
      return dynamic_cast<TWPHTMLReader&>(reader).KeepWhiteSpace = true;
    }
    void ReadHTMLChar(char16_t c) override { SetText(GetText() + static_cast<char>(c)); }
    bool HTMLTagContinues(std::string_view tag) override { return tag != "/textarea"; }
  };
  WPRegisterClass<Area>("TWPOMemo");
  Document text;
  text.Html("<textarea name=n>a  <p>b</textarea>c<img src=x.png alt='a dot' width=96 align=right>");
  ASSERT_EQ(text.Chars(), "@ c@");
  EXPECT_EQ(text.EntryAt(0).Object->GetText(), "na  b");
  EXPECT_EQ(text.EntryAt(3).RelX, text.Header.Page.TextWidth() - 1440);
  EXPECT_THAT(text.Save("HTML"), HasSubstr(R"(<IMG SRC="x.png" WIDTH="96" ALT="a dot" ALIGN="right"/>)"));
}

TEST(Html, UnknownMarkupCanBeKept) {
  Document text;
  text.Header.HTMLStoreOptions = {soOnlyHTMLBody};
  EXPECT_EQ(text.Html("a<!-- c --><foo bar>").Save("HTML"), "<p>a<!-- c --></p>\r\n");
  text.Io.HTMLStoreComment = shcField;
  EXPECT_EQ(text.Html("a<!-- c --><foo bar>&x;</foo>").Save("HTML"), "<p>a<!-- c --><foo bar>&x;</foo></p>\r\n");
}

TEST(HtmlWriter, CellsSpanTheColumnsThatBeginBelowThem) {
  const auto row = [](const std::vector<std::string>& edges) {
    std::string rtf = "\\trowd", cells;
    for (const std::string& edge : edges) {
      rtf += "\\cellx" + edge;
      cells += " x\\cell";
    }
    return rtf + "\\intbl" + cells + "\\row";
  };
  const std::string table = row({"1000", "6000"}) + row({"1000", "2000", "4000", "6000"}) + row({"6000"}) +
                            row({"999", "2001", "6000"}) + "\\pard\\par" + row({"4000", "6000"});
  Document text;
  text.Rtf(table);
  for (int i = 0; i < 2; ++i) {
    const std::string page = text.Save("HTML");
    std::string spans;
    for (size_t at = 0; (at = page.find("<td", at)) != page.npos; ++at) {
      const std::string tag = page.substr(at, page.find('>', at) - at);
      const size_t span = tag.find("COLSPAN=");
      spans += span == tag.npos ? '1' : tag[span + 8];
    }
    EXPECT_EQ(spans,
              "13"
              "1111"
              "4"
              "112"
              "11");
    text.Html(page);
  }
}

TEST(Html, MarkupThatComesInARtfDocumentIsText) {
  Document text;
  text.Io.HTMLStoreComment = shcField;
  text.Html("a<svg onload=b>c<img src=x.png>");
  for (TTextObj& entry : text.References) entry.Object->CustomHTMLWriteAttribute = "onerror=c";
  EXPECT_THAT(text.Save("HTML"), AllOf(HasSubstr("<svg "), HasSubstr("onerror")));
  text.Load("RTF", text.Save("RTF"));
  EXPECT_THAT(text.Save("HTML"), AllOf(HasSubstr("&lt;svg "), HasSubstr("x.png"), Not(HasSubstr("onerror"))));
}

TEST(HtmlReader, FewTagsCoverFewCells) {
  std::string page = "<table>";
  for (int i = 0; i < 1000; ++i) {
    for (int cell = 0; cell < 16; ++cell) page += "<td colspan=16 rowspan=15>";
    for (int row = 0; row < 14; ++row) page += "<tr><td>";
    page += "<tr>";
  }
  EXPECT_LT(Document().Html(page).Body().Count(), static_cast<int>(page.size() / 2));
}

TEST(HtmlWriter, Elements) {
  for (
      const auto& [rtf, page] : Cases{
          {R"(a  b/<\'e9\'80\u-10179?\u-8704?\line)", "<div>a&nbsp; b/&lt;&eacute;&#8364;&#128512;<br></div>"},
          {R"(\qc\sa99{\b\i x}y{\fs36\v no}\par\par)", R"(<p ALIGN="CENTER"><b><i>x</i></b>y</p><p>&nbsp;</p>)"},
          {R"({\uldb a\b b}{\v x"<&}{\*\bkmkstart n"})",
           R"(<div><A HREF="x%22&lt;&">a<b>b</b></A><a name="n&quot;"></a></div>)"},
          {R"({\*\pn\pndec}a\par b\par\pard{\*\pn\pnlvlblt}c\par\pard d)",
           "<ol TYPE=1><li>a</li><li>b</li></ol><ul><li>c</li></ul><div>d</div>"},
          {R"({\*\pn\pndec\pnstart3}a\par b\par{\*\pn\pndec\pnstart2}c\par d)",
           "<ol TYPE=1 START=3><li>a</li><li>b</li><li VALUE=2>c</li><li>d</li></ol>"},
          {R"({\*\pn\pnlvlbody{\pntxta .}}a)", "<ol><li>a</li></ol>"},
          {R"({\*\pn\pnlvlbody}a)", "<div>a</div>"},
          {R"({\stylesheet{\s1 H1;}}\s1\b a)", "<h1>a</h1>"},
          {R"({\stylesheet{\s1 heading 1;}}\s1{\*\pn\pndec{\pntxta .}}\b a)", "<p><b>1. a</b></p>"},
          {R"(\trowd\cellx8480\cell\row\pard a)",
           R"(<div align="center"><table BORDER="0" width = "100%"><tr><td VALIGN=top WIDTH=100%>&nbsp;</td></tr></table></div><div>a</div>)"},
          {R"(\wprtf1 <script>\wprtf0)", "<div>&lt;script&gt;</div>"},
          {R"({\uldb a}{\v  JavaScript:x}{\uldb b}{\v java&#115;cript&colon;x}{\uldb c}{\v http://x/?javascript:&y=1})",
           R"(<div><A HREF="unsafe: JavaScript:x">a</A><A HREF="java&amp;#115;cript&amp;colon;x">b</A>)"
           R"(<A HREF="http://x/?javascript:&y=1">c</A></div>)"},
      }) {
    Document text;
    text.Header.HTMLStoreOptions = {soOnlyHTMLBody};
    std::string written = text.Rtf(rtf).Save("HTML");
    std::erase_if(written, [](char c) { return c == '\r' || c == '\n'; });
    EXPECT_EQ(written, page) << rtf;
  }
}

}  // namespace
}  // namespace quillbox::wp
