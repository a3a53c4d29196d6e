/*
 * Places one numbered label per tap, made of a prefix, the current number and the total, and
 * counts up after each. A tap in a piece leads to labelInside and a tap on a line to labelAlong;
 * both answer a finished label or null, and place adds it, runs the base command and sets the next
 * number. Pointer moves fill _piece and _shown, which serve the preview alone.
 */
#include "commands/label/LabelSequenceTextCommand.h"

#include "adornments/DrawnEdges.h"
#include "adornments/OutsideSide.h"
#include "commands/base/NewText.h"
#include "commands/base/Preview.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"

namespace vardel {

using namespace geometry;

static const auto kCurrent = QStringLiteral("current");

std::span<const SettingRow> LabelSequenceTextCommand::settingRows()
{
    static const SettingRow rows[]
        = {{"fontSize", 7.f}, {"prefix", QString("")}, {"current", 1}, {"total", 10}};
    return rows;
}

static constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Text, "prefix"}, // its dialog sets the numbers, too
       {CommandInputRow::FontSize, "fontSize", kLargestText}};

const CommandRow LabelSequenceTextCommand::kRow = commandRow<LabelSequenceTextCommand>(
    "LabelSequenceTextCommand", CommandGroup::Label, "pin", kInputs, "fontSize prefix current total");

LabelSequenceTextCommand::LabelSequenceTextCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::ShapePolygon;
}

static void centerAt(TextElement &text, Point at, float angle)
{
    text.angle = angle;
    text.finalizeGeometry();
    // The origin is read only after the text was finalized with its new angle. With the origin at
    // (3, 2) and a target of (10, 5), the text moves by (7, 3) and is finalized once more at its
    // new place.
    const Point way = at - text.origin();
    text.offset(way.x, way.y);
    text.finalizeGeometry();
}

LabelSequenceTextCommand::Label LabelSequenceTextCommand::makeLabel(Point start) const
{
    const auto number = [this](const char *key) { return QString::number(getSetting<int>(key)); };
    const QString text = textOf("LabelSequenceTextCommand_Sequence")
                             .arg(getSetting<QString>("prefix"), number("current"), number("total"))
                             .trimmed();
    return newText(text, getSetting<float>("fontSize"), start, *edgeStyleSet());
}

// Along the longest side, readable from below or from the right
static float angleAlong(const Polygon &piece)
{
    const Points &corners = piece.points();
    // The polygon must have corners, as back and front are read at once. The loop visits the
    // closing side too: with four corners, index 3 is paired with index 0. Of equally long sides,
    // the first one found stays.
    Segment longest{corners.back(), corners.front()};
    double length = 0;
    for (std::size_t i = 0; i < corners.size(); ++i)
        if (const Segment side{corners[i], corners[(i + 1) % corners.size()]}; side.length() > length) {
            longest = side;
            length = side.length();
        }
    // Directions that would read upside down are turned by half a turn, with five degrees of play.
    // 3 degrees counts as level, 94 stays, 170 becomes -10 and 300 becomes -60.
    const double angle = angleBetweenPoints(longest.a, longest.b);
    if (angle <= kFiveDegrees)
        return 0;
    if (angle <= kPiOver2 + kFiveDegrees)
        return float(angle);
    return float(angle < kThreePiOver2 + kFiveDegrees ? angle - kPi : angle - kTwoPi);
}

LabelSequenceTextCommand::Label LabelSequenceTextCommand::labelInside(const Polygon &piece, Point at) const
{
    const Label label = makeLabel(at);
    const auto fits = [&] {
        return std::ranges::all_of(label->boundingBoxCornerPoints(), [&](Point corner) {
            return piece.pointOnOutlineOrContained(corner);
        });
    };
    // Level text comes first; the angle of the longest side is tried only if a corner of the text
    // box falls outside the piece. If that does not fit either, null tells the caller.
    centerAt(*label, at, 0);
    if (!fits())
        centerAt(*label, at, angleAlong(piece));
    return fits() ? label : nullptr;
}

LabelSequenceTextCommand::Label LabelSequenceTextCommand::labelAlong(const ElementPtr &line) const
{
    const DrawingContext &page = *drawingContext();
    // Both are needed below, the edges for the ends and the adornments for the inner side.
    if (!page.edges || !page.adornments)
        return {};
    const MeasuredEdge edge = page.edges->getStartEndOfEdgeOrSegment(line);
    if (!allValid(edge.start, edge.end))
        return {};
    const Label label = makeLabel(edge.start);
    LineElement whole(edge.start, edge.end);
    whole.finalizeGeometry();
    // Half its height stays free between the edge and the label.
    const Segment middle = findInsideOfEdgeElementByLine(
        *page.adornments, *line, whole, ElementChains(drawing()->elements), label->height,
        drawing()->boundingBox());
    if (!allValid(middle.a, middle.b))
        return {};
    const auto [first, second] = reorderPointsByLeftTopMost(middle.a, middle.b);
    double angle = normalizeAngleRadians(findAngleBetweenPoints(first, second));
    // Turns text that would stand on its head: 135 degrees becomes -45. Upright directions, 90 and
    // 270, are left alone within the tolerance.
    if (angle > kPiOver2 + kDoubleEqualityTolerance && angle < kThreePiOver2 - kDoubleEqualityTolerance)
        angle -= kPi;
    centerAt(*label, midPoint(first, second), float(angle));
    return label;
}

void LabelSequenceTextCommand::initializeWithPreviousCommand(DesignCommand *previous)
{
    EdgeWorkCommand::initializeWithPreviousCommand(previous);
    // Comparing the addresses of the rows shows that the previous command is of this same kind,
    // which the cast relies on.
    if (previous && &previous->row() == &row())
        _last = static_cast<LabelSequenceTextCommand *>(previous)->_placed;
}

bool LabelSequenceTextCommand::canGoOn() const
{
    if (!requireLength("fontSize", "Command_Error_InvalidTextSize"))
        return false;
    // The total itself can still be placed: with a total of 10, number 10 passes and 11 is
    // refused.
    const bool isLeft = getSetting<int>(kCurrent) <= getSetting<int>("total");
    if (!isLeft)
        notifyError(textOf("LabelSequenceTextCommand_Error"));
    return isLeft;
}

void LabelSequenceTextCommand::onPointerMove(Point point, std::chrono::milliseconds time)
{
    // Cleared before the base class handles the move, which may fill them again through
    // onPagePointSelected. Otherwise an old preview would stay when the pointer leaves a piece.
    _piece.reset();
    _shown.reset();
    EdgeWorkCommand::onPointerMove(point, time);
}

void LabelSequenceTextCommand::onPointerCancel()
{
    EdgeWorkCommand::onPointerCancel();
    _piece.reset();
    _shown.reset();
}

void LabelSequenceTextCommand::onPagePointSelected(Point point, const HitRequest &request)
{
    const auto piece = findDrawingPolygonByPagePoint(point);
    if (request.isMouseMove) {
        _piece = piece;
        // The label that the command before placed. No new one is previewed over it, unless it has
        // been deleted.
        const bool isOnLast = _last && !_last->isDeleted && _last->boundingBox().containsPoint(point);
        // Hovering does not ask canGoOn, which would notify of an error at each move once the
        // count is past the total.
        if (piece && !isOnLast && hasValidInputValue("fontSize"))
            _shown = labelInside(*piece, point);
        // Right after a tap the pointer still rests on the label before.
        if (_shown && std::ranges::any_of(drawing()->elements, [this](const ElementPtr &element) {
                return !element->isDeleted && element->type() == ElementType::Text
                    && element->boundingBox().intersectRect(_shown->boundingBox());
            }))
            _shown.reset();
        return selectionChanged(false);
    }
    if (!piece || !canGoOn())
        return;
    if (const Label label = labelInside(*piece, point))
        place(label);
    else
        notifyError(textOf("LabelSequenceTextCommand_Error1"));
}

void LabelSequenceTextCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    if (!as<LineElement>(hit.element))
        return;
    if (request.isMouseMove)
        return selectionRollOverElement(hit.element, ElementPointType::None, {});
    if (!canGoOn())
        return;
    if (const Label label = labelAlong(hit.element))
        place(label);
}

void LabelSequenceTextCommand::place(const Label &label)
{
    // If the label is not added, the count and the stored number stay as they are.
    if (!_changes.add(*drawing(), label))
        return notifyInformation(textOf("LabelText_DuplicateError"));
    _placed = label;
    // Remembered for undo and redo, which reckon from it and not from the setting. After label 4
    // the setting is 5; undo brings back 4, and redo sets 5 again.
    _number = getSetting<int>(kCurrent);
    drawingUpdate(DrawingChange::Annotation);
    executeCommand(true);
    setSetting(kCurrent, _number + 1);
}

void LabelSequenceTextCommand::executeCommand(bool)
{
    if (isReadyToExecute())
        TemplatingCommand::executeCommand(true);
}

// Counting goes on where it stood, whatever was set meanwhile.
void LabelSequenceTextCommand::undo()
{
    TemplatingCommand::undo();
    // Undoing does not go below 1: after a label numbered 0, the count resumes at 1.
    setSetting(kCurrent, std::max(1, _number));
}

void LabelSequenceTextCommand::redo()
{
    TemplatingCommand::redo();
    setSetting(kCurrent, _number + 1);
}

void LabelSequenceTextCommand::preview(DisplayList &list) const
{
    // The piece is filled even where no label fits, so it stays visible which one the pointer is
    // in.
    if (_piece)
        list.fills.push_back({DisplayList::Fill::Rollover, _piece->points()});
    if (_shown)
        addPreview(list, {_shown}, session().units());
}

QString LabelSequenceTextCommand::quickActionDescription() const
{
    const auto number = [this](const char *key) { return QString::number(getSetting<int>(key)); };
    return textOf("QuickActionLabelSequence")
        .arg(getSetting<QString>("prefix"), number("current"), number("total"));
}

LogProperties LabelSequenceTextCommand::parameters() const
{
    return buildParameterList("element", _changes.added());
}

} // namespace vardel
