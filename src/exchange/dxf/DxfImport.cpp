/*
 * Turns DXF drawings into pages and drop-ins. A path becomes a DxfDocument, a DxfConversion makes
 * elements of it at a scale taken from the file's unit or the user's choice, and the result gets
 * the file's name and the counts of what was skipped. Opening and converting run within attempt,
 * which makes a logged, failed Response of an exception. Pages then lose repeated texts and
 * measurements, while drop-ins may be moved to the origin by their cutout. importDxfFiles takes
 * many files in turn: it reads each on a worker, then adds and saves its page.
 */
#include "exchange/dxf/DxfImport.h"

#include "core/FailureText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/dxf/DxfConversion.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/Lists.h"
#include "model/elements/TextElement.h"
#include "model/outline/EdgeStyleQueries.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"

#include <QFileInfo>
#include <set>

namespace vardel {

namespace {

// Here exceptions end: f returns a plain value or throws, and the caller gets a Response either
// way. Only what derives from std::exception is caught. The log gets the full path, the message
// just the file's name.
template <class F> auto attempt(const QString &path, F f) -> Response<decltype(f())>
{
    try {
        return f();
    } catch (const std::exception &error) {
        logException("InternalError", path, error);
        return {
            RequestResult::Invalid,
            textOf("Import_NotRead").arg(QFileInfo(path).fileName(), failureText(error))};
    }
}

// The unit a file names goes first, then the one chosen for its path, then the general one. A file
// in millimeters gets 0.1 and 4.9 * 0.1 / 2.54, about 0.19: the font size of a text that is one
// drawing unit high.
DxfScale scaleOf(const DxfDocument &document, const DxfChoices &choices)
{
    constexpr double kPerInch = 4.9; // font size of a text that is one inch high
    const DxfUnit unit = document.unit() == DxfUnit::Unitless
        ? choices.units.value(document.path(), choices.unit)
        : document.unit();
    // The choice may be Unitless, too. Its length is 0, which would shrink the whole drawing to a
    // point, so inches stand in for it.
    const double centimeters = centimetersOf(unit == DxfUnit::Unitless ? DxfUnit::Inches : unit);
    return {centimeters, kPerInch * centimeters / 2.54};
}

void logSkipped(const QString &path, const QMap<QString, int> &skipped)
{
    LogProperties kinds;
    for (auto kind = skipped.begin(); kind != skipped.end(); ++kind)
        kinds << std::pair(kind.key(), QString::number(*kind));
    if (!kinds.isEmpty())
        logInfo("InternalError", "Left out of " + path, kinds);
}

// Other programs write texts twice. Answers whether such a one is new.
class Annotations
{
public:
    // Remembers each text and measurement by kind, wording, font size and both ends, compared
    // exactly, so the first one stays and later equals are refused. Other elements are new each
    // time and are not remembered. One object serves one page: shared between pages, it would drop
    // what they have in common.
    bool isNew(const Element &element)
    {
        const auto *text = as<TextElement>(&element);
        const bool isMeasurement = AnnotationLineMeasurementElement::isKind(element.type())
            || AnnotationAngleMeasurementElement::isKind(element.type());
        if (!text && !isMeasurement)
            return true;
        // Only NaN differs from itself. As it is neither less nor greater than any number, it
        // would break the order that std::set relies on, so it counts as 0 in the key.
        const auto number = [](float value) { return value == value ? value : 0; };
        return _seen
            .insert(
                {int(element.type()), text ? text->text : QString(), text ? text->textFontSize() : 0,
                 number(element.start().x), number(element.start().y), number(element.end().x),
                 number(element.end().y)})
            .second;
    }

private:
    std::set<std::tuple<int, QString, float, float, float, float, float>> _seen;
};

// How far the widest of what is cut reaches. Its parts meet, but not always quite.
float widthOfWidest(const ElementList &cut)
{
    // Boxes from 0 to 10 and from 10.3 to 20 at the same height count as one that is 20 wide; two
    // holes far apart stay two. cut must hold something, as std::ranges::max has no result for an
    // empty range.
    constexpr float kGap = 0.5f;
    std::vector<Rect> wholes;
    for (const ElementPtr &side : cut) {
        Rect whole = side->boundingBox(), near = whole;
        near.inflate(2 * kGap);
        // One side can close the gap between several groups found before. All that it meets are
        // taken out and joined into whole, which goes back as a single group. The test uses the
        // side's own box, not the growing one.
        std::erase_if(wholes, [&](const Rect &other) {
            const bool isMet = other.intersectRect(near);
            if (isMet)
                whole.adjustRectangle(other);
            return isMet;
        });
        wholes.push_back(whole);
    }
    return std::ranges::max(wholes, {}, &Rect::width).width();
}

// Where a drawing begins is where it is set if that lies well beside what is cut, as for an outlet, or at its
// front, as for faucets and apron sinks. A corner or the middle of a sink, trough or rim is no such place.
bool isPlace(Point origin, const ElementList &cut)
{
    constexpr float kInside = 0.5f, kWidestRim = 7.7f; // 3", as far as aprons reach, too
    constexpr float kWidestOutlet = 30.5f, kDeepestFaucet = 5.1f; // 12" and 2"
    const Rect box = boundingBoxOf(cut);
    // Positive is the distance outside the box, to the left or right; negative is how deep the
    // origin lies between its sides. For a box from 10 to 40 and an origin at 0 it is 10, for one
    // from -20 to 20 it is -20.
    const float beside = std::max(box.left - origin.x, origin.x - box.right);
    // The widest connected part counts, not the box around all: three faucet holes in a row may
    // span much and are still no trough.
    const bool isTrough = box.height() > kDeepestFaucet && widthOfWidest(cut) > kWidestOutlet;
    // The front is at box.top, the smallest y. A trough 60 wide and 12 deep with the origin in its
    // middle has it 6 behind the front, within kWidestRim, but not before 6 - 0.5, so this is no
    // place. An origin at a corner has beside 0 and fails both ways.
    return beside > kWidestRim
        || (beside < -kInside && origin.y <= box.top + kWidestRim
            && (!isTrough || origin.y < box.center().y - kInside));
}

// Puts the middle of the lower edge of what is cut, from where a setback counts, on the page's origin, unless
// that is a place by itself. Center lines, rims and titles may reach beyond it.
void placeByCutout(DropInElement &dropIn, const EdgeStyleSetEntity &styles)
{
    // Only shapes with an edge style of their own count as cut. Texts and lines in the default
    // style have no say in the place, yet move along with the rest.
    ElementList cut;
    for (const ElementPtr &element : *dropIn.elements()) {
        if (as<TextElement>(element) || !hasNonDefaultEdge(*element, styles))
            continue;
        if (const ElementList *arcs = element->elements()) // the box of a turned ellipse reaches beyond them
            cut.insert(cut.end(), arcs->begin(), arcs->end());
        else
            cut.push_back(element);
    }
    if (dropIn.hasZeroZeroElement() && isPlace({0, 0}, cut))
        return;
    // A cutout from 10 to 50 across whose top is 5 is moved by -30 and -5, so that its front edge
    // is centered on the origin.
    const Rect box = boundingBoxOf(cut);
    dropIn.offset(-box.center().x, -box.top);
}

} // namespace

// Unit types other than centimeters and millimeters give inches.
DxfChoices::DxfChoices(const Units &units, DxfLayers layers)
    : unit(
          units.type() == UnitType::Centimeters       ? DxfUnit::Centimeters
              : units.type() == UnitType::Millimeters ? DxfUnit::Millimeters
                                                      : DxfUnit::Inches)
    , layers(std::move(layers))
{
}

Response<std::shared_ptr<const DxfDocument>> openDxfFile(const QString &path)
{
    return attempt(path, [&] { return std::make_shared<const DxfDocument>(path); });
}

Response<ImportedDxf> makePage(
    const DxfDocument &document, const EdgeStyleSetEntity &styles, const DxfChoices &choices)
{
    return attempt(document.path(), [&] {
        DxfConversion conversion(document, styles, choices.layers, scaleOf(document, choices));
        ImportedDxf imported;
        Annotations annotations;
        // Elements are moved out one by one, so the list from the conversion is of no use
        // afterwards. Finalizing has to wait until the page holds all that stay.
        for (ElementPtr &element : conversion.importEntities()) {
            if (annotations.isNew(*element))
                imported.page.elements.push_back(std::move(element));
        }
        imported.page.name = QFileInfo(document.path()).completeBaseName();
        imported.page.finalizeForRendering();
        imported.skipped = conversion.skipped;
        logSkipped(document.path(), imported.skipped);
        return imported;
    });
}

Response<ImportedDropIn> makeDropIn(
    const DxfDocument &document, const EdgeStyleSetEntity &styles, const DxfChoices &choices)
{
    return attempt(document.path(), [&] {
        DxfConversion conversion(document, styles, choices.layers, scaleOf(document, choices));
        ImportedDropIn imported;
        // The elements must be in the drop-in before placeByCutout, which measures and moves them
        // there. Repeated texts are not sorted out here as they are in makePage.
        auto dropIn = std::make_shared<DropInElement>();
        *dropIn->elements() = conversion.importForDropIn(imported.dropIn.description);
        placeByCutout(*dropIn, styles);
        dropIn->addElementCompleted();
        imported.dropIn.name = QFileInfo(document.path()).completeBaseName();
        imported.dropIn.dropInElement = std::move(dropIn);
        imported.skipped = conversion.skipped;
        logSkipped(document.path(), imported.skipped);
        return imported;
    });
}

QStringList findDxfFilesWithoutUnit(const QStringList &paths)
{
    QStringList found;
    for (const QString &path : paths) {
        const auto document = openDxfFile(path);
        // A file that can't be opened is not in the answer; openDxfFile has logged it.
        if (document && (*document)->unit() == DxfUnit::Unitless)
            found << path;
    }
    return found;
}

DxfLayers analyzeDxfFiles(const QStringList &paths, std::shared_ptr<const EdgeStyleSetEntity> styles)
{
    DxfLayers layers;
    for (const QString &path : paths)
        addLayers(layers, *attempt(path, [&] { return layersOf(DxfDocument(path), *styles); }));
    return layers;
}

Response<ImportedDxf> readDxfFile(
    const QString &path, std::shared_ptr<const EdgeStyleSetEntity> styles, const DxfChoices &choices)
{
    const auto document = openDxfFile(path);
    if (!document)
        return document;
    return makePage(**document, *styles, choices);
}

Response<DropinEntity> readDxfDropIn(
    const QString &path, std::shared_ptr<const EdgeStyleSetEntity> styles, const DxfChoices &choices)
{
    const auto document = openDxfFile(path);
    if (!document)
        return document;
    Response<ImportedDropIn> imported = makeDropIn(**document, *styles, choices);
    // Of a success only the drop-in is handed on; the skipped counts remain just in the log.
    if (!imported)
        return imported;
    return std::move(imported->dropIn);
}

void sortDrawingFiles(QStringList &paths)
{
    using Key = std::pair<QString, int>; // of a numbered file what stands before the number, and that
    // Plan_2.dxf gives {plan, 2} and Plan_10.dxf {plan, 10}, so 2 comes before 10, which plain
    // text order would reverse. Without a number, or with nothing before the underscore, the whole
    // file name is the key.
    const auto keyOf = [](const QString &path) {
        const QFileInfo file(path);
        const QString name = file.completeBaseName().toLower();
        const auto underscore = name.lastIndexOf('_');
        bool isNumber = false;
        const int number = name.mid(underscore + 1).toInt(&isNumber);
        return underscore > 0 && isNumber ? Key{name.left(underscore), number}
                                          : Key{file.fileName().toLower(), -1};
    };
    // Folders are not part of the key. Files of the same name in different folders keep the order
    // in which they were given.
    std::ranges::stable_sort(paths, {}, keyOf);
}

// The parameters are taken by value since the coroutine outlives the call's arguments while it
// waits. A stop is noticed between files only: one that is being read is still added, and pages
// added before remain.
QCoro::Task<bool> importDxfFiles(
    std::shared_ptr<SessionContext> session, QStringList paths, DxfChoices choices, DxfImported tell,
    std::stop_token stop)
{
    sortDrawingFiles(paths);
    bool areAllTaken = true;
    for (const QString &path : paths) {
        if (stop.stop_requested())
            co_return false;
        Response<ImportedDxf> read
            = co_await onWorker(&readDxfFile, path, session->job->edgeStyleSet, choices);
        std::shared_ptr<DrawingContext> page;
        if (read)
            page = session->job->addDrawing(std::move(read->page), true);
        // Saving after each page keeps the earlier ones when a later file fails or the import is
        // stopped.
        if (page)
            session->job->save();
        else
            areAllTaken = false;
        if (tell)
            tell(
                path, page ? &page->entity : nullptr,
                page ? QString() : QFileInfo(path).fileName() + ' ' + textOf("FileActivation_Message"));
    }
    co_return areAllTaken;
}

} // namespace vardel
