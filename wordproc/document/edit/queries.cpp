#include "wordproc/document/edit/queries.h"

#include "wordproc/document/document.h"

namespace quillbox::wp {
namespace {

// All but those that only tell how a style or the mouse treats a character.
constexpr WrtStyle kSummarizedStyles = WrtStyle::FromBits(0x600FFFFF);

void CompareParagraph(SelectionSummary& summary, const ParProperties& par) {
  const ParProperties& first = summary.Par;
  const auto note = [&summary](Differs what, bool differs) {
    if (differs) summary.Different.Add(what);
  };
  note(Differs::Align, par.Align != first.Align);
  note(Differs::IndentFirst, par.IndentFirst != first.IndentFirst);
  note(Differs::IndentLeft, par.IndentLeft != first.IndentLeft);
  note(Differs::IndentRight, par.IndentRight != first.IndentRight);
  note(Differs::SpaceBefore, par.SpaceBefore != first.SpaceBefore);
  note(Differs::SpaceAfter, par.SpaceAfter != first.SpaceAfter);
  note(Differs::SpaceBetween, par.SpaceBetween != first.SpaceBetween);
  note(Differs::Color, par.Color != first.Color);
  note(Differs::Shading, par.Shading != first.Shading);
  note(Differs::Number, par.Number != first.Number);
  note(Differs::NumLevel, par.NumLevel != first.NumLevel);
  note(Differs::StyleNo, par.StyleNo != first.StyleNo);
  note(Differs::IsCell, par.IsCell() != first.IsCell());
  note(Differs::ParId, par.ParId != first.ParId);
  note(Differs::BorderSides, (par.BrdLines & kBorderSides) != (first.BrdLines & kBorderSides));
}

void CompareChars(SelectionSummary& summary, const TWPCharAttrRecord& attr) {
  const TWPCharAttrRecord& first = summary.Attr;
  summary.AnyStyle |= attr.Style;
  summary.NoneStyle -= attr.Style;
  if (attr.Style != first.Style) summary.Different.Add(Differs::Style);
  if (attr.Font != first.Font) summary.Different.Add(Differs::Font);
  if (attr.Size != first.Size) summary.Different.Add(Differs::Size);
  if (attr.Color != first.Color) summary.Different.Add(Differs::TextColor);
  if (attr.BGColor != first.BGColor) summary.Different.Add(Differs::BGColor);
}

void StartSummary(TWPRTFText& text, SelectionSummary& summary, TextRange range) {
  TextPos start = range.start;
  // A selection that begins with the end of a paragraph is about the next one.
  if (start.par != range.end.par && start.offset >= start.par->Length()) start = {start.par->Next(), 0};
  summary = {};
  summary.NoneStyle = kSummarizedStyles;
  summary.Par = start.par->Properties();
  summary.Attr = start.par->AttrAt(start.offset);
  if (!text.Header.KeepAttributes || summary.Attr.Size == 0) summary.Attr = text.CurrentAttr;
  text.CurrentAttr = WithoutReference(summary.Attr);
}

// Collects what is seen of the text, up to a limit.
class VisibleText {
 public:
  VisibleText(const TWPRTFText& text, std::vector<TWPCharAttrRecord>* attrs, int max)
      : hidden_(text.HiddenStyles()), attrs_(attrs), max_(std::max(max, 0)) {
    if (attrs_) attrs_->clear();
  }

  bool IsFull() const { return chars_.size() >= max_; }
  std::u16string Take() { return std::move(chars_); }

  void AddParagraph(const TWPParRecord& par) {
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      if (attr.Style.HasAny(hidden_)) return;
      const std::u16string_view run = par.Text().substr(start, end - start);
      if (!attr.Style.Has(afsIsObject)) return Add(run, attr);
      for (const char16_t& c : run)
        if (!IsRangeMark(c)) Add({&c, 1}, attr);
    });
    if (par.Next()) Add(attrs_ ? u"\r" : u"\r\n", par.AttrAt(par.Length()));
  }

 private:
  void Add(std::u16string_view chars, const TWPCharAttrRecord& attr) {
    chars_ += chars.substr(0, max_ - chars_.size());
    if (attrs_) attrs_->resize(chars_.size(), attr);
  }

  WrtStyle hidden_;
  std::vector<TWPCharAttrRecord>* attrs_;
  size_t max_;
  std::u16string chars_;
};

}  // namespace

std::u16string GetParText(const TWPRTFText& text, int index) {
  const TWPParRecord* par = text.Edited().At(index);
  return par ? std::u16string(par->Text()) : std::u16string();
}

int ParLengthAt(const TWPRTFText& text, int index) {
  const TWPParRecord* par = text.Edited().At(index);
  return par ? par->Length() : 0;
}

std::u16string CopyParChars(TextPos from, int count) {
  if (!from || count <= 0) return {};
  return std::u16string(from.par->Text().substr(std::clamp(from.offset, 0, from.par->Length()), count));
}

std::u16string WordAtPosition(TextPos place) {
  if (!place) return {};
  const std::u16string_view rest = place.par->Text().substr(std::clamp(place.offset, 0, place.par->Length()));
  const auto start = std::find_if_not(rest.begin(), rest.end(), WPIsDelimiter);
  return {start, std::find_if(start, rest.end(), WPIsDelimiter)};
}

std::u16string GetTextBuffer(const TWPRTFText& text, std::vector<TWPCharAttrRecord>* attrs, int max) {
  VisibleText visible(text, attrs, max);
  for (const TWPParRecord* par = text.FirstPar(); par && !visible.IsFull(); par = par->Next())
    if (!par->Has(parHidden)) visible.AddParagraph(*par);
  return visible.Take();
}

void GetSelectionAttributes(TWPRTFText& text, SelectionSummary& summary, bool fill) {
  const TextRange range = text.Selection();
  if (fill) StartSummary(text, summary, range);
  if (!text.HasTextSelection()) return;
  for (const TWPParRecord* par = range.start.par; par != range.end.par->Next(); par = par->Next()) {
    const int from = par == range.start.par ? range.start.offset : 0;
    const int to = par == range.end.par ? range.end.offset : par->Length();
    if (from < to) CompareParagraph(summary, *par);
    par->Content().ForEachRun(from, to,
                              [&](int, int, const TWPCharAttrRecord& attr) { CompareChars(summary, attr); });
  }
}

bool MarkParsWithAttrs(TWPRTFText& text, WrtStyle kinds, int reference) {
  if (!text.Header.KeepAttributes || text.Switches.Busy) return false;
  const WrtStyle plain_kinds = kinds & WrtStyle{afsIsInsertpoint, afsAutomatic, afsHyperLink, afsHidden};
  const auto is_wanted = [&](const AttrRun& run) {
    const bool is_object = kinds.Has(afsIsObject) && run.attr.Style.Has(afsIsObject);
    return run.attr.Style.HasAny(plain_kinds) || (is_object && (reference == 0 || run.attr.Obj == reference));
  };
  bool any = false;
  for (TWPParRecord& par : text.Edited()) {
    if (std::none_of(par.Runs().begin(), par.Runs().end(), is_wanted)) continue;
    par.MarkChanged();
    any = true;
  }
  return any;
}

}  // namespace quillbox::wp
