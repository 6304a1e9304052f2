#include "wordproc/document/undo/kinds.h"

#include "wordproc/document/defs/messages.h"

namespace quillbox::wp {
namespace {

TWPVCLString MessageOf(UndoAction action) {
  switch (action) {
    case UndoAction::None: return meutNone;
    case UndoAction::Input: return meutInput;
    case UndoAction::DeleteText: return meutDeleteText;
    case UndoAction::ChangeAttributes: return meutChangeAttributes;
    case UndoAction::ChangeIndent: return meutChangeIndent;
    case UndoAction::ChangeSpacing: return meutChangeSpacing;
    case UndoAction::ChangeAlignment: return meutChangeAlignment;
    case UndoAction::ChangeTabs: return meutChangeTabs;
    case UndoAction::ChangeBorder: return meutChangeBorder;
    case UndoAction::DeleteSelection: return meutDeleteSelection;
    case UndoAction::DragAndDrop: return meutDragAndDrop;
    case UndoAction::Paste: return meutPaste;
    case UndoAction::InsertGraphic:
    case UndoAction::MoveGraphic:
    case UndoAction::ResizeGraphic: return meutChangeGraphic;
    case UndoAction::ChangeTable: return meutChangeTable;
    case UndoAction::UpdateStyle: return meutUpdateStyle;
    default: return meutAny;
  }
}

}  // namespace

const std::string& WPUndoKindText(UndoAction action) { return WPLoadMessage(MessageOf(action)); }

}  // namespace quillbox::wp
