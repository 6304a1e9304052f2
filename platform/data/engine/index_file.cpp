#include "platform/data/engine/index_file.h"

#include <algorithm>
#include <exception>

#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/data/engine/byte_order.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/key_sorter.h"
#include "platform/data/engine/table.h"

namespace quillbox {

namespace {

constexpr int kChangingAt = 400;  // in the first header, in a part that nobody uses
constexpr std::string_view kChangingWord = "CHANGING";

bool CanSave(const std::string& name) {
  return FileIsWritable(name) && FileIsWritable(JoinPath(ExtractFileDir(name), "~quillbox.new"));
}

std::string TagOfFile(const std::string& name) { return UpperCase(ExtractFileName(ChangeFileExt(name, ""))); }

}  // namespace

IndexFile::IndexFile(Table& table, const std::string& name)
    : table_(table), name_(name), single_tag_(TagOfFile(name)) {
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

OrderHeaderBytes IndexFile::ReadHeader(std::uint32_t place) const {
  OrderHeaderBytes bytes{};
  file_->Read(place, bytes.data(), bytes.size());
  return bytes;
}

void IndexFile::Load() {
  auto file = std::make_unique<DiskFile>(name_, DiskFile::Mode::Write);
  pages_ = std::make_unique<PageStore>(*file);
  file_ = std::move(file);
  const OrderHeaderBytes header = ReadHeader(0);
  changing_ = std::string_view(header.data() + kChangingAt, kChangingWord.size()) == kChangingWord;
  compound_ = IsDirectoryHeader(header);
  headers_.assign(orders_.size(), 0);
  if (!compound_) return Attach(single_tag_, 0);

  std::vector<std::pair<std::string, std::uint32_t>> tags;
  const KeyTree directory(*pages_, LoadLittle<std::uint32_t>(header.data()), {kLongestTag, ' '});
  directory.Visit([&](std::string_view tag, std::uint32_t place) {
    tags.emplace_back(tag.substr(0, tag.find_last_not_of(' ') + 1), place);
    return true;
  });
  // In the sequence in which they were made.
  std::sort(tags.begin(), tags.end(), [](const auto& a, const auto& b) { return a.second < b.second; });
  for (std::size_t i = 0; i < tags.size(); ++i) {
    if (i > 0 && tags[i].second == tags[i - 1].second) pages_->Damaged();
    Attach(tags[i].first, tags[i].second);
  }
}

void IndexFile::Attach(const std::string& tag, std::uint32_t place) {
  OrderDefinition definition;
  definition.tag = tag;
  if (!definition.Read(ReadHeader(place), name_, table_.Layout().version >= kExtendedVersion)) pages_->Damaged();
  std::size_t index = 0;
  while (index < orders_.size() && (orders_[index]->Definition().tag != tag || headers_[index] != 0)) ++index;
  if (index == orders_.size()) {
    orders_.push_back(std::make_unique<Order>(table_, *this, definition));
    headers_.push_back(0);
  }
  headers_[index] = place;
  orders_[index]->Attach(*pages_, std::move(definition));
}

Order* IndexFile::Find(std::string_view tag) const {
  // Files keep 10 characters of a name.
  const std::string_view wanted = compound_ ? tag.substr(0, kLongestTag) : tag;
  for (const auto& order : orders_)
    if (SameText(order->Definition().tag, wanted)) return order.get();
  return nullptr;
}

std::string IndexFile::Target() const {
  if (table_.Writable() && CanSave(name_)) return name_;
  return JoinPath(TempFolder(), ExtractFileName(name_));
}

Order& IndexFile::Create(const OrderDefinition& definition) {
  OrderDefinition named = definition;
  named.tag = UpperCase(definition.tag);
  if (compound_) named.tag.resize(std::min<std::size_t>(named.tag.size(), kLongestTag));
  if (named.tag.empty()) named.tag = TagOfFile(name_).substr(0, kLongestTag);
  named.Write(compound_);  // refuses what the file cannot hold
  single_tag_ = named.tag;
  Save(&named, changing_);
  return *Find(named.tag);
}

void IndexFile::Rebuild() { Save(nullptr, true); }

void IndexFile::WriteFromTable(IndexWriter& writer, OrderDefinition definition) {
  KeyMaker keys(definition.key, table_.Layout(), definition.key_length);
  std::unique_ptr<Expression> condition;
  if (!definition.condition.empty()) {
    condition = std::make_unique<Expression>(definition.condition, table_.Layout());
    if (condition->Kind() != kAdsLogical)
      throw EngineError(kAdsBadExpression, "The condition " + definition.condition + " is neither true nor false.");
  }
  KeySorter sorter(keys.Format());
  for (std::uint32_t i = 1; !definition.custom && i <= table_.Count(); ++i) {
    EvalContext& record = table_.Look(i);
    if (!condition || condition->Test(record)) sorter.Add(keys.Make(record), i);
  }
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

void IndexFile::Save(const OrderDefinition* created, bool rebuild) {
  const std::string target = Target();
  std::exception_ptr failure;
  const auto write = [&](TStream& out) {
    try {
      IndexWriter writer(out, compound_);
      for (std::size_t i = 0; i < orders_.size(); ++i) {
        Order& order = *orders_[i];
        const OrderDefinition& definition = order.Definition();
        if (created && definition.tag == created->tag) continue;
        if (rebuild && order.CanRebuild()) {
          WriteFromTable(writer, definition);
        } else {
          OrderHeaderBytes header = ReadHeader(headers_[i]);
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
  for (const auto& order : orders_)
    if (rebuild || (created && order->Definition().tag == created->tag)) order->Forget();
  name_ = target;
  table_.Touch();
  Load();
}

void IndexFile::SetChanging(bool changing) {
  if (changing && !file_->Writable()) Save(nullptr, false);
  char word[kChangingWord.size()] = {};
  if (changing) std::copy(kChangingWord.begin(), kChangingWord.end(), word);
  file_->Write(kChangingAt, word, sizeof word);
  changing_ = changing;
}

void IndexFile::StoreRoot(const Order& order, std::uint32_t root) {
  for (std::size_t i = 0; i < orders_.size(); ++i) {
    if (orders_[i].get() != &order) continue;
    char bytes[4];
    StoreLittle(bytes, root);
    file_->Write(headers_[i], bytes, sizeof bytes);
  }
}

}  // namespace quillbox
