/*
 * Declares the command that labels the length of an edge and serves as base for the one that
 * labels a single line. A derived class changes what can be picked and how it is measured, while
 * the steps, the settings and the stored length stay here.
 */
#pragma once

#include "commands/base/LengthLabelCommand.h"

namespace vardel {

struct MeasuredEdge;

// Pins the length of a whole edge to the page, from corner to corner.
class LabelEdgeMeasurementCommand : public LengthLabelCommand
{
public:
    LabelEdgeMeasurementCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    QString description() const override;
    // Set apart, the tap on the edge places the label too, so no second tap is needed.
    int maxSteps() const override { return isSetApart() ? 1 : 2; }
    void initializeWithAction(const QuickAction &action) override;
    QString quickActionDescription() const override;
    void undoLastStep() override;

protected:
    virtual MeasuredEdge measure(const ElementPtr &element, Point at) const;

    ElementTypes pickedTypes() const override { return filter::kLineEdge; }
    Segment measured() const override { return _length; }
    int sideStep() const override { return 2; }
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void onSettingSet(const QString &key) override;
    void forgetPicks() override;

private:
    bool hasOffset() const;

    // Fixed for the life of the command.
    const bool _measuresEdge; // else a single line
    // Reset by forgetPicks.
    Segment _length;
};

} // namespace vardel
