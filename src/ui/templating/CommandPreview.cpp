/*
 * Paints a small picture of what the current command would place and repaints it when the command,
 * its parameters, the edge style or the general settings change. setSession has to come first,
 * since the other steps read the session. turn paints nothing itself: it changes the angle of the
 * command and leaves the picture to the next update.
 */
#include "ui/templating/CommandPreview.h"

#include "model/elements/Element.h"
#include "render/DrawingDisplay.h"
#include "render/Thumbnail.h"
#include "session/DesignCommand.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"

#include <numbers>

namespace vardel {

static const char kAngle[] = "angle";

void CommandPreview::setSession(const std::shared_ptr<SessionContext> &session)
{
    _session = session;
    connect(&session->events, &SessionEvents::commandStarted, this, &CommandPreview::update);
    connect(&session->events, &SessionEvents::edgeStyleActivated, this, &CommandPreview::update);
    connect(&session->events, &SessionEvents::commandParameterChanged, this, &CommandPreview::update);
    connect(&session->settings.general, &SettingsGroup::changed, this, &CommandPreview::update); // the theme
    connect(&session->settings.designerTemplate, &SettingsGroup::changed, this, [this](const QString &key) {
        if (key == "edgeStyleId")
            update();
    });
    update();
}

void CommandPreview::update()
{
    const auto command = _session->commands.current();
    const ElementPtr element = command ? command->previewElement() : nullptr;
    // With nothing to show and nothing shown there is no signal. A picture that is still up has to
    // be cleared, though.
    if (!element && !isShown())
        return;
    _picture = {};
    if (element) {
        const float angle = command->getSetting<float>(kAngle);
        element->rotate({0, 0}, angle);
        // The bounding box is read below, so the geometry is finished after the turn.
        element->finalizeGeometry();
        // Two decimals hide the error of the float: an eighth would otherwise read 45.000001.
        _degrees = std::round(angle * 180 / std::numbers::pi * 100) / 100;
        const auto list = std::make_shared<DisplayList>();
        addElement(*list, *element, DrawingStyle::Normal);
        if (element->type() != ElementType::Text)
            list->markers.push_back({{0, 0}, DisplayList::Mark::Origin, DrawingStyle::Normal, {}});
        // The longer side decides, because a level line has a box without height. An empty box
        // leaves no picture.
        if (const Rect &box = element->boundingBox(); std::max(box.width(), box.height()) > 0)
            _picture = paintThumbnail(
                list, box, _session->job->edgeStyleSet, _session->settings.general.get<bool>("themeMode"));
    }
    emit changed();
}

void CommandPreview::turn()
{
    constexpr double kEighth = std::numbers::pi / 4;
    const auto command = _session->commands.current();
    if (!command)
        return;
    // Rounds to an eighth after adding one: 50 degrees plus 45 is 95, nearest to 2 eighths, so 90.
    // From 315 it comes to 8, which wraps to 0, and -90 gives -1, which becomes 7 or 315.
    const int next = int(std::nearbyint((command->getSetting<float>(kAngle) + kEighth) / kEighth));
    command->setSetting(kAngle, float((next < 0 ? 7 : next % 8) * kEighth));
}

} // namespace vardel
