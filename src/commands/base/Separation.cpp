/*
 * Works out what changes on a page when one of its pieces is pulled away along seams. The page
 * itself stays as it is: the result names the elements that go, move or are cut shorter, and holds
 * the new ones to add. result() builds the pieces anew with the chosen seams and finds the pulled
 * one among them. Outlines that are affected are traced back to the page's lines, which are shared
 * out between the pieces; what is no side is then moved, split or dropped. The steps hand on their
 * findings in members, so their order matters.
 */
#include "commands/base/Separation.h"

#include "commands/base/PieceContents.h"
#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/elements/SeamLineElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Gaps.h"
#include "shapes/SeamGeometry.h"

#include <set>

namespace vardel {

Separation::Separation(const SeamedPage &page, bool keepsMost)
    : _page(page)
    , _context(page.context)
    , _was(page.built.pieces[page.piece])
    , _keepsMost(keepsMost)
    , _chosen(page.seams)
{
    _result.way = page.way;
    // Without keepsMost, seam lines with stone on both sides are chosen as well, so the page comes
    // apart at these, too.
    if (!keepsMost)
        for (const ElementPtr &element : page.elements)
            if (element->type() == ElementType::SeamLine && !partsBetweenStone(*element).empty())
                _chosen.insert(element->uuid);
    // Taken once _chosen is complete, since later steps measure sides, openings and crossings
    // against these lines.
    _seams = linesOfSeams(page.elements, _chosen);
}

// Of a seam
ElementList Separation::partsBetweenStone(const Element &seam) const
{
    // Looks at the pieces as they were built for the page, not at those that result() builds, so
    // the answer does not change between the steps. Both neighbours have a side along the seam;
    // the check against the parts already found keeps one of the two. An empty list means that the
    // seam does not part any stone.
    const ElementList lines = linesOfSeams(_page.elements, {seam.uuid});
    ElementList parts;
    for (const Piece &piece : _page.built.pieces)
        for (const ElementPtr &side : piece.outline)
            if (hasStyle(*side, kSeam, _context.styles) && leadsAlong(*side, lines)
                && !leadsAlong(*side, parts, 0)
                && std::ranges::any_of(_page.built.pieces, [&](const Piece &other) {
                       return &other != &piece && other.polygon.pointCloseToOutline(side->mid(), kWidestGap);
                   }))
                parts.push_back(side);
    return parts;
}

// Not where it lies at a seam or on other pieces, too, or takes much of its own.
bool Separation::canStay(const Opening &opening) const
{
    constexpr float kFar = 0.8f;
    // Share of the piece with its holes filled. For an area of 2.0 with holes of 1.0 the limit is
    // 0.4 * 3.0 = 1.2, so the opening may stay; holes of 1.5 exceed 0.4 * 3.5 = 1.4.
    constexpr double kMostOfPiece = 0.4;
    // Compares boxes, not the lines themselves: a slanted seam counts over its whole bounding box,
    // so an opening may be refused although the seam passes at some distance.
    const auto isAtSeam = [this](const ElementPtr &side) {
        return std::ranges::any_of(_seams, [box = boxAround(*side, kFar)](const ElementPtr &seam) {
            return seam->boundingBox().intersectRect(box);
        });
    };
    if (!_keepsMost || std::ranges::any_of(opening.sides, isAtSeam))
        return false;
    // An opening that is not beside the pulled piece is not affected by its size, so the tests
    // below do not apply.
    if (!opening.isBeside(_was.polygon))
        return true;
    double area = 0;
    for (const Polygon &hole : opening.holes)
        area += hole.area();
    // Pieces are told apart by address. An opening that has a second piece beside it cannot go
    // along whole with the first.
    return area <= kMostOfPiece * (_was.area + area)
        && std::ranges::none_of(_page.built.pieces, [&](const Piece &piece) {
               return &piece != &_was && opening.isBeside(piece.polygon);
           });
}

// Flattens the elements into _lines, going down into containers. For a nested line the outermost
// container is noted, because that is the element of the page to dissolve when the line becomes a
// side. The first call passes no container. Deleted and chosen elements are passed over together
// with what is in them.
void Separation::collectLines(const ElementList &elements, const ElementPtr &container)
{
    for (const ElementPtr &element : elements) {
        if (element->isDeleted || _chosen.contains(element->uuid))
            continue;
        const ElementPtr outer = container ? container : element;
        if (element->isLinear() && hasNonDefaultEdge(*element, _context.styles)) {
            _lines.push_back(element);
            _lineOf.insert(element->uuid, element);
            if (container)
                _containers.insert(element->uuid, container);
        } else if (const ElementList *members = element->elements()) {
            collectLines(*members, outer);
        }
    }
}

// Built sides may have corners where something else has ended on them.
bool Separation::Run::goesOn(const ElementPtr &next, const Element &nextSide) const
{
    // If either side comes from a line of the page, both must come from the same one. New sides
    // have no line to compare, so they must be straight, parallel and of one style; new arcs stay
    // runs of their own.
    if (line || next)
        return line == next;
    return side->type() == ElementType::Line && nextSide.type() == ElementType::Line
        && side->edgeStyle == nextSide.edgeStyle
        && geometry::areLinesParallel(side->start(), side->end(), nextSide.start(), nextSide.end());
}

// Joins neighbouring sides that belong together to one run with the corners where it begins and
// ends. The corners come from the joints with the side before and the side after; the indices wrap
// round, since the outline is closed.
std::vector<Separation::Run> Separation::runsOf(std::size_t piece) const
{
    const ElementList &outline = _built.pieces[piece].outline;
    std::vector<Run> runs;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const ElementPtr &side = outline[i];
        const Joint entry(*outline[(i + outline.size() - 1) % outline.size()], *side);
        const Joint exit(*side, *outline[(i + 1) % outline.size()]);
        ElementPtr line = lineOf(side);
        // A side along a chosen seam may run over a line of the page that has another style. The
        // side then counts as new and keeps the style of the seam, instead of taking up a part of
        // that line.
        if (line && hasStyle(*side, kSeam, _context.styles) && !hasStyle(*line, kSeam, _context.styles)
            && leadsAlong(*side, _seams))
            line = nullptr;
        if (!runs.empty() && runs.back().goesOn(line, *side))
            runs.back().to = exit.exit;
        else
            runs.push_back({line, side, entry.entry, exit.exit});
    }
    // The outline may begin in the middle of a run. With sides from the lines A, B, C, A, the last
    // run is joined to the first, which takes over its beginning, and three remain. A single run
    // must not be tested: it could go on in itself and would be removed.
    if (runs.size() > 1 && runs.back().goesOn(runs.front().line, *runs.front().side)) {
        runs.front().from = runs.back().from;
        runs.pop_back();
    }
    return runs;
}

// How far the end of a line may lie from that of the side that it became, and still be left alone. Beside a
// new side it was cut, and openings may stick out of the stone by less.
float Separation::reachBeside(const Run &run, const Run &other) const
{
    // Reads the line without a test, so run must have one; for other it is checked first.
    const auto isOfOpening = [this](const Run &each) { return _sidesOfOpenings.contains(each.line->uuid); };
    if (isOfOpening(run))
        return geometry::kEqualityTolerance;
    return other.line && !isOfOpening(other) ? kFarthestCorner : kTouches;
}

// From the line's start to its end
Segment Separation::placeOf(const Run &run, const Run &before, const Run &after) const
{
    const Element &line = *run.line;
    const auto *arc = as<ArcElement>(&line);
    // How far along the line a point lies, seen from its start. Comparing both corners of the run
    // tells in which direction the outline follows the line.
    const auto wayTo = [&](Point point) {
        return arc ? arc->distanceOnArc(arc->start(), point)
                   : as<LineElement>(&line)->project(point).distance(line.start());
    };
    // An end within reach becomes exactly the line's own, so that shareLines() finds it unchanged
    // and notes no cut. Any other point is brought onto the arc, or taken as it is for a straight
    // line.
    const auto on = [&](Point point, Point end, const Run &other) {
        return point.closeTo(end, reachBeside(run, other)) ? end
            : arc                                          ? arc->getPointPerpendicularToPoint(point)
                                                           : point;
    };
    // The outline runs against the line here. A run from 100 to 40 on a line from 0 to 100 gives
    // the place 40 to 100: the start is judged by the run after it, the end by the one before.
    if (wayTo(run.to) < wayTo(run.from))
        return {on(run.to, line.start(), after), on(run.from, line.end(), before)};
    return {on(run.from, line.start(), before), on(run.to, line.end(), after)};
}

// The line given belongs to the page and stays untouched. The geometry of the copy is finalized
// after both ends are set.
static ElementPtr copyAt(const Element &line, Segment place)
{
    const ElementPtr copy = line.clone();
    copy->edgeStyle = line.edgeStyle;
    copy->setStart(place.a);
    copy->setEnd(place.b);
    copy->finalizeGeometry();
    return copy;
}

// The one that goes, those along the seams and at openings that do not stay, and all that share a line with
// one of these.
std::vector<bool> Separation::findPiecesToClose() const
{
    std::vector<bool> isToClose(_built.pieces.size());
    std::set<ElementPtr> lines;
    // The answer for a piece can turn from no to yes while lines grows, which is why the loop
    // below asks again.
    const auto isCut = [&](std::size_t piece) {
        return piece == _piece
            || std::ranges::any_of(
                   _built.pieces[piece].outline,
                   [this](const ElementPtr &side) {
                       return hasStyle(*side, kSeam, _context.styles) && leadsAlong(*side, _seams);
                   })
            || std::ranges::any_of(_built.pieces[piece].outline, [&](const ElementPtr &side) {
                   const ElementPtr line = lineOf(side);
                   return line && (lines.contains(line) || _sidesOfOpenings.contains(line->uuid));
               });
    };
    // Repeats until a pass finds nothing new. If piece 2 goes and shares a line with piece 0, the
    // first pass marks 2 after it has looked at 0, and the second finds 0 through that line. It
    // must end, as a piece is marked once at most.
    for (bool isNew = true; std::exchange(isNew, false);)
        for (std::size_t i = 0; i < isToClose.size(); ++i)
            if (!isToClose[i] && isCut(i)) {
                isToClose[i] = isNew = true;
                // New sides have no line and enter a null here. The test for null in isCut keeps
                // pieces from counting as neighbours just because both have new sides.
                for (const ElementPtr &side : _built.pieces[i].outline)
                    lines.insert(lineOf(side));
            }
    return isToClose;
}

// Splits the outline of a piece into stretches of the page's lines, which wait in _parts for
// shareLines(), and new sides, which go straight into the result.
void Separation::addOutline(std::size_t piece)
{
    const std::vector<Run> runs = runsOf(piece);
    Points ends; // of the page's lines, at which new ones begin
    // Runs on lines come first, because the new sides below are fitted to the ends collected here.
    for (std::size_t i = 0, count = runs.size(); i < count; ++i)
        if (runs[i].line) {
            const Segment place = placeOf(runs[i], runs[(i + count - 1) % count], runs[(i + 1) % count]);
            _parts[runs[i].line].push_back({piece, place, runs[i].side->edgeStyle});
            ends.insert(ends.end(), {place.a, place.b});
        }
    for (const Run &run : runs) {
        if (run.line)
            continue;
        // A straight run may cover several built sides, so it takes the corners of the run. A new
        // arc is a run of its own and keeps its ends.
        const bool isLine = run.side->type() == ElementType::Line;
        const ElementPtr side = copyAt(
            *run.side, isLine ? Segment{run.from, run.to} : Segment{run.side->start(), run.side->end()});
        if (isLine) {
            // Takes the nearest collected end if it is within kTouches, so that the outline closes
            // without a small gap. Otherwise, or if there are no ends, the point stays as it is.
            const auto endNear = [&ends](Point point) {
                const auto nearest
                    = std::ranges::min_element(ends, {}, [point](Point end) { return end.distance(point); });
                return nearest != ends.end() && nearest->closeTo(point, kTouches) ? *nearest : point;
            };
            side->setStart(endNear(side->start()));
            side->setEnd(endNear(side->end()));
            side->finalizeGeometry();
        }
        // Shifted after the fitting, since the collected ends are places from before the pull.
        if (piece == _piece)
            side->offset(_result.way.x, _result.way.y);
        _result.added.push_back(side);
    }
}

// Each line goes on as the part at its start. The others are new, and so is all that lay in a group.
void Separation::shareLines()
{
    QSet<QUuid> dissolved;
    for (const ElementPtr &line : _lines) {
        const auto found = _parts.find(line);
        if (found == _parts.end())
            continue;
        std::vector<Part> &parts = found->second;
        const auto container = _containers.find(line->uuid);
        // Distances are rounded so that parts beginning at nearly the same place, say 0.2 and 0.4,
        // compare as equal and keep the order in which the pieces were added.
        std::ranges::stable_sort(parts, {}, [&line](const Part &part) {
            return std::lround(part.place.a.distance(line->start()));
        });
        for (const Part &part : parts) {
            const bool isMoved = part.piece == _piece;
            // The first part is the line itself and keeps its identity, unless it lay in a
            // container. If a line from 0 to 100 is divided at 60 and the far part is pulled, the
            // line is cut to 0 to 60, and a copy from 60 to 100 is added, shifted by the way.
            if (container == _containers.end() && &part == &parts.front()) {
                // The place is noted as it was before the pull, even if the line also moves. A
                // line that keeps both ends gets no entry.
                if (!part.place.a.equals(line->start()) || !part.place.b.equals(line->end()))
                    _result.cut.insert(line->uuid, part.place);
                if (isMoved)
                    _result.moved.insert(line->uuid);
                continue;
            }
            _result.added.push_back(copyAt(*line, part.place));
            if (hasStyle(*line, kDrillHole, _context.styles)) // half of a hole is sawn
                _result.added.back()->edgeStyle = part.edgeStyle;
            if (isMoved)
                _result.added.back()->offset(_result.way.x, _result.way.y);
        }
        // Marks the line as a side, so that the steps after this neither copy it again nor drop
        // it.
        _used.insert(line->uuid);
        if (container != _containers.end())
            dissolved.insert((*container)->uuid);
    }
    for (const Opening &opening : _openings) // a group with whole openings on either side
        if (opening.elements.front()->type() == ElementType::DropIn
            && std::ranges::count_if(
                   _built.pieces, [&opening](const Piece &piece) { return opening.isBeside(piece.polygon); })
                > 1)
            dissolved.insert(opening.elements.front()->uuid);
    // Needs _used to be complete: result() has entered the lines of unaffected pieces, and the
    // loop above the others. The holes must be collected before the loop below, where
    // isLeftInGap() reads them.
    for (const Opening &opening : _openings)
        if (holdsSide(opening.sides))
            append(_gaps, opening.holes);
    for (const ElementPtr &element : _page.elements)
        if (dissolved.contains(element->uuid) || _chosen.contains(element->uuid) || isLeftInGap(element))
            dissolve(*element);
}

// A hole that is drilled cannot lie on a seam that cut the stone. Tops that have sides of their own there
// share it.
bool Separation::isLost(const Element &hole) const
{
    const auto *circle = as<EllipseElement>(&hole);
    if (!circle || !circle->isATapHole(_context.styles))
        return false;
    int cut = 0; // pieces: a single one has the chosen seam as a side of its own
    // Two intersections mean that the side leads right through the circle; one that ends inside
    // meets it once and does not count. A side that comes from a line of the page settles it: the
    // hole stays.
    for (const Piece &piece : _built.pieces)
        for (const ElementPtr &side : piece.outline)
            if (circle->getIntersections(*side, true).size() > 1) {
                if (lineOf(side))
                    return false;
                ++cut;
            }
    return cut > 1;
}

// Relies on _used, so the answer holds once shareLines() has shared out the lines.
bool Separation::holdsSide(const ElementList &lines) const
{
    return std::ranges::any_of(lines, [this](const ElementPtr &line) { return _used.contains(line->uuid); });
}

// Drawn in an opening that has become a part of the outlines, such as a drain: it would be a piece now.
bool Separation::isLeftInGap(const ElementPtr &element) const
{
    // For other kinds of elements the list stays empty, and the answer is no.
    ElementList lines;
    if (element->isLinear() || element->type() == ElementType::Ellipse
        || element->type() == ElementType::DropIn)
        addLines(lines, {element});
    const auto isEdge = [this](const ElementPtr &line) { return hasNonDefaultEdge(*line, _context.styles); };
    const auto isAround = [&element](const Polygon &hole) { return liesIn(hole, *element); };
    const auto isBelow = [center = element->boundingBox().center()](const Piece &piece) {
        return piece.polygon.containsPoint(center);
    };
    return std::ranges::any_of(lines, isEdge) && std::ranges::any_of(_gaps, isAround)
        && std::ranges::none_of(_built.pieces, isBelow);
}

// Entries in the result go by identity. With new ones, down to nested members, a copy is not hit
// by what was noted for its original.
static void giveNewIds(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        element->uuid = newId();
        if (const ElementList *members = element->elements())
            giveNewIds(*members);
    }
}

// What was no side in there goes with the piece in which it lies, still as a group.
void Separation::dissolve(const Element &container)
{
    if (!container.elements()) { // a line in the style of a seam, or what was left in the gap
        if (!_used.contains(container.uuid))
            _result.gone.insert(container.uuid);
        return;
    }
    _result.gone.insert(container.uuid);
    // Other containers, such as seam lines, go together with what is in them.
    if (container.type() != ElementType::DropIn)
        return;
    ElementList lines, references, taken, left;
    const Polygon &piece = _built.pieces[_piece].polygon;
    // Decides for the whole set by the middle of its common box, so that connected lines are not
    // torn apart. The copies keep their old place here; addRest() shifts them.
    const auto add = [&](const ElementList &elements) {
        ElementList copies = cloneTree(elements, true);
        giveNewIds(copies);
        append(piece.containsPoint(boundingBoxOf(elements).center()) ? taken : left, copies);
    };
    for (const ElementPtr &member : *container.elements()) {
        if (member->isDeleted)
            continue;
        // Lines wait until the loop is done, because chains can be formed only when all are known.
        // Lines for reference are kept apart, so that they do not link up with edges.
        if (member->isLinear()) {
            (hasNonDefaultEdge(*member, _context.styles) ? lines : references).push_back(member);
            continue;
        }
        // shareLines() has already added the sides as lines of the page, so a member that holds
        // one is not copied again.
        ElementList sides;
        addLines(sides, {member});
        if (holdsSide(sides) || isLost(*member))
            continue;
        isLeftInGap(member) ? dissolve(*member) : add({member});
    }
    const auto isLeft = [this](const ElementPtr &line) { return isLeftInGap(line); };
    // One line that became a side or is left in a gap rules out its whole chain.
    for (const ElementList &chain : chainsOf(lines, _context))
        if (!holdsSide(chain) && std::ranges::none_of(chain, isLeft))
            add(chain);
    for (const ElementList &chain : chainsOf(references, _context))
        add(chain);
    addRest(container, taken, left);
}

// Lines for reference, which may lead far beyond their piece, are a group of their own: a group lies where
// its middle lies.
void Separation::addRest(const Element &container, ElementList taken, ElementList left)
{
    const auto isNoLineForReference = [this](const ElementPtr &element) {
        return !element->isLinear() || hasNonDefaultEdge(*element, _context.styles);
    };
    for (ElementList *part : {&taken, &left}) {
        // stable_partition returns the range that failed the test, here the lines for reference,
        // so its beginning is where the two parts meet.
        const auto lines = std::ranges::stable_partition(*part, isNoLineForReference).begin();
        for (ElementList rest : {ElementList(part->begin(), lines), ElementList(lines, part->end())}) {
            // Two or more elements from a drop-in form a new one: a sink, a text and two reference
            // lines that go along give two groups. A single element, or the contents of another
            // container, are added as they are.
            if (rest.size() > 1 && container.type() == ElementType::DropIn) {
                const auto group = std::make_shared<DropInElement>();
                *group->elements() = std::move(rest);
                group->edgeStyle = container.edgeStyle;
                group->finalizeDropInCreation();
                rest = {group};
            }
            // Done after grouping, so that a group is shifted once as a whole. Callers must pass
            // the elements unshifted.
            for (const ElementPtr &element : rest)
                if (part == &taken)
                    element->offset(_result.way.x, _result.way.y);
            append(_result.added, rest);
        }
    }
}

// Sides of new outlines that lay in a group with other things are lines of the page now. All else stays in a
// group with what goes the same way.
void Separation::regroup()
{
    const auto isChanged = [this](const ElementPtr &member) {
        return _parts.contains(member) || _result.gone.contains(member->uuid)
            || _result.moved.contains(member->uuid);
    };
    // A group without a changed member is left alone, with its identity.
    for (const auto &[group, members] : _page.groups) {
        if (std::ranges::none_of(members, isChanged))
            continue;
        _result.gone.insert(group->uuid);
        ElementList taken, left;
        for (const ElementPtr &member : members) {
            if (member->isDeleted || _result.gone.contains(member->uuid))
                continue;
            const bool isMoved = _result.moved.contains(member->uuid), isSide = _parts.contains(member);
            const ElementPtr copy = cloneTree({member}, true).front();
            giveNewIds({copy});
            // The cut is noted for the original, so the copy needs it applied here, before any
            // shift, because the place is from before the pull.
            if (const auto place = _result.cut.find(member->uuid); place != _result.cut.end()) {
                copy->setStart(place->a);
                copy->setEnd(place->b);
                copy->finalizeGeometry();
            }
            // Sides do not pass through addRest() and are shifted here; the other members are
            // shifted there and would otherwise move twice.
            if (isSide && isMoved)
                copy->offset(_result.way.x, _result.way.y);
            (isSide ? _result.added : isMoved ? taken : left).push_back(copy);
        }
        addRest(*group, taken, left);
    }
}

// Lines that were drawn once more over a side, or with an opening that has become a part of the outlines,
// would bridge the gap.
void Separation::dropCoveredLines()
{
    std::set<std::size_t> closed;
    for (const auto &[line, parts] : _parts)
        for (const Part &part : parts)
            closed.insert(part.piece);
    QSet<QUuid> remains, stays;
    for (const Opening &opening : _openings) {
        // An opening with a side in the outlines gives up its other lines, too. One without keeps
        // its lines, which the loop below passes over.
        QSet<QUuid> &sides = holdsSide(opening.sides) ? remains : stays;
        for (const ElementPtr &side : opening.sides)
            sides.insert(side->uuid);
    }
    ElementList outside;
    for (const ElementPtr &line : _lines) {
        if (_used.contains(line->uuid) || stays.contains(line->uuid) || _containers.contains(line->uuid))
            continue;
        // Start, middle and end must all be near the outline. A chord with both ends on it, but
        // its middle far inside, is therefore not taken for a copy of a side.
        const auto isOnSide = [&](std::size_t piece) {
            const Polygon &polygon = _built.pieces[piece].polygon;
            return polygon.pointCloseToOutline(line->start(), kWidestGap)
                && polygon.pointCloseToOutline(line->mid(), kWidestGap)
                && polygon.pointCloseToOutline(line->end(), kWidestGap);
        };
        const auto isOn = [&](const Piece &piece) { return piece.polygon.containsPoint(line->mid()); };
        if (remains.contains(line->uuid) || leadsAlong(*line, _seams)
            || std::ranges::any_of(closed, isOnSide))
            _result.gone.insert(line->uuid);
        else if (!_page.options.ignoreErrors && std::ranges::none_of(_built.pieces, isOn))
            outside.push_back(line);
    }
    // Loose lines beside the stone go as a whole chain if one of them touches an end of a line
    // that became a side; other chains stay.
    for (const ElementList &chain : chainsOf(outside, _context))
        if (std::ranges::any_of(_parts, [&chain](const auto &side) {
                return std::ranges::any_of(chain, [&side](const ElementPtr &line) {
                    return line->isCloseToEndpoint(side.first->start())
                        || line->isCloseToEndpoint(side.first->end());
                });
            }))
            for (const ElementPtr &line : chain)
                _result.gone.insert(line->uuid);
}

// A line that is no side would stick out of the stone: each piece gets its part.
void Separation::moveStray(const Element &line)
{
    ElementList parts{copyAt(line, {line.start(), line.end()})};
    // Crossings are found on the untouched line and tried on the parts made so far. The loop goes
    // by index and asks for the size anew, as push_back() adds to the list it runs over.
    for (const ElementPtr &seam : _seams)
        for (const Point crossing : line.getIntersections(*seam, true))
            for (std::size_t i = 0; i < parts.size(); ++i)
                if (parts[i]->shortestDistanceToPoint(crossing) <= kMeets)
                    if (const ElementPtr rest = splitElementAtPoint(*parts[i], crossing))
                        parts.push_back(rest);
    const Polygon &piece = _built.pieces[_piece].polygon;
    for (const ElementPtr &part : parts) {
        const bool isMoved = liesIn(piece, *part);
        // The first part stands for the line of the page and is entered by identity; the others
        // are new elements.
        if (part != parts.front()) {
            _result.added.push_back(part);
            if (isMoved)
                part->offset(_result.way.x, _result.way.y);
        } else if (isMoved) {
            _result.moved.insert(line.uuid);
        }
    }
    if (parts.size() > 1)
        _result.cut.insert(line.uuid, {parts.front()->start(), parts.front()->end()});
}

bool Separation::leadsThroughOpening(const Element &seam) const
{
    const auto isCrossed
        = [&seam](const ElementPtr &side) { return !seam.getIntersections(*side, true).empty(); };
    // A seam that lies wholly within a hole crosses no side, so its start is tested as well.
    const auto isAround = [&seam](const Polygon &hole) { return hole.containsPoint(seam.start()); };
    // Openings that stay are no longer in _openings, so a seam through one of them is not trimmed.
    return std::ranges::any_of(_openings, [&](const Opening &opening) {
        return std::ranges::any_of(opening.sides, isCrossed) || std::ranges::any_of(opening.holes, isAround);
    });
}

// What led through an opening that is a part of the outlines now would lead out of the stone.
void Separation::trimSeam(const Element &seam)
{
    _result.gone.insert(seam.uuid);
    // Each stretch with stone on both sides becomes a seam line of its own in the old style; if
    // there is none, the seam simply goes.
    for (const ElementPtr &part : partsBetweenStone(seam)) {
        const auto rest = std::make_shared<SeamLineElement>(seam.edgeStyle);
        rest->elements()->push_back(copyAt(*part, {part->start(), part->end()}));
        _result.added.push_back(rest);
    }
}

// Settles what is still open after the outlines are done: such elements move, go, are split, or
// stay without an entry.
void Separation::moveContents()
{
    ElementList others;
    // Leaves out what is already decided, so it has to be read after shareLines() and
    // dropCoveredLines().
    QSet<QUuid> known = _result.gone + _used + _chosen;
    for (const Opening &opening : _kept) {
        const bool isMoved = opening.isBeside(_was.polygon);
        for (const ElementPtr &element : opening.elements) {
            known.insert(element->uuid);
            if (isMoved)
                _result.moved.insert(element->uuid);
            else
                others.push_back(element); // such as a drain in one that is moved
        }
    }
    for (const ElementPtr &element : _page.elements)
        if (element->isDeleted || known.contains(element->uuid)) {
            continue;
        } else if (isLost(*element)) {
            _result.gone.insert(element->uuid);
        } else if (element->type() == ElementType::AnnotationLineMeasurement) {
            // A length of the pulled piece goes along and one of the others stays; in the
            // remaining case it is removed.
            const LengthOf owner = ownerOf(*element, _built.pieces, _piece, _seams);
            if (owner != LengthOf::Others)
                (owner == LengthOf::Piece ? _result.moved : _result.gone).insert(element->uuid);
        } else if (element->type() == ElementType::SeamLine && leadsThroughOpening(*element)) {
            trimSeam(*element);
        } else if (element->isLinear() && hasNonDefaultEdge(*element, _context.styles)) {
            moveStray(*element);
        } else {
            others.push_back(element);
        }
    _result.moved += contentsOf(_built.pieces[_piece].polygon, others);
    // What lies in the hole of an opening that goes along is asked for separately, with the hole
    // as the area.
    for (const Opening &opening : _kept)
        for (const Polygon &hole : opening.holes)
            if (opening.isBeside(_was.polygon))
                _result.moved += contentsOf(hole, others);
}

// The steps build on each other: each one reads what those before it have left in the members.
std::optional<PulledPiece> Separation::result()
{
    _openings = findOpenings(_page.elements, _page.built.pieces, _context);
    QSet<QUuid> left;
    for (const Opening &opening : _openings)
        if (canStay(opening)) {
            _kept.push_back(opening);
            for (const ElementPtr &element : opening.elements)
                left.insert(element->uuid);
        }
    std::erase_if(
        _openings, [&left](const Opening &opening) { return left.contains(opening.elements.front()->uuid); });
    ElementList elements;
    // Openings that stay are left out of the new build. So are seams that part stone but were not
    // chosen, so that the pieces do not end at them.
    for (const ElementPtr &element : _page.elements)
        if (!element->isDeleted && !left.contains(element->uuid)
            && (element->type() != ElementType::SeamLine || _chosen.contains(element->uuid)
                || partsBetweenStone(*element).empty()))
            elements.push_back(element);
    _built = buildPieces(elements, _context, _page.options);
    const Point within = pointWithin(_was.polygon), center = _was.polygon.boundingBox().center();
    const auto isIt = [within](const Piece &piece) { return piece.polygon.containsPoint(within); };
    // Pieces that contain the point win, and among these the one whose middle is nearest to the
    // old one: with distances of 5 and 30, (true, -5) is greater than (true, -30).
    const auto piece
        = std::ranges::max_element(_built.pieces, {}, [&](const Piece &piece) { // they may overlap
              return std::pair(isIt(piece), -center.distance(piece.polygon.boundingBox().center()));
          });
    // If no piece contains the point, or the build reports errors, there is no result.
    if (piece == _built.pieces.end() || !isIt(*piece) || !_built.errors.empty())
        return {};
    _piece = std::size_t(piece - _built.pieces.begin());
    collectLines(elements, {});
    for (const Opening &opening : _openings)
        for (const ElementPtr &side : opening.sides)
            _sidesOfOpenings.insert(side->uuid);
    // Needs _piece, the collected lines and _sidesOfOpenings, which are set just above.
    const std::vector<bool> isToClose = findPiecesToClose();
    // Pieces that are not affected keep their lines whole. Marking these as used keeps the later
    // steps from dropping or moving them.
    for (std::size_t i = 0; i < _built.pieces.size(); ++i)
        if (isToClose[i])
            addOutline(i);
        else
            for (const ElementPtr &side : _built.pieces[i].outline)
                if (const ElementPtr line = lineOf(side))
                    _used.insert(line->uuid);
    shareLines();
    dropCoveredLines();
    moveContents();
    // Comes last, because it reads what all steps before have entered as gone, moved or cut.
    regroup();
    // The result is moved out and the members stay filled, so a Separation is good for one call.
    return std::move(_result);
}

} // namespace vardel
