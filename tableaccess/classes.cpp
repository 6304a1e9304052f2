#include "tableaccess/classes.h"

#include "platform/base/properties.h"
#include "tableaccess/connection.h"
#include "tableaccess/query.h"
#include "tableaccess/settings.h"
#include "tableaccess/table.h"

namespace quillbox {

void RegisterTableClasses() {
  RegisterClass<TAdsConnection>();
  RegisterClass<TAdsQuery>();
  RegisterClass<TAdsSettings>();
  RegisterClass<TAdsTable>();
}

}  // namespace quillbox
