/*
 * Draws a layout of pieces on slabs in layers: the diagram with what lies at rest, the interaction
 * with what is chosen or dragged, and the issue layer with faulty pieces. Pieces chosen for the
 * running command are left out of the diagram and drawn in the interaction, so a drag refreshes
 * just that layer. The gestures write to _drag and to the command's selection, and the drawing
 * code here reads both. Signals of the page, the session and the settings lead to redraw() or to
 * updateAids(), which refreshes the display options and then redraws too.
 */
#include "ui/nesting/NestingSurface.h"

#include "commands/layout/MoveSlabCommand.h"
#include "commands/layout/RotateShapeToEdgesCommand.h"
#include "commands/layout/ShapeEditCommand.h"
#include "core/Geometry.h"
#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/nesting/NestingPageModel.h"

namespace vardel {

using Fill = DisplayList::Fill;

static Points outlineOf(const Rect &box)
{
    const auto corners = box.points();
    return {corners.begin(), corners.end()};
}

NestingSurface::NestingSurface(QQuickItem *parent)
    : DesignerSurface(parent)
{
    _hovering.setSingleShot(true);
    _hovering.setInterval(500);
    // The pointer is read again when the time is up, so the name belongs to the piece that lies
    // under it by then.
    connect(&_hovering, &QTimer::timeout, this, [this] {
        _hovered = scene() ? scene()->shapeAt(viewport().toPage(pointerAt())) : nullptr;
        if (_hovered)
            showInteraction();
    });
    // After a pan or zoom another piece may lie under the resting pointer, so the wait and the
    // name shown both end.
    connect(this, &DrawingCanvas::viewChanged, this, &NestingSurface::stopHovering);
}

// Null also while the page goes: it ends its command then, but no longer has a scene.
NestingPageModel *NestingSurface::nesting() const
{
    return qobject_cast<NestingPageModel *>(page());
}

LayoutScene *NestingSurface::scene() const
{
    return nesting() ? nesting()->scene() : nullptr;
}

void NestingSurface::connectSession(SessionContext &session)
{
    connect(nesting(), &NestingPageModel::layoutOpened, this, [this] {
        updateAids();
        bestFit();
    });
    connect(nesting(), &NestingPageModel::sceneChanged, this, &NestingSurface::redraw);
    // What was chosen for the last command lies in the drawing again.
    connect(&session.events, &SessionEvents::commandStarted, this, &NestingSurface::redraw);
    connect(&session.events, &SessionEvents::edgeStyleActivated, this, &NestingSurface::updateAids);
    connect(
        &session.events, &SessionEvents::layoutError, this,
        [this](LayoutContext *, const BuildError &problem) { showFaulty(problem.elements); });
    const AppSettings &settings = session.settings;
    // The drawing options come from two of these groups; a change in one of the three rebuilds
    // them all.
    for (const SettingsGroup *group : {&settings.general, &settings.designer, &settings.designerLayout})
        connect(group, &SettingsGroup::changed, this, &NestingSurface::updateAids);
    updateAids();
    // A layout may have been opened before layoutOpened was connected, and then no signal would
    // come to fit it into the view.
    if (scene())
        bestFit();
}

void NestingSurface::updateAids()
{
    const SettingsGroup &shown = session()->settings.designerLayout, &names = session()->settings.designer;
    _display.aids
        = {.geometryLayer = shown.get<bool>("geometryLayer"),
           .dimensionLayer = shown.get<bool>("dimensionLayer"),
           .textLayer = shown.get<bool>("textLayer"),
           .slabShapeReference = shown.get<bool>("slabShapeReference"),
           .edgeStyleLabels = names.get<bool>("edgeStyleLabels"),
           .edgeStyleSplashLabels = names.get<bool>("edgeStyleSplashLabels"),
           .seamShapeIssues = shown.get<bool>("seamShapeIssues"),
           .alphaCamMode = shown.get<bool>("alphaCamMode")};
    _display.styles = session()->job->edgeStyleSet;
    // The display asks for names while it draws. The lambda holds a plain pointer to the job and
    // does not keep it alive; each updateAids() replaces it.
    _display.nameOf = [job = session()->job.get()](QUuid id) {
        const auto page = job->findDrawing(id);
        return page ? page->entity.displayName() : textOf("Layout_DeletedPage");
    };
    redraw();
}

void NestingSurface::redraw()
{
    _hovered = nullptr; // it may be gone
    showContent();
    showInteraction();
}

Rect NestingSurface::area(QSizeF) const
{
    return scene() ? scene()->box() : Rect();
}

// Empty when no command runs, or one that does not work on a layout, so the diagram then holds all
// pieces.
NestingSurface::Shapes NestingSurface::chosen() const
{
    const auto command = runs<LayoutCommand>();
    return command ? command->shapeSelection() : Shapes();
}

void NestingSurface::listContent()
{
    auto list = std::make_shared<DisplayList>();
    // What a frame chooses stays in the drawing until it is done.
    const Shapes above = _drag.isFrame ? Shapes() : chosen();
    // The chosen pieces are passed along to be left out, else they would show twice during a drag:
    // at their old place and under the pointer. Without a scene the empty list counts as whole,
    // which ends the passes.
    const bool isWhole = !scene() || _display.addContent(*list, *scene(), above);
    show(Diagram, list);
    showInteraction(); // only now it is known what the pieces chosen lie over
    // What is still missing comes in another pass. The zero timer lets the event loop run in
    // between, so input is handled while a large layout builds up.
    if (!isWhole)
        QTimer::singleShot(0, this, &NestingSurface::showContent);
}

void NestingSurface::showInteraction()
{
    // An empty list clears the layer, so nothing of an ended command stays on the screen.
    if (!scene() || !running())
        return show(Interaction, {});
    auto list = std::make_shared<DisplayList>();
    const Shapes chosen = this->chosen();
    if (_drag.isFrame) {
        for (const Shape &shape : chosen)
            list->fills.push_back({Fill::Rollover, scene()->outlineOf(*shape).points()});
        list->fills.push_back({Fill::Marquee, outlineOf(_drag.frame())});
    } else {
        // The pieces follow the bare pointer offset. The snap shows as guides only and is added to
        // the offset on release.
        _display.addChosen(*list, *scene(), chosen, _drag.by, _drag.radians);
        addDrag(*list, chosen);
    }
    if (const auto move = runs<MoveSlabCommand>())
        addSlabMove(*list, *move);
    if (const auto turn = runs<RotateShapeToEdgesCommand>())
        addEdges(*list, *turn);
    if (_hovered)
        list->captions.push_back(_display.nameOver(*scene(), *_hovered));
    show(Interaction, list);
}

void NestingSurface::addDrag(DisplayList &list, const Shapes &chosen) const
{
    if (_isControlHeld && runs<ShapeEditCommand>())
        addHandles(list, chosen);
    // The slab under the pointer is outlined once the pieces have really moved, not on a mere
    // press or a turn in place.
    const auto below = _drag.by.x != 0 || _drag.by.y != 0 ? scene()->slabAt(_drag.last) : nullptr;
    const Points slab = below ? outlineOf(scene()->boxOf(*below)) : Points();
    // The modulo closes the outline: with four corners the last line runs from corner 3 back to
    // corner 0.
    for (std::size_t i = 0; i < slab.size(); ++i)
        list.lines.push_back({slab[i], slab[(i + 1) % slab.size()], 0, DrawingStyle::Selected});
    for (const Snap::Guide &guide : _drag.snap.guides) {
        list.lines.push_back({guide.edge.a, guide.edge.b, 0, DrawingStyle::Guide});
        list.lines.push_back({guide.neighbour.a, guide.neighbour.b, 0, DrawingStyle::GuideAhead});
        list.lines.push_back({guide.connection.a, guide.connection.b, 0, DrawingStyle::GuideAhead});
    }
    if (_drag.isTurning) {
        // Dividing by the zoom keeps the label equally far from the pointer on the screen: 45 page
        // units at zoom 1, 22.5 at zoom 2.
        const float aside = 45 / zoom(), degrees = float(geometry::radiansToDegrees(_drag.radians));
        list.labels.push_back(
            {.at = _drag.last.moved(aside, 0),
             .text = QString::number(degrees, 'f', 1) + QChar(0xb0),
             .tag = DisplayList::Tag::RunningLength});
    }
}

// On the edges of what can be turned
void NestingSurface::addHandles(DisplayList &list, const Shapes &chosen) const
{
    constexpr float kShortest = 10;
    for (const Shape &shape : chosen) {
        // Edges are in the piece's own coordinates. The middle of each is first turned about the
        // piece's origin and then moved to the page, with the drag added; the other way round the
        // turn would swing the offset along.
        const Point by = scene()->originOf(*shape).moved(_drag.by.x, _drag.by.y);
        for (const ShapeEdge &edge : shape->unfinishedEdges())
            if (edge.calculateLength() > kShortest)
                list.markers.push_back(
                    {geometry::midPoint(edge.start(), edge.end())
                         .rotated(shape->origin(), _drag.radians)
                         .moved(by.x, by.y),
                     DisplayList::Mark::Snap,
                     DrawingStyle::Selected,
                     {}});
    }
}

void NestingSurface::addSlabMove(DisplayList &list, const MoveSlabCommand &move) const
{
    if (!move.source)
        return;
    const Rect source = scene()->boxOf(*move.source);
    list.fills.push_back({Fill::VisualAid, outlineOf(source)});
    if (move.target) {
        const Rect target = scene()->boxOf(*move.target);
        list.fills.push_back({Fill::Rollover, outlineOf(target)});
        // A bar 20 wide, 10 away from the slab, marks the side on which the moved one goes in. For
        // a target from 100 to 300 it spans 70 to 90 on the left or 310 to 330 on the right.
        const float left = move.isPagePointLeftHalf ? target.left - 30 : target.right + 10;
        list.fills.push_back({Fill::VisualAid, outlineOf({target.top, left, target.bottom, left + 20})});
    }
    // These are half sizes, so the small one measures 0.4 of the slab: 300 by 150 shows as 120 by
    // 60 around the pointer.
    const Point half{source.width() * 0.2f, source.height() * 0.2f}; // it comes along as a small one
    if (_drag.last.isValid())
        list.fills.push_back(
            {Fill::VisualAid,
             outlineOf({_drag.last.moved(-half.x, -half.y), _drag.last.moved(half.x, half.y)})});
}

void NestingSurface::addEdges(DisplayList &list, const RotateShapeToEdgesCommand &turn) const
{
    const Shape shape = turn.lastSelection();
    const auto &[start, end] = turn.sourceShapeEdge();
    // Nothing to mark until an edge of a piece has been picked; an edge of the slab comes without
    // a piece.
    if (!shape || !start.isValid())
        return;
    const Point by = scene()->originOf(*shape);
    list.lines.push_back({start.moved(by.x, by.y), end.moved(by.x, by.y), 0, DrawingStyle::Guide});
}

// Until the next press
void NestingSurface::showFaulty(const ElementList &elements)
{
    auto list = std::make_shared<DisplayList>();
    Shapes pieces;
    // Elements of other kinds have no outline here and are passed over. If none is left, the empty
    // list replaces what the layer showed before.
    for (const ElementPtr &element : elements)
        if (const auto piece = std::dynamic_pointer_cast<SlabShapeElement>(element))
            pieces.push_back(piece);
    if (scene())
        LayoutDisplay::addFaulty(*list, *scene(), pieces);
    show(Issue, list);
}

} // namespace vardel
