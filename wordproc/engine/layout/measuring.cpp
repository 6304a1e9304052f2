#include "wordproc/engine/layout/measuring.h"

#include "platform/base/ansi.h"
#include "wordproc/document/defs/names.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/fields.h"

namespace quillbox::wp {
namespace {

constexpr int kLargestObject = 45 * kTwipsPerInch;

std::uint16_t AsAdvance(int width) { return static_cast<std::uint16_t>(std::clamp(width, 0, kWidestAdvance)); }

class Measuring {
 public:
  Measuring(LayoutContext& context, TWPParRecord& par, bool exact_fields, MeasuredPar& out)
      : context_(context), text_(context.Text), par_(par), exact_fields_(exact_fields), out_(out) {}

  void Run() {
    out_.seen = par_.Text();
    out_.advances.assign(out_.seen.size(), 0);
    out_.pieces.clear();
    out_.obstacles.clear();
    out_.has_objects = out_.has_page_fields = false;
    const WrtStyle hidden = text_.HiddenStyles();
    // By index and by value: an event may change attributes, and with them the runs.
    for (int start = 0, length = par_.Length(); start < length;) {
      const AttrRun run = par_.Runs()[par_.Content().RunIndexAt(start)];
      const int end = std::clamp(run.end, start + 1, length);
      MeasureRun(start, end, run.attr, run.attr.Style.HasAny(hidden));
      start = end;
    }
  }

 private:
  void MeasureRun(int start, int end, const TWPCharAttrRecord& attr, bool hidden) {
    const TWPCharAttrRecord shown = context_.ShownAttr(par_, attr);
    const FontRef font = context_.Fonts.SelectWidthCache(shown);
    if (hidden) {
      std::fill(out_.seen.begin() + start, out_.seen.begin() + end, kUnseen);
    } else if (attr.Style.Has(afsIsObject)) {
      for (int i = start; i < end; ++i) out_.pieces.push_back(MeasureObject(i, attr, *font));
      return;
    } else if (context_.Settings.MaskLetters || shown.Style.Has(afsUppercaseStyle)) {
      for (int i = start; i < end; ++i)
        out_.advances[i] = AsAdvance(font->Advance(context_.ShownChar(out_.seen[i], shown)));
    } else {
      for (int i = start; i < end; ++i) out_.advances[i] = AsAdvance(font->Advance(out_.seen[i]));
    }
    if (attr.Style.Has(afsIsInsertpoint)) MeasureFieldMarks(start, end, attr, *font);
    NoticeWritingDirection(attr);
    out_.pieces.push_back({end, font->height, font->ascent});
  }

  void NoticeWritingDirection(const TWPCharAttrRecord& attr) {
    if (!text_.ViewOptions.Has(wpAutoWriteRightToLeft)) return;
    if (RunsRightToLeft(text_.Header.Fonts[attr.Font].Charset)) par_.ParFlags.Add(parRightToLeft);
  }

  // The application may give the end mark of an edit field the width that the field lacks.
  void MeasureFieldMarks(int start, int end, const TWPCharAttrRecord& attr, const FontWidths& font) {
    const TEditFieldGetSizeEvent& ask = context_.Events.OnEditFieldGetSize;
    for (int i = start; ask && i < end; ++i) {
      if (par_.CharAt(i) != WPFieldEndChar) {
        field_start_ = i + 1;
        continue;
      }
      int units = 0;
      for (int inside = field_start_; inside < i; ++inside) units += out_.advances[inside];
      const Insertpoint* point = text_.Insertpoints.ItemByNumber(attr.Obj);
      bool reach_tab = false;
      int twips = context_.ToTwips(font.Advance(WPFieldEndChar));
      ask(text_.Sender(), point ? point->Name : std::string(), {&par_, i}, i - field_start_,
          context_.ToTwips(units), reach_tab, twips);
      par_.ChangeAttrsUnmarked(i, i + 1,
                               [&](TWPCharAttrRecord& mark) { mark.Style.Set(afsUserdefined, reach_tab); });
      out_.seen[i] = WPFieldEndChar;
      out_.advances[i] = AsAdvance(context_.ToUnits(twips));
    }
  }

  Piece MeasureObject(int offset, const TWPCharAttrRecord& attr, const FontWidths& font) {
    Piece piece{offset + 1, font.height, font.ascent};
    TTextObj* entry = EntryOf(text_, attr);
    int width = 0;
    if (entry && entry->Type == RefType::Code) {
      width = CodeWidth(*entry, offset, font);
    } else if (entry) {
      entry->Par = &par_;
      out_.has_objects = true;
      width =
          entry->Type == RefType::InLine ? MeasureInline(*entry, attr, font, piece) : MeasureAnchor(*entry, piece);
    }
    out_.advances[offset] = AsAdvance(width);
    out_.seen[offset] = width > 0 ? kSolid : kUnseen;
    return piece;
  }

  int CodeWidth(TTextObj& entry, int offset, const FontWidths& font) {
    const bool is_page_reference = entry.Kind == kPageReferenceKind;
    if (!is_page_reference && !ShowsCode(context_, entry)) return 0;
    out_.has_page_fields |= is_page_reference;
    const int width = font.Width(DecodeName(GetFieldText(text_, &entry, {&par_, offset})));
    return is_page_reference ? std::max(width, 1) : width + context_.Pixels(kCodeMarkerPixels);
  }

  int MeasureAnchor(TTextObj& entry, Piece& piece) {
    if (entry.Type == RefType::ParRelative && entry.Object && entry.Wrap != kNoWrapping) {
      const TSize size = ObjectSize(context_, entry);
      TRect rect = TRect::Sized(context_.ToUnits(entry.RelX), context_.ToUnits(entry.RelY), size.cx, size.cy);
      if (entry.Wrap == kNothingBeside) rect.right = std::max(rect.right, context_.TextWidth());
      const bool more_room_right = context_.TextWidth() - rect.right > rect.left;
      out_.obstacles.push_back({rect, entry.Wrap == kObjectAtLeft || entry.Wrap == kNothingBeside ||
                                          (entry.Wrap == kAutomaticSide && more_room_right)});
    }
    if (!text_.ViewOptions.Has(wpShowObjectAnchors) || context_.Settings.ForPaper) return 1;
    piece.height = piece.ascent = context_.Pixels(kMarkerPixels.cy);
    return context_.Pixels(kMarkerPixels.cx);
  }

  int MeasureInline(TTextObj& entry, const TWPCharAttrRecord& attr, const FontWidths& font, Piece& piece) {
    const ObjectPtr object = entry.Object;
    if (object) {
      object->Text = &text_;
      object->Reference = &entry;
    }
    if (auto* field = dynamic_cast<TWPObjectField*>(object.get())) return MeasureField(*field, font, piece);
    if (object && object->GetParentFont()) {
      object->Font().Name = font.spec.name;
      object->Font().Size = attr.Size;
    }
    const TSize size = ObjectSize(context_, entry);
    piece.height = piece.ascent = std::max(size.cy, 1);
    if (!object || !object->UsePageWidth) return std::max(size.cx, 1);
    const int room = context_.TextEdges(par_).Width() - context_.GetLineIndent(par_, true);
    return std::max(room - context_.GetRightIndent(par_) - context_.Pixels(1), 1);
  }

  int MeasureField(TWPObjectField& field, const FontWidths& font, Piece& piece) {
    field.ParNumber = par_.Index();
    const ScopedValue printing(text_.Page.Printing, text_.Page.Printing && exact_fields_);
    const int text_width = font.Width(AnsiToUtf16(field.GetFieldText(!exact_fields_)));
    out_.has_page_fields |= field.IsPageField;
    const int fixed_width = field.GetNaturalWidth();
    if (field.BoundsHeight >= 0) piece.height = context_.ToUnits(field.BoundsHeight);
    if (field.BoundsBase >= 0) piece.ascent = context_.ToUnits(field.BoundsBase);
    return std::max(fixed_width >= 0 ? context_.ToUnits(fixed_width) : text_width, 1);
  }

  LayoutContext& context_;
  TWPRTFText& text_;
  TWPParRecord& par_;
  bool exact_fields_;
  MeasuredPar& out_;
  int field_start_ = 0;
};

}  // namespace

void MeasurePar(LayoutContext& context, TWPParRecord& par, bool exact_fields, MeasuredPar& measured) {
  Measuring(context, par, exact_fields, measured).Run();
}

int MarkBookmarkSpans(TWPRTFText& text, TWPParRecord& par, int depth) {
  const auto matters = [](const AttrRun& run) { return run.attr.Style.HasAny({afsIsObject, afsBookmark}); };
  if (depth == 0 && std::none_of(par.Runs().begin(), par.Runs().end(), matters)) return 0;
  int from = 0;
  const auto mark_up_to = [&](int to, bool inside) {
    par.ChangeAttrsUnmarked(std::exchange(from, to), to,
                            [inside](TWPCharAttrRecord& attr) { attr.Style.Set(afsBookmark, inside); });
  };
  for (int i = 0; i < par.Length(); ++i) {
    const char16_t c = par.Text()[i];
    const TTextObj* entry = IsRangeMark(c) ? EntryOf(text, par.AttrAt(i)) : nullptr;
    if (!entry || !entry->IsCode(kBookmarkKind)) continue;
    mark_up_to(i + 1, depth > 0);
    depth = std::max(depth + (c == kRangeStart ? 1 : -1), 0);
  }
  mark_up_to(par.Length(), depth > 0);
  return depth;
}

NumberLabel NumberLabelOf(LayoutContext& context, const TWPParRecord& par) {
  if (par.Number == 0) return {};
  const NumberingText number = GetNumberingText(context.Text, par);
  const WrtStyle not_for_numbers = context.Text.HiddenStyles() | WrtStyle{afsIsObject};
  const auto first_visible = std::find_if(par.Runs().begin(), par.Runs().end(), [&](const AttrRun& run) {
    return !run.attr.Style.HasAny(not_for_numbers);
  });
  TWPCharAttrRecord attr = first_visible != par.Runs().end() ? first_visible->attr : par.AttrAt(0);
  attr.Style &= {afsBold, afsItalic};
  const std::string_view face = number.style ? std::string_view(number.style->Font) : std::string_view();
  FontRef font = context.Fonts.SelectWidthCache(attr, face);
  if (font->symbols && !attr.Style.Empty()) {
    attr.Style = {};
    font = context.Fonts.SelectWidthCache(attr, face);
  }
  const int width = font->Width(number.text);
  const int room = context.ToUnits(std::max(number.style ? number.style->Indent : 0, -par.IndentFirst));
  const int needed = number.text.empty() ? 0 : width + font->Advance(u' ');
  return {number.text, attr, font, width < room ? room : needed};
}

TTextObj* EntryOf(const TWPRTFText& text, const TWPCharAttrRecord& attr) {
  return attr.Style.Has(afsIsObject) ? text.References.FindReference(attr.Obj) : nullptr;
}

TSize ObjectSize(const LayoutContext& context, TTextObj& entry) {
  TSize twips{entry.Width, entry.Height};
  if (TWPObject* object = entry.Object.get()) {
    if (twips.cx <= 0) twips.cx = object->GetWidthTW();
    if (twips.cy <= 0) twips.cy = object->GetHeightTW();
    if (twips.cx <= 0) twips.cx = object->GetNaturalWidth();
    if (twips.cy <= 0) twips.cy = object->GetNaturalHeight();
  }
  return {context.ToUnits(std::clamp(twips.cx, 0, kLargestObject)),
          context.ToUnits(std::clamp(twips.cy, 0, kLargestObject))};
}

bool ShowsCode(const LayoutContext& context, const TTextObj& entry) {
  if (entry.Type != RefType::Code || entry.Kind == kPageReferenceKind) return false;
  const bool bookmark = entry.Kind == kBookmarkKind;
  // Word processors hide the bookmarks that they make for themselves, and name them so.
  if (bookmark && entry.FieldName.starts_with('_')) return false;
  if (context.Settings.ForPaper) return bookmark && context.Text.PrintBookmarkCodes;
  return context.Text.ViewOptions.Has(bookmark ? wpShowBookmarkCodes : wpShowEmbeddedCodes);
}

}  // namespace quillbox::wp
