#include "platform/data/engine/index/index_file.h"

#include <algorithm>
#include <exception>

#include "platform/base/byte_order.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/engine_progress.h"
#include "platform/data/engine/index/key_sorter.h"
#include "platform/data/engine/table.h"

namespace quillbox {

namespace {

constexpr int kChangingAt = 400;  // in the first header, in a part that nobody uses
constexpr std::string_view kChangingWord = "CHANGING";

bool CanSave(const std::string& name) {
  return FileIsWritable(name) && FileIsWritable(JoinPath(ExtractFileDir(name), "~quillbox.new"));
}

OrderHeaderBytes ReadHeader(const DiskFile& file, std::uint32_t place) {
  OrderHeaderBytes bytes{};  // a missing one stays empty, which describes no order
  file.ReadSome(place, bytes.data(), bytes.size());
  return bytes;
}

std::string TagOfFile(const std::string& name) { return UpperCase(ExtractFileName(ChangeFileExt(name, ""))); }

}  // namespace

IndexFile::IndexFile(Table& table, const std::string& name)
    : table_(table), name_(name), single_tag_(TagOfFile(name)) {
  if (auto unpacked = ReadUnpackedHeader(ReadHeader(DiskFile(name, DiskFile::Mode::Read), 0)))
    StandInFor(std::move(*unpacked));
  else
    Load();
  if (changing_) Rebuild();
  table_.indexes_.push_back(this);
}

IndexFile::IndexFile(Table& table, const std::string& name, bool compound)
    : table_(table), name_(name), compound_(compound) {
  if (compound && FileExists(name)) {
    Load();
    if (!compound_) pages_->Damaged();
  }
  table_.indexes_.push_back(this);
}

IndexFile::~IndexFile() { std::erase(table_.indexes_, this); }

std::vector<OrderDefinition> IndexFile::ReadOrders(const DiskFile& file, PageStore& pages, bool extended_table) {
  std::vector<OrderDefinition> orders;
  const OrderHeaderBytes header = ReadHeader(file, 0);
  if (IsDirectoryHeader(header)) {
    const KeyTree directory(pages, LoadLittle<std::uint32_t>(header.data()), {kLongestTag, ' '});
    directory.Visit([&](std::string_view tag, std::uint32_t place) {
      OrderDefinition order;
      order.tag = TrimmedRight(tag);
      order.header = place;
      if (!orders.empty() && orders.back().tag >= order.tag) pages.Damaged();
      orders.push_back(std::move(order));
      return true;
    });
    // In the sequence in which they were made.
    std::sort(orders.begin(), orders.end(), [](const auto& a, const auto& b) { return a.header < b.header; });
  } else {
    orders.emplace_back();
  }
  for (OrderDefinition& order : orders)
    if (!order.Read(ReadHeader(file, order.header), extended_table)) pages.Damaged();
  return orders;
}

void IndexFile::Load() {
  auto file = std::make_unique<DiskFile>(name_, DiskFile::Mode::Write);
  auto pages = std::make_unique<PageStore>(*file);
  std::vector<OrderDefinition> found = ReadOrders(*file, *pages, table_.Layout().Extended());
  const OrderHeaderBytes header = ReadHeader(*file, 0);
  changing_ = std::string_view(header.data() + kChangingAt, kChangingWord.size()) == kChangingWord;
  compound_ = IsDirectoryHeader(header);
  for (OrderDefinition& definition : found) {
    if (!compound_) definition.tag = single_tag_;
    // An order that is in use goes on with the new pages.
    auto order = std::find_if(orders_.begin(), orders_.end(), [&](const auto& other) {
      return !compound_ || other->Definition().tag == definition.tag;
    });
    if (order == orders_.end())
      order = orders_.insert(orders_.end(), std::make_unique<Order>(table_, *this, definition));
    (*order)->Attach(*pages, std::move(definition));
  }
  pages_ = std::move(pages);
  file_ = std::move(file);
}

Order* IndexFile::Find(std::string_view tag) const {
  // Files keep 10 characters of a name.
  const std::string_view wanted = compound_ ? tag.substr(0, kLongestTag) : tag;
  for (const auto& order : orders_)
    if (SameText(order->Definition().tag, wanted)) return order.get();
  return nullptr;
}

std::string IndexFile::Target(bool keep_file) {
  if (temporary_ || (!keep_file && table_.Writable() && CanSave(name_))) return name_;
  const std::string folder = TempFileName("index", "");
  ForceDirectories(folder);
  if (file_ && table_.IsOwnIndex(name_)) original_ = name_;
  temporary_ = true;
  return JoinPath(folder, ExtractFileName(name_));
}

Order& IndexFile::Create(const OrderDefinition& definition) {
  OrderDefinition named = definition;
  named.tag = UpperCase(definition.tag);
  if (compound_) named.tag.resize(std::min<std::size_t>(named.tag.size(), kLongestTag));
  if (named.tag.empty()) named.tag = TagOfFile(name_).substr(0, kLongestTag);
  named.Write(compound_);  // refuses what the file cannot hold
  single_tag_ = named.tag;
  Save(&named, changing_, false);
  if (!temporary_) table_.NoteIndexFile(name_);
  return *Find(named.tag);
}

void IndexFile::StandInFor(OrderDefinition unpacked) {
  try {
    const Expression key(unpacked.key, table_.Layout());
  } catch (const EngineError&) {
    if (unpacked.unique) throw;
    unpacked.key = "RECNO()";  // the condition alone says which records belong
  }
  unpacked.tag = single_tag_;
  original_ = name_;
  Save(&unpacked, false, true);
}

void IndexFile::RequireChangeable() const {
  if (original_.empty() && file_->Writable()) return;
  throw EngineError(
      kAdsPermission,
      "The record cannot be written: the index \"" + (original_.empty() ? name_ : original_) +
          "\" could not follow. Make it writable, create it again with the program that made it, or remove it.");
}

void IndexFile::WriteFromTable(IndexWriter& writer, OrderDefinition definition) {
  KeyMaker keys(definition.key, table_.Layout(), definition.key_length);
  std::unique_ptr<Expression> condition;
  if (!definition.condition.empty()) {
    condition = std::make_unique<Expression>(definition.condition, table_.Layout());
    if (condition->Kind() != kAdsLogical)
      throw EngineError(kAdsBadExpression, "The condition " + definition.condition + " is neither true nor false.");
  }
  KeySorter sorter(keys.Format());
  const auto add = [&](std::uint32_t number) {
    TellOfRecord(number, table_.Count());
    EvalContext& record = table_.Look(number);
    if (!condition || condition->Test(record)) sorter.Add(keys.Make(record), number);
  };
  for (const std::uint32_t number : definition.first_records) add(number);
  for (std::uint32_t number = 1; !definition.custom && number <= table_.Count(); ++number) add(number);
  sorter.Sort();
  if (definition.key_length == 0) keys.FitLength(table_.LookAtEmpty(), sorter.LongestKey());
  definition.key_length = keys.Format().length;
  writer.Begin(definition, keys.Format(), table_.Count());
  std::string last;
  sorter.Visit(definition.key_length, [&](std::string_view key, std::uint32_t record) {
    if (definition.unique) {
      if (key == last) return;
      last = key;
    }
    writer.Add(key, record);
  });
  writer.End();
}

bool IndexFile::Replaces(const OrderDefinition* created, const Order& order) const {
  return created && (!compound_ || order.Definition().tag == created->tag);
}

void IndexFile::Save(const OrderDefinition* created, bool rebuild, bool keep_file) {
  const std::string target = Target(keep_file);
  std::vector<bool> renewed;
  for (const auto& order : orders_)
    renewed.push_back(Replaces(created, *order) || (rebuild && order->CanRebuild()));
  std::exception_ptr failure;
  const auto write = [&](TStream& out) {
    try {
      IndexWriter writer(out, compound_);
      for (std::size_t i = 0; i < orders_.size(); ++i) {
        Order& order = *orders_[i];
        const OrderDefinition& definition = order.Definition();
        if (Replaces(created, order)) continue;
        if (renewed[i]) {
          WriteFromTable(writer, definition);
        } else {
          OrderHeaderBytes header = ReadHeader(*file_, definition.header);
          std::fill_n(header.begin() + kChangingAt, kChangingWord.size(), '\0');
          writer.Copy(definition.tag, header, *pages_, order.Tree().Root(), definition.key_length);
        }
      }
      if (created) WriteFromTable(writer, *created);
      writer.Finish();
    } catch (const EngineError&) {
      failure = std::current_exception();
      throw;
    }
  };
  try {
    SaveFile(target, write);
  } catch (...) {
    if (failure) std::rethrow_exception(failure);
    throw;
  }
  name_ = target;
  table_.Touch();
  Load();
  for (std::size_t i = 0; i < orders_.size(); ++i)
    if (i >= renewed.size() || renewed[i]) orders_[i]->Renewed();
}

void IndexFile::SetChanging(bool changing) {
  char word[kChangingWord.size()] = {};
  if (changing) std::copy(kChangingWord.begin(), kChangingWord.end(), word);
  file_->Write(kChangingAt, word, sizeof word);
  changing_ = changing;
}

void IndexFile::StoreRoot(const Order& order, std::uint32_t root) {
  char bytes[4];
  StoreLittle(bytes, root);
  file_->Write(order.Definition().header, bytes, sizeof bytes);
}

}  // namespace quillbox
