/*
 * Answers HTTP requests on Qt's event loop, one per connection. The constructor gives each new
 * socket a buffer of its own, read() fills it until a request is complete, parses it and asks the
 * handler, and send() writes the answer, perhaps after a delay, and closes. An incomplete request
 * is no error: read() returns, and the next readyRead parses the buffer again from its start.
 */
#include "devcloud/HttpServer.h"

#include "core/Gzip.h"

#include <QDateTime>
#include <QLocale>
#include <QTcpSocket>
#include <QTimer>

#include <memory>

namespace vardel {

namespace {

// The body of a chunked message: none while it is incomplete.
std::optional<QByteArray> joinChunks(QByteArrayView data)
{
    // For 4 CRLF abcd CRLF 0 CRLF CRLF the first pass takes abcd and skips its CRLF, the second
    // meets size 0 and returns abcd.
    QByteArray body;
    for (;;) {
        const auto lineEnd = data.indexOf("\r\n");
        if (lineEnd < 0)
            return {};
        // Sizes are hexadecimal and may carry an extension after a semicolon: 1A;x is 26.
        const auto size
            = data.first(lineEnd).toByteArray().split(';').first().trimmed().toLongLong(nullptr, 16);
        data = data.sliced(lineEnd + 2);
        // The 2 stands for the CRLF behind the chunk's bytes, which has to be there before the
        // next size line can be looked for.
        if (data.size() < size + 2)
            return {};
        if (size == 0)
            return body;
        body += data.first(size);
        data = data.sliced(size + 2);
    }
}

const char *reason(int status)
{
    switch (status) {
    case 200:
        return "OK";
    case 204:
        return "No Content";
    case 400:
        return "Bad Request";
    case 401:
        return "Unauthorized";
    case 404:
        return "Not Found";
    case 500:
        return "Internal Server Error";
    case 503:
        return "Service Unavailable";
    default:
        return "Status";
    }
}

} // namespace

HttpServer::HttpServer(Handler handler, QObject *parent)
    : QTcpServer(parent)
    , _handler(std::move(handler))
{
    connect(this, &QTcpServer::newConnection, this, [this] {
        while (QTcpSocket *socket = nextPendingConnection()) {
            // Held by the lambda below, so the buffer lives as long as that connection to the
            // socket.
            auto received = std::make_shared<QByteArray>();
            connect(socket, &QTcpSocket::disconnected, socket, &QObject::deleteLater);
            connect(
                socket, &QTcpSocket::readyRead, this, [this, socket, received] { read(socket, *received); });
        }
    });
}

void HttpServer::read(QTcpSocket *socket, QByteArray &received)
{
    received += socket->readAll();
    const auto headEnd = received.indexOf("\r\n\r\n");
    if (headEnd < 0)
        return;

    HttpRequest request;
    const auto lines = received.first(headEnd).split('\n');
    for (const QByteArray &line : lines.sliced(1)) {
        const auto colon = line.indexOf(':');
        // Without a colon the index is -1, and the whole line is stored under an empty name.
        // Trimming also removes the CR that splitting at LF leaves.
        request.headers.insert(
            line.first(std::max<qsizetype>(colon, 0)).toLower(), line.sliced(colon + 1).trimmed());
    }
    const QByteArrayView rest = QByteArrayView(received).sliced(headEnd + 4);
    if (request.headers.value("transfer-encoding").toLower() == "chunked") {
        const auto body = joinChunks(rest);
        if (!body)
            return;
        request.body = *body;
    } else {
        // A missing header counts as 0, so a GET without a body is complete at its blank line.
        const auto length = request.headers.value("content-length").toLongLong();
        if (rest.size() < length)
            return;
        request.body = rest.first(length).toByteArray();
    }
    // Not earlier: rest is a view into this buffer, and the body had to be copied out of it first.
    received.clear();

    const auto first = lines.first().split(' ');
    const QUrl url = QUrl::fromEncoded(first.value(1));
    request.method = first.value(0);
    request.path = url.path();
    request.query = QUrlQuery(url);
    bool readable = true;
    if (request.headers.value("content-encoding") == "gzip") {
        const auto body = gunzip(request.body);
        readable = body.has_value();
        request.body = body.value_or(QByteArray());
    }

    const HttpAnswer answer = readable ? _handler(request) : HttpAnswer{.status = 400};
    const bool packed = request.headers.value("accept-encoding").contains("gzip") && answer.body.size() > 1024
        && !answer.isPacked;
    // The socket is the timer's context: if it is deleted during the delay, send() is not called.
    QTimer::singleShot(answer.delayMs, socket, [socket, answer, packed] { send(socket, answer, packed); });
}

void HttpServer::send(QTcpSocket *socket, const HttpAnswer &answer, bool packed)
{
    if (answer.cut && answer.body.isEmpty())
        return socket->abort();
    const QByteArray body = packed ? gzip(answer.body) : answer.body;
    QByteArray head = "HTTP/1.1 " + QByteArray::number(answer.status) + ' ' + reason(answer.status) + "\r\n";
    if (!answer.body.isEmpty())
        head += "Content-Type: " + answer.type + "\r\n";
    if (!answer.location.isEmpty())
        head += "Location: " + answer.location + "\r\n";
    const QDateTime now = QDateTime::currentDateTimeUtc().addMSecs(answer.clockMs);
    // The C locale keeps the names of days and months English, as HTTP dates need them.
    head += "Date: " + QLocale::c().toString(now, "ddd, dd MMM yyyy hh:mm:ss 'GMT'").toLatin1() + "\r\n";
    if (packed || answer.isPacked)
        head += "Content-Encoding: gzip\r\n";
    // The full size even when the body is cut: of 1000 bytes only 500 follow, so the client can
    // notice the loss.
    head += "Content-Length: " + QByteArray::number(body.size()) + "\r\nConnection: close\r\n\r\n";
    socket->write(head);
    socket->write(answer.cut ? body.first(body.size() / 2) : body);
    // Closes once the written bytes are out; the disconnected signal then deletes the socket.
    socket->disconnectFromHost();
}

} // namespace vardel
