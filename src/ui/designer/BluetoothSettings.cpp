/*
 * Starts the first settings program that suits the desktop and can be launched.
 */
#include "ui/designer/BluetoothSettings.h"

#include <QProcess>

namespace vardel {

bool openBluetoothSettings()
{
    const struct {
        const char *desktop, *program; // no desktop: works on any
        QStringList arguments;
    } known[] = {
        {"GNOME", "gnome-control-center", {"bluetooth"}},
        {"KDE", "systemsettings", {"kcm_bluetooth"}},
        {nullptr, "blueman-manager", {}},
    };
    const QByteArray desktop = qgetenv("XDG_CURRENT_DESKTOP");
    // contains() also finds the name within a list such as "ubuntu:GNOME". A program that does not
    // start lets the search go on with the next row.
    for (const auto &[on, program, arguments] : known)
        if ((!on || desktop.contains(on)) && QProcess::startDetached(program, arguments))
            return true;
    return false;
}

} // namespace vardel
