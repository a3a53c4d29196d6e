#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

struct EdgeStyle;

// Gives what is tapped the edge style chosen on the page: the whole edge, or a single element.
class EdgeStyleReviseCommand final : public EdgeWorkCommand
{
public:
    EdgeStyleReviseCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    bool isReadyToExecute() const override { return !_changes.isEmpty(); }
    void executeCommand(bool) override;
    bool canUndoLastStep() const override { return false; }
    QuickAction createQuickAction() const override;
    void initializeWithAction(const QuickAction &action) override;
    QString quickActionDescription() const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kSetEdgeStyle; }
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    LogProperties parameters() const override;

private:
    ElementList elementsWith(const ElementPtr &tapped) const; // the tapped one first
    bool isRevised(Element &element) const;
    bool liesBelowTop(const Element &line) const;
    void reviseLabel(const ElementList &elements, const EdgeStyle &style);

    int _style = 0; // that it has given
};

} // namespace vardel
