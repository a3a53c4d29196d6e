/*
 * Makes up a job in memory for the gallery. The helpers draw outlines, layouts and photos, and the
 * constructor runs in a fixed order: it fills a LoadedJob, opens a session that takes it over,
 * attaches the designer and activates the job, and only then feeds the models, which read pages,
 * layouts and photos from the session.
 */
#include "SampleJob.h"

#include "model/elements/LineElement.h"
#include "render/MarkUpPainter.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/PhotoContext.h"
#include "storage/LoadedJob.h"

#include <QPainter>

namespace vardel {

namespace {

// An L of this size, finished in front
ElementList top(float width, float depth)
{
    // Width and depth size the long arm; the short one is 60 wide and as deep again. For 150 by 60
    // the corners are (0,0), (150,0), (150,60), (60,60), (60,120) and (0,120).
    const Points corners{{0, 0}, {width, 0}, {width, depth}, {60, depth}, {60, 2 * depth}, {0, 2 * depth}};
    ElementList lines;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // The remainder leads the last line back to the first corner, which closes the outline.
        const auto line = std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]);
        line->setEdgeStyle(i < 3 ? 4 : 2);
        lines.push_back(line);
    }
    return lines;
}

LayoutEntity layout(const QString &name, int slabs, const EdgeStyleSetEntity &styles)
{
    LayoutEntity layout;
    layout.id = QUuid::createUuid();
    layout.name = name;
    SlabProduct product;
    product.productUuid = "grey";
    product.width = 320, product.height = 160;
    // Runs once more than there are slabs, and the last shape is left unassigned. With 2 slabs the
    // widths 150 and 190 get a slab each, and 230 remains over.
    for (int i = 0; i <= slabs; ++i) {
        const auto shape = std::make_shared<SlabShapeElement>();
        shape->finishedOutline = shape->unfinishedOutline = top(float(150 + 40 * i), 60);
        shape->completeShapeSetup(styles);
        if (i == slabs) {
            layout.unassignedSlabShapes.push_back(shape);
            break;
        }
        layout.slabs.push_back(SlabElement::createSlabForProduct(product));
        // The position in the list is counted from 0, the sequence from 1.
        layout.slabs.back()->slabSequence = i + 1;
        layout.slabs.back()->assignShapeToSlab(shape);
    }
    return layout;
}

// A wall in another colour each time, with something written on it
QImage photo(int number)
{
    QImage image(352, 240, QImage::Format_RGB32);
    // Steps of 47 degrees keep the hues apart: photos 0 to 6 get 0, 47, 94 and so on up to 282.
    image.fill(QColor::fromHsv(number * 47 % 360, 60, 200));
    QPainter painter(&image);
    painter.fillRect(0, 170, 352, 70, QColor("#8A7A66"));
    const InkStroke wave{
        .type = MarkUpType::Pen,
        .inkPoints = {{{40, 150}}, {{110, 110}}, {{180, 150}}, {{250, 110}}},
        .pointTransform = {}};
    paintMarkUps(
        painter,
        {{352, 240, 8, Qt::red, wave}, {352, 240, 34, Qt::red, MarkUpTextBox{{}, {40, 40}, "Stays"}}},
        image.size());
    return image;
}

} // namespace

SampleJob::SampleJob(int pages, bool isDark)
{
    _settings.general.set("themeMode", int(isDark));
    LoadedJob job;
    job.edgeStyles = std::make_shared<const EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
    for (int i = 0; i < pages; ++i) {
        DrawingEntity page;
        page.id = QUuid::createUuid();
        page.name = "Unit " + QString::number(301 + i);
        // Only the second page is for reference and only the third is for the saw, so a sample of
        // at least three pages shows ordinary and special ones together.
        page.isReferenceOnly = i == 1;
        page.isCNCSawPage = i == 2;
        // Widths run from 120 to 300 in steps of 30 and start again with the eighth page.
        page.elements = top(float(120 + i % 7 * 30), 60);
        job.drawings.push_back(std::move(page));
    }
    job.layouts.push_back(layout("Layout 1", 2, *job.edgeStyles));
    // Has to stay the last layout: the slab picker below takes the last one.
    job.layouts.push_back(layout("Cheaper", 4, *job.edgeStyles));
    // The job is moved into the session, so everything after this reads from _session->job.
    _session = SessionContext::open(_services, std::move(job), true);
    _session->attach(&_designer);
    _session->job->activate();
    _pages.setPages(_session->job->drawings());
    _layouts.setSession(_session);
    _photoPage.setSession(_session);
    _slabs
        = std::make_unique<SlabPicker>(*_session->job->layouts().list().back(), PrintSlabLabelSize::Size4x6);
    _slabs->title = "Slabs to print";
    _slabs->message = "One label for each piece";
    for (int i = 0; i < 7; ++i) {
        PhotoEntity entity("Wall " + QString::number(i + 1));
        entity.id = QUuid::createUuid();
        // The first five photos belong to the first page and the other two to none, which gives
        // the photo models both cases.
        if (i < 5)
            entity.assignedDrawing = _session->job->drawings().front()->entity.id;
        // The picture is set on the object that addPhoto() returns, not on the local entity.
        _session->job->photos.addPhoto(entity)->thumbnail = photo(i);
    }
    _photos = std::make_unique<PhotoPicker>(*_session->job);
    _photos->toggle(0);
}

} // namespace vardel
