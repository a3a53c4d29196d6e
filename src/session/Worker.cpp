#include "session/Worker.h"

#include <QDebug>

namespace vardel {

QThreadPool &workers()
{
    static QThreadPool pool;
    return pool;
}

void logTaskFailure(const char *name, const std::exception &error)
{
    qWarning("%s failed: %s", name, error.what());
}

} // namespace vardel
