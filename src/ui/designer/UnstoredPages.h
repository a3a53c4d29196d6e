#pragma once

#include <QCoroTask>
#include <QPointer>
#include <memory>
#include <vector>

namespace vardel {

class DesignerPageModel;
class DrawingEntity;
class LayoutEntity;
struct LoadedJob;

// Pages that could not be stored, such as on a full disk. A file made of the job holds them as they are.
using UnstoredPages = std::vector<std::shared_ptr<const DrawingEntity>>;

QCoro::Task<UnstoredPages> unstoredPages(QPointer<DesignerPageModel> page); // once all others are stored
void putInto(LoadedJob &job, const UnstoredPages &pages);
void putInto(LoadedJob &job, const LayoutEntity &layout); // as it is shown, in place of the stored one

} // namespace vardel
