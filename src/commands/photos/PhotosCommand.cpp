/*
 * Keeps the hint for browsing in step with the job: the number of photos, or the command's own
 * description while there are none.
 */
#include "commands/photos/PhotosCommand.h"

#include "core/TextOf.h"
#include "session/JobContext.h"

namespace vardel {

const CommandRow PhotosCommand::kRow = commandRow<PhotosCommand>(
    "PhotosCommand", CommandGroup::PhotoView, "photo_library", {}, nullptr, CommandEnd::None);

void PhotosCommand::updateInputRequirementAndHint()
{
    const auto count = jobContext()->photos.all().size();
    notifyHint(count ? textOf("PhotosCommand_Count").arg(count) : description(), 1);
}

} // namespace vardel
