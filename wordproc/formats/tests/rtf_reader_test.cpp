#include "wordproc/formats/rtf/rtf_reader.h"

#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/objects/image.h"
#include "wordproc/formats/rtf/lost_parts.h"
#include "wordproc/formats/tests/documents.h"

namespace quillbox::wp {
namespace {

TEST(RtfReader, KeepsTheWordsAndNothingElse) {
  for (const auto& [rtf, chars] : Cases{
           {R"(Hello\par World}tail)", "Hello|World"},
           {"a\\\nb\tc\r\nd\\line e", "a|b\tcd\ne"},
           {R"(\emdash\endash\_\lquote\rquote\ldblquote\rdblquote\~\emspace\enspace\qmspace\bullet)",
            "—–\u2011‘’“”\u00A0\u2003\u2002\u2005•"},
           {R"({\*\x {a}b\{\}\bin2 }}}c{\x ab})", "cab"},
           {R"(\'e9\'0d\'02x)", "é x"},
           {R"({\fonttbl{\f0 A\{;}}{\info{\title T}x}{\stylesheet{\s1 S;}}{\xe index}a)", "a"},
           {R"({\upr{\b ?}{\*\ud{\u937 ?}}})", "Ω"},
           {R"({\shp{\*\shpinst no}{\shprslt box{\pict\pngblip 00}}})", "box"},
           {R"(a{\shp{\*\shpinst{\shptxt\pard b\par c\par}}{\shprslt b\par}}d{\shp{\*\shpinst{\shptxt}}}e\par f)",
            "a\nb\nc\nde|f"},
           {R"({\shp{\*\shpinst{\shptxt\trowd\cellx9 a\cell\row b\par}}}\trowd\cellx9 c\cell\row)", "a b\nc|"},
           {R"({\object{\*\objclass X}{\*\objdata 0105}{\result shown}})", "shown"},
           {R"({\listtext 1.\tab}a{\pntext 2.}b)", "ab"},
           {R"(\intbl a\nestcell b\nestcell{\*\nesttableprops\nestrow}{\nonesttables\par}c\cell\row)",
            "a\tb\t\nc|"},
           {R"({\revtbl{Unknown;}}in 1999{\footnote a} or 1{\footnote b})", "in 1999? or 1"},
           {R"({\field{\*\fldinst MERGEFIELD Name}{\fldrslt John}})", "%John"},
           {R"({\field{\*\fldinst TOC \\o}{\fldrslt One\par Two}} {\field{\*\fldinst REF x}{\fldrslt 3}})",
            "One|Two 3"},
           {R"({\field{\*\fldinst IF {\field{\*\fldinst A}{\fldrslt no}} = 1}{\fldrslt yes}})", "yes"},
           {R"({\*\bkmkstart }a{\*\bkmkend })", "a"},
       })
    EXPECT_EQ(Document().Rtf(rtf).Chars(), chars) << rtf;
}

TEST(RtfReader, DecodesByFontAndCodePage) {
  const std::string fonts =
      R"({\fonttbl{\f0 A;}{\f1\fcharset204 B;}{\f31507\fcharset128 C;}{\f3\fcharset0 D;}{\f4 Symbol;}})";
  for (const auto& [rtf, chars] : Cases{
           {R"(\ansicpg1250)" + fonts + R"(\'e8{\f1\'e8}\'e8{\f3\'e8})", "čиčè"},
           {fonts + R"(\f31507\'83A\'83\\ z)", "アソ z"},
           {R"(\deff1)" + fonts + R"(\'e8\f0\plain\'e8)", "ии"},
           {fonts + R"(\f4\'80\u-3913 ?)", "\u0080·"},
           {R"(\mac \'8e)", "é"},
           {"\\ansicpg65001 \xC3\xA9\\'c3\\'a9", "éé"},
           {R"(\u8364?{\uc2\u1046\'3f\'3f}\u-10179 ?\u-8704 ?{\uc0\u233 x}\u233\b y)", "€Ж😀éxéy"},
       })
    EXPECT_EQ(Document().Rtf(rtf).Chars(), chars) << rtf;
  EXPECT_EQ(Document(fmRichText).Rtf(R"(\u8364?)").Chars(), "?");
}

TEST(RtfReader, FormatsCharacters) {
  Document text;
  text.Rtf(R"({\fonttbl{\f0 Arial;}{\f1 Unused;}{\f2 Times;}}{\colortbl;\red200\green100\blue50;})"
           R"(\fs a\fs0 b\fs600 c{\f2\b5\ul\cf1\fs24 d\ulnone7\b0 e\up6\fs16 f}\-g)");
  EXPECT_EQ(text.AttrAt(0).Size, 50);
  EXPECT_EQ(text.AttrAt(1).Size, 10);
  EXPECT_EQ(text.AttrAt(2).Size, 255);
  EXPECT_EQ(text.AttrAt(3).Style, (WrtStyle{afsBold, afsUnderline}));
  EXPECT_EQ(text.ColorAt(3), RGB(200, 100, 50));
  EXPECT_EQ(text.AttrAt(4).Style, WrtStyle{});
  EXPECT_EQ(text.AttrAt(5).Style, WrtStyle{afsSuper});
  EXPECT_EQ(text.AttrAt(6).Style, WrtStyle{afsHyphen});
  EXPECT_EQ(text.FontAt(3) + text.FontAt(6) + text.Header.Fonts[2].Name, "TimesArial");
}

TEST(RtfReader, FormatsParagraphs) {
  Document text;
  text.Rtf(R"(\qc5\li-9\fi-300\sb99999999999\sl1000\keep\tqr\tx1800\brdrt\brdrw30 a\par b\par)"
           R"(\pard\page\sl480\slmult1 c\page{\qr d})");
  EXPECT_EQ(text.Chars(), "a|b|c|d");
  const TWPParRecord& first = text.Par(0);
  EXPECT_EQ(std::tie(first.Align, first.IndentLeft, first.IndentFirst, first.SpaceBefore, first.SpaceBetween),
            std::tuple(paralCenter, 0, -300, 32767, 0));
  EXPECT_GE(text.Header.FindTab(1800, TabKind::Right, text.Par(1).Tabs), 0);
  EXPECT_EQ(text.Par(1).BrdLines, (BorderSet{Border::On, Border::Top}));
  EXPECT_TRUE(first.Has(parKeepTogether) && !text.Par(1).Has(parKeepTogether));
  EXPECT_EQ(text.Par(2).ParFlags, (ParFlagSet{parNewPage, parMultSpacing}));
  EXPECT_TRUE(text.Par(2).Tabs.none() && text.Par(2).BrdLines.Empty());
  EXPECT_EQ(text.Par(3).Align, paralRight);  // though its group has ended
}

TEST(RtfReader, ASideOfABorderHasALineOnlyWhenItIsToldWhich) {
  const BorderSet top{Border::On, Border::Top};
  for (const auto& [words, lines] : std::initializer_list<std::pair<std::string, BorderSet>>{
           {R"(\brdrt\brdrl\brdrb\brdrr\brdrbtw\brdrbar)", {}},
           {R"(\brdrl\brdrt\brdrs\brdrw10\brdrb\brdrnone\brdrw10)", top},
           {R"(\brdrt\brdrw10\brdrth\brdrr)", top},
           {R"(\brdrt\brdrdb)", top | BorderSet{Border::Double}},
       })
    EXPECT_EQ(Document().Rtf(words + " a").Par(0).BrdLines, lines) << words;
}

TEST(RtfReader, LaysOutRows) {
  for (const auto& [rtf, cells] : Cases{
           {R"(\trowd\cellx2000\cellx4000 A\cell B\cell\row)", "0+128 128+127;"},
           {R"(\trowd A\cell B\cell\row)", "0+10 10+10;"},
           {R"(\trowd\trleft2000\cellx2000 A\cell\row)", "0+10;"},
           {R"(\trowd\cellx1\clmrg\cellx2\cellx4 A\cell\cell B\cell\row\intbl A\cell\cell B\cell\row)",
            "0+128 128+127;0+128 128+127;"},
           {R"(\intbl A\cell B\cell{\trowd\cellx1000\cellx4000\row})", "0+64 64+191;"},
           {R"(\trowd\cellx1000\cellx2000\cellx4000 A\cell B\cell\pard after\par)", "0+64 64+191;"},
       })
    EXPECT_EQ(Document().Rtf(rtf).Cells(), cells) << rtf;

  Document text;
  text.Rtf(R"({\colortbl;;\red255\green0\blue0;}\trowd\trleft100\trbrdrt\brdrs\clshdng2500\clcbpat2\cellx900)"
           R"(\clcbpat2\clbrdrl\brdrs\clbrdrt\brdrnone\cellx1800\clmrg\cellx2000 a\par b\cell c\cell d\cell\row)"
           R"(\trowd\trleft100\cellx2000\intbl e\cell\row\pard\par\trowd\cellx9 f\cell\row)");
  EXPECT_EQ(text.Chars(), "a\nb|c d|e||f|");
  EXPECT_EQ(std::pair(+text.Par(0).Shading, +text.Par(1).Shading), std::pair(25, 100));
  EXPECT_EQ(text.Header.ColorOfIndex(text.Par(1).Color), clRed);
  EXPECT_FALSE(text.Par(0).BrdLines.Has(Border::On));
  EXPECT_EQ(text.Par(1).BrdLines & kBorderSides, BorderSet{Border::Left});
  EXPECT_EQ(text.Par(0).Cell()->TableNo, text.Par(2).Cell()->TableNo);
  EXPECT_NE(text.Par(0).Cell()->TableNo, text.Par(4).Cell()->TableNo);
  EXPECT_EQ(text.Tables.TableOf(text.Par(0).Cell()->TableNo)->Right, text.Header.Page.TextWidth() - 2000);
}

TEST(RtfReader, NumbersParagraphsOfSeveralLists) {
  Document text;
  text.Rtf(
      R"({\*\listtable{\list{\listlevel\levelnfc0{\leveltext\'02\'00.;}\li360})"
      R"({\listlevel\levelnfc4{\leveltext\'04\'00.\'01);}\li720}\listid5}{\list{\listlevel\levelnfc23}\listid6})"
      R"({\list{\listlevel\levelnfc0{\leveltext\'00;}}\listid7}})"
      R"({\*\listoverridetable{\listoverride\listid6\ls1}{\listoverride\listid5\ls2}{\listoverride\listid7\ls3}})"
      R"(\ls2 a\par\ilvl1 b\par\pard\li50\ls1 c\par\pard{\*\pn\pnucrm\pnstart4{\pntxtb (}}d\par e\par\pard\ilvl0 no item)"
      R"(\par\pard\ls9 f\par\pard\ilvl1\ls2 g\par\pard\ls3 h)");
  EXPECT_EQ(text.Numbers(), "1.|1.a)|·|(IV|(V|||b)||");
  EXPECT_EQ(std::tie(text.Par(0).IndentLeft, text.Par(1).IndentLeft, text.Par(2).IndentLeft),
            std::tuple(360, 720, 50));
}

TEST(RtfReader, TheTabBehindABulletEndsAtTheIndentOfItsParagraph) {
  Document text;
  for (const auto& [indents, room] : {std::pair{R"(\li360\fi-360)", 0}, {"", 700}}) {
    text.Rtf(
        R"(\deftab700{\*\listtable{\list{\listlevel\levelnfc23\levelfollow0{\leveltext\'01\u8226?;}\fi0\li0}\listid3}})"
        R"({\*\listoverridetable{\listoverride\listid3\ls1}}\ilvl0\ls1 )" +
        std::string(indents) + " a");
    EXPECT_EQ(text.NumberStyles.StyleOfParagraph(text.Par(0))->Indent, room) << indents;
  }
}

TEST(RtfReader, PastingLeavesTheLookOfOtherListsAlone) {
  const auto list = [](const std::string& level) {
    return R"({\*\listtable{\list{\listlevel)" + level +
           R"(}\listid5}}{\*\listoverridetable{\listoverride\listid5\ls1}})";
  };
  Document text;
  const auto paste = [&text](const std::string& rtf) {
    TMemoryStream stream(rtf);
    text.Cursor = EndOf(*text.Body().Last());
    EXPECT_EQ(text.Io.LoadFromStream(stream), IoResult::Ok);
    return text.Numbers();
  };
  text.Rtf(list(R"(\levelnfc0{\leveltext\'02\'00.;})") + R"(\ls1 a\par b\par\pard)");
  EXPECT_EQ(paste(text.SaveRange("RTF", 0, 4)), "1.|2.|3.|4.||");
  EXPECT_EQ(paste("{\\rtf1" + list(R"(\levelnfc23)") + R"(\ls1 c\par\pard})"), "1.|2.|3.|4.|·||");
  EXPECT_EQ(paste(R"({\rtf1{\*\pnseclvl1\pnucrm}d})"), "1.|2.|3.|4.|·||");
}

TEST(RtfReader, ResolvesStyles) {
  Document text;
  text.Rtf(R"({\stylesheet{\s1\sbasedon2\b\li100 Heading;}{\*\cs9\ul Link;}{\s2\sbasedon1\i\qc Other;}})"
           R"(\s1 a\b0\li5 b\par\pard\s7 c)");
  EXPECT_EQ(text.AttrAt(0).Style, (WrtStyle{afsBold, afsItalic}));
  EXPECT_EQ(text.AttrAt(1).Style, (WrtStyle{afsItalic, afsParStyleBold}));
  EXPECT_EQ(text.Par(0).Align, paralCenter);
  EXPECT_EQ(text.Par(0).AttrMask, ParAttrs{ParAttr::IndentLeft});
  EXPECT_EQ(text.Styles.GetStyleName(text.Par(0).StyleNo), "heading");
  EXPECT_TRUE(text.Par(1).Has(parTableOfContents));
}

TEST(RtfReader, Bookmarks) {
  Document text;
  text.Rtf(R"({\*\bkmkstart In\{tro}Hello{\*\bkmkend In\{tro}{\footnote a note}\plain x)");
  EXPECT_EQ(text.Chars(), "[Hello]?x");  // the note does not take the mark for its own
  EXPECT_EQ(&text.EntryAt(0), &text.EntryAt(6));
  EXPECT_TRUE(text.EntryAt(0).IsCode(kBookmarkKind));
  EXPECT_EQ(text.EntryAt(0).FieldName, "In{tro");
  EXPECT_EQ(text.EntryAt(0).RefCount, 2);
  EXPECT_EQ(text.Footnotes.ItemByNumber(text.AttrAt(7).Obj)->Text, u"a note");
  EXPECT_EQ(std::pair(text.AttrAt(8).Style, text.AttrAt(8).Obj), std::pair(WrtStyle{afsBookmark}, 32000));
}

TEST(RtfReader, Fields) {
  Document text;
  text.Rtf(
      R"({\field{\*\fldinst{HYPERLINK "x"}}{\fldrslt\plain L}}{\field{\*\fldinst{MERGEFIELD "A B" }}%V})"
      R"({\field{\*\fldinst DATE \\@ "d MMM"}{\fldrslt 1 May}}{\field{\*\fldinst SYMBOL 97 \\f "Symbol" \\s 14}})"
      R"({\field{\*\fldinst PAGEREF top \\h{\*\wpfldfrm p. %d}}{\fldrslt 9}}\inspnt4 %\inaut z)");
  EXPECT_EQ(text.Chars(), "Lx%V@a@%z");
  EXPECT_EQ(text.AttrAt(0).Style, WrtStyle{afsHyperLink});
  EXPECT_EQ(text.AttrAt(1).Style, WrtStyle{afsHidden});
  EXPECT_EQ(text.AttrAt(2).Style, WrtStyle{afsIsInsertpoint});
  EXPECT_EQ(text.AttrAt(3).Style, WrtStyle{afsAutomatic});
  EXPECT_EQ(text.Insertpoints.GetItemName(text.AttrAt(3).Obj), "A B");
  const auto& date = dynamic_cast<TWPObjectField&>(*text.EntryAt(4).Object);
  EXPECT_EQ(date.FieldName + "/" + date.FieldMask, "DATE/d MMM");
  EXPECT_EQ(std::pair(text.FontAt(5), +text.AttrAt(5).Size), std::pair(std::string("Symbol"), 14));
  EXPECT_EQ(text.EntryAt(6).FieldName + "/" + text.EntryAt(6).Name, "top/p. %d");
  EXPECT_EQ(text.Insertpoints.GetItemName(text.AttrAt(8).Obj), "TAG4");
}

TEST(RtfReader, PageHeadersAndInformation) {
  Document text;
  const auto header = [&text](TWPPagePropertyRange range) {
    const TWPSpecialTextProperty* item = text.HeaderFooters.FindHeaderFooter(range, wpIsHeader);
    return item ? Document::Chars(item->Chain()) : "none";
  };
  text.Rtf(R"(\paperw9000\margl10{\info{\comment  c}{\*\mine m}}a{\headerr one\par}{\header two}b)");
  EXPECT_EQ(text.Chars() + header(wpraOnAllPages), "abone");
  EXPECT_EQ(text.RTFVariables.ReadText("DocComm") + text.RTFVariables.ReadText("mine"), u"cm");
  EXPECT_EQ(std::pair(text.Header.Page.Width, text.Header.Page.LeftMargin), std::pair(9000, 10));

  TMemoryStream pasted(R"({\rtf1\paperw5000\titlepg{\headerf no}c}rest)");
  EXPECT_EQ(text.Io.LoadFromStream(pasted), IoResult::Ok);
  EXPECT_EQ(pasted.ReadToEnd(), "rest");
  EXPECT_EQ(text.Chars() + header(wpraOnFirstPage), "abcnone");
  EXPECT_EQ(text.Header.Page.Width, 9000);

  text.Rtf(R"(\facingp\titlepg{\headerl l}{\headerr r}{\headerf f})");
  EXPECT_EQ(header(wpraOnEvenPages) + header(wpraOnOddPages) + header(wpraOnFirstPage), "lrf");

  // An empty one keeps the running head off the title page, also when it has been saved or copied.
  text.Rtf(R"(\titlepg{\headerf \pard\par}{\header \pard Running head\par}a\sect{\headerf \par}b)");
  EXPECT_EQ(header(wpraOnFirstPage) + "+" + header(wpraOnAllPages), "+Running head");
  text.Load("RTF", text.Save("RTF"));
  EXPECT_EQ(header(wpraOnFirstPage) + "+" + header(wpraOnAllPages), "+Running head");
  Document copy;
  copy.Assign(text);
  EXPECT_TRUE(copy.HeaderFooters.FindHeaderFooter(wpraOnFirstPage, wpIsHeader));
  text.Rtf(R"(\titlepg{\headerf Title}a\sect{\headerf \par}b)");
  EXPECT_EQ(header(wpraOnFirstPage), "Title");
}

TEST(RtfReader, TakesAPictureOnceInItsBestForm) {
  const std::string sample = SampleFile("rtf/everything.rtf");
  const auto group = [&](const char* start) {
    return sample.substr(sample.find(start), sample.find('}', sample.find(start)) + 1 - sample.find(start));
  };
  const std::string png = group("{\\pict\\png"), bitmap = group("{\\pict\\dib");
  Document text;
  text.Rtf("{\\*\\shppict" + png + "}{\\nonshppict" + bitmap + "} {\\nonshppict" + bitmap + "}" +
           R"({\pict\wbitmap0\picw9\pich2\picscalex200\picwgoal50\bin4 }{\ }{\pict\pngblip 00})" +
           R"({\field{\*\fldinst INCLUDEPICTURE \\d "a\\\\b.png"}})");
  ASSERT_EQ(text.Chars(), "@ @@@");
  const auto picture = [&](int at) { return dynamic_cast<TWPOImage&>(*text.EntryAt(at).Object).GetPicture(); };
  EXPECT_EQ(picture(0).Format(), PictureFormat::Png);
  EXPECT_EQ(std::pair(text.EntryAt(0).Width, text.EntryAt(0).Height), std::pair(800, 600));
  EXPECT_EQ(picture(2).Format(), PictureFormat::Bmp);
  EXPECT_EQ(std::pair(picture(3).Pixels().cx, text.EntryAt(3).Width), std::pair(9, 100));
  EXPECT_EQ(text.EntryAt(4).Object->FileName, "a\\b.png");
}

TEST(RtfReader, APictureBesideTheTextStaysThere) {
  const std::string pict = R"({\pict\wbitmap0\wbmbitspixel24\wbmwidthbytes4\picw1\pich2 0102030004050600})";
  const auto shape = [&pict](const std::string& words) {
    return R"({\shp{\*\shpinst\shptop30\shpleft40\shpright540\shpbottom230)" + words +
           R"({\sp{\sn fillBlip}{\sv )" + pict + R"(}}{\sp{\sn pib}{\sv )" + pict + R"(}}}{\shprslt\par\pard )" +
           pict + "}}";
  };
  Document text;
  for (const auto& [words, wrap] : {std::pair("\\shpwr3", kNoWrapping), {"\\shpwr1", kNothingBeside}}) {
    const std::string beside = std::string("\\shpbypara") + words;
    text.Load("RTF", "{\\rtf1 " + shape(beside) + "a}");
    text.Load("RTF", text.Save("RTF"));
    EXPECT_EQ(+text.EntryAt(0).Wrap, +wrap);
  }
  const std::string read = "{\\rtf1 " + shape("\\shpbypara\\shpwr3") + "a" + shape("\\shpbypage") +
                           R"(\par\trowd\cellx9 )" + shape("\\shpbypara") + R"(\cell\row})";
  text.Load("RTF", read);
  for (const int round : {1, 2}) {
    ASSERT_EQ(text.Chars(), "@a@|@|") << round;
    const TTextObj& beside = text.EntryAt(0);
    EXPECT_EQ(std::tuple(beside.Type, beside.RelX, beside.RelY, beside.Width, beside.Height, +beside.Wrap),
              std::tuple(RefType::ParRelative, 40, 30, 500, 200, +kNoWrapping));
    for (const int at : {2, 4}) {
      EXPECT_EQ(text.EntryAt(at).Type, RefType::InLine);
      EXPECT_EQ(text.EntryAt(at).Width, 500);
    }
    text.Io.WriteObjectMode = wobRTF;  // as others read it
    const std::string written = text.Save("RTF");
    EXPECT_EQ(rtf::LostParts(written, text.Load("RTF", written).Save("RTF")), std::vector<std::string>());
  }
}

TEST(RtfReader, ACroppedPictureStaysCropped) {
  const std::string sample = SampleFile("rtf/everything.rtf");
  const size_t png = sample.find(" 89504e47");
  const std::string data = "\\pngblip" + sample.substr(png, sample.find('}', png) + 1 - png);
  const TRect crop{1000, 2000, 3000, 0};
  for (const TWPObjectWriteRTFModeGlobal mode : {wobStandardAndRTF, wobRTF}) {
    Document text;
    text.Rtf(
        R"({\pict\picwgoal2000\pichgoal1000\piccropl200\piccropt200\piccropr600\piccropb0\picscalex50)" + data +
        R"({\shp{\*\shpinst\shpright600\shpbottom800{\sp{\sn cropFromLeft}{\sv 6554}}{\sp{\sn cropFromTop}{\sv 13107}})"
        R"({\sp{\sn cropFromRight}{\sv 19661}}{\sp{\sn pib}{\sv {\pict)" +
        data + "}}}}");
    text.Io.WriteObjectMode = mode;
    for (const int round : {1, 2}) {
      ASSERT_EQ(text.Chars(), "@@");
      for (const int at : {0, 1}) {
        const auto& image = dynamic_cast<const TWPOImage&>(*text.EntryAt(at).Object);
        EXPECT_EQ(image.Crop(), crop) << round << at;
        EXPECT_EQ((TSize{text.EntryAt(at).Width, text.EntryAt(at).Height}), (TSize{600, 800})) << round << at;
      }
      text.Load("RTF", text.Save("RTF"));
    }
  }
}

TEST(RtfReader, TheLastEntryOfATableOfContentsKeepsItsIndent) {
  Document text;
  text.Rtf(
      R"({\field{\*\fldinst TOC}{\fldrslt {a\par\pard\li283 {\b b}}}}\par\pard c{\field{\*\fldinst X}{\fldrslt{\li9 d}}}\par)");
  EXPECT_EQ((std::array{text.Par(0).IndentLeft, text.Par(1).IndentLeft, text.Par(2).IndentLeft}),
            (std::array{0, 283, 0}));
}

TEST(RtfReader, WhatATrackedChangeDeletedIsGone) {
  Document text;
  text.Rtf(
      R"(We {\deleted\revauthdel1 met Anna{\super\chftn{\footnote her}}{\pict\wbitmap0\picw1\pich1 0000}}\deleted sang\deleted0 {\revised left}.)");
  EXPECT_EQ(text.Chars(), "We left.");
  EXPECT_EQ(text.Footnotes.Count(), 0);
}

TEST(RtfReader, TheTextOfAnotherProgramEndsWithItsLastParagraph) {
  const auto chars = [](const std::string& rtf) { return Document().Rtf(rtf).Chars(); };
  const std::string generator = R"({\*\generator X})";
  EXPECT_EQ(chars(R"(a\par\par)"), "a||");  // as this program writes a blank line at the end
  EXPECT_EQ(chars(generator + R"(a\par\par )"), "a|");
  EXPECT_EQ(chars(generator + R"(\par )") + "+" + chars(generator + R"(a\par b)"), "+a|b");
  EXPECT_EQ(chars(generator + R"(\trowd\cellx9 a\cell\row\pard\par )"), "a|");
  Document text;
  text.Rtf("a");
  TMemoryStream pasted("{\\rtf1" + generator + "b\\par }");
  EXPECT_EQ(text.Io.LoadFromStream(pasted), IoResult::Ok);
  EXPECT_EQ(text.Chars(), "ab|");
}

TEST(RtfReader, APastedTableEndsAtTheMargin) {
  Document text;
  text.Rtf("\\paperw11906\\margl700\\margr700 a\\par ");
  TMemoryStream pasted(
      "{\\rtf1\\paperw11906\\margl1134\\margr1134\\trowd\\cellx5253\\cellx10506 b\\cell c\\cell\\row}");
  EXPECT_EQ(text.Io.LoadFromStream(pasted), IoResult::Ok);
  ASSERT_TRUE(text.Par(1).IsCell());
  EXPECT_EQ(text.Tables.TableOf(text.Par(1).Cell()->TableNo)->Right, 0);
}

TEST(RtfReader, TellsOfDamage) {
  const auto broke_off = [](std::string_view rtf) {
    Document text;
    TMemoryStream stream(rtf);
    return text.Io.LoadFromStream(stream) == IoResult::Incomplete;
  };
  EXPECT_FALSE(broke_off("{\\rtf1 a}}"));
  for (const char* rtf : {"{\\rtf1 a", "{\\rtf1 \\'g9}", "{\\rtf1{\\*\\x", "{\\rtf1\\bin99 }", "{\\rtf1\\"})
    EXPECT_TRUE(broke_off(rtf)) << rtf;

  const std::string level("\\level\x09\0\0\0", 10);
  EXPECT_EQ(Document().Rtf("{\\colortbl;" + level + "\\pagebb}a").Chars(), "a");

  Document cut;
  TMemoryStream half("{\\rtf1 what there is\\'g9 lost}");
  cut.Io.LoadFromStream(half);
  EXPECT_EQ(cut.Chars(), "what there is");

  Document text;
  TMemoryStream braces("{\\rtf1" + std::string(100000, '{'));
  EXPECT_EQ(text.Io.LoadFromStream(braces), IoResult::Failed);
}

TEST(RtfReader, TheFirstSectionGivesThePage) {
  Document text;
  text.Rtf(R"(\paperw1\sectd\pgwsxn9000\pghsxn12000 a\sect\sectd\lndscpsxn\pgwsxn12000\pghsxn9000 b)");
  EXPECT_EQ(std::pair(text.Header.Page.Width, text.Header.Page.Landscape), std::pair(9000, false));
}

TEST(RtfReader, ASectionBeginsAPageUnlessItRunsOn) {
  for (const auto& [rtf, pages] : Cases{{R"(a\sect b)", "01"},
                                        {R"(a\sect\sectd\sbknone b\sect c\sect\sectd d)", "0001"},
                                        {R"(\sbknone a\sect\sbkodd b)", "01"},
                                        {R"(a\page\sect\sbknone b\sect\page\sbknone c)", "012"}}) {
    Document text;
    std::string found;
    for (TWPParRecord& par : text.Rtf(rtf).Body()) found += std::to_string(text.Host().PageOf({&par, 0}));
    EXPECT_EQ(found, pages) << rtf;
  }
}

}  // namespace
}  // namespace quillbox::wp
