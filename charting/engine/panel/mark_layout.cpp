#include "charting/engine/panel/mark_layout.h"

#include <deque>
#include <span>
#include <unordered_map>

#include "charting/engine/panel/occupancy.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

using Freedom = TChartSeries::MarkAnchor::Freedom;
constexpr int kDirections = 8, kMarksOutward = 3;
constexpr double kDotRadius = 2, kLeastAir = 2;

struct Mark {
  TChartSeries* series;
  const TextStyle* style;
  const Rect* bounds;
  int index;
  size_t slot;  // in the list of places
  TChartSeries::MarkAnchor anchor;
  std::string text;
  Size size;
  LabelPlace place;
  Rect rect;
  bool custom = false;
  bool dotted = false;  // the layout has given its point a dot

  bool StandsOnPoint() const { return anchor.outward == Point(); }
  void GiveDot() {
    dotted = true;
    anchor.outward = {0, -1};
    anchor.clearance = kDotRadius;
  }
  double OutwardStep() const { return size.height + 1; }
  double ArrowLength() const { return dotted ? kLeastAir : series->Marks().GetArrowLength(); }
  void Put(const Rect& at) {
    place = {at.Centre() - anchor.point, true, false};
    rect = at;
  }
};

// The ways from a point to the places of its mark: first the one that the series asks for, then its
// opposite, the sides and the corners.
class Compass {
 public:
  struct Way {
    Point unit;
    Point to_centre;  // from the mark's edge, in its widths and heights
  };

  const Way& Turned(Point first, int turn) {
    static constexpr Point kTurns[kDirections] = {{1, 0}, {-1, 0}, {0, 1},  {0, -1},
                                                  {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
    for (int i = 0; i < kDirections && first != first_; ++i) {
      const Point way = (first * kTurns[i].x + first.Across() * kTurns[i].y).Unit();
      ways_[i] = {way, {Beside(way.x), Beside(way.y)}};
    }
    first_ = first;
    return ways_[turn];
  }

 private:
  // On a slanted way a mark soon stands beside its point, so that those around a pie make room for each other.
  static double Beside(double way) { return std::clamp(1.5 * way, -0.5, 0.5); }
  Point first_;  // the same for nearly all marks
  Way ways_[kDirections];
};

// Where a mark can go without a search: around its point, or ever farther outwards.
Rect RectAt(const Mark& mark, int place, Compass& compass) {
  const TChartSeries::MarkAnchor& anchor = mark.anchor;
  if (mark.StandsOnPoint()) return Rect::Around(anchor.point, mark.size).MovedInto(*mark.bounds);
  const bool around = anchor.freedom == Freedom::AllAround;
  const Compass::Way& way = compass.Turned(anchor.outward, around ? place : 0);
  const double gap = anchor.clearance + mark.ArrowLength() + (around ? 0 : place * mark.OutwardStep());
  const Point to_centre(way.to_centre.x * mark.size.width, way.to_centre.y * mark.size.height);
  return Rect::Around(anchor.point + way.unit * gap + to_centre, mark.size).MovedInto(*mark.bounds);
}

int PlacesOf(const Mark& mark) {
  if (mark.StandsOnPoint() || mark.anchor.freedom == Freedom::None) return 1;
  if (mark.anchor.freedom == Freedom::AllAround) return kDirections;
  // As far as some marks reach, one behind the other: those of bars that lie are longer than high.
  const Point way = mark.anchor.outward.Unit();
  const double length = std::abs(way.x) * mark.size.width + std::abs(way.y) * mark.size.height;
  return 1 + static_cast<int>(std::ceil(kMarksOutward * length / mark.OutwardStep()));
}

std::optional<Rect> FreeRect(const Mark& mark, const Occupancy& taken, Compass& compass) {
  for (int place = 0; place < PlacesOf(mark); ++place)
    if (const Rect rect = RectAt(mark, place, compass); taken.IsFree(rect)) return rect;
  return std::nullopt;
}

Rect RectThatCoversLeast(const Mark& mark, const Occupancy& taken, Compass& compass) {
  Rect best;
  int least = std::numeric_limits<int>::max();
  for (int place = 0; place < PlacesOf(mark); ++place) {
    const Rect rect = RectAt(mark, place, compass);
    if (const int covered = taken.TakenIn(rect); covered < least) std::tie(best, least) = std::pair(rect, covered);
  }
  return best;
}

// What the sign of a point covers.
void TakeSign(const Mark& mark, Occupancy& taken) {
  const double covered = 2 * mark.anchor.clearance - 2;
  if (covered > 0) taken.Take(Rect::Around(mark.anchor.point, {covered, covered}));
}

// False, and nothing is done, when they would cover each other or what is taken.
bool PutOnPoints(const std::vector<Mark*>& marks, Occupancy& taken) {
  Occupancy with_marks = taken;
  Compass compass;
  for (Mark* mark : marks) {
    const Rect rect = RectAt(*mark, 0, compass);
    if (!with_marks.IsFree(rect)) return false;
    with_marks.Take(rect);
    mark->Put(rect);
  }
  taken = std::move(with_marks);
  return true;
}

// Marks that must be shown but have no room together: wherever they stand, they cover each other.
void PutCrowd(std::span<Mark*> marks, Occupancy& taken) {
  for (const Mark* mark : marks) TakeSign(*mark, taken);
  Compass compass;
  for (Mark* mark : marks) {
    const Rect rect = FreeRect(*mark, taken, compass).value_or(RectAt(*mark, 0, compass));
    mark->Put(rect);
    taken.Take(rect);
  }
}

void PutBeside(std::span<Mark*> marks, const Occupancy& taken, LabelSearch& search) {
  std::vector<LabelledPoint> points;
  Compass compass;
  for (const Mark* mark : marks) {
    const TSeriesMarks& settings = mark->series->Marks();
    LabelledPoint& point = points.emplace_back();
    point.point = mark->anchor.point;
    point.clearance = mark->anchor.clearance;
    point.label = mark->size;
    point.bounds = *mark->bounds;
    point.has_arrow = settings.Arrow().ToStroke().Visible();
    point.air = point.has_arrow ? std::max(kLeastAir, mark->ArrowLength()) : kLeastAir;
    if (!mark->dotted) point.wanted = RectAt(*mark, 0, compass).Centre() - mark->anchor.point;
    point.may_be_left_out = settings.GetSkipCrowded();
    point.comes_first = settings.GetComeFirst();
  }
  const std::vector<LabelPlace>& places = search.Places(points, taken);
  for (size_t i = 0; i < marks.size(); ++i) marks[i]->place = places[i];
}

void PutAround(std::vector<Mark*>& marks, const Rect& whole, Occupancy& taken, LabelSearch& search) {
  const auto others = std::stable_partition(
      marks.begin(), marks.end(), [](const Mark* mark) { return !mark->series->Marks().GetSkipCrowded(); });
  const std::span must_be_shown(marks.begin(), others), may_be_left_out(others, marks.end());
  double needed = 0;
  for (const Mark* mark : must_be_shown) needed += mark->size.width * mark->size.height;
  if (needed < whole.Width() * whole.Height()) return PutBeside(marks, taken, search);
  PutCrowd(must_be_shown, taken);
  PutBeside(may_be_left_out, taken, search);
}

// True when the points get dots, since not all marks have room on them.
bool Arrange(std::vector<Mark>& marks, const Rect& whole, const std::vector<Rect>& texts, LabelSearch& search) {
  Occupancy taken(whole);
  for (const Rect& text : texts)
    if (!text.Empty()) taken.Take(text);
  std::vector<Mark*> on_points, around;
  for (Mark& mark : marks) {
    if (mark.custom)
      taken.Take(mark.rect);
    else if (mark.anchor.freedom == Freedom::AllAround)
      (mark.StandsOnPoint() ? on_points : around).push_back(&mark);
  }
  Compass compass;
  for (Mark& mark : marks) {
    if (mark.custom || mark.anchor.freedom == Freedom::AllAround) continue;
    const std::optional<Rect> free = FreeRect(mark, taken, compass);
    if (!free && mark.series->Marks().GetSkipCrowded()) continue;
    mark.Put(free ? *free : RectThatCoversLeast(mark, taken, compass));
    taken.Take(mark.rect);
  }
  const bool dotted = !PutOnPoints(on_points, taken);
  if (dotted) {
    for (Mark* mark : on_points) mark->GiveDot();
    around.insert(around.end(), on_points.begin(), on_points.end());
  }
  PutAround(around, whole, taken, search);
  return dotted;
}

// Points that stand in another order by now are found by their texts. False: they are others.
bool TakeKeptPlaces(std::vector<Mark>& marks, const std::vector<KeptPlace>& kept) {
  std::unordered_map<std::string_view, LabelPlace> by_text;
  for (Mark& mark : marks) {
    const KeptPlace& same = kept[mark.slot];
    if (same.text.empty() || same.text == mark.text) {
      mark.place = same.place;
      continue;
    }
    if (by_text.empty())
      for (const KeptPlace& one : kept) by_text.emplace(one.text, one.place);
    const auto found = by_text.find(mark.text);
    if (found == by_text.end()) return false;
    mark.place = found->second;
  }
  return true;
}

void TakeCustomPlace(Mark& mark) {
  const TSeriesMarkPosition* position = mark.series->Marks().Positions().GetPosition(mark.index);
  if (!position || !position->custom) return;
  const Point from(position->arrow_from.x, position->arrow_from.y),
      corner(position->left_top.x, position->left_top.y);
  if (!position->keep_arrow_start) mark.anchor.point = from;
  mark.rect = Rect::At(corner - from + mark.anchor.point, mark.size);
  mark.custom = true;
}

void DrawDot(Painter& painter, const Mark& mark) {
  painter.Ellipse(Rect::Around(mark.anchor.point, {2 * kDotRadius, 2 * kDotRadius}), mark.style->color, {});
}

void DrawArrow(Painter& painter, const Mark& mark) {
  // Without a line a distant mark would mislead, even where arrows are off.
  const Stroke arrow = mark.series->Marks().Arrow().ToStroke();
  if (!arrow.Visible() && !mark.place.distant) return;
  const Point from = mark.anchor.point, to = mark.rect.Nearest(from);
  if ((to - from).Length() <= mark.anchor.clearance) return;
  painter.Line(from + (to - from).Unit() * mark.anchor.clearance, to, arrow.Visible() ? arrow : Stroke{clMedGray});
}

void DrawMark(Painter& painter, const Mark& mark) {
  const TSeriesMarks& marks = mark.series->Marks();
  const Point centre = mark.rect.Centre();
  if (marks.GetAngle() % 90 == 0) {
    marks.DrawFrame(painter, mark.rect);
  } else if (!marks.GetTransparent()) {
    const Point along = OnEllipse({}, {1, 1}, marks.GetAngle());
    std::vector<Point> corners = Rect::Around({}, marks.SizeAround(mark.style->Measure(mark.text))).Corners();
    for (Point& p : corners) p = centre + along * p.x + along.Across() * p.y;
    painter.Polygon(corners, marks.Gradient().Or(marks.Brush().ToFill(marks.GetColor())),
                    marks.Frame().ToStroke(kFrameColor));
  }
  painter.Text(*mark.style, mark.text, centre, marks.GetAngle());
}

void NotePosition(const Mark& mark) {
  TSeriesMarksPositions& positions = mark.series->Marks().Positions();
  const TSeriesMarkPosition* old = positions.GetPosition(mark.index);
  const TRect rect = ToPixels(mark.rect);
  positions.SetPosition(mark.index, {ToPixel(mark.anchor.point), old && old->keep_arrow_start,
                                     ToPixel(mark.rect.Nearest(mark.anchor.point)), mark.custom, rect.Height(),
                                     rect.TopLeft(), rect.Width()});
}

}  // namespace

void MarkLayout::Draw(Stage& stage, const std::vector<TChartSeries*>& all, const Rect& whole,
                      const Options& options) {
  const Rect plot = BoundsOf(stage.view.Outline());
  const Rect inside = whole.Grown(-kLeastAir);  // where frames are seen whole
  std::deque<TextStyle> styles;
  std::vector<Mark> marks;
  size_t slots = 0;
  for (TChartSeries* series : all) {
    TSeriesMarks& settings = series->Marks();
    if (!settings.GetVisible()) continue;
    if (options.note_positions) settings.Positions().ForgetAutomatic();
    const TextStyle& style = styles.emplace_back(settings.Font().ToStyle(stage.view.TextScale()));
    marks.reserve(marks.size() + series->GetCount() / settings.GetDrawEvery());
    const Rect& bounds = settings.GetClip() ? plot : inside;
    for (int i = series->FirstOnPage(), end = series->EndOnPage(); i < end; ++i) {
      if (i % settings.GetDrawEvery() != 0 || !series->IsDrawn(i)) continue;
      const auto anchor = series->AnchorOf(i, stage.view);
      if (!anchor || !bounds.Grown(1).Contains(anchor->point)) continue;
      std::string text = series->MarkText(i);
      if (text.find_first_not_of(' ') == std::string::npos) continue;
      const Size size = settings.SizeAround(style.Measure(text)).Turned(settings.GetAngle());
      TakeCustomPlace(
          marks.emplace_back(Mark{series, &style, &bounds, i, slots + i, *anchor, std::move(text), size, {}, {}}));
    }
    slots += series->GetCount();
  }

  if (options.hold_places && kept_.size() == slots && TakeKeptPlaces(marks, kept_)) {
    for (Mark& mark : marks)
      if (dotted_ && mark.StandsOnPoint() && mark.anchor.freedom == Freedom::AllAround) mark.GiveDot();
  } else {
    dotted_ = Arrange(marks, whole, options.taken, search_);
    kept_.assign(slots, {});
    for (const Mark& mark : marks) kept_[mark.slot] = {mark.text, mark.place};
  }
  for (const Mark& mark : marks)
    if (mark.dotted) DrawDot(stage.painter, mark);
  left_out_.clear();
  std::erase_if(marks, [this](const Mark& mark) {
    const bool hidden = !mark.custom && !mark.place.shown;
    if (hidden) ++left_out_[mark.series];
    return hidden;
  });
  for (Mark& mark : marks)
    if (!mark.custom)
      mark.rect = Rect::Around(mark.anchor.point + mark.place.offset, mark.size).MovedInto(*mark.bounds);
  for (const Mark& mark : marks) DrawArrow(stage.painter, mark);
  for (const Mark& mark : marks) {
    DrawMark(stage.painter, mark);
    if (options.note_positions) NotePosition(mark);
  }
}

}  // namespace quillbox::chart
