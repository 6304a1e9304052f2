#include "charting/editors/export/picture_formats.h"

#include "platform/base/files.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {
namespace {

template <class T>
std::unique_ptr<TPlotExportFormat> Create() {
  return std::make_unique<T>();
}

std::vector<TPlotExportFormatClass>& Registered() {
  static std::vector<TPlotExportFormatClass> formats{Create<TBMPExportFormat>, Create<TEMFExportFormat>};
  return formats;
}

TColumn* MakeOptionsColumn(TForm* form) {
  auto* column = Make<TColumn>(form);
  column->Padding = column->Spacing = 10;
  column->CrossAlign = TCrossAlign::Start;
  return column;
}

}  // namespace

void TPlotExportFormat::CheckSize() {
  if (!Panel) throw Exception("Panel property is not set in Export format");
  if (Width == 0) Width = Panel->GetWidth();
  if (Height == 0) Height = Panel->GetHeight();
}

void TPlotExportFormat::Paint(TCanvas& canvas) const {
  const double finer = std::max(
      1.0, std::min(1.0 * Width / std::max(1, Panel->GetWidth()), 1.0 * Height / std::max(1, Panel->GetHeight())));
  Panel->DrawStretched(canvas, {0, 0, Width, Height}, {ToPixel(Width / finer), ToPixel(Height / finer)});
}

void TPlotExportFormat::CopyToClipboard() {
  CheckSize();
  Clipboard().SetGraphic(*MakePicture());
}

void TPlotExportFormat::SaveToStream(TStream& stream) {
  CheckSize();
  MakePicture()->SaveToStream(stream);
}

void TPlotExportFormat::SaveToFile(const std::string& name) {
  CheckSize();
  SaveFile(name, [this](TStream& stream) { SaveToStream(stream); });
}

TBMPOptions::TBMPOptions() {
  TColumn* column = MakeOptionsColumn(this);
  auto* row = Make<TRow>(column);
  auto* label = Make<TLabel>(row, "&Colors:");
  label->FocusControl = CBColors = Make<TComboBox>(row);
  for (const char* depth : {"Default", "2 (1 bit)", "16 (4 bit)", "256 (8 bit)", "32768 (15 bit)", "65536 (16 bit)",
                            "16M (24 bit)", "16M (32 bit)"})
    CBColors->Items().Add(depth);
  CBColors->SetItemIndex(0);
  CBMono = Make<TCheckBox>(column, "&Monochrome");
  CBMono->OnClick = [this](TObject*) { CBColors->SetEnabled(!CBMono->GetChecked()); };
}

TBMPOptions* TBMPExportFormat::Options() {
  if (!options_) options_.reset(new TBMPOptions);
  return options_.get();
}

std::unique_ptr<TGraphic> TBMPExportFormat::MakePicture() {
  auto bitmap = std::make_unique<TBitmap>(Width, Height);
  bitmap->Fill(clWhite);
  Paint(bitmap->Canvas());
  bitmap->PixelFormat = static_cast<TPixelFormat>(Options()->CBColors->GetItemIndex());
  bitmap->SetMonochrome(Options()->CBMono->GetChecked());
  return bitmap;
}

TEMFOptions::TEMFOptions() : CBEnhanced(Make<TCheckBox>(MakeOptionsColumn(this), "&Enhanced")) {
  CBEnhanced->SetChecked(true);
}

TEMFOptions* TEMFExportFormat::Options() {
  if (!options_) options_.reset(new TEMFOptions);
  return options_.get();
}

void TEMFExportFormat::AssignFilterIndex(int& counter) {
  TPlotExportFormat::AssignFilterIndex(counter);
  ++counter;
}

bool TEMFExportFormat::TakeFilterIndex(int chosen) {
  if (chosen != filter_index_ && chosen != filter_index_ + 1) return false;
  Options()->CBEnhanced->SetChecked(chosen == filter_index_);
  return true;
}

std::unique_ptr<TGraphic> TEMFExportFormat::MakePicture() {
  auto metafile =
      std::make_unique<TMetafile>(TMetafile::Record(Width, Height, [this](TCanvas& canvas) { Paint(canvas); }));
  metafile->SetEnhanced(IsEnhanced());
  return metafile;
}

const std::vector<TPlotExportFormatClass>& PlotExportFormats() { return Registered(); }
void RegisterPlotExportFormat(TPlotExportFormatClass format) { Registered().push_back(format); }
void UnRegisterPlotExportFormat(TPlotExportFormatClass format) { std::erase(Registered(), format); }

std::vector<std::unique_ptr<TPlotExportFormat>> FillExportFormats(TFileDialog& dialog, TCustomPlotPanel* panel) {
  std::vector<std::unique_ptr<TPlotExportFormat>> formats;
  int entries = static_cast<int>(std::count(dialog.Filter.begin(), dialog.Filter.end(), '|') + 1) / 2;
  for (const TPlotExportFormatClass create : PlotExportFormats()) {
    TPlotExportFormat& format = *formats.emplace_back(create());
    format.Panel = panel;
    format.AssignFilterIndex(entries);
    dialog.Filter += (dialog.Filter.empty() ? "" : "|") + format.FileFilter();
  }
  return formats;
}

}  // namespace quillbox::chart
