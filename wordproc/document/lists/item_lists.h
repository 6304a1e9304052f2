#pragma once

#include <string>

#include "wordproc/document/lists/custom_list.h"

namespace quillbox::wp {

// A place for merged text: the character with afsIsInsertpoint, then text with afsAutomatic.
struct Insertpoint : ListItem {
  std::string Name;
  std::string Text1;
  std::string Text2;
  int Value = 0;
  std::string& Key() { return Name; }
};

class TWPInsertpointList : public TWPCustomList<Insertpoint> {
 public:
  int AddInsertpoint(std::string name, std::string text1 = {}, std::string text2 = {}, int value = 0);
};

struct Footnote : ListItem {
  std::u16string Text;
  int Value = 0;      // its number
  char16_t Kind = 0;  // its mark, as the formats set it
  bool Unnumbered = false;
  std::string Font;  // of its text, which has one look
  int Size = 0;
  int Hanging = 0;  // twips that the text keeps from the edge for the number
  std::string ItemText() const { return Utf16ToAnsi(Text); }
  void SetItemText(std::string_view text) { Text = AnsiToUtf16(text); }
};

class TWPFootnoteList : public TWPCustomList<Footnote> {
 public:
  int AddEntry(std::u16string text, char16_t kind, int value);
};

// What the cells with one TableNo share.
struct TableValues {
  std::string Name;
  std::string Text;  // the application's
  int Left = 0;      // twips inwards from the edges of the text
  int Right = 0;
  int Param = 0;
};
struct TWPTable : ListItem, TableValues {
  std::string& Key() { return Name; }
};

class TWPTableList : public TWPCustomList<TWPTable> {
 public:
  // With ReuseCurrent both answer with the current table; only the first changes it.
  int AddTableEntry(const TableValues& values);
  int AddTable(const TableValues& values = {});
  void SetTableInfo(int number, const TableValues& values);
  bool GetTableInfo(int number, int& left, int& right) const;  // 0, 0 and false for an unknown one
  TWPTable* TableOf(int number) const { return ItemByNumber(number); }
  TWPTable* CurrentTable() const { return Current(); }
};

}  // namespace quillbox::wp
