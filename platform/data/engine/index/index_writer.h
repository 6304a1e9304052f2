#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/base/streams.h"
#include "platform/data/engine/index/key_tree.h"
#include "platform/data/engine/index/order_definition.h"

namespace quillbox {

// Writes an index file from its first byte to its last: the orders one after the
// other, their pages full and side by side.
class IndexWriter {
 public:
  IndexWriter(TStream& out, bool compound);

  // Begin, then every key in ascending order, then End.
  void Begin(const OrderDefinition& definition, const KeyFormat& format, std::uint32_t largest_record);
  void Add(std::string_view key, std::uint32_t record);
  void End();

  // An order of another file as it is, whatever its keys mean.
  void Copy(const std::string& tag, OrderHeaderBytes header, PageStore& pages, std::uint32_t root, int key_length);

  void Finish();  // the list of the orders

 private:
  struct Bound {  // the last entry of a page
    std::string key;
    std::uint32_t record, page;
  };
  void StartOrder(const std::string& tag, const OrderHeaderBytes& header);
  void Write(const char* bytes, std::size_t count);
  void PatchRoot(std::uint32_t root);
  void StartPages(const KeyFormat& format, std::uint32_t largest_record);
  void WriteLeaf(bool last);
  std::uint32_t EndPages();

  TStream& out_;
  bool compound_;
  std::uint32_t end_ = 0;
  std::uint32_t header_ = 0;                                 // of the order that is being written
  std::vector<std::pair<std::string, std::uint32_t>> tags_;  // and the places of their headers

  KeyFormat format_;
  std::optional<LeafPacker> leaf_;
  std::uint32_t left_ = kNoPage;
  std::vector<Bound> bounds_;
  std::string last_key_;
  std::uint32_t last_record_ = 0;
};

}  // namespace quillbox
