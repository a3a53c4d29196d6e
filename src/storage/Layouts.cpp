#include "storage/Layouts.h"

#include "storage/Entities.h"
#include "storage/Request.h"

namespace vardel::layouts {

Response<std::vector<Entity>> query(const Store &store, QUuid jobId, const QList<EntityStatus> &statuses)
{
    if (const auto valid = checkRequest("Layout.Query", {notEmpty("JobId", jobId)}); !valid)
        return valid;
    return entities::list<Entity>(
        store,
        {.parentId = jobId,
         .types = {EntityType::Layout},
         .statuses = statuses,
         .order = "order by updated_at desc"});
}

} // namespace vardel::layouts
