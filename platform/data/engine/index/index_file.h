#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/files/disk_file.h"
#include "platform/data/engine/index/index_writer.h"
#include "platform/data/engine/index/key_tree.h"
#include "platform/data/engine/index/order.h"

namespace quillbox {

class Table;

// An index file: a .CDX with several orders or an .IDX with one. As long as it is
// open it follows every change of its table.
class IndexFile : public std::enable_shared_from_this<IndexFile> {
 public:
  // Opens the file. One that a killed program left half changed is made anew. For one of
  // the old, unpacked kind an order with its key and condition is made in the temporary folder.
  IndexFile(Table& table, const std::string& name);
  // For a new order. A compound file may exist already, a single one is replaced.
  IndexFile(Table& table, const std::string& name, bool compound);
  ~IndexFile();
  IndexFile(const IndexFile&) = delete;

  const std::string& Name() const { return name_; }
  const std::vector<std::unique_ptr<Order>>& Orders() const { return orders_; }
  Order* Find(std::string_view tag) const;  // null when there is none

  // Builds an order from the table; one of the same name is replaced, the others stay.
  // A file that cannot be written goes to the temporary folder under the same name.
  Order& Create(const OrderDefinition& definition);
  void Rebuild() { Save(nullptr, true, false); }
  // For keys that do not fit the table. The file is somebody else's and stays as it is: the
  // new keys go to the temporary folder.
  void Refit() { Save(nullptr, true, true); }

  // Raises when a change of keys would not reach the file that other programs rely on.
  void RequireChangeable() const;

  // Notes in the file that its pages are changing, so that a killed program leaves a
  // trace. The note stays after a failure, and the file is made anew at its next use.
  void SetChanging(bool changing);
  bool Changing() const { return changing_; }
  void StoreRoot(const Order& order, std::uint32_t root);

 private:
  void Load();
  void StandInFor(OrderDefinition unpacked);
  static std::vector<OrderDefinition> ReadOrders(const DiskFile& file, PageStore& pages, bool extended_table);
  void Save(const OrderDefinition* created, bool rebuild, bool keep_file);
  bool Replaces(const OrderDefinition* created, const Order& order) const;
  void WriteFromTable(IndexWriter& writer, OrderDefinition definition);
  std::string Target(bool keep_file);

  Table& table_;
  std::string name_;
  std::string original_;    // that this one stands in for, and that a change would leave stale
  std::string single_tag_;  // single files do not keep the name of their order
  bool compound_ = false;
  bool changing_ = false;
  bool temporary_ = false;          // lies in the temporary folder
  std::unique_ptr<DiskFile> file_;  // null until the first order is written
  std::unique_ptr<PageStore> pages_;
  std::vector<std::unique_ptr<Order>> orders_;
};

}  // namespace quillbox
