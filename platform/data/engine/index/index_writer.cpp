#include "platform/data/engine/index/index_writer.h"

#include <algorithm>
#include <unordered_map>

#include "platform/base/byte_order.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

IndexWriter::IndexWriter(TStream& out, bool compound) : out_(out), compound_(compound) {
  if (compound_) {
    const OrderHeaderBytes header = DirectoryHeader(0);
    Write(header.data(), header.size());
  }
}

void IndexWriter::Write(const char* bytes, std::size_t count) {
  if (std::uint64_t{end_} + count > kNoPage)
    throw EngineError(kAdsFileError, "The index would be larger than 4 GB.");
  out_.WriteBuffer(bytes, static_cast<std::int64_t>(count));
  end_ += static_cast<std::uint32_t>(count);
}

void IndexWriter::PatchRoot(std::uint32_t root) {
  char bytes[4];
  StoreLittle(bytes, root);
  out_.Seek(header_, SeekFrom::Beginning);
  out_.WriteBuffer(bytes, sizeof bytes);
  out_.Seek(end_, SeekFrom::Beginning);
}

void IndexWriter::StartOrder(const std::string& tag, const OrderHeaderBytes& header) {
  header_ = end_;
  tags_.emplace_back(tag, header_);
  Write(header.data(), header.size());
}

void IndexWriter::Begin(const OrderDefinition& definition, const KeyFormat& format, std::uint32_t largest_record) {
  StartOrder(definition.tag, definition.Write(compound_));
  StartPages(format, largest_record);
}

void IndexWriter::End() { PatchRoot(EndPages()); }

void IndexWriter::StartPages(const KeyFormat& format, std::uint32_t largest_record) {
  format_ = format;
  leaf_.emplace(format, largest_record);
  left_ = kNoPage;
  bounds_.clear();
}

void IndexWriter::Add(std::string_view key, std::uint32_t record) {
  if (!leaf_->Add(key, record)) {
    WriteLeaf(false);
    leaf_->Add(key, record);
  }
  last_key_ = key;
  last_record_ = record;
}

void IndexWriter::WriteLeaf(bool last) {
  IndexPageBytes page;
  const std::uint32_t place = end_;
  leaf_->Finish(last && bounds_.empty(), left_, last ? kNoPage : place + kIndexPage, page.data());
  bounds_.push_back({last_key_, last_record_, place});
  left_ = place;
  Write(page.data(), page.size());
}

// Writes the branches above the leaves, level by level, up to a single page.
std::uint32_t IndexWriter::EndPages() {
  WriteLeaf(true);
  while (bounds_.size() > 1) {
    const std::vector<Bound> below = std::move(bounds_);
    bounds_.clear();
    const std::size_t room = (kIndexPage - 12) / (static_cast<std::size_t>(format_.length) + 8);
    for (std::size_t i = 0; i < below.size();) {
      IndexPage branch;
      branch.leaf = false;
      branch.root = below.size() <= room;
      for (; i < below.size() && branch.Count() < room; ++i)
        branch.Insert(branch.Count(), below[i].key, below[i].record, below[i].page);
      if (!bounds_.empty()) branch.left = bounds_.back().page;
      if (i < below.size()) branch.right = end_ + kIndexPage;
      bounds_.push_back({below[i - 1].key, below[i - 1].record, end_});
      IndexPageBytes page;
      PackPage(branch, format_, page.data());
      Write(page.data(), page.size());
    }
  }
  return bounds_[0].page;
}

void IndexWriter::Copy(const std::string& tag, OrderHeaderBytes header, PageStore& pages, std::uint32_t root,
                       int key_length) {
  // Where each page goes; a branch gives the places of the pages below it.
  const std::size_t entry = static_cast<std::size_t>(key_length) + 8;
  std::vector<std::uint32_t> order{root};
  std::unordered_map<std::uint32_t, std::uint32_t> moved{{root, 0}};
  for (std::size_t i = 0; i < order.size(); ++i) {
    const char* const page = pages.Page(order[i]);
    const PageLinks links = ReadLinks(page);
    if (links.leaf) continue;
    if (12 + links.count * entry > kIndexPage) pages.Damaged();
    for (std::size_t k = 1; k <= links.count; ++k) {
      const std::uint32_t child = LoadBig32(page + 12 + k * entry - 4);
      if (!moved.emplace(child, static_cast<std::uint32_t>(order.size()) * kIndexPage).second) pages.Damaged();
      order.push_back(child);
    }
  }
  StartOrder(tag, header);
  const std::uint32_t start = end_;
  const auto place = [&](std::uint32_t old) {
    if (old == kNoPage) return kNoPage;
    const auto found = moved.find(old);
    if (found == moved.end()) pages.Damaged();
    return start + found->second;
  };
  for (const std::uint32_t old : order) {
    IndexPageBytes page;
    std::copy_n(pages.Page(old), kIndexPage, page.data());
    const PageLinks links = ReadLinks(page.data());
    StoreLittle(page.data() + 4, place(links.left));
    StoreLittle(page.data() + 8, place(links.right));
    for (std::size_t k = 1; !links.leaf && k <= links.count; ++k) {
      char* const child = page.data() + 12 + k * entry - 4;
      StoreBig32(child, place(LoadBig32(child)));
    }
    Write(page.data(), page.size());
  }
  PatchRoot(start);
}

void IndexWriter::Finish() {
  if (!compound_) return;
  std::sort(tags_.begin(), tags_.end());
  header_ = 0;
  StartPages({kLongestTag, ' '}, tags_.empty() ? 0 : end_);
  for (auto& [tag, place] : tags_) {
    tag.resize(kLongestTag, ' ');
    Add(tag, place);
  }
  PatchRoot(EndPages());
}

}  // namespace quillbox
