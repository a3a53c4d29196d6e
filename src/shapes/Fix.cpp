/*
 * Passes each repair to whoever listens on this thread, then writes it to the log. theListener
 * points to the newest FixListener, and each one remembers the one before it, so they must be
 * destroyed in reverse order and on the thread that made them.
 */
#include "shapes/Fix.h"

#include "core/Logger.h"
#include "model/elements/Element.h"

namespace vardel {

// Indexed by AutoFixReason, so the order must be that of the enum; the assertion below notices
// only a different number of entries.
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
static_assert(std::size(kReasons) == int(AutoFixReason::UnsupportedElementTestedForIsEnclosed) + 1);

static thread_local const FixListener *theListener = nullptr;

FixListener::FixListener(std::function<void(const Fix &)> hear)
    : _hear(std::move(hear))
    , _before(std::exchange(theListener, this))
{
}

FixListener::~FixListener()
{
    theListener = _before;
}

void publishFix(Fix fix, std::initializer_list<const Element *> about)
{
    // The ends are added to the points that the caller gave; invalid ones are left out.
    for (const Element *element : about) {
        fix.elements << element->uuid;
        for (const Point end : {element->start(), element->end()})
            if (end.isValid())
                fix.points.push_back(end);
    }
    // Only the newest listener hears of it; those before it are not told.
    if (theListener)
        theListener->_hear(fix);
    if (Logger::instance().writes(LoggerLevel::Info))
        logInfo(
            "Service.Layout.Shape",
            QStringList{
                fix.title, fix.description, kReasons[int(fix.reason)],
                fix.drawing.toString(QUuid::WithoutBraces), fix.callingFunction}
                .join(", "));
}

} // namespace vardel
