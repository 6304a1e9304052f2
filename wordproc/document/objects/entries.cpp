#include "wordproc/document/objects/entries.h"

#include "platform/base/numbers.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/queries.h"
#include "wordproc/document/objects/object.h"
#include "wordproc/document/objects/registry.h"

namespace quillbox::wp {
namespace {

// The format comes from a document: it may hold one "%d" and "%%", and nothing else after a "%".
std::string FormatPageNumber(std::string_view format, int page) {
  std::string text;
  bool has_number = false;
  for (size_t i = 0; i < format.size(); ++i) {
    const char next = i + 1 < format.size() ? format[i + 1] : '\0';
    if (format[i] != '%') {
      text += format[i];
      continue;
    }
    const bool is_number = (next == 'd' || next == 'D') && !std::exchange(has_number, true);
    if (!is_number && next != '%') return IntToStr(page);
    text += is_number ? IntToStr(page) : "%";
    ++i;
  }
  return text;
}

TextPos StartOfBookmark(TWPRTFText& text, std::string_view name) {
  TextPos first;
  for (const int number : text.References.FindNamedFields(name, kBookmarkKind))
    if (const TextPos mark = text.Body().FirstMarkOf(number); mark && (!first || IsBefore(mark, first)))
      first = mark;
  return first;
}

std::string PageReferenceText(TWPRTFText& text, TTextObj& entry) {
  if (text.ViewOptions.Has(wpShowReferenceObjects))
    return "<PAGEREF " + entry.FieldName + ">" + (entry.Name.empty() ? "" : " " + entry.Name);
  std::string shown;
  bool done = false;
  if (text.Events.OnReferenceGetText) text.Events.OnReferenceGetText(text.Sender(), entry, shown, done);
  if (done) return shown;
  const TextPos mark = StartOfBookmark(text, entry.FieldName);
  if (!mark) return "[?]";
  return FormatPageNumber(entry.Name.empty() ? "%d" : entry.Name, text.Host().PageOf(mark) + 1);
}

void Offer(TWPRTFText& text, TTextObj& entry) {
  ObjectPtr object = entry.Object;
  const int number = entry.Number;
  object->Text = &text;
  object->Reference = &entry;
  bool call_again = false;
  if (text.Events.OnTextObjectCheck) text.Events.OnTextObjectCheck(text.Sender(), object, call_again);
  if (text.References.FindReference(number) != &entry) return;  // the handler removed it
  if (object != entry.Object) {
    entry.Object->Text = nullptr;
    entry.Object->Reference = nullptr;
    entry.Object = object;
  }
  if (!object) return;
  object->Text = &text;
  object->Reference = &entry;
  object->Initialised = !call_again;
}

template <class Count>
void ForEachObjectChar(const StyledText& content, Count count) {
  content.ForEachRun(0, content.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
    for (int i = start; i < end && attr.Style.Has(afsIsObject); ++i) count(attr.Obj);
  });
}

}  // namespace

void InitializeObjects(TWPRTFText& text) {
  std::vector<int> waiting;
  for (const TTextObj& entry : text.References)
    if (entry.Object && !entry.Object->Initialised) waiting.push_back(entry.Number);
  for (const int number : waiting) {
    TTextObj* entry = text.References.FindReference(number);
    if (entry && entry->Object && !entry->Object->Initialised) Offer(text, *entry);
  }
}

void LoadLinkedFile(const TWPRTFText& text, TWPObject& object) {
  std::optional<std::string> file = ResolveLinkedFile(text.Io.HTMLFilePath, object.StreamName);
  if (!file) file = ResolveLinkedFile(text.Header.DocumentFolder, object.StreamName);
  if (!file) return;
  const TSize wanted{object.GetWidthTW(), object.GetHeightTW()};
  object.LoadFromFile(*file);
  object.SetWidthTW(wanted.cx != 0 ? wanted.cx : object.GetNaturalWidth());
  object.SetHeightTW(wanted.cy != 0 ? wanted.cy : object.GetNaturalHeight());
  if (!object.Reference) return;
  object.Reference->Width = object.GetWidthTW();
  object.Reference->Height = object.GetHeightTW();
}

void SetObjectSize(TWPRTFText& text, TTextObj* entry, int width, int height) {
  if (text.References.NumberOfEntry(entry) == 0) return;
  entry->Width = width;
  entry->Height = height;
  if (entry->Object) {
    entry->Object->SetWidthTW(width);
    entry->Object->SetHeightTW(height);
  }
  // Also the text around a positioned object may have to flow anew.
  if (entry->Par)
    entry->Par->MarkChanged();
  else
    MarkParsWithAttrs(text, {afsIsObject}, entry->Number);
  if (entry->Type == RefType::InLine) return text.Host().FormatAndShow(true);
  if (entry->Object) text.Host().RepaintObject(*entry->Object);
  text.Host().Repaint();
}

std::string GetFieldText(TWPRTFText& text, TTextObj* entry, TextPos place) {
  if (!entry || entry->Type != RefType::Code) return {};
  if (entry->Kind == kPageReferenceKind) return PageReferenceText(text, *entry);
  std::string shown = entry->Kind == kBookmarkKind ? entry->FieldName : entry->Name;
  const char16_t c = place ? place.par->CharAt(place.offset) : u'\0';
  if (text.Events.OnCodeGetText)
    text.Events.OnCodeGetText(text.Sender(), shown, *entry, c == kRangeStart, c == kRangeEnd, place);
  return shown;
}

void AddLineRefs(TWPRTFText& text, const StyledText& content) {
  ForEachObjectChar(content, [&text](int reference) { text.References.AddUse(reference); });
}

void ReleaseLineRefs(TWPRTFText& text, const StyledText& content) {
  ForEachObjectChar(content, [&text](int reference) { text.References.Release(reference); });
}

}  // namespace quillbox::wp
