#include <sys/stat.h>

#include "charting/editors/export/export_dialog.h"
#include "charting/editors/tests/editor_fixture.h"
#include "platform/base/files.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/clipboard.h"

namespace quillbox::chart {
namespace {

using namespace std::string_literals;

class Export : public EditorFixture {
 protected:
  TChartSeries& Labelled(const std::string& title, const std::vector<std::pair<std::string, double>>& points) {
    TChartSeries& series = AddSeries(title, {});
    for (const auto& [label, value] : points) series.Add(value, label);
    return series;
  }

  TPlotExportForm& OpenPage(int page) {
    OpenEditor();
    OpenTab(editor->TabExport);
    TPlotExportForm& form = *editor->ExportPage;
    form.PageControl1->SetActivePageIndex(page);
    form.EnableButtons();
    return form;
  }

  // What Save writes when that entry of the dialog is picked.
  std::string SavedWith(TPlotExportForm& form, int entry, const char* ending = "") {
    const std::string name = TempFileName("export", "");
    TFileDialog::Answer = [&](TFileDialog& dialog) {
      offered_filter = dialog.Filter;
      offered_entry = std::exchange(dialog.FilterIndex, entry);
      return name + ending;
    };
    form.BSave->Click();
    const std::string folder = ExtractFileDir(name);
    return ReadFile(JoinPath(folder, FindFiles(folder, ExtractFileName(name) + ".*").at(0)));
  }

  std::string offered_filter;
  int offered_entry = 0;
};

TEST_F(Export, OrdinaryOutputIsFixedByteForByte) {
  TChartSeries& series = Labelled("S", {{"a", 1}, {"b", 2.5}});
  TSeriesDataText text(chart, nullptr);
  EXPECT_EQ(text.AsString(), "a\t1\r\nb\t2.5\r\n\r\n");
  text.IncludeHeader = text.IncludeIndex = true;
  EXPECT_EQ(text.AsString(), "Index\tText\tS\r\n0\ta\t1\r\n1\tb\t2.5\r\n\r\n");
  EXPECT_EQ(
      TSeriesDataXML(chart, nullptr).AsString(),
      "<?xml version=\"1.0\" ?>\r\n<chart>\r\n<series title=\"S\" type=\"Bar\">\r\n<points count=\"2\">\r\n"
      "<point  text=\"a\" Y=\"1\"/>\r\n<point  text=\"b\" Y=\"2.5\"/>\r\n</points>\r\n</series>\r\n\r\n</chart>");
  EXPECT_NE(TSeriesDataXLS(chart, &series).AsString().find("\x04\0\x09\0\0\0\0\0\0\0\0\001a"s), std::string::npos);

  TChartSeries& one = AddSeries("One", {1});
  EXPECT_EQ(TSeriesDataHTML(chart, &one).AsString(), "<table border=\"1\">\r\n<tr><td>1</td></tr>\r\n\r\n</table>");
  EXPECT_EQ(TSeriesDataXLS(chart, &one).AsString(),
            "\x09\x08\x08\0\0\0\x10\0\0\0\0\0"
            "\0\x02\x0A\0\0\0\x01\0\0\0\x01\0\0\0"
            "\x03\0\x0F\0\0\0\0\0\0\0\0\0\0\0\0\0\0\xF0\x3F"
            "\x0A\0\0\0"s);
}

TEST_F(Export, AnEmptiedPointHasNoValue) {
  TChartSeries& series = Labelled("S", {{"a", 1}, {"b", 77}});
  series.SetPointColor(1, clNone);
  EXPECT_EQ(TSeriesDataText(chart, nullptr).AsString(), "a\t1\r\nb\t\r\n\r\n");
  const TSeriesDataXML xml(chart, nullptr);
  const TSeriesDataHTML html(chart, nullptr);
  for (const std::string& text : {xml.AsString(), html.AsString(), TSeriesDataXLS(chart, nullptr).AsString()})
    EXPECT_EQ(text.find("77"), std::string::npos) << text;
}

TEST_F(Export, AwkwardTextsCannotBreakTheFile) {
  Labelled("A & B", {{"say \"x\", <y>", 1}, {"caf\xE9", 2}, {"=1+1", -3}, {"-4", 0}}).YValues().SetName("2 way");
  TSeriesDataText text(chart, nullptr);
  text.TextDelimiter = ',';
  EXPECT_EQ(text.AsString(), "\"say \"\"x\"\", <y>\",1\r\ncaf\xE9,2\r\n =1+1,-3\r\n-4,0\r\n\r\n");
  const std::string file = TempFileName("data", ".csv");
  text.SaveToFile(file);
  EXPECT_EQ(ReadFile(file), "\xEF\xBB\xBF\"say \"\"x\"\", <y>\",1\r\ncafé,2\r\n =1+1,-3\r\n-4,0\r\n\r\n");
  const std::string xml = TSeriesDataXML(chart, nullptr).AsString();
  for (const char* part :
       {"title=\"A &amp; B\"", "text=\"say &quot;x&quot;, &lt;y&gt;\" _2_way=\"1\"", "caf&#233;"})
    EXPECT_NE(xml.find(part), std::string::npos) << part;
  EXPECT_NE(TSeriesDataHTML(chart, nullptr).AsString().find("&lt;y&gt;</td>"), std::string::npos);
  if (const char* folder = std::getenv("QUILLBOX_SCREENSHOTS")) {
    text.SaveToFile(folder + "/awkward.csv"s);
    TSeriesDataXML(chart, nullptr).SaveToFile(folder + "/awkward.xml"s);
    TSeriesDataHTML(chart, nullptr).SaveToFile(folder + "/awkward.htm"s);
    TSeriesDataXLS(chart, nullptr).SaveToFile(folder + "/awkward.xls"s);
  }
}

TEST_F(Export, NoSeriesLosesItsLabelsOrPlaces) {
  Labelled("A", {{"a", 1}});
  Labelled("Same", {{"a", 2}});
  TChartSeries& other = AddSeries("Other", {});
  other.AddXY(7, 3, "p");
  other.AddXY(9, 4, "q");
  EXPECT_EQ(TSeriesDataText(chart, nullptr).AsString(), "a\t0\t1\t0\t2\tp\t7\t3\r\n\t\t\t\t\tq\t9\t4\r\n\r\n");
}

TEST_F(Export, ASheetRefusesMoreRowsThanItCanNumber) {
  EXPECT_EQ(TSeriesDataXLS(chart, nullptr).AsString().substr(16, 4), "\0\0\0\0"s);
  AddSeries("Many", {}).FillSampleValues(65'535);
  TSeriesDataXLS sheet(chart, nullptr);
  EXPECT_NO_THROW(sheet.AsString());
  sheet.IncludeHeader = true;
  EXPECT_THROW(sheet.AsString(), ChartException);
}

TEST_F(Export, APictureHasTheChosenSizeAndTheKindOfTheChosenEntry) {
  AddSeries("S", {1, 2});
  TPlotExportForm& form = OpenPage(0);
  form.EWidth->SetValue(400);
  EXPECT_EQ(form.EHeight->GetValue(), 200);
  form.EHeight->SetValue(100);
  TMemoryStream file(SavedWith(form, 1));
  TBitmap bitmap;
  bitmap.LoadFromStream(file);
  EXPECT_EQ(bitmap.GetWidth(), 200);
  EXPECT_EQ(offered_filter, "Bitmaps (*.bmp)|*.bmp|Enhanced Metafiles (*.emf)|*.emf|Metafiles (*.wmf)|*.wmf");
  EXPECT_EQ(SavedWith(form, 3).substr(0, 4), "\xD7\xCD\xC6\x9A");
  EXPECT_EQ(SavedWith(form, 2).substr(40, 4), " EMF");
  EXPECT_EQ(offered_entry, 3);
  EXPECT_EQ(SavedWith(form, 2, ".BMP").substr(0, 2), "BM");
  EXPECT_EQ(SavedWith(form, 1, ".emf").substr(40, 4), " EMF");
  form.BCopy->Click();
  EXPECT_TRUE(Clipboard().HasMetafile());
}

TEST_F(Export, ALargerPictureShowsTheSameFiner) {
  AddSeries("S", {1, 2});
  TBMPExportFormat format;
  format.Panel = chart;
  const auto inked_share = [&](int finer) {  // of the columns, from the left to the first bar
    format.Width = 600 * finer;
    format.Height = 300 * finer;
    TMemoryStream file;
    format.SaveToStream(file);
    file.SetPosition(0);
    TBitmap bitmap;
    bitmap.LoadFromStream(file);
    const TColor bar = chart->GetSeries(0)->GetSeriesColor();
    for (int x = 0; x < bitmap.GetWidth(); ++x)
      if (bitmap.Canvas().GetPixel(x, bitmap.GetHeight() * 3 / 4) == bar) return 1.0 * x / bitmap.GetWidth();
    return 0.0;
  };
  EXPECT_NEAR(inked_share(4), inked_share(1), 0.005);
}

TEST_F(Export, DataFollowTheChosenEntry) {
  Labelled("S", {{"a", 1}});
  TPlotExportForm& form = OpenPage(2);
  form.CBHeader->SetChecked(false);
  EXPECT_EQ(SavedWith(form, 3), "a,1\r\n\r\n");
  EXPECT_EQ(offered_entry, 2);
  EXPECT_EQ(SavedWith(form, 4), "a;1\r\n\r\n");
  Choose(*form.CBDelim, 4);
  form.BCopy->Click();
  EXPECT_EQ(Clipboard().GetText().substr(0, 3), "a 1");
  EXPECT_EQ(SavedWith(form, 5).substr(0, 5), "<?xml");
  form.RGText->SetItemIndex(3);
  EXPECT_FALSE(form.BCopy->GetEnabled());
  EXPECT_TRUE(form.BSave->GetEnabled());
}

TEST_F(Export, MailGoesToTheDesktopsHelperOrIsOff) {
  const std::string folder = TempFileName("helper", ""), helper = folder + "/xdg-email",
                    old_path = std::getenv("PATH");
  const ScopeExit restore([&] { setenv("PATH", old_path.c_str(), 1); });
  ForceDirectories(folder);
  setenv("PATH", folder.c_str(), 1);
  Labelled("S", {{"a", 1}});
  TPlotExportForm& form = OpenPage(2);
  EXPECT_FALSE(form.BSend->GetEnabled());

  const auto install = [&](const char* status) {
    SaveFile(helper, "#!/bin/sh\nprintf %s \"$5\" > " + folder + "/attached\nexit " + status + "\n");
    chmod(helper.c_str(), S_IRWXU);
  };
  install("0");
  Choose(*form.CBDelim, 2);
  ASSERT_TRUE(form.BSend->GetEnabled());
  form.BSend->Click();
  EXPECT_EQ(ExtractFileName(ReadFile(folder + "/attached")), "ZavAruve.csv");
  EXPECT_EQ(ReadFile(ReadFile(folder + "/attached")), "Text,S\r\na,1\r\n\r\n");
  install("4");
  EXPECT_THROW(form.BSend->Click(), Exception);
  EXPECT_FALSE(FileExists(ReadFile(folder + "/attached")));
}

}  // namespace
}  // namespace quillbox::chart
