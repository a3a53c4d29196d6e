/*
 * Cuts an opening into a countertop from a tapped front edge and two or three measured points. The
 * points, the set width and, for a notch, the depth go into a MeasuredOpening, whose cut() works
 * out what to remove and what to add. This command records the result as changes, or shows why
 * there is none. After a failed cut or a change of mode, reset() leads back to the tap on the
 * edge.
 */
#include "commands/capture/CaptureOpeningCommand.h"

#include "adornments/Adornments.h"
#include "commands/base/MeasuredOpening.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/edges/EdgeAdornments.h"
#include "session/DrawingContext.h"

namespace vardel {

static const auto kMode = QStringLiteral("openingMode"), kWidth = QStringLiteral("openingWidthValue"),
                  kDepth = QStringLiteral("openingDepthValue");

std::span<const SettingRow> CaptureOpeningCommand::settingRows()
{
    static const QVariantList widths{76.2f, 121.92f}, depths{57.15f};
    static const SettingRow rows[]
        = {{"openingWidthValue", 76.2f},
           {"openingDepthValue", 57.15f},
           {"openingMode", int(OpeningMode::Width)},
           {"openingWidthValueImperialFavorites", widths},
           {"openingWidthValueMetricFavorites", widths},
           {"openingDepthValueImperialFavorites", depths},
           {"openingDepthValueMetricFavorites", depths}};
    return rows;
}

// One bit for each mode that has a depth: modes with the values 1 and 2 would give 2 | 4, which is
// 6.
static constexpr unsigned kNotches
    = 1 << int(OpeningMode::WidthDepth) | 1 << int(OpeningMode::WidthDepthWithAutoSeam);
static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "openingMode", 3},
       {CommandInputRow::Length, "openingWidthValue"},
       {CommandInputRow::Length, "openingDepthValue", 0, "", "openingMode", kNotches}};

const CommandRow CaptureOpeningCommand::kRow = commandRow<CaptureOpeningCommand>(
    "CaptureOpeningCommand", CommandGroup::Capture, "captureOpening", kInputs);

OpeningMode CaptureOpeningCommand::mode() const
{
    return getSetting<OpeningMode>(kMode);
}

int CaptureOpeningCommand::pointsRequired() const
{
    return mode() == OpeningMode::Width ? 2 : 3;
}

bool CaptureOpeningCommand::accepts(Point point)
{
    // The sizes are checked as a point comes in; executeCommand() reads them without another test.
    // A missing depth matters in the notch modes alone.
    if (!hasValidInputValue(kWidth))
        return refuse(textOf("CaptureOpeningCommand_NoWidth"));
    if (mode() != OpeningMode::Width && !hasValidInputValue(kDepth))
        return refuse(textOf("CaptureOpeningCommand_NoDepth"));
    return CaptureAtLineCommand::accepts(point);
}

void CaptureOpeningCommand::executeCommand(bool shouldContinue)
{
    if (!isReadyToExecute())
        return;
    // The order of measuring gives the points their roles: left, right, then the one behind.
    const Points points = places();
    MeasuredOpening opening;
    opening.mode = mode();
    opening.front = line();
    opening.left = points[0];
    opening.right = points[1];
    opening.width = getSetting<float>(kWidth);
    if (opening.mode != OpeningMode::Width) {
        opening.back = points[2];
        opening.depth = getSetting<float>(kDepth);
    }
    opening.edgeStyle = edgeStyleIdentifier();
    const auto &adornments = drawingContext()->adornments;
    // Tells on which side of the edge the stone lies: the edge is moved by 1 into its piece and
    // the middle taken. An edge from (0, 0) to (100, 0) with stone above it gives about (50, 1).
    // Without adornments or a piece around the edge, the point inside stays unset.
    if (const auto piece = adornments ? adornments->findPolygonContaining(*opening.front) : nullptr) {
        const auto [start, end]
            = findInsideOffsetLine(opening.front->start(), opening.front->end(), *piece, 1);
        opening.inside = geometry::midPoint(start, end);
    }
    // A null result means success; otherwise it is the end of a text key, put behind the type of
    // the command. This return comes before any change is recorded.
    if (const char *problem = opening.cut(drawing()->elements, *edgeStyleSet())) {
        reset();
        return notifyWarning(textOf(type() + problem));
    }
    for (const ElementPtr &element : opening.removed)
        _changes.remove(element);
    commit(opening.added, shouldContinue);
}

void CaptureOpeningCommand::reset()
{
    // Without a selected edge the command is not ready and its hint asks for an edge again.
    lastSelected.reset();
    selectionClear(false);
    startOver();
}

void CaptureOpeningCommand::updateInputRequirementAndHint()
{
    const bool isMeasuring = lastSelected != nullptr;
    _requiredCommandInput
        = isMeasuring ? DesignCommandInputTypes::PagePoint : DesignCommandInputTypes::Element;
    if (!isMeasuring)
        notifyHint(description(), 1);
    else if (_capturePoints.size() < 2)
        notifyHint(textOf("CaptureOpeningCommand_Hint2"), 2);
    else if (mode() != OpeningMode::Width)
        notifyHint(textOf("CaptureOpeningCommand_Hint3"), 3);
}

void CaptureOpeningCommand::onSettingSet(const QString &key)
{
    // Another mode may need another number of points. A new width or depth leaves the edge and the
    // points as they are.
    if (key == kMode)
        reset();
    else
        updateInputRequirementAndHint();
}

} // namespace vardel
