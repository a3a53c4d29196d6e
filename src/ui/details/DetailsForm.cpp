/*
 * Holds the entries of one category as a list model and turns them back into categories. Each
 * DetailsForm is a root field that its constructor fills from a stored category, or from an empty
 * one when it is new. DetailsEntries owns the forms and hands them to the view by pointer, one per
 * row. After edits, check validates them, isChanged tells whether they still match what was
 * stored, and categories gives what is to be stored.
 */
#include "ui/details/DetailsForm.h"

#include "ui/details/DetailsSources.h"

#include <QQmlEngine>
#include <QRegularExpression>

namespace vardel {

DetailsForm::DetailsForm(const QString &category, const DetailsHost &host, const Category *stored)
    : DetailsField(host.sources->forms.at(category).fields, host)
    , _category(stored ? *stored : Category{category, {}})
{
    // Forms have no parent, so without this the QML engine could delete one that a unique_ptr
    // owns.
    QQmlEngine::setObjectOwnership(this, QQmlEngine::CppOwnership);
    read({PropertyValueType::Properties, _category.properties});
}

Category DetailsForm::category() const
{
    return {_category.name, properties()};
}

// "{brand}" stands for the field of this name, here or one level below. Others stay as they are.
QString DetailsForm::line() const
{
    static const QRegularExpression placeholder("\\{(\\w+)\\}");
    const QString pattern = host.sources->forms.at(form.fieldNameId).summary;
    QString line;
    qsizetype end = 0;
    for (auto it = placeholder.globalMatch(pattern); it.hasNext();) {
        const QRegularExpressionMatch match = it.next();
        const DetailsField *found = find(match.captured(1));
        // A field of the form itself wins over one of the same name a level below; the first match
        // is kept.
        for (const DetailsField *field : fields())
            found = found ? found : field->find(match.captured(1));
        // With the pattern "{a} / {b}", where field a has the summary Oak and b is unknown, the
        // line becomes "Oak / {b}".
        line += pattern.mid(end, match.capturedStart() - end) + (found ? found->summary() : match.captured());
        end = match.capturedEnd();
    }
    return line + pattern.mid(end);
}

DetailsEntries::DetailsEntries(
    const QString &category, const DetailsHost &host, const std::vector<Category> &stored)
    : category(category)
    , _host(host)
    , _countStored(stored.size())
{
    for (const Category &entry : stored)
        _forms.push_back(std::make_unique<DetailsForm>(category, host, &entry));
}

QString DetailsEntries::name() const
{
    return _host.sources->textOf(category);
}

std::vector<Category> DetailsEntries::categories() const
{
    std::vector<Category> categories;
    for (const auto &form : _forms)
        categories.push_back(form->category());
    return categories;
}

void DetailsEntries::add()
{
    beginInsertRows({}, rowCount(), rowCount());
    _forms.push_back(std::make_unique<DetailsForm>(category, _host));
    endInsertRows();
}

void DetailsEntries::remove(int row)
{
    beginRemoveRows({}, row, row);
    // Kept rather than destroyed, so pointers handed out by data() stay valid while _removed holds
    // the form; isChanged relies on it too.
    _removed.push_back(std::move(_forms[row]));
    _forms.erase(_forms.begin() + row);
    endRemoveRows();
}

void DetailsEntries::clear()
{
    beginResetModel();
    std::ranges::move(_forms, std::back_inserter(_removed));
    _forms.clear();
    endResetModel();
}

bool DetailsEntries::check()
{
    bool isFine = true;
    for (const auto &form : _forms)
        isFine &= form->check();
    return isFine;
}

bool DetailsEntries::isChanged() const
{
    // Removing a stored entry and adding a new one leaves the count as it was, so _removed is
    // looked at as well.
    return _forms.size() != _countStored || !_removed.empty()
        || std::ranges::any_of(_forms, [](const auto &form) { return form->isChanged(); });
}

int DetailsEntries::rowCount(const QModelIndex &) const
{
    return int(_forms.size());
}

QVariant DetailsEntries::data(const QModelIndex &index, int) const
{
    return QVariant::fromValue<QObject *>(_forms.at(index.row()).get());
}

QHash<int, QByteArray> DetailsEntries::roleNames() const
{
    return {{Qt::UserRole, "form"}};
}

} // namespace vardel
