/*
 * Turns a loaded job into the form that the exporters read, and keeps what is costly to compute.
 * The constructor takes the loaded data over, sorts out unreadable pages and layouts by name, and
 * prepares the rest for drawing. Pages are done before layouts, since completing a layout looks
 * its pages up. Adornments are computed on first use and then shared by the files made from the
 * same job.
 */
#include "exchange/ExportJob.h"

#include "adornments/Adornments.h"
#include "render/TextMeasure.h"
#include "session/ElementMigration.h"
#include "session/LayoutContext.h"
#include "session/settings/AppSettings.h"

namespace vardel {

ExportOptions::ExportOptions(const AppSettings &settings)
    : units(settings.units())
{
    const DesignerTemplateSettings &page = settings.designerTemplate;
    const SettingsGroup &layout = settings.designerLayout;
    shown
        = {.dimensions = page.get<bool>("dimensions"),
           .angles = page.get<bool>("angles"),
           .contiguousBreaks = page.get<bool>("contiguousBreaks"),
           .edgeStyleLabels = settings.designer.get<bool>("edgeStyleLabels"),
           .edgeStyleSplashLabels = settings.designer.get<bool>("edgeStyleSplashLabels"),
           .radius = page.get<bool>("radius"),
           .maxDimensions = page.get<bool>("maxDimensions"),
           .isEdgeStyleShowing = page.edgeStylesShowing()};
    showsSummary = page.get<bool>("summaryDetails") || layout.get<bool>("summaryDetails");
    showsShapeReference = layout.get<bool>("slabShapeReference");
    usesPolylines = layout.get<bool>("usePolyline");
    fileNameFormat = layout.get<int>("exportFileNameFormat");
}

// In the initialisers, store and options mean the parameters, not the members. A job that brings
// no edge styles gets those of the user.
ExportJob::ExportJob(LoadedJob loaded, const Store &store, ExportOptions options)
    : job(std::move(loaded.job))
    , styles(loaded.edgeStyles ? std::move(loaded.edgeStyles) : store.user->firstOrDefaultEdgeStyleSet())
    , options(std::move(options))
    , store(store)
{
    // The stored sequence has to order the pages before it is cleared. It is then rebuilt from the
    // readable ones, so it matches the pages vector one to one.
    loaded.orderPages(job.drawingSequence);
    job.drawingSequence.clear();
    for (DrawingEntity &page : loaded.drawings) {
        if (!page.isReadable()) {
            unreadable << page.name;
            continue;
        }
        job.drawingSequence << page.id;
        orderLineStartEndPoints(page.elements);
        page.createProjector(); // only pages that have their plane tell lengths
        page.finalizeForRendering();
        pages.push_back(std::move(page));
    }
    for (LayoutEntity &layout : loaded.layouts) {
        // Unreadable pages are not in the vector, so a layout is told that they do not exist.
        completeLayout(layout, *styles, [this](QUuid id) { return findPage(id) != nullptr; });
        if (layout.isReadable())
            layouts.push_back(std::move(layout));
        else
            unreadable << layout.name;
    }
}

// Reference "A12" and name "Kitchen" give "A12 - Kitchen"; if one is empty, the other stands
// without the dash.
QString ExportJob::title() const
{
    QStringList parts{job.reference, job.name};
    parts.removeAll(QString());
    return parts.join(" - ");
}

// The pointer leads into the pages vector and holds only as long as that is not changed.
const DrawingEntity *ExportJob::findPage(QUuid id) const
{
    const auto found = std::ranges::find(pages, id, &DrawingEntity::id);
    return found == pages.end() ? nullptr : &*found;
}

const Adornments &ExportJob::adornmentsOf(const DrawingEntity &page, bool hasLabels) const
{
    // Creates an empty entry when there is none. After a failure it stays empty, so the next call
    // tries again. There is no lock, so a job belongs to one thread at a time.
    AdornmentsPtr &adornments = _adornments[{page.id, hasLabels}];
    if (!adornments)
        adornments = calculateAdornments(
            {.drawing = page,
             .styles = *styles,
             .measureText = hasLabels ? &measureText : MeasureText(),
             .onlyEdges = true});
    if (!adornments)
        throw std::runtime_error("The pieces of " + page.displayName().toStdString() + " cannot be built");
    return *adornments;
}

} // namespace vardel
