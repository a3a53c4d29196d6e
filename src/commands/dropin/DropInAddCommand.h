#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

class DropInElement;
class DropinEntity;
struct Store;
class Units;

// Places a stored drop-in, such as a sink, at a distance from an edge or point.
class DropInAddCommand : public TemplatingCommand
{
public:
    DropInAddCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void use(std::shared_ptr<const DropinEntity> dropIn); // one that is not stored

    int maxSteps() const override { return startsAtReferencePoint() ? 3 : 2; }
    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override { look(point, true); }
    void onPointerCancel() override { clearHighlightedElements(); }
    void onPagePointClicked(Point point) override { look(point, false); }
    bool isReadyToExecute() const override { return _dropIn && _selectedElements.size() == maxSteps(); }
    void executeCommand(bool shouldContinue) override;
    bool canUndoLastStep() const override { return !_selectedElements.isEmpty(); }
    void undoLastStep() override;
    ElementPtr previewElement() const override; // the chosen drop-in by itself

    QuickAction createQuickAction() const override; // without a command while no stored drop-in is known
    QString quickActionDescription() const override;
    // For a new user; empty when the drop-in for it is not stored. Reads the database: for a worker.
    static std::vector<QuickAction> defaultQuickActions(const Store &store, const Units &units);

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return _selectedElements.size() == maxSteps() - 1; }
    void updateVisualAidInfo() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override { return buildParameterList("element", _selectedElements); }

private:
    QUuid chosen() const; // null: none that is stored
    bool hasDropIn() const { return _dropIn || !chosen().isNull(); }
    void choose(); // asks for one
    void load();
    void look(Point point, bool isMouseMove);
    bool startsAtReferencePoint() const;
    std::shared_ptr<LineElement> alignmentLine() const; // null when nothing gives a direction
    std::shared_ptr<DropInElement> placeDropIn(Point side) const;
    void commit(const std::vector<std::shared_ptr<DropInElement>> &replaced);

    std::shared_ptr<const DropinEntity> _dropIn; // null until it was read
};

} // namespace vardel
