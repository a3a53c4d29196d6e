/*
 * Distributes shapes over slabs of one product. A builder serves one run: it turns and sorts the
 * shapes, sets aside those larger than a slab, tries the rest on the slabs it has gathered and
 * creates further ones as needed. A template layout skips this and gives a drawing one slab with
 * its shapes in their drawn positions. Slabs join the layout at the end of a pass, whereas a trial
 * run leaves them with the builder. Shapes are shared and changed in place, so the functions that
 * change the layout for good run inside a guard that puts everything back after an exception.
 */
#include "shapes/SlabBuilder.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/LayoutEntity.h"
#include "shapes/SlabHelpers.h"
#include "shapes/WorkShape.h"

namespace vardel {

using namespace geometry;

namespace {

using ShapePtr = std::shared_ptr<SlabShapeElement>;
using SlabPtr = std::shared_ptr<SlabElement>;

// A square, or a shape whose sides differ by no more than the tolerance, doesn't count as higher,
// so it isn't turned for nothing.
bool isHigherThanWide(const SlabShapeElement &shape)
{
    const Rect &box = shape.unfinishedPolygon().boundingBox();
    return box.height() - box.width() > kReasonableEqualityTolerance;
}

// One run. Its slabs are all of the same product and configuration and are tried in the order in which they
// came; they join the layout at the end.
class SlabBuilder
{
public:
    SlabBuilder(
        LayoutEntity &layout, const SlabProduct &product, const SlabJob &job,
        const SlabLayoutConfiguration &configuration)
        : _layout(layout)
        , _product(product)
        , _job(job)
        , _configuration(configuration)
    {
    }

    void layOut(SlabShapes shapes);
    void layOutByJobDrawing(const SlabShapes &shapes);
    void layOutClustered(SlabShapes shapes);
    void layOutOptimized(SlabShapes shapes);
    void layOutOnTrial(SlabShapes shapes);

    // Decides both which slabs of the layout may be filled further and which ones a new layout
    // replaces. Deleted slabs are left out of both.
    bool isOurs(const SlabPtr &slab) const
    {
        return !slab->isDeleted && slab->productUuid == _product.productUuid
            && slab->configuration == _configuration.slabConfiguration;
    }
    const Slabs &slabs() const { return _slabs; }
    SlabShapes takeUnplaced() { return std::move(_unplaced); }

private:
    void rotateToLongestEdge(const SlabShapes &shapes) const;
    void removeTooLarge(SlabShapes &shapes);
    std::vector<ShapesOfDrawing> groupByJobDrawing(const SlabShapes &shapes) const
    {
        return groupByDrawing(shapes, [this](QUuid id) {
            return std::any_of(_job.drawings.begin(), _job.drawings.end(), [=](const DrawingEntity &drawing) {
                return drawing.id == id;
            });
        });
    }
    SlabShapes placeOneByOne(const SlabShapes &shapes); // answers what did not fit
    void placeCluster(const SlabShapes &cluster);
    bool place(const SlabPtr &slab, const ShapePtr &shape) const
    {
        return slab->placeShape(shape, _job.styles, false);
    }
    // The reference points into _slabs and holds until the next slab is added; whoever needs the
    // slab for longer copies the pointer.
    const SlabPtr &createSlab();
    void addSlabsToLayout() const;
    void unassign(const ShapePtr &shape);

    LayoutEntity &_layout;
    const SlabProduct &_product;
    const SlabJob &_job;
    // Held by value, unlike the members above: mockSlabLayout() passes a temporary that is gone
    // once the constructor returns.
    const SlabLayoutConfiguration _configuration;
    // Kept between passes of the same run, so a later pass can fill slabs that an earlier one has
    // begun.
    Slabs _slabs;
    SlabShapes _unplaced;
};

void SlabBuilder::layOut(SlabShapes shapes)
{
    switch (_configuration.layoutMode) {
    case LayoutMode::Simple:
        return layOutOptimized(std::move(shapes));
    case LayoutMode::Template:
        return layOutByJobDrawing(shapes);
    case LayoutMode::Clustered:
        return layOutClustered(std::move(shapes));
    }
}

void SlabBuilder::layOutByJobDrawing(const SlabShapes &shapes)
{
    for (const ShapesOfDrawing &group : groupByJobDrawing(shapes)) {
        const auto drawing
            = std::find_if(_job.drawings.begin(), _job.drawings.end(), [&](const DrawingEntity &drawing) {
                  return drawing.id == group.drawing;
              });
        if (drawing == _job.drawings.end()) {
            // Shapes whose page the job no longer has come as one group with a null id. Without a
            // page there is no box to place them by, so they stay without a slab.
            for (const ShapePtr &shape : group.shapes)
                unassign(shape);
            continue;
        }
        // The job's drawings are const here, so a copy is finalized for measuring.
        DrawingEntity page(*drawing);
        page.finalizeForRendering();
        const Rect &box = page.boundingBox();
        const SlabPtr slab = SlabElement::createSlabForProduct(_product, box);
        slab->hasManuallyPlacedShapes = true;
        slab->configuration = SlabConfiguration::TemplateSlab;
        slab->shapes = group.shapes;
        // All shapes of the page move by the same amount, which keeps their distances as drawn.
        // With a work area beginning at x = 5 and a page box beginning at x = 20 they move by -15,
        // and a shape at x = 30 comes to lie at x = 15.
        for (const ShapePtr &shape : group.shapes)
            shape->offset(slab->workAreaOrigin.x - box.left, slab->workAreaOrigin.y - box.top);
        _slabs.push_back(slab);
    }
    addSlabsToLayout();
}

// Tries slabs of this run only; what already lies in the layout is not filled further. Turning
// comes before sorting, because the sort goes by the width that turning changes.
void SlabBuilder::layOutClustered(SlabShapes shapes)
{
    rotateToLongestEdge(shapes);
    removeTooLarge(shapes);
    auto clusters = groupByJobDrawing(shapes);
    for (ShapesOfDrawing &cluster : clusters)
        sortShapesByHorizontalSize(cluster.shapes);
    // A group is created together with its first shape, so front() exists. After the sort above it
    // is the shape with the greatest rounded width.
    const auto widthOf
        = [](const ShapesOfDrawing &cluster) { return cluster.shapes.front()->boundingBox().width(); };
    std::stable_sort(clusters.begin(), clusters.end(), [&](const auto &a, const auto &b) {
        return widthOf(a) > widthOf(b);
    });
    for (const ShapesOfDrawing &cluster : clusters)
        placeCluster(cluster.shapes);
    // placeCluster() leaves an empty slab behind when a shape doesn't fit even on a new one. Such
    // slabs must not reach the layout.
    std::erase_if(_slabs, [](const SlabPtr &slab) { return slab->shapes.empty(); });
    addSlabsToLayout();
}

void SlabBuilder::layOutOptimized(SlabShapes shapes)
{
    // Slabs already in the layout are filled before new ones are created. After the seamed pieces
    // have been laid out, their slabs are in the layout and in _slabs; without the last test they
    // would be listed twice.
    for (const SlabPtr &slab : _layout.slabs)
        if (isOurs(slab) && slab->canUseAutomaticLayout() && !contains(_slabs, slab)) {
            slab->continueRows(_job.styles);
            _slabs.push_back(slab);
        }
    rotateToLongestEdge(shapes);
    sortShapesByHorizontalSize(shapes);
    removeTooLarge(shapes);
    for (const ShapePtr &shape : placeOneByOne(shapes))
        unassign(shape);
    addSlabsToLayout();
}

// The same steps as layOutOptimized(), but without the slabs of the layout and without handing
// over the new ones. They stay in _slabs for slabs() to answer.
void SlabBuilder::layOutOnTrial(SlabShapes shapes)
{
    rotateToLongestEdge(shapes);
    sortShapesByHorizontalSize(shapes);
    removeTooLarge(shapes);
    placeOneByOne(shapes);
}

void SlabBuilder::rotateToLongestEdge(const SlabShapes &shapes) const
{
    constexpr double kLevel = 1e-4; // a piece that lies askew takes more room
    for (const ShapePtr &shape : shapes) {
        if (slabShapeIsACircle(*shape, kReasonableEqualityTolerance))
            continue;
        shape->rotateByLongestFinishedEdge(_job.styles, kLevel);
        // A piece can still stand upright after its longest edge has been levelled: one of 60 x
        // 200 is turned to 200 x 60.
        if (isHigherThanWide(*shape))
            shape->rotate(kPiOver2);
    }
}

void SlabBuilder::removeTooLarge(SlabShapes &shapes)
{
    // Serves to read the size of the work area and joins neither _slabs nor the layout.
    const SlabPtr probe = SlabElement::createSlabForProduct(_product);
    const auto fits = [&probe](float width, float height) {
        return width <= probe->workAreaWidth && height <= probe->workAreaHeight;
    };
    for (const ShapePtr &shape : shapes) {
        const Rect &box = shape->boundingBox();
        if (fits(box.width(), box.height()))
            continue;
        // With a work area of 150 x 300, a piece of 200 x 100 fails as it lies, since 200 > 150,
        // but fits as 100 x 200 and is turned. A side exactly as long as the work area still fits.
        if (fits(box.height(), box.width())) // on a slab that is higher than wide
            shape->rotate(kPiOver2);
        else
            unassign(shape);
    }
    // unassign() has put the shapes that are too large on this list, so they can be taken out
    // here, after the loop over the same vector has ended.
    removeAll(shapes, _layout.unassignedSlabShapes);
}

SlabShapes SlabBuilder::placeOneByOne(const SlabShapes &shapes)
{
    SlabShapes refused;
    for (const ShapePtr &shape : shapes) {
        const bool isPlaced = std::any_of(
            _slabs.begin(), _slabs.end(), [&](const SlabPtr &slab) { return place(slab, shape); });
        // A new slab is created only after every present one has refused the shape. It stays in
        // _slabs and is tried for the shapes that follow.
        if (!isPlaced && !place(createSlab(), shape))
            refused.push_back(shape);
    }
    return refused;
}

// Looks for one slab that takes the whole cluster. If there is none, the cluster gets new slabs of
// its own instead of being scattered over those of others.
void SlabBuilder::placeCluster(const SlabShapes &cluster)
{
    SlabShapes rest = cluster;
    const auto slab = std::find_if(_slabs.begin(), _slabs.end(), [&](const SlabPtr &slab) {
        // The clone carries the row usage, so shapes can be tried on it one after the other
        // without taking room on the real slab.
        const auto trial = slab->cloneSansShapes();
        return std::all_of(cluster.begin(), cluster.end(), [&](const ShapePtr &shape) {
            return trial->placeShape(shape, _job.styles, true);
        });
    });
    if (slab != _slabs.end()) {
        // The trial has turned some shapes. They may fill other rows now, and the last ones not fit any more.
        rest.clear();
        for (const ShapePtr &shape : cluster)
            if (!place(*slab, shape))
                rest.push_back(shape);
    }
    // Shapes left over are tried on slabs from this index on, that is, on those created for this
    // cluster. With three slabs present it is 3: the first shape finds an empty range and gets
    // slab 3, and the next one tries that slab first. An index stays valid when createSlab() makes
    // the vector grow; an iterator would not.
    const std::size_t firstNew = _slabs.size();
    for (const ShapePtr &shape : rest) {
        if (std::any_of(_slabs.begin() + firstNew, _slabs.end(), [&](const SlabPtr &slab) {
                return place(slab, shape);
            }))
            continue;
        const SlabPtr slab = createSlab();
        if (place(slab, shape))
            continue;
        unassign(shape);
        logError(
            "Service.Layout",
            QString("A piece of %1 x %2 cm is too large for the %3 x %4 cm of a slab")
                .arg(shape->boundingBox().width())
                .arg(shape->boundingBox().height())
                .arg(slab->workAreaWidth)
                .arg(slab->workAreaHeight));
    }
}

const SlabPtr &SlabBuilder::createSlab()
{
    _slabs.push_back(SlabElement::createSlabForProduct(_product));
    _slabs.back()->configuration = _configuration.slabConfiguration;
    return _slabs.back();
}

void SlabBuilder::addSlabsToLayout() const
{
    // Slabs continued from the layout or from an earlier pass are in _slabs too, so the shapes
    // added to them get their slab's id here as well.
    for (const SlabPtr &slab : _slabs) {
        for (const ShapePtr &shape : slab->shapes)
            shape->slabUuid = slab->uuid;
        _layout.addSlab(slab);
    }
}

// Two lists are kept: the layout's, which removeTooLarge() also relies on, and the one of this
// run, which becomes the answer to the caller.
void SlabBuilder::unassign(const ShapePtr &shape)
{
    shape->slabUuid = {};
    _layout.unassignedSlabShapes.push_back(shape);
    _unplaced.push_back(shape);
}

// The largest first, by whole centimetres rounded up.
void sortBySize(SlabShapes &shapes, float (Rect::*first)() const, float (Rect::*second)() const)
{
    // The member pointers choose which side counts first. By width, 120.9 x 60 and 120.2 x 61 both
    // count as 121 wide, so the height decides and the second comes first. Shapes equal in both
    // keep their order.
    const auto sizeOf = [&](const ShapePtr &shape) {
        const Rect &box = shape->unfinishedPolygon().boundingBox();
        return std::pair(std::ceil((box.*first)()), std::ceil((box.*second)()));
    };
    std::stable_sort(shapes.begin(), shapes.end(), [&](const ShapePtr &a, const ShapePtr &b) {
        return sizeOf(a) > sizeOf(b);
    });
}

// After an error all slabs and shapes are as they were.
template <class Work>
void layOutOrRestore(LayoutEntity &layout, const SlabShapes &shapes, const SlabJob &job, Work work)
{
    // Copying the lists saves the pointers, not what they point to. The row usage and shape list
    // of the slabs and the state of the shapes are therefore saved separately below, in the same
    // order, and matched by index when restoring.
    const Slabs slabs = layout.slabs;
    const SlabShapes unassigned = layout.unassignedSlabShapes;
    std::vector<std::pair<SlabPtr, SlabShapes>> usage;
    for (const SlabPtr &slab : slabs)
        usage.emplace_back(slab->cloneSansShapes(), slab->shapes);
    std::vector<std::pair<QByteArray, QUuid>> places;
    for (const ShapePtr &shape : shapes)
        places.emplace_back(shape->backup(), shape->slabUuid);
    try {
        work();
    } catch (...) {
        layout.slabs = slabs;
        layout.unassignedSlabShapes = unassigned;
        for (std::size_t i = 0; i < slabs.size(); ++i) {
            slabs[i]->resetRowUsageFromClone(*usage[i].first, false);
            slabs[i]->shapes = usage[i].second;
        }
        for (std::size_t i = 0; i < shapes.size(); ++i) {
            shapes[i]->restore(places[i].first);
            shapes[i]->slabUuid = places[i].second;
            shapes[i]->completeShapeSetup(job.styles);
        }
        // The caller still learns of the error once everything is back in place.
        throw;
    }
}

// Pieces of seamed shapes are clustered whatever the layout mode, one seamed shape at a time. The
// whole shapes follow in the configured mode; in the simple one they can fill the room left beside
// the pieces.
void layOutSeamedFirst(SlabBuilder &builder, SlabShapes shapes)
{
    const auto isWhole = [](const ShapePtr &shape) { return !shape->isSplitSeamedShape(); };
    const auto firstPiece = std::stable_partition(shapes.begin(), shapes.end(), isWhole);
    SlabShapes pieces(firstPiece, shapes.end());
    shapes.erase(firstPiece, shapes.end());
    while (!pieces.empty()) {
        // Pieces with the ids A, B, A become A, A, B, and the first two are laid out together. The
        // id is copied into the lambda because partitioning moves the piece at the front.
        const auto rest = std::stable_partition(
            pieces.begin(), pieces.end(), [id = pieces.front()->splitSeamedShapeUuid](const ShapePtr &piece) {
                return piece->splitSeamedShapeUuid == id;
            });
        builder.layOutClustered({pieces.begin(), rest});
        pieces.erase(pieces.begin(), rest);
    }
    builder.layOut(std::move(shapes));
}

} // namespace

SlabShapes layoutShapesOnSlab(
    LayoutEntity &layout, const SlabProduct &product, SlabShapes shapes, const SlabJob &job,
    const SlabLayoutConfiguration &configuration)
{
    SlabBuilder builder(layout, product, job, configuration);
    layout.addSlabProduct(product);
    // The work gets copies of the list, since it sorts and erases. The guard needs the original in
    // its first order to restore the shapes by index.
    layOutOrRestore(layout, shapes, job, [&] {
        configuration.isTemplateLayout() ? builder.layOut(shapes) : layOutSeamedFirst(builder, shapes);
    });
    return builder.takeUnplaced();
}

SlabShapes relayoutShapesOnSlabsForSlabProduct(
    LayoutEntity &layout, const SlabProduct &product, const SlabJob &job,
    const SlabLayoutConfiguration &configuration)
{
    if (configuration.isTemplateLayout())
        return {};
    SlabBuilder builder(layout, product, job, configuration);
    SlabShapes shapes;
    for (const SlabPtr &slab : layout.slabs)
        if (builder.isOurs(slab))
            append(shapes, slab->shapes);
    layOutOrRestore(layout, shapes, job, [&] {
        // Removed inside the guard, so that an error brings them back, and after their shapes have
        // been collected. With them gone, the layout has no slab of this kind left to continue.
        std::erase_if(layout.slabs, [&](const SlabPtr &slab) { return builder.isOurs(slab); });
        builder.layOut(shapes);
    });
    return builder.takeUnplaced();
}

// The list is a copy but its shapes are shared with the caller, so they are turned here as in a
// real layout.
Slabs mockSlabLayout(LayoutEntity &layout, const SlabProduct &product, SlabShapes shapes, const SlabJob &job)
{
    SlabBuilder builder(layout, product, job, {});
    layout.addSlabProduct(product);
    builder.layOutOnTrial(std::move(shapes));
    return builder.slabs();
}

std::vector<ShapesOfDrawing> groupByDrawing(
    const SlabShapes &shapes, const std::function<bool(QUuid)> &isOfJob)
{
    std::vector<ShapesOfDrawing> groups;
    for (const ShapePtr &shape : shapes) {
        // Ids unknown to the job become null and so meet in a single group. Groups stand in the
        // order in which their first shape came.
        const QUuid id = isOfJob(shape->jobDrawingUuid) ? shape->jobDrawingUuid : QUuid();
        auto group = std::find_if(
            groups.begin(), groups.end(), [&](const ShapesOfDrawing &group) { return group.drawing == id; });
        // Inserting may move the groups, so the iterator is taken anew from insert().
        if (group == groups.end())
            group = groups.insert(group, {id, {}});
        group->shapes.push_back(shape);
    }
    return groups;
}

void sortShapesByHorizontalSize(SlabShapes &shapes)
{
    sortBySize(shapes, &Rect::width, &Rect::height);
}

void sortShapesByVerticalSize(SlabShapes &shapes)
{
    sortBySize(shapes, &Rect::height, &Rect::width);
}

void rotateShapesBy90Degrees(const SlabShapes &shapes, const SlabProduct &product)
{
    const float height = SlabElement::createSlabForProduct(product)->workAreaHeight;
    for (const ShapePtr &shape : shapes) {
        const Rect &box = shape->unfinishedPolygon().boundingBox();
        // The width becomes the height after a quarter turn: with a work area 150 high, a shape
        // 180 wide is left as it lies.
        if (shape->isBacksplashShape || slabShapeIsACircle(*shape, kReasonableEqualityTolerance)
            || box.width() > height)
            continue;
        shape->rotate(kPiOver2);
        if (box.width() - box.height() > kReasonableEqualityTolerance)
            shape->rotate(kPiOver2);
    }
}

} // namespace vardel
