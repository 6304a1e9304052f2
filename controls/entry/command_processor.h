#pragma once

#include <memory>
#include <string>
#include <vector>

#include "controls/entry/command_table.h"
#include "platform/ui/input.h"

namespace quillbox {

// Turns key presses into commands through its active tables, in their order.
class TOvcCommandProcessor : public TPersistent {
 public:
  TOvcCommandProcessor();  // with the three built-in tables, of which the first is active
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // A command of command_table.h, or of the program from ccUserFirst on.
  int TranslateKey(const TKeyMessage& message);
  void ResetTranslation();

  int TableCount() const { return static_cast<int>(tables_.size()); }
  TOvcCommandTable& Table(int index) const { return *tables_.at(index); }
  TOvcCommandTable* FindTable(const std::string& title) const;  // ignores case; null when missing
  int AddTable(std::unique_ptr<TOvcCommandTable> table);        // under a title that no other has
  int NewTable(const std::string& title, bool active);
  void ClearTables();
  // Raises ETableNotFound, and EDuplicateCommand for keys that are bound already.
  int AddBinding(const std::string& title, const CommandBinding& binding);
  virtual int LoadTableFile(const std::string& name);
  virtual void SaveTableFile(const std::string& title, const std::string& name) const;

  void DefineProperties(TFiler& filer) override;  // "TableList"

 private:
  enum class KeyState { Idle, SecondKey, PassNext };
  int TranslateWithTable(const TOvcCommandTable& table, int key, int shift);
  std::string FreeTitle(const std::string& title) const;
  std::vector<std::unique_ptr<TOvcCommandTable>> tables_;
  KeyState key_state_ = KeyState::Idle;
  int pending_key_ = 0, pending_shift_ = 0;
};

}  // namespace quillbox
