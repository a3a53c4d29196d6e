/*
 * Finds the piece that chosen seams bound, on copies of the page's outline elements. The
 * constructor does the cutting in a set order: groups at seams are opened, sides that tops share
 * become seams, parts outside the stone are dropped, and what a seam ends on is split there.
 * findPiece() then walks from the first bound until the way closes, and cutOpenings() halves what
 * the seams cross. These steps share _elements and _bounds, and note in _replaced and _shortened
 * what became of the page's elements. contents() reads the result; an empty _piece means that none
 * was found.
 */
#include "commands/base/SeamCut.h"

#include "core/Geometry.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/CommonSides.h"
#include "shapes/Faces.h"
#include "shapes/Gaps.h"

namespace vardel {

static constexpr double kNear = geometry::kDoublePointDistanceEqualityTolerance;
static constexpr int kMostAttempts = 1000; // at finding a way round

// An arc in the style of a seam is one only as a member of a seam line, not by itself.
bool isSeam(const Element &element, const EdgeStyleSetEntity &styles)
{
    return element.type() == ElementType::SeamLine
        || (element.type() == ElementType::Line && styles.is(element.edgeStyle, kSeam));
}

bool SeamCut::isSeam(const Element &element) const
{
    return vardel::isSeam(element, *_styles);
}

static bool isPartOfOutline(const Element &element)
{
    return element.isLinear() || element.type() == ElementType::SeamLine;
}

static double distanceToEnd(const Element &element, Point point)
{
    return std::min(element.start().distance(point), element.end().distance(point));
}

// Orders the sides itself: from the first one's start it takes whichever side has an end nearest
// to the last corner, and goes on from its other end. At least one line or arc must be there.
static Polygon polygonOf(const ElementList &piece)
{
    ElementList sides;
    for (const ElementPtr &element : piece)
        if (element->type() != ElementType::SeamLine)
            sides.push_back(element);
        else
            std::ranges::copy_if(
                *element->elements(), std::back_inserter(sides),
                [](const ElementPtr &member) { return !member->isDeleted && member->isLinear(); });
    Points corners{sides.front()->start()};
    while (!sides.empty()) {
        const auto next = std::ranges::min_element(
            sides, {}, [&](const ElementPtr &side) { return distanceToEnd(*side, corners.back()); });
        const ElementPtr side = *next;
        sides.erase(next);
        // Taken before the arc's points are added, as these change corners.back().
        const Point far = side->findFarthestLineSegmentPoint(corners.back());
        if (const auto *arc = as<ArcElement>(side))
            addApproximatedPointsForArcToPolygon(corners, *arc);
        corners.push_back(far);
    }
    return Polygon(corners);
}

// The lines and arcs of seams
static ElementList linesOf(const ElementList &seams)
{
    ElementList lines;
    for (const ElementPtr &seam : seams)
        append(lines, seam->elements() ? cloneTree(*seam->elements()) : ElementList{seam});
    return lines;
}

SeamCut::SeamCut(const ElementList &page, const EdgeStyleSetEntity &styles, const ElementList &seams)
    : _styles(&styles)
{
    ElementList outlines;
    for (const ElementPtr &element : page)
        if (!element->isDeleted && element->isValid()
            && (isPartOfOutline(*element) || element->type() == ElementType::Ellipse)
            && (isSeam(*element) || !styles.is(element->edgeStyle, kReference)))
            outlines.push_back(element);
    // The copies keep their identity, by which the seams are found among them below.
    _elements = cloneTree(outlines, true);
    for (const ElementPtr &copy : _elements)
        copy->finalizeGeometry();
    // The order of the seams is kept, since findPiece() sets out from the first bound. The steps
    // below may put parts at the end instead.
    for (const ElementPtr &seam : seams)
        for (const ElementPtr &copy : _elements)
            if (copy->uuid == seam->uuid)
                _bounds.push_back(copy);
    if (_bounds.empty())
        return;
    ungroupAtSeams(page);
    std::size_t taken = 0;
    // Outlines are looked for while they are whole, before cutAt() splits any side.
    const std::vector<Outline> drawn = takeCommonSides(taken);
    for (const ElementPtr &seam : ElementList(_bounds))
        dropPartsOutside(seam);
    for (std::size_t i = 0; i < _bounds.size(); ++i) { // it grows by the seams that are cut
        // Kept by value: cutAt() appends to _bounds, which may move its entries.
        const ElementPtr seam = _bounds[i];
        cutAt(*seam, _bounds);
    }
    cutEllipses(_bounds);
    for (const ElementPtr &element : _elements)
        if (!element->isDeleted && isSeam(*element) && !containsElement(_bounds, *element)
            && !isOwnSeam(*element) && dividesOutline(*element))
            _foreignSeams.push_back(element);

    if (taken == 0)
        findPiece();
    std::vector<OpeningCut> besides;
    const ElementList others = _bounds, foreignSeams = _foreignSeams;
    // Among whole tops, the piece is looked for in one at a time. If two seams were taken away, a
    // top with a single part along them is passed over.
    for (const Outline &outline : drawn) {
        if (taken == 0 || outline.seams.size() < taken)
            continue;
        // The walk may not use sides of another top. _otherTops holds those of tops that share a
        // seam, whose sides are not contents of the piece either.
        _otherOutlines.clear();
        _otherTops.clear();
        for (const Outline &other : drawn)
            if (&other != &outline) {
                _otherOutlines += other.sides;
                if (!other.seams.empty())
                    _otherTops += other.sides;
            }
        _foreignSeams = foreignSeams;
        std::erase_if(_foreignSeams, [&outline](const ElementPtr &seam) { // between other tops
            const Point middle = geometry::midPoint(seam->start(), seam->end());
            return !outline.polygon.containsPoint(middle)
                && !outline.polygon.pointCloseToOutline(middle, kWidestGap);
        });
        // Its own seams come first, so that the walk begins on this top; the bounds that were not
        // taken away follow.
        _bounds = outline.seams;
        append(_bounds, others);
        if (!findPiece())
            continue;
        // The neighbours that share a seam cut openings along their own sides, which may lie a gap
        // away from this one's.
        for (const Outline &other : drawn)
            if (&other != &outline && !other.seams.empty())
                besides.emplace_back(linesOf(other.seams), other.polygon, styles);
        break;
    }
    if (!_piece.empty())
        cutOpenings(page, besides);
}

bool SeamCut::findPiece()
{
    const ElementPtr first = _bounds.front();
    const ElementList within = _within;
    // Three rounds, each with its full count of attempts: first, ways that leave an opening's
    // sides within them are refused, then they are let through, and at last the parts in _within
    // need not all be used. On success _within stays as that round had it, on failure it is put
    // back.
    for (const int leniency : {0, 1, 2}) {
        _isNarrow = leniency == 0;
        _within = leniency < 2 ? within : ElementList(); // no piece lies along all of them
        // The first bound is taken as walked: from its end the way has to come back to its start.
        _piece = {first};
        int attempts = kMostAttempts;
        if (walkOn(first->end(), first->start(), attempts))
            return true;
    }
    _within = within;
    _piece.clear();
    return false;
}

// Tops that were drawn as whole outlines lie against each other along a seam: each part of a side there
// becomes one in the style of the seam. Answers the tops that have some along each seam that is taken away.
std::vector<SeamCut::Outline> SeamCut::takeCommonSides(std::size_t &taken)
{
    const auto isBetweenSides = [this](const ElementPtr &seam) {
        const Point middle = geometry::midPoint(seam->start(), seam->end());
        return std::ranges::count_if(
                   _elements,
                   [middle](const ElementPtr &element) {
                       return !element->isDeleted && element->isLinear()
                           && element->shortestDistanceToPoint(middle) <= kWidestGap;
                   })
            > 1;
    };
    if (std::ranges::none_of(_bounds, isBetweenSides)) // large pages take a while
        return {};
    ElementList sides;
    std::vector<ElementPtr> owners;
    for (const ElementPtr &element : _elements) {
        if (element->isDeleted)
            continue;
        if (element->isLinear())
            sides.push_back(element);
        else if (
            element->type() == ElementType::SeamLine && !containsElement(_bounds, *element)
            && !dividesOutline(*element))
            append(sides, *element->elements());
        // owners runs parallel to sides: a line followed by a seam of three members fills four
        // entries, the last three with that seam.
        owners.resize(sides.size(), element);
    }
    const DrawnOutlines drawn(sides);
    std::vector<Outline> outlines(std::size_t(drawn.size()));
    for (std::size_t i = 0; i < sides.size(); ++i)
        if (drawn.of(i) >= 0)
            outlines[std::size_t(drawn.of(i))].sides << owners[i]->uuid;
    for (const ElementPtr &seam : ElementList(_bounds)) {
        if (seam->type() != ElementType::SeamLine || seam->elements()->size() != 1
            || seam->elements()->front()->type() != ElementType::Line)
            continue;
        // If a common side is a member of some seam and not an element by itself, the seam is left
        // as it is.
        const std::vector<CommonSide> common = commonSidesAlong(*seam->elements()->front(), drawn);
        if (common.empty() || !std::ranges::all_of(common, [this](const CommonSide &side) {
                return containsElement(_elements, *side.element);
            }))
            continue;
        // The polygon is taken once, at the outline's first seam, while its sides still have their
        // full length.
        for (const CommonSide &side : common)
            if (Outline &outline = outlines[std::size_t(side.outline)]; outline.seams.empty())
                outline.polygon = polygonOf(drawn[side.outline]);
        ++taken;
        seam->isDeleted = true;
        _replaced.insert(seam->uuid);
        std::erase(_bounds, seam);
        for (const CommonSide &side : common) {
            Outline &outline = outlines[std::size_t(side.outline)];
            // The page's side lives on as the first part beyond the seam. Say beyond holds 0 to 40
            // and 70 to 100, and along 40 to 70: the element becomes 0 to 40, and the other two
            // are added, the middle one as a seam.
            ElementList parts = side.beyond;
            // With nothing beyond, the whole side lies along the seam, and the parts take its
            // place.
            if (parts.empty()) {
                side.element->isDeleted = true;
                _replaced.insert(side.element->uuid);
            } else {
                side.element->setStart(parts.front()->start());
                side.element->setEnd(parts.front()->end());
                side.element->finalizeGeometry();
                _shortened.insert(side.element->uuid);
                parts.erase(parts.begin());
            }
            for (const ElementPtr &part : side.along) {
                part->edgeStyle = seam->edgeStyle;
                parts.push_back(part);
                outline.seams.push_back(part);
                _ownSeams << part->uuid;
            }
            for (const ElementPtr &part : parts)
                outline.sides << part->uuid;
            append(_elements, parts);
        }
    }
    return outlines;
}

// A sink on which seams end becomes a part of the outline.
void SeamCut::ungroupAtSeams(const ElementList &page)
{
    const auto isEnd = [this](const ElementPtr &side) {
        return std::ranges::any_of(_bounds, [&side](const ElementPtr &seam) {
            return side->shortestDistanceToPoint(seam->start()) <= kNear
                || side->shortestDistanceToPoint(seam->end()) <= kNear;
        });
    };
    for (const ElementPtr &element : page)
        if (!element->isDeleted && element->type() == ElementType::DropIn
            && std::ranges::any_of(*element->elements(), isEnd)) {
            // The group stays in the list as a deleted copy with its identity, so that contents()
            // passes over the page's own one; its members are added as loose sides for cutAt() to
            // split.
            append(_elements, cloneTree({element}, true));
            _elements.back()->isDeleted = true;
            _replaced.insert(element->uuid);
            append(_elements, cloneTree(*element->elements()));
        }
}

// The lines and arcs on which the seam ends, with all that hangs together with them.
ElementList SeamCut::outlineAround(const Element &seam) const
{
    ElementList outline, others;
    for (const ElementPtr &element : _elements)
        if (element->isLinear() && !isSeam(*element)) {
            const bool isMet = element->shortestDistanceToPoint(seam.start()) <= kNear
                || element->shortestDistanceToPoint(seam.end()) <= kNear;
            (isMet ? outline : others).push_back(element);
        }
    takeHanging(outline, others);
    return outline;
}

// A seam may lead out of the stone and in again, such as through both legs of a top.
void SeamCut::dropPartsOutside(const ElementPtr &seam)
{
    const auto crossingsOf = [](const Element &line, const ElementList &sides) {
        Points crossings;
        for (const ElementPtr &side : sides)
            for (const Point crossing : line.getIntersections(*side, true))
                if (!line.isCloseToEndpoint(crossing))
                    crossings.push_back(crossing);
        return crossings;
    };
    const ElementList outline = outlineAround(*seam);
    ElementList parts{seam->clone()};
    parts.front()->edgeStyle = seam->edgeStyle;
    // A crossing divides one part at most: the first that can be split there is shortened, and the
    // rest joins the list for the crossings to come.
    for (const Point crossing : crossingsOf(*seam, outline))
        for (std::size_t i = 0; i < parts.size(); ++i)
            if (const ElementPtr rest = parts[i]->splitByPoint(crossing, *_styles)) {
                parts.push_back(rest);
                break;
            }
    // A line from the middle of a part to far away crosses the outline an odd number of times if
    // the part lies in the stone. For a seam through both legs, the part between them meets none,
    // two or four sides and is dropped.
    const std::size_t count = std::erase_if(parts, [&](const ElementPtr &part) {
        constexpr float kFar = 1e5f;
        const Point mid = part->elements() ? part->elements()->front()->mid() : part->mid();
        const LineElement away(mid, {mid.x + kFar, mid.y + 0.377f * kFar}); // past all corners
        return crossingsOf(away, outline).size() % 2 == 0;
    });
    if (count == 0 || parts.empty()) // it stays within, or the outline is open
        return;
    seam->isDeleted = true;
    _replaced.insert(seam->uuid);
    std::erase(_bounds, seam);
    // The parts that stay are to be sides of one piece, which walkOn() checks by _within.
    for (ElementList *list : {&_elements, &_bounds, &_within})
        list->insert(list->end(), parts.begin(), parts.end());
}

static Point closestPointOn(const Element &element, Point point)
{
    if (const auto *line = as<LineElement>(&element))
        return line->getClosestPoint(point, true);
    if (const auto *arc = as<ArcElement>(&element))
        return arc->getClosestPoint(point, true);
    return element.containsPoint(point) ? point : Point();
}

void SeamCut::cutAt(const Element &seam, ElementList &bounds)
{
    for (const Point end : {seam.end(), seam.start()})
        for (std::size_t i = 0; i < _elements.size(); ++i) { // it grows by what is cut off
            const ElementPtr element = _elements[i];
            if (element.get() == &seam || element->isDeleted || !isPartOfOutline(*element)
                || element->isCloseToEndpoint(end))
                continue;
            const Point at = closestPointOn(*element, end);
            if (!at.isValid() || !at.closeTo(end, kNear))
                continue;
            const ElementPtr rest = element->splitByPoint(at, *_styles);
            if (!rest)
                continue;
            if (!isSeam(*element)) {
                // If the element's own part is the stub, it takes over the ends of the rest; if
                // the rest is the stub, it is not added.
                _shortened.insert(element->uuid);
                if (element->linearLength() <= kWidestGap) { // no stub is left beside a corner
                    element->setStart(rest->start());
                    element->setEnd(rest->end());
                    element->finalizeGeometry();
                } else if (rest->linearLength() > kWidestGap) {
                    _elements.push_back(rest);
                }
                continue;
            }
            // A seam that is cut may bound the piece with one of its halves. Both join the bounds,
            // so the constructor cuts at their ends too, but as parts they are not forced on the
            // walk.
            _elements.push_back(rest);
            _partsOfSeams << element->uuid << rest->uuid;
            for (const ElementPtr &part : {element, rest})
                if (!containsElement(bounds, *part))
                    bounds.push_back(part);
        }
}

void SeamCut::cutEllipses(const ElementList &seams)
{
    const ElementList before = _elements;
    for (const ElementPtr &element : before) {
        if (element->type() != ElementType::Ellipse)
            continue;
        Points ends;
        for (const ElementPtr &seam : seams)
            for (const Point end : {seam->end(), seam->start()})
                if (element->containsPoint(end))
                    ends.push_back(end);
        // One end alone divides nothing. With more than two, the first two found give the dividing
        // line.
        if (ends.size() < 2)
            continue;
        const BisectResult halves = element->bisect(LineElement(ends[0], ends[1]), *_styles);
        if (!halves || halves->front().items.empty() || halves->back().items.empty())
            continue;
        element->isDeleted = true;
        _replaced.insert(element->uuid);
        for (const BisectCollection &half : *halves)
            _elements.insert(_elements.end(), half.items.begin(), half.items.end());
    }
}

// Each top cuts along its own side.
void SeamCut::cutOpenings(const ElementList &page, const std::vector<OpeningCut> &besides)
{
    // isWithin() and reachOf() depend on _polygon and _seams, which are set here, so they give
    // answers about the piece only after this step.
    _polygon = polygonOf(_piece);
    std::ranges::copy_if(
        _piece, std::back_inserter(_seams), [this](const ElementPtr &side) { return isSeam(*side); });
    _seams = linesOf(_seams);
    const OpeningCut cut(_seams, _polygon, *_styles);
    const auto replace = [&](const ElementList &opening, const auto &whole) {
        auto halves = cut.halve(whole);
        if (!halves)
            return false;
        // If a neighbour's own cut halves the opening too, its part replaces the one left by this
        // cut; the strip between the two sides then goes to neither.
        ElementList left;
        for (const OpeningCut &beside : besides)
            if (const auto its = beside.halve(whole))
                append(left, its->taken);
        if (!left.empty())
            halves->left = left;
        for (const ElementPtr &element : opening) {
            element->isDeleted = true;
            _replaced.insert(element->uuid);
        }
        append(_halves.taken, halves->taken);
        append(_halves.left, halves->left);
        return true;
    };
    ElementList loose;
    for (const ElementPtr &element : _elements)
        if (!element->isDeleted && !isSeam(*element) && !containsElement(_piece, *element)) {
            if (element->type() == ElementType::Ellipse)
                replace({element}, *element);
            else if (element->isLinear() && !_otherTops.contains(element->uuid))
                loose.push_back(element);
        }
    const auto isNearSeam = [this](const ElementPtr &side) {
        return std::ranges::any_of(_seams, [&side](const ElementPtr &seam) {
            return seam->boundingBox().intersectRect(side->boundingBox());
        });
    };
    for (const ElementList &chain : chainsOf(loose, isNearSeam))
        replace(chain, chain);
    // Groups opened by ungroupAtSeams() are in _replaced and skipped. The copy is put away as
    // deleted, so contents() passes over the page's own group.
    for (const ElementPtr &element : page)
        if (!element->isDeleted && element->type() == ElementType::DropIn && !isReplaced(*element))
            if (const ElementList copy = cloneTree({element}, true); replace(copy, *element))
                append(_elements, copy);
}

// No way leads along an element on which another seam ends: there the stone goes on.
bool SeamCut::isBlocked(const Element &element) const
{
    return std::ranges::any_of(_foreignSeams, [&](const ElementPtr &seam) {
        return element.shortestDistanceToPoint(seam->start()) <= kWidestGap
            || element.shortestDistanceToPoint(seam->end()) <= kWidestGap;
    });
}

// Two ways lead past an opening on which seams end: the other one is that along the piece.
bool SeamCut::leadsRoundOpening() const
{
    // A line whose middle lies more than kNear inside the way, and which hangs on an end of one of
    // its sides, is the nearer way past the opening. A sink that touches no such end does not
    // count.
    const Polygon polygon = polygonOf(_piece);
    return std::ranges::any_of(_elements, [&](const ElementPtr &element) {
        return !element->isDeleted && element->isLinear() && !isSeam(*element)
            && !containsElement(_piece, *element) && polygon.containsPoint(element->mid())
            && !polygon.pointCloseToOutline(element->mid(), kNear)
            && std::ranges::any_of(_piece, [&element](const ElementPtr &side) {
                   return side->isCloseToEndpoint(element->start())
                       || side->isCloseToEndpoint(element->end());
               });
    });
}

// Goes on from at, one element at a time, and steps back where a way fails, so that _piece holds
// the sides in order when it returns true and is as before when it returns false.
bool SeamCut::walkOn(Point at, Point target, int &attempts)
{
    ElementList next;
    for (const double reach : {kNear, double(kWidestGap)}) { // measured sides may miss each other
        // A closed way counts if it has three sides or more, not all of them seams, and holds each
        // part in _within; two seams and one edge can do.
        if (_piece.size() > 1 && at.closeTo(target, reach))
            return _piece.size() > 2
                && !std::ranges::all_of(_piece, [this](const ElementPtr &each) { return isSeam(*each); })
                && std::ranges::all_of(
                       _within, [this](const ElementPtr &part) { return containsElement(_piece, *part); })
                && !(_isNarrow && leadsRoundOpening());
        for (const ElementPtr &element : _elements)
            if (!element->isDeleted && isPartOfOutline(*element) && distanceToEnd(*element, at) <= reach
                && !containsElement(_piece, *element) && !_otherOutlines.contains(element->uuid)
                && !isBlocked(*element))
                next.push_back(element);
        if (!next.empty())
            break;
    }
    // A whole seam that bounds the piece is always followed.
    const auto bound = std::ranges::find_if(next, [this](const ElementPtr &element) {
        return containsElement(_bounds, *element) && !isPartOfSeam(*element);
    });
    if (bound != next.end())
        next = {*bound};
    for (const ElementPtr &element : next) {
        // The count limits forks alone: where a single way leads on, it is followed even when the
        // attempts are used up.
        if (--attempts < 0 && next.size() > 1)
            return false;
        _piece.push_back(element);
        if (walkOn(element->findFarthestLineSegmentPoint(at), target, attempts))
            return true;
        _piece.pop_back();
    }
    return false;
}

// It may lie some way beside what it measures.
SeamCut::Reach SeamCut::reachOf(const Element &length) const
{
    Reach reach;
    for (const Point end : {length.start(), length.end()}) {
        double toPiece = std::numeric_limits<double>::max(), toRest = toPiece;
        for (const ElementPtr &element : _elements)
            if (!element->isDeleted && element->isLinear() && !isSeam(*element)) {
                double &nearest = containsElement(_piece, *element) ? toPiece : toRest;
                nearest = std::min(nearest, element->shortestDistanceToPoint(end));
            }
        const bool isOnSeam = std::ranges::any_of(
            _seams, [end](const ElementPtr &seam) { return seam->shortestDistanceToPoint(end) <= kNear; });
        // An end on a seam says nothing, as stone lies on either side of it.
        if (isOnSeam)
            continue;
        if (_polygon.containsPoint(end))
            toPiece = 0;
        // An end at 0.5 from the piece and 3 from the rest counts for the piece, if kNear is below
        // the 2.5 between them. Equal distances count for neither, so both flags may stay false.
        reach.piece |= toPiece < toRest - kNear;
        reach.rest |= toRest < toPiece - kNear;
    }
    return reach;
}

bool SeamCut::isWithin(const Element &element) const
{
    const auto contains = [this](Point point) {
        return !point.isValid() || _polygon.containsPoint(point)
            || _polygon.pointCloseToOutline(point, kNear);
    };
    switch (element.type()) {
    case ElementType::Line:
    case ElementType::Arc:
    case ElementType::SeamLine:
        return contains(element.start()) && contains(element.mid()) && contains(element.end());
    case ElementType::AnnotationLineMeasurement:
        // A length that also reaches the rest of the stone stays outside, though one end of it is
        // on the piece.
        return reachOf(element).piece && !reachOf(element).rest;
    case ElementType::AnnotationAngleMeasurement:
    case ElementType::ReferencePoint:
        return contains(element.origin());
    default:
        return contains(element.boundingBox().center());
    }
}

QSet<QUuid> SeamCut::contents(const ElementList &page) const
{
    if (_piece.empty())
        return {};
    QSet<QUuid> copied; // the copies know what the cut has made of them
    // Deleted copies are listed as well, so what was cut or replaced does not come back in its
    // page form.
    for (const ElementPtr &copy : _elements)
        copied.insert(copy->uuid);
    ElementList others = page;
    std::erase_if(others, [&copied](const ElementPtr &element) {
        return element->isDeleted || copied.contains(element->uuid);
    });
    for (const ElementPtr &copy : _elements)
        if (!copy->isDeleted && !containsElement(_piece, *copy) && !_otherTops.contains(copy->uuid))
            others.push_back(copy);

    // outside points into others, so it must be read before the erase_if further down.
    const auto outside
        = std::ranges::partition(others, [this](const ElementPtr &element) { return isWithin(*element); });
    ElementList held, inside(others.begin(), outside.begin());
    // A chain that leaves the piece at one line is no content: takeHanging() moves whatever hangs
    // on the outer lines out of inside.
    std::ranges::copy_if(outside, std::back_inserter(held), [](const ElementPtr &element) {
        return isPartOfOutline(*element);
    });
    takeHanging(held, inside);
    QSet<QUuid> found;
    for (const ElementPtr &element : inside)
        found.insert(element->uuid);
    std::erase_if(others, [this, &found](const ElementPtr &element) {
        return !element->isLinear() || found.contains(element->uuid)
            || _styles->is(element->edgeStyle, kReference);
    });
    const auto reachesIn = [this](const ElementPtr &side) {
        const Point points[] = {side->start(), side->mid(), side->end()};
        return std::ranges::any_of(points, [this](Point point) {
            return _polygon.containsPoint(point) && !_polygon.pointCloseToOutline(point, kWidestGap);
        });
    };
    // A chain that encloses a face is taken whole, sides outside the piece included; an open one
    // is not.
    for (const ElementList &chain : chainsOf(others, reachesIn)) // an opening may stick out of the stone
        if (!facesOf(chain).empty())
            for (const ElementPtr &side : chain)
                found.insert(side->uuid);
    return found;
}

// A seam that meets exactly one other element at each end is a link in a chain, that is, a side of
// an outline. It divides if an end meets none, as in the middle of a side, or two and more, as at
// a point where sides go both ways.
bool SeamCut::dividesOutline(const Element &seam) const
{
    const auto meetsOneOther = [&](Point end) {
        return std::ranges::count_if(
                   _elements,
                   [&](const ElementPtr &element) {
                       return !element->isDeleted && element->uuid != seam.uuid && isPartOfOutline(*element)
                           && distanceToEnd(*element, end) <= kWidestGap;
                   })
            == 1;
    };
    return !meetsOneOther(seam.start()) || !meetsOneOther(seam.end());
}

} // namespace vardel
