/*
 * Sends HTTP calls and blocks until each has its answer. The public verbs fill a Call for
 * submit(), which makes sure of a token, lets send() do the network part and, after a 401, drops
 * the token and tries once more. login(), postUnsigned() and checkConnection() go straight to
 * send(), without a token. Threads share credentials, token and connection state under _mutex,
 * which is released before a request goes out or a signal is emitted. _loginMutex is taken before
 * _mutex and held for a whole sign-in.
 */
#include "cloud/Cloud.h"

#include "core/Gzip.h"
#include "core/JsonText.h"
#include "core/Logger.h"

#include <QBuffer>
#include <QDateTime>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include <nlohmann/json.hpp>

namespace vardel {

namespace {

constexpr const char *kCategory = "Service.Cloud";
// Has to keep "/auth/" in it: isSecret() goes by that when it hides an answer from the log.
const QString kLoginPath = QStringLiteral("api/client2/auth/login");
constexpr int kTimeoutMs = 90'000; // without a byte in either direction
constexpr qsizetype kMaxPlainBody = 4096; // characters; longer ones travel packed
constexpr qsizetype kMaxLogged = 4096; // of an answer that cannot be read
// A token that lives no longer than this is never fresh, so every call would sign in first.
constexpr qint64 kTokenReserveSeconds = 2 * 60 * 60;

// Whether a status belongs to a whole answer. A connection lost in its middle has one, too, and not always an
// error.
bool isWholeAnswer(const QNetworkReply &reply, int status, bool isBeginningEnough)
{
    // Without an error, a 200 answer must still hold as many bytes as its Content-Length says: 600
    // of 1000 are not whole. A missing length converts to 0 and passes. Where a beginning is
    // enough, the wait ended early on purpose, so the length is not asked for.
    const auto error = reply.error();
    // After a redirection the headers of the first answer may still be there, and with them its length.
    if (!error && status == 200 && !isBeginningEnough && !reply.hasRawHeader("Location"))
        return reply.bytesAvailable() >= reply.header(QNetworkRequest::ContentLengthHeader).toLongLong();
    // Connection errors are numbered below 100 and those of a proxy below 200.
    // OperationCanceledError is one of the former, so a call that was aborted after its status
    // came does not count as answered.
    const bool isHttpError // as content and server errors are numbered; status 400 has one of its own
        = (error > 200 && error < 300) || error > 400
        || error == QNetworkReply::ProtocolInvalidOperationError;
    return !error || (isHttpError && status != 200); // what breaks off an HTTP/2 stream is numbered alike
}

// Each port is a server of its own; but the usual one may send its callers on to its safe form.
bool isSameServer(const QUrl &from, const QUrl &to)
{
    // A URL without a port counts as having the usual one, since port() returns its argument then.
    const auto isUsual = [](const QUrl &url, const char *scheme, int port) {
        return url.scheme() == QLatin1String(scheme) && url.port(port) == port;
    };
    // The way back from https to http is refused, and so is http on port 8080 to https, because
    // only port 80 may change to 443.
    return to.host() == from.host()
        && ((to.scheme() == from.scheme() && to.port() == from.port())
            || (isUsual(from, "http", 80) && isUsual(to, "https", 443)));
}

} // namespace

bool isForbidden(int status)
{
    // 401 is not among them: it leads to a new sign-in, while these are handed to the caller.
    return status == 402 || status == 403;
}

// Only a 500 is counted, since the other statuses return before the increment; the first 24 of an
// object's life count as refusals of content, the 25th does not. Halving a batch of 1000 down to
// one bad piece takes ten or eleven refusals. Asking has this side effect, so ask once for each
// response.
bool Refusals::isOfContent(const CloudResponse &response)
{
    constexpr int maxServerErrors = 24;
    return response.status == 400 || response.status == 413 || response.status == 422
        || (response.status == 500 && _serverErrors++ < maxServerErrors);
}

// One request without its token, so that submit() can send the same Call again with another. The
// content is not owned and must outlive the call.
struct Cloud::Call {
    QByteArray method;
    QString path;
    std::stop_token stop = {};
    QByteArray body = {}; // JSON text
    QIODevice *content = nullptr; // in place of the body
    int timeoutMs = kTimeoutMs;
    qint64 enoughBytes = 0; // of the answer; 0: all

    bool isSecret() const { return path.contains(QStringLiteral("/auth/")); }
    QNetworkRequest request(const QUrl &baseUri, const QByteArray &token) const;
    QString waitFor(QNetworkReply &reply, std::stop_token closing) const; // where it would lead, if astray
};

Cloud::Cloud(const QUrl &baseUri, QObject *parent)
    : QObject(parent)
    , _baseUri(baseUri)
{
    logApp(kCategory, QStringLiteral("Base URI,%1").arg(baseUri.toString()));
}

CloudResponse Cloud::authorize(const QString &email, const QString &password)
{
    // Calls that find no fresh token meanwhile wait here for the new one, in place of signing in
    // themselves.
    const std::lock_guard lock(_loginMutex);
    setCredentials(email, password);
    const CloudResponse response = login();
    const std::lock_guard lockFields(_mutex);
    // Otherwise the next call would emit signInNeeded() for a refusal that the returned response
    // already tells.
    _isUserTold = _isRefused; // by the caller
    return response;
}

void Cloud::setCredentials(const QString &email, const QString &password)
{
    const std::lock_guard lock(_mutex);
    // A refusal holds for the pair that was refused. Setting the same pair again keeps it, so
    // submit() does not try that password again; any other pair gets a new chance.
    _isRefused = _isRefused && email == _email && password == _password;
    _isUserTold = false;
    _email = email;
    _password = password;
    _token = {};
}

void Cloud::signOut()
{
    // With an empty e-mail verifyTokenAuthorized() lets calls pass, and they go out without a
    // token.
    setCredentials({}, {});
}

void Cloud::close()
{
    // A stop cannot be taken back. A later call registers its callback in waitFor(), which then
    // runs at once and aborts that call, too.
    _closing.request_stop();
}

CloudResponse Cloud::postUnsigned(const QString &path, const QByteArray &body)
{
    return send({"POST", path, {}, body}, {});
}

CloudResponse Cloud::get(const QString &path, const QByteArray &body, std::stop_token stop)
{
    return submit({"GET", path, stop, body});
}

CloudResponse Cloud::getBeginning(const QString &path, qint64 bytes, std::stop_token stop)
{
    Call call{"GET", path, stop};
    call.enoughBytes = bytes;
    return submit(call);
}

CloudResponse Cloud::post(const QString &path, const QByteArray &body, std::stop_token stop)
{
    return submit({"POST", path, stop, body});
}

CloudResponse Cloud::put(const QString &path, const QByteArray &body, std::stop_token stop)
{
    return submit({"PUT", path, stop, body});
}

CloudResponse Cloud::remove(const QString &path, std::stop_token stop)
{
    return submit({"DELETE", path, stop});
}

CloudResponse Cloud::patch(const QString &path, std::stop_token stop)
{
    return submit({"PATCH", path, stop});
}

// The device is read while the call blocks, and after a 401 it is rewound with reset() and sent
// again. One that cannot be rewound gets no second try, and the 401 is returned.
CloudResponse Cloud::postStream(const QString &path, QIODevice &content, std::stop_token stop)
{
    return submit({"POST", path, stop, {}, &content});
}

bool Cloud::isConnected() const
{
    const std::lock_guard lock(_mutex);
    return _isConnected && !_closing.stop_requested();
}

bool Cloud::isRefused() const
{
    const std::lock_guard lock(_mutex);
    return _isRefused;
}

bool Cloud::checkConnection(std::chrono::milliseconds patience)
{
    // Goes out without a token, so it works for whoever is not signed in, and a 401 is as good an
    // answer as any. The patience is for silence, not for the whole call: each byte that travels
    // starts it anew.
    Call call{"GET", QStringLiteral("api/client2/sync/fingerprint")};
    call.timeoutMs = int(patience.count());
    return send(call, {}).isAvailable;
}

void Cloud::setConnected(bool isConnected)
{
    {
        // The lock ends before the signal, because a directly connected slot may call
        // isConnected(), which takes the same mutex.
        const std::lock_guard lock(_mutex);
        if (_isConnected == isConnected)
            return;
        _isConnected = isConnected;
    }
    emit connectionChanged(isConnected);
}

std::chrono::milliseconds Cloud::clockOffset() const
{
    const std::lock_guard lock(_mutex);
    return _clockOffset;
}

void Cloud::readClock(const QByteArray &date)
{
    // Qt's RFC 2822 format wants the zone as a number, where HTTP writes GMT. If the cloud says
    // 12:05:00 at 12:00:00 here, the offset is +300000 ms. A missing or unreadable date leaves the
    // former offset.
    const QDateTime time
        = QDateTime::fromString(QString::fromLatin1(date).replace("GMT", "+0000"), Qt::RFC2822Date);
    const std::lock_guard lock(_mutex);
    if (time.isValid())
        _clockOffset = std::chrono::milliseconds(QDateTime::currentDateTimeUtc().msecsTo(time));
}

bool Cloud::Token::isFresh(std::chrono::milliseconds clockOffset) const
{
    // Reckoned by the cloud's clock, in seconds. With validTo 100000 the token is fresh at 92000,
    // as 99200 is less, but no longer at 92800. The first condition rules out an empty token,
    // whose times are both 0.
    const qint64 now = (QDateTime::currentMSecsSinceEpoch() + clockOffset.count()) / 1000;
    return validFrom < validTo && validTo > now + kTokenReserveSeconds;
}

// The token is a JWT: three parts parted by dots, of which the second holds the claims. Without
// "nbf" it is valid from 0; without "exp" reading fails. Every failure gives an empty Token, which
// login() takes for no answer.
Cloud::Token Cloud::readToken(const CloudResponse &login)
{
    try {
        const QByteArray text = login.json ? stringOf(login.json->at("token")).toLatin1() : QByteArray();
        const QByteArray claims
            = QByteArray::fromBase64(text.split('.').value(1), QByteArray::Base64UrlEncoding);
        const Json json = parseOutsideJson(claims);
        return {text, json.value("nbf", qint64(0)), json.at("exp").get<qint64>()};
    } catch (const std::exception &error) {
        logException(kCategory, QStringLiteral("reading the token of the sign-in"), error);
        return {};
    }
}

CloudResponse Cloud::login()
{
    // Copies are sent, so that _mutex is free during the request; signOut() and setCredentials()
    // can change the fields meanwhile.
    QString email, password;
    {
        const std::lock_guard lock(_mutex);
        _token = {};
        email = _email;
        password = _password;
    }
    const Json body = {{"email", jsonOf(email)}, {"password", jsonOf(password)}};
    CloudResponse response = send({"POST", kLoginPath, {}, dumpJson(body)}, {});
    const Token token = response.isOk() ? readToken(response) : Token();
    // The status becomes 0, so the password does not count as refused and a later call tries it
    // again.
    if (response.isOk() && token.text.isEmpty())
        response = {}; // as good as none
    // _loginMutex is still held and the new token not yet stored. A directly connected slot must
    // therefore not make calls that need a token, nor call authorize(): it would wait for itself.
    if (response.isOk())
        emit signedIn(email, password);

    const std::lock_guard lock(_mutex);
    if (email == _email && password == _password) { // nobody signed out or in meanwhile
        _token = token;
        // Only a 401 marks the password as refused. After a timeout or a 403 the next call signs
        // in again.
        _isRefused = response.status == 401;
    }
    return response;
}

// Status 200 when the call can go out. Else the user had to sign in again, and that failed.
int Cloud::verifyTokenAuthorized()
{
    // Without a user, or with a refused password, there is nothing to sign in with: such calls go
    // out without a token and get the cloud's own answer.
    const auto canGo = [this] {
        const std::lock_guard lock(_mutex);
        return _token.isFresh(_clockOffset) || _email.isEmpty() || _isRefused;
    };
    int status = 200;
    if (!canGo()) {
        // Asked again under the lock: of several threads that find the token too old, the first
        // signs in, and the others find its token here.
        const std::lock_guard lock(_loginMutex);
        if (!canGo())
            status = login().status;
    }
    bool isNews = false;
    {
        const std::lock_guard lock(_mutex);
        // The exchange under the lock lets one thread alone tell the user, however many calls fail
        // at once.
        isNews = _isRefused && !std::exchange(_isUserTold, true);
    }
    if (isNews)
        emit signInNeeded();
    // A sign-in that got no answer has status 0 and becomes 401, as does a 500; 402 and 403 stay
    // as they are.
    return status == 200 || isForbidden(status) ? status : 401;
}

// At most two rounds: a 401 for the first token clears it, the second round signs in and sends
// with the new one, and a second 401 goes to the caller.
CloudResponse Cloud::submit(const Call &call)
{
    for (bool isRepeated = false;; isRepeated = true) {
        if (const int status = verifyTokenAuthorized(); status != 200) {
            CloudResponse refused;
            refused.status = status;
            refused.reason = QStringLiteral("not signed in");
            return refused;
        }
        QByteArray token;
        {
            const std::lock_guard lock(_mutex);
            token = _token.text;
        }
        if (call.stop.stop_requested()) // it would go out for whoever has signed in since
            return {};
        const CloudResponse response = send(call, token);
        // A 401 to a call without a token is final, as there is no token to renew.
        if (response.status != 401 || token.isEmpty())
            return response;
        {
            const std::lock_guard lock(_mutex);
            // Another thread may have renewed the token while this call was out; that one must
            // stay.
            if (_token.text == token)
                _token = {}; // the next call signs in again
        }
        // The cloud can end a token early, and a slow clock takes an old one for good.
        if (isRepeated || (call.content && !call.content->reset()))
            return response;
    }
}

QNetworkRequest Cloud::Call::request(const QUrl &baseUri, const QByteArray &token) const
{
    // The path replaces what follows the last slash of the base path: "api/x" on "/app" gives
    // "/api/x", on "/app/" it gives "/app/api/x".
    QNetworkRequest request(baseUri.resolved(QUrl(path)));
    request.setTransferTimeout(timeoutMs);
    // With this policy Qt holds each redirection until redirectAllowed() is emitted, which
    // waitFor() does only for the same server.
    request.setAttribute(
        QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::UserVerifiedRedirectPolicy);
    // Asking for gzip by hand makes Qt leave the answer packed. Its size can then be compared with
    // Content-Length, and send() unpacks it.
    if (enoughBytes == 0) // else Qt unpacks, and takes half of a packed answer for a whole one
        request.setRawHeader("Accept-Encoding", "gzip");
    if (!token.isEmpty())
        request.setRawHeader("Authorization", "Bearer " + token);
    if (!content)
        request.setRawHeader("Accept", "application/json");
    if (!body.isEmpty())
        request.setHeader(QNetworkRequest::ContentTypeHeader, QByteArray("application/json; charset=utf-8"));
    return request;
}

// Runs an event loop of its own until the reply has finished, has enough bytes or is aborted. An
// abort finishes the reply as well, so all these ways end the loop.
QString Cloud::Call::waitFor(QNetworkReply &reply, std::stop_token closing) const
{
    QString redirected;
    QEventLoop loop;
    QObject::connect(&reply, &QNetworkReply::finished, &loop, &QEventLoop::quit);
    if (enoughBytes > 0)
        QObject::connect(&reply, &QNetworkReply::readyRead, &loop, [&] {
            if (reply.bytesAvailable() >= enoughBytes)
                loop.quit();
        });
    // Nobody else gets token and data, such as the network that wants a password for its guests first. The
    // address of the reply changes before it tells.
    QObject::connect(&reply, &QNetworkReply::redirected, &loop, [&, from = reply.url()](const QUrl &to) {
        // In a chain of redirections each target is compared with the first address, which was
        // copied before the wait.
        if (isSameServer(from, to))
            return emit reply.redirectAllowed();
        redirected = QStringLiteral("redirected to ") + to.authority();
        reply.abort();
    });
    // A stop may come from another thread, while the reply may be touched only in its own; so the
    // abort is queued for the loop below. If the reply is gone by then, Qt drops it.
    const auto abort
        = [&reply] { QMetaObject::invokeMethod(&reply, &QNetworkReply::abort, Qt::QueuedConnection); };
    // Destroyed at the end of this method, which waits for a callback that is just running. None
    // can reach the reply after that.
    const std::stop_callback stopped(stop, abort), closed(closing, abort);
    // A reply that has finished already does not emit finished() again, and the loop would never
    // end.
    if (!reply.isFinished())
        loop.exec();
    return redirected;
}

// Fills either bytes or json. For another type, or text that cannot be parsed, both stay empty
// although the status is 200, so callers have to test json besides isOk(). Files come first, so
// that an empty one is not taken for a JSON null.
static void readContent(
    CloudResponse &response, const QString &type, const QByteArray &received, bool isSecret)
{
    if (type == QLatin1String("application/octet-stream")) {
        response.bytes = received;
    } else if (received.isEmpty()) {
        response.json = std::make_shared<const Json>();
    } else if (type == QLatin1String("application/json")) {
        try {
            response.json = std::make_shared<const Json>(parseOutsideJson(received));
        } catch (const std::exception &error) {
            const QString text
                = isSecret ? QStringLiteral("...") : QString::fromUtf8(received.left(kMaxLogged));
            logException(kCategory, QStringLiteral("building response from '%1'").arg(text), error);
        }
    }
}

CloudResponse Cloud::send(const Call &call, const QByteArray &token)
{
    QNetworkRequest request = call.request(_baseUri, token);
    QByteArray body = call.body;
    // UTF-8 never has fewer bytes than characters, so the cheap test spares most bodies the
    // conversion. 3000 letters of two bytes each are 6000 bytes, but still travel plain.
    if (body.size() > kMaxPlainBody && QString::fromUtf8(body).size() > kMaxPlainBody) {
        request.setRawHeader("Content-Encoding", "gzip");
        body = gzip(body);
    }
    QBuffer buffer(&body);
    buffer.open(QIODevice::ReadOnly);
    QIODevice *content = call.content ? call.content : body.isEmpty() ? nullptr : &buffer;

    CloudResponse response;
    QElapsedTimer timer;
    timer.start();
    // A manager may be used only in its own thread; one for each call lets several workers send at
    // once. The order of declaration matters: the reply goes first, then the manager, and the
    // buffer that they read last.
    QNetworkAccessManager network;
    const std::unique_ptr<QNetworkReply> reply(network.sendCustomRequest(request, call.method, content));
    response.reason = call.waitFor(*reply, _closing.get_token());

    const QString what = QStringLiteral("%1,\"%2\",").arg(QString::fromLatin1(call.method), call.path);
    const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (!status || !isWholeAnswer(*reply, status, call.enoughBytes > 0)) {
        // A call that was stopped tells nothing about the connection, so the state stays as it
        // was.
        const bool isStopped = call.stop.stop_requested() || _closing.stop_requested();
        if (!isStopped)
            setConnected(false);
        // Qt reports its transfer timeout with the same error as an abort. An abort after a
        // foreign redirection is told apart by the reason, which is set already.
        const bool isTimeout = reply->error() == QNetworkReply::OperationCanceledError && !isStopped;
        if (response.reason.isEmpty())
            response.reason = isTimeout ? QStringLiteral("no answer in time")
                : reply->error()        ? reply->errorString()
                                        : QStringLiteral("the answer is not whole");
        logDebug(kCategory, QStringLiteral("%1%2,%3 ms").arg(what, response.reason).arg(timer.elapsed()));
        return response;
    }
    setConnected(true);
    readClock(reply->rawHeader("Date"));

    // Cuts off parameters: "application/json; charset=utf-8" becomes "application/json".
    const QString type
        = reply->header(QNetworkRequest::ContentTypeHeader).toString().section(u';', 0, 0).trimmed();
    // Returns with isAvailable false and status 0, so the caller takes the upload for not done.
    if (call.content && status / 100 == 2 && type == QLatin1String("text/html")) {
        // A file is kept here only until the cloud has it, and the page of a guest network has not.
        response.reason = QStringLiteral("a web page answers in place of the cloud");
        logError(kCategory, QStringLiteral("POST %1: %2").arg(call.path, response.reason));
        return response;
    }
    response.isAvailable = true;
    response.status = status;
    response.reason = reply->attribute(QNetworkRequest::HttpReasonPhraseAttribute).toString();
    if (response.reason.isEmpty()) // HTTP/2 has none
        response.reason = statusName(status);
    const QByteArray received = reply->readAll();
    logDebug(
        kCategory,
        QStringLiteral("%1%2,%3 kB,%4 ms")
            .arg(what, statusName(status))
            .arg(received.size() / 1024)
            .arg(timer.elapsed()));
    if (status != 200) {
        // A 401 is usually mended by signing in again, and an upload may well be answered with 201
        // or 204.
        if (status != 401 && !(call.content && status / 100 == 2))
            logError(
                kCategory,
                QStringLiteral("%1 %2: %3,%4")
                    .arg(QString::fromLatin1(call.method), call.path, statusName(status), response.reason));
        return response;
    }

    // A beginning was asked for without the gzip header, so Qt has unpacked it already.
    const bool isPacked = call.enoughBytes == 0 && !received.isEmpty()
        && reply->rawHeader("Content-Encoding").compare("gzip", Qt::CaseInsensitive) == 0;
    const std::optional<QByteArray> plain = isPacked ? gunzip(received) : received;
    if (plain) {
        readContent(response, type, *plain, call.isSecret());
    } else {
        // The status stays 200, but neither json nor bytes is set.
        response.reason = QStringLiteral("the packed answer is not whole");
        logError(kCategory, what + response.reason);
    }
    return response;
}

QString statusName(int status)
{
    static constexpr std::pair<int, const char *> names[] = {
        {200, "OK"},
        {201, "Created"},
        {202, "Accepted"},
        {204, "NoContent"},
        {400, "BadRequest"},
        {401, "Unauthorized"},
        {403, "Forbidden"},
        {404, "NotFound"},
        {405, "MethodNotAllowed"},
        {408, "RequestTimeout"},
        {409, "Conflict"},
        {413, "RequestEntityTooLarge"},
        {429, "TooManyRequests"},
        {500, "InternalServerError"},
        {501, "NotImplemented"},
        {502, "BadGateway"},
        {503, "ServiceUnavailable"},
        {504, "GatewayTimeout"},
    };
    for (const auto &[code, name] : names)
        if (code == status)
            return QString::fromLatin1(name);
    // 402, for one, has no entry and gives "402".
    return QString::number(status);
}

} // namespace vardel
