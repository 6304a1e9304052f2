#include "wordproc/ui/editor/hyperlinks.h"

#include <utility>

#include "platform/base/ansi.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/edit/links.h"

namespace quillbox::wp {
namespace {

bool Has(TextPos place, TOneWrtStyle style) {
  return place.par && place.offset >= 0 && place.offset < place.par->Length() &&
         place.par->AttrAt(place.offset).Style.Has(style);
}

// The neighbouring characters, also beyond the end of a paragraph that is no cell.
TextPos Before(TextPos place) {
  TWPParRecord* prev = place.par->Prev();
  if (place.offset > 0 || !prev || prev->IsCell() || place.par->IsCell()) return {place.par, place.offset - 1};
  return {prev, prev->Length() - 1};
}
TextPos Behind(TextPos place) {
  TWPParRecord* next = place.par->Next();
  if (place.offset + 1 < place.par->Length() || !next || next->IsCell() || place.par->IsCell())
    return {place.par, place.offset + 1};
  return {next, 0};
}

bool EndsAddress(char16_t c) {
  return c <= u' ' || std::u16string_view(u"(),;?[]{}").find(c) != std::u16string_view::npos;
}

}  // namespace

std::optional<Hyperlink> GetHyperlinkAt(TextPos place) {
  if (!Has(place, afsHyperLink)) return std::nullopt;
  while (IsLinkText(Before(place))) place = Before(place);
  Hyperlink link{.start = place, .text = {}, .target = {}};
  for (const TWPParRecord* par = place.par; IsLinkText(place); place = Behind(place)) {
    if (std::exchange(par, place.par) != place.par) link.text += kParagraphEnd;
    link.text += place.par->CharAt(place.offset);
  }
  for (; IsLinkTarget(place); ++place.offset) link.target += place.par->CharAt(place.offset);
  return link;
}

std::vector<TextRange> FindAddresses(TWPParRecord& par, int from, int to) {
  const std::u16string_view chars = par.Text().substr(0, to);
  std::vector<TextRange> found;
  for (const std::u16string_view sign : {u"http://", u"https://", u"www.", u"mailto:", u"@"}) {
    for (size_t at = chars.find(sign, from); at != std::u16string_view::npos; at = chars.find(sign, at)) {
      size_t start = at;
      while (sign == u"@" && start > 0 && !EndsAddress(chars[start - 1])) --start;
      bool has_dot = false;
      for (at += sign.size(); at < chars.size() && !EndsAddress(chars[at]); ++at) has_dot |= chars[at] == u'.';
      if (has_dot) found.push_back({{&par, static_cast<int>(start)}, {&par, static_cast<int>(at)}});
    }
  }
  return found;
}

std::string SafeAddressOf(const std::string& text, const std::string& target) {
  const std::string& address = target.empty() ? text : target;
  const std::string lower = LowerCase(address);
  if (lower.starts_with("http://") || lower.starts_with("https://") || lower.starts_with("mailto:")) return address;
  if (lower.starts_with("www.")) return "http://" + address;
  const bool is_mail = lower.find('@') != std::string::npos && lower.find_first_of(":/\\ ") == std::string::npos;
  return is_mail ? "mailto:" + address : std::string();
}

}  // namespace quillbox::wp
