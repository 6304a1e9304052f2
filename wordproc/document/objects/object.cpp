#include "wordproc/document/objects/object.h"

#include "platform/base/properties.h"
#include "wordproc/document/document.h"

// Properties, painting and the mouse. Streams and data are in object_streams.cpp.
namespace quillbox::wp {
namespace {

constexpr int kPageWidthSlack = 10;
constexpr int kHeightWithoutText = 16;

// Sizes come from files. -1 is a field's "not known".
int BoundedSize(int twips) { return std::clamp(twips, -1, 1 << 20); }

PropertyInfo FontStyleProperty() {
  PropertyInfo style;
  style.name = "Style";
  style.kind = PropertyKind::Set;
  style.names = {"fsBold", "fsItalic", "fsUnderline", "fsStrikeOut"};
  style.get = [](const TPersistent& font) -> PropertyValue {
    return std::int64_t{static_cast<const ObjectFont&>(font).Style.Bits()};
  };
  style.set = [](TPersistent& font, const PropertyValue& value) {
    static_cast<ObjectFont&>(font).Style = EnumSet<ObjectFont::Look>::FromBits(std::get<std::int64_t>(value));
  };
  return style;
}

}  // namespace

const ClassInfo& ObjectFont::Info() {
  static const ClassInfo info = ClassTable<ObjectFont>("TFont", TPersistent::Info())
                                    .Field("Name", &ObjectFont::Name, false)  // always stored
                                    .Field("Size", &ObjectFont::Size)
                                    .Field("Color", &ObjectFont::Color)
                                    .Add(FontStyleProperty());
  return info;
}
const ClassInfo& ObjectFont::Class() const { return Info(); }

void ObjectFont::Assign(const TPersistent& source) {
  if (dynamic_cast<const ObjectFont*>(&source))
    CopyProperties(source, *this);
  else
    TPersistent::Assign(source);
}

const ClassInfo& TWPObject::Info() {
  static const ClassInfo info =
      ClassTable<TWPObject>("TWPObject", TWPObjectBase::Info())
          .Field("CustomHTMLWriteAttribute", &TWPObject::CustomHTMLWriteAttribute, std::string())
          .Field("UsePageWidth", &TWPObject::UsePageWidth)
          .Property("WidthTW", &TWPObject::GetWidthTW, &TWPObject::SetWidthTW)
          .Property("HeightTW", &TWPObject::GetHeightTW, &TWPObject::SetHeightTW)
          .Field<std::string>("ObjName", &TWPObject::ObjName, std::string())
          .Field<int>("ObjTag", &TWPObject::ObjTag, std::int64_t{0})
          .Enumeration("WriteRTFMode", {"wobOnlyStandard", "wobOnlyRTF", "wobBoth"}, &TWPObject::GetWriteRTFMode,
                       &TWPObject::SetWriteRTFMode, -1)
          .Field("StreamName", &TWPObject::StreamName, std::string())
          .Field("Extra", &TWPObject::Extra, std::string());
  return info;
}
const ClassInfo& TWPObject::Class() const { return Info(); }

// ---- Properties ----

int TWPObject::GetWidthTW() const {
  return UsePageWidth && Text ? std::max(Text->Header.Page.TextWidth() - kPageWidthSlack, 0) : width_;
}

void TWPObject::SetWidthTW(int twips) {
  if (UsePageWidth) return;
  width_ = BoundedSize(twips);
  SizeSet = true;
}

void TWPObject::SetHeightTW(int twips) {
  height_ = BoundedSize(twips);
  SizeSet = true;
}

std::string TWPObject::GetCustomHTMLAttr() const {
  return CustomHTMLWriteAttribute.empty() ? std::string() : " " + CustomHTMLWriteAttribute;
}

void TWPObject::FontChanged() {
  if (!Editing) Changed();
  if (OnChange) OnChange(this);
}

void TWPObject::SetColor(TColor color) {
  if (std::exchange(color_, color) != color) Changed();
}

void TWPObject::SetParentFont(bool on) {
  if (std::exchange(parent_font_, on) != on) Changed();
}

void TWPObject::SetParentColor(bool on) {
  if (std::exchange(parent_color_, on) != on) Changed();
}

// ---- Painting ----

void TWPObject::Draw() {
  if (drawing_ || !Canvas) return;
  const bool printing = Text && Text->Page.Printing;
  if (Editing && !printing) return Canvas->FillBackground(*this, ScreenRect);  // its control covers it
  const ScopedValue drawing(drawing_, true);
  AskForData(TWPOCurrState::Painted);
  if (IsVisible()) {
    if (printing || IsSelected()) {
      Canvas->SelectFont(*this);
      BeforePaint();
      Paint();
      if (!printing) HideObject();
    } else {
      PaintObject();
    }
  }
  PaintedOnce = true;
}

void TWPObject::Paint() {
  if (Canvas && GetControl()) Canvas->DrawControl(*this, ScreenRect);
}

void TWPObject::PaintTo(ObjectCanvas& canvas, const TRect& rect) {
  const ScopedValue foreign(ForeignCanvas, true);
  const ScopedValue other_canvas(Canvas, &canvas);
  const ScopedValue other_rect(ScreenRect, rect);
  Paint();
}

Picture TWPObject::CreateBitmap() { return Text ? Text->Host().RenderObject(*this) : Picture(); }

int TWPObject::GetScreenHeight() const {
  return Text ? Text->Measures.DocToScreen(LayoutRect.Height()) : kHeightWithoutText;
}

void TWPObject::ValidateObjectRect() {
  if (Text) Text->Host().ValidateObjectRect(*this);
}

// ---- Mouse, clipboard and control ----

bool TWPObject::IsSelected() const {
  return Text && Text->SelectedObject && Text->SelectedObject->Object.get() == this;
}

void TWPObject::Clicked() {
  if (!Reference) return;
  AskForData(TWPOCurrState::Clicked);
  if (!IsSelected()) Select(true);
  Changed();
}

void TWPObject::DoubleClicked() {
  AskForData(TWPOCurrState::DoubleClicked);
  const bool was_selected = IsSelected();
  Select(false);
  if (!ParentWindow || !was_selected) return;
  Editing = true;
  EditStart();
}

void TWPObject::EditEnd() {
  if (std::exchange(Editing, false)) Changed();
}

void TWPObject::EditCaption() {
  if (!Text) return;
  if (const std::optional<std::string> answer = Text->Host().AskText("Caption", "?", GetText())) SetText(*answer);
}

bool TWPObject::CopyToClipboard() {
  if (!Text) return false;
  const ScopedValue copying(copying_to_clipboard_, true);
  try {
    Text->Host().CopyObjectToClipboard(*this);
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

TComponent* TWPObject::SetParentWindow(TComponent* window) {
  if (GetControl() && window != ParentWindow.Get()) {
    ParentWindow = window;
    MoveControlTo(window);
  }
  return GetControl();
}

}  // namespace quillbox::wp
