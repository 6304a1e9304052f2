#pragma once

#include "controls/el/store/ini_file.h"
#include "controls/el/tools/multi_tree.h"

// Published properties in the store's current key. What the store lacks leaves a property as it is.
namespace quillbox::el {

// All of them but floating-point numbers; nested objects and collections get keys of their own.
void SaveObjectProperties(TPersistent& object, TElIniFile& store);
void LoadObjectProperties(TPersistent& object, TElIniFile& store);
void SaveCollection(TCollection& collection, const std::string& name, TElIniFile& store);
void LoadCollection(TCollection& collection, const std::string& name, TElIniFile& store);  // adds no items

struct TElPropData {
  enum class Kind : unsigned char { Object, Property, CollectionItem };
  Kind kind = Kind::Object;
  bool store_all = false;
  std::string name;  // of an item: "Columns<2>"
};

// Says which properties of a form's components are kept. Its items carry TElPropData; those at
// the top name components.
class TElStoredProps : public TElMTree {
 public:
  void SaveProperties(TComponent& form, TElIniFile& store) const;
  void RestoreProperties(TComponent& form, TElIniFile& store) const;

 protected:
  void DoSaveData(TElMTreeItem& item, TStream& stream) override;
  void DoLoadData(TElMTreeItem& item, TStream& stream) override;
};

}  // namespace quillbox::el
