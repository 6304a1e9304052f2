#include "controls/grid/cells/cell_stream.h"

#include <map>
#include <numeric>

#include "controls/grid/markup/html_pictures.h"
#include "controls/grid/update_lock.h"
#include "platform/base/filer.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"

namespace quillbox {
namespace {

constexpr int kMostColumns = 16'384, kMostRows = 10'000'000;

// ---- The records of the stream ----

class TGridPropIO : public TComponent {
 public:
  const ClassInfo& Class() const override {
    static const ClassInfo info = ClassTable<TGridPropIO>("TGridPropIO", TComponent::Info())
                                      .Field("ColCount", &TGridPropIO::ColCount)
                                      .Field("RowCount", &TGridPropIO::RowCount)
                                      .Field("ColWidths", &TGridPropIO::ColWidths, std::string())
                                      .Field("RowHeights", &TGridPropIO::RowHeights, std::string())
                                      .Field("FullGrid", &TGridPropIO::FullGrid)
                                      .Field("ID", &TGridPropIO::ID);
    return info;
  }
  int ColCount = 0, RowCount = 0;
  std::string ColWidths, RowHeights;
  bool FullGrid = false;
  int ID = 0;
};

class TGridCellIO : public TComponent {
 public:
  const ClassInfo& Class() const override {
    static const ClassInfo info = ClassTable<TGridCellIO>("TGridCellIO", TComponent::Info())
                                      .Field("Col", &TGridCellIO::Col)
                                      .Field("Row", &TGridCellIO::Row)
                                      .Field("Cell", &TGridCellIO::Cell, std::string())
                                      .Field("HasProp", &TGridCellIO::HasProp);
    return info;
  }
  int Col = 0, Row = 0;
  std::string Cell;
  bool HasProp = false;
};

class TGridCellPropIO : public TComponent {
 public:
  const ClassInfo& Class() const override {
    static const ClassInfo info = ClassTable<TGridCellPropIO>("TGridCellPropIO", TComponent::Info())
                                      .Object("CellProperties", &TGridCellPropIO::GetProperties)
                                      .Field("HasGraphic", &TGridCellPropIO::HasGraphic);
    return info;
  }
  TCellProperties& GetProperties() { return properties; }
  TCellProperties properties;
  bool HasGraphic = false;
};

class TGridGraphicIO : public TComponent {
 public:
  const ClassInfo& Class() const override {
    static const ClassInfo info = ClassTable<TGridGraphicIO>("TGridGraphicIO", TComponent::Info())
                                      .Object("CellGraphic", &TGridGraphicIO::GetGraphic);
    return info;
  }
  TCellGraphic& GetGraphic() { return graphic; }
  TCellGraphic graphic;
};

// The picture of a graphic as the bytes of its file, or its texts or numbers as lines.
class TGridObjectIO : public TComponent {
 public:
  const ClassInfo& Class() const override {
    static const ClassInfo info = ClassTable<TGridObjectIO>("TGridObjectIO", TComponent::Info())
                                      .Field("Data", &TGridObjectIO::Data, std::string());
    return info;
  }
  std::string Data;
};

std::string ObjectData(const TCellGraphic& graphic) {
  TMemoryStream stream;
  if (const auto* list = graphic.ObjectAs<TStringList>()) return list->GetTextStr();
  if (const auto* numbers = graphic.ObjectAs<TIntList>()) return numbers->GetCommaText();
  if (const auto* file = graphic.ObjectAs<TFilePicture>()) return file->GetFilename();
  const auto* picture = graphic.ObjectAs<TGraphic>();
  if (const auto* holder = graphic.ObjectAs<TPicture>()) picture = holder->GetGraphic();
  if (!picture || picture->Empty()) return {};
  if (const auto* bitmap = dynamic_cast<const TBitmap*>(picture))
    bitmap->SaveAs(stream, "PNG");
  else
    picture->SaveToStream(stream);
  return std::string(stream.Text());
}

std::unique_ptr<TPersistent> MakeObject(TCellType type, const std::string& data, int col, int row) {
  TMemoryStream stream(data);
  switch (type) {
    case ctRadio: {
      auto options = std::make_unique<TStringList>();
      options->SetTextStr(data);
      return options;
    }
    case ctImages: {
      auto images = std::make_unique<TIntList>(col, row);
      images->SetCommaText(data);
      return images;
    }
    case ctFilePicture: {
      auto file = std::make_unique<TFilePicture>();
      file->SetFilename(data);
      return file;
    }
    case ctBitmap:
    case ctIcon:
    case ctBitButton: {
      if (data.empty()) return nullptr;
      auto bitmap = std::make_unique<TBitmap>();
      bitmap->LoadFromStream(stream);
      return bitmap;
    }
    case ctPicture: {
      if (data.empty()) return nullptr;
      auto picture = std::make_unique<THTMLPicture>();
      picture->LoadFromStream(stream);
      return picture;
    }
    default: return nullptr;
  }
}

bool HoldsObject(TCellType type) {
  return type == ctBitmap || type == ctIcon || type == ctBitButton || type == ctPicture || type == ctFilePicture ||
         type == ctRadio || type == ctImages;
}

// ---- Reading ----

struct ReadCell {
  int col = 0, row = 0;  // in the writing grid
  std::string text;
  std::unique_ptr<TCellProperties> properties;
};

ReadCell ReadOneCell(TReader& reader) {
  TGridCellIO record;
  reader.ReadRootComponent(&record);
  if (record.Col < 0 || record.Col > kMostColumns || record.Row < 0 || record.Row > kMostRows) {
    throw EReadError("Invalid stream format");
  }
  ReadCell cell{record.Col, record.Row, record.Cell, nullptr};
  if (!record.HasProp) return cell;
  TGridCellPropIO properties;
  reader.ReadRootComponent(&properties);
  cell.properties = std::make_unique<TCellProperties>();
  cell.properties->Assign(properties.properties);
  if (cell.properties->FontSize < 0 || cell.properties->FontSize > 999) throw EReadError("Invalid stream format");
  if (!properties.HasGraphic) return cell;
  TGridGraphicIO read;
  reader.ReadRootComponent(&read);
  auto graphic = std::make_unique<TCellGraphic>();
  graphic->Assign(read.graphic);
  if (HoldsObject(graphic->CellType)) {
    TGridObjectIO object;
    reader.ReadRootComponent(&object);
    graphic->SetObject(MakeObject(graphic->CellType, object.Data, cell.col, cell.row));
  }
  cell.properties->SetGraphic(std::move(graphic));
  return cell;
}

// Merged ranges come along only when all of their cells do.
void DropBrokenMerges(std::vector<ReadCell>& cells) {
  std::map<std::pair<int, int>, TCellProperties*> found;
  for (const ReadCell& cell : cells) {
    if (cell.properties) found[{cell.col, cell.row}] = cell.properties.get();
  }
  const auto whole = [&](int col, int row, const TCellProperties& base) {
    if (!base.IsBaseCell || base.CellSpanX < 0 || base.CellSpanY < 0) return false;
    const auto cells_in_it = static_cast<size_t>(base.CellSpanX + 1) * static_cast<size_t>(base.CellSpanY + 1);
    if (cells_in_it > found.size()) return false;
    for (int x = 0; x <= base.CellSpanX; ++x) {
      for (int y = 0; y <= base.CellSpanY; ++y) {
        const auto covered = found.find({col + x, row + y});
        if (covered == found.end()) return false;
        const TCellProperties& cell = *covered->second;
        if (&cell != &base && (cell.IsBaseCell || cell.CellSpanX != x || cell.CellSpanY != y)) return false;
      }
    }
    return true;
  };
  std::map<std::pair<int, int>, bool> sound;  // by base cell
  std::vector<TCellProperties*> broken;
  for (const auto& [place, cell] : found) {
    if (!cell->Merged()) continue;
    const std::pair<int, int> base =
        cell->IsBaseCell ? place : std::pair{place.first - cell->CellSpanX, place.second - cell->CellSpanY};
    if (!sound.contains(base)) {
      const auto owner = found.find(base);
      sound[base] = owner != found.end() && whole(base.first, base.second, *owner->second);
    }
    if (!sound[base]) broken.push_back(cell);
  }
  for (TCellProperties* cell : broken) cell->Unmerge();
}

std::vector<int> ReadSizes(const std::string& text, int count) {
  try {
    return SizesOfText(text, count);
  } catch (const EConvertError&) {
    throw EReadError("Invalid stream format");
  }
}

// The rows are numbered from `top` on.
void WriteCells(TAdvStringGrid& grid, int left, int right, const std::vector<int>& rows, int top, bool full, int id,
                TStream& stream) {
  TGridPropIO header;
  header.ColCount = right - left + 1;
  header.RowCount = static_cast<int>(rows.size());
  header.FullGrid = full;
  header.ID = id;
  TIntList widths, heights;
  for (int col = left; col <= right; ++col) widths.Add(grid.GetColWidth(col));
  for (const int row : rows) heights.Add(grid.GetRowHeight(row));
  header.ColWidths = widths.GetCommaText();
  header.RowHeights = heights.GetCommaText();

  TWriter writer(stream);
  writer.WriteRootComponent(header);
  for (int col = left; col <= right; ++col) {
    const int real = grid.RealColumn(col);
    for (size_t i = 0; i < rows.size(); ++i) {
      const int row = rows[i];
      const TCellProperties* properties = grid.FindCellProperties(real, row);
      TGridCellIO cell;
      cell.Cell = grid.GetCells(real, row);
      if (cell.Cell.empty() && !properties) continue;
      cell.Col = col;
      cell.Row = top + static_cast<int>(i);
      cell.HasProp = properties != nullptr;
      writer.WriteRootComponent(cell);
      if (!properties) continue;
      TGridCellPropIO record;
      record.properties.Assign(*properties);
      record.HasGraphic = properties->Graphic() != nullptr;
      writer.WriteRootComponent(record);
      if (!record.HasGraphic) continue;
      TGridGraphicIO graphic;
      graphic.graphic.Assign(*properties->Graphic());
      writer.WriteRootComponent(graphic);
      if (!HoldsObject(graphic.graphic.CellType)) continue;
      TGridObjectIO object;
      object.Data = ObjectData(*properties->Graphic());
      writer.WriteRootComponent(object);
    }
  }
  writer.FlushBuffer();
}

}  // namespace

void WriteCellStream(TAdvStringGrid& grid, const TGridRect& rect, int id, TStream& stream) {
  std::vector<int> rows(static_cast<size_t>(rect.bottom - rect.top + 1));
  std::iota(rows.begin(), rows.end(), rect.top);
  const bool full =
      rect.right - rect.left + 1 == grid.GetColCount() && rect.bottom - rect.top + 1 == grid.GetRowCount();
  WriteCells(grid, rect.left, rect.right, rows, rect.top, full, id, stream);
}

void WriteRowsStream(TAdvStringGrid& grid, const std::vector<int>& rows, int id, TStream& stream) {
  WriteCells(grid, 0, grid.GetColCount() - 1, rows, 0, false, id, stream);
}

CellStreamHeader ReadCellStream(TAdvStringGrid& grid, TGridCoord target, TStream& stream) {
  TReader reader(stream);
  TGridPropIO header;
  reader.ReadRootComponent(&header);
  if (header.ColCount < 1 || header.ColCount > kMostColumns || header.RowCount < 1 || header.RowCount > kMostRows) {
    throw EReadError("Invalid stream format");
  }
  const std::vector<int> widths = ReadSizes(header.ColWidths, header.ColCount);
  const std::vector<int> heights = ReadSizes(header.RowHeights, header.RowCount);
  std::vector<ReadCell> cells;
  while (stream.GetPosition() < stream.GetSize() - 1) cells.push_back(ReadOneCell(reader));
  DropBrokenMerges(cells);

  const UpdateLock lock(grid);
  TGridCoord origin;
  if (header.FullGrid) {
    grid.ShowAllColumns();
    grid.ClearAll();
    grid.SetColCount(header.ColCount);
    grid.SetRowCount(header.RowCount);
    for (size_t i = 0; i < widths.size(); ++i) grid.SetColWidth(static_cast<int>(i), widths[i]);
    for (size_t i = 0; i < heights.size(); ++i) grid.SetRowHeight(static_cast<int>(i), heights[i]);
    origin = target = {0, 0};
  } else if (!cells.empty()) {
    origin = {cells.front().col, cells.front().row};
  }
  const TBaseGrid::LooseRanges loose(grid);
  std::map<std::pair<int, int>, std::shared_ptr<MergedRange>> ranges;  // by base cell
  const auto range_of = [&](const ReadCell& cell) -> std::shared_ptr<MergedRange> {
    const TCellProperties* read = cell.properties.get();
    if (!read || !read->Merged()) return nullptr;
    if (read->IsBaseCell) return ranges[{cell.col, cell.row}] = grid.NewMergedRange(cell.text);
    return ranges[{cell.col - read->CellSpanX, cell.row - read->CellSpanY}];
  };
  for (ReadCell& cell : cells) {
    const int col = target.x + cell.col - origin.x, row = target.y + cell.row - origin.y;
    if (col < 0 || row < 0 || col >= grid.GetColCount() || row >= grid.GetRowCount()) continue;
    const int real = grid.RealColumn(col);
    if (cell.properties) {
      TCellProperties& own = grid.GetCellProperties(real, row);
      own.Assign(*cell.properties);
      own.OwnerCol = real;
      own.OwnerRow = row;
      own.SetGraphic(cell.properties->TakeGraphic());
    }
    if (TCellProperties* own = grid.FindCellProperties(real, row)) {
      own->Unmerge();
      own->Range = range_of(cell);
    }
    grid.SetCells(real, row, cell.text);
  }
  return {header.ColCount, header.RowCount, header.FullGrid, header.ID};
}

}  // namespace quillbox
