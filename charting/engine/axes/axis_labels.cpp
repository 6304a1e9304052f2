#include "charting/engine/axes/axis_labels.h"

#include "charting/engine/core/formats.h"
#include "charting/engine/core/texts.h"
#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"
#include "platform/base/ansi.h"

namespace quillbox::chart {
namespace {

constexpr double kSlantedAngle = 45;

class LabelChooser {
 public:
  LabelChooser(const TChartAxis& axis, const TextStyle& style, double most_thickness, double foreshortening)
      : axis_(axis),
        scale_(axis.CurrentScale()),
        style_(style),
        most_thickness_(most_thickness),
        foreshortening_(foreshortening),
        series_(axis.BoundSeries()),
        dates_(axis.IsDateTimeAxis()) {
    result_.angle = axis.GetLabelsAngle() % 360;
  }

  AxisLabels Choose() {
    const TAxisLabelStyle style = EffectiveStyle();
    if (style == TAxisLabelStyle::Text || style == TAxisLabelStyle::Mark)
      ChooseTexts(style);
    else
      ChooseValues();
    if (style == TAxisLabelStyle::None || !axis_.GetLabels())
      for (AxisLabel& label : result_.labels) label = {label.pixel, {}, {}, {}};
    for (const AxisLabel& label : result_.labels) {
      const Size size = label.size.Turned(result_.angle);
      result_.largest = {std::max(result_.largest.width, size.width),
                         std::max(result_.largest.height, size.height)};
    }
    return std::move(result_);
  }

 private:
  bool Level() const { return axis_.GetDirection() == Direction::X; }
  bool LayersInDepth() const { return axis_.IsDepthAxis() && series_.empty(); }

  TAxisLabelStyle EffectiveStyle() const {
    if (axis_.GetLabelStyle() == TAxisLabelStyle::None) return TAxisLabelStyle::None;
    if (axis_.IsDepthAxis()) return LayersInDepth() ? TAxisLabelStyle::Text : TAxisLabelStyle::Value;
    if (axis_.GetLabelStyle() != TAxisLabelStyle::Auto) return axis_.GetLabelStyle();
    const bool named = std::any_of(series_.begin(), series_.end(), [this](const TChartSeries* series) {
      return series->LabelsAxis(axis_.GetDirection()) && SeriesHasLabels(*series);
    });
    return named ? TAxisLabelStyle::Text : TAxisLabelStyle::Value;
  }

  bool Shown(double pixel) const {
    const double beyond = std::abs(pixel - (scale_.LowPixel() + scale_.HighPixel()) / 2) - scale_.Length() / 2;
    return beyond <= (axis_.GetLabelsOnAxis() ? 0.5 : -0.5);
  }

  void SetText(AxisLabel& label, std::string text) const {
    if (axis_.GetLabelsMultiLine()) text = style_.Wrapped(text, 0);
    label.text = std::move(text);
    label.size = style_.Measure(label.text);
    if (!label.exponent.empty()) label.size.width += style_.Scaled(kExponentScale).LineWidth(label.exponent);
  }

  // How much of the axis a label takes. Slanted ones slide past each other; smaller ones need no air between them.
  double Along(const AxisLabel& label) const {
    constexpr double kLetters = 0.9;  // of a line
    const bool smaller = result_.text_scale < 1;
    const double height = label.size.height * (smaller ? kLetters : 1);
    const double cos = std::abs(std::cos(Radians(result_.angle))), sin = std::abs(std::sin(Radians(result_.angle)));
    const double lengthwise = Level() ? cos : sin, crosswise = Level() ? sin : cos;
    const double taken =
        std::min(label.size.width / std::max(lengthwise, 1e-6), height / std::max(crosswise, 1e-6));
    const double separation = smaller ? 0 : axis_.GetLabelsSeparation() / 100.0;
    return (taken + (Level() && result_.angle == 0 ? 4 : 0)) * (1 + separation) / foreshortening_;
  }

  bool Apart(const AxisLabel& a, const AxisLabel& b) const {
    return std::abs(a.pixel - b.pixel) >= (Along(a) + Along(b)) / 2;
  }

  bool AllApart(size_t every = 1) const {
    const std::vector<AxisLabel>& labels = result_.labels;
    for (size_t i = every; i < labels.size(); i += every)
      if (!Apart(labels[i - every], labels[i])) return false;
    return true;
  }

  // ---- Values ----
  std::string NumberText(double value, double step) const {
    constexpr double kFinestPlainStep = 0.001, kFinestDecimalStep = 1e-7, kLargestPlain = 1e10;
    const double size = std::max(std::abs(scale_.Low()), std::abs(scale_.High()));
    if (dates_) {
      const std::string& format = axis_.GetDateTimeFormat();
      return DateText(format.empty() ? DefaultDateTimeFormatForRange(scale_.High() - scale_.Low()) : format, value);
    }
    if (axis_.GetAxisValuesFormat() != PlotConst::kDefaultValueFormat)
      return ValueText(axis_.GetAxisValuesFormat(), value);
    if (value == 0) return "0";
    if (axis_.GetLabelsExponent() || step < kFinestDecimalStep || size >= kLargestPlain)
      return ValueText("0.######E+0", value);
    return ValueText(step < kFinestPlainStep ? "#,##0.#######" : PlotConst::kDefaultValueFormat, value);
  }

  // "2E+3" becomes "2x10" with a raised 3.
  AxisLabel ValueLabel(double value, double step) const {
    AxisLabel label{scale_.ToPixel(value), {}, {}, {}};
    std::string text = NumberText(value, scale_.Logarithmic() ? value : step);
    const size_t mark = text.find_last_of("Ee");
    if (axis_.GetLabelsExponent() && !dates_ && mark != std::string::npos) {
      label.exponent = text.substr(mark + (text[mark + 1] == '+' ? 2 : 1));
      text.erase(text.find_last_not_of(" Ee", mark) + 1);
      if (!text.ends_with("x10")) text = text == "1" ? "10" : text + Utf8ToAnsi("\u00D7") + "10";
    }
    SetText(label, std::move(text));
    return label;
  }

  std::vector<double> ValuesFor(double step) const {
    const double low = scale_.Low(), high = scale_.High();
    if (!axis_.GetRoundFirstLabel()) return StepsFrom(axis_.GetMinimum(), step, low, high);
    return dates_ && axis_.GetExactDateTime() ? CalendarSteps(step, low, high) : StepsFrom(0, step, low, high);
  }

  void SetValues(const std::vector<double>& values, double step) {
    result_.labels.clear();
    for (const double value : values)
      if (Shown(scale_.ToPixel(value))) result_.labels.push_back(ValueLabel(value, step));
  }

  bool TextsDiffer() const {
    const auto same = [](const AxisLabel& a, const AxisLabel& b) {
      return a.text == b.text && a.exponent == b.exponent;
    };
    return std::adjacent_find(result_.labels.begin(), result_.labels.end(), same) == result_.labels.end();
  }

  // Points that are numbered 0, 1, 2 get no labels between them.
  bool CountsPoints() const {
    return !series_.empty() && std::all_of(series_.begin(), series_.end(), [this](const TChartSeries* series) {
      return series->CountsAlong(axis_.GetDirection());
    });
  }

  void ChooseValues() {
    constexpr int kMostTries = 40;
    const double range = scale_.High() - scale_.Low();
    const double base = axis_.GetLogarithmicBase();
    if (scale_.Logarithmic() && scale_.High() / scale_.Low() >= base * base) return ChoosePowers(base);
    const double increment = axis_.GetIncrement();
    const auto rounded = [&](double least) {
      if (increment > 0) return increment * RoundStep(std::max(1.0, least / increment));
      return dates_ ? RoundDateStep(least) : RoundStep(CountsPoints() ? std::max(1.0, least) : least);
    };
    // Without a wish for an increment, labels stand about three lines apart.
    const double comfortable = std::min((Level() ? 3.6 : 2.4) * style_.LineHeight(), scale_.Length() / 7);
    double step = rounded(range / std::max(1.0, scale_.Length()) * std::max(increment > 0 ? 0 : comfortable, 3.0));
    for (int tries = 0; tries < kMostTries; ++tries, step = rounded(step * 1.1)) {
      SetValues(ValuesFor(step), step);
      if (AllApart() && (increment > 0 || TextsDiffer())) break;
    }
    if (!axis_.GetTickOnLabelsOnly()) AddUnlabelled(increment > 0 && increment < step ? increment : step / 2);
    if (step > 1 || !CountsPoints()) AddMinorTicks(step);
  }

  void ChoosePowers(double base) {
    std::vector<double> powers;
    for (int every = 1; every <= kMostTicks; every *= 2) {
      powers = PowersBetween(base, every, scale_.Low(), scale_.High());
      SetValues(powers, 0);
      if (AllApart()) break;
    }
    const int count = axis_.GetMinorTickCount();
    for (size_t i = 1; i < powers.size() && result_.minor_pixels.size() < kMostTicks; ++i)
      for (int k = 1; k <= count; ++k)
        result_.minor_pixels.push_back(
            scale_.ToPixel(powers[i - 1] + (powers[i] - powers[i - 1]) * k / (count + 1)));
  }

  void AddUnlabelled(double step) {
    if ((scale_.High() - scale_.Low()) / step > scale_.Length() / 2) return;
    const std::vector<AxisLabel> labelled = result_.labels;
    for (const double value : ValuesFor(step)) {
      const double pixel = scale_.ToPixel(value);
      const auto here = [pixel](const AxisLabel& label) { return std::abs(label.pixel - pixel) < 1; };
      if (std::none_of(labelled.begin(), labelled.end(), here)) result_.labels.push_back({pixel, {}, {}, {}});
    }
  }

  void AddMinorTicks(double step) {
    std::vector<double> majors = ValuesFor(step);
    if (majors.empty()) return;
    majors.insert(majors.begin(), majors.front() - step);
    majors.push_back(majors.back() + step);
    const int count = axis_.GetMinorTickCount();
    for (size_t i = 1; i < majors.size() && result_.minor_pixels.size() < 4 * kMostTicks; ++i)
      for (int k = 1; k <= count; ++k) {
        const double value = majors[i - 1] + (majors[i] - majors[i - 1]) * k / (count + 1);
        if (value >= scale_.Low() && value <= scale_.High()) result_.minor_pixels.push_back(scale_.ToPixel(value));
      }
  }

  // ---- Texts of points, or of series along the depth ----
  void GatherTexts(TAxisLabelStyle style) {
    std::vector<AxisLabel>& labels = result_.labels;
    for (const TChartSeries* series :
         LayersInDepth() ? axis_.ParentChart()->ActiveSeries() : std::vector<TChartSeries*>())
      labels.push_back({series->Layer().Middle(), SeriesTitleOrName(*series), {}, {}});
    for (const TChartSeries* series : series_) {
      std::vector<std::pair<double, int>> shown;
      const TChartValueList& values = Level() ? series->XValues() : series->YValues();
      const double shift = series->LabelsAxis(axis_.GetDirection()) ? series->SecondaryShift() : 0;
      for (int i = 0; i < series->GetCount(); ++i)
        if (const double pixel = scale_.ToPixel(values[i] + shift); Shown(pixel)) shown.emplace_back(pixel, i);
      for (size_t k = 0; k < shown.size(); k += 1 + shown.size() / kMostTicks) {
        const int index = shown[k].second;
        std::string text = style == TAxisLabelStyle::Mark ? series->MarkText(index) : series->GetPointLabel(index);
        if (!text.empty()) labels.push_back({shown[k].first, std::move(text), {}, {}});
      }
    }
    std::stable_sort(labels.begin(), labels.end(),
                     [](const AxisLabel& a, const AxisLabel& b) { return a.pixel < b.pixel; });
    const auto same_place = [](const AxisLabel& a, const AxisLabel& b) { return b.pixel - a.pixel < 1e-6; };
    labels.erase(std::unique(labels.begin(), labels.end(), same_place), labels.end());
    if (!Level()) std::reverse(labels.begin(), labels.end());
  }

  template <class Change>
  void Retext(const std::vector<AxisLabel>& plain, const Change& change) {
    result_.labels = plain;
    for (AxisLabel& label : result_.labels) SetText(label, change(label.text));
  }

  // Too close, texts are first broken into lines, then slanted, then cut, then smaller, and only then left out.
  void ChooseTexts(TAxisLabelStyle style) {
    GatherTexts(style);
    const std::vector<AxisLabel> plain = result_.labels;
    const double angle = result_.angle;
    const TextStyle own_style = style_;
    for (const double scale : {1.0, 0.9, 0.8, 0.7}) {
      style_ = own_style.Scaled(scale);
      result_.text_scale = scale;
      result_.angle = angle;
      FitTexts(plain);
      if (AllApart()) return;
      if (scale == 1) result_.missing_length = MissingLength();
    }
    ThinOut();
  }

  double MissingLength() const {
    const std::vector<AxisLabel>& labels = result_.labels;
    double slot = 0;
    for (size_t i = 1; i < labels.size(); ++i) slot = std::max(slot, (Along(labels[i - 1]) + Along(labels[i])) / 2);
    const double length = std::abs(labels.back().pixel - labels.front().pixel);
    return std::max(0.0, slot * static_cast<double>(labels.size() - 1) - length);
  }

  void FitTexts(const std::vector<AxisLabel>& plain) {
    constexpr double kMostLines = 3;
    const double across =
        Level() ? std::abs(std::sin(Radians(result_.angle))) : std::abs(std::cos(Radians(result_.angle)));
    if (axis_.GetDirection() == Direction::Y && result_.angle == 0) {
      Retext(plain, [&](const std::string& text) { return style_.Wrapped(text, most_thickness_); });
      const auto fits = [&](const AxisLabel& label) {
        return label.size.width <= most_thickness_ && label.size.height <= kMostLines * style_.LineHeight();
      };
      if (AllApart() && std::all_of(result_.labels.begin(), result_.labels.end(), fits)) return;
    }
    Retext(plain, [&](const std::string& text) {
      return style_.Shortened(text, most_thickness_ / std::max(across, 0.01));
    });
    if (Level() && result_.angle == 0 && !AllApart()) {
      const double slot = (plain.back().pixel - plain.front().pixel) / static_cast<double>(plain.size() - 1);
      Retext(plain, [&](const std::string& text) { return style_.Wrapped(text, slot * foreshortening_ * 0.8); });
      const auto too_high = [&](const AxisLabel& label) {
        return label.size.height > kMostLines * style_.LineHeight();
      };
      if (!AllApart() || std::any_of(result_.labels.begin(), result_.labels.end(), too_high)) Slant(plain);
    }
  }

  // Whole, if need be in several lines, and cut only where these have no room.
  void Slant(const std::vector<AxisLabel>& plain) {
    for (const bool cut : {false, true}) {
      if (!cut && axis_.ParentChart()->GetView3D()) continue;  // lines would run into each other when it is turned
      for (const double angle : {kSlantedAngle, 90.0}) {
        result_.angle = angle;
        const double longest = most_thickness_ / std::sin(Radians(angle));
        Retext(plain, [&](const std::string& text) {
          return cut ? style_.Shortened(text, longest) : style_.Wrapped(text, longest);
        });
        const auto fits = [&](const AxisLabel& label) { return label.size.width <= longest; };
        if (AllApart() && std::all_of(result_.labels.begin(), result_.labels.end(), fits)) return;
      }
    }
  }

  void ThinOut() {
    constexpr size_t kMostRegularTries = 64;
    size_t every = 1;
    while (every < kMostRegularTries && !AllApart(every)) ++every;
    if (every == kMostRegularTries) every = 1;
    std::vector<AxisLabel> kept;
    std::optional<AxisLabel> last;
    for (size_t i = 0; i < result_.labels.size(); ++i) {
      const AxisLabel& label = result_.labels[i];
      if (i % every == 0 && (!last || Apart(*last, label)))
        kept.push_back(*(last = label));
      else if (++result_.left_out; !axis_.GetTickOnLabelsOnly())
        kept.push_back({label.pixel, {}, {}, {}});
    }
    result_.labels = std::move(kept);
  }

  const TChartAxis& axis_;
  const AxisScale& scale_;
  TextStyle style_;
  double most_thickness_, foreshortening_;
  std::vector<TChartSeries*> series_;
  bool dates_;
  AxisLabels result_;
};

}  // namespace

AxisLabels ChooseLabels(const TChartAxis& axis, const TextStyle& style, double most_thickness,
                        double foreshortening) {
  return LabelChooser(axis, style, most_thickness, foreshortening).Choose();
}

}  // namespace quillbox::chart
