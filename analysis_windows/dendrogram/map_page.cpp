#include "analysis_windows/dendrogram/map_page.h"

#include "analysis/scaling/correlation.h"
#include "analysis_windows/map_options/map_look.h"
#include "analysis_windows/map_options/map_options_dialog.h"
#include "analysis_windows/maps/label_note.h"
#include "platform/ui/menus.h"

namespace quillbox::dendrogram {

namespace {

// What the next click on the button in the status line does.
constexpr const char* kSearch = "RSQ";
constexpr const char* kMinimise = "MDS";

// Lets a computation show its map only so often that most of the time is left for computing.
class MapPacer {
 public:
  explicit MapPacer(bool every_map) : every_map_(every_map) {}
  void Offer(const std::function<void()>& display) {
    constexpr unsigned kComputingForEachDisplay = 4;
    if (!every_map_ && GetTickCount() - last_ < std::max(kLeastPause, cost_ * kComputingForEachDisplay)) return;
    const unsigned start = GetTickCount();
    display();
    last_ = GetTickCount();
    cost_ = last_ - start;
  }

 private:
  static constexpr unsigned kLeastPause = 100;  // milliseconds
  const bool every_map_;
  unsigned last_ = GetTickCount();
  unsigned cost_ = 0;
};

std::string StressText(double stress, int decimals) {
  return "Stress = " + FloatToStrF(stress, FloatFormat::Fixed, 10, decimals);
}

}  // namespace

MapPage::MapPage(TAnalysisForm& form, TColumn* page, Clusters& clusters, ScalingChoices& choices, int dimensions,
                 chart::TChart* (*make_chart)(TWinControl* parent), void (*add_points)(chart::TChart& map))
    : ResultPage(form, page, clusters),
      chart_(make_chart(body_)),
      choices_(choices),
      dimensions_(dimensions),
      add_points_(add_points) {
  chart_->SetStretch(1);
  chart_->OnLeftOut = [this](TObject*) {
    if (done_ && chart_->Showing()) ShowResultText();
  };
  maps::ApplyStoredChartSettings(*chart_);
  const std::string title = form.GetWorkbench().GetStudy().Settings().ReadString(TitleKey(), "");
  if (!title.empty()) chart_->Title().SetText(maps::TitleOfValue(title));

  const std::string number = IntToStr(dimensions - 1);
  AddClusterCount("NbCluster" + number, [this] { DisplayMDS(); });
  wheel_ = Named("Wheel" + number, Make<TKnob>(tools_));
  wheel_->SetParams(kHalfTurn, 0, 2 * kHalfTurn - 1);
  wheel_->SetBounds(0, 0, 32, 32);
  wheel_->SetHint("Turn the map");
  wheel_->OnChange = [this](TObject*) {
    chart_->HoldMarks();
    DisplayMDS();
  };
  tools_->AddSpring();

  fit_button_ = workbench::AddButton(&form.StatusLine(), kSearch, "",
                                     "RSQ moves points for a better correlation; MDS lowers the stress again",
                                     [this] { ImproveFit(); });
  fit_button_->SetName(dimensions == 2 ? "RSQ2D" : "RSQ3D");
  fit_button_->Hide();
}

void MapPage::Save(study::OptionsFile& file) const {
  file.WriteString(TitleKey(), maps::TitleAsValue(maps::TitleOf(*chart_)));
}

ToggleButton* MapPage::AddToggle(const std::string& name, const std::string& glyph, const std::string& hint,
                                 int group, std::function<void(bool down)> toggled) {
  ToggleButton* button = Named(name, quillbox::AddToggle(tools_, glyph, hint, group, {}));
  button->OnClick = [button, toggled = std::move(toggled)](TObject*) { toggled(button->GetDown()); };
  return button;
}

void MapPage::AddCommonTools(const std::string& copy_hint, const std::string& metafile_caption) {
  const std::string number = IntToStr(dimensions_);
  AddTool("ZoomOut" + number, "zoomreset", "Zoom Reset", [this] { ResetZoom(); });
  tools_->AddSpace(tools_->Spacing);
  shuffle_ = AddTool("Shuffle" + number, "shuffle", "New random location", [this] { ComputeMDS(); });
  AddTool("ChartOptions" + number, "settings", "Chart options", [this] { ShowOptions(); });
  tools_->AddSpace(tools_->Spacing);

  TPopupMenu* menu = chart_->PopupMenu = workbench::MakeChartCopyMenu(*chart_, metafile_caption);
  TButton* copy = AddTool("CopyChart" + number, "copy", copy_hint, {});
  copy->OnClick = [menu, copy](TObject*) {
    menu->Popup(copy->ClientToScreen({copy->GetWidth(), copy->GetHeight() / 2}));
  };
  AddTool("SaveChart" + number, "save", "Save " + MapName() + " map to disk",
          [this] { workbench::SaveChartToDisk(form_.GetWorkbench(), *chart_, form_.StatusLine(), file_); });
  AddTool("PrintChart" + number, "print", "Print " + MapName() + " map", [this] {
    if (form_.GetWorkbench().PassRuns()) return Beep();  // it may have the printer
    Print();
  });
}

// ---- Showing ----

void MapPage::Clear() {
  done_ = false;
  configuration_.FreeRows();
  result_text_.clear();
  file_ = MapName() + " map";
  for (chart::TChartSeries* series : chart_->SeriesList()) series->Clear();
}

void MapPage::Fill() {
  shuffle_->SetVisible(!choices_.Classical());
  if (!done_) {
    workbench::NameCases(*chart_, form_.GetOrigin());
    return ComputeMDS();
  }
  if (shown_cluster_count_ != clusters_.cluster_count) DisplayMDS();
  ShowResultText();
}

void MapPage::ShowResultText() { form_.StatusLine().ShowState(result_text_ + maps::NoteOnLabels(*chart_, "  ")); }

chart::TChartSeries& MapPage::Series() {
  if (chart_->GetSeriesCount() == 0) add_points_(*chart_);
  return *chart_->GetSeries(0);
}

void MapPage::DisplayMDS() {
  if (configuration_.RowCount() == 0) return;
  shown_cluster_count_ = clusters_.cluster_count;
  const std::vector<int> numbers = ClusterNumbers(Result().tree, shown_cluster_count_);
  {
    chart::TChartSeries& series = Series();
    const chart::TChartSeries::Update update(series);
    series.Clear();
    for (int item = 0; item < configuration_.RowCount(); ++item)
      AddPoint(scaling::TurnedPoint(configuration_, item + 1, wheel_->GetPosition()), Result().items.labels[item],
               clustering::ClusterColor(numbers[item]));
  }
  ResetZoom();
}

// ---- Computing ----

// `computation` gives the line that tells its result.
void MapPage::Compute(const std::function<std::string(TProgress&, const scaling::ShowMap&)>& computation) {
  form_.RunPass([&](TProgress& progress) {
    ComputationBegins();
    MapPacer pacer(choices_.Animated());
    result_text_ = computation(progress, [&] {
      pacer.Offer([&] {
        chart_->HoldMarks();
        DisplayMDS();
        chart_->Update();
        Application().ProcessMessages();
      });
    });
    if (progress.Stopped()) result_text_ += "  (stopped)";
    done_ = true;
    DisplayMDS();
    ShowResultText();
  });
}

void MapPage::ComputeMDS() {
  Compute([this](TProgress& progress, const scaling::ShowMap& show) {
    const unsigned start = GetTickCount();
    const scaling::ScalingOptions options = choices_.Options(dimensions_);
    fit_button_->SetCaption(kSearch);
    const double stress = scaling::ComputeMDS(Similarities(), options, configuration_, progress, show);
    if (!progress.Stopped()) choices_.AddSeedHistory(options, stress);
    return StressText(stress, 5) + "    " +
           scaling::RSquaredText(scaling::MapCorrelation(Similarities(), configuration_)) +
           "  Time: " + FloatToStrF((GetTickCount() - start) / 1000.0, FloatFormat::Fixed, 4, 1);
  });
}

void MapPage::OfferFitButton(bool offered) { fit_button_->SetVisible(offered && done_); }

void MapPage::ImproveFit() {
  Compute([this](TProgress& progress, const scaling::ShowMap& show) {
    if (fit_button_->GetCaption() == kSearch) {
      scaling::PointMoveSearch search(Similarities(), configuration_, clusters_.move_count);
      search.Run(wheel_->GetPosition(), progress, show);
      fit_button_->SetCaption(kMinimise);
      return scaling::RSquaredText(search.BestCorrelation());
    }
    const scaling::ScalingOptions options = choices_.Options(dimensions_);
    const double stress = MinimiseStress(Similarities(), options, configuration_, progress, show);
    fit_button_->SetCaption(kSearch);
    return StressText(stress, options.tolerance_digits) + "    " +
           scaling::RSquaredText(scaling::MapCorrelation(Similarities(), configuration_));
  });
}

// ---- Commands ----

// The quick options are for points only.
void MapPage::ShowOptions() {
  const bool has_points = dynamic_cast<chart::TPointSeries*>(&Series()) != nullptr;
  if (!has_points || maps::TOpChartDlg(*chart_).ShowModal() == maps::TOpChartDlg::kAdvancedEditing)
    workbench::OpenChartEditor(*chart_, MapName() + " Multidimensional Scaling Chart");
  LookChanged();
}

}  // namespace quillbox::dendrogram
