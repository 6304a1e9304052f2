#include "charting/engine/file/series_data.h"

#include <bit>
#include <cstring>

namespace quillbox::chart {
namespace {

static_assert(std::endian::native == std::endian::little, "numbers are written as the machine has them");

[[noreturn]] void DataError() {
  throw ChartException("The *.qbx file is damaged: the points of a series are incomplete");
}

template <class T>
void Put(std::string& block, T value) {
  block.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string_view TakeBytes(std::string_view& data, size_t count) {
  if (data.size() < count) DataError();
  const std::string_view bytes = data.substr(0, count);
  data.remove_prefix(count);
  return bytes;
}

template <class T>
T Take(std::string_view& data) {
  T value;
  std::memcpy(&value, TakeBytes(data, sizeof value).data(), sizeof value);
  return value;
}

void PutMark(std::string& block, const TSeriesMarkPosition& mark) {
  Put(block, mark.arrow_from);
  Put<std::uint8_t>(block, mark.keep_arrow_start);
  Put(block, mark.arrow_to);
  Put<std::uint8_t>(block, mark.custom);
  Put<std::int32_t>(block, mark.height);
  Put(block, mark.left_top);
  Put<std::int32_t>(block, mark.width);
}

TSeriesMarkPosition TakeMark(std::string_view& data) {
  return {Take<TPoint>(data),       Take<std::uint8_t>(data) != 0,
          Take<TPoint>(data),       Take<std::uint8_t>(data) != 0,
          Take<std::int32_t>(data), Take<TPoint>(data),
          Take<std::int32_t>(data)};
}

// Points come back in the order in which they were written, whatever order the series keeps.
class UnorderedScope {
 public:
  explicit UnorderedScope(TChartSeries& series)
      : series_(series), x_(series.XValues().GetOrder()), y_(series.YValues().GetOrder()) {
    SetOrders(TChartListOrder::None, TChartListOrder::None);
  }
  ~UnorderedScope() { SetOrders(x_, y_); }
  UnorderedScope(const UnorderedScope&) = delete;
  UnorderedScope& operator=(const UnorderedScope&) = delete;

 private:
  void SetOrders(TChartListOrder x, TChartListOrder y) {
    series_.XValues().SetOrder(x);
    series_.YValues().SetOrder(y);
  }
  TChartSeries& series_;
  TChartListOrder x_, y_;
};

}  // namespace

unsigned GetSeriesDataFlags(const TChartSeries& series) {
  unsigned flags = 0;
  if (SeriesHasCustomXValues(series, kAllPoints)) flags |= kSecondaryStored;
  if (SeriesHasCustomColors(series, kAllPoints)) flags |= kColorsStored;
  if (SeriesHasLabels(series, kAllPoints)) flags |= kLabelsStored;
  if (series.Marks().Positions().HasCustomPositions()) flags |= kMarksStored;
  return flags;
}

std::string SeriesDataBlock(const TChartSeries& series) {
  const unsigned flags = GetSeriesDataFlags(series);
  std::string block;
  Put(block, static_cast<std::uint8_t>(flags));
  Put<std::int32_t>(block, series.GetCount());
  for (int i = 0; i < series.GetCount(); ++i) {
    if (flags & kSecondaryStored) Put(block, series.SecondaryValueList()[i]);
    Put(block, series.MainValueList()[i]);
    if (flags & kColorsStored) Put(block, series.GetValueColor(i));
    if (flags & kLabelsStored) {
      const std::string label = series.GetPointLabel(i).substr(0, UINT8_MAX);
      block += static_cast<char>(label.size()) + label;
    }
    for (int k = 2; k < series.ValueLists().GetCount(); ++k) Put(block, series.ValueLists().GetValueList(k)[i]);
    const TSeriesMarkPosition* mark = series.Marks().Positions().GetPosition(i);
    if (flags & kMarksStored) PutMark(block, mark ? *mark : TSeriesMarkPosition());
  }
  return block;
}

void ReadSeriesDataBlock(TChartSeries& series, std::string_view& data, CodePage labels) {
  const unsigned flags = Take<std::uint8_t>(data);
  const auto count = Take<std::int32_t>(data);
  if (count < 0 || static_cast<size_t>(count) > data.size() / sizeof(double)) DataError();
  const UnorderedScope unordered(series);
  const TChartSeries::Update update(series);
  series.Clear();
  std::vector<TColor> colors;
  for (int i = 0; i < count; ++i) {
    double x = flags & kSecondaryStored ? Take<double>(data) : i;
    double y = Take<double>(data);
    if (series.IsHorizontal()) std::swap(x, y);
    if (flags & kColorsStored) colors.push_back(Take<TColor>(data));
    std::string label;
    if (flags & kLabelsStored) label = FromCodePage(TakeBytes(data, Take<std::uint8_t>(data)), labels);
    for (int k = 2; k < series.ValueLists().GetCount(); ++k)
      series.ValueLists().GetValueList(k).PendingValue = Take<double>(data);
    series.AddXY(x, y, label);
    if (flags & kMarksStored) series.Marks().Positions().SetPosition(i, TakeMark(data));
  }
  // A colour that the series gives anyway stays its own, and follows when that is changed.
  for (int i = 0; i < std::ssize(colors); ++i)
    if (series.GetValueColor(i) == colors[i]) colors[i] = clDefault;
  for (int i = 0; i < std::ssize(colors); ++i)
    if (colors[i] != clDefault) series.SetPointColor(i, colors[i]);
}

}  // namespace quillbox::chart
