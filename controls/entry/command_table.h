#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/base/filer.h"
#include "platform/base/object.h"

namespace quillbox {

// What a key press can mean. Controls ignore the commands that they don't know;
// from ccUserFirst on they are the program's own.
enum TKeyCommand : int {
  ccNone,
  ccBack,
  ccBotOfPage,
  ccBotRightCell,
  ccCompleteDate,
  ccCompleteTime,
  ccCopy,
  ccCtrlChar,
  ccCut,
  ccDec,
  ccDel,
  ccDelBol,
  ccDelEol,
  ccDelLine,
  ccDelWord,
  ccDown,
  ccEnd,
  ccExtendDown,
  ccExtendEnd,
  ccExtendHome,
  ccExtendLeft,
  ccExtendPgDn,
  ccExtendPgUp,
  ccExtendRight,
  ccExtendUp,
  ccExtBotOfPage,
  ccExtFirstPage,
  ccExtLastPage,
  ccExtTopOfPage,
  ccExtWordLeft,
  ccExtWordRight,
  ccFirstPage,
  ccGotoMarker0,
  ccGotoMarker1,
  ccGotoMarker2,
  ccGotoMarker3,
  ccGotoMarker4,
  ccGotoMarker5,
  ccGotoMarker6,
  ccGotoMarker7,
  ccGotoMarker8,
  ccGotoMarker9,
  ccHome,
  ccInc,
  ccIns,
  ccLastPage,
  ccLeft,
  ccNewLine,
  ccNextPage,
  ccPageLeft,
  ccPageRight,
  ccPaste,
  ccPrevPage,
  ccRedo,
  ccRestore,
  ccRight,
  ccScrollDown,
  ccScrollUp,
  ccSetMarker0,
  ccSetMarker1,
  ccSetMarker2,
  ccSetMarker3,
  ccSetMarker4,
  ccSetMarker5,
  ccSetMarker6,
  ccSetMarker7,
  ccSetMarker8,
  ccSetMarker9,
  ccTab,
  ccTableEdit,
  ccTopLeftCell,
  ccTopOfPage,
  ccUndo,
  ccUp,
  ccWordLeft,
  ccWordRight,
  ccNormalKey = 252,    // no command: the key goes its normal way
  ccUnknownPair = 254,  // the second key of a pair that nothing is bound to
  ccFirstOfPair = 255,  // waits for the second key
  ccUserFirst = 256,
};

// One key, or two in turn, and the command that they stand for.
struct CommandBinding {
  std::uint8_t first_key = 0;  // vk...
  std::uint8_t first_shift = 0;
  std::uint8_t second_key = 0;  // 0: one key is enough
  std::uint8_t second_shift = 0;
  std::uint16_t command = 0;

  enum : std::uint8_t { Shift = 2, Ctrl = 4, Alt = 8, CtrlOrNone = 128 };  // the last for the second key only
  std::uint32_t Keys() const {
    return first_key | first_shift << 8 | second_key << 16 | static_cast<std::uint32_t>(second_shift) << 24;
  }
  static CommandBinding FromKeys(std::uint32_t keys, int command);
  friend bool operator==(const CommandBinding&, const CommandBinding&) = default;
};

// A named list of bindings. The first one that fits a key press counts.
class TOvcCommandTable : public TPersistent {
 public:
  explicit TOvcCommandTable(std::string title = {}, bool active = true);  // "(Unknown)"
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  std::string Title;
  bool Active = true;

  int BindingCount() const { return static_cast<int>(bindings_.size()); }
  const CommandBinding& GetBinding(int index) const { return bindings_.at(index); }
  int AppendBinding(const CommandBinding& binding);
  void InsertBinding(int index, const CommandBinding& binding);
  void ReplaceBinding(int index, const CommandBinding& binding);
  void DeleteBinding(int index);
  void ClearBindings() { bindings_.clear(); }
  int FindKeySequence(const CommandBinding& binding) const;  // -1: nothing is bound to these keys

  // A text file: the title, then a line of five numbers for each binding.
  void LoadBindingsFromFile(const std::string& name);
  void SaveBindingsToFile(const std::string& name) const;

  void Assign(const TPersistent& source) override;
  void DefineProperties(TFiler& filer) override;  // "CommandList"
  // Title, state and bindings. Of the built-in tables only what differs is written.
  void Read(TReader& reader);
  void Write(TWriter& writer) const;

 private:
  std::vector<CommandBinding> bindings_;
};

// One of the three tables that every processor begins with, by its title; null for others.
const std::vector<CommandBinding>* BuiltInBindings(const std::string& title);

}  // namespace quillbox
