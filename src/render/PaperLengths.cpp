#include "render/PaperLengths.h"

#include "render/PainterParts.h"
#include "render/ToldLengths.h"

#include <algorithm>
#include <numbers>

namespace vardel {

namespace {

constexpr double kGap = 2; // beside a number
constexpr double kClear = 3; // of a side and of its ends; what is nearer may belong to them
constexpr double kTick = 0.25; // half of it, in heights of the number
constexpr double kShortest = 2; // side that nobody asked for; a number would not tell which one it means
constexpr double kSmaller = 0.8; // numbers that have little room

// What is given up for a length without a free place, one after the other, and how bad each is
enum Concession {
    None,
    Inside, // of two equal sides of a cut-out one is enough; others stand inside their piece
    OverRules, // of two equal sides of a piece one is enough; numbers cover lines of other lengths
    OverEdges
};
constexpr Concession kConcessions[] = {None, Inside, OverRules, OverEdges};
constexpr int kCosts[] = {0, 1, 3, 10}, kLeftOut = 100;
static_assert(std::size(kCosts) == int(OverEdges) + 1);

// Spots for the number of a length, with its line so far from the side
struct Spots {
    double away; // in heights of the number
    double angle;
    bool areBetweenEnds; // of the line, which makes room for it
    std::vector<QPointF> centers; // as if the line lay on the side
};

QPointF directionOf(const QLineF &side)
{
    return unit(side.p2() - side.p1());
}

// On the line where it is long enough; beyond one of its ends or beside it where it is not, or when asked for
std::vector<Spots> spotsOf(
    const PaperLength &length, QSizeF size, QPointF outward, double away, bool hasOthers)
{
    const QLineF &side = length.side;
    const QPointF along = directionOf(side);
    const double height = size.height(), half = size.width() / 2 + kGap;
    std::vector<Spots> spots;
    if (side.length() * 0.8 >= 2 * half) {
        spots.push_back({away, readableAngle(along), true, {}});
        for (const double part : {length.position, 0.5, 0.35, 0.65, 0.2, 0.8})
            spots.back().centers.push_back(
                side.p1() + along * std::clamp(part * side.length(), half, side.length() - half));
    }
    if (!hasOthers && !spots.empty())
        return spots;
    const bool isSteep = std::abs(along.y()) > std::abs(along.x()); // the number is level then
    const double angle = isSteep ? 0 : readableAngle(along);
    const QPointF beyond = along * (isSteep ? height / 2 + kGap : half),
                  beside = outward * (isSteep ? half + height * kTick : height * 0.75);
    Spots behindEnds{away, angle, false, {}}, besideLine{std::max(away - 0.5, 0.), angle, false, {}};
    for (const double step : {0., 0.5, -0.5, 1.}) { // off other edges near by
        for (const QPointF end : {side.p2() + beyond, side.p1() - beyond})
            behindEnds.centers.push_back(end + outward * step * height);
        besideLine.centers.push_back(side.center() + beside + along * step * height);
    }
    if (isSteep)
        std::swap(behindEnds, besideLine);
    spots.push_back(std::move(behindEnds));
    spots.push_back(std::move(besideLine));
    return spots;
}

// The places of all lengths, as found in one order
class Arrangement
{
public:
    Arrangement(const PaperText &font, const PaperRoom &room)
        : room(room)
        , _font(font)
    {
    }

    bool place(const PaperLength &length, Concession concession) // whether it has its place, or needs none
    {
        if (length.outward.isNull())
            return findSpot(length, 0, concession, true);
        const QPointF middle = length.side.center();
        const bool isOfCutout
            = !room.isFree(PaperBox(middle - length.outward * kClear, {1, 1}), PaperRoom::Cutout);
        // Half a sink leaves a notch, whose outside is within it.
        const ToldLengths::Side told{middle, length.outward, length.text},
            acrossCutout{middle, isOfCutout ? length.outward : -length.outward, length.text};
        if (_ofStrips.isToldAcross(told))
            return true;
        if ((concession >= Inside && _ofCutouts.isToldAcross(acrossCutout))
            || (concession >= OverRules && _ofPieces.isToldAcross(told))) {
            cost += kCosts[concession];
            return true;
        }
        std::vector<double> ways{1}; // from the side, in heights of the number; below 0: inside
        if (concession < OverEdges)
            ways = isOfCutout ? std::vector{1., -1., 1.7, 2.4} : std::vector{1., 1.7, 2.4, 3.1};
        if (concession && isOfCutout)
            ways.insert(ways.begin(), {-1, 0.6});
        else if (concession)
            ways.insert(ways.end(), {0.6, -1});
        if (std::ranges::none_of(
                ways, [&](double way) { return findSpot(length, way, concession, isOfCutout && way < 0); }))
            return false;
        _ofStrips.add(told);
        _ofPieces.add(told);
        _ofCutouts.add(acrossCutout);
        return true;
    }

    PaperRoom room;
    std::vector<PlacedLength> placed;
    int cost = 0; // of all that is not as it should be

private:
    bool findSpot(const PaperLength &length, double way, Concession concession, bool isInCutout)
    {
        const QPointF along = directionOf(length.side), normal(-along.y(), along.x());
        const QPointF outward = length.outward.isNull() ? normal : length.outward * (way < 0 ? -1 : 1);
        for (const double scale : {1., kSmaller})
            for (const Spots &spots :
                 spotsOf(length, length.size * scale, outward, std::abs(way), scale < 1 && concession))
                if ((scale < 1 || spots.areBetweenEnds)
                    && take(length, spots, outward, scale, concession, isInCutout))
                    return true;
        return false;
    }

    bool take(
        const PaperLength &length, const Spots &spots, QPointF outward, double scale, Concession concession,
        bool isInCutout)
    {
        const QSizeF size = length.size * scale, digits(size.width(), size.height() * 0.7);
        const QPointF along = directionOf(length.side), away = outward * spots.away * size.height();
        const QLineF line = length.side.translated(away);
        const bool isApart = spots.away > 0;
        const int inItsWay = PaperRoom::Anything & ~(concession >= OverRules ? PaperRoom::Rule : 0)
            & ~(concession >= OverEdges ? PaperRoom::Edge : 0) & ~(isInCutout ? PaperRoom::Cutout : 0);
        const PaperBox number(away, isApart && !concession ? size : digits, spots.angle);
        const QPointF beside = length.side.center() + outward * kClear;
        const bool isGap = length.side.length() < kShortest; // between two edges, of which it tells
        const auto isFree = [&](QPointF center) { // and no edge parts the number from its side
            return room.isFree(number.movedBy(center), inItsWay)
                && (isGap || room.isFree(QLineF(beside, center + away), inItsWay & PaperRoom::Edge));
        };
        const auto isLineFree = [&] {
            const int uncrossed = (concession < OverRules ? PaperRoom::Edge | PaperRoom::Text : 0)
                | (isInCutout ? 0 : PaperRoom::Cutout);
            return room.isFree(QLineF(line.p1() + along * kClear, line.p2() - along * kClear), uncrossed)
                && !room.runsAlong(line, PaperRoom::Edge | PaperRoom::Rule);
        };
        const auto found = std::ranges::find_if(spots.centers, isFree);
        if (found == spots.centers.end() || (isApart && !isLineFree()))
            return false;

        const QPointF center = *found + away, tick = outward * size.height() * kTick;
        std::vector<QLineF> rules{
            {line.p1() - tick, line.p1() + tick}, {line.p2() - tick, line.p2() + tick}, line};
        if (spots.areBetweenEnds) {
            const QPointF half = along * (size.width() / 2 + kGap);
            rules.back().setP2(center - half);
            rules.emplace_back(center + half, line.p2());
        }
        for (const QLineF &rule : rules)
            room.take(rule, PaperRoom::Rule);
        room.take(PaperBox(center, size, spots.angle).corners, PaperRoom::Text);
        PaperText font = _font;
        font.size *= scale;
        placed.push_back({std::move(rules), font, length.text, center, digits, spots.angle});
        cost += kCosts[concession];
        return true;
    }

    const PaperText &_font;
    ToldLengths _ofStrips{24}, _ofPieces{200}, _ofCutouts{200};
};

} // namespace

double readableAngle(QPointF direction)
{
    constexpr double kPi = std::numbers::pi, kUpright = 0.05; // measured lines are never quite upright
    const double angle = std::remainder(std::atan2(direction.y(), direction.x()), kPi);
    return angle > kPi / 2 - kUpright ? angle - kPi : angle;
}

std::vector<PlacedLength> placeLengths(
    std::vector<PaperLength> lengths, const PaperText &font, PaperRoom &room)
{
    constexpr std::size_t kMany = 200; // on a crowded page another order would help little,
    constexpr std::size_t kFarTooMany = 1000; // and then only free places count
    constexpr int kOrders = 6;
    std::erase_if(lengths, [](const PaperLength &length) {
        return length.side.length() < kShortest && !(length.isAskedFor && length.side.length() > 0);
    });
    for (PaperLength &length : lengths)
        length.size = font.measure(length.text);
    const bool areTooMany = lengths.size() > kFarTooMany; // then the longest tell most
    std::ranges::stable_sort(lengths, {}, [areTooMany](const PaperLength &length) {
        return length.side.length() * (areTooMany ? -1 : 1); // short sides have the fewest places
    });
    std::optional<Arrangement> best;
    std::vector<PaperLength> first; // those that had no free place before
    for (int order = 0; order < kOrders; ++order) {
        Arrangement arranged(font, room);
        for (const PaperLength &length : first)
            if (std::ranges::none_of(
                    kConcessions, [&](Concession concession) { return arranged.place(length, concession); }))
                arranged.cost += kLeftOut;
        std::vector<PaperLength> left = lengths, late;
        for (const Concession concession : kConcessions) {
            std::erase_if(
                left, [&](const PaperLength &length) { return arranged.place(length, concession); });
            if (concession == None)
                late = left;
            if (areTooMany)
                break;
        }
        arranged.cost += kLeftOut * int(left.size());
        if (!best || arranged.cost < best->cost)
            best.emplace(std::move(arranged));
        if (late.empty() || best->cost == 0 || lengths.size() > kMany)
            break;
        std::erase_if(lengths, [&late](const PaperLength &length) {
            return std::ranges::find(late, length.side, &PaperLength::side) != late.end();
        });
        first.insert(first.begin(), late.begin(), late.end());
    }
    room = std::move(best->room);
    return std::move(best->placed);
}

double roomBeside(const PaperText &font, const QString &length)
{
    const QSizeF size = PaperText{font.size * kSmaller, font.weight}.measure(length);
    return (1 + kTick) * size.height() + size.width() + 2 * kGap;
}

} // namespace vardel
