#pragma once

#include "core/Point.h"

#include <QList>
#include <QString>
#include <QUuid>
#include <functional>
#include <optional>

namespace vardel {

class Element;

enum class AutoFixReason {
    NoReasonGiven,
    DuplicateUuid,
    ElementIsAPoint,
    ElementIsInvalid,
    RepairTextToDefaultTextStyle,
    ReplaceSingleArcCircleByEllipse,
    OverlappingNonSeamElement,
    OverlappingWithSeamElement,
    OverlaidElement,
    OverlaidWithSeamElement,
    DuplicateLineOrArcElement,
    SeamUsedAsOutlineElement,
    ConvertEllipseToDrillHole,
    RemoveBisectedDrillHole,
    ConvertDropInToSeam,
    UndershootingSeam,
    OvershootingSeam,
    SetupDiagramWithinDropIn,
    TextWithinDropIn,
    DimensionOutlineGap,
    GeometryOutlineGapRequiringFillet,
    RecursivelyDefinedDropIn,
    UnsupportedElementTestedForIsEnclosed
};

// A small defect of a drawing that was repaired without asking.
struct Fix {
    QString title, description;
    AutoFixReason reason = AutoFixReason::NoReasonGiven;
    QUuid drawing = {};
    const char *callingFunction = "";
    std::optional<double> distance = {}; // centimetres, where the description names them
    QList<QUuid> elements = {}; // that were repaired, with the page's identities
    Points points = {}; // where
};

// Told to the listener of this thread, then logged. The elements name themselves and their ends.
void publishFix(Fix fix, std::initializer_list<const Element *> about = {});

// Hears of the repairs that its thread makes while it lives, so that builds side by side keep theirs apart.
class FixListener
{
public:
    explicit FixListener(std::function<void(const Fix &)> hear);
    ~FixListener();
    FixListener(const FixListener &) = delete;
    FixListener &operator=(const FixListener &) = delete;

private:
    friend void publishFix(Fix fix, std::initializer_list<const Element *> about);
    const std::function<void(const Fix &)> _hear;
    const FixListener *const _before; // hears again afterwards
};

} // namespace vardel
