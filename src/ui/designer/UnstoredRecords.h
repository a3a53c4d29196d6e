#pragma once

#include <QCoroTask>
#include <memory>
#include <vector>

namespace vardel {

class DrawingEntity;
class JobEntity;
class LayoutEntity;
class SessionContext;
struct LoadedJob;

// What could not be stored, such as on a full disk. A file made of the job holds it as it is.
struct UnstoredRecords {
    UnstoredRecords() = default;

    void putInto(LoadedJob &job) const;

    std::shared_ptr<const JobEntity> job; // null: it is stored
    std::vector<std::shared_ptr<const DrawingEntity>> pages;
    std::vector<std::shared_ptr<const LayoutEntity>> layouts;
};

QCoro::Task<UnstoredRecords> unstoredRecords(
    std::weak_ptr<SessionContext> session); // once all else is stored

} // namespace vardel
