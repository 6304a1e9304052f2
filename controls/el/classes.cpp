#include "controls/el/classes.h"

#include "controls/el/boxes/color_combo.h"
#include "controls/el/boxes/panel.h"
#include "controls/el/boxes/url_label.h"
#include "controls/el/buttons/popup_button.h"
#include "controls/el/forms/form_persist.h"
#include "controls/el/menus/menus.h"
#include "platform/base/properties.h"

namespace quillbox::el {

void RegisterElClasses() {
  RegisterClass<TElIniFile>();
  RegisterClass<TElSoundMap>();
  RegisterClass<TElHook>();
  RegisterClass<TElImageForm>();
  RegisterClass<TElFormPersist>();
  RegisterClass<TElPopupButton>();
  RegisterClass<TElPanel>();
  RegisterClass<TElAdvancedComboBox>();
  RegisterClass<TElColorCombo>();
  RegisterClass<TElURLLabel>();
  RegisterClass<TElMenuItem>();
  RegisterClass<TElMainMenu>();
  RegisterClass<TElPopupMenu>();
}

}  // namespace quillbox::el
