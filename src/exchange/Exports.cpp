#include "exchange/Exports.h"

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
#include "exchange/SlabPages.h"
#include "exchange/dxf/PageDxf.h"
#include "exchange/dxf/SawFiles.h"

namespace vardel {

static constexpr auto Dxf = FeatureType::ShareDxf, Pdf = FeatureType::SharePdf,
                      Exchange = FeatureType::ShareExchange;

static constexpr Export kExports[]
    = {{"savePageDxf", Export::Page, Dxf, "%1_%2.dxf", &pageDxf},
       {"savePagePdf", Export::Page, Pdf, "%1_%2.pdf", &pagePdf},
       {"savePageJpg", Export::Page, {}, "%1_%2.jpg", &pageJpg},
       {"savePageExchange", Export::Page, Exchange, "%1_%2.trovip", &pagePackage},
       {"saveShopSheet", Export::Page, Pdf, "ShopSheet_%2.pdf", &shopSheet},
       {"saveJobPdf", Export::Job, Pdf, "%1.pdf", &jobPdf},
       {"saveManifest", Export::Job, Pdf, "%1_manifest.pdf", &jobManifestPdf},
       {"saveJobZip", Export::Job, {}, "%1.zip", &jobZip},
       {"saveJobCollection", Export::Job, Exchange, "%1.trovic", &jobPackage},
       {"saveManufacturingZip", Export::Layout, {}, "%1_manufacturing.zip", &manufacturingZip},
       {"saveSawFiles", Export::Layout, Dxf, "%1.zip", &sawFiles},
       {"saveSlabPages", Export::Layout, Pdf, "%1-SlabLayouts.pdf", &slabPagesPdf},
       {"saveLayoutManifest", Export::Layout, Pdf, "%1_manifest.pdf", &layoutManifestPdf},
       {"saveCutSheet", Export::Layout, Pdf, "%1_splashcutsheet.pdf", &cutSheetPdf}};

std::span<const Export> exports()
{
    return kExports;
}

const Export *findExport(const QString &name)
{
    const auto found = std::ranges::find(kExports, name, &Export::name);
    return found == std::end(kExports) ? nullptr : found;
}

QString suggestedFileName(
    const Export &which, const JobEntity &job, int fileNameFormat, const DrawingEntity *page)
{
    QString name = which.fileName;
    if (page)
        name.replace("%2", pageFileName(*page));
    return name.replace("%1", jobFileName(job, fileNameFormat));
}

Response<QStringList> saveExport(
    const Export &which, const ExportJob &job, std::size_t index, const QString &path)
{
    if (which.right && !job.may(*which.right))
        return {RequestResult::Unauthorized, textOf("Export_NotAllowed")};
    if (which.subject == Export::Page && index >= job.pages.size())
        return {RequestResult::Invalid, textOf("Export_NoPage")};
    if (which.subject == Export::Layout && index >= job.layouts.size())
        return {RequestResult::Invalid, textOf("Export_NoSlabs")};
    try {
        const ExportedFile file = which.make(job, index);
        if (const Response<> written = writeFile(path, file.content); !written)
            return written;
        return file.missing;
    } catch (const std::exception &error) {
        logException("InternalError", which.name, error);
        return {RequestResult::Invalid, textOf("Export_Failed").arg(QString::fromUtf8(error.what()))};
    }
}

} // namespace vardel
