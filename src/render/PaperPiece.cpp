/*
 * Turns a piece level and draws it on paper with its measures, name and edge style labels.
 * levelledPiece() turns a copy, while drawPiece() draws what it is given as it stands, so whoever
 * wants it level passes that copy. sideRim() and drawPiece() both take their sides from
 * measuredEdgesOf(), which keeps the reserved rim in step with the lengths drawn. The painter
 * remembers which room is taken, so the order of calls in drawPiece() matters.
 */
#include "render/PaperPiece.h"

#include "adornments/EdgeStyleLabels.h"
#include "adornments/ShapeEdgeLines.h"
#include "core/Geometry.h"
#include "model/elements/Lists.h"
#include "model/elements/SlabShapeElement.h"
#include "model/outline/OutlineEdges.h"
#include "model/outline/OutlineElements.h"
#include "render/LayoutDisplay.h"
#include "render/PaperPainter.h"
#include "render/TextMeasure.h"

namespace vardel {

using namespace geometry;

namespace {

// The edge that lies against the wall or on the countertop; null when there is none. Of two that are about
// equally long it is the one with which the outline begins.
const ShapeEdge *longestUnfinishedEdge(const SlabShapeElement &piece, const EdgeStyleSetEntity &styles)
{
    // The outline's first edge gets this as a bonus: at 100 cm it counts as 101 and beats another
    // of 100.8, but not one of 101.5.
    constexpr float kEqual = 1; // centimetres
    const ShapeEdge *longest = nullptr;
    float most = 0;
    for (const ShapeEdge &edge : piece.unfinishedEdges()) {
        const bool isFirst = edge.elements.front() == piece.unfinishedOutline.front();
        const float length = edge.length + (isFirst ? kEqual : 0);
        if ((styles.is(edge.edgeStyle, kUnfinished) || styles.is(edge.edgeStyle, kSplash)) && length > most) {
            longest = &edge;
            most = length;
        }
    }
    return longest;
}

void turnTextsLevel(const ElementList &labels)
{
    // Each text turns about its own centre, so it stays at its spot on the piece.
    for (const ElementPtr &label : labels)
        if (auto *text = as<TextElement>(label.get()); text && text->angle != 0) {
            text->rotate(text->center(), -text->angle);
            text->finalizeGeometry();
        }
}

// What is sawn as it is drawn shows once.
ElementList withoutSameLines(const ElementList &unfinished, const ElementList &finished)
{
    // Only the ends are compared, to within 0.01, not what runs between them.
    ElementList others;
    for (const ElementPtr &element : unfinished)
        if (std::none_of(finished.begin(), finished.end(), [&element](const ElementPtr &other) {
                return startAndEndPointsAreSame(
                    element->start(), element->end(), other->start(), other->end(), 0.01f);
            }))
            others.push_back(element);
    return others;
}

} // namespace

std::shared_ptr<SlabShapeElement> levelledPiece(
    const SlabShapeElement &piece, const EdgeStyleSetEntity &styles)
{
    const auto copy = std::make_shared<SlabShapeElement>(piece);
    const ShapeEdge *edge = piece.isBacksplashShape ? longestUnfinishedEdge(*copy, styles) : nullptr;
    Segment ends;
    if (edge)
        ends = {edge->start(), edge->end()};
    // Reached by pieces that are no backsplash and by backsplashes without a suitable edge. An
    // oval keeps its ends missing and so goes to the else branch below.
    if (!allValid(ends.a, ends.b) && !directionOfOval(copy->unfinishedOutline)) {
        const EdgeRun run = startEndPointsOfLongestFinishedEdge(copy->unfinishedEdges(), styles);
        ends = {run.start, run.end};
        edge = run.edge;
    }
    if (edge && allValid(ends.a, ends.b)) {
        copy->rotate(-findAngleBetweenPoints(ends.a, ends.b));
        copy->finalizeGeometry();
        const Rect &box = copy->boundingBox();
        // Brings the edge to the top. In a level box of 200 by 60 with the start at its bottom
        // right, the distances are about 208.8 and 200, so the piece makes a half turn.
        if (distance(edge->start(), box.topLeft()) > distance(edge->start(), box.bottomLeft()))
            copy->rotate(kPi);
    } else {
        copy->rotateByLongestFinishedEdge(styles);
    }
    copy->finalizeGeometry();
    // Lying flat goes before a level edge: a piece 60 wide and 200 high makes a quarter turn even
    // if that edge then stands upright.
    if (copy->boundingBox().height() > copy->boundingBox().width()) {
        copy->rotate(-kPiOver2);
        copy->finalizeGeometry();
    }
    copy->setTopLeftToZeroOrigin();
    copy->finalizeGeometry();
    // Comes after the last turn, since a later one would tilt the texts again.
    turnTextsLevel(copy->labels);
    return copy;
}

double sideRim(
    const SlabShapeElement &piece, const EdgeStyleSetEntity &styles, const Units &units,
    const PaperText &font)
{
    // Every upright side is formatted and measured, as a shorter length may have the wider text.
    // The height of the whole box is the least that is reserved.
    const auto rimFor = [&](double length) { return roomBeside(font, units.formatWithUnit(float(length))); };
    double rim = rimFor(piece.boundingBox().height());
    for (const LineEdgePtr &edge : measuredEdgesOf(piece, styles)) {
        const Point start = edge->measurementStart, end = edge->measurementEnd;
        if (std::abs(end.y - start.y) > std::abs(end.x - start.x))
            rim = std::max(rim, rimFor(start.distance(end)));
    }
    return rim;
}

void drawPiece(
    PaperPainter &paper, const SlabShapeElement &piece, PieceMeasures measures, bool hasEdgeStyleLabels,
    const QString &name)
{
    paper.keepOthersOut(piece);
    paper.draw(withoutSameLines(piece.unfinishedOutline, piece.finishedOutline));
    paper.draw(withoutSameLines(piece.unfinishedCutouts, piece.finishedCutouts));
    paper.draw(piece.finishedOutline);
    paper.draw(piece.finishedCutouts);
    paper.draw(piece.labels);

    const ElementList &outline
        = piece.finishedOutline.empty() ? piece.unfinishedOutline : piece.finishedOutline;
    std::vector<PaperPainter::Length> lengths;
    if (measures == PieceMeasures::Edges)
        for (const LineEdgePtr &edge : measuredEdgesOf(piece, paper.styles()))
            lengths.push_back({edge->measurementStart, edge->measurementEnd, edge->refDrawPoint});
    const Rect box = boundingBoxOf(outline);
    // A box from 0, 0 to 200, 60 gets its width along the bottom, told toward 0, 61, and its
    // height along the left, told toward -1, 0. Both stand outside of the piece.
    if (measures == PieceMeasures::OverallSize && !box.isEmpty())
        lengths
            = {{{box.left, box.bottom}, {box.right, box.bottom}, {box.left, box.bottom + 1}},
               {{box.left, box.top}, {box.left, box.bottom}, {box.left - 1, box.top}}};
    paper.drawLengths(lengths);
    if (!name.isEmpty())
        paper.drawName(roomForName(piece), name);
    if (hasEdgeStyleLabels) // they find room almost anywhere, so they come last
        for (const EdgeStyleLabelPtr &label :
             edgeStyleLabelsOf(piece, paper.styles(), &measureText, paper.labelLook()))
            paper.draw(*label);
}

} // namespace vardel
