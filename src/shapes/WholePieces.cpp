/*
 * Finds out from which drawn outlines the lines of the built shapes came, so that these pieces can
 * stand in for the shapes. The constructor does the work: PagePlaces leads from a line to its
 * place on the page, DrawnOutlines from there to an outline, and each outline found gets a piece
 * or, in doubt, a null entry in _pieces. Doubt then spreads to the shapes that share an outline.
 * Ask isKnown before take, which otherwise throws for a shape without an entry or hands out null
 * pieces.
 */
#include "shapes/WholePieces.h"

#include "model/elements/Lists.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Enclosure.h"
#include "shapes/Gaps.h"
#include "shapes/OutlineOrder.h"
#include "shapes/ShapeBuild.h"

namespace vardel {

PagePlaces::PagePlaces(const ElementList &drawn)
{
    for (size_t i = 0; i < drawn.size(); ++i)
        _places.insert(drawn[i]->uuid, int(i));
}

static WorkShapePtr pieceOf(const ElementList &outline, const BuildContext &context)
{
    const auto piece = std::make_shared<WorkShape>(context);
    // The ends of a round one move, though it may be no piece: a gap beside a bowed side, perhaps.
    const bool isRound = outline.size() == 2 || shapeComprisingOnlyArcs(outline);
    // A round outline is cloned because its ends may be moved next, and the drawn elements must
    // stay where they are. Other outlines share their elements with the page.
    piece->elements = isRound ? cloneTree(outline, true) : outline;
    closeGapsBesideArcs(piece->elements, context.drawing);
    piece->isAValidTwoElementShape = isAValidShapeWithTwoElements(piece->elements);
    try {
        buildFinishedOutline(*piece);
        return piece;
    } catch (const std::exception &) { // lines to and fro
        // Null tells the caller that no piece can be made of this outline.
        return {};
    }
}

// Only an opening lies on another piece, and shares one corner at most with it: none if it takes most of
// that. Else lines of both may have been taken for each other.
static bool isDoubtful(const WorkShape &piece, const WorkShape &other)
{
    const ElementList &outline = piece.finishedOutline, &theirs = other.finishedOutline;
    const auto isShared = [&](const ElementPtr &side) {
        return std::any_of(theirs.begin(), theirs.end(), [&](const ElementPtr &their) {
            return side->start().closeTo(their->start(), kWidestGap)
                || side->start().closeTo(their->end(), kWidestGap);
        });
    };
    // The comparison at the end yields 0 or 1, the number of shared corners that is allowed. A
    // much smaller piece may share one and is doubtful from two on; between pieces of similar size
    // a single shared corner is enough.
    const auto [smaller, larger] = std::minmax({piece.boundingPolygon.area(), other.boundingPolygon.area()});
    return piece.boundingPolygon.boundingBox().intersectRect(other.boundingPolygon.boundingBox())
        && reachesInto(outline, other.boundingPolygon)
        && std::count_if(outline.begin(), outline.end(), isShared) > (smaller <= kMuchSmaller * larger);
}

WholePieces::WholePieces(const ShapeBuild &build, const PagePlaces &places)
{
    constexpr int kNone = DrawnOutlines::kNone;
    const DrawnOutlines drawnOutlines(build.drawn);
    _shapes = build.shapes;
    append(_shapes, build.incompleteShapes);
    for (const WorkShapePtr &shape : _shapes) {
        Parts parts;
        auto &[outlines, strays] = parts;
        size_t count = 0;
        bool hasDoubles = false;
        for (const ElementPtr &element : shape->elements) {
            if (!element->isLinear())
                continue;
            ++count;
            // A line that isn't found on the page gets kNone, which is listed like an outline and
            // later makes the whole shape unclear.
            const int place = places.find(*element);
            const int outline = place < 0 ? kNone : drawnOutlines.of(size_t(place));
            if (outline == DrawnOutlines::kDouble)
                hasDoubles = true;
            else if (outline == DrawnOutlines::kStray)
                strays.push_back(element);
            else if (std::find(outlines.begin(), outlines.end(), outline) == outlines.end())
                outlines.push_back(outline);
        }
        // Without an entry in _partsOf the shape counts as unknown.
        if (outlines.empty() || outlines == std::vector{kNone})
            continue;
        if (outlines.size() == 1 && !strays.empty()) // nothing touches it that it could be mistaken for
            outlines.push_back(kNone);
        const bool isClear = std::find(outlines.begin(), outlines.end(), kNone) == outlines.end();
        const size_t sides = isClear ? drawnOutlines[outlines.front()].size() : 0;
        // Of an outline that was drawn more than once, the shape may hold a side twice: five lines
        // for four sides mean that one is double.
        if (isClear && drawnOutlines.isRepeated(outlines.front()) && count > sides)
            hasDoubles = true;
        // The shape can serve as the piece itself if no side is missing: with four sides drawn and
        // four lines left it stays, with three the piece is built again from the drawn outline.
        const bool isWhole = isClear && !hasDoubles && outlines.size() == 1 && sides <= count
            && (shape->elements.size() > 2 || shape->isAValidTwoElementShape);
        // One unmatched line puts all outlines of the shape in doubt, kNone with them. A null
        // entry that an earlier shape left is kept, since contains finds it too.
        for (const int outline : outlines)
            if (!isClear)
                _pieces[outline] = nullptr;
            else if (!_pieces.contains(outline))
                _pieces[outline] = isWhole ? shape : pieceOf(drawnOutlines[outline], shape->context);
        // Both orders are tried because reachesInto asks in one direction. A piece that was set to
        // null is left out of the further comparisons.
        for (const int one : outlines)
            for (const int other : outlines)
                if (one != other && _pieces[one] && _pieces[other]
                    && isDoubtful(*_pieces[one], *_pieces[other]))
                    _pieces[one] = nullptr;
        _partsOf[shape.get()] = std::move(parts);
    }
    // A shape that holds more is to be looked at more closely, and so is all that shares a piece with it.
    for (bool isNew = true; std::exchange(isNew, false);)
        for (const auto &[shape, parts] : _partsOf)
            if (!isKnown(*shape))
                for (const int outline : parts.outlines)
                    isNew = std::exchange(_pieces[outline], nullptr) || isNew;
    // What remains is the search for pieces that vanished altogether, which takes lines that were
    // drawn over.
    if (build.drawnOver.empty())
        return;
    QSet<QUuid> gone;
    for (const ElementPtr &element : build.drawnOver)
        gone.insert(element->uuid);
    // An outline is lost when no shape has an entry for it and each of its sides was drawn over.
    // Those that can't be built are passed over.
    for (int i = 0; i < drawnOutlines.size(); ++i) {
        const ElementList &outline = drawnOutlines[i];
        if (!_pieces.contains(i) && !drawnOutlines.isRepeated(i)
            && std::all_of(outline.begin(), outline.end(), [&](const ElementPtr &side) {
                   return gone.contains(side->uuid);
               }))
            if (const WorkShapePtr piece = pieceOf(outline, build.context))
                _lost.push_back(piece);
    }
}

// Used by the constructor too, while doubt spreads: each further round there needs a piece that
// has just become null, so it comes to an end.
bool WholePieces::isKnown(const WorkShape &shape) const
{
    const auto parts = _partsOf.find(&shape);
    if (parts == _partsOf.end())
        return false;
    const std::vector<int> &outlines = parts->second.outlines;
    return std::all_of(outlines.begin(), outlines.end(), [&](int outline) { return _pieces.at(outline); });
}

WorkShapes WholePieces::take(const WorkShape &shape, ElementList &strays)
{
    const Parts &parts = _partsOf.at(&shape);
    append(strays, parts.strays);
    WorkShapes pieces;
    // The first shape that asks gets the piece. If two shapes hold sides of the same outline, the
    // second gets it no more and may end up with an empty list.
    for (const int outline : parts.outlines)
        if (_taken.insert(outline).second)
            pieces.push_back(_pieces.at(outline));
    return pieces;
}

} // namespace vardel
