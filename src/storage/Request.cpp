/*
 * Turns argument checks into one answer. Each check gives a sentence about its fault or a null
 * string, and checkRequest logs the request, drops the empty ones and joins the rest, so that the
 * caller learns of several faults at once.
 */
#include "storage/Request.h"

#include "core/Logger.h"
#include "model/entities/JobEntity.h"

#include <QStringList>

namespace vardel {

namespace {
constexpr const char *kCategory = "Service.Request";
}

Response<> checkRequest(const char *name, std::initializer_list<QString> faults)
{
    logInfo(kCategory, QLatin1String(name));
    QStringList found(faults);
    // An empty string equals a null one in Qt, so both count as no fault.
    found.removeAll(QString());
    if (found.isEmpty())
        return {};
    const QString message = found.join(QLatin1Char(' '));
    logError(kCategory, QLatin1String(name) + QStringLiteral(": ") + message);
    return {RequestResult::Invalid, message};
}

QString notEmpty(const char *property, QUuid value)
{
    return value.isNull() ? QStringLiteral("'%1' must not be empty.").arg(QLatin1String(property))
                          : QString();
}

QString notEmpty(const char *property, const QString &value)
{
    // Borrows the wording of the QUuid overload by passing a null id.
    return value.trimmed().isEmpty() ? notEmpty(property, QUuid()) : QString();
}

QString ofType(const char *property, const Entity &entity, EntityType type)
{
    return entity.typeId == type
        ? QString()
        : QStringLiteral("'%1.TypeId' must be equal to '%2'.").arg(QLatin1String(property)).arg(int(type));
}

QString validJob(const JobEntity &job)
{
    const QString fault = ofType("Job", job, EntityType::Job);
    // Only the first fault is told: the set's id matters only for a real job.
    return fault.isEmpty() ? notEmpty("Job.EdgeStyleSetId", job.edgeStyleSetId) : fault;
}

} // namespace vardel
