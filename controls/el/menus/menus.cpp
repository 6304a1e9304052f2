#include "controls/el/menus/menus.h"

#include "controls/el/tools/change.h"
#include "controls/el/tools/tools.h"
#include "platform/ui/forms.h"
#include "platform/ui/short_cuts.h"

namespace quillbox::el {
namespace {

using Kind = TControlEvent::Kind;

constexpr int kMenuFontSize = 9;

}  // namespace

// ---- The look ----

TElMenu::TElMenu(TComponent& menu, TMenuItem& root) : root_item_(static_cast<TElMenuItem&>(root)), menu_(menu) {
  root_item_.owner_menu_ = this;
  font_.SetSize(kMenuFontSize);
  font_.OnChange = images_.OnChange = [this](TObject*) { UpdateItems(); };
}

TElMenu::~TElMenu() { root_item_.owner_menu_ = nullptr; }

void TElMenu::SetDrawStyle(TDrawStyle style) {
  if (!menu_.Loading()) OwnerDraw = true;
  if (Changes(draw_style_, style)) UpdateItems();
}

void TElMenu::SetSystemFont(bool on) {
  system_font_ = on;
  if (on) font_.Assign(TFont(TFont().GetName(), kMenuFontSize));
}

void TElMenu::SetImages(TImageList* list) {
  if (TImageList* old = GetImages()) old->UnRegisterChanges(images_);
  if (list) list->RegisterChanges(images_);
  UpdateItems();
}

void TElMenu::SetRightToLeft(bool on) {
  if (Changes(right_to_left_, on)) UpdateItems();
}

void TElMenu::SetIsHTML(bool on) {
  if (on == GetIsHTML()) return;
  render_ = on ? std::make_unique<TElHTMLRender>() : nullptr;
  if (on) {
    render_->OnImageNeeded = [this](TObject*, const std::string& source, const TBitmap*& image) {
      if (OnImageNeeded) OnImageNeeded(&menu_, source, image);
    };
  }
  UpdateItems();
}

// ---- The bar ----

TElMainMenu::TElMainMenu(TComponent* owner)
    : TMainMenu(owner, std::make_unique<TElMenuItem>(nullptr)), TElMenu(*this, TMainMenu::Items()) {
  hook_.OnAfterProcess = [this](TObject*, TControlEvent& event, bool&) {
    if (event.kind == Kind::VisibleChanged) FormVisibilityChanged();
  };
  hook_.SetControl(GetOwnerForm(owner));
  hook_.SetActive(true);
}

void TElMainMenu::UpdateItems() {
  RightToLeft = GetRightToLeft();
  ++Revision;
}

void TElMainMenu::FormVisibilityChanged() {
  const TForm* main = Application().MainForm();
  if (!AutoMerge || !main || main == hook_.GetControl()) return;
  for (int i = 0; i < main->ComponentCount(); ++i) {
    auto* host = dynamic_cast<TElMainMenu*>(main->Components(i));
    if (host && hook_.GetControl()->GetVisible()) return host->Merge(this);
    if (host && root_item_.ParentMenu() == host) return host->Merge(nullptr);
  }
}

// ---- The popup menu ----

TElPopupMenu::TElPopupMenu(TComponent* owner)
    : TPopupMenu(owner, std::make_unique<TElMenuItem>(nullptr)), TElMenu(*this, TPopupMenu::Items()) {
  TForm* form = GetOwnerForm(owner);
  if (!form) throw EInvalidOperation("Invalid class typecast");
  FollowShortCuts(*form, *this);
}

unsigned TElPopupMenu::TextAlignment() const {
  return Alignment == paCenter ? dtCenter : Alignment == paRight ? dtRight : dtLeft;
}

TPopupMenu::Manner TElPopupMenu::PopupManner() const {
  if (PulledDown) return {};
  return {Alignment == paLeft ? 100 : Alignment == paCenter ? 50 : 0, TrackButton == tbRightButton, MenuAnimation};
}

}  // namespace quillbox::el
