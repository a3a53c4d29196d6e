#pragma once

#include "model/entities/MarkUp.h"
#include "model/entities/TypedEntity.h"

#include <vector>

namespace vardel {

enum class GroupPhotosBy : int { Name, AssignedPage };
enum class SortPhotosBy : int {
    Ascending,
    Descending,
    DateCreatedAscending,
    DateCreatedDescending,
    LastModifiedAscending,
    LastModifiedDescending
};
const char *textKey(GroupPhotosBy grouping);
const char *textKey(SortPhotosBy order);

// A photo of a job. Its images are assets below it, what was drawn on it are the mark-ups.
class PhotoEntity : public TypedEntity
{
public:
    explicit PhotoEntity(const QString &name = {});

    QUuid assignedDrawing; // null: it belongs to the job only
    QString assignedDrawingName; // for display, not stored
    std::vector<MarkUp> markUps; // in drawing order

protected:
    void fields(FieldArchive &ar) override;
};

} // namespace vardel
