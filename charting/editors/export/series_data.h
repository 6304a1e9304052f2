#pragma once

#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"

// The points of one series, or of all series of a chart side by side, for other programs.
namespace quillbox::chart {

class TSeriesData {
 public:
  TSeriesData(const TCustomAxisPanel* chart, const TChartSeries* series) : Chart(chart), Series(series) {}
  virtual ~TSeriesData() = default;
  bool IncludeIndex = false, IncludeHeader = false, IncludeLabels = true;
  const TCustomAxisPanel* Chart;
  const TChartSeries* Series;  // null: all of the chart

  virtual std::string AsString() const = 0;  // of a spreadsheet: the bytes of its file
  void SaveToStream(TStream& stream) const { stream.WriteText(AsString()); }
  virtual void SaveToFile(const std::string& name) const;
  void CopyToClipboard() const;
  int MaxSeriesCount() const;  // of points

 protected:
  struct Column {
    const TChartSeries* series = nullptr;
    const TChartValueList* list = nullptr;  // null: its labels
    bool Has(int index) const { return index < series->GetCount(); }
    bool IsNull(int index) const {  // a null point has only its place and its label
      return list && list != &series->SecondaryValueList() && series->IsNullPoint(index);
    }
    std::string Text(int index) const;  // empty behind its last point
    std::string Name() const { return list ? list->GetName() : "Text"; }
    std::string Heading() const;  // of a plain series' values, its title
  };
  std::vector<const TChartSeries*> WrittenSeries() const;
  // Series by series. Labels and secondary values have a column in all of them when one has such.
  std::vector<Column> Prepare() const;
};

class TSeriesDataText : public TSeriesData {
 public:
  using TSeriesData::TSeriesData;
  char TextDelimiter = '\t';
  std::string AsString() const override;
  void SaveToFile(const std::string& name) const override;  // in UTF-8

 private:
  std::string Field(std::string field) const;
};

class TSeriesDataXML : public TSeriesData {
 public:
  using TSeriesData::TSeriesData;
  std::string AsString() const override;

 private:
  std::string SeriesBlock(const TChartSeries& series, std::vector<Column> columns) const;
};

class TSeriesDataHTML : public TSeriesData {
 public:
  using TSeriesData::TSeriesData;
  std::string AsString() const override;
};

class TSeriesDataXLS : public TSeriesData {
 public:
  using TSeriesData::TSeriesData;
  std::string AsString() const override;  // raises ChartException when the sheet cannot hold it all
};

}  // namespace quillbox::chart
