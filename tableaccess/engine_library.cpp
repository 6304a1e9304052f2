#include "tableaccess/engine_library.h"

#include <dlfcn.h>

#include <algorithm>
#include <cerrno>
#include <iterator>
#include <utility>

namespace quillbox {
namespace {

constexpr char kLibraryName[] = "ODA323x.DLL";

class SystemLibrary : public DynamicLibrary {
 public:
  explicit SystemLibrary(void* handle) : handle_(handle) {}
  ~SystemLibrary() override { dlclose(handle_); }
  void* Function(const std::string& name) override { return dlsym(handle_, name.c_str()); }
  void* Function(int) override { return nullptr; }  // functions have no numbers here

 private:
  void* handle_;
};

// One for the process, since the library calls back without saying to whom.
TCriticalSection& LoaderLock() {
  static TCriticalSection lock;
  return lock;
}

// Waits for whoever is binding a function. The lock has nothing to give back.
void Release(void*) { std::lock_guard lock(LoaderLock()); }

constexpr EngineRegistration kRegistration{"LDR", 1, Release};
constexpr EngineStartRecord kStartRecord{1, kLibraryName, &kRegistration};

}  // namespace

std::shared_ptr<DynamicLibrary> OpenSystemLibrary(const std::string& name, LoadFailure& failure) {
  errno = 0;
  if (void* const handle = dlopen(name.c_str(), RTLD_NOW | RTLD_LOCAL))
    return std::make_shared<SystemLibrary>(handle);
  failure = errno == ENOMEM                 ? LoadFailure::NoMemory
            : errno == 0 || errno == ENOENT ? LoadFailure::NotFound
                                            : LoadFailure::Other;
  return nullptr;
}

std::uint16_t TEngineLibrary::DbiInitFn(std::uint16_t version, void* env) {
  std::lock_guard lock(LoaderLock());
  std::shared_ptr<DynamicLibrary> library = started_;
  if (!library) {
    LoadFailure failure = LoadFailure::None;
    library = open_(kLibraryName, failure);
    if (!library) {
      return failure == LoadFailure::NotFound   ? kLibraryNotFound
             : failure == LoadFailure::NoMemory ? kLibraryNoMemory
                                                : kLibraryNotLoaded;
    }
  }
  const auto start = reinterpret_cast<std::uint16_t (*)(std::uint16_t, void*)>(library->Function("DbiInitFn"));
  if (!start) return kLibraryLacksStart;
  const std::uint16_t result = start(version, env);
  if (result != 0) return result;
  started_ = std::move(library);
  ++uses_;
  return 0;
}

std::uint16_t TEngineLibrary::DbiExit() {
  std::lock_guard lock(LoaderLock());
  const auto stop = started_ ? reinterpret_cast<std::uint16_t (*)()>(started_->Function("DbiExit")) : nullptr;
  if (!stop) return kLibraryLacksFunction;
  if (const std::uint16_t result = stop()) return result;
  if (uses_ > 0 && --uses_ == 0) started_.reset();
  return 0;
}

void* TEngineLibrary::EngineFunction(int number, std::uint16_t& result) {
  std::lock_guard lock(LoaderLock());
  result = 0;
  if (addresses_[number]) return addresses_[number];
  if (!bound_) {
    LoadFailure failure = LoadFailure::None;
    bound_ = started_ ? started_ : open_(kLibraryName, failure);
    if (!bound_) {
      result = kLibraryMissingAtCall;
      return nullptr;
    }
    if (void* const init = bound_->Function("DLLINITFUNCTION")) {
      reinterpret_cast<void (*)(const EngineStartRecord*)>(init)(&kStartRecord);
    }
  }
  addresses_[number] = bound_->Function(Ordinal(number));
  if (!addresses_[number]) result = kLibraryLacksFunction;
  return addresses_[number];
}

std::uint16_t TEngineLibrary::ShutdownEngineLibrary() {
  std::lock_guard lock(LoaderLock());
  if (!bound_) return 0;
  if (void* const exit = bound_->Function("DLLEXITFUNCTION"))
    reinterpret_cast<void (*)()>(exit)();
  else if (void* const second = bound_->Function("DLLEXITFUNCTION2"))
    reinterpret_cast<void (*)(const EngineRegistration*)>(second)(&kRegistration);
  std::fill(std::begin(addresses_), std::end(addresses_), nullptr);
  bound_.reset();
  return 0;
}

// The functions were numbered in groups, each counting down.
int TEngineLibrary::Ordinal(int number) {
  struct Group {
    int first, count;
  };
  static constexpr Group kGroups[] = {{8265, 18},  {8221, 2}, {8205, 5}, {1508, 9}, {9012, 2},
                                      {9009, 660}, {16, 5},   {9, 1},    {7, 1},    {6, 3}};
  for (const Group& group : kGroups) {
    if (number < group.count) return group.first - number;
    number -= group.count;
  }
  return 0;
}

}  // namespace quillbox
