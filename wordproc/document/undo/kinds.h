#pragma once

#include <cstdint>
#include <string>

namespace quillbox::wp {

// What an undo step keeps and puts back.
enum class SnapshotKind : std::uint8_t {
  None = 0,
  Paragraph = 1,  // properties, cell and text
  Text = 2,       // characters and their attributes
  Indents = 3,
  Spacing = 4,
  Style = 5,
  Alignment = 6,
  Borders = 7,
  Tabs = 8,
  ParInserted = 9,  // recorded after the paragraph came
  ParRemoved = 10,  // recorded before it goes
  Properties = 11,  // all of them, and the cell
  Cell = 12,
  Table = 13,  // the cell and its table's values
  WholeText = 14,
  ObjectSize = 15,
  ObjectPlace = 16,
  StyleCollection = 17,
  PageLayout = 18,
  WritingAttr = 19,
};

// What the user did, for the caption of "Undo".
enum class UndoAction : std::uint8_t {
  None = 0,
  Any = 1,
  Input = 2,
  DeleteText = 3,
  ChangeAttributes = 4,
  ChangeIndent = 5,
  ChangeSpacing = 6,
  ChangeAlignment = 7,
  ChangeTabs = 8,
  ChangeBorder = 9,
  DeleteSelection = 10,
  DragAndDrop = 11,
  Paste = 12,
  InsertGraphic = 13,
  MoveGraphic = 14,
  ResizeGraphic = 15,
  ChangeTable = 16,
  UpdateStyle = 17,
  ChangePage = 19,
};
const std::string& WPUndoKindText(UndoAction action);

}  // namespace quillbox::wp
