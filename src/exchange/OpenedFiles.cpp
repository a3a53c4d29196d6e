#include "exchange/OpenedFiles.h"

#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/entities/JobEntity.h"
#include "storage/Jobs.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QFileInfo>

#include <optional>

namespace vardel {

FileKind kindOfFile(const QString &path)
{
    static constexpr std::pair<const char *, FileKind> kEndings[]
        = {{".trovip", FileKind::Page},
           {".trovic", FileKind::Collection},
           {".kvd", FileKind::OldPage},
           {".kvdc", FileKind::OldCollection},
           {".dxf", FileKind::Dxf}};
    for (const auto &[ending, kind] : kEndings)
        if (path.endsWith(QLatin1String(ending), Qt::CaseInsensitive))
            return kind;
    return FileKind::Other;
}

namespace {

struct PageFile {
    explicit PageFile(const QString &path)
        : path(path)
        , name(QFileInfo(path).fileName())
    {
        const auto underscore = name.indexOf('_');
        if (underscore <= 0)
            return;
        beginning = name.left(underscore + 1);
        bool isNumber = false;
        const int page = name.sliced(underscore + 1).section('.', 0, -2).toInt(&isNumber);
        if (isNumber)
            number = page;
    }

    // Files without a common beginning go by their names. Of the others, those with a number come first.
    bool operator<(const PageFile &other) const
    {
        const bool isSeries
            = !beginning.isEmpty() && !beginning.compare(other.beginning, Qt::CaseInsensitive);
        if (isSeries && number != other.number)
            return number && other.number ? *number < *other.number : number.has_value();
        return name.compare(other.name, Qt::CaseInsensitive) < 0;
    }

    QString path, name, beginning;
    std::optional<int> number;
};

} // namespace

void sortPageFiles(QStringList &paths)
{
    std::vector<PageFile> files(paths.begin(), paths.end());
    std::stable_sort(files.begin(), files.end());
    std::transform(files.begin(), files.end(), paths.begin(), [](const PageFile &file) { return file.path; });
}

Response<JobEntity> createJobFromFiles(const Store &store, const QStringList &files)
{
    const auto &company = store.user->company;
    const std::optional<int> status = company ? company->getInitialJobStatusId() : std::nullopt;
    if (!status)
        return {RequestResult::Invalid, textOf("JobDialog_NoActiveStatus")};
    const Response<int> count = jobs::queryCount(store);
    if (!count)
        return count;
    QStringList added;
    for (const QString &file : files)
        added << "Added " + QFileInfo(file).fileName();
    JobEntity job;
    job.name = textOf("NewProjectName").arg(*count + 1);
    job.reference = textOf("NewProject_JobPrefix").arg(*count + 1);
    job.description = added.join(", ");
    job.edgeStyleSetId = store.user->firstOrDefaultEdgeStyleSet()->id;
    job.jobStatusId = *status;
    const Response<> created = jobs::create(store, job);
    if (!created)
        return created;
    return job;
}

} // namespace vardel
