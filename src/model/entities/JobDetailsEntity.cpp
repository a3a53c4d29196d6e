/*
 * Carries the sections of a job's details, which may each be absent, and finds the entries of a
 * category by name.
 */
#include "model/entities/JobDetailsEntity.h"

#include "model/FieldArchive.h"

#include <nlohmann/json.hpp>

namespace vardel {

JobDetailsEntity::JobDetailsEntity()
    : TypedEntity(EntityType::JobDetail, BaseKeys::Capital)
{
}

namespace {

template <class T> void carry(FieldArchive &ar, const char *key, std::optional<T> &value)
{
    // An absent key clears what the member held before; a present one needs an empty T for the
    // archive to fill.
    if (ar.isReading())
        value = ar.has(key) ? std::optional(T()) : std::nullopt;
    if (value)
        ar(key, *value);
    else
        ar.derived(key, Json());
}

} // namespace

void JobDetailsEntity::fields(FieldArchive &ar)
{
    carry(ar, "account", account);
    carry(ar, "customer", customer);
    carry(ar, "jobInfo", jobInfo);
    carry(ar, "checklist", checklist);
    carry(ar, "categories", categories);
    // The other absent sections stay in the output as null; this key is taken out again.
    if (!categories)
        ar.omit("categories");
    ar("formatVersion", formatVersion);
}

const std::vector<Category> &JobDetailsEntity::entries(const QString &category) const
{
    // Static, so that the returned reference stays valid when nothing matches.
    static const std::vector<Category> none;
    if (categories)
        for (const auto &[name, entries] : *categories)
            if (name == category)
                return entries;
    return none;
}

} // namespace vardel
