#include "commands/offset/OffsetShapeCommand.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "shapes/WorkShape.h"

namespace vardel {

std::span<const SettingRow> OffsetShapeCommand::settingRows()
{
    static const SettingRow rows[] = {{"offset", 5.08f}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Length, "offset"}};

const CommandRow OffsetShapeCommand::kRow = commandRow<OffsetShapeCommand>(
    "OffsetShapeCommand", CommandGroup::Offset, "offShape", kInputs, "offset");

OffsetShapeCommand::OffsetShapeCommand(SessionContext &session, const CommandRow &row)
    : TemplatingCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

void OffsetShapeCommand::onPagePointClicked(Point point)
{
    const auto isGone = [](const DesignElementWrapper &entry) { return entry.element->isDeleted; };
    if (std::ranges::any_of(_selectedElements, isGone)) { // by an undo
        _cut = {};
        clearHighlightedElements();
        selectionClear(true);
    }
    requestHit(filter::kLineAndSeam, point, false);
}

bool OffsetShapeCommand::hasOffset() const
{
    const bool isSet = hasValidInputValue("offset");
    if (!isSet)
        notifyInformation(textOf("OffsetShapeCommand_Error"));
    return isSet;
}

ElementPtr OffsetShapeCommand::seamOf(const HitResult &hit) const
{
    if (hit.container)
        return hit.container->type() == ElementType::SeamLine ? hit.container : nullptr;
    return isSeam(*hit.element, *edgeStyleSet()) ? hit.element : nullptr;
}

// Sides of the tops may lie on the seam or nearer to the tap.
void OffsetShapeCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    const auto isSide = [this](const HitResult &hit) { return !seamOf(hit); };
    if (!std::ranges::all_of(hits, isSide))
        std::erase_if(hits, isSide);
    TemplatingCommand::onHitResult(request, std::move(hits));
}

void OffsetShapeCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    const ElementPtr seam = seamOf(hit);
    if (request.isMouseMove) {
        clearRolloverElements();
        if (seam)
            selectionRollOverElement(seam, hit.pointType, hit.point);
        return;
    }
    if (!hasOffset())
        return;
    if (!seam)
        return notifyInformation(hintText()); // it asks for a seam
    if (isElementInList(seam.get()))
        return notifyInformation(textOf("OffsetShapeCommand_Error2"));
    clearRolloverElements();
    selectionAddElement(seam);
    findPiece();
    if (_selectedElements.size() > 1 && !hasPiece())
        notifyInformation(textOf("OffsetShapeCommand_Error1"));
}

void OffsetShapeCommand::findPiece()
{
    ElementList seams;
    for (const DesignElementWrapper &entry : _selectedElements)
        seams.push_back(entry.element);
    _cut = SeamCut(drawing()->elements, *edgeStyleSet(), seams);
    clearHighlightedElements();
    selectionHighlightedElements(_cut.piece());
    selectionChanged(true);
}

void OffsetShapeCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    if (request.isMouseMove || !hasOffset())
        return;
    findPiece(); // an undo may have changed the page
    _directionPoint = point;
    executeCommand(true);
}

// Along the seam, or through the middles of several that lie in a row.
std::shared_ptr<LineElement> OffsetShapeCommand::dividingLine() const
{
    const Element &first = *_selectedElements.front().element, &last = *_selectedElements.back().element;
    const auto middle = [](const Element &seam) { return geometry::midPoint(seam.start(), seam.end()); };
    if (middle(first).closeTo(middle(last), geometry::kReasonableEqualityTolerance))
        return std::make_shared<LineElement>(first.start(), first.end());
    return std::make_shared<LineElement>(middle(first), middle(last));
}

void OffsetShapeCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    const auto line = dividingLine();
    const Point before = line->start();
    line->offset(_directionPoint, getSetting<float>("offset"));
    const Point way = line->start() - before;

    const auto isInPiece = [this](const ElementPtr &element) {
        return std::ranges::find(_cut.piece(), element) != _cut.piece().end();
    };
    const QSet<QUuid> contents = _cut.contents(drawing()->elements);
    ElementList added;
    const auto leaveSeam = [&added](const Element &seam) {
        added.push_back(seam.clone());
        added.back()->edgeStyle = seam.edgeStyle;
    };
    for (const ElementPtr &element : drawing()->elements)
        if (element->type() == ElementType::AnnotationLineMeasurement && _cut.partsEndsOf(*element)) {
            _changes.remove(element);
        } else if (contents.contains(element->uuid) && !containsElement(_cut.elements(), *element)) {
            _changes.modify(element);
            element->offset(way.x, way.y);
            element->finalizeGeometry();
        }
    for (const ElementPtr &copy : _cut.elements()) {
        const bool isMoved = isInPiece(copy) || contents.contains(copy->uuid);
        const ElementPtr original = drawingContext()->find(copy->uuid).element;
        if (_cut.isReplaced(*copy)) {
            if (original)
                _changes.remove(original);
        } else if (_cut.isPartOfSeam(*copy)) { // that seam stays whole; the piece takes its part along
            if (isMoved) {
                added.push_back(copy->clone());
                added.back()->edgeStyle = copy->edgeStyle;
                added.back()->offset(way.x, way.y);
            }
        } else if (!original) {
            if (isInPiece(copy) && isSeam(*copy, *edgeStyleSet()) && !_cut.isOwnSeam(*copy))
                leaveSeam(*copy);
            if (isMoved)
                copy->offset(way.x, way.y);
            added.push_back(copy);
        } else if (isMoved || _cut.isShortened(*copy)) {
            if (isInPiece(copy) && isSeam(*copy, *edgeStyleSet()) && _cut.dividesOutline(*copy))
                leaveSeam(*original);
            _changes.modify(original);
            if (_cut.isShortened(*copy)) {
                original->setStart(copy->start());
                original->setEnd(copy->end());
                original->finalizeGeometry();
            }
            if (isMoved)
                original->offset(way.x, way.y);
        }
    }
    for (const ElementPtr &half : _cut.halves().taken)
        half->offset(way.x, way.y);
    append(added, _cut.halves().taken);
    append(added, _cut.halves().left);
    for (const ElementPtr &element : added) {
        element->finalizeGeometry();
        _changes.add(*drawing(), element);
    }
    drawingUpdate(DrawingChange::GeometryBounds);
    TemplatingCommand::executeCommand(true);
}

void OffsetShapeCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    _cut = {};
    selectedRemoveLastElement();
    findPiece();
}

void OffsetShapeCommand::updateInputRequirementAndHint()
{
    using Input = DesignCommandInputTypes;
    _requiredCommandInput = hasPiece() ? Input::PagePoint : Input::Element;
    if (_selectedElements.isEmpty())
        notifyHint(description(), 1);
    else if (hasPiece())
        notifyHint(textOf("OffsetShapeCommand_Hint3"), 2);
    else
        notifyHint(textOf("OffsetShapeCommand_Hint2"), 1);
}

void OffsetShapeCommand::updateVisualAidInfo()
{
    markSides(dividingLine());
}

LogProperties OffsetShapeCommand::parameters() const
{
    return buildParameterList("element", _cut.piece())
        + LogProperties{{"direction", _directionPoint.toString()}};
}

QString OffsetShapeCommand::quickActionDescription() const
{
    return textOf("QuickActionOffset_Shape").arg(lengthText("offset"));
}

} // namespace vardel
