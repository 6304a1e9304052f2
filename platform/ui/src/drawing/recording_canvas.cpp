// The ordinary canvas on a device that keeps shapes in place of pixels.
#include "platform/ui/metafile/recorder.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/drawing/qt_paths.h"

namespace quillbox::metafile {
namespace {

constexpr int kPixelsPerInch = 96;

class RecordingEngine : public QPaintEngine {
 public:
  explicit RecordingEngine(Drawing& drawing) : QPaintEngine(AllFeatures), drawing_(drawing) {}
  bool begin(QPaintDevice*) override { return true; }
  bool end() override { return true; }
  Type type() const override { return User; }
  void updateState(const QPaintEngineState&) override {}

  void SetClip(ClipPaths clip) { clip_ = clip.empty() ? nullptr : std::make_shared<ClipPaths>(std::move(clip)); }
  void Add(std::variant<Shape, Text, Image> what) { drawing_.items.push_back({std::move(what), clip_}); }

  void drawPath(const QPainterPath& path) override { AddPath(path, state->brush()); }

  using QPaintEngine::drawPolygon;
  void drawPolygon(const QPointF* points, int count, PolygonDrawMode mode) override {
    QPainterPath path;
    path.addPolygon(QList<QPointF>(points, points + count));
    if (mode == PolylineMode) return AddPath(path, Qt::NoBrush);
    path.closeSubpath();
    path.setFillRule(mode == WindingMode ? Qt::WindingFill : Qt::OddEvenFill);
    AddPath(path, state->brush());
  }

  void drawPixmap(const QRectF& place, const QPixmap& pixmap, const QRectF& part) override {
    drawImage(place, pixmap.toImage(), part, Qt::AutoColor);
  }

  void drawImage(const QRectF& place, const QImage& image, const QRectF& part, Qt::ImageConversionFlags) override {
    AddImage(image.copy(part.toAlignedRect()), place, state->transform());
  }

 private:
  int Faded(int opacity) const { return qRound(opacity * state->opacity()); }

  void AddPath(const QPainterPath& path, const QBrush& brush) {
    Shape shape{FromQPath(state->transform().map(path)),
                {},
                FromQBrush(brush),
                state->renderHints().testFlag(QPainter::Antialiasing)};
    if (!shape.filling) AddPainted(shape.path, brush);
    if (shape.filling) shape.filling->opacity = Faded(shape.filling->opacity);
    if (shape.filling && (shape.filling->style == bsClear || shape.filling->opacity == 0)) shape.filling.reset();
    if (state->pen().style() != Qt::NoPen) {
      shape.outline = FromQPen(state->pen());
      shape.outline->width *= std::sqrt(std::abs(state->transform().determinant()));
      shape.outline->opacity = Faded(shape.outline->opacity);
    }
    if (shape.filling || shape.outline) Add(std::move(shape));
  }

  // Patterns and gradients are kept as a bitmap that is cut to the shape.
  void AddPainted(const TPath& path, QBrush brush) {
    const QRect area = (ToQRectF(path.Bounds()) & QRectF(0, 0, drawing_.width, drawing_.height)).toAlignedRect();
    if (area.isEmpty()) return;
    constexpr int kGradientSteps = 256;
    const QSize size = brush.gradient() ? area.size().boundedTo({kGradientSteps, kGradientSteps}) : area.size();
    QImage image(size, brush.isOpaque() ? QImage::Format_RGB32 : QImage::Format_ARGB32_Premultiplied);
    if (image.isNull()) return;
    image.fill(Qt::transparent);
    brush.setTransform(brush.transform() * state->transform());
    QPainter painter(&image);
    painter.setWindow(area);
    painter.fillRect(area, brush);
    painter.end();

    const std::shared_ptr<const ClipPaths> before = clip_;
    if (!path.IsRect()) {
      ClipPaths cut = before ? *before : ClipPaths();
      cut.push_back(std::make_shared<TPath>(path));
      SetClip(std::move(cut));
    }
    AddImage(image, area, {});
    clip_ = before;
  }

  void AddImage(const QImage& image, const QRectF& place, const QTransform& transform) {
    if (image.isNull()) return;
    auto pixels = std::make_shared<TBitmap>();
    SetQImage(*pixels, image);
    const auto corner = [&](const QPointF& p) { return FromQPointF(transform.map(p)); };
    Add(Image{std::move(pixels), corner(place.topLeft()), corner(place.topRight()), corner(place.bottomLeft()),
              FromComposition(state->compositionMode()), Faded(kOpaque)});
  }

  Drawing& drawing_;
  std::shared_ptr<const ClipPaths> clip_;
};

class RecordingDevice : public QPaintDevice {
 public:
  RecordingDevice(RecordingEngine& engine, QSize size) : engine_(engine), size_(size) {}
  QPaintEngine* paintEngine() const override { return &engine_; }

 protected:
  int metric(PaintDeviceMetric which) const override {
    switch (which) {
      case PdmWidth: return size_.width();
      case PdmHeight: return size_.height();
      case PdmWidthMM: return qRound(size_.width() * 25.4 / kPixelsPerInch);
      case PdmHeightMM: return qRound(size_.height() * 25.4 / kPixelsPerInch);
      case PdmNumColors: return INT_MAX;
      case PdmDepth: return 32;
      case PdmDevicePixelRatio: return 1;
      case PdmDevicePixelRatioScaled: return static_cast<int>(devicePixelRatioFScale());
      default: return kPixelsPerInch;
    }
  }

 private:
  RecordingEngine& engine_;
  QSize size_;
};

class RecordingCanvas : public PainterCanvas {
 public:
  RecordingCanvas(QPainter& painter, RecordingEngine& engine, QSize size)
      : PainterCanvas(painter, nullptr, kPixelsPerInch, kPixelsPerInch, false),
        engine_(engine),
        whole_(QRect({}, size)) {}
  bool IsRecording() const override { return true; }

 protected:
  void PutText(const Text& text) override { engine_.Add(text); }

  void SendClip(const Clip& clip) override {
    ClipPaths paths = clip.paths;
    if (clip.area != whole_) {
      auto area = std::make_shared<TPath>();
      for (const QRect& part : clip.area) area->AddRect(TRectF::Of(FromQRect(part)));
      paths.insert(paths.begin(), std::move(area));
    }
    engine_.SetClip(std::move(paths));
  }

 private:
  RecordingEngine& engine_;
  QRegion whole_;
};

}  // namespace

Drawing RecordDrawing(int width, int height, const std::function<void(TCanvas&)>& draw) {
  Drawing drawing{1.0 * width, 1.0 * height, {}};
  {
    RecordingEngine engine(drawing);
    RecordingDevice device(engine, {width, height});
    QPainter painter(&device);
    RecordingCanvas canvas(painter, engine, {width, height});
    draw(canvas);
  }
  return drawing;
}

}  // namespace quillbox::metafile
