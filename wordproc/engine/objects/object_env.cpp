#include "wordproc/engine/objects/object_env.h"

#include "platform/base/numbers.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/objects/frame.h"
#include "wordproc/engine/objects/object_drawing.h"

namespace quillbox::wp {
namespace {

constexpr int kKeepProportions = -1;

// The offset of the first character with afsIsObject for which is_it(character, reference) holds, or -1.
template <class Test>
int FindObjectChar(const TWPParRecord& par, Test is_it) {
  int start = 0;
  for (const AttrRun& run : par.Runs()) {
    for (int i = start; i < run.end && run.attr.Style.Has(afsIsObject); ++i)
      if (is_it(par.CharAt(i), run.attr.Obj)) return i;
    start = run.end;
  }
  return -1;
}

void TakeSize(TWPObject& object, int width, int height) {
  const int natural_width = object.GetNaturalWidth();
  const int natural_height = object.GetNaturalHeight();
  if (natural_width > 0 && natural_height > 0) {
    if (width > 0 && height == kKeepProportions) height = MulDiv(width, natural_height, natural_width);
    if (height > 0 && width == kKeepProportions) width = MulDiv(height, natural_width, natural_height);
  }
  if (width > 0) object.SetWidthTW(width);
  if (height > 0) object.SetHeightTW(height);
}

// Until the layout has measured its text.
void TakeSizeOfText(TWPObject& field, TWPRTFTextInput& engine) {
  const FontRef font = engine.Layout.Fonts.SelectWidthCache(engine.Text.CurrentAttr);
  field.SetWidthTW(engine.Layout.ToTwips(font->Advance(u'0')));
  field.SetHeightTW(engine.Layout.ToTwips(font->height));
}

}  // namespace

TWPObjectEnv::TWPObjectEnv(TWPRTFTextInput& engine) : EditingPart(engine) { engine.ObjectEnv = this; }

TWPObjectEnv::~TWPObjectEnv() {
  if (engine_.ObjectEnv == this) engine_.ObjectEnv = nullptr;
  if (frame_) frame_->Free();
}

// ---- Inserting ----

// The object of that name that is in the text already; it takes over the picture.
ObjectPtr TWPObjectEnv::SharedObject(const std::string& name, const Picture& picture) const {
  const TTextObj* entry = name.empty() ? nullptr : text_.References.FindObjectByName(name);
  if (!entry || entry->Object->NoSharing) return nullptr;
  auto* image = dynamic_cast<TWPOImageObject*>(entry->Object.get());
  if (image && !picture.Empty()) image->SetPicture(picture);
  return entry->Object;
}

int TWPObjectEnv::InsertObjectEx(const ObjectPtr& object, const ObjectInsertion& how) {
  if (!object || !MayEdit()) return 0;
  const auto* image = dynamic_cast<const TWPOImageObject*>(object.get());
  const ObjectPtr shared =
      SharedObject(how.name.empty() ? object->ObjName : how.name, image ? image->GetPicture() : Picture());
  return Insert(shared ? shared : object, how);
}

int TWPObjectEnv::InsertObjectEx(const Picture& picture, const ObjectInsertion& how) {
  if (picture.Empty() || !MayEdit()) return 0;
  if (ObjectPtr shared = SharedObject(how.name, picture)) return Insert(std::move(shared), how);
  ObjectPtr object = WPCreateObjectForExt(picture.IsMetafile() ? ".WMF" : ".BMP");
  auto* image = dynamic_cast<TWPOImageObject*>(object.get());
  if (!image) throw EWPIOClassError(WPLoadMessage(meObjGraphicNotLinked));
  image->SetPicture(picture);
  image->DataLoaded = true;
  const TSize size = picture.Twips();
  image->SetWidthTW(size.cx > 0 ? size.cx : kTwipsPerInch);
  image->SetHeightTW(size.cy > 0 ? size.cy : kTwipsPerInch);
  return Insert(std::move(object), how);
}

int TWPObjectEnv::InsertObjectEx(const TPersistent& source, const ObjectInsertion& how) {
  return InsertObjectEx(PictureOf(source), how);
}

bool TWPObjectEnv::MayEdit() const { return (!CanEdit || CanEdit()) && !engine_.ReadOnly; }

int TWPObjectEnv::Insert(ObjectPtr object, const ObjectInsertion& how) {
  if (dynamic_cast<TWPObjectField*>(object.get())) TakeSizeOfText(*object, engine_);
  if (!how.name.empty()) object->ObjName = how.name;
  if (!how.stream_name.empty()) object->StreamName = how.stream_name;
  if (how.tag != 0) object->ObjTag = how.tag;
  if (text_.Events.OnTextObjectCheck && !object->Initialised) {
    bool call_again = false;
    Fire(text_.Events.OnTextObjectCheck, object, call_again);
    if (!object) return 0;
    object->Initialised = !call_again;
  }
  TakeSize(*object, how.width, how.height);
  const int width = object->UsePageWidth ? text_.Header.Page.TextWidth() : object->GetWidthTW();
  TTextObj* entry = engine_.Typing.InputObjectMark(object, width, object->GetHeightTW());
  if (!entry) return 0;
  entry->Value = object->ObjTag;
  entry->Name = object->Extra;
  return entry->Number;
}

// ---- Their characters ----

int TWPObjectEnv::FindObjectPos(const TWPParRecord& par, int reference) const {
  return FindObjectChar(par, [reference](char16_t, int its) { return its == reference; });
}

int TWPObjectEnv::DeleteObjectChar(TWPParRecord& par, int reference) {
  const int offset = FindObjectPos(par, reference);
  if (offset < 0) return offset;
  const UndoGroup group(text_, UndoAction::MoveGraphic);
  if (text_.Cursor.par == &par && text_.Cursor.offset > offset) --text_.Cursor.offset;
  DeleteTextInPar(text_, {&par, offset}, 1);
  return offset;
}

void TWPObjectEnv::InsertObjectChar(TextPos place, int reference, bool ranged, bool is_end) {
  if (!place || !text_.References.FindReference(reference)) return;
  const UndoGroup group(text_, UndoAction::MoveGraphic);
  TWPCharAttrRecord attr = WithoutReference(place.par->AttrAt(place.offset));
  attr.Style.Take({afsIsObject, afsHidden, afsHyperLink}, {afsIsObject});
  attr.Obj = reference;
  text_.References.AddUse(reference);
  InsertTextInPar(text_, place, {!ranged ? &kObjectChar : is_end ? &kRangeEnd : &kRangeStart, 1}, attr);
}

bool TWPObjectEnv::GotoObjectMark(int reference, bool end_mark, const std::vector<int>* among) {
  const auto is_it = [&](char16_t c, int its) {
    if ((c == kRangeEnd) != end_mark) return false;
    if (reference != 0) return its == reference;
    return !among || std::find(among->begin(), among->end(), its) != among->end();
  };
  for (TWPParRecord& par : text_.Edited()) {
    const int offset = FindObjectChar(par, is_it);
    if (offset < 0) continue;
    text_.Cursor = {&par, offset};
    engine_.NotifyTextChanged();
    return true;
  }
  return false;
}

TTextObj* TWPObjectEnv::FindReference(const TWPObject* object) const {
  return text_.References.FindEntryOfObject(object);
}

TTextObj* TWPObjectEnv::ObjectAtPoint(TPoint point) const { return engine_.Positions.ObjectAtPoint(point); }

// ---- Deleting ----

void TWPObjectEnv::DeleteObject(const TWPObject* object) { DeleteEntry(FindReference(object)); }
void TWPObjectEnv::DeleteFramedObject() { DeleteEntry(framed_); }

// The entry stays as long as undo may want it back.
void TWPObjectEnv::DeleteEntry(TTextObj* entry) {
  if (!entry || engine_.ReadOnly) return;
  const int number = entry->Number;
  HideFrame();
  if (const TTextObj* still = text_.References.FindReference(number); still && still->Object)
    still->Object->HideObject();
  const auto is_it = [number](char16_t c, int its) { return c == kObjectChar && its == number; };
  {
    const SeparateStep step(text_, UndoAction::DeleteText);
    for (TWPParRecord& par : text_.Edited())
      for (int offset; (offset = FindObjectChar(par, is_it)) >= 0;) {
        if (text_.Cursor.par == &par && text_.Cursor.offset > offset) --text_.Cursor.offset;
        DeleteTextInPar(text_, {&par, offset}, 1);
      }
  }
  if (const TTextObj* left = text_.References.FindReference(number); left && left->RefCount <= 0)
    text_.References.DeleteItem(number);
  engine_.FormatAndShow();
}

// ---- The frame ----

TWPFrameObject* TWPObjectEnv::Frame() const { return static_cast<TWPFrameObject*>(frame_.Get()); }

void TWPObjectEnv::SetFramedObject(TTextObj* entry) { engine_.Selection.SelectObject(entry); }

void TWPObjectEnv::HideFrame() {
  if (framed_ || text_.SelectedObject) SetFramedObject(nullptr);
}

void TWPObjectEnv::ShowFrame(TTextObj* entry) {
  framed_ = entry && entry->Object ? entry : nullptr;
  RefreshFrame();
}

void TWPObjectEnv::RefreshFrame() {
  TWinControl* window = engine_.Link().Window();
  const bool is_wanted = framed_ && window && !text_.ViewOptions.Has(wpHideObjectFrame) &&
                         !engine_.View.GetPaintMode().HasAny({PaintMode::Printing, PaintMode::NoCanvas});
  if (is_wanted && !frame_) frame_ = new TWPFrameObject(*this, *window);
  if (frame_) Frame()->ShowEntry(is_wanted ? framed_ : nullptr);
}

void TWPObjectEnv::ScrollFrame(int dx, int dy) {
  if (frame_) Frame()->Follow(dx, dy);
}

}  // namespace quillbox::wp
