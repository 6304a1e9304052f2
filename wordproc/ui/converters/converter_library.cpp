#include "wordproc/ui/converters/converter_library.h"

#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <filesystem>

#include "platform/base/files.h"
#include "platform/base/scope_guards.h"

namespace quillbox::wp {
namespace {

constexpr size_t kBufferSize = 4096;
constexpr size_t kLongestRtf = size_t{1} << 30;
constexpr int kOutOfMemory = -8;

using InitFunction = long (*)(void*, const char*);
using CheckFunction = short (*)(const char*, const char*);
using ImportFunction = short (*)(const char*, void*, char*, const char*, const char*, long (*)(long, long));

struct Transfer {
  std::array<char, kBufferSize> buffer{};
  std::string& rtf;
};
Transfer* g_transfer = nullptr;  // the callback has no argument for it

long TakePiece(long bytes, long) {
  if (g_transfer->rtf.size() > kLongestRtf) return kOutOfMemory;
  g_transfer->rtf.append(g_transfer->buffer.data(), std::min(static_cast<size_t>(bytes & 0xFFFF), kBufferSize));
  return 0;
}

}  // namespace

ConverterLibrary::ConverterLibrary(const std::string& path)
    : handle_(path.empty() ? nullptr : dlopen(NameToSystem(path).c_str(), RTLD_NOW | RTLD_LOCAL)) {}

ConverterLibrary::~ConverterLibrary() {
  if (handle_) dlclose(handle_);
}

void* ConverterLibrary::Symbol(const char* name) const { return handle_ ? dlsym(handle_, name) : nullptr; }

bool ConverterLibrary::CanImport() const { return Symbol("IsFormatCorrect32") && Symbol("ForeignToRtf32"); }

std::string ConverterLibrary::ClassText() const {
  const auto* symbol = static_cast<const char*>(Symbol("FileDescription"));
  const std::string description = symbol ? symbol : "";
  const size_t name = description.find("Word");  // where converters begin to read
  return name == std::string::npos ? description : description.substr(name);
}

std::optional<int> ConverterLibrary::Import(const std::string& file_name, std::string& rtf) const {
  std::error_code unknown;
  if (const auto init = reinterpret_cast<InitFunction>(Symbol("InitConverter32")))
    init(nullptr, std::filesystem::read_symlink("/proc/self/exe", unknown).c_str());
  const std::string file = NameToSystem(file_name), description = ClassText();
  if (reinterpret_cast<CheckFunction>(Symbol("IsFormatCorrect32"))(file.c_str(), description.c_str()) != 1)
    return std::nullopt;

  rtf.clear();
  Transfer transfer{{}, rtf};
  const ScopedValue running(g_transfer, &transfer);
  const int result = reinterpret_cast<ImportFunction>(Symbol("ForeignToRtf32"))(
      file.c_str(), nullptr, transfer.buffer.data(), description.c_str(), "", TakePiece);
  return rtf.size() > kLongestRtf ? kOutOfMemory : result;
}

}  // namespace quillbox::wp
