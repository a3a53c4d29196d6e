#pragma once

#include "core/Notification.h"

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>
#include <chrono>
#include <tuple>

class QTimer;

namespace vardel {

class Shell;

// Short messages to the user, oldest first; ToastStack.qml shows them.
class Toasts : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
public:
    enum Kind { Success, Error, Information, Warning, Issue };
    Q_ENUM(Kind)

    struct Toast {
        Kind kind = Information;
        QString title{}, synopsis{}, details{};
        QString source{}; // toasts of one source can be taken away together
        int id = 0;
        QTimer *timer = nullptr; // none: it stays until it is closed

        bool isLike(const Toast &other) const
        {
            return std::tie(kind, title, synopsis, details, source)
                == std::tie(other.kind, other.title, other.synopsis, other.details, other.source);
        }
    };
    static constexpr std::chrono::seconds untilClosed{0};

    using QAbstractListModel::QAbstractListModel;

    // Answers the id. An equal toast makes room for the new one.
    int show(Toast toast, std::chrono::milliseconds duration);
    Q_INVOKABLE void success(const QString &title, const QString &synopsis = {});
    Q_INVOKABLE void info(const QString &title, const QString &synopsis = {});
    Q_INVOKABLE void warning(const QString &title, const QString &synopsis = {}, bool stays = false);
    Q_INVOKABLE void error(const QString &title, const QString &synopsis = {});

    void fileSaved(const QString &title, const QString &paths); // for long enough to read them
    void show(const Notification &notice, const QString &source); // what a part of the program tells

    // What is wrong with the open drawing or layout: there is never more than one such toast.
    void showIssue(
        const QString &title, const QString &synopsis, const QString &details, std::chrono::seconds duration);
    void clearIssue();

    Q_INVOKABLE void close(int id);
    void closeAll(const QString &source);
    void closeErrors(const QString &title); // it went well at last
    Q_INVOKABLE void clear();
    void setUnseen(bool isUnseen); // their time stands still meanwhile
    Q_INVOKABLE void takeOver(const vardel::Toasts *before); // what stays until it is closed
    void follow(const Shell &shell); // unseen while the window is minimised, gone when the computer sleeps

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    void closeIf(const std::function<bool(const Toast &)> &unwanted);

    std::vector<Toast> _toasts;
    int _lastId = 0;
    bool _isUnseen = false;
};

} // namespace vardel
