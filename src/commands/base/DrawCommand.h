#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

// Base of the commands that make or change elements by a row of picks. One function tells what comes of the
// picks: those of the user when the command executes, and as a preview with the place under the pointer as
// the last one.
class DrawCommand : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;

    QString description() const override;
    void onPointerMove(Point point, std::chrono::milliseconds) override;
    void onPointerCancel() override { _preview.clear(); }
    void onPagePointClicked(Point point) override;
    bool isReadyToExecute() const override { return isComplete(_selectedElements); }
    void executeCommand(bool) override;
    bool canUndoLastStep() const override { return !_selectedElements.isEmpty(); }
    void undoLastStep() override;
    void preview(DisplayList &list) const override;

protected:
    using Input = DesignCommandInputTypes;

    void begin(); // for the constructors of commands

    virtual ElementTypes elementTypes() const { return filter::kSnapPoints; }
    virtual bool isSnapping() const { return true; }
    // Whether the preview shows a first point that lies on nothing.
    virtual bool showsFreePoint() const { return !isSnapping(); }
    virtual Input nextInput() const = 0;
    virtual QString nextHint() const { return description(); }

    virtual bool isComplete(const DesignElementList &picks) const = 0;
    virtual ElementList make(const DesignElementList &picks) const = 0; // of complete ones; may be none
    // Why the last of the picks will not do: the key of a text that says what to do instead, or "".
    virtual QString refusal(const DesignElementList &picks) const;

    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    LogProperties parameters() const override { return buildParameterList("element", _selectedElements); }

    void markWaysFromFirst(DesignCommandVisualAidType type, ElementPointType pointType);

    ElementList _preview;

private:
    void look(Point point, bool isMouseMove);
    void show(const DesignElementWrapper &pick);
    void take(const DesignElementWrapper &pick);
};

} // namespace vardel
