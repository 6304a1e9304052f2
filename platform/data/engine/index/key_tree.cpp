#include "platform/data/engine/index/key_tree.h"

#include <algorithm>
#include <cstring>

#include "platform/base/byte_order.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {
constexpr std::size_t kDeepest = 48;  // two entries a page would be enough for every record there can be
}

void PageStore::Damaged() const {
  throw EngineError(kAdsFileDamaged, "The index file \"" + file_.Name() + "\" is damaged. Create the index again.");
}

const char* PageStore::Page(std::uint32_t offset) {
  if (offset % kIndexPage != 0 || std::uint64_t{offset} + kIndexPage > size_) Damaged();
  const std::size_t chunk = offset / kChunk;
  if (chunk >= chunks_.size()) chunks_.resize(size_ / kChunk + 1);
  if (!chunks_[chunk]) {
    chunks_[chunk] = std::make_unique<char[]>(kChunk);
    file_.ReadSome(chunk * kChunk, chunks_[chunk].get(), kChunk);
  }
  return chunks_[chunk].get() + offset % kChunk;
}

void PageStore::Write(std::uint32_t offset, const char* bytes) {
  char* const place = const_cast<char*>(Page(offset));
  file_.Write(offset, bytes, kIndexPage);
  std::memcpy(place, bytes, kIndexPage);
}

std::uint32_t PageStore::NewPage() {
  const std::uint64_t offset = (size_ + kIndexPage - 1) / kIndexPage * kIndexPage;
  if (offset + kIndexPage > kNoPage)
    throw EngineError(kAdsFileError, "The index file \"" + file_.Name() + "\" is full.");
  size_ = offset + kIndexPage;
  return static_cast<std::uint32_t>(offset);
}

IndexPage KeyTree::Load(std::uint32_t offset) const {
  IndexPage page;
  if (!UnpackPage(store_->Page(offset), format_, page)) store_->Damaged();
  return page;
}

std::size_t KeyTree::Place(const IndexPage& page, std::string_view key, std::uint32_t record) const {
  std::size_t from = 0, to = page.Count();
  while (from < to) {
    const std::size_t middle = (from + to) / 2;
    const int order = std::memcmp(page.Key(middle, format_.length).data(), key.data(), key.size());
    if (order < 0 || (order == 0 && page.records[middle] < record))
      from = middle + 1;
    else
      to = middle;
  }
  return from;
}

std::uint32_t KeyTree::Descend(std::string_view key, std::uint32_t record, std::vector<Step>& path,
                               IndexPage& leaf) const {
  std::uint32_t offset = root_;
  while (true) {
    leaf = Load(offset);
    if (leaf.leaf) return offset;
    if (path.size() >= kDeepest) store_->Damaged();
    const std::size_t index = std::min(Place(leaf, key, record), leaf.Count() - 1);
    path.push_back({offset, index});
    offset = leaf.children[index];
  }
}

KeyTree::Entry KeyTree::Find(std::string_view key, std::uint32_t record) const {
  key = key.substr(0, static_cast<std::size_t>(format_.length));
  std::vector<Step> path;
  IndexPage leaf;
  Descend(key, record, path, leaf);
  std::size_t place = Place(leaf, key, record);
  for (std::size_t pages = 0; place == leaf.Count(); ++pages) {
    if (leaf.right == kNoPage) return {};
    if (pages > store_->PageCount()) store_->Damaged();
    leaf = Load(leaf.right);
    place = 0;
  }
  return {std::string(leaf.Key(place, format_.length)), leaf.records[place]};
}

bool KeyTree::Insert(std::string_view key, std::uint32_t record, std::uint32_t& before) {
  std::vector<Step> path;
  IndexPage leaf;
  const std::uint32_t offset = Descend(key, record, path, leaf);
  const std::size_t place = Place(leaf, key, record);
  if (place < leaf.Count() && leaf.records[place] == record && leaf.Key(place, format_.length) == key) return false;
  before = place > 0 ? leaf.records[place - 1] : LastRecordOf(leaf.left);
  leaf.Insert(place, key, record);
  Save(offset, leaf, path);
  return true;
}

std::uint32_t KeyTree::LastRecordOf(std::uint32_t offset) const {
  for (std::size_t pages = 0; offset != kNoPage && pages <= store_->PageCount(); ++pages) {
    const IndexPage page = Load(offset);
    if (page.Count() > 0) return page.records.back();
    offset = page.left;
  }
  return 0;
}

bool KeyTree::Remove(std::string_view key, std::uint32_t record) {
  std::vector<Step> path;
  IndexPage leaf;
  const std::uint32_t offset = Descend(key, record, path, leaf);
  const std::size_t place = Place(leaf, key, record);
  if (place == leaf.Count() || leaf.records[place] != record || leaf.Key(place, format_.length) != key)
    return false;
  leaf.Erase(place, format_.length);
  if (leaf.Count() == 0 && !path.empty())
    RemovePage(leaf, path);
  else
    Save(offset, leaf, path);
  return true;
}

IndexPage KeyTree::Slice(const IndexPage& page, std::size_t from, std::size_t to) const {
  const std::size_t length = static_cast<std::size_t>(format_.length);
  IndexPage part;
  part.leaf = page.leaf;
  part.keys = page.keys.substr(from * length, (to - from) * length);
  part.records.assign(page.records.begin() + static_cast<std::ptrdiff_t>(from),
                      page.records.begin() + static_cast<std::ptrdiff_t>(to));
  if (!page.leaf)
    part.children.assign(page.children.begin() + static_cast<std::ptrdiff_t>(from),
                         page.children.begin() + static_cast<std::ptrdiff_t>(to));
  return part;
}

// The page itself, or as many pages as its entries need.
std::vector<IndexPage> KeyTree::Fit(const IndexPage& page) const {
  IndexPageBytes bytes;
  if (PackPage(page, format_, bytes.data())) return {page};
  // Keys that come in ascending order leave full pages behind.
  const std::size_t cut = page.right == kNoPage ? page.Count() - 1 : page.Count() / 2;
  if (cut == 0) store_->Damaged();
  std::vector<IndexPage> parts = Fit(Slice(page, 0, cut));
  for (IndexPage& part : Fit(Slice(page, cut, page.Count()))) parts.push_back(std::move(part));
  parts.front().left = page.left;
  parts.back().right = page.right;
  return parts;
}

void KeyTree::Link(std::uint32_t left, std::uint32_t right) {
  IndexPageBytes bytes;
  if (left != kNoPage) {
    std::memcpy(bytes.data(), store_->Page(left), kIndexPage);
    StoreLittle(bytes.data() + 8, right);
    store_->Write(left, bytes.data());
  }
  if (right != kNoPage) {
    std::memcpy(bytes.data(), store_->Page(right), kIndexPage);
    StoreLittle(bytes.data() + 4, left);
    store_->Write(right, bytes.data());
  }
}

void KeyTree::Save(std::uint32_t offset, const IndexPage& page, std::vector<Step>& path) {
  std::vector<IndexPage> parts = Fit(page);
  std::vector<std::uint32_t> offsets{offset};
  while (offsets.size() < parts.size()) offsets.push_back(store_->NewPage());
  IndexPageBytes bytes;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (i > 0) parts[i].left = offsets[i - 1];
    if (i + 1 < parts.size()) parts[i].right = offsets[i + 1];
    if (!PackPage(parts[i], format_, bytes.data())) store_->Damaged();
    store_->Write(offsets[i], bytes.data());
  }
  if (parts.size() > 1 && page.right != kNoPage) Link(offsets.back(), page.right);

  // The branch above repeats the last entry of each page.
  IndexPage parent;
  std::uint32_t parent_offset;
  std::size_t index = 0;
  if (!path.empty()) {
    parent_offset = path.back().page;
    index = path.back().index;
    path.pop_back();
    parent = Load(parent_offset);
    const bool same = parent.records[index] == page.records.back() &&
                      parent.Key(index, format_.length) == page.Key(page.Count() - 1, format_.length);
    if (same && parts.size() == 1) return;
    parent.Erase(index, format_.length);
  } else if (parts.size() > 1) {
    parent.root = true;
    parent.leaf = false;
    parent_offset = root_ = store_->NewPage();
  } else {
    return;
  }
  for (std::size_t i = 0; i < parts.size(); ++i)
    parent.Insert(index + i, parts[i].Key(parts[i].Count() - 1, format_.length), parts[i].records.back(),
                  offsets[i]);
  const bool new_root = path.empty() && parent_offset == root_;
  Save(parent_offset, parent, path);
  if (new_root && OnRoot) OnRoot(root_);
}

// Takes an empty page out of its row and out of the branch above.
void KeyTree::RemovePage(const IndexPage& page, std::vector<Step>& path) {
  Link(page.left, page.right);
  const Step step = path.back();
  path.pop_back();
  IndexPage parent = Load(step.page);
  parent.Erase(step.index, format_.length);
  if (parent.Count() > 0) return Save(step.page, parent, path);
  if (!path.empty()) return RemovePage(parent, path);
  parent = IndexPage();  // the last key is gone
  parent.root = true;
  Save(step.page, parent, path);
}

std::uint32_t KeyTree::FirstLeaf() const {
  std::uint32_t offset = root_;
  for (std::size_t depth = 0; !ReadLinks(store_->Page(offset)).leaf; ++depth) {
    if (depth > kDeepest) store_->Damaged();
    offset = Load(offset).children[0];
  }
  return offset;
}

void KeyTree::Visit(const std::function<bool(std::string_view key, std::uint32_t record)>& visit) const {
  std::uint32_t next = FirstLeaf();
  for (std::size_t pages = 0; next != kNoPage; ++pages) {
    const IndexPage page = Load(next);
    if (!page.leaf || pages > store_->PageCount()) store_->Damaged();
    for (std::size_t i = 0; i < page.Count(); ++i)
      if (!visit(page.Key(i, format_.length), page.records[i])) return;
    next = page.right;
  }
}

std::vector<std::uint32_t> KeyTree::Records() const {
  std::vector<std::uint32_t> records;
  std::uint32_t next = FirstLeaf();
  for (std::size_t pages = 0; next != kNoPage; ++pages) {
    const char* const bytes = store_->Page(next);
    const PageLinks links = ReadLinks(bytes);
    if (!links.leaf || pages > store_->PageCount() || !ReadLeafRecords(bytes, records)) store_->Damaged();
    next = links.right;
  }
  return records;
}

}  // namespace quillbox
