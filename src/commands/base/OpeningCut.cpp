/*
 * Splits openings where seams cross them, so that a piece can be pulled off with its share. For a
 * chain of lines and arcs, the seams that cross it are cloned and lengthened, sides and seams are
 * split at their crossings, and the faces enclosed by the parts are sorted into taken and left.
 * Containers come down to the same step: an ellipse through its own elements, a group by halving
 * its members and packing each side into a new drop-in. The elements passed in stay unchanged. The
 * piece and the styles are held by reference and must outlive the object.
 */
#include "commands/base/OpeningCut.h"

#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Faces.h"
#include "shapes/Gaps.h"
#include "shapes/SeamGeometry.h"
#include "shapes/WorkShape.h"

namespace vardel {

static constexpr float kHairBeyond = 0.1f; // less than that by which ends may miss each other

void takeHanging(ElementList &list, ElementList &others)
{
    // The list grows while it is walked, so what was just taken is searched from in turn. With A
    // in the list and C, B in the others, where A meets B and B meets C, the first round takes B
    // and the second C. Indexes are used because the insert may move the storage.
    for (std::size_t i = 0; i < list.size(); ++i) {
        const auto hanging = std::ranges::stable_partition(others, [&](const ElementPtr &other) {
            return !other->isCloseToEndpoint(list[i]->start()) && !other->isCloseToEndpoint(list[i]->end());
        });
        list.insert(list.end(), hanging.begin(), hanging.end());
        others.erase(hanging.begin(), hanging.end());
    }
}

std::vector<ElementList> chainsOf(
    const ElementList &elements, const std::function<bool(const ElementPtr &)> &isWanted)
{
    std::vector<ElementList> chains;
    ElementList others = elements;
    // Each round takes a wanted element and all that hangs on it out of the others, so no element
    // lands in two chains.
    for (ElementList::iterator first; (first = std::ranges::find_if(others, isWanted)) != others.end();) {
        ElementList chain{*first};
        others.erase(first);
        takeHanging(chain, others);
        std::ranges::copy_if(
            elements, std::back_inserter(chains.emplace_back()),
            [&](const ElementPtr &each) { return std::ranges::find(chain, each) != chain.end(); });
    }
    return chains;
}

OpeningCut::OpeningCut(ElementList seams, const Polygon &piece, const EdgeStyleSetEntity &styles)
    : _seams(std::move(seams))
    , _piece(piece)
    , _styles(styles)
{
}

// The seams that lead over a side, drawn out at their ends: a sink may stick out of the top.
ElementList OpeningCut::cutsThrough(const ElementList &sides) const
{
    ElementList cuts;
    const Rect around = boundingBoxOf(sides);
    // Width plus height is at least the diagonal of the box, so a straight seam lengthened by it
    // leaves the box from any point inside: 80 by 50 gives 130 against a diagonal of about 94.
    const double reach = around.width() + around.height();
    for (const ElementPtr &seam : _seams) {
        // A seam that merely ends on a side does not cut through it.
        const auto isCrossed = [&seam](const ElementPtr &side) {
            return std::ranges::any_of(seam->getIntersections(*side, true), [&seam](Point crossing) {
                return !seam->isCloseToEndpoint(crossing);
            });
        };
        if (std::ranges::none_of(sides, isCrossed))
            continue;
        cuts.push_back(seam->clone());
        auto *line = as<LineElement>(cuts.back());
        // Only loose ends in the row of seams are lengthened; one drawn out at a joint would run
        // past the next seam.
        const auto isLast = [&](Point end) {
            return std::ranges::none_of(_seams, [&](const ElementPtr &other) {
                return other != seam && other->isCloseToEndpoint(end);
            });
        };
        if (line && isLast(seam->start()))
            line->extendAtStartByDistance(reach);
        if (line && isLast(seam->end()))
            line->extendAtEndByDistance(reach);
        cuts.back()->finalizeGeometry();
    }
    return cuts;
}

static ElementList partsOf(const ElementPtr &element, const ElementList &cuts)
{
    Points crossings;
    for (const ElementPtr &cut : cuts)
        append(crossings, element->getIntersections(*cut, true));
    ElementList parts{element->clone()};
    // Parts split off are appended and meet the later crossings too. A line from 0 to 100 with
    // crossings at 30 and 70 becomes 0 to 30 and 30 to 100, then the second falls into 30 to 70
    // and 70 to 100.
    for (const Point crossing : crossings)
        for (std::size_t i = 0; i < parts.size(); ++i)
            if (parts[i]->shortestDistanceToPoint(crossing) <= kMeets)
                if (const ElementPtr rest = splitElementAtPoint(*parts[i], crossing))
                    parts.push_back(rest);
    return parts;
}

bool OpeningCut::hasOpening(const ElementList &members) const
{
    return std::ranges::any_of(members, [this](const ElementPtr &member) {
        return member->type() == ElementType::Ellipse || member->type() == ElementType::DropIn
            || (member->isLinear() && !_styles.is(member->edgeStyle, kReference));
    });
}

std::optional<OpeningCut::Halves> OpeningCut::halve(const ElementList &chain) const
{
    if (!hasOpening(chain))
        return {};
    const ElementList cuts = cutsThrough(chain);
    ElementList parts;
    for (const ElementPtr &side : chain)
        append(parts, partsOf(side, cuts));
    // From this index on the parts come from seams; the checks on side.element below depend on
    // this order.
    const std::size_t sides = parts.size();
    for (const ElementPtr &cut : cuts)
        append(parts, partsOf(cut, chain));
    std::vector<Face> faces = facesOf(parts);
    std::erase_if(faces, [&parts](const Face &face) { // where a side leads along the seam
        float length = 0;
        for (const FaceSide &side : face)
            length += parts[side.element]->length();
        // For a strip of length L and width w, the area is w * L and the length around it about 2
        // * L, so faces thinner than about kMeets go.
        return 2 * areaOf(face, parts) < kMeets * length;
    });
    if (faces.size() < 2)
        return {};
    const auto isOn = [](const ElementList &lines, Point point, float distance = kMeets) {
        return std::ranges::any_of(lines, [point, distance](const ElementPtr &line) {
            return line->shortestDistanceToPoint(point) <= distance;
        });
    };
    // So narrow along a straight side that the seam counts as running there, as gaps are closed.
    const auto isStrip = [&](const Face &face) {
        bool hasLine = false;
        for (const FaceSide &side : face) {
            const Element &part = *parts[side.element];
            for (const Point point : {part.start(), part.mid(), part.end()})
                if (!isOn(cuts, point, kWidestGap))
                    return false;
            hasLine |= side.element < sides && part.type() == ElementType::Line;
        }
        return hasLine;
    };
    if (!std::ranges::all_of(faces, isStrip))
        std::erase_if(faces, isStrip);
    Halves halves;
    for (const Face &face : faces) {
        // Sides along the seam lie on the piece's outline and belong to both halves, so only a
        // midpoint clearly inside the piece decides.
        const bool isTaken = std::ranges::any_of(face, [&](const FaceSide &side) {
            const Point mid = parts[side.element]->mid();
            return _piece.containsPoint(mid) && !_piece.pointCloseToOutline(mid, kMeets);
        });
        ElementList half, closing;
        for (const FaceSide &side : face) {
            half.push_back(parts[side.element]);
            if (side.element < sides)
                continue;
            half.back() = half.back()->clone(); // the other half needs it, too
            half.back()->edgeStyle = chain.front()->edgeStyle;
            closing.push_back(half.back());
        }
        // Where the opening sticks out of the stone, it must not end in line with the seam: it would seem to
        // be one of the stone's sides.
        const Point center = boundingBoxOf(half).center();
        for (const ElementPtr &line : closing)
            if (!isOn(_seams, line->start()) || !isOn(_seams, line->end())) {
                // Turning the centre by half a circle about the line's middle gives a point beyond
                // the line, so the shift goes outward: centre (0, 0) and middle (10, 0) give (20,
                // 0).
                line->offset(center.rotated(line->mid(), geometry::kPi), kHairBeyond);
                line->finalizeGeometry();
            }
        append(isTaken ? halves.taken : halves.left, half);
    }
    return halves;
}

std::optional<OpeningCut::Halves> OpeningCut::halve(const Element &container) const
{
    const auto *ellipse = as<EllipseElement>(&container);
    if (!ellipse)
        return halveGroup(container);
    auto halves = halve(*ellipse->elements());
    // Empty halves differ from no result: the hole was cut, but nothing of it remains on either
    // side.
    if (halves && ellipse->isATapHole(_styles))
        halves->taken.clear(), halves->left.clear();
    return halves;
}

// Also where the seam leads between its openings
std::optional<OpeningCut::Halves> OpeningCut::halveGroup(const Element &group) const
{
    const bool isApart = std::ranges::none_of(_seams, [&group](const ElementPtr &seam) {
        return seam->boundingBox().intersectRect(group.boundingBox());
    });
    if (!group.elements() || isApart)
        return {};
    Halves halves;
    bool isCut = false;
    const auto add = [&](const ElementList &members, const std::optional<Halves> &cut) {
        if (cut) {
            isCut = true;
            append(halves.taken, cut->taken);
            append(halves.left, cut->left);
        } else {
            const bool isTaken = _piece.containsPoint(boundingBoxOf(members).center());
            const ElementList copies = cloneTree(members);
            append(isTaken ? halves.taken : halves.left, copies);
        }
    };
    ElementList sides;
    for (const ElementPtr &member : *group.elements())
        if (!member->isDeleted)
            member->isLinear() ? sides.push_back(member) : add({member}, halve(*member));
    for (const ElementList &chain : chainsOf(sides, [](const ElementPtr &) { return true; }))
        add(chain, halve(chain));
    const bool isTaken = hasOpening(halves.taken), isLeft = hasOpening(halves.left);
    // After a cut, an opening on either side is enough. Without one, a group is divided only if
    // openings lie on both sides of the seam, as with two bowls; otherwise it stays whole.
    if (isCut ? !isTaken && !isLeft : !isTaken || !isLeft)
        return {};
    if (isTaken != isLeft) { // texts go with the openings
        append(isTaken ? halves.taken : halves.left, isTaken ? halves.left : halves.taken);
        (isTaken ? halves.left : halves.taken).clear();
    }
    for (ElementList *half : {&halves.taken, &halves.left}) {
        if (half->empty())
            continue;
        const auto part = std::make_shared<DropInElement>();
        *part->elements() = std::move(*half);
        part->edgeStyle = group.edgeStyle;
        part->finalizeDropInCreation();
        *half = {part};
    }
    return halves;
}

} // namespace vardel
