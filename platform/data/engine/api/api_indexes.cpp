#include <algorithm>

#include "platform/base/files.h"
#include "platform/data/engine/api/api_call.h"

namespace quillbox {

namespace {

template <class Work>
std::uint32_t WithOrder(TAdsHandle order, Work&& work) {
  return Call([&] { work(Resolve<OrderView>(order)); });
}

// A bare name lies beside its table.
std::string IndexName(Cursor& cursor, std::string_view file, bool compound) {
  std::string name(file);
  if (name.empty()) return cursor.Data().OwnIndexName();
  if (ExtractFilePath(name).empty()) name = JoinPath(ExtractFileDir(cursor.Data().Name()), name);
  return ExtractFileExt(name).empty() ? name + (compound ? ".CDX" : ".IDX") : name;
}

bool IsCompoundName(const std::string& name) { return UpperCase(ExtractFileExt(name)) == ".CDX"; }

OrderView& FindOrder(Cursor& cursor, std::string_view tag) {
  for (OrderView* view : cursor.Orders())
    if (view->file->Find(tag) == &view->order) return *view;
  throw EngineError(kAdsNoSuchIndex,
                    "The table \"" + cursor.Data().Name() + "\" has no index \"" + std::string(tag) + "\".");
}

// In ascending order. The cursor ends where it stood.
std::vector<std::uint32_t> RecordsWhile(const OrderTarget& target, std::string_view text) {
  Cursor& cursor = target.cursor;
  const Expression condition(text, cursor.Data().Layout());
  if (condition.Kind() != kAdsLogical)
    throw EngineError(kAdsBadExpression, "The condition " + condition.Text() + " is neither true nor false.");
  std::vector<std::uint32_t> records;
  for (; cursor.Record() != 0 && condition.Test(cursor.Context()); cursor.Skip(target.view, 1))
    records.push_back(cursor.Record());
  if (!records.empty()) cursor.GotoRecord(records.front());
  std::sort(records.begin(), records.end());
  return records;
}

std::string ScopeKey(OrderView& view, std::string_view key, int key_type) {
  return key_type == kAdsStringKey ? view.order.Keys().FromText(key) : std::string(key);
}

std::optional<std::string>& ScopeSide(OrderView& view, int which) {
  if (which != kAdsTop && which != kAdsBottom)
    throw EngineError(kAdsBadArgument, "A scope has a top and a bottom.");
  return which == kAdsTop ? view.top : view.bottom;
}

}  // namespace

std::uint32_t AdsOpenIndex(TAdsHandle table, std::string_view file, std::vector<TAdsHandle>& orders) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    std::string name = IndexName(cursor, file, true);
    if (!FileExists(name) && ExtractFileExt(file).empty()) name = ChangeFileExt(name, ".IDX");
    const std::shared_ptr<IndexFile> index = cursor.Data().OpenIndex(name);
    cursor.AddOrders(index, true);
    orders.clear();
    for (const OrderView* view : cursor.Orders())
      if (view->file == index) orders.push_back(view->Handle());
  });
}

std::uint32_t AdsCloseIndex(TAdsHandle order) {
  return WithOrder(order, [](OrderView& view) { view.cursor.CloseFile(view.file.get()); });
}

std::uint32_t AdsCloseAllIndexes(TAdsHandle table) {
  return Call([&] { Resolve<Cursor>(table).CloseFile(nullptr); });
}

std::uint32_t AdsCreateIndex61(TAdsHandle table, std::string_view file, std::string_view tag, std::string_view key,
                               std::string_view condition, std::string_view while_condition, std::uint32_t options,
                               int, TAdsHandle* order) {
  return Call([&] {
    const OrderTarget target = ResolveOrder(table);
    Cursor& cursor = target.cursor;
    OrderDefinition definition;
    definition.tag = tag;
    definition.key = key;
    definition.condition = condition;
    definition.unique = options & kAdsUnique;
    definition.custom = (options & kAdsCustom) || !while_condition.empty();
    if (!while_condition.empty()) definition.first_records = RecordsWhile(target, while_condition);
    definition.descending = options & kAdsDescending;
    const std::string name = IndexName(cursor, file, options & kAdsCompound);
    const bool compound = (options & kAdsCompound) || IsCompoundName(name);
    const std::shared_ptr<IndexFile> index = cursor.Data().IndexForNewOrder(name, compound);
    Order& created = index->Create(definition);
    OrderView& view = cursor.AddOrder(index, created, true);
    view.top.reset();
    view.bottom.reset();
    cursor.AddOrders(index, false);  // its neighbours follow the table too
    cursor.ViewChanged();
    if (order) *order = view.Handle();
  });
}

std::uint32_t AdsReindex61(TAdsHandle table, int) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    std::vector<IndexFile*> done;
    for (const OrderView* view : cursor.Orders()) {
      if (std::find(done.begin(), done.end(), view->file.get()) != done.end()) continue;
      done.push_back(view->file.get());
      view->file->Rebuild();
    }
  });
}

std::uint32_t AdsGetNumIndexes(TAdsHandle table, int& count) {
  return Call([&] { count = static_cast<int>(Resolve<Cursor>(table).Orders().size()); });
}

std::uint32_t AdsGetAllIndexes(TAdsHandle table, std::vector<TAdsHandle>& orders) {
  return Call([&] {
    orders.clear();
    for (const OrderView* view : Resolve<Cursor>(table).Orders()) orders.push_back(view->Handle());
  });
}

std::uint32_t AdsGetIndexHandle(TAdsHandle table, std::string_view tag, TAdsHandle& order) {
  return Call([&] { order = FindOrder(Resolve<Cursor>(table), tag).Handle(); });
}

std::uint32_t AdsGetIndexHandleByOrder(TAdsHandle table, int number, TAdsHandle& order) {
  return Call([&] {
    const std::vector<OrderView*> orders = Resolve<Cursor>(table).Orders();
    if (number < 1 || number > static_cast<int>(orders.size()))
      throw EngineError(kAdsNoSuchIndex, "The table has no index number " + std::to_string(number) + ".");
    order = orders[static_cast<std::size_t>(number) - 1]->Handle();
  });
}

std::uint32_t AdsGetIndexName(TAdsHandle order, std::string& tag) {
  return WithOrder(order, [&](OrderView& view) { tag = view.order.Definition().tag; });
}

std::uint32_t AdsGetIndexFilename(TAdsHandle order, int option, std::string& name) {
  return WithOrder(order, [&](OrderView& view) {
    const std::string file = ExtractFileName(view.file->Name());
    name = option == 1 ? view.file->Name() : option == 2 ? file : ChangeFileExt(file, "");
  });
}

std::uint32_t AdsGetIndexCondition(TAdsHandle order, std::string& condition) {
  return WithOrder(order, [&](OrderView& view) { condition = view.order.Definition().condition; });
}

std::uint32_t AdsGetIndexPageSize(TAdsHandle order, int& size) {
  return WithOrder(order, [&](OrderView&) { size = kIndexPage; });
}

std::uint32_t AdsGetIndexFlags(TAdsHandle order, std::uint32_t& flags) {
  return WithOrder(order, [&](OrderView& view) {
    const OrderDefinition& definition = view.order.Definition();
    flags = (definition.unique ? kAdsUnique : 0) | (IsCompoundName(view.file->Name()) ? kAdsCompound : 0) |
            (definition.custom ? kAdsCustom : 0) | (definition.descending ? kAdsDescending : 0);
  });
}

std::uint32_t AdsIsIndexUnique(TAdsHandle order, bool& unique) {
  return WithOrder(order, [&](OrderView& view) { unique = view.order.Definition().unique; });
}

std::uint32_t AdsIsIndexDescending(TAdsHandle order, bool& descending) {
  return WithOrder(order, [&](OrderView& view) { descending = view.order.Definition().descending; });
}

std::uint32_t AdsIsIndexCustom(TAdsHandle order, bool& custom) {
  return WithOrder(order, [&](OrderView& view) { custom = view.order.Definition().custom; });
}

std::uint32_t AdsGetNumSegments(TAdsHandle order, int& count) {
  return WithOrder(order, [&](OrderView& view) { count = static_cast<int>(view.order.PlainFields().size()); });
}

std::uint32_t AdsGetSegmentFieldname(TAdsHandle order, int index, std::string& name) {
  return WithOrder(order, [&](OrderView& view) {
    const std::vector<int> fields = view.order.PlainFields();
    if (index < 0 || index >= static_cast<int>(fields.size()))
      throw EngineError(kAdsNoSuchField, "The index has no field number " + std::to_string(index) + ".");
    name =
        view.cursor.Data().Layout().fields[static_cast<std::size_t>(fields[static_cast<std::size_t>(index)])].name;
  });
}

std::uint32_t AdsAddCustomKey(TAdsHandle order) {
  return WithOrder(order, [](OrderView& view) { view.order.AddKey(view.cursor.CurrentRecord()); });
}

std::uint32_t AdsGetKeyLength(TAdsHandle order, int& length) {
  return WithOrder(order, [&](OrderView& view) { length = view.order.Definition().key_length; });
}

std::uint32_t AdsStepIndexKey(TAdsHandle order, std::string& key, int step) {
  return WithOrder(order, [&](OrderView&) {
    // The neighbour of a key as a number of many digits.
    std::string next = key;
    for (std::size_t i = next.size(); i-- > 0;) {
      next[i] = static_cast<char>(next[i] + (step < 0 ? -1 : 1));
      if (static_cast<unsigned char>(next[i]) != (step < 0 ? 0xFF : 0x00)) break;
    }
    key = next;
  });
}

std::uint32_t AdsSeek(TAdsHandle order, std::string_view key, int key_type, bool soft, bool& found) {
  return WithOrder(order,
                   [&](OrderView& view) { found = view.cursor.Seek(view, ScopeKey(view, key, key_type), soft); });
}

std::uint32_t AdsSetScope(TAdsHandle order, int which, std::string_view key, int key_type) {
  return WithOrder(order, [&](OrderView& view) {
    ScopeSide(view, which) = ScopeKey(view, key, key_type);
    view.cursor.ViewChanged();
  });
}

std::uint32_t AdsGetScope(TAdsHandle order, int which, std::string& key) {
  return WithOrder(order, [&](OrderView& view) {
    const std::optional<std::string>& side = ScopeSide(view, which);
    if (!side) throw EngineError(kAdsNoScope, "No scope is set.");
    key = *side;
  });
}

std::uint32_t AdsClearScope(TAdsHandle order, int which) {
  return WithOrder(order, [&](OrderView& view) {
    std::optional<std::string>& side = ScopeSide(view, which);
    if (!side) throw EngineError(kAdsNoScope, "No scope is set.");
    side.reset();
    view.cursor.ViewChanged();
  });
}

std::uint32_t AdsClearAllScopes(TAdsHandle table) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    for (OrderView* view : cursor.Orders()) {
      view->top.reset();
      view->bottom.reset();
    }
    cursor.ViewChanged();
  });
}

}  // namespace quillbox
