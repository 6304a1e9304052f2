#include "controls/grid/editing/inplace_edit.h"

#include "controls/grid/adv_util.h"
#include "controls/grid/editing/typing.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/in_cells.h"

namespace quillbox {

// A box that lets the editor decide.
template <class Edit>
class TAdvInplaceEdit::BoxOf : public Edit {
 public:
  explicit BoxOf(TAdvInplaceEdit& editor) : Edit(nullptr), editor_(editor) { ParkOnGrid(*this, editor.grid_); }
  unsigned WantedKeys() const override { return editor_.KeysOfAnEditor(); }
  void CutToClipboard() override { editor_.Cut(); }
  void PasteFromClipboard() override { editor_.Paste(); }
  void CopyToClipboard() override {
    if (!editor_.secret_ && editor_.Allowed(editor_.grid_.OnClipboardCopy)) Edit::CopyToClipboard();
  }
  void WMKeyDown(TKeyMessage& m) override {
    if (editor_.TakeKey(m.key, m.shift))
      m.handled = true;
    else
      Edit::WMKeyDown(m);
  }
  void WMChar(TKeyMessage& m) override {
    if (editor_.TakeChar(m)) return;
    Edit::WMChar(m);
    if (m.key >= ' ') editor_.CharTyped();
  }
  void WMKeyUp(TKeyMessage& m) override {
    Edit::WMKeyUp(m);
    editor_.KeyReleased(m.key, m.shift);
  }
  void WMLButtonDblClk(TMouseMessage& m) override {
    Edit::WMLButtonDblClk(m);
    TAdvStringGrid& grid = editor_.grid_;
    if (grid.OnDblClickCell) grid.OnDblClickCell(&grid, grid.GetRow(), grid.RealCurrentCol());
  }

 protected:
  void Change() override { editor_.Changed(); }

 private:
  TAdvInplaceEdit& editor_;
};

TAdvInplaceEdit::TAdvInplaceEdit(TAdvStringGrid* grid)
    : CellEditor(*grid),
      LengthLimit(grid->GetMaxEditLength()),
      line_(std::make_unique<BoxOf<TEdit>>(*this)),
      lines_(std::make_unique<BoxOf<TMemo>>(*this)),
      box_(line_.get()) {
  line_->SetBorderStyle(bsNone);
}

TAdvInplaceEdit::~TAdvInplaceEdit() = default;

// ---- One edit ----

void TAdvInplaceEdit::Prepare(TEditorType type, const std::string& text) {
  const TGridCoord cell = Editing().Cell();
  type_ = type;
  mask_ = EditMask(Editing().EditMaskOfCell());
  secret_ = type == edPassword || grid_.IsPasswordCellAt(cell.x, cell.y);
  WordWrap = grid_.WordWrap;
  VAlign = grid_.GetCellAlignment(cell.x, cell.y).horizontal == taRightJustify;
  const bool number = type == edNumeric || type == edPositiveNumeric || type == edFloat;
  const bool several = WordWrap || grid_.Multilinecells || grid_.Navigation.LineFeedOnEnter ||
                       grid_.PlainCellText(cell.x, cell.y).find_first_of("\r\n") != std::string::npos;
  constexpr size_t kLongestLine = 30'000;  // the box for one line would cut more
  const bool lines = (several || text.size() > kLongestLine) && !number && !secret_ && mask_.Empty();
  box_ = lines ? static_cast<TCustomEdit*>(lines_.get()) : line_.get();
}

void TAdvInplaceEdit::Load(const std::string& text) {
  const ScopedValue loading(loading_, true);
  if (HasLines()) {
    lines_->SetWordWrap(WordWrap || VAlign);  // lines without an end have no right side
    FitIntoCell(*lines_, VAlign ? taRightJustify : taLeftJustify);
  } else {
    line_->SetAlignment(VAlign ? taRightJustify : taLeftJustify);
    line_->SetPasswordChar(secret_ ? grid_.PasswordChar : '\0');
  }
  box_->SetText(mask_.Empty() ? text : mask_.Applied(text));
  given_ = text;
  shown_ = box_->GetText();
  lookup_allowed_ = false;
}

void TAdvInplaceEdit::Opened() {
  if (const std::optional<TPoint>& point = Editing().caret_request; point && box_->BoundsRect().Contains(*point))
    box_->Select(box_->PlaceAt(*point - box_->BoundsRect().TopLeft()), 0);
  else if (!mask_.Empty() && grid_.Navigation.ImproveMaskSel)
    box_->Select(0, 1);
  else
    box_->SelectAll();
}

std::optional<std::string> TAdvInplaceEdit::Value() {
  const std::string text = box_->GetText();
  return text == shown_ ? given_ : text;
}

void TAdvInplaceEdit::Closing() {
  const std::string text = *Value();
  if (!grid_.LookupHistory || secret_ || text.empty()) return;
  if (grid_.LookupItems.IndexOf(text) < 0) grid_.LookupItems.Add(text);
}

void TAdvInplaceEdit::Changed() {
  if (loading_) return;
  Editing().Store(*Value());
  grid_.EditorTextChanged(box_->GetText(), box_->GetSelStart());
}

void TAdvInplaceEdit::CaretToEnd() { box_->Select(Length(), 0); }

// Only at the end of the text: what stands behind the caret is the user's.
void TAdvInplaceEdit::DoLookup() {
  if (!lookup_allowed_ || !grid_.Lookup || secret_ || box_->GetSelStart() != Length()) return;
  const int typed = Length();
  const auto completion = CompleteFrom(grid_.LookupItems, box_->GetText(), grid_.LookupCaseSensitive);
  if (!completion) return;
  box_->SetText(completion->text);
  box_->Select(typed, Length() - typed);
}

void TAdvInplaceEdit::SizeCell() {
  if (grid_.SizeWhileTyping.Width) grid_.AutoSizeColumn(grid_.GetCol());
  if (grid_.SizeWhileTyping.Height && grid_.WordWrap) grid_.AutoSizeRow(grid_.GetRow());
}

// ---- Clipboard ----

bool TAdvInplaceEdit::Allowed(const TEvent<bool&>& event) {
  bool allow = true;
  if (event) event(this, allow);
  return allow;
}

void TAdvInplaceEdit::Cut() {
  if (secret_ || box_->GetSelLength() == 0 || !Allowed(grid_.OnClipboardCut)) return;
  box_->TCustomEdit::CopyToClipboard();
  if (mask_.Empty())
    box_->SetSelText("");
  else
    mask_.Erase(*box_, false);
}

std::optional<std::string> TAdvInplaceEdit::AsItsType(const std::string& text) const {
  const NumberType number = NumberTypeOf(text);
  const auto only_if = [&](bool fits) { return fits ? std::optional(text) : std::nullopt; };
  switch (type_) {
    case edNumeric: return only_if(number == NumberType::Integer);
    case edPositiveNumeric: return only_if(number == NumberType::Integer && text.find('-') == std::string::npos);
    case edFloat: return only_if(number != NumberType::Other);
    case edMixedCase: return ProperCase(text);
    case edLowerCase: return AnsiLowerCase(text);
    case edUpperCase: return AnsiUpperCase(text);
    default: return text;
  }
}

void TAdvInplaceEdit::Paste() {
  if (!Clipboard().HasText()) return;
  const TGridCoord cell = Editing().Cell();
  std::string pasted = WithLineBreaks(Clipboard().GetText(), HasLines() ? "\r\n" : " ");
  bool allow = true;
  if (grid_.OnClipboardBeforePasteCell) grid_.OnClipboardBeforePasteCell(&grid_, cell.x, cell.y, pasted, allow);
  const int start = box_->GetSelStart(), replaced = box_->GetSelLength(), added = static_cast<int>(pasted.size());
  const bool too_long = LengthLimit > 0 && Length() - replaced + added > LengthLimit;
  if (!allow || too_long || !Allowed(grid_.OnClipboardPaste)) return;
  if (!mask_.Empty()) {
    for (const char character : pasted) mask_.Type(*box_, character);
    return;
  }
  const std::optional<std::string> text = AsItsType(box_->GetText().replace(start, replaced, pasted));
  if (!text) return;
  box_->SetText(*text);
  if (replaced > 0)
    box_->Select(start, added);
  else
    box_->Select(start + added, 0);
}

}  // namespace quillbox
