#pragma once

#include "commands/base/OffsetCommand.h"

namespace vardel {

// Offsets a whole edge, from corner to corner.
class OffsetEdgeCommand final : public OffsetCommand
{
public:
    OffsetEdgeCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    // Moves elements that lie in a row, and joins them again. Arcs for which there is no room are marked
    // deleted and answered. Without a point arcs grow by the distance.
    static ElementList offsetEdge(const ElementList &elements, Point toward, float distance);

    QString quickActionDescription() const override;

protected:
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void pick(const HitResult &hit) override;
    bool offsetElements(const ElementList &elements, Point toward, float distance) override;
    void updateVisualAidInfo() override;
};

} // namespace vardel
