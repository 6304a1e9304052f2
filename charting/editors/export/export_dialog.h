#pragma once

#include "charting/editors/export/picture_formats.h"
#include "charting/editors/export/series_data.h"

namespace quillbox::chart {

// Exports a panel, its TagObject, as a picture, a chart file or data: to the clipboard, a file or a mail.
class TPlotExportForm : public TForm {
 public:
  explicit TPlotExportForm(TComponent* owner);
  void EnableButtons();
  void FillSeries();  // again, after the chart has changed

  TPageControl *PageControl1, *PageOptions;
  TTabSheet *TabPicture, *TabNative, *TabData, *TabOptions, *TabSize;
  TRadioGroup *RGFormat, *RGText;
  TSpinEdit *EWidth, *EHeight;
  TCheckBox *CBAspect, *CBNativeData, *CBFileSize, *CBIndex, *CBLabels, *CBHeader;
  TLabel* LabelSize;
  TComboBox *CBSeries, *CBDelim;
  TEdit* ECustom;
  TButton *BCopy, *BSave, *BSend, *BClose;

 protected:
  void DoShow() override;
  void BeforeDestruction() override;

 private:
  enum class DataFormat { Text, Xml, Html, Spreadsheet };
  enum class Delimiter { Space, Tab, Comma, Colon, Custom };
  void BuildPicturePage();
  void BuildNativePage();
  void BuildDataPage();
  void RGFormatClick();
  void KeepAspect(TSpinEdit& other, double value);
  void ShowFileSize();

  TCustomAxisPanel* Chart() const { return dynamic_cast<TCustomAxisPanel*>(panel_.Get()); }
  bool IsOn(const TTabSheet* page) const {
    return PageControl1->IndexOfPage(page) == PageControl1->GetActivePageIndex();
  }
  DataFormat ChosenDataFormat() const { return static_cast<DataFormat>(RGText->GetItemIndex()); }
  Delimiter ChosenDelimiter() const { return static_cast<Delimiter>(CBDelim->GetItemIndex()); }
  TPlotExportFormat& PictureFormat();  // the chosen one, in the chosen size
  std::unique_ptr<TSeriesData> MakeDataExporter() const;
  int DataFilterIndex() const;
  void TakeDataFilterIndex(int chosen);
  void WriteNative(TStream& stream);
  std::string AskForFileName();
  void SaveAs(const std::string& name);
  void BCopyClick();
  void BSaveClick();
  void BSendClick();

  TRef<TCustomPlotPanel> panel_;
  std::vector<std::unique_ptr<TPlotExportFormat>> formats_;
  TSaveDialog* picture_dialog_;
  double aspect_ = 0;
  bool filling_ = false;
};

void SaveComponentToFile(TControl& panel, const std::string& name);  // for a panel that is no whole chart
void SendFileByMail(const std::string& name, const std::string& subject);

}  // namespace quillbox::chart
