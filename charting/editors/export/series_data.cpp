#include "charting/editors/export/series_data.h"

#include <set>

#include "charting/engine/file/series_data.h"
#include "charting/engine/registry/registry.h"
#include "platform/base/ansi.h"
#include "platform/base/delimited_text.h"
#include "platform/base/files.h"
#include "platform/ui/clipboard.h"

namespace quillbox::chart {
namespace {

constexpr char kLineEnd[] = "\r\n";

// Neither kind of file names an encoding, so all but plain ASCII is written by its number.
std::string Escaped(const std::string& text) {
  std::string result;
  for (const char c : text) {
    const auto code = static_cast<unsigned char>(c);
    switch (c) {
      case '&': result += "&amp;"; break;
      case '<': result += "&lt;"; break;
      case '>': result += "&gt;"; break;
      case '"': result += "&quot;"; break;
      default:
        if (code >= 0x80 || c == '\t' || c == '\r' || c == '\n')
          result += "&#" + IntToStr(AnsiToUnicodeChar(c)) + ';';
        else
          result += code < ' ' ? ' ' : c;  // no other control character may stand in XML
    }
  }
  return result;
}

std::string Attribute(const std::string& name, const std::string& value) {
  return name + "=\"" + Escaped(value) + '"';
}

std::string NewAttributeName(std::string name, std::set<std::string>& taken) {
  const auto is_letter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
  for (char& c : name)
    if (!is_letter(c) && !IsDigit(c) && c != '-' && c != '.') c = '_';
  if (name.empty() || !is_letter(name[0])) name.insert(0, "_");
  while (!taken.insert(name).second) name += '_';
  return name;
}

}  // namespace

std::string TSeriesData::Column::Text(int index) const {
  if (!Has(index) || IsNull(index)) return {};
  return list ? FloatToStr((*list)[index]) : series->GetPointLabel(index);
}

std::string TSeriesData::Column::Heading() const {
  return list == &series->MainValueList() && series->ValueLists().GetCount() == 2 ? SeriesTitleOrName(*series)
                                                                                  : Name();
}

std::vector<const TChartSeries*> TSeriesData::WrittenSeries() const {
  if (Series) return {Series};
  if (!Chart) return {};
  return {Chart->SeriesList().begin(), Chart->SeriesList().end()};
}

int TSeriesData::MaxSeriesCount() const {
  int count = 0;
  for (const TChartSeries* series : WrittenSeries()) count = std::max(count, series->GetCount());
  return count;
}

std::vector<TSeriesData::Column> TSeriesData::Prepare() const {
  unsigned flags = 0;
  for (const TChartSeries* series : WrittenSeries()) flags |= GetSeriesDataFlags(*series);
  std::vector<Column> columns;
  for (const TChartSeries* series : WrittenSeries()) {
    if (IncludeLabels && (flags & kLabelsStored)) columns.push_back({series, nullptr});
    if (flags & kSecondaryStored) columns.push_back({series, &series->SecondaryValueList()});
    columns.push_back({series, &series->MainValueList()});
    for (int i = 2; i < series->ValueLists().GetCount(); ++i)
      columns.push_back({series, &series->ValueLists().GetValueList(i)});
  }
  return columns;
}

void TSeriesData::SaveToFile(const std::string& name) const { SaveFile(name, AsString()); }

void TSeriesData::CopyToClipboard() const { Clipboard().SetText(AsString()); }

// ---- Text ----

std::string TSeriesDataText::Field(std::string field) const {
  double number;
  if (!TryStrToFloat(field, number)) KeepFromComputing(field);
  if (field.find_first_of(std::string{TextDelimiter, '"', '\r', '\n'}) == std::string::npos) return field;
  for (size_t at = field.find('"'); at != std::string::npos; at = field.find('"', at + 2)) field.insert(at, 1, '"');
  return '"' + field + '"';
}

// The first series' labels stand for all. A series with labels that are not among them keeps its own column.
std::string TSeriesDataText::AsString() const {
  const std::vector<Column> all = Prepare();
  const auto repeats_first_labels = [&all](const Column& column) {
    if (column.list || column.series == all[0].series) return false;
    for (int i = 0; column.Has(i); ++i)
      if (const std::string label = column.Text(i); !label.empty() && label != all[0].Text(i)) return false;
    return true;
  };
  std::vector<Column> columns = all;
  std::erase_if(columns, repeats_first_labels);

  std::string text;
  const auto add_line = [&](const std::string& index, const auto& field_of) {
    if (IncludeIndex) text += Field(index);
    for (size_t i = 0; i < columns.size(); ++i) {
      if (i > 0 || IncludeIndex) text += TextDelimiter;
      text += Field(field_of(columns[i]));
    }
    text += kLineEnd;
  };
  if (IncludeHeader) add_line("Index", [](const Column& column) { return column.Heading(); });
  for (int i = 0, count = MaxSeriesCount(); i < count; ++i)
    add_line(IntToStr(i), [i](const Column& column) { return column.Text(i); });
  return text + kLineEnd;
}

void TSeriesDataText::SaveToFile(const std::string& name) const { SaveFile(name, BytesOfTextFile(AsString())); }

// ---- XML ----

std::string TSeriesDataXML::SeriesBlock(const TChartSeries& series, std::vector<Column> columns) const {
  std::erase_if(columns, [&series](const Column& column) { return column.series != &series; });
  std::set<std::string> taken{"index", "text"};
  std::vector<std::string> names;
  for (const Column& column : columns)
    names.push_back(column.list ? NewAttributeName(column.Name(), taken) : "text");

  std::string text = "<series " + Attribute("title", SeriesTitleOrName(series)) + ' ' +
                     Attribute("type", GetSeriesTypeDescription(series)) + '>' + kLineEnd;
  text += "<points " + Attribute("count", IntToStr(series.GetCount())) + '>' + kLineEnd;
  for (int i = 0; i < series.GetCount(); ++i) {
    text += "<point ";
    if (IncludeIndex) text += Attribute("index", IntToStr(i));
    for (size_t c = 0; c < columns.size(); ++c) text += ' ' + Attribute(names[c], columns[c].Text(i));
    text += "/>\r\n";
  }
  return text + "</points>\r\n</series>\r\n\r\n";
}

std::string TSeriesDataXML::AsString() const {
  const std::vector<Column> columns = Prepare();
  std::string blocks;
  for (const TChartSeries* series : WrittenSeries()) blocks += SeriesBlock(*series, columns);
  return "<?xml version=\"1.0\" ?>\r\n" + (Series ? blocks : "<chart>\r\n" + blocks + "</chart>");
}

// ---- HTML ----

std::string TSeriesDataHTML::AsString() const {
  const std::vector<Column> columns = Prepare();
  std::string text = "<table border=\"1\">\r\n";
  const auto add_row = [&](const std::string& index, const auto& cell_of) {
    text += "<tr>";
    if (IncludeIndex) text += "<td>" + index + "</td>";
    for (const Column& column : columns) text += "<td>" + Escaped(cell_of(column)) + "</td>";
    text += "</tr>\r\n";
  };
  if (IncludeHeader) add_row("Index", [](const Column& column) { return column.Heading(); });
  for (int i = 0, count = MaxSeriesCount(); i < count; ++i)
    add_row(IntToStr(i), [i](const Column& column) { return column.Text(i); });
  return text + "\r\n</table>";
}

}  // namespace quillbox::chart
