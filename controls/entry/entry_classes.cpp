#include "controls/entry/entry_classes.h"

#include "controls/entry/color_button.h"
#include "controls/entry/image_plus.h"
#include "controls/entry/ini_store.h"
#include "controls/entry/knob.h"
#include "controls/entry/meter.h"
#include "controls/entry/notebook.h"
#include "controls/entry/numeric_edit.h"
#include "controls/entry/outline.h"
#include "controls/entry/ovc_combo_box.h"
#include "controls/entry/rotated_label.h"
#include "platform/base/properties.h"

namespace quillbox {

void RegisterEntryClasses() {
  RegisterClass<TdfsColorButton>();
  RegisterClass<TImagePlus>();
  RegisterClass<TKnob>();
  RegisterClass<TNumEdit>();
  RegisterClass<TOutlineCPlus>();
  RegisterClass<TOutlinePlus>();
  RegisterClass<TOvcAttachedLabel>();
  RegisterClass<TOvcComboBox>();
  RegisterClass<TOvcController>();
  RegisterClass<TOvcIniFileStore>();
  RegisterClass<TOvcMeter>();
  RegisterClass<TOvcNotebook>();
  RegisterClass<TOvcRotatedLabel>();
  RegisterClass<TOvcTabPage>();
  RegisterClass<TOvcTimerPool>();

  static const ClassInfo older_page_name = ClassTable<TOvcTabPage>("TOvcPageContainer", TOvcTabPage::Info());
  RegisterClass(older_page_name, [](TComponent* notebook) -> TPersistent* { return new TOvcTabPage(notebook); });
}

}  // namespace quillbox
