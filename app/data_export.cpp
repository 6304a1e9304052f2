#include "app/data_export.h"

#include <set>
#include <unordered_map>

#include "app/data_file.h"
#include "controls/grid/adv_grid.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "tableaccess/table.h"

namespace quillbox {
namespace {

constexpr size_t kMostFields = 255;
constexpr int kWidestText = 254;

int WidthOf(const std::vector<std::string>& texts) {
  size_t width = 1;
  for (const auto& text : texts) width = std::max(width, text.size());
  return static_cast<int>(std::min<size_t>(width, kWidestText));
}

class CaseRows : public ExportRows {
 public:
  CaseRows(const Engine& engine, const DataFile& data) : store_(engine.AllCaseLines) {
    columns_.push_back({"RECNO", 'N', 9, 0});
    for (int v = 0; v < store_.OtherVariableCount(); ++v)
      columns_.push_back(
          {data.OtherVariables()[static_cast<size_t>(v)], 'C', WidthOf(store_.DistinctValues(v)), 0});
    const TS_StringList& keywords = engine.IncludedList;
    for (int i = 0; i < keywords.GetCount(); ++i) {
      const std::string& word = keywords.Text(i);
      column_of_[store_.WordOf(word)] = static_cast<int>(columns_.size());
      columns_.push_back({word, 'N', 12, 2});
    }
  }
  int Count() const override { return store_.CaseCount(); }
  void Get(int row, std::vector<std::string>& texts) const override {
    texts.assign(columns_.size(), "0");
    texts[0] = IntToStr(store_.RecordNumber(row));
    for (int v = 0; v < store_.OtherVariableCount(); ++v) texts[static_cast<size_t>(v) + 1] = store_.Value(row, v);
    std::unordered_map<int, double> sums;
    for (const auto& record : store_.Records(row)) {
      const auto it = column_of_.find(record.word);
      if (it != column_of_.end()) sums[it->second] += store_.Weight(record);
    }
    for (const auto& [column, sum] : sums) texts[static_cast<size_t>(column)] = FloatToStr(sum);
  }

 private:
  const RecordStore& store_;
  std::unordered_map<RecordStore::WordId, int> column_of_;
};

class KwicRows : public ExportRows {
 public:
  KwicRows(const std::vector<KwicRow>& rows, const DataFile& data) : rows_(rows), data_(data) {
    columns_ = {{"RECNO", 'N', 9, 0}, {"BEFORE", 'M', 10, 0}, {"KEYWORD", 'C', 1, 0}, {"AFTER", 'M', 10, 0}};
    for (const auto& name : data.OtherVariables()) columns_.push_back({name, 'C', 1, 0});
    const auto fit = [this](size_t column, const std::string& text) {
      int& width = columns_[column].width;
      width = std::max(width, static_cast<int>(std::min<size_t>(text.size(), kWidestText)));
    };
    for (const KwicRow& row : rows) {
      fit(2, row.Keyword);
      for (size_t i = 0; i < row.Values.size(); ++i) fit(4 + i, row.Values[i]);
    }
    if (data.TextVariables().size() > 1) columns_.push_back({"VARIABLE", 'C', 10, 0});
  }
  int Count() const override { return static_cast<int>(rows_.size()); }
  void Get(int index, std::vector<std::string>& texts) const override {
    const KwicRow& row = rows_[static_cast<size_t>(index)];
    texts = {IntToStr(row.RecordNumber), row.Left, row.Keyword, row.Right};
    texts.insert(texts.end(), row.Values.begin(), row.Values.end());
    if (texts.size() < columns_.size())
      texts.push_back(data_.TextVariables()[static_cast<size_t>(row.TextVariable)]);
  }

 private:
  const std::vector<KwicRow>& rows_;
  const DataFile& data_;
};

class TableRows : public ExportRows {
 public:
  explicit TableRows(const TAdvStringGrid& grid) : grid_(grid) {
    for (int col = 0; col < grid.GetColCount(); ++col) {
      const std::string title = grid.GetCellText(col, 0);
      size_t width = 1;
      bool numbers = col > 0;
      for (int row = 1; row < grid.GetRowCount(); ++row) {
        const std::string text = Value(col, row);
        width = std::max(width, text.size());
        double number;
        numbers = numbers && (text.empty() || TryStrToFloat(text, number));
      }
      if (numbers)
        columns_.push_back({title, 'N', 14, 3});
      else
        columns_.push_back(
            {title.empty() ? "ITEM" : title, 'C', static_cast<int>(std::min<size_t>(width, kWidestText)), 0});
    }
  }
  int Count() const override { return grid_.GetRowCount() - 1; }
  void Get(int row, std::vector<std::string>& texts) const override {
    texts.clear();
    for (int col = 0; col < grid_.GetColCount(); ++col) texts.push_back(Value(col, row + 1));
  }

 private:
  std::string Value(int col, int row) const {
    std::string text = grid_.GetCellText(col, row);
    if (col > 0 && !text.empty() && text.back() == '%') text.pop_back();
    return text;
  }
  const TAdvStringGrid& grid_;
};

}  // namespace

std::unique_ptr<ExportRows> CaseCountRows(const Engine& engine, const DataFile& data) {
  return std::make_unique<CaseRows>(engine, data);
}
std::unique_ptr<ExportRows> KwicListRows(const std::vector<KwicRow>& rows, const DataFile& data) {
  return std::make_unique<KwicRows>(rows, data);
}
std::unique_ptr<ExportRows> GridRows(const TAdvStringGrid& grid) { return std::make_unique<TableRows>(grid); }

std::vector<std::string> FieldNames(const std::vector<ExportColumn>& columns) {
  constexpr size_t kLongest = 10;
  std::vector<std::string> names;
  std::set<std::string> used;
  for (const ExportColumn& column : columns) {
    std::string name;
    for (const char c : UpperCase(column.title)) name += (c >= 'A' && c <= 'Z') || IsDigit(c) ? c : '_';
    if (name.empty() || !(name[0] >= 'A' && name[0] <= 'Z')) name = "V" + name;
    name.resize(std::min(name.size(), kLongest));
    const std::string start = name;
    for (int number = 2; used.contains(name); ++number) {
      const std::string tail = "_" + IntToStr(number);
      name = start.substr(0, kLongest - tail.size()) + tail;
    }
    used.insert(name);
    names.push_back(name);
  }
  return names;
}

namespace {

const std::string kTitlesHeading = "Variable\tContent\r\n";

// The user was asked about the table alone: a text beside it that is not ours stays.
std::string NameForTitles(const std::string& table) {
  std::string name = ChangeFileExt(table, ".txt");
  for (int number = 2; FileExists(name) && !ReadFile(name).starts_with(kTitlesHeading); ++number)
    name = ChangeFileExt(table, "_" + IntToStr(number) + ".txt");
  return name;
}

// An old table keeps its memos until it is replaced, so that a failure harms neither.
void ReplaceTable(const std::string& name, const std::string& records, const std::string& memos) {
  const std::string memo_name = ChangeFileExt(name, ".fpt"), waiting = memo_name + ".new";
  if (!memos.empty()) SaveFile(waiting, memos);
  try {
    SaveFile(name, records);
  } catch (...) {
    DeleteFile(waiting);
    throw;
  }
  DeleteFile(ChangeFileExt(name, ".cdx"));  // it led to the old records
  if (memos.empty()) return;
  DeleteFile(memo_name);
  if (!RenameFile(waiting, memo_name))
    throw Exception(Format("The texts of \"%s\" are in the file \"%s\". Rename it to \"%s\".",
                           {name, waiting, ExtractFileName(memo_name)}));
}

}  // namespace

void WriteDataFile(const std::string& name, const ExportRows& rows, TProgress& progress) {
  const auto& columns = rows.Columns();
  if (columns.size() > kMostFields)
    throw Exception(
        Format("A data file holds at most %d variables, and this result has %d. Save it as a table instead, or "
               "analyse fewer words.",
               {static_cast<int>(kMostFields), static_cast<int>(columns.size())}));
  const std::vector<std::string> names = FieldNames(columns);
  std::string fields, changed;
  for (size_t i = 0; i < columns.size(); ++i) {
    const ExportColumn& column = columns[i];
    fields += names[i] + "," + column.type + "," + IntToStr(column.width) + "," + IntToStr(column.decimals) + ";";
    if (names[i] != column.title) changed += names[i] + "\t" + column.title + "\r\n";
  }

  // Made in the run's own folder first: the user's file changes only when it is whole.
  const std::string draft = TempFileName("export", ".dbf");
  {
    TAdsTable table;
    table.SetDatabaseName(ExtractFileDir(draft));
    table.SetTableType(ttAdsCDX);
    table.CreateTable(draft, ttAdsCDX, false, 64, fields);
    table.SetTableName(ExtractFileName(draft));
    table.SetExclusive(true);
    table.Open();
    std::vector<TField*> targets;
    for (const std::string& field : names) targets.push_back(&table.FieldByName(field));
    std::vector<std::string> texts;
    for (int row = 0; row < rows.Count(); ++row) {
      if (progress.Stopped()) return;
      if (row % 100 == 0) progress.Percent(100.0 * row / rows.Count());
      rows.Get(row, texts);
      table.Append();
      for (size_t i = 0; i < targets.size(); ++i) {
        if (columns[i].type == 'N' && texts[i].empty()) continue;
        targets[i]->SetAsString(columns[i].type == 'C' ? texts[i].substr(0, static_cast<size_t>(columns[i].width))
                                                       : texts[i]);
      }
      table.Post();
    }
  }
  const std::string memos = ChangeFileExt(draft, ".fpt");
  ReplaceTable(name, ReadFile(draft), FileExists(memos) ? ReadFile(memos) : std::string());
  if (!changed.empty()) SaveFile(NameForTitles(name), kTitlesHeading + changed);
  DeleteFile(memos);
  DeleteFile(draft);
}

}  // namespace quillbox
