#include "wordproc/formats/lost_format.h"

#include <algorithm>
#include <optional>

#include "wordproc/document/document.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/rtf/lost_parts.h"
#include "wordproc/formats/text/origin.h"

namespace quillbox::wp {
namespace {

constexpr WrtStyle kSeenStyles{afsBold, afsItalic, afsUnderline, afsStrikeOut, afsSuper, afsSub, afsUppercaseStyle};

// In the order in which they are named.
enum class Part : std::uint8_t {
  Formatting,
  Capitals,
  Indents,
  Lists,
  Tables,
  Pictures,
  Links,
  Bookmarks,
  Footnotes,
  PageBreaks,
  Headers,
};
using Parts = EnumSet<Part, std::uint16_t>;
struct PartName {
  Part part;
  const char* in_text;  // null: it is kept there
  const char* in_page;
};
constexpr PartName kNames[] = {
    {Part::Formatting, "formatting", nullptr},
    {Part::Capitals, nullptr, "capital letters"},
    {Part::Indents, nullptr, "indents, tab stops and line spacing"},
    {Part::Lists, "bullets and numbers", nullptr},
    {Part::Tables, "tables (their text stays)", nullptr},
    {Part::Pictures, "pictures", nullptr},
    {Part::Links, "links (their text stays)", nullptr},
    {Part::Bookmarks, "bookmarks", nullptr},
    {Part::Footnotes, "footnotes", "footnotes (they become text)"},
    {Part::PageBreaks, "page breaks", "page breaks"},
    {Part::Headers, "headers and footers", "headers and footers"},
};

class PartFinder {
 public:
  explicit PartFinder(TWPRTFText& text) : text_(text) {
    for (const TWPParRecord& par : text.Body()) {
      TakeParagraph(par);
      par.Content().ForEachRun(0, par.Length(), [&](int start, int, const TWPCharAttrRecord& attr) {
        TakeRun(par.CharAt(start), attr);
      });
    }
    if (text.HeaderFooters.HasHeaderFooter()) found.Add(Part::Headers);
  }
  Parts found;

 private:
  void TakeParagraph(const TWPParRecord& par) {
    const bool indented = par.IndentLeft != 0 || par.IndentRight != 0 || par.IndentFirst != 0;
    const bool spaced = par.SpaceBefore != 0 || par.SpaceAfter != 0 || par.SpaceBetween != 0;
    if (par.Has(parNewPage)) found.Add(Part::PageBreaks);
    if (par.Number != 0) found.Add(Part::Lists);
    if (par.IsCell()) found.Add(Part::Tables);
    if (par.Number == 0 && !par.IsCell() && (indented || par.SpaceBetween != 0 || par.Tabs.any()))
      found.Add(Part::Indents);
    if (par.Align != paralLeft || indented || spaced || par.Shading != 0 || par.BrdLines.Has(Border::On))
      found.Add(Part::Formatting);
  }

  // One look for the whole text is no formatting, unless it is bold or the like.
  void TakeRun(char16_t first, const TWPCharAttrRecord& attr) {
    if (attr.Style.Has(afsIsFootnote)) {
      const Footnote* note = text_.Footnotes.ItemByNumber(attr.Obj);
      if (note && !note->Unnumbered) found.Add(Part::Footnotes);
      return;
    }
    if (attr.Style.Has(afsIsObject)) {
      const TTextObj* entry = text_.References.FindReference(attr.Obj);
      if (entry && entry->Type != RefType::Code && !dynamic_cast<const TWPObjectField*>(entry->Object.get()))
        found.Add(Part::Pictures);
      if (entry && entry->Type == RefType::Code && first == kRangeStart) found.Add(Part::Bookmarks);
      return;
    }
    if (attr.Style.Has(afsHyperLink)) found.Add(Part::Links);
    if (attr.Style.HasAny({afsHidden, afsHyperLink})) return;
    if (attr.Style.Has(afsUppercaseStyle)) found.Add(Part::Capitals);
    if (!look_) look_ = attr;
    if (attr.Style.HasAny(kSeenStyles) || attr.BGColor != 0 || attr.Font != look_->Font ||
        attr.Size != look_->Size || attr.Color != look_->Color)
      found.Add(Part::Formatting);
  }

  TWPRTFText& text_;
  std::optional<TWPCharAttrRecord> look_;  // of the first word
};

std::vector<std::string> PartsNotWrittenAgain(TWPRTFText& text, std::string_view replaced) {
  if (rtf::LostParts(replaced, {}).empty()) return {};
  TMemoryStream written;
  const ScopedValue as_rtf(text.Io.TextSaveFormat, "RTF");
  if (text.Io.SaveToStream(written) != IoResult::Ok) return {};  // saving tells why
  return rtf::LostParts(replaced, written.Text());
}

}  // namespace

std::vector<std::string> PartsLostIn(TWPRTFText& text, TextFormat format, std::string_view replaced) {
  if (format == TextFormat::Rtf) return PartsNotWrittenAgain(text, replaced);
  const Parts found = PartFinder(text).found;
  std::vector<std::string> lost;
  for (const PartName& name : kNames) {
    const char* words = format == TextFormat::Plain ? name.in_text : name.in_page;
    if (words && found.Has(name.part)) lost.emplace_back(words);
  }
  if (format == TextFormat::Html && !replaced.empty() && IsFromElsewhere(replaced, format))
    lost.emplace_back("details from another program, such as marked words, lines of tables or kinds of numbers");
  return lost;
}

}  // namespace quillbox::wp
