#include "wordproc/ui/editor/text_objects.h"

#include "platform/base/numbers.h"
#include "platform/ui/forms.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/engine/objects/control_object.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

constexpr unsigned kActivationMilliseconds = 500;  // a second click within them is a double one

int PixelsToTwips(int pixels) { return MulDiv(std::max(pixels, 0), kTwipsPerInch, kScreenPixelsPerInch); }

}  // namespace

EditorObjects::EditorObjects(TWPCustomRtfEdit& editor) : PartOf(editor) {
  TWPObjectEnv& objects = editor.ObjectEnv;
  objects.CanEdit = [this] { return editor_.CanEditByMouse(); };
  objects.OnChanged = [this](TObject*) { editor_.Changed(); };
  objects.OnObjectMove = [this](TObject*, TTextObj& entry, TPoint to) { MovePositionedObject(entry, to); };
  objects.OnObjectDrop = [this](TObject*, TTextObj& entry, TextPos to) { MoveObjectChar(entry, to); };
  objects.OnTextObjectEdit = [this](TObject*, TTextObj& entry, bool editing) {
    Fire(OnTextObjectEdit, entry, editing);
  };
}

// ---- New objects ----

void EditorObjects::InitTextObject(ObjectPtr& object, bool& call_again) {
  if (!object) return;
  const ObjectPtr kept = object;
  kept->OnLoadStream = OnTextObjectLoadStreamEvent;
  if (auto* with_control = dynamic_cast<ControlObject*>(kept.get())) RelayEventsOf(*with_control);
  if (!kept->DataLoaded && !kept->StreamName.empty()) FetchLinkedData(*kept);
  if (OnTextObjectCheckProperties && object) OnTextObjectCheckProperties(kept.get(), call_again);
}

void EditorObjects::FetchLinkedData(TWPObject& object) {
  auto* image = dynamic_cast<TWPOImageObject*>(&object);
  const bool asks_for_picture = image && text_.Events.OnHTMLBitmapRequest;
  if (asks_for_picture) {
    Picture picture;
    Fire(text_.Events.OnHTMLBitmapRequest, object.StreamName, picture);
    object.DataLoaded = !picture.Empty();
    if (object.DataLoaded) image->SetPicture(picture);
  }
  if (asks_for_picture || OnTextObjectLoadStreamEvent) return object.AskForData(TWPOCurrState::Initialized);
  object.DataLoaded = true;  // it is looked for only once
  IgnoringErrors([&] { LoadLinkedFile(text_, object); });
}

// ---- Controls in the text ----

void EditorObjects::RelayEventsOf(ControlObject& object) {
  // Undo steps and other documents may keep the object longer than the editor lives.
  const auto life = editor_.Life();
  object.OnMouseDown = [this, life](TObject* control, TMouseButton button, TShiftState shift, int x, int y) {
    if (!life.expired()) ControlMouse(OnTextObjectMouseDown, control, button, shift, {x, y});
  };
  object.OnMouseUp = [this, life](TObject* control, TMouseButton button, TShiftState shift, int x, int y) {
    if (!life.expired()) ControlMouse(OnTextObjectMouseUp, control, button, shift, {x, y});
  };
  object.OnMouseMove = [this, life](TObject* control, TShiftState shift, int x, int y) {
    if (!life.expired()) ControlMouse(OnTextObjectMouseMove, control, mbLeft, shift, {x, y});
  };
  object.OnClick = [this, life](TObject* control) {
    if (!life.expired()) ControlClick(control);
  };
}

TTextObj* EditorObjects::EntryOfControl(TObject* control) const {
  const auto* component = dynamic_cast<const TControl*>(control);
  const auto* object = component ? dynamic_cast<const TWPObject*>(component->TagObject) : nullptr;
  return object ? editor_.ObjectEnv.FindReference(object) : nullptr;
}

void EditorObjects::ControlMouse(const TTextObjectMouseEvent& event, TObject* control, TMouseButton button,
                                 TShiftState shift, TPoint at) {
  if (TTextObj* entry = EntryOfControl(control))
    IgnoringErrors([&] { Fire(event, *entry, *entry->Object, button, shift, at); });
}

void EditorObjects::ControlClick(TObject* control) {
  bool ignore = true;
  if (TTextObj* entry = EntryOfControl(control))
    IgnoringErrors([&] { Fire(OnTextObjectClick, *entry, *entry->Object, ignore); });
}

// ---- The editor's own mouse ----

TTextObj* EditorObjects::ObjectAtPoint(TPoint at) const {
  TTextObj* entry = editor_.ObjectEnv.ObjectAtPoint(engine_.View.FromWindow(at));
  if (!entry || !entry->Object) return nullptr;
  const bool is_field = dynamic_cast<TWPObjectField*>(entry->Object.get()) != nullptr;
  return !is_field || text_.EditOptions.Has(wpFieldObjectsAsGraphicObjects) ? entry : nullptr;
}

void EditorObjects::FireMouse(const TTextObjectMouseEvent& event, TMouseButton button, TShiftState shift,
                              TPoint at) {
  TTextObj* entry = event ? ObjectAtPoint(at) : nullptr;
  if (!entry) return;
  const ObjectPtr object = entry->Object;
  object->Reference = entry;
  Fire(event, *entry, *object, button, shift, at - engine_.View.ToWindow(entry->Rect.TopLeft()));
}

bool EditorObjects::MouseDown(TMouseButton button, TShiftState shift, TPoint at) {
  if (!text_.EditOptions.Has(wpObjectSelecting) || !ObjectAtPoint(at)) return false;
  FireMouse(OnTextObjectMouseDown, button, shift, at);
  if (shift.double_click) Click(at, true);
  return true;
}

void EditorObjects::MouseMove(TMouseButton button, TShiftState shift, TPoint at) {
  FireMouse(OnTextObjectMouseMove, button, shift, at);
}

void EditorObjects::MouseUp(TMouseButton button, TShiftState shift, TPoint at) {
  FireMouse(OnTextObjectMouseUp, button, shift, at);
}

bool EditorObjects::Click(TPoint at, bool is_double) {
  TTextObj* entry = text_.EditOptions.Has(wpObjectSelecting) ? ObjectAtPoint(at) : nullptr;
  if (!entry) return false;
  const ObjectPtr object = entry->Object;
  object->Reference = entry;
  bool ignore = false;
  if (is_double && OnTextObjectEdit)
    Fire(OnTextObjectEdit, *entry, object->Editing);
  else
    Fire(OnTextObjectClick, *entry, *object, ignore);
  if (ignore || ObjectAtPoint(at) != entry) return true;

  const bool again = clicked_ == object.get() && GetTickCount() - click_time_ < kActivationMilliseconds;
  is_double || again ? object->DoubleClicked() : object->Clicked();
  clicked_ = object.get();
  click_time_ = GetTickCount();
  if (editor_.ObjectEnv.FramedEntry() == entry) PutCursorAt(*entry);
  editor_.Display.UpdateCaret();
  Fire(engine_.Events.OnTextObjectSelect, *entry, editor_.ObjectEnv.FramedEntry() == entry);
  return true;
}

// Toolbar and ruler then concern the picture's paragraph, and not one that may be out of sight.
void EditorObjects::PutCursorAt(const TTextObj& entry) {
  const TextPos place = entry.Type == RefType::InLine ? FindCharacterOf(entry) : TextPos{};
  if (!place) return;
  text_.Cursor = place;
  text_.History.NewUndoLevel();
  engine_.Moves.ForgetPreferredColumn();
  editor_.UpdateWritingAttr();
}

void EditorObjects::ForgetClicked() {
  if (clicked_ && clicked_->Editing) clicked_->StopEdit();
  clicked_ = nullptr;
}

// ---- Moves that the frame reports ----

TextPos EditorObjects::FindCharacterOf(const TTextObj& entry) const {
  TextPos place{text_.FirstPar(), 0};
  return NextObjectMark(place, {entry.Number}) != 0 ? place : TextPos{};
}

void EditorObjects::MovePositionedObject(TTextObj& entry, TPoint to) {
  const TextPos from = FindCharacterOf(entry);
  if (!from) return;
  const int resolution = engine_.Layout.Settings.Resolution;
  const int y = MulDiv(std::max(to.y, 0), resolution, kScreenPixelsPerInch);
  TWPParRecord& anchor = *engine_.Positions.FindLineAtPoint({0, y}).line.par;
  TPoint origin{0, engine_.Layout.Of(anchor).Top()};
  if (entry.Type == RefType::PageRelative)
    origin = {-engine_.Layout.ToUnits(text_.Header.Page.LeftMargin),
              engine_.Layout.EditedPages()[engine_.Layout.PageAt(y)].PaperTop()};
  {
    const SeparateStep step(text_, UndoAction::MoveGraphic);
    text_.History.SaveObjectUndo(&entry, SnapshotKind::ObjectPlace, UndoAction::MoveGraphic);
    entry.RelX = PixelsToTwips(to.x - MulDiv(origin.x, kScreenPixelsPerInch, resolution));
    entry.RelY = PixelsToTwips(to.y - MulDiv(origin.y, kScreenPixelsPerInch, resolution));
    if (from.par != &anchor) {
      editor_.ObjectEnv.InsertObjectChar({&anchor, 0}, entry.Number);
      editor_.ObjectEnv.DeleteObjectChar(*from.par, entry.Number);
    }
    engine_.FormatParagraph(anchor);
    engine_.FormatAndShow();
    engine_.Repaint();
  }
  editor_.Changed();
  Fire(OnTextObjectMove, entry, *entry.Object);
}

void EditorObjects::MoveObjectChar(TTextObj& entry, TextPos to) {
  const TextPos from = FindCharacterOf(entry);
  if (!from || !to) return;
  if (to.par == from.par && to.offset > from.offset) --to.offset;
  if (to != from && !IsProtectedPos(text_, to)) {
    {
      const SeparateStep step(text_, UndoAction::MoveGraphic);
      editor_.ObjectEnv.DeleteObjectChar(*from.par, entry.Number);
      editor_.ObjectEnv.InsertObjectChar(to, entry.Number);
      engine_.FormatAndShow();
    }
    editor_.Changed();
  }
  Fire(OnTextObjectMove, entry, *entry.Object);
}

}  // namespace quillbox::wp
