#include "controls/entry/command_table.h"
#include "controls/entry/string_resources.h"
#include "platform/base/collation.h"
#include "platform/ui/input.h"

// The key tables that every controller begins with. Their order is that of the search.
namespace quillbox {
namespace {

constexpr int kNone = 0, kShift = CommandBinding::Shift, kCtrl = CommandBinding::Ctrl, kAlt = CommandBinding::Alt;
constexpr int kCtrlShift = kCtrl | kShift;

class Bindings {
 public:
  Bindings& Key(int shift, int key, int command) {
    list.push_back({static_cast<std::uint8_t>(key), static_cast<std::uint8_t>(shift), 0, 0,
                    static_cast<std::uint16_t>(command)});
    return *this;
  }
  // Ctrl and the first key, then the second one alone or with Ctrl as well.
  Bindings& Pair(int first, int second, int command) {
    list.push_back({static_cast<std::uint8_t>(first), kCtrl, static_cast<std::uint8_t>(second),
                    CommandBinding::CtrlOrNone, static_cast<std::uint16_t>(command)});
    return *this;
  }
  Bindings& Digits(int shift, int command) {
    for (int i = 0; i < 10; ++i) Key(shift, '0' + i, command + i);
    return *this;
  }
  Bindings& PairDigits(int first, int command) {
    for (int i = 0; i < 10; ++i) Pair(first, '0' + i, command + i);
    return *this;
  }
  std::vector<CommandBinding> list;
};

std::vector<CommandBinding> Default() {
  return Bindings()
      .Key(kNone, vkLeft, ccLeft)
      .Key(kNone, vkRight, ccRight)
      .Key(kCtrl, vkLeft, ccWordLeft)
      .Key(kCtrl, vkRight, ccWordRight)
      .Key(kNone, vkHome, ccHome)
      .Key(kNone, vkEnd, ccEnd)
      .Key(kNone, vkDelete, ccDel)
      .Key(kNone, vkBack, ccBack)
      .Key(kShift, vkBack, ccBack)
      .Key(kCtrl, vkPageUp, ccTopOfPage)
      .Key(kCtrl, vkPageDown, ccBotOfPage)
      .Key(kNone, vkInsert, ccIns)
      .Key(kCtrl, 'Z', ccUndo)
      .Key(kAlt, vkBack, ccRestore)
      .Key(kNone, vkUp, ccUp)
      .Key(kNone, vkDown, ccDown)
      .Key(kCtrl, vkReturn, ccNewLine)
      .Key(kShift, vkLeft, ccExtendLeft)
      .Key(kShift, vkRight, ccExtendRight)
      .Key(kShift, vkHome, ccExtendHome)
      .Key(kShift, vkEnd, ccExtendEnd)
      .Key(kCtrlShift, vkLeft, ccExtWordLeft)
      .Key(kCtrlShift, vkRight, ccExtWordRight)
      .Key(kShift, vkPageUp, ccExtendPgUp)
      .Key(kShift, vkPageDown, ccExtendPgDn)
      .Key(kShift, vkUp, ccExtendUp)
      .Key(kShift, vkDown, ccExtendDown)
      .Key(kCtrlShift, vkHome, ccExtFirstPage)
      .Key(kCtrlShift, vkEnd, ccExtLastPage)
      .Key(kCtrlShift, vkPageUp, ccExtTopOfPage)
      .Key(kCtrlShift, vkPageDown, ccExtBotOfPage)
      .Key(kShift, vkDelete, ccCut)
      .Key(kCtrl, 'X', ccCut)
      .Key(kCtrl, vkInsert, ccCopy)
      .Key(kCtrl, 'C', ccCopy)
      .Key(kShift, vkInsert, ccPaste)
      .Key(kCtrl, 'V', ccPaste)
      .Key(kNone, vkPageUp, ccPrevPage)
      .Key(kNone, vkPageDown, ccNextPage)
      .Key(kCtrl, vkHome, ccFirstPage)
      .Key(kCtrl, vkEnd, ccLastPage)
      .Key(kNone, vkTab, ccTab)
      .Key(kCtrl, vkTab, ccTab)
      .Key(kCtrlShift, 'Z', ccRedo)
      .Digits(kCtrl, ccGotoMarker0)
      .Digits(kCtrlShift, ccSetMarker0)
      .list;
}

std::vector<CommandBinding> ControlLetters() {
  return Bindings()
      .Key(kCtrl, 'S', ccLeft)
      .Key(kCtrl, 'D', ccRight)
      .Key(kCtrl, 'E', ccUp)
      .Key(kCtrl, 'X', ccDown)
      .Key(kCtrl, 'R', ccPrevPage)
      .Key(kCtrl, 'C', ccNextPage)
      .Key(kCtrl, 'W', ccScrollUp)
      .Key(kCtrl, 'Z', ccScrollDown)
      .Key(kCtrl, 'A', ccWordLeft)
      .Key(kCtrl, 'F', ccWordRight)
      .Pair('Q', 'S', ccHome)
      .Pair('Q', 'D', ccEnd)
      .Key(kCtrl, 'G', ccDel)
      .Key(kCtrl, 'H', ccBack)
      .Key(kCtrl, 'Y', ccDelLine)
      .Pair('Q', 'Y', ccDelEol)
      .Key(kCtrl, 'V', ccIns)
      .Key(kCtrl, 'T', ccDelWord)
      .Key(kCtrl, 'P', ccCtrlChar)
      .Pair('Q', 'L', ccRestore)
      .PairDigits('Q', ccGotoMarker0)
      .PairDigits('K', ccSetMarker0)
      .list;
}

std::vector<CommandBinding> Grid() {
  return Bindings()
      .Key(kNone, vkLeft, ccLeft)
      .Key(kNone, vkRight, ccRight)
      .Key(kCtrl, vkLeft, ccPageLeft)
      .Key(kCtrl, vkRight, ccPageRight)
      .Key(kNone, vkHome, ccHome)
      .Key(kNone, vkEnd, ccEnd)
      .Key(kNone, vkDelete, ccDel)
      .Key(kNone, vkBack, ccBack)
      .Key(kCtrl, vkPageDown, ccBotOfPage)
      .Key(kCtrl, vkPageUp, ccTopOfPage)
      .Key(kNone, vkInsert, ccIns)
      .Key(kCtrl, 'Z', ccRestore)
      .Key(kNone, vkUp, ccUp)
      .Key(kNone, vkDown, ccDown)
      .Key(kShift, vkLeft, ccExtendLeft)
      .Key(kShift, vkRight, ccExtendRight)
      .Key(kShift, vkHome, ccExtendHome)
      .Key(kShift, vkEnd, ccExtendEnd)
      .Key(kCtrlShift, vkLeft, ccExtWordLeft)
      .Key(kCtrlShift, vkRight, ccExtWordRight)
      .Key(kShift, vkPageUp, ccExtendPgUp)
      .Key(kShift, vkPageDown, ccExtendPgDn)
      .Key(kShift, vkUp, ccExtendUp)
      .Key(kShift, vkDown, ccExtendDown)
      .Key(kCtrlShift, vkHome, ccExtFirstPage)
      .Key(kCtrlShift, vkEnd, ccExtLastPage)
      .Key(kCtrlShift, vkPageUp, ccExtTopOfPage)
      .Key(kCtrlShift, vkPageDown, ccExtBotOfPage)
      .Key(kCtrl, 'X', ccCut)
      .Key(kCtrl, 'C', ccCopy)
      .Key(kCtrl, 'V', ccPaste)
      .Key(kNone, vkPageUp, ccPrevPage)
      .Key(kCtrl, vkHome, ccFirstPage)
      .Key(kNone, vkPageDown, ccNextPage)
      .Key(kCtrl, vkEnd, ccLastPage)
      .Key(kCtrl, vkUp, ccTopLeftCell)
      .Key(kCtrl, vkDown, ccBotRightCell)
      .Key(kNone, vkF2, ccTableEdit)
      .list;
}

}  // namespace

const std::vector<CommandBinding>* BuiltInBindings(const std::string& title) {
  static const std::pair<std::string, std::vector<CommandBinding>> tables[] = {
      {LibraryString(30275), Default()}, {LibraryString(30276), ControlLetters()}, {LibraryString(30266), Grid()}};
  for (const auto& [name, bindings] : tables) {
    if (SameText(name, title)) return &bindings;
  }
  return nullptr;
}

}  // namespace quillbox
