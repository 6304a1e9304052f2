#include "platform/base/ansi.h"
#include "wordproc/document/tests/fixture.h"

namespace quillbox::wp {
namespace {

TEST(Definitions, ConvertUnitsBytesAndMessages) {
  EXPECT_EQ(CmToTwips(2.54), 1440);
  EXPECT_EQ(PageDefOf(wp_DinA4).WidthTW(), 11906);
  EXPECT_EQ(PageDefOf(wp_DinA4).HeightTW(), 16838);
  EXPECT_EQ((std::vector{HexToByte("ff"), HexToByte("7"), HexToByte("g1"), HexToByte("")}),
            (std::vector{255, 112, 0, 0}));
  EXPECT_EQ(Measures{.Zooming = 200}.ScreenToDoc(10), 5);
  EXPECT_EQ(WPUndoKindText(UndoAction::ChangePage), "Changes");
  EXPECT_EQ(WPLoadMessage(meUnicodeModeNotActivated), "Unicode mode was not activated");

  TWPRTFText text;
  TWPCharAttrRecord attr;
  for (const auto& [font, character] : {std::pair("Times Cyr", u'\u0439'), std::pair("Symbol", u'\u00E9')}) {
    attr.Font = static_cast<std::uint8_t>(text.Header.AddFontCharset(font, 204));
    EXPECT_EQ(text.CharToUnicode(&attr, 0xE9), character);
  }
}

TEST(Definitions, MessagesAreTranslatedByKey) {
  std::map<std::string, std::string> english;
  WPExportMessages([&](const std::string& key, const std::string& text) { english[key] = text; });
  EXPECT_EQ(english.size(), 87u);
  WPImportMessages([](const std::string& key) {
    return key == "WPString/meDiaYes" ? std::optional<std::string>("Oui") : std::nullopt;
  });
  EXPECT_EQ(WPLoadMessage(meDiaYes) + WPLoadMessage(meDiaNo), "OuiNo");
  EXPECT_EQ(std::exchange(WPDefaultUnit(), DefaultUnit::Cm), DefaultUnit::Inch);
  WPImportMessages([&](const std::string& key) { return english[key]; });
}

TEST(Header, TurnsThePageAndMeasuresIt) {
  TTextHeader header;
  int signals = 0;
  header.OnChange = [&](int) { ++signals; };
  EXPECT_EQ(header.TextWidthDev, 566);
  header.SetMarginHeader(100);
  EXPECT_EQ(header.Page.MarginHeader, 100);
  header.SetLandscape(true);
  header.SetLandscape(true);
  EXPECT_EQ(signals, 1);
  EXPECT_EQ(header.Page.MarginHeader, 254);
  header.SetPageSize(wp_DinA4);
  EXPECT_EQ(std::pair(header.GetPageWidth(), header.GetPaperWidth()), std::pair(11906, 16838));
  header.Reset();
  EXPECT_EQ(std::pair(header.Page.Width, header.Page.Landscape), std::pair(12240, false));
}

TEST(Header, FindsColoursAndFontsAlsoWhenItIsFull) {
  TTextHeader header;
  EXPECT_EQ(header.GetColorIndex(RGB(250, 5, 5)), 1);
  EXPECT_EQ(header.GetColorIndex(RGB(200, 100, 50)), 17);
  for (unsigned i = 0; i < 1000; ++i)
    EXPECT_LT(header.GetColorIndex(RGB(i % 10 * 25, i / 10 % 10 * 25, i / 100 * 25)), 255);

  header.AddFont("Arial");
  EXPECT_EQ(header.AddFontCharset("Symbol", 0), 1);
  EXPECT_EQ(header.AddFontCharset("Symbol", 0), 2);
  EXPECT_EQ(header.AddFont("Symbol"), 1);
  for (int i = 0; i < 300; ++i) header.AddFont("Font" + std::to_string(i));
  EXPECT_EQ(header.AddFontCharset("SYMBOL", 0), 1);
  EXPECT_EQ(header.AddFont("Another"), 0);
}

TEST(Header, RoundsTabStopsAndFreesUnusedOnes) {
  Sketched text;
  TTextHeader& header = text.Header;
  for (const auto& [given, rounded] : std::map<int, int>{{3, 0}, {50, 90}, {130, 90}, {140, 180}, {8420, 8480}})
    EXPECT_EQ(header.RoundTabPos(given), rounded);
  const int kept = header.AddTab(1000, TabKind::Right);
  EXPECT_EQ(header.AddTab(1001, TabKind::Any), kept);
  text.HeaderFooters.AddHeaderFooter().Chain().First()->Tabs.set(kept);
  header.RoundTabs = false;
  for (int position = 1; position < 300; ++position) ASSERT_GE(header.ClearTabsAndAdd(position, TabKind::Left), 0);
  EXPECT_EQ(header.TabStops[kept].Pos, 990);
}

TEST(Attributes, ChangeByMask) {
  const auto changed = [](TWPCharAttrRecord attr, int mask, TWPCharAttrRecord source) {
    ApplyAttrByMask(attr, AttrChanges::FromBits(mask), source, true);
    return attr;
  };
  EXPECT_EQ(changed(Look(), 8, Look()).Size, 1);
  EXPECT_EQ(changed(Look(), 8, {.Style = {}, .Size = 3}).Size, 7);
  EXPECT_EQ(changed(Look(), 4, {.Style = {}, .Size = 250}).Size, 255);
  EXPECT_EQ(changed(Look({afsSuper}), 64, Look({afsSub})).Style, WrtStyle{afsSuper});
  EXPECT_EQ(changed(Look({afsBold}), 1024, Look({afsBold})).Style, WrtStyle{afsParStyleBold});
  const TWPCharAttrRecord all = Look(WrtStyle::FromBits(0xFFFF));
  EXPECT_EQ(changed(all, 128, Look()).Style.Bits(), 0xFFFFu & ~0x9E1Fu);
  EXPECT_EQ(changed(all, 256, Look()).Style.Bits(), 0xFFFFu & ~0x861Fu);
}

TEST(Attributes, HighlightsTellOfRealChanges) {
  TCharacterAttr link(afsHyperLink);
  std::vector<bool> measures;
  link.OnChange = [&](WrtStyle, bool measure_again) { measures.push_back(measure_again); };
  link.SetBold(tsTRUE);
  link.SetBold(tsTRUE);
  link.SetUseUnderlineColor(true);
  link.SetTextColor(clRed);
  EXPECT_EQ(measures, (std::vector{true, false}));
  EXPECT_TRUE(link.UseTextColor);
}

TEST(Styles, SpareWhatTheParagraphSetsItself) {
  Sketched text("ab");
  TWPParRecord& par = text.Par(0);
  TWPRTFTextStyle& style = *text.Styles.GetStyle(text.Styles.AddStyle("Quote"));
  EXPECT_EQ(text.Styles.AddStyle("QUOTE"), 1);
  style.Par.IndentLeft = style.Par.IndentRight = 720;
  style.Par.Color = 4;
  style.ParMask = {ParAttr::IndentLeft, ParAttr::IndentRight, ParAttr::Color};
  style.CharMask = {CharAttr::Bold};
  par.SpaceAfter = 99;
  par.AttrMask = {ParAttr::IndentRight};
  par.ChangeAttrs(0, 1, [](TWPCharAttrRecord& attr) { attr.Style.Add(afsBold); });
  MarkStyleOverrides(style.Attr, style.CharMask, par);

  ApplyStyleToParagraph(style, par, false, true);
  EXPECT_EQ((std::vector<int>{par.IndentLeft, par.IndentRight, par.SpaceAfter, par.Shading}),
            (std::vector{720, 0, 0, 100}));
  EXPECT_TRUE(par.AttrAt(0).Style.Has(afsBold));
  ApplyStyleToParagraph(style, par, true, true);
  EXPECT_EQ(par.IndentRight, 720);
  EXPECT_EQ(par.Runs(), (std::vector<AttrRun>{{2, Look()}}));
}

TEST(Styles, AClosedOutlineHidesWhatStandsUnderIt) {
  Sketched text("head|under|next");
  text.Par(0).ParFlags.Add(parOutlineClosed);
  text.SetCursorPos(6);
  DecOutlineLevel(text);
  EXPECT_TRUE(!text.Par(1).IsDisplayable() && text.Par(2).IsDisplayable());
  IncOutlineLevel(text);
  IncOutlineLevel(text);
  EXPECT_TRUE(text.Par(1).IsDisplayable() && text.Par(1).OutlineLevel == 0);
}

TEST(Numbering, WritesLettersAndRomanNumbers) {
  for (const auto& [value, label] :
       std::map<int, std::u16string>{{26, u"z"}, {27, u"aa"}, {52, u"az"}, {53, u"ba"}, {702, u"zz"}, {703, u"a"}})
    EXPECT_EQ(FormatNumber(value, wp_a), label);
  for (const auto& [value, label] :
       std::map<int, std::u16string>{{14, u"XIV"}, {49, u"XXXXIX"}, {90, u"LXXXX"}, {100, u""}, {101, u"I"}})
    EXPECT_EQ(FormatNumber(value, wp_lg_i), label);
}

TEST(Numbering, CountsListsAndLevels) {
  Sketched text("a|b|plain|c|d|e|f|g|h|i|j");
  TWPRTFNumberingStyleCollection& styles = text.NumberStyles;
  EXPECT_EQ(styles.Count(), 18);
  EXPECT_EQ(styles.FindStyle(-1, 9)->Number, 31);
  styles.FindStyle(-1, 3)->UsePrev = true;
  const std::vector<std::pair<int, int>> numbers = {{wp_1, 0}, {wp_1, 0}, {0, 0},  {wp_1, 0}, {23, 1}, {23, 2},
                                                    {23, 2},   {23, 3},   {23, 1}, {23, 3},   {99, 0}};
  for (TWPParRecord& par : text.Body()) std::tie(par.Number, par.NumLevel) = numbers[par.Index()];
  const auto labels = [&] {
    UpdateNumbering(text);
    std::string all;
    for (const TWPParRecord& par : text.Body()) all += Utf16ToAnsi(GetNumberingText(text, par).text) + " ";
    return all;
  };
  EXPECT_EQ(labels(), "1. 2.  1. I. A. B. I.B.1. II. II.1. 1. ");

  for (TWPParRecord& par : text.Body()) par.ClearChanged();
  text.Par(8).NumberStart = 5;
  EXPECT_EQ(labels(), "1. 2.  1. I. A. B. I.B.1. V. V.1. 1. ");
  EXPECT_EQ(text.Body().ChangedParagraphs().size(), 2u);
}

TEST(Numbering, AStyleTellsDevelopersWhatItIs) {
  TWPRTFNumberingStyleCollection styles;
  styles.RemoveUnlocked();
  for (int i = 0; i < 2; ++i) {
    static_cast<NumberingLook&>(styles.AddItem()) = {.Style = wp_1, .TextB = {}, .TextA = u".", .Font = {}};
    styles.GetItem(i).Group = 3;
    styles.GetItem(i).LevelInGroup = 1;
  }
  styles.GetItem(0).Locked = {wpClearDoesNotDelete};
  EXPECT_EQ(styles.Items(0)->GetDisplayName(), "20= \"1.\" <in group 3>  1.");
  EXPECT_EQ(styles.Items(1)->GetDisplayName(), "21  \"1.\" <in group 3>  1.  <not used, level=1 not locked>");
}

TEST(Lists, GiveNumbersOnceAndFindNames) {
  TWPInsertpointList list;
  for (const char* name : {"a", "b", "A"}) list.AddInsertpoint(name);
  EXPECT_EQ(list.FindName("A"), 1);
  list.DeleteItem(2);
  EXPECT_EQ(list.FindName("b"), 0);
  EXPECT_EQ(list.Add(), 4);
  list.SetItemName(1, "first");
  EXPECT_EQ(list.FindName("a"), 3);
  for (const int number : {10, 2}) {
    Insertpoint point;
    point.Number = number;
    list.InsertItem(point);
  }
  std::vector<int> order;
  for (const Insertpoint* point = list.First(); point; point = list.Next()) order.push_back(point->Number);
  EXPECT_EQ(order, (std::vector{2, 1, 3, 4, 10}));

  list.FreeUnreferenced = true;
  EXPECT_EQ(list.Release(3), 0);
  EXPECT_TRUE(list.ItemByNumber(3));
  list.Release(3);
  EXPECT_FALSE(list.ItemByNumber(3));
}

TEST(Lists, ReferencesAreNamedByTheirNameAndFootnotesByTheirText) {
  Sketched text("a");
  TWPObjReferenceList& references = text.References;
  const int first = references.AddNamedReference("mark", kBookmarkKind);
  const int second = references.AddNamedReference("other", kBookmarkKind);
  references.SetItemName(second, "Command");
  EXPECT_EQ(references.FindReference(second)->Name, "Command");
  EXPECT_EQ(references.GetItemName(first) + references.GetItemName(second), "Command");
  EXPECT_EQ(references.FindName("command"), second);
  EXPECT_EQ(references.FindName("mark"), 0);
  EXPECT_EQ(references.FindField("MARK", kBookmarkKind)->Number, first);

  const int note = text.Footnotes.AddEntry(u"See page 3", u'*', 1);
  EXPECT_EQ(text.Footnotes.GetItemName(note), "See page 3");
  text.Footnotes.SetItemName(note, "See page 4");
  EXPECT_EQ(text.Footnotes.ItemByNumber(note)->Text, u"See page 4");
  EXPECT_EQ(text.Footnotes.FindName("see page 4"), note);
}

TEST(HeadersAndFooters, AreChosenByPage) {
  Sketched text("one");
  TWPHeaderFooterCollection& items = text.HeaderFooters;
  for (const TWPPagePropertyRange range : {wpraOnAllPages, wpraOnFirstPage, wpraOnEvenPages})
    items.GetHeaderFooter(range, wpIsHeader);
  items.GetHeaderFooter(wpraOnLastPage, wpIsFooter);
  const auto range_on = [&](int page, TWPPagePropertyKind kind) {
    const auto* item = items.HeaderFooterForPage({{}, page, kind, page == text.CountPages() - 1});
    return item ? item->Range : wpraIgnored;
  };
  EXPECT_EQ(std::pair(range_on(0, wpIsHeader), range_on(0, wpIsFooter)), std::pair(wpraOnFirstPage, wpraIgnored));
  for (int i = 0; i < 2; ++i) text.Body().InsertBlank(text.Body().Last()).ParFlags.Add(parNewPage);
  EXPECT_EQ(range_on(1, wpIsHeader), wpraOnEvenPages);
  EXPECT_EQ(std::pair(range_on(2, wpIsHeader), range_on(2, wpIsFooter)), std::pair(wpraOnAllPages, wpraOnLastPage));
}

TEST(HeadersAndFooters, TwoOfOneRangeAreEditedApart) {
  Sketched text("body");
  text.HeaderFooters.GetHeaderFooter(wpraOnAllPages, wpIsHeader);
  TWPSpecialTextProperty& second = text.HeaderFooters.AddHeaderFooter();
  second.Range = wpraOnAllPages;
  second.SetEditing(true);
  text.Cursor.par->Append(u"mine", Look());
  EXPECT_EQ(SketchOf(second.Chain()), "mine");
  text.HeaderFooters.Remove(second);
  EXPECT_EQ(text.Cursor.par->Text(), u"body");
  EXPECT_FALSE(text.HeaderFooters.HasHeaderFooter());
}

TEST(ExtraData, SurvivesClearingAsItsOptionsSay) {
  TWPRTFText text;
  TWPRTFExtraDataCollection& data = text.RTFVariables;
  data.WriteText("Nothing", u"");
  data.WriteText("Title", u"t");
  data.AppendText("Author", u"me", true);
  data.FindItem("AUTHOR", ExtraMode::Text)->Options.Add(wpxDoNotRemoveOnClear);
  TWPRTFExtraDataItem& logo = data.FindOrAddDataItem("Logo");
  logo.Data.resize(1024);
  logo.Options |= {wpxDoNotRemoveOnClear, wpxDoNotClear};
  EXPECT_EQ(data.Count(), 3);
  text.Clear();
  ASSERT_EQ(data.Count(), 2);
  EXPECT_EQ(data.GetItem(0).GetDisplayName() + data.GetItem(1).GetDisplayName(), "Author <empty>Logo (1024 Bytes)");
}

TEST(Progress, InnerRangesTakeTheirShare) {
  TWPRTFText text;
  std::vector<int> values;
  text.Events.OnSetGaugeValue = [&](TObject*, int value) { values.push_back(value); };
  {
    const ProgressScope outer(text.Progress, 10);
    outer.Step(2);
    text.Progress.SetProgressShare(50);
    EXPECT_EQ(ProgressScope(text.Progress, 0).Interval(), -1);
  }
  EXPECT_EQ(values, (std::vector{20, 60, 100, 0}));
}

}  // namespace
}  // namespace quillbox::wp
