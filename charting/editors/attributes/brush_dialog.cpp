#include "charting/editors/attributes/attribute_dialogs.h"
#include "charting/editors/attributes/attribute_editors.h"
#include "charting/editors/common/editor_utilities.h"

namespace quillbox::chart {
namespace {

using namespace fields;

constexpr const char* kStyleNames[] = {"Solid",    "None",          "Horizontal", "Vertical",
                                       "Diagonal", "Back Diagonal", "Cross",      "Diagonal Cross"};
constexpr int kStyleCount = std::size(kStyleNames);

struct Pattern {
  const char* name;
  std::array<std::uint16_t, 4> rows;  // the highest bit is the leftmost pixel; a set one is see-through
};
constexpr Pattern kPatterns[kBrushPatternCount] = {
    {"Fill 80%", {0xAAAA, 0x0000, 0xAAAA, 0x0000}},       {"Fill 60%", {0x5555, 0xAAAA, 0x5555, 0xAAAA}},
    {"Fill 40%", {0xFFFF, 0xAAAA, 0xFFFF, 0xAAAA}},       {"Fill 20%", {0xFFFF, 0xBBBB, 0xFFFF, 0xEEEE}},
    {"Fill 10%", {0x7777, 0xFFFF, 0xFFFF, 0xFFFF}},       {"Zig zag", {0xEFBE, 0xD75D, 0xBAEB, 0x7DF7}},
    {"Vertical small", {0xBBBB, 0xBBBB, 0xBBBB, 0xBBBB}}, {"Horiz. small", {0xFFFF, 0x0000, 0xFFFF, 0xFFFF}},
    {"Diag. small", {0xDDDD, 0xEEEE, 0x7777, 0xBBBB}},    {"Back Diag. small", {0xBBBB, 0x7777, 0xEEEE, 0xDDDD}},
    {"Cross small", {0xBBBB, 0x0000, 0xBBBB, 0xBBBB}},    {"Diag. Cross small", {0xBBBB, 0x5555, 0xEEEE, 0x5555}},
};

int PatternOfItem(int item) { return item - kStyleCount + 1; }

class TBrushDialog : public TEditorForm {
 public:
  explicit TBrushDialog(TComponent* owner) : TEditorForm(owner) {
    SetCaption("Pattern Color Editor");
    Build({
        Beside({Custom("LStyle", [this](TWinControl* parent) { return MakeList(parent); }).Grows(),
                Column({ColorButton("BColor", "&Color...", "Color").EnabledIf(Not(Is("Style", bsClear))),
                        Group("Image:", {PictureButton("Button1", "Image").Then([this] { SelectStyle(); }),
                                         Row({PicturePreview("Image1", "Image")})})})}),
        OkAndCancel(),
    });
  }

 private:
  TChartBrush& Brush() const { return Subject<TChartBrush>(); }
  void FormShow() override { SelectStyle(); }
  void SelectStyle() { list_->SetItemIndex(Brush().GetStyle()); }

  TControl* MakeList(TWinControl* parent) {
    list_ = Make<TListBox>(parent);
    for (const char* name : kStyleNames) list_->Items().Add(name);
    for (const Pattern& pattern : kPatterns) list_->Items().Add(pattern.name);
    list_->SetMinSize(160, list_->ItemHeight() * list_->Items().GetCount() + 4);
    list_->OnClick = [this](TObject*) { LStyleClick(); };
    list_->OnDrawItem = [this](TObject*, TCanvas& canvas, int item, const TRect& rect, bool selected) {
      LStyleDrawItem(canvas, item, rect, selected);
    };
    return list_;
  }

  void LStyleClick() {
    const int item = list_->GetItemIndex();
    if (item >= kStyleCount)
      Brush().Image().Assign(LoadBrushPattern(PatternOfItem(item)));
    else if (item >= 0)
      Brush().SetStyle(static_cast<TBrushStyle>(item));
    Refresh();
  }

  void LStyleDrawItem(TCanvas& canvas, int item, const TRect& rect, bool selected) {
    canvas.Brush().SetColor(selected ? clHighlight : clWindow);
    canvas.FillRect(rect);
    const TRect swatch{rect.left + 2, rect.top + 2, rect.left + 16, rect.bottom - 2};
    if (item != bsClear) {
      canvas.Brush().SetColor(clWhite);
      canvas.FillRect(swatch);
    }
    if (item >= kStyleCount) {
      canvas.CopyRect(swatch, LoadBrushPattern(PatternOfItem(item)), {0, 0, swatch.Width(), swatch.Height()});
    } else if (item != bsClear) {
      canvas.Brush().SetColor(clBlack);
      canvas.Brush().SetStyle(static_cast<TBrushStyle>(item));
      canvas.FillRect(swatch);
    }
    canvas.Brush().SetStyle(bsClear);
    canvas.Font().SetColor(selected ? clHighlightText : clWindowText);
    canvas.TextOut(rect.left + 20, rect.top + 2, list_->Items()[item]);
  }

  TListBox* list_ = nullptr;
};

}  // namespace

TBitmap LoadBrushPattern(int number) {
  constexpr int kSide = 16;
  constexpr std::uint32_t kBlack = 0xFF000000;
  if (number < 1 || number > kBrushPatternCount) throw EListError("There is no such pattern");
  const auto& rows = kPatterns[number - 1].rows;
  TBitmap pattern(kSide, kSide);
  pattern.Fill(clNone);
  for (int y = 0; y < kSide; ++y)
    for (int x = 0; x < kSide; ++x)
      if (!((rows[y % rows.size()] >> (kSide - 1 - x)) & 1)) pattern.ScanLine(y)[x] = kBlack;
  return pattern;
}

bool EditChartBrush(TComponent* owner, TChartBrush& brush) {
  const Scoped<TBrushDialog> dialog(new TBrushDialog(owner));
  TChartBrush backup;
  return RunEditorDialog(*dialog, brush, backup);
}

}  // namespace quillbox::chart
