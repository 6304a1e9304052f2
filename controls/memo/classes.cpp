#include "controls/memo/classes.h"

#include "controls/memo/db_keyword_memo.h"
#include "controls/memo/memo_printer.h"
#include "platform/base/properties.h"

namespace quillbox::memo {

void RegisterMemoClasses() {
  RegisterClass<TDBKeywordMemo>();
  RegisterClass<TKeywordMemo>();
  RegisterClass<TKeywordMemoPrinter>();
}

}  // namespace quillbox::memo
