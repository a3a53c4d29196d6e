#include "commands/photos/PhotosCommand.h"

namespace vardel {

const CommandRow PhotosCommand::kRow = commandRow<PhotosCommand>(
    "PhotosCommand", CommandGroup::PhotoView, "photo_library", {}, nullptr, CommandEnd::None);

} // namespace vardel
