/*
 * Stores which drawing a photo is assigned to and its mark-ups, and gives the text keys for the
 * ways to group and sort photos.
 */
#include "model/entities/PhotoEntity.h"

#include "model/FieldArchive.h"

namespace vardel {

const char *textKey(GroupPhotosBy grouping)
{
    static constexpr const char *keys[] = {"GroupPhotosBy_Name", "GroupPhotosBy_AssignedPage"};
    static_assert(std::size(keys) == int(GroupPhotosBy::AssignedPage) + 1);
    return keys[int(grouping)];
}

const char *textKey(SortPhotosBy order)
{
    static constexpr const char *keys[]
        = {"SortPhotosBy_Ascending",
           "SortPhotosBy_Descending",
           "SortPhotosBy_DateCreatedAscending",
           "SortPhotosBy_DateCreatedDescending",
           "SortPhotosBy_LastModifiedCreatedAscending",
           "SortPhotosBy_LastModifiedCreatedDescending"};
    // Checks only the count; the order must follow the enum by hand. LastModifiedAscending is 4
    // and so takes the fifth key.
    static_assert(std::size(keys) == int(SortPhotosBy::LastModifiedDescending) + 1);
    return keys[int(order)];
}

PhotoEntity::PhotoEntity(const QString &name)
    : TypedEntity(EntityType::Photo)
{
    this->name = name;
}

void PhotoEntity::fields(FieldArchive &ar)
{
    ar("assignedDrawing", assignedDrawing);
    ar("serializableMarkUps", markUps);
    // An entry stored without a type was read as type Unknown; the others keep their drawing
    // order.
    if (ar.isReading())
        std::erase_if(markUps, [](const MarkUp &m) { return m.type() == MarkUpType::Unknown; });
}

} // namespace vardel
