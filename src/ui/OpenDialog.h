#pragma once

#include <QFuture>
#include <QPointer>
#include <QPromise>
#include <QQmlComponent>
#include <QQmlIncubator>
#include <QQuickWindow>

namespace vardel {

// One dialog of QML, from the wish for it until it has closed
class OpenDialog : public QObject, private QQmlIncubator
{
    Q_OBJECT
public:
    enum { NotShown = -1 };

    OpenDialog(QQuickWindow &window, const QString &type, const QVariantMap &properties);
    ~OpenDialog() override;

    QFuture<int> answer() { return _answer.future(); } // that of a question; else 0, or NotShown
    bool isMade() const { return isReady(); }
    bool hasUnsaved() const; // as the dialog's function of this name says
    void abandon(); // who has asked no longer wants to know

signals:
    void closing();

private slots:
    void onAnswered(int answer);
    void onClosed();

private:
    void finish(int answer = 0);
    void make();
    void setInitialState(QObject *popup) override;
    void statusChanged(Status status) override;
    void fail(const QString &reason);

    QQuickWindow &_window;
    QQmlComponent _component;
    QPointer<QObject> _popup; // also while it is half made
    QPromise<int> _answer;
    bool _isFinished = false;
    bool _isAnswered = false; // the question
};

} // namespace vardel
