#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

// Gives all elements of some edge styles other ones, on the page or in the whole job, as a dialog tells. Then
// single edges can be revised.
class EdgeStyleReplaceCommand final : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return drawing(); }
    void executeCommand(bool) override;
    void undo() override;
    void redo() override;

protected:
    LogProperties parameters() const override;

private:
    struct Restyled {
        QUuid page;
        ElementPtr element;
        int before, after;
    };

    void replace();
    void collect(QUuid page, const ElementList &elements);
    // Leaves alone what has got another style meanwhile.
    void restyle(int Restyled::*from, int Restyled::*to) const;

    EdgeStyleChoice _choice;
    std::vector<Restyled> _restyled;
};

} // namespace vardel
