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
constexpr double kShortest = 2; // side; a number would not tell which one it means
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
        const bool isBeside = !length.outward.isNull();
        const bool isOfCutout = isBeside
            && !room.isFree(
                PaperBox(length.side.center() - length.outward * kClear, {1, 1}), PaperRoom::Cutout);
        const ToldLengths::Side told{length.side.center(), length.outward, length.text};
        ToldLengths::Side acrossCutout = told; // half a sink leaves a notch, whose outside is within it
        if (!isOfCutout)
            acrossCutout.outward = -told.outward;
        if (isBeside && _ofStrips.isToldAcross(told))
            return true;
        if (isBeside
            && ((concession >= Inside && _ofCutouts.isToldAcross(acrossCutout))
                || (concession >= OverRules && _ofPieces.isToldAcross(told)))) {
            cost += kCosts[concession];
            return true;
        }
        std::vector<double> ways{0}; // from the side, in heights of the text
        if (isBeside)
            ways = concession == OverEdges ? std::vector{1.}
                : isOfCutout               ? std::vector{1., -1., 1.7, 2.4}
                                           : std::vector{1., 1.7, 2.4, 3.1};
        if (isBeside && concession && isOfCutout)
            ways.insert(ways.begin(), {-1, 0.6});
        else if (isBeside && concession)
            ways.insert(ways.end(), {0.6, -1});
        for (const double way : ways)
            for (const double scale : {1., kSmaller})
                if (place(length, way, scale, concession, way == 0 || (way < 0 && isOfCutout))) {
                    if (isBeside) {
                        _ofStrips.add(told);
                        _ofPieces.add(told);
                        _ofCutouts.add(acrossCutout);
                    }
                    return true;
                }
        return false;
    }

    PaperRoom room;
    std::vector<PlacedLength> placed;
    int cost = 0; // of all that is not as it should be

private:
    bool place(const PaperLength &length, double way, double scale, Concession concession, bool isInCutout)
    {
        PaperText font = _font;
        font.size *= scale;
        const QSizeF size = length.size * scale;
        const QPointF along = unit(length.side.p2() - length.side.p1()), normal(-along.y(), along.x());
        const QPointF outward = length.outward * (way < 0 ? -1 : 1);
        const double height = size.height(), half = size.width() / 2 + kGap;
        const bool hasRoom = length.side.length() * 0.8 >= 2 * half;
        int kinds = PaperRoom::Anything; // to which the number gives way
        if (concession >= OverRules)
            kinds &= ~PaperRoom::Rule;
        if (concession >= OverEdges)
            kinds &= ~PaperRoom::Edge;
        if (isInCutout)
            kinds &= ~PaperRoom::Cutout;

        const auto stand = [&](double heights, const std::vector<QPointF> &centers, double angle,
                               bool isBetweenEnds = false) {
            const QPointF away = outward * heights * height;
            const QLineF line = length.side.translated(away);
            const QLineF between(line.p1() + along * kClear, line.p2() - along * kClear);
            const int uncrossed = (concession < OverRules ? PaperRoom::Edge | PaperRoom::Text : 0)
                | (isInCutout ? 0 : PaperRoom::Cutout);
            const QSizeF digits(size.width(), height * 0.7);
            const QSizeF free(size.width(), heights > 0 && !concession ? height : digits.height());
            const PaperBox number(away, free, angle);
            const QPointF beside = length.side.center() + outward * kClear;
            const auto isFree = [&](QPointF center) { // and no edge parts the number from its side
                return room.isFree(number.movedBy(center), kinds)
                    && room.isFree(QLineF(beside, center + away), kinds & PaperRoom::Edge);
            };
            const auto isLineClear = [&] {
                return room.isFree(between, uncrossed)
                    && !room.runsAlong(line, PaperRoom::Edge | PaperRoom::Rule);
            };
            const auto found = std::ranges::find_if(centers, isFree);
            if (found == centers.end() || (heights > 0 && !isLineClear()))
                return false;
            const QPointF center = *found + away, tick = normal * height * kTick;
            std::vector<QLineF> rules{
                {line.p1() - tick, line.p1() + tick}, {line.p2() - tick, line.p2() + tick}, line};
            if (isBetweenEnds) {
                rules.back().setP2(center - along * half);
                rules.emplace_back(center + along * half, line.p2());
            }
            for (const QLineF &rule : rules)
                room.take(rule, PaperRoom::Rule);
            room.take(PaperBox(center, size, angle).corners, PaperRoom::Text);
            placed.push_back({std::move(rules), font, length.text, center, digits, angle});
            cost += kCosts[concession];
            return true;
        };

        const QLineF &side = length.side;
        std::vector<QPointF> centers;
        if (hasRoom) {
            for (const double part : {length.position, 0.5, 0.35, 0.65, 0.2, 0.8})
                centers.push_back(
                    side.p1() + along * std::clamp(part * side.length(), half, side.length() - half));
            if (stand(std::abs(way), centers, readableAngle(along), true))
                return true;
            centers.clear();
        }
        if (scale == 1 || (hasRoom && !concession))
            return false;
        // Beyond an end or beside the line; beside a steep one it is level.
        const bool isSteep = std::abs(along.y()) > std::abs(along.x());
        const QPointF aside = outward.isNull() ? normal : outward;
        const double angle = isSteep ? 0 : readableAngle(along);
        const QPointF beyond = along * (isSteep ? height / 2 + kGap : half),
                      beside = aside * (isSteep ? half + height * kTick : height * 0.75);
        std::vector<QPointF> besides;
        for (const double step : {0., 0.5, -0.5, 1.}) { // off other edges near by
            for (const QPointF end : {side.p2() + beyond, side.p1() - beyond})
                centers.push_back(end + aside * step * height);
            besides.push_back(side.center() + beside + along * step * height);
        }
        const double near = std::max(std::abs(way) - 0.5, 0.);
        return isSteep ? stand(near, besides, angle) || stand(std::abs(way), centers, angle)
                       : stand(std::abs(way), centers, angle) || stand(near, besides, angle);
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
    std::erase_if(lengths, [](const PaperLength &length) { return length.side.length() < kShortest; });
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
