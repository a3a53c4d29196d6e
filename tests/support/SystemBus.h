#pragma once

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <csignal>
#include <sys/prctl.h>

namespace vardel {

// A system bus of the tests' own. Bluetooth is there as on a computer without a radio: whoever calls its
// service waits for it in vain.
class SystemBus
{
public:
    SystemBus()
    {
        write("org.bluez.service", "[D-BUS Service]\nName=org.bluez\nExec=/bin/sleep 30\n");
        const QByteArray folder = _folder.path().toUtf8();
        write(
            "bus.conf",
            "<busconfig><listen>unix:dir=" + folder + "</listen><servicedir>" + folder
                + "</servicedir><policy context='default'><allow own='*'/><allow "
                  "send_destination='*'/><allow receive_sender='*'/>"
                  "</policy></busconfig>");
        _daemon.setChildProcessModifier([] { ::prctl(PR_SET_PDEATHSIG, SIGKILL); }); // also after a crash
        _daemon.start(
            "dbus-daemon", {"--nofork", "--print-address", "--config-file=" + _folder.filePath("bus.conf")});
        _daemon.waitForReadyRead();
        qputenv("DBUS_SYSTEM_BUS_ADDRESS", _daemon.readLine().trimmed());
    }
    ~SystemBus()
    {
        _daemon.kill();
        _daemon.waitForFinished();
    }

private:
    void write(const QString &name, const QByteArray &text)
    {
        QFile file(_folder.filePath(name));
        if (!file.open(QFile::WriteOnly) || file.write(text) != text.size())
            qFatal("Cannot write %s", qPrintable(file.fileName()));
    }

    QTemporaryDir _folder;
    QProcess _daemon;
};

} // namespace vardel
