#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "tableaccess/aliases.h"
#include "tableaccess/connection.h"
#include "tableaccess/data_set.h"

namespace quillbox {
namespace {

constexpr std::string_view kDefaultIndex = "ADS_DEFAULT";

}  // namespace

// ---- Choosing the order ----

std::string TAdsDataSet::GetIndexName() const {
  if (index_kind_ == IndexKind::DictionaryDefault) return std::string(kDefaultIndex);
  return index_kind_ == IndexKind::Name ? index_name_ : std::string();
}

std::string TAdsDataSet::GetIndexFieldNames() const {
  return index_kind_ == IndexKind::Fields ? index_fields_ : std::string();
}

void TAdsDataSet::SetIndexName(const std::string& tag) {
  const IndexKind kind = tag.empty()                    ? IndexKind::None
                         : SameText(tag, kDefaultIndex) ? IndexKind::DictionaryDefault
                                                        : IndexKind::Name;
  SelectIndex(kind, tag, {});
  if (GetActive() && master_.Active() && !master_.Fields().empty()) MasterChanged();
}

void TAdsDataSet::SetIndexFieldNames(const std::string& fields) {
  const std::string names(Trimmed(fields));
  SelectIndex(names.empty() ? IndexKind::None : IndexKind::Fields, {}, names);
}

void TAdsDataSet::SelectIndex(IndexKind kind, const std::string& name, const std::string& fields) {
  if (GetActive()) CheckBrowseMode();
  if (scoped_)
    SetScoped(false);
  else if (table_)
    ResetCursorRange();
  const IndexKind old_kind = std::exchange(index_kind_, kind);
  const std::string old_name = std::exchange(index_name_, name);
  const std::string old_fields = std::exchange(index_fields_, fields);
  if (!table_) return;
  try {
    SwitchIndex();
  } catch (...) {
    index_kind_ = old_kind;
    index_name_ = old_name;
    index_fields_ = old_fields;
    throw;
  }
  Resync();
}

void TAdsDataSet::SwitchIndex() {
  UpdateCursorPos();
  TAdsHandle order = table_;
  switch (index_kind_) {
    case IndexKind::None: break;
    case IndexKind::Name: Check(AdsGetIndexHandle(table_, index_name_, order)); break;
    case IndexKind::DictionaryDefault: Check(AdsGetIndexHandle(table_, default_tag_, order)); break;
    case IndexKind::Fields: {
      const TIndexDef* const def = IndexDefs().FindForFields(index_fields_);
      if (!def) Raise("Not a valid index field name:" + index_fields_);
      Check(AdsGetIndexHandle(table_, def->name, order));
    }
  }
  order_ = order;
}

void TAdsDataSet::ApplyDefaultIndex() {
  if (!connection_ || !connection_->IsDictionaryConnection()) return;
  constexpr int kDefaultIndexProperty = 213;
  std::string tag;
  const std::uint32_t code =
      AdsDDGetTableProperty(connection_->GetConnectionHandle(), table_name_, kDefaultIndexProperty, tag);
  if (code == kAdsNoProperty && index_kind_ == IndexKind::DictionaryDefault) index_kind_ = IndexKind::None;
  if (code != kAdsOk) return;
  default_tag_ = tag;
  if (index_kind_ == IndexKind::None && !Loading()) index_kind_ = IndexKind::DictionaryDefault;
}

// ---- What the engine knows of its indexes ----

void TAdsDataSet::UpdateIndexDefs() {
  TIndexDefs& defs = MutableIndexDefs();
  if (defs.Updated) return;
  const TAdsHandle table = table_ ? table_ : OpenCursorHandle();
  const auto close = [&] {
    if (!table_) AdsCloseTable(table);
  };
  try {
    defs.Clear();
    std::vector<TAdsHandle> orders;
    Check(AdsGetAllIndexes(table, orders));
    for (const TAdsHandle order : orders) {
      TIndexDef def;
      int segments = 0;
      Check(AdsGetIndexName(order, def.name));
      Check(AdsGetNumSegments(order, segments));
      for (int i = 0; i < segments; ++i) {
        std::string field;
        Check(AdsGetSegmentFieldname(order, i, field));
        def.fields += (i > 0 ? ";" : "") + UpperCase(field);
      }
      Check(AdsIsIndexDescending(order, def.descending));
      Check(AdsIsIndexUnique(order, def.unique));
      defs.Add(std::move(def));
    }
  } catch (...) {
    close();
    throw;
  }
  close();
  defs.Updated = true;
}

std::string TAdsDataSet::ActiveIndexFields() {
  if (index_kind_ == IndexKind::None || index_kind_ == IndexKind::Fields) return GetIndexFieldNames();
  const TIndexDefs& defs = IndexDefs();
  const int place = defs.IndexOf(index_kind_ == IndexKind::Name ? index_name_ : default_tag_);
  return place < 0 ? std::string() : defs[place].fields;
}

int TAdsDataSet::GetSegmentCount() const {
  int count = 0;
  if (ActiveIndexHandle()) Check(AdsGetNumSegments(order_, count));
  return count;
}

int TAdsDataSet::GetSegmentFieldNum(int index) const {
  if (!ActiveIndexHandle()) Raise("Internal Error: GetSegmentFieldNum : No Active Index");
  std::string name;
  int number = 0;
  Check(AdsGetSegmentFieldname(order_, index, name));
  Check(AdsGetFieldNum(table_, name, number));
  return number;
}

TField* TAdsDataSet::GetSegmentField(int index) const {
  return FindField(ace_fields_[GetSegmentFieldNum(index) - 1].name);
}

bool TAdsDataSet::GetIsIndexField(const TField& field) const {
  const int count = GetSegmentCount();
  if (State() == TDataSetState::SetKey && count == 0) return true;
  if (field.FieldNo() <= 0) return false;
  for (int i = 0; i < count; ++i) {
    if (GetSegmentFieldNum(i) == field.FieldNo()) return true;
  }
  return false;
}

// ---- Index files ----

void TAdsDataSet::OpenIndexFile(const std::string& name) {
  if (!table_) Raise("Table must be Active.");
  std::vector<TAdsHandle> orders;
  Check(AdsOpenIndex(table_, HasPathSeparator(name) ? name : JoinPath(GetDatabasePath(), name), orders));
  MutableIndexDefs().Updated = false;
}

void TAdsDataSet::CloseIndexFile(const std::string& name) {
  if (!table_) Raise("Table must be Active.");
  constexpr int kNameAndExtension = 2;
  const std::string wanted = ExtractFileName(name);
  const auto lies_there = [&](TAdsHandle order) {
    std::string file;
    Check(AdsGetIndexFilename(order, kNameAndExtension, file));
    return AnsiSameText(file, wanted);
  };
  std::vector<TAdsHandle> orders;
  Check(AdsGetAllIndexes(table_, orders));
  for (const TAdsHandle order : orders) {
    if (!lies_there(order)) continue;
    if (ActiveIndexHandle() && lies_there(order_)) SetIndexName({});
    Check(AdsCloseIndex(order));
    break;
  }
  MutableIndexDefs().Updated = false;
}

}  // namespace quillbox
