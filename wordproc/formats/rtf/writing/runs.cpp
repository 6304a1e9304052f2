#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/document/objects/line_and_image.h"
#include "wordproc/formats/rtf/picture_data.h"
#include "wordproc/formats/rtf/rtf_writer.h"
#include "wordproc/formats/rtf/writing/format_words.h"

// What TWPRTFWriter writes inside a paragraph: runs, fields, marks, objects and footnotes.
namespace quillbox::wp {

void TWPRTFWriter::WriteCharAttr() {
  const WrtStyle style = attr_.Style;
  CloseRawCode();
  if (!AtRangeMark()) {  // a bookmark parts neither a link nor a merge field
    const bool is_link = style.Has(afsHyperLink) && !style.Has(afsHidden);
    if (!style.Has(afsAutomatic) || (is_link != link_open_ && link_open_)) CloseAutoText();
    const bool is_target = style.Has(afsHidden) && !style.HasAny({afsIsObject, afsIsFootnote, afsIsInsertpoint});
    skipping_target_ = is_target && (link_open_ || skipping_target_);
    if (!is_link) CloseLink();
    if (is_link && !link_open_ && !merge_field_open_ && Stores(soWordHyperLinkFormat)) OpenLink();
    if (skipping_target_) return;
  }
  WriteAttrWords();
  if (style.Has(afsIsInsertpoint)) OpenInsertPoint();
}

void TWPRTFWriter::WriteAttrWords() {
  constexpr std::pair<TOneWrtStyle, std::string_view> kStyleWords[] = {
      {afsHidden, "\\v"},     {afsBold, "\\b"},  {afsUppercaseStyle, "\\caps"}, {afsItalic, "\\i"},
      {afsUnderline, "\\ul"}, {afsSub, "\\sub"}, {afsStrikeOut, "\\strike"}};
  rtf::Output& out = *rtf_;
  const WrtStyle style = attr_.Style;
  out.Put("\\plain");
  out.PutIf(style.Has(afsHyphen), "\\-");
  out.PutIf(style.Has(afsAutomatic) && !merge_field_open_, "\\inaut1");
  out.Put("\\f", out.font_map[attr_.Font]);
  out.Put("\\fs", 2 * (attr_.Size != 0 ? attr_.Size : WPDefaultFontSize));
  out.Put("\\cf", out.color_map[out.colors.TextColor(attr_)]);
  for (const std::string_view word : {"\\cb", "\\chcbpat"})  // the second is the one that others know
    out.PutUnlessZero(word, out.color_map[out.colors.Background(attr_)]);
  out.PutIf(style.Has(afsHyperLink) && !link_open_, "\\uldb");
  for (const auto& [bit, word] : kStyleWords)
    if (style.Has(bit)) out.Put(word);
  out.PutIf(style.Has(afsProtected) && !NoProtectedAttr, "\\shad");
  out.Put(" ");
}

void TWPRTFWriter::OpenLink() {
  out_ += "{\\field{\\*\\fldinst { HYPERLINK \"";
  for (const char16_t c : GetHyperlinkTarget()) rtf_->PutName(c == u'"' ? u"%22" : std::u16string_view(&c, 1));
  out_ += "\"}}{\\fldrslt{";
  link_open_ = true;
}

void TWPRTFWriter::CloseLink() { rtf_->PutIf(std::exchange(link_open_, false), "}}}"); }

void TWPRTFWriter::OpenInsertPoint() {
  CloseAutoText();
  const std::string name = Text->Insertpoints.GetItemName(attr_.Obj);
  if (name.empty()) {
    rtf_->Put("\\inspnt", attr_.Obj);
    return rtf_->Put(" ");
  }
  const std::string quote = name.find(' ') == name.npos ? "" : "\"";
  out_ += "{\\field{\\*\\fldinst{MERGEFIELD " + quote + rtf::EscapeRtfString(DecodeName(name)) + quote + " }}";
  merge_field_open_ = true;
}

void TWPRTFWriter::CloseAutoText() { rtf_->PutIf(std::exchange(merge_field_open_, false), "}"); }

void TWPRTFWriter::CloseRawCode() { rtf_->PutIf(std::exchange(in_raw_code_, false), "\\wprtf0"); }

void TWPRTFWriter::WriteChars(std::u16string_view chars) {
  if (skipping_target_) return;
  if (attr_.Style.Has(afsIsRTFCode)) {
    out_ += "\\wprtf1 " + Utf16ToAnsi(chars);
    in_raw_code_ = true;
    return;
  }
  // Some programs take all from \super to the end of its group for the mark of a footnote.
  rtf_->PutIf(attr_.Style.Has(afsSuper), "{\\super ");
  if (Stores(soHardLineBreaks) || (InTable() && Stores(soNewParInTableCell))) {
    for (size_t end; (end = chars.find(kLineBreak)) != chars.npos; chars.remove_prefix(end + 1)) {
      rtf_->PutText(chars.substr(0, end), attr_.Font);
      rtf_->Put("\\par ");
    }
  }
  rtf_->PutText(chars, attr_.Font);
  rtf_->PutIf(attr_.Style.Has(afsSuper), "}");
}

void TWPRTFWriter::WriteFieldMark(char16_t mark, TTextObj& entry) {
  const auto write = [this](std::string_view before, const std::string& text, std::string_view after) {
    rtf_->Put(before);
    rtf_->PutName(text);
    rtf_->Put(after);
  };
  CloseRawCode();
  if (entry.Kind == kPageReferenceKind && mark != kRangeEnd) {
    write("{\\field{\\*\\fldinst{PAGEREF ", entry.FieldName, " \\\\h}");
    write("{\\*\\wpfldfrm{", entry.Name, "}}}");
    write("{\\fldrslt{", GetFieldText(*Text, &entry, {paragraph_, offset_}), "}}}");
  }
  const auto write_bookmark = [&](std::string_view before) {
    rtf_->Put(before);
    rtf_->PutBookmarkName(entry.FieldName);
    rtf_->Put("}");
  };
  if (entry.Kind == kBookmarkKind && mark != kRangeEnd) write_bookmark("{\\*\\bkmkstart ");
  if (entry.Kind == kBookmarkKind && mark != kRangeStart) write_bookmark("{\\*\\bkmkend ");
}

void TWPRTFWriter::WriteFootnote(const Footnote& note) {
  if (note.Unnumbered) return;  // markup of a page
  const auto write_mark = [this, mark = paragraph_->CharAt(offset_)](int font) {
    mark == u'*' ? rtf_->Put("\\chftn") : rtf_->PutText({&mark, 1}, font);  // as the reader keeps an automatic one
  };
  out_ += "{\\cs16\\super ";
  write_mark(attr_.Font);
  out_ += "{\\*\\footnote";
  rtf_->PutUnlessZero("\\wpfnnr", note.Value);
  out_ += " \\pard\\plain\\widctlpar";
  rtf_->PutUnlessZero("\\s", rtf_->footnote_style);
  rtf::WriteFootnoteLook(*rtf_, note);
  out_ += "{\\cs16\\super ";
  const int font = rtf_->FontSlot(note.Font);
  write_mark(font);
  out_ += note.Hanging > 0 ? "}\\tab " : "} ";
  rtf_->PutText(note.Text, font);
  out_ += "}}";
}

// ---- Objects ----

void TWPRTFWriter::WriteObject(TTextObj& entry) {
  TWPObject& object = *entry.Object;
  if (const auto* field = dynamic_cast<const TWPObjectField*>(&object); field && !object.RTFFieldFlag)
    return WriteFieldObject(*field);

  const TWPObjectWriteRTFModeGlobal mode = ObjectsAlwaysRTF ? wobStandardAndRTF : Text->Io.WriteObjectMode;
  const bool by_object = mode == wobDependingOnObject;
  const bool native = object.RTFFieldFlag || (by_object ? object.WriteRTFMode != wobOnlyRTF : mode != wobRTF);
  const bool standard =
      !object.RTFFieldFlag && (by_object ? object.WriteRTFMode != wobOnlyStandard : mode != wobStandard);

  const auto* image = dynamic_cast<const TWPOImageObject*>(&object);
  const bool embeds = image && !image->GetPicture().Empty() &&
                      (image->FromPage || image->LosesLink(image->LinkedFile(), HTMLFilePath));
  const ScopedValue file(object.FileName, embeds ? std::string() : object.FileName);
  const ScopedValue link(object.StreamName, embeds ? std::string() : object.StreamName);
  const ScopedValue writer(object.Writer, this);
  const ScopedValue reference(object.Reference, &entry);
  const TSize own{object.GetWidthTW(), object.GetHeightTW()};
  const auto resize = [&object](TSize size) {
    if (size.cx > 0 && size.cx != object.GetWidthTW() && !object.UsePageWidth) object.SetWidthTW(size.cx);
    if (size.cy > 0 && size.cy != object.GetHeightTW()) object.SetHeightTW(size.cy);
  };
  resize({entry.Width, entry.Height});
  const ScopeExit restore([&] { resize(own); });
  if (native) WriteNativeObject(entry);
  if (standard && Flush() == IoResult::Ok) object.WriteRTF(*Stream);
}

void TWPRTFWriter::WriteFieldObject(const TWPObjectField& field) {
  out_ += "{\\field{\\*\\fldinst{";
  rtf_->PutName(field.FieldMask.empty() ? field.FieldName : field.FieldName + " " + field.FieldMask);
  out_ += "}}{\\*\\fldrslt{";
  rtf_->PutName(field.FieldName);
  out_ += "}}}";
}

void TWPRTFWriter::WriteNativeObject(TTextObj& entry) {
  TMemoryStream data;
  entry.Object->WriteObjectStream(data);
  out_ += "{\\*\\dureroz";
  if (entry.Type != RefType::InLine) {
    rtf_->Put(entry.Type == RefType::ParRelative ? "\\ppar\\relx" : "\\ppag\\relx", entry.RelX);
    rtf_->Put("\\rely", entry.RelY);
    rtf_->Put("\\picwrap", entry.Wrap);
  }
  if (const auto* image = dynamic_cast<const TWPOImageObject*>(entry.Object.get());
      image && image->Crop() != TRect{}) {
    rtf_->Put("\\picwgoal", kWholePicture);
    rtf_->Put("\\pichgoal", kWholePicture);
    rtf_->Put(rtf::CropWords(image->Crop(), {kWholePicture, kWholePicture}));
  }
  out_ += "{";
  WriteData(data.Text());
  out_ += "}}";
}

IoResult TWPRTFWriter::WriteData(std::string_view bytes) {
  if (bytes.empty()) return Error;
  if (!Stores(soWriteObjectsAsRTFBinary)) return WriteHexData(bytes);
  rtf_->Put("\\bin", static_cast<std::int64_t>(bytes.size()));
  rtf_->Put(" ");
  return WriteRaw(bytes);
}

}  // namespace quillbox::wp
