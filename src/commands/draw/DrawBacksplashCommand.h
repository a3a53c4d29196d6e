/*
 * Declares a command that works in one of two ways, with one tap on an edge or with two snap
 * points and a page point. The mode is read from the settings at each call, so steps, input and
 * visual aids follow it; _base and _side carry the outcome of either way to executeCommand.
 */
#pragma once

#include "commands/base/EdgeWorkCommand.h"
#include "core/Segment.h"

namespace vardel {

// The settings keep these as integers, Edge as 1, so their order matters.
enum class BacksplashMode { TwoPoint, Edge };

// The four lines of a backsplash, laid out beside an edge or beside the way between two points.
class DrawBacksplashCommand final : public EdgeWorkCommand
{
public:
    using EdgeWorkCommand::EdgeWorkCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return isEdgeMode() ? 1 : 3; }
    // Asks for the points and not for picks, because edge mode makes none.
    bool isReadyToExecute() const override { return allValid(_base.a, _base.b, _side); }
    void executeCommand(bool shouldContinue) override;
    QString quickActionDescription() const override;

protected:
    bool wantsStone() const override { return isEdgeMode(); }
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return !isEdgeMode() && _selectedElements.size() == 2; }
    void updateVisualAidInfo() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    bool isEdgeMode() const;
    bool mayCarrySplash(const Element &line) const;
    bool isStone(Point point) const;
    Segment wholeEdgeOf(const ElementPtr &line) const; // missing when it is on none
    Point sideOf(const Segment &base, const HitResult &hit, Point tapped) const;
    // Needs two picks.
    Segment pickedWay() const { return {_selectedElements[0].point, _selectedElements[1].point}; }
    ElementList pieceBeside(const Segment &base, Point side) const;
    void showPreview(const Segment &base, Point side);
    void build(const Segment &base, Point side);

    // Set by build. _side only tells on which side of _base the piece lies, not how far away.
    Segment _base;
    Point _side;
};

} // namespace vardel
