/*
 * Makes file names from jobs and pages: first forbidden characters are replaced, then the result
 * is shortened to a number of UTF-8 bytes.
 */
#include "exchange/ExportNames.h"

#include "model/entities/DrawingEntity.h"
#include "model/entities/JobEntity.h"

#include <QRegularExpression>

namespace vardel {

namespace {

constexpr int kMaxJobNameLength = 50;
constexpr int kMaxBytes = 200; // file systems take 255, and suffixes follow

// The beginning of a name that leaves room for its end.
QString cut(QString name, const QString &end)
{
    // Counts bytes but removes characters, and both halves of a surrogate pair at once. With the
    // end "(P3)", 250 ASCII letters shrink to 196. The end has to fit into the limit by itself.
    while (name.toUtf8().size() + end.toUtf8().size() > kMaxBytes)
        name.chop(name.size() > 1 && name.back().isLowSurrogate() ? 2 : 1);
    return name + end;
}

} // namespace

QString cleanFileName(const QString &name)
{
    static const QRegularExpression forbidden(R"(([\x00-\x1f"<>|:*?\\/]*\.+$)|([\x00-\x1f"<>|:*?\\/]+))");
    static const QRegularExpression device(
        R"(^(CON|PRN|AUX|NUL|COM\d|LPT\d)(?=\.|$))", QRegularExpression::CaseInsensitiveOption);
    QString clean = name;
    // A run of forbidden characters becomes one underscore: "a/:b" gives "a_b". Blanks go before
    // the device check, since "CO N" turns into "CON" only then, and so into "CON_".
    return clean.replace(forbidden, "_").remove(' ').replace(device, "\\1_");
}

QString jobFileName(const JobEntity &job, int format)
{
    const QString reference = cleanFileName(job.reference);
    const QString name = cleanFileName(job.name).left(kMaxJobNameLength);
    // A job without a name goes by its reference whatever the format. Reference "17" and name "Big
    // Kitchen" give "Job_17", "BigKitchen" or "17_BigKitchen".
    switch (name.isEmpty() ? 0 : format) {
    case 0:
        return cut("Job_" + reference, {});
    case 1:
        return cut(name, {});
    default:
        return cut(reference.isEmpty() ? name : reference + '_' + name, {});
    }
}

QString pageFileName(const DrawingEntity &page)
{
    static const QRegularExpression number(R"(\(P\d+\)$)");
    const QString name = cleanFileName(page.displayName());
    // The number is set aside so that only the text before it is shortened. Without a match it is
    // empty.
    const QString end = number.match(name).captured();
    return cut(name.chopped(end.size()), end);
}

} // namespace vardel
