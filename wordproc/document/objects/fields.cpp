#include "wordproc/document/objects/fields.h"

#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "wordproc/document/document.h"

namespace quillbox::wp {
namespace {

int PageCountOf(TWPRTFText* text) {
  if (!text) return 1;
  return text->Page.Count > 0 ? text->Page.Count : std::max(text->CountPages(), 1);
}

std::string PageText(TWPObjectField& field, int pages_further) {
  field.IsPageField = true;
  const PageContext page = field.Text ? field.Text->Page : PageContext{};
  if (field.Measuring && !page.Printing) return std::string(IntToStr(PageCountOf(field.Text)).size(), '9');
  const int number = page.Number + pages_further;
  return number < 1 && pages_further < 0 ? " " : IntToStr(number);
}

std::string StandardFieldText(TWPObjectField& field) {
  const std::string& name = field.FieldName;
  if (SameText(name, "PAGE")) return PageText(field, 0);
  if (SameText(name, "NEXTPAGE")) return PageText(field, 1);
  if (SameText(name, "PRIORPAGE")) return PageText(field, -1);
  if (SameText(name, "NUMPAGES")) {
    field.IsPageField = true;
    return IntToStr(PageCountOf(field.Text));
  }
  if (SameText(name, "TIME")) return TimeToStr(Time());
  if (SameText(name, "DATE")) return DateToStr(Date());
  if (SameText(name, "PARNUM")) {
    field.IsPageField = true;
    return IntToStr(field.ParNumber + 1);
  }
  return field.FieldDefaultValue;
}

PropertyInfo BoxOptProperty() {
  PropertyInfo options;
  options.name = "BoxOpt";
  options.kind = PropertyKind::Set;
  options.names = {"wpfoBox", "wpfoCornersLeft", "wpfoCornersRight", "wpfoBackColor", "wpfoFrameColor"};
  options.get = [](const TPersistent& field) -> PropertyValue {
    return std::int64_t{static_cast<const TWPTagField&>(field).BoxOpt.Bits()};
  };
  options.set = [](TPersistent& field, const PropertyValue& value) {
    static_cast<TWPTagField&>(field).BoxOpt = TWPObjectFieldFrameOpt::FromBits(std::get<std::int64_t>(value));
  };
  return options;
}

}  // namespace

std::function<std::string(TWPObjectField&)>& WPFieldTextFunc() {
  static std::function<std::string(TWPObjectField&)> function = StandardFieldText;
  return function;
}

const ClassInfo& TWPObjectField::Info() {
  static const ClassInfo info = ClassTable<TWPObjectField>("TWPObjectField", TWPObject::Info())
                                    .Field("FieldName", &TWPObjectField::FieldName, std::string())
                                    .Field("FieldMask", &TWPObjectField::FieldMask, std::string())
                                    .Field("BeforeText", &TWPObjectField::BeforeText, std::string())
                                    .Field("FieldDefaultValue", &TWPObjectField::FieldDefaultValue, std::string());
  return info;
}
const ClassInfo& TWPObjectField::Class() const { return Info(); }

std::string TWPObjectField::GetFieldText(bool measuring) {
  const ScopedValue for_the_time(Measuring, measuring);
  std::string value;
  bool done = false;
  if (Text && Text->Events.OnTextFieldGetText) Text->Events.OnTextFieldGetText(Text->Sender(), *this, value, done);
  if (!done) {
    value = WPFieldTextFunc() ? WPFieldTextFunc()(*this) : std::string();
    if (value.empty()) value = "<" + FieldName + ">";
  }
  return BeforeText + value;
}

void TWPObjectField::AskForBounds() {
  BoundsWidth = BoundsHeight = BoundsBase = -1;
  if (Text && Text->Events.OnTextFieldGetBounds)
    Text->Events.OnTextFieldGetBounds(Text->Sender(), *this, BoundsWidth, BoundsHeight, BoundsBase);
}

int TWPObjectField::GetNaturalWidth() {
  AskForBounds();
  return BoundsWidth;
}

int TWPObjectField::GetNaturalHeight() {
  AskForBounds();
  return BoundsHeight;
}

TWPTagField::TWPTagField() {
  BoxOpt = {wpfoCornersLeft, wpfoCornersRight, wpfoBackColor, wpfoFrameColor};
  RTFFieldFlag = true;
  FrameColor = clBtnFace;
  BackColor = WPAutoColor;
}

const ClassInfo& TWPTagField::Info() {
  static const ClassInfo info = ClassTable<TWPTagField>("TWPTagField", TWPObjectField::Info())
                                    .Field("Code", &TWPTagField::Code, std::string())
                                    .Field("Tag", &TWPTagField::Tag, std::string())
                                    .Add(BoxOptProperty());
  return info;
}
const ClassInfo& TWPTagField::Class() const { return Info(); }

std::string TWPTagField::GetFieldText(bool measuring) { return Tag.empty() ? "<>" : " " + Tag + " "; }

void TWPTagField::WriteHTML(TWPCustomTextWriter& writer) { writer.WriteRaw(Code); }

}  // namespace quillbox::wp
