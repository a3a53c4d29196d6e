#pragma once

#include "commands/base/EdgeWorkCommand.h"
#include "core/Segment.h"

namespace vardel {

// Base of the labels that pin a length to the page: along what they measure, on the side of the last tap and
// as far away as that, or at a set distance.
class LengthLabelCommand : public EdgeWorkCommand
{
public:
    bool isReadyToExecute() const override { return _side.isValid(); }
    void executeCommand(bool) override;
    void onPointerMove(Point point, std::chrono::milliseconds time) override;
    void onPointerCancel() override;
    void preview(DisplayList &list) const override;

protected:
    // apartMode: the setting for a set distance.
    LengthLabelCommand(
        SessionContext &session, const CommandRow &row, DesignCommandInputTypes pickInput,
        const char *apartMode);

    virtual Segment measured() const = 0; // missing until enough was picked
    virtual int sideStep() const = 0; // the step that asks for the side
    virtual Segment placed(Segment length, Point side) const;
    bool isSetApart() const { return getSetting<bool>(_apartMode); }
    void placeToward(Point side);

    void onPagePointSelected(Point point, const HitRequest &request) override;
    void forgetPicks() override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return measured().a.isValid(); }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override { return buildParameterList("element", _selectedElements); }

    Segment _hovered; // what a tap would measure

private:
    const DesignCommandInputTypes _pickInput;
    const char *const _apartMode;
    Point _pointer, _side;
};

} // namespace vardel
