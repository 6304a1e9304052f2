#include "platform/data/engine/record_file.h"

#include <algorithm>

#include "platform/base/dates.h"
#include "platform/data/engine/byte_order.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {
constexpr char kEndOfTable = 0x1A;
}

const char* RecordFile::Missing(std::uint32_t number) const {
  throw EngineError(kAdsFileDamaged, "The table \"" + file_.Name() + "\" is damaged: record " + std::to_string(number) +
                                         " cannot be read.");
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
    file_.Write(1, bytes, sizeof bytes);
  } else {
    file_.Write(4, bytes + 3, 4);
  }
  dated_ = true;
  layout_.record_count = count;
}

void RecordFile::Overwrite(std::uint32_t number, const char* record) {
  const std::string_view bytes(record, static_cast<std::size_t>(layout_.record_length));
  if (!dated_) WriteCount(Count());
  window_.Written(Place(number), bytes);
  try {
    file_.Write(Place(number), bytes.data(), bytes.size());
  } catch (...) {
    window_.Forget();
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
  } catch (...) {
    file_.Resize(size_);
    if (size_ > place) file_.Write(place, &kEndOfTable, 1);
    throw;
  }
  size_ = std::max(size_, place + bytes.size());
}

void RecordFile::DropLast() {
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
  file_.Write(place, bytes, 4);
  return value;
}

}  // namespace quillbox
