#include "wordproc/document/lists/item_lists.h"

namespace quillbox::wp {

int TWPInsertpointList::AddInsertpoint(std::string name, std::string text1, std::string text2, int value) {
  const int number = Add();
  SetItemName(number, name);
  Insertpoint& point = *Current();
  point.Text1 = std::move(text1);
  point.Text2 = std::move(text2);
  point.Value = value;
  return number;
}

int TWPFootnoteList::AddEntry(std::u16string text, char16_t kind, int value) {
  const int number = Add();
  Footnote& note = *Current();
  note.Text = std::move(text);
  note.Kind = kind;
  note.Value = value;
  return number;
}

int TWPTableList::AddTableEntry(const TableValues& values) {
  const int number = Add();
  SetTableInfo(number, values);
  return number;
}

int TWPTableList::AddTable(const TableValues& values) {
  return ReuseCurrent && Current() ? CurrentNumber() : AddTableEntry(values);
}

void TWPTableList::SetTableInfo(int number, const TableValues& values) {
  TWPTable* table = TableOf(number);
  if (!table) return;
  if (table->Name != values.Name) SetItemName(number, values.Name);
  static_cast<TableValues&>(*table) = values;
}

bool TWPTableList::GetTableInfo(int number, int& left, int& right) const {
  const TWPTable* table = TableOf(number);
  left = table ? table->Left : 0;
  right = table ? table->Right : 0;
  return table != nullptr;
}

}  // namespace quillbox::wp
