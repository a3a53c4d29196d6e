/*
 * Prepares the local and the cloud version of a conflicted entity for showing side by side: a list
 * of facts and, for pages, layouts and photos, a picture of each. Facts come first, so that they
 * survive if the drawing fails. Pages and layouts are compared twice with the sides swapped, as
 * each pass marks only what its first side has and the other lacks. Elements are marked before the
 * display lists are built from them. Deleted versions are blanked at the end, and both pictures
 * then get one area.
 */
#include "ui/home/conflicts/ConflictComparison.h"

#include "adornments/Adornments.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobDetailsEntity.h"
#include "model/entities/JobEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/entities/PhotoEntity.h"
#include "model/outline/ShapeBuilderException.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/LayoutDisplay.h"
#include "render/TextMeasure.h"
#include "session/LayoutSummary.h"
#include "session/PhotoPicture.h"
#include "storage/EdgeStyleSets.h"
#include "storage/JobDetails.h"
#include "storage/Store.h"
#include "storage/UserState.h"
#include "ui/home/conflicts/ConflictFacts.h"
#include "ui/home/conflicts/ConflictListModel.h"

namespace vardel {

namespace {

using Styles = std::shared_ptr<const EdgeStyleSetEntity>;

// The job's own set comes first. If it names none, or that one cannot be read, the user's stands
// in, so the comparison can still be drawn.
Styles stylesOf(const Store &store, const JobEntity &job)
{
    if (!job.edgeStyleSetId.isNull())
        if (auto styles = edgeStyleSets::get(store, job.edgeStyleSetId))
            return std::make_shared<const EdgeStyleSetEntity>(std::move(*styles));
    return store.user->firstOrDefaultEdgeStyleSet();
}

// Whether one of them is the same. Two versions have most things in the same order: look there first.
template <class List, class IsSame> bool anyFrom(std::size_t place, const List &list, IsSame isSame)
{
    // The place may lie beyond a shorter list: for place 7 among 5 items the first search is empty
    // and the second covers all five.
    const auto middle = list.begin() + std::ptrdiff_t(std::min(place, list.size()));
    return std::any_of(middle, list.end(), isSame) || std::any_of(list.begin(), middle, isSame);
}

// A line is the same from either end.
bool areSame(const Element &one, const Element &other)
{
    // The second half is for lines drawn the other way: (0,0) to (10,0) matches (10,0) to (0,0) if
    // the edge style agrees. Other types have to be equivalent as they are.
    return one.isEquivalentTo(other)
        || (one.type() == ElementType::Line && other.type() == ElementType::Line
            && one.edgeStyle == other.edgeStyle && pointsAreEqual(one.start(), other.end())
            && pointsAreEqual(one.end(), other.start()));
}

// Writes to ours and only reads theirs, so a full comparison takes a second call with the sides
// swapped. Deleted elements are neither marked nor accepted as a match. A match is not used up:
// two equal elements can both find the same one.
void markDifferences(const ElementList &ours, const ElementList &theirs)
{
    for (std::size_t i = 0; i < ours.size(); ++i)
        if (!ours[i]->isDeleted && !anyFrom(i, theirs, [&](const ElementPtr &other) {
                return !other->isDeleted && areSame(*other, *ours[i]);
            }))
            ours[i]->state = ElementState::Conflicting;
}

void markDifferences(std::vector<DisplayList::Label> &ours, const std::vector<DisplayList::Label> &theirs)
{
    for (std::size_t i = 0; i < ours.size(); ++i)
        if (!anyFrom(i, theirs, [&](const DisplayList::Label &other) {
                // Text and place decide, the place with a tolerance of 0.01, so that tiny shifts
                // in calculated positions do not mark a label.
                return other.text == ours[i].text && other.at.closeTo(ours[i].at, 0.01);
            }))
            ours[i].style = DrawingStyle::Differing;
}

// "78" long, with 2 cutouts", where these tell the versions apart
QString noteOf(const Adornments &page, const Adornments &other, const Units &units)
{
    const auto countCutouts = [](const Adornments &adornments) {
        std::size_t count = 0;
        for (const auto &shape : adornments.shapes)
            count += shape->unfinishedCutouts.size();
        return int(count);
    };
    // The longest dimension gives the length. A page without dimensions gets no note at all, not
    // even about its cutouts.
    const auto longest = std::ranges::max_element(page.dimensions, {}, &DimensionMeasurement::length);
    if (longest == page.dimensions.end())
        return {};
    const QString length = textOf("Conflicts_Long").arg(units.formatWithUnit(longest->length));
    const int cutouts = countCutouts(page);
    // Cutouts are mentioned where the numbers differ and this page has some: with 2 against 3 both
    // notes tell theirs, with 2 against 0 only the first does.
    if (cutouts == 0 || cutouts == countCutouts(other))
        return length;
    return length + ", "
        + (cutouts == 1 ? textOf("Conflicts_Cutout") : textOf("Conflicts_Cutouts").arg(cutouts));
}

void compare(
    ConflictComparison &result, const DrawingEntity &local, const DrawingEntity &cloud, const Styles &styles,
    const Units &units)
{
    // Has to come before listOf() below, which builds the display lists from these elements.
    markDifferences(local.elements, cloud.elements);
    markDifferences(cloud.elements, local.elements);
    static const Adornments kNone;
    const AdornmentsPtr ours = calculateAdornments({local, *styles, &measureText}),
                        theirs = calculateAdornments({cloud, *styles, &measureText});
    const auto listOf = [&](const DrawingEntity &page, const Adornments &adornments) {
        const AdornmentAids aids{
            .angles = false,
            .contiguousBreaks = false,
            .edgeStyleLabels = false,
            .edgeStyleSplashLabels = false};
        auto list = std::make_shared<DisplayList>();
        addPieces(*list, adornments, *styles);
        addElements(*list, page.elements, &units);
        addAdornments(*list, adornments, units, aids);
        return list;
    };
    // Adornments may be missing on either side; the elements are drawn even so, with an empty set
    // in their place. The notes further down need both sides.
    const auto localList = listOf(local, ours ? *ours : kNone),
               cloudList = listOf(cloud, theirs ? *theirs : kNone);
    const auto before = localList->labels;
    // Labels are compared as they will be shown, which is possible only once both lists are built.
    markDifferences(localList->labels, cloudList->labels);
    markDifferences(cloudList->labels, before);
    result.local.picture = {localList, styles, local.boundingBox()};
    result.cloud.picture = {cloudList, styles, cloud.boundingBox()};
    if (ours && theirs) {
        result.local.note = noteOf(*ours, *theirs, units);
        result.cloud.note = noteOf(*theirs, *ours, units);
    }
}

using Slab = LayoutEntity::Slab;
using Shape = LayoutEntity::Shape;

// Marks the elements along with the shape, so that a piece stands out as a whole; the one line in
// it that differs is not singled out.
void markWhole(SlabShapeElement &shape)
{
    shape.state = ElementState::Conflicting;
    for (const ElementList *list : {&shape.finishedOutline, &shape.finishedCutouts, &shape.labels})
        for (const ElementPtr &element : *list)
            element->state = ElementState::Conflicting;
}

void markDifferences(const std::vector<Shape> &ours, const std::vector<Shape> &theirs)
{
    // A piece counts as the same only if each of the two finds the other equivalent.
    for (std::size_t i = 0; i < ours.size(); ++i)
        if (!anyFrom(i, theirs, [&](const Shape &other) {
                return other->isEquivalentTo(*ours[i]) && ours[i]->isEquivalentTo(*other);
            }))
            markWhole(*ours[i]);
}

// Pieces on a slab are compared with those of the matching slab only, and unassigned ones among
// themselves. A piece that lies on a slab in one version and is unassigned in the other is
// therefore marked on both sides.
void markDifferences(const LayoutEntity &ours, const LayoutEntity &theirs)
{
    for (std::size_t i = 0; i < ours.slabs.size(); ++i) {
        const Slab &slab = ours.slabs[i];
        const auto match = std::ranges::find_if(
            theirs.slabs, [&slab](const Slab &other) { return other->isEquivalentTo(*slab); });
        if (match == theirs.slabs.end())
            slab->state = ElementState::Conflicting;
        // Without a matching slab the other list is empty, which marks every piece on this one.
        markDifferences(slab->shapes, match == theirs.slabs.end() ? std::vector<Shape>() : (*match)->shapes);
    }
    markDifferences(ours.unassignedSlabShapes, theirs.unassignedSlabShapes);
}

// A shape that cannot be built must not cost the user the rest of the layout. Other exceptions go
// on to compareVersions().
void setUp(const Shape &shape, const Styles &styles)
{
    try {
        shape->completeShapeSetup(*styles);
    } catch (const ShapeBuilderException &) {
        // it has lines all the same
    }
}

void compare(
    ConflictComparison &result, LayoutEntity &local, LayoutEntity &cloud, const Styles &styles,
    const ConflictFacts &facts)
{
    for (LayoutEntity *layout : {&local, &cloud}) {
        for (const Slab &slab : layout->slabs) {
            for (const Shape &shape : slab->shapes)
                setUp(shape, styles);
            slab->uuid = {}; // made anew when it is read: it tells nothing
            slab->hasManuallyPlacedShapes = false; // the pieces tell that
        }
        for (const Shape &shape : layout->unassignedSlabShapes) {
            setUp(shape, styles);
            shape->setTopLeftToZeroOrigin(); // it lies nowhere yet
        }
    }
    // Both layouts must have been set up and evened out by the loop above, or what means nothing
    // would be marked as a difference. The pictures are made after both passes, so that they
    // contain the marks.
    markDifferences(local, cloud);
    markDifferences(cloud, local);
    const auto show = [&](ConflictVersion &version, LayoutEntity &layout) {
        auto list = std::make_shared<DisplayList>();
        const Rect area
            = addLayout(*list, LayoutScene(layout), [&facts](QUuid page) { return facts.nameOf(page); });
        version.picture = {list, styles, area};
        version.note = layoutOverview(layout);
    };
    show(result.local, local);
    show(result.cloud, cloud);
}

// One area for both makes the pictures comparable in place and size. If one side is empty, it
// takes the area of the other, and an empty area is not merged into a filled one.
void showSameArea(ConflictPicture &local, ConflictPicture &cloud)
{
    if (local.area.isEmpty())
        local.area = cloud.area;
    else if (!cloud.area.isEmpty())
        local.area.adjustRectangle(cloud.area);
    cloud.area = local.area;
}

// Both versions read as the same kind of entity. Members are initialized in the order of their
// declaration, and isReadable fills the other two while it is initialized: it has to stay declared
// after them.
template <class Kind> struct Both {
    Kind local, cloud;
    bool isReadable;

    // What was deleted is not compared: the other version stands on both sides.
    Kind &shownLocal() { return local.isDeleted() ? cloud : local; }
    Kind &shownCloud() { return cloud.isDeleted() ? local : cloud; }

    // If the local version cannot be read, the cloud one is not even tried. Compare the two only
    // when isReadable is true.
    explicit Both(const conflicts::Versions &versions)
        : isReadable(local.assign(versions.local) && cloud.assign(versions.cloud))
    {
        keepChange(local, versions.local);
        keepChange(cloud, versions.cloud);
    }

private:
    static void keepChange(Kind &kind, const Entity &row) // the attributes may tell of an earlier one
    {
        kind.updatedAt = row.updatedAt;
        kind.updatedByName = row.updatedByName;
    }
};

void compare(
    ConflictComparison &result, const Store &store, const ConflictedJob &job, const EntityConflict &conflict,
    const Units &units)
{
    const auto versions = conflicts::get(store, conflict.id);
    if (!versions) {
        result.error = versions.message;
        return;
    }
    ConflictFacts facts(store, job.pageNames, units);
    const Styles styles = stylesOf(store, job.entity);
    bool isReadable = false;
    // Versions that cannot be read as their kind still give facts, taken from the bare rows.
    const auto addFacts = [&](const auto &both) {
        isReadable = both.isReadable;
        if (isReadable)
            facts.add(both.local, both.cloud);
        else
            facts.add(versions->local, versions->cloud);
        // Copied right away: if the drawing throws later, compareVersions() keeps the facts found
        // here.
        result.facts = facts.list;
    };
    switch (conflict.type) {
    case EntityConflictType::Job: {
        const Both<JobEntity> jobs(*versions);
        addFacts(jobs);
        if (isReadable && jobs.local.jobDetailsId != jobs.cloud.jobDetailsId) { // only one's will be seen
            const auto detailsOf = [&store](const JobEntity &job) {
                // A job without details is compared as if it had empty ones, so whatever the other
                // side has filled in shows up as a difference.
                return job.jobDetailsId.isNull() ? JobDetailsEntity()
                                                 : jobDetails::get(store, job.jobDetailsId).value;
            };
            facts.addDifferent(detailsOf(jobs.local), detailsOf(jobs.cloud));
            // addFacts() made its copy before the details were added, so the list is copied again.
            result.facts = facts.list;
        }
        break;
    }
    case EntityConflictType::Drawing: {
        Both<DrawingEntity> pages(*versions);
        // Set to one number before the facts are taken, so that the two pages cannot differ in it.
        pages.local.sequenceIndex = pages.cloud.sequenceIndex = conflict.pageNumber;
        addFacts(pages);
        // With one side deleted both arguments are the same page, so nothing gets marked.
        if (isReadable)
            compare(result, pages.shownLocal(), pages.shownCloud(), styles, units);
        break;
    }
    case EntityConflictType::Layout: {
        Both<LayoutEntity> layouts(*versions);
        addFacts(layouts);
        if (isReadable)
            compare(result, layouts.shownLocal(), layouts.shownCloud(), styles, facts);
        break;
    }
    case EntityConflictType::Note:
        addFacts(Both<JobDetailsEntity>(*versions));
        break;
    case EntityConflictType::Attachment: {
        const Both<PhotoEntity> photos(*versions);
        addFacts(photos);
        // One image, read by the local id, serves both sides; what can differ in the pictures is
        // the mark-ups drawn on it.
        const QImage image = readPhoto(
                                 store, photos.local.id,
                                 {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail}, {1000, 700})
                                 .image;
        if (image.isNull())
            result.error = textOf("Conflicts_NoPhoto");
        else
            for (const auto &[version, photo] :
                 {std::pair(&result.local, &photos.local), {&result.cloud, &photos.cloud}}) {
                version->photo = image;
                version->markUps = std::make_shared<const std::vector<MarkUp>>(photo->markUps);
            }
    }
    }
    // Replaces an earlier message about the photo. A type that has no case above ends here too,
    // because isReadable is still false.
    if (!isReadable)
        result.error = textOf("Conflicts_NotReadable");
    for (const auto &[version, row] :
         {std::pair(&result.local, &versions->local), {&result.cloud, &versions->cloud}})
        if (row->isDeleted())
            *version = {{}, {}, {}, {}, true};
    // Comes after the blanking: a deleted side has an empty area by then and takes that of the
    // other.
    showSameArea(result.local.picture, result.cloud.picture);
}

} // namespace

ConflictComparison compareVersions(
    const Store &store, const ConflictedJob &job, const EntityConflict &conflict, const Units &units)
{
    ConflictComparison result;
    try {
        compare(result, store, job, conflict, units);
    } catch (const std::exception &error) {
        logException("InternalError", "Two versions could not be compared", error);
        // Whatever was half done is dropped, and the facts gathered so far are carried over into
        // the new result.
        result = {result.facts, {}, {}, textOf("Conflicts_NotReadable")};
    }
    return result;
}

} // namespace vardel
