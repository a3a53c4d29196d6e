/*
 * Registers the command for importing photos, with its group and icon.
 */
#include "commands/photos/ImportPhotosCommand.h"

namespace vardel {

const CommandRow ImportPhotosCommand::kRow
    = commandRow<ImportPhotosCommand>("ImportPhotosCommand", CommandGroup::PhotoView, "add_photo_alternate");

} // namespace vardel
