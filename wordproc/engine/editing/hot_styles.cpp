#include "wordproc/engine/editing/hot_styles.h"

#include "wordproc/document/objects/fields.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/steps.h"

namespace quillbox::wp {
namespace {

// The characters around the place that are highlighted for the same reason.
std::pair<int, int> HotRunAt(TextPos place, TOneWrtStyle kind) {
  const TWPParRecord& par = *place.par;
  const TWPCharAttrRecord& here = par.AttrAt(place.offset);
  if (here.Style.Has(afsIsObject)) return {place.offset, place.offset + 1};
  if (here.Style.Has(afsIsInsertpoint) && par.CharAt(place.offset) == WPFieldEndChar) {
    const size_t start = par.Text().rfind(WPFieldStartChar, place.offset);
    if (start != std::u16string_view::npos) return {static_cast<int>(start), place.offset + 1};
  }
  const std::vector<AttrRun>& runs = par.Runs();
  const auto belongs = [&](int index) {
    return runs[index].attr.Style.Has(kind) && runs[index].attr.Obj == here.Obj;
  };
  int first = par.Content().RunIndexAt(place.offset);
  int last = first;
  while (first > 0 && belongs(first - 1)) --first;
  while (last + 1 < static_cast<int>(runs.size()) && belongs(last + 1)) ++last;
  return {par.Content().RunStart(first), runs[last].end};
}

void MarkHot(TWPParRecord& par, int start, int end) {
  par.ChangeAttrsUnmarked(0, par.Length(), [](TWPCharAttrRecord& attr) { attr.Style.Remove(afsHotStyle); });
  par.ChangeAttrsUnmarked(start, end, [](TWPCharAttrRecord& attr) { attr.Style.Add(afsHotStyle); });
}

}  // namespace

void HotStyles::TrackMouseOver(TextPos place) {
  if (!place || place.offset < 0 || IsParEnd(place) || !text_.Header.KeepAttributes) return Deactivate();
  NoteObject(place);
  const TWPCharAttrRecord attr = place.par->AttrAt(place.offset);
  const TCharacterAttr* highlight = engine_.Layout.GetHighlightAttr(attr);
  if (!highlight || !highlight->HotStyleIsActive) return Deactivate();
  const auto [start, end] = HotRunAt(place, highlight->Kind());
  if (place.par == par_ && start == start_ && end == end_) return;

  const int position = place.Absolute();
  Deactivate();
  if (text_.Edited().PosAt(position) != place) return;  // a handler has changed the text
  par_ = place.par;
  start_ = start;
  end_ = end;
  MarkHot(*par_, start, end);
  engine_.Painter.SetHotParagraph(par_);
  Fire(engine_.Editing.OnActivateHotStyle, attr, place);
}

void HotStyles::NoteObject(TextPos place) {
  const TWPCharAttrRecord& attr = place.par->AttrAt(place.offset);
  TTextObj* entry = attr.Style.Has(afsIsObject) ? text_.References.FindReference(attr.Obj) : nullptr;
  if (!entry) return;
  entry->Par = place.par;
  if (auto* field = dynamic_cast<TWPObjectField*>(entry->Object.get())) {
    field->Reference = entry;
    field->ParNumber = place.par->Index();
  }
}

void HotStyles::Deactivate() {
  TWPParRecord* par = std::exchange(par_, nullptr);
  if (!par) return;
  MarkHot(*par, 0, 0);
  engine_.Painter.SetHotParagraph(nullptr);
  Fire(engine_.Editing.OnDeactivateHotStyle);
}

}  // namespace quillbox::wp
