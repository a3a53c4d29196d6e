#include "simulators/Zarvo42Simulator.h"

#include <numeric>

namespace vardel {

namespace {

QByteArray hex(int value, int digits)
{
    return QByteArray::number(quint32(value), 16).rightJustified(digits, '0').toUpper();
}

QByteArray withChecksum(const QByteArray &text)
{
    return text + ",chk:" + hex(std::accumulate(text.begin(), text.end(), quint8(0)), 2);
}

// Settings that can be read with "R.." and written with "W..".
const QHash<QByteArray, QByteArray> kSettings{{"LB", "bt"}, {"BO", "bo"}, {"OV", "ov"}, {"TX", "tx"},
                                              {"TY", "ty"}, {"TZ", "tz"}, {"XO", "zx"}, {"YO", "zy"},
                                              {"L1", "l1"}, {"L2", "l2"}, {"L3", "l3"}, {"L4", "l4"}};

} // namespace

Zarvo42Simulator::Zarvo42Simulator()
    : shots{{0, 0, "10000"}, {-8192, -1024, "20000"}}
    , _settings{{"l1", "4"}, {"l2", "A123"}, {"l3", "2023-05-01"}, {"l4", "-"}}
{
}

void Zarvo42Simulator::receive(const QByteArray &bytes)
{
    _buffer += bytes;
    for (qsizetype end; (end = _buffer.indexOf("\r\n")) >= 0; _buffer.remove(0, end + 2)) {
        const QByteArray line = _buffer.left(end);
        const QByteArray command = line.mid(1, line.lastIndexOf(',') - 1);
        QByteArray reply = line == '\x1b' + withChecksum(command) ? replyTo(command) : "Checksum Error";
        if (fault == Fault::ErrorReply)
            reply = "Syntax Error";
        reply = withChecksum(reply);
        if (fault == Fault::WrongChecksum)
            reply.back() = reply.back() == '0' ? '1' : '0';
        answer(reply + "\r\n");
    }
}

QByteArray Zarvo42Simulator::replyTo(const QByteArray &command)
{
    const QByteArray code = command.left(3), setting = kSettings.value(code.mid(1));
    if (!setting.isEmpty() && (code[0] == 'R' || code[0] == 'W')) {
        if (code[0] == 'W') // the battery offset is written in decimal and answered in hexadecimal
            _settings[setting] = setting == "bo" ? hex(command.mid(4).toInt(), 1) : command.mid(4);
        return code + ',' + setting + ':' + _settings.value(setting, "0");
    }
    if (code == "MFD")
        return "MFD,l1:" + _settings["l1"] + ",l2:" + _settings["l2"] + ",l3:" + _settings["l3"]
            + ",l4:" + _settings["l4"] + ",fw:2.17 2023-04-12";
    if (code == "RFW")
        return "RFW,fw:2.17 2023-04-12";
    if (code == "CKS")
        return QByteArray("CKS,cs:") + (isCalibrated ? '0' : '3')
            + ",id:7,sc:" + QByteArray::number(startCode) + ",bv:3700,bs:0";
    if (code == "SID")
        return "SID,id:7,sc:" + QByteArray::number(startCode);
    if (code == "CES") {
        isCalibrated = isCalibrated || --checksUntilCalibrated <= 0;
        return isCalibrated ? "CES,cx:0,cy:0" : "CES,cx:0,cy:1";
    }
    if (code == "LP0" || code == "LP1")
        return code + ",lp:" + code[2];
    if (code == "RAO" || code == "RAR") {
        const Shot &shot = shots[_nextShot++ % shots.size()];
        const QByteArray x = hex(shot.x, 8), y = hex(shot.y, 8);
        const QByteArray after = hex(shot.y + (fault == Fault::Moved), 8); // tilted
        if (code == "RAO")
            return "RAO,xo:" + x + ",yo:" + y + ",lo:" + shot.distance + ",XO:" + x + ",YO:" + after
                + ",lt:250";
        return "RAR,ex:" + x + ",ey:" + y + ",lr:" + shot.distance + ",EX:" + x + ",EY:" + after + ",lt:250";
    }
    return "Syntax Error";
}

} // namespace vardel
