#include "spell/main_dictionary.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <limits>

#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "spell/support/banner.h"

namespace quillbox {
namespace {

constexpr size_t kLongestHeader = adm::kBannerBlock + 1 + 2 * 256 + 12 + 4 * adm::kLevels;

class File {
 public:
  explicit File(const std::string& name)
      : fd_(open(NameToSystem(name).c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC)) {}
  ~File() {
    if (fd_ >= 0) close(fd_);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;

  int Handle() const { return fd_; }
  std::int64_t Size() const {
    struct stat info {};
    return fd_ >= 0 && fstat(fd_, &info) == 0 && S_ISREG(info.st_mode) ? info.st_size : -1;
  }

 private:
  int fd_;
};

}  // namespace

TMainDictionary::~TMainDictionary() { SetActive(false); }

void TMainDictionary::LoadFromFile(const std::string& name) {
  if (File(name).Size() < 0) return;
  words_found_ = 0;
  const bool was_active = Active();
  SetActive(false);
  Header header;
  if (!ReadHeader(name, header)) return;
  header_ = std::move(header);
  file_name_ = name;
  SetActive(was_active);
}

bool TMainDictionary::ReadHeader(const std::string& name, Header& header) {
  const File file(name);
  if (file.Size() <= static_cast<std::int64_t>(adm::kBannerBlock)) return false;
  // What a short file lacks reads as zero; its lookups fail when it is mapped.
  std::array<unsigned char, kLongestHeader> bytes{};
  if (pread(file.Handle(), bytes.data(), bytes.size(), 0) < 0) return false;
  if (!spelling::IsBanner({reinterpret_cast<const char*>(bytes.data()), adm::kBannerLength})) return false;

  const unsigned char* p = bytes.data() + adm::kBannerBlock;
  const int title_length = *p++;
  std::u16string title;
  for (int i = 0; i < title_length; ++i) title += LoadLittle<char16_t>(p + 2 * i);
  header.title = Utf16ToAnsi(title.substr(0, title.find(u'\0')));
  p += 2 * (title_length + 1);
  header.language = LoadLittle<std::int32_t>(p);
  header.word_count = LoadLittle<std::int32_t>(p + 4);
  header.node_count = LoadLittle<std::uint32_t>(p + 8);
  p += 12;

  std::uint64_t offset = static_cast<std::uint64_t>(p - bytes.data()) + 4 * adm::kLevels;
  std::uint64_t first = 0;
  for (int level = 0;; ++level) {
    if (offset > std::numeric_limits<std::int32_t>::max()) {
      throw EMathError("Integer overflow: the word list \"" + name + "\" is damaged.");
    }
    header.offset[level] = static_cast<std::uint32_t>(offset);
    header.first[level] = static_cast<std::uint32_t>(first);
    if (level == adm::kLevels) return true;
    const std::uint64_t count = LoadLittle<std::uint32_t>(p + 4 * level);
    offset += count * (level + 4);
    first += count;
  }
}

void TMainDictionary::SetActive(bool active) {
  if (active == Active() || file_name_.empty()) return;
  if (active && Map()) return;
  if (view_) munmap(const_cast<unsigned char*>(view_), size_);
  view_ = links_ = first_letters_ = nullptr;
  size_ = links_size_ = 0;
}

bool TMainDictionary::Map() {
  const File file(file_name_);
  const std::int64_t size = file.Size();
  const std::uint64_t links = std::uint64_t{header_.offset[adm::kLevels]} + 4;
  if (size <= static_cast<std::int64_t>(links)) return false;
  void* view = mmap(nullptr, static_cast<size_t>(size), PROT_READ, MAP_SHARED, file.Handle(), 0);
  if (view == MAP_FAILED) return false;
  view_ = static_cast<const unsigned char*>(view);
  size_ = static_cast<size_t>(size);
  links_ = view_ + links;
  links_size_ = LoadLittle<std::uint32_t>(links_ - 4);
  if (size_ < links + links_size_ + adm::kFirstLetterTable + adm::kTrailingTable) return false;
  first_letters_ = links_ + links_size_;
  return true;
}

bool TMainDictionary::GetNode(std::uint32_t number, Node& node) const {
  if (number >= header_.first[adm::kLevels]) return false;
  int level = adm::kLevels - 1;
  while (number < header_.first[level]) --level;
  const unsigned char* entry = view_ + header_.offset[level] + size_t{number - header_.first[level]} * (level + 4);
  node.entry = LoadLittle<std::uint32_t>(entry);
  node.run = {reinterpret_cast<const char*>(entry + 4), static_cast<size_t>(level)};
  return true;
}

bool TMainDictionary::ReadReference(std::uint32_t& position, std::uint32_t& number) const {
  const std::uint32_t left = position < links_size_ ? links_size_ - position : 0;
  if (left < 2) return false;
  const unsigned char* p = links_ + position;
  std::uint32_t length = 2;
  if (header_.node_count <= adm::kMostShortNodes) {
    number = LoadLittle<std::uint16_t>(p);
  } else if (p[0] & 0x80) {
    number = (p[0] & 0x7F) << 8 | p[1];
  } else {
    length = 3;
    if (left < length) return false;
    number = p[0] << 16 | p[1] << 8 | p[2];
  }
  position += length;
  return true;
}

TMainDictionary::Children TMainDictionary::ChildrenOf(const Node& node) const {
  const std::uint32_t code = node.entry >> adm::kChildShift & 7;
  const std::uint32_t link = node.Link();
  if (code != 0) return {code, link};
  if (link == adm::kNoLink || link >= links_size_) return {};
  return {links_[link], link + 1};
}

bool TMainDictionary::FindChild(Children children, char letter, Node& node) const {
  if (children.count == 1) return GetNode(children.link, node) && node.Letter() == letter;
  for (std::uint32_t i = 0, number = 0; i < children.count; ++i) {
    if (!ReadReference(children.link, number) || !GetNode(number, node)) return false;
    if (node.Letter() == letter) return true;
  }
  return false;
}

bool TMainDictionary::WordExists(std::string_view word) {
  SetActive(true);
  if (!Active() || word.empty()) return false;
  const unsigned char* first = first_letters_ + 8 * static_cast<unsigned char>(word[0]);
  if (word.size() == 1) return first[0] != 0;

  Children children{first[1], LoadLittle<std::uint32_t>(first + 4)};
  word.remove_prefix(1);
  while (!word.empty()) {
    Node node;
    if (!FindChild(children, word[0], node)) return false;
    word.remove_prefix(1);
    if (word.empty()) return (node.entry & adm::kWordEnd) != 0;
    if (!word.starts_with(node.run)) return false;
    word.remove_prefix(node.run.size());
    children = ChildrenOf(node);
  }
  return false;  // ended with a run
}

}  // namespace quillbox
