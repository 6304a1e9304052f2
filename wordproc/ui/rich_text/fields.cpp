#include "wordproc/ui/rich_text/fields.h"

#include "platform/base/ansi.h"
#include "platform/ui/dialogs.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/links.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/engine/editing/steps.h"
#include "wordproc/ui/editor/hyperlinks.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

WrtStyle StyleAt(TextPos place) {
  return place.offset < 0 || IsParEnd(place) ? WrtStyle{} : place.par->AttrAt(place.offset).Style;
}

}  // namespace

// ---- Bookmarks ----

std::vector<std::string> EditorFields::GetBookmarkNames() {
  text_.References.ClearMarks();
  for (const TWPParRecord& par : text_.Edited())
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      if (attr.Style.Has(afsIsObject) &&
          par.Text().substr(start, end - start).find(kRangeStart) != std::u16string_view::npos)
        text_.References.SetMarked(attr.Obj, true);
    });
  return text_.References.GetFieldNames(kBookmarkKind, true);
}

bool EditorFields::BookmarkSelect(const std::string& name, bool inner_only) {
  return SelectNamedField(name, kBookmarkKind, inner_only);
}

bool EditorFields::SelectNamedField(const std::string& name, int kind, bool inner_only) {
  const std::vector<int> entries = text_.References.FindNamedFields(name, kind);
  TextPos start{text_.FirstPar(), 0};
  const int reference = entries.empty() ? 0 : NextObjectMark(start, entries);
  const TextPos end = reference != 0 ? FindFieldMarkEnd(start, reference, true) : TextPos{};
  if (!end) return false;
  const int from = start.Absolute() + (inner_only ? 1 : 0);
  const int to = end.Absolute() + (inner_only ? 0 : 1);
  text_.SetCursorPos(to);
  editor_.SetSelection(from, to - from);
  return true;
}

// ---- Inserting ----

void EditorFields::InsertFieldWithMask(const std::string& name, const std::string& mask) {
  editor_.ApplyEdit([&] {
    const auto field = MakeObject<TWPObjectField>();
    field->FieldName = name;
    field->FieldMask = mask;
    const ScopedValue in_line(editor_.ObjectEnv.Placement, RefType::InLine);
    editor_.ObjectEnv.InsertObject(field);
  });
}

int EditorFields::InsertInsertpoint(char16_t mark, const std::u16string& text, const std::string& name) {
  int number = 0;
  editor_.ApplyEdit([&] {
    number = engine_.Typing.InputInsertpoint({.mark = mark, .text = text, .name = name, .text1 = {}, .text2 = {}});
  });
  return number;
}

// ---- Mail merge ----

void EditorFields::MergeText() {
  if (!OnMailMergeGetText) return;
  editor_.ApplyEdit([&] {
    const SeparateStep step(text_, UndoAction::Input);
    editor_.HideSelection();
    for (int from = 0; const TextPos mark = FindFieldStart(text_.Edited().PosAt(from), true);)
      from = MergeField(mark);
    engine_.FormatAndShow();
  });
}

// Returns the position behind its text.
int EditorFields::MergeField(TextPos mark) {
  TWPCharAttrRecord attr = mark.par->AttrAt(mark.offset);
  attr.Style.Take({afsIsInsertpoint, afsAutomatic}, {afsAutomatic});
  const TextPos start{mark.par, mark.offset + 1};
  int length = 0;
  const auto is_merged = [](WrtStyle style) { return style.Has(afsAutomatic) && !style.Has(afsIsInsertpoint); };
  while (is_merged(StyleAt({start.par, start.offset + length}))) ++length;
  const std::u16string old_text(start.par->Text().substr(start.offset, length));
  const int position = start.Absolute();
  const unsigned revision = text_.Edited().Revision();

  TWPMMInsertTextContents contents{old_text};
  Fire(OnMailMergeGetText, NameOfField(attr.Obj), contents);
  // A handler that has changed the text itself has had its say.
  if (contents.Text == old_text || text_.Edited().Revision() != revision) return position;
  std::erase_if(contents.Text, [](char16_t c) { return c < u' ' && c != kTab && c != kLineBreak; });
  DeleteTextInPar(text_, start, length);
  InsertTextInPar(text_, start, contents.Text, attr);
  return position + static_cast<int>(contents.Text.size());
}

// ---- Links ----

// A character of the link that is selected, at the cursor or just before it; none without one.
TextPos EditorFields::LinkAtCursor() const {
  const TextPos first = text_.Selection().start;
  if (StyleAt(first).Has(afsHyperLink)) return first;
  TextPos before{first.par, first.offset - 1};
  while (StyleAt(before).Has(afsHidden)) --before.offset;
  return !editor_.HasSelection() && StyleAt(before).Has(afsHyperLink) ? before : TextPos{};
}

std::u16string EditorFields::GetHyperlinkTarget(TextPos place) const {
  const std::optional<Hyperlink> link = GetHyperlinkAt(place);
  return link ? link->target : std::u16string();
}

void EditorFields::EditHyperlink() {
  if (editor_.GetReadOnly()) return;
  const TWPObject* picture = editor_.ObjectEnv.GetFramedObject();
  std::string address = picture ? picture->URL : Utf16ToAnsi(GetHyperlinkTarget(LinkAtCursor()));
  if (!InputQuery("Hyperlink", "URL", address)) return;
  if (TWPObject* object = editor_.ObjectEnv.GetFramedObject()) {
    if (object->URL == address || !editor_.CanEditByMouse()) return;
    object->URL = address;
    return editor_.Changed();
  }
  const std::u16string target = AnsiToUtf16(address);
  if (target.empty() && !LinkAtCursor()) return;
  editor_.ApplyEdit([&] {
    const SeparateStep step(text_, UndoAction::Input);
    // With nothing to make a link of, the address is its own text.
    if (!LinkAtCursor() && !editor_.HasSelection()) editor_.SetSelText(target);
    if (!LinkAtCursor()) editor_.SetModeControl.IncludeStyle({afsHyperLink});
    WriteTarget(LinkAtCursor(), target);
  });
}

void EditorFields::SetHyperlinkTarget(std::u16string_view target) {
  if (LinkAtCursor()) editor_.ApplyEdit([&] { WriteTarget(LinkAtCursor(), target); });
}

void EditorFields::WriteTarget(TextPos in_link, std::u16string_view target) {
  if (!in_link) return;
  const SeparateStep step(text_, UndoAction::Input);
  TWPCharAttrRecord attr = WithoutReference(in_link.par->AttrAt(in_link.offset));
  attr.Style.Remove(afsHyperLink);
  attr.Style.Add(afsHidden);
  TextPos start = in_link;
  while (IsLinkText(start)) ++start.offset;
  int old_length = 0;
  while (IsLinkTarget({start.par, start.offset + old_length})) ++old_length;
  if (start.par->Text().substr(start.offset, old_length) == target) return;
  editor_.HideSelection();
  DeleteTextInPar(text_, start, old_length);
  InsertTextInPar(text_, start, target, attr);
  engine_.FormatAndShow();
  editor_.SetCursorPosition(start.Absolute() + static_cast<int>(target.size()));
  text_.CurrentAttr.Style -= {afsHyperLink, afsHidden};
}

void EditorFields::DetectHyperlinks(TWPParRecord& par) { DetectHyperlinks(par, 0, par.Length()); }

void EditorFields::DetectHyperlinks(TWPParRecord& par, int from, int to) {
  if (!text_.Header.KeepAttributes) return;
  const std::vector<TextRange> addresses = FindAddresses(par, from, to);
  if (addresses.empty()) return;
  text_.History.SaveUndo(&par, SnapshotKind::Text, UndoAction::Input);
  for (const TextRange& address : addresses)
    par.ChangeAttrs(address.start.offset, address.end.offset, [](TWPCharAttrRecord& attr) {
      if (!attr.Style.Has(afsHidden)) attr.Style.Add(afsHyperLink);
    });
  engine_.FormatAndShow();
}

// ---- Forms ----

std::string EditorFields::NameOfField(int number) const {
  const Insertpoint* field = text_.Insertpoints.ItemByNumber(number);
  return field ? field->Name : std::string();
}

std::string EditorFields::GetEditFieldAt(TextPos place) {
  while (!StyleAt(place).Has(afsIsInsertpoint))
    if (!StepBack(place)) break;
  edit_field_ = StyleAt(place).Has(afsIsInsertpoint) ? place.par->AttrAt(place.offset).Obj : 0;
  return NameOfField(edit_field_);
}

std::string EditorFields::GetCurrentEditField() {
  edit_field_ = 0;
  return StyleAt(text_.Cursor).HasAny({afsAutomatic, afsIsInsertpoint}) ? GetEditFieldAt(text_.Cursor)
                                                                        : std::string();
}

// The nearest start mark of a field that has a name, from that place on.
TextPos EditorFields::FindFieldStart(TextPos from, bool forward) const {
  do {
    if (StyleAt(from).Has(afsIsInsertpoint) && from.par->CharAt(from.offset) != WPFieldEndChar &&
        !NameOfField(from.par->AttrAt(from.offset).Obj).empty())
      return from;
  } while (forward ? StepForward(from) : StepBack(from));
  return {};
}

std::string EditorFields::GotoField(TextPos start) {
  if (!start) return {};
  const int number = start.par->AttrAt(start.offset).Obj;
  const int position = start.Absolute();
  if (const auto& tell = engine_.Editing.OnEditFieldFocus; tell && engine_.Fields.IsForm()) {
    const std::string old_name = GetCurrentEditField();
    bool refused = false;
    Fire(tell, old_name, edit_field_, false, refused);
    if (!refused) Fire(tell, NameOfField(number), number, true, refused);
    if (refused) return {};
  }
  edit_field_ = number;
  editor_.HideSelection();
  editor_.SetCursorPosition(position);
  return NameOfField(number);
}

std::string EditorFields::GotoNextEditField(bool from_start) {
  TextPos from = from_start ? TextPos{text_.FirstPar(), 0} : text_.Cursor;
  return from_start || StepForward(from) ? GotoField(FindFieldStart(from, true)) : std::string();
}

std::string EditorFields::GotoPrevEditField(bool from_end) {
  TextPos from = from_end ? EndOf(*text_.Edited().Last()) : text_.Cursor;
  return StepBack(from) ? GotoField(FindFieldStart(from, false)) : std::string();
}

void EditorFields::TabToField(bool backward) {
  TextPos start = text_.Cursor;
  if (backward) {
    // The first mark on the way back is that of the cursor's own field.
    for (int marks = 0; marks < 2 && start; ++marks)
      start = StepBack(start) ? FindFieldStart(start, false) : TextPos{};
  } else {
    start = FindFieldStart(start, true);
  }
  if (!GotoField(start).empty()) editor_.SetCursorPosition(editor_.GetCursorOffset() + 1);
}

}  // namespace quillbox::wp
