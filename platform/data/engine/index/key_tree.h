#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/files/disk_file.h"
#include "platform/data/engine/index/index_page.h"

namespace quillbox {

// The pages of an index file, kept in memory once they were read.
class PageStore {
 public:
  explicit PageStore(DiskFile& file) : file_(file), size_(file.Size()) {}
  const char* Page(std::uint32_t offset);  // raises kAdsFileDamaged for a place outside the file
  void Write(std::uint32_t offset, const char* bytes);
  std::uint32_t NewPage();
  std::size_t PageCount() const { return static_cast<std::size_t>(size_ / kIndexPage); }
  const std::string& FileName() const { return file_.Name(); }
  [[noreturn]] void Damaged() const;

 private:
  static constexpr std::size_t kChunk = 32 * kIndexPage;
  DiskFile& file_;
  std::uint64_t size_;
  std::vector<std::unique_ptr<char[]>> chunks_;
};

// The keys of one order in their sequence: by key, equal keys by record number.
class KeyTree {
 public:
  KeyTree(PageStore& store, std::uint32_t root, KeyFormat format) : store_(&store), root_(root), format_(format) {}

  std::uint32_t Root() const { return root_; }  // changes when the tree grows
  const KeyFormat& Format() const { return format_; }

  // The entry that comes first among those not before (key, record). A short key is
  // compared with as many bytes of the others. Record 0 stands before all equal
  // keys, kBehindEqual after them.
  static constexpr std::uint32_t kBehindEqual = 0xFFFFFFFF;
  struct Entry {
    std::string key;
    std::uint32_t record = 0;  // 0: there is none
  };
  Entry Find(std::string_view key, std::uint32_t record) const;

  // `before`: the record that the new one follows, 0 for none. False when the entry exists.
  bool Insert(std::string_view key, std::uint32_t record, std::uint32_t& before);
  bool Remove(std::string_view key, std::uint32_t record);

  std::vector<std::uint32_t> Records() const;  // every record number in sequence
  void Visit(const std::function<bool(std::string_view key, std::uint32_t record)>& visit) const;  // until false

  // Changes are allowed to move the root; the owner stores it.
  std::function<void(std::uint32_t root)> OnRoot;

 private:
  struct Step {
    std::uint32_t page;
    std::size_t index;
  };
  IndexPage Load(std::uint32_t offset) const;
  std::uint32_t FirstLeaf() const;
  std::uint32_t LastRecordOf(std::uint32_t offset) const;
  std::size_t Place(const IndexPage& page, std::string_view key, std::uint32_t record) const;
  std::uint32_t Descend(std::string_view key, std::uint32_t record, std::vector<Step>& path, IndexPage& leaf) const;
  void Save(std::uint32_t offset, const IndexPage& page, std::vector<Step>& path);
  std::vector<IndexPage> Fit(const IndexPage& page) const;
  IndexPage Slice(const IndexPage& page, std::size_t from, std::size_t to) const;
  void RemovePage(const IndexPage& page, std::vector<Step>& path);
  void Link(std::uint32_t left, std::uint32_t right);

  PageStore* store_;
  std::uint32_t root_;
  KeyFormat format_;
};

}  // namespace quillbox
