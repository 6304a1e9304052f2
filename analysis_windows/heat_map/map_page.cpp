#include "analysis_windows/heat_map/map_page.h"

#include "analysis_windows/frame/analysis_form.h"
#include "analysis_windows/heat_map/scale_dialog.h"
#include "controls/el/boxes/color_combo.h"
#include "platform/ui/menus.h"

namespace quillbox::heat_map {

using workbench::AddButton;

TSpinEdit* AddClusterCount(TWinControl* parent, HeatAxis& axis, std::function<void()> changed) {
  auto* count = workbench::MakeLabelled<TSpinEdit>(Make<TRow>(parent), "Nb clusters:", 1, axis.Count(),
                                                   axis.dendrogram.cluster_count);
  count->SetEnabled(axis.Count() > 1);
  count->OnChange = [count, &axis, changed = std::move(changed)](TObject*) {
    if (count->GetValue() == axis.dendrogram.cluster_count) return;
    axis.SetClusterCount(count->GetValue());
    changed();
  };
  return count;
}

MapPage::MapPage(TColumn* page, HeatDrawing& drawing, Calls calls) : drawing_(drawing), calls_(std::move(calls)) {
  BuildTools(Make<TRow>(page));
  auto* row = Make<TRow>(page);
  row->SetStretch(1);
  row->CrossAlign = TCrossAlign::Fill;
  row->Spacing = page->Spacing;

  auto* options = Make<TColumn>(row);
  BuildRowOptions(options);
  BuildColumnOptions(options);
  BuildColorOptions(options);

  view_ = Make<THeatMapView>(row, drawing);
  view_->SetStretch(1);
  THeatGrid& grid = view_->HeatGrid();
  grid.SetName("HeatGrid");
  grid.PopupMenu = new TPopupMenu(OwnerFor(page));
  grid.PopupMenu->Add("Show hits", [this](TObject*) { calls_.show_hits(); });
  grid.OnDblClick = [this, &grid](TObject*) {
    const TPoint at = grid.ScreenToClient(GetCursorPos());
    if (const TGridCoord cell = grid.MouseToCell(at.x, at.y); cell.x > 0 && cell.y > 0) calls_.show_hits();
  };
  grid.OnKeyDown = [this](TObject*, int& key, TShiftState) {
    if (key != vkReturn) return;
    key = 0;
    calls_.show_hits();
  };
  page->ParentForm()->SetActiveControl(&grid);
}

void MapPage::BuildTools(TRow* tools) {
  AddButton(tools, "  &Go", "context", "View hits for selected cells", calls_.show_hits)->SetName("GetKwic");
  tools->AddSpring();
  TButton* zoom_in = AddButton(tools, "", "zoomin", "Zoom in", [this] { Zoom(1); });
  TButton* zoom_out = AddButton(tools, "", "zoomout", "Zoom out", [this] { Zoom(-1); });
  zoom_in->SetName("ZoomIn");
  zoom_out->SetName("ZoomOut");
  for (TButton* zoom : {zoom_in, zoom_out}) zoom->SetStepping(true);
  AddPictureButtons(tools, "heatmap", [this] { return view_->Picture(); });
  AddCloseButton(tools, "Close heatmap dialog");
}

void MapPage::BuildRowOptions(TColumn* options) {
  TColumn* group = workbench::AddGroup(options, "Keywords");
  cluster_row_ = Make<TCheckBox>(group, "Clustering of rows");
  cluster_row_->SetChecked(drawing_.Rows.clustered);
  nb_w_ = AddClusterCount(group, drawing_.Rows, calls_.changed);
  nb_w_->SetName("NbW");
  // In the order of CrosstabOrder.
  sort_order_ = workbench::AddChoice(Make<TRow>(group),
                                     "Sort by:", {"Keyword", "Frequency", "Case occurrence", "Dictionary order"});
  sort_order_->SetName("SortOrder");
  cluster_row_->OnClick = sort_order_->OnChange = [this](TObject*) { OrderRows(); };
}

void MapPage::BuildColumnOptions(TColumn* options) {
  TColumn* group = workbench::AddGroup(options, "Groups");
  auto* cluster_col = Make<TCheckBox>(group, "Clustering of columns");
  cluster_col->SetChecked(drawing_.Columns.clustered);
  cluster_col->OnClick = [this, cluster_col](TObject*) {
    drawing_.Columns.SetClustered(cluster_col->GetChecked());
    calls_.changed();
  };
  nb_g_ = AddClusterCount(group, drawing_.Columns, calls_.changed);
  nb_g_->SetName("NbG");
}

void MapPage::BuildColorOptions(TColumn* options) {
  TColumn* group = workbench::AddGroup(options, "Scale");
  auto* table = Make<TTable>(group, 2);
  table->StretchColumn = 1;
  TComboBox* schemes = workbench::AddChoice(table, "Colors:", HeatSchemeNames());
  schemes->SetName("ColorScheme");
  schemes->SetItemIndex(static_cast<int>(drawing_.Scale.scheme));
  schemes->OnChange = [this, schemes](TObject*) {
    drawing_.Scale.scheme = static_cast<HeatScheme>(schemes->GetItemIndex());
    calls_.changed();
  };
  auto* custom_color = Make<el::TElColorCombo>(group);  // none of the schemes offered asks for it
  custom_color->SetName("CustomColor");
  custom_color->Hide();
  custom_color->SetOptions(el::cco4BitColors);
  custom_color->DialogOptions = cdSolidColor;
  custom_color->SetSelectedColor(clYellow);
  custom_color->SetDropDownCount(30);
  custom_color->OnChange = [this](TObject*) { calls_.changed(); };
  min_val_ = workbench::MakeLabelled<TTrackBar>(table, "Minimum:", 0, 99);
  max_val_ = workbench::MakeLabelled<TTrackBar>(table, "Maximum:", 1, 100);
  min_val_->SetName("MinVal");
  max_val_->SetName("MaxVal");
  min_val_->Frequency = max_val_->Frequency = 10;
  max_val_->SetPosition(drawing_.Scale.to);
  min_val_->OnChange = [this](TObject*) { MinValChange(); };
  max_val_->OnChange = [this](TObject*) { MaxValChange(); };

  legend_ = Make<TPaintBox>(group);
  legend_->SetMinSize(LegendSize().cx, LegendSize().cy);
  legend_->OnPaint = [this](TObject*) { DrawLegend(legend_->Canvas(), drawing_.Scale, {0, 0}, clBtnText); };
  AddButton(group, "Set limits...", "", "", [this] {
    if (THeatmapScaleDlg().Execute(drawing_.Scale, drawing_.Map().table.SmallestPercent())) calls_.changed();
  });
}

void MapPage::OrderRows() {
  drawing_.Rows.SetClustered(cluster_row_->GetChecked());
  if (!drawing_.Rows.clustered)
    drawing_.Rows.order = drawing_.Map().table.RowsInOrder(static_cast<CrosstabOrder>(sort_order_->GetItemIndex()));
  calls_.changed();
}

// The two sliders push each other.
void MapPage::MinValChange() {
  drawing_.Scale.from = min_val_->GetPosition();
  max_val_->SetPosition(std::max(drawing_.Scale.to, drawing_.Scale.from + 1));
  calls_.changed();
}

void MapPage::MaxValChange() {
  drawing_.Scale.to = max_val_->GetPosition();
  min_val_->SetPosition(std::min(drawing_.Scale.from, drawing_.Scale.to - 1));
  calls_.changed();
}

void MapPage::Zoom(int points) {
  drawing_.SetFontSize(drawing_.GetFontSize() + points);
  calls_.changed();
}

void MapPage::ShowDrawing() {
  nb_w_->SetValue(drawing_.Rows.dendrogram.cluster_count);
  nb_g_->SetValue(drawing_.Columns.dendrogram.cluster_count);
  nb_w_->GetParent()->SetVisible(drawing_.Rows.clustered);
  sort_order_->GetParent()->SetVisible(!drawing_.Rows.clustered);
  nb_g_->GetParent()->SetVisible(drawing_.Columns.clustered);
  legend_->Invalidate();
  view_->DrawingChanged();
}

}  // namespace quillbox::heat_map
