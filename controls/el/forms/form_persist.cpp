#include "controls/el/forms/form_persist.h"

#include <algorithm>
#include <utility>

#include "controls/el/tools/change.h"
#include "controls/el/tools/tools.h"
#include "platform/base/filer.h"
#include "platform/base/reference_property.h"
#include "platform/ui/window_limits.h"

namespace quillbox::el {
namespace {

using Kind = TControlEvent::Kind;

constexpr int kFarthest = 100'000;

}  // namespace

const ClassInfo& TElMinMaxInfo::Class() const {
  using T = TElMinMaxInfo;
  static const ClassInfo info = ClassTable<T>("TElMinMaxInfo", TPersistent::Info())
                                    .Field("MaxPosX", &T::MaxPosX, std::int64_t{0})
                                    .Field("MaxPosY", &T::MaxPosY, std::int64_t{0})
                                    .Field("MaxSizeX", &T::MaxSizeX, std::int64_t{0})
                                    .Field("MaxSizeY", &T::MaxSizeY, std::int64_t{0})
                                    .Field("MaxTrackX", &T::MaxTrackX, std::int64_t{0})
                                    .Field("MaxTrackY", &T::MaxTrackY, std::int64_t{0})
                                    .Field("MinTrackX", &T::MinTrackX, std::int64_t{0})
                                    .Field("MinTrackY", &T::MinTrackY, std::int64_t{0});
  return info;
}

void TElMinMaxInfo::Assign(const TPersistent& source) {
  if (!dynamic_cast<const TElMinMaxInfo*>(&source)) return TPersistent::Assign(source);
  CopyProperties(source, *this);
}

const ClassInfo& TElFormPersist::Info() {
  using T = TElFormPersist;
  static const ClassInfo info =
      ClassTable<T>("TElFormPersist", TComponent::Info())
          .Add(ReferenceField("Storage", &T::Storage))
          .Object("MinMaxInfo", &T::MinMaxInfo)
          .Field("StoragePath", &T::StoragePath, std::string())
          .Property("Active", &T::GetActive, &T::SetActive, true)
          .Set("PersistOptions", {"epoState", "epoPosition", "epoProperties", "epoActiveControl", "epoSize"},
               &T::PersistOptions, epoState | epoPosition | epoSize)
          .Property("TopMost", &T::GetTopMost, &T::SetTopMost, false)
          .Property("Flipped", &T::GetFlipped, &T::SetFlipped, false);
  return info;
}
const ClassInfo& TElFormPersist::Class() const { return Info(); }

TElFormPersist::TElFormPersist(TComponent* owner) : TComponent(owner), form_(GetOwnerForm(owner)) {
  hook_.OnBeforeProcess = [this](TObject*, TControlEvent& event, bool&) {
    if (event.kind == Kind::VisibleChanged) VisibilityChanges();
  };
  hook_.OnAfterProcess = [this](TObject*, TControlEvent& event, bool&) {
    if (event.kind == Kind::VisibleChanged || event.kind == Kind::Resize) ApplyLimits();
  };
  hook_.SetControl(form_.Get());
  hook_.SetActive(true);
}

void TElFormPersist::DefineProperties(TFiler& filer) {
  const auto read = [this](TStream& stream) {
    StoredProps.Clear();
    StoredProps.LoadFromStream(stream);
  };
  filer.DefineBinaryProperty(
      "PropsToStore", read, [this](TStream& s) { StoredProps.SaveToStream(s); }, true);
}

void TElFormPersist::Loaded() {
  TComponent::Loaded();
  if (flipped_) ApplyFlipped();
}

// A window that is still open when it is freed has not been hidden.
void TElFormPersist::BeforeDestruction() {
  if (!form_ || !form_->BeingDestroyed() || !form_->Showing()) return;
  try {
    SaveState();
  } catch (const Exception&) {
    // Its place is worth no message now.
  }
}

// Before the window is seen, so that it does not jump; and before it is gone, while it still has its frame.
void TElFormPersist::VisibilityChanges() {
  try {
    if (form_->GetVisible()) {
      RestoreState();
      RestoreProperties();
      DoRestore();
    } else {
      SaveState();
      SaveProperties();
      DoSave();
    }
  } catch (const std::exception& error) {
    Application().HandleException(error);
  }
}

void TElFormPersist::DoSave() {
  if (OnSave) OnSave(this);
}
void TElFormPersist::DoRestore() {
  if (OnRestore) OnRestore(this);
}

// ---- The store ----

std::string TElFormPersist::StorageKey() const {
  return StoragePath + Storage->GetDelimiter() + Owner()->GetName();
}

void TElFormPersist::SaveState() {
  if (!GetActive() || !Storage || !form_) return;
  const OpenedKey key(*Storage, StorageKey(), true);
  if (!key) return;
  if (PersistOptions & epoState) {
    Storage->WriteInteger("", "State", form_->GetWindowState());
    Storage->WriteBool("", "Topmost", top_most_);
  }
  const TWinControl* active = form_->GetActiveControl();
  if ((PersistOptions & epoActiveControl) && active && !active->GetName().empty())
    Storage->WriteString("", "Active control", active->GetName());
  const TRect bounds = form_->NormalBounds();
  if (PersistOptions & epoSize) {
    Storage->WriteInteger("", "Width", bounds.Width());
    Storage->WriteInteger("", "Height", bounds.Height() + (flipped_ ? unflipped_height_ - form_->GetHeight() : 0));
  }
  if (PersistOptions & epoPosition) {
    Storage->WriteInteger("", "Left", bounds.left);
    Storage->WriteInteger("", "Top", bounds.top);
  }
}

void TElFormPersist::RestoreState() {
  if (!GetActive() || !Storage || !form_) return;
  const OpenedKey key(*Storage, StorageKey(), true);
  if (!key) return;
  std::string name;
  if ((PersistOptions & epoActiveControl) && Storage->ReadString("", "Active control", name, "")) {
    auto* control = dynamic_cast<TWinControl*>(form_->FindComponent(name));
    if (control && form_->ContainsControl(control) && control->CanFocus()) form_->SetActiveControl(control);
  }
  if (form_->GetWindowState() == wsNormal) RestoreBounds();
  int state = wsNormal;
  if (!(PersistOptions & epoState) || !Storage->ReadInteger("", "State", state, wsNormal)) return;
  form_->SetWindowState(InRange(wsNormal, wsMaximized, state) ? static_cast<TWindowState>(state) : wsNormal);
  if (bool on_top = false; Storage->ReadBool("", "Topmost", on_top, false)) SetTopMost(on_top);
}

void TElFormPersist::RestoreBounds() {
  const auto read = [this](const char* name, int& value) {
    const bool found = Storage->ReadInteger("", name, value, 0);
    value = std::clamp(value, -kFarthest, kFarthest);
    return found;
  };
  TSize size;
  TPoint place;
  const bool sized =
      (PersistOptions & epoSize) && read("Width", size.cx) && read("Height", size.cy) && size.cx > 0 && size.cy > 0;
  const bool placed = (PersistOptions & epoPosition) && read("Left", place.x) && read("Top", place.y);
  if (!sized) {  // nor is the frame known before the window is there
    const TRect area = Screen().WorkArea();
    const auto within = [](int at, int from, int room) {
      return std::clamp(at, from, std::max(from, from + room));
    };
    if (placed)
      form_->SetBounds(within(place.x, area.left, area.Width() - form_->GetWidth()),
                       within(place.y, area.top, area.Height() - form_->GetHeight()), form_->GetWidth(),
                       form_->GetHeight());
    return;
  }
  if (!placed) place = form_->NormalBounds().TopLeft();
  const TSize least = form_->MinimumSize();
  form_->SetNormalBounds(TRect::Sized(place.x, place.y, Max(size.cx, least.cx), Max(size.cy, least.cy)));
}

void TElFormPersist::SaveProperties() {
  if (!(PersistOptions & epoProperties) || !Storage || !form_) return;
  if (const OpenedKey key(*Storage, StorageKey(), true); key) StoredProps.SaveProperties(*form_, *Storage);
}

void TElFormPersist::RestoreProperties() {
  if (!(PersistOptions & epoProperties) || !Storage || !form_) return;
  if (const OpenedKey key(*Storage, StorageKey(), true); key) StoredProps.RestoreProperties(*form_, *Storage);
}

// ---- The window ----

void TElFormPersist::SetTopMost(bool on) {
  if (Changes(top_most_, on) && form_) form_->SetStayOnTop(on);
}

void TElFormPersist::SetFlipped(bool on) {
  if (Changes(flipped_, on) && !Loading()) ApplyFlipped();
}

void TElFormPersist::ApplyFlipped() {
  if (!form_) return;
  if (flipped_) unflipped_height_ = form_->GetHeight();
  ApplyLimits();
  form_->SetHeight(flipped_ ? 1 : unflipped_height_);  // the title bar is no part of this height
}

void TElFormPersist::ApplyLimits() {
  const TElMinMaxInfo& info = MinMaxInfo;
  const bool maximised = form_->GetWindowState() == wsMaximized;
  TSize most{maximised && info.MaxSizeX ? info.MaxSizeX : info.MaxTrackX,
             maximised && info.MaxSizeY ? info.MaxSizeY : info.MaxTrackY};
  if (flipped_) most = {form_->GetWidth(), 1};
  const TSize least{info.MinTrackX, info.MinTrackY};
  const bool limited = most != TSize() || least != TSize();
  if (std::exchange(limited_, limited) || limited) SetWindowLimits(*form_, least, most);
  if (maximised && info.MaxPosX) form_->SetLeft(info.MaxPosX);
  if (maximised && info.MaxPosY) form_->SetTop(info.MaxPosY);
}

}  // namespace quillbox::el
