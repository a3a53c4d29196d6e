#pragma once

#include <QCoroTask>
#include <memory>
#include <vector>

namespace vardel {

class DrawingEntity;
struct LoadedJob;
class SessionContext;

// Pages that could not be stored, such as on a full disk. A file made of the job holds them as they are.
using UnstoredPages = std::vector<std::shared_ptr<const DrawingEntity>>;

QCoro::Task<UnstoredPages> unstoredPages(std::weak_ptr<SessionContext> open); // once all others are stored
void putInto(LoadedJob &job, const UnstoredPages &pages);

} // namespace vardel
