/*
 * Measures a tapped edge and labels it with its length, either at once, set apart by the offset,
 * or after a second tap for the side. Hovering and tapping both ask measure for the two ends, and
 * a derived command replaces it to take a single line. A tap keeps the ends in _length, which
 * measured hands to the base class. Switching edgeMode does not change this command but starts its
 * counterpart.
 */
#include "commands/label/LabelEdgeMeasurementCommand.h"

#include "adornments/DrawnEdges.h"
#include "commands/base/Measured.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "session/settings/UserSettings.h"

namespace vardel {

static const auto kEdgeMode = QStringLiteral("edgeMode"); // off: a single line is measured

std::span<const SettingRow> LabelEdgeMeasurementCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"offset", 5.08f},
           {"placementMode", false},
           {"edgeMode", true},
           {"offsetImperialFavorites", QVariantList{2.54f, 5.08f, 10.16f}},
           {"offsetMetricFavorites", QVariantList{1.f, 2.f, 3.f, 4.f, 5.f, 10.f, 20.f}}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Toggle, "edgeMode"},
       {CommandInputRow::Toggle, "placementMode"},
       {CommandInputRow::Length, "offset", 0, "", "placementMode", 0b10}};

const CommandRow LabelEdgeMeasurementCommand::kRow = commandRow<LabelEdgeMeasurementCommand>(
    "LabelEdgeMeasurementCommand", CommandGroup::Label, "dimension", kInputs,
    "offset placementMode edgeMode");

// The row tells the two commands apart: LabelSegmentMeasurementCommand inherits this constructor
// and passes its own row, so _measuresEdge is false there.
LabelEdgeMeasurementCommand::LabelEdgeMeasurementCommand(SessionContext &session, const CommandRow &row)
    : LengthLabelCommand(session, row, DesignCommandInputTypes::Element, "placementMode")
    , _measuresEdge(!qstrcmp(row.type, kRow.type))
{
    setSetting(kEdgeMode, _measuresEdge, None); // another value asks for the other command
    // Qualified, as a call from a constructor does not reach a derived override anyway.
    _hintText = LabelEdgeMeasurementCommand::description();
}

QString LabelEdgeMeasurementCommand::description() const
{
    return isSetApart() ? textOf("LabelMeasurement_HintApart") : LengthLabelCommand::description();
}

void LabelEdgeMeasurementCommand::onSettingSet(const QString &key)
{
    if (key != kEdgeMode)
        return updateInputRequirementAndHint();
    if (getSetting<bool>(kEdgeMode) == _measuresEdge)
        return;
    // Put back to this command's own mode before the other one starts. When the edge command is
    // toggled off, the setting reads false against a _measuresEdge of true; it becomes true again
    // here, and LabelSegmentMeasurementCommand is created.
    setSetting(kEdgeMode, _measuresEdge, Save);
    session().commands.createCommand(
        _measuresEdge ? "LabelSegmentMeasurementCommand" : "LabelEdgeMeasurementCommand", true);
}

void LabelEdgeMeasurementCommand::initializeWithAction(const QuickAction &action)
{
    QuickAction own = action;
    // The kind of command already decides the mode, so a value in the action must not contradict
    // it. Working on a copy leaves the caller's action as it was.
    own.values.remove(kEdgeMode);
    LengthLabelCommand::initializeWithAction(own);
}

bool LabelEdgeMeasurementCommand::hasOffset() const
{
    // The offset is checked only where it is used, so a bad value does not block a label that is
    // not set apart.
    return !isSetApart() || requireLength("offset", "LabelEdgeMeasurementCommand_Error");
}

MeasuredEdge LabelEdgeMeasurementCommand::measure(const ElementPtr &element, Point at) const
{
    constexpr float kSpreadDegrees = 10;
    const auto &edges = drawingContext()->edges;
    // With no edges at hand, the element's own ends serve.
    if (!edges)
        return {element->start(), element->end(), {}};
    // The element's edge is tried first, extended with a spread of 10 degrees. If there is none,
    // or its ends are invalid, the lookup by element and tapped point takes over.
    if (const LineEdgePtr edge = edgeOf(*element); edge && edge->isValid()) {
        const LineEdge whole = edges->findExtendedEdges(edge, true, kSpreadDegrees).edge;
        if (allValid(whole.measurementStart, whole.measurementEnd))
            return {whole.measurementStart, whole.measurementEnd, {}};
    }
    return edges->getStartEndOfEdgeForMeasurement(element, at);
}

void LabelEdgeMeasurementCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    // An arc is taken as it was hit; other elements go through measuredLine, which may answer
    // null.
    const ElementPtr element
        = hit.element->type() == ElementType::Arc ? hit.element : measuredLine(hit, request.pagePoint);
    if (!element)
        return;
    const MeasuredEdge edge = measure(element, request.pagePoint);
    if (!allValid(edge.start, edge.end))
        return;
    if (request.isMouseMove) {
        _hovered = {edge.start, edge.end};
        // A temporary line from end to end is highlighted in place of the hit element, so that the
        // whole measured length shows before the tap.
        const auto whole = std::make_shared<LineElement>(edge.start, edge.end);
        whole->edgeStyle = element->edgeStyle;
        whole->finalizeGeometry();
        return selectionRollOverElement(whole, ElementPointType::None, {});
    }
    if (!hasOffset())
        return;
    // measured answers this field, so it is set before the label is placed.
    _length = {edge.start, edge.end};
    clearRolloverElements();
    // measure may leave its list empty; the tapped element is then selected alone.
    selectionAddElements(edge.elements.empty() ? ElementList{element} : edge.elements);
    if (isSetApart())
        placeToward(request.pagePoint);
}

void LabelEdgeMeasurementCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    // Moves pass unchecked, so hovering raises no complaint about the offset; a tap has to pass
    // the check.
    if (request.isMouseMove || hasOffset())
        LengthLabelCommand::onPagePointSelected(point, request);
}

void LabelEdgeMeasurementCommand::forgetPicks()
{
    _length = {};
    LengthLabelCommand::forgetPicks();
}

void LabelEdgeMeasurementCommand::undoLastStep()
{
    TemplatingCommand::undoLastStep();
    // The edge is the one thing picked, so a step back drops it whole, _length included.
    forgetPicks();
}

QString LabelEdgeMeasurementCommand::quickActionDescription() const
{
    const QString apart
        = isSetApart() ? lengthText("offset") + ' ' + textOf("QuickActionLabel_Offset") : QString();
    // Without an offset the argument is empty, and trimming takes off a blank left at either end
    // of the text.
    return textOf(_measuresEdge ? "QuickActionLabel_EdgeMeasurement" : "QuickActionLabel_SegmentMeasurement")
        .arg(apart)
        .trimmed();
}

} // namespace vardel
