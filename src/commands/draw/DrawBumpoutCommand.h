/*
 * Takes three picks in turn: two points that mark the stretch of edge to replace and a third that
 * tells the side. Visual aids belong to the state with two picks, and the command is ready with
 * exactly three, so code that adds or drops a pick moves it between these states.
 */
#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

// An arc in place of the edge between two points, out to the side of a third.
class DrawBumpoutCommand final : public EdgeWorkCommand
{
public:
    DrawBumpoutCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    bool isReadyToExecute() const override { return _selectedElements.size() == 3; }
    void executeCommand(bool shouldContinue) override;
    QString quickActionDescription() const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kLineOrArc; }
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    // With two picks the stretch is fixed and the side is still open; that is the one moment an
    // aid for the side makes sense.
    bool canShowVisualAids() const override { return _selectedElements.size() == 2; }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    ElementPtr arcToward(Point side) const; // null when there is none
    bool areOnOneEdge(DesignElementWrapper &first, DesignElementWrapper &second) const;
    void cutOut(const ElementPtr &line, Point p1, Point p2);
    void cutBack(const ElementPtr &line, Point point, Point otherPoint);
    void removeBetween(const ElementPtr &first, const ElementPtr &second, Point p1, Point p2);
};

} // namespace vardel
