#include "shapes/Fix.h"

#include "core/Logger.h"

#include <mutex>
#include <vector>

namespace vardel {

static constexpr const char *kReasons[]
    = {"NoReasonGiven",
       "DuplicateUuid",
       "ElementIsAPoint",
       "ElementIsInvalid",
       "RepairTextToDefaultTextStyle",
       "ReplaceSingleArcCircleByEllipse",
       "OverlappingNonSeamElement",
       "OverlappingWithSeamElement",
       "OverlaidElement",
       "OverlaidWithSeamElement",
       "DuplicateLineOrArcElement",
       "SeamUsedAsOutlineElement",
       "ConvertEllipseToDrillHole",
       "RemoveBisectedDrillHole",
       "ConvertDropInToSeam",
       "UndershootingSeam",
       "OvershootingSeam",
       "SetupDiagramWithinDropIn",
       "TextWithinDropIn",
       "DimensionOutlineGap",
       "GeometryOutlineGapRequiringFillet",
       "RecursivelyDefinedDropIn",
       "UnsupportedElementTestedForIsEnclosed"};

static std::mutex &mutex()
{
    static std::mutex mutex;
    return mutex;
}

static std::vector<const FixListener *> &listeners()
{
    static std::vector<const FixListener *> listeners;
    return listeners;
}

FixListener::FixListener(std::function<void(const Fix &)> hear)
    : _hear(std::move(hear))
{
    const std::lock_guard lock(mutex());
    listeners().push_back(this);
}

FixListener::~FixListener()
{
    const std::lock_guard lock(mutex());
    std::erase(listeners(), this);
}

void publishFix(const Fix &fix)
{
    {
        // Held while they hear it, so that none dies meanwhile.
        const std::lock_guard lock(mutex());
        for (const FixListener *listener : listeners())
            listener->_hear(fix);
    }
    if (Logger::instance().writes(LoggerLevel::Info))
        logInfo(
            "Service.Layout.Shape",
            QStringList{
                fix.title, fix.description, kReasons[int(fix.reason)],
                fix.drawing.toString(QUuid::WithoutBraces), fix.callingFunction}
                .join(", "));
}

} // namespace vardel
