#include "platform/data/engine/cursor.h"

#include <algorithm>
#include <cmath>

#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {
bool g_deleted_shown = false;
}

bool DeletedShown() { return g_deleted_shown; }
void ShowDeleted(bool show) { g_deleted_shown = show; }

// Which places of a sequence are shown, and how many of them stand before each
// group of 64. Built once for a filter, it answers every question about counts.
struct Cursor::Ranks {
  const OrderView* order = nullptr;
  std::uint64_t table_version = 0, view_version = 0;
  bool deleted_shown = false;
  std::vector<std::uint64_t> shown;
  std::vector<std::uint32_t> before;
  std::uint32_t count = 0;

  std::uint32_t RankOf(std::uint32_t place) const {  // 0: not shown
    const std::size_t group = place / 64;
    const std::uint64_t bit = std::uint64_t{1} << (place % 64);
    if (group >= shown.size() || !(shown[group] & bit)) return 0;
    return before[group] + static_cast<std::uint32_t>(__builtin_popcountll(shown[group] & (bit - 1))) + 1;
  }
};

Cursor::Cursor(std::shared_ptr<Table> table, TAdsHandle connection, int table_type, bool read_only)
    : HandleObject(kKind),
      table_(std::move(table)),
      connection_(connection),
      table_type_(table_type),
      read_only_(read_only) {
  context_.layout = &table_->Layout();
  context_.fields = &table_->Fields();
  context_.memo = table_->Memo();
  context_.is_missing = &table_->IsMissing();
}

Cursor::~Cursor() {
  for (const TAdsHandle handle : order_handles_) Handles().Close(handle);
  table_->ReleaseLocks(this);
}

// ---- What is there ----

bool Cursor::Shows(std::uint32_t record) {
  if (g_deleted_shown && !filter_) return true;
  const char* const bytes = table_->Record(record);
  if (!g_deleted_shown && bytes[0] == '*') return false;
  if (!filter_) return true;
  context_.record = bytes;
  context_.number = record;
  return filter_->Test(context_);
}

Cursor::Range Cursor::Bounds(OrderView* order) {
  if (!order) return {1, table_->Count()};
  if (!order->top && !order->bottom) return {1, order->order.Count()};
  ScopeBounds& bounds = order->bounds;
  if (bounds.table_version != table_->Version() || bounds.view_version != view_version_) {
    bounds.first = order->top ? order->order.CountBefore(*order->top, false) + 1 : 1;
    bounds.last = order->bottom ? order->order.CountBefore(*order->bottom, true) : order->order.Count();
    bounds.table_version = table_->Version();
    bounds.view_version = view_version_;
  }
  return {bounds.first, bounds.last};
}

bool Cursor::FindShown(OrderView* order, std::uint32_t place, const Range& range, int step) {
  for (; place >= range.first && place <= range.last; place += static_cast<std::uint32_t>(step)) {
    const std::uint32_t record = RecordAt(order, place);
    if (!Shows(record)) continue;
    Stand(record);
    return true;
  }
  return false;
}

bool Cursor::AnyShown(OrderView* order) {
  const Range range = Bounds(order);
  for (std::uint32_t place = range.first; place <= range.last; ++place)
    if (Shows(RecordAt(order, place))) return true;
  return false;
}

// ---- Movement ----

void Cursor::Stand(std::uint32_t record) {
  if (pending_ && !pending_->is_new && pending_->number != record) pending_.reset();
  record_ = record;
  bof_ = eof_ = false;
}

void Cursor::StandOutside(bool before, bool behind) {
  Stand(0);
  bof_ = before;
  eof_ = behind;
}

std::uint32_t Cursor::CurrentRecord() const {
  if (record_ == 0) throw EngineError(kAdsNoCurrentRecord, "There is no current record.");
  return record_;
}

void Cursor::GotoTop(OrderView* order) {
  const Range range = Bounds(order);
  if (!FindShown(order, range.first, range, 1)) StandOutside(true, true);
}

void Cursor::GotoBottom(OrderView* order) {
  const Range range = Bounds(order);
  if (!FindShown(order, range.last, range, -1)) StandOutside(true, true);
}

void Cursor::GotoBof(OrderView* order) { StandOutside(true, !AnyShown(order)); }

void Cursor::Skip(OrderView* order, std::int64_t count) {
  if (count == 0 || (count > 0 && eof_) || (count < 0 && bof_)) return;
  const Range range = Bounds(order);
  std::uint32_t previous = range.last, next = range.first;
  if (record_ != 0) {
    const std::uint32_t here = order ? order->order.PlaceOf(record_) : record_;
    // A record that the order does not hold lies between two that it does.
    previous = here ? here - 1 : order->order.CountBeforeRecord(Context());
    next = here ? here + 1 : previous + 1;
  }
  const int step = count > 0 ? 1 : -1;
  std::uint32_t place = count > 0 ? std::max(next, range.first) : std::min(previous, range.last);
  for (; count != 0; count -= step) {
    if (!FindShown(order, place, range, step)) {
      const bool any = AnyShown(order);
      return StandOutside(step < 0 || !any, step > 0 || !any);
    }
    place = (order ? order->order.PlaceOf(record_) : record_) + static_cast<std::uint32_t>(step);
  }
}

void Cursor::GotoRecord(std::uint32_t record) {
  const bool waiting = pending_ && pending_->is_new && pending_->number == record;
  if (record == 0 || (record > table_->Count() && !waiting))
    throw EngineError(kAdsRecordUnreachable,
                      "The table \"" + table_->Name() + "\" has no record " + std::to_string(record) + ".");
  Stand(record);
}

void Cursor::Refresh() {
  if (pending_ && !pending_->is_new) pending_.reset();
  table_->Refresh();
  if (record_ > table_->Count() && !PendingHere()) StandOutside(table_->Count() == 0, true);
}

double Cursor::Share(OrderView* order) {
  const Range range = Bounds(order);
  const std::uint32_t place = order && record_ ? order->order.PlaceOf(record_) : record_;
  if (place < range.first || place > range.last)
    throw EngineError(kAdsNoRelativePosition, "There is no current record in this order.");
  const double count = range.last - range.first + 1, position = place - range.first + 1;
  // Times the count it must give the position again, not a hair less.
  const double share = position / count;
  return count * share < position ? std::nextafter(share, 2) : share;
}

void Cursor::GotoShare(OrderView* order, double position) {
  const Range range = Bounds(order);
  const double count = range.last + 1.0 - range.first;
  if (count < 1) return StandOutside(true, true);
  const double wanted = std::clamp(std::ceil(position * count - 1e-6), 1.0, count);
  const std::uint32_t place = range.first + static_cast<std::uint32_t>(wanted) - 1;
  if (!FindShown(order, place, range, 1) && !FindShown(order, place, range, -1)) StandOutside(true, true);
}

bool Cursor::Seek(OrderView& order, std::string_view key, bool soft) {
  const Range range = Bounds(&order);
  const std::uint32_t place = std::max(order.order.CountBefore(key, false) + 1, range.first);
  const std::uint32_t last = std::min(order.order.CountBefore(key, true), range.last);
  if (FindShown(&order, place, {range.first, last}, 1)) return true;
  if (!soft || !FindShown(&order, std::max(place, last + 1), range, 1)) StandOutside(!AnyShown(&order), true);
  return false;
}

bool Cursor::IsVisible(OrderView* order) {
  const std::uint32_t record = CurrentRecord();
  if (PendingHere() && pending_->is_new) return true;
  if (!Shows(record)) return false;
  if (!order) return true;
  const std::uint32_t place = order->order.PlaceOf(record);
  const Range range = Bounds(order);
  return place >= range.first && place <= range.last && place != 0;
}

// ---- Counts ----

const Cursor::Ranks& Cursor::ShownRanks(OrderView* order) {
  if (ranks_ && ranks_->order == order && ranks_->table_version == table_->Version() &&
      ranks_->view_version == view_version_ && ranks_->deleted_shown == g_deleted_shown)
    return *ranks_;
  auto ranks = std::make_unique<Ranks>();
  ranks->order = order;
  ranks->table_version = table_->Version();
  ranks->view_version = view_version_;
  ranks->deleted_shown = g_deleted_shown;
  const Range range = Bounds(order);
  ranks->shown.resize(range.last / 64 + 1);
  for (std::uint32_t place = range.first; place <= range.last; ++place)
    if (Shows(RecordAt(order, place))) ranks->shown[place / 64] |= std::uint64_t{1} << (place % 64);
  for (const std::uint64_t group : ranks->shown) {
    ranks->before.push_back(ranks->count);
    ranks->count += static_cast<std::uint32_t>(__builtin_popcountll(group));
  }
  ranks_ = std::move(ranks);
  return *ranks_;
}

std::uint32_t Cursor::CountRecords(OrderView* order, int mode) {
  switch (mode & 3) {
    case kAdsRespectFilters: return ShownRanks(order).count;
    case kAdsRespectScopes: {
      const Range range = Bounds(order);
      return range.last + 1 - std::min(range.first, range.last + 1);
    }
    default: return order ? order->order.Count() : table_->Count();
  }
}

std::uint32_t Cursor::PlaceOfCurrent(OrderView* order, int mode) {
  const std::uint32_t record = CurrentRecord();
  const std::uint32_t place = order ? order->order.PlaceOf(record) : record;
  if ((mode & 3) == kAdsRespectFilters) return ShownRanks(order).RankOf(place);
  if ((mode & 3) != kAdsRespectScopes) return place;
  const Range range = Bounds(order);
  return place < range.first || place > range.last ? 0 : place - range.first + 1;
}

// ---- Filter and expressions ----

void Cursor::SetFilter(std::string_view expression) {
  auto filter = std::make_unique<Expression>(expression, table_->Layout());
  if (filter->Kind() != kAdsLogical)
    throw EngineError(kAdsBadExpression, "The filter " + filter->Text() + " is neither true nor false.");
  filter_ = std::move(filter);
  ViewChanged();
}

bool Cursor::ClearFilter() {
  ViewChanged();
  return std::exchange(filter_, nullptr) != nullptr;
}

void Cursor::SetExact(bool exact) {
  context_.exact = exact;
  ViewChanged();
}

const Expression& Cursor::Parsed(std::string_view expression) {
  if (!parsed_ || parsed_->Text() != expression)
    parsed_ = std::make_unique<Expression>(expression, table_->Layout());
  return *parsed_;
}

EvalContext& Cursor::Context() {
  context_.record = Bytes();
  context_.number = record_;
  return context_;
}

// ---- Orders ----

std::vector<OrderView*> Cursor::Orders() {
  std::vector<OrderView*> orders;
  for (const TAdsHandle handle : order_handles_) orders.push_back(&Resolve<OrderView>(handle));
  std::stable_sort(orders.begin(), orders.end(),
                   [](const OrderView* a, const OrderView* b) { return a->wanted && !b->wanted; });
  return orders;
}

OrderView& Cursor::AddOrder(std::shared_ptr<IndexFile> file, Order& order, bool wanted) {
  for (const TAdsHandle handle : order_handles_) {
    OrderView& view = Resolve<OrderView>(handle);
    if (&view.order != &order) continue;
    view.wanted = view.wanted || wanted;
    return view;
  }
  const TAdsHandle handle = Handles().Add(std::make_unique<OrderView>(*this, std::move(file), order));
  order_handles_.push_back(handle);
  OrderView& view = Resolve<OrderView>(handle);
  view.wanted = wanted;
  return view;
}

void Cursor::AddOrders(const std::shared_ptr<IndexFile>& file, bool wanted) {
  for (const auto& order : file->Orders()) AddOrder(file, *order, wanted);
}

void Cursor::CloseFile(const IndexFile* file) {
  ViewChanged();
  std::erase_if(order_handles_, [&](TAdsHandle handle) {
    OrderView& view = Resolve<OrderView>(handle);
    if (file && view.file.get() != file) return false;
    if (view.file == table_->OwnIndex()) {  // follows its table as long as that is open
      view.wanted = false;
      view.top.reset();
      view.bottom.reset();
      return false;
    }
    Handles().Close(handle);
    return true;
  });
}

}  // namespace quillbox
