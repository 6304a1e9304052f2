#include "tableaccess/index_files.h"

#include "tableaccess/data_set.h"

namespace quillbox {

TAdsIndexFiles::TAdsIndexFiles(TAdsDataSet& owner) : owner_(owner) { SetSorted(true); }

int TAdsIndexFiles::Add(const std::string& name) {
  if (owner_.Handle()) owner_.OpenIndexFile(name);
  return TStringList::Add(name);
}

void TAdsIndexFiles::Insert(int, const std::string& name) { Add(name); }

void TAdsIndexFiles::Delete(int index) {
  if (owner_.Handle()) owner_.CloseIndexFile(Get(index));
  TStringList::Delete(index);
}

void TAdsIndexFiles::Clear() {
  if (owner_.Handle()) {
    for (int i = 0; i < GetCount(); ++i) owner_.CloseIndexFile(Text(i));
  }
  TStringList::Clear();
}

// A closed table opens these files, too, when it is asked for its indexes.
void TAdsIndexFiles::Changed() {
  owner_.MutableIndexDefs().Updated = false;
  TStringList::Changed();
}

}  // namespace quillbox
