#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/LayoutCommand.h"
#include "shapes/SlabLayoutConfiguration.h"

namespace vardel {

// Base of the commands that lay pieces out on a worker. It gets copies, and what it makes of them replaces
// the layout only if that has not changed meanwhile.
class LayOutCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return true; }

protected:
    struct Work {
        LayoutEntity layout;
        std::vector<DrawingEntity> pages; // of the job: only their ids, where their content is not needed
        std::shared_ptr<const EdgeStyleSetEntity> styles;
        SlabLayoutConfiguration configuration;
        std::weak_ptr<LayoutContext> context;
        quint64 layoutChanges = 0;
        QStringList failedProducts = {}; // whose pieces stay as they lie
    };
    void begin(Work &work) const; // with the layout as it is
    bool finish(Work &work); // false: another layout is shown now, or it has changed
};

} // namespace vardel
