#include "app/case_editor/coded_text.h"

#include <algorithm>

#include "engine/memo_reader.h"
#include "platform/ui/forms.h"

namespace quillbox {

using namespace wp;

CodedText::CodedText(TComponent* owner) : TWPRichText(owner) {
  constexpr int kMargin = 8;
  SetWordWrap(true);
  Engine().View.SetXOffset(kMargin);
  SetEditOptions(GetEditOptions() | TWPEditOptions{wpActivateRedo, wpActivateRedoHotkey, wpAutoInsertRow});
  Search.DialogWildcard = 0;  // transcripts have asterisks of their own
  Transfer.NameOnClipboard = kCodedTextFormat;
  Io().TextLoadFormat = Io().TextSaveFormat = "RTF";
  Document().PrintBookmarkCodes = true;
  Document().Header.LoadOptions.Add(loLoadKEEPNProperty);

  TCharacterAttr& segment = Document().Highlights.BookmarkTextAttr;
  segment.SetUnderline(tsIgnore);
  segment.SetUseUnderlineColor(false);
  segment.UseOnGetAttrColorEvent = true;
  Engine().Events.OnGetAttrColor = [this](TObject*, TOneWrtStyle, TextPos place, bool, RunColors& look) {
    constexpr TColor kPaleGreen = RGB(0xE9, 0xF5, 0xE6);
    if (look.background == clNone && !CodesAt(place.Absolute()).empty()) look.background = kPaleGreen;
  };
  Document().Events.OnCodeGetText = [](TObject*, std::string& shown, auto&, bool, bool is_end, TextPos) {
    if (is_end) shown.clear();
  };
}

void CodedText::SetEditable(bool on) {
  SetReadOnly(!on);
  TWPViewOptions options = Display.GetViewOptions();
  if (options.Has(wpShowBookmarkCodes) == on) return;
  options.Set(wpShowBookmarkCodes, on);
  Display.SetViewOptions(options);
}

std::vector<CodedText::Mark> CodedText::Marks() const {
  std::vector<Mark> marks;
  for (const TWPParRecord& par : Document().Body()) {
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      const TTextObj* entry = attr.Style.Has(afsIsObject) ? Document().References.FindReference(attr.Obj) : nullptr;
      if (!entry || !entry->IsCode(kBookmarkKind) || !IsCodeName(entry->FieldName)) return;
      for (int i = start; i < end; ++i)
        if (par.CharAt(i) != kObjectChar)
          marks.push_back({par.Start() + i, par.CharAt(i) == kRangeStart, entry->FieldName});
    });
  }
  return marks;
}

std::map<std::string, CodedText::SegmentCount> CodedText::SegmentsByCode() const {
  std::map<std::string, SegmentCount> segments;
  std::map<std::string, std::vector<int>> open;
  const std::vector<Mark> marks = Marks();
  for (int i = 0; i < std::ssize(marks); ++i) {
    std::vector<int>& starts = open[marks[i].code];
    if (marks[i].opens) {
      ++segments[marks[i].code].all;
      starts.push_back(i);
    } else if (!starts.empty()) {
      const int start = starts.back(), characters = marks[i].position - marks[start].position;
      segments[marks[i].code].with_text += characters > i - start;  // more than marks
      starts.pop_back();
    }
  }
  return segments;
}

std::string CodedText::CodesAt(int position) const {
  std::map<std::string, int> depths;
  for (const Mark& mark : Marks())
    if (mark.position < position + mark.opens)
      depths[mark.code] = std::max(depths[mark.code] + (mark.opens ? 1 : -1), 0);
  std::string codes;
  for (const auto& [code, depth] : depths)
    if (depth > 0) codes += (codes.empty() ? "Coded: " : ", ") + code;
  return codes;
}

void CodedText::CopyToClipboard() {
  if (!MayCopy || MayCopy()) TWPRichText::CopyToClipboard();
}

void CodedText::CMHintShow(THintInfo& info) {
  constexpr int kReach = 5;  // pixels
  const TPoint at = ScreenToClient(GetCursorPos());
  const TextPos place = Engine().Positions.CharAtPoint(Engine().View.FromWindow(at));
  const std::string category = place ? CategoryAt(place) : "", codes = place ? CodesAt(place.Absolute()) : "";
  info.text = category + (category.empty() || codes.empty() ? "" : "\n") + codes;
  info.can_show = !info.text.empty();
  info.cursor_rect = TRect::Sized(at.x, at.y, 0, 0).Inflated(kReach, kReach);
}

void CodedText::PassMarks(bool forward) {
  const std::vector<Mark> marks = Marks();
  const auto is_mark = [&](int position) { return std::ranges::count(marks, position, &Mark::position) > 0; };
  int cursor = GetCursorOffset();
  while (is_mark(forward ? cursor : cursor - 1)) cursor += forward ? 1 : -1;
  if (cursor != GetCursorOffset()) SetCursorPosition(cursor);
}

void CodedText::KeyDown(int& key, TShiftState shift) {
  constexpr std::pair<int, TWPAction> kKeys[] = {
      {'B', wpaBold}, {'I', wpaItalic}, {'U', wpaUnderline}, {'H', wpaReplace}};
  for (const auto& [letter, action] : kKeys) {
    if (key != letter || !shift.ctrl || shift.alt || shift.shift) continue;
    key = 0;
    return Commands.Execute(action);
  }
  if ((key == vkBack || key == vkDelete) && !GetReadOnly() && !HasSelection()) PassMarks(key == vkDelete);
  TWPRichText::KeyDown(key, shift);
}

void CodedText::KeyPress(char& key) {
  const bool types = static_cast<unsigned char>(key) >= ' ';
  if (types && !Document().Inserting && !GetReadOnly() && !HasSelection()) PassMarks(true);
  TWPRichText::KeyPress(key);
}

}  // namespace quillbox
