/*
 * Cuts each shape that holds seam lines into pieces. Seam ends are first brought to what they
 * should meet; then outline, crossed cutouts, loose lines and seams go into one list of parts,
 * which are split where seams meet them, and the faces enclosed by this net become the pieces.
 * Faces and the per-part vectors refer to parts by index, so faces are found anew whenever parts
 * have been taken out. The net is checked before shapes are made of it. The first piece takes the
 * place of the shape, the others go to the end of the build's list.
 */
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlineElements.h"
#include "shapes/Circles.h"
#include "shapes/Enclosure.h"
#include "shapes/Faces.h"
#include "shapes/OutlineOrder.h"
#include "shapes/SeamEnds.h"
#include "shapes/ShapeBuild.h"

#include <set>

// A shape with seams falls apart along all that bounds a piece of it: outline, seams, and what seams cross or
// end on. So a sink across a seam leaves a notch in both pieces, and a ring opens where seams lead from its
// outside to its inside. Loose lines between seams are the sides of an opening, for a post or a cooktop, that
// is left out of the stone.

namespace vardel {

using namespace geometry;

namespace {

// Seams cut all other parts, and only they are dropped as hidden or to dissolve a sliver. A loose
// line counts only as a side of an opening, and a face with nothing but cutout sides is a hole.
enum class Role { Outline, Cutout, Loose, Seam };

// When an element is split, each fragment keeps the source, so a seam or cutout is still known as
// one thing. The source is a bare pointer: what was drawn must outlive the parts.
struct Part {
    ElementPtr element;
    Role role;
    const Element *source; // what was drawn: the seam, the cutout, the element itself
};
using Parts = std::vector<Part>;

// Element i of the list belongs to part i, which the indices in the faces rely on. The pointers
// are shared, so closing openings on such a list moves the parts' own lines.
ElementList elementsOf(const Parts &parts)
{
    ElementList elements;
    for (const Part &part : parts)
        elements.push_back(part.element);
    return elements;
}

// Elements are shared and not cloned, so a change to a part also changes the outline, cutout or
// seam it came from.
void addParts(Parts &parts, const ElementList &elements, Role role, const Element *source = nullptr)
{
    for (const ElementPtr &element : elements)
        if (element->isLinear())
            parts.push_back({element, role, source ? source : element.get()});
}

bool isOn(Point point, const Element &element)
{
    // an arc that ends there may just miss it
    return element.isCloseToEndpoint(point) || element.shortestDistanceToPoint(point) <= kMeets;
}

// A place may come more than once: where two elements share an end, that end is found from both
// sides. Callers must put up with duplicates.
Points meetingsOf(const Element &a, const Element &b)
{
    Points points = a.getIntersections(b, true);
    for (const auto &[element, other] : {std::pair(&a, &b), std::pair(&b, &a)})
        for (const Point end : {element->start(), element->end()})
            if (isOn(end, *other))
                points.push_back(end);
    return points;
}

// One place is a mere touch, and two make a crossing. A seam that ends on a corner meets two sides
// there, but the set counts that as one. Places of all seams are counted together, so two seams
// that end on opposite sides cross the cutout as well.
bool isCrossed(const Element &cutout, const SeamLines &seams)
{
    VertexSet places;
    for (const SeamLinePtr &seam : seams)
        for (const ElementPtr &part : *seam->elements())
            for (const ElementPtr &side : *cutout.elements())
                for (const Point meeting : meetingsOf(*part, *side))
                    places.add(Vertex(meeting));
    return places.size() > 1;
}

// Compares directions only. Parallel lines far apart pass too, so the answer means "straight on"
// just for lines that adjoin.
bool isStraightOn(const Element &a, const Element &b)
{
    return a.type() == ElementType::Line && b.type() == ElementType::Line
        && areLinesParallel(a.start(), a.end(), b.start(), b.end());
}

// Where the side, drawn out, meets the other
Point meetingOf(const Element &side, Point end, const Element &other)
{
    // An arc is not drawn out; the nearer of its ends is the place to go to.
    if (other.type() == ElementType::Arc)
        return end.distance(other.start()) < end.distance(other.end()) ? other.start() : other.end();
    // Parallels have no crossing. The default point stands for no meeting, the same value
    // closeOpenings begins with.
    if (isStraightOn(side, other))
        return {};
    // The other may itself stop short, so the crossing may lie off it by as much as kBothMiss.
    const Point crossing = findLineIntersection(side.start(), side.end(), other.start(), other.end());
    return other.shortestDistanceToPoint(crossing) <= kBothMiss ? crossing : Point();
}

// The sides of an opening may stop just short of its seams and of each other.
void closeOpenings(const ElementList &sides, const SeamLines &seams)
{
    // Sides come before seams here, and a later candidate wins at equal distance, so a seam is
    // preferred to a side.
    ElementList courses = sides;
    for (const SeamLinePtr &seam : seams)
        append(courses, *seam->elements());
    // Both ends are copied before either is moved. The sides themselves change as the loop goes
    // on, so later ones are measured against those already lengthened.
    for (const ElementPtr &side : sides)
        for (const Point end : {side->start(), side->end()}) {
            // Only other sides count as met. An end that is merely close to a seam is still moved
            // exactly onto it.
            const auto isMet
                = [&](const ElementPtr &other) { return other != side && other->isCloseToEndpoint(end); };
            if (side->type() != ElementType::Line || std::any_of(sides.begin(), sides.end(), isMet))
                continue;
            Point meeting;
            // Shrinks to the nearest meeting so far, so an end never moves further than kBothMiss,
            // and not at all if nothing lies within that.
            double best = kBothMiss;
            for (const ElementPtr &other : courses)
                if (const Point point = meetingOf(*side, end, *other);
                    other != side && point.distance(end) <= best) {
                    best = point.distance(end);
                    meeting = point;
                }
            if (meeting.isValid()) {
                end.equals(side->start()) ? side->setStart(meeting) : side->setEnd(meeting);
                side->finalizeGeometry();
            }
        }
}

// Everything gets corners where a seam meets it.
void cutAtSeams(Parts &parts)
{
    // All corners are gathered before anything is cut, since a cut adds parts and shortens the
    // elements that later meetings are measured on.
    std::vector<Points> corners(parts.size());
    for (size_t i = 0; i < parts.size(); ++i)
        for (size_t j = 0; parts[i].role == Role::Seam && j < parts.size(); ++j) {
            // Elements of one seam do not cut each other; this also keeps a part from being
            // compared with itself.
            if (parts[i].source == parts[j].source)
                continue;
            const Points meetings = meetingsOf(*parts[i].element, *parts[j].element);
            for (const size_t part : {i, j})
                corners[part].insert(corners[part].end(), meetings.begin(), meetings.end());
        }
    for (size_t i = 0; i < corners.size(); ++i) {
        // Fragments of part i begin at this index, and each corner is tried on the part and then
        // on its fragments. With 10 parts and i = 3, a first cut adds part 10; the next corner
        // tries 3, then 10, and then 11 if that cut added one. Fragments get no turn as i, because
        // corners keeps its first size.
        const size_t more = parts.size();
        for (const Point corner : corners[i])
            for (size_t part = i; part < parts.size(); part = part == i ? more : part + 1)
                if (const ElementPtr &element = parts[part].element; isOn(corner, *element))
                    if (const ElementPtr rest = splitElementAtPoint(*element, corner))
                        parts.push_back({rest, parts[part].role, parts[part].source});
    }
}

// A seam bounds nothing where it leads through a cutout, across a notch or along a side.
void dropHiddenSeams(Parts &parts, const std::vector<Polygon> &openings, const Polygon &piece)
{
    // The list is moved out whole, so its parts keep their addresses while the survivors are put
    // back, and comparing addresses below compares positions.
    const Parts all = std::exchange(parts, {});
    for (const Part &part : all) {
        const Element &seam = *part.element;
        // After cutAtSeams a fragment changes sides nowhere between its ends, so its middle speaks
        // for all of it.
        const Point mid = seam.mid();
        const auto isAround = [mid](const Polygon &opening) { return opening.containsPoint(mid); };
        // The middle is tested besides the ends because an arc and its chord share both ends. Of
        // two seams that lie on each other only the later one gives way; otherwise both would
        // vanish.
        const auto isBelow = [&](const Part &other) {
            const bool isEarlierSeam = &other < &part && other.source != part.source;
            return (other.role != Role::Seam || isEarlierSeam) && isOn(seam.start(), *other.element)
                && isOn(mid, *other.element) && isOn(seam.end(), *other.element);
        };
        if (part.role != Role::Seam
            || ((piece.containsPoint(mid) || piece.pointCloseToOutline(mid, kMeets))
                && std::none_of(openings.begin(), openings.end(), isAround)
                && std::none_of(all.begin(), all.end(), isBelow)))
            parts.push_back(part);
    }
}

// Bounded by loose lines and seams only, four at least. Lines that lead straight on in each other are one.
bool isOpening(const Face &face, const Parts &parts)
{
    // Two loose lines between two seams give 2 + 2 = 4, an opening. One loose line between two
    // seams gives 1 + 2 = 3 and is none. A seam counts once however many fragments of it the face
    // has.
    size_t lines = 0;
    std::set<const Element *> seams;
    // Starts at the last side, so that a straight line that runs on across the beginning of the
    // face is not counted twice.
    const Part *last = &parts[face.back().element];
    for (const FaceSide &side : face) {
        const Part &part = parts[side.element];
        if (part.role != Role::Loose && part.role != Role::Seam)
            return false;
        if (part.role == Role::Seam)
            seams.insert(part.source);
        else if (last->role != Role::Loose || !isStraightOn(*last->element, *part.element))
            ++lines;
        last = &part;
    }
    return lines > 1 && lines + seams.size() > 3;
}

// The faces that are stone. Of the loose lines only those are kept that bound openings.
std::vector<Face> stoneFacesOf(Parts &parts)
{
    std::vector<Face> faces = facesOf(elementsOf(parts));
    std::set<const Element *> sides;
    for (const Face &face : faces)
        if (isOpening(face, parts))
            for (const FaceSide &side : face)
                sides.insert(parts[side.element].source);
    // Lines are judged by source: if one fragment bounds an opening, the whole line stays.
    const size_t strays = std::erase_if(
        parts, [&](const Part &part) { return part.role == Role::Loose && !sides.contains(part.source); });
    // Removal shifts the indices, and faces that a stray had parted are now one.
    if (strays > 0)
        faces = facesOf(elementsOf(parts));
    // Openings and the insides of cutouts are faces of the net too, but no stone.
    std::erase_if(faces, [&](const Face &face) {
        return isOpening(face, parts) || std::all_of(face.begin(), face.end(), [&](const FaceSide &side) {
                   return parts[side.element].role == Role::Cutout;
               });
    });
    return faces;
}

// What is narrower than a saw blade is no piece: it goes to the neighbour with which it shares most of its
// seams, or away where these lead past the outside of a corner.
void dropSlivers(Parts &parts, std::vector<Face> &faces)
{
    // Each pass that goes on takes at least one seam fragment out of the parts, so the loop ends.
    for (;;) {
        const ElementList elements = elementsOf(parts);
        const auto sliver = std::find_if(faces.begin(), faces.end(), [&](const Face &face) {
            double length = 0;
            for (const FaceSide &side : face)
                length += elements[side.element]->linearLength();
            // Twice the area over the perimeter is about the width of a long strip. One of 100 by
            // 0.1 has area 10 and perimeter 200.2, which gives 20 / 200.2, just under 0.1.
            return 2 * areaOf(face, elements) < kBlade * length;
        });
        if (sliver == faces.end())
            return;
        // For each part, the face on its far side from the sliver. The value faces.size() means
        // that there is none, hence the extra place in shared.
        std::vector<size_t> beyond(parts.size(), faces.size());
        for (auto face = faces.begin(); face != faces.end(); ++face)
            for (const FaceSide &side : *face)
                if (face != sliver)
                    beyond[side.element] = size_t(face - faces.begin());
        std::vector<double> shared(faces.size() + 1);
        for (const FaceSide &side : *sliver)
            if (parts[side.element].role == Role::Seam)
                shared[beyond[side.element]] += elements[side.element]->linearLength();
        const auto most = std::max_element(shared.begin(), shared.end());
        if (*most == 0)
            return;
        // Only the fragments towards the chosen neighbour go. The sliver's other seams stay and
        // become sides of the merged face.
        std::set<const Element *> gone;
        for (const FaceSide &side : *sliver)
            if (parts[side.element].role == Role::Seam
                && beyond[side.element] == size_t(most - shared.begin()))
                gone.insert(elements[side.element].get());
        std::erase_if(parts, [&](const Part &part) { return gone.contains(part.element.get()); });
        faces = stoneFacesOf(parts);
    }
}

// Every seam must part two faces, all along, and every side of the outline bound one.
void checkFaces(const SeamLines &seams, const Parts &parts, const std::vector<Face> &faces)
{
    // Seams that were dropped as hidden or with a sliver are no longer among the parts and are not
    // held to the rule.
    std::set<const Element *> visible, dividing, leadingWithin;
    for (const Part &part : parts)
        visible.insert(part.source);
    std::vector<const Face *> beside(parts.size());
    // The exchange yields the face that was last seen beside the part. If it is the same face
    // again, the stone lies on both sides and the seam ends within it; a single such fragment
    // condemns the whole seam.
    for (const Face &face : faces)
        for (const FaceSide &side : face)
            (std::exchange(beside[side.element], &face) == &face ? leadingWithin : dividing)
                .insert(parts[side.element].source);
    for (const SeamLinePtr &seam : seams)
        if (visible.contains(seam.get())
            && (!dividing.contains(seam.get()) || leadingWithin.contains(seam.get())))
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_CheckForSeamUndershoot",
                 .detailedError = "A seam that divides nothing: " + seam->toString(),
                 .badElements = *seam->elements(),
                 .locations = {seam->start(), seam->end()}});
    // Outline fragments that count as a point at kShortestPart may go without a face.
    for (size_t i = 0; i < parts.size(); ++i)
        if (const ElementPtr &element = parts[i].element;
            parts[i].role == Role::Outline && !beside[i] && !isAPoint(*element, kShortestPart))
            throw ShapeBuilderException(
                {.error = "ShapeBuilder_UnableToCreateShape",
                 .detailedError = "A side that bounds no piece: " + element->toString(),
                 .badElements = {element},
                 .locations = {element->start(), element->end()}});
}

// As if one seam after the other cut off what lies on its left hand.
WorkShapes inOrderOfCuts(const WorkShapes &pieces, const SeamLines &seams)
{
    // The list grows while it is walked, so groups are reached by index, and each new group is
    // tried against all seams in turn. The seam counts as an endless line; a centroid right on it
    // stays in the group.
    std::vector<WorkShapes> groups{pieces};
    for (size_t i = 0; i < groups.size(); ++i)
        for (const SeamLinePtr &seam : seams) {
            const auto left
                = std::stable_partition(groups[i].begin(), groups[i].end(), [&](const auto &piece) {
                      return isLeft(piece->boundingPolygon.centroid(), seam->start(), seam->end()) <= 0;
                  });
            // A seam with all pieces on one hand must be passed over: a group wholly on the left
            // would be moved into a new group again and again, without end.
            if (left == groups[i].begin() || left == groups[i].end())
                continue;
            groups.emplace_back(left, groups[i].end());
            groups[i].resize(groups[i].size() - groups.back().size());
        }
    WorkShapes ordered;
    for (const WorkShapes &group : groups)
        append(ordered, group);
    return ordered;
}

// Each element goes to the first piece that holds it, and to no other. A line that runs over
// several pieces is placed by its middle. Needs the pieces' bounding polygons.
void shareOut(const ElementList &elements, const WorkShapes &pieces)
{
    for (const ElementPtr &element : elements)
        for (const WorkShapePtr &piece : pieces)
            if (elementIsEnclosedBy(*element, piece->boundingPolygon)
                || (element->isLinear() && piece->boundingPolygon.containsPoint(element->mid()))) {
                piece->nonOutlineElements.push_back(element);
                break;
            }
}

// A hole that is drilled cannot lie on a seam.
bool isLostDrillHole(const Element &cutout, const BuildContext &context)
{
    // Publishes the fix as it answers, so it is to be asked once for each cutout, and only when a
    // seam crosses it.
    const auto *circle = as<EllipseElement>(&cutout);
    if (!circle || !circle->isATapHole(context.styles))
        return false;
    publishFix(
        {.title = "Remove bisected drill hole",
         .description = "drill hole: " + circle->toString(),
         .reason = AutoFixReason::RemoveBisectedDrillHole,
         .drawing = context.drawing,
         .callingFunction = "SplitShapesWithSeams"},
        {circle});
    return true;
}

// The shape is const, yet its outline and cutout elements and the seams are moved and cut in place
// through shared pointers.
WorkShapes cutApart(const WorkShape &shape, const SeamLines &seams)
{
    ElementList cutouts, others;
    for (const ElementPtr &element : shape.nonOutlineElements)
        (isCutout(*element) ? cutouts : others).push_back(element);
    Parts loose;
    // Clones, because these lines get moved and cut, while a line that bounds no opening must
    // reach its piece as it was drawn. Lines in seam style cut like seams, but checkFaces does not
    // demand that they divide anything.
    for (const ElementPtr &element : others)
        if (element->isLinear())
            loose.push_back(
                {element->clone(), hasStyle(*element, kSeam, shape.context.styles) ? Role::Seam : Role::Loose,
                 element.get()});
    closeOpenings(elementsOf(loose), seams);
    SeamLines shortestFirst = seams; // where two miss each other the longer one stays
    std::stable_sort(shortestFirst.begin(), shortestFirst.end(), [](const auto &a, const auto &b) {
        return a->length() < b->length();
    });
    for (const SeamLinePtr &seam : seams) {
        leadSeamAlongSides(*seam, shape.finishedOutline, shape.context.drawing);
        for (const ElementPtr &cutout : cutouts)
            leadSeamAlongOpening(*seam, *cutout->elements(), shape.finishedOutline, shape.context.drawing);
    }
    // Targets are collected afresh for each seam, so that it is led to where the earlier ones now
    // lie.
    for (const SeamLinePtr &seam : shortestFirst) {
        ElementList targets = shape.finishedOutline;
        for (const ElementPtr &cutout : cutouts)
            append(targets, *cutout->elements());
        append(targets, elementsOf(loose));
        for (const SeamLinePtr &other : seams)
            if (other != seam)
                append(targets, *other->elements());
        bringSeamEndsTo(targets, *seam, shape);
    }
    closeOpenings(elementsOf(loose), seams); // which have moved

    Parts parts;
    addParts(parts, shape.finishedOutline, Role::Outline);
    std::vector<Polygon> openings; // while their sides are whole
    for (const ElementPtr &cutout : cutouts) {
        if (!isCrossed(*cutout, seams)) {
            others.push_back(cutout);
        } else if (!isLostDrillHole(*cutout, shape.context)) {
            openings.push_back(cutoutPolygon(*cutout));
            addParts(parts, *cutout->elements(), Role::Cutout, cutout.get());
        }
    }
    parts.insert(parts.end(), loose.begin(), loose.end());
    for (const SeamLinePtr &seam : seams)
        addParts(parts, *seam->elements(), Role::Seam, seam.get());
    cutAtSeams(parts);
    dropHiddenSeams(parts, openings, shape.boundingPolygon);

    std::vector<Face> faces = stoneFacesOf(parts);
    dropSlivers(parts, faces);
    checkFaces(seams, parts, faces);
    // Lines that became sides must not be handed out a second time. Strays and hidden lines have
    // left the parts by now and so remain among the others.
    std::erase_if(others, [&](const ElementPtr &element) {
        return std::any_of(
            parts.begin(), parts.end(), [&](const Part &part) { return part.source == element.get(); });
    });

    WorkShapes pieces;
    std::vector<bool> isTaken(parts.size());
    for (const Face &face : faces) {
        pieces.push_back(std::make_shared<WorkShape>(shape.context));
        for (const FaceSide &side : face) {
            const ElementPtr &element = parts[side.element].element;
            // A part between two pieces goes to the first as it is and to the second as a clone,
            // so that no two pieces share an element.
            pieces.back()->elements.push_back(isTaken[side.element] ? element->clone() : element);
            isTaken[side.element] = true;
        }
    }
    // Comes before shareOut and inOrderOfCuts, which read the bounding polygon of each piece.
    for (const WorkShapePtr &piece : pieces) {
        buildFinishedOutline(*piece);
        piece->splitSeamedShapeUuid = shape.splitSeamedShapeUuid;
    }
    shareOut(others, pieces);
    return inOrderOfCuts(pieces, seams);
}

} // namespace

void splitShapesWithSeams(ShapeBuild &build)
{
    // Taken before pieces are added: these have already been cut by all seams of their shape and
    // need no second turn.
    const size_t count = build.shapes.size();
    for (size_t i = 0; i < count; ++i) {
        build.checkCancelToken();
        const SeamLines seams = buildSeamList(build.shapes[i]->elements);
        if (seams.empty())
            continue;
        try {
            const WorkShapes pieces = cutApart(*build.shapes[i], seams);
            build.shapes[i] = pieces.front();
            build.shapes.insert(build.shapes.end(), pieces.begin() + 1, pieces.end());
        } catch (const ShapeBuilderException &) {
            if (!build.options.ignoreErrors)
                throw;
            std::erase_if(build.shapes[i]->elements, [](const ElementPtr &element) {
                return element->type() == ElementType::SeamLine; // the piece stays whole
            });
        }
    }
}

} // namespace vardel
