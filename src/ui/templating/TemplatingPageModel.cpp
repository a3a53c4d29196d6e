#include "ui/templating/TemplatingPageModel.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/Shell.h"
#include "ui/templating/TemplatingMenus.h"

namespace vardel {

TemplatingPageModel::TemplatingPageModel(QObject *parent)
    : DesignerPageModel(Templating, templatingMenus(), parent)
{
    connect(laser(), &LaserModel::changed, this, &TemplatingPageModel::onLaserChanged);
    connect(
        &services().hardware, &HardwareManager::measurement, this,
        [this](
            Device *, const Measurement &measurement, const ConfigurationSession &session,
            const DeviceInformation &information) {
            const auto command = running();
            if (CaptureCommand *capture = command && !isAsking() ? command->asCapture() : nullptr)
                capture->onRawMeasurement(measurement, session, information);
        });
    connect(
        &services().settings.designerTemplate, &SettingsGroup::changed, this,
        &TemplatingPageModel::edgeStyleChanged);
    Shell *shell = Shell::create(nullptr, nullptr);
    connect(shell, &Shell::filesOpened, this, [this, shell] {
        if (isOpen())
            importOpenedFiles(shell->takeFiles());
    });
}

void TemplatingPageModel::onSession(bool isTakenOver)
{
    const SessionEvents &events = session()->events;
    for (auto signal :
         {&SessionEvents::drawingUndoRedoHistoryChanged, &SessionEvents::drawingProjectionDefined})
        connect(&events, signal, this, &TemplatingPageModel::updateActions);
    connect(&events, &SessionEvents::drawingActivated, this, [this] {
        emit pageChanged();
        onLaserChanged();
    });
    for (auto signal :
         {&SessionEvents::drawingChanged, &SessionEvents::drawingThumbnail, &SessionEvents::drawingAdded,
          &SessionEvents::drawingRemoved})
        connect(&events, signal, this, &TemplatingPageModel::pageChanged);

    JobContext &job = *session()->job;
    _pages.setSession(session());
    if (!isTakenOver)
        services().settings.designerTemplate.resetAndUpdateEdgeStyleShowing(*job.edgeStyleSet);
    resolveEdgeStyle();
    emit pageChanged();
    if (!job.drawing() && !job.drawings().empty())
        job.showDrawing(job.drawings().front());
}

CommandUndoRedo *TemplatingPageModel::undoRedo() const
{
    return drawing() ? &drawing()->undoRedo : nullptr;
}

QString TemplatingPageModel::pageName() const
{
    return drawing() ? drawing()->entity.displayName() : QString();
}

QString TemplatingPageModel::pageNote() const
{
    if (!drawing())
        return session() ? textOf("Page_None") : QString();
    const DrawingList &pages = session()->job->drawings();
    const auto place = std::find(pages.begin(), pages.end(), session()->job->drawing()) - pages.begin();
    return textOf("Page_Place").arg(place + 1).arg(pages.size());
}

QImage TemplatingPageModel::thumbnail() const
{
    return drawing() ? drawing()->thumbnail : QImage();
}

void TemplatingPageModel::showPage(int index)
{
    const auto page = session()->job->drawings().at(index);
    logEvent(
        "Template.Drawing", {{"Open", {}}},
        {{"drawingId", page->entity.id.toString(QUuid::WithoutBraces)},
         {"name", page->entity.displayName()}});
    show(page);
}

void TemplatingPageModel::show(const std::shared_ptr<DrawingContext> &page)
{
    session()->job->showDrawing(page);
    const auto command = running();
    if (command && command->asCapture() && !canMeasure()) {
        command->cancel(); // it went on from the last page, but this one takes no measured points
        onLaserChanged();
    }
}

static QVariantMap mapOf(const EdgeStyle &style)
{
    return {{"id", style.styleId}, {"name", style.name}, {"color", style.color}};
}

QString TemplatingPageModel::edgeStyleSet() const
{
    return session() ? session()->job->edgeStyleSet->name : QString();
}

QVariantList TemplatingPageModel::edgeStyles() const
{
    QVariantList styles;
    if (session())
        for (const EdgeStyle &style : session()->job->edgeStyleSet->styles())
            if (style.isActive && !style.internalOnly())
                styles << mapOf(style);
    return styles;
}

QVariantMap TemplatingPageModel::edgeStyle() const
{
    const EdgeStyleSetEntity &styles
        = session() ? *session()->job->edgeStyleSet : EdgeStyleSetEntity::builtIn();
    const EdgeStyle *style
        = styles.getEdgeStyle(services().settings.designerTemplate.get<int>("edgeStyleId"));
    return mapOf(style ? *style : styles.getUnfinishedStyle());
}

void TemplatingPageModel::chooseEdgeStyle(int id)
{
    services().settings.designerTemplate.set("edgeStyleId", id);
    if (!running() && session()->commands.isBuilt("EdgeStyleReviseCommand"))
        session()->commands.createCommand("EdgeStyleReviseCommand", true);
}

// The style chosen in another job may be unknown in this one.
void TemplatingPageModel::resolveEdgeStyle()
{
    const EdgeStyleSetEntity &styles = *session()->job->edgeStyleSet;
    SettingsGroup &settings = services().settings.designerTemplate;
    if (!styles.isEdgeStyleActive(settings.get<int>("edgeStyleId")))
        settings.set("edgeStyleId", styles.getReferenceEdgeStyle().styleId);
}

void TemplatingPageModel::setPanLocked(bool isLocked)
{
    if (isLocked == _isPanLocked)
        return;
    _isPanLocked = isLocked;
    if (isLocked)
        logEvent("Template.Action", {{"PanLock", {}}});
    emit panChanged();
}

bool TemplatingPageModel::canTemplate() const
{
    return session() && session()->job->canTemplate();
}

bool TemplatingPageModel::isPageReady() const
{
    return hasPage() && drawing()->entity.hasProjector();
}

bool TemplatingPageModel::hasSelection() const
{
    const auto command = running();
    return command && command->row().group == CommandGroup::Multi && !command->selectedElements().isEmpty();
}

bool TemplatingPageModel::canCapture() const
{
    return hasLaser() && hasPage() && !drawing()->entity.isNonCalibratedDrawing;
}

void TemplatingPageModel::onLaserChanged()
{
    const auto command = running();
    if (command && command->asCapture() && !hasLaser())
        command->cancel();
    if (!running() && canCapture() && !drawing()->entity.hasProjector())
        startCalibration("CaptureProjectionCommand");
    updateActions();
}

void TemplatingPageModel::startCalibration(const QString &command)
{
    if (session()->commands.isBuilt(command))
        session()->commands.createCommand(command, true);
    else if (!std::exchange(_hasSaidNotCalibrated, true))
        toasts()->warning(textOf("Page_NotCalibrated"), textOf("Page_InsertLevelledPage"));
}

void TemplatingPageModel::showDrawing(DrawingContext &drawing)
{
    show(drawing.shared_from_this());
}

} // namespace vardel
