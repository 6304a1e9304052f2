#include "platform/data/engine/files/record_file.h"

#include <algorithm>

#include "platform/base/byte_order.h"
#include "platform/base/dates.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {
constexpr char kEndOfTable = 0x1A;
}

std::uint32_t RecordBlocks::PerBlock() const {
  return static_cast<std::uint32_t>(
      std::max<std::size_t>(kBlock / static_cast<std::size_t>(layout_.record_length), 1));
}

const char* RecordBlocks::Find(std::uint32_t number) const {
  const std::size_t block = (number - 1) / PerBlock();
  if (block >= blocks_.size() || !blocks_[block]) return nullptr;
  return blocks_[block].get() + (number - 1) % PerBlock() * static_cast<std::size_t>(layout_.record_length);
}

const char* RecordBlocks::Read(std::uint32_t number) {
  const std::size_t block = (number - 1) / PerBlock();
  const std::size_t size = PerBlock() * static_cast<std::size_t>(layout_.record_length);
  if (used_ + size > kMost) return nullptr;
  if (block >= blocks_.size()) blocks_.resize(block + 1);
  auto bytes = std::make_unique<char[]>(size);
  const std::uint64_t place = static_cast<std::uint64_t>(layout_.header_length) + std::uint64_t{block} * size;
  const std::size_t read = file_.ReadSome(place, bytes.get(), size);
  if (((number - 1) % PerBlock() + 1) * static_cast<std::size_t>(layout_.record_length) > read) return nullptr;
  blocks_[block] = std::move(bytes);
  used_ += size;
  return Find(number);
}

void RecordBlocks::Written(std::uint32_t number, std::string_view record) {
  if (const char* const bytes = Find(number)) std::copy(record.begin(), record.end(), const_cast<char*>(bytes));
}

void RecordBlocks::Forget() {
  blocks_.clear();
  used_ = 0;
}

void RecordFile::ReadHeader() {
  layout_ = ReadLayout(file_);
  size_ = file_.Size();
  header_.resize(static_cast<std::size_t>(layout_.header_length));
  file_.Read(0, header_.data(), header_.size());
}

void RecordFile::WriteHeader(std::uint64_t offset, std::string_view bytes) {
  file_.Write(offset, bytes.data(), bytes.size());
  header_.replace(static_cast<std::size_t>(offset), bytes.size(), bytes);
}

const char* RecordFile::Fetch(std::uint32_t number, std::uint32_t last) {
  const bool in_turn = number == last + 1 || number + 1 == last || last == 0;
  const char* bytes = blocks_.Find(number);
  if (!bytes && !in_turn) bytes = blocks_.Read(number);
  if (bytes) return bytes;
  const std::size_t length = static_cast<std::size_t>(layout_.record_length);
  const std::string_view read = window_.At(Place(number), length);
  if (read.size() == length) return read.data();
  throw EngineError(kAdsFileDamaged, "The table \"" + file_.Name() + "\" is damaged: record " +
                                         std::to_string(number) + " cannot be read.");
}

void RecordFile::WriteCount(std::uint32_t count) {
  char bytes[7];
  StoreLittle(bytes + 3, count);
  if (!dated_) {
    int year = 0, month = 0, day = 0;
    DecodeDate(Date(), year, month, day);
    bytes[0] = static_cast<char>(year % 100);
    bytes[1] = static_cast<char>(month);
    bytes[2] = static_cast<char>(day);
    WriteHeader(1, {bytes, sizeof bytes});
  } else {
    WriteHeader(4, {bytes + 3, 4});
  }
  dated_ = true;
  layout_.record_count = count;
}

void RecordFile::Overwrite(std::uint32_t number, const char* record) {
  const std::string_view bytes(record, static_cast<std::size_t>(layout_.record_length));
  if (!dated_) WriteCount(Count());
  if (sum_) *sum_ += SumOf(number, record) - SumOf(number, Record(number));
  window_.Written(Place(number), bytes);
  blocks_.Written(number, bytes);
  try {
    file_.Replace(Place(number), bytes);
  } catch (...) {
    Refresh();
    sum_.reset();  // nobody knows what is there
    throw;
  }
}

void RecordFile::Append(const char* record) {
  if (Count() == 0xFFFFFFFE) throw EngineError(kAdsFileError, "The table \"" + file_.Name() + "\" is full.");
  const std::uint64_t place = Place(Count() + 1);
  std::string bytes(record, static_cast<std::size_t>(layout_.record_length));
  bytes += kEndOfTable;
  window_.Forget();
  try {
    // The record counts once the header does.
    file_.Write(place, bytes.data(), bytes.size());
    WriteCount(Count() + 1);
    blocks_.Written(Count(), std::string_view(bytes).substr(0, bytes.size() - 1));
    if (sum_) *sum_ += SumOf(Count(), record);
  } catch (...) {
    file_.Resize(size_);
    if (size_ > place) file_.Write(place, &kEndOfTable, 1);
    throw;
  }
  size_ = std::max(size_, place + bytes.size());
}

void RecordFile::DropLast() {
  if (sum_) *sum_ -= SumOf(Count(), Record(Count()));
  window_.Forget();
  WriteCount(Count() - 1);
  file_.Write(Place(Count() + 1), &kEndOfTable, 1);
  size_ = Place(Count() + 1) + 1;
  file_.Resize(size_);
}

std::uint32_t RecordFile::TakeAutoNumber(const FieldInfo& field) {
  char bytes[5];
  const std::uint64_t place = static_cast<std::uint64_t>(field.header_place) + 19;
  file_.Read(place, bytes, sizeof bytes);
  const std::uint32_t value = LoadLittle<std::uint32_t>(bytes);
  StoreLittle(bytes, value + static_cast<unsigned char>(bytes[4]));
  WriteHeader(place, {bytes, 4});
  return value;
}

// Odd factors tell a record from the same one in another place.
std::uint64_t RecordFile::SumOf(std::uint32_t number, const char* record) const {
  const std::string_view bytes(record, static_cast<std::size_t>(layout_.record_length));
  return std::hash<std::string_view>()(bytes) * (2 * std::uint64_t{number} + 1);
}

bool RecordFile::IsAsLeft(const std::function<void(const char* record)>& visit) {
  constexpr std::size_t kPiece = 1 << 20;
  std::string bytes(header_.size(), '\0');
  if (file_.ReadSome(0, bytes.data(), bytes.size()) < bytes.size() || bytes != header_) return false;
  const std::size_t length = static_cast<std::size_t>(layout_.record_length);
  bytes.resize(std::max<std::size_t>(kPiece / length, 1) * length);
  std::uint64_t sum = 0;
  std::uint32_t number = 0;
  for (std::size_t read = bytes.size(); read == bytes.size();) {
    read = file_.ReadSome(Place(number + 1), bytes.data(), bytes.size());
    for (std::size_t at = 0; at + length <= read; at += length) {
      if (++number <= Count()) sum += SumOf(number, &bytes[at]);
      if (visit) visit(&bytes[at]);
    }
  }
  return number >= Count() && sum == *(sum_ ? sum_ : sum_ = sum);
}

}  // namespace quillbox
