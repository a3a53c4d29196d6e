/*
 * Keeps one tally per entity type in a plain vector and turns the tallies into JSON. Counting and
 * merging both go through operator[], which appends a type that is missing, so types stay in the
 * order in which they were first asked for.
 */
#include "cloud/SyncStatistics.h"

#include "core/JsonText.h"

#include <nlohmann/json.hpp>

namespace vardel {

SyncCounts::SyncCounts(const std::vector<EntityType> &types)
{
    // The lookup alone creates the entry, with zeros.
    for (EntityType type : types)
        (*this)[type];
}

SyncCounts::Counts &SyncCounts::operator[](EntityType type)
{
    const auto known
        = std::find_if(_counts.begin(), _counts.end(), [type](auto &counts) { return counts.type == type; });
    // The reference lasts only until the next unknown type is looked up, since emplace_back may
    // move the elements.
    return known != _counts.end() ? *known : _counts.emplace_back(Counts{type});
}

void SyncCounts::add(const SyncCounts &other)
{
    for (const Counts &counts : other._counts) {
        Counts &own = (*this)[counts.type];
        own.uploads += counts.uploads;
        own.downloads += counts.downloads;
        own.conflicts += counts.conflicts;
    }
}

bool SyncCounts::anyUpdates() const
{
    return std::any_of(_counts.begin(), _counts.end(), [](const Counts &counts) {
        return counts.uploads || counts.downloads || counts.conflicts;
    });
}

Json SyncCounts::summarize() const
{
    Json list = Json::array();
    // Types with nothing but zeros are listed too.
    for (const Counts &counts : _counts)
        list.push_back(
            {{"entityTypeId", int(counts.type)},
             {"uploaded", counts.uploads},
             {"downloaded", counts.downloads},
             {"conflicts", counts.conflicts}});
    return list;
}

Json SyncStatistics::summarize() const
{
    return {
        {"rootId", jsonOf(rootEntityId)},
        {"daysToSync", daysToSync},
        {"lastTimeSynced", jsonOf(isoFromTicks(lastTimeSynced))},
        {"syncTypes", counts.summarize()},
        {"syncDurationSec", durationSec}};
}

} // namespace vardel
