#include "charting/editors/forms/field_spec.h"

namespace quillbox::chart {

Field::Field(std::shared_ptr<FieldSpec> spec) : spec_(std::move(spec)) {}
Field::Field(const Field& other) = default;
Field& Field::operator=(const Field& other) = default;
Field::~Field() = default;

#define FIELD_OPTION(signature, member, value) \
  Field& Field::signature {                    \
    spec_->member = value;                     \
    return *this;                              \
  }
FIELD_OPTION(EnabledIf(Condition condition), enabled, std::move(condition))
FIELD_OPTION(ShownIf(Condition condition), shown, std::move(condition))
FIELD_OPTION(Then(std::function<void()> call), then, std::move(call))
FIELD_OPTION(AllowIf(std::function<bool(int)> test), allow, std::move(test))
FIELD_OPTION(Reads(std::function<int()> read), read, std::move(read))
FIELD_OPTION(Writes(std::function<void(int)> write), write, std::move(write))
FIELD_OPTION(ReadsText(std::function<std::string()> read), read_text, std::move(read))
FIELD_OPTION(WritesText(std::function<void(const std::string&)> write), write_text, std::move(write))
FIELD_OPTION(ItemsFrom(std::function<Names()> items), items_from, std::move(items))
FIELD_OPTION(CaptionFrom(std::function<std::string()> caption), caption_from, std::move(caption))
FIELD_OPTION(Items(Names items), items, std::move(items))
FIELD_OPTION(Values(std::vector<int> values), values, std::move(values))
FIELD_OPTION(Step(int step), step, step)
FIELD_OPTION(Ticks(int every), ticks, every)
FIELD_OPTION(Wraps(), wraps, true)
FIELD_OPTION(Unit(const char* text), unit, text)
FIELD_OPTION(Columns(int count), columns, count)
FIELD_OPTION(Symbols(ItemPainter painter), symbols, std::move(painter))
FIELD_OPTION(ReportsErrors(), reports_errors, true)
FIELD_OPTION(Grows(), grows, true)
#undef FIELD_OPTION

namespace fields {
namespace {

using Kind = FieldKind;

std::shared_ptr<FieldSpec> New(Kind kind, Name name, Caption caption, Path path = "") {
  auto spec = std::make_shared<FieldSpec>();
  spec->kind = kind;
  spec->name = name;
  spec->caption = caption;
  spec->path = path;
  return spec;
}

Field Ranged(std::shared_ptr<FieldSpec> spec, int least, int most) {
  spec->least = least;
  spec->most = most;
  return Field(std::move(spec));
}

Field Listing(std::shared_ptr<FieldSpec> spec, std::initializer_list<const char*> items) {
  spec->items.assign(items.begin(), items.end());
  return Field(std::move(spec));
}

// What holds something that grows, grows with it.
Field Holding(std::shared_ptr<FieldSpec> spec, Fields children) {
  spec->children = children;
  spec->grows = std::any_of(children.begin(), children.end(), [](const Field& f) { return f.Spec().grows; });
  return Field(std::move(spec));
}

}  // namespace

#define PLAIN_FIELD(Type) \
  Field Type(Name name, Caption caption, Path path) { return Field(New(Kind::Type, name, caption, path)); }
PLAIN_FIELD(Check)
PLAIN_FIELD(TextBox)
PLAIN_FIELD(NumberBox)
PLAIN_FIELD(FormatBox)
PLAIN_FIELD(ColorButton)
PLAIN_FIELD(PenButton)
PLAIN_FIELD(BrushButton)
PLAIN_FIELD(GradientButton)
PLAIN_FIELD(FontButton)
PLAIN_FIELD(FontPage)
PLAIN_FIELD(GradientPage)
#undef PLAIN_FIELD

Field Radio(Name name, Caption caption) { return Field(New(Kind::Radio, name, caption)); }
Field Swatch(Name name, Path path) { return Field(New(Kind::Swatch, name, "", path)); }
Field PictureButton(Name name, Path path) { return Field(New(Kind::PictureButton, name, "", path)); }
Field PicturePreview(Name name, Path path) { return Field(New(Kind::PicturePreview, name, "", path)); }
Field ShapePages(Path path) { return Field(New(Kind::ShapePages, "", "", path)); }
Field Memo(Name name, Caption caption, Path path) { return Field(New(Kind::Memo, name, caption, path)).Grows(); }

Field Spin(Name name, Caption caption, Path path, int least, int most) {
  return Ranged(New(Kind::Spin, name, caption, path), least, most);
}

Field Track(Name name, Caption caption, Path path, int least, int most) {
  return Ranged(New(Kind::Track, name, caption, path), least, most);
}

Field Choice(Name name, Caption caption, Path path, std::initializer_list<const char*> items) {
  return Listing(New(Kind::Choice, name, caption, path), items);
}

Field Radios(Name name, Caption caption, Path path, std::initializer_list<const char*> items) {
  return Listing(New(Kind::Radios, name, caption, path), items);
}

Field Readout(Name name, Caption caption, std::function<std::string()> text) {
  return Field(New(Kind::Readout, name, caption)).ReadsText(std::move(text));
}

Field Action(Name name, Caption caption, std::function<void()> click) {
  auto spec = New(Kind::Action, name, caption);
  spec->click = std::move(click);
  return Field(std::move(spec));
}

Field Custom(Name name, std::function<TControl*(TWinControl*)> make, std::function<void()> show) {
  auto spec = New(Kind::Custom, name, "");
  spec->make = std::move(make);
  spec->show = std::move(show);
  return Field(std::move(spec));
}

Field Column(Fields children) { return Holding(New(Kind::Column, "", ""), children); }
Field Row(Fields children) { return Holding(New(Kind::Row, "", ""), children); }
Field Beside(Fields children) { return Holding(New(Kind::Beside, "", ""), children); }
Field Table(int columns, Fields children) { return Holding(New(Kind::Table, "", ""), children).Columns(columns); }
Field Group(Caption caption, Fields children) { return Holding(New(Kind::Group, "", caption), children); }
Field Pages(Name name, Fields pages) { return Holding(New(Kind::Pages, name, ""), pages).Grows(); }
Field Page(Name name, Caption caption, Fields children) {
  return Holding(New(Kind::Page, name, caption), children);
}

Condition Both(Condition first, Condition second) {
  return [first = std::move(first), second = std::move(second)] { return first() && second(); };
}

Condition Not(Condition condition) {
  return [condition = std::move(condition)] { return !condition(); };
}

}  // namespace fields
}  // namespace quillbox::chart
