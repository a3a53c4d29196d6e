/*
 * A tap gives edges the chosen style, and a label that names the old one is brought in line. Hits
 * are first reordered in onHitResult(), so that edges still to be revised come before the others;
 * onElementSelected() then widens the pick to the elements of the same edge, if edgeMode is on,
 * and drops those already revised. Hovering takes the same path but stops at the highlight. The
 * chosen style is read through edgeStyleIdentifier(), and _style keeps what was applied, for the
 * log.
 */
#include "commands/style/EdgeStyleReviseCommand.h"

#include "adornments/DrawnEdges.h"
#include "adornments/EdgeStyleLabels.h"
#include "adornments/OutsideSide.h"
#include "commands/base/NewText.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "shapes/Tolerances.h"

namespace vardel {

static const auto kStyleId = QStringLiteral("edgeStyleId");

std::span<const SettingRow> EdgeStyleReviseCommand::settingRows()
{
    static const SettingRow rows[] = {{"edgeMode", true}};
    return rows;
}

static constexpr CommandInputRow kInputs[] = {{CommandInputRow::Toggle, "edgeMode"}};

const CommandRow EdgeStyleReviseCommand::kRow = commandRow<EdgeStyleReviseCommand>(
    "EdgeStyleReviseCommand", CommandGroup::Style, "border_color", kInputs, "edgeMode");

EdgeStyleReviseCommand::EdgeStyleReviseCommand(SessionContext &session, const CommandRow &row)
    : EdgeWorkCommand(session, row)
{
    _requiredCommandInput = DesignCommandInputTypes::Element;
}

ElementList EdgeStyleReviseCommand::elementsWith(const ElementPtr &tapped) const
{
    ElementList elements{tapped};
    const auto &edges = drawingContext()->edges;
    if (!edges || !getSetting<bool>("edgeMode"))
        return elements;
    for (const ElementPtr &copy : edges->findEdgeElements(tapped)) {
        // The edges hand out copies, so the page's own element is looked up by its id. The tapped
        // one and those met twice are left out, as each is to be changed once.
        const ElementPtr element = drawingContext()->find(copy->uuid).element;
        if (element && !element->isDeleted && std::ranges::find(elements, element) == elements.end())
            elements.push_back(element);
    }
    return elements;
}

bool EdgeStyleReviseCommand::isRevised(Element &element) const
{
    const int style = edgeStyleIdentifier();
    const ElementList *children = element.elements();
    // An element that has the style itself still counts as unrevised while one of its direct
    // children lacks it.
    return element.edgeStyle == style
        && (!children || std::ranges::all_of(*children, [style](const ElementPtr &child) {
               return child->edgeStyle == style;
           }));
}

// Such as a side of a cabinet. Where something else lies beside the top, it may be a second one.
bool EdgeStyleReviseCommand::liesBelowTop(const Element &line) const
{
    const AdornmentsPtr &adornments = drawingContext()->adornments;
    // Only a reference line can lie below a top here, and without adornments there are no shapes
    // to judge by.
    if (!adornments || !edgeStyleSet()->is(line.edgeStyle, kReference))
        return false;
    const auto isStone = [this](const auto &shape) { return hasEdges(shape->outline, *edgeStyleSet()); };
    bool isBelow = false;
    for (const auto &shape : adornments->shapeAdornments) {
        // Tops themselves are skipped: what counts is whether the other shapes at this line are
        // covered by one.
        if (!shape->polygon || !shape->polygon->boundingBox().intersectRect(line.boundingBox())
            || isStone(shape))
            continue;
        const bool isOfLine = shape->elements.contains(line.uuid);
        if (!isOfLine && !shape->polygon->pointCloseToOutline(line.mid(), kMeets))
            continue;
        // A point 1 unit inside the shape from the middle of the line tells whether a top covers
        // it there. One uncovered shape at the line is enough for false, and the line is not put
        // last on this account.
        const auto [a, b] = findInsideOffsetLine(line.start(), line.end(), *shape->polygon, 1);
        const Point inside = geometry::midPoint(a, b);
        if (std::ranges::none_of(adornments->shapeAdornments, [&](const auto &top) {
                return isStone(top) && top->polygon->containsPoint(inside);
            }))
            return false;
        // Covered neighbours alone are not enough; the line must belong to a covered shape itself.
        isBelow |= isOfLine;
    }
    return isBelow;
}

// Where two tops touch, the side that still lacks the style is meant.
void EdgeStyleReviseCommand::onHitResult(const HitRequest &request, std::vector<HitResult> hits)
{
    // The partition is stable, so within both groups the order of the hits is kept, and none is
    // dropped.
    std::ranges::stable_partition(hits, [this](const HitResult &hit) {
        return !isRevised(*hit.element) && !liesBelowTop(*hit.element);
    });
    EdgeWorkCommand::onHitResult(request, std::move(hits));
}

void EdgeStyleReviseCommand::onElementSelected(const HitResult &hit, const HitRequest &request)
{
    ElementList elements = elementsWith(hit.element);
    std::erase_if(elements, [this](const ElementPtr &element) { return isRevised(*element); });
    if (request.isMouseMove) {
        clearRolloverElements();
        return selectionRollOverElements(elements);
    }
    const EdgeStyle *style = edgeStyleSet()->getEdgeStyle(edgeStyleIdentifier());
    const bool isInDropIn = hit.element->type() == ElementType::DropIn
        || (hit.container && hit.container->type() == ElementType::DropIn);
    if (isInDropIn && style && style->is(kSplash)) {
        refuse("EdgeStyleReviseCommand_Error_Splash_Style");
        return;
    }
    if (elements.empty())
        return;
    // This has to come before the styles are set, since the label is found by the name of the old
    // style.
    if (style)
        reviseLabel(elements, *style);
    _style = edgeStyleIdentifier();
    for (const ElementPtr &element : elements) {
        modify(element);
        element->setEdgeStyle(_style);
    }
    executeCommand(true);
}

// The text beside the edge that names its old style names the new one, in the same place.
void EdgeStyleReviseCommand::reviseLabel(const ElementList &elements, const EdgeStyle &style)
{
    constexpr float kFarthest = 6;
    ElementPtr label;
    for (const ElementPtr &element : elements) {
        const EdgeStyle *old = edgeStyleSet()->getEdgeStyle(element->edgeStyle);
        // The first label found is kept. Reference styles and those without a short name give
        // nothing to search for.
        if (!label && old && !old->is(kReference) && !old->displayShortName().isEmpty())
            label = findClosestTextLabelToElement(
                drawing()->elements, *element, kFarthest, old->displayShortName());
    }
    if (!label)
        return;
    if (style.displayShortName().isEmpty())
        return remove(label);
    modify(label);
    auto &text = *as<TextElement>(label);
    const Point middle = geometry::midPoint(text.start(), text.end());
    text.text = style.displayShortName();
    measure(text);
    // The new text is centred where the old one was: from 0 to 10 the middle is 5, and with a new
    // width of 6 the start moves to 2. Without a valid point the old start stays.
    const Point start = geometry::calculatePoint(middle, text.start(), text.width / 2);
    if (start.isValid())
        text.setStart(start);
    text.finalizeGeometry();
}

void EdgeStyleReviseCommand::executeCommand(bool)
{
    if (!isReadyToExecute())
        return;
    drawingUpdate(DrawingChange::Geometry);
    TemplatingCommand::executeCommand(true);
}

QuickAction EdgeStyleReviseCommand::createQuickAction() const
{
    QuickAction action = EdgeWorkCommand::createQuickAction();
    action.values[kStyleId] = edgeStyleIdentifier();
    return action;
}

void EdgeStyleReviseCommand::initializeWithAction(const QuickAction &action)
{
    // An action that carries no style leaves the setting as it is.
    if (action.values.contains(kStyleId))
        session().settings.designerTemplate.set(kStyleId, action.values[kStyleId].toInt());
    EdgeWorkCommand::initializeWithAction(action);
}

QString EdgeStyleReviseCommand::quickActionDescription() const
{
    const EdgeStyle *style = edgeStyleSet()->getEdgeStyle(edgeStyleIdentifier());
    return textOf(getSetting<bool>("edgeMode") ? "QuickActionEdgeStyle_Edge" : "QuickActionEdgeStyle_Line")
        .arg(style ? style->name : QString());
}

LogProperties EdgeStyleReviseCommand::parameters() const
{
    return buildParameterList("element", _changes.changed())
        + LogProperties{{"edgeStyleId", QString::number(_style)}};
}

} // namespace vardel
