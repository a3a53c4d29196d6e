/*
 * Finds the piece of a page that the picked seams bound, and returns its outline. The page is
 * first built into pieces, each with a polygon and an area; these are sifted by the seams their
 * sides follow, and a tie is settled by what is drawn at the end of the first seam. A piece is
 * passed on as an index into the built list, with -1 for none, so the list must keep its order
 * until the outline is taken from it.
 */
#include "commands/base/PieceAtSeams.h"

#include "core/Geometry.h"
#include "model/elements/Lists.h"
#include "model/entities/DrawingEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/Gaps.h"
#include "shapes/MaterialArea.h"

namespace vardel {

BuiltPage buildPieces(const ElementList &page, const BuildContext &context, BuildOptions options)
{
    options.shouldLogErrors = false;
    options.keepFinishedOutlinesForBacksplash = true;
    BuildResult built = buildShapes(page, options, context);
    BuiltPage result{{}, built.errors};
    if (!built.errors.empty()) {
        // The errors of the strict build are already kept in the result; this second run only
        // serves to get pieces in spite of them.
        options.ignoreErrors = true;
        built = buildShapes(page, options, context);
    }
    for (const auto &shape : built.shapes) {
        // An outline that yields no polygon still gives a piece, with an empty one. Cutouts reduce
        // the area only; the polygon follows the outside and still covers them.
        const Polygon polygon = createPolygonFromClockwiseOutline(shape->finishedOutline).value_or(Polygon());
        float area = polygon.area();
        for (const ElementPtr &cutout : shape->unfinishedCutouts)
            area -= cutoutArea(*cutout);
        result.pieces.push_back({shape->finishedOutline, polygon, area});
    }
    return result;
}

bool isSeam(const Element &element, const EdgeStyleSetEntity &styles)
{
    return element.type() == ElementType::SeamLine
        || (element.type() == ElementType::Line && styles.is(element.edgeStyle, kSeam));
}

ElementList linesOfSeams(const ElementList &elements, const QSet<QUuid> &seams)
{
    ElementList lines;
    for (const ElementPtr &element : elements)
        if (!element->isDeleted && seams.contains(element->uuid)) {
            // A seam with members stands for its lines and arcs, a plain line for itself.
            for (const ElementPtr &part : element->elements() ? *element->elements() : ElementList{element})
                if (!part->isDeleted && part->isLinear())
                    lines.push_back(part);
        }
    return lines;
}

bool leadsAlong(const Element &side, const ElementList &lines, float reach)
{
    // Each point may lie on a different line, so a side along two seams in a row counts as well.
    // Beyond the end of a straight line a point still counts within the reach if it stays on the
    // line's course; arcs have no such allowance.
    const auto isOn = [&lines, reach](Point point) {
        return std::ranges::any_of(lines, [point, reach](const ElementPtr &each) {
            const double away = each->shortestDistanceToPoint(point);
            const auto *line = as<LineElement>(each);
            return away <= kBothMiss
                || (line && away <= reach + kMeets && line->project(point).closeTo(point, kMeets));
        });
    };
    return isOn(side.mid()) && isOn(side.start()) && isOn(side.end());
}

// Round from the end of the seam: the first line or arc that was drawn there leads on, back to its start if
// it passes by.
static int findFirstOnTheWay(
    const std::vector<Piece> &pieces, const std::vector<int> &choice, const Element &seam,
    const ElementList &page, const EdgeStyleSetEntity &styles)
{
    for (const ElementPtr &element : page) {
        if (element->isDeleted || !element->isLinear() || isSeam(*element, styles)
            || styles.is(element->edgeStyle, kReference)
            || element->shortestDistanceToPoint(seam.end()) > kMeets)
            continue;
        const Point far = seam.end().closeTo(element->start(), kMeets) ? element->end() : element->start();
        // A drawn line may run on past the piece, so a point one inch along it is tested instead
        // of its far end.
        const Point next = element->type() == ElementType::Line
            ? geometry::calculatePoint(seam.end(), far, geometry::kOneInch)
            : far;
        const auto isPassed
            = [&](int piece) { return pieces[std::size_t(piece)].polygon.pointCloseToOutline(next, kMeets); };
        // When the point lies on several outlines or on none, nothing is settled and the next
        // element is tried. With 0 and 2 to choose from and the point on the outline of 2 only, 2
        // is returned.
        if (std::ranges::count_if(choice, isPassed) == 1)
            return *std::ranges::find_if(choice, isPassed);
    }
    return choice.front();
}

int findPieceAtSeams(
    const std::vector<Piece> &pieces, const ElementList &page, const QList<QUuid> &seams,
    const EdgeStyleSetEntity &styles)
{
    std::vector<ElementPtr> chosen;
    for (const QUuid id : seams)
        for (const ElementPtr &element : page)
            if (element->uuid == id && !element->isDeleted)
                chosen.push_back(element);
    if (chosen.empty())
        return -1;
    const ElementList lines = linesOfSeams(page, {seams.begin(), seams.end()});
    // The first seam that is still live on the page, in the order they were picked; a piece needs
    // a side along this one.
    const ElementList first = linesOfSeams(page, {chosen.front()->uuid});
    std::vector<int> best;
    int most = 0;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto isSeamed = [&](const ElementPtr &side) { return hasStyle(*side, kSeam, styles); };
        // Such a side rules the piece out: it borders on another piece across a seam that was not
        // picked, so the picked ones do not bound it alone.
        const auto isOther = [&](const ElementPtr &side) { // with stone beyond it
            return isSeamed(side) && !leadsAlong(*side, lines)
                && std::ranges::any_of(pieces, [&](const Piece &other) {
                       return &other != &pieces[i]
                           && other.polygon.pointCloseToOutline(side->mid(), kWidestGap);
                   });
        };
        const ElementList &outline = pieces[i].outline;
        if (std::ranges::none_of(
                outline, [&](const ElementPtr &side) { return isSeamed(side) && leadsAlong(*side, first); })
            || std::ranges::any_of(outline, isOther))
            continue;
        // Counts the seam ends on the outline, up to two for each seam. With 2, 4 and 4 for three
        // pieces, the second clears the first from the list and the third joins it as a tie.
        int ends = 0;
        for (const ElementPtr &seam : chosen)
            for (const Point end : {seam->start(), seam->end()})
                ends += pieces[i].polygon.pointCloseToOutline(end, 2 * kWidestGap);
        if (ends > most)
            best.clear();
        if (ends >= most)
            best.push_back(int(i));
        most = std::max(most, ends);
    }
    return best.empty() ? -1 : findFirstOnTheWay(pieces, best, *chosen.front(), page, styles);
}

PieceAtSeams showPieceAtSeams(
    std::shared_ptr<const DrawingEntity> page, std::shared_ptr<const EdgeStyleSetEntity> styles,
    QList<QUuid> seams)
{
    BuiltPage built = buildPieces(page->elements, {*styles, page->id}, {.isCNCSawPage = page->isCNCSawPage});
    const int piece = findPieceAtSeams(built.pieces, page->elements, seams, *styles);
    if (piece < 0) {
        // With a single seam picked and another live one on the page, the build error is held
        // back, as picking that one too may still lead to a piece.
        const auto isOther = [&](const ElementPtr &element) {
            return !element->isDeleted && isSeam(*element, *styles) && !seams.contains(element->uuid);
        };
        const bool takesAnother = seams.size() == 1 && std::ranges::any_of(page->elements, isOther);
        return {
            {}, built.errors.empty() || takesAnother ? std::nullopt : std::optional(built.errors.front())};
    }
    ElementList &outline = built.pieces[std::size_t(piece)].outline;
    const auto isSide = [&](const ElementPtr &side) { return !hasStyle(*side, kSeam, *styles); };
    // Starts the outline at a seam that a drawn side follows, so that this run of drawn sides is
    // not split between end and beginning: drawn, seam, seam, drawn, drawn becomes seam, drawn,
    // drawn, drawn, seam. Without such a pair the order stays.
    const auto first
        = std::ranges::adjacent_find(outline, [&](const ElementPtr &side, const ElementPtr &next) {
              return !isSide(side) && isSide(next);
          });
    if (first != outline.end())
        std::ranges::rotate(outline, first);
    return {outline, {}};
}

} // namespace vardel
