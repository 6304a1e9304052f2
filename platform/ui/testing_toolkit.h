#pragma once

#include <string>

#include "platform/ui/forms.h"

namespace quillbox::testing {

// Cancels an open menu, or a dialog that is the toolkit's own and no TForm, such as that of the
// printer. These wait for the user, so call it from a timer. False: there is none.
bool CancelToolkitWindow();
void PressEnterInToolkitWindow();

// Works the toolkit's dialog for files, or for printing, by its keys: types a name unless it is
// empty, then chooses a type unless that is empty, and accepts. False: there is none, or it stays open.
bool AnswerFileWindow(const std::string& name, const std::string& type = {});

// As when the pointer rests on it.
void AskForHint(TWinControl& control);

// By the cross in its title bar.
void CloseByTitleBar(TForm& form);

// The key is on its way: it arrives with the next events.
void SendLetterLater(TWinControl& control, char letter);

// She has worked in another program, and the desktop leads her back to this window.
void ComeBackTo(TForm& form);

// As long as it lives, questions have their buttons in GNOME's order: "Yes" at the end.
struct GnomeButtonOrder {
  GnomeButtonOrder();
  ~GnomeButtonOrder();
};

}  // namespace quillbox::testing
