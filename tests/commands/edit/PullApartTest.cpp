/*
 * Pulls pieces of stone off a page along their seams and checks that the stone itself stays the
 * same. A page is shown, its stones are measured with stoneOf(), and pull() taps seams until a
 * piece is bound, then a free place for it. Afterwards the stones are measured again and matched
 * in any order with those from before, and the cut sides are pushed back to see whether they still
 * fit. At the end everything is undone and the page compared byte by byte. Drawn pages with known
 * areas come first, then pages made from random numbers, where a seed stands for a kitchen.
 */
#include "EditedPage.h"
#include "commands/base/SeamCourse.h"
#include "core/Geometry.h"
#include "model/elements/Lists.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Page.h"
#include "support/Option.h"

#include <QElapsedTimer>
#include <gmock/gmock.h>

using namespace vardel;

namespace {

// Holds only what does not depend on where a piece lies, so a stone can be compared before and
// after it was moved.
struct Stone {
    double area = 0; // without cutouts
    std::size_t cutouts = 0;
    std::map<int, double> edges; // length in each style

    // Sides that lie against a seam now may have become one.
    bool isLike(const Stone &other) const
    {
        // The lengths are subtracted style by style. A side may turn into a seam: 60 less of a
        // wall and 60 more of seam add up to 0. The reverse fails, since another style may grow by
        // 3 at most and seams may shrink by no more than that. The area may differ by a tenth of
        // the outline's length, plus 1: a piece of 150 by 60 has 420 around it, so 43.
        double around = 0, seams = 0, lost = 0;
        std::map<int, double> more = edges;
        for (const auto &[style, length] : other.edges) {
            more[style] -= length;
            around += length;
        }
        for (const auto &[style, length] : more)
            if (style == kSeamEdge)
                seams += length;
            else if (length > 3)
                return false;
            else
                lost += length;
        return cutouts == other.cutouts && std::abs(area - other.area) < 1 + 0.1 * around
            && std::abs(seams + lost) < 3 && seams > -3;
    }
};

// GoogleTest finds this function by its name in the namespace of Stone and uses it in
// PrintToString(), also for each stone in a vector.
void PrintTo(const Stone &stone, std::ostream *out)
{
    *out << std::lround(stone.area) << " with " << stone.cutouts << " cutouts,";
    for (const auto &[style, length] : stone.edges)
        *out << " " << style << ":" << std::lround(length);
}

std::optional<std::vector<Stone>> stoneOf(const ElementList &page)
{
    // A page with any error gives no value at all, which differs from an empty list for a page
    // without stones.
    const BuildResult built = build(page, {.keepFinishedOutlinesForBacksplash = true});
    if (!built.errors.empty())
        return {};
    std::vector<Stone> stones;
    for (const auto &shape : built.shapes) {
        Stone &stone = stones.emplace_back();
        // The outline alone counts the openings as stone, so the area of each cutout is taken off
        // below.
        stone.area = createPolygonFromClockwiseOutline(shape->finishedOutline)->area();
        stone.cutouts = shape->finishedCutouts.size();
        for (const ElementPtr &cutout : shape->unfinishedCutouts)
            stone.area -= cutoutArea(*cutout);
        for (const ElementPtr &side : shape->finishedOutline)
            stone.edges[side->edgeStyle] += side->linearLength();
    }
    // Areas can be compared place by place with a list in ascending order only because of this.
    std::ranges::sort(stones, {}, &Stone::area);
    return stones;
}

std::vector<double> areasOf(const std::vector<Stone> &stones)
{
    std::vector<double> areas;
    for (const Stone &stone : stones)
        areas.push_back(stone.area);
    return areas;
}

// In whatever order
bool areAlike(const std::vector<Stone> &after, const std::vector<Stone> &before, std::size_t count = 0)
{
    // The first count stones have found their partners already, at the same places in both lists.
    // Since the sizes are compared here on the first call, reaching the end means that all have
    // one.
    if (after.size() != before.size() || count == after.size())
        return after.size() == before.size();
    // Each remaining stone is tried as partner for the next one. Two stones of 8975 and 9000 may
    // both pass for each other, so the first that fits can take the partner that another needs;
    // then the loop goes on with the next candidate. The swap is made in a copy, which leaves the
    // list as it was for that.
    for (std::size_t i = count; i < before.size(); ++i) {
        std::vector<Stone> others = before;
        std::swap(others[count], others[i]);
        if (after[count].isLike(others[count]) && areAlike(after, others, count + 1))
            return true;
    }
    return false;
}

std::vector<ElementList> outlinesOf(const ElementList &page)
{
    std::vector<ElementList> outlines;
    for (const auto &shape : build(page, {.keepFinishedOutlinesForBacksplash = true}).shapes)
        outlines.push_back(shape->finishedOutline);
    return outlines;
}

// From the ends of seams to the other side of each, at most. What lies against a seam now may have become
// one.
double widestGap(const std::vector<ElementList> &outlines, const std::vector<ElementList> &before)
{
    constexpr double kApart = 1; // what lies beyond is another seam
    // Gives kApart when no seam is nearer. The piece to leave out is recognized by its address, so
    // it has to be an element of the very list that is searched; with nullptr none is left out.
    const auto toSeam = [](Point place, const std::vector<ElementList> &pieces, const ElementList *except) {
        double nearest = kApart;
        for (const ElementList &piece : pieces)
            for (const ElementPtr &side : piece)
                if (&piece != except && side->edgeStyle == kSeamEdge)
                    nearest = std::min(nearest, side->shortestDistanceToPoint(place));
        return nearest;
    };
    // An end counts if its side is a seam, if a seam of another piece lies within kApart of it,
    // and if the middle of the side was at a seam before, too. The last leaves out sides that
    // became seams by the pull. All this compares places, so both lists must have their pieces
    // where they lay before the pull.
    double widest = 0;
    for (const ElementList &outline : outlines)
        for (const ElementPtr &side : outline)
            for (const Point end : {side->start(), side->end()})
                if (const double gap = toSeam(end, outlines, &outline); side->edgeStyle == kSeamEdge
                    && gap < kApart && toSeam(side->mid(), before, nullptr) < kApart)
                    widest = std::max(widest, gap);
    return widest;
}

// A page whose pieces are pulled apart as a user does it
class PullApartTest : public EditedPage
{
protected:
    // Refused means that the last tap changed nothing, Unbound that all seams together did not
    // close a piece, and Stuck that neither side had a free place to tap.
    enum Outcome { Pulled, Refused, Unbound, Stuck };

    // The page gets copies, so one drawing can be shown again for another distance, unchanged by
    // earlier pulls.
    void show(const ElementList &drawn)
    {
        open.job().showDrawing(open.job().createBlankDrawing());
        for (const ElementPtr &element : cloneTree(drawn, true)) {
            element->finalizeGeometry();
            open.page().entity.addElement(element);
        }
        settle();
    }
    const ElementList &page() const { return open.page().entity.elements; }
    // For a seam with corners this is its first line only. A plain line, as used for the side of a
    // top, stands for itself.
    static const LineElement &lineOf(const Element &seam)
    {
        return *as<LineElement>(seam.elements() ? seam.elements()->front().get() : &seam);
    }
    // A seam from (0, 60) to (300, 60) is tapped at x = 111, clear of another that ends on it at x
    // = 150.
    static Point placeOn(const Element &seam) // where no other one ends in the middle
    {
        const Point from = lineOf(seam).start(), to = lineOf(seam).end();
        return {from.x + 0.37f * (to.x - from.x), from.y + 0.37f * (to.y - from.y)};
    }
    // At this seam, and at others that bound the piece with it, to where nothing lies
    Outcome pull(const ElementPtr &seam, float distance)
    {
        if (command())
            command()->cancel();
        start("OffsetShapeCommand", "offset", distance);
        told();
        tap({placeOn(*seam)});
        // If the first seam does not bound a piece by itself, as with a sink in the middle of it,
        // the others are tapped from the nearest on until the command highlights an outline. Each
        // is taken from the list once tapped, so the loop ends even if nothing gets bound.
        ElementList others;
        for (const ElementPtr &element : page())
            if (!element->isDeleted && element != seam && isSeam(*element))
                others.push_back(element);
        while (command()->highlightedElements().isEmpty() && !others.empty()) {
            const auto nearest = std::ranges::min_element(others, {}, [&seam](const ElementPtr &other) {
                return placeOn(*other).distance(placeOn(*seam));
            });
            tap({placeOn(**nearest)});
            others.erase(nearest);
        }
        if (command()->highlightedElements().isEmpty())
            return Unbound;
        // Has to come before the last tap: it needs the highlighted outline and the selected
        // seams, and it notes in way where the piece goes.
        const Point to = freePlace(distance);
        if (!to.isValid())
            return Stuck;
        // The counter of changes shows whether the tap did anything, and the outlines have to be
        // taken while the piece is still in place.
        const auto changes = open.page().changes;
        const std::vector<ElementList> before = outlinesOf(page());
        tap({to});
        if (open.page().changes == changes)
            return Refused;
        // Tops measured separately may have had a gap between them from the start, so the cuts may
        // only fit worse than that by 0.1.
        EXPECT_LE(widestGap(pushedBack(before), before), widestGap(before, before) + 0.1)
            << "the cuts do not fit";
        return Pulled;
    }
    // The pieces as they are now, with the one that was pulled off where it was
    std::vector<ElementList> pushedBack(const std::vector<ElementList> &before) const
    {
        // A piece whose center is not within 1 of any earlier center is the one that was pulled.
        // That works since the tests pull by 5.08 or more, and it relies on way from the last
        // freePlace().
        std::vector<ElementList> pieces = outlinesOf(page());
        for (const ElementList &piece : pieces) {
            const Point center = boundingBoxOf(piece).center();
            if (std::ranges::none_of(before, [center](const ElementList &outline) {
                    return boundingBoxOf(outline).center().closeTo(center, 1);
                }))
                for (const ElementPtr &side : piece) {
                    side->offset(-way.x, -way.y);
                    side->finalizeGeometry();
                }
        }
        return pieces;
    }
    // Beside the line through the chosen seams, on the piece's side of it if possible
    Point freePlace(float distance)
    {
        // The highlighted elements are the outline of the bound piece, so this may be called only
        // while there are some.
        ElementList outline;
        for (const DesignElementWrapper &side : command()->highlightedElements())
            outline.push_back(side.element);
        const Polygon piece = *createPolygonFromClockwiseOutline(outline);
        const auto &chosen = command()->selectedElements();
        const Element &first = *chosen.front().element, &last = *chosen.back().element;
        const auto middleOf
            = [](const Element &seam) { return geometry::midPoint(seam.start(), seam.end()); };
        // With one seam the line runs through its ends. With a seam before a sink and one behind
        // it, it runs through the middles of both, for example from (150, 7.5) to (150, 52.5).
        const LineElement line = middleOf(first).closeTo(middleOf(last), 0.1)
            ? LineElement(first.start(), first.end())
            : LineElement(middleOf(first), middleOf(last));
        const BuildResult built = build(page(), {.keepFinishedOutlinesForBacksplash = true});
        // Looks at 20 by 20 places in the box of every other piece. A place that lies in that
        // piece and, moved back by the step, in the pulled one would be covered by both after the
        // move. Within 0.6 of the outline it does not count, so pieces may touch. The shape whose
        // centroid is within 1 of the piece's own is the piece itself and is passed over.
        const auto isFree = [&](Point step) {
            for (const auto &shape : built.shapes) {
                const Polygon other = *createPolygonFromClockwiseOutline(shape->finishedOutline);
                const Rect &box = other.boundingBox();
                for (int i = 0; i < 400 && other.centroid().distance(piece.centroid()) > 1; ++i) {
                    const Point at(
                        box.left + box.width() * (0.5f + float(i % 20)) / 20,
                        box.top + box.height() * (0.5f + float(i / 20)) / 20);
                    if (other.containsPoint(at) && !other.pointCloseToOutline(at, 0.6)
                        && piece.containsPoint(at.moved(-step.x, -step.y)))
                        return false;
                }
            }
            return true;
        };
        // Dividing by this length makes the step as long as the distance. For a seam from (150, 0)
        // to (150, 60) and a distance of 100 it is 0.6, which gives a step of (100, 0). The sign
        // of the product below tells on which side the centroid lies: for the left piece it is
        // negative, so the step becomes (-100, 0).
        const double length = line.start().distance(line.end()) / distance;
        const Point aside = line.end() - line.start(), foot = line.project(piece.centroid());
        Point step(float(aside.y / length), float(-aside.x / length));
        const Point away = piece.centroid() - foot;
        if (aside.y * away.x - aside.x * away.y < 0)
            step = {-step.x, -step.y};
        // The piece's own side is tried first, then across the seam. The result is the place to
        // tap, at the middle of the line plus the step: (50, 30) for the left piece above.
        for (const float side : {1.f, -1.f}) {
            way = {side * step.x, side * step.y};
            if (isFree(way))
                return line.mid().moved(way.x, way.y);
        }
        return {};
    }
    // A side of a top in the style of a seam counts, too, even where no seam element was drawn.
    static bool isSeam(const Element &element)
    {
        return element.type() == ElementType::SeamLine
            || (element.type() == ElementType::Line && element.edgeStyle == kSeamEdge);
    }

    // Set by freePlace() and read by pushedBack(), which takes the same step back.
    Point way; // on which the last piece went
};

ElementList joined(std::initializer_list<ElementList> parts)
{
    ElementList all;
    for (const ElementList &part : parts)
        add(all, part);
    return all;
}

// The group can be finalized only once its sides are in it.
ElementList grouped(const ElementList &sides)
{
    const auto group = std::make_shared<DropInElement>();
    *group->elements() = sides;
    group->finalizeDropInCreation();
    return {group};
}

ElementPtr faucetHole(Point center)
{
    // The radius is 1.75, so the hole takes 9.6 off the area, or 4.8 off each stone if a seam
    // halves it.
    const auto hole = std::make_shared<EllipseElement>(center, 1.75f);
    hole->createArcElements();
    hole->setEdgeStyle(EdgeStyleSetEntity::builtIn().getDrillHoleStyle().styleId);
    return hole;
}

// A list with a single element, whatever number of corners the seam has, so that joined() can take
// it like the outlines.
ElementList seam(const Points &course)
{
    const auto seam = std::make_shared<SeamLineElement>(kSeamEdge);
    *seam->elements() = chain(course, kSeamEdge);
    seam->finalizeGeometry();
    return {seam};
}

// The areas are those of the stones on the page before anything is pulled. Every seam element is
// then pulled in turn, and the stones have to come out the same after each pull and the page the
// same after all is undone.
TEST_F(PullApartTest, EachSeamPartsThePageIntoThePiecesThatTheSawGets)
{
    // Parts that several pages use. The tops in lower and the leg lie 0.2 apart, and the wall of
    // measuredTop wavers by 0.1 around y = 60, as it does when it is measured point by point.
    const ElementList top = rectangle(0, 0, 300, 60),
                      lower = joined({rectangle(0, 0, 150, 60), rectangle(150.2f, 0, 300, 60)}),
                      leg = rectangle(110, 60.2f, 175, 200),
                      measuredTop = closed(
                          {{0, 0},
                           {0, 60},
                           {9.3f, 60.1f},
                           {19.3f, 59.9f},
                           {130, 60.1f},
                           {140.6f, 60.1f},
                           {150.7f, 59.9f},
                           {160.6f, 60},
                           {300, 60},
                           {300, 0}}),
                      apron = rectangle(112, -3, 188, 50), sink = rectangle(120, 10, 180, 50),
                      drain = circle({160, 30}, 4);
    // Areas go from the smallest up, to match the order of stoneOf(). They follow from the
    // drawing: with the seam along the apron sink, the left piece is 112 * 65 = 7280, and the
    // right one 188 * 65 less the 76 * 50 of the sink that lie in the stone, so 8420. What lies
    // within a sink takes off nothing more: with bowl and drain in it, half of the top is still
    // 150 * 60 - 30 * 40 = 7800.
    const struct {
        const char *name;
        ElementList page;
        std::vector<double> areas;
    } pages[] = {
        {"a seam in the first of three tops in a row",
         joined(
             {rectangle(0, 0, 200, 60), rectangle(200, 0, 300, 62), rectangle(300, 0, 400, 64),
              seam({{100, 0}, {100, 60}})}),
         {6000, 6000, 6200, 6400}},
        {"a seam along the side of an apron sink",
         joined({rectangle(0, 0, 300, 65), grouped(apron), seam({{112, 0}, {112, 65}})}),
         {7280, 8420}},
        {"a sink that ends at the seam between two tops",
         joined(
             {rectangle(0, 0, 255, 60), rectangle(255, 0, 355, 60), grouped(rectangle(177, 10, 255, 50)),
              seam({{255, 0}, {255, 60}})}),
         {6000, 12180}},
        {"a sink where three tops meet",
         joined(
             {lower, leg, grouped(rectangle(130, 40, 170, 80)), seam({{150.1f, 0}, {150.1f, 60}}),
              seam({{110, 60.1f}, {175, 60.1f}})}),
         {8300, 8588, 8594}},
        {"the same without a seam along the leg",
         joined({lower, leg, grouped(rectangle(130, 40, 170, 80)), seam({{150.1f, 0}, {150.1f, 60}})}),
         {8300, 8588, 8594}},
        {"an L-shaped opening with its inner side on the seam",
         joined(
             {top, grouped(closed({{130, 10}, {130, 50}, {150, 50}, {150, 30}, {170, 30}, {170, 10}})),
              seam({{150, 0}, {150, 60}})}),
         {8200, 8600}},
        {"a seam with a corner in a sink",
         joined(
             {top, grouped(rectangle(130, 15, 170, 45)), seam({{140, 0}, {140, 30}, {160, 30}, {160, 60}})}),
         {8400, 8400}},
        {"a seam that steps aside just before a sink",
         joined(
             {top, grouped(rectangle(140, 15, 200, 45)), seam({{150, 0}, {150, 15}}),
              seam({{139.2f, 60}, {139.2f, 30}, {140, 30}})}),
         {7674, 8526}},
        {"a wall that was measured beside the end of the seam, too",
         joined(
             {closed({{0, 0}, {0, 60}, {150.8f, 60.2f}, {300, 60}, {300, 0}}),
              seam({{150, 0}, {150, 60.2f}})}),
         {9014, 9015}},
        {"an outlet just beside the seam",
         joined({top, rectangle(150.6f, 20, 155.6f, 25), seam({{150, 0}, {150, 60}})}),
         {8975, 9000}},
        {"a faucet hole on the seam",
         joined({top, {faucetHole({150, 50})}, seam({{150, 0}, {150, 60}})}),
         {9000, 9000}},
        {"a faucet hole on the seam between two tops",
         joined(
             {rectangle(0, 0, 150, 60),
              rectangle(150, 0, 300, 60),
              {faucetHole({150, 50})},
              seam({{150, 0}, {150, 60}})}),
         {8995, 8995}},
        {"a faucet hole on the next seam",
         joined(
             {rectangle(0, 0, 150, 60),
              rectangle(150, 0, 300, 60),
              rectangle(300, 0, 400, 60),
              {faucetHole({150, 50})},
              seam({{300, 0}, {300, 60}}),
              seam({{150, 0}, {150, 60}})}),
         {6000, 8995, 8995}},
        {"a faucet hole in one of two tops that reaches over the seam",
         joined(
             {rectangle(0, 0, 150, 60),
              rectangle(150, 0, 300, 60),
              {faucetHole({151, 50})},
              seam({{150, 0}, {150, 60}})}),
         {9000, 9000}},
        {"a sink with its bowl and drain, and a seam through it",
         joined(
             {top, grouped(joined({sink, rectangle(125, 15, 175, 45), drain})), seam({{150, 0}, {150, 60}})}),
         {7800, 7800}},
        {"a sink with its faucet hole and its rim for reference in one group, and a seam through it",
         joined(
             {top, grouped(joined({sink, {faucetHole({130, 55})}, rectangle(118, 8, 182, 58, 0)})),
              seam({{150, 0}, {150, 60}}), seam({{80, 60}, {80, 0}})}),
         {3000, 4800, 7800}},
        {"a sink of loose lines with its drain, and a seam through it",
         joined({top, sink, drain, seam({{150, 0}, {150, 60}})}),
         {7800, 7800}},
        {"a seam that ends 2 cm before the edge", joined({top, seam({{150, 0}, {150, 58}})}), {9000, 9000}},
        {"a pipe at the wall on the seam",
         joined({top, rectangle(148, 50, 152, 60), seam({{150, 0}, {150, 60}})}),
         {8980, 8980}},
        {"a top in one group with another piece, which lies around the end of the seam",
         joined(
             {grouped(joined(
                  {top,
                   closed(
                       {{100, 70},
                        {100, 130},
                        {200, 130},
                        {200, 70},
                        {180, 70},
                        {180, 110},
                        {120, 110},
                        {120, 70}})})),
              seam({{150, 0}, {150, 60}})}),
         {3600, 9000, 9000}},
        {"a top with a sink, a faucet hole and a splash in one group, whose wall was measured in parts",
         joined(
             {grouped(joined(
                  {measuredTop,
                   rectangle(0, 60, 300, 70),
                   rectangle(120, 10, 190, 50),
                   {faucetHole({155, 55})}})),
              seam({{150, 0}, {150, 60}})}),
         {3000, 7400, 7800}},
        {"a seam behind an apron sink",
         joined({top, grouped(apron), seam({{150, 50}, {150, 60}})}),
         {7100, 7100}},
        {"a seam behind a range",
         joined({top, grouped(rectangle(112, 0, 188, 50)), seam({{150, 50}, {150, 60}})}),
         {7100, 7100}},
        {"a seam behind a pipe that is open to the front",
         joined({top, rectangle(147, -3, 153, 40), seam({{150, 40}, {150, 60}})}),
         {8880, 8880}},
        {"a seam through a range",
         joined({top, grouped(rectangle(112, 0, 188, 50)), seam({{150, 0}, {150, 60}})}),
         {7100, 7100}},
        {"both seams at the inner corner",
         joined({lShape(), seam({{0, 65}, {65, 65}}), seam({{65, 0}, {65, 65}})}),
         {4225, 8775, 11375}},
        {"a seam that ends on another",
         joined({rectangle(0, 0, 300, 120), seam({{0, 60}, {300, 60}}), seam({{150, 60}, {150, 120}})}),
         {9000, 9000, 18000}},
        {"seams that cross",
         joined({rectangle(0, 0, 300, 120), seam({{0, 60}, {300, 60}}), seam({{150, 0}, {150, 120}})}),
         {9000, 9000, 9000, 9000}},
        {"a splash behind the seam",
         joined({top, rectangle(0, 60, 300, 70), seam({{150, 0}, {150, 60}})}),
         {3000, 9000, 9000}},
        {"a leg against the end of the seam",
         joined({top, rectangle(150, 60, 215, 200), seam({{150, 0}, {150, 60}})}),
         {9000, 9000, 9100}},
        {"an apron sink in a top around the corner, with a splash",
         joined(
             {closed({{0, 0}, {0, 240}, {65, 240}, {65, 65}, {300, 65}, {300, 0}}), rectangle(0, -10, 300, 0),
              grouped(rectangle(150, 15, 226, 68)), seam({{0, 65}, {65, 65}}), seam({{188, 0}, {188, 15}})}),
         {3000, 5380, 10320, 11375}},
    };
    // By the short distance a piece stays near its old place, by the long one it may have to pass
    // over others to find a free place.
    for (const auto &[name, drawn, areas] : pages)
        for (const float distance : {5.08f, 100.f}) {
            SCOPED_TRACE(name + (" by " + std::to_string(distance)));
            show(drawn);
            const auto before = stoneOf(page());
            ASSERT_TRUE(before);
            // Taken from the page after show(), since that is the state to which undo has to lead
            // back.
            const std::vector<QByteArray> state = backup(cloneTree(page(), true));
            const std::vector<double> found = areasOf(*before);
            // Also fails if the number of stones differs. The 40 leaves room for gaps and wavering
            // walls, which the round numbers in the table ignore.
            EXPECT_THAT(found, testing::Pointwise(testing::DoubleNear(40), areas));
            // Takes the first seam element that is not deleted and stops when none is left.
            for (int i = 0; i < 4; ++i) { // all seams, one after the other
                const auto next = std::ranges::find_if(page(), [](const ElementPtr &element) {
                    return !element->isDeleted && element->type() == ElementType::SeamLine;
                });
                if (next == page().end())
                    break;
                EXPECT_EQ(pull(*next, distance), Pulled) << told().toStdString();
                const auto after = stoneOf(page());
                ASSERT_TRUE(after && areAlike(*after, *before))
                    << testing::PrintToString(*before) << " became "
                    << (after ? testing::PrintToString(*after) : "a refused page");
                // Much stricter than areAlike(), which lets the area of a stone change by a tenth
                // of the length around it. Here it may change by 1 from what was found at first.
                EXPECT_THAT(areasOf(*after), testing::Pointwise(testing::DoubleNear(1), found));
            }
            // Undoes step by step until there is nothing left to undo.
            while (undo()) { }
            EXPECT_EQ(backup(cloneTree(page(), true)), state);
        }
}

TEST_F(PullApartTest, HolesAndDrainsGoWithTheirTop)
{
    show(joined(
        {chain({{150, 0}, {150, 60}}, kSeamEdge),
         chain({{150, 60}, {300, 60}, {300, 0}, {150, 0}}),
         {faucetHole({151, 50})}}));
    // The hole reaches from 149.25 to 152.75, so it crosses the side at x = 150. That side has
    // only the style of a seam, with no other piece behind it, and must not cost the hole when the
    // top is pulled there.
    const ElementPtr hole = page().back();
    EXPECT_EQ(pull(page().front(), 5.08f), Pulled);
    EXPECT_FALSE(hole->isDeleted) << "at a side that was a seam before";

    show(joined(
        {rectangle(0, 0, 300, 60), circle({150, 25}, 4), rectangle(112, -3, 188, 50),
         seam({{220, 0}, {220, 60}})}));
    // The four sides of the top come first, so this is the drain. It lies in the opening of the
    // sink and not in stone, yet it has to go 100 to the left with the piece around it, from 150
    // to 50.
    const ElementPtr drain = page()[4];
    EXPECT_EQ(pull(page().back(), 100), Pulled);
    EXPECT_NEAR(drain->origin().x, 50, 0.01);
    EXPECT_FALSE(drain->isDeleted);
}

TEST_F(PullApartTest, AnErrorIsToldWhereItKeepsAPieceFromPartingOrChangesOne)
{
    QStringList errors;
    // Collects the errors in the order in which the session reports them, so that each step below
    // can be checked for its own.
    QObject::connect(
        &open.session->events, &SessionEvents::drawingError, &open.session->events,
        [&errors](DrawingContext *, const BuildError &error) { errors << error.error; });
    // The leg lacks its side at y = 0, so its outline cannot be closed. Whether that is told
    // should depend on which piece the tapped seam belongs to.
    const ElementList top = rectangle(0, 0, 300, 60),
                      openLeg = chain({{400, 0}, {400, 60}, {500, 60}, {500, 0}});
    const ElementPtr inTop = seam({{270, 60}, {270, 0}}).front();

    show(joined({top, openLeg, {inTop}}));
    EXPECT_EQ(pull(page().back(), 5.08f), Pulled) << "the error lies elsewhere";
    EXPECT_EQ(errors, QStringList());

    show(joined({top, openLeg, seam({{450, 0}, {450, 60}})}));
    EXPECT_EQ(pull(page().back(), 5.08f), Unbound);
    EXPECT_EQ(errors, QStringList("ShapeBuilder_ExtraElementsFound"));
    EXPECT_EQ(told(), "") << "no other seam would help";

    errors.clear();
    show(joined(
        {top, grouped(rectangle(125, 15, 175, 45)), seam({{150, 0}, {150, 15}}), seam({{150, 45}, {150, 60}}),
         openLeg, seam({{430, 0}, {430, 60}}), seam({{470, 0}, {470, 60}})}));
    // As long as another seam could help to bound the piece, a tap gives a hint and no error. In
    // the top the second seam does bound it. In the leg the error comes with the second seam, when
    // both are chosen and the outline is still open.
    start("OffsetShapeCommand", "offset", 10);
    tap({{150, 5}});
    EXPECT_EQ(open.designer.hintText, textOf("OffsetShapeCommand_Hint2"));
    EXPECT_EQ(errors, QStringList()) << "the seam behind the sink is missing, too";
    tap({{150, 55}});
    EXPECT_FALSE(command()->highlightedElements().isEmpty());
    start("OffsetShapeCommand", "offset", 10);
    tap({{430, 30}});
    EXPECT_EQ(errors, QStringList());
    tap({{470, 30}});
    EXPECT_EQ(errors, QStringList("ShapeBuilder_ExtraElementsFound"));

    errors.clear();
    show(joined({top, {inTop}}));
    start("OffsetShapeCommand", "offset", 100);
    // The right piece is 30 wide, from 270 to 300. Moved by 100 it would lie from 170 to 200,
    // wholly within the other one.
    tap({{270, 20}, {10, 20}}); // onto the other piece, in which it would be an opening
    EXPECT_EQ(errors, QStringList("OffsetShapeCommand_Error3"));
    // Four sides of the top and the seam: the refused pull left all of them in place.
    EXPECT_EQ(std::ranges::count(page(), false, &Element::isDeleted), 5);
}

// Kitchens as they are measured: some tops against each other, with what lies in them and along them
class RandomKitchen
{
public:
    // Draws one of five layouts: a single top, a row of two to four, an L, a U, or a leg across
    // the joint of two tops. Openings and perhaps a splash follow, then the order is shuffled, and
    // the whole may be grouped and turned. As everything comes from one generator, one more number
    // drawn anywhere changes all that comes after it for the same seed.
    RandomKitchen(unsigned seed, float error)
        : _random(seed)
        , _error(error)
    {
        const bool isWhole = oneIn(2); // one outline, cut by seams
        switch (pick(5)) {
        case 0: {
            const float width = between(150, 360), depth = between(55, 70);
            if (isWhole) {
                append(roundedRectangle(0, 0, width, depth, between(3, 12)));
                _tops = {Rect(0, 0, depth, width)};
            } else {
                addTop(0, 0, width, depth);
            }
            addSeamAcross(_tops.front());
            break;
        }
        case 1: {
            float left = 0;
            const float depth = between(55, 70);
            for (int i = 2 + pick(3); i > 0; --i) {
                const float width = between(60, 200);
                const Rect top = addTop(left, 0, left + width, oneIn(2) ? depth : between(55, 70));
                // addTop() has put this top into the list already, so the one before it is the
                // last but one. The seam is as long as the shallower of the two is deep.
                if (left > 0)
                    addSeam({left, 0}, {left, std::min(top.bottom, _tops[_tops.size() - 2].bottom)});
                left += width;
            }
            if (oneIn(2))
                addSeamAcross(_tops[std::size_t(pick(int(_tops.size())))]);
            break;
        }
        case 2: {
            const float depth = between(55, 70), width = between(150, 350), leg = between(55, 70),
                        length = between(80, 250);
            // Only the part along the front is noted as a top here, so openings and further seams
            // go there and not into the leg. One seam, chosen by chance, cuts the corner on either
            // of its sides.
            if (isWhole) {
                append(closed(
                    {{0, 0},
                     {0, depth + length},
                     {leg, depth + length},
                     {leg, depth},
                     {width, depth},
                     {width, 0}}));
                _tops = {Rect(0, 0, depth, width)};
                oneIn(2) ? addSeam({0, depth}, {leg, depth}) : addSeam({leg, 0}, {leg, depth});
            } else {
                addTop(0, 0, width, depth);
                addTop(0, depth, leg, depth + length, oneIn(3)); // then the seam is its last side
                addSeam({0, depth}, {leg, depth});
            }
            if (oneIn(2))
                addSeamAcross(_tops.front(), leg);
            break;
        }
        case 3: {
            const float depth = between(55, 70), width = between(200, 350), length = between(80, 250);
            addTop(0, 0, width, depth);
            addTop(0, depth, 60, depth + length);
            addTop(width - 62, depth, width, depth + length);
            addSeam({0, depth}, {60, depth});
            addSeam({width - 62, depth}, {width, depth});
            break;
        }
        default: { // a leg against two tops
            // The leg is 65 wide and begins 5 to 60 left of the joint, so the seam between the
            // tops always ends on the side of the leg, at least 5 from its corners.
            const float middle = between(80, 200), depth = between(55, 70), left = middle - between(5, 60);
            addTop(0, 0, middle, depth);
            addTop(middle, 0, middle + between(80, 200), depth);
            addTop(left, depth, left + 65, depth + between(80, 200));
            addSeam({middle, 0}, {middle, depth});
            addSeam({left, depth}, {left + 65, depth});
        }
        }
        for (const Rect &top : _tops)
            addOpenings(top);
        if (oneIn(3)) {
            const Rect &top = _tops.front();
            append(rectangle(top.left, top.top - 10, top.right, top.top));
        }
        // The outlines have to be found from where the lines lie, whatever their order on the
        // page.
        std::shuffle(page.begin(), page.end(), _random);
        if (oneIn(6) && page.size() < 90) { // all in one group, which counts as a cutout when it is larger
            // Seams go to the front and stay out of the group. The group is made before the rest
            // is erased, as it reads the same range.
            const auto others = std::partition(page.begin(), page.end(), [](const ElementPtr &each) {
                return each->type() == ElementType::SeamLine;
            });
            const ElementList group = grouped({others, page.end()});
            page.erase(others, page.end());
            page.push_back(group.front());
        }
        // Numbers from between() are whole, so the turn goes in steps of 0.01 up to 0.05 either
        // way and may well be 0.
        if (const double turn = oneIn(2) ? between(-5, 5) / 100 : 0; turn != 0)
            for (const ElementPtr &element : page) {
                element->rotate({0, 0}, turn);
                element->finalizeGeometry();
            }
    }

    ElementList page;

private:
    // Uses the numbers of the generator directly. What a distribution of the standard library
    // makes of them may differ from one library to the next.
    int pick(int count) { return int(_random() % unsigned(count)); }
    bool oneIn(int count) { return pick(count) == 0; }
    // Rounded to whole numbers, so tops that share a side have exactly the same coordinate there
    // before errors are added. Callers that need finer steps divide the result.
    float between(float least, float most)
    {
        return float(std::round(least + (most - least) * float(_random() % 1000) / 1000));
    }
    // Moves each coordinate by up to _error either way. The braces fix the order of the two calls,
    // so x gets the first number.
    Point measured(Point point)
    {
        const auto off = [this] { return _error * (float(_random() % 2001) / 1000 - 1); };
        return {point.x + off(), point.y + off()};
    }
    // Each line gets its own errors at both ends, so corners that met are now up to twice the
    // error apart in x and in y. Half of the lines also change direction. Arcs stay as they are.
    void append(ElementList lines)
    {
        for (const ElementPtr &line : lines) {
            page.push_back(line);
            if (line->type() != ElementType::Line)
                continue;
            Point from = measured(line->start()), to = measured(line->end());
            if (oneIn(2))
                std::swap(from, to);
            line->setStart(from);
            line->setEnd(to);
            line->finalizeGeometry();
        }
    }
    // The lower coordinate is called bottom here and is the front. The side at the other end, the
    // second of the four, becomes the wall.
    Rect addTop(float left, float bottom, float right, float top, bool isOpen = false)
    {
        ElementList sides = rectangle(left, bottom, right, top); // from the left one on clockwise
        sides[1]->setEdgeStyle(kWall);
        // The last side is the one at the lower coordinate, where the leg meets the other top.
        if (isOpen)
            sides.pop_back();
        // Replaces the wall by a chain of points 2 to 20 apart that waver by 0.1. The loop ends 1
        // before the corner, which keeps the last line from getting tiny. The points have their
        // errors already, so the chain goes to the page directly and not through append(), which
        // would add more and tear it apart.
        if (oneIn(3)) { // the wall was measured point by point
            const float step = between(20, 200) / 10;
            Points points;
            for (float x = left; x < right - 1; x += step)
                points.push_back(measured({x, top + between(-2, 2) / 20}));
            points.push_back(measured({right, top}));
            const ElementList wall = chain(points, kWall);
            page.insert(page.end(), wall.begin(), wall.end());
            sides.erase(sides.begin() + 1);
        }
        append(sides);
        // Rect takes top, left, bottom and right, and its top is the least y. So the names are the
        // reverse of those of the parameters, and a seam across runs from top.top at the front to
        // top.bottom at the wall.
        _tops.push_back(Rect(bottom, left, top, right));
        return _tops.back();
    }
    void addSeam(Point from, Point to)
    {
        page.push_back(makeStraightSeam(measured(from), measured(to), kSeamEdge));
        // Holes on a seam appear only where nothing is measured with errors. They lie at four
        // fifths of its length: at y = 48 for a seam from y = 0 to 60.
        if (_isDrilled && _error == 0 && oneIn(2))
            page.push_back(faucetHole({0.2f * from.x + 0.8f * to.x, 0.2f * from.y + 0.8f * to.y}));
    }
    void addSeamAcross(const Rect &top, float from = 0)
    {
        // Leaves 30 at the right, so a step of 10 still ends 20 before the side. The height of the
        // step is an absolute y, which fits only tops with their front at y = 0, as all have that
        // are passed here.
        const float at = between(top.left + from + 20, top.right - 30), half = between(20, 35);
        if (oneIn(4)) // with a step
            page.push_back(seam({{at, top.top}, {at, half}, {at + 10, half}, {at + 10, top.bottom}}).front());
        else
            addSeam({at, top.top}, {at, top.bottom});
    }
    void addOpenings(const Rect &top)
    {
        if (_isDrilled && oneIn(2))
            page.push_back(faucetHole({between(top.left + 5, top.right - 5), top.top + 45}));
        // A kitchen with holes gets no sinks, and otherwise about every second top stays without
        // one.
        if (_isDrilled || oneIn(2))
            return;
        // The opening may begin 10 left of the top or end up to half its width less 10 beyond it,
        // so it can lie across the seam to a neighbor or stick out at the side.
        const float width = between(30, 80), left = between(top.left - 10, top.right - 10 - width / 2);
        float front = top.top + between(5, 10), back = top.top + 45;
        // One in four is open to the front, like an apron sink or a range, and either ends at the
        // front edge or stands out by 4.
        if (oneIn(4))
            front = top.top - (oneIn(3) ? 0 : 4);
        ElementList sides = oneIn(4) ? circle({left + width / 2, (front + back) / 2}, (back - front) / 2)
            : oneIn(4)               ? roundedRectangle(left, front, left + width, back, 3)
                                     : rectangle(left, front, left + width, back);
        // Half of the openings are loose lines and the others one group, which have to be cut by a
        // seam in the same way.
        if (oneIn(2))
            return page.insert(page.end(), sides.begin(), sides.end()), void();
        const auto group = std::make_shared<DropInElement>();
        *group->elements() = sides;
        group->finalizeDropInCreation();
        page.push_back(group);
    }

    // Has to be declared before _isDrilled, which draws its number from it while the members are
    // initialized.
    std::mt19937 _random;
    float _error;
    const bool _isDrilled = oneIn(4); // in place of sinks, in which no hole would be one
    std::vector<Rect> _tops; // front is where y is least
};

// For a longer hunt: test_commands --gtest_filter='*RandomKitchens*' --seconds 600 [--seed 1]
TEST_F(PullApartTest, RandomKitchensKeepTheirPieces)
{
    QElapsedTimer timer;
    timer.start();
    // The loop ends with the time or with the last seed, whichever comes first. To repeat one
    // kitchen, give its number as both --seed and --last.
    const qint64 seconds = option("--seconds", 3);
    const unsigned last = option("--last", std::numeric_limits<int>::max());
    int pulls = 0;
    std::vector<std::string> refused;
    for (unsigned seed = option("--seed", 1); seed <= last && timer.elapsed() < 1000 * seconds; ++seed) {
        // Every even seed is drawn without errors, the odd ones with 0.05 to 0.3 in turn.
        constexpr float kErrors[] = {0, 0.05f, 0, 0.1f, 0, 0.2f, 0, 0.3f};
        const ElementList drawn = RandomKitchen(seed, kErrors[seed % 8]).page;
        // Some random drawings give no stone or have errors from the start. They are passed over,
        // as there would be nothing to compare.
        const auto before = stoneOf(drawn);
        if (!before || before->empty())
            continue;
        show(drawn);
        const std::vector<QByteArray> state = backup(cloneTree(page(), true));
        for (unsigned i = 0; i < 3; ++i) {
            // Collected anew for each pull, since the one before may have changed the page. Sides
            // in the style of a seam are among them, not only seam elements.
            ElementList seams;
            for (const ElementPtr &element : page())
                if (!element->isDeleted && isSeam(*element))
                    seams.push_back(element);
            if (seams.empty())
                break;
            const std::string place = "seed " + std::to_string(seed) + " pull " + std::to_string(i);
            SCOPED_TRACE(place);
            // Seam and distance follow from the seed and the number of the pull, so a failure can
            // be repeated from its trace. With seed 1 the first two pulls go by 5.08 and the third
            // by 100.
            const Outcome outcome
                = pull(seams[(seed * 7 + i * 3) % seams.size()], (seed + i) % 3 ? 5.08f : 100);
            // Pulls that never got as far as the last tap, with no piece bound or no free place,
            // are not counted.
            pulls += outcome == Pulled || outcome == Refused;
            if (outcome == Refused)
                refused.push_back(place);
            // Checked after every outcome, since a pull that was refused must not change the
            // stones either. The comparison is always with the first state, so small losses cannot
            // add up unseen.
            const auto after = stoneOf(page());
            ASSERT_TRUE(after && areAlike(*after, *before))
                << testing::PrintToString(*before) << " became "
                << (after ? testing::PrintToString(*after) : "a refused page");
        }
        // Brings back all pulls of this kitchen at once.
        while (undo()) { }
        ASSERT_EQ(backup(cloneTree(page(), true)), state) << "seed " << seed << " was not undone";
    }
    EXPECT_GT(pulls, 0);
    // Allows one refusal and one more for each full hundred of pulls: 3 of 250. The message names
    // the seed and pull of each.
    EXPECT_LE(int(refused.size()), 1 + pulls / 100) << testing::PrintToString(refused);
    RecordProperty("refused", testing::PrintToString(refused) + " of " + std::to_string(pulls));
}

} // namespace
