#include "charting/editors/forms/field_builder.h"

#include "charting/editors/attributes/attribute_editors.h"
#include "charting/editors/common/pen_dialog.h"
#include "charting/editors/forms/field_spec.h"
#include "platform/base/scope_guards.h"

namespace quillbox::chart {
namespace {

using Kind = FieldKind;
constexpr int kPagePadding = 10, kGapBeside = 14;

bool HasLabel(const FieldSpec& field) {
  switch (field.kind) {
    case Kind::Spin:
    case Kind::Track:
    case Kind::Choice:
    case Kind::TextBox:
    case Kind::NumberBox:
    case Kind::FormatBox:
    case Kind::Readout: return !field.caption.empty();
    default: return false;
  }
}

class SymbolBox : public TComboBox {
 public:
  SymbolBox(TComponent* owner, ItemPainter painter) : TComboBox(owner), painter_(std::move(painter)) {}

 protected:
  int ItemHeight() const override { return Font().Metrics().height + 5; }

  bool DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override {
    canvas.Brush().SetColor(selected ? clHighlight : clWindow);
    canvas.FillRect(rect);
    painter_(canvas, index, TRect::Sized(rect.left, rect.top, rect.Height(), rect.Height()));
    canvas.Brush().SetStyle(bsClear);
    canvas.Font().SetColor(selected ? clHighlightText : clWindowText);
    canvas.TextOut(rect.left + rect.Height(), rect.top + 2, Items()[index]);
    return true;
  }

 private:
  ItemPainter painter_;
};

TComboBox* MakeChoice(TWinControl& parent, const FieldSpec& field) {
  constexpr size_t kLeastChars = 10, kCharsOfUnknownItems = 18;
  TComboBox* box = field.symbols ? Make<SymbolBox>(&parent, field.symbols) : Make<TComboBox>(&parent);
  size_t chars = field.items_from ? kCharsOfUnknownItems : kLeastChars;
  for (const std::string& item : field.items) {
    box->Items().Add(item);
    chars = std::max(chars, item.size());
  }
  box->SetWidthInChars(static_cast<int>(chars) + 2);
  return box;
}

template <class T>
T* Reporting(T* control, const TNotifyEvent& changed) {
  control->OnChange = changed;
  return control;
}

}  // namespace

void FieldBuilder::FillPage(TWinControl& page, const FieldSpec& content) {
  if (content.children.empty()) return;  // left to an embedded form
  auto* column = Make<TColumn>(&page);
  const bool only_pages = content.children.size() == 1 && content.children[0].Spec().kind == Kind::Pages;
  column->Padding = only_pages ? kPagePadding / 2 : kPagePadding;
  column->Spacing = 8;
  if (!content.grows) {  // as wide as its widest line, not as the page
    column->CrossAlign = TCrossAlign::Start;
    column = Make<TColumn>(column);
    column->Spacing = 8;
  }
  FillColumn(*column, content);
}

void FieldBuilder::FillColumn(TBox& column, const FieldSpec& content) {
  TTable* labelled = nullptr;
  for (const Field& child : content.children) {
    if (!HasLabel(child.Spec())) labelled = nullptr;
    if (HasLabel(child.Spec()) && !labelled) labelled = Make<TTable>(&column, 2);
    const Kind kind = child.Spec().kind;
    if (labelled && (kind == Kind::Track || kind == Kind::TextBox)) labelled->StretchColumn = 1;
    Add(labelled ? *labelled : column, child);
  }
}

void FieldBuilder::Add(TWinControl& parent, const Field& field) {
  const FieldSpec& spec = field.Spec();
  Binding& binding = *form_.bindings_.emplace_back(new Binding{field, box_});
  const ScopedValue inside(box_, &binding);
  if (spec.kind >= Kind::Page)
    binding.control = MakePage(dynamic_cast<TPageControl&>(parent), binding);
  else if (spec.kind >= Kind::Column)
    binding.control = MakeBox(parent, binding);
  else
    AddLabelled(parent, binding);
  if (!binding.control) return;
  if (!spec.name.empty()) binding.control->SetName(spec.name);
  if (spec.grows) binding.control->SetStretch(1);
}

void FieldBuilder::AddLabelled(TWinControl& parent, Binding& binding) {
  const FieldSpec& field = binding.field.Spec();
  TLabel* label = HasLabel(field) || field.kind == Kind::Memo ? Make<TLabel>(&parent, field.caption) : nullptr;
  const bool has_note = field.kind == Kind::Track || !field.unit.empty();
  TWinControl* place = has_note ? Make<TRow>(&parent) : &parent;
  binding.control = MakeControl(*place, binding);
  if (has_note) {
    binding.holder = place;
    binding.note = Make<TLabel>(place, field.unit);
    if (field.kind == Kind::Track) binding.note->SetMinSize(binding.note->Font().Metrics().Width("-1500 "), 0);
  }
  if (label) label->FocusControl = dynamic_cast<TWinControl*>(binding.control);
  binding.label = label;
}

TControl* FieldBuilder::MakeBox(TWinControl& parent, Binding& binding) {
  const FieldSpec& field = binding.field.Spec();
  if (field.kind == Kind::Column || field.kind == Kind::Group) {
    TWinControl* group = field.kind == Kind::Group ? Make<TGroupBox>(&parent, field.caption) : nullptr;
    auto* column = Make<TColumn>(group ? group : &parent);
    FillColumn(*column, field);
    return group ? group : column;
  }
  TWinControl* box = nullptr;
  if (field.kind == Kind::Pages) {
    box = Make<TPageControl>(&parent);
  } else if (field.kind == Kind::Table) {
    box = Make<TTable>(&parent, field.columns);
  } else {
    auto* row = Make<TRow>(&parent);
    if (field.kind == Kind::Beside) {
      row->CrossAlign = TCrossAlign::Fill;
      row->Spacing = kGapBeside;
    }
    box = row;
  }
  for (const Field& child : field.children) Add(*box, child);
  return box;
}

TControl* FieldBuilder::MakePage(TPageControl& pages, Binding& binding) {
  const FieldSpec& field = binding.field.Spec();
  if (field.kind == Kind::ShapePages) {
    binding.editor = InsertShapeEditorPages(pages, nullptr);
    return nullptr;
  }
  TTabSheet* page = pages.AddPage(field.caption);
  if (field.kind == Kind::FontPage)
    binding.editor = InsertPlotFontEditor(*page);
  else if (field.kind == Kind::GradientPage)
    binding.editor = InsertPlotGradientEditor(*page);
  else
    FillPage(*page, field);
  return page;
}

TControl* FieldBuilder::MakeControl(TWinControl& parent, const Binding& binding) {
  const FieldSpec& field = binding.field.Spec();
  const TNotifyEvent changed = [&form = form_, &binding](TObject*) { form.UserChanged(binding); };
  switch (field.kind) {
    case Kind::Spin: {
      auto* spin = Make<TSpinEdit>(&parent, field.least, field.most, field.least);
      spin->Increment = field.step;
      spin->Wrap = field.wraps;
      spin->OnAllow = field.allow;
      return Reporting(spin, changed);
    }
    case Kind::Track: {
      auto* track = Make<TTrackBar>(&parent, field.least, field.most);
      track->Frequency = field.ticks;
      track->LineSize = field.step;
      track->SetStretch(1);
      track->SetMinSize(220, 0);
      return Reporting(track, changed);
    }
    case Kind::Choice: return Reporting(MakeChoice(parent, field), changed);
    case Kind::FormatBox: {
      auto* box = Make<TComboBox>(&parent, csDropDown);
      box->SetWidthInChars(20);
      return Reporting(box, changed);
    }
    case Kind::TextBox:
    case Kind::NumberBox: {
      auto* edit = Make<TEdit>(&parent);
      edit->SetWidthInChars(field.kind == Kind::TextBox ? 20 : 12);
      return Reporting(edit, changed);
    }
    case Kind::Memo: {
      auto* memo = Make<TMemo>(&parent);
      memo->SetWordWrap(false);
      return Reporting(memo, changed);
    }
    case Kind::Readout: return Make<TLabel>(&parent);
    case Kind::PicturePreview: {
      auto* image = Make<TImage>(&parent);
      image->Stretch = true;
      image->SetMinSize(64, 64);
      image->SetMaxSize(64, 64);
      return image;
    }
    case Kind::Custom: return field.make(&parent);
    default: {
      TControl* button = MakeButton(parent, field);
      button->OnClick = changed;
      return button;
    }
  }
}

// Whatever reports with a click.
TControl* FieldBuilder::MakeButton(TWinControl& parent, const FieldSpec& field) {
  switch (field.kind) {
    case Kind::Check: return Make<TCheckBox>(&parent, field.caption);
    case Kind::Radio: return Make<TRadioButton>(&parent, field.caption);
    case Kind::ColorButton: return Make<TButtonColor>(&parent, field.caption);
    case Kind::PenButton: return Make<TButtonPen>(&parent, field.caption);
    case Kind::Radios: {
      auto* group = Make<TRadioGroup>(&parent, field.caption);
      group->SetColumns(field.columns);
      for (const std::string& item : field.items) group->Items().Add(item);
      return group;
    }
    case Kind::Swatch: {
      auto* swatch = Make<TShape>(&parent);
      swatch->Pen.SetColor(kAxisColor);
      swatch->SetMinSize(22, 22);
      swatch->SetMaxSize(22, 22);
      swatch->SetCursor(crHandPoint);
      return swatch;
    }
    default: return Make<TButton>(&parent, field.caption);
  }
}

}  // namespace quillbox::chart
