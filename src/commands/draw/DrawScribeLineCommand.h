#pragma once

#include "commands/base/EdgeWorkCommand.h"
#include "core/Segment.h"
#include "model/edges/LineEdge.h"

namespace vardel {

enum class ScribeLineMode { StraightLineOffset, ScribeTipsLineSegment, ScribeTipsEdge };

// Lines that stand off an uneven edge, so that the piece can be fitted to its wall: one straight line through
// the edge's high point, or the edge itself moved inward between two tips that stay.
class DrawScribeLineCommand final : public EdgeWorkCommand
{
public:
    DrawScribeLineCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override;
    bool enableDoneButton() const override { return isStraight() && isReadyToExecute(); }
    void done() override;
    void undoLastStep() override;
    void onPointerCancel() override;
    bool isReadyToExecute() const override;
    void executeCommand(bool shouldContinue) override;
    QString quickActionDescription() const override;

protected:
    bool wantsStone() const override { return true; }
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onElementPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return _tips.size() == 2 || lacksSide(_picks); }
    void updateVisualAidInfo() override;
    void onSettingSet(const QString &) override { forgetPicks(); }
    void forgetPicks() override;
    LogProperties parameters() const override;

private:
    struct Pick {
        ElementList lines; // of the page, in a row
        LineEdge edge = {}; // that they lie on; not of a single line
        Point inside = {}, high = {}; // of a straight one: beside it, and the farthest point in
    };
    struct Tip {
        ElementPtr line;
        Point point;
        ElementPointType type;
    };
    struct Line { // a new one, which belongs where its neighbour does
        ElementPtr neighbour;
        std::shared_ptr<LineElement> line;
    };
    using Lines = std::vector<Line>;
    struct Run { // what lies between two corners
        ElementList lines;
        std::vector<Segment> path;
        double from = 0, to = 0; // the distances along it at which the scribing begins and ends
    };

    bool isStraight() const { return _mode == ScribeLineMode::StraightLineOffset; }
    const char *lengthFault() const; // null: there is none
    bool areLengthsValid() const;
    bool isPicked(const Element &line) const;
    bool isOneRun() const { return _picks.size() == 1; }
    size_t sidesWanted() const { return isOneRun() ? 1 : 2; }
    LineEdge extendedEdgeOf(const Element &line) const; // invalid when it is on none
    bool isOnLine(Point point) const;
    void showPicks();
    void showLines(const Lines &lines); // as a preview

    void pickStraightEdge(const Element &line);
    // Adds the edge of the line. Answers null, or why it cannot be scribed together with these.
    const char *addEdge(std::vector<Pick> &picks, const Element &line, const LineEdge &edge) const;
    const char *findHighPoint(Pick &pick) const; // toward its inside; null, or why that does not fit
    // Whether the user has yet to show the side of a wall. All others follow it.
    bool lacksSide(const std::vector<Pick> &picks) const
    {
        return isStraight() && !picks.empty() && !picks.front().inside.isValid();
    }
    static std::vector<Pick> inARow(const std::vector<Pick> &picks);
    Lines straightLines(const std::vector<Pick> &picks) const;
    void addStraightLines();
    std::shared_ptr<LineElement> cutTaper(LineElement &line, bool isAtStart, Point corner) const;
    bool meetsOther(const LineElement &line, Point near, Point far, const LineEdge &edge) const;

    bool pickTipAtCorner(const HitResult &hit, const HitRequest &request);
    void pickLine(const ElementPtr &line);
    ElementList linesBetween(const Element &last, const ElementPtr &line) const;
    void findSides();
    std::vector<Run> runsBetweenTips() const;
    bool areLongEnough(const std::vector<Run> &runs) const;
    Lines tipLines(const Points &sides) const;
    void addTipLines();

    ScribeLineMode _mode;
    std::vector<Pick> _picks;
    std::vector<Tip> _tips;
    Points _sides; // toward which the first and the last run move
};

} // namespace vardel
