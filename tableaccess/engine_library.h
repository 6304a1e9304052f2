#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "tableaccess/critical_section.h"

namespace quillbox {

// Can bind the functions of a second database engine, a library of its own, when they are first
// called. The program has no use for one. Without the library every call answers with one of these codes.
inline constexpr std::uint16_t kLibraryNotFound = 8456;
inline constexpr std::uint16_t kLibraryNotLoaded = 8457;      // found, but refused by the system
inline constexpr std::uint16_t kLibraryMissingAtCall = 8458;  // a function was called before the start
inline constexpr std::uint16_t kLibraryNoMemory = 9473;
inline constexpr std::uint16_t kLibraryLacksFunction = 10063;
inline constexpr std::uint16_t kLibraryLacksStart = 10758;

inline int ResultCategory(std::uint16_t result) { return result >> 8; }

// A loaded library; freed when the last owner lets it go.
class DynamicLibrary {
 public:
  virtual ~DynamicLibrary() = default;
  virtual void* Function(const std::string& name) = 0;  // null when it has none
  virtual void* Function(int ordinal) = 0;
};

enum class LoadFailure { None, NotFound, NoMemory, Other };
// Looks on the system's search path only, never in the current folder.
std::shared_ptr<DynamicLibrary> OpenSystemLibrary(const std::string& name, LoadFailure& failure);

// What the library is given to make itself known, and the way back to its loader.
struct EngineRegistration {
  char tag[4];
  std::uint16_t version;
  void (*release)(void* module);  // the library may call it when it lets the loader go
};
struct EngineStartRecord {
  std::uint16_t version;
  const char* name;
  const EngineRegistration* registration;
};

class TEngineLibrary {
 public:
  using Opener = std::function<std::shared_ptr<DynamicLibrary>(const std::string& name, LoadFailure& failure)>;
  static constexpr int kFunctionCount = 706;

  explicit TEngineLibrary(Opener open = OpenSystemLibrary) : open_(std::move(open)) {}

  std::uint16_t StartEngine(void* env) { return DbiInitFn(400, env); }
  std::uint16_t DbiInitFn(std::uint16_t version, void* env);  // counted; each start needs its DbiExit
  std::uint16_t DbiExit();
  std::uint16_t ShutdownEngineLibrary();
  // The address of function 0 .. 705; null with the code to answer the caller with.
  void* EngineFunction(int number, std::uint16_t& result);
  static int Ordinal(int number);

 private:
  Opener open_;
  std::shared_ptr<DynamicLibrary> started_;  // by DbiInitFn
  std::shared_ptr<DynamicLibrary> bound_;    // by the first call of a function
  void* addresses_[kFunctionCount] = {};
  int uses_ = 0;
};

}  // namespace quillbox
