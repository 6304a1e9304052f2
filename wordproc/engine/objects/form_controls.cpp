#include "wordproc/engine/objects/form_controls.h"

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/aligned_check_box.h"
#include "wordproc/document/document.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/engine/objects/object_drawing.h"
#include "wordproc/formats/html/escaping.h"
#include "wordproc/formats/html/html_reader.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp {
namespace {

constexpr int kTwipsPerPixel = kTwipsPerInch / kScreenPixelsPerInch;
constexpr int kComboWidth = 145;  // pixels, as long as the controls have not been shown
constexpr int kComboHeight = 21;
constexpr int kCheckBoxHeight = 17;
constexpr int kRowTwipsPerPoint = 28;
constexpr int kColumnTwipsPerPoint = 7;

template <class T>
ClassTable<T> TableWithLook(const std::string& name) {
  ClassTable<T> table(name, TWPObject::Info());
  table.Object("Font", static_cast<ObjectFont& (T::*)()>(&T::Font))
      .StoredIf(&T::HasOwnFont)
      .Property("Color", &T::GetColor, &T::SetColor)
      .StoredIf(&T::HasOwnColor);
  return table;
}

std::string Escaped(const std::string& text) {
  std::string escaped;
  html::AppendEscaped(AnsiToUtf16(text), {}, escaped);
  return escaped;
}

}  // namespace

// ---- The edit ----

TWPOEdit::TWPOEdit() { ControlObject::SetControl(new TEdit(this)); }

const ClassInfo& TWPOEdit::Info() {
  static const ClassInfo info =
      TableWithLook<TWPOEdit>("TWPOEdit").Property("Text", &TWPOEdit::GetText, &TWPOEdit::SetText, std::string());
  return info;
}
const ClassInfo& TWPOEdit::Class() const { return Info(); }

void TWPOEdit::WatchControl() {
  auto* edit = ControlAs<TCustomEdit>();
  if (!edit) return;
  edit->OnChange = [this, edit](TObject*) {
    TWPObject::SetText(edit->GetText());
    ControlChanged();
  };
}

void TWPOEdit::SetText(const std::string& text) {
  TWPObject::SetText(text);
  if (auto* control = ControlAs<TControl>()) control->SetText(text);
}

void TWPOEdit::LoadData(TStream& stream) {
  const std::string bytes = stream.ReadToEnd();
  SetText(bytes.substr(0, bytes.find('\0')));
}

std::string TWPOEdit::GetFileFilter() const { return WPLoadMessage(meObjTextFilter); }

void TWPOEdit::WriteHTML(TWPCustomTextWriter& writer) {
  writer.WriteRaw("<INPUT" + NameAttribute() + " TYPE=text TEXT=\"" + html::Escaped(GetText()) + "\"" +
                  GetCustomHTMLAttr() + "></INPUT>");
}

bool TWPOEdit::ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) {
  if (!ascii::Same(tag, "input")) return false;
  ReadNameAndText(reader);
  if (const auto value = reader.GetTagParam("value")) SetText(*value);
  return false;
}

bool TWPOEdit::HTMLTagContinues(std::string_view tag) { return !ascii::Same(tag, "/input"); }

// ---- The combo box ----

void TWPEmbeddedComboBox::SetBounds(int left, int top, int width, int height) {
  const int own = GetHeight();
  if (own > 0 && own < height) return TComboBox::SetBounds(left, top + height - own, width, own);
  TComboBox::SetBounds(left, top, width, height);
}

TWPOComboBox::TWPOComboBox() {
  auto* box = new TWPEmbeddedComboBox(this);
  box->TComboBox::SetBounds(0, 0, kComboWidth, kComboHeight);
  ControlObject::SetControl(box);
}

const ClassInfo& TWPOComboBox::Info() {
  static const ClassInfo info =
      TableWithLook<TWPOComboBox>("TWPOComboBox")
          .Enumeration("ComboboxStyle", {"csDropDown", "csDropDownList", "csSimple"},
                       &TWPOComboBox::GetComboboxStyle, &TWPOComboBox::SetComboboxStyle, csDropDown)
          .Property("ItemIndex", &TWPOComboBox::GetItemIndex, &TWPOComboBox::SetItemIndex, std::int64_t{-1})
          .Property("Text", &TWPOComboBox::GetText, &TWPOComboBox::SetText, std::string());
  return info;
}
const ClassInfo& TWPOComboBox::Class() const { return Info(); }

void TWPOComboBox::WatchControl() {
  if (Box()) Box()->OnChange = [this](TObject*) { ControlChanged(); };
}

TComboBoxStyle TWPOComboBox::GetComboboxStyle() const { return Box() ? Box()->GetStyle() : csDropDown; }

void TWPOComboBox::SetComboboxStyle(TComboBoxStyle style) {
  if (Box()) Box()->SetStyle(style);
}

int TWPOComboBox::GetItemIndex() const { return Box() ? Box()->GetItemIndex() : item_index_; }

void TWPOComboBox::SetItemIndex(int index) {
  item_index_ = index;
  if (Box() && index < Box()->Items().GetCount()) Box()->SetItemIndex(std::max(index, -1));
}

std::string TWPOComboBox::GetText() const { return Box() ? Box()->GetText() : std::string(); }

void TWPOComboBox::SetText(const std::string& text) {
  if (Box()) Box()->SetText(text);
}

void TWPOComboBox::SetTextValue(int index, const std::string& value) {
  if (!Box()) return;
  const int item = Box()->Items().IndexOf(value);
  if (item > 0 || GetComboboxStyle() == csDropDownList)
    SetItemIndex(item);
  else
    SetText(value);
}

int TWPOComboBox::GetNaturalWidth() { return (Box() ? Box()->GetWidth() : kComboWidth) * kTwipsPerPixel; }
int TWPOComboBox::GetNaturalHeight() { return (Box() ? Box()->GetHeight() : kComboHeight) * kTwipsPerPixel; }

void TWPOComboBox::LoadData(TStream& stream) {
  if (!Box()) return;
  const std::string text = GetText();
  Box()->Items().SetTextStr(stream.ReadToEnd());
  if (item_index_ >= 0)
    SetItemIndex(item_index_);
  else
    SetText(text);
}

void TWPOComboBox::SaveData(TStream& stream) {
  if (Box()) stream.WriteText(Box()->Items().GetTextStr());
}

std::string TWPOComboBox::GetFileFilter() const { return WPLoadMessage(meObjTextFilter); }

void TWPOComboBox::WriteHTML(TWPCustomTextWriter& writer) {
  std::string element = "<SELECT" + NameAttribute() + " TYPE=text" + GetCustomHTMLAttr() + ">";
  for (int i = 0; Box() && i < Box()->Items().GetCount(); ++i)
    element += "<OPTION>" + Escaped(Box()->Items()[i]) + "</OPTION>\n\r";
  writer.WriteRaw(element + "</SELECT>");
}

bool TWPOComboBox::ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) {
  if (!ascii::Same(tag, "select")) return false;
  if (Box()) Box()->Items().Clear();
  ReadNameAndText(reader);
  option_.reset();
  return true;
}

void TWPOComboBox::ReadHTMLChar(char16_t c) {
  if (option_) *option_ += c;
}

void TWPOComboBox::EndOption() {
  if (option_ && Box()) Box()->Items().Add(std::string(ascii::Trim(Utf16ToAnsi(*option_))));
  option_.reset();
}

bool TWPOComboBox::HTMLTagContinues(std::string_view tag) {
  const bool starts_option = ascii::Same(tag, "option");
  const bool ends = ascii::Same(tag, "/select");
  if (starts_option || ends || ascii::Same(tag, "/option")) EndOption();
  if (starts_option) option_.emplace();
  return !ends;
}

// ---- The check box ----

std::string& WPCheckBoxYesText() {
  static std::string word = "JA";
  return word;
}

TWPOCheckBox::TWPOCheckBox() {
  auto* box = new TAlignedCheckBox(this);
  box->SetAlignment(alignment_);
  ControlObject::SetControl(box);
}

const ClassInfo& TWPOCheckBox::Info() {
  static const ClassInfo info =
      TableWithLook<TWPOCheckBox>("TWPOCheckBox")
          .Property("Text", &TWPOCheckBox::GetText, &TWPOCheckBox::SetText, std::string())
          .Property("Checked", &TWPOCheckBox::GetChecked, &TWPOCheckBox::SetChecked, false)
          .Enumeration("Alignment", {"taLeftJustify", "taRightJustify"}, &TWPOCheckBox::GetAlignment,
                       &TWPOCheckBox::SetAlignment, taLeftJustify);
  return info;
}
const ClassInfo& TWPOCheckBox::Class() const { return Info(); }

void TWPOCheckBox::WatchControl() {
  auto* control = ControlAs<TControl>();
  control->OnDblClick = nullptr;
  control->OnClick = [this](TObject* sender) {
    ControlChanged();
    if (OnClick) OnClick(sender);
  };
}

bool TWPOCheckBox::GetChecked() const { return ControlAs<TCheckBox>() && ControlAs<TCheckBox>()->GetChecked(); }

void TWPOCheckBox::SetChecked(bool on) {
  if (auto* box = ControlAs<TCheckBox>()) box->SetChecked(on);
}

void TWPOCheckBox::SetAlignment(TAlignment alignment) {
  if (auto* box = ControlAs<TAlignedCheckBox>()) box->SetAlignment(alignment);
  if (std::exchange(alignment_, alignment) != alignment) Changed();
}

void TWPOCheckBox::SetText(const std::string& text) {
  TWPObject::SetText(text);
  if (auto* control = ControlAs<TControl>()) control->SetText(text);
}

void TWPOCheckBox::SetValue(const std::string& caption, const std::string& value) {
  TWPObject::SetText(value);
  if (auto* control = ControlAs<TControl>()) control->SetText(caption);
  const std::string_view yes[] = {"1", ".T.", "TRUE", "YES", "X", WPCheckBoxYesText()};
  const auto is_value = [&value](std::string_view word) { return AnsiSameText(word, value); };
  SetChecked(!value.empty() && std::any_of(std::begin(yes), std::end(yes), is_value));
}

int TWPOCheckBox::GetNaturalHeight() {
  const TControl* control = ControlAs<TControl>();
  return (control && control->GetHeight() > 0 ? control->GetHeight() : kCheckBoxHeight) * kTwipsPerPixel;
}

void TWPOCheckBox::PaintContent(TCanvas& canvas) {
  constexpr int kBoxSize = 14;  // pixels
  constexpr int kRoomOnTheLeft = 16;
  constexpr int kRoomOnTheRight = 18;
  const int pixel = PixelOf(*this);
  const bool box_first = alignment_ == taRightJustify;
  PaintOneLine(canvas, box_first ? kRoomOnTheLeft : 1);
  canvas.Brush().SetColor(clBlack);
  canvas.Brush().SetStyle(GetChecked() ? bsSolid : bsClear);
  canvas.Pen().Assign(TPen());
  canvas.Pen().SetWidth(pixel);
  const int left = box_first ? ScreenRect.left + pixel : ScreenRect.right - kRoomOnTheRight * pixel;
  canvas.Rectangle(TRect::Sized(left, ScreenRect.top + pixel, kBoxSize * pixel, kBoxSize * pixel));
}

void TWPOCheckBox::WriteHTML(TWPCustomTextWriter& writer) {
  writer.WriteRaw("<INPUT" + NameAttribute() + " TYPE=CHECKBOX TEXT=\"" + html::Escaped(GetText()) + "\"" +
                  GetCustomHTMLAttr() + "></INPUT>");
}

// It takes nothing that follows: in most pages the element has no end tag.
bool TWPOCheckBox::ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) {
  if (ascii::Same(tag, "input")) ReadNameAndText(reader);
  return false;
}

bool TWPOCheckBox::HTMLTagContinues(std::string_view tag) { return !ascii::Same(tag, "/input"); }

// ---- The memo ----

TWPOMemo::TWPOMemo() { ControlObject::SetControl(new TMemo(this)); }

const ClassInfo& TWPOMemo::Info() {
  static const ClassInfo info = TableWithLook<TWPOMemo>("TWPOMemo");
  return info;
}
const ClassInfo& TWPOMemo::Class() const { return Info(); }

void TWPOMemo::WatchControl() {
  if (Memo()) Memo()->OnChange = [this](TObject*) { ControlChanged(); };
}

int TWPOMemo::FontSize() const { return Font().Size > 0 ? std::min(Font().Size, UINT8_MAX) : WPDefaultFontSize; }

void TWPOMemo::SetTextValue(int index, const std::string& value) {
  if (Memo()) Memo()->SetText(value);
}

void TWPOMemo::LoadData(TStream& stream) { SetLines(stream.ReadToEnd()); }

// The end of the last line begins no further one.
void TWPOMemo::SetLines(std::string_view text) {
  if (text.ends_with('\n')) text.remove_suffix(text.ends_with("\r\n") ? 2 : 1);
  if (Memo()) Memo()->Lines().SetTextStr(text);
}

void TWPOMemo::SaveData(TStream& stream) {
  for (int i = 0; Memo() && i < Memo()->Lines().GetCount(); ++i) stream.WriteText(Memo()->Lines()[i] + "\r\n");
}

std::string TWPOMemo::GetFileFilter() const { return WPLoadMessage(meObjTextFilter); }

void TWPOMemo::PaintContent(TCanvas& canvas) {
  if (!Memo()) return;
  const TStrings& lines = Memo()->Lines();
  const int height = canvas.TextHeight();
  for (int i = 0, y = ScreenRect.top; i < lines.GetCount() && y + height < ScreenRect.bottom; ++i, y += height)
    canvas.TextOut(ScreenRect.left, y, lines[i]);
}

void TWPOMemo::WriteHTML(TWPCustomTextWriter& writer) {
  std::string element =
      "<TEXTAREA" + NameAttribute() + " ROWS=" + IntToStr(GetHeightTW() / (FontSize() * kRowTwipsPerPoint)) +
      " COLS=" + IntToStr(GetWidthTW() / (FontSize() * kColumnTwipsPerPoint)) + GetCustomHTMLAttr() + ">";
  for (int i = 0; Memo() && i < Memo()->Lines().GetCount(); ++i)
    element += html::Escaped(Memo()->Lines()[i]) + "\r\n";
  writer.WriteRaw(element + "</TEXTAREA>");
}

bool TWPOMemo::ReadHTMLTag(std::string_view tag, TWPCustomTextReader& reader) {
  if (!ascii::Same(tag, "textarea")) return false;
  const auto twips = [this](const std::string& count, int per_point) {
    return ClampTwips(std::int64_t{WPParseAttrInt(count)} * FontSize() * per_point);
  };
  if (const auto name = reader.GetTagParam("name")) ObjName = *name;
  if (const auto rows = reader.GetTagParam("rows")) SetHeightTW(twips(*rows, kRowTwipsPerPoint));
  if (const auto columns = reader.GetTagParam("cols")) SetWidthTW(twips(*columns, kColumnTwipsPerPoint));
  SetTextValue(0, {});
  read_.clear();
  if (auto* html = dynamic_cast<TWPHTMLReader*>(&reader)) html->KeepWhiteSpace = true;
  return true;
}

bool TWPOMemo::HTMLTagContinues(std::string_view tag) {
  if (!ascii::Same(tag, "/textarea")) return true;
  SetLines(Utf16ToAnsi(std::exchange(read_, {})));
  return false;
}

}  // namespace quillbox::wp
