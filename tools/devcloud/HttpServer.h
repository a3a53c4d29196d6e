#pragma once

#include <QHash>
#include <QTcpServer>
#include <QUrlQuery>

#include <functional>

namespace vardel {

struct HttpRequest {
    QByteArray method;
    QString path;
    QUrlQuery query;
    QHash<QByteArray, QByteArray> headers; // names in lower case
    QByteArray body; // unpacked
};

struct HttpAnswer {
    int status = 200;
    QByteArray body = {};
    QByteArray type = "application/json";
    int delayMs = 0;
    bool cut = false; // the connection is lost in the middle of the body
    QByteArray location = {}; // of a redirection
    qint64 clockMs = 0; // that the server's clock is ahead
    bool isPacked = false; // the body is gzip already, or claims to be
};

// A small HTTP/1.1 server: one request per connection, bodies with every method, gzip both ways.
class HttpServer : public QTcpServer
{
    Q_OBJECT

public:
    using Handler = std::function<HttpAnswer(const HttpRequest &)>;
    explicit HttpServer(Handler handler, QObject *parent = nullptr);

private:
    void read(QTcpSocket *socket, QByteArray &received);
    static void send(QTcpSocket *socket, const HttpAnswer &answer, bool packed);

    Handler _handler;
};

} // namespace vardel
