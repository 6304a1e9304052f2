#include "platform/data/engine/files/memo_file.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "platform/base/byte_order.h"
#include "platform/base/files.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {

constexpr std::uint32_t kHeader = 512;
constexpr char kEndOfText = 0x1A;
constexpr char kTwoEnds[] = {kEndOfText, kEndOfText, 0};
constexpr char kFiller = 0x1F;      // behind a text that has a length: some readers go by it instead
constexpr std::size_t kErased = 4;  // so many tell that a text was there

MemoFile::Format FormatOf(std::uint8_t version) {
  if (version == 0x83) return MemoFile::Format::DbtOld;
  return (version & 0x80) && version != 0xF5 ? MemoFile::Format::Dbt : MemoFile::Format::Fpt;
}

}  // namespace

std::string MemoFile::NameFor(const std::string& table_name, std::uint8_t version) {
  return FileOfTable(table_name, FormatOf(version) == Format::Fpt ? ".FPT" : ".DBT");
}

std::unique_ptr<MemoFile> MemoFile::Open(const std::string& table_name, std::uint8_t version) {
  const std::string name = NameFor(table_name, version);
  if (FileExists(name)) return std::make_unique<MemoFile>(name, FormatOf(version));
  // Some writers leave the plain version byte in a table with memos.
  const std::string other = FileOfTable(table_name, ".DBT");
  if (FormatOf(version) == Format::Fpt && FileExists(other))
    return std::make_unique<MemoFile>(other, Format::DbtOld);
  return nullptr;
}

void MemoFile::Create(const std::string& table_name, std::uint8_t version, int block_size) {
  std::string header(kHeader, '\0');
  if (FormatOf(version) == Format::Fpt) {
    const std::uint32_t size = static_cast<std::uint32_t>(std::clamp(block_size, 32, 16384));
    StoreBig32(&header[0], (kHeader + size - 1) / size);
    StoreBig32(&header[4], size);  // the upper half is unused
  } else {
    StoreLittle(&header[0], std::uint32_t{1});
    header[16] = 0x03;
  }
  SaveFile(NameFor(table_name, version), header);
}

MemoFile::MemoFile(const std::string& name, Format format)
    : file_(name, DiskFile::Mode::Write), window_(file_), format_(format), size_(file_.Size()) {
  file_.Lock(false);  // keeps SaveFile from replacing it; who may use the table is settled by the table's lock
  char header[32] = {};
  file_.Read(0, header, sizeof header);
  if (format_ == Format::Fpt) {
    block_size_ = LoadBig32(header + 4) & 0xFFFF;
    if (block_size_ == 0) throw EngineError(kAdsFileDamaged, "The memo file \"" + name + "\" is damaged.");
  } else {
    const int size = LoadLittle<std::uint16_t>(header + 20);
    if (format_ == Format::Dbt && size > 0) block_size_ = static_cast<std::uint32_t>(size);
  }
}

void MemoFile::Damaged(std::uint32_t block) const {
  throw EngineError(kAdsFileDamaged, "The memo file \"" + file_.Name() + "\" is damaged: the text at block " +
                                         std::to_string(block) + " cannot be read.");
}

MemoFile::Place MemoFile::Find(std::uint32_t block) {
  const std::uint64_t offset = std::uint64_t{block} * block_size_;
  if (offset < (format_ == Format::Fpt ? 8 : block_size_) || offset >= size_) Damaged(block);
  if (format_ == Format::DbtOld) return FindOldText(block);
  const std::string_view head = window_.At(offset, 8);
  if (head.size() < 8) Damaged(block);
  std::uint64_t length =
      format_ == Format::Fpt ? LoadBig32(head.data() + 4) : LoadLittle<std::uint32_t>(head.data() + 4);
  if (format_ == Format::Dbt) {
    if (LoadLittle<std::uint32_t>(head.data()) != 0x0008FFFF || length < 8) Damaged(block);
    length -= 8;
  }
  if (length > size_ - offset - 8 || file_.IsHollow(offset + 8, length)) Damaged(block);
  return {offset + 8, static_cast<std::uint32_t>(length)};
}

MemoFile::Place MemoFile::FindOldText(std::uint32_t block) {
  const std::uint64_t offset = std::uint64_t{block} * block_size_;
  std::uint64_t end = offset;
  while (end < size_) {
    const std::string_view piece = window_.At(end, std::min<std::uint64_t>(512, size_ - end));
    const std::size_t found = piece.find(kEndOfText);
    if (piece.empty()) break;
    end += std::min(found, piece.size());
    if (found != std::string_view::npos) return {offset, static_cast<std::uint32_t>(end - offset)};
    if (std::has_single_bit(end - offset) && file_.IsHollow(offset, end - offset)) Damaged(block);
  }
  Damaged(block);  // cut off before its end
}

std::uint32_t MemoFile::Length(std::uint32_t block) { return Find(block).length; }

void MemoFile::Read(std::uint32_t block, std::string& data) {
  const Place place = Find(block);
  constexpr std::uint32_t kWindowed = 64 * 1024;
  if (place.length <= kWindowed) {
    data.assign(window_.At(place.offset, place.length));
  } else {
    data.resize(place.length);
    file_.Read(place.offset, data.data(), data.size());
  }
}

MemoFile::Kind MemoFile::KindOf(std::uint32_t block) {
  if (format_ != Format::Fpt) return Kind::Text;
  const Place place = Find(block);
  const std::string_view head = window_.At(place.offset - 8, 4);
  const std::uint32_t kind = head.size() == 4 ? LoadBig32(head.data()) : 1;
  return kind <= 2 ? static_cast<Kind>(kind) : Kind::Binary;
}

std::uint64_t MemoFile::BlockBehindText(std::uint32_t block) {
  const Place place = Find(block);
  std::uint64_t end = place.offset + place.length;
  // Most programs mark the end twice, and the marks may lie in a block of their own.
  if (format_ == Format::DbtOld) end += window_.At(end, 2) == std::string_view{kTwoEnds} ? 2 : 1;
  return (end + block_size_ - 1) / block_size_;
}

void MemoFile::Erase(std::uint32_t block) {
  constexpr std::uint64_t kPiece = 1 << 20;
  std::uint64_t at = std::uint64_t{block} * block_size_;
  const std::uint64_t end = BlockBehindText(block) * block_size_;
  if (at < kHeader) Damaged(block);
  std::string piece = Framed("", KindOf(block));
  window_.Forget();
  for (; at < end; at += piece.size(), piece.clear()) {
    piece.resize(static_cast<std::size_t>(std::min(kPiece, end - at)), kFiller);
    file_.Write(at, piece.data(), piece.size());
  }
  size_ = std::max(size_, end);
}

// A record that names it is older than the change.
bool MemoFile::WasErased(std::uint64_t offset) {
  const std::string empty = Framed("", Kind::Text) + std::string(kErased, kFiller);
  const std::size_t kind = format_ == Format::Fpt ? 4 : 0;
  return window_.At(offset + kind, empty.size() - kind) == std::string_view(empty).substr(kind);
}

// In a file of texts with end marks: the one before has ended, or its room is empty.
bool MemoFile::IsFreeBefore(std::uint64_t block) {
  const std::string_view before = window_.At((block - 1) * block_size_, block_size_);
  return block == 1 || before.find(kEndOfText) != before.npos ||
         before.find_first_not_of(std::string_view("\0\x1F", 2)) == before.npos;
}

bool MemoFile::MayBegin(std::uint32_t block) {
  const std::uint64_t offset = std::uint64_t{block} * block_size_, most = FreeBlock() * block_size_;
  if (offset < (format_ == Format::Fpt ? 8 : block_size_)) return false;
  if (offset >= size_) return offset < most;
  if (format_ == Format::DbtOld)
    return IsFreeBefore(block) && window_.At(offset, 1) != std::string_view("\0", 1) && !WasErased(offset);
  const std::string_view head = window_.At(offset, 8);
  if (head.size() < 8) return true;
  if (format_ == Format::Dbt) return LoadLittle<std::uint32_t>(head.data()) == 0x0008FFFF && !WasErased(offset);
  const std::uint32_t kind = LoadBig32(head.data()), length = LoadBig32(head.data() + 4);
  const bool is_head =
      kind < 0x01000000 && (kind > 0 || length > 0) && offset + 8 + length <= std::max(size_, most);
  return is_head && !WasErased(offset);
}

std::uint64_t MemoFile::FreeBlock() const {
  char number[4];
  file_.Read(0, number, sizeof number);
  return format_ == Format::Fpt ? LoadBig32(number) : LoadLittle<std::uint32_t>(number);
}

bool MemoFile::IsOfSpreadsheet() const {
  if (format_ != Format::DbtOld || size_ <= kHeader || size_ % block_size_ == 0) return false;
  std::string rest(kHeader - 4, '\0');
  file_.Read(4, rest.data(), rest.size());
  return rest.find_first_not_of('\0') == rest.npos;
}

std::uint64_t MemoFile::BlockBehind(std::uint64_t size) const {
  return (std::max<std::uint64_t>(size, kHeader) + block_size_ - 1) / block_size_;
}

void MemoFile::NoteFreeBlock(std::uint64_t block) {
  char number[4];
  if (format_ == Format::Fpt)
    StoreBig32(number, static_cast<std::uint32_t>(block));
  else
    StoreLittle(number, static_cast<std::uint32_t>(block));
  file_.Write(0, number, sizeof number);
}

void MemoFile::CutTo(std::uint64_t size) noexcept {
  window_.Forget();
  try {
    file_.Resize(size);
    if (std::exchange(size_, size) != size) NoteFreeBlock(BlockBehind(size));
  } catch (const EngineError&) {
    // No record names what is left, and the first failure is the one that is reported.
  }
}

std::string MemoFile::Framed(std::string_view data, Kind kind) const {
  std::string bytes;
  if (format_ == Format::Fpt) {
    bytes.resize(8);
    StoreBig32(&bytes[0], static_cast<std::uint32_t>(kind));
    StoreBig32(&bytes[4], static_cast<std::uint32_t>(data.size()));
  } else if (format_ == Format::Dbt) {
    bytes.resize(8);
    StoreLittle(&bytes[0], std::uint32_t{0x0008FFFF});
    StoreLittle(&bytes[4], static_cast<std::uint32_t>(data.size() + 8));
  }
  bytes += data;
  if (format_ == Format::Dbt) bytes += kFiller;
  if (format_ == Format::DbtOld) {
    if (data.find(kEndOfText) != std::string_view::npos)
      throw EngineError(kAdsValueRefused, "The text holds a character that the memo file \"" + file_.Name() +
                                              "\" uses to mark its end. Remove it from the text.");
    bytes += kTwoEnds;
  }
  return bytes;
}

std::uint32_t MemoFile::Append(std::string_view data, Kind kind) {
  // The end of the file is more to be trusted than the free block that the header names.
  std::uint64_t first = BlockBehind(Size());
  if (format_ == Format::DbtOld && !IsFreeBefore(first)) ++first;  // a save was killed in the middle of its text
  std::string bytes = Framed(data, kind);
  const std::uint64_t next = first + (bytes.size() + block_size_ - 1) / block_size_;
  if (next > 0xFFFFFFFF || data.size() > 0xFFFFFFF0)
    throw EngineError(kAdsFileError, "The memo file \"" + file_.Name() + "\" is full.");
  bytes.resize((next - first) * block_size_);

  try {
    file_.Write(first * block_size_, bytes.data(), bytes.size());
    NoteFreeBlock(next);
  } catch (const EngineError&) {
    CutTo(size_);
    throw;
  }
  size_ = std::max(size_, first * block_size_ + bytes.size());
  window_.Written(first * block_size_, bytes);
  return static_cast<std::uint32_t>(first);
}

}  // namespace quillbox
