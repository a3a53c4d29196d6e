/*
 * Answers printing requests on a local socket, so that tests can see what would be sent to a
 * printer. Bytes are gathered per connection until a request is complete; a POST is then answered
 * as IPP, and other requests get the printer's description. Jobs are refused and their requests
 * kept in refusedJobs, while ownPaper can be changed between two prints. It has to exist before
 * the program first asks for printers.
 */
#pragma once

#include <QLocalServer>
#include <QLocalSocket>
#include <QtEndian>

namespace vardel {

// Stands in for the computer's print service (IPP), with one printer, "Upstairs", which takes no jobs.
class RefusingPrinter
{
public:
    RefusingPrinter()
    {
        EXPECT_TRUE(_server.listen(qEnvironmentVariable("CUPS_SERVER")));
        QObject::connect(&_server, &QLocalServer::newConnection, [this] {
            // The server owns the socket, and the lambda keeps the bytes of this one connection.
            QLocalSocket *client = _server.nextPendingConnection();
            QObject::connect(
                client, &QLocalSocket::readyRead, [this, client, request = QByteArray()]() mutable {
                    request += client->readAll();
                    const bool isQuestion = request.startsWith("POST");
                    // The client sends its headers first and waits for this before it sends the
                    // body. The headers stay in the buffer, as answer() looks for the blank line
                    // after them.
                    if (isQuestion && request.endsWith("\r\n\r\n")) {
                        client->write("HTTP/1.1 100 Continue\r\n\r\n");
                    } else if (!isQuestion || request.endsWith(kEnd)) {
                        // A POST is complete when it ends with the byte that closes the IPP
                        // attributes. No document follows, since the job is refused before one is
                        // sent.
                        const QByteArray body = isQuestion ? answer(request) : driver();
                        client->write(
                            "HTTP/1.1 200 OK\r\nContent-Type: application/ipp\r\nContent-Length: "
                            + QByteArray::number(body.size()) + "\r\n\r\n" + body);
                        // The connection stays open, and the next request must start with an empty
                        // buffer.
                        request.clear();
                    }
                });
        });
    }

    // Raw request bodies, in which the chosen paper can be found as text.
    QByteArrayList refusedJobs;
    QByteArray ownPaper = "612 792"; // in points

private:
    static constexpr char kEnd = 3;

    static QByteArray number(quint16 value)
    {
        const quint16 sent = qToBigEndian(value);
        return QByteArray(reinterpret_cast<const char *>(&sent), sizeof sent);
    }
    // One IPP attribute: type, length and name, length and value. "printer-name" with "Upstairs"
    // has the lengths 12 and 8, as two bytes each.
    static QByteArray attribute(char type, const QByteArray &name, const QByteArray &value)
    {
        return type + number(quint16(name.size())) + name + number(quint16(value.size())) + value;
    }
    QByteArray driver() const // PPD
    {
        return "*PPD-Adobe: \"4.3\"\n*OpenUI *PageSize: PickOne\n*DefaultPageSize: Own\n*PageSize Own: \"\"\n"
               "*CloseUI: *PageSize\n*PaperDimension Own: \""
            + ownPaper + "\"\n";
    }
    QByteArray answer(const QByteArray &request)
    {
        // After the HTTP headers come two bytes of version, two of operation and four of request
        // id; the id must be sent back unchanged.
        const QByteArray asked = request.mid(request.indexOf("\r\n\r\n") + 4), id = asked.mid(4, 4);
        const QByteArray head = id + '\x01' + attribute(0x47, "attributes-charset", "utf-8")
            + attribute(0x48, "attributes-natural-language", "en");
        const QByteArray version = number(0x200);
        // Comes before the check for a job, so that what is sent to an unknown printer does not
        // end up in refusedJobs.
        if (asked.contains("/printers/") && !asked.contains("/printers/Upstairs"))
            return version + number(0x406) + head + kEnd;
        if (constexpr int kCreateJob = 5; asked.mid(2, 2) == number(kCreateJob)) {
            refusedJobs << asked;
            return version + number(0x506) + head + kEnd;
        }
        return version + number(0) + head + '\x04' + attribute(0x42, "printer-name", "Upstairs")
            + attribute(0x45, "printer-uri-supported", "ipp://localhost/printers/Upstairs") + kEnd;
    }

    QLocalServer _server;
};

} // namespace vardel
