#pragma once

#include <QCoreApplication>
#include <QStringList>

namespace vardel {

// A number from the test program's command line, such as that of "--seed 7".
inline unsigned option(const char *name, unsigned preset)
{
    const QStringList arguments = QCoreApplication::arguments();
    const auto at = arguments.indexOf(QLatin1String(name));
    return at < 0 ? preset : arguments.value(at + 1).toUInt();
}

} // namespace vardel
