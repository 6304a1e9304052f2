#include "charting/engine/file/chart_stream.h"

#include "charting/engine/registry/registry.h"

namespace quillbox::chart {
namespace {

constexpr char kStreamSignature[] = "TPF0";
constexpr int kMostChildren = 5000, kMostDepth = 8;

// The sources of a series, by their numbers in the chart; a child of that series in the stream.
class TDataSourceLinks : public TPersistent {
 public:
  static constexpr char kClassName[] = "TDataSourceLinks";
  std::vector<std::int64_t> numbers;

  void DefineProperties(TFiler& filer) override {
    const auto read = [this](TReader& reader) {
      for (reader.ReadListBegin(); !reader.EndOfList();) numbers.push_back(reader.ReadInteger());
      reader.ReadListEnd();
    };
    const auto write = [this](TWriter& writer) {
      writer.WriteListBegin();
      for (const std::int64_t number : numbers) writer.WriteInteger(number);
      writer.WriteListEnd();
    };
    filer.DefineProperty("Series", read, write, true);
  }
};

// In which code page the points' labels are; a child of the chart in the stream.
class TLabelPage : public TPersistent {
 public:
  static constexpr char kClassName[] = "TLabelPage";
  CodePage page = ProcessCodePage();

  void DefineProperties(TFiler& filer) override {
    const auto read = [this](TReader& reader) { page = static_cast<CodePage>(reader.ReadInteger()); };
    const auto write = [this](TWriter& writer) { writer.WriteInteger(static_cast<int>(page)); };
    filer.DefineProperty("CodePage", read, write, true);
  }
};

class ComponentWriter {
 public:
  explicit ComponentWriter(TStream& stream) : stream_(stream) {}

  void WriteChart(TCustomChart& chart) {
    stream_.WriteText(kStreamSignature);
    Begin(chart.ClassName(), {}, chart);
    for (const TChartSeries* series : chart.SeriesList()) WriteSeries(chart, *series);
    for (const TPlotCustomTool* tool : chart.Tools()) WriteLeaf(tool->ClassName(), tool->GetName(), *tool);
    WriteLeaf(TLabelPage::kClassName, {}, TLabelPage());
    EndList();
  }

 private:
  void WriteSeries(const TCustomChart& chart, const TChartSeries& series) {
    Begin(series.ClassName(), series.GetName(), series);
    if (const TPlotFunction* function = series.GetFunction())
      WriteLeaf(function->ClassName(), function->GetName(), *function);
    TDataSourceLinks links;
    for (const TChartSeries* source : series.DataSources()) links.numbers.push_back(chart.IndexOfSeries(source));
    if (!links.numbers.empty()) WriteLeaf(TDataSourceLinks::kClassName, {}, links);
    EndList();
  }

  void WriteLeaf(const std::string& class_name, const std::string& name, const TPersistent& object) {
    Begin(class_name, name, object);
    EndList();
  }

  void Begin(const std::string& class_name, const std::string& name, const TPersistent& object) {
    stream_.WriteText(ShortText(class_name) + ShortText(name));
    TWriter writer(stream_);
    writer.ForAnyCodePage = true;
    writer.WriteProperties(object);
    writer.WriteListEnd();
    writer.FlushBuffer();
  }

  static std::string ShortText(const std::string& text) {
    const std::string cut = text.substr(0, UINT8_MAX);
    return static_cast<char>(cut.size()) + cut;
  }
  void EndList() { stream_.WriteText(std::string(1, '\0')); }

  TStream& stream_;
};

class ComponentReader {
 public:
  ComponentReader(TCustomChart& chart, TStream& stream, const TChartReadError& on_error)
      : chart_(chart), stream_(stream), on_error_(on_error) {}

  CodePage ReadChart() {
    TReader(stream_).ReadSignature();
    ShortText();  // its class and its name stay as they are
    ShortText();
    ReadProperties(chart_, on_error_);
    ReadChildren(&chart_, 0);
    for (const auto& [series, numbers] : links_) {
      std::vector<TChartSeries*> sources;
      for (const std::int64_t number : numbers)
        if (number >= 0 && number < chart_.GetSeriesCount())
          sources.push_back(chart_.GetSeries(static_cast<int>(number)));
      series->SetDataSources(sources);
    }
    return labels_.page;
  }

 private:
  std::string ShortText() {
    unsigned char length = 0;
    stream_.ReadBuffer(&length, 1);
    std::string text(length, '\0');
    stream_.ReadBuffer(text.data(), length);
    return text;
  }

  void ReadProperties(TPersistent& object, const TChartReadError& on_error) {
    TChartReader reader(stream_, on_error);
    reader.ReadProperties(object);
    reader.ReadListEnd();
  }

  // Null when nothing of that class can stand in this parent.
  TComponent* MakeChild(const std::string& class_name, TComponent* parent) {
    const ClassInfo* info = GetClass(class_name);
    const auto make = [&](const ClassInfo& base) {
      return info && info->InheritsFrom(base) ? static_cast<TComponent*>(CreateByName(class_name, base, &chart_))
                                              : nullptr;
    };
    if (auto* series = dynamic_cast<TChartSeries*>(parent); series && !series->GetFunction()) {
      series->SetFunction(static_cast<TPlotFunction*>(make(TPlotFunction::Info())));
      return series->GetFunction();
    }
    if (parent != &chart_) return nullptr;
    if (TComponent* series = make(TChartSeries::Info())) {
      chart_.AddSeries(static_cast<TChartSeries*>(series));
      return series;
    }
    TComponent* tool = make(TPlotCustomTool::Info());
    if (tool) chart_.Tools().Add(static_cast<TPlotCustomTool*>(tool));
    return tool;
  }

  void ReadChildren(TComponent* parent, int depth) {
    for (std::string class_name = ShortText(); !class_name.empty(); class_name = ShortText()) {
      if (depth >= kMostDepth || ++children_ > kMostChildren) throw EReadError("Invalid stream format");
      const std::string name = ShortText();
      TComponent* child = MakeChild(class_name, parent);
      if (child) {
        ReadProperties(*child, on_error_);
        GiveName(*child, name);
      } else {
        ReadOther(class_name, parent);
      }
      ReadChildren(child, depth + 1);
    }
  }

  void ReadOther(const std::string& class_name, TComponent* parent) {
    if (class_name == TLabelPage::kClassName && parent == &chart_) return ReadProperties(labels_, {});
    TDataSourceLinks links;
    auto* series = class_name == TDataSourceLinks::kClassName ? dynamic_cast<TChartSeries*>(parent) : nullptr;
    const std::string message = "Class " + class_name + " not found";
    if (!series && parent && on_error_ && !on_error_(message)) throw EClassNotFound(message);
    ReadProperties(links, {});
    if (series && links.numbers.size() <= kMostChildren) links_.emplace_back(series, std::move(links.numbers));
  }

  // Series of different owners may have had the same name; the legend then keeps it as a title.
  static void GiveName(TComponent& component, const std::string& name) {
    try {
      component.SetName(name);
    } catch (const EComponentError&) {
      if (auto* series = dynamic_cast<TChartSeries*>(&component); series && series->GetTitle().empty())
        series->SetTitle(name);
    }
  }

  TCustomChart& chart_;
  TStream& stream_;
  const TChartReadError& on_error_;
  int children_ = 0;
  TLabelPage labels_;
  std::vector<std::pair<TChartSeries*, std::vector<std::int64_t>>> links_;
};

}  // namespace

void WriteChartComponents(TCustomChart& chart, TStream& stream) { ComponentWriter(stream).WriteChart(chart); }

CodePage ReadChartComponents(TCustomChart& empty_chart, TStream& stream, const TChartReadError& on_error) {
  RegisterChartClasses();
  try {
    return ComponentReader(empty_chart, stream, on_error).ReadChart();
  } catch (const EStreamError& error) {
    throw EReadError("The *.qbx file is damaged: " + error.Message());
  }
}

}  // namespace quillbox::chart
