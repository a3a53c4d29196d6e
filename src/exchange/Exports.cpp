#include "exchange/Exports.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/ExportJob.h"
#include "exchange/ExportNames.h"
#include "exchange/OutputFile.h"
#include "exchange/Packages.h"
#include "exchange/dxf/PageDxf.h"

namespace vardel {

static constexpr Export kExports[]
    = {{"savePageDxf", Export::Page, FeatureType::ShareDxf, "%1_%2.dxf", &pageDxf},
       {"savePageExchange", Export::Page, FeatureType::ShareExchange, "%1_%2.trovip", &pagePackage},
       {"saveJobCollection", Export::Job, FeatureType::ShareExchange, "%1.trovic",
        [](const ExportJob &job, std::size_t) { return jobPackage(job); }}};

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
