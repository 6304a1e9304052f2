#include "wordproc/formats/html/reading/objects.h"

#include "platform/base/files.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::html {
namespace {

constexpr char16_t kMarkupMark = u'!';

}  // namespace

void Objects::InsertImage(const Token& tag) {
  if (flow_.text.Header.LoadOptions.Has(loIgnoreGraphics)) return;
  const std::string extension = ExtractFileExt(tag.Value("src"));
  const std::string registered = extension.empty() ? "" : WPGetObjectClassForExt(extension);
  InsertOfClass(registered.empty() ? "TWPOImage" : registered, tag);
}

void Objects::InsertControl(const Token& tag) {
  flow_.PartWords();
  if (tag.name == "textarea") return InsertOfClass("TWPOMemo", tag);
  if (tag.name == "select") return InsertOfClass("TWPOCombobox", tag);
  InsertOfClass(ascii::Same(tag.Value("type"), "checkbox") ? "TWPOCheckBox" : "TWPOEdit", tag);
}

void Objects::InsertOfClass(const std::string& class_name, const Token& tag) {
  if (flow_.in_head || !WPFindClass(class_name, ClassRole::TextObject)) return;
  const ObjectPtr object = WPCreateObjectByClassName(class_name);
  if (!object) return;
  TTextObj& entry = flow_.text.References.AddObject(object);
  object->Reference = &entry;
  bool captures = false;
  try {
    captures = object->ReadHTMLTag(tag.name, flow_.reader);
  } catch (const Exception&) {
    return flow_.text.References.DeleteItem(entry.Number);
  }
  entry.Width = object->GetWidthTW();
  entry.Height = object->GetHeightTW();
  if (const auto align = AlignmentOf(tag); align && align != paralBlock) {
    const int room = flow_.text.Header.Page.TextWidth() - entry.Width;
    entry.Type = RefType::ParRelative;
    entry.RelX = align == paralLeft ? 0 : room / (align == paralCenter ? 2 : 1);
  }
  flow_.PutEntry(entry);  // a positioned object finds its paragraph by this character
  const bool has_content = tag.name != "input" && tag.name != "img";
  if (!captures || !has_content) return;
  flow_.capturing = object;
  flow_.capturing_tag = tag.name;
}

void Objects::InsertRule(const Token& tag) {
  constexpr int kUsualSize = 2;
  if (flow_.in_head) return;
  const auto rule = MakeObject<TWPOHorzLine>();
  rule->Text = &flow_.text;
  rule->SetHeightTW(ClampTwips(std::max(NumberOf(tag, "size", kUsualSize), 1) * kTwipsPerPoint));
  flow_.PutEntry(flow_.reader.AddObjectEntry(rule));
  flow_.PartWords();
}

Picture Objects::RequestBitmap(const std::string& name) const {
  Picture picture;
  if (const auto& ask = flow_.text.Events.OnHTMLBitmapRequest) {
    ask(flow_.text.Sender(), name, picture);
  } else if (const auto file = ResolveLinkedFile(flow_.reader.HTMLFilePath, name)) {
    try {
      picture = Picture::FromBytes(ReadFile(*file));
    } catch (const EStreamError&) {  // the page is read without its background
    }
  }
  return picture;
}

void Objects::ReadBackground(const Token& body) {
  PageBackground& background = flow_.text.Background;
  if (!background.LoadFromFile) return;
  if (const auto color = ColorOf(body, "bgcolor")) {
    background.Color = *color;
    background.Changed = true;
  } else if (body.Find("background")) {
    background.FileName = body.Value("background");
    Picture picture = RequestBitmap(background.FileName);
    if (picture.Empty()) return;
    background.Image = std::move(picture);
    background.Changed = true;
  }
}

void Objects::KeepComment(std::u16string_view comment) {
  if (flow_.in_head || flow_.reader.HTMLStoreComment == shcOFF) return;
  if (flow_.reader.HTMLStoreComment == shcField)
    KeepAsField(comment, "!--");
  else
    KeepAsNote(comment);
}

void Objects::KeepAsNote(std::u16string_view markup) {
  TWPCharAttrRecord attr = WithoutReference(flow_.attr);
  attr.Obj = flow_.text.Footnotes.AddEntry(std::u16string(markup), kMarkupMark, ++note_count_);
  flow_.text.Footnotes.ItemByNumber(attr.Obj)->Unnumbered = true;
  attr.Style.Add(afsIsFootnote);
  attr.Style.Set(afsHidden, flow_.reader.HTMLStoreComment == shcHiddenFootnote);
  flow_.Paragraph().Append(kMarkupMark, attr);
}

void Objects::KeepUnknown(const Token& token) {
  const bool is_entity = token.kind == Token::Kind::UnknownEntity;
  if (flow_.in_head || flow_.reader.HTMLStoreComment != shcField) return;
  const auto field = KeepAsField(token.source, is_entity ? Utf16ToAnsi(token.source) : token.name);
  if (token.kind == Token::Kind::EndTag) field->BoxOpt.Remove(wpfoCornersRight);
  if (token.kind == Token::Kind::StartTag && !token.name.starts_with('!')) field->BoxOpt.Remove(wpfoCornersLeft);
}

std::shared_ptr<TWPTagField> Objects::KeepAsField(std::u16string_view code, const std::string& name) {
  auto field = MakeObject<TWPTagField>();
  field->Code = Utf16ToAnsi(code);
  field->Tag = name;
  field->IsMarkup = true;
  flow_.PutEntry(flow_.text.References.AddObject(field));
  return field;
}

}  // namespace quillbox::wp::html
