/*
 * Shows the quick actions in the user settings as rows of a model and changes them right there; it
 * keeps no copy, so a row number is a position in that list. The page must be set before actions
 * are run or edited, as the settings are reached through it. A new session leads to open(), which
 * adds defaults where they are due and drops actions whose command is gone. Edits are announced to
 * the views around the change and then saved.
 */
#include "ui/templating/QuickActionsModel.h"

#include "commands/DefaultQuickActions.h"
#include "core/Colors.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "session/DesignCommand.h"
#include "session/JobContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "session/settings/UserSettings.h"
#include "ui/designer/MovedLaser.h"

#include <QPointer>

namespace vardel {

using namespace std::chrono_literals;

void QuickActionsModel::setPage(TemplatingPageModel *page)
{
    beginResetModel();
    _page = page;
    // Done before the reset ends, because the views read the names right after it.
    findNameUnits();
    _listed = ids();
    endResetModel();
    connect(page, &DesignerPageModel::sessionChanged, this, &QuickActionsModel::open);
    for (auto signal : {&DesignerPageModel::commandChanged, &DesignerPageModel::jobChanged})
        connect(page, signal, this, &QuickActionsModel::canAddChanged);
    connect(&page->services().settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
        // Names can depend on the units, so only that role is out of date. Without rows there is
        // no range to announce.
        if (AppSettings::isUnitKey(key) && rowCount() > 0)
            emit dataChanged(index(0), index(rowCount() - 1), {Name});
    });
}

UserSettings &QuickActionsModel::user() const
{
    return _page->services().userSettings;
}

// In the order of the list, so that open() notices a changed order too.
QList<QUuid> QuickActionsModel::ids() const
{
    QList<QUuid> ids;
    for (const QuickAction &action : user().quickActions)
        ids << action.id;
    return ids;
}

// Older versions did not store the unit of a name. It shows in those that every new user has; what users
// named themselves stays.
void QuickActionsModel::findNameUnits()
{
    auto &actions = user().quickActions;
    if (std::ranges::all_of(actions, [](const QuickAction &action) { return action.nameUnit.has_value(); }))
        return;
    const Services &services = _page->services();
    // The first unit type in which both command and name match wins, as an action that has a unit
    // is passed over from then on. Nothing is saved here; the units found are stored with a later
    // save().
    for (UnitType type :
         {UnitType::Inches, UnitType::Centimeters, UnitType::DecimalInches, UnitType::Millimeters})
        for (const QuickAction &own :
             defaultQuickActions(services.store, services.settings.units().withType(int(type))))
            for (QuickAction &action : actions)
                if (!action.nameUnit && action.commandId == own.commandId && action.name == own.name)
                    action.nameUnit = own.nameUnit;
}

std::vector<QuickAction> QuickActionsModel::defaults() const
{
    const SessionContext &session = *_page->session();
    return defaultQuickActions(session.store, session.units());
}

// A command that no longer exists takes its quick actions along.
void QuickActionsModel::open()
{
    const CommandFactory &commands = _page->session()->commands;
    const auto isOutdated
        = [&commands](const QuickAction &action) { return !commands.find(action.commandId); };
    if (!user().shouldCreateDefaults() && ids() == _listed
        && std::ranges::none_of(user().quickActions, isOutdated))
        return; // their tiles are there, and making them anew takes time
    beginResetModel();
    // Defaults come before the check, so that one whose command does not exist is removed as well.
    if (user().shouldCreateDefaults())
        user().addDefaults(defaults());
    const auto outdated = std::erase_if(user().quickActions, isOutdated);
    _listed = ids();
    endResetModel();
    if (outdated == 0)
        return;
    user().save();
    _page->toasts()->show(
        {Toasts::Error, textOf("QuickActions_Outdated"), textOf("QuickActions_OutdatedHelp")}, 10s);
}

bool QuickActionsModel::canAdd() const
{
    const auto command = _page ? _page->running() : nullptr; // QML may ask before it has set the page
    return command && _page->canTemplate() && command->canCreateQuickAction();
}

void QuickActionsModel::run(int index)
{
    const QuickAction action = user().quickActions.at(index);
    if (canEndCommand(*_page))
        _page->session()->commands.createQuickAction(action);
}

void QuickActionsModel::add()
{
    if (!canAdd())
        return;
    const QuickAction action = _page->running()->createQuickAction();
    // An empty command id means that the running command gave no quick action. The user is told
    // and the list stays as it is.
    if (action.commandId.isEmpty())
        return _page->toasts()->info(_page->running()->name(), textOf("QuickActions_NoDropIn"));
    // The new row goes to the end: with 5 rows it is row 5. Views must hear of it before the list
    // grows.
    beginInsertRows({}, rowCount(), rowCount());
    user().quickActions.push_back(action);
    endInsertRows();
    user().save();
}

void QuickActionsModel::edit(int index)
{
    _chosen = index;
    logEvent("Template.Action", {{"Show", "QuickActionsDialog"}});
    start("edit quick actions", [self = QPointer(this)]() -> QCoro::Task<> {
        // The dialog gets this model itself, so what it changes shows in the tiles directly.
        co_await self->_page->showDialog("EditQuickActionsDialog", *self);
    });
}

QString QuickActionsModel::nameOf(int index) const
{
    return index < 0 ? QString() : data(this->index(index), Name).toString();
}

void QuickActionsModel::rename(int index, const QString &name)
{
    // Confirming the name as it is shown changes nothing, so the action keeps its unit.
    if (index < 0 || name.trimmed().isEmpty() || name == nameOf(index))
        return;
    QuickAction &action = user().quickActions.at(index);
    action.name = name;
    // Without a unit the name counts as the user's own and belongs to no unit type any more.
    action.nameUnit.reset();
    emit dataChanged(this->index(index), this->index(index), {Name});
    user().save();
}

void QuickActionsModel::move(int from, int to)
{
    if (from == to || std::min(from, to) < 0 || std::max(from, to) >= rowCount())
        return;
    // Qt wants the row before which the moved one lands, counted before the move, so going down
    // needs one more. In A B C D, moving 1 to 3 announces 4 and gives A C D B; moving 3 to 1
    // announces 1 and gives A D B C.
    beginMoveRows({}, from, from, {}, to > from ? to + 1 : to);
    const auto first = user().quickActions.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    endMoveRows();
    user().save();
}

void QuickActionsModel::remove(int index)
{
    beginRemoveRows({}, index, index);
    user().quickActions.erase(user().quickActions.begin() + index);
    endRemoveRows();
    user().save();
}

void QuickActionsModel::reset()
{
    start("reset quick actions", [self = QPointer(this)]() -> QCoro::Task<> {
        PromptText question(
            textOf("QuickActions_Reset"), textOf("QuickActions_ResetAsk"), textOf("Settings_ResetButton"));
        question.canBeCancelled = true;
        const PopupResult answer = co_await self->_page->prompt(question);
        // The model may have gone while the question was open, so self is checked before it is
        // used again.
        if (!self || answer != PopupResult::Primary)
            co_return;
        const std::vector<QuickAction> actions = self->defaults();
        self->beginResetModel();
        self->user().quickActions.clear();
        self->user().addDefaults(actions);
        self->endResetModel();
    });
}

int QuickActionsModel::rowCount(const QModelIndex &parent) const
{
    // The list is flat, so a row has no children, and there are no rows before a page is set.
    return _page && !parent.isValid() ? int(user().quickActions.size()) : 0;
}

QVariant QuickActionsModel::data(const QModelIndex &index, int role) const
{
    const QuickAction &action = user().quickActions.at(index.row());
    const auto &rows = _page->services().commands;
    // Ends at rows.end() if no row has the command; the action then has an empty icon and CanStart
    // is false.
    const auto row = std::ranges::find_if(
        rows, [&action](const CommandRow &row) { return action.commandId == row.type; });
    switch (role) {
    case Name:
        return action.nameIn(_page->services().settings.units());
    case Icon:
        return row == rows.end() ? "" : row->icon;
    case EdgeColor: { // of the edge style that it gives; one that the job lacks cannot be overlooked
        // Only an action that stores an edge style has a color; others give an empty value.
        if (!action.values.contains("edgeStyleId"))
            return {};
        const EdgeStyle *style
            = _page->session()->job->edgeStyleSet->getEdgeStyle(action.values["edgeStyleId"].toInt());
        return style ? colorFromArgb(style->color) : QColor(Qt::magenta);
    }
    case CanStart:
        return row != rows.end();
    default:
        return {};
    }
}

QHash<int, QByteArray> QuickActionsModel::roleNames() const
{
    return {{Name, "name"}, {Icon, "icon"}, {EdgeColor, "edgeColor"}, {CanStart, "canStart"}};
}

} // namespace vardel
