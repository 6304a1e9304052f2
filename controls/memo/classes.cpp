#include "controls/memo/classes.h"

#include "controls/memo/db_keyword_memo.h"
#include "platform/base/properties.h"

namespace quillbox::memo {

void RegisterMemoClasses() {
  RegisterClass<TDBKeywordMemo>();
  RegisterClass<TKeywordMemo>();
}

}  // namespace quillbox::memo
