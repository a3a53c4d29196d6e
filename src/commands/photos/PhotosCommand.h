#pragma once

#include "commands/base/PhotoCommand.h"

namespace vardel {

// Browsing: what the photos page does while nothing else runs.
class PhotosCommand : public PhotoCommand
{
public:
    using PhotoCommand::PhotoCommand;
    static const CommandRow kRow;

    PhotoList selectedPhotos; // kept up to date by the page

protected:
    void updateInputRequirementAndHint() override; // how many photos there are
};

} // namespace vardel
