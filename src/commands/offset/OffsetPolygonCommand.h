#pragma once

#include "adornments/Adornments.h"
#include "commands/base/OffsetCommand.h"

namespace vardel {

// Offsets a closed outline all round, to the inside or the outside, or an ellipse.
class OffsetPolygonCommand final : public OffsetCommand
{
public:
    OffsetPolygonCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void executeCommand(bool shouldContinue) override;
    QString quickActionDescription() const override;

protected:
    void pick(const HitResult &hit) override;
    bool offsetElements(const ElementList &elements, Point toward, float distance) override;
    void tellNoRoom() override;

private:
    void pickOutline(const HitResult &hit);
    void showOnPage(const char *error, const ElementList &badElements, const Points &locations);

    PolygonPtr _polygon; // null for an ellipse
    std::vector<std::size_t> _openings; // sizes of those at its edges, whose sides were picked after its own
    Points _vanished; // where elements were for which there was no room
};

} // namespace vardel
