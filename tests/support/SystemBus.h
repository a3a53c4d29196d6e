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
        const QString folder = _folder.path(), address = "unix:path=" + folder + "/bus";
        write(
            "bus.conf",
            "<busconfig><listen>" + address + "</listen><servicedir>" + folder
                + "</servicedir><policy context='default'><allow own='*'/><allow send_destination='*'/>"
                  "<allow receive_sender='*'/></policy></busconfig>");
        // What is started for it only listens, until the bus ends.
        write(
            "org.bluez.service",
            "[D-BUS Service]\nName=org.bluez\nExec=/usr/bin/dbus-monitor --address " + address
                + " type=error\n");
        _daemon.setChildProcessModifier([] { ::prctl(PR_SET_PDEATHSIG, SIGKILL); }); // also after a crash
        _daemon.start(
            "dbus-daemon", {"--nofork", "--print-address", "--config-file=" + _folder.filePath("bus.conf")});
        _daemon.waitForReadyRead();
        qputenv("DBUS_SYSTEM_BUS_ADDRESS", address.toUtf8());
    }
    ~SystemBus()
    {
        _daemon.kill();
        _daemon.waitForFinished();
    }

private:
    void write(const QString &name, const QString &text)
    {
        QFile file(_folder.filePath(name));
        if (!file.open(QFile::WriteOnly) || file.write(text.toUtf8()) < 0)
            qFatal("Cannot write %s", qPrintable(file.fileName()));
    }

    QTemporaryDir _folder;
    QProcess _daemon;
};

} // namespace vardel
