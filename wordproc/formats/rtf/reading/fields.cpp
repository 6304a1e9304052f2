#include "wordproc/formats/rtf/reading/fields.h"

#include "wordproc/document/defs/names.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/default_font.h"

namespace quillbox::wp::rtf {
namespace {

bool IsComputedHere(const FieldInstruction& instruction) {
  constexpr std::string_view kNames[] = {"PAGE", "NEXTPAGE", "PRIORPAGE", "NUMPAGES", "DATE",
                                         "TIME", "PAGEREF",  "SYMBOL",    "PRIVATE"};
  return std::any_of(std::begin(kNames), std::end(kNames),
                     [&](std::string_view name) { return instruction.Is(name); });
}

int NumberOf(std::u16string_view text, int otherwise) {
  const std::string digits = Utf16ToAnsi(text);
  std::string_view rest = digits;
  return ascii::ReadNumber(rest, otherwise);
}

}  // namespace

void Fields::Begin(const Command& command) {
  // Inside a footnote, a name or another instruction, only the result counts, as plain text.
  const bool in_field = !open_.empty() && (reading_.InDocument() || reading_.Current() == Destination::Field);
  if (command.word == Word::Field) {
    if (reading_.InDocument()) BeginField();
  } else if (command.word == Word::FieldResult) {
    if (in_field) BeginResult(command.starred);
  } else if (command.word == Word::FieldInstruction && in_field) {
    reading_.Enter(Destination::Collected, [this](std::u16string_view text) { EndInstruction(text); });
  } else if (command.word == Word::FieldFormat && !open_.empty()) {
    reading_.Enter(Destination::Collected,
                   [this](std::u16string_view text) { open_.back().format = Utf16ToAnsi(text); });
  } else {
    reading_.scanner.SkipGroup();
  }
}

void Fields::BeginField() {
  open_.push_back({{}, reading_.TextAttr(), {}, false, reading_.text.References.Count(), &reading_.Paragraph()});
  reading_.Enter(Destination::Field, [this](std::u16string_view) { EndField(); });
}

void Fields::EndInstruction(std::u16string_view instruction) {
  Field& field = open_.back();
  field.instruction = FieldInstruction(instruction);
  const ScopedValue inside(reading_.group.attr, reading_.ClosedGroup().attr);
  field.attr = reading_.TextAttr();
  if (!field.instruction.Is("MERGEFIELD") || reading_.Current() != Destination::Field) return;
  // The next character is the insert point; what follows it in the field is its automatic text.
  reading_.group.insert_point = InsertPointNamed(EncodeName(field.instruction.Argument()));
  reading_.insert_point_pending = true;
  reading_.Enter(Destination::Document, [this](std::u16string_view) { reading_.insert_point_pending = false; });
}

void Fields::BeginResult(bool starred) {
  Field& field = open_.back();
  const bool is_link = field.instruction.Is("HYPERLINK");
  // This program stars the result of its own field objects, which only repeats their name.
  if (IsComputedHere(field.instruction) || (starred && !is_link)) return reading_.scanner.SkipGroup();
  field.result_kept = true;
  reading_.group.in_link |= is_link;
  reading_.Enter(Destination::Document);
  // Other programs put no character for the insert point before a merged value, whose first letter must stay text.
  if (reading_.insert_point_pending) reading_.Write(u'%');
}

void Fields::EndField() {
  const Field field = std::move(open_.back());
  open_.pop_back();
  // As in a table of contents, whose last entry ends behind it.
  if (field.begins_in != &reading_.Paragraph()) paragraphs_.HoldFormat();
  ProcessFieldInstruction(field);
}

void Fields::ProcessFieldInstruction(const Field& field) {
  const FieldInstruction& instruction = field.instruction;
  if (instruction.Is("HYPERLINK")) {
    TWPCharAttrRecord hidden = WithoutReference(field.attr);
    hidden.Style.Take({afsHidden, afsHyperLink}, {afsHidden});
    std::u16string target = instruction.Argument();
    std::erase_if(target, [](char16_t c) { return c < u' '; });
    reading_.WriteWith(target, hidden);
  } else if (instruction.Is("PAGEREF")) {
    InsertPageReference(field);
  } else if (instruction.Is("SYMBOL")) {
    InsertSymbol(field);
  } else if (instruction.Is("INCLUDEPICTURE") || instruction.Is("IMPORT")) {
    const bool came_with_picture = reading_.text.References.Count() > field.entries_before;
    if (!came_with_picture) pictures_.InsertLinked(EncodeName(instruction.Argument()));
  } else if (!field.result_kept) {
    for (const std::string_view silent : {"", "MERGEFIELD", "TOC", "REF", "PRIVATE"})
      if (instruction.Is(silent)) return;
    InsertFieldObject(instruction, field.attr);
  }
}

void Fields::InsertFieldObject(const FieldInstruction& instruction, const TWPCharAttrRecord& attr) {
  const auto field = MakeObject<TWPObjectField>();
  field->FieldName = instruction.Name();
  field->FieldMask = Utf16ToAnsi(instruction.Mask());
  reading_.WriteEntryChar(reading_.text.References.AddObject(field), attr);
}

void Fields::InsertPageReference(const Field& field) {
  TTextObj& entry = reading_.text.References.AddObject(nullptr);
  entry.Type = RefType::Code;
  entry.Kind = kPageReferenceKind;
  entry.FieldName = EncodeName(field.instruction.Argument());
  entry.Name = field.format;
  reading_.WriteEntryChar(entry, field.attr);
}

void Fields::InsertSymbol(const Field& field) {
  const int code = NumberOf(field.instruction.Argument(), 0);
  if (code < ' ' || code > 0xFFFF) return;
  TWPCharAttrRecord attr = field.attr;
  EnsureDefaultFont(reading_.text.Header);
  if (const std::string font = NameOf(field.instruction.SwitchValue(u'f')); !font.empty())
    AssignClamped(attr.Font, reading_.text.Header.AddFont(font));
  AssignClamped(attr.Size, NumberOf(field.instruction.SwitchValue(u's'), attr.Size));
  const char16_t c = code < 256 ? reading_.text.CharToUnicode(&attr, static_cast<unsigned char>(code))
                                : static_cast<char16_t>(code);
  reading_.WriteWith({&c, 1}, attr);
}

int Fields::InsertPointNamed(const std::string& name) {
  TWPInsertpointList& points = reading_.text.Insertpoints;
  const int known = points.FindName(name);
  return known != 0 ? known : points.AddInsertpoint(name);
}

void Fields::InsertNumberedPoint(int number) {
  if (number == 0) return;
  TWPCharAttrRecord attr = WithoutReference(reading_.TextAttr());
  attr.Style.Add(afsIsInsertpoint);
  attr.Obj = InsertPointNamed("TAG" + std::to_string(number));
  reading_.WriteWith(u"%", attr);
  reading_.drop_next_char = true;  // the file's own character for it
}

}  // namespace quillbox::wp::rtf
