/*
 * Lays shapes out on a slab in rows. Countertop rows grow down from the top of the work area,
 * backsplash rows grow up from its bottom, and remainingHeight is the free height between them.
 * placeShape tries the rows there are and opens a new one only if none takes the shape. The rows
 * themselves aren't archived: buildRowUsage rebuilds them from the positions of the shapes to
 * judge how they are used, while continueRows rebuilds them so that placing can go on.
 */
#include "model/elements/SlabElement.h"

#include "core/Geometry.h"
#include "model/FieldArchive.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/SlabProduct.h"

namespace vardel {

using namespace geometry;

SlabElement::SlabElement()
{
    _origin = {0, 0};
}

SlabElement::SlabElement(const SlabElement &other, bool withShapes)
    : Element(other)
    , productUuid(other.productUuid)
    , width(other.width)
    , height(other.height)
    , physicalRectangle(other.physicalRectangle)
    , workAreaRectangle(other.workAreaRectangle)
    , hasManuallyPlacedShapes(other.hasManuallyPlacedShapes)
    , slabSequence(other.slabSequence)
    , configuration(other.configuration)
    , workAreaBorder(other.workAreaBorder)
    , workAreaOrigin(other.workAreaOrigin)
    , workAreaWidth(other.workAreaWidth)
    , workAreaHeight(other.workAreaHeight)
{
    // The copy keeps the identity of the slab, so its cloned shapes carry the same slab uuid as
    // the originals.
    uuid = other.uuid;
    _origin = other._origin;
    if (withShapes)
        for (const auto &shape : other.shapes) {
            shapes.push_back(std::static_pointer_cast<SlabShapeElement>(shape->clone()));
            shapes.back()->slabUuid = uuid;
        }
    // Has to follow the cloning, because it matches old and new shapes by their place in the two
    // lists.
    resetRowUsageFromClone(other, withShapes);
}

std::shared_ptr<SlabElement> SlabElement::cloneSansShapes() const
{
    return std::shared_ptr<SlabElement>(new SlabElement(*this, false));
}

std::shared_ptr<SlabElement> SlabElement::createSlabForProduct(const SlabProduct &product)
{
    const auto slab = std::make_shared<SlabElement>();
    slab->productUuid = product.productUuid;
    slab->width = product.width, slab->height = product.height;
    // The top margin serves as the border on all four sides.
    slab->setUpWorkArea(product.workMargin.top);
    return slab;
}

std::shared_ptr<SlabElement> SlabElement::createSlabForProduct(
    const SlabProduct &product, const Rect &boundingBox)
{
    const auto slab = std::make_shared<SlabElement>();
    slab->productUuid = product.productUuid;
    slab->width = boundingBox.width() + kOneInch, slab->height = boundingBox.height() + kOneInch;
    slab->setUpWorkArea(kOneInch);
    return slab;
}

void SlabElement::setUpWorkArea(float border)
{
    workAreaBorder = border;
    workAreaOrigin = initializeWorkAreaOrigin(_origin, border);
    // The border is taken off on both sides: 300 by 140 with a border of 2 leaves 296 by 136. The
    // whole height is free at first.
    workAreaWidth = width - 2 * border;
    workAreaHeight = remainingHeight = height - 2 * border;
    // Rect takes top, left, bottom, right, so y stands before x. Height and width can serve as
    // bottom and right because a new slab has its origin at 0, 0.
    physicalRectangle = {_origin.y, _origin.x, height, width};
    workAreaRectangle = Rect(
        workAreaOrigin.y, workAreaOrigin.x, workAreaOrigin.y + workAreaHeight,
        workAreaOrigin.x + workAreaWidth);
}

void SlabElement::completeShapeSetup(const EdgeStyleSetEntity &styles)
{
    for (const auto &shape : shapes) {
        shape->slabUuid = uuid;
        shape->completeShapeSetup(styles);
    }
    // Comes after the shapes are complete, since the rows are read from their bounding boxes and
    // outlines.
    buildRowUsage();
}

QString SlabElement::displayName(const QString &productDisplayName) const
{
    return QString("Slab %1 - %2").arg(QString::number(slabSequence), productDisplayName);
}

void SlabElement::assignShapeToSlab(const std::shared_ptr<SlabShapeElement> &shape)
{
    // Assigning a shape twice lists it once. The slab is marked as manually placed either way, and
    // no row is made for the shape here.
    if (std::find(shapes.begin(), shapes.end(), shape) == shapes.end()) {
        shape->slabUuid = uuid;
        shapes.push_back(shape);
    }
    hasManuallyPlacedShapes = true;
}

void SlabElement::unassignShapeFromSlab(const std::shared_ptr<SlabShapeElement> &shape)
{
    shape->slabUuid = {};
    std::erase(shapes, shape);
}

namespace {

float gapAfter(const SlabShapeElement &shape, const EdgeStyleSetEntity &styles)
{
    constexpr float kLeastGap = 0.1f; // some styles have no saw cut of their own
    // Backsplashes have no finished outline.
    const ElementList &outline
        = shape.finishedOutline.empty() ? shape.unfinishedOutline : shape.finishedOutline;
    // The first edge of the outline stands for the whole shape. Without an outline, without a
    // style or with a saw cut under 0.1, the placeholder width is used.
    const EdgeStyle *style = outline.empty() ? nullptr : styles.getEdgeStyle(outline.front()->edgeStyle);
    return style && style->slabLayout.kerf >= kLeastGap ? style->slabLayout.kerf
                                                        : slabLayout::kKerfPlaceholderOffset;
}

} // namespace

bool SlabElement::placeShape(
    const std::shared_ptr<SlabShapeElement> &shape, const EdgeStyleSetEntity &styles, bool isTrial)
{
    // Backsplashes and countertops never share a row here. The rows are tried in order and the
    // first that accepts the shape ends the search.
    auto &rows = shape->isBacksplashShape ? _backsplashRows : _countertopRows;
    const float gap = gapAfter(*shape, styles);
    const bool isPlaced
        = std::any_of(
              rows.begin(), rows.end(), [&](SlabRow &row) { return row.placeShape(*shape, gap, isTrial); })
        || [&] {
               SlabRow *row = createRowForShape(*shape, gap);
               return row && row->placeShape(*shape, gap, isTrial);
           }();
    // A trial reports whether the shape fits without listing it on the slab. The search keeps a
    // shape that is already listed from appearing twice.
    if (isPlaced && !isTrial && std::find(shapes.begin(), shapes.end(), shape) == shapes.end())
        shapes.push_back(shape);
    return isPlaced;
}

SlabRow *SlabElement::createRowForShape(const SlabShapeElement &shape, float gap)
{
    // The saw cut lies below the row. At the border none is needed.
    const float shapeHeight = shape.boundingBox().height(), rowHeight = shapeHeight + gap;
    // A row that reaches the bottom border needs height for the shape alone. With 60 left and a
    // gap of 0.4, a countertop 60 high still fits while there are no backsplash rows;
    // remainingHeight then falls to -0.4 and nothing more can open a row.
    const bool isAtBorder = _backsplashRows.empty() && (!shape.isBacksplashShape || _countertopRows.empty());
    if ((isAtBorder ? shapeHeight : rowHeight) > remainingHeight)
        return nullptr;
    auto &rows = shape.isBacksplashShape ? _backsplashRows : _countertopRows;
    Point origin = rows.empty() ? workAreaOrigin : rows.back().slabOrigin;
    // Each backsplash row lies above the one before. With the work area from 2 to 138 and rows
    // 10.4 high, the first starts at 127.6 and the next at 117.2. The maximum keeps a row whose
    // gap no longer fits from starting above the work area.
    if (shape.isBacksplashShape)
        origin.y = std::max(origin.y + (rows.empty() ? workAreaHeight : 0) - rowHeight, workAreaOrigin.y);
    else if (!rows.empty())
        origin.y += rows.back().height;
    remainingHeight -= rowHeight;
    // The pointer is good only until the list grows again, so placeShape uses it at once.
    return &rows.emplace_back(origin, workAreaWidth, rowHeight, shape.isBacksplashShape);
}

void SlabElement::resetSlabPlacement(bool shouldClearShapes)
{
    // Goes with the clearing of the rows: without any, the full height is free again.
    remainingHeight = workAreaHeight;
    _backsplashRows.clear();
    _countertopRows.clear();
    if (shouldClearShapes)
        shapes.clear();
}

void SlabElement::resetRowUsageFromClone(const SlabElement &clone, bool withShapes)
{
    _backsplashRows = clone._backsplashRows;
    _countertopRows = clone._countertopRows;
    remainingHeight = clone.remainingHeight;
    for (auto *rows : {&_backsplashRows, &_countertopRows})
        for (SlabRow &row : *rows) {
            // The copied rows still name the other slab's shapes. Each is replaced by the shape at
            // the same index in this slab. Without shapes the lists stay empty, but the rows keep
            // their used space, so the copy still knows what room is left.
            const auto others = std::exchange(row.shapesInRow, {});
            for (std::size_t i = 0; withShapes && i < std::min(shapes.size(), clone.shapes.size()); ++i)
                if (std::find(others.begin(), others.end(), clone.shapes[i]) != others.end())
                    row.shapesInRow.push_back(shapes[i]);
        }
}

// By the saw, when it cuts the row out as one strip. A strip of the same height may lie a little off.
static bool isCutThrough(const Rect &box, const Rect &row)
{
    // Negative when the two don't overlap in height. For a row from 100 to 110, a box from 105 to
    // 125 shares 5 and has another height, so it is cut; a box from 100.1 to 110.1 counts as lying
    // in the strip.
    const float shared = std::min(box.bottom, row.bottom) - std::max(box.top, row.top);
    return shared > kOneEighthInch
        && (!isEqual(box.height(), row.height(), kReasonableEqualityTolerance)
            || !isEqual(box.top, row.top, kOneEighthInch));
}

// Not upright or askew: then it would be sawn as large as the box around it.
static bool liesAlongRow(const SlabShapeElement &splash)
{
    // The box may exceed the outline by no more than a strip an eighth of an inch high along its
    // width. A splash set askew leaves larger empty corners and fails, and one that stands upright
    // fails on its height.
    const Rect &box = splash.boundingBox();
    return box.height() <= box.width() + kReasonableEqualityTolerance
        && box.area() - splash.unfinishedPolygon().area() <= kOneEighthInch * box.width();
}

void SlabElement::buildRowUsage()
{
    _backsplashRows.clear();
    _countertopRows.clear();
    for (const auto &shape : shapes) {
        const Rect &box = shape->boundingBox();
        // Only a shape at the left border opens a row. The others are sorted into these rows in
        // the second pass, which is why all rows must exist before it starts.
        if (!isEqual(box.left, workAreaBorder, kOneEighthInch))
            continue;
        SlabRow &row = (shape->isBacksplashShape ? _backsplashRows : _countertopRows)
                           .emplace_back(
                               Point(box.left, box.top - box.height()), workAreaRectangle.width(),
                               box.height(), shape->isBacksplashShape);
        row.isRowOverloaded = row.isBacksplash && !liesAlongRow(*shape);
    }
    for (auto *rows : {&_backsplashRows, &_countertopRows})
        for (SlabRow &row : *rows)
            for (const auto &shape : shapes) {
                const Rect &box = shape->boundingBox();
                // A shape of the other kind is never listed in the row, but overloads it when it
                // reaches into it.
                if (shape->isBacksplashShape != row.isBacksplash) {
                    row.isRowOverloaded |= box.intersectRect(row.rowRectangle);
                    continue;
                }
                row.isRowOverloaded |= row.isBacksplash && isCutThrough(box, row.rowRectangle);
                // The centre decides, so a shape that juts out a little still belongs to the row.
                if (row.rowRectangle.containsPoint(box.center())) {
                    row.shapesInRow.push_back(shape);
                    // The free part begins right of the shape that reaches farthest, whatever
                    // order the shapes come in.
                    row.remainingRectangle.left = std::max(row.remainingRectangle.left, box.right);
                }
            }
}

void SlabElement::continueRows(const EdgeStyleSetEntity &styles)
{
    auto sorted = shapes;
    // From top to bottom, since each shape below is compared only with the latest row.
    std::stable_sort(sorted.begin(), sorted.end(), [](const auto &a, const auto &b) {
        return a->boundingBox().top < b->boundingBox().top;
    });
    std::vector<SlabRow> rows; // from the top
    for (const auto &shape : sorted) {
        const Rect &box = shape->boundingBox();
        const float gap = gapAfter(*shape, styles);
        // A shape opens a row when its top is at or below the end of the last one, saw cut
        // included. If a shape from 2 to 62 has a gap of 0.4, the row ends at 62.4: a shape with
        // its top at 30 joins and may stretch the row, one at 62.4 opens the next.
        if (rows.empty()
            || box.top > rows.back().slabOrigin.y + rows.back().height - kReasonableEqualityTolerance)
            rows.emplace_back(Point(workAreaOrigin.x, box.top), workAreaWidth, 0, true);
        SlabRow &row = rows.back();
        row.height = std::max(row.height, box.bottom + gap - row.slabOrigin.y);
        row.xOffset = std::max(row.xOffset, box.right + gap - row.slabOrigin.x);
        // Begins as true and stays so only if each shape in the row is a backsplash.
        row.isBacksplash &= shape->isBacksplashShape;
    }
    // Must run before the lists are filled, because it empties them. The shapes stay.
    resetSlabPlacement(false);
    float bottom = workAreaOrigin.y + workAreaHeight;
    // Only unmixed backsplash rows at the very bottom count as such. They are added from the
    // bottom up, as createRowForShape does, so the last one is the highest and the next row goes
    // above it.
    for (; !rows.empty() && rows.back().isBacksplash; rows.pop_back()) {
        _backsplashRows.push_back(rows.back());
        bottom = rows.back().slabOrigin.y;
    }
    // A backsplash row with a countertop row somewhere below it is treated as a countertop row, so
    // that the two groups don't interleave.
    for (SlabRow &row : rows)
        row.isBacksplash = false;
    _countertopRows = std::move(rows);
    // What lies between the end of the last countertop row and the highest backsplash row, or the
    // borders of the work area where a group is empty.
    remainingHeight = bottom
        - (_countertopRows.empty() ? workAreaOrigin.y
                                   : _countertopRows.back().slabOrigin.y + _countertopRows.back().height);
}

void SlabElement::offset(float deltaX, float deltaY)
{
    _dirty = true;
    physicalRectangle.offsetByPoint({deltaX, deltaY});
    workAreaRectangle.offsetByPoint({deltaX, deltaY});
    for (const auto &shape : shapes)
        shape->offset(deltaX, deltaY);
    for (auto *rows : {&_backsplashRows, &_countertopRows})
        for (SlabRow &row : *rows)
            row.offset(deltaX, deltaY);
    updateBoundingBox();
}

void SlabElement::updateBoundingBox()
{
    // The box covers the shapes on the slab, not the slab itself.
    _boundingBox = boundingBoxOf(shapeElements());
}

bool SlabElement::isEquivalentTo(const Element &other) const
{
    if (!Element::isEquivalentTo(other))
        return false;
    const auto &slab = static_cast<const SlabElement &>(other);
    return uuid == slab.uuid && productUuid == slab.productUuid && isDeleted == slab.isDeleted
        && hasManuallyPlacedShapes == slab.hasManuallyPlacedShapes && slabSequence == slab.slabSequence
        && workAreaBorder == slab.workAreaBorder && workAreaWidth == slab.workAreaWidth
        && workAreaHeight == slab.workAreaHeight && width == slab.width && height == slab.height
        && configuration == slab.configuration && pointsAreEqual(workAreaOrigin, slab.workAreaOrigin);
}

void SlabElement::fields(FieldArchive &ar)
{
    Element::fields(ar);
    ar("shapes", shapes);
    ar("productUuid", productUuid);
    ar("width", width);
    ar("height", height);
    constexpr float kLargest = 1e6; // centimetres; what is no number isn't smaller
    // Written as a negation because each comparison with NaN is false, so NaN is refused as well.
    if (ar.isReading() && !(width < kLargest && height < kLargest))
        throw std::invalid_argument("a slab without a possible size");
    ar("name", name);
    ar("physicalRectangle", physicalRectangle);
    ar("workAreaRectangle", workAreaRectangle);
    ar("hasManuallyPlacedShapes", hasManuallyPlacedShapes);
    ar("slabSequence", slabSequence);
    // The archive works on an int. When reading, it fills this copy, which is turned back into the
    // configuration at the end; when writing, that step changes nothing.
    int bits = int(configuration);
    ar("configuration", bits);
    ar("workAreaBorder", workAreaBorder);
    ar("workAreaOrigin", workAreaOrigin);
    ar("workAreaWidth", workAreaWidth);
    ar("workAreaHeight", workAreaHeight);
    ar("remainingHeight", remainingHeight);
    configuration = SlabConfiguration(bits);
}

} // namespace vardel
