#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/LayoutCommand.h"
#include "shapes/SlabLayoutConfiguration.h"

namespace vardel {

// Base of the commands that lay pieces out on a worker. It gets copies, and what it makes of them replaces
// the layout only if no slab or piece has changed meanwhile. Until then, Undo ends the work and nothing else.
class PlacingCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return true; }
    bool canUndoLastStep() const override { return _isWorking; }
    void undoLastStep() override;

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
    void begin(Work &work); // with the layout as it is
    bool finish(Work &work); // false: it has changed, and the user was told so

private:
    bool _isWorking = false;
};

} // namespace vardel
