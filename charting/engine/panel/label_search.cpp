#include "charting/engine/panel/label_search.h"

#include <limits>
#include <map>
#include <span>

#include "charting/engine/panel/label_index.h"
#include "platform/base/numbers.h"

namespace quillbox::chart {
namespace {

// What makes a place worse.
constexpr double kCovers = 200, kIsLeftOut = 110, kCrosses = 80, kCoversSign = 40, kCrossesSign = 15,
                 kLooksLikeAnothers = 20, kRunsOn = 10, kOnlyLineTells = 10, kOtherIsNearerToMiddle = 4,
                 kHeightAway = 2, kNotWanted = 0.5, kTurned = 0.1;
constexpr double kFirst = 10;     // times as bad, where it is done to a label that comes first
constexpr double kSamePlace = 2;  // pixels between points that nobody can tell apart

struct Place {
  Rect rect;
  Point line_end;
  bool shown = false, distant = false;
  double cost = 0;             // without regard to the other labels
  LabelsByStrip::Reach reach;  // of the label and its line
};

double FirmnessOf(const LabelledPoint& label) { return label.comes_first ? kFirst : 1; }

bool Crosses(Point from, Point to, const Rect& rect) {
  const Point way = to - from;
  return std::min(from.x, to.x) < rect.right && rect.left < std::max(from.x, to.x) &&
         std::min(from.y, to.y) < rect.bottom && rect.top < std::max(from.y, to.y) &&
         2 * std::abs(Turn(way, rect.Centre() - from)) <
             std::abs(way.x) * rect.Height() + std::abs(way.y) * rect.Width();
}

bool Cross(Point a, Point b, Point c, Point d) {
  return Turn(b - a, c - a) * Turn(b - a, d - a) < 0 && Turn(d - c, a - c) * Turn(d - c, b - c) < 0;
}

Rect Joined(const Rect& a, const Rect& b) {
  return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
          std::max(a.bottom, b.bottom)};
}

double Square(Point way) { return way.x * way.x + way.y * way.y; }

class Search {
 public:
  Search(const std::vector<LabelledPoint>& points, const Occupancy& taken)
      : points_(points),
        taken_(taken),
        points_by_square_(AreaOf(points), points),
        labels_by_strip_(AreaOf(points), points.size()) {
    for (const LabelledPoint& point : points) places_.push_back(PlacesOf(point));
    for (const std::vector<Place>& places : places_) {
      // At first nothing is shown that may be left out.
      const auto hidden = std::ranges::find(places, false, &Place::shown);
      chosen_.push_back(hidden == places.end() ? &places[0] : &*hidden);
      labels_by_strip_.Flip(chosen_.size() - 1, chosen_.back()->reach);
    }
  }

  std::vector<LabelPlace> Run();

 private:
  static Rect AreaOf(const std::vector<LabelledPoint>& points) {
    Rect area = points[0].bounds;
    for (const LabelledPoint& point : points) area = Joined(area, point.bounds);
    return area;
  }
  std::vector<Place> PlacesOf(const LabelledPoint& own) const;
  Place PlaceAt(const LabelledPoint& own, Point offset) const;
  void Rate(const LabelledPoint& own, Place& place, bool wanted) const;
  double Conflict(size_t index, const Place& place, size_t with) const;
  double Conflicts(size_t index, const Place& place, double limit = std::numeric_limits<double>::max()) const;
  void Choose(size_t index, const Place& place);
  void Anneal(const std::vector<size_t>& labels, int most_steps);
  void Settle(const std::vector<size_t>& labels);

  const std::vector<LabelledPoint>& points_;
  const Occupancy& taken_;
  std::vector<std::vector<Place>> places_;  // of each label, the best first
  std::vector<const Place*> chosen_;
  PointsBySquare points_by_square_;
  LabelsByStrip labels_by_strip_;
};

std::vector<Place> Search::PlacesOf(const LabelledPoint& own) const {
  constexpr int kWays = 16;
  constexpr double kRings[] = {0, 0.4, 0.8, 1.3, 1.9, 2.6, 3.5, 4.5, 5.5, 6.5, 8, 10, 12.5};  // heights away
  // The more labels there are, the less room is to be found farther away.
  constexpr size_t kMostPlaces = 40'000;
  const size_t rings = std::clamp<size_t>(kMostPlaces / kWays / points_.size(), 1, std::size(kRings));
  std::vector<Place> places;
  places.reserve(rings * kWays + 2);
  if (own.wanted) Rate(own, places.emplace_back(PlaceAt(own, *own.wanted)), true);
  for (int way = 0; way < kWays; ++way) {
    const Point unit = OnEllipse({}, {1, 1}, 360.0 * way / kWays);
    const Point edge = unit * (0.5 / std::max(std::abs(unit.x), std::abs(unit.y)));
    const Point to_middle(edge.x * own.label.width, edge.y * own.label.height);
    for (const double ring : std::span(kRings).first(rings)) {
      const double gap = own.clearance + own.air + ring * own.label.height;
      Place& place = places.emplace_back(PlaceAt(own, to_middle + unit * gap));
      place.cost = kTurned * std::min(way, kWays - way);
      Rate(own, place, false);
    }
  }
  if (own.may_be_left_out) places.emplace_back().cost = kIsLeftOut * FirmnessOf(own);
  std::stable_sort(places.begin(), places.end(), [](const Place& a, const Place& b) { return a.cost < b.cost; });
  return places;
}

Place Search::PlaceAt(const LabelledPoint& own, Point offset) const {
  const Rect rect = Rect::Around(own.point + offset, own.label).MovedInto(own.bounds);
  return {rect, rect.Nearest(own.point), true, false, 0, {}};
}

void Search::Rate(const LabelledPoint& own, Place& place, bool wanted) const {
  constexpr double kDistantFrom = 0.75, kLineIsSeenFrom = 0.3, kClearLead = 0.5, kLeastLead = 0.15;  // in heights
  const Point middle = place.rect.Centre();
  const double own_distance = ReadingDistance(place.rect, own), from_middle = (middle - own.point).Length();
  double nearest = std::numeric_limits<double>::max(), nearest_to_middle = nearest;
  const auto rate = [&](const LabelledPoint& other) {
    if (Square(place.rect.Nearest(other.point) - other.point) < Square({other.clearance + 0.5, 0}))
      place.cost += kCoversSign;
    if (Square(other.point - own.point) <= Square({kSamePlace, 0})) return;
    nearest = std::min(nearest, ReadingDistance(place.rect, other));
    nearest_to_middle = std::min(nearest_to_middle, Square(other.point - middle));
  };
  // No point farther away could be taken for its own.
  const double near = own_distance + kClearLead * own.label.height + own.clearance;
  points_by_square_.VisitNear(
      Joined(place.rect.Grown(2 * near, near), Rect::Around(middle, {2 * from_middle, 2 * from_middle})), rate);
  const double heights_away = ((place.line_end - own.point).Length() - own.clearance) / own.label.height;
  const double lead = (nearest - own_distance) / own.label.height;  // over the other points
  const bool other_is_nearer_to_middle = nearest_to_middle < Square(middle - own.point);
  if (!own.has_arrow) {
    const bool line_is_seen = heights_away >= kLineIsSeenFrom;
    const double doubt = std::clamp(1 - lead / kClearLead, 0.0, 1.0);
    place.cost += doubt * (line_is_seen ? kOnlyLineTells : kLooksLikeAnothers);
    if (other_is_nearer_to_middle && !line_is_seen) place.cost += kOtherIsNearerToMiddle;
  }
  if (!wanted) place.cost += kHeightAway * heights_away + (own.wanted ? kNotWanted : 0);
  if (!taken_.IsFree(place.rect)) place.cost += kCovers * FirmnessOf(own);

  place.distant = lead < kLeastLead || other_is_nearer_to_middle || (!wanted && heights_away > kDistantFrom);
  if (place.distant)
    points_by_square_.VisitNear(Rect::Between(own.point, place.line_end), [&](const LabelledPoint& other) {
      const double width = 2 * other.clearance + 2;
      if (Square(other.point - own.point) > Square({kSamePlace, 0}) &&
          Crosses(own.point, place.line_end, Rect::Around(other.point, {width, width})))
        place.cost += kCrossesSign;
    });
  const Rect reach = WithBlanks(place.rect);
  place.reach =
      labels_by_strip_.ReachOf(place.distant ? Joined(reach, Rect::Between(own.point, place.line_end)) : reach);
}

double Search::Conflict(size_t index, const Place& place, size_t with) const {
  const Place& other = *chosen_[with];
  const Point from = points_[index].point, other_from = points_[with].point;
  double cost = 0;
  if (ReadAsOne(place.rect, other.rect))
    cost = place.rect.Overlaps(other.rect)
               ? kCovers * std::min(FirmnessOf(points_[index]), FirmnessOf(points_[with]))
               : kRunsOn;
  if (place.distant && Crosses(from, place.line_end, other.rect)) cost += kCrosses * FirmnessOf(points_[with]);
  if (other.distant && Crosses(other_from, other.line_end, place.rect))
    cost += kCrosses * FirmnessOf(points_[index]);
  if (place.distant && other.distant && Cross(from, place.line_end, other_from, other.line_end)) cost += kCrosses;
  return cost;
}

// With the places that the others have now. It stops counting at `limit`.
double Search::Conflicts(size_t index, const Place& place, double limit) const {
  double cost = 0;
  labels_by_strip_.Visit(place.reach, [&](size_t other) {
    if (other != index) cost += Conflict(index, place, other);
    return cost < limit;
  });
  return cost;
}

void Search::Choose(size_t index, const Place& place) {
  labels_by_strip_.Flip(index, chosen_[index]->reach);
  labels_by_strip_.Flip(index, place.reach);
  chosen_[index] = &place;
}

// Simulated annealing: at first a label also takes a worse place, so that others find better ones.
void Search::Anneal(const std::vector<size_t>& labels, int most_steps) {
  constexpr int kStepsForEach = 8000;
  constexpr double kFirstHeat = 50, kLastHeat = 0.15;
  const int count = static_cast<int>(labels.size()), steps = std::min(kStepsForEach * count, most_steps);
  const double cooling = std::pow(kLastHeat / kFirstHeat, 1.0 / steps);
  RandomGenerator random(1);
  double heat = kFirstHeat;
  for (int step = 0; step < steps; ++step, heat *= cooling) {
    const size_t index = labels[random.Next(count)];
    const std::vector<Place>& places = places_[index];
    const double share = random.Next();  // the better places are tried more often
    const Place& place = places[static_cast<size_t>(share * share * static_cast<double>(places.size()))];
    const double bearable = -heat * std::log(1 - random.Next());
    const double limit = chosen_[index]->cost + Conflicts(index, *chosen_[index]) + bearable - place.cost;
    if (limit > 0 && Conflicts(index, place, limit) < limit) Choose(index, place);
  }
}

// Every label takes the best place that it finds, until none finds a better one.
void Search::Settle(const std::vector<size_t>& labels) {
  constexpr int kMostRounds = 20;
  constexpr double kLeastGain = 1e-6;
  bool moved = true;
  for (int round = 0; moved && round < kMostRounds; ++round) {
    moved = false;
    for (const size_t i : labels) {
      double least = chosen_[i]->cost + Conflicts(i, *chosen_[i]) - kLeastGain;
      for (const Place& place : places_[i]) {
        if (place.cost >= least) break;
        const double cost = place.cost + Conflicts(i, place, least - place.cost);
        if (cost >= least) continue;
        least = cost;
        Choose(i, place);
        moved = true;
      }
    }
  }
}

std::vector<LabelPlace> Search::Run() {
  // Those that come first, and then the others: so many at once that the earlier ones of a crowd find room.
  constexpr int kAtOnce = 192, kMostSteps = 300'000;
  std::map<int, std::vector<size_t>> turns;
  int crowd = 0;
  for (size_t i = 0; i < points_.size(); ++i)
    turns[points_[i].comes_first ? -1 : points_[i].may_be_left_out ? crowd++ / kAtOnce : 0].push_back(i);
  const int last_turn = std::max(turns.rbegin()->first, 0);
  for (const auto& [turn, labels] : turns) {
    Settle(labels);
    Anneal(labels, turn < 0 ? kMostSteps : kMostSteps / (last_turn + 1));
    Settle(labels);
  }
  std::vector<LabelPlace> result;
  for (size_t i = 0; i < points_.size(); ++i)
    result.push_back({chosen_[i]->rect.Centre() - points_[i].point, chosen_[i]->shown, chosen_[i]->distant});
  return result;
}

}  // namespace

double ReadingDistance(const Rect& label, const LabelledPoint& to) {
  constexpr double kAlongTheLine = 0.5;
  const Point way = label.Nearest(to.point) - to.point;
  return std::max(0.0, way.Length() - to.clearance) * (way.y == 0 ? kAlongTheLine : 1);
}

const std::vector<LabelPlace>& LabelSearch::Places(const std::vector<LabelledPoint>& points,
                                                   const Occupancy& taken) {
  if (points != points_ || taken != taken_) {
    places_ = points.empty() ? std::vector<LabelPlace>() : Search(points, taken).Run();
    points_ = points;
    taken_ = taken;
  }
  return places_;
}

}  // namespace quillbox::chart
