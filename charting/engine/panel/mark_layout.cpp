#include "charting/engine/panel/mark_layout.h"

#include <bit>
#include <deque>

#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

using Freedom = TChartSeries::MarkAnchor::Freedom;
constexpr int kDirections = 8, kRings = 3, kOutwardSteps = 4;
constexpr int kNoPlace = 255;

// Which parts of the picture are taken: one bit for a square of some pixels.
class Occupancy {
 public:
  explicit Occupancy(const Rect& area)
      : area_(area),
        cells_per_pixel_(1 / std::max({2.0, area.Width() / kMostCells, area.Height() / kMostCells})),
        rows_(static_cast<int>(area.Height() * cells_per_pixel_) + 1),
        words_(static_cast<int>(area.Width() * cells_per_pixel_) / kBits + 1),
        bits_(static_cast<size_t>(rows_) * words_) {}

  void Take(const Rect& rect) {
    Visit(rect, 1, [](std::uint64_t& word, std::uint64_t mask) {
      word |= mask;
      return true;
    });
  }

  bool IsFree(const Rect& rect) {
    return Visit(rect, 2, [](std::uint64_t& word, std::uint64_t mask) { return (word & mask) == 0; });
  }

  int TakenIn(const Rect& rect) {
    int taken = 0;
    Visit(rect, 3, [&taken](std::uint64_t& word, std::uint64_t mask) {
      taken += std::popcount(word & mask);
      return true;
    });
    return taken;
  }

  // So full far around that a search is hopeless.
  bool IsCrowdedAround(Point p, Size mark) {
    constexpr double kWidths = 2.5, kHeights = 7;
    constexpr int kRowStep = 6, kFullPercent = 72;
    int taken = 0, all = 0;
    Visit(Rect::Around(p, {mark.width * kWidths, mark.height * kHeights}), kRowStep,
          [&](std::uint64_t& word, std::uint64_t mask) {
            taken += std::popcount(word & mask);
            all += std::popcount(mask);
            return true;
          });
    return 100 * taken > kFullPercent * all;
  }

 private:
  static constexpr int kBits = 64;
  static constexpr double kMostCells = 2000;

  // False when `work` has stopped it.
  template <class Work>
  bool Visit(const Rect& rect, int row_step, const Work& work) {
    const auto cell = [this](double offset, int count) {
      return std::clamp(static_cast<int>(Bounded(offset) * cells_per_pixel_), 0, count - 1);
    };
    const int left = cell(rect.left - area_.left, words_ * kBits),
              right = cell(rect.right - area_.left, words_ * kBits);
    const int top = cell(rect.top + 1 - area_.top, rows_), bottom = cell(rect.bottom - 1 - area_.top, rows_);
    for (int word = left / kBits; word <= right / kBits; ++word) {
      const int first = std::max(left - word * kBits, 0), last = std::min(right - word * kBits, kBits - 1);
      const std::uint64_t mask = (~std::uint64_t{0} << first) & (~std::uint64_t{0} >> (kBits - 1 - last));
      for (int row = top; row < bottom + row_step; row += row_step)
        if (!work(bits_[static_cast<size_t>(std::min(row, bottom)) * words_ + word], mask)) return false;
    }
    return true;
  }

  Rect area_;
  double cells_per_pixel_;
  int rows_, words_;
  std::vector<std::uint64_t> bits_;
};

struct Mark {
  TChartSeries* series;
  const TextStyle* style;
  const Rect* bounds;
  int index;
  size_t slot;  // in the list of places
  TChartSeries::MarkAnchor anchor;
  std::string text;
  Size size;
  Rect rect;
  bool custom = false, far = false;
};

int PlaceCount(const Mark& mark) {
  switch (mark.anchor.freedom) {
    case Freedom::None: return 1;
    case Freedom::Outward: return kOutwardSteps;
    default: return kDirections * kRings;
  }
}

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
      const Point way = first * kTurns[i].x + first.Across() * kTurns[i].y;
      ways_[i] = {way.Unit(), way * (0.5 / std::max(std::abs(way.x), std::abs(way.y)))};
    }
    first_ = first;
    return ways_[turn];
  }

 private:
  Point first_;  // the same for nearly all marks
  Way ways_[kDirections];
};

// After the places right around the point come the same again, in rings farther out.
Rect RectAt(const Mark& mark, int place, Compass& compass) {
  const TChartSeries::MarkAnchor& anchor = mark.anchor;
  const bool centred = anchor.outward == Point();
  if (centred && place == 0) return Rect::Around(anchor.point, mark.size).MovedInto(*mark.bounds);
  if (centred) --place;
  const bool around = anchor.freedom == Freedom::AllAround;
  const Compass::Way& way =
      compass.Turned(centred ? Point(0, -1) : anchor.outward, around ? place % kDirections : 0);
  const int ring = around ? place / kDirections : place;
  const double gap =
      (centred ? 0 : anchor.clearance + mark.series->Marks().GetArrowLength()) + ring * (mark.size.height + 1);
  const Point to_centre(way.to_centre.x * mark.size.width, way.to_centre.y * mark.size.height);
  return Rect::Around(anchor.point + way.unit * gap + to_centre, mark.size).MovedInto(*mark.bounds);
}

// The middle of a centred text tells where its point is, so a long one rather stands farther above or below
// than half its width beside it.
bool IsLongCentred(const Mark& mark) {
  constexpr double kHeights = 7;
  return mark.anchor.outward == Point() && mark.anchor.freedom == Freedom::AllAround &&
         mark.size.width > kHeights * mark.size.height;
}
bool StandsAside(int place) { return place > 0 && (place - 1) % kDirections > 1; }

int FreePlace(const Mark& mark, Occupancy& occupancy, Compass& compass) {
  for (int place = 0; place < std::min(PlaceCount(mark), kDirections); ++place)
    if (occupancy.IsFree(RectAt(mark, place, compass))) return place;
  return kNoPlace;
}

int BestPlace(const Mark& mark, Occupancy& occupancy, Compass& compass) {
  if (mark.series->Marks().GetSkipCrowded()) return FreePlace(mark, occupancy, compass);
  if (mark.anchor.freedom == Freedom::AllAround && occupancy.IsCrowdedAround(mark.anchor.point, mark.size))
    return 0;
  const bool long_centred = IsLongCentred(mark);
  for (const bool aside : {false, true})
    for (int place = 0; place < PlaceCount(mark); ++place)
      if ((long_centred && StandsAside(place)) == aside && occupancy.IsFree(RectAt(mark, place, compass)))
        return place;
  // Where nothing is free, a mark rather stays near its point.
  int best = 0, least = std::numeric_limits<int>::max();
  for (int place = 0; place < std::min(PlaceCount(mark), kDirections / 2); ++place)
    if (const int taken = occupancy.TakenIn(RectAt(mark, place, compass)); taken < least)
      std::tie(best, least) = std::pair(place, taken);
  return best;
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

void DrawArrow(Painter& painter, const Mark& mark) {
  // A mark that had to move far gets a faint line even where arrows are off: else it would mislead.
  const Stroke arrow = mark.series->Marks().Arrow().ToStroke();
  if (!arrow.Visible() && !mark.far) return;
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

void MarkLayout::Draw(Stage& stage, const std::vector<TChartSeries*>& all, const Rect& whole, Options options) {
  const Rect plot = BoundsOf(stage.view.Outline());
  std::deque<TextStyle> styles;
  std::vector<Mark> marks;
  size_t slots = 0;
  for (TChartSeries* series : all) {
    TSeriesMarks& settings = series->Marks();
    if (!settings.GetVisible()) continue;
    if (options.note_positions) settings.Positions().ForgetAutomatic();
    const TextStyle& style = styles.emplace_back(settings.Font().ToStyle(stage.view.TextScale()));
    marks.reserve(marks.size() + series->GetCount() / settings.GetDrawEvery());
    const Rect& bounds = settings.GetClip() ? plot : whole;
    for (int i = series->FirstOnPage(), end = series->EndOnPage(); i < end; ++i) {
      if (i % settings.GetDrawEvery() != 0 || !series->IsDrawn(i)) continue;
      const auto anchor = series->AnchorOf(i, stage.view);
      if (!anchor || !bounds.Grown(1).Contains(anchor->point)) continue;
      std::string text = series->MarkText(i);
      if (text.find_first_not_of(' ') == std::string::npos) continue;
      const Size size = settings.SizeAround(style.Measure(text)).Turned(settings.GetAngle());
      TakeCustomPlace(
          marks.emplace_back(Mark{series, &style, &bounds, i, slots + i, *anchor, std::move(text), size, {}}));
    }
    slots += series->GetCount();
  }
  if (marks.empty()) return;
  // Those that may be left out take the room that the others leave.
  std::stable_partition(marks.begin(), marks.end(),
                        [](const Mark& mark) { return !mark.series->Marks().GetSkipCrowded(); });

  const bool hold = options.hold_places && places_.size() == slots;
  if (!hold) places_.assign(slots, 0);
  Compass compass;
  Occupancy occupancy(hold ? Rect() : whole);
  for (const Mark& mark : marks) {
    if (mark.custom) occupancy.Take(mark.rect);
    const double covered = 2 * mark.anchor.clearance - 2;
    if (covered > 0) occupancy.Take(Rect::Around(mark.anchor.point, {covered, covered}));
  }
  for (Mark& mark : marks) {
    if (mark.custom) continue;
    if (!hold) places_[mark.slot] = static_cast<unsigned char>(BestPlace(mark, occupancy, compass));
    if (places_[mark.slot] == kNoPlace) continue;
    mark.rect = RectAt(mark, places_[mark.slot], compass);
    mark.far = places_[mark.slot] >= kDirections + (mark.anchor.outward == Point() ? 1 : 0);
    occupancy.Take(mark.rect);
  }
  std::erase_if(marks, [this](const Mark& mark) { return places_[mark.slot] == kNoPlace; });
  for (const Mark& mark : marks) DrawArrow(stage.painter, mark);
  for (const Mark& mark : marks) {
    DrawMark(stage.painter, mark);
    if (options.note_positions) NotePosition(mark);
  }
}

}  // namespace quillbox::chart
