#pragma once

#include <string>

#include "platform/ui/forms.h"
#include "wordproc/ui/base/tools_context.h"

namespace quillbox::wp {

Localization BuiltInLocalization();
Localization& WPLocalization();  // that of WPContext()

// A window that is offered for translation. The last step of a descendant's constructor is
// FormCreated(), and it is freed with Free() or by its owner.
class TWPLocalizeForm : public TForm {
 public:
  using TForm::TForm;

  bool NoLoad = false;
  bool NoSave = false;
  std::string LocalizePrefix;
  std::string LocalizeName;  // empty: the component's

  virtual void LoadLocalization();
  virtual void SaveLocalization();
  virtual std::string GetLocalizeName() const;

 protected:
  void FormCreated();
  void BeforeDestruction() override;
};

}  // namespace quillbox::wp
