#include "tableaccess/classes.h"

#include "platform/base/properties.h"
#include "platform/data/dataset/data_source.h"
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
  RegisterClass<TDataSource>();
}

}  // namespace quillbox
