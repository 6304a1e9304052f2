#pragma once

namespace quillbox {

class TForm;
class TPopupMenu;

// Makes the shortcuts of a popup menu work in a window, behind those of the window's own menu, for as
// long as both live.
void FollowShortCuts(TForm& form, TPopupMenu& menu);

}  // namespace quillbox
