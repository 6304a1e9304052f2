#include "workbench/chart_files.h"

#include <optional>
#include <span>

#include "charting/editors/chart_editor.h"
#include "charting/editors/preview/chart_preview.h"
#include "charting/engine/file/chart_file.h"
#include "controls/entry/png_writer.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "workbench/file_choice.h"

namespace quillbox::workbench {
namespace {

enum class ChartFormat { Native, Bitmap, Metafile, EnhancedMetafile, Png };

struct ChartKind {
  ChartFormat format;
  const char* kind;
  const char* extension;
};
constexpr ChartKind kChartKinds[] = {{ChartFormat::Native, "Quillbox Chart", ".QBX"},
                                     {ChartFormat::Bitmap, "Windows Bitmap", ".BMP"},
                                     {ChartFormat::Metafile, "Windows Meta File", ".WMF"},
                                     {ChartFormat::EnhancedMetafile, "Windows Enhanced Meta File", ".EMF"},
                                     {ChartFormat::Png, "Portable Network Graphics", ".PNG"}};

using ChartKinds = std::span<const ChartKind>;

// Of a name without a known ending: the last one, a picture that every program shows.
size_t KindOf(const std::string& file, ChartKinds kinds) {
  size_t kind = 0;
  while (kind + 1 < kinds.size() && !SameText(ExtractFileExt(file), kinds[kind].extension)) ++kind;
  return kind;
}

// What the screen shows, with pixels enough for print.
void SaveAsPng(chart::TChart& chart, const std::string& name) {
  constexpr int kFineness = 2;
  const TSize size = chart.PictureSize();
  TBitmap bitmap(size.cx * kFineness, size.cy * kFineness);
  chart.DrawStretched(bitmap.Canvas(), {0, 0, bitmap.GetWidth(), bitmap.GetHeight()}, size);
  SaveGraphicAsPNG(name, bitmap);
}

void WriteChart(chart::TChart& chart, const std::string& name, ChartFormat format) {
  switch (format) {
    case ChartFormat::Native: return chart::SaveChartToFile(chart, name, true);
    case ChartFormat::Bitmap: return chart.SaveToBitmapFile(name);
    case ChartFormat::Metafile: return chart.SaveToMetafile(name, false);
    case ChartFormat::EnhancedMetafile: return chart.SaveToMetafile(name, true);
    case ChartFormat::Png: return SaveAsPng(chart, name);
  }
}

bool SaveAs(ChartKinds offered, Workbench& workbench, chart::TChart& chart, PassDisplay& display,
            std::string& file) {
  TSaveDialog dialog;
  dialog.Title = "Save chart";
  dialog.FileName = file;
  if (ExtractFileDir(file).empty()) dialog.InitialDir = ExtractFileDir(workbench.GetStudy().Data().FileName());
  dialog.FilterIndex = static_cast<int>(KindOf(file, offered)) + 1;
  std::vector<FileKind> kinds;
  for (const ChartKind& info : offered) kinds.push_back({info.kind, {info.extension}});
  const std::optional<ChosenFile> chosen = ChooseFileAndKind(dialog, kinds);
  if (!chosen) return false;
  const WaitCursor cursor;
  WriteChart(chart, chosen->name, offered[chosen->kind].format);
  file = chosen->name;
  display.ShowStatusText("Saved: " + file);
  return true;
}

}  // namespace

bool SaveChartToDisk(Workbench& workbench, chart::TChart& chart, PassDisplay& display, std::string& file) {
  return SaveAs(kChartKinds, workbench, chart, display, file);
}

bool SaveChartFile(Workbench& workbench, chart::TChart& chart, PassDisplay& display, std::string& file) {
  return SaveAs(ChartKinds(kChartKinds).first(1), workbench, chart, display, file);
}

bool IsChartFile(const std::string& file) {
  return kChartKinds[KindOf(file, kChartKinds)].format == ChartFormat::Native;
}

void NameCases(chart::TChart& chart, const study::Origin& origin) {
  constexpr int kFontHeight = -11;
  chart.Foot().SetText(origin.For(study::Reader::Picture));
  chart.Foot().SetVisible(true);
  chart.Foot().SetAlignment(taRightJustify);
  chart.Foot().Font().SetStyle({});
  chart.Foot().Font().SetColor(clGray);
  chart.Foot().Font().SetHeight(kFontHeight);
}

void SetUpChartPrinting(chart::TChart& chart) {
  constexpr int kMarginPercent = 5, kFiner = -30;
  chart.PrintMargins = {kMarginPercent, kMarginPercent, kMarginPercent, kMarginPercent};
  chart.PrintResolution = kFiner;
}

void PreviewChart(Workbench& workbench, chart::TChart& chart, const std::string& proposal) {
  SetUpChartPrinting(chart);
  const std::string folder = ExtractFileDir(workbench.GetStudy().Data().FileName());
  chart::ShowChartPreview(chart.ParentForm(), &chart, JoinPath(folder, proposal));
}

TPopupMenu* MakeChartCopyMenu(chart::TChart& chart, const std::string& metafile_caption) {
  auto* menu = new TPopupMenu(&chart);
  menu->Add("Copy as bitmap", [&chart](TObject*) { chart.CopyToClipboardBitmap(); });
  menu->Add(metafile_caption, [&chart](TObject*) { chart.CopyToClipboardMetafile(true); });
  return menu;
}

void PopUpBelow(TPopupMenu& menu, const TControl& button) {
  menu.Popup(button.ClientToScreen({0, button.GetHeight()}));
}

void OpenChartEditor(chart::TChart& chart, const std::string& title) {
  using namespace quillbox::chart;
  if (title.empty()) return EditChart(nullptr, &chart);
  TChartEditor editor;
  editor.SetChart(&chart);
  editor.Title = title;
  editor.HideTabs = {cetPaging, cetExport, cetTools, cetPrintPreview};
  editor.Options = {ceDelete, ceChange, ceTitle, ceHelp};
  editor.Execute();
}

}  // namespace quillbox::workbench
