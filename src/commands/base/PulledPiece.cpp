/*
 * Works out what a page looks like after a piece is pulled off at its seams, and checks the
 * outcome before handing it on. pullOff() builds the pieces, finds the one at the seams, has
 * Separation work out the change and applies it to a copy of the page. The copy is built again and
 * must show each former piece once more, the pulled one shifted by the way. If no attempt passes,
 * the result carries an error with the place instead of a change.
 */
#include "commands/base/PulledPiece.h"

#include "commands/base/Separation.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/DrawingEntity.h"
#include "session/ElementChanges.h"

#include <map>

namespace vardel {

void PulledPiece::apply(DrawingEntity &page, ElementChanges &changes) const
{
    for (const ElementPtr &element : page.elements) {
        if (element->isDeleted)
            continue;
        // Removal comes first: what is gone is neither cut nor moved.
        if (gone.contains(element->uuid)) {
            changes.remove(element);
            continue;
        }
        const auto place = cut.find(element->uuid);
        const bool isMoved = moved.contains(element->uuid);
        if (place == cut.end() && !isMoved)
            continue;
        changes.modify(element);
        // Cut places are given as before the move, so the cut has to come first and the way is
        // added to it.
        if (place != cut.end()) {
            element->setStart(place->a);
            element->setEnd(place->b);
            element->finalizeGeometry();
        }
        if (isMoved)
            element->offset(way.x, way.y);
        element->finalizeGeometry();
    }
    for (const ElementPtr &element : added) {
        element->finalizeGeometry();
        changes.add(page, element);
    }
}

// Adds up the sides by style: two of 30 and 20 in one style give 50.
static std::map<int, double> styleLengths(const Piece &piece)
{
    std::map<int, double> lengths;
    for (const ElementPtr &side : piece.outline)
        lengths[side->edgeStyle] += side->linearLength();
    return lengths;
}

// But for a strip of a millimetre along its sides. What lies against another piece's seam now may have become
// one.
static bool isSame(const Piece &before, const Piece &after, Point way, const EdgeStyleSetEntity &styles)
{
    constexpr double kStrip = 0.1, kCorners = 3;
    const Point center = before.polygon.boundingBox().center().moved(way.x, way.y);
    const auto areaOfCutouts = [](const Piece &piece) { return piece.polygon.area() - piece.area; };
    if (!center.closeTo(after.polygon.boundingBox().center(), 1)
        || std::abs(areaOfCutouts(before) - areaOfCutouts(after)) > 1)
        return false;
    // What each style has gained. One that the piece no longer has starts from 0 here and ends
    // below it.
    std::map<int, double> more = styleLengths(after);
    double around = 0, lost = 0, seams = 0;
    for (const auto &[style, length] : styleLengths(before)) {
        around += length;
        more[style] -= length;
    }
    // Seams may grow by what other styles lose, give or take kCorners. If a style falls from 100
    // to 60 while seams rise from 20 to 60, lost and seams are both 40; another style that grew by
    // 5 would end it.
    for (const auto &[style, length] : more)
        if (styles.is(style, kSeam))
            seams += length;
        else if (length <= kCorners)
            lost -= length;
        else
            return false;
    return std::abs(before.area - after.area) <= 1 + kStrip * around && seams >= -kCorners
        && std::abs(lost - seams) <= kCorners;
}

// The middle of the first one that is no more what it was; missing when all are.
static Point findChangedPiece(const SeamedPage &page, const BuiltPage &after)
{
    std::vector<const Piece *> left;
    for (const Piece &piece : after.pieces)
        left.push_back(&piece);
    // Each piece found again is struck off, so that two alike need two matches; one left over at
    // the end is new.
    for (std::size_t i = 0; i < page.built.pieces.size(); ++i) {
        const Piece &before = page.built.pieces[i];
        const auto same = std::ranges::find_if(left, [&](const Piece *piece) {
            return isSame(before, *piece, i == page.piece ? page.way : Point(0, 0), page.context.styles);
        });
        if (same == left.end())
            return before.polygon.centroid();
        left.erase(same);
    }
    return left.empty() ? Point() : left.front()->polygon.centroid();
}

static BuildError errorAt(const Points &places)
{
    BuildError error;
    error.error = "OffsetShapeCommand_Error3";
    error.detailedError = textOf("OffsetShapeCommand_Error3");
    error.locations = places;
    return error;
}

PulledPiece pullOff(
    std::shared_ptr<const DrawingEntity> drawing, std::shared_ptr<const EdgeStyleSetEntity> styles,
    QList<QUuid> seams, Point way)
{
    const BuildContext context{*styles, drawing->id};
    SeamedPage page{
        drawing->elements,
        {},
        context,
        {.isCNCSawPage = drawing->isCNCSawPage},
        {},
        0,
        {seams.begin(), seams.end()},
        way};
    page.built = buildPieces(page.elements, context, page.options);
    page.options.ignoreErrors = !page.built.errors.empty(); // they lie elsewhere
    const int piece = findPieceAtSeams(page.built.pieces, page.elements, seams, *styles);
    if (piece < 0)
        return {.error = errorAt({})};
    page.piece = std::size_t(piece);
    page.elements.clear();
    // The page is put together anew, with groups beside a piece replaced by their members.
    for (const ElementPtr &element : drawing->elements)
        if (const ElementList members = membersBesidePieces(element, page.built.pieces); members.empty()) {
            page.elements.push_back(element);
        } else {
            page.groups.emplace_back(element, members);
            page.elements.insert(page.elements.end(), members.begin(), members.end());
        }
    // Points at the piece itself if neither attempt gets as far as a page to compare.
    Points changed{page.built.pieces[page.piece].polygon.centroid()};
    for (const bool keepsMost : {true, false})
        try {
            const std::optional<PulledPiece> pulled = Separation(page, keepsMost).result();
            if (!pulled)
                continue;
            DrawingEntity copy = *drawing;
            ElementChanges changes;
            pulled->apply(copy, changes);
            const BuiltPage after = buildPieces(copy.elements, context, page.options);
            const Point different = findChangedPiece(page, after);
            // The first attempt that holds up is taken; else the last comparison made tells where
            // the trouble is.
            if (after.errors.empty() && !different.isValid())
                return *pulled;
            changed = after.errors.empty() ? Points{different} : after.errors.front().locations;
        } catch (const std::exception &error) { // what was drawn there is no outline
            logException("Template.Command", {}, error);
        }
    return {.error = errorAt(changed)};
}

} // namespace vardel
