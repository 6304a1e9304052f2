#pragma once

#include "charting/editors/common/editor_utilities.h"
#include "charting/engine/panel/plot_panel.h"
#include "platform/ui/dialogs.h"

namespace quillbox::chart {

// One way to make a picture of a panel.
class TPlotExportFormat {
 public:
  virtual ~TPlotExportFormat() = default;
  TCustomPlotPanel* Panel = nullptr;
  int Width = 0, Height = 0;  // 0: that of the panel

  virtual std::string Description() const = 0;
  virtual std::string FileExtension() const = 0;  // without the dot
  virtual std::string FileFilter() const = 0;
  virtual TForm* Options() { return nullptr; }  // made when it is first asked for

  // Its entries in the filter of a save dialog, counted from 1.
  virtual int FilterIndex() const { return filter_index_; }
  virtual void AssignFilterIndex(int& counter) { filter_index_ = ++counter; }
  virtual bool TakeFilterIndex(int chosen) { return chosen == filter_index_; }  // true: it now writes that kind

  void CheckSize();
  void CopyToClipboard();
  void SaveToStream(TStream& stream);
  void SaveToFile(const std::string& name);

 protected:
  virtual std::unique_ptr<TGraphic> MakePicture() = 0;
  void Paint(TCanvas& canvas) const;  // one larger than the panel shows the same, only finer
  int filter_index_ = 0;
};

class TBMPOptions : public TForm {
 public:
  TBMPOptions();
  TComboBox* CBColors;  // in the order of TPixelFormat
  TCheckBox* CBMono;
};

class TBMPExportFormat : public TPlotExportFormat {
 public:
  std::string Description() const override { return "as &Bitmap"; }
  std::string FileExtension() const override { return "bmp"; }
  std::string FileFilter() const override { return "Bitmaps (*.bmp)|*.bmp"; }
  TBMPOptions* Options() override;

 protected:
  std::unique_ptr<TGraphic> MakePicture() override;

 private:
  Scoped<TBMPOptions> options_;
};

class TEMFOptions : public TForm {
 public:
  TEMFOptions();
  TCheckBox* CBEnhanced;
};

class TEMFExportFormat : public TPlotExportFormat {
 public:
  std::string Description() const override { return "as &Metafile"; }
  std::string FileExtension() const override { return IsEnhanced() ? "emf" : "wmf"; }
  std::string FileFilter() const override { return "Enhanced Metafiles (*.emf)|*.emf|Metafiles (*.wmf)|*.wmf"; }
  TEMFOptions* Options() override;
  int FilterIndex() const override { return IsEnhanced() ? filter_index_ : filter_index_ + 1; }
  void AssignFilterIndex(int& counter) override;
  bool TakeFilterIndex(int chosen) override;

 protected:
  std::unique_ptr<TGraphic> MakePicture() override;

 private:
  bool IsEnhanced() const { return !options_ || options_->CBEnhanced->GetChecked(); }
  Scoped<TEMFOptions> options_;
};

// Bitmap and metafile are there from the start.
using TPlotExportFormatClass = std::unique_ptr<TPlotExportFormat> (*)();
const std::vector<TPlotExportFormatClass>& PlotExportFormats();
void RegisterPlotExportFormat(TPlotExportFormatClass format);
void UnRegisterPlotExportFormat(TPlotExportFormatClass format);

// One of each registered format, with its entries appended to the dialog's filter.
std::vector<std::unique_ptr<TPlotExportFormat>> FillExportFormats(TFileDialog& dialog, TCustomPlotPanel* panel);

}  // namespace quillbox::chart
