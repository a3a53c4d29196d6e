#include "session/Worker.h"

#include "core/Logger.h"

namespace vardel {

QThreadPool &workers()
{
    static QThreadPool pool;
    return pool;
}

void logTaskFailure(const char *name, const std::exception &error)
{
    logException("InternalError", name, error);
}

} // namespace vardel
