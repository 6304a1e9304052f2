#include "controls/grid/workbook/package.h"

#include <zip.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <cstring>
#include <new>
#include <sstream>

#include "platform/base/scope_guards.h"

namespace quillbox {
namespace {

constexpr size_t kLargestPart = size_t{256} << 20;
using Chunk = std::array<char, 1 << 16>;

}  // namespace

void ThrowUnreadableWorkbook() { throw EWorkbookError("it is damaged, protected or of another format"); }

WorkbookPackage::WorkbookPackage(const std::string& bytes) {
  // The source frees what the archive keeps of these bytes, so they must be its own.
  void* const own = std::malloc(std::max<size_t>(bytes.size(), 1));
  if (!own) throw std::bad_alloc();
  std::memcpy(own, bytes.data(), bytes.size());
  source_ = zip_source_buffer_create(own, bytes.size(), 1, nullptr);
  if (!source_) std::free(own);
  archive_ = source_ ? zip_open_from_source(source_, 0, nullptr) : nullptr;
  if (!archive_) {
    zip_source_free(source_);
    ThrowUnreadableWorkbook();
  }
  zip_source_keep(source_);  // it holds the result when the archive is gone
}

WorkbookPackage::~WorkbookPackage() {
  if (archive_) zip_discard(archive_);
  zip_source_free(source_);
}

bool WorkbookPackage::Has(const std::string& part) const {
  return opened_.contains(part) || zip_name_locate(archive_, part.c_str(), ZIP_FL_NOCASE) >= 0;
}

std::string WorkbookPackage::Unpacked(const std::string& part) const {
  zip_file_t* file = zip_fopen(archive_, part.c_str(), 0);
  if (!file) ThrowUnreadableWorkbook();
  const ScopeExit close([file] { zip_fclose(file); });
  std::string text;
  Chunk chunk;
  while (const zip_int64_t count = zip_fread(file, chunk.data(), chunk.size())) {
    if (count < 0) ThrowUnreadableWorkbook();
    if (text.size() > kLargestPart) throw EWorkbookError("one of its sheets is too large for that");
    text.append(chunk.data(), static_cast<size_t>(count));
  }
  return text;
}

pugi::xml_node WorkbookPackage::Open(const std::string& part, const char* root) {
  if (!opened_.contains(part)) {
    const std::string text = Unpacked(part);
    // A cell's text may be nothing but blanks.
    if (!opened_[part].load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single))
      ThrowUnreadableWorkbook();
  }
  const pugi::xml_node element = opened_[part].child(root);
  if (!element) ThrowUnreadableWorkbook();
  return element;
}

pugi::xml_node WorkbookPackage::Add(const std::string& part, pugi::xml_node root) {
  return opened_[part].append_copy(root);
}

void WorkbookPackage::Remove(const std::string& part) {
  const zip_int64_t index = zip_name_locate(archive_, part.c_str(), 0);
  if (index >= 0) zip_delete(archive_, static_cast<zip_uint64_t>(index));
}

std::string WorkbookPackage::Pack() {
  for (const auto& [part, document] : opened_) {
    std::ostringstream stream;
    document.save(stream, "", pugi::format_raw, pugi::encoding_utf8);
    const std::string& text = written_.emplace_back(std::move(stream).str());
    zip_source_t* source = zip_source_buffer(archive_, text.data(), text.size(), 0);
    if (source && zip_file_add(archive_, part.c_str(), source, ZIP_FL_OVERWRITE) >= 0) continue;
    zip_source_free(source);
    ThrowUnreadableWorkbook();
  }
  if (zip_close(archive_) < 0) ThrowUnreadableWorkbook();
  archive_ = nullptr;

  if (zip_source_open(source_) < 0) ThrowUnreadableWorkbook();
  const ScopeExit close([this] { zip_source_close(source_); });
  std::string bytes;
  Chunk chunk;
  while (const zip_int64_t count = zip_source_read(source_, chunk.data(), chunk.size())) {
    if (count < 0) ThrowUnreadableWorkbook();
    bytes.append(chunk.data(), static_cast<size_t>(count));
  }
  return bytes;
}

}  // namespace quillbox
