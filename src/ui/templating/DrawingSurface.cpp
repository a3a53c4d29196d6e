/*
 * Shows the open page in layers: Diagram for the page itself, Debug for highlighted elements,
 * Interaction for the running command and Issue for the places of a problem. connectSession ties
 * the events of the session to the layers they change. What follows from the adornments is costly,
 * so derive lists it on a worker and keeps it in _derived, which listContent adds to the elements.
 * The last command's work stays in _changes and _reshaped until a timer clears them. open resets
 * this state for another page.
 */
#include "ui/templating/DrawingSurface.h"

#include "adornments/Adornments.h"
#include "commands/page/RotatePageCommand.h"
#include "core/Geometry.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/Lists.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/TemplatingCommandHelpers.h"
#include "session/settings/AppSettings.h"
#include "ui/templating/CommandDisplay.h"
#include "ui/templating/TemplatingPageModel.h"

#include <QCursor>
#include <numbers>
#include <unordered_set>

namespace vardel {

namespace {

constexpr std::size_t kMostLengths = 8; // that stand out at once: those of many new lines would lie in a heap

// A, B, ... Z, AA, AB ...
QString letterOf(int index)
{
    // There is no zero among the letters, hence the one added at first and taken off for each
    // letter. Index 27 becomes 28, which gives B and leaves 1, which gives A: AB.
    QString letters;
    for (++index; index > 0; index = (index - 1) / 26)
        letters.prepend(QChar('A' + (index - 1) % 26));
    return letters;
}

// Each place once, with its letter; the newest stands out.
void addMeasuredPoints(DisplayList &list, const DrawingEntity::CapturedPoints &points)
{
    // Letters go by place, not by point. Points at P, Q, P and R give A, B and C for P, Q and R,
    // and invalid points take no letter.
    Points places;
    for (const auto &point : points)
        if (point->isValid()
            && std::none_of(places.begin(), places.end(), [&](Point p) { return p.equals(point->origin()); }))
            places.push_back(point->origin());
    // If the newest point fell on an earlier place, that place stands out under the letter it has.
    const Point last = points.empty() ? Point() : points.back()->origin();
    for (std::size_t i = 0; i < places.size(); ++i)
        list.markers.push_back(
            {places[i],
             places[i].equals(last) ? DisplayList::Mark::LastCaptured : DisplayList::Mark::Capturing,
             DrawingStyle::Normal, letterOf(int(i))});
}

// What a page derives from its elements. Large ones show thousands of texts.
struct Derivation {
    // Shares or copies all that list needs, so that a worker can run it without reaching back to
    // the page or the settings.
    AdornmentsPtr adornments;
    std::shared_ptr<const EdgeStyleSetEntity> styles;
    Units units;
    AdornmentAids aids;

    std::shared_ptr<const DisplayList> list() const
    {
        // Without adornments the list is empty but not null, so that _derived counts as listed all
        // the same.
        auto list = std::make_shared<DisplayList>();
        if (adornments) {
            addPieces(*list, *adornments, *styles);
            addAdornments(*list, *adornments, units, aids);
        }
        return list;
    }
};

// While the page turns, what lies beside the drawing stays away.
AdornmentAids aidsOf(const AppSettings &settings, bool isPageTurning)
{
    const DesignerTemplateSettings &shown = settings.designerTemplate;
    // The values go to the members of AdornmentAids by position, so their order has to follow that
    // struct.
    return {
        shown.get<bool>("dimensions"),
        shown.get<bool>("angles"),
        shown.get<bool>("contiguousBreaks"),
        !isPageTurning && settings.designer.get<bool>("edgeStyleLabels"),
        !isPageTurning && settings.designer.get<bool>("edgeStyleSplashLabels"),
        shown.get<bool>("radius"),
        !isPageTurning && shown.get<bool>("maxDimensions"),
        shown.edgeStylesShowing()};
}

std::shared_ptr<const Derivation> derivationOf(const DrawingContext &page, bool isPageTurning)
{
    const SessionContext &session = page.job.session;
    return std::make_shared<const Derivation>(
        page.adornments, page.job.edgeStyleSet, session.units(), aidsOf(session.settings, isPageTurning));
}

// Removes the lengths in the middle of the given elements, which have been given a running length
// of their own.
void dropLengthsAt(DisplayList &list, const ElementList &elements)
{
    constexpr float kSame = 0.01f;
    Points places;
    for (const ElementPtr &element : elements)
        if (!element->isDeleted && element->mid().isValid())
            places.push_back(element->mid());
    // Sorted by x, so that two binary searches leave only a narrow strip to compare: a label at x
    // 5 meets the places from 4.99 to 5.01. closeTo then decides with both coordinates.
    std::ranges::sort(places, {}, &Point::x);
    std::erase_if(list.labels, [&places](const DisplayList::Label &label) {
        if (label.tag != DisplayList::Tag::Length)
            return false;
        const auto first = std::ranges::lower_bound(places, label.at.x - kSame, {}, &Point::x);
        const auto last = std::ranges::upper_bound(places, label.at.x + kSame, {}, &Point::x);
        return std::any_of(first, last, [&label](Point place) { return place.closeTo(label.at, kSame); });
    });
}

} // namespace

DrawingSurface::DrawingSurface(QQuickItem *parent)
    : DesignerSurface(parent)
{
    _changesShown.setSingleShot(true);
    connect(&_changesShown, &QTimer::timeout, this, [this] {
        _changes.clear();
        _reshaped.clear();
        showContent();
    });
    // Ten beats a second; kPerSecond in showProblem counts on the same rate.
    _problemBeat.setInterval(100);
    connect(&_problemBeat, &QTimer::timeout, this, &DrawingSurface::markProblem);
    connect(this, &DrawingCanvas::viewChanged, this, [this] {
        // The direction marks keep their size on the screen, so another zoom needs them listed
        // anew. Zero means that there are none.
        if (_directionsZoom > 0 && _directionsZoom != zoom())
            showInteraction();
    });
}

void DrawingSurface::connectSession(SessionContext &session)
{
    const SessionEvents *events = &session.events;
    const auto redraw = [this] {
        showContent();
        showInteraction();
    };
    // showChanges shows the content as well, so only the interaction is left to do.
    const auto redrawWithChanges = [this](DesignCommand *command) {
        showChanges(*command);
        showInteraction();
    };
    connect(events, &SessionEvents::drawingActivated, this, &DrawingSurface::open);
    connect(events, &SessionEvents::drawingChanged, this, [this, redraw](const DrawingContext *page) {
        if (page == drawing())
            redraw();
    });
    connect(events, &SessionEvents::drawingAdornments, this, [this](const DrawingContext *page) {
        if (page == drawing())
            derive();
    });
    connect(events, &SessionEvents::commandStarted, this, [this] {
        const bool isTurning = running() && running()->type() == RotatePageCommand::kRow.type;
        // Turning the page hides some of the aids, so the derived part is listed again when the
        // turning begins or ends, but not between other commands.
        if (std::exchange(_isPageTurning, isTurning) != isTurning)
            derive();
    });
    connect(events, &SessionEvents::commandCompleted, this, redrawWithChanges);
    connect(events, &SessionEvents::commandUndone, this, [this, redraw] {
        _beats = 0; // what was wrong may be gone
        // markProblem takes one off before it looks, so with zero beats it stops the timer and
        // empties the layer.
        markProblem();
        redraw();
    });
    connect(
        events, &SessionEvents::drawingError, this, [this](DrawingContext *page, const BuildError &problem) {
            if (page == drawing())
                showProblem(problem);
        });
    connect(events, &SessionEvents::commandRedone, this, redrawWithChanges);
    connect(&session.settings.designerTemplate, &SettingsGroup::changed, this, [this] {
        derive();
        showInteraction();
    });
    connect(&session.settings.designer, &SettingsGroup::changed, this, &DrawingSurface::derive);
    connect(&session.settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
        if (AppSettings::isUnitKey(key))
            derive();
    });
    // A page that was active before the connections were made sends no event for it any more.
    if (drawing())
        open();
}

void DrawingSurface::highlight(const ElementList &elements)
{
    _highlighted = elements;
    showContent();
}

// What was listed before shows until then, but not on another page.
void DrawingSurface::derive()
{
    // While a task runs, the flag alone is enough: the task goes round once more. With nothing
    // listed yet there is nothing to keep showing, and listContent makes the first list itself.
    _isDerivedStale = true;
    if (!_derived || _isDeriving)
        return showContent();
    _isDeriving = true;
    start("list page", [self = QPointer(this)]() -> QCoro::Task<> {
        while (self->_isDerivedStale && self->drawing()) {
            // Cleared before the page and the settings are read. A change during the wait sets it
            // again, and three such changes cost one further round, not three.
            self->_isDerivedStale = false;
            const auto derivation = derivationOf(*self->drawing(), self->_isPageTurning);
            auto list = co_await onWorker(&Derivation::list, derivation);
            if (!self)
                co_return;
            const auto *page = self->drawing(); // perhaps another one by now
            // The list is taken only if the page shown still has the adornments it was made from.
            // Otherwise the user would see the texts of another page or of an older state.
            if (self->_derived && page && page->adornments == derivation->adornments)
                discard(std::exchange(self->_derived, std::move(list)));
        }
        // Nothing is awaited between the last look at the flag and this line, so a change cannot
        // slip in unseen.
        self->_isDeriving = false;
        self->showContent();
    });
}

// The old state has to go before anything is shown: the derived list, the highlights and the
// changes belong to elements of the page before. Without _derived the new page is listed at once
// instead of by the worker.
void DrawingSurface::open()
{
    _derived.reset();
    _highlighted.clear();
    _changes.clear();
    _reshaped.clear();
    _beats = 0;
    markProblem();
    updateLook();
    showContent();
    showInteraction();
    bestFit();
}

// Texts stand beside the drawing: where the usual margin of a side is too narrow for them, by how much.
static float missingRoom(float length, float canvas, float needed)
{
    constexpr float kGutter = CanvasViewport::kDefaultGutter; // centimetres; the others are pixels
    // Solves for the room x to add at each side so that the margin, (gutter / 2 + x) * canvas /
    // (length + gutter + 2x), reaches what is needed. With a gutter of 10, a length of 90, a
    // canvas of 500 and 56 needed, x is 3100 / 388, about 8. A margin that is wide enough gives 0,
    // and the lower bound of 1 keeps a very narrow canvas from dividing by zero or less.
    return std::max(
        0.f, (needed * (length + kGutter) - kGutter / 2 * canvas) / std::max(canvas - 2 * needed, 1.f));
}

Rect DrawingSurface::area(QSizeF room) const
{
    constexpr float kWidth = 56, kHeight = 24; // of a length, or of an overall size with its line
    const DrawingContext *drawing = this->drawing();
    if (!drawing)
        return {};
    const DesignerTemplateSettings &shown = session()->settings.designerTemplate;
    Rect box = shown.get<bool>("measuredPoints") ? drawing->entity.combinedBoundingBox()
                                                 : drawing->entity.boundingBox();
    const bool hasSizes = shown.get<bool>("maxDimensions");
    // missingRoom speaks of one side, the box grows for both. Above and below, a length needs just
    // the height of its text, but an overall size needs as much as at the sides. Without a room
    // the bare box is returned.
    if (!room.isEmpty() && (hasSizes || shown.get<bool>("dimensions")))
        box.inflate(
            2 * missingRoom(box.width(), float(room.width()), kWidth),
            2 * missingRoom(box.height(), float(room.height()), hasSizes ? kWidth : kHeight));
    return box;
}

bool DrawingSurface::isDrawnOn(const QRectF &part)
{
    constexpr double kTexts = 16; // beside a line
    const DrawingContext *drawing = this->drawing();
    if (!drawing)
        return false;
    const QRectF near = part.adjusted(-kTexts, -kTexts, kTexts, kTexts);
    // Starts as one corner and is stretched to the opposite one, so it does not matter which has
    // the smaller coordinates on the page.
    Rect onPage(viewport().toPage(near.topLeft()), viewport().toPage(near.topLeft()));
    onPage.adjustRectangle(viewport().toPage(near.bottomRight()));
    // Bounding boxes are compared, so the empty corner beside a slanted line counts as drawn on,
    // too.
    return std::ranges::any_of(drawing->entity.elements, [&](const ElementPtr &element) {
        return !element->isDeleted && element->boundingBox().intersectRect(onPage);
    });
}

void DrawingSurface::listContent()
{
    const DrawingContext *drawing = this->drawing();
    if (!drawing) {
        show(Debug, {});
        return show(Diagram, {});
    }
    // Made here, at once, when there is none, as after open; later ones come from derive.
    if (!_derived)
        _derived = derivationOf(*drawing, _isPageTurning)->list();
    const DesignerTemplateSettings &shown = session()->settings.designerTemplate;
    const AdornmentAids aids = aidsOf(session()->settings, _isPageTurning);
    const std::unordered_set<ElementPtr> changes(_changes.begin(), _changes.end());
    const Units units = session()->units();
    auto list = std::make_shared<DisplayList>();
    // A std::function because it calls itself for the parts of a drop-in.
    const std::function<void(const ElementList &, bool)> add
        = [&](const ElementList &elements, bool isInDropIn) {
              for (const ElementPtr &element : elements) {
                  const bool isNew = changes.contains(element);
                  if (element->isDeleted || !isElementEnabledByEdgeStyle(*element, aids.isEdgeStyleShowing))
                      continue;
                  if (isNew || !isInDropIn) // else it was added with the drop-in
                      addElement(
                          *list, *element, isNew ? DrawingStyle::Running : DrawingStyle::Normal, &units,
                          aids.isEdgeStyleShowing);
                  if (isNew && _changes.size() <= kMostLengths)
                      addLength(*list, *element, units, DisplayList::Tag::RunningLength);
                  // A drop-in has been drawn with its parts, so they are gone through only to find
                  // changed ones. That is needless if the drop-in itself is new or nothing has
                  // changed.
                  if (const ElementList *parts = element->elements(); parts && !isNew && !changes.empty())
                      add(*parts, true);
              }
          };
    add(drawing->entity.elements, false);
    for (const ElementPtr &element : _reshaped)
        if (!element->isDeleted && isElementEnabledByEdgeStyle(*element, aids.isEdgeStyleShowing))
            for (Point point : element->snapPoints())
                addSnapPoint(*list, point, DrawingStyle::Normal);
    if (shown.get<bool>("snapPoints") && !_isPageTurning) // below the lengths in the middle of lines
        addSnapPoints(*list, aids.isEdgeStyleShowing);
    addAids(
        *list, drawing->entity,
        {false, shown.get<bool>("origins"), shown.get<bool>("calibrationProjection")});
    // Appended to this list, so the lengths dropped below stay in _derived and are back once the
    // changes are cleared.
    list->append(*_derived);
    if (shown.get<bool>("measuredPoints"))
        addMeasuredPoints(*list, drawing->entity.capturedPoints);
    if (_changes.size() <= kMostLengths)
        dropLengthsAt(*list, _changes); // told beside the new lines already
    // Taken after the dropping and before addSizes, so that addLengthsOfChosen repeats neither the
    // dropped lengths nor what addSizes adds. _lengthPlaces holds positions in _lengths and must
    // go with them.
    _lengths.clear();
    _lengthPlaces.reset();
    _points.clear();
    std::ranges::copy_if(list->markers, std::back_inserter(_points), [](const DisplayList::Marker &marker) {
        return marker.mark == DisplayList::Mark::Reference;
    });
    std::ranges::copy_if(list->labels, std::back_inserter(_lengths), [](const DisplayList::Label &label) {
        return label.tag == DisplayList::Tag::Length;
    });
    addSizes(*list, drawing->entity, units, aids);
    show(Diagram, list);
    if (running())
        showInteraction(); // lengths of what is chosen lie above it

    if (_isPageTurning)
        return show(Debug, {});
    const auto marks = std::make_shared<DisplayList>();
    for (const ElementPtr &element : _highlighted)
        addElement(*marks, *element, DrawingStyle::SelectedFromHighlights);
    show(Debug, marks);
}

// Where elements can be picked
void DrawingSurface::addSnapPoints(DisplayList &list, const std::function<bool(int)> &isShowing)
{
    const auto add = [&](const Element &element, const Points &points) {
        if (!element.isDeleted && isElementEnabledByEdgeStyle(element, isShowing))
            for (Point point : points)
                addSnapPoint(list, point, DrawingStyle::Normal);
    };
    for (const ElementPtr &element : drawing()->entity.elements)
        add(*element, element->snapPoints());
    // Crossings with other elements come from the adornments, so there are none while the page
    // lacks these.
    if (const auto &adornments = drawing()->adornments)
        for (const ElementCrossings &crossings : adornments->intersections)
            add(*crossings.element, crossings.points);
}

// Repeats the lengths of the page that lie on the lines in this list, so that they can be read
// above what is chosen.
void DrawingSurface::addLengthsOfChosen(DisplayList &list)
{
    constexpr float kOnLine = 0.1f;
    if (list.lines.empty() || _lengths.empty())
        return;
    // Built at the first need and kept until listContent collects other lengths.
    if (!_lengthPlaces) {
        std::vector<Rect> places;
        for (const DisplayList::Label &length : _lengths)
            places.emplace_back(length.at, length.at);
        _lengthPlaces.emplace(std::move(places));
    }
    // A length may lie on several lines of the list but is added once.
    std::vector<bool> isAdded(_lengths.size());
    for (const DisplayList::Line &line : list.lines) {
        if (line.style == DrawingStyle::Running)
            continue;
        Rect box(line.start, line.start);
        box.adjustRectangle(line.end);
        // A level or upright line has a box without area; the growth lets it reach texts slightly
        // off the line. The box only finds candidates, the distance to the line decides.
        box.inflate(2 * kOnLine);
        for (const std::size_t found : _lengthPlaces->find(box)) {
            const DisplayList::Label &length = _lengths[found];
            if (!isAdded[found] && geometry::distanceToLine(length.at, line.start, line.end) < kOnLine) {
                isAdded[found] = true;
                list.labels.push_back(length);
                list.labels.back().isRepeated = true;
            }
        }
    }
    if (std::ranges::find(isAdded, true) != isAdded.end()) // lengths keep clear of them here, too
        list.markers.insert(list.markers.end(), _points.begin(), _points.end());
}

void DrawingSurface::showInteraction()
{
    const auto command = running();
    _directionsZoom = 0;
    const bool isOnText = command
        && std::ranges::any_of(command->highlightedElements(), [](const DesignElementWrapper &highlighted) {
                              return highlighted.element && highlighted.element->type() == ElementType::Text;
                          });
    if (page() && !page()->isPanning()) // which has its own
        setCursor(isOnText ? Qt::IBeamCursor : Qt::ArrowCursor);
    if (!command)
        return show(Interaction, {});
    auto list = std::make_shared<DisplayList>();
    addCommand(*list, *command);
    // Looks at the lines that are in the list by now, so it has to follow addCommand.
    addLengthsOfChosen(*list);
    const auto &aid = command->visualAidInfo();
    // One divided by the zoom is the size of a pixel on the page. The zoom is noted only if marks
    // were added, which is what makes a later zoom list them again.
    if (aid && command->session().settings.designer.get<bool>("uxVisualHelpersMode")
        && addDirections(*list, *aid, 1 / zoom()))
        _directionsZoom = zoom();
    const CaptureCommand *capture = command->asCapture();
    // With that setting on, listContent shows the measured points already.
    if (capture && !command->session().settings.designerTemplate.get<bool>("measuredPoints"))
        addMeasuredPoints(*list, capture->capturePoints());
    show(Interaction, list);
}

void DrawingSurface::showChanges(const DesignCommand &command)
{
    _changes = command.elementsAdded();
    _reshaped = command.elementsChanged();
    // Changed elements stand out like added ones, but _reshaped also keeps them apart, because
    // listContent shows their snap points.
    _changes.insert(_changes.end(), _reshaped.begin(), _reshaped.end());
    if (const CaptureCommand *capture = const_cast<DesignCommand &>(command).asCapture())
        _changes.insert(
            _changes.end(), capture->capturedElements().begin(), capture->capturedElements().end());
    // Starting again resets the time, so a second command within the two seconds replaces the
    // changes of the first and gets its full time.
    _changesShown.start(2000);
    showContent();
}

// What comes next tells its own lengths, often in the same place.
void DrawingSurface::tapped(DesignCommand &command, Point at)
{
    if (_changesShown.isActive() && !command.asCapture())
        _changesShown.start(0);
    DesignerSurface::tapped(command, at);
}

void DrawingSurface::showProblem(const ShapeProblem &problem)
{
    constexpr int kPerSecond = 10, kUsual = 8;
    _problem = problem;
    // A timeout of 5 seconds gives 50 beats; a message that cannot be dismissed marks its places
    // for 8 seconds, or 80 beats.
    _beats = kPerSecond * (problem.messageIsDismissable ? problem.messageTimeout : kUsual);
    _problemBeat.start();
    markProblem();
}

// The places swell and shrink, so that they are found on a full page.
void DrawingSurface::markProblem()
{
    if (--_beats <= 0) {
        _problemBeat.stop();
        return show(Issue, {});
    }
    // The beats go on while the page turns, so the time of the problem runs on unseen.
    if (_isPageTurning)
        return show(Issue, {});
    auto list = std::make_shared<DisplayList>();
    for (const ElementList *elements : {&_problem.elements, &_problem.badElements})
        for (const ElementPtr &element : *elements)
            addElement(*list, *element, DrawingStyle::Issue);
    constexpr int kPulse = 16; // beats
    const int beat = _beats % kPulse;
    // Goes up and down once in 16 beats: the radius is 0 at beat 0, 3 at beat 4, 6 at beat 8 and 3
    // again at beat 12.
    const float radius = 0.75f * float(std::min(beat, kPulse - beat));
    for (Point place : _problem.locations)
        if (place.isValid())
            list->arcs.push_back({place, radius, 0, 2 * std::numbers::pi_v<float>, 0, DrawingStyle::Error});
    show(Issue, list);
}

bool DrawingSurface::isPanLocked() const
{
    const auto *page = qobject_cast<TemplatingPageModel *>(this->page());
    return page && page->isPanLocked();
}

DrawingSurface::OneFinger DrawingSurface::oneFinger() const
{
    // With the panning locked, one finger works on the drawing, unless the page is being panned
    // right now.
    return isPanLocked() && !page()->isPanning() ? OneFinger::Works : DesignerSurface::oneFinger();
}

// Gives an element only while the running command asks for one. The pointer does not own it, so it
// holds only as long as the page keeps the element.
const Element *DrawingSurface::elementAt(Point at) const
{
    const auto command = running();
    if (!drawing() || !command || !isElementSelection(command->requiredCommandInput()))
        return nullptr;
    const HitRequest request{at, filter::kLineEdge, DesignCommandInputTypes::Element};
    std::vector<HitResult> hits = pointToElementInfo(drawing()->entity.elements, nullptr, request);
    // What was hit may be deleted or of a type outside the filter, and would win below if it lay
    // nearest.
    std::erase_if(hits, [](const HitResult &hit) {
        return !hit.element || hit.element->isDeleted
            || std::ranges::count(filter::kLineEdge, hit.element->type()) == 0;
    });
    // Without a hit this is the end of the list, which must not be read.
    const auto nearest = std::ranges::min_element(hits, {}, &HitResult::sumOfDistances);
    return nearest == hits.end() ? nullptr : nearest->element.get();
}

} // namespace vardel
