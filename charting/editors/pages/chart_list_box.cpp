#include "charting/editors/pages/chart_list_box.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/gallery/series_gallery.h"
#include "charting/engine/buttons/plot_button.h"
#include "platform/base/reference_property.h"
#include "platform/ui/dialogs.h"

namespace quillbox::chart {
namespace {

std::vector<TChartSeries*> Passing(std::vector<TChartSeries*> list,
                                   const std::function<bool(const TChartSeries&)>& test) {
  if (test) std::erase_if(list, [&](const TChartSeries* series) { return !test(*series); });
  return list;
}

}  // namespace

const ClassInfo& TChartListBox::Info() {
  static const ClassInfo info =
      ClassTable<TChartListBox>("TChartListBox", TListBox::Info())
          .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &TChartListBox::GetBorderStyle,
                       &TChartListBox::SetBorderStyle, bsSingle)
          .Field("AllowAddSeries", &TChartListBox::AllowAddSeries, true)
          .Field("AllowDeleteSeries", &TChartListBox::AllowDeleteSeries, true)
          .Field("AskDelete", &TChartListBox::AskDelete, true)
          .Field("EnableChangeColor", &TChartListBox::EnableChangeColor, true)
          .Field("EnableDragSeries", &TChartListBox::EnableDragSeries, true)
          .Field("EnableChangeType", &TChartListBox::EnableChangeType, true)
          .Field("ShowSeriesIcon", &TChartListBox::ShowSeriesIcon, true)
          .Field("ShowActiveCheck", &TChartListBox::ShowActiveCheck, true)
          .Field("ShowSeriesColor", &TChartListBox::ShowSeriesColor, true)
          .Field("ShowSeriesTitle", &TChartListBox::ShowSeriesTitle, true)
          .Add(Reference<TChartListBox, TCustomAxisPanel>("Chart", &TChartListBox::GetChart,
                                                          &TChartListBox::SetChart));
  return info;
}

TChartListBox::TChartListBox(TComponent* owner) : TListBox(owner) { MultiSelect = true; }
TChartListBox::~TChartListBox() { Destroying(); }

void TChartListBox::BeforeDestruction() {
  if (chart_) chart_->RemoveListener(this);
  TListBox::BeforeDestruction();
}

void TChartListBox::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == watched_ && !BeingDestroyed()) SetChart(nullptr);
  TListBox::Notification(component, operation);
}

void TChartListBox::Fire(const TNotifyEvent& event) {
  if (event) event(this);
}

void TChartListBox::SetChart(TCustomAxisPanel* chart) {
  if (chart_) chart_->RemoveListener(this);
  watched_ = chart;
  chart_ = chart;
  if (chart) {
    chart->AddListener(this);
    FreeNotification(chart);
  }
  FillSeries(nullptr);
}

void TChartListBox::FillSeries(const TChartSeries* to_select) {
  Items().Clear();
  if (chart_) FillSeriesTitles(*chart_, Items());
  if (OtherItems) {
    OtherItems->Clear();
    OtherItems->AddStrings(Items());
  }
  if (!Items().Empty()) SelectAlone(std::max(0, Items().IndexOfObject(to_select)));
  Fire(OnOtherItemsChange);
  Fire(OnRefresh);
}

TChartSeries* TChartListBox::SeriesAt(int index) const {
  return index >= 0 && index < items_.GetCount() ? static_cast<TChartSeries*>(items_.GetObject(index)) : nullptr;
}

std::vector<TChartSeries*> TChartListBox::SelectedSeriesList() const {
  std::vector<TChartSeries*> selected;
  for (int i = 0; i < items_.GetCount(); ++i)
    if (GetSelected(i)) selected.push_back(SeriesAt(i));
  return selected;
}

void TChartListBox::SelectAlone(int index) {
  SetItemIndex(index);
  for (int i = 0; MultiSelect && i < items_.GetCount(); ++i) SetSelected(i, i == index);
}

// ---- Commands ----

// Step by step, so that the chart has the order that the list shows.
void TChartListBox::MoveSeries(int from, int to) {
  const TChartSeries* moved = SeriesAt(from);
  if (!moved || !SeriesAt(to) || from == to) return;
  const int step = to > from ? 1 : -1;
  for (int row = from; row != to; row += step)
    chart_->ExchangeSeries(chart_->IndexOfSeries(moved), chart_->IndexOfSeries(SeriesAt(row + step)));
  FocusIfPossible();
  FillSeries(moved);
}

TChartSeries* TChartListBox::AddSeriesGallery() {
  TChartSeries* added = chart_ ? CreateSeriesFromGallery(*chart_, SelectedSeries()) : nullptr;
  if (added) FillSeries(added);
  return added;
}

void TChartListBox::ChangeTypeSeries() {
  std::vector<TChartSeries*> selected = Passing(SelectedSeriesList(), MayChangeType);
  if (selected.empty()) return;
  if (!ChangeSeriesTypeFromGallery(selected)) return;
  FillSeries(selected[0]);
  for (const TChartSeries* series : selected)
    if (const int row = Items().IndexOfObject(series); row >= 0) SetSelected(row, true);
  Fire(OnRefresh);
}

void TChartListBox::CloneSeries() {
  if (SelectedSeries()) FillSeries(CloneChartSeries(*SelectedSeries()));
}

bool TChartListBox::DeleteSeries() {
  const std::vector<TChartSeries*> selected = Passing(SelectedSeriesList(), MayDelete);
  if (selected.empty()) return false;
  if (AskDelete && !PlotYesNoDelete(selected.size() > 1 ? "(Selected Series)" : SeriesTitleOrName(*selected[0])))
    return false;
  for (TChartSeries* series : selected) series->Free();
  FillSeries(nullptr);
  return true;
}

bool TChartListBox::RenameSeries() {
  TChartSeries* series = SelectedSeries();
  if (!series) return false;
  const std::string old_name = SeriesTitleOrName(*series);
  std::string answer = old_name;
  if (InputQuery("Change Series Title", "New Series Title:", answer) && !answer.empty())
    series->SetTitle(answer == series->GetName() ? std::string() : answer);
  return SeriesTitleOrName(*series) != old_name;
}

void TChartListBox::PlotEvent(const TPlotEvent& event) {
  const auto* news = dynamic_cast<const TPlotSeriesEvent*>(&event);
  if (!news || BeingDestroyed()) return;
  const int row = Items().IndexOfObject(news->series);
  switch (news->kind) {
    case TSeriesEventKind::Added:
    case TSeriesEventKind::Exchanged: return RefreshList();
    case TSeriesEventKind::Removed:
      for (TStrings* items : {static_cast<TStrings*>(&Items()), OtherItems})
        if (items && row >= 0) items->Delete(row);
      if (OnRemovedSeries) OnRemovedSeries(this, news->series);
      return;
    case TSeriesEventKind::TitleChanged:
      for (TStrings* items : {static_cast<TStrings*>(&Items()), OtherItems})
        if (items && row >= 0) items->Put(row, SeriesTitleOrName(*news->series));
      return;
    case TSeriesEventKind::ColorChanged:
    case TSeriesEventKind::ActiveChanged: return Invalidate();
    case TSeriesEventKind::DataChanged: return;
  }
}

// ---- Rows ----

int TChartListBox::SectionWidth(Section section) const {
  switch (section) {
    case Section::Icon: return ShowSeriesIcon ? 26 : 0;
    case Section::Active: return ShowActiveCheck ? 16 : 0;
    case Section::Color: return ShowSeriesColor ? 26 : 0;
    default: return ShowSeriesTitle ? std::max(216, ClientWidth()) : 0;
  }
}

int TChartListBox::SectionLeft(Section section) const {
  int left = 0;
  for (int before = 0; before < static_cast<int>(section); ++before)
    left += SectionWidth(static_cast<Section>(before));
  return left;
}

TChartListBox::Section TChartListBox::SectionAt(int x) const {
  for (const Section section : {Section::Icon, Section::Active, Section::Color, Section::Title})
    if (x >= 0 && x < SectionLeft(section) + SectionWidth(section)) return section;
  return Section::None;
}

const TBitmap& TChartListBox::IconOf(const TChartSeries& series) {
  TBitmap& icon = icons_[&series.Class()];
  if (icon.Empty()) LoadSeriesClassBitmap(series.Class(), icon);
  return icon;
}

void TChartListBox::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  const TChartSeries* series = SeriesAt(index);
  if (!series) return;
  const int title_left = rect.left + SectionLeft(Section::Title);
  canvas.Brush().SetColor(selected ? clHighlight : GetColor());
  canvas.FillRect(rect);
  canvas.Brush().SetColor(GetColor());
  canvas.FillRect({rect.left, rect.top, title_left - 2, rect.bottom});
  if (ShowSeriesIcon) canvas.Draw(rect.left, rect.top, IconOf(*series));
  if (ShowActiveCheck)
    PlotDrawCheckBox(canvas, rect.left + SectionLeft(Section::Active) + 2, rect.top + 6, series->GetActive());
  if (ShowSeriesColor && series->UsesSeriesColor()) {
    const int left = rect.left + SectionLeft(Section::Color) - 2;
    DrawSeriesLegendSymbol(*series, canvas,
                           {left + 4, rect.top + 4, left + SectionWidth(Section::Color) - 4, rect.bottom - 4});
  }
  if (!ShowSeriesTitle) return;
  canvas.Brush().SetStyle(bsClear);
  canvas.Font().SetColor(selected ? clHighlightText : Font().GetColor());
  canvas.TextOut(title_left + 1, rect.top + (rect.Height() - canvas.TextHeight("W")) / 2, Items()[index]);
}

// ---- Mouse and keys ----

TCursor TChartListBox::CursorAt(TPoint p) {
  const Section section = ItemAtPos(p) >= 0 ? SectionAt(p.x) : Section::None;
  const bool acts =
      (section == Section::Icon && EnableChangeType) || (section == Section::Color && EnableChangeColor);
  return acts ? crHandPoint : TListBox::CursorAt(p);
}

void TChartListBox::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  pressed_at_ = {x, y};
  TListBox::MouseDown(button, shift, x, y);
  TChartSeries* series = SeriesAt(ItemAtPos({x, y}));
  if (!series || button != mbLeft) return;
  const bool plain_press = !shift.shift && !shift.ctrl && !shift.double_click;
  if (SectionAt(x) == Section::Active) {
    series->SetActive(!series->GetActive());
  } else if (SectionAt(x) == Section::Title && EnableDragSeries && plain_press) {
    dragged_ = GetItemIndex();
    BeginDrag(false);
  }
  Fire(OnOtherItemsChange);
  Fire(OnRefresh);
}

void TChartListBox::Click() {
  TListBox::Click();
  Fire(OnRefresh);
}

void TChartListBox::DblClick() {
  const int row = ItemAtPos(pressed_at_);
  TChartSeries* series = SeriesAt(row);
  if (!series || !GetSelected(row)) return;
  const Section section = SectionAt(pressed_at_.x);
  if (section == Section::Icon && EnableChangeType) ChangeTypeSeries();
  if (section == Section::Title && OnDblClickSeries) OnDblClickSeries(this, row);
  if (section != Section::Color || !EnableChangeColor || !series->UsesSeriesColor()) return;
  const TColor chosen = EditColorDialog(this, series->GetSeriesColor());
  if (chosen == series->GetSeriesColor()) return;
  series->SetSeriesColor(chosen);
  series->SetColorEachPoint(false);
}

void TChartListBox::KeyUp(int& key, TShiftState shift) {
  TListBox::KeyUp(key, shift);
  if (key == vkInsert && AllowAddSeries) AddSeriesGallery();
  if (key == vkDelete && AllowDeleteSeries) DeleteSeries();
}

void TChartListBox::DragOver(TObject* source, int x, int y, bool& accept) {
  accept = EnableDragSeries && source == this;
}

void TChartListBox::DragDrop(TObject* source, int x, int y) {
  if (source == this) MoveSeries(dragged_, ItemAtPos({x, y}));
}

}  // namespace quillbox::chart
