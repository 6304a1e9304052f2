#include "controls/entry/string_resources.h"

#include <array>

#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

struct Text {
  int id;
  std::string_view text;
};

constexpr Text kReaderTexts[] = {
    {1, "String not found: %d"},          {2, "Cannot lock resource"},
    {3, "String resource not found: %s"}, {4, "Unable to open string resource: %s"},
    {5, "Invalid TPString resource"},
};

constexpr Text kLibraryTexts[] = {
    {30169, "Duplicate command found while adding a new command to the table"},
    {30170, "Command table not found or command table index out of range"},
    {30172, "No Controller assigned"},
    {30189, "No Window's timers are available"},
    {30193, "Invalid page index value"},
    {30195, "Invalid font. Non toTop oriented tabs require a True-Type font"},
    {30217, "Unknown sparse array error"},
    {30218, "Sparse array is at the maximum size"},
    {30219, "Index is out of bounds for sparse array"},
    {30241, "No collection exists in the owner component"},
    {30242, "Owner must be a TOvcComponent or TOvcCustomComponent descendant"},
    {30243, "Item incompatible with collection"},
    {30244, "Label not attached"},
    {30246, "No collection found for this type"},
    {30266, "Grid"},
    {30275, "Default"},
    {30276, "WordStar"},
    {30277, "(Unknown)"},
    {30282, "Wy"},
    {30323, "Tab Pages Editor"},
    {30328, "Page"},
    {30333, "No notebook pages assigned"},
    // The names of the key commands, in their order.
    {33768, "ccNone"},
    {33769, "ccBack"},
    {33770, "ccBotOfPage"},
    {33771, "ccBotRightCell"},
    {33772, "ccCompleteDate"},
    {33773, "ccCompleteTime"},
    {33774, "ccCopy"},
    {33775, "ccCtrlChar"},
    {33776, "ccCut"},
    {33777, "ccDec"},
    {33778, "ccDel"},
    {33779, "ccDelBol"},
    {33780, "ccDelEol"},
    {33781, "ccDelLine"},
    {33782, "ccDelWord"},
    {33783, "ccDown"},
    {33784, "ccEnd"},
    {33785, "ccExtendDown"},
    {33786, "ccExtendEnd"},
    {33787, "ccExtendHome"},
    {33788, "ccExtendLeft"},
    {33789, "ccExtendPgDn"},
    {33790, "ccExtendPgUp"},
    {33791, "ccExtendRight"},
    {33792, "ccExtendUp"},
    {33793, "ccExtBotOfPage"},
    {33794, "ccExtFirstPage"},
    {33795, "ccExtLastPage"},
    {33796, "ccExtTopOfPage"},
    {33797, "ccExtWordLeft"},
    {33798, "ccExtWordRight"},
    {33799, "ccFirstPage"},
    {33800, "ccGotoMarker0"},
    {33801, "ccGotoMarker1"},
    {33802, "ccGotoMarker2"},
    {33803, "ccGotoMarker3"},
    {33804, "ccGotoMarker4"},
    {33805, "ccGotoMarker5"},
    {33806, "ccGotoMarker6"},
    {33807, "ccGotoMarker7"},
    {33808, "ccGotoMarker8"},
    {33809, "ccGotoMarker9"},
    {33810, "ccHome"},
    {33811, "ccInc"},
    {33812, "ccIns"},
    {33813, "ccLastPage"},
    {33814, "ccLeft"},
    {33815, "ccNewLine"},
    {33816, "ccNextPage"},
    {33817, "ccPageLeft"},
    {33818, "ccPageRight"},
    {33819, "ccPaste"},
    {33820, "ccPrevPage"},
    {33821, "ccRedo"},
    {33822, "ccRestore"},
    {33823, "ccRight"},
    {33824, "ccScrollDown"},
    {33825, "ccScrollUp"},
    {33826, "ccSetMarker0"},
    {33827, "ccSetMarker1"},
    {33828, "ccSetMarker2"},
    {33829, "ccSetMarker3"},
    {33830, "ccSetMarker4"},
    {33831, "ccSetMarker5"},
    {33832, "ccSetMarker6"},
    {33833, "ccSetMarker7"},
    {33834, "ccSetMarker8"},
    {33835, "ccSetMarker9"},
    {33836, "ccTab"},
    {33837, "ccTableEdit"},
    {33838, "ccTopLeftCell"},
    {33839, "ccTopOfPage"},
    {33840, "ccUndo"},
    {33841, "ccUp"},
    {33842, "ccWordLeft"},
    {33843, "ccWordRight"},
};

constexpr size_t kHeader = 8;       // signature and count
constexpr size_t kIndexEntry = 12;  // number, offset, length

// Puts a table of plain texts, sorted by number, into its binary form.
template <const auto& texts>
consteval auto Compile() {
  constexpr size_t size = [] {
    size_t sum = kHeader;
    for (const Text& t : texts) sum += kIndexEntry + 2 * t.text.size();
    return sum;
  }();
  std::array<char, size> data{'S', 'T', 'R', '0'};
  const auto put = [&](size_t at, size_t value) {
    for (int i = 0; i < 4; ++i) data[at + i] = static_cast<char>(value >> (8 * i));
  };
  put(4, std::size(texts));
  size_t index = kHeader, place = kHeader + kIndexEntry * std::size(texts);
  for (const Text& t : texts) {
    put(index, t.id);
    put(index + 4, place);
    put(index + 8, t.text.size());
    index += kIndexEntry;
    for (const char c : t.text) {
      data[place] = c;  // the texts are plain ASCII
      place += 2;
    }
  }
  return data;
}

constexpr auto kReaderTable = Compile<kReaderTexts>();
constexpr auto kLibraryTable = Compile<kLibraryTexts>();

std::string ReaderString(int id) {
  static const TOvcStringResource table({kReaderTable.data(), kReaderTable.size()});
  return table.GetString(id);
}

}  // namespace

TOvcStringResource::TOvcStringResource(std::string_view resource) {
  if (!resource.empty()) Open(resource);
}

void TOvcStringResource::Open(std::string_view resource) {
  Close();
  if (!resource.starts_with("STR0") || resource.size() < kHeader) throw ETpsStringResourceError(ReaderString(5));
  data_ = resource;
  const std::uint32_t count = Word(4);
  if (count > (data_.size() - kHeader) / kIndexEntry) {
    Close();
    throw ETpsStringResourceError(ReaderString(5));
  }
  count_ = count;
}

void TOvcStringResource::Close() {
  data_ = {};
  count_ = 0;
}

std::uint32_t TOvcStringResource::Word(size_t offset) const { return LittleAt(data_, offset, 4); }

std::string TOvcStringResource::GetString(int id) const {
  int low = 0, high = static_cast<int>(count_) - 1;
  while (low <= high) {
    const int mid = (low + high) / 2;
    const size_t entry = kHeader + kIndexEntry * mid;
    const int found = static_cast<int>(Word(entry));
    if (found < id) {
      low = mid + 1;
    } else if (found > id) {
      high = mid - 1;
    } else {
      const size_t offset = Word(entry + 4), length = Word(entry + 8);
      if (offset > data_.size() || length > (data_.size() - offset) / 2) break;
      std::u16string text(length, u'\0');
      for (size_t i = 0; i < length; ++i) text[i] = static_cast<char16_t>(LittleAt(data_, offset + 2 * i, 2));
      return Utf16ToAnsi(text);
    }
  }
  if (RaiseMissing) throw ETpsStringResourceError(Format(ReaderString(1), {id}));
  return {};
}

std::string LibraryString(int id) {
  static const TOvcStringResource table({kLibraryTable.data(), kLibraryTable.size()});
  const std::string text = table.GetString(id & 0xFFFF);
  return text.empty() ? "Unknown" : text;
}

}  // namespace quillbox
