#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/api/handles.h"
#include "platform/data/engine/table.h"

namespace quillbox {

class Cursor;

// The places that a scope leaves, as long as nothing changes.
struct ScopeBounds {
  std::uint32_t first = 0, last = 0;
  std::uint64_t table_version = 0, view_version = 0;
};

// An order as one cursor uses it: with its own scope and the key that is being built.
class OrderView : public HandleObject {
 public:
  static constexpr HandleKind kKind = HandleKind::Order;
  OrderView(Cursor& cursor, std::shared_ptr<IndexFile> file, Order& order)
      : HandleObject(kKind), cursor(cursor), file(std::move(file)), order(order) {}

  Cursor& cursor;
  std::shared_ptr<IndexFile> file;
  Order& order;
  bool wanted = false;  // asked for by name, not only a neighbour in the same file
  std::optional<std::string> top, bottom;
  ScopeBounds bounds;

  std::string key_record;                // the values of a key, as in a record
  std::map<int, std::string> key_texts;  // strings as they were given, maybe short
};

// The position in a table that its handle and the handles of its orders share, with
// the filter, and the record that is being changed.
class Cursor : public HandleObject {
 public:
  static constexpr HandleKind kKind = HandleKind::Table;
  Cursor(std::shared_ptr<Table> table, TAdsHandle connection, int table_type, bool read_only);
  ~Cursor() override;

  Table& Data() { return *table_; }
  TAdsHandle ConnectionHandle() const { return connection_; }
  int TableType() const { return table_type_; }
  bool ReadOnly() const { return read_only_; }

  // --- position. `order` null: natural order. Places count from 1. ---
  std::uint32_t Record() const { return record_; }  // 0: before the first or behind the last
  std::uint32_t CurrentRecord() const;              // raises kAdsNoCurrentRecord
  bool AtBof() const { return bof_; }
  bool AtEof() const { return eof_; }
  void GotoTop(OrderView* order);
  void GotoBottom(OrderView* order);
  void GotoBof(OrderView* order);
  void Skip(OrderView* order, std::int64_t count);
  void GotoRecord(std::uint32_t record);
  void GotoShare(OrderView* order, double position);  // 0 .. 1 of the way through
  double Share(OrderView* order);
  void Refresh();  // the record as it is on disk
  bool Seek(OrderView& order, std::string_view key, bool soft);
  bool IsVisible(OrderView* order);

  std::uint32_t CountRecords(OrderView* order, int mode);
  std::uint32_t PlaceOfCurrent(OrderView* order, int mode);  // 0 when the order does not hold it

  // --- filter and expressions ---
  void SetFilter(std::string_view expression);
  bool ClearFilter();  // false when there was none
  const Expression* Filter() const { return filter_.get(); }
  void SetExact(bool exact);
  bool Exact() const { return context_.exact; }
  const Expression& Parsed(std::string_view expression);  // borrowed until the next call
  EvalContext& Context();                                 // at the current record
  void ViewChanged() { ++view_version_; }

  // --- the current record, with what was set but not written yet ---
  const char* Bytes();
  void GetText(const FieldInfo& field, std::string& text);  // memos as well, in the page of the process
  std::string StoredBytes(const FieldInfo& field);          // of a text, in the page of the file
  std::uint32_t MemoLength(const FieldInfo& field);
  bool IsEmpty(const FieldInfo& field);
  void Append();
  void SetField(const FieldInfo& field, std::string_view text);
  void SetTextOrigins(const TextOrigins& origins) { origins_ = origins; }  // until Write or Cancel
  void SetImageBytes(const FieldInfo& field, std::string_view bytes);
  void SetEmpty(const FieldInfo& field);
  void Write();
  bool Cancel();  // false when nothing was changed
  void Delete();

  // --- orders, in the sequence of their numbers ---
  std::vector<OrderView*> Orders();
  OrderView& AddOrder(std::shared_ptr<IndexFile> file, Order& order, bool wanted);
  void AddOrders(const std::shared_ptr<IndexFile>& file, bool wanted);
  void CloseFile(const IndexFile* file);  // its orders; null: all files but the table's own

 private:
  struct Range {  // of places
    std::uint32_t first, last;
  };
  struct Pending {
    std::uint32_t number;
    bool is_new;
    std::string record;
    std::map<const FieldInfo*, std::string> memos;
  };
  struct Ranks;

  Range Bounds(OrderView* order);
  std::uint32_t RecordAt(OrderView* order, std::uint32_t place) { return order ? order->order.At(place) : place; }
  bool Shows(std::uint32_t record);
  bool FindShown(OrderView* order, std::uint32_t place, const Range& range, int step);
  bool AnyShown(OrderView* order);
  void Stand(std::uint32_t record);
  void StandOutside(bool before, bool behind);
  const Ranks& ShownRanks(OrderView* order);
  Pending& Change();
  const TextOrigins* Origins() const { return origins_ ? &*origins_ : nullptr; }
  std::uint32_t AppendMemo(const FieldInfo& field, const std::string& text);
  void WritePending();
  const Pending* PendingHere() const { return pending_ && pending_->number == record_ ? &*pending_ : nullptr; }

  std::shared_ptr<Table> table_;
  TAdsHandle connection_;
  int table_type_;
  bool read_only_;
  std::uint32_t record_ = 0;
  bool bof_ = true, eof_ = true;
  EvalContext context_;
  std::unique_ptr<Expression> filter_, parsed_;
  std::optional<Pending> pending_;
  std::optional<TextOrigins> origins_;
  std::uint64_t view_version_ = 0;
  std::unique_ptr<Ranks> ranks_;
  std::vector<TAdsHandle> order_handles_;
};

bool DeletedShown();
void ShowDeleted(bool show);

}  // namespace quillbox
