/*
 * Holds the table of files that can be made from a job, and carries out a choice from it. An entry
 * is found by its name, gives a suggested file name, and is made and written by saveExport, which
 * checks the right, turns the id into an index and calls the maker. Beside that, slabProblems
 * compares a layout with the pages of the job and words what has to be known before cutting.
 * Makers report failure by throwing; saveExport turns that into a response.
 */
#include "exchange/Exports.h"

#include "core/FailureText.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/Bundles.h"
#include "exchange/ExportJob.h"
#include "exchange/ExportNames.h"
#include "exchange/JobPdf.h"
#include "exchange/Manifest.h"
#include "exchange/OutputFile.h"
#include "exchange/Packages.h"
#include "exchange/PagePicture.h"
#include "exchange/PrintLabel.h"
#include "exchange/SlabPages.h"
#include "exchange/dxf/PageDxf.h"
#include "exchange/dxf/SawFiles.h"
#include "model/entities/JobDetailsEntity.h"
#include "shapes/NestedPieces.h"
#include "storage/JobDetails.h"

namespace vardel {

static constexpr auto Dxf = FeatureType::ShareDxf, Pdf = FeatureType::SharePdf,
                      Exchange = FeatureType::ShareExchange;

// The answer is the key of a text, not the text itself. The index is there only to fit the
// signature of Offer::whyNothing.
static const char *whyNoManifest(const ExportJob &job, std::size_t)
{
    const PrintLabelManifest pieces = jobManifest(job);
    return pieces.printCountertops.empty() && pieces.printBacksplashes.empty() ? "Save_NoPieces" : nullptr;
}

// Tells details that could not be read from details without categories, so the user learns which
// it is. Without an id nothing is looked up.
static const char *whyNoShopSheet(const ExportJob &job, std::size_t)
{
    const QUuid id = job.job.jobDetailsId;
    const auto details = id.isNull() ? JobDetailsEntity() : jobDetails::get(job.store, id);
    return !details                                            ? "Save_DetailsNotRead"
        : details->categories && !details->categories->empty() ? nullptr
                                                               : "Save_NoDetails";
}

// An empty right lets everybody start the export. The two zips have none because Bundle asks for
// the rights to their contents one by one. In each file name that has both, "%1" stands before
// "%2"; suggestedFileName relies on that.
static constexpr Export kExports[]
    = {{"savePageDxf",
        Export::Page,
        Dxf,
        "%1_%2.dxf",
        &pageDxf,
        {.eventArea = "Template.Drawing", .event = "Export DXF"}},
       {"savePagePdf", Export::Page, Pdf, "%1_%2.pdf", &pagePdf},
       {"savePageJpg", Export::Page, {}, "%1_%2.jpg", &pageJpg},
       {"savePageExchange", Export::Page, Exchange, "%1_%2.trovip", &pagePackage},
       {"saveShopSheet",
        Export::Page,
        Pdf,
        "ShopSheet_%2.pdf",
        &shopSheet,
        {.pickPages = "Save_PickForShopSheet", .whyNothing = &whyNoShopSheet}},
       {"saveJobPdf", Export::Job, Pdf, "%1.pdf", &jobPdf},
       {"saveManifest",
        Export::Job,
        Pdf,
        "%1_manifest.pdf",
        &jobManifestPdf,
        {.pickPages = "Save_PickForManifest", .whyNothing = &whyNoManifest, .isSilent = true}},
       {"saveJobZip", Export::Job, {}, "%1.zip", &jobZip, {.holdsSlabs = true}},
       {"saveJobCollection", Export::Job, Exchange, "%1.trovic", &jobPackage},
       {"saveManufacturingZip",
        Export::Layout,
        {},
        "%1_manufacturing.zip",
        &manufacturingZip,
        {.asksAboutIssues = true, .eventArea = "Layout.Share", .event = "Export Manufacturing"}},
       {"saveSawFiles", Export::Layout, Dxf, "%1.zip", &sawFiles},
       {"saveSlabPages", Export::Layout, Pdf, "%1-SlabLayouts.pdf", &slabPagesPdf},
       {"saveLayoutManifest",
        Export::Layout,
        Pdf,
        "%1_manifest.pdf",
        &layoutManifestPdf,
        {.eventArea = "Layout.Share", .event = "Export PDF"}},
       {"saveCutSheet",
        Export::Layout,
        Pdf,
        "%1_splashcutsheet.pdf",
        &cutSheetPdf,
        {.whyNothing = &whyNoCutSheet}}};

std::span<const Export> exports()
{
    return kExports;
}

const Export *findExport(const QString &name)
{
    const auto found = std::ranges::find(kExports, name, &Export::name);
    return found == std::end(kExports) ? nullptr : found;
}

// Without a page a "%2" in the pattern stays as it is.
QString suggestedFileName(
    const Export &which, const JobEntity &job, int fileNameFormat, const DrawingEntity *page)
{
    QString name = which.fileName;
    // For "%1_%2.dxf" and a page "50%1(P2)" the place is 0, so the job "Kitchen" gives
    // "Kitchen_50%1(P2).dxf" and the "%1" of the page survives.
    const auto jobAt = name.indexOf("%1"); // before the page, whose own name may hold "%1"
    if (page)
        name.replace("%2", pageFileName(*page));
    return jobAt < 0 ? name : name.replace(jobAt, 2, jobFileName(job, fileNameFormat));
}

// Gives the number of records when the id is not among them, so callers have to compare the result
// with the size.
template <class Records> static std::size_t placeOf(QUuid id, const Records &records)
{
    return std::size_t(
        std::ranges::find(records, id, [](const auto &each) { return each.id; }) - records.begin());
}

QString overlapsIn(const LayoutEntity &layout)
{
    QStringList numbers;
    for (const int number : slabsWithOverlaps(layout))
        numbers << QString::number(number);
    return numbers.isEmpty() ? QString() : textOf("Nesting_Overlaps").arg(numbers.join(", "));
}

QString slabProblems(const ExportJob &job, const LayoutEntity &layout)
{
    // The note on overlaps may be empty here; empty ones are removed before joining.
    QStringList changed, notes{overlapsIn(layout)};
    // Only pages with pieces on this layout are compared, which spares the others the work.
    for (const DrawingEntity &page : job.pages)
        if (layout.isJobDrawingReferencedBySlabShape(page.id) && !areNestedAsDrawn(layout, page, *job.styles))
            changed << page.displayName();
    // A piece without a page id never had a page in this job and is no orphan.
    const bool hasOrphans = std::ranges::any_of(layout.slabs, [&](const LayoutEntity::Slab &slab) {
        return std::ranges::any_of(slab->shapes, [&](const LayoutEntity::Shape &shape) {
            return !shape->jobDrawingUuid.isNull() && !job.findPage(shape->jobDrawingUuid);
        });
    });
    if (!changed.isEmpty())
        notes << textOf("Nesting_PagesChanged").arg(changed.join(", "));
    if (hasOrphans && job.unreadable.isEmpty()) // else their page may be one of those
        notes << textOf("Nesting_PagesDeleted");
    notes.removeAll(QString());
    return notes.join('\n');
}

QString slabProblems(const Export &which, const ExportJob &job, QUuid layout)
{
    const bool isLayout = which.subject == Export::Layout;
    // For an export of the whole job the given id is ignored, and the layout is chosen as jobZip
    // chooses it, so that the warning is about the slabs that go into the archive.
    const std::size_t index = isLayout ? placeOf(layout, job.layouts) : layoutForSaw(job);
    // The archive of a job holds slab layouts only with the DXF right, so without it there is
    // nothing to warn of. An unknown layout gives no text either.
    if (!which.hasSlabs() || index >= job.layouts.size() || !(isLayout || job.may(FeatureType::ShareDxf)))
        return {};
    return slabProblems(job, job.layouts[index]);
}

Response<QStringList> saveExport(
    const Export &which, const ExportJob &job, QUuid pageOrLayout, const QString &path)
{
    // Asked before anything is computed, and again here whatever the caller offered.
    if (which.right && !job.may(*which.right))
        return {RequestResult::Unauthorized, textOf("Export_NotAllowed")};
    const bool isLayout = which.subject == Export::Layout;
    // For an export of the whole job the index is not checked, as there is no page or layout to
    // find; it is just handed on.
    const std::size_t index
        = isLayout ? placeOf(pageOrLayout, job.layouts) : placeOf(pageOrLayout, job.pages);
    if (which.subject == Export::Page && index >= job.pages.size())
        return {RequestResult::Invalid, textOf("Export_NoPage")};
    if (isLayout && index >= job.layouts.size())
        return {RequestResult::Invalid, textOf("Export_NoSlabs")};
    try {
        const ExportedFile file = which.make(job, index);
        // A failed write goes back with its own message. Only exceptions are logged here.
        if (const Response<> written = writeFile(path, file.content); !written)
            return written;
        // Still a success when something is missing: the file is written, and the caller has to
        // tell the user about the list.
        return file.missing;
    } catch (const std::exception &error) {
        logException("InternalError", which.name, error);
        return {RequestResult::Invalid, textOf("Export_Failed").arg(failureText(error))};
    }
}

} // namespace vardel
