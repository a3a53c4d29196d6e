#pragma once

#include "core/Email.h"
#include "ui/kit/Toasts.h"

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

// What the start page shows while the program starts, and what the user answers there.
class StartPage : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(StartPageModel)
    QML_UNCREATABLE("The application makes it")
    Q_PROPERTY(QString version MEMBER version CONSTANT)
    Q_PROPERTY(QString mark MEMBER mark CONSTANT) // of a cloud that is not to be mistaken for another
    Q_PROPERTY(Toasts *toasts READ toasts CONSTANT)
    Q_PROPERTY(QString progressText MEMBER _progressText NOTIFY changed) // empty: nothing is going on
    Q_PROPERTY(double progress MEMBER _progress NOTIFY changed) // of 1; negative while nobody knows
    Q_PROPERTY(Card card MEMBER _card NOTIFY changed)
    Q_PROPERTY(QString email MEMBER _email NOTIFY changed)
    Q_PROPERTY(QString password MEMBER _password NOTIFY changed) // that was typed before a problem was shown
    Q_PROPERTY(bool isAutomatic MEMBER _isAutomatic NOTIFY changed)
    Q_PROPERTY(bool isForgetful MEMBER _isForgetful NOTIFY changed) // no key store keeps the password
    Q_PROPERTY(bool isSigningIn MEMBER _isSigningIn NOTIFY changed)
    Q_PROPERTY(QString icon READ icon NOTIFY changed)
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(QString message READ message NOTIFY changed)
    Q_PROPERTY(QStringList answers READ answers NOTIFY changed)
public:
    enum Card { NoCard, SignInCard, ErrorCard };
    Q_ENUM(Card)

    // What went wrong and what to do about it, the best answer last. Texts are keys.
    struct Problem {
        using Answers = std::vector<std::pair<QString, std::function<void()>>>;
        Problem() = default;
        Problem(QString icon, QString title, QString message, Answers answers = {});
        QString icon, title, message;
        Answers answers;
    };

    explicit StartPage(QString version, const QString &mark = {}); // the latter is a key

    const QString version, mark;
    Toasts *toasts() { return &_toasts; }

    void showProgress(const QString &text, double progress = -1);
    void showSignIn(const QString &email, bool isAutomatic, const QString &password = {});
    void showProblem(Problem problem);
    void showLastProblem(); // again, when an answer to it did not help
    void setSigningIn(bool isSigningIn);
    void setForgetful(bool isForgetful);
    bool isBusy() const { return _card == NoCard || _isSigningIn; } // nothing to do for the user

    QString icon() const { return _problem.icon; }
    QString title() const;
    QString message() const;
    QStringList answers() const;
    Q_INVOKABLE void answer(int index);
    Q_INVOKABLE bool isEmail(const QString &text) const { return isValidEmail(text); }

signals:
    void changed();
    void refused(const QString &reason); // e-mail or password

    // The user's wishes. QML calls these like functions.
    void signIn(const QString &email, const QString &password, bool isAutomatic);
    void forgotPassword(const QString &email);
    void quit();
    void pagesFailed(); // none can follow this one

private:
    Toasts _toasts;
    QString _progressText, _email, _password;
    double _progress = -1;
    Card _card = NoCard;
    bool _isAutomatic = false, _isSigningIn = false, _isForgetful = false;
    Problem _problem;
};

} // namespace vardel
