/*
 * Holds what the start page shows: the application sets it through the show and set methods, and
 * QML reads it again on changed. The problem stays stored while other cards are shown, so
 * showLastProblem can bring it back with its answers. Its texts are kept as keys and translated
 * when read, whereas the progress text is translated when set.
 */
#include "ui/start/StartPage.h"

#include "core/TextOf.h"

namespace vardel {

StartPage::Problem::Problem(QString icon, QString title, QString message, Answers answers)
    : icon(std::move(icon))
    , title(std::move(title))
    , message(std::move(message))
    , answers(std::move(answers))
{
}

StartPage::StartPage(QString version, const QString &mark)
    : version(std::move(version))
    , mark(textOf(mark))
{
}

void StartPage::showProgress(const QString &text, double progress)
{
    _progressText = textOf(text);
    _progress = progress;
    // Having no card makes isBusy true.
    _card = NoCard;
    emit changed();
}

void StartPage::showSignIn(const QString &email, bool isAutomatic, const QString &password)
{
    _progressText.clear();
    _email = email;
    _password = password;
    _isAutomatic = isAutomatic;
    // Ends the busy state, so the user can act on the card.
    _isSigningIn = false;
    _card = SignInCard;
    emit changed();
}

void StartPage::showProblem(Problem problem)
{
    _problem = std::move(problem);
    showLastProblem();
}

void StartPage::showLastProblem()
{
    _progressText.clear();
    _isSigningIn = false;
    _card = ErrorCard;
    emit changed();
}

void StartPage::setForgetful(bool isForgetful)
{
    _isForgetful = isForgetful;
    emit changed();
}

void StartPage::setSigningIn(bool isSigningIn)
{
    _isSigningIn = isSigningIn;
    emit changed();
}

QString StartPage::title() const
{
    return textOf(_problem.title);
}

QString StartPage::message() const
{
    return textOf(_problem.message);
}

// Keeps the order of the stored answers, because QML hands a position in this list back to answer.
QStringList StartPage::answers() const
{
    QStringList texts;
    for (const auto &[text, act] : _problem.answers)
        texts << textOf(text);
    return texts;
}

// The index must lie within answers; std::vector::at throws otherwise.
void StartPage::answer(int index)
{
    const auto act = _problem.answers.at(index).second; // it may replace the problem
    act();
}

} // namespace vardel
