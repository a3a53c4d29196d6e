#pragma once

#include <QString>
#include <QUuid>
#include <functional>
#include <optional>

namespace vardel {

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
};

// Told to every listener, then logged.
void publishFix(const Fix &fix);

// Hears of all repairs while it lives, also of those made for other drawings on other threads.
class FixListener
{
public:
    explicit FixListener(std::function<void(const Fix &)> hear); // called on the thread that repairs
    ~FixListener();
    FixListener(const FixListener &) = delete;
    FixListener &operator=(const FixListener &) = delete;

private:
    friend void publishFix(const Fix &fix);
    const std::function<void(const Fix &)> _hear;
};

} // namespace vardel
