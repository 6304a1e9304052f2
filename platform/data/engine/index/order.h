#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/expression/expression.h"
#include "platform/data/engine/index/key_maker.h"
#include "platform/data/engine/index/key_tree.h"
#include "platform/data/engine/index/order_definition.h"
#include "platform/data/engine/index/record_sequence.h"

namespace quillbox {

class IndexFile;
class Table;

// What a change of one record means for one order.
struct KeyChange {
  class Order* order = nullptr;
  bool leaves = false, enters = false;
  std::string old_key, new_key;
};

// One sequence of a table's records, kept in an index file.
class Order {
 public:
  Order(Table& table, IndexFile& file, OrderDefinition definition);

  const OrderDefinition& Definition() const { return definition_; }
  IndexFile& File() { return file_; }
  std::vector<int> PlainFields() const;

  // Places count from 1 in the direction of the order; 0 is none.
  std::uint32_t Count() { return Sequence().Count(); }
  std::uint32_t At(std::uint32_t place) { return Sequence().At(Turned(place)); }
  std::uint32_t PlaceOf(std::uint32_t record) {
    const std::uint32_t place = Sequence().PlaceOf(record);
    return place ? Turned(place) : 0;
  }
  // How many records stand before the first whose key is not before `key`; with
  // `behind`, before the first whose key comes after it. A short key stands for all
  // keys that begin with it.
  std::uint32_t CountBefore(std::string_view key, bool behind);
  // Where a record would stand that is not in the order.
  std::uint32_t CountBeforeRecord(EvalContext& record);

  KeyMaker& Keys();  // raises kAdsUnsupported when the key cannot be computed here

  // --- changes, by the table ---
  // `old_record` or `new_record` may be null: a new record, one that goes.
  void Plan(std::uint32_t number, const char* old_record, const char* new_record, std::vector<KeyChange>& changes);
  void Apply(const KeyChange& change, std::uint32_t number);
  void AddKey(std::uint32_t number);  // to a custom order

  // --- for the index file ---
  void Attach(PageStore& pages, OrderDefinition definition);
  KeyTree& Tree() { return *tree_; }
  bool CanRebuild();
  void Renewed() {  // its keys come from the table as it is
    sequence_.reset();
    checked_ = true;
    foreign_keys_ = false;
  }

 private:
  RecordSequence& Sequence();
  void Ready();
  std::uint32_t Turned(std::uint32_t place) { return definition_.descending ? Count() + 1 - place : place; }
  bool FitsTable(const std::vector<std::uint32_t>& records);
  bool MayHaveForeignKeys() const;
  bool IgnoresChange(const char* old_record, const char* new_record) const;
  bool Admits(EvalContext& record) const { return !condition_ || condition_->Test(record); }
  bool HasOtherWithKey(std::string_view key, std::uint32_t number);
  std::uint32_t Before(std::string_view key, std::uint32_t record);

  Table& table_;
  IndexFile& file_;
  OrderDefinition definition_;
  std::unique_ptr<KeyMaker> keys_;  // null when the expression is beyond this program
  std::unique_ptr<Expression> condition_;
  std::optional<KeyTree> tree_;
  std::optional<RecordSequence> sequence_;  // read when somebody asks
  bool foreign_keys_ = false;               // made in a way that this program does not know
  bool checked_ = false;                    // that it belongs to the table
  bool asked_ = false;                      // for a place, since the last change
};

}  // namespace quillbox
