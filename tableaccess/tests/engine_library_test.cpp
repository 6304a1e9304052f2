#include "tableaccess/engine_library.h"

#include <gtest/gtest.h>

#include <set>

namespace quillbox {
namespace {

int g_started = 0, g_announced = 0;
std::uint16_t Start(std::uint16_t version, void*) { return version == 400 ? (++g_started, 0) : 7; }
std::uint16_t Stop() { return --g_started, 0; }
const EngineRegistration* g_registration = nullptr;
void Announce(const EngineStartRecord* record) {
  ++g_announced;
  g_registration = record->registration;
}
void Leave(const EngineRegistration* registration) {
  EXPECT_EQ(registration, g_registration);
  registration->release(nullptr);
  --g_announced;
}
int Answer() { return 42; }

class FakeLibrary : public DynamicLibrary {
 public:
  void* Function(const std::string& name) override {
    if (name == "DbiInitFn") return reinterpret_cast<void*>(&Start);
    if (name == "DbiExit") return reinterpret_cast<void*>(&Stop);
    if (name == "DLLEXITFUNCTION2") return reinterpret_cast<void*>(&Leave);
    return name == "DLLINITFUNCTION" ? reinterpret_cast<void*>(&Announce) : nullptr;
  }
  void* Function(int ordinal) override { return ordinal == 8265 ? reinterpret_cast<void*>(&Answer) : nullptr; }
};

TEST(EngineLibrary, WithoutTheLibraryEveryCallSaysSo) {
  TEngineLibrary engine;
  std::uint16_t result = 0;
  EXPECT_EQ(engine.StartEngine(nullptr), 8456);
  EXPECT_EQ(engine.DbiExit(), 10063);
  EXPECT_EQ(engine.EngineFunction(0, result), nullptr);
  EXPECT_EQ(result, 8458);
  EXPECT_EQ(engine.ShutdownEngineLibrary(), 0);
  EXPECT_EQ(ResultCategory(8456), 0x21);
  TEngineLibrary full([](const std::string&, LoadFailure& failure) {
    failure = LoadFailure::NoMemory;
    return nullptr;
  });
  EXPECT_EQ(full.StartEngine(nullptr), 0x2501);
}

TEST(EngineLibrary, StaysLoadedUntilTheLastUserLeaves) {
  std::weak_ptr<DynamicLibrary> loaded;
  int opened = 0;
  TEngineLibrary engine([&](const std::string&, LoadFailure&) {
    ++opened;
    auto library = std::make_shared<FakeLibrary>();
    loaded = library;
    return library;
  });
  EXPECT_EQ(engine.DbiInitFn(1, nullptr), 7);
  EXPECT_TRUE(loaded.expired());  // a start that failed leaves nothing behind
  EXPECT_EQ(engine.StartEngine(nullptr), 0);
  EXPECT_EQ(engine.StartEngine(nullptr), 0);
  EXPECT_EQ(opened, 2);
  EXPECT_EQ(engine.DbiExit(), 0);
  EXPECT_FALSE(loaded.expired());
  EXPECT_EQ(engine.DbiExit(), 0);
  EXPECT_TRUE(loaded.expired());
  EXPECT_EQ(engine.DbiExit(), 10063);

  std::uint16_t result = 0;
  for (int i = 0; i < 2; ++i) {
    void* const function = engine.EngineFunction(0, result);
    ASSERT_NE(function, nullptr);
    EXPECT_EQ(reinterpret_cast<int (*)()>(function)(), 42);
  }
  EXPECT_EQ(g_announced, 1);
  EXPECT_EQ(engine.EngineFunction(1, result), nullptr);
  EXPECT_EQ(result, 10063);
  engine.ShutdownEngineLibrary();
  EXPECT_EQ(g_announced, 0);
}

TEST(EngineLibrary, EveryFunctionHasANumberOfItsOwn) {
  std::set<int> ordinals;
  for (int i = 0; i < TEngineLibrary::kFunctionCount; ++i) ordinals.insert(TEngineLibrary::Ordinal(i));
  EXPECT_EQ(ordinals.size(), 706u);
  EXPECT_EQ(*ordinals.begin(), 4);
  EXPECT_EQ(*ordinals.rbegin(), 9012);
  EXPECT_EQ(TEngineLibrary::Ordinal(705), 4);
}

}  // namespace
}  // namespace quillbox
