#include "controls/entry/command_processor.h"

#include <algorithm>

#include "controls/entry/entry_errors.h"
#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {
constexpr int kNumLock = 144, kScrollLock = 145;

int ShiftBits(const TShiftState& shift) {
  return (shift.shift ? CommandBinding::Shift : 0) | (shift.ctrl ? CommandBinding::Ctrl : 0) |
         (shift.alt ? CommandBinding::Alt : 0);
}
}  // namespace

const ClassInfo& TOvcCommandProcessor::Info() {
  static const ClassInfo info = ClassTable<TOvcCommandProcessor>("TOvcCommandProcessor", TPersistent::Info());
  return info;
}
const ClassInfo& TOvcCommandProcessor::Class() const { return Info(); }

TOvcCommandProcessor::TOvcCommandProcessor() {
  for (const int id : {30275, 30276, 30266}) {
    auto table = std::make_unique<TOvcCommandTable>(LibraryString(id), tables_.empty());
    for (const CommandBinding& b : *BuiltInBindings(table->Title)) table->AppendBinding(b);
    tables_.push_back(std::move(table));
  }
}

// ---- Tables ----

TOvcCommandTable* TOvcCommandProcessor::FindTable(const std::string& title) const {
  for (const auto& table : tables_) {
    if (SameText(table->Title, title)) return table.get();
  }
  return nullptr;
}

std::string TOvcCommandProcessor::FreeTitle(const std::string& title) const {
  std::string base = title;
  while (base.size() > 2 && IsDigit(base.back())) base.pop_back();
  if (!FindTable(base)) return title;
  for (int i = 1;; ++i) {
    const std::string numbered = base + IntToStr(i);
    if (!FindTable(numbered)) return numbered;
  }
}

int TOvcCommandProcessor::AddTable(std::unique_ptr<TOvcCommandTable> table) {
  table->Title = FreeTitle(table->Title);
  tables_.push_back(std::move(table));
  return TableCount() - 1;
}

int TOvcCommandProcessor::NewTable(const std::string& title, bool active) {
  return AddTable(std::make_unique<TOvcCommandTable>(title, active));
}

void TOvcCommandProcessor::ClearTables() { tables_.clear(); }

int TOvcCommandProcessor::AddBinding(const std::string& title, const CommandBinding& binding) {
  TOvcCommandTable* table = FindTable(title);
  if (!table) throw ETableNotFound();
  if (table->FindKeySequence(binding) >= 0) throw EDuplicateCommand();
  return table->AppendBinding(binding);
}

int TOvcCommandProcessor::LoadTableFile(const std::string& name) {
  auto table = std::make_unique<TOvcCommandTable>();
  table->LoadBindingsFromFile(name);
  return AddTable(std::move(table));
}

void TOvcCommandProcessor::SaveTableFile(const std::string& title, const std::string& name) const {
  if (const TOvcCommandTable* table = FindTable(title)) table->SaveBindingsToFile(name);
}

void TOvcCommandProcessor::DefineProperties(TFiler& filer) {
  TPersistent::DefineProperties(filer);
  filer.DefineProperty(
      "TableList",
      [this](TReader& reader) {
        ClearTables();
        reader.ReadListBegin();
        while (!reader.EndOfList()) {
          auto table = std::make_unique<TOvcCommandTable>();
          table->Read(reader);
          AddTable(std::move(table));
        }
        reader.ReadListEnd();
      },
      [this](TWriter& writer) {
        writer.WriteListBegin();
        for (const auto& table : tables_) table->Write(writer);
        writer.WriteListEnd();
      },
      TableCount() > 0);
}

// ---- Keys ----

void TOvcCommandProcessor::ResetTranslation() {
  key_state_ = KeyState::Idle;
  pending_key_ = pending_shift_ = 0;
}

int TOvcCommandProcessor::TranslateKey(const TKeyMessage& message) {
  switch (message.key) {
    case vkShift:
    case vkControl:
    case vkAlt:
    case vkCapsLock:
    case kNumLock:
    case kScrollLock: return key_state_ == KeyState::SecondKey ? ccFirstOfPair : ccNormalKey;
    default: break;
  }
  if (key_state_ == KeyState::PassNext) {
    key_state_ = KeyState::Idle;
    return ccNormalKey;
  }
  for (const auto& table : tables_) {
    if (!table->Active) continue;
    if (const int command = TranslateWithTable(*table, message.key, ShiftBits(message.shift))) return command;
  }
  const bool second = key_state_ == KeyState::SecondKey;
  key_state_ = KeyState::Idle;
  return second ? ccUnknownPair : ccNormalKey;
}

int TOvcCommandProcessor::TranslateWithTable(const TOvcCommandTable& table, int key, int shift) {
  const bool second = key_state_ == KeyState::SecondKey;
  for (int i = 0; i < table.BindingCount(); ++i) {
    const CommandBinding& b = table.GetBinding(i);
    if (second) {
      const bool with_shift = b.second_shift == shift || (b.second_shift == CommandBinding::CtrlOrNone &&
                                                          (shift == 0 || shift == CommandBinding::Ctrl));
      if (b.first_key != pending_key_ || b.first_shift != pending_shift_ || b.second_key != key || !with_shift)
        continue;
    } else {
      if (b.first_key != key || b.first_shift != shift) continue;
      if (b.second_key != 0) {
        key_state_ = KeyState::SecondKey;
        pending_key_ = key;
        pending_shift_ = shift;
        return ccFirstOfPair;
      }
    }
    key_state_ = b.command == ccCtrlChar ? KeyState::PassNext : KeyState::Idle;
    return b.command;
  }
  return ccNone;
}

}  // namespace quillbox
