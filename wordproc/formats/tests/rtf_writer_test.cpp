#include <sstream>

#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/formats/rtf/lost_parts.h"
#include "wordproc/formats/rtf/writing/output.h"
#include "wordproc/formats/tests/documents.h"

namespace quillbox::wp {
namespace {

// All that a document means, without the numbers of its fonts, colours and entries.
class Description {
 public:
  explicit Description(Document& text) : text_(text) {
    const PageBlock& page = text.Header.Page;
    out_ << page.Width << ' ' << page.Height << ' ' << page.TextWidth() << ' ' << page.TextHeight() << '\n';
    for (const TWPRTFExtraDataItem& item : text.RTFVariables)
      out_ << LowerCase(item.Name) << '=' << Utf8(item.Text) << item.Data << '\n';
    for (const auto& item : text.HeaderFooters) {
      out_ << +item->Kind << +item->Range;
      Add(item->Chain());
    }
    Add(text.Body());
  }
  std::string Text() const { return out_.str(); }

 private:
  static std::string Utf8(std::u16string_view chars) {
    std::string bytes;
    AppendUtf8(chars, bytes);
    return bytes;
  }
  TColor Color(int index) const { return text_.Header.ColorOfIndex(index); }

  void Add(const ParChain& chain) {
    for (const TWPParRecord& par : chain) {
      AddFormat(par);
      std::string last_look;
      for (int i = 0; i < par.Length(); ++i) {
        if (const std::string look = Look(par.AttrAt(i)); look != std::exchange(last_look, look)) out_ << look;
        out_ << Utf8(par.Text().substr(i, 1)) << (par.CharAt(i) > 255 ? std::to_string(par.CharAt(i)) : "");
      }
      out_ << '\n';
    }
  }

  void AddFormat(const TWPParRecord& par) {
    BorderSet lines = par.BrdLines;
    if (lines.Has(Border::Box)) lines.Take(kBorderSides | BorderSet{Border::Box}, kBorderSides);
    if (par.IsCell()) lines.Remove(Border::EndOfGroup);
    out_ << '(' << par.IndentLeft << ' ' << par.IndentFirst << ' ' << par.IndentRight << ' ' << par.SpaceBefore
         << ' ' << par.SpaceAfter << ' ' << par.SpaceBetween << ' ' << +par.Align << ' ' << par.ParFlags.Bits()
         << ' ' << lines.Bits() << ' ' << +par.BrdWidth << ' ' << Color(par.BrdColor[1]) << ' ' << Color(par.Color)
         << ' ' << +par.Shading << ' ' << text_.Styles.GetStyleName(par.StyleNo) << ' '
         << Utf8(GetNumberingText(text_, par).text);
    for (int slot = 0; slot < kTabSlots; ++slot)
      if (par.Tabs[slot]) out_ << " tab " << text_.Header.TabStops[slot].Pos;
    if (par.IsCell()) out_ << " cell " << +par.Cell()->Left << par.Cell()->CellName;
    out_ << ')';
  }

  std::string Look(const TWPCharAttrRecord& attr) const {
    std::ostringstream look;
    look << '<' << (attr.Style - WrtStyle{afsBookmark}).Bits() << ' ' << text_.Header.Fonts[attr.Font].Name << ' '
         << +attr.Size << ' ' << Color(attr.Color) << ' ' << Color(attr.BGColor);
    if (attr.Style.Has(afsIsFootnote)) look << Utf8(text_.Footnotes.ItemByNumber(attr.Obj)->Text);
    if (attr.Style.HasAny({afsIsInsertpoint, afsAutomatic})) look << text_.Insertpoints.GetItemName(attr.Obj);
    if (const TTextObj* entry = attr.Style.Has(afsIsObject) ? text_.References.FindReference(attr.Obj) : nullptr) {
      look << entry->FieldName << entry->Name << entry->Height << (entry->Object ? entry->Object->ClassName() : "");
      if (const auto* image = dynamic_cast<TWPOImageObject*>(entry->Object.get()))
        look << std::hash<std::string_view>()(image->GetPicture().Bytes());
    }
    return look.str() + '>';
  }

  Document& text_;
  std::ostringstream out_;
};

int Count(const std::string& text, const std::string& part) {
  int count = 0;
  for (size_t at = 0; (at = text.find(part, at)) != text.npos; at += part.size()) ++count;
  return count;
}

TEST(RtfWriter, WhatIsWrittenReadsBackAsTheSameDocument) {
  const std::pair<TStoreOptions, TWPObjectWriteRTFModeGlobal> kWays[] = {
      {{soWordHyperLinkFormat, soWriteObjectsAsRTFBinary}, wobDependingOnObject},
      {{soNoNumberCompatibilityText}, wobRTF}};
  for (const auto& [options, objects] : kWays) {
    Document first, second;
    first.Load("RTF", SampleFile("rtf/everything.rtf"));
    first.Header.StoreOptions = options;
    first.Io.WriteObjectMode = objects;
    EXPECT_EQ(Description(second.Load("RTF", first.Save("RTF"))).Text(), Description(first).Text());
  }
}

TEST(RtfWriter, OwnWordsAndPagesComeBack) {
  Document first, second;
  first.Rtf(
      R"({\fonttbl{\f0 Times;}}\landscape\paperw16000\paperh9000\titlepg\facingp{\headerf f}{\headerr r}{\headerl\trowd\cellx9 l\cell\row})"
      R"({\*\wpbininfo{\wpbinname{n}\wpbindata{01ff}}}\wpparprot\wpparhide\box\wpbrdrend a\wprtf1 {\raw}\wprtf0\par)"
      R"(\box{\shad\caps\v b}\par\pard\trowd\cellx90 c{\*\wpcellname{x\}y}}\cell\row\pard\inspnt3 %\inaut d\inaut0\par\qc)");
  EXPECT_EQ(Description(second.Load("RTF", first.Save("RTF"))).Text(), Description(first).Text());

  first.Io.HTMLStoreComment = shcOFF;
  first.Html(SampleFile("html/everything.html"));
  EXPECT_EQ(Description(second.Load("RTF", first.Save("RTF"))).Text(), Description(first).Text());
}

TEST(RtfWriter, Words) {
  const auto written = [](const std::string& rtf) { return Document().Rtf(rtf).Save("RTF"); };
  EXPECT_THAT(written(R"(\u1046?\'e9\\\tab)"), HasSubstr(R"(\fs20\cf0 \u1046 ?\'e9\\\tab })"
                                                         "\r\n}"));
  EXPECT_THAT(written(R"({\fonttbl{\f0\fcharset134 X;}}\f0 caf\u233?s)"), HasSubstr(R"(caf\u233 ?s)"));
  EXPECT_THAT(written(R"(\box\sl0 a)"),
              ::testing::ContainsRegex(R"(\\brdrbtw\\box.*\\brdrt.*\\brdrb.*\\brdrl.*\\brdrr.*\\sl\\sa0)"));
  EXPECT_THAT(written(R"({\colortbl;\red200\green8\blue7;}\box\brdrs\brdrw30\brdrcf1 a)"),
              ::testing::ContainsRegex(R"(\\box\\brdrs\\brdrw30\\brdrcf[0-9]+\\brdrt\\brdrs\\brdrw30\\brdrcf)"));
  EXPECT_THAT(written(R"(\ldblquote a\rquote\~\_\emspace b)"), HasSubstr(R"(\'93a\'92\'a0\_\emspace b)"));
  const std::string row = R"(\trowd\cellx10\cellx20 a\cell b\cell\row)";
  EXPECT_EQ(Count(written(row + row), "\\trowd"), 1);
  EXPECT_EQ(Count(written(row + R"(\trowd\cellx5\cellx20 a\cell b\cell\row)"), "\\trowd"), 2);
  EXPECT_EQ(Count(written(R"(\tx900 a\par b\par\tx1800 c)"), "\\tx"), 2);
  EXPECT_EQ(rtf::EscapeRtfString(u"a b{"), R"(a\'20b\{)");

  const std::string link = written(R"({\uldb text}{\v target})");
  EXPECT_THAT(link, HasSubstr(R"({\field{\*\fldinst { HYPERLINK "target"}}{\fldrslt{)"));
  EXPECT_EQ(Count(link, "target"), 1);

  Document hidden;
  hidden.Rtf(R"({\uldb text}{\v target{\field{\*\fldinst INCLUDEPICTURE "a.png"}}not shown} shown)");
  ASSERT_EQ(hidden.Chars(), "texttarget@not shown shown");
  hidden.Load("RTF", hidden.Save("RTF"));
  EXPECT_EQ(hidden.Chars(), "texttarget@not shown shown");
  for (const int at : {4, 10, 11}) EXPECT_TRUE(hidden.AttrAt(at).Style.Has(afsHidden)) << at;

  Document plain;  // no font was ever named
  EXPECT_EQ(Document().Load("RTF", plain.Load("ANSI", "a").Save("RTF")).FontAt(0), "Arial");
}

TEST(RtfWriter, HardLineBreaksPartTheLinesOnce) {
  Document text;
  text.Header.StoreOptions = {soHardLineBreaks};
  const auto read_back = [&text] { return Document().Load("RTF", text.Save("RTF")).Chars(); };
  text.Rtf(R"(a\line b\par one two\line three\par\trowd\cellx90 1\line 2\cell\row)");
  EXPECT_EQ(read_back(), "a|b|one two|three|1\n2|");
  text.Par(0).StoredLines = {{2, 276}, {3, 276}};
  text.Par(1).StoredLines = {{4, 276}, {8, 276}, {13, 276}};
  EXPECT_EQ(read_back(), "a|b|one |two|three|1\n2|");
}

TEST(RtfWriter, AnyRangeIsAWholeDocument) {
  Document text;
  text.Load("RTF", SampleFile("rtf/everything.rtf"));
  text.Header.StoreOptions.Remove(soWriteObjectsAsRTFBinary);
  for (int from = 0; from < text.Body().Length(); from += 3) {
    const std::string rtf = text.SaveRange("RTF", from, from + 11);
    ASSERT_EQ(Count(rtf, "{") - Count(rtf, "\\{"), Count(rtf, "}") - Count(rtf, "\\}")) << rtf;
    ASSERT_EQ(Count(rtf, "bkmkstart"), Count(rtf, "bkmkend")) << rtf;
    ASSERT_THAT(rtf, Not(HasSubstr("\\header ")));
  }
  text.Rtf(R"(a{\*\bkmkstart m}coded{\*\bkmkend m}b)");
  for (const auto& [from, copied] : {std::pair{0, "[cod]"}, {4, "[ed]b"}, {2, "oded"}})
    EXPECT_EQ(Document().Load("RTF", text.SaveRange("RTF", from + 1, from + 5)).Chars(), copied);
  text.Rtf(R"({\uldb link}{\v target}\par\trowd\cellx9\cellx20 one\cell two\cell\row)");
  EXPECT_EQ(Document().Load("RTF", text.SaveRange("RTF", 1, 3)).Chars(), "intarget");
  EXPECT_EQ(Document().Load("RTF", text.SaveRange("RTF", 11, 13)).Cells(), "");
}

TEST(RtfWriter, NumbersLookElsewhereAsTheyDoHere) {
  const auto list = [](const std::string& id, const std::string& level) {
    return R"({\list{\listlevel)" + level + R"(}\listid)" + id + "}";
  };
  const auto use = [](const std::string& id) { return R"({\listoverride\listid)" + id + R"(\ls)" + id + "}"; };
  const std::string text_of_number = R"({\leveltext\'01\'00;})";
  Document text;
  text.Rtf(R"(\deftab700{\*\listtable)" + list("1", R"(\levelnfc255\levelfollow2{\leveltext\'00;})") +
           list("2", R"(\levelnfc0\levelfollow1)" + text_of_number) +
           list("3", R"(\levelnfc0\levelfollow0)" + text_of_number) +
           list("4", R"(\levelnfc0\levelfollow0)" + text_of_number + R"(\fi-360\li360)") +
           R"(}{\*\listoverridetable)" + use("1") + use("2") + use("3") + use("4") +
           R"(}\ls1 a\par\pard\ls2 b\par\pard\ls3 c\par\pard\ls4 d\par\par e\par\pard{\*\pn\pndec}f\par\par)");
  const std::string written = text.Save("RTF");
  std::string following;
  for (size_t at = 0; (at = written.find("\\levelfollow", at)) != written.npos; ++at) following += written[at + 12];
  EXPECT_EQ(following, std::string("1") + "2" + "00000000" + "100");  // the stand-in, the outline, the other lists
  EXPECT_EQ(Count(written, "\\ls0"), 2);  // the blank lines, which are items as soon as they are filled
  Document again;
  again.Load("RTF", written);
  EXPECT_EQ(again.Numbers(), text.Numbers());
  EXPECT_TRUE(again.Par(4).Empty() && again.Par(4).Number != 0);
  EXPECT_EQ(again.NumberStyles.StyleOfParagraph(again.Par(2))->Indent, 700);
}

TEST(RtfWriter, BulletsAreWrittenForOthersInAnyFont) {
  Document text;
  text.Rtf(R"({\fonttbl{\f0 A;}{\f1\fcharset2 Wingdings;}}\li360\fi-360{\*\pn\pnlvlblt\pnf1{\pntxtb l}}a)");
  const std::string written = text.Save("RTF");
  EXPECT_THAT(written, HasSubstr(R"(\levelnfc23\fi-360\li360{\leveltext\'01\u8226\'95;}{\levelnumbers;}})"));
  EXPECT_EQ(text.Load("RTF", written).Numbers(), "l|");
}

TEST(RtfWriter, WhatItDoesNotWriteAgainIsNamed) {
  for (const auto& [rtf, lost] : std::initializer_list<std::pair<std::string, std::vector<std::string>>>{
           {R"({\header h}{\footer f}\cols1 a\sectd\page b{\field{\*\fldinst{HYPERLINK "x"}}{\fldrslt y}})", {}},
           {R"({\header h}a\sect b)", {"section breaks"}},
           {R"({\header h}a\sect\cols2{\headerf i}b)",
            {"columns", "headers and footers of later sections", "section breaks"}},
           {R"(a{\xe b}{\*\annotation c}\bin4 \xe d)", {"comments", "index entries"}},
           {R"({\shp{\*\shpinst{\sp{\sn shapeType}{\sv 202}}{\shptxt a}}})", {"text boxes (their text stays)"}},
           {R"({\shp{\*\shpinst{\sp{\sn shapeType}{\sv 20}}}})", {"drawings"}},
           {R"({\shp{\*\shpinst{\sp{\sn pib}{\sv {\pict\pngblip 00}}}}})",
            {"pictures", "places of pictures beside the text (they move into it)"}},
           {R"(a {\deleted\revauthdel1 b}{\mmath{\*\moMath{\mr x=y}}})", {"formulas", "tracked changes"}},
           {R"({\field{\*\fldinst{\f0 CITA}{TION a1 \\l}}{\fldrslt (A 2001)}}{\field{\*\fldinst CREATEDATE}})",
            {"CITATION fields (their text stays)"}},
           {R"(a*{\footnote\b0\fs18 b {\i c}}{\b d})", {"italics and other formatting in footnotes"}},
           {R"(a*{\footnote\b0\fs18 b}{\b c})", {}},
           {R"(\trowd\cellx9000\intbl a\nestcell{\*\nesttableprops\nestrow}b\cell\row)",
            {"tables inside tables (their text stays)"}},
       }) {
    const std::string read = R"({\rtf1 )" + rtf + "}", written = Document().Load("RTF", read).Save("RTF");
    EXPECT_EQ(rtf::LostParts(read, written), lost) << rtf;
    EXPECT_TRUE(rtf::LostParts(written, Document().Load("RTF", written).Save("RTF")).empty());
  }
}

TEST(RtfWriter, CellsKeepTheSpaceAroundTheirText) {
  const std::string own = R"(\clpadft3\clpadt50\clpadfl3\clpadl60\clpadfb3\clpadb80\cellx)";
  Document text;
  text.Rtf(R"(\trowd\trpaddl20\trpaddfl3\trpaddt30\trpaddft3)" + own + R"(900\cellx1800 a\cell b\cell\row)");
  for (const int round : {1, 2}) {
    EXPECT_EQ(text.Par(0).Cell()->Padding, (std::array<std::uint16_t, 4>{50, 60, 0, 80})) << round;
    EXPECT_EQ(text.Par(1).Cell()->Padding, (std::array<std::uint16_t, 4>{20, 30, 0, 0})) << round;
    const std::string written = text.Save("RTF");
    EXPECT_THAT(written, HasSubstr(own));
    text.Load("RTF", written);
  }
}

TEST(RtfWriter, FootnotesKeepTheirLook) {
  Document text;
  text.Rtf(
      R"({\fonttbl{\f0 A;}{\f1 B;}}{\f0 a}{\super\chftn}{\footnote\pard\li340\fi-340\f1\fs18{\super\chftn}\tab n})");
  const std::string written = text.Save("RTF");
  EXPECT_THAT(written, HasSubstr(R"({\stylesheet{\s1\li340\fi-340\f1\fs18 footnote text;}}{\*\ftnsep\chftnsep})"));
  EXPECT_THAT(written, HasSubstr(R"(\s1\li340\fi-340\f1\fs18{\cs16\super \chftn}\tab n}})"));
  EXPECT_EQ(text.Load("RTF", written).Save("RTF"), written);
}

TEST(RtfWriter, StylesKeepTheirLook) {
  Document text;
  text.Rtf(
      R"({\fonttbl{\f0 A;}{\f1 B;}}{\stylesheet{\s0\f1 Normal;}{\s1\sbasedon3\snext2\outlinelevel1\b Heading 2;})"
      R"({\s2\snext0\sa140\box\brdrs Body;}{\s3\sb240\f1\fs36 Base;}{\s4 Unused;}})"
      R"(\pard\s1 a\par\pard\plain\s1\b0 b\par\pard\plain\s2 c\par\pard\s2\brdrt\brdrnone d)");
  const std::string written = text.Save("RTF");
  EXPECT_THAT(written, HasSubstr(R"({\stylesheet{\s0\f1 Normal;}{\s2\sa140\snext0 Body;})"
                                 R"({\s1\sb240\b1\f1\fs36\outlinelevel1\snext2 Heading 2;}})"));
  Document again;
  again.Load("RTF", written);
  EXPECT_EQ(again.Save("RTF"), written);
  for (int i = 0; i < text.ParCount(); ++i) {
    EXPECT_EQ(again.Par(i).BrdLines, text.Par(i).BrdLines) << i;
    EXPECT_EQ(again.Par(i).AttrAt(0).Style.Has(afsBold), i == 0) << i;
  }
}

class StylesOfApplication : public TWPCustomStyleCollection {
 public:
  std::vector<std::string> StyleNames() const override { return {"Base", "Body", "Quote", "Title"}; }
  bool FillStyle(std::string_view name, TWPRTFText&, TWPRTFTextStyle& style) const override {
    if (AnsiLowerCase(name) == "title") style.BasedOn = "Base", style.Next = "Body";
    if (AnsiLowerCase(name) == "body") style.BasedOn = "Base";
    return true;
  }
  void ApplyStyles(TWPRTFText&, TWPParRecord*) override {}
  void ApplyStyleForNewParagraph(TWPRTFText&, TWPParRecord&) override {}
  void SaveToStream(TStream&) const override {}
  void LoadFromStream(TStream&) override {}
};

TEST(RtfWriter, StylesOfTheApplicationNameTheirBase) {
  struct : DocumentHost {
    TWPCustomStyleCollection* StyleCollection() override { return &styles; }
    StylesOfApplication styles;
  } host;
  Document text;
  text.SetHost(&host);
  text.Par(0).StyleNo = text.Styles.AddStyle("Title");
  const std::string title = R"({\s1\sbasedon2\snext3 title;}})";
  EXPECT_THAT(text.Save("RTF"), HasSubstr(R"({\s2 Base;}{\s3\sbasedon2 Body;}{\s4 Quote;})" + title));
  text.Header.StoreOptions.Remove(soAllStylesInCollection);
  EXPECT_THAT(text.Save("RTF"), HasSubstr(R"({\s2 Base;}{\s3\sbasedon2 Body;})" + title));
}

TEST(RtfWriter, EachAttributeOfAnotherWordProcessorIsKeptOrNamed) {
  const std::string head =
      R"({\rtf1{\fonttbl{\f0 A;}{\f1 B;}}{\colortbl;\red200\green8\blue7;}{\stylesheet{\s0\scaps S;}}{\*\generator X})";
  const auto document = [&](const std::string& page, const std::string& par, const std::string& words,
                            const std::string& row) {
    return head + page + "{\\pard " + par + " a{" + words + " b}\\par}\\trowd" + row +
           "\\cellx900\\intbl c\\cell\\row\\pard d\\par}";
  };
  const auto written = [](const std::string& rtf) { return Document().Load("RTF", rtf).Save("RTF"); };
  const std::string plain = document("", "", "", ""), plain_written = written(plain);
  EXPECT_TRUE(rtf::LostParts(plain, plain_written).empty());
  const auto check = [&](const std::string& word, const std::string& rtf) {
    const std::string again = written(rtf);
    EXPECT_TRUE(again != plain_written || !rtf::LostParts(rtf, again).empty()) << word;
  };
  for (const char* word : {"landscape", "paperw9000", "margl900", "cols2", "linemod1", "gutter300",
                           "pgbrdrt\\brdrs", "vertalc", "pgnrestart", "pgnlcrm"})
    check(word, document(std::string("\\") + word, "", "", ""));
  for (const char* word : {"pagebb",
                           "keep",
                           "keepn",
                           "qc",
                           "qr",
                           "qj",
                           "qd",
                           "li9",
                           "ri9",
                           "fi9",
                           "sb9",
                           "sa9",
                           "sl480",
                           "tx900",
                           "tqr\\tx900",
                           "tldot\\tx900",
                           "tb900",
                           "box\\brdrs",
                           "cbpat1",
                           "shading2500",
                           "dropcapli3",
                           "rtlpar",
                           "contextualspace"})
    check(word, document("", std::string("\\") + word, "", ""));
  for (const char* word : {"b",
                           "i",
                           "ul",
                           "uldb",
                           "uld",
                           "uldash",
                           "ulwave",
                           "ulw",
                           "ulth",
                           "ul\\ulc1",
                           "strike",
                           "striked1",
                           "scaps",
                           "caps",
                           "outl",
                           "shad",
                           "embo",
                           "impr",
                           "v",
                           "sub",
                           "super",
                           "up6",
                           "dn6",
                           "expnd4",
                           "expndtw9",
                           "charscalex90",
                           "f1",
                           "fs21",
                           "cf1",
                           "highlight1",
                           "chcbpat1",
                           "accdot",
                           "chbrdr\\brdrs",
                           "chshdng2500",
                           "animtext2",
                           "revised\\revauth1"})
    check(word, document("", "", std::string("\\") + word, ""));
  for (const char* word : {"trhdr", "trrh400", "trqc", "clvmgf", "clvertalc", "clcbpat1", "cltxbtlr",
                           "cldglu\\brdrs", "clbrdrt\\brdrs"})
    check(word, document("", "", "", std::string("\\") + word));

  // A double underline is no link, and a page begins where it did.
  Document text;
  text.Load("RTF", written(document("", "\\pagebb", "\\uldb", "")));
  EXPECT_TRUE(text.Par(0).Has(parNewPage) && !text.Par(1).Has(parNewPage));
  EXPECT_EQ(text.AttrAt(1).Style, WrtStyle{afsUnderline});
}

TEST(Writers, AShortWriteIsAFailure) {
  struct SmallDisk : TMemoryStream {
    std::int64_t Write(const void* buffer, std::int64_t count) override {
      return TMemoryStream::Write(buffer, std::min(count, room - GetPosition()));
    }
    std::int64_t room = 0;
  };
  Document text;
  text.Load("RTF", SampleFile("rtf/everything.rtf"));
  text.Header.StoreOptions.Add(soNoNULLChar);
  for (const char* format : {"RTF", "HTML", "ANSI"}) {
    const auto size = static_cast<std::int64_t>(text.Save(format).size());
    for (const std::int64_t room : {std::int64_t{0}, size / 2, size - 1}) {
      SmallDisk disk;
      disk.room = room;
      EXPECT_EQ(text.Io.SaveToStream(disk), IoResult::Failed) << format << room;
    }
  }
}

TEST(Writers, NamesOfBookmarksKeepEveryLetter) {
  const auto marked = [](const std::string& name) {
    return R"({\*\bkmkstart )" + name + R"(}x{\*\bkmkend )" + name + "}";
  };
  const std::string da = R"(\u1076?\u1072?)";
  Document text;
  text.Rtf(marked(da) + marked(R"(\u1085?\u1086?)") + marked(R"(\'e9\u-10179?\u-8704?)") + marked("<U+0434>"));
  for (const std::string format : {"RTF", "HTML", "RTF"}) {
    text.Load(format, text.Save(format));
    std::vector<std::u16string> names;
    for (const std::string& name : text.References.GetFieldNames(kBookmarkKind, false))
      names.push_back(DecodeName(name));
    EXPECT_THAT(names, ::testing::ElementsAre(u"\u0434\u0430", u"\u043D\u043E", u"\u00E9\U0001F600", u"<U+0434>"));
  }
  EXPECT_THAT(text.Save("RTF"), HasSubstr(R"(\bkmkstart \u1076)"));  // as other programs read it
  EXPECT_THAT(text.Save("HTML"), HasSubstr(R"(name="&#1076;&#1072;")"));

  text.Load("RTF", R"({\rtf1\ansi{\fonttbl{\f0\fcharset161 Arial;}}\f0 \'e9 )" + marked(R"(Caf\'e9)") + "}");
  EXPECT_THAT(text.Save("RTF"), HasSubstr(R"({\*\bkmkstart Caf\'e9})")) << "the font is Greek, the name is not";

  text.Rtf(R"({\field{\*\fldinst PAGEREF )" + da + R"(}}\page)" + marked(da));
  EXPECT_THAT(text.Save("RTF"), HasSubstr(R"({\fldrslt{2}})"));
  text.Par(1).ParFlags.Remove(parNewPage);
  text.Par(1).MarkChanged();
  EXPECT_THAT(text.Save("RTF"), HasSubstr(R"({\fldrslt{1}})"));
}

TEST(RtfWriter, BitmapsTakeTheFormThatIsAskedFor) {
  Document text;
  text.Rtf(R"({\pict\wbitmap0\wbmbitspixel24\wbmwidthbytes4\picw1\pich2 0102030004050600})");
  text.Io.WriteObjectMode = wobRTF;
  const auto bytes = [](const Document& document) {
    return std::string(dynamic_cast<TWPOImageObject&>(*document.EntryAt(0).Object).GetPicture().Bytes());
  };
  for (const auto& [mode, word] :
       {std::pair{wbmBMPFile, "\\wbmpfile"}, {wbmWBitmap, "\\wbitmap"}, {wbmDIBBitmap, "\\dibitmap"}}) {
    text.Io.WriteBitmapMode = mode;
    const std::string rtf = text.Save("RTF");
    EXPECT_THAT(rtf, HasSubstr(word));
    EXPECT_EQ(bytes(Document().Load("RTF", rtf)), bytes(text)) << word;
  }
}

TEST(RtfWriter, ALinkedPictureIsFoundFromWhereverItsTextIsSaved) {
  const std::string folder = TempFileName("linked", ""), elsewhere = JoinPath(folder, "elsewhere");
  ForceDirectories(elsewhere);
  Document text;
  text.Rtf(R"({\pict\wbitmap0\wbmbitspixel24\wbmwidthbytes4\picw1\pich2 0102030004050600})");
  auto& image = dynamic_cast<TWPOImageObject&>(*text.EntryAt(0).Object);
  const std::string bytes(image.GetPicture().Bytes());
  ASSERT_FALSE(bytes.empty());
  SaveFile(JoinPath(folder, "a.bmp"), bytes);
  image.StreamName = "a.bmp";
  for (const std::string& place : {folder, elsewhere}) {
    const std::string name = JoinPath(place, "text.rtf");
    text.Io.SaveToFile(name);
    Document read;
    read.Load("RTF", ReadFile(name));
    const auto& found = dynamic_cast<TWPOImageObject&>(*read.EntryAt(0).Object);
    EXPECT_EQ(found.StreamName, place == folder ? "a.bmp" : "");
    EXPECT_EQ(found.GetPicture().Bytes(), place == folder ? "" : bytes);
    EXPECT_EQ(image.StreamName, "a.bmp");
  }

  // A page can only link its pictures. What is mailed must hold them.
  SaveFile(JoinPath(folder, "page.html"), R"(<img src="a.bmp"><img src="http://x/b.png">)");
  Document page;
  page.Events.OnTextObjectCheck = [&page](TObject*, ObjectPtr& object, bool&) { LoadLinkedFile(page, *object); };
  ASSERT_EQ(OpenDocumentFile(page, JoinPath(folder, "page.html")), IoResult::Ok);
  page.Io.SaveToFile(JoinPath(folder, "page.rtf"));
  Document mailed;
  mailed.Load("RTF", ReadFile(JoinPath(folder, "page.rtf")));
  const auto& near = dynamic_cast<TWPOImageObject&>(*mailed.EntryAt(0).Object);
  const auto& far = dynamic_cast<TWPOImageObject&>(*mailed.EntryAt(1).Object);
  EXPECT_EQ(near.LinkedFile() + std::string(near.GetPicture().Bytes()), bytes);
  EXPECT_EQ(far.LinkedFile(), "http://x/b.png");
}

}  // namespace
}  // namespace quillbox::wp
