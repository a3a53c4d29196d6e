#pragma once

#include "commands/base/PlacingCommand.h"

namespace vardel {

struct Store;

// Turns pages that the user chooses into pieces, in place of those that they gave before, and lays them out
// on slabs of a product. The pieces of deleted pages go.
class NestingCommand : public PlacingCommand
{
public:
    using PlacingCommand::PlacingCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void executeCommand(bool shouldContinue) override;

protected:
    LogProperties parameters() const override { return _layoutParams; }

private:
    struct Nesting;
    static void buildShapes(std::shared_ptr<Nesting> nesting, const DrawingEntity *page);
    static void layOut(std::shared_ptr<Nesting> nesting, Store store, QUuid job);
    QCoro::Task<> nest();
    void report(const Nesting &nesting);

    LogProperties _layoutParams;
};

} // namespace vardel
