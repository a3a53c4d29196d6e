#pragma once

#include <QByteArray>
#include <QString>

namespace vardel {

struct Zarvo42Values;

// What went wrong with a reply, or what the head itself reports.
struct Zarvo42Error {
    enum Communication {
        CommandSentSyntax,
        CommandSentChecksum,
        DataReceivedChecksum,
        DataReceivedDecoding,
        CommandReceivedSyntax,
        LaserModule // then `module` says more
    };
    Communication kind;
    QString message; // for the log
    int module = 0;
};

QString zarvo42ModuleErrorName(int code);

quint8 zarvo42Checksum(const QByteArray &text); // the sum of all bytes

// The code of the reply that begins the text; empty when there is no such reply.
QByteArray zarvo42ReplyCode(const QByteArray &text);

// Reads one reply line, without its line end, into the values. Throws Zarvo42Error; then the values of
// encoders and laser that the reply should have brought are unknown, all others as before.
void zarvo42Decode(const QByteArray &line, Zarvo42Values &values);

} // namespace vardel
