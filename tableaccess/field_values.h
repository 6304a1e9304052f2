#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/data/dataset/field_types.h"
#include "platform/data/engine/engine_api.h"

namespace quillbox {

class TAdsDataSet;

// What the engine says about one field, and where its value lies in a record image.
struct TACEFieldDef {
  std::string name;
  int number = 0;  // from 1
  int offset = 0;
  int length = 0;
  int type = 0;  // TAdsFieldType
  int decimals = 0;
  int permissions = 0;  // 2 update, 4 insert
  bool modified = false;
  int blob = -1;  // its place among the fields that live outside the record
};

inline bool IsBlobKind(int engine_type) { return engine_type >= kAdsMemo && engine_type <= kAdsVarChar; }

// One entry for each field of the table, in its order.
class TACEFieldDefs : public std::vector<TACEFieldDef> {
 public:
  int IndexOf(std::string_view name) const;  // ignores case; -1 when absent
};

TFieldType DeclaredType(const TACEFieldDef& def);  // ftUnknown for a kind that has no fields
int DeclaredSize(const TACEFieldDef& def);

// In the two functions below `image` is a whole record image. Blobs are empty when
// the 32-bit marker in their place is 0; their content lies elsewhere.
bool IsFieldEmptyRaw(const TACEFieldDef& def, const char* image, int table_type);
// False when there is no value, also when the bytes make no sense for the type.
// Texts in `data` point into the image.
bool DecodeFieldValue(const TACEFieldDef& def, const char* image, int table_type, FieldData* data);
// `data` null: no value. Raises, and leaves the image alone, when it does not fit.
void EncodeFieldValue(const TACEFieldDef& def, const FieldData* data, int table_type, char* image,
                      const TAdsDataSet* data_set);

}  // namespace quillbox
