#include "wordproc/formats/rtf/reading/reading.h"

#include "platform/base/errors.h"
#include "wordproc/document/defs/names.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/origin.h"

namespace quillbox::wp::rtf {
namespace {

constexpr int kDeepestNesting = 5000;

void CheckNesting(size_t depth) {
  if (depth >= kDeepestNesting) throw EReadError("The document is damaged: its groups are nested too deeply.");
}

}  // namespace

Reading::Reading(TWPRtfReader& owner, std::string_view input)
    : reader(owner),
      text(*owner.Text),
      scanner(input),
      page(text.Header.Page),
      code_page(owner.CodePage),
      from_elsewhere(IsFromElsewhere(input, TextFormat::Rtf)) {
  constexpr size_t kUsualDepth = 8;
  outer_groups_.reserve(kUsualDepth);
  frames_.reserve(kUsualDepth);
  frames_.push_back({Destination::Document, -1, 0, {}});
  group.par = owner.Prototype;
  group.par.ParFlags &= {parMultSpacing};
  group.attr = WithoutReference(owner.CurrentAttr);
  group.attr.Size = WPDefaultFontSize;
  group.attr.Color = group.attr.BGColor = 0;
}

void Reading::PushGroup() {
  CheckNesting(outer_groups_.size());
  outer_groups_.push_back(group);
}

void Reading::PopGroup() {
  const int depth = Depth();
  if (frames_.back().depth == depth) closed_ = group;
  group = outer_groups_.back();
  outer_groups_.pop_back();
  while (frames_.back().depth == depth) EndDestination();
}

void Reading::Enter(Destination destination, EndStep at_end) {
  if (Current() == Destination::Collected && frames_.back().depth == Depth()) EndDestination();
  CheckNesting(frames_.size());
  frames_.push_back({destination, Depth(), collected_.size(), std::move(at_end)});
}

void Reading::EndDestination() {
  const Frame frame = std::move(frames_.back());
  frames_.pop_back();
  const std::u16string collected = collected_.substr(frame.collected_start);
  collected_.resize(frame.collected_start);
  if (frame.at_end) frame.at_end(collected);
}

void Reading::Write(std::u16string_view chars) {
  if (InDocument())
    WriteToDocument(chars);
  else if (Current() == Destination::Collected || Current() == Destination::StyleEntry)
    collected_ += chars;
}

void Reading::WriteToDocument(std::u16string_view chars) {
  if (!chars.empty() && std::exchange(drop_next_char, false)) chars.remove_prefix(1);
  if (chars.empty() || skipping_number_text || group.deleted) return;
  const TWPCharAttrRecord attr = TextAttr();
  if (const char16_t gap = std::exchange(gap_pending, {})) WriteWith({&gap, 1}, attr);
  if (hyphen_pending || insert_point_pending) {
    TWPCharAttrRecord first = attr;
    first.Style.Set(afsHyphen, std::exchange(hyphen_pending, false));
    if (std::exchange(insert_point_pending, false))
      first.Style.Take({afsAutomatic, afsIsInsertpoint}, {afsIsInsertpoint});
    WriteWith(chars.substr(0, 1), first);
    chars.remove_prefix(1);
  }
  WriteWith(chars, attr);
}

void Reading::WriteWith(std::u16string_view chars, const TWPCharAttrRecord& attr) {
  if (!chars.empty()) Paragraph().Append(chars, attr);
  format_touched = true;
}

TWPCharAttrRecord Reading::TextAttr() const {
  TWPCharAttrRecord attr = group.attr;
  if (Loads(loIgnoreFonts)) AssignClamped(attr.Font, reader.DefaultFont);
  if (Loads(loIgnoreFontSize)) AssignClamped(attr.Size, reader.DefaultSize);
  if (group.in_link) attr.Style.Add(afsHyperLink);
  if (group.insert_point != 0) {
    attr.Style.Add(afsAutomatic);
    attr.Obj = group.insert_point;
  }
  return attr;
}

void Reading::WriteEntryChar(const TTextObj& entry, const TWPCharAttrRecord& attr) {
  reader.CurrentAttr = attr;
  reader.InsertEntryChar(entry);
  format_touched = true;
}

std::string NameOf(std::u16string_view collected) {
  std::string name = EncodeName(collected);
  std::replace_if(name.begin(), name.end(), ascii::IsBlank, ' ');  // names go into lists and settings files
  return std::string(ascii::Trim(name));
}

}  // namespace quillbox::wp::rtf
