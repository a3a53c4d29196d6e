#pragma once

#include "core/Json.h"

#include <QObject>
#include <QUrl>

#include <chrono>
#include <memory>
#include <mutex>
#include <stop_token>

class QIODevice;

namespace vardel {

struct CloudResponse {
    bool isAvailable = false; // an answer came, whatever its status
    int status = 0; // of HTTP; when signing in again failed and nothing was sent, 401 or what isForbidden()
    QString reason; // of HTTP, or why there is no answer
    std::shared_ptr<const Json> json; // of a 200 answer: null when that was empty, none when it was no JSON
    QByteArray bytes; // of a 200 answer that is a file

    bool isOk() const { return status == 200; }
};

// Whether the cloud knows the user, but no longer lets him work, such as after the end of a subscription.
bool isForbidden(int httpStatus);

// Tells whether the cloud refused what it was sent: halves of a batch then find the piece that it does not
// take. Among the errors of the server itself a few are enough for that; with more, the server is ill.
class Refusals
{
public:
    bool isOfContent(const CloudResponse &response);

private:
    int _serverErrors = 0;
};

// The one client of the cloud. It keeps the signed-in user's e-mail, password and token, in memory only, and
// signs in again two hours before the token ends. Calls block, so they belong on a worker; several may run at
// once. Paths are relative to the base address, bodies are JSON text.
class Cloud : public QObject
{
    Q_OBJECT

public:
    explicit Cloud(const QUrl &baseUri, QObject *parent = nullptr);

    // Replaces credentials and token. The answer to a good login holds "token" and "id", the user's.
    CloudResponse authorize(const QString &email, const QString &password);
    // After signing in without the cloud: the first call signs in with these.
    void setCredentials(const QString &email, const QString &password);
    void signOut(); // forgets credentials and token
    void close(); // running calls end at once and later ones fail: the program ends

    // For who cannot sign in: goes out without a token, and nobody is signed in for it.
    CloudResponse postUnsigned(const QString &path, const QByteArray &body);
    CloudResponse get(const QString &path, const QByteArray &body = {}, std::stop_token stop = {});
    CloudResponse getBeginning(const QString &path, qint64 bytes, std::stop_token stop = {}); // or a bit more
    CloudResponse post(const QString &path, const QByteArray &body, std::stop_token stop = {});
    CloudResponse put(const QString &path, const QByteArray &body, std::stop_token stop = {});
    CloudResponse remove(const QString &path, std::stop_token stop = {});
    CloudResponse patch(const QString &path, std::stop_token stop = {});
    CloudResponse postStream(const QString &path, QIODevice &content, std::stop_token stop = {});

    // Whether the cloud gave an answer, with any status, when it was last asked. Not after close().
    bool isConnected() const;
    static constexpr std::chrono::milliseconds Patience{15'000}; // of somebody who waits for an answer
    bool checkConnection(std::chrono::milliseconds patience = Patience); // asks it
    bool isRefused() const; // it no longer takes the password

    // How far the cloud's clock is ahead of this computer's, as its last answer told.
    std::chrono::milliseconds clockOffset() const;

    std::mutex synchronization; // held by whoever synchronises rows: one run at a time
    std::timed_mutex fileTransfer; // the same for files, which may take long

signals:
    // All come from the thread of the call.
    void connectionChanged(bool isConnected);
    void signedIn(const QString &email, const QString &password); // also when that was repeated by itself
    void signInNeeded(); // the cloud no longer takes the password; told once

private:
    struct Token {
        QByteArray text;
        qint64 validFrom = 0, validTo = 0; // seconds since 1970
        bool isFresh(std::chrono::milliseconds clockOffset) const;
    };
    struct Call;

    CloudResponse submit(const Call &call);
    CloudResponse send(const Call &call, const QByteArray &token);
    CloudResponse login(); // needs _loginMutex
    static Token readToken(const CloudResponse &login);
    int verifyTokenAuthorized();
    void setConnected(bool isConnected);
    void readClock(const QByteArray &date); // as a header has it

    const QUrl _baseUri;
    std::stop_source _closing;
    std::mutex _loginMutex; // one sign-in at a time; the others wait for its token
    mutable std::mutex _mutex; // for the fields below
    QString _email, _password;
    Token _token;
    bool _isRefused = false; // the cloud did not take the password: it is not tried again
    bool _isUserTold = false; // of that
    bool _isConnected = false;
    std::chrono::milliseconds _clockOffset{0};
};

// "NotFound" for 404; the number when it has no name.
QString statusName(int httpStatus);

} // namespace vardel
