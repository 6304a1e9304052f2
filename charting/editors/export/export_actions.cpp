// Copying, saving and sending what the export dialog has been set to.
#include "charting/editors/export/export_dialog.h"
#include "charting/engine/file/chart_file.h"
#include "platform/base/files.h"
#include "platform/base/mail.h"
#include "platform/base/scope_guards.h"

namespace quillbox::chart {
namespace {

constexpr char kMailName[] = "ZavAruve";

struct DataFileKind {
  const char *description, *extension;
  const char* patterns = nullptr;  // when it has more endings than one
};
// The entries of the save dialog: four kinds of text, then the other formats in their order.
constexpr DataFileKind kDataFileKinds[] = {{"Space delimited text files", "txt"},
                                           {"Tab delimited text files", "txt"},
                                           {"Comma delimited text files", "csv"},
                                           {"Custom delimited text files", "txt"},
                                           {"XML files", "xml"},
                                           {"HTML files", "htm", "*.htm;*.html"},
                                           {"Microsoft Excel files", "xls"}};
constexpr int kTextEntries = 4;

std::string DataFilter() {
  std::string filter;
  for (const DataFileKind& kind : kDataFileKinds)
    filter += (filter.empty() ? "" : "|") + std::string(kind.description) + '|' +
              (kind.patterns ? kind.patterns : std::string("*.") + kind.extension);
  return filter;
}

void WriteComponent(TControl& panel, TStream& stream) {
  const ScopeExit restore([&panel, was_visible = panel.GetVisible()] { panel.SetVisible(was_visible); });
  panel.SetVisible(true);
  TWriter(stream).WriteRootComponent(panel);
}

}  // namespace

void SaveComponentToFile(TControl& panel, const std::string& name) {
  SaveFile(name, [&panel](TStream& stream) { WriteComponent(panel, stream); });
}

void SendFileByMail(const std::string& name, const std::string& subject) {
  if (const int error = ComposeMail(subject, name))
    throw Exception(Format("Cannot email ZavAruve. Mapi Error: %d", {error}));
}

TPlotExportFormat& TPlotExportForm::PictureFormat() {
  TPlotExportFormat& format = *formats_.at(RGFormat->GetItemIndex());
  format.Panel = panel_.Get();
  format.Width = EWidth->GetValue();
  format.Height = EHeight->GetValue();
  return format;
}

std::unique_ptr<TSeriesData> TPlotExportForm::MakeDataExporter() const {
  const auto* series = static_cast<TChartSeries*>(CBSeries->Items().GetObject(CBSeries->GetItemIndex()));
  std::unique_ptr<TSeriesData> data;
  switch (ChosenDataFormat()) {
    case DataFormat::Xml: data = std::make_unique<TSeriesDataXML>(Chart(), series); break;
    case DataFormat::Html: data = std::make_unique<TSeriesDataHTML>(Chart(), series); break;
    case DataFormat::Spreadsheet: data = std::make_unique<TSeriesDataXLS>(Chart(), series); break;
    case DataFormat::Text: {
      auto text = std::make_unique<TSeriesDataText>(Chart(), series);
      const std::string delimiters = " \t,;" + ECustom->GetText() + ' ';  // in the order of the list
      text->TextDelimiter = delimiters.at(CBDelim->GetItemIndex());
      data = std::move(text);
    }
  }
  data->IncludeIndex = CBIndex->GetChecked();
  data->IncludeLabels = CBLabels->GetChecked();
  data->IncludeHeader = CBHeader->GetChecked();
  return data;
}

int TPlotExportForm::DataFilterIndex() const {
  if (ChosenDataFormat() != DataFormat::Text) return kTextEntries + RGText->GetItemIndex();
  return std::min(CBDelim->GetItemIndex() + 1, kTextEntries);
}

void TPlotExportForm::TakeDataFilterIndex(int chosen) {
  RGText->SetItemIndex(std::max(0, chosen - kTextEntries));
  if (chosen < kTextEntries)
    CBDelim->SetItemIndex(chosen - 1);
  else if (chosen == kTextEntries && ChosenDelimiter() < Delimiter::Colon)
    CBDelim->SetItemIndex(static_cast<int>(ECustom->GetText().empty() ? Delimiter::Colon : Delimiter::Custom));
  EnableButtons();
}

void TPlotExportForm::WriteNative(TStream& stream) {
  if (auto* chart = dynamic_cast<TCustomChart*>(panel_.Get()))
    SaveChartToStream(*chart, stream, CBNativeData->GetChecked());
  else
    WriteComponent(*panel_, stream);
}

// The controls follow the kind of file that is chosen there. Empty: cancelled.
std::string TPlotExportForm::AskForFileName() {
  TSaveDialog other;
  TSaveDialog& dialog = IsOn(TabPicture) ? *picture_dialog_ : other;
  dialog.FileName.clear();
  if (IsOn(TabPicture)) {
    dialog.FilterIndex = PictureFormat().FilterIndex();
  } else if (IsOn(TabNative)) {
    dialog.Filter = "Native chart files|*.QBX";
  } else {
    dialog.Filter = DataFilter();
    dialog.FilterIndex = DataFilterIndex();
  }
  if (!dialog.Execute()) return {};
  if (IsOn(TabData)) TakeDataFilterIndex(dialog.FilterIndex);
  for (size_t i = 0; IsOn(TabPicture) && i < formats_.size(); ++i)
    if (formats_[i]->TakeFilterIndex(dialog.FilterIndex)) RGFormat->SetItemIndex(static_cast<int>(i));
  return dialog.FileName;
}

void TPlotExportForm::SaveAs(const std::string& name) {
  const WaitCursor busy;
  if (IsOn(TabPicture))
    PictureFormat().SaveToFile(name);
  else if (IsOn(TabData))
    MakeDataExporter()->SaveToFile(name);
  else if (auto* chart = dynamic_cast<TCustomChart*>(panel_.Get()))
    SaveChartToFile(*chart, name, CBNativeData->GetChecked());
  else
    SaveComponentToFile(*panel_, name);
}

void TPlotExportForm::BCopyClick() {
  const WaitCursor busy;
  if (IsOn(TabPicture))
    PictureFormat().CopyToClipboard();
  else
    MakeDataExporter()->CopyToClipboard();
}

void TPlotExportForm::BSaveClick() {
  if (const std::string name = AskForFileName(); !name.empty()) SaveAs(name);
}

// Each mail has a folder of its own among the private temporary files, which go when the program ends.
void TPlotExportForm::BSendClick() {
  const std::string folder = TempFileName("mail", "");
  if (!ForceDirectories(folder)) throw Exception("Cannot find Temp folder");
  const std::string extension = IsOn(TabPicture) ? PictureFormat().FileExtension()
                                : IsOn(TabData)  ? kDataFileKinds[DataFilterIndex() - 1].extension
                                                 : "qbx";
  const std::string name = JoinPath(folder, kMailName + ('.' + extension));
  SaveAs(name);
  try {
    const WaitCursor busy;
    SendFileByMail(name, kMailName);
  } catch (const Exception&) {
    DeleteFile(name);
    throw;
  }
}

}  // namespace quillbox::chart
